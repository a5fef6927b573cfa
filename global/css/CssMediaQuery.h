#pragma once

#include <optional>
#include <string_view>

namespace Tervan::Global::Css {

enum class CssMediaMatch { Applies, DoesNotApply, Unsupported };

struct CssMediaQuery {
    /// Whether what stands behind "@media" holds for a medium such as "screen" or "print". The width is in
    /// CSS pixels; without it, queries that ask for it can't be answered.
    static CssMediaMatch Evaluate(std::u16string_view query, std::u16string_view mediaType,
                                  std::optional<double> width = {});
};

} // namespace Tervan::Global::Css
