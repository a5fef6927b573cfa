#pragma once

#include <utility>
#include <vector>

namespace Tervan::Studio::App {

/// Static objects that make themselves known by being there, each in the source file that it stands for. The
/// program takes in all files of this room, also those that nothing names.
template <typename T>
class Bekannte {
public:
    Bekannte(const Bekannte&) = delete;

    /// In no order.
    static std::vector<const T*> Alle() {
        std::vector<const T*> alle;
        for (const Bekannte* b = erste_; b; b = b->naechste_)
            alle.push_back(static_cast<const T*>(b));
        return alle;
    }

protected:
    Bekannte() : naechste_(std::exchange(erste_, this)) {}

private:
    const Bekannte* const naechste_;
    static constinit inline const Bekannte* erste_ = nullptr;
};

} // namespace Tervan::Studio::App
