#include "ui/controls/sammlungen/CollectionView.h"

#include "basis/zahlen/Arithmetik.h"
#include "ui/controls/listen/ItemsRepeater.h"
#include "ui/controls/listen/Zeilenfokus.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/sammlungen/Gruppenfolge.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"
#include "ui/layout/DockPanel.h"
#include "ui/themes/Vorlagenteile.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ContentPresenter.h"

namespace Tervan::UI::Automation::Peers {

class CollectionViewAutomationPeer final
    : public PeerFuer<Controls::CollectionView, Provider::ISelectionProvider> {
    TERVAN_KLASSE(CollectionViewAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;
    bool CanSelectMultiple() const override {
        return Element().SelectionMode() == Controls::ItemsSelectionMode::Multiple;
    }
    bool IsSelectionRequired() const override { return false; }
    std::vector<UIElement*> GetSelection() const override { return Element().GewaehlteZeilen(); }
    /// The keys move a mark and not the focus.
    UIElement* GetFokusNachfahre() const override { return Element().AktuelleZeile(); }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Layout::ScrollBarVisibility;

TERVAN_DEFINIERE(CollectionView, ItemsSourceProperty, .Changed = &CollectionView::QuelleGewechselt);
TERVAN_DEFINIERE(CollectionView, ItemTemplateProperty, .Changed = &CollectionView::VorlageGewechselt);
TERVAN_DEFINIERE(CollectionView, ItemsLayoutProperty, .Changed = &CollectionView::LayoutGewechselt);
TERVAN_DEFINIERE(CollectionView, IsGroupedProperty, .Changed = &CollectionView::GruppierungGewechselt);
TERVAN_DEFINIERE(CollectionView, GroupHeaderTemplateProperty,
                 .Changed = &CollectionView::GruppierungGewechselt);
TERVAN_DEFINIERE(CollectionView, GroupFooterTemplateProperty,
                 .Changed = &CollectionView::GruppierungGewechselt);
TERVAN_DEFINIERE(CollectionView, HeaderProperty, .Changed = &CollectionView::TeileGeaendert);
TERVAN_DEFINIERE(CollectionView, FooterProperty, .Changed = &CollectionView::TeileGeaendert);
TERVAN_DEFINIERE(CollectionView, EmptyViewProperty, .Changed = &CollectionView::TeileGeaendert);
TERVAN_DEFINIERE(CollectionView, SelectionModeProperty, .Changed = &CollectionView::ModusGewechselt,
                 .Validate = IstMitglied<ItemsSelectionMode>);
TERVAN_DEFINIERE(
    CollectionView, RemainingItemsThresholdProperty, .DefaultValue = -1,
    .Changed = &CollectionView::InvalidateArrange, .Validate = [](int32_t wert) { return wert >= -1; });
const RoutedEvent<SelectionChangedEventArgs> CollectionView::SelectionChangedEvent{
    Klasse(), u"SelectionChanged", RoutingStrategy::Bubble};

void CollectionView::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), true);
    KeyDownEvent.RegisterClassHandler(Klasse(), &CollectionView::BeiTaste);
}

CollectionView::CollectionView()
    : auswahl_([this] { return Eintraege().Count(); }, [this](int32_t i) { return Eintraege().Item(i); }),
      kopf_(Neu<Border>()), fuss_(Neu<Border>()), leeres_(Neu<Border>()), wiederholer_(Neu<ItemsRepeater>()),
      rolle_(Neu<Layout::ScrollViewer>()), flaeche_(Neu<Layout::DockPanel>()) {}

