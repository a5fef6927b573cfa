#pragma once

#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace Tervan::Studio {

/// In which folders make works, from which its programs name files. It says when it enters one and leaves it
/// again, on another stream than the errors, so what it has left counts for a while. Any thread may use it.
class Makeordner {
public:
    explicit Makeordner(std::u16string anfangs) : ordner_{std::move(anfangs)} {}

    void Folge(std::u16string_view zeile);
    /// The likeliest first.
    std::vector<std::u16string> Alle() const;

private:
    mutable std::mutex sperre_;
    std::vector<std::u16string> ordner_;
};

} // namespace Tervan::Studio
