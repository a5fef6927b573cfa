#pragma once

#include "basis/json/Json.h"

#include <atomic>

namespace Tervan {

/// Memory of one or more values, which goes with the last of them.
struct Json::Block {
    std::atomic<int64_t> Halter;
    void Gib(int64_t anzahl);
};

/// Gives the values of one text their places side by side.
class Json::Halde {
public:
    explicit Halde(size_t textlaenge);
    Halde(const Halde&) = delete;
    ~Halde() { Schliesse(); }
    Platz Nimm(size_t bytes);

private:
    void Schliesse();

    static constexpr int64_t Vorschuss = int64_t(1) << 62; // holds the block until it is full
    const size_t groesse_;
    Block* block_ = nullptr;
    std::byte *frei_ = nullptr, *ende_ = nullptr;
    int64_t vergeben_ = 0;
};

} // namespace Tervan
