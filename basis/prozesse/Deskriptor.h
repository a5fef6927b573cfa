#pragma once

#include <utility>

#include <unistd.h>

namespace Tervan {

/// Owns a descriptor of the system and closes it. Negative ones stand for none.
class Deskriptor {
public:
    Deskriptor() = default;
    explicit Deskriptor(int nummer) : nummer_(nummer) {}
    Deskriptor(Deskriptor&& d) noexcept : nummer_(std::exchange(d.nummer_, -1)) {}
    Deskriptor& operator=(Deskriptor&& d) noexcept {
        std::swap(nummer_, d.nummer_);
        return *this;
    }
    ~Deskriptor() {
        if (nummer_ >= 0)
            close(nummer_);
    }

    int Nummer() const { return nummer_; }
    explicit operator bool() const { return nummer_ >= 0; }

private:
    int nummer_ = -1;
};

} // namespace Tervan