void CollectionView::Aufbau() {
    Control::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Liste);
    auswahl_.Geaendert += {this, &CollectionView::AuswahlGeaendert};
    wiederholer_->SetItemTemplate(Neu<DataTemplate>(
        [ich = Schwach<CollectionView>(this)](Objekt*) { return Neu<CollectionViewItem>(*ich.Hole()); }));
    Eintraege().CollectionChanged += {this, &CollectionView::EintraegeGeaendert};
    rolle_->SetContent(wiederholer_);
    leeres_->SetVisibility(UI::Visibility::Collapsed);
    Layout::DockPanel::SetDock(*kopf_, Layout::Dock::Top);
    Layout::DockPanel::SetDock(*fuss_, Layout::Dock::Bottom);
    auto mitte = Neu<Layout::Panel>();
    mitte->FuegeHinzu(rolle_);
    mitte->FuegeHinzu(leeres_);
    flaeche_->FuegeHinzu(kopf_);
    flaeche_->FuegeHinzu(fuss_);
    flaeche_->FuegeHinzu(mitte);
    LayoutGewechselt();
}

ControlTemplate* CollectionView::StandardVorlage() const {
    static const auto vorlage =
        ControlTemplate::Fuer<CollectionView>([](CollectionView& ansicht, VorlagenKontext& kontext) {
            auto wurzel = Neu<Layout::Panel>();
            if (auto* fruehere = Als<Layout::Panel>(ansicht.flaeche_->VisualParent()))
                fruehere->Entferne(ansicht.flaeche_.get());
            wurzel->FuegeHinzu(ansicht.flaeche_);
            Themes::ZeigeFokus(kontext);
            return wurzel;
        });
    return vorlage.get();
}

template <typename F>
void CollectionView::FuerZeilen(F&& f) const {
    for (UIElement& halter : wiederholer_->Kinder<UIElement>())
        for (CollectionViewItem& zeile : halter.Kinder<CollectionViewItem>())
            if (const int32_t index = wiederholer_->GetElementIndex(halter); index >= 0)
                f(zeile, index);
}

Ref<Automation::Peers::AutomationPeer> CollectionView::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::CollectionViewAutomationPeer>(*this);
}

std::vector<UIElement*> CollectionView::GewaehlteZeilen() const {
    std::vector<UIElement*> gewaehlte;
    FuerZeilen([&](CollectionViewItem& zeile, int32_t) {
        if (zeile.IsSelected())
            gewaehlte.push_back(&zeile);
    });
    return gewaehlte;
}

UIElement* CollectionView::AktuelleZeile() const {
    UIElement* aktuelle = nullptr;
    FuerZeilen([&](CollectionViewItem& zeile, int32_t index) {
        if (index == auswahl_.Aktuell())
            aktuelle = &zeile;
    });
    return aktuelle;
}

// The data ------------------------------------------------------------------------------------------

ItemCollection& CollectionView::Eintraege() const { return wiederholer_->Items(); }

void CollectionView::QuelleGewechselt() {
    auswahl_.Leere();
    gemeldet_ = -1;
    GruppierungGewechselt();
}

void CollectionView::GruppierungGewechselt() {
    Ref<IEnumerable> quelle = ItemsSource();
    if (quelle && IsGrouped())
        quelle = Neu<Gruppenfolge>(quelle, bool(GroupFooterTemplate()));
    wiederholer_->SetItemsSource(quelle);
    VorlageGewechselt();
}

void CollectionView::EintraegeGeaendert(IEnumerable&, const NotifyCollectionChangedEventArgs& e) {
    ZeigeLeeres();
    using enum NotifyCollectionChangedAction;
    if (e.Passt() && e.Action == Move)
        auswahl_.Bewege(e.OldStartingIndex, e.NewStartingIndex);
    else if (e.Passt() && e.Action == Add)
        auswahl_.Verschiebe(e.NewStartingIndex, int32_t(e.NewItems.size()));
    else if (e.Passt() && e.Action == Remove)
        auswahl_.Verschiebe(e.OldStartingIndex, -int32_t(e.OldItems.size()));
    if (e.Action == Add)
        return;
    auswahl_.Bereinige(
        e.Passt() ? &e.OldItems : nullptr,
        [this](const Ref<Objekt>& eintrag) { return Eintraege().IndexOf(eintrag.get()) >= 0; },
        [] { return -1; });
    // The keyboard goes on from the selected item, wherever that is now.
    const Ref<Objekt> gewaehltes = auswahl_.Erstes();
    const int32_t hier = auswahl_.Aktuell();
    if (SelectionMode() == ItemsSelectionMode::Single && gewaehltes &&
        (hier < 0 || !WertGleich()(Eintraege().Item(hier), gewaehltes)))
        auswahl_.SetzeAktuell(Eintraege().IndexOf(gewaehltes.get()));
}

