#include "global/fonts/Cmap.h"

#include "global/fonts/Testschrift.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Fonts {

/// A `cmap` table with one record and one subtable for each entry.
static std::vector<uint8_t> Tabelle(std::vector<std::tuple<int, int, std::vector<uint8_t>>> unter) {
    auto tabelle = Testschrift::Worte({0, int(unter.size())});
    size_t ort = 4 + 8 * unter.size();
    for (auto& [plattform, kodierung, daten] : unter) {
        BigEndian::Haenge<uint16_t>(tabelle, uint16_t(plattform));
        BigEndian::Haenge<uint16_t>(tabelle, uint16_t(kodierung));
        BigEndian::Haenge<uint32_t>(tabelle, uint32_t(ort));
        ort += daten.size();
    }
    for (auto& [plattform, kodierung, daten] : unter)
        tabelle.insert(tabelle.end(), daten.begin(), daten.end());
    return tabelle;
}

static std::map<char32_t, int> Alle(const Cmap& cmap) {
    std::map<char32_t, int> alle;
    cmap.FuerAlle([&](char32_t zeichen, int glyphe) { alle[zeichen] = glyphe; });
    return alle;
}

static std::map<char32_t, int> Lies(std::vector<std::tuple<int, int, std::vector<uint8_t>>> unter) {
    Testschrift schrift;
    schrift.Tabellen["cmap"] = Tabelle(std::move(unter));
    return Alle(schrift.Font()->Cmap());
}

TEST(Cmap, Formate) {
    std::vector<uint8_t> format0(262);
    format0[1] = 0;
    format0[6 + 'a'] = 7;
    // Segments a..c by delta, x..z by glyph list, and the last one that every table must have.
    auto format4 = Testschrift::Worte(
        {4, 0, 0, 6, 0, 0, 0, 'c', 'z', 0xFFFF, 0, 'a', 'x', 0xFFFF, 10 - 'a', 5, 1, 0, 4, 0, 20, 0, 30});
    auto format6 = Testschrift::Worte({6, 0, 0, 0x40, 3, 1, 0, 2});
    auto format12 = Testschrift::Worte({12,   0,      0,      0,      0, 0, 0, 2, 0, 'a', 0, 'b', 0, 3, //
                                        0x10, 0xFFFE, 0xFFFF, 0xFFFF, 0, 9});

    using Karte = std::map<char32_t, int>;
    EXPECT_EQ(Lies({{1, 0, format0}}), (Karte{{'a', 7}}));
    EXPECT_EQ(Lies({{1, 0, format0}, {3, 1, format4}}),
              (Karte{{'a', 10}, {'b', 11}, {'c', 12}, {'x', 25}, {'z', 35}}));
    EXPECT_EQ(Lies({{0, 3, format6}, {3, 0, format0}}), (Karte{{0x40, 1}, {0x42, 2}}));
    EXPECT_EQ(Lies({{3, 10, format12}, {3, 1, format4}}),
              (Karte{{'a', 3}, {'b', 4}, {0x10FFFE, 9}, {0x10FFFF, 10}}));
}

TEST(Cmap, Format2) {
    std::vector<int> worte(3 + 256 + 8);
    worte[0] = 2;
    worte[3 + 0x81] = 8;                       // first byte 0x81 leads two-byte codes
    worte[3 + 256] = 'a', worte[3 + 257] = 2;  // subheader 0: a, b
    worte[3 + 258] = 0, worte[3 + 259] = 10;   //   glyph list behind both subheaders
    worte[3 + 260] = 0x40, worte[3 + 261] = 1; // subheader 1: 0x8140
    worte[3 + 262] = 5, worte[3 + 263] = 6;
    for (int wort : {1, 2, 3})
        worte.push_back(wort);
    std::vector<uint8_t> format2;
    for (int wort : worte)
        BigEndian::Haenge<uint16_t>(format2, uint16_t(wort));
    EXPECT_EQ(Lies({{3, 2, format2}}), (std::map<char32_t, int>{{'a', 1}, {'b', 2}, {0x8140, 8}}));
}

TEST(Cmap, UeberlappendeSegmenteEndenBald) {
    // Read to the end, the segments before the last would take 500 million steps.
    constexpr size_t Segmente = 8000;
    std::vector<uint8_t> format4(16 + 8 * Segmente);
    auto setze = [&](int feld, size_t segment, int wert) {
        size_t ort = 14 + 2 * (feld > 0) + 2 * Segmente * size_t(feld) + 2 * segment;
        BigEndian::Speichere<uint16_t>(&format4[ort], static_cast<uint16_t>(wert));
    };
    BigEndian::Speichere<uint16_t>(&format4[0], 4);
    BigEndian::Speichere<uint16_t>(&format4[6], 2 * Segmente);
    for (size_t i = 0; i + 1 < Segmente; i++) {
        setze(0, i, 0xFFFE);
        setze(3, i, 0xFFFE); // the glyph list lies beyond the file: no glyph
    }
    setze(0, Segmente - 1, 'a');
    setze(1, Segmente - 1, 'a');
    EXPECT_TRUE(Lies({{3, 1, format4}}).empty());
}

} // namespace Tervan::Global::Fonts
