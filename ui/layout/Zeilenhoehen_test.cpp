/*
 * Holds Zeilenhoehen against a plain model and against fixed edge cases. The first test feeds the
 * same random measurements to the store and to a map, then adds up all rows one by one and
 * compares heights, offsets and lookups after each step. The second covers the empty list, offsets
 * outside it, a new row count and many scattered measurements.
 */
#include "ui/layout/Zeilenhoehen.h"

#include <gtest/gtest.h>
#include <map>
#include <random>

namespace Tervan::UI::Layout {
namespace {

TEST(Zeilenhoehen, WieZeileFuerZeile) {
    std::mt19937 zufall(1);
    auto zahl = [&](int bis) { return std::uniform_int_distribution(0, bis)(zufall); };
    Zeilenhoehen hoehen;
    hoehen.SetAnzahl(60);
    hoehen.SetGrundhoehe(20);
    std::map<int, double> gemessen;
    for (int schritt = 0; schritt < 1000 && !testing::Test::HasFailure(); schritt++) {
        // Runs from -1 to 61, so some rows lie just outside the 60; the map skips them, and the
        // store has to as well.
        const int zeile = zahl(62) - 1;
        // One draw in three is exactly the common height, which must still count as measured and
        // enter the average.
        const double hoehe = zahl(2) == 0 ? 20 : zahl(40);
        hoehen.Setze(zeile, hoehe);
        if (zeile >= 0 && zeile < 60)
            gemessen[zeile] = hoehe;
        if (zahl(100) == 0) {
            hoehen.Leere();
            gemessen.clear();
        }

        double summe = 0;
        for (const auto& [z, h] : gemessen)
            summe += h;
        const double schaetzung = gemessen.empty() ? 20 : std::max(summe / double(gemessen.size()), 0.1);
        double oben = 0;
        for (int i = 0; i < 60; i++) {
            const double h = gemessen.count(i) ? gemessen[i] : schaetzung;
            EXPECT_NEAR(hoehen.Oben(i), oben, 1e-6);
            EXPECT_NEAR(hoehen.Hoehe(i), h, 1e-6);
            // Rows of height 0 share their offset with the next one, so only taller rows are
            // looked up by their middle.
            if (h > 1) {
                EXPECT_EQ(hoehen.IndexBei(oben + h / 2), i);
            }
            oben += h;
        }
        EXPECT_NEAR(hoehen.Oben(60), oben, 1e-6);
    }
}

TEST(Zeilenhoehen, RaenderUndNeubeginn) {
    Zeilenhoehen hoehen;
    EXPECT_EQ(hoehen.IndexBei(5), -1);
    hoehen.SetAnzahl(100);
    hoehen.SetGrundhoehe(20);
    EXPECT_EQ(hoehen.IndexBei(99.9), 4);
    EXPECT_EQ(hoehen.IndexBei(-5), 0);
    EXPECT_EQ(hoehen.IndexBei(1e300), 99);
    hoehen.Setze(0, 40);
    EXPECT_EQ(hoehen.Oben(2), 80);
    hoehen.SetAnzahl(20'000);
    EXPECT_EQ(hoehen.Oben(2), 40);
    for (int i = 0; i < 4097; i++) // one range more than the store keeps
        hoehen.Setze(2 * i, 10);
    EXPECT_EQ(hoehen.Hoehe(0), 10);
    // Every measured row is 10 high, so the average for the others is 10 too: 20,000 times 10.
    EXPECT_EQ(hoehen.Oben(20'000), 200'000);
}

} // namespace
} // namespace Tervan::UI::Layout
