/*
 * Checks the reading of hex colours and the conversion to HSV and back, including numbers that are
 * out of range or not finite.
 */
#include "ui/media/Color.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Media {
namespace {

// In the short forms each digit is doubled, so 8 becomes 0x88. The refused texts include a sign, a
// space and 0x, which a lenient number parser might let through.
TEST(Color, LiestNurDieHexFormen) {
    struct {
        std::u16string_view text;
        std::optional<Color> farbe;
    } faelle[] = {
        {u"#FFF", Color{255, 255, 255, 255}},
        {u"#8f00", Color{0x88, 255, 0, 0}},
        {u"#0078D4", Color{255, 0x00, 0x78, 0xD4}},
        {u"#80fEdC01", Color{0x80, 0xFE, 0xDC, 0x01}},
        {u"#", {}},
        {u"FFF", {}},
        {u"#12345", {}},
        {u"# FFF", {}},
        {u"#+12", {}},
        {u"#FFG", {}},
        {u"#0x0", {}},
        {u"#123456789", {}},
    };
    for (auto& f : faelle)
        EXPECT_EQ(Color::TryParse(f.text), f.farbe);
}

// The steps divide 255, so both ends of each channel occur: 18 * 18 * 52 = 16848 colours, with
// alpha taking the value of red. Each must come back exactly.
TEST(HsvColor, AlleFarbenKommenZurueck) {
    for (int r = 0; r < 256; r += 15)
        for (int g = 0; g < 256; g += 15)
            for (int b = 0; b < 256; b += 5) {
                Color farbe{uint8_t(r), uint8_t(r), uint8_t(g), uint8_t(b)};
                HsvColor hsv = HsvColor::FromColor(farbe);
                ASSERT_EQ(hsv.ToColor(), farbe);
                ASSERT_TRUE(hsv.H >= 0 && hsv.H < 360);
            }
    EXPECT_EQ((HsvColor{1, 120, 1, 1}).ToColor(), (Color{255, 0, 255, 0}));
    EXPECT_EQ(HsvColor::FromColor({255, 0, 0, 255}), (HsvColor{1, 240, 1, 1}));
}

TEST(HsvColor, BringtJedeZahlInDenBereich) {
    constexpr double NaN = std::numeric_limits<double>::quiet_NaN();
    // -1e-20 plus 360 rounds to 360 itself, which must become 0 to stay below the upper limit.
    const double toene[][2] = {{-30, 330}, {720, 0}, {NaN, 0}, {-Unendlich, 0}, {-1e-20, 0}, {359.5, 359.5}};
    for (auto [gegeben, erwartet] : toene)
        EXPECT_EQ(HsvColor::Farbton(gegeben), erwartet);
    const double anteile[][2] = {{1.5, 1}, {-0.1, 0}, {NaN, 0}, {Unendlich, 0}, {0.25, 0.25}};
    for (auto [gegeben, erwartet] : anteile)
        EXPECT_EQ(HsvColor::Anteil(gegeben), erwartet);
}

} // namespace
} // namespace Tervan::UI::Media
