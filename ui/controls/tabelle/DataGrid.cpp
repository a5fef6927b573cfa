#include "ui/controls/tabelle/DataGrid.h"

#include "ui/controls/tabelle/DataGridKopfzeile.h"
#include "ui/controls/tabelle/DataGridRow.h"
#include "ui/controls/tabelle/DataGridZeilenbereich.h"

namespace Tervan::UI::Controls {

namespace {
bool IstHoehe(double wert) { return std::isnan(wert) || (std::isfinite(wert) && wert > 0); }
constexpr double NaN = std::numeric_limits<double>::quiet_NaN();
} // namespace

TERVAN_DEFINIERE(DataGrid, ItemsSourceProperty, .Changed = &DataGrid::ItemsSourceGeaendert);
TERVAN_DEFINIERE(DataGrid, DatenquelleProperty, .Changed = &DataGrid::DatenquelleGeaendert);
TERVAN_DEFINIERE(DataGrid, RowHeightProperty, .DefaultValue = NaN, .Validate = IstHoehe);
TERVAN_DEFINIERE(DataGrid, ColumnHeaderHeightProperty, .DefaultValue = NaN, .Validate = IstHoehe);
TERVAN_DEFINIERE(DataGrid, RowHeaderWidthProperty, .DefaultValue = NaN);
TERVAN_DEFINIERE(DataGrid, ShowRowNumbersProperty);
TERVAN_DEFINIERE(DataGrid, HeadersVisibilityProperty, .DefaultValue = DataGridHeadersVisibility::Column);
TERVAN_DEFINIERE(DataGrid, GridLinesVisibilityProperty,
                 .DefaultValue = DataGridGridLinesVisibility::Horizontal);
TERVAN_DEFINIERE(DataGrid, HorizontalGridLinesBrushProperty);
TERVAN_DEFINIERE(DataGrid, VerticalGridLinesBrushProperty);
TERVAN_DEFINIERE(DataGrid, RowBackgroundProperty);
TERVAN_DEFINIERE(DataGrid, AlternatingRowBackgroundProperty);
TERVAN_DEFINIERE(DataGrid, RowDetailsTemplateProperty);
TERVAN_DEFINIERE(DataGrid, RowDetailsVisibilityModeProperty,
                 .DefaultValue = DataGridRowDetailsVisibilityMode::VisibleWhenSelected);
TERVAN_DEFINIERE(DataGrid, FrozenColumnCountProperty, .Validate = [](int32_t wert) { return wert >= 0; });
TERVAN_DEFINIERE(DataGrid, ShowFilterRowProperty);
TERVAN_DEFINIERE(DataGrid, SelectionModeProperty, .DefaultValue = Controls::SelectionMode::Extended);
TERVAN_DEFINIERE(DataGrid, SelectionUnitProperty);
TERVAN_DEFINIERE(DataGrid, ClipboardCopyModeProperty,
                 .DefaultValue = DataGridClipboardCopyMode::ExcludeHeader);
TERVAN_DEFINIERE(DataGrid, IsReadOnlyProperty);
TERVAN_DEFINIERE(DataGrid, CanUserResizeColumnsProperty, .DefaultValue = true);
TERVAN_DEFINIERE(DataGrid, CanUserSortColumnsProperty, .DefaultValue = true);
TERVAN_DEFINIERE(DataGrid, CanUserReorderColumnsProperty, .DefaultValue = true);
TERVAN_DEFINIERE(DataGrid, CanUserDeleteRowsProperty, .DefaultValue = true);
TERVAN_DEFINIERE(DataGrid, CanUserAddRowsProperty);
TERVAN_DEFINIERE(DataGrid, CanUserDragRowsProperty);
TERVAN_DEFINIERE(DataGrid, SelectedIndexProperty, .DefaultValue = -1);

const RoutedEvent<RoutedEventArgs> DataGrid::CurrentCellChangedEvent{Klasse(), u"CurrentCellChanged",
                                                                     RoutingStrategy::Bubble};
const RoutedEvent<DataGridBeginningEditEventArgs> DataGrid::BeginningEditEvent{Klasse(), u"BeginningEdit",
                                                                               RoutingStrategy::Bubble};
const RoutedEvent<DataGridCellEditEndingEventArgs> DataGrid::CellEditEndingEvent{Klasse(), u"CellEditEnding",
                                                                                 RoutingStrategy::Bubble};
const RoutedEvent<DataGridCellEditEndingEventArgs> DataGrid::CellEditEndedEvent{Klasse(), u"CellEditEnded",
                                                                                RoutingStrategy::Bubble};
const RoutedEvent<DataGridSelectionChangedEventArgs> DataGrid::SelectionChangedEvent{
    Klasse(), u"SelectionChanged", RoutingStrategy::Bubble};
const RoutedEvent<DataGridSortingEventArgs> DataGrid::SortingEvent{Klasse(), u"Sorting",
                                                                   RoutingStrategy::Bubble};
const RoutedEvent<DataGridColumnEventArgs> DataGrid::ColumnReorderedEvent{Klasse(), u"ColumnReordered",
                                                                          RoutingStrategy::Bubble};
const RoutedEvent<DataGridRowsDeletingEventArgs> DataGrid::RowsDeletingEvent{Klasse(), u"RowsDeleting",
                                                                             RoutingStrategy::Bubble};
const RoutedEvent<DataGridAddingNewItemEventArgs> DataGrid::AddingNewItemEvent{Klasse(), u"AddingNewItem",
                                                                               RoutingStrategy::Bubble};

void DataGrid::RichteKlasseEin() {}
void DataGrid::Aufbau() {
    Control::Aufbau();
    zeilenbereich_ = Neu<DataGridZeilenbereich>(*this);
}
ControlTemplate* DataGrid::StandardVorlage() const { return nullptr; }
void DataGrid::OnApplyTemplate() {}
Ref<Automation::Peers::AutomationPeer> DataGrid::OnCreateAutomationPeer() {
    return Control::OnCreateAutomationPeer();
}

DataGridCellInfo DataGrid::CurrentCell() const {
    return Auswahl.Aktuell() >= 0 ? DataGridCellInfo{aktuelleSpalte_, Auswahl.Aktuell()} : DataGridCellInfo();
}
void DataGrid::SelectAll() { Auswahl.AlleAuswaehlen(); }
void DataGrid::FuegeZeileZurAuswahl(int32_t zeile) { Auswahl.Fuege(zeile, zeile + 1); }
void DataGrid::EntferneZeileAusAuswahl(int32_t zeile) { Auswahl.Entferne(zeile, zeile + 1); }
void DataGrid::Auffrischen() {}
void DataGrid::ZelleMelden() {}
void DataGrid::SyncIndex() {}
void DataGrid::ScrolleZurAktuellen(bool) {}

int32_t DataGrid::ZaehleZeilen() const { return Ansicht.Angezeigt() ? Ansicht.Angezeigt()->Anzahl() : 0; }
Ref<Objekt> DataGrid::ZeileBei(int32_t zeile) const {
    return zeile >= 0 && zeile < ZaehleZeilen() ? Ansicht.Angezeigt()->Zustand(zeile).Element : nullptr;
}
std::u16string DataGrid::ZellText(DataGridColumn&, Objekt*, ZeilenZustand) { return {}; }
double DataGrid::ZeilenHoehe() const { return 28; }
bool DataGrid::KannDetails() const { return false; }
bool DataGrid::ZeigtDetails(int32_t) const { return false; }
Ref<Media::Brush> DataGrid::LinienPinsel(bool) const { return nullptr; }

void DataGrid::VerarbeiteEingang() {}
void DataGrid::PostAufGrid(std::function<void()>) {}
void DataGrid::KlickeZelle(int32_t, int32_t, bool, Eingabe::ModifierKeys, bool) {}
bool DataGrid::Tab(bool, int32_t) { return false; }
DataGridColumn* DataGrid::NachbarSpalte(const DataGridColumn*, int32_t) const { return nullptr; }
void DataGrid::SichereSpalte() {}
void DataGrid::SichereAktuelle() {}
void DataGrid::PruefeAktuelleSpalte() {}
void DataGrid::SpalteGeaendert(DataGridColumn&, SpaltenAenderung) {}
void DataGrid::SpaltenStrukturGeaendert(const NotifyCollectionChangedEventArgs&) {}
void DataGrid::AuswahlGeaendert(const AuswahlAenderung&) {}
DataGrid::AuswahlStand DataGrid::SichereAuswahl(const SortierteQuelle*) const { return {}; }
void DataGrid::StelleAuswahlWieder(const AuswahlStand&, const SortierteQuelle*) {}

void DataGrid::TasteRunter(Eingabe::KeyEventArgs&) {}
void DataGrid::FokusErhalten(RoutedEventArgs&) {}
void DataGrid::ItemsSourceGeaendert() {
    SetzeQuelle(ItemsSource() ? Neu<Listenquelle>(ItemsSource()) : Ref<Listenquelle>());
}
void DataGrid::DatenquelleGeaendert() { SetzeQuelle(Datenquelle()); }
void DataGrid::SetzeQuelle(Ref<Zeilenquelle> quelle) { Ansicht.SetzeQuelle(std::move(quelle)); }
void DataGrid::QuelleGeaendert(const ZeilenAenderung&) {}
void DataGrid::WendeAenderungAn(const ZeilenAenderung&) {}
void DataGrid::KopfGeaendert() {}

} // namespace Tervan::UI::Controls
