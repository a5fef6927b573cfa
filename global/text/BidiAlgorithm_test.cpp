/*
 * Checks the bidirectional algorithm against a file of examples and against a few cases of its
 * own: text behind an isolate, the choice of paragraph direction, and very long runs of one
 * character. The tests don't depend on each other, and all go through `BidiAlgorithm::Resolve`.
 */
#include "global/text/BidiAlgorithm.h"

#include "basis/proben/Testdaten.h"

#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

namespace Tervan::Global::Text {

namespace {

std::vector<std::string> Woerter(const std::string& text) {
    std::istringstream strom(text);
    return {std::istream_iterator<std::string>(strom), {}};
}

} // namespace

TEST(BidiAlgorithm, UnicodeBeispiele) {
    std::ifstream datei(std::string(Testdaten) + "Bidi.txt");
    int geprueft = 0;
    for (std::string zeile; std::getline(datei, zeile);) {
        if (zeile.starts_with('#'))
            continue;
        std::istringstream felder(zeile);
        std::string zeichen, richtung, ebenen, ordnung;
        // Levels and order are later compared as text, so the file must have single spaces between
        // the numbers.
        std::getline(std::getline(std::getline(felder, zeichen, ';'), richtung, ';'), ebenen, ';');
        std::getline(felder, ordnung);

        std::u32string text;
        for (auto& c : Woerter(zeichen))
            text += static_cast<char32_t>(std::stoul(c, nullptr, 16));
        auto ergebnis = BidiAlgorithm::Resolve(text, std::stoi(richtung));

        auto erwartet = Woerter(ebenen);
        // Must stop the test on a mismatch, as the loops below index both lists.
        ASSERT_EQ(ergebnis.Levels.size(), erwartet.size());
        std::string gefunden, gezeigt;
        for (size_t i = 0; i < erwartet.size(); i++)
            gefunden += (i ? " " : "") + (erwartet[i] == "x" ? "x" : std::to_string(ergebnis.Levels[i]));
        for (int i : ergebnis.VisualOrder)
            if (erwartet[i] != "x")
                gezeigt += (gezeigt.empty() ? "" : " ") + std::to_string(i);
        EXPECT_EQ(gefunden, ebenen) << zeile;
        EXPECT_EQ(gezeigt, ordnung) << zeile;
        geprueft++;
    }
    // Without the file the loop never runs; the count makes that a failure.
    EXPECT_GT(geprueft, 600);
}

TEST(BidiAlgorithm, TextHinterIsolat) {
    // The invisible U+200B stands between the isolate's start and its content.
    auto ergebnis = BidiAlgorithm::Resolve(U"a \u2067\u200B\u05D0\u2069 \u05D1\u05D2\u05D3", 0);
    // U+200B takes 0 from the isolate's start before it. The space at index 6 lies between
    // opposite directions and falls back to the paragraph's level.
    EXPECT_EQ(ergebnis.Levels, (std::vector<uint8_t>{0, 0, 0, 0, 1, 0, 0, 1, 1, 1}));
}

TEST(BidiAlgorithm, Absatzrichtung) {
    struct Fall {
        std::u32string_view Text;
        int Richtung, Ebene;
    };
    // With -1 the first strong character decides; what an isolate holds doesn't count, even if it
    // is never closed.
    for (auto& fall :
         {Fall{U"", -1, 0}, Fall{U"", 1, 1}, Fall{U"12 !", -1, 0}, Fall{U"1 \u05D0 a", -1, 1},
          Fall{U"\u2067\u05D0\u2069 a", -1, 0}, Fall{U"\u2067\u05D0", -1, 0}, Fall{U"\u05D0", 0, 0}})
        EXPECT_EQ(BidiAlgorithm::Resolve(fall.Text, fall.Richtung).ParagraphLevel, fall.Ebene);
}

TEST(BidiAlgorithm, BoesartigeTexteKostenKeineZeit) {
    // Far more open isolates, embeddings and brackets than the algorithm tracks. Quadratic work
    // would show only in the running time.
    for (char32_t zeichen : {U'\u2068', U'\u202B', U'(', U'\u05D0'})
        EXPECT_EQ(BidiAlgorithm::Resolve(std::u32string(200'000, zeichen), 1).Levels.size(), 200'000u);
}

} // namespace Tervan::Global::Text
