/*
 * Defines the properties and routed events of a table, builds its template and passes changes of
 * source, rows and columns on to the parts that act on them. Either source property leads to
 * SetzeQuelle. Later row changes enter through QuelleGeaendert, at once on the home thread or by
 * way of eingang_ from others, and meet in WendeAenderungAn, which takes the rows in sight, an
 * open edit and the selection along before index and current cell are brought up to date. Changes
 * of columns go to Anordnung first and then to rows and header.
 */
#include "ui/controls/tabelle/DataGrid.h"

#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/controls/tabelle/Tabellenmasse.h"
#include "ui/controls/tabelle/spalten/DataGridColumnHeader.h"
#include "ui/controls/tabelle/spalten/DataGridKopfzeile.h"
#include "ui/controls/tabelle/zeilen/DataGridRow.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/core/Anwendung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/TextEventArgs.h"
#include "ui/layout/Grid.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

// Properties and events ---------------------------------------------------------------------------

namespace {
// NaN passes because it stands for a height nobody has set. Zero, negative and infinite values are
// refused, so code behind these properties meets NaN or a finite height above zero.
bool IstHoehe(double wert) { return std::isnan(wert) || (std::isfinite(wert) && wert > 0); }
} // namespace

TERVAN_DEFINIERE(DataGrid, ItemsSourceProperty, .Changed = &DataGrid::ItemsSourceGeaendert);
TERVAN_DEFINIERE(DataGrid, DatenquelleProperty, .Changed = &DataGrid::DatenquelleGeaendert);
TERVAN_DEFINIERE(DataGrid, RowHeightProperty, .DefaultValue = Unbestimmt, .Changed = &DataGrid::MissZeilen,
                 .Validate = IstHoehe);
TERVAN_DEFINIERE(DataGrid, ColumnHeaderHeightProperty, .DefaultValue = Unbestimmt,
                 .Changed = &DataGrid::KopfGeaendert, .Validate = IstHoehe);
TERVAN_DEFINIERE(DataGrid, RowHeaderWidthProperty, .DefaultValue = Unbestimmt,
                 .Changed = &DataGrid::MissZeilen, .Validate = IstLaengeOderUnbestimmt);
TERVAN_DEFINIERE(DataGrid, ShowRowNumbersProperty, .Changed = &DataGrid::MissZeilen);
TERVAN_DEFINIERE(DataGrid, HeadersVisibilityProperty, .DefaultValue = DataGridHeadersVisibility::Column,
                 .Changed = &DataGrid::KopfGeaendert, .Validate = IstMitglied<DataGridHeadersVisibility>);
// Lines and backgrounds only need a repaint, while the sizes above need a new measure of the rows.
TERVAN_DEFINIERE(DataGrid, GridLinesVisibilityProperty,
                 .DefaultValue = DataGridGridLinesVisibility::Horizontal, .Changed = &DataGrid::ZeichneZeilen,
                 .Validate = IstMitglied<DataGridGridLinesVisibility>);
TERVAN_DEFINIERE(DataGrid, HorizontalGridLinesBrushProperty, .Changed = &DataGrid::ZeichneZeilen);
TERVAN_DEFINIERE(DataGrid, VerticalGridLinesBrushProperty, .Changed = &DataGrid::ZeichneZeilen);
TERVAN_DEFINIERE(DataGrid, RowBackgroundProperty, .Changed = &DataGrid::ZeichneZeilen);
TERVAN_DEFINIERE(DataGrid, AlternatingRowBackgroundProperty, .Changed = &DataGrid::ZeichneZeilen);
TERVAN_DEFINIERE(DataGrid, RowDetailsTemplateProperty, .Changed = &DataGrid::DetailsGeaendert);
TERVAN_DEFINIERE(DataGrid, RowDetailsVisibilityModeProperty,
                 .DefaultValue = DataGridRowDetailsVisibilityMode::VisibleWhenSelected,
                 .Changed = &DataGrid::DetailsGeaendert,
                 .Validate = IstMitglied<DataGridRowDetailsVisibilityMode>);
