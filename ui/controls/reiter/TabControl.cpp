/*
 * Shows a strip of headers beside the content of the selected tab and keeps the two in step. Keys,
 * a press on a header, a drag held over one and changes to the items lead to SetSelectedIndex;
 * OnSelectionChanged then refreshes the content, the Tab stop and the header in view. The template
 * takes its content from SelectedContent and SelectedContentTemplate, which ZeigeInhalt fills. The
 * weak references fokusTab_ and ziehKopf_ are shared with TabItem, whose event handlers write them
 * too.
 */
#include "ui/controls/reiter/TabControl.h"

#include "ui/controls/listen/SelectorAutomationPeer.h"
#include "ui/controls/reiter/Reiterfolge.h"
#include "ui/controls/reiter/Reiterleiste.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"
#include "ui/layout/DockPanel.h"
#include "ui/layout/StackPanel.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ContentPresenter.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;

// The template uses the value as an index into arrays of four, so a value that is no member must
// not get in.
TERVAN_DEFINIERE(TabControl, TabStripPlacementProperty, .Changed = &TabControl::LageGeaendert,
                 .Validate = IstMitglied<Controls::TabStripPlacement>);
TERVAN_DEFINIERE(TabControl, ContentTemplateProperty, .Changed = &TabControl::ZeigeInhalt);
TERVAN_DEFINIERE(TabControl, SelectedContentPropertyKey);
TERVAN_DEFINIERE(TabControl, SelectedContentTemplatePropertyKey);
TERVAN_DEFINIERE(TabControl, WaehleBeimZiehenProperty, .Changed = &TabControl::KoepfeAlsZiel);

void TabControl::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false); // the headers can have the focus
    ItemsPanelProperty.OverrideMetadata(Klasse(),
                                        Neu<ItemsPanelTemplate>([] { return Neu<Layout::StackPanel>(); }));
    KeyDownEvent.RegisterClassHandler(Klasse(), &TabControl::BeiTaste);
}

void TabControl::Aufbau() {
    Selector::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Registerliste);
}

ControlTemplate* TabControl::StandardVorlage() const {
    using Layout::Dock;
    // One template serves the controls of this class, so the bindings take the control as an
    // argument instead of capturing one.
    static const auto vorlage = ControlTemplate::Fuer<TabControl>([](TabControl&, VorlagenKontext& kontext) {
        auto leiste = kontext.Teil(u"PART_Leiste", Neu<Reiterleiste>());
        kontext.Binde(*leiste, Layout::DockPanel::DockProperty, [](const TabControl& reiter) {
            // In the order of the enum: Left is 2 and gives Dock::Left. A new member needs an
            // entry here and in luft below.
            static constexpr Dock seiten[] = {Dock::Top, Dock::Bottom, Dock::Left, Dock::Right};
            return seiten[int(reiter.TabStripPlacement())];
        });
        auto richtung = [](const TabControl& reiter) {
            // Relies on Left and Right being the last members of the enum.
            return reiter.TabStripPlacement() >= TabStripPlacement::Left ? Layout::Orientation::Vertical
                                                                         : Layout::Orientation::Horizontal;
        };
        kontext.Binde(*leiste, Reiterleiste::OrientationProperty, richtung);
        auto koepfe = ElementPanel(kontext);
        // ItemsPanel can be replaced, and another panel has no such orientation to bind.
        if (Als<Layout::StackPanel>(koepfe))
            kontext.Binde(*koepfe, Layout::StackPanel::OrientationProperty, richtung);
        leiste->SetKoepfe(koepfe);

        auto inhalt = Neu<ContentPresenter>();
        kontext.Binde(*inhalt, ContentPresenter::ContentProperty, SelectedContentProperty);
        kontext.Binde(*inhalt, ContentPresenter::ContentTemplateProperty, SelectedContentTemplateProperty);
        auto rahmen = kontext.Teil(u"PART_Inhalt", Border::Fuer(kontext));
        kontext.Binde(*rahmen, Border::PaddingProperty, PaddingProperty);
        rahmen->SetChild(inhalt);
        // The frame around a focused header ends where this begins.
        kontext.Binde(*rahmen, MarginProperty, [](const TabControl& reiter) {
            // The gap of 3 lies on the side that faces the strip: above the content for Top, to
            // its left for Left.
            static constexpr Thickness luft[] = {{0, 3, 0, 0}, {0, 0, 0, 3}, {3, 0, 0, 0}, {0, 0, 3, 0}};
            return luft[int(reiter.TabStripPlacement())];
        });

        auto wurzel = Neu<Layout::DockPanel>();
        // The strip goes in first to take its edge; the frame gets the room that is left.
        wurzel->FuegeHinzu(leiste);
        wurzel->FuegeHinzu(rahmen);
        return wurzel;
    });
    return vorlage.get();
}

