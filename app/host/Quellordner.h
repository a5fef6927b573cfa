#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Tervan::Studio {

/// What a C compiler has to be told of a folder that doesn't say how it is built: where its headers are, and
/// that they are C, if there is no C++.
std::vector<std::u16string> Uebersetzerschalter(std::u16string_view ordner);

} // namespace Tervan::Studio
