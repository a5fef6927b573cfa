#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace Tervan::Global::Sprachen {

class ICodeSprache;

/// How the lines of a text are indented.
struct Einrueckung {
    bool MitLeerzeichen;
    int32_t Weite; ///< of one level; 0 where there are tabs, whose width nobody knows

    bool operator==(const Einrueckung&) const = default;
    /// What the language demands, else what most lines do; comments tell nothing about the code. Nothing when
    /// none is indented.
    static std::optional<Einrueckung> Von(std::u16string_view text, const ICodeSprache* sprache = nullptr);
};

} // namespace Tervan::Global::Sprachen
