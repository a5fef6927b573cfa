/*
 * Compares a Feldsatz that is told of random edits with a layout made of the whole text at once.
 * After an edit, or several, both have to agree on size, caret places, hit tests and the number of
 * selection rectangles, which shows that setting only the open paragraphs loses nothing.
 */
#include "ui/controls/textfelder/Feldsatz.h"

#include "ui/media/schrift/Schriftbibliothek.h"

#include <gtest/gtest.h>
#include <random>

namespace Tervan::UI::Controls {
namespace {

using Media::Rect;
using Media::TextAusrichtung;

/// Paragraphs by themselves stand where they stand in a text that is set as a whole.
TEST(Feldsatz, NachJederAenderungWieAmStueck) {
    // The fixed seed makes each run repeat the same edits.
    std::mt19937 zufall(3);
    auto bis = [&](size_t grenze) { return int32_t(zufall() % (grenze + 1)); };
    // Pieces that are easily cut apart: an edit can fall between "\r" and "\n" or between a letter
    // and its accent, and the Hebrew letters mix directions within a line.
    const std::u16string_view stuecke[] = {u"Wort ", u"\n", u"\r\n", u"e\x301", u"אב", u"\n\n", u"\r", u"i"};
    const auto bibliothek = Neu<Media::Schriftbibliothek>(int64_t{128} << 20, 10'000, 20'000);
    bibliothek->DurchsucheSystemschriften();
    const auto schrift = bibliothek->Rueckfall(400, 5, false);
    const Media::TextFormatierer formatierer{bibliothek};

    std::u16string text;
    Feldsatz satz([&](int32_t von, int32_t ende, Zeichenfeld&) {
        return std::u16string_view(text).substr(size_t(von), size_t(ende - von));
    });
    for (int i = 0; i < 400; i++) {
        const int32_t von = bis(text.size()), alt = bis(std::min<size_t>(text.size() - size_t(von), 12));
        std::u16string neu;
        while (text.size() < 200 && bis(2))
            neu += stuecke[size_t(bis(std::size(stuecke) - 1))];
        text.replace(size_t(von), size_t(alt), neu);
        satz.Geaendert(von, alt, int32_t(neu.size()));
        if (bis(2) == 0)
            continue; // several changes before the next frame

        // A new width discards every layout. Two rounds in a row with 80 are needed to reach the
        // path where only changed paragraphs are set.
        const double breite = i % 3 ? 80 : Unendlich;
        satz.Setze({schrift, 14, bibliothek, false, breite});
        const auto ganz = formatierer.Formatiere(text, schrift, 14, breite, TextAusrichtung::Links);
        // Only after Setze is Breite() up to date.
        satz.RichteAus(satz.Breite(), TextAusrichtung::Links);
        ASSERT_EQ(satz.Breite(), ganz->Breite());
        ASSERT_NEAR(satz.Hoehe(), ganz->Hoehe(), 1e-6);
        for (int32_t ort = 0; ort <= int32_t(text.size()); ort++) {
            const Rect a = satz.Caret(ort), b = ganz->Caret(ort);
            ASSERT_NEAR(a.Y, b.Y, 1e-6) << ort << " in " << testing::PrintToString(text);
            // Behind the last character of a paragraph there are two places for it where directions meet.
            if (text.substr(size_t(ort), 1).find_first_of(u"\r\n") == 0)
                continue;
            ASSERT_NEAR(a.X, b.X, 1e-6) << ort << " in " << testing::PrintToString(text);
            // 5 below the top, the point lies inside the line and not on the edge between two.
            ASSERT_EQ(satz.IndexBei({a.X, a.Y + 5}), ganz->IndexBei({b.X, b.Y + 5}));
        }
        std::vector<Rect> a, b;
        const int32_t anfang = bis(text.size()), ende = anfang + bis(text.size() - size_t(anfang));
        Feldsatz::Auswahl(satz.Zwischen(0, satz.Hoehe()), anfang, ende, a);
        ganz->Auswahl(anfang, ende, b);
        ASSERT_EQ(a.size(), b.size());
    }
}

} // namespace
} // namespace Tervan::UI::Controls
