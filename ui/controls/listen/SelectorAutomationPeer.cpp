#include "ui/controls/listen/SelectorAutomationPeer.h"

#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/vorlagen/Kopfname.h"

namespace Tervan::UI::Automation::Peers {

using Controls::ItemsControl;
using Controls::Selector;

AutomationZustand SelectorAutomationPeer::GetZustand() const {
    const auto zustand = UIElementAutomationPeer::GetZustand();
    return CanSelectMultiple() ? zustand | AutomationZustand::Mehrfachauswahl : zustand;
}

Objekt* SelectorAutomationPeer::GetPattern(PatternInterface muster) {
    switch (muster) {
    case PatternInterface::Selection:
    case PatternInterface::Grid:
        return this;
    case PatternInterface::Scroll:
        return Bildlauf(Liste());
    default:
        return UIElementAutomationPeer::GetPattern(muster);
    }
}

Objekt* SelectorAutomationPeer::Bildlauf(const ItemsControl& liste) {
    auto* roller = liste.Roller();
    return roller ? CreatePeerForElement(*roller).GetPattern(PatternInterface::Scroll) : nullptr;
}

std::vector<UIElement*> SelectorAutomationPeer::GetSelection() const {
    std::vector<UIElement*> gewaehlte;
    Liste().FuerContainer([&](UIElement& container) {
        if (Selector::GetIsSelected(container))
            gewaehlte.push_back(&container);
    });
    return gewaehlte;
}

std::u16string SelectorItemAutomationPeer::Zeilenname(const AutomationPeer& peer) {
    auto* zeile = Als<Controls::ContentControl>(&peer.Owner());
    return zeile ? Controls::Inhaltsname(*zeile) : peer.AutomationPeer::GetName();
}

UIElement* SelectorItemAutomationPeer::SelectionContainer() const {
    return Als<Selector>(ItemsControl::ItemsControlFromItemContainer(Owner()));
}

Selector& SelectorItemAutomationPeer::Liste() const {
    if (auto* liste = SelectionContainer())
        return static_cast<Selector&>(*liste);
    throw InvalidOperationException(u"Der Eintrag gehört zu keiner Liste.");
}

Selector& SelectorItemAutomationPeer::Aktive(std::u16string_view aktion) const {
    ElementNotEnabledException::WennInaktiv(Owner(), aktion);
    return Liste();
}

AutomationZustand SelectorItemAutomationPeer::GetZustand() const {
    const auto zustand = UIElementAutomationPeer::GetZustand();
    return Selector::GetIsSelected(Owner()) ? zustand | AutomationZustand::Ausgewaehlt : zustand;
}

Objekt* SelectorItemAutomationPeer::GetPattern(PatternInterface muster) {
    switch (muster) {
    case PatternInterface::SelectionItem:
    case PatternInterface::GridItem:
    case PatternInterface::ScrollItem:
        return this;
    default:
        return UIElementAutomationPeer::GetPattern(muster);
    }
}

// Screen readers ask this of containers that are out of use, too.
int32_t SelectorItemAutomationPeer::Row() const {
    auto* liste = ItemsControl::ItemsControlFromItemContainer(Owner());
    return liste ? liste->ItemContainerGenerator.IndexFromContainer(Owner()) : -1;
}

int32_t SelectorItemAutomationPeer::GetSizeOfSet() const {
    auto* liste = ItemsControl::ItemsControlFromItemContainer(Owner());
    return liste ? liste->AnzeigeAnzahl() : 0;
}

void SelectorItemAutomationPeer::AddToSelection() {
    auto& auswahl = Aktive(u"Zur Auswahl hinzufügen").Auswahl;
    if (auswahl.Modus() == Controls::SelectionMode::Single && !auswahl.IstLeer() &&
        !Selector::GetIsSelected(Owner()))
        throw InvalidOperationException(u"Die Liste erlaubt nur eine Auswahl.");
    Selector::SetIsSelected(Owner(), true);
}

void SelectorItemAutomationPeer::RemoveFromSelection() {
    auto& liste = Aktive(u"Aus der Auswahl entfernen");
    auto* peer = dynamic_cast<Provider::ISelectionProvider*>(&CreatePeerForElement(liste));
    if (peer && peer->IsSelectionRequired() && Selector::GetIsSelected(Owner()) &&
        liste.Auswahl.Auswahl().size() == 1)
        throw InvalidOperationException(u"Hier muss ein Eintrag gewählt bleiben.");
    Selector::SetIsSelected(Owner(), false);
}

} // namespace Tervan::UI::Automation::Peers
