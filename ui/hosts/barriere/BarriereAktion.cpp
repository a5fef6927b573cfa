#include "ui/hosts/barriere/BarriereAktion.h"

#include "basis/fehler/Meldung.h"

namespace Tervan::UI::Hosts {

using namespace Automation::Provider;
using Automation::PatternInterface;
using Automation::ScrollAmount;
using Automation::Peers::AutomationPeer;

namespace {

ScrollAmount Menge(double zahl) {
    return zahl >= 0 && zahl <= 4 ? ScrollAmount(uint8_t(zahl)) : ScrollAmount::NoAmount;
}

int32_t Stelle(double zahl) { return std::isfinite(zahl) ? std::max(0, GanzInt(zahl)) : 0; }

void Schreite(IRangeValueProvider& bereich, int richtung) {
    const double schritt = bereich.SmallChange() > 0 ? bereich.SmallChange() : 1;
    const double unten = bereich.Minimum(), oben = bereich.Maximum();
    if (unten > oben)
        throw ArgumentException(u"Der kleinste erlaubte Wert liegt über dem grössten.");
    bereich.SetValue(Begrenze(bereich.Value() + richtung * schritt, unten, oben));
}

} // namespace

bool BarriereAuftrag::Passt(BarriereMuster muster) const {
    using enum BarriereMuster;
    constexpr BarriereMuster noetig[] = {
        Aufruf,         Umschalter,  Klappbar, Klappbar,   Auswahleintrag, Auswahleintrag,
        Auswahleintrag, Werthaltig,  Bereich,  Bereich,    Bereich,        Rollbar,
        Rollbar,        Rolleintrag, Keines,   Textinhalt, Verschiebbar};
    return size_t(Aktion) < std::size(noetig) && Hat(muster, noetig[size_t(Aktion)]);
}

bool BarriereAuftrag::Fuehre(AutomationPeer& peer) const {
    if (IstZuLang())
        throw ArgumentException(Verbinde(u"Der Text ist zu lang: Erlaubt sind ", MaxText, u" Zeichen."));
    switch (Aktion) {
    case BarriereAktion::Aufrufen:
        Muster<IInvokeProvider>(peer, PatternInterface::Invoke).Invoke();
        break;
    case BarriereAktion::Umschalten:
        Muster<IToggleProvider>(peer, PatternInterface::Toggle).Toggle();
        break;
    case BarriereAktion::Aufklappen:
        Muster<IExpandCollapseProvider>(peer, PatternInterface::ExpandCollapse).Expand();
        break;
    case BarriereAktion::Zuklappen:
        Muster<IExpandCollapseProvider>(peer, PatternInterface::ExpandCollapse).Collapse();
        break;
    case BarriereAktion::Auswaehlen:
        Muster<ISelectionItemProvider>(peer, PatternInterface::SelectionItem).Select();
        break;
    case BarriereAktion::AuswahlErweitern:
        Muster<ISelectionItemProvider>(peer, PatternInterface::SelectionItem).AddToSelection();
        break;
    case BarriereAktion::AuswahlEntfernen:
        Muster<ISelectionItemProvider>(peer, PatternInterface::SelectionItem).RemoveFromSelection();
        break;
    case BarriereAktion::WertSetzen:
        Muster<IValueProvider>(peer, PatternInterface::Value).SetValueText(Text);
        break;
    case BarriereAktion::BereichSetzen:
        Muster<IRangeValueProvider>(peer, PatternInterface::RangeValue).SetValue(Zahl1);
        break;
    case BarriereAktion::Erhoehen:
        Schreite(Muster<IRangeValueProvider>(peer, PatternInterface::RangeValue), 1);
        break;
    case BarriereAktion::Verringern:
        Schreite(Muster<IRangeValueProvider>(peer, PatternInterface::RangeValue), -1);
        break;
    case BarriereAktion::Rollen:
        Muster<IScrollProvider>(peer, PatternInterface::Scroll).Scroll(Menge(Zahl1), Menge(Zahl2));
        break;
    case BarriereAktion::RollprozentSetzen:
        Muster<IScrollProvider>(peer, PatternInterface::Scroll).SetScrollPercent(Zahl1, Zahl2);
        break;
    case BarriereAktion::InSichtRollen:
        Muster<IScrollItemProvider>(peer, PatternInterface::ScrollItem).ScrollIntoView();
        break;
    case BarriereAktion::Fokussieren:
        return peer.SetFocus();
    case BarriereAktion::TextAuswaehlen:
        Muster<ITextProvider>(peer, PatternInterface::Text).Select(Stelle(Zahl1), Stelle(Zahl2));
        break;
    case BarriereAktion::Verschieben:
        Muster<ITransformProvider>(peer, PatternInterface::Transform).Move(Zahl1, Zahl2);
        break;
    }
    return true;
}

} // namespace Tervan::UI::Hosts
