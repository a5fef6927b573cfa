#pragma once

#include <optional>
#include <string>

namespace Tervan::CSharp {

/// What a text literal stands for: "…", @"…", """…""". Nothing for one with holes.
std::optional<std::u16string> Textwert(std::u16string_view literal);
/// Of 'x'.
char16_t Zeichenwert(std::u16string_view literal);

} // namespace Tervan::CSharp
