/*
 * Tests the timers against the real clock and their real thread. Events hold that thread or wait
 * for it, so the results don't hang on lucky timing. Covered are replanning and stopping, a thread
 * that can't be started, the end of a timer during its call, and use from several threads at once.
 */
#include "basis/zahlen/Uhr.h"

#include "basis/aufgaben/Warteereignis.h"

#include <system_error>
#include <thread>

#include <pthread.h>
#include <unistd.h>

#include <gtest/gtest.h>

using namespace Tervan;

namespace {

TEST(Zeitgeber, RuftEinmalUndNurWennNichtsDazwischenkam) {
    Warteereignis begonnen(Warteereignis::Bleibend), frei(Warteereignis::Bleibend);
    Warteereignis gerufen(Warteereignis::SelbstLoeschend);
    int gehalten = 0, umgestellt = 0;
    int64_t wann = 0;
    // Keeps the one timer thread busy until frei is set.
    Zeitgeber sperrt([&] {
        begonnen.Setze();
        frei.Warte();
    });
    Zeitgeber erster([&] { gehalten++; });
    Zeitgeber zweiter([&] {
        umgestellt++;
        wann = JetztMs();
        gerufen.Setze();
    });
    // While the thread of the timers is held up, nothing can be called too early.
    sperrt.Stelle(0);
    ASSERT_TRUE(begonnen.Warte(10'000));
    erster.Stelle(0);
    erster.Halte();
    zweiter.Stelle(0);
    zweiter.Stelle(60'000);
    // Taken before the delay is set, so the difference can't come out below 30 ms through a pause
    // of this thread.
    int64_t anfang = JetztMs();
    zweiter.Stelle(30);
    frei.Setze();
    ASSERT_TRUE(gerufen.Warte(10'000));
    EXPECT_GE(wann - anfang, 30);
    // A timer that has called can be set again.
    zweiter.Stelle(0);
    ASSERT_TRUE(gerufen.Warte(10'000));
    // About 50 days. Cut to 32 bits with a sign this would be -2 and call at once.
    zweiter.Stelle(4'294'967'294);
    EXPECT_FALSE(gerufen.Warte(20));
    EXPECT_EQ(gehalten, 0);
    EXPECT_EQ(umgestellt, 2);
}

TEST(Zeitgeber, EinVerweigerterFadenKostetNurDiesenRuf) {
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // in a process without the thread of the timers
    // With a stack of 2^46 bytes the thread can't start, and Einmal must throw. With the old
    // settings the next call has to start it and get through. _exit leaves without destructors, as
    // the timer thread is still running.
    EXPECT_EXIT(
        {
            pthread_attr_t angaben;
            pthread_getattr_default_np(&angaben);
            const pthread_attr_t vorher = angaben;
            pthread_attr_setstacksize(&angaben, size_t(1) << 46); // nobody has so much memory
            pthread_setattr_default_np(&angaben);
            Warteereignis gerufen(Warteereignis::Bleibend);
            EXPECT_THROW(Zeitgeber::Einmal(0, [] {}), std::system_error);
            pthread_setattr_default_np(&vorher);
            Zeitgeber::Einmal(0, [&] { gerufen.Setze(); });
            _exit(gerufen.Warte(10'000) && !testing::Test::HasFailure() ? 0 : 1);
        },
        testing::ExitedWithCode(0), "");
}

// The owner may end a timer under a lock that the running call wants.
TEST(Zeitgeber, SeinEndeWartetNichtAufEinenLaufendenRuf) {
    // Shared and captured by value, because the call goes on after the timer has ended and perhaps
    // after the test.
    auto sperre = std::make_shared<std::mutex>();
    auto begonnen = std::make_shared<Warteereignis>(Warteereignis::Bleibend);
    std::unique_lock gehalten(*sperre);
    std::optional<Zeitgeber> zeitgeber;
    zeitgeber.emplace([=] {
        begonnen->Setze();
        std::lock_guard wartet(*sperre);
    });
    zeitgeber->Stelle(0);
    ASSERT_TRUE(begonnen->Warte(10'000));
    // The call is now held up by the lock this thread owns; a destructor that waited for it would
    // never return.
    zeitgeber.reset();
}

TEST(Zeitgeber, VieleFaedenStellenUndHalten) {
    std::atomic<int> rufe = 0;
    std::vector<std::thread> faeden;
    for (int f = 0; f < 8; f++)
        faeden.emplace_back([&, f] {
            for (int i = 0; i < 500; i++) {
                Zeitgeber zeitgeber([&] { rufe++; });
                zeitgeber.Stelle(i % 3);
                // Ten times in each thread the first plan gets time to run; otherwise it is mostly
                // replaced or cancelled at once.
                if (i % 50 == f)
                    std::this_thread::sleep_for(std::chrono::milliseconds(3));
                zeitgeber.Stelle(i % 2);
            }
        });
    for (auto& faden : faeden)
        faden.join();
    // A call that had begun may still run: let the next one of the same thread pass.
    Warteereignis danach(Warteereignis::Bleibend);
    // Calls run one after another on the same thread, so once this one is through, none of the
    // earlier ones can still touch rufe.
    Zeitgeber letzter([&] { danach.Setze(); });
    letzter.Stelle(0);
    ASSERT_TRUE(danach.Warte(10'000));
    // How many calls get through depends on timing; that the threads end without a deadlock counts
    // as much.
    EXPECT_GT(rufe, 0);
}

} // namespace
