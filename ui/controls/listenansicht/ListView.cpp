/*
 * Extends the list box with interchangeable views and with groups. A new view or a change in it
 * passes through `AnsichtGeaendert`, which renews the header row and the existing containers and
 * has the panel measure again; containers prepared later get the view on their own. With `GroupBy`
 * set, the displayed list is the grouped one, so indexes of selection and focus count there and
 * not in `Items`. Each change of the items is therefore translated before the base class hears of
 * it.
 */
#include "ui/controls/listenansicht/ListView.h"

#include "ui/controls/listenansicht/GridView.h"
#include "ui/controls/listenansicht/ListViewPanel.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/core/Anwendung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/Schreibrichtung.h"
#include "ui/layout/DockPanel.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;

TERVAN_DEFINIERE(ListView, ViewProperty, .Changed = &ListView::AnsichtGewechselt,
                 .Coerce = &ListView::PruefeAnsicht);
TERVAN_DEFINIERE(ListView, GroupByProperty, .Changed = &ListView::GruppierungGeaendert);
const RoutedEvent<GridViewColumnHeaderClickEventArgs> ListView::ColumnHeaderClickEvent{
    Klasse(), u"ColumnHeaderClick", RoutingStrategy::Bubble};

void ListView::RichteKlasseEin() {
    ItemsPanelProperty.OverrideMetadata(Klasse(),
                                        Neu<ItemsPanelTemplate>([] { return Neu<ListViewPanel>(); }));
}

ControlTemplate* ListView::StandardVorlage() const {
    // Built once and shared by all lists, so the function must not keep anything of a particular
    // list.
    static const auto vorlage = ControlTemplate::Fuer<ListView>([](ListView&, VorlagenKontext& kontext) {
        auto roller = kontext.Teil(u"PART_ScrollViewer", Neu<Layout::ScrollViewer>());
        roller->SetHorizontalScrollBarVisibility(Layout::ScrollBarVisibility::Auto);
        kontext.Binde(*roller, MarginProperty, PaddingProperty);
        roller->SetContent(ElementPanel(kontext));
        // The header row stands outside the scroll viewer, so it stays in view while the rows
        // scroll down. Its sideways offset has to be set separately.
        auto kopf = kontext.Teil(u"PART_Kopf", Neu<GridViewHeaderRowPresenter>());
        Layout::DockPanel::SetDock(*kopf, Layout::Dock::Top);
        auto panel = Neu<Layout::DockPanel>();
        panel->FuegeHinzu(kopf);
        panel->FuegeHinzu(roller);
        auto rahmen = Border::Fuer(kontext);
        rahmen->SetChild(panel);
        return rahmen;
    });
    return vorlage.get();
}

void ListView::OnApplyTemplate() {
    // A template without this part leaves `kopf_` null, which is why its uses are guarded.
    kopf_ = GetTemplateChild<GridViewHeaderRowPresenter>(u"PART_Kopf");
    if (kopf_)
        kopf_->Verbinde(*this);
}

// The view -----------------------------------------------------------------------------------------

ViewBase* ListView::PruefeAnsicht(ViewBase* ansicht) {
    if (ansicht)
        ansicht->PruefeBesitzer(*this);
    return ansicht;
}

void ListView::AnsichtGewechselt(ViewBase* alt, ViewBase* neu) {
    if (neu)
        neu->SetzeBesitzer(this);
    if (alt)
        alt->SetzeBesitzer(nullptr);
    AnsichtGeaendert();
}

void ListView::AnsichtGeaendert() {
    if (kopf_)
        kopf_->Verbinde(*this);
    FuerContainer([&](UIElement& container) {
        if (auto* zeile = Als<ListViewItem>(&container))
            zeile->Zeige(View(), ElementDesContainers(container).get());
    });
    if (auto* panel = ListViewPanel::Von(*this))
        panel->MissNeu();
}

void ListView::PrepareContainerForItemOverride(UIElement& container, Objekt* item) {
    // Null when the item is its own container. `Zeige` would otherwise replace the content of that
    // item with cells.
    auto* zeile = &container != item ? Als<ListViewItem>(&container) : nullptr;
    // Cells that show the item already stay where they are: the user may be typing in one.
    if (!zeile || !zeile->HatZellenVon(item))
        ListBox::PrepareContainerForItemOverride(container, item);
    if (zeile)
        zeile->Zeige(View(), item);
}

bool ListViewItem::HatZellenVon(const Objekt* element) const {
    // Having cells is not enough: they are kept when the view is not a grid, but are then no
    // longer the content.
    return zeile_ && Content() == zeile_.get() && element && DataContext() == element;
}

void ListViewItem::Zeige(ViewBase* ansicht, Objekt* element) {
    if (auto* spalten = Als<GridView>(ansicht)) {
        if (!zeile_)
            zeile_ = Neu<GridViewRowPresenter>();
        zeile_->Zeige(spalten, element);
        SetContent(zeile_);
        if (const auto* text = Entpacke<std::u16string>(element))
            Automation().SetName(*text); // as when the row shows nothing else
        SetPadding({});                  // the cells stand below their headers
    } else if (zeile_ && Content() == zeile_.get()) {
        // Leaving the columns empties the row but keeps it for the next time. The content goes
        // back to the item only if the cells were still shown.
        zeile_->Zeige(nullptr, nullptr);
        SetContent(element);
        ClearValue(PaddingProperty);
    }
    using enum UI::HorizontalAlignment;
    SetHorizontalContentAlignment(Als<IconView>(ansicht) ? Center : Als<TileView>(ansicht) ? Left : Stretch);
}

