#pragma once

#include <atomic>
#include <cstdint>

namespace Tervan {

/// A number that tells the threads of the process apart; never 0, never used again.
inline int32_t FadenId() {
    static constinit std::atomic<int32_t> zaehler = 0;
    constinit static thread_local int32_t id = 0;
    if (id == 0) [[unlikely]]
        id = ++zaehler;
    return id;
}

} // namespace Tervan
