#pragma once

#include "basis/text/Text.h"

namespace Tervan::Global::Sprachen {

/// The words behind which somebody makes a name. Those with a "^" begin their line, and that isn't indented:
/// "^struct", which names a known type within functions. Parts stand alone: "# define" is also "#define".
struct Namensworte {
    enum class Neuheit : uint8_t { Bekannt, Moeglich, Sicher };

    std::vector<std::u16string> Sicher;   // "# define"
    std::vector<std::u16string> Moeglich; // "class"
    GrossKlein Schreibung = GrossKlein::Zaehlt;

    /// Whether the name behind this beginning of a line is new.
    Neuheit Hinter(std::u16string_view zeile) const;
    bool operator==(const Namensworte&) const = default;
};

} // namespace Tervan::Global::Sprachen
