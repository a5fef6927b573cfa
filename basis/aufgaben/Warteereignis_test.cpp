/*
 * Drives the event and the lock through their public calls, alone and from several threads at
 * once. The counters are plain ints, so a failure to keep threads apart can show up as a wrong
 * sum.
 */
#include "basis/aufgaben/Warteereignis.h"

#include "basis/aufgaben/Sperre.h"

#include <thread>

#include <unistd.h>

#include <gtest/gtest.h>

using namespace Tervan;

namespace {

TEST(Warteereignis, LaesstEinenOderAlleDurch) {
    Warteereignis einer(Warteereignis::SelbstLoeschend), alle(Warteereignis::Bleibend);
    EXPECT_FALSE(einer.Warte(0) || alle.Warte(0));
    einer.Setze();
    // Two settings before anybody waits are taken by one reset, so the second wait on `einer`
    // below runs out of time.
    einer.Setze();
    alle.Setze();
    EXPECT_TRUE(einer.Warte() && alle.Warte() && alle.Warte());
    EXPECT_FALSE(einer.Warte(5));
    alle.Loesche();
    EXPECT_FALSE(alle.Warte(5));
}

// A bucket brigade: every signal lets exactly one of many threads pass.
TEST(Warteereignis, JedesSignalWecktEinenVonVielen) {
    constexpr int Faeden = 8, Runden = 4'000;
    Warteereignis weiter(Warteereignis::SelbstLoeschend);
    int zaehler = 0; // guarded by the event alone
    std::vector<std::thread> faeden;
    for (int i = 0; i < Faeden; i++)
        faeden.emplace_back([&] {
            for (int runde = 0; runde < Runden; runde++) {
                weiter.Warte();
                zaehler++;
                weiter.Setze();
            }
        });
    // Starts the chain: one signal goes round through 8 * 4'000 = 32'000 passes, and the last one
    // stays unused.
    weiter.Setze();
    for (auto& faden : faeden)
        faden.join();
    EXPECT_EQ(zaehler, Faeden * Runden);
}

TEST(Warteereignis, WartetZusammenMitAnderenDeskriptoren) {
    int rohr[2];
    ASSERT_EQ(pipe(rohr), 0);
    Warteereignis ereignis(Warteereignis::SelbstLoeschend);
    int beide[] = {ereignis.Deskriptor(), rohr[0]};
    EXPECT_EQ(WarteAufEinen(beide, 5), -1);
    std::thread schreiber([&] { EXPECT_EQ(write(rohr[1], "x", 1), 1); });
    EXPECT_EQ(WarteAufEinen(beide), 1);
    schreiber.join();
    ereignis.Setze();
    // The byte in the pipe was never read, so both are readable now and the lower position wins.
    EXPECT_EQ(WarteAufEinen(beide), 0);
    close(rohr[0]);
    close(rohr[1]);
}

TEST(Sperre, WeissWerSieHaelt) {
    Sperre sperre;
    int zaehler = 0;
    std::vector<std::thread> faeden;
    for (int i = 0; i < 8; i++)
        faeden.emplace_back([&] {
            for (int runde = 0; runde < 2'000; runde++) {
                EXPECT_FALSE(sperre.IstMeine());
                std::lock_guard aussen(sperre);
                {
                    std::lock_guard innen(sperre);
                    zaehler++;
                }
                // The inner guard only brought the depth from 2 back to 1, so the thread still
                // holds the lock.
                EXPECT_TRUE(sperre.IstMeine());
            }
        });
    for (auto& faden : faeden)
        faden.join();
    EXPECT_EQ(zaehler, 16'000);
    EXPECT_FALSE(sperre.IstMeine());
}

} // namespace
