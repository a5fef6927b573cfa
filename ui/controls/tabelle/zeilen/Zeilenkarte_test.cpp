/*
 * Lays out 100 random tables and compares heights, tops, the row found at an offset and the total
 * height with sums over a plain array. The seed is fixed, so a failure comes back on the next run.
 * Rows are measured after hiding, since Verdecke forgets what was measured.
 */
#include "ui/controls/tabelle/zeilen/Zeilenkarte.h"

#include <gtest/gtest.h>
#include <random>

namespace Tervan::UI::Controls {
namespace {

/// Against a plain array of heights, 0 for those that are hidden.
TEST(ZeilenkarteTest, LaesstVerdeckteAus) {
    std::mt19937 zufall(1);
    auto bis = [&](int n) { return int32_t(zufall() % n); };
    for (int lauf = 0; lauf < 100; lauf++) {
        const int32_t anzahl = 1 + bis(40);
        std::vector<double> hoehen(anzahl, 10);
        std::vector<Zeilenbereich> verdeckte;
        // Begins at row 1 or later and leaves at least one shown row between two ranges.
        for (int32_t von = 1 + bis(5), ende; von < anzahl; von = ende + 1 + bis(5)) {
            ende = std::min(anzahl, von + 1 + bis(8));
            verdeckte.push_back({von, ende});
            std::fill(hoehen.begin() + von, hoehen.begin() + ende, 0);
        }
        Zeilenkarte karte;
        karte.SetGrundhoehe(10);
        karte.SetAnzahl(anzahl);
        karte.Verdecke(verdeckte);
        for (int32_t i = 0; i < anzahl; i++) // what hidden rows are said to measure doesn't count
            karte.Setze(i, hoehen[i] = hoehen[i] ? 5 + bis(20) : 0);
        double oben = 0;
        for (int32_t i = 0; i < anzahl; oben += hoehen[i++]) {
            ASSERT_EQ(karte.Hoehe(i), hoehen[i]);
            ASSERT_EQ(karte.Oben(i), oben);
            // A hidden row has no middle that could be hit.
            if (hoehen[i] > 0) {
                ASSERT_EQ(karte.IndexBei(oben + hoehen[i] / 2), i);
            }
        }
        ASSERT_EQ(karte.Gesamthoehe(), oben);
    }
}

} // namespace
} // namespace Tervan::UI::Controls