TERVAN_DEFINIERE(
    DataGrid, FrozenColumnCountProperty, .Changed = [](DataGrid& grid) { grid.Anordnung.FrostGeaendert(); },
    .Validate = [](int32_t wert) { return wert >= 0; });
TERVAN_DEFINIERE(DataGrid, ShowFilterRowProperty, .Changed = &DataGrid::VerbindeKopfzeile);

TERVAN_DEFINIERE(
    DataGrid, SelectionModeProperty, .DefaultValue = Controls::SelectionMode::Extended,
    .Changed =
        [](DataGrid& grid) {
            grid.Zellen.ModusGeaendert();
            grid.Auswahl.SetModus(grid.SelectionMode());
        },
    .Validate = IstMitglied<Controls::SelectionMode>);
TERVAN_DEFINIERE(
    DataGrid, SelectionUnitProperty, .Changed = [](DataGrid& grid) { grid.Zellen.EinheitGeaendert(); },
    .Validate = IstMitglied<DataGridSelectionUnit>);
TERVAN_DEFINIERE(DataGrid, SelectedIndexProperty, .DefaultValue = -1,
                 .Changed = &DataGrid::SelectedIndexGesetzt);
TERVAN_DEFINIERE(DataGrid, ClipboardCopyModeProperty,
                 .DefaultValue = DataGridClipboardCopyMode::ExcludeHeader,
                 .Validate = IstMitglied<DataGridClipboardCopyMode>);
TERVAN_DEFINIERE(DataGrid, IsReadOnlyProperty, .Changed = &DataGrid::SchreibschutzGeaendert);
TERVAN_DEFINIERE(DataGrid, CanUserResizeColumnsProperty, .DefaultValue = true);
TERVAN_DEFINIERE(DataGrid, CanUserSortColumnsProperty, .DefaultValue = true);
TERVAN_DEFINIERE(DataGrid, CanUserReorderColumnsProperty, .DefaultValue = true);
TERVAN_DEFINIERE(DataGrid, CanUserDeleteRowsProperty, .DefaultValue = true);
TERVAN_DEFINIERE(DataGrid, CanUserAddRowsProperty);
TERVAN_DEFINIERE(DataGrid, CanUserDragRowsProperty);

using enum RoutingStrategy;
// These bubble, so an element around the grid can handle them too.
const RoutedEvent<RoutedEventArgs> DataGrid::CurrentCellChangedEvent{Klasse(), u"CurrentCellChanged", Bubble};
const RoutedEvent<DataGridBeginningEditEventArgs> DataGrid::BeginningEditEvent{Klasse(), u"BeginningEdit",
                                                                               Bubble};
const RoutedEvent<DataGridCellEditEndingEventArgs> DataGrid::CellEditEndingEvent{Klasse(), u"CellEditEnding",
                                                                                 Bubble};
const RoutedEvent<DataGridCellEditEndingEventArgs> DataGrid::CellEditEndedEvent{Klasse(), u"CellEditEnded",
                                                                                Bubble};
const RoutedEvent<DataGridSelectionChangedEventArgs> DataGrid::SelectionChangedEvent{
    Klasse(), u"SelectionChanged", Bubble};
const RoutedEvent<DataGridSortingEventArgs> DataGrid::SortingEvent{Klasse(), u"Sorting", Bubble};
const RoutedEvent<DataGridColumnEventArgs> DataGrid::ColumnReorderedEvent{Klasse(), u"ColumnReordered",
                                                                          Bubble};
const RoutedEvent<DataGridRowsDeletingEventArgs> DataGrid::RowsDeletingEvent{Klasse(), u"RowsDeleting",
                                                                             Bubble};
const RoutedEvent<DataGridAddingNewItemEventArgs> DataGrid::AddingNewItemEvent{Klasse(), u"AddingNewItem",
                                                                               Bubble};

