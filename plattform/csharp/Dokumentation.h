#pragma once

#include "plattform/csharp/Welt.h"

namespace Tervan::CSharp {

/// "M:N.Type.Method(System.Int32)"
std::u16string DokuId(const Daten& symbol);
/// What stands behind "///" before a declaration that begins at `ort`; empty when there is nothing.
std::u16string DokuText(std::u16string_view text, int32_t ort);

} // namespace Tervan::CSharp
