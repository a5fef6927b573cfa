/*
 * Splits the text of a column filter into an operator and a value, which stays text here; an
 * operator counts only at the start, elsewhere it belongs to the text searched for.
 */
#include "ui/controls/tabellendaten/Spaltenfilter.h"

#include "basis/text/Text.h"

namespace Tervan::UI::Controls {

std::optional<Spaltenfilter::Bedingung> Spaltenfilter::Zerlege(std::u16string_view text) {
    using enum FilterVergleich;
    // Longer operators come before those with which they begin.
    static constexpr std::pair<std::u16string_view, FilterVergleich> zeichen[] = {
        {u"<=", KleinerGleich}, {u">=", GroesserGleich}, {u"<>", Ungleich},
        {u"=", Gleich},         {u"<", Kleiner},         {u">", Groesser}};

    // Trimmed first, so that spaces before an operator don't hide it.
    text = Trimme(text);
    if (text.empty())
        return std::nullopt;
    // An operator alone still makes a condition: `=` gives Gleich with an empty value, not
    // nullopt.
    for (const auto& [operation, vergleich] : zeichen)
        if (text.starts_with(operation))
            return Bedingung{std::u16string(Trimme(text.substr(operation.size()))), vergleich};
    return Bedingung{std::u16string(text), Enthaelt};
}

} // namespace Tervan::UI::Controls