void DataGrid::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), true);
    KeyDownEvent.RegisterClassHandler(Klasse(), &DataGrid::TasteRunter);
    TextInputEvent.RegisterClassHandler(Klasse(), &DataGrid::ZeichenGetippt);
    GotFocusEvent.RegisterClassHandler(Klasse(), &DataGrid::FokusErhalten);
    LostFocusEvent.RegisterClassHandler(
        Klasse(), [](DataGrid& grid, RoutedEventArgs& e) { grid.Bearbeitung.FokusVerloren(e); }, true);
}

void DataGrid::Aufbau() {
    // Has to stand before the base call: handlers such as MissZeilen and ZeichneZeilen reach it
    // through Flaeche(), which dereferences the pointer without a check.
    zeilenbereich_ = Neu<DataGridZeilenbereich>(*this); // hears of properties that a style sets
    Control::Aufbau();
    // Auswahl otherwise hears of the mode only from the Changed handler of the property, so it is
    // given the starting value here.
    Auswahl.SetModus(SelectionMode());
    Auswahl.Geaendert += {this, &DataGrid::AuswahlGeaendert};
    Abonniere(IsFocusedProperty, {this, &DataGrid::ZeichneAktuelleZeile});
    Automation().SetRolle(Automation::AutomationRolle::Tabelle);
}

// The template ------------------------------------------------------------------------------------

ControlTemplate* DataGrid::StandardVorlage() const {
    // One template serves every grid, being static. The builder therefore keeps nothing of a
    // single grid and takes what it needs from the context.
    static const auto vorlage = ControlTemplate::Fuer<DataGrid>([](DataGrid&, VorlagenKontext& kontext) {
        auto roller = kontext.Teil(u"PART_ScrollViewer", Neu<Layout::ScrollViewer>());
        roller->SetHorizontalScrollBarVisibility(Layout::ScrollBarVisibility::Auto);
        roller->SetVerticalScrollBarVisibility(Layout::ScrollBarVisibility::Auto);
        Layout::Grid::SetRow(*roller, 1);
        auto raster = Neu<Layout::Grid>();
        // The first row is as high as the header, the second takes what is left for the scroller.
        // The header thus stands outside the scroller and does not move away with the rows.
        for (const Layout::GridLength hoehe : {Layout::GridLength::Auto(), Layout::GridLength::Star()}) {
            auto zeile = Neu<Layout::RowDefinition>();
            zeile->SetHeight(hoehe);
            raster->RowDefinitions.Add(zeile);
        }
        raster->FuegeHinzu(kontext.Teil(u"PART_Kopf", Neu<DataGridKopfzeile>()));
        raster->FuegeHinzu(roller);
        auto rahmen = Border::Fuer(kontext);
        rahmen->SetChild(raster);
        return rahmen;
    });
    return vorlage.get();
}

// The row area belongs to the grid and outlasts its templates; a new template only gives it
// another scroller. The header belongs to the template, so it is held weakly and looked up again
// each time.
void DataGrid::OnApplyTemplate() {
    Control::OnApplyTemplate();
    kopfzeile_ = Schwach<DataGridKopfzeile>(GetTemplateChild<DataGridKopfzeile>(u"PART_Kopf"));
    auto* neuer = GetTemplateChild<Layout::ScrollViewer>(u"PART_ScrollViewer");
    // The area still hangs in the scroller of the former template. It is taken out there before
    // the new one receives it, so that it never has two parents.
    if (auto* alter = Als<Layout::ScrollViewer>(Flaeche().VisualParent()); alter && alter != neuer)
        alter->SetContent(nullptr);
    if (neuer && neuer->Content() != zeilenbereich_.get())
        neuer->SetContent(zeilenbereich_);
    VerbindeKopfzeile();
    KopfGeaendert();
}

void DataGrid::VerbindeKopfzeile() {
    if (auto* kopfzeile = Kopfzeile())
        kopfzeile->Verbinde(*this);
}

