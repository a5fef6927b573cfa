#pragma once

#include <string>
#include <string_view>

namespace Tervan {

/// Where links lead to, also when there is nothing yet: the same for all paths of a file. Looks at the disk.
/// An empty path stays empty.
std::u16string EchterPfad(std::u16string_view pfad);
/// The same, but a link to the file itself stays: compilers look beside that for what the file includes.
std::u16string OhneOrdnerverweise(std::u16string_view pfad);

} // namespace Tervan
