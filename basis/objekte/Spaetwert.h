#pragma once

#include <atomic>
#include <cstdint>

namespace Tervan {

/// A value that an object computes when it is first asked for. Several threads may
/// ask at once: each computes, one of them keeps its result.
template <typename T>
class Spaetwert {
public:
    template <typename F>
    T Hole(F&& berechne) const {
        if (stand_.load(std::memory_order_acquire) == Bekannt)
            return wert_;
        T wert = berechne();
        uint8_t stand = Unbekannt;
        if (stand_.compare_exchange_strong(stand, WirdGeschrieben, std::memory_order_relaxed)) {
            wert_ = wert;
            stand_.store(Bekannt, std::memory_order_release);
        }
        return wert;
    }
    /// For owners that change; nobody may be asking meanwhile.
    void Vergiss() { stand_.store(Unbekannt, std::memory_order_relaxed); }

private:
    enum : uint8_t { Unbekannt, WirdGeschrieben, Bekannt };
    mutable std::atomic<uint8_t> stand_ = Unbekannt;
    mutable T wert_{};
};

} // namespace Tervan
