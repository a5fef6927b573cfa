/*
 * Makes an item of the navigation view react to mouse, keyboard and automation, and keeps its
 * automation state current. All three ways of choosing it go to Ausgeloest of the view, which
 * decides what happens. Changes to an item's expansion or its own items are passed to the view
 * too, since the view, not the group, lays out the rows. An item without a view keeps its state
 * but triggers nothing.
 */
#include "ui/controls/navigation/NavigationViewItem.h"

#include "ui/controls/navigation/NavigationView.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Automation::Peers {

class NavigationViewItemAutomationPeer final
    : public PeerFuer<Controls::NavigationViewItem, Provider::ISelectionItemProvider,
                      Provider::IExpandCollapseProvider> {
    TERVAN_KLASSE(NavigationViewItemAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;

    UIElement* SelectionContainer() const override { return Element().NavigationsAnsicht(); }
    // The same as a click, so a group in the pane opens or closes instead of being selected, and
    // an item with SelectsOnInvoked off stays unselected.
    void Select() override {
        auto& eintrag = Aktives(u"Wählen");
        if (auto* ansicht = eintrag.NavigationsAnsicht())
            ansicht->Ausgeloest(eintrag);
    }
    // There is one selected item at most, so adding to the selection means replacing it.
    void AddToSelection() override { Select(); }
    void RemoveFromSelection() override {
        if (Element().IsSelected())
            throw InvalidOperationException(u"Hier muss ein Eintrag gewählt bleiben.");
    }

    Automation::ExpandCollapseState ExpandCollapseState() const override {
        using enum Automation::ExpandCollapseState;
        // Without items there is nothing to expand, whatever IsExpanded says.
        return Element().MenuItems.Count() == 0 ? LeafNode : Element().IsExpanded() ? Expanded : Collapsed;
    }
    void Expand() override { Aktives(u"Aufklappen").SetIsExpanded(true); }
    void Collapse() override { Aktives(u"Zuklappen").SetIsExpanded(false); }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::Key;

TERVAN_DEFINIERE(NavigationViewItem, IconProperty);
TERVAN_DEFINIERE(NavigationViewItem, BadgeProperty);
TERVAN_DEFINIERE(NavigationViewItem, IsExpandedProperty,
                 .Changed = &NavigationViewItem::AufgeklapptGeaendert);
TERVAN_DEFINIERE(NavigationViewItem, SelectsOnInvokedProperty, .DefaultValue = true);
TERVAN_DEFINIERE(NavigationViewItem, IsSelectedPropertyKey,
                 .Changed = &NavigationViewItem::GewaehltGeaendert);
TERVAN_DEFINIERE(NavigationViewItem, IsKompaktPropertyKey);
TERVAN_DEFINIERE(NavigationViewItem, IstGruppePropertyKey);
TERVAN_DEFINIERE(NavigationViewItem, TiefePropertyKey);

void NavigationViewItem::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), true);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &NavigationViewItem::BeimDruck);
    KeyDownEvent.RegisterClassHandler(Klasse(), &NavigationViewItem::BeiTaste);
}

void NavigationViewItem::Aufbau() {
    ContentControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Listeneintrag);
    Automation().SetAktionen(Automation::AutomationAktionen::Auswaehlen);
    MenuItems.Geaendert += {this, &NavigationViewItem::GruppeGeaendert};
}

Ref<Automation::Peers::AutomationPeer> NavigationViewItem::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::NavigationViewItemAutomationPeer>(*this);
}

// Null outside a view or once the view is gone. The link is weak because the view owns its items,
// and the result does not keep the view alive.
NavigationView* NavigationViewItem::NavigationsAnsicht() const {
    return Als<NavigationView>(ansicht_.Hole().get());
}

void NavigationViewItem::Stehe(Lage lage) {
    // StelleEintraege calls this for each item on each pass, so the template is renewed only if
    // the place has really changed.
    if (std::exchange(lage_, lage) != lage)
        VorlageGeaendert();
}

void NavigationViewItem::GewaehltGeaendert() {
    Automation().SetZustand(Automation::AutomationZustand::Ausgewaehlt, IsSelected());
}

void NavigationViewItem::AufgeklapptGeaendert() {
    Automation().SetZustand(Automation::AutomationZustand::Aufgeklappt, IsExpanded());
    // The items of a group are rows of the view's own panel, so the view has to choose its rows
    // again.
    if (auto* ansicht = NavigationsAnsicht())
        ansicht->Stelle();
}

void NavigationViewItem::GruppeGeaendert() {
    // Set even without a view; the view takes in the items below when the group is added to it.
    SetIstGruppe(MenuItems.Count() > 0);
    if (auto* ansicht = NavigationsAnsicht())
        ansicht->EintraegeGeaendert();
}

void NavigationViewItem::BeimDruck(Eingabe::PointerEventArgs& e) {
    if (e.GeaenderteTaste != Eingabe::ZeigerTasten::Links)
        return;
    e.Handled = true;
    // The focus moves before the view acts, as Ausgeloest may open a menu or close the pane.
    Focus();
    if (auto* ansicht = NavigationsAnsicht())
        ansicht->Ausgeloest(*this);
}

void NavigationViewItem::BeiTaste(Eingabe::KeyEventArgs& e) {
    auto* ansicht = NavigationsAnsicht();
    // Keys from an element inside the item are left to that element. Repeats are ignored, or
    // holding Enter on a group would open and close it again and again.
    if (!ansicht || e.Source != this || e.Wiederholung || e.Modifikatoren != Eingabe::ModifierKeys::None ||
        (e.Key != Key::Enter && e.Key != Key::Space))
        return;
    e.Handled = true;
    ansicht->Ausgeloest(*this);
}

} // namespace Tervan::UI::Controls