Ref<Automation::Peers::AutomationPeer> TabControl::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::PflichtauswahlAutomationPeer>(*this);
}

// The tabs --------------------------------------------------------------------------------

void TabControl::PrepareContainerForItemOverride(UIElement& container, Objekt* item) {
    Selector::PrepareContainerForItemOverride(container, item);
    auto* tab = Als<TabItem>(&container);
    if (!tab)
        return;
    // The values of this moment. Later changes reach the existing headers through LageGeaendert
    // and KoepfeAlsZiel.
    tab->SetTabStripPlacement(TabStripPlacement());
    tab->SetAllowDrop(WaehleBeimZiehen());
    // A tab that was added as an item brings its own header and content, so nothing below may
    // overwrite them.
    if (tab == item) {
        if (SelectedItem() == item)
            ZeigeInhalt(); // until now the tab didn't know to whom it belongs
        return;
    }
    // A tab made for other data carries just the header. ZeigeInhalt shows the item itself as the
    // content.
    tab->SetContent(nullptr);
    // An element can only stand in one place, and that is the content: the header says its name.
    if (auto* element = Als<UIElement>(item))
        tab->SetHeader(
            UI::Automation::Peers::UIElementAutomationPeer::CreatePeerForElement(*element).GetName());
    else
        tab->SetHeader(item);
    tab->SetHeaderTemplate(ItemTemplate());
}

void TabControl::LageGeaendert() {
    InvalidateMeasure();
    FuerContainer([this](UIElement& container) {
        if (auto* tab = Als<TabItem>(&container))
            tab->SetTabStripPlacement(TabStripPlacement());
    });
    ZeigeGewaehlten();
}

void TabControl::OnItemsChanged(const NotifyCollectionChangedEventArgs& e) {
    Selector::OnItemsChanged(e);
    // Starting at -1 with step 1 makes index 0 the first candidate. Without a selectable tab the
    // result is negative and the selection stays empty.
    if (const int32_t erster = Naechster(-1, 1, false); SelectedIndex() < 0 && erster >= 0)
        SetSelectedIndex(erster);
    // Needed even if the index stays the same, as another item may now stand there.
    ZeigeInhalt();
    // BeimFokusverlust leaves a removed tab in fokusTab_, which is how its loss is noticed here.
    // The selection has been settled above, so its header can take over the focus.
    if (const Ref<TabItem> tab = fokusTab_.Hole(); tab && IndexVon(*tab) < 0) {
        // Cleared before the focus moves, because BeimFokus of the next header stores itself here.
        fokusTab_ = nullptr;
        FokussiereKopf(SelectedIndex());
    }
}

void TabControl::OnSelectionChanged(const SelectionChangedEventArgs&) {
    ZeigeInhalt();
    SetzeTabHalt();
    ZeigeGewaehlten();
}

// For a tab, shows its own content and template; for other data, the item itself by the
// ContentTemplate of this control. With nothing selected both become null.
void TabControl::ZeigeInhalt() {
    const Ref<Objekt> element = SelectedItem();
    if (const auto* tab = Als<TabItem>(element.get())) {
        SetSelectedContent(tab->Content());
        SetSelectedContentTemplate(tab->ContentTemplate());
    } else {
        SetSelectedContent(element);
        SetSelectedContentTemplate(element ? ContentTemplate() : nullptr);
    }
}

// Does nothing while the template has no strip yet or no tab is selected.
void TabControl::ZeigeGewaehlten() {
    auto* leiste = GetTemplateChild<Reiterleiste>(u"PART_Leiste");
    if (const int32_t index = SelectedIndex(); leiste && index >= 0)
        leiste->Zeige(ItemContainerGenerator.ContainerFromIndex(index));
}

