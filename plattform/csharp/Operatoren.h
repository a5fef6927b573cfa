#pragma once

#include <cstddef>
#include <string_view>

/// Operators are methods with names of their own.
namespace Tervan::CSharp {

/// "op_UnaryNegation" for "-" with one parameter; nothing for what is no operator.
std::u16string_view Operatorname(std::u16string_view zeichen, size_t parameter);
/// "-", "implicit", "checked +"
std::u16string_view Operatorzeichen(std::u16string_view name);

} // namespace Tervan::CSharp
