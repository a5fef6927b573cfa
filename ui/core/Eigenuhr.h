#pragma once

#include "basis/aufgaben/Faden.h"
#include "basis/zahlen/Uhr.h"

#include <algorithm>
#include <atomic>
#include <limits>

namespace Tervan::UI {

/// For a host that sleeps no longer than until the next timer of its thread: no other thread has to wake it
/// for that. There is one at most.
class Eigenuhr {
public:
    Eigenuhr() {
        naechste_ = Nie; // what runs already still has its clock
        faden_ = FadenId();
    }
    Eigenuhr(const Eigenuhr&) = delete;
    ~Eigenuhr() { faden_ = 0; }

    /// How long the thread may sleep; Endlos while no timer runs.
    int64_t Rest() const {
        const int64_t naechste = naechste_;
        return naechste == Nie ? Endlos : std::max<int64_t>(naechste - JetztMs(), 0);
    }

private:
    friend class Dispatcher;
    static constexpr int64_t Nie = std::numeric_limits<int64_t>::max();
    static inline std::atomic<int32_t> faden_ = 0;
    static inline std::atomic<int64_t> naechste_ = Nie;
};

} // namespace Tervan::UI
