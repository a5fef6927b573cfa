/*
 * Gives the time in milliseconds and runs the timers of the process. A Zeitgeber holds a shared
 * entry; Wecker sorts entries by due time and calls them one after another on its own thread.
 * While a Probeuhr has stopped the clock, that thread waits, and Gehe calls what is due on the
 * thread of its caller. The lock of Wecker guards the plan and the state of the entries, but isn't
 * held during a call.
 */
#include "basis/zahlen/Uhr.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/proben/Probeuhr.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>

namespace Tervan {

namespace {

std::atomic<int64_t> angehalten = 0; // what a test's clock shows; 0 while there is none

} // namespace

int64_t JetztMs() {
    if (const int64_t zeit = angehalten.load(std::memory_order_relaxed)) [[unlikely]]
        return zeit;
    auto seitStart = std::chrono::steady_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::milliseconds>(seitStart).count();
}

// platz is valid only while geplant is set; both change under the lock of Wecker.
struct Zeitgeber::Eintrag {
    using Plan = std::multimap<int64_t, std::shared_ptr<Eintrag>>;

    std::function<void()> ruf;
    Plan::iterator platz;
    bool geplant = false;
};

/// The thread that calls. It sleeps until the earliest time of the plan, or until that changes.
class Wecker {
public:
    static Wecker& Einer() {
        // Never destroyed: its thread runs until the process is gone.
        static Wecker& wecker = *new Wecker;
        return wecker;
    }

    void Plane(const std::shared_ptr<Zeitgeber::Eintrag>& eintrag, int64_t verzoegerung) {
        constexpr int64_t dreissigJahre = 1'000'000'000'000;
        // A negative delay means at once, and the upper bound keeps the sum from overflowing.
        int64_t wann = JetztMs() + std::clamp<int64_t>(verzoegerung, 0, dreissigJahre);
        std::lock_guard sperre(sperre_);
        // If the start throws, laeuft_ stays false and nothing has been planned.
        if (!laeuft_) // after a refusal the next timer tries again
            StarteFaden("Zeitgeber", [this] { Laufe(); });
        laeuft_ = true;
        if (eintrag->geplant)
            plan_.erase(eintrag->platz);
        eintrag->platz = plan_.emplace(wann, eintrag);
        eintrag->geplant = true;
        // Behind an earlier entry no wake-up is needed, as the thread looks at the plan again
        // after that one.
        if (eintrag->platz == plan_.begin())
            frueher_.notify_one();
    }

    void Streiche(Zeitgeber::Eintrag& eintrag) {
        std::lock_guard sperre(sperre_);
        if (std::exchange(eintrag.geplant, false))
            plan_.erase(eintrag.platz);
    }

    /// While the clock stands, this is done by whoever moves it.
    void RufeFaellige() {
        std::unique_lock sperre(sperre_);
        while (!plan_.empty() && plan_.begin()->first <= JetztMs())
            RufeErsten(sperre);
    }

private:
    [[noreturn]] void Laufe() {
        std::unique_lock sperre(sperre_);
        for (;;) {
            // Checked again after each wait, since a wake-up may be spurious or the plan may have
            // changed.
            if (plan_.empty() || angehalten) {
                frueher_.wait(sperre);
                continue;
            }
            const int64_t naechster = plan_.begin()->first;
            if (naechster > JetztMs()) {
                // Fits because JetztMs counts from the same steady_clock epoch.
                std::chrono::steady_clock::time_point wann{std::chrono::milliseconds(naechster)};
                frueher_.wait_until(sperre, wann);
                continue;
            }
            RufeErsten(sperre);
        }
    }
    // Takes the entry out before the call, so that ruf may set its own timer again. The lock is
    // open meanwhile, and the local pointer keeps the entry alive if its Zeitgeber goes.
    void RufeErsten(std::unique_lock<std::mutex>& sperre) {
        auto eintrag = std::move(plan_.begin()->second);
        eintrag->geplant = false;
        plan_.erase(plan_.begin());
        sperre.unlock();
        eintrag->ruf();
        // Before locking: if this is the last owner, what ruf has captured dies here, and a
        // Zeitgeber among it would want the same lock.
        eintrag.reset();
        sperre.lock();
    }

    std::mutex sperre_;
    std::condition_variable frueher_;
    Zeitgeber::Eintrag::Plan plan_;
    bool laeuft_ = false;
};

Zeitgeber::Zeitgeber(std::function<void()> ruf)
    : eintrag_(std::make_shared<Eintrag>(Eintrag{std::move(ruf)})) {}

// The plan shares the entry, so without this the call would still come.
Zeitgeber::~Zeitgeber() { Halte(); }

void Zeitgeber::Stelle(int64_t verzoegerung) { Wecker::Einer().Plane(eintrag_, verzoegerung); }

void Zeitgeber::Halte() { Wecker::Einer().Streiche(*eintrag_); }

void Zeitgeber::Einmal(int64_t verzoegerung, std::function<void()> ruf) {
    Wecker::Einer().Plane(std::make_shared<Eintrag>(Eintrag{std::move(ruf)}), verzoegerung);
}

Probeuhr::Probeuhr() { angehalten = JetztMs(); }

Probeuhr::~Probeuhr() {
    angehalten = 0;
    Zeitgeber::Einmal(0, [] {}); // wakes the thread
}

void Probeuhr::Gehe(int64_t dauer) {
    // The clock jumps in one step: after Gehe(30), calls due at 10 and 20 both see 30. One that
    // sets a timer to 0 has it called in the same Gehe.
    angehalten += dauer;
    Wecker::Einer().RufeFaellige();
}

} // namespace Tervan
