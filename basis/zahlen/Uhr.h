#pragma once

#include <cstdint>
#include <functional>
#include <memory>

namespace Tervan {

/// The clock for input, frames and timers: milliseconds since some moment before the start; never goes back.
int64_t JetztMs();

/// A time-out that never comes.
inline constexpr int64_t Endlos = -1;

/// A one-shot timer. It calls on the thread that serves all timers of the process, so the call has to be
/// short, may not fail, and reaches its target through something that tells when the target is gone.
class Zeitgeber {
public:
    explicit Zeitgeber(std::function<void()> ruf);
    /// Neither this nor Halte() waits for a call that has begun.
    ~Zeitgeber();
    Zeitgeber(const Zeitgeber&) = delete;
    Zeitgeber& operator=(const Zeitgeber&) = delete;

    /// Calls once, that many milliseconds from now, in place of an earlier plan.
    void Stelle(int64_t verzoegerung);
    void Halte();

    /// Calls once without a timer to hold.
    static void Einmal(int64_t verzoegerung, std::function<void()> ruf);

private:
    friend class Wecker;
    struct Eintrag;
    std::shared_ptr<Eintrag> eintrag_;
};

} // namespace Tervan
