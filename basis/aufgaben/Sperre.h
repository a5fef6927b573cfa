#pragma once

#include "basis/aufgaben/Faden.h"

#include <mutex>

namespace Tervan {

/// A lock that its holder may take again, and that can tell whether the calling thread holds it. For
/// std::lock_guard and std::unique_lock.
class Sperre {
public:
    void lock() {
        if (!IstMeine()) {
            sperre_.lock();
            halter_.store(FadenId(), std::memory_order_relaxed);
        }
        tiefe_++;
    }
    void unlock() {
        if (--tiefe_ > 0)
            return;
        halter_.store(0, std::memory_order_relaxed);
        sperre_.unlock();
    }

    /// Whether the calling thread holds the lock.
    bool IstMeine() const { return halter_.load(std::memory_order_relaxed) == FadenId(); }
    /// For the holder: how often it has taken the lock.
    int Tiefe() const { return tiefe_; }

private:
    std::mutex sperre_;
    std::atomic<int32_t> halter_ = 0;
    int tiefe_ = 0;
};

} // namespace Tervan