void DataGrid::KopfGeaendert() {
    if (auto* kopfzeile = Kopfzeile()) {
        // The values work as bits: Column is 1, Row is 2 and All is 3. All & Column gives 1 and
        // shows the header, Row & Column gives 0 and collapses it. A new member of the enum has to
        // keep to this.
        const bool zeigt = int(HeadersVisibility()) & int(DataGridHeadersVisibility::Column);
        kopfzeile->SetVisibility(zeigt ? UI::Visibility::Visible : UI::Visibility::Collapsed);
        kopfzeile->InvalidateMeasure();
    }
    MissZeilen();
}

void DataGrid::MissZeilen() { Flaeche().InvalidateMeasure(); }
void DataGrid::ZeichneZeilen() { Flaeche().ZeichneNeu(); }
/// The frame of the current cell follows the focus.
void DataGrid::ZeichneAktuelleZeile() { Flaeche().ZeichneZeile(Auswahl.Aktuell()); }
void DataGrid::DetailsGeaendert() {
    // Whether a row shows details can depend on its selection, so the state of the rows is renewed
    // before they are measured.
    Flaeche().AktualisiereAuswahl();
    MissZeilen();
}

// Rows --------------------------------------------------------------------------------------------

int32_t DataGrid::ZaehleZeilen() const { return Ansicht.Angezeigt() ? Ansicht.Angezeigt()->Anzahl() : 0; }

Ref<Objekt> DataGrid::ZeileBei(int32_t zeile) const {
    // This also covers a grid that shows no source: ZaehleZeilen is 0 then, each index is turned
    // away, and Angezeigt() is not dereferenced as null.
    if (zeile < 0 || zeile >= ZaehleZeilen())
        return nullptr;
    const Zeilenquelle::Zeile inhalt = Ansicht.Angezeigt()->Zustand(zeile);
    return inhalt.Zustand == ZeilenZustand::Vorhanden ? inhalt.Element : nullptr;
}

// Gives an empty text for rows whose item is not there and for columns that are instant switches.
// Otherwise the column writes into a buffer of 4096 characters, which is then cut to the length it
// reports.
std::u16string DataGrid::ZellText(DataGridColumn& spalte, Objekt* item, ZeilenZustand zustand, bool wert) {
    constexpr size_t hoechstens = 4096;
    if (zustand != ZeilenZustand::Vorhanden || spalte.IstSofortSchalter())
        return {};
    std::u16string text(hoechstens, u'\0');
    // The length is capped, so a column that reports 5000 yields 4096 characters. If formatting
    // fails, the fallback of 0 leaves the text empty.
    text.resize(Anwendung::Versuche(
        [&] {
            const Kultur& kultur = Kultur::Aktuell();
            return std::min(hoechstens, wert ? spalte.FormatiereKopie(item, text, kultur)
                                             : spalte.FormatiereAnzeige(item, text, kultur));
        },
        size_t(0)));
    return text;
}

// Takes RowHeight, then the theme, then 28. A RowHeight of 1500 is held to 1000; a theme value of
// 0 or infinity is not capped but replaced by 28.
double DataGrid::ZeilenHoehe() const {
    constexpr double sonst = 28, hoechstens = 1000;
    double hoehe = RowHeight();
    if (std::isnan(hoehe))
        hoehe = TryFindResource(Themes::Tabelle::ZeileHoehe).value_or(sonst);
    return std::isfinite(hoehe) && hoehe > 0 ? std::min(hoehe, hoechstens) : sonst;
}

bool DataGrid::KannDetails() const {
    return RowDetailsTemplate() && RowDetailsVisibilityMode() != DataGridRowDetailsVisibilityMode::Collapsed;
}
bool DataGrid::ZeigtDetails(int32_t zeile) const {
    // In mode VisibleWhenSelected the answer changes with the selection, so it must be asked anew
    // after each change of it.
    return KannDetails() && (RowDetailsVisibilityMode() == DataGridRowDetailsVisibilityMode::Visible ||
                             Auswahl.IstAusgewaehlt(zeile));
}

