/*
 * Runs random insertions and removals on a KinderStand and on a plain vector side by side, and
 * compares them after each step. An earlier copy is compared along with them, so a change that
 * reached shared memory shows at once. The fixed seed makes a failure repeatable.
 */
#include "ui/core/TervanObject.h"

#include <gtest/gtest.h>

#include <random>

namespace Tervan::UI {
namespace {

using Liste = std::vector<const TervanObject*>;

Liste Inhalt(const KinderStand& stand) {
    Liste inhalt;
    for (const auto& kind : stand)
        inhalt.push_back(kind.get());
    return inhalt;
}

TEST(KinderStand, BleibtWieErGenommenWurde) {
    std::mt19937 zufall(1);
    auto zahl = [&](size_t n) { return std::uniform_int_distribution<size_t>(0, n - 1)(zufall); };
    for (int runde = 0; runde < 50; runde++) {
        KinderStand kinder, frueher;
        Liste soll, damals;
        // Mostly in front, mostly at the end, or anywhere.
        auto stelle = [&](size_t n) {
            // In the rounds that favour one end, one place in four is still random, so that work
            // at the end and in the middle mixes in one list.
            return runde % 3 == 0 ? zahl(n) : zahl(4) == 0 ? zahl(n) : runde % 3 == 1 ? 0 : n - 1;
        };
        for (int schritt = 0; schritt < 300; schritt++) {
            // Two of three steps insert, so lists grow to about a hundred.
            if (soll.empty() || zahl(3) > 0) {
                const auto kind = Neu<TervanObject>();
                const size_t ort = stelle(soll.size() + 1);
                kinder.FuegeEin(ort, kind);
                soll.insert(soll.begin() + ptrdiff_t(ort), kind.get());
            } else {
                const size_t ort = stelle(soll.size());
                EXPECT_EQ(kinder.Finde(*soll[ort]), ort);
                kinder.Entferne(ort);
                soll.erase(soll.begin() + ptrdiff_t(ort));
            }
            ASSERT_EQ(Inhalt(kinder), soll);
            ASSERT_EQ(Inhalt(frueher), damals);
            if (zahl(10) == 0)
                frueher = kinder, damals = soll;
        }
    }
}

} // namespace
} // namespace Tervan::UI
