#pragma once

#include <cstddef>
#include <cstdint>

namespace Tervan {

/// A number for each code point in little memory and two loads. The tables are
/// written by tools/unicode/tabelle.py.
template <typename I, size_t N, typename W, size_t M>
struct Stufentabelle {
    const I (&index)[N];
    const W (&werte)[M];

    constexpr W operator[](char32_t c) const {
        size_t block = c >> 7;
        return werte[size_t{index[block < N ? block : N - 1]} << 7 | (c & 127)];
    }
};
template <typename I, size_t N, typename W, size_t M>
Stufentabelle(const I (&)[N], const W (&)[M]) -> Stufentabelle<I, N, W, M>;

} // namespace Tervan