Size TabControl::ArrangeOverride(Size endgueltig) {
    SetzeTabHalt(); // headers may have come into being
    // Just on a new size: doing it with each arrange would undo the user's scrolling in the strip.
    if (std::exchange(platz_, endgueltig) != endgueltig)
        ZeigeGewaehlten(); // there may be less room for them now
    return Selector::ArrangeOverride(endgueltig);
}

void TabControl::Waehle(const TabItem& tab) {
    if (const int32_t index = IndexVon(tab); index >= 0)
        SetSelectedIndex(index);
}

// Keys ------------------------------------------------------------------------------------

int32_t TabControl::Tastenziel(const Eingabe::KeyEventArgs& e) const {
    // Asked before the source is looked at, so Ctrl+Tab also works while the focus is inside the
    // content. With four tabs it goes from 3 to 0, and with Shift from 0 to 3.
    if (e.Key == Key::Tab && Hat(e.Modifikatoren, ModifierKeys::Control))
        return Naechster(SelectedIndex(), Hat(e.Modifikatoren, ModifierKeys::Shift) ? -1 : 1, true);
    // The other keys count on a header of this very control. In the content, or in a TabControl
    // nested there, they keep their own meaning.
    const auto* tab = Als<TabItem>(e.Source);
    if (!tab || tab->Besitzer() != this || e.Modifikatoren != ModifierKeys::None)
        return -1;
    // Swaps Left and Right where the text runs from right to left, so there Left leads to the next
    // tab.
    switch (Eingabe::Schreibrichtung::Waagrecht(*this, e.Key)) {
    case Key::Home:
        return Naechster(-1, 1, false);
    case Key::End:
        // Starts one past the end: with four tabs at 4, so that 3 is tried first.
        return Naechster(AnzeigeAnzahl(), -1, false);
    case Key::Left:
    case Key::Up:
        return Naechster(SelectedIndex(), -1, true);
    case Key::Right:
    case Key::Down:
        return Naechster(SelectedIndex(), 1, true);
    default:
        return -1;
    }
}

void TabControl::BeiTaste(Eingabe::KeyEventArgs& e) {
    const int32_t ziel = Tastenziel(e);
    // The key stays unhandled, for others to use.
    if (ziel < 0)
        return;
    e.Handled = true;
    SetSelectedIndex(ziel);
    FokussiereKopf(ziel);
    ZeigeGewaehlten(); // also one that was selected already, and is out of sight
}

// Without a container for the index, or with a negative one, the focus stays where it is.
void TabControl::FokussiereKopf(int32_t index) {
    if (const Ref<UIElement> tab = index >= 0 ? ItemContainerGenerator.ContainerFromIndex(index) : nullptr)
        tab->Focus();
}

// Something is dragged over the headers -------------------------------------------------------

void TabControl::KoepfeAlsZiel() {
    FuerContainer([this](UIElement& tab) { tab.SetAllowDrop(WaehleBeimZiehen()); });
    // A hold under way is dropped too; the next Takt then finds no header and ends.
    if (!WaehleBeimZiehen())
        ziehKopf_ = nullptr;
}

void TabControl::ZiehUeberKopf(TabItem& tab) {
    // DragOver keeps reporting the same header. Returning here lets its time run on instead of
    // starting it anew.
    if (!WaehleBeimZiehen() || ziehKopf_.Hole() == &tab)
        return;
    ziehKopf_ = &tab;
    // The start is left open because the time comes from the frames; the first Takt fills it in.
    ziehBeginn_.reset();
    if (auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this))
        eingabe->MeldeAnimation(*this);
}

// Returns whether further frames are wanted. If the first one comes at 2000, the one at 2599 still
// waits, and the one at 2600 selects the tab.
bool TabControl::Takt(int64_t zeit) {
    constexpr int64_t verzoegerung = 600;
    const Ref<TabItem> tab = ziehKopf_.Hole();
    if (!tab)
        return false;
    if (!ziehBeginn_)
        ziehBeginn_ = zeit;
    if (zeit - *ziehBeginn_ < verzoegerung)
        return true;
    // Forgotten before the selection changes, so the hold is over whether or not the tab is
    // enabled.
    ziehKopf_ = nullptr;
    if (tab->IsEnabled())
        Waehle(*tab);
    return false;
}

} // namespace Tervan::UI::Controls
