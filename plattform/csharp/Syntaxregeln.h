#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// What C# says of single words and literals.
namespace Tervan::CSharp {

/// The reserved words. Words that mean something at some places only, such as "var" or "record", are names.
// clang-format off
enum class Schluesselwort : uint8_t {
    None,
    Abstract, As, Base, Bool, Break, Byte, Case, Catch, Char, Checked, Class, Const, Continue, Decimal, Default, Delegate,
    Do, Double, Else, Enum, Event, Explicit, Extern, False, Finally, Fixed, Float, For, Foreach, Goto, If, Implicit, In, Int,
    Interface, Internal, Is, Lock, Long, Namespace, New, Null, Object, Operator, Out, Override, Params, Private, Protected,
    Public, Readonly, Ref, Return, Sbyte, Sealed, Short, Sizeof, Stackalloc, Static, String, Struct, Switch, This, Throw,
    True, Try, Typeof, Uint, Ulong, Unchecked, Unsafe, Ushort, Using, Virtual, Void, Volatile, While,
};
// clang-format on

namespace SyntaxFacts {
/// None for all that may be a name.
Schluesselwort GetKeywordKind(std::u16string_view text);
/// Also true for keywords; an "@" in front is no part of a name.
bool IsValidIdentifier(std::u16string_view text);
/// With "@" in front of keywords, as it has to stand in sources.
std::u16string Maskiere(std::u16string_view name);
} // namespace SyntaxFacts

namespace ObjectDisplay {
/// With quotes; what doesn't print is escaped.
std::u16string FormatLiteral(std::u16string_view text);
std::u16string FormatLiteral(char16_t zeichen);
} // namespace ObjectDisplay

} // namespace Tervan::CSharp
