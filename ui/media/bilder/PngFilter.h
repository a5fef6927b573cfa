#pragma once

#include <cstddef>
#include <cstdint>

namespace Tervan::UI::Media {

/// How far the rows below may be read, and `ziel` be written, beyond their length.
constexpr size_t PngFilterUeberhang = 8;

/// Undoes the filter of one row. `oben` is the finished row above, zeros for the
/// first; left neighbours are `pixelbytes` away. `ziel` must be memory of its own.
/// The filter type is 0 to 4.
void Unfilter(int typ, const uint8_t* zeile, const uint8_t* oben, uint8_t* ziel, size_t laenge,
              int pixelbytes);

} // namespace Tervan::UI::Media