Ref<Media::Brush> DataGrid::LinienPinsel(bool waagrecht) const {
    static const Ref<Media::Brush> sonst = Neu<Media::SolidColorBrush>(Media::Color{0xFF, 0xE0, 0xE0, 0xE0});
    // A brush set on the grid wins over the one of the theme; the light grey is left for themes
    // without an entry.
    if (const Ref<Media::Brush> eigener = waagrecht ? HorizontalGridLinesBrush() : VerticalGridLinesBrush())
        return eigener;
    return TryFindResource(Themes::Tabelle::Linie).value_or(sonst);
}

// The source --------------------------------------------------------------------------------------

void DataGrid::ItemsSourceGeaendert() {
    if (stelltQuelleUm_)
        return;
    // A list is wrapped so that everything behind this point deals with a Zeilenquelle only. An
    // ItemsSource of null gives a null source, which empties the grid.
    const Ref<Zeilenquelle> quelle = ItemsSource() ? Neu<Listenquelle>(ItemsSource()) : Ref<Listenquelle>();
    // SetDatenquelle calls DatenquelleGeaendert, which would set ItemsSource back to null. The
    // flag stops it there, and Endlich clears the flag even if setting the property throws.
    stelltQuelleUm_ = true;
    Endlich([&] { SetDatenquelle(quelle); }, [&] { stelltQuelleUm_ = false; });
    SetzeQuelle(quelle, true);
}

void DataGrid::DatenquelleGeaendert() {
    if (stelltQuelleUm_)
        return;
    stelltQuelleUm_ = true;
    Endlich([&] { SetItemsSource(nullptr); }, [&] { stelltQuelleUm_ = false; });
    SetzeQuelle(Datenquelle(), false);
}

void DataGrid::SetzeQuelle(Ref<Zeilenquelle> quelle, bool eigene) {
    const Ref<Zeilenquelle> alte = Ansicht.Gebunden();
    // Noted before the early return, so that ownership is right even if the source stays the same.
    // A null source never counts as the grid's own.
    const bool alteEigene = std::exchange(eigeneQuelle_, eigene && quelle);
    if (quelle == alte)
        return;
    // An open edit ends while the old source is still bound, as its row is gone afterwards.
    Bearbeitung.BearbeitenErzwungenBeenden();
    Ansicht.SetzeQuelle(quelle);
    eingang_.Nimm(); // of the old one
    // Only a wrapper that the grid made for ItemsSource is detached, and only once the view has
    // let go of it. A source handed in through Datenquelle belongs to the caller and is left
    // alone.
    if (alte && alteEigene)
        alte->Trenne();
    Anordnung.VergissGemessene();
    SetzeAuswahlZurueck();
    Flaeche().Aendere({});
    Ansicht.WendeFilterAn();
}

/// On the thread on which the source has changed.
void DataGrid::QuelleGeaendert(const ZeilenAenderung& aenderung) {
    if (FadenId() == Heimatfaden()) {
        // Changes that other threads queued earlier count rows as they stood before this one, so
        // they are applied first.
        if (!Ansicht.Sicht()) // which tells in its own order
            VerarbeiteEingang();
        WendeAenderungAn(aenderung);
        Ansicht.ZeilenGeaendert();
        return;
    }
    // Lege tells whether a pass has to be posted. One pass takes everything that is queued by
    // then, so not every change needs its own.
    if (eingang_.Lege(aenderung))
        PostAufGrid([grid = Schwach<DataGrid>(this)] {
            if (const Ref<DataGrid> da = grid.Hole())
                da->VerarbeiteEingang();
        });
}

void DataGrid::VerarbeiteEingang() {
    // Does nothing on a foreign thread, since rows and selection may only be changed on the home
    // thread.
    if (FadenId() != Heimatfaden())
        return;
    if (const Ref<SortierteQuelle> sicht = Ansicht.Sicht())
        sicht->VerarbeiteEingang();
    // Takes the whole queue at once. Three queued changes are applied one by one in their order,
    // but Ansicht.ZeilenGeaendert runs once, after the last.
    const std::vector<ZeilenAenderung> aenderungen = eingang_.Nimm();
    for (const ZeilenAenderung& aenderung : aenderungen)
        WendeAenderungAn(aenderung);
    if (!aenderungen.empty())
        Ansicht.ZeilenGeaendert();
}

