/*
 * Drives a dispatcher by hand from the thread that created it, and checks what ran, in which order
 * and on which thread. Queued callbacks leave letters in spur, and Abarbeiten runs one pass and
 * returns how many entries it took. Where other threads or timers take part, LaufeBis repeats such
 * passes until a condition holds.
 */
#include "ui/core/Dispatcher.h"

#include "basis/aufgaben/Aufgabe.h"
#include "basis/proben/Testfehler.h"
#include "ui/core/Anwendung.h"
#include "ui/core/DispatcherTimer.h"
#include "ui/core/TervanObject.h"

#include <gtest/gtest.h>
#include <thread>

namespace Tervan::UI {
namespace {

using Prio = DispatcherPrioritaet;

class DispatcherTest : public testing::Test {
protected:
    ~DispatcherTest() override { d->Dispose(); }
    auto Schreibe(char c) {
        return [this, c] { spur += c; };
    }
    /// Runs the loop of a host until the condition holds.
    template <typename F>
    void LaufeBis(F&& bedingung) {
        // Gives up after ten seconds, so that lost work fails the test instead of hanging it. An
        // empty pass waits on the handle rather than spinning. The condition is asked once more
        // after the loop, so it must not change anything.
        const int64_t ende = JetztMs() + 10'000;
        while (!bedingung() && JetztMs() < ende)
            if (d->Abarbeiten() == 0)
                d->Wartegriff().Warte(1'000);
        EXPECT_TRUE(bedingung());
    }
    Ref<Dispatcher> d = Dispatcher::Erzeuge();
    std::string spur;
};

TEST_F(DispatcherTest, HoeherePrioritaetLaeuftZuerstUndNachgereihtesBeimNaechstenMal) {
    d->Post(Prio::Hintergrund, Schreibe('h'));
    d->Post(Prio::Normal, [&] {
        spur += 'n';
        d->Post(Prio::Hintergrund, Schreibe('x'));
        d->Post(Prio::Eingabe, Schreibe('e'));
    });
    d->Post(Prio::Normal, Schreibe('m'));
    // Three entries are queued when the pass begins, so it takes no more than three. After n the
    // more urgent e overtakes m; h and x lie below Normal and stay for the next pass, in the order
    // they were posted.
    EXPECT_EQ(d->Abarbeiten(Prio::Normal), 3);
    EXPECT_EQ(spur, "nem");
    EXPECT_EQ(d->Abarbeiten(), 2);
    EXPECT_EQ(spur, "nemhx");
}

TEST_F(DispatcherTest, RingeWachsenUndBehaltenDieReihenfolge) {
    for (int runde = 0; runde < 3; runde++) {
        std::vector<int> folge;
        for (int i = 0; i < 10 + 20 * runde; i++)
            d->Post(Prio::Normal, [&folge, i] { folge.push_back(i); });
        d->Abarbeiten();
        EXPECT_EQ(folge.size(), size_t(10 + 20 * runde));
        EXPECT_TRUE(std::is_sorted(folge.begin(), folge.end()));
    }
}

TEST_F(DispatcherTest, EinFehlerVerlaesstDieSchleifeWennIhnNiemandNimmt) {
    auto wirf = [] { throw FormatException(u"so nicht"); };
    d->Post(Prio::Normal, wirf);
    d->Post(Prio::Normal, Schreibe('a'));
    EXPECT_THROW(d->Abarbeiten(), FormatException);
    // The entry that threw has left the queue, so only a remains.
    EXPECT_EQ(d->Abarbeiten(), 1);

    Rueckruf<UnbehandelteAusnahmeEventArgs&> nimm([](UnbehandelteAusnahmeEventArgs& e) { e.Handled = true; });
    Anwendung::UnhandledException += nimm;
    d->Post(Prio::Normal, wirf);
    d->Post(Prio::Normal, Schreibe('b'));
    // A failure that the handler took does not end the pass, and its entry counts as run.
    EXPECT_EQ(d->Abarbeiten(), 2);
    // The event is shared by the whole program; a handler left behind would take the failures of
    // later tests too.
    Anwendung::UnhandledException -= nimm;
    EXPECT_EQ(spur, "ab");
}

TEST_F(DispatcherTest, InvokeWartetUndBringtDenFehler) {
    std::string fehler;
    std::atomic<bool> fertig = false;
    std::thread faden([&] {
        d->Invoke(Schreibe('i'));
        fehler = Fehlertext([&] { d->Invoke([] { throw FormatException(u"falsch"); }); });
        fertig = true;
        // Wakes the loop, which could otherwise sit in its wait for up to a second after fertig
        // was set.
        d->Post(Prio::Normal, [] {});
    });
    LaufeBis([&] { return fertig.load(); });
    faden.join();
    EXPECT_EQ(spur, "i");
    EXPECT_EQ(fehler, "FormatException: falsch");
}

TEST(Dispatcher, WerBeimEndeWartetErfaehrtEs) {
    Ref<Dispatcher> d = Dispatcher::Erzeuge();
    std::string fehler;
    std::thread faden([&] { fehler = Fehlertext([&] { d->Invoke([] { FAIL(); }); }); });
    // Dispose must find the entry already queued. Any earlier, and Invoke would meet a dispatcher
    // that has ended, which is told with another message.
    while (d->Anzahl() == 0)
        std::this_thread::yield();
    d->Dispose();
    d->Dispose();
    faden.join();
    EXPECT_EQ(fehler, "ObjectDisposedException: Der Dispatcher wurde beendet, bevor die Arbeit lief.");
    EXPECT_EQ(Fehlertext([&] { d->Post(Prio::Normal, [] {}); }),
              "ObjectDisposedException: Der Dispatcher ist beendet.");
    EXPECT_FALSE(Dispatcher::Aktuell());
    Dispatcher::Erzeuge()->Dispose();
}

TEST_F(DispatcherTest, EineVolleSchlangeNimmtNichtsMehr) {
    for (int i = 0; i < Dispatcher::MaxEintraege; i++)
        d->Post(Prio::Normal, [] {});
    EXPECT_EQ(Fehlertext([&] { d->Post(Prio::Normal, [] {}); }),
              "InvalidOperationException: Mehr als 1048576 Arbeiten eingereiht.");
    EXPECT_EQ(d->Abarbeiten(), Dispatcher::MaxEintraege);
}

Aufgabe<void> Pendle(Dispatcher& d, std::string& spur) {
    Aufgabenquelle<void> quelle;
    Aufgabe<void> fremde = quelle.HoleAufgabe();
    // The detached thread owns the source and completes it before or after the co_await, whichever
    // comes first. In both cases the coroutine has to go on where it began.
    std::thread([q = std::move(quelle)] { q.Setze(); }).detach();
    co_await fremde;
    spur += &d == Dispatcher::Aktuell() ? "daheim" : "fremd";
}

TEST_F(DispatcherTest, ErwartetesGehtDaheimWeiter) {
    auto aufgabe = Pendle(*d, spur);
    LaufeBis([&] { return !spur.empty(); });
    EXPECT_EQ(spur, "daheim");
}

TEST_F(DispatcherTest, FadengebundeneObjekteSterbenDaheim) {
    struct Zeuge : TervanObject {
        TERVAN_KLASSE(Zeuge, TervanObject, u"Test")

    public:
        explicit Zeuge(int32_t& faden) : faden_(faden) {}
        ~Zeuge() override { faden_ = FadenId(); }
        int32_t& faden_;
    };
    int32_t gestorbenAuf = 0;
    Ref<Zeuge> zeuge = Neu<Zeuge>(gestorbenAuf);
    // The only reference moves into the thread and is dropped there. The destructor must not run
    // on that thread: gestorbenAuf stays 0 until a pass at home.
    std::thread([z = std::move(zeuge)]() mutable { z = nullptr; }).join();
    EXPECT_EQ(gestorbenAuf, 0);
    d->Abarbeiten();
    EXPECT_EQ(gestorbenAuf, FadenId());
}

// Timers --------------------------------------------------------------------------------

TEST_F(DispatcherTest, ZeitgeberTickenDerReiheNachUndBisZumHalt) {
    auto mache = [&](char c, TimeSpan interval) {
        auto timer = Neu<DispatcherTimer>();
        timer->SetInterval(interval);
        timer->Tick += [this, c](DispatcherTimer& t) {
            spur += c;
            if (std::count(spur.begin(), spur.end(), c) == 2)
                t.Stop();
        };
        timer->Start();
        return timer;
    };
    using namespace std::chrono_literals;
    // Started first with the same interval, a is due no later than b and ticks first. Each stops
    // itself at its second tick, which makes four letters.
    auto a = mache('a', 10ms);
    auto b = mache('b', 10ms), nie = mache('n', 24h);
    LaufeBis([&] { return !a->IsEnabled() && !b->IsEnabled(); });
    EXPECT_EQ(spur.front(), 'a');
    EXPECT_EQ(spur.size(), 4);
    EXPECT_TRUE(nie->IsEnabled());
    nie->Stop();
}

TEST_F(DispatcherTest, EinHaltGiltAuchFuerEingereihteTicks) {
    auto timer = Neu<DispatcherTimer>(Prio::Hintergrund);
    timer->Tick += [&](DispatcherTimer&) { spur += 't'; };
    timer->Start();
    // With an interval of 0 the tick is queued in this very pass, but behind this more urgent
    // entry. By the time its turn comes the timer is stopped, and it must not fire.
    d->Post(Prio::Eingabe, [&] { timer->Stop(); });
    d->Abarbeiten();
    EXPECT_EQ(spur, "");
    timer->Start();
    EXPECT_EQ(d->Abarbeiten(), 1);
    EXPECT_EQ(d->Abarbeiten(), 1); // an interval of 0 ticks once in every pass
    EXPECT_EQ(spur, "tt");
}

TEST_F(DispatcherTest, IntervalleHabenGrenzen) {
    auto timer = Neu<DispatcherTimer>();
    timer->SetInterval(std::chrono::milliseconds(2147483647));
    EXPECT_EQ(Fehlertext([&] { timer->SetInterval(std::chrono::milliseconds(2147483648)); }),
              "ArgumentOutOfRangeException value: Das Intervall muss zwischen 0 und 2147483647 Millisekunden "
              "liegen.");
    EXPECT_EQ(timer->Interval(), std::chrono::milliseconds(2147483647));
    EXPECT_EQ(Fehlertext([] { Neu<DispatcherTimer>(DispatcherPrioritaet(5)); }),
              "ArgumentOutOfRangeException prioritaet: Unbekannter Vorrang.");
}

TEST_F(DispatcherTest, VieleFaedenReihenEin) {
    constexpr int Faeden = 8, Jeder = 2'000;
    // A plain int will do, as the entries run on the test thread alone, whichever thread posted
    // them.
    int summe = 0;
    std::vector<std::thread> faeden;
    for (int i = 0; i < Faeden; i++)
        faeden.emplace_back([&] {
            for (int n = 0; n < Jeder; n++)
                d->Post(Prio(n % 5), [&] { summe++; });
        });
    LaufeBis([&] { return summe == Faeden * Jeder; });
    for (auto& faden : faeden)
        faden.join();
}

} // namespace
} // namespace Tervan::UI
