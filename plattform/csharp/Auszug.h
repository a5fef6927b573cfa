#pragma once

#include "plattform/csharp/Compilation.h"

#include <set>

namespace Tervan::CSharp {

/// What an assembly declares, one fact a line: "N.Type method public static M(int a) : string". The same
/// lines can be had from what a compiler makes of them.
std::set<std::u16string> Auszug(const IAssemblySymbol& gruppe);

} // namespace Tervan::CSharp
