#pragma once

#include <string_view>

namespace Tervan {

/// Raises the kind of error that stands for an errno value, with a German text that ends in the path, if
/// there is one.
[[noreturn]] void WirfSystemfehler(int nummer, std::u16string_view pfad = {});

} // namespace Tervan
