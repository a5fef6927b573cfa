#pragma once

#include <string_view>

namespace Tervan::UI::Larix {

/// The namespace of elements and their properties.
inline constexpr std::u16string_view MarkupNamensraum = u"urn:tervan:larix";
/// The namespace of the language itself: x:Name, x:Class, x:Static …
inline constexpr std::u16string_view XNamensraum = u"urn:tervan:larix:x";

} // namespace Tervan::UI::Larix
