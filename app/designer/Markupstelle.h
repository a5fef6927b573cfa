#pragma once

#include <string_view>
#include <utility>

namespace Tervan::Studio::App {

/// From the "<" of the element whose name begins at `name` to behind its end; just the name where it has
/// none.
std::pair<size_t, size_t> Elementbereich(std::u16string_view text, size_t name);

/// The first tag of an element, without its "<" and ">"; empty where there is none.
std::u16string_view Wurzeltag(std::u16string_view text);

} // namespace Tervan::Studio::App
