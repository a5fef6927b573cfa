#include "ui/controls/rollen/RangeBaseAutomationPeer.h"

#include "basis/Meldung.h"

namespace Tervan::UI::Automation::Peers {

Objekt* RangeBaseAutomationPeer::GetPattern(PatternInterface muster) {
    return muster == PatternInterface::RangeValue ? this : UIElementAutomationPeer::GetPattern(muster);
}

void RangeBaseAutomationPeer::SetValue(double wert) {
    ElementNotEnabledException::WennInaktiv(Owner(), u"Wert setzen");
    PruefeBereich(wert, Minimum(), Maximum());
    Besitzer().SetValue(wert);
}

void RangeBaseAutomationPeer::PruefeBereich(double wert, double minimum, double maximum) {
    if (!std::isfinite(wert) || wert < minimum || wert > maximum)
        throw ArgumentOutOfRangeException(
            u"value", Verbinde(u"Erlaubt ist ", minimum, u" bis ", maximum, u"."), WertText(wert));
}

} // namespace Tervan::UI::Automation::Peers
