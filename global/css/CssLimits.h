#pragma once

#include <cstdint>

namespace Tervan::Global::Css {

struct CssLimits {
    int32_t MaxCharacters = 1'000'000; ///< what stands behind them is not read
    int32_t MaxRules = 10'000;
    int32_t MaxDeclarations = 256; ///< of one block
    int32_t MaxCompounds = 32;     ///< of one selector; those with more are not supported

    static const CssLimits Default;
};
inline constexpr CssLimits CssLimits::Default{};

} // namespace Tervan::Global::Css
