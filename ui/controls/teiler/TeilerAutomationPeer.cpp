/*
 * Answers assistive programs from the splitter's current state and passes their changes on to it.
 * LiesStand, one for each kind of splitter, supplies value and limits, and SetValue checks against
 * them before it writes.
 */
#include "ui/controls/teiler/TeilerAutomationPeer.h"

#include "basis/fehler/Meldung.h"
#include "ui/controls/rollen/RangeBaseAutomationPeer.h"
#include "ui/text/Standardtexte.h"

namespace Tervan::UI::Automation::Peers {

std::u16string TeilerAutomationPeer::GetName() const {
    const std::u16string name = UIElementAutomationPeer::GetName();
    return name.empty() ? Controls::Standardtexte::Text(Controls::Standardtext::Teiler) : name;
}

Objekt* TeilerAutomationPeer::GetPattern(PatternInterface muster) {
    return muster == PatternInterface::RangeValue ? this : UIElementAutomationPeer::GetPattern(muster);
}

void TeilerAutomationPeer::SetValue(double wert) {
    // The order decides which error the caller sees: first disabled, then nothing to move, then
    // out of range. A value outside the limits is refused here, although the splitters themselves
    // would clamp it.
    ElementNotEnabledException::WennInaktiv(Owner(), u"Wert setzen");
    const auto stand = LiesStand();
    if (!stand)
        throw InvalidOperationException(Verbinde(u"Wert setzen ist nicht möglich: ", Hindernis()));
    RangeBaseAutomationPeer::PruefeBereich(wert, stand->Min, stand->Max);
    Schreibe(wert);
}

Objekt* GridSplitterAutomationPeer::GetPattern(PatternInterface muster) {
    // Adds Transform and leaves the rest to the base, so RangeValue still works.
    return muster == PatternInterface::Transform ? this : TeilerAutomationPeer::GetPattern(muster);
}

std::optional<TeilerAutomationPeer::Stand> GridSplitterAutomationPeer::LiesStand() const {
    const auto bereich = Teiler().LiesBereich();
    return bereich ? std::optional<Stand>({bereich->Jetzt, bereich->Minimum, bereich->Maximum})
                   : std::nullopt;
}

void GridSplitterAutomationPeer::Move(double x, double y) {
    ElementNotEnabledException::WennInaktiv(Owner(), u"Verschieben");
    // Both coordinates are checked before the move, so a bad y doesn't leave a half-done one.
    for (const auto& [name, wert] : {std::pair(u"x", x), std::pair(u"y", y)})
        if (!std::isfinite(wert))
            throw ArgumentOutOfRangeException(name, u"Die Lage muss endlich sein.", WertText(wert));
    Teiler().VerschiebeNach({x, y});
}

std::optional<TeilerAutomationPeer::Stand> SplitterAutomationPeer::LiesStand() const {
    const auto* nachbar = Teiler().Nachbar();
    if (!nachbar)
        return std::nullopt;
    // Read from the neighbour on each call, since the limits shift with the panel's layout.
    const auto [min, max] = Teiler().Grenzen(*nachbar);
    return Stand{Teiler().SplitPosition(), min, max};
}

} // namespace Tervan::UI::Automation::Peers
