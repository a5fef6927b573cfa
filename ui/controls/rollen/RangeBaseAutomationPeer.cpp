#include "ui/controls/rollen/RangeBaseAutomationPeer.h"

#include "basis/fehler/Meldung.h"

namespace Tervan::UI::Automation::Peers {

void RangeBaseAutomationPeer::SetValue(double wert) {
    auto& bereich = Aktives(u"Wert setzen");
    PruefeBereich(wert, Minimum(), Maximum());
    bereich.SetValue(wert);
}

void RangeBaseAutomationPeer::PruefeBereich(double wert, double minimum, double maximum) {
    if (!std::isfinite(wert) || wert < minimum || wert > maximum)
        throw ArgumentOutOfRangeException(
            u"value", Verbinde(u"Erlaubt ist ", minimum, u" bis ", maximum, u"."), WertText(wert));
}

} // namespace Tervan::UI::Automation::Peers
