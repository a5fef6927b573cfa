#pragma once

#include <cstdint>

namespace Tervan::UI::Raster {

// The library's floor and ceil are calls, and every edge and glyph needs them.

/// For numbers that fit.
template <typename T>
inline int32_t Abgerundet(T x) {
    int32_t ganz = static_cast<int32_t>(x);
    return ganz - (x < static_cast<T>(ganz));
}
template <typename T>
inline int32_t Aufgerundet(T x) {
    int32_t ganz = static_cast<int32_t>(x);
    return ganz + (x > static_cast<T>(ganz));
}

} // namespace Tervan::UI::Raster
