#pragma once

#include "basis/objekte/Wert.h"

#include <optional>

namespace Tervan::UI::Controls {

enum class FilterVergleich : uint8_t {
    Enthaelt,
    Gleich,
    Ungleich,
    Kleiner,
    KleinerGleich,
    Groesser,
    GroesserGleich,
};
TERVAN_AUFZAEHLUNG(FilterVergleich, Enthaelt, Gleich, Ungleich, Kleiner, KleinerGleich, Groesser,
                   GroesserGleich)

/// What the user wants to see of a column: `>= 10`, `<> offen`, or a part of the text.
struct Spaltenfilter {
    std::u16string Schluessel; // names the column
    std::u16string Wert;
    FilterVergleich Vergleich = FilterVergleich::Enthaelt;
    TERVAN_VERBUND(Spaltenfilter, Schluessel, Wert, Vergleich)

    struct Bedingung {
        std::u16string Wert;
        FilterVergleich Vergleich;
    };
    /// Nothing when the text filters nothing.
    static std::optional<Bedingung> Zerlege(std::u16string_view text);
};

} // namespace Tervan::UI::Controls