// Groups ---------------------------------------------------------------------------------------------

IList& ListView::Anzeige() const { return GroupBy() ? static_cast<IList&>(*gruppierte_) : Items(); }

Ref<Objekt> ListView::GruppeVon(const Ref<Objekt>& element) const {
    return Anwendung::Versuche([&] { return GroupBy()->Lies(element.get()); }, nullptr);
}

void ListView::Gruppiere() {
    // Closed groups are remembered by key in `zugeklappt_`, not in here, so they remain closed
    // when the groups are built anew.
    gruppierte_ = GroupBy() ? Neu<Elementgruppen>(Items(), [&](const auto& e) { return GruppeVon(e); })
                            : Neu<Elementgruppen>();
}

void ListView::GruppierungGeaendert() {
    // The selection counts displayed places, which mean other items after regrouping, so it is
    // emptied first.
    Auswahl.Leere();
    Gruppiere();
    MeldeAnzeigeGeaendert({});
}

/// What a change means for the displayed items.
NotifyCollectionChangedEventArgs ListView::InGruppen(const NotifyCollectionChangedEventArgs& e) {
    using enum NotifyCollectionChangedAction;
    const bool dazu = e.Action == Add && e.NewItems.size() == 1;
    const bool weg = e.Action == Remove && e.OldItems.size() == 1;
    // `Items` has changed already, the groups have not. With 5 grouped items and one added,
    // `Items` must hold 6; if it holds 7, another change came in between and the index cannot be
    // relied on, so all is grouped anew.
    if (!e.Passt() || (!dazu && !weg) || gruppierte_->Count() + (dazu ? 1 : -1) != Items().Count()) {
        Gruppiere();
        return {};
    }
    const auto ort = dazu ? gruppierte_->Fuege(e.NewStartingIndex, e.NewItems[0], GruppeVon(e.NewItems[0]))
                          : gruppierte_->Entferne(e.OldStartingIndex);
    // A whole group has moved. The groups are up to date, but no single index can describe that.
    if (!ort)
        return {};
    return dazu ? NotifyCollectionChangedEventArgs{Add, e.NewItems, *ort}
                : NotifyCollectionChangedEventArgs{Remove, {}, -1, e.OldItems, *ort};
}

void ListView::OnItemsChanged(const NotifyCollectionChangedEventArgs& e) {
    if (!GroupBy())
        return ListBox::OnItemsChanged(e);
    // The focus stays with its item, wherever the groups put that now.
    const int32_t vorher = Auswahl.Aktuell();
    // Has to be read before `InGruppen`, while the groups still have the places that `vorher`
    // refers to.
    const Ref<Objekt> aktuell = vorher >= 0 && vorher < AnzeigeAnzahl() ? LiesElement(vorher) : nullptr;
    const auto hier = InGruppen(e);
    if (hier.Passt()) {
        MeldeAnzeigeGeaendert(hier);
        return ListBox::OnItemsChanged(hier);
    }
    ListBox::OnItemsChanged({});
    // If the item with the focus was the one removed, it is not found and nothing is restored.
    if (const int32_t index = aktuell ? IndexInAnzeige(aktuell) : -1; index >= 0)
        Auswahl.SetzeAktuell(index);
    MeldeAnzeigeGeaendert({});
}

void ListView::SchalteGruppe(const ListViewGruppe& gruppe) {
    // `erase` answers 0 when the key was not there, that is, when the group was open; then it is
    // closed.
    if (!zugeklappt_.erase(gruppe.Schluessel))
        zugeklappt_.insert(gruppe.Schluessel);
    if (auto* panel = ListViewPanel::Von(*this))
        panel->MissNeu();
}

std::optional<int32_t> ListView::Navigationsziel(Key taste, int32_t fokusIndex, int32_t anzahl) {
    const auto* panel = ListViewPanel::Von(*this);
    taste = Eingabe::Schreibrichtung::Waagrecht(*this, taste);
    // Without a focus the index is below 0, and the keys work from the first item.
    const int32_t fokus = std::max(0, fokusIndex);
    // Without a panel `Key::None` leads to the default branch, so no target is given.
    switch (panel ? taste : Key::None) {
    case Key::PageUp:
    case Key::PageDown:
        return panel->Seitenziel(fokus, taste == Key::PageDown);
    case Key::Home:
        return panel->Weiter(0, 1);
    case Key::End:
        return panel->Weiter(anzahl - 1, -1);
    case Key::Left:
    case Key::Right:
        // Left and right have a neighbour to go to in a raster; in plain rows they give no target.
        if (!panel->IstRaster())
            return std::nullopt;
        [[fallthrough]];
    case Key::Up:
    case Key::Down:
        return panel->Nachbar(fokus, taste);
    default:
        return std::nullopt;
    }
}

} // namespace Tervan::UI::Controls
