#pragma once

#include "larix/dokument/Textfehler.h"

#include <optional>
#include <string_view>

namespace Tervan::UI::Larix {

/// Checks path text ("M0,0 L10,10 Z") where no geometry is needed.
class PfadPruefer {
public:
    /// The first fault, or nothing.
    static std::optional<Textfehler> Pruefe(std::u16string_view text);
};

} // namespace Tervan::UI::Larix
