#pragma once

#include <chrono>
#include <thread>

namespace Tervan {

/// For tests: asks until the answer is yes, for a minute at most, since busy machines take their time.
/// `weiter` runs in between and lets happen what the test waits for.
template <typename Bis, typename Weiter>
bool WarteBis(Bis&& bis, Weiter&& weiter) {
    const auto ende = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    while (!bis()) {
        if (std::chrono::steady_clock::now() > ende)
            return false;
        weiter();
    }
    return true;
}

/// Other threads or programs bring about what the test waits for.
template <typename Bis>
bool WarteBis(Bis&& bis) {
    return WarteBis(bis, [] { std::this_thread::sleep_for(std::chrono::milliseconds(5)); });
}

} // namespace Tervan
