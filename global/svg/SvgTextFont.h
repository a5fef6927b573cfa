#pragma once

#include "global/fonts/Standard14Fonts.h"

#include <string>

namespace Tervan::Global::Svg {

struct SvgTextFont {
    /// The standard font that comes nearest to a list of families such as "Lato, serif". `matched` is the
    /// family that decided, as written; empty if none is known.
    static Fonts::StandardFont Resolve(std::u16string_view fontFamily, bool bold, bool italic,
                                       std::u16string_view* matched = nullptr);
};

} // namespace Tervan::Global::Svg
