/*
 * Checks Tabellenplaetze against a plain model that keeps a set of single cells and tries one cell
 * after another. The first test gives both the same random blocks and compares each answer; as
 * both carry state from call to call, they must get the same calls in the same order. The second
 * uses amounts that would be far too much cell by cell.
 */
#include "ui/layout/Tabellenplaetze.h"

#include <gtest/gtest.h>
#include <random>
#include <set>

namespace Tervan::UI::Layout {
namespace {

using Block = Tabellenplaetze::Block;
using Stelle = Tabellenplaetze::Stelle;

/// The same, cell by cell.
struct Zellenweise {
    int64_t Laenge;
    std::optional<int64_t> Linien;
    std::set<std::pair<int64_t, int64_t>> Belegt{};
    int64_t Naechste = 0;

    bool Frei(Stelle s, const Block& b) const {
        for (int64_t i = 0; i < b.Laenge; i++)
            for (int64_t j = 0; j < b.Breite; j++)
                if (Belegt.count({s.Entlang + i, s.Linie + j}))
                    return false;
        return true;
    }
    void Belege(Stelle s, const Block& b) {
        for (int64_t i = 0; i < b.Laenge; i++)
            for (int64_t j = 0; j < b.Breite; j++)
                Belegt.emplace(s.Entlang + i, s.Linie + j);
    }
    std::optional<Stelle> Platziere(Block b) {
        // Read before a wish may be dropped, so that a block which lost its wish does not move
        // Naechste.
        const bool irgendwo = b.Entlang < 0 && b.Linie < 0;
        if (!Linien && (b.Entlang >= Laenge || (b.Entlang > 0 && b.Entlang + b.Laenge > Laenge)))
            b.Entlang = b.Linie = -1;
        for (int64_t zelle = Naechste;; zelle++) {
            const Stelle s{zelle % Laenge, zelle / Laenge};
            if (Linien && s.Linie >= *Linien)
                return std::nullopt;
            if (b.Linie >= 0 && b.Linie < s.Linie) {
                b.Entlang = b.Linie = -1;
                // The loop's increment brings this back to Naechste.
                zelle = Naechste - 1;
                continue;
            }
            if ((b.Entlang >= 0 && b.Entlang != s.Entlang) || (b.Linie >= 0 && b.Linie != s.Linie) ||
                (s.Entlang > 0 && s.Entlang + b.Laenge > Laenge) || !Frei(s, b))
                continue;
            Belege(s, b);
            if (irgendwo)
                Naechste = zelle + 1;
            return s;
        }
    }
};

TEST(Tabellenplaetze, WieZelleFuerZelle) {
    std::mt19937 zufall(1);
    auto zahl = [&](int von, int bis) { return std::uniform_int_distribution(von, bis)(zufall); };
    for (int i = 0; i < 500 && !testing::Test::HasFailure(); i++) {
        const int laenge = zahl(1, 5);
        const auto linien = zahl(0, 2) == 0 ? std::optional<int64_t>(zahl(1, 8)) : std::nullopt;
        Tabellenplaetze plaetze(laenge, linien);
        Zellenweise vorbild{laenge, linien};
        for (int j = 0; j < 4; j++) {
            // These blocks may overlap, and may reach past the end of a line or behind the last
            // line.
            const Block b{zahl(0, 6), zahl(0, 9), zahl(1, 4), zahl(1, 4)};
            plaetze.Belege({b.Entlang, b.Linie}, b);
            vorbild.Belege({b.Entlang, b.Linie}, b);
        }
        for (int j = 0; j < 25; j++) {
            // One time in ten the length grows by 5 and becomes 6 to 8, more than the longest line
            // of 5 can hold.
            Block b{-1, -1, zahl(1, 3) + zahl(0, 9) / 9 * 5, zahl(1, 3)};
            // At most one wish is made. The place wished for can be laenge itself, which is
            // already behind the end of the line.
            if (const int wunsch = zahl(0, 3); wunsch == 0)
                b.Entlang = zahl(0, laenge);
            else if (wunsch == 1)
                b.Linie = zahl(0, 9);
            const auto a = plaetze.Platziere(b), e = vorbild.Platziere(b);
            ASSERT_EQ(a.has_value(), e.has_value()) << i << " " << j;
            if (a) {
                EXPECT_EQ(std::pair(a->Entlang, a->Linie), std::pair(e->Entlang, e->Linie)) << i << " " << j;
            }
        }
    }
}

TEST(Tabellenplaetze, GrosseBloeckeUndVieleKinder) {
    Tabellenplaetze plaetze(2, std::nullopt);
    // As single cells these would be 1000 times 100 million.
    for (int i = 0; i < 1000; i++)
        plaetze.Belege({i, i}, {i, i, 10'000, 10'000});
    for (int i = 0; i < 100'000; i++)
        plaetze.Platziere({i % 3 - 1, -1, 1, 1});
    EXPECT_GT(plaetze.Platziere({1, -1, 1, 1})->Linie, 30'000);
}

} // namespace
} // namespace Tervan::UI::Layout
