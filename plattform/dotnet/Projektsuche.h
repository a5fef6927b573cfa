#pragma once

#include <span>
#include <string>
#include <string_view>

namespace Tervan::Dotnet {

/// The project file that counts for the files of a folder: the first by name in it or in the nearest folder
/// above. None is looked for above the innermost of `grenzen` around the folder. Empty when there is none.
std::u16string SucheProjekt(std::u16string_view ordner, std::span<const std::u16string> grenzen);

/// The innermost of `grenzen` around a folder; empty without one.
std::u16string_view GrenzeFuer(std::u16string_view ordner, std::span<const std::u16string> grenzen);

} // namespace Tervan::Dotnet
