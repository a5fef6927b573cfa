#pragma once

#include "global/css/CssStylesheet.h"

namespace Tervan::Global::Css {

/// Reads CSS as browsers do: what can't be read is passed over and costs nothing else.
class CssParser {
public:
    /// Without a medium, all that is meant for media is left out. The width is in CSS pixels.
    static std::shared_ptr<const CssStylesheet> Parse(std::u16string_view css,
                                                      const CssLimits& limits = CssLimits::Default,
                                                      std::optional<std::u16string_view> mediaType = {},
                                                      std::optional<double> width = {});

    /// The content of a `style` attribute. The result refers to the text and to what `speicher` holds.
    static CssDeclarations ParseInlineDeclarations(std::u16string_view declarations, const CssLimits& limits,
                                                   std::pmr::memory_resource& speicher);
};

} // namespace Tervan::Global::Css