void CollectionView::PruefeNachladen() {
    const int32_t anzahl = Eintraege().Count();
    if (anzahl == 0 || anzahl == gemeldet_ || RemainingItemsThreshold() < 0)
        return;
    const Size fenster = rolle_->ViewportSize();
    int32_t letzte = -1;
    FuerZeilen([&](CollectionViewItem& zeile, int32_t index) {
        const Rect lage = zeile.VisualParent()->Lage();
        if (lage.X < fenster.Width && lage.Y < fenster.Height)
            letzte = std::max(letzte, index);
    });
    if (letzte < anzahl - 1 - RemainingItemsThreshold())
        return;
    gemeldet_ = anzahl;
    RemainingItemsThresholdReached(*this);
}

Size CollectionView::ArrangeOverride(Size endgueltig) {
    const Size groesse = Control::ArrangeOverride(endgueltig);
    ZeigeAuswahl(); // rows have come that showed others before
    PruefeNachladen();
    return groesse;
}

// What is seen ----------------------------------------------------------------------------------------

void CollectionView::VorlageGewechselt() {
    for (UIElement& halter : wiederholer_->Kinder<UIElement>()) // also those out of use
        for (CollectionViewItem& zeile : halter.Kinder<CollectionViewItem>())
            zeile.Zeige();
}

void CollectionView::LayoutGewechselt() {
    const Ref<Controls::ItemsLayout> eigenes = ItemsLayout();
    const Ref<VirtualizingLayout> layout = eigenes ? eigenes->Baue() : Neu<StackLayout>();
    const bool waagrecht = layout->IstWaagrecht();
    wiederholer_->SetLayout(layout);
    rolle_->SetHorizontalScrollBarVisibility(waagrecht ? ScrollBarVisibility::Auto
                                                       : ScrollBarVisibility::Disabled);
    rolle_->SetVerticalScrollBarVisibility(waagrecht ? ScrollBarVisibility::Disabled
                                                     : ScrollBarVisibility::Auto);
}

void CollectionView::TeileGeaendert() {
    auto zeige = [](Border& ort, const Ref<Objekt>& inhalt, UI::HorizontalAlignment seite) {
        if (auto* element = Als<UIElement>(inhalt))
            return ort.SetChild(element);
        if (!inhalt)
            return ort.SetChild(nullptr);
        auto text = Neu<ContentPresenter>();
        text->SetContent(inhalt);
        text->SetMargin({16, 6, 16, 6}); // as the text of the rows
        text->SetHorizontalAlignment(seite);
        text->SetVerticalAlignment(UI::VerticalAlignment::Center);
        ort.SetChild(text);
    };
    zeige(*kopf_, Header(), UI::HorizontalAlignment::Left);
    zeige(*fuss_, Footer(), UI::HorizontalAlignment::Left);
    zeige(*leeres_, EmptyView(), UI::HorizontalAlignment::Center);
    ZeigeLeeres();
}

void CollectionView::ZeigeLeeres() {
    const bool leer = Eintraege().Count() == 0 && leeres_->Child();
    leeres_->SetVisibility(Themes::WennSichtbar(leer));
    rolle_->SetVisibility(Themes::WennSichtbar(!leer));
}

// The selection -----------------------------------------------------------------------------------------

void CollectionView::ModusGewechselt() {
    if (SelectionMode() == ItemsSelectionMode::None)
        auswahl_.Leere();
    else
        auswahl_.SetModus(SelectionMode() == ItemsSelectionMode::Single ? Controls::SelectionMode::Single
                                                                        : Controls::SelectionMode::Multiple);
}

