/*
 * The header of a tab, which turns what the user does to it into calls on its TabControl. It finds
 * that control through its container each time instead of storing it, and does little or nothing
 * when there is none. Presses select, focus and drag events note the header in the control's weak
 * references, and property changes tell the control to refresh its content or its Tab stop.
 */
#include "ui/controls/reiter/TabItem.h"

#include "ui/controls/listen/SelectorAutomationPeer.h"
#include "ui/controls/reiter/TabControl.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Automation::Peers {

class TabItemAutomationPeer final : public SelectorItemAutomationPeer {
    TERVAN_KLASSE(TabItemAutomationPeer, SelectorItemAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using SelectorItemAutomationPeer::SelectorItemAutomationPeer;
    // Takes the name from the tab rather than from its content, which the TabControl shows
    // elsewhere. The cast holds because the peer is created by TabItem for itself.
    std::u16string GetName() const override {
        return static_cast<Controls::TabItem&>(Owner()).NameOderKopf();
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(TabItem, TabStripPlacementPropertyKey);

void TabItem::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    IsTabStopProperty.OverrideMetadata(Klasse(), false); // the TabControl chooses one
    PointerPressedEvent.RegisterClassHandler(Klasse(), &TabItem::BeimDruck);
    GotFocusEvent.RegisterClassHandler(Klasse(), &TabItem::BeimFokus);
    LostFocusEvent.RegisterClassHandler(Klasse(), &TabItem::BeimFokusverlust);
    // Entering and moving share a handler, as the TabControl itself ignores repeated reports of
    // the same header.
    DragEnterEvent.RegisterClassHandler(Klasse(), &TabItem::BeimZiehen);
    DragOverEvent.RegisterClassHandler(Klasse(), &TabItem::BeimZiehen);
    DragLeaveEvent.RegisterClassHandler(Klasse(), &TabItem::BeimZiehenWeg);
    DropEvent.RegisterClassHandler(Klasse(), &TabItem::BeimAblegen);
}

void TabItem::Aufbau() {
    HeaderedContentControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Registerkarte);
    Automation().SetAktionen(Automation::AutomationAktionen::Auswaehlen);
}

ControlTemplate* TabItem::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<TabItem>([](TabItem&, VorlagenKontext& kontext) {
        auto rahmen = Neu<Border>();
        kontext.Binde(*rahmen, Border::BackgroundProperty, [](const TabItem& tab) {
            const Ref<Media::Brush> eigener = tab.Background();
            // Without a brush of its own the frame gets the transparent one instead of null.
            return eigener ? eigener : Themes::Durchsichtig;
        });
        kontext.Binde(*rahmen, Border::PaddingProperty, PaddingProperty);
        rahmen->SetChild(Kopfdarsteller(kontext));
        return rahmen;
    });
    return vorlage.get();
}

Ref<Automation::Peers::AutomationPeer> TabItem::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::TabItemAutomationPeer>(*this);
}

// Null while the tab stands in no items control, or in one that is no TabControl. Callers have to
// check.
TabControl* TabItem::Besitzer() const {
    return Als<TabControl>(ItemsControl::ItemsControlFromItemContainer(*this));
}

void TabItem::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    HeaderedContentControl::EigenschaftGeaendert(eigenschaft);
    const bool inhalt = &eigenschaft == &ContentProperty || &eigenschaft == &ContentTemplateProperty;
    const bool gewaehlt = &eigenschaft == &Selector::IsSelectedProperty;
    // This runs for changes of other properties too, so those without effect on the control leave
    // early.
    if (!inhalt && !gewaehlt && &eigenschaft != &IsEnabledProperty)
        return;
    auto* besitzer = Besitzer();
    if (!besitzer) {
        // With no control to choose a stop, the tab decides for itself: it is one while it is
        // selected.
        if (gewaehlt)
            SetValue(IsTabStopProperty, Selector::GetIsSelected(*this), Vorrang::Theme);
    } else if (!inhalt) {
        // The whole row is gone through, because a tab that was disabled or deselected may have to
        // hand the stop to another.
        besitzer->SetzeTabHalt();
    } else if (besitzer->SelectedItem() == this) {
        // Content of a tab in the background needs no action; it is read once that tab is
        // selected.
        besitzer->ZeigeInhalt();
    }
}

// What the user does ----------------------------------------------------------------------

void TabItem::BeimDruck(Eingabe::PointerEventArgs& e) {
    // Other buttons, and a tab without a control, leave the event unhandled.
    auto* besitzer = e.GeaenderteTaste == Eingabe::ZeigerTasten::Links ? Besitzer() : nullptr;
    if (!besitzer)
        return;
    e.Handled = true;
    besitzer->Waehle(*this);
}

void TabItem::BeimFokus(RoutedEventArgs&) {
    if (auto* besitzer = Besitzer())
        besitzer->fokusTab_ = this;
}

void TabItem::BeimFokusverlust(RoutedEventArgs&) {
    // One that has been removed hands the focus on to its neighbours.
    if (auto* besitzer = Besitzer();
        besitzer && besitzer->fokusTab_.Hole() == this && besitzer->IndexVon(*this) >= 0)
        besitzer->fokusTab_ = nullptr;
}

void TabItem::BeimZiehen(Eingabe::DragEventArgs& e) {
    auto* besitzer = Besitzer();
    if (!besitzer)
        return;
    // Nothing can be dropped on a header itself; holding over it merely opens the tab.
    e.Wirkung = Eingabe::DragDropEffects::None;
    e.Handled = true;
    besitzer->ZiehUeberKopf(*this);
}

void TabItem::BeimZiehenWeg(Eingabe::DragEventArgs&) {
    // Compares first, so that a late leave doesn't wipe out a neighbour that has been entered
    // meanwhile.
    if (auto* besitzer = Besitzer(); besitzer && besitzer->ziehKopf_.Hole() == this)
        besitzer->ziehKopf_ = nullptr;
}

void TabItem::BeimAblegen(Eingabe::DragEventArgs& e) {
    // A drop ends the hold just as leaving does; otherwise the tab would still open when the time
    // is up.
    BeimZiehenWeg(e);
    e.Handled = Besitzer() != nullptr;
}

} // namespace Tervan::UI::Controls
