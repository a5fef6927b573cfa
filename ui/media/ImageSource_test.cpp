/*
 * Checks the limits of size and resolution and the size in units of 1/96 inch.
 */
#include "ui/media/ImageSource.h"

#include "basis/fehler/Ausnahme.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Media {
namespace {

// Gives the parameter and message of the refusal, or an empty text when the picture is accepted.
std::u16string Meldung(int32_t breite, int32_t hoehe, size_t pixel, double dpiX, double dpiY) {
    try {
        BitmapSource::Create(breite, hoehe, std::vector<uint32_t>(pixel), dpiX, dpiY);
        return u"";
    } catch (const ArgumentOutOfRangeException& fehler) {
        return fehler.Parameter() + u": " + fehler.Nachricht();
    }
}

TEST(BitmapSource, PrueftGroesseUndAufloesung) {
    // 3 pixels at 192 DPI are 3 × 96 / 192 = 1.5 units wide.
    EXPECT_EQ(Neu<BitmapSource>(3, 2, std::vector<uint32_t>(6), 192, 48)->Width(), 1.5);
    EXPECT_EQ(Meldung(1, 1, 1, 1, 100'000), u"");
    EXPECT_EQ(Meldung(3, 2, 5, 96, 96), u"breite: Unzulässiges Bild 3 × 2 mit 5 Pixeln.");
    // 11520 × 11520 is exactly the limit, so one more column is refused. No pixels need to be
    // allocated for it.
    EXPECT_EQ(Meldung(11'521, 11'520, 0, 96, 96), u"breite: Unzulässiges Bild 11521 × 11520 mit 0 Pixeln.");
    EXPECT_EQ(Meldung(65'536, 65'536, 0, 96, 96), u"breite: Unzulässiges Bild 65536 × 65536 mit 0 Pixeln.");
    EXPECT_EQ(Meldung(1, 1, 1, 0, 96), u"dpiX: Unzulässige Auflösung 0 DPI.");
    // Just the parameter is compared, so the test does not depend on how NaN is written.
    EXPECT_EQ(Meldung(1, 1, 1, 96, NAN).substr(0, 5), u"dpiY:");
}

} // namespace
} // namespace Tervan::UI::Media
