#include "ui/controls/listen/ListBox.h"

#include "ui/controls/listen/SelectorAutomationPeer.h"
#include "ui/controls/listen/VirtualizingStackPanel.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Eingabe::ZeigerTasten;

// A row -----------------------------------------------------------------------------------------

void ListBoxItem::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    BackgroundProperty.OverrideMetadata(Klasse(), Themes::Durchsichtig); // the whole row takes presses
    FocusableProperty.OverrideMetadata(Klasse(), true);
    PointerPressedEvent.RegisterClassHandler(Klasse(), &ListBoxItem::BeimDruck);
    GotFocusEvent.RegisterClassHandler(Klasse(), &ListBoxItem::BeimFokus);
}

void ListBoxItem::Aufbau() {
    ContentControl::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Listeneintrag);
    Automation().SetAktionen(Automation::AutomationAktionen::Auswaehlen);
}

ControlTemplate* ListBoxItem::StandardVorlage() const {
    static const auto vorlage =
        ControlTemplate::Fuer<ListBoxItem>([](ListBoxItem&, VorlagenKontext& kontext) {
            auto zeile = Neu<Border>();
            kontext.Binde(*zeile, Border::BackgroundProperty, BackgroundProperty);
            zeile->SetChild(Darsteller(kontext));
            return zeile;
        });
    return vorlage.get();
}

Ref<Automation::Peers::AutomationPeer> ListBoxItem::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::SelectorItemAutomationPeer>(*this);
}

ListBox* ListBoxItem::Liste() const {
    return Als<ListBox>(ItemsControl::ItemsControlFromItemContainer(*this));
}

void ListBoxItem::BeimDruck(Eingabe::PointerEventArgs& e) {
    const bool links = e.GeaenderteTaste == ZeigerTasten::Links;
    if (!links && e.GeaenderteTaste != ZeigerTasten::Rechts)
        return;
    if (auto* liste = Liste()) {
        liste->Geklickt(*this, e);
        e.Handled = links; // the other button opens menus, too
    }
}

void ListBoxItem::BeimFokus(RoutedEventArgs& e) {
    if (auto* liste = e.Source == this ? Liste() : nullptr)
        liste->fokus_.Uebernimm(*this);
}

// The list ----------------------------------------------------------------------------------------

TERVAN_DEFINIERE(ListBox, SelectionModeProperty, .Changed = &ListBox::ModusGeaendert,
                 .Validate = IstMitglied<Controls::SelectionMode>);

void ListBox::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    ItemsPanelProperty.OverrideMetadata(
        Klasse(), Neu<ItemsPanelTemplate>([] { return Neu<VirtualizingStackPanel>(); }));
    FocusableProperty.OverrideMetadata(Klasse(), true);
    KeyDownEvent.RegisterClassHandler(Klasse(), &ListBox::BeiTaste);
    TextInputEvent.RegisterClassHandler(Klasse(), &ListBox::BeiText);
    GotFocusEvent.RegisterClassHandler(Klasse(), &ListBox::BeimFokus);
    PointerMovedEvent.RegisterClassHandler(Klasse(), &ListBox::BeiBewegung);
    PointerExitedEvent.RegisterClassHandler(Klasse(), &ListBox::BeiBewegung); // the first move may lead out
    PreviewPointerReleasedEvent.RegisterClassHandler(Klasse(), &ListBox::VorLoslassen);
    DragEnterEvent.RegisterClassHandler(Klasse(), &ListBox::BeimZiehen);
    DragOverEvent.RegisterClassHandler(Klasse(), &ListBox::BeimZiehen);
    DragLeaveEvent.RegisterClassHandler(Klasse(), &ListBox::BeimVerlassen);
    DropEvent.RegisterClassHandler(Klasse(), &ListBox::BeimAblegen);
}

void ListBox::Aufbau() {
    Selector::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Liste);
}

Ref<UIElement> ListBox::Rahmen(VorlagenKontext& kontext) {
    auto roller = kontext.Teil(u"PART_ScrollViewer", Neu<Layout::ScrollViewer>());
    kontext.Binde(*roller, MarginProperty, PaddingProperty);
    roller->SetContent(ElementPanel(kontext));
    auto rahmen = Border::Fuer(kontext);
    rahmen->SetChild(roller);
    return rahmen;
}

ControlTemplate* ListBox::StandardVorlage() const {
    static const auto vorlage =
        ControlTemplate::Fuer<ListBox>([](ListBox&, VorlagenKontext& kontext) { return Rahmen(kontext); });
    return vorlage.get();
}

Size ListBox::ArrangeOverride(Size endgueltig) {
    const Size groesse = Selector::ArrangeOverride(endgueltig);
    fokus_.NachOrdnen();
    return groesse;
}

void ListBox::Geklickt(const ListBoxItem& zeile, const Eingabe::PointerEventArgs& e) {
    const int32_t index = ItemContainerGenerator.IndexFromContainer(zeile);
    if (index < 0)
        return;
    const Ref<Objekt> element = LiesElement(index);
    const bool links = e.GeaenderteTaste == ZeigerTasten::Links;
    const bool zieht = links && CanReorderItems() && TrifftZeile(zeile, e);
    if (GetIsSelected(zeile) && (!links || (zieht && e.Modifikatoren == ModifierKeys::None))) {
        Auswahl.SetzeAktuell(index); // a drag or a menu is for the whole selection
        if (links)
            ziehbeginn_.Merke(index);
    } else
        Auswahl.Klicke(index, links ? e.Modifikatoren : ModifierKeys::None);
    if (zieht && Auswahl.IstGewaehlt(element))
        ziehbeginn_.Druecke(e.PositionIn(*this));
}

void ListBox::BeiTaste(Eingabe::KeyEventArgs& e) {
    const int32_t anzahl = AnzeigeAnzahl(), fokus = FokusIndex();
    if (anzahl == 0 || fokus_.GehoertZumTippen(e) || !Zeilenfokus::GehoertDerListe(*this, e))
        return;
    const auto eigenes = Navigationsziel(e.Key, fokus, anzahl);
    if (eigenes && *eigenes < 0)
        return;
    if (const auto ziel = eigenes ? eigenes : fokus_.Ziel(e.Key)) {
        e.Handled = true;
        fokus_.Navigiere(*ziel, e.Modifikatoren);
    } else if (e.Key == Key::Space && (e.Modifikatoren & ~ModifierKeys::Control) == ModifierKeys::None) {
        e.Handled = true;
        OnLeertaste(fokus, e.Modifikatoren);
    } else if (e.Key == Key::A && e.Modifikatoren == ModifierKeys::Control &&
               SelectionMode() != SelectionMode::Single) {
        e.Handled = true;
        Auswahl.AlleAuswaehlen();
    }
}

void ListBox::OnLeertaste(int32_t index, ModifierKeys tasten) {
    Auswahl.SetzeAktuell(index);
    Auswahl.Leertaste(tasten);
}

void ListBox::BeimFokus(RoutedEventArgs& e) {
    if (e.Source == this)
        fokus_.ReicheWeiter();
}

} // namespace Tervan::UI::Controls
