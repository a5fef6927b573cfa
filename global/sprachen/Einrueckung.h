#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace Tervan::Global::Sprachen {

/// How the lines of a text are indented.
struct Einrueckung {
    bool MitLeerzeichen;
    int32_t Weite; ///< of one level; 0 where there are tabs, whose width nobody knows

    bool operator==(const Einrueckung&) const = default;
    /// What most lines do. Nothing when none is indented.
    static std::optional<Einrueckung> Von(std::u16string_view text);
};

} // namespace Tervan::Global::Sprachen