void DataGrid::PostAufGrid(std::function<void()> aktion) {
    if (!dispatcher_)
        return;
    try {
        dispatcher_->Post(DispatcherPrioritaet::Normal, std::move(aktion));
    } catch (const ObjectDisposedException&) { // the thread has ended, and with it the grid
    }
}

void DataGrid::WendeAenderungAn(const ZeilenAenderung& aenderung) {
    // Maps a row's old index to its new one. For a change of kind Neu the displayed source
    // supplies the mapping, which may be empty; otherwise the change works it out. The lambda
    // refers to aenderung, so nobody may keep it beyond this call.
    const Zeilenverbleib verbleib = aenderung.Art == ZeilenAenderungsArt::Neu
                                        ? Ansicht.Angezeigt()->Verbleib()
                                        : [&](int32_t zeile) { return aenderung.Danach(zeile); };
    if (verbleib)
        Flaeche().FolgeZeilen(verbleib);
    if (Bearbeitung.IstOffen())
        Bearbeitung.FolgeZeile(aenderung, verbleib);
    // Kept apart by Versuche, so that a failure while the selection follows does not stop the rows
    // below from being updated.
    Anwendung::Versuche([&] { FolgeAuswahl(aenderung, verbleib); });
    Flaeche().Aendere(aenderung);
    // Index and current cell come last, when rows and selection have both taken in the change.
    SyncIndex();
    ZelleMelden();
}

// Columns -----------------------------------------------------------------------------------------

void DataGrid::SpalteGeaendert(DataGridColumn& spalte, SpaltenAenderung aenderung) {
    switch (aenderung) {
    case SpaltenAenderung::Abmessung:
        // Widths measured so far no longer hold once a column changes its size.
        Anordnung.VergissGemessene();
        return MissZeilen();
    case SpaltenAenderung::Zellaufbau:
        Anordnung.SichtbarkeitGeaendert();
        PruefeAktuelleSpalte();
        // Only the cells of this column are built anew; the call without an argument in
        // SpaltenStrukturGeaendert concerns them all.
        Flaeche().SpaltenNeuAufbauen(&spalte);
        return VerbindeKopfzeile();
    case SpaltenAenderung::Kopfinhalt:
        Anordnung.KopfGeaendert(spalte);
        if (auto* kopf = spalte.Kopf())
            kopf->Aktualisiere();
        if (auto* kopfzeile = Kopfzeile())
            kopfzeile->InvalidateMeasure();
        return MissZeilen();
    }
}

void DataGrid::SpaltenStrukturGeaendert(const NotifyCollectionChangedEventArgs& e) {
    // Comes first because places of columns are read from Anordnung, by NachbarSpalte for one, and
    // would be stale after an insertion or removal.
    Anordnung.SpaltenGeaendert(e);
    PruefeAktuelleSpalte();
    Ansicht.SpaltenGeaendert();
    VerbindeKopfzeile();
    Flaeche().SpaltenNeuAufbauen();
    InvalidateMeasure();
}

// Walks over places in the order of Anordnung, not over indexes of Columns, and skips hidden
// columns. With places 0 to 2 and 1 hidden, a step of 1 from place 0 gives the column at 2, and
// from there null. The direction must not be 0, or a hidden column would hold the loop forever.
DataGridColumn* DataGrid::NachbarSpalte(const DataGridColumn* spalte, int32_t richtung) const {
    int32_t stelle = Anordnung.StelleVon(spalte);
    // Null has a negative place. Going back it starts behind the end, so with three columns the
    // first step lands on 2; going forward, -1 steps to 0.
    if (stelle < 0 && richtung < 0)
        stelle = spalten_.Count();
    for (;;) {
        stelle += richtung;
        const int32_t index = Anordnung.IndexBei(stelle);
        if (index < 0)
            return nullptr;
        if (spalten_[index].IstSichtbar())
            return &spalten_[index];
    }
}

} // namespace Tervan::UI::Controls
