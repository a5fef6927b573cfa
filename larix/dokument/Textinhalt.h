#pragma once

#include <string>
#include <string_view>

namespace Tervan::UI::Larix {

/// A text between elements as it counts: runs of white space are one space, and none at the ends.
std::u16string Normalisiere(std::u16string_view text, bool amAnfang, bool amEnde);
/// Whether nothing is left of it. A no-break space counts.
inline bool IstLeererInhalt(std::u16string_view text) { return Normalisiere(text, true, true).empty(); }

} // namespace Tervan::UI::Larix
