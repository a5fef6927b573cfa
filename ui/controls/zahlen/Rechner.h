#pragma once

#include "basis/zahlen/Kultur.h"

#include <optional>

namespace Tervan::UI::Controls {

/// What people type instead of a number: "3*(2,5+1)". It knows + - * / ^, signs and parentheses; 2^3^2 is
/// 2^9, and -2^2 is 4. Nothing, where the text isn't wholly such a sum or the result is no number.
std::optional<double> Rechne(std::u16string_view ausdruck, const Kultur& kultur);

} // namespace Tervan::UI::Controls
