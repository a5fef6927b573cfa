#pragma once

#include "basis/zahlen/Uhr.h"

#include <functional>
#include <mutex>

namespace Tervan::Studio {

/// Lets 10,000 lines a minute through, for output that may have no end. Any thread may ask.
class Drossel {
public:
    static constexpr int32_t MaxZeilen = 10'000;
    static constexpr int64_t Fenster = 60'000;

    explicit Drossel(std::function<int64_t()> uhr = JetztMs) : uhr_(std::move(uhr)), beginn_(uhr_()) {}

    /// Counts a line; whether it may pass.
    bool Durch() {
        std::lock_guard halt(sperre_);
        if (int64_t jetzt = uhr_(); jetzt - beginn_ >= Fenster) {
            beginn_ = jetzt;
            zeilen_ = 0;
            hinweis_ = false;
        }
        return ++zeilen_ <= MaxZeilen;
    }
    /// True once in a minute: time to say that lines are missing.
    bool HinweisFaellig() {
        std::lock_guard halt(sperre_);
        return !std::exchange(hinweis_, true);
    }

private:
    const std::function<int64_t()> uhr_;
    std::mutex sperre_;
    int64_t beginn_;
    int64_t zeilen_ = 0;
    bool hinweis_ = false;
};

} // namespace Tervan::Studio
