#include "ui/core/automation/AutomationPeer.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/automation/AutomationDaten.h"

namespace Tervan::UI::Automation {

void ElementNotEnabledException::WennInaktiv(const UIElement& element, std::u16string_view aktion) {
    if (!element.IsEnabled())
        throw ElementNotEnabledException(
            Verbinde(aktion, u" ist nicht möglich: Das Element ist nicht aktiv."));
}

} // namespace Tervan::UI::Automation

namespace Tervan::UI::Automation::Peers {

namespace {

std::atomic<int32_t> letzteId = 0;

const AutomationDaten& Daten(const UIElement& element) { return element.Automation(); }

} // namespace

AutomationPeer::AutomationPeer(UIElement& owner) : owner_(&owner), id_(++letzteId) {}

UIElement& AutomationPeer::Owner() const {
    if (Ref<UIElement> element = owner_.Hole())
        return *element;
    throw InvalidOperationException(u"Das Element gibt es nicht mehr.");
}

AutomationRolle AutomationPeer::GetRolle() const { return Daten(Owner()).Rolle(); }
std::u16string AutomationPeer::GetName() const { return Daten(Owner()).Name(); }
std::u16string AutomationPeer::GetHelpText() const { return Daten(Owner()).HelpText(); }
AutomationLiveSetting AutomationPeer::GetLiveSetting() const { return Daten(Owner()).LiveSetting(); }

AutomationZustand AutomationPeer::GetZustand() const {
    using enum AutomationZustand;
    const UIElement& element = Owner();
    return (Daten(element).Zustand() & ~(Aktiv | Fokussierbar | Fokussiert)) |
           (element.IsEnabled() ? Aktiv : Keiner) | (element.Focusable() ? Fokussierbar : Keiner) |
           (element.IsFocused() ? Fokussiert : Keiner);
}

/// The actions and states that the element's data tell.
class UIElementAutomationPeer::DatenMuster final : public Objekt,
                                                   public Provider::IInvokeProvider,
                                                   public Provider::IToggleProvider,
                                                   public Provider::IExpandCollapseProvider {
public:
    explicit DatenMuster(UIElementAutomationPeer& peer) : peer_(peer) {}

    void Invoke() override { Fuehre(u"Auslösen", AutomationAktionen::Ausloesen); }
    void Toggle() override { Fuehre(u"Umschalten", AutomationAktionen::Umschalten); }
    void Expand() override {
        if (ExpandCollapseState() != ExpandCollapseState::Expanded)
            Fuehre(u"Aufklappen", AutomationAktionen::AufZuklappen);
    }
    void Collapse() override {
        if (ExpandCollapseState() == ExpandCollapseState::Expanded)
            Fuehre(u"Zuklappen", AutomationAktionen::AufZuklappen);
    }

    Automation::ToggleState ToggleState() const override {
        const AutomationZustand zustand = Daten(peer_.Owner()).Zustand();
        return Hat(zustand, AutomationZustand::Angekreuzt)   ? Automation::ToggleState::On
               : Hat(zustand, AutomationZustand::Unbestimmt) ? Automation::ToggleState::Indeterminate
                                                             : Automation::ToggleState::Off;
    }
    Automation::ExpandCollapseState ExpandCollapseState() const override {
        return Hat(Daten(peer_.Owner()).Zustand(), AutomationZustand::Aufgeklappt)
                   ? Automation::ExpandCollapseState::Expanded
                   : Automation::ExpandCollapseState::Collapsed;
    }

private:
    void Fuehre(std::u16string_view name, AutomationAktionen aktion) {
        const UIElement& element = peer_.Owner();
        ElementNotEnabledException::WennInaktiv(element, name);
        const AutomationDaten& daten = Daten(element);
        if (!daten.Aktionshandler || !Hat(daten.Aktionen(), aktion))
            throw InvalidOperationException(u"Das Element bietet diese Aktion nicht mehr an.");
        daten.Aktionshandler(aktion);
    }

    UIElementAutomationPeer& peer_; // owns this
};

AutomationPeer& UIElementAutomationPeer::CreatePeerForElement(UIElement& element) {
    element.PruefeZugriff();
    Ref<AutomationPeer>& peer = element.Automation().peer_;
    if (!peer) {
        Ref<AutomationPeer> neuer = element.OnCreateAutomationPeer();
        if (!neuer)
            neuer = Neu<UIElementAutomationPeer>(element);
        if (&neuer->Owner() != &element)
            throw InvalidOperationException(
                u"OnCreateAutomationPeer hat einen Peer für ein anderes Element geliefert.");
        peer = std::move(neuer);
    }
    return *peer;
}

AutomationPeer* UIElementAutomationPeer::VorhandenerPeer(const UIElement& element) {
    return Daten(element).peer_.get();
}

Objekt* UIElementAutomationPeer::GetPattern(PatternInterface muster) {
    const AutomationAktionen noetig = muster == PatternInterface::Invoke   ? AutomationAktionen::Ausloesen
                                      : muster == PatternInterface::Toggle ? AutomationAktionen::Umschalten
                                      : muster == PatternInterface::ExpandCollapse
                                          ? AutomationAktionen::AufZuklappen
                                          : AutomationAktionen::Keine;
    if (noetig == AutomationAktionen::Keine)
        return nullptr;
    const AutomationDaten& daten = Daten(Owner());
    if (!daten.Aktionshandler || !Hat(daten.Aktionen(), noetig))
        return nullptr;
    if (!muster_)
        muster_ = Neu<DatenMuster>(*this);
    return muster_.get();
}

} // namespace Tervan::UI::Automation::Peers
