#pragma once

#include <string_view>
#include <utility>

namespace Tervan::Studio::App {

/// From the "<" of the element whose name begins at `name` to behind its end; just the name where it has
/// none.
std::pair<size_t, size_t> Elementbereich(std::u16string_view text, size_t name);

} // namespace Tervan::Studio::App
