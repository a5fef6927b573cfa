/*
 * Plays 100 random runs of 100 steps against the real dispatcher and a small model of it, and
 * stops at the first step where they differ. A step carries out one action and then runs one pass;
 * whatever runs there goes through Laeuft, which notes it in Spur and carries out the next action
 * from Drehbuch. Queues and timers are not reset between steps, so leftovers of one pass meet the
 * actions of later ones.
 */
#include "basis/proben/Probeuhr.h"
#include "basis/zahlen/Uhr.h"
#include "ui/core/Dispatcher.h"
#include "ui/core/DispatcherTimer.h"

#include <gtest/gtest.h>

#include <deque>
#include <random>

// Work and timers that post more work and set timers, in a dispatcher and in a few plain lists: the same must
// run in both, in the same order.

namespace Tervan::UI {
namespace {

constexpr int Anzahl = 4; // of the timers, two of each priority

// The test draws Was as a number below 5, so a further action needs a higher bound there.
struct Tat {
    enum { Nichts, Poste, Starte, Halte, Stelle } Was;
    int Prioritaet, Timer, Millisekunden;
};

class Welt {
public:
    virtual ~Welt() = default;
    virtual void Tue(const Tat& tat) = 0;
    virtual int Abarbeiten(int minimum) = 0;

    std::string Spur;
    std::deque<Tat> Drehbuch; // whatever runs does what comes next in it

protected:
    void Laeuft(const char* was, int nummer) {
        Spur += was + std::to_string(nummer) + " ";
        if (Drehbuch.empty())
            return;
        const Tat tat = Drehbuch.front();
        Drehbuch.pop_front();
        Tue(tat);
    }
    int arbeiten_ = 0;
};

class Regeln final : public Welt {
public:
    void Tue(const Tat& tat) override {
        Timer& timer = timer_[tat.Timer];
        switch (tat.Was) {
        case Tat::Nichts:
            return;
        case Tat::Poste:
            return reihen_[tat.Prioritaet].push_back([this, n = ++arbeiten_] { Laeuft("work ", n); });
        case Tat::Starte:
            return timer.Stand == Ruht ? Plane(timer) : void();
        case Tat::Halte:
            timer.Stand = Ruht;
            return;
        case Tat::Stelle:
            timer.Millisekunden = tat.Millisekunden;
            // A running timer starts over from now. If its tick was queued already, that entry
            // lapses.
            return timer.Stand != Ruht ? Plane(timer) : void();
        }
    }
    int Abarbeiten(int minimum) override {
        std::vector<Timer*> faellige;
        for (Timer& t : timer_)
            if (t.Stand == Geplant && t.Zeit <= JetztMs())
                faellige.push_back(&t);
        std::ranges::sort(faellige, {}, [](Timer* t) { return std::pair(t->Zeit, t->Folge); });
        for (Timer* t : faellige) {
            t->Stand = Eingereiht;
            // Timers 0 and 1 go to priority 0, timers 2 and 3 to priority 1, as in Wirklichkeit.
            reihen_[(t - timer_) / 2].push_back([this, t] {
                if (t->Stand == Eingereiht) { // not when it was stopped or set anew meanwhile
                    // Planned before the handler runs, so that a handler that stops or sets the
                    // timer has the last word. The other way round, a stopped timer would come
                    // back to life.
                    Plane(*t);
                    Laeuft("timer ", int(t - timer_));
                }
            });
        }
        size_t hoechstens = 0; // what comes to it now waits for the next time
        // Counts what lies below the minimum too. With three entries at priority 0 and one at 4, a
        // pass down to 4 may take four, if each one posts another there.
        for (const auto& reihe : reihen_)
            hoechstens += reihe.size();
        int gelaufen = 0;
        for (int p = 4; p >= minimum && gelaufen < int(hoechstens); p--)
            if (!reihen_[p].empty()) {
                // Taken out before it runs, since it may add to the same queue. A lapsed tick
                // still counts as run.
                const auto arbeit = std::move(reihen_[p].front());
                reihen_[p].pop_front();
                arbeit();
                gelaufen++;
                p = 5; // there may be something more urgent now
            }
        return gelaufen;
    }

private:
    enum Zustand { Ruht, Geplant, Eingereiht };
    struct Timer {
        Zustand Stand = Ruht;
        int Millisekunden = 0, Folge = 0;
        int64_t Zeit = 0;
    };
    // At time 100 with 15 milliseconds it is due at 115. The new Folge puts it behind timers
    // planned earlier for the same time.
    void Plane(Timer& t) { t = {Geplant, t.Millisekunden, ++folge_, JetztMs() + t.Millisekunden}; }

    std::deque<std::function<void()>> reihen_[5];
    Timer timer_[Anzahl];
    int folge_ = 0;
};

class Wirklichkeit final : public Welt {
public:
    Wirklichkeit() {
        for (int i = 0; i < Anzahl; i++) {
            timer_[i] = Neu<DispatcherTimer>(DispatcherPrioritaet(i / 2));
            timer_[i]->Tick += [this, i](DispatcherTimer&) { Laeuft("timer ", i); };
        }
    }
    ~Wirklichkeit() override { dispatcher_->Dispose(); }
    void Tue(const Tat& tat) override {
        DispatcherTimer& timer = *timer_[tat.Timer];
        switch (tat.Was) {
        case Tat::Nichts:
            return;
        case Tat::Poste:
            return dispatcher_->Post(DispatcherPrioritaet(tat.Prioritaet),
                                     [this, n = ++arbeiten_] { Laeuft("work ", n); });
        case Tat::Starte:
            return timer.Start();
        case Tat::Halte:
            return timer.Stop();
        case Tat::Stelle:
            return timer.SetInterval(std::chrono::milliseconds(tat.Millisekunden));
        }
    }
    int Abarbeiten(int minimum) override { return dispatcher_->Abarbeiten(DispatcherPrioritaet(minimum)); }

private:
    const Ref<Dispatcher> dispatcher_ = Dispatcher::Erzeuge();
    Ref<DispatcherTimer> timer_[Anzahl];
};

TEST(Dispatchermodell, EsLaeuftWasDieRegelnSagen) {
    for (uint32_t saat = 0; saat < 100; saat++) {
        std::mt19937 zufall(saat);
        auto zahl = [&](int n) { return int(zufall() % unsigned(n)); };
        // Braces evaluate from left to right, so the same seed gives the same actions.
        auto tat = [&] { return Tat{decltype(Tat::Was)(zahl(5)), zahl(5), zahl(Anzahl), zahl(4) * 5}; };
        Probeuhr uhr;
        Regeln regeln;
        Wirklichkeit wirklichkeit;
        for (int i = 0; i < 100; i++) {
            const Tat erste = tat();
            std::deque<Tat> drehbuch(size_t(zahl(6)));
            std::ranges::generate(drehbuch, tat);
            // 0 in about six cases of ten, else 1 to 4 with equal chance.
            const int minimum = zahl(2) * zahl(5);
            auto lebe = [&](Welt& welt) {
                welt.Spur.clear();
                welt.Drehbuch = drehbuch;
                welt.Tue(erste);
                const int gelaufen = welt.Abarbeiten(minimum);
                return welt.Spur + "= " + std::to_string(gelaufen);
            };
            // The clock moves only between steps, so it doesn't matter which world is evaluated
            // first.
            ASSERT_EQ(lebe(wirklichkeit), lebe(regeln)) << "seed " << saat << ", step " << i;
            uhr.Gehe(zahl(12));
        }
    }
}

} // namespace
} // namespace Tervan::UI