void CollectionView::SetSelectedItem(const Ref<Objekt>& wert) {
    if (SelectionMode() == ItemsSelectionMode::None)
        return;
    if (wert)
        auswahl_.Waehle(wert, Eintraege().IndexOf(wert.get()));
    else
        auswahl_.Leere();
}

void CollectionView::ZeigeAuswahl() {
    FuerZeilen([this](CollectionViewItem& zeile, int32_t index) {
        zeile.SetIsSelected(auswahl_.Enthaelt(zeile.DataContext()));
        zeile.SetIsCurrent(SelectionMode() == ItemsSelectionMode::Multiple && index == auswahl_.Aktuell() &&
                           IsFocusVisible());
    });
}

void CollectionView::AuswahlGeaendert(const Auswahlliste& dazu, const Auswahlliste& weg) {
    ZeigeAuswahl();
    SelectionChangedEventArgs e(SelectionChangedEvent, dazu, weg);
    RaiseEvent(e);
}

void CollectionView::Geklickt(const CollectionViewItem& zeile) {
    Focus();
    const auto* halter = Als<UIElement>(zeile.VisualParent());
    if (SelectionMode() == ItemsSelectionMode::None || !halter || Als<Gruppenteil>(zeile.DataContext()))
        return;
    if (const int32_t index = wiederholer_->GetElementIndex(*halter); index >= 0)
        auswahl_.Klicke(index, ModifierKeys::None);
}

/// The entry that a key leads to; -1 for none.
int32_t CollectionView::Tastenziel(Key taste) const {
    const bool senkrecht = rolle_->HorizontalScrollBarVisibility() == ScrollBarVisibility::Disabled;
    const int32_t aktuell = auswahl_.Aktuell(), hier = std::max(aktuell, 0), ende = Eintraege().Count() - 1;
    int32_t ziel;
    if (taste == Key::Home)
        ziel = 0;
    else if (taste == Key::End)
        ziel = ende;
    else if (taste == (senkrecht ? Key::Up : Key::Left))
        ziel = hier - 1;
    else if (taste == (senkrecht ? Key::Down : Key::Right))
        ziel = aktuell + 1;
    else
        return -1;
    ziel = Begrenze(ziel, 0, ende);
    // Over the heads and feet of groups, to the side where the way leads.
    const bool vorwaerts = taste != Key::End && (taste == Key::Home || ziel > hier || aktuell < 0);
    const int32_t schritt = vorwaerts ? 1 : -1;
    while (ziel >= 0 && ziel <= ende && Als<Gruppenteil>(Eintraege().Item(ziel)))
        ziel += schritt;
    return ziel <= ende ? ziel : -1;
}

void CollectionView::BeiTaste(Eingabe::KeyEventArgs& e) {
    const int32_t aktuell = auswahl_.Aktuell(), anzahl = Eintraege().Count();
    if (SelectionMode() == ItemsSelectionMode::None || anzahl == 0 || !Zeilenfokus::GehoertDerListe(*this, e))
        return;
    const Key taste = Eingabe::Schreibrichtung::Waagrecht(*this, e.Key);
    if (taste == Key::Space && e.Source == this) {
        e.Handled = true;
        if (aktuell < 0 || aktuell >= anzahl || !Als<Gruppenteil>(Eintraege().Item(aktuell)))
            auswahl_.Leertaste(ModifierKeys::None);
        return;
    }
    const int32_t ziel = Tastenziel(taste);
    if (ziel < 0)
        return;
    e.Handled = true;
    if (SelectionMode() == ItemsSelectionMode::Single)
        auswahl_.Klicke(ziel, ModifierKeys::None);
    else
        auswahl_.SetzeAktuell(ziel);
    ZeigeAuswahl();
    for (UIElement& halter : wiederholer_->Kinder<UIElement>()) // in a page that scrolls, too
        if (auto* zeile = Als<FrameworkElement>(&halter);
            zeile && wiederholer_->GetElementIndex(halter) == ziel)
            zeile->BringIntoView();
    wiederholer_->BringIndexIntoView(ziel);
}

} // namespace Tervan::UI::Controls
