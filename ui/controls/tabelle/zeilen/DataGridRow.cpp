/*
 * Implements the rows of a grid and the cells in them. A row is given an index and an item, makes
 * cells just for the columns that the grid's surface reports in its window, and hands the item on
 * to them; parking lets go of the item but keeps the cells. Changes of a shown item arrive through
 * the row's own handler or the cells' binding subscriptions, and are posted to the grid when they
 * come from another thread. faecher_ has a slot per column, null where there is no cell, and
 * zellen_ holds references to the same cells, so both must be kept in step.
 */
#include "ui/controls/tabelle/zeilen/DataGridRow.h"

#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/Tabellenmasse.h"
#include "ui/controls/tabelle/zeilen/DataGridGroupHeader.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/core/Anwendung.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/daten/INotifyPropertyChanged.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/ContentPresenter.h"

namespace Tervan::UI::Controls {

// Goes through the slots by index and passes the column's index along, skipping columns without a
// cell.
template <typename F>
void DataGridRow::FuerZellen(F&& tue) {
    for (size_t i = 0; i < faecher_.size(); i++)
        if (faecher_[i])
            tue(*faecher_[i], int32_t(i));
}

// Cells -------------------------------------------------------------------------------------------

TERVAN_DEFINIERE(DataGridCell, IsSelectedPropertyKey);
TERVAN_DEFINIERE(DataGridCell, IsCurrentPropertyKey);
TERVAN_DEFINIERE(DataGridCell, IsEditingPropertyKey);

namespace {

/// Stands where a column could make no element.
class LeereZelle final : public FrameworkElement {
    TERVAN_KLASSE(LeereZelle, FrameworkElement, u"Tervan.UI.Controls")
    bool HitTestCore(Point) override { return false; }
};

} // namespace

void DataGridCell::RichteKlasseEin() {
    FocusableProperty.OverrideMetadata(Klasse(), false);
    IsTabStopProperty.OverrideMetadata(Klasse(), false);
}

DataGridCell::~DataGridCell() {
    // Each subscription carries a handler bound to this cell, so it has to end before the cell
    // does.
    for (const auto& abo : abos_)
        abo->Dispose();
}

void DataGridCell::Aufbau() {
    Control::Aufbau();
    element_ = ErzeugeElement();
    AddVisualChild(element_);
    // The subscriptions are made once per cell; Horche then moves them from item to item. A column
    // may have empty places among its bindings.
    for (const auto& bindung : spalte_->Bindungen())
        if (bindung)
            abos_.push_back(bindung->NeuesZellAbo({this, &DataGridCell::WertGeaendert}));
}

// The column's code runs inside Versuche. A missing element is turned into an exception, so it
// ends like a failure, in a LeereZelle; the other methods can therefore use element_ without a
// null check.
Ref<UIElement> DataGridCell::ErzeugeElement() const {
    Ref<UIElement> element;
    const bool gelungen = Anwendung::Versuche([&] {
        element = spalte_->ErzeugeElement();
        if (!element)
            throw InvalidOperationException(u"Die Spalte hat kein Zellenelement geliefert.");
    });
    return gelungen ? element : Neu<LeereZelle>();
}

DataGridRow* DataGridCell::Zeile() const { return Als<DataGridRow>(VisualParent()); }

void DataGridCell::Horche(Objekt* item) {
    for (const auto& abo : abos_)
        abo->Haenge(item);
}

void DataGridCell::Zeige(const Zeilenquelle::Zeile& zeile) {
    spalte_->ZeigeWert(*element_, zeile.Element.get(), zeile.Zustand);
}

// Called by the binding subscriptions. A cell outside a row, or in a parked one with index -1,
// ignores the change. On another thread the whole row is queued; on the home thread the view is
// told first, and then just this cell is shown again.
void DataGridCell::WertGeaendert() {
    const Ref<DataGridRow> zeile = Zeile();
    if (!zeile || zeile->Index() < 0)
        return;
    if (FadenId() != Heimatfaden())
        return zeile->ZeigeSpaeter();
    zeile->Grid().Ansicht.WertGeaendert();
    Zeige(zeile->Inhalt());
}

// Their layout

Thickness DataGridCell::Abstand(const FrameworkElement& element) {
    // The resource counts as a whole: one side that is no valid length discards all four in favour
    // of 6, 0, 6, 0. Valid sides are capped, so 1500 becomes 1000.
    const auto thema = element.TryFindResource(Themes::Tabelle::ZellAbstand);
    if (!thema || !IstLaenge(thema->Left) || !IstLaenge(thema->Top) || !IstLaenge(thema->Right) ||
        !IstLaenge(thema->Bottom))
        return {6, 0, 6, 0};
    auto hoechstens = [](double seite) { return std::min(seite, 1000.0); };
    return {hoechstens(thema->Left), hoechstens(thema->Top), hoechstens(thema->Right),
            hoechstens(thema->Bottom)};
}

// Measuring without limits replaces the desired size that the element had from the last layout, so
// the cell must be measured again with its column's real width. An element 80 wide with a padding
// of 6 on either side answers 92.
double DataGridCell::NatuerlicheBreite() {
    element_->Measure({Unendlich, Unendlich});
    InvalidateMeasure(); // it gets less room
    return element_->DesiredSize().Width + Padding().Waagrecht();
}

Size DataGridCell::MeasureOverride(Size verfuegbar) {
    const Thickness rand = Padding();
    element_->Measure({std::max(0.0, verfuegbar.Width - rand.Waagrecht()),
                       std::max(0.0, verfuegbar.Height - rand.Senkrecht())});
    // The editor gets the whole cell, padding included, but has no part in the desired size below;
    // that comes from the element alone.
    if (editor_)
        editor_->Measure(verfuegbar);
    const Size wunsch = element_->DesiredSize();
    return {wunsch.Width + rand.Waagrecht(), wunsch.Height + rand.Senkrecht()};
}

Size DataGridCell::ArrangeOverride(Size endgueltig) {
    const Thickness rand = Padding();
    element_->Arrange({rand.Left, rand.Top, std::max(0.0, endgueltig.Width - rand.Waagrecht()),
                       std::max(0.0, endgueltig.Height - rand.Senkrecht())});
    if (editor_)
        editor_->Arrange({0, 0, endgueltig.Width, endgueltig.Height});
    // The exchange stands last in the condition, so the request for focus stays pending until the
    // cell has both a row and an editor, and is then used up by one arrange pass.
    if (auto* zeile = Zeile(); zeile && editor_ && std::exchange(fokusAussteht_, false))
        zeile->Grid().Bearbeitung.EditorNachLayoutFokussieren(*this);
    return endgueltig;
}

void DataGridCell::OnRessourcenGeaendert() {
    Control::OnRessourcenGeaendert();
    NimmAbstand();
}
void DataGridCell::OnThemeChanged(UI::Theme& alt, UI::Theme& neu) {
    Control::OnThemeChanged(alt, neu);
    NimmAbstand();
}

void DataGridCell::StelleVor(UI::Automation::AutomationDaten& daten) {
    daten.SetRolle(UI::Automation::AutomationRolle::Tabellenzelle);
}

// Their editors

void DataGridCell::ZeigeEditor(Ref<UIElement> editor) {
    editor_ = std::move(editor);
    AddVisualChild(editor_);
    // Hidden, unlike Collapsed, keeps the element's room in the layout, so the cell goes on asking
    // for the size of its normal content during editing.
    element_->SetVisibility(UI::Visibility::Hidden);
    SetIsEditing(true);
    InvalidateMeasure();
}

void DataGridCell::EntferneEditor() {
    // A request for focus that is still pending must not pass to the next editor. The field is
    // emptied before the child is removed, so code that runs during the removal finds no editor
    // any more; the parent check leaves alone an editor that hangs elsewhere by then.
    fokusAussteht_ = false;
    if (const Ref<UIElement> editor = std::exchange(editor_, nullptr);
        editor && editor->VisualParent() == this)
        RemoveVisualChild(editor.get());
    element_->SetVisibility(UI::Visibility::Visible);
    SetIsEditing(false);
    InvalidateMeasure();
}

// Rows --------------------------------------------------------------------------------------------

TERVAN_DEFINIERE(DataGridRow, IsSelectedPropertyKey, .Changed = &DataGridRow::InvalidateVisual);
TERVAN_DEFINIERE(DataGridRow, AlternationIndexPropertyKey, .Changed = &DataGridRow::InvalidateVisual);

void DataGridRow::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
    IsTabStopProperty.OverrideMetadata(Klasse(), false);
}

// grid_ is used directly on the home thread; ZeigeSpaeter goes through gridWaechter_ instead, as
// it can run on any thread and has to notice that the grid is gone.
DataGridRow::DataGridRow(DataGrid& grid) : grid_(grid), gridWaechter_(&grid) {}
// The item can outlive the row, so the handler has to be taken off it.
DataGridRow::~DataGridRow() { Horche(nullptr); }

void DataGridRow::Aufbau() {
    Control::Aufbau();
    horcher_ = {this, &DataGridRow::BeiItemAenderung};
    Abonniere(IsPointerOverProperty, {this, &DataGridRow::InvalidateVisual});
}

// Null stands both for an index outside the columns and for a column that has no cell at the
// moment.
DataGridCell* DataGridRow::ZelleBei(int32_t spalte) const {
    return spalte >= 0 && size_t(spalte) < faecher_.size() ? faecher_[spalte] : nullptr;
}

/// Rows that have no cell there show their values in one that is made for this.
double DataGridRow::NatuerlicheBreite(std::span<const Ref<DataGridRow>> zeilen, int32_t spalte) {
    // Stays 0 if there are no rows or no visible cells. Cells that are not visible, such as those
    // in collapsed groups, do not widen the column.
    double breite = 0;
    Ref<DataGridCell> probe;
    auto miss = [&](const DataGridRow& zeile) {
        DataGridCell* zelle = zeile.ZelleBei(spalte);
        if (!zelle) {
            // One probe serves all rows without a cell there. It becomes a child of the first row
            // but enters neither faecher_ nor zellen_, so the row's layout does not treat it as
            // one of its cells, and it has to be removed at the end.
            if (!probe)
                probe = zeilen[0]->NeueZelle(spalte, SIZE_MAX);
            probe->Zeige(zeile.inhalt_);
            zelle = probe.get();
        }
        if (zelle->Visibility() == UI::Visibility::Visible)
            breite = std::max(breite, zelle->NatuerlicheBreite());
    };
    Endlich(
        [&] {
            for (const auto& zeile : zeilen)
                miss(*zeile);
        },
        [&] {
            if (probe) // the first row may be another one by now
                probe->Zeile()->RemoveVisualChild(probe.get());
        });
    return breite;
}

void DataGridRow::StelleVor(UI::Automation::AutomationDaten& daten) {
    daten.SetRolle(UI::Automation::AutomationRolle::Tabellenzeile);
}

// What it shows

void DataGridRow::Zeige(int32_t index, const Zeilenquelle::Zeile& inhalt, bool erzwingen) {
    // The same index, state, element and number of columns mean that nothing has to be done.
    // Changes inside the element are not noticed here; they come through the handlers, or the
    // caller forces the update.
    if (!erzwingen && index == index_ && inhalt.Zustand == inhalt_.Zustand &&
        inhalt.Element == inhalt_.Element && faecher_.size() == size_t(grid_.Columns().Count()))
        return;
    Verlege(index);
    inhalt_ = inhalt;
    // Index and content are already set at this point. New cells are not filled yet, because
    // ZeigeZellen fills old and new ones alike just below; passing true would show the new ones
    // twice.
    RealisiereSpalten(false);
    Horche(inhalt.Zustand == ZeilenZustand::Vorhanden ? inhalt.Element.get() : nullptr);
    ZeigeZellen();
    // With details or groups the height depends on which row this is, and group headers are only
    // set up during measuring.
    if (grid_.KannDetails() || grid_.Ansicht.Gruppen())
        InvalidateMeasure();
}

void DataGridRow::Verlege(int32_t index) {
    if (std::exchange(index_, index) != index) // its cells stand elsewhere, too
        Automation::AutomationBeobachtung::Geaendert(this, Automation::Anlass::Aufbau);
    // Alternates between 0 and 1: row 4 gets 0, row 7 gets 1.
    SetAlternationIndex(index & 1);
}

void DataGridRow::ZeigeZellen() {
    // Cleared before the cells are shown, so a change that another thread reports during the loop
    // posts a new update instead of being lost.
    zeigtSpaeter_ = false;
    for (size_t i = 0; i < zellen_.size(); i++) { // a column's code may change the columns
        // The copied reference keeps the cell alive if zellen_ is rebuilt while the column's code
        // runs.
        const Ref<DataGridCell> zelle = zellen_[i];
        zelle->Horche(inhalt_.Zustand == ZeilenZustand::Vorhanden ? inhalt_.Element.get() : nullptr);
        zelle->Zeige(inhalt_);
    }
}

// Prepares the row for reuse. The index -1 makes late notifications and posted updates skip its
// cells, and PruefeDetails comes last so that it judges by the emptied state.
void DataGridRow::Parke() {
    Horche(nullptr);
    for (const auto& zelle : zellen_) {
        zelle->Horche(nullptr);
        if (auto* inhalt = Als<ContentPresenter>(&zelle->Element()))
            inhalt->SetContent(nullptr); // it reads the item anew, should that come back
    }
    index_ = -1;
    inhalt_ = {};
    PruefeDetails();
}

// Adds and removes cells to match the window and answers whether anything changed. With zeigen,
// new cells get the row's content at once; a caller that passes false has to call ZeigeZellen
// afterwards.
bool DataGridRow::RealisiereSpalten(bool zeigen) {
    const size_t anzahl = size_t(grid_.Columns().Count());
    bool geaendert = faecher_.size() != anzahl;
    // The slots must match the number of columns first, since the loop below asks for each slot's
    // column by index.
    if (geaendert)
        StelleZellenUm();
    // Counts the headers and the cells passed so far. With one header and cells in columns 0 and
    // 2, a new cell for column 3 is inserted as child 3, behind all of them.
    size_t ort = gruppenkoepfe_.size(); // among the children; Tab goes from cell to cell in this order
    auto stimmeAb = [&](int32_t spalte) {
        DataGridCell*& fach = faecher_[spalte];
        const bool soll = grid_.Flaeche().ImFenster(spalte);
        if (soll == bool(fach))
            return;
        geaendert = true;
        // The slot is emptied before the child is removed, so no pointer to a removed cell stays
        // in faecher_.
        if (!soll)
            return RemoveVisualChild(std::exchange(fach, nullptr));
        const Ref<DataGridCell> zelle = NeueZelle(spalte, ort);
        fach = zelle.get();
        if (zeigen && index_ >= 0) {
            zelle->Horche(inhalt_.Element.get());
            zelle->Zeige(inhalt_);
        }
    };
    Endlich(
        [&] {
            for (size_t i = 0; i < faecher_.size(); i++) {
                stimmeAb(int32_t(i));
                ort += bool(faecher_[i]);
            }
        },
        [&] {
            // Rebuilds the list from the slots, which also drops the references to cells that were
            // removed above.
            zellen_.clear();
            FuerZellen([&](DataGridCell& zelle, int32_t) { zellen_.emplace_back(&zelle); });
        });
    if (geaendert)
        InvalidateMeasure();
    return geaendert;
}

Ref<DataGridCell> DataGridRow::NeueZelle(int32_t spalte, size_t ort) {
    const auto zelle = Neu<DataGridCell>(grid_.Columns()[spalte]);
    // Limits the place to the end of the children, so the SIZE_MAX of a probe simply appends it.
    InsertVisualChild(std::min(ort, VisualChildrenCount()), zelle);
    zelle->NimmAbstand();
    return zelle;
}

// Sorts the existing cells into slots by the present order of the columns. If B goes from A, B, C,
// the cell of C moves from slot 2 to slot 1 and B's is removed. Cells whose column answers Zeigt
// for the changed one are removed as well, so that RealisiereSpalten makes them anew.
void DataGridRow::StelleZellenUm(const DataGridColumn* geaenderte) {
    faecher_.assign(size_t(grid_.Columns().Count()), nullptr);
    // The old list lives until the loop ends and keeps the cells alive while faecher_ has only
    // plain pointers to them.
    for (const auto& zelle : std::exchange(zellen_, {}))
        if (const int32_t ort = grid_.Columns().IndexOf(&zelle->Spalte());
            ort >= 0 && !(geaenderte && zelle->Spalte().Zeigt(*geaenderte)))
            faecher_[size_t(ort)] = zelle.get();
        else
            RemoveVisualChild(zelle.get());
    FuerZellen([&](DataGridCell& zelle, int32_t) { zellen_.emplace_back(&zelle); });
    InvalidateMeasure();
}

// When whole rows are selected, every cell follows the row. Otherwise each cell is looked up on
// its own and the row itself never counts as selected. A cell is current only if both its row and
// its column are.
void DataGridRow::ZeigeAuswahl() {
    const bool zeilenweise = grid_.SelectionUnit() == DataGridSelectionUnit::FullRow;
    const bool gewaehlt = zeilenweise && grid_.Auswahl.IstAusgewaehlt(index_);
    const DataGridColumn* aktuelle = index_ == grid_.Auswahl.Aktuell() ? grid_.AktuelleSpalte() : nullptr;
    SetIsSelected(gewaehlt);
    bool andere = false; // cells than before
    for (const auto& zelle : zellen_) {
        const bool dabei = zeilenweise ? gewaehlt : grid_.Zellen.IstZelleGewaehlt(index_, zelle->Spalte());
        const bool dran = &zelle->Spalte() == aktuelle;
        andere |= dabei != zelle->IsSelected() || dran != zelle->IsCurrent();
        zelle->SetIsSelected(dabei);
        zelle->SetIsCurrent(dran);
    }
    if (andere) {
        InvalidateVisual();
        // The header of a collapsed group draws the mark of the current row itself, so it has to
        // be redrawn along with the row.
        if (auto* kopf = ZugeklappterKopf())
            kopf->InvalidateVisual();
    }
    PruefeDetails();
}

void DataGridRow::PruefeDetails() {
    const bool zeigt = inhalt_.Zustand == ZeilenZustand::Vorhanden && grid_.ZeigtDetails(index_) &&
                       grid_.Ansicht.ZeigtZellen(index_);
    // Passes on once more after the details were showing, so that they get emptied and collapsed.
    // The presenter is made when first needed and then kept.
    if (!zeigt && !zeigtDetails_)
        return;
    if (!details_) {
        details_ = Neu<ContentPresenter>();
        AddVisualChild(details_);
    }
    zeigtDetails_ = zeigt;
    details_->SetContentTemplate(grid_.RowDetailsTemplate());
    details_->SetContent(zeigt ? inhalt_.Element : nullptr);
    details_->SetVisibility(zeigt ? UI::Visibility::Visible : UI::Visibility::Collapsed);
}

// Changes of the item

void DataGridRow::Horche(Objekt* item) {
    // Moves the row's single subscription to another item; null just ends it. gehoertes_ is set
    // only after the handler has been added, so it stays null for items that do not report
    // changes, and nothing is later taken off that was never put on.
    const Ref<Objekt> alt = gehoertes_.Hole();
    if (alt == item)
        return;
    Anwendung::Versuche([&] {
        if (auto* daten = Als<INotifyPropertyChanged>(alt))
            daten->PropertyChanged -= horcher_;
        gehoertes_ = nullptr;
        if (auto* daten = Als<INotifyPropertyChanged>(item)) {
            daten->PropertyChanged += horcher_;
            gehoertes_ = item;
        }
    });
}

// The name of the property is ignored: any change shows all cells again. A parked row only tells
// the view.
void DataGridRow::BeiItemAenderung(Objekt&, std::u16string_view) {
    if (FadenId() != Heimatfaden())
        return ZeigeSpaeter();
    grid_.Ansicht.WertGeaendert();
    if (index_ >= 0)
        ZeigeZellen();
}

/// From any thread; once for all changes until then.
void DataGridRow::ZeigeSpaeter() {
    const Ref<DataGrid> grid = gridWaechter_.Hole();
    // Sets and tests the flag in one step, so of 50 changes before the grid gets to it only the
    // first posts. ZeigeZellen clears it; if the row is parked by then, the flag stays set until
    // the next Zeige.
    if (!grid || zeigtSpaeter_.exchange(true))
        return;
    // The weak reference lets the row go while the update waits; the strong one taken inside holds
    // it during the update.
    grid->PostAufGrid([zeile = Schwach<DataGridRow>(this)] {
        const Ref<DataGridRow> da = zeile.Hole();
        if (!da)
            return;
        da->grid_.Ansicht.WertGeaendert();
        if (da->index_ >= 0)
            da->ZeigeZellen();
    });
}

// Layout ------------------------------------------------------------------------------------------

Size DataGridRow::MeasureOverride(Size verfuegbar) {
    // The headers come first because their number and height depend on the row's present index.
    // The height is kept for arranging, and a redraw is asked for only if it differs.
    if (const double koepfe = MissGruppenkoepfe(); std::exchange(kopfHoehe_, koepfe) != koepfe)
        InvalidateVisual();
    zeigtZellen_ = grid_.Ansicht.ZeigtZellen(index_);
    FuerZellen([&](DataGridCell& zelle, int32_t) {
        zelle.SetVisibility(zeigtZellen_ ? UI::Visibility::Visible : UI::Visibility::Collapsed);
    });
    const double zellen = MissZellen(verfuegbar.Height);
    // In a collapsed group the cells are still measured, but they add nothing, which leaves just
    // the headers and any details.
    double hoehe = zeigtZellen_ ? zellen : 0;
    if (zeigtDetails_) {
        details_->Measure({grid_.Flaeche().DetailsBreite(), Unendlich});
        // Details add only to a free height; a given one already includes them, and
        // ArrangeOverride takes their share out of it.
        if (!std::isfinite(verfuegbar.Height))
            hoehe += EndlichOder0(details_->DesiredSize().Height);
    }
    return {grid_.Anordnung.SpaltenLage(grid_.Columns().Count()), kopfHoehe_ + hoehe};
}

// Makes a header only when asked for the number right after the last one, so callers must count up
// from 0 without gaps. Headers are inserted before the cells, which RealisiereSpalten relies on
// when it places new ones.
DataGridGroupHeader& DataGridRow::Gruppenkopf(size_t nummer) {
    if (nummer == gruppenkoepfe_.size())
        InsertVisualChild(nummer, gruppenkoepfe_.emplace_back(Neu<DataGridGroupHeader>(grid_)));
    return *gruppenkoepfe_[nummer];
}

// Headers run from the outer to the inner level, so the last visible one is the innermost. The
// answer rests on what the last measuring found, and is null while the cells are shown.
DataGridGroupHeader* DataGridRow::ZugeklappterKopf() const {
    const auto letzter = std::find_if(gruppenkoepfe_.rbegin(), gruppenkoepfe_.rend(), [](const auto& kopf) {
        return kopf->Visibility() == UI::Visibility::Visible;
    });
    return zeigtZellen_ || letzter == gruppenkoepfe_.rend() ? nullptr : letzter->get();
}

/// Answers the height of all together.
double DataGridRow::MissGruppenkoepfe() {
    const Gruppierung* gruppen = index_ >= 0 ? grid_.Ansicht.Gruppen() : nullptr;
    const auto& zugeklappte = grid_.Ansicht.Zugeklappte();
    const auto lage = gruppen ? gruppen->Lage(index_, zugeklappte) : Gruppierung::Zeilenlage();
    double hoehe = 0;
    size_t anzahl = 0;
    // Runs over the levels whose groups begin at this row, so 0 to 1 gives two stacked headers.
    // Without groups the default range must be empty, as gruppen is not checked in the loop.
    for (int32_t stufe = lage.Erste; stufe <= lage.Letzte; stufe++)
        if (const auto* gruppe = gruppen->Suche(stufe, index_)) {
            DataGridGroupHeader& kopf = Gruppenkopf(anzahl++);
            kopf.Zeige(stufe, gruppe->Von, gruppe->Text, zugeklappte.contains(gruppe->Schluessel));
            kopf.SetVisibility(UI::Visibility::Visible);
            kopf.Measure({grid_.Flaeche().DetailsBreite(), grid_.Flaeche().Grundhoehe()});
            hoehe += kopf.DesiredSize().Height;
        }
    // Headers left from an earlier use of the row are collapsed and kept for the next one.
    for (; anzahl < gruppenkoepfe_.size(); anzahl++)
        gruppenkoepfe_[anzahl]->SetVisibility(UI::Visibility::Collapsed);
    return hoehe;
}

/// Answers the height of all, which is given, or else the theme's, or that of the highest cell.
double DataGridRow::MissZellen(double hoehe) {
    const bool frei = !std::isfinite(hoehe), nachInhalt = frei && std::isnan(grid_.RowHeight());
    auto bestimmt = [&](const DataGridCell& zelle) {
        return nachInhalt && zelle.Spalte().BestimmtZeilenhoehe();
    };
    if (frei)
        hoehe = grid_.Flaeche().Grundhoehe();
    // Cells that determine the height go first, without a limit; the others need the final height
    // and follow. With a base of 28 and wishes of 40 and 22 the row becomes 40 high, and the base
    // remains the minimum.
    if (nachInhalt)
        FuerZellen([&](DataGridCell& zelle, int32_t spalte) {
            if (!bestimmt(zelle))
                return;
            zelle.Measure({grid_.Anordnung.SpaltenBreite(spalte), Unendlich});
            hoehe = std::max(hoehe, EndlichOder0(zelle.DesiredSize().Height));
        });
    FuerZellen([&](DataGridCell& zelle, int32_t spalte) {
        if (!bestimmt(zelle))
            zelle.Measure({grid_.Anordnung.SpaltenBreite(spalte), hoehe});
    });
    return hoehe;
}

Size DataGridRow::ArrangeOverride(Size endgueltig) {
    const double versatz = grid_.Flaeche().Offset().X;
    // Below the headers the details get what they wish, as far as there is room, and the cells get
    // the rest. Of 100 with headers of 24 and details of 30, the cells keep 46.
    const double rest = std::max(0.0, endgueltig.Height - kopfHoehe_);
    const double details = zeigtDetails_ ? std::min(rest, details_->DesiredSize().Height) : 0;
    if (const double zellen = rest - details; std::exchange(zellenHoehe_, zellen) != zellen)
        InvalidateVisual();
    OrdneGruppenkoepfe(versatz);
    OrdneZellen(versatz, kopfHoehe_);
    if (zeigtDetails_)
        details_->Arrange({versatz, kopfHoehe_ + zellenHoehe_, grid_.Flaeche().DetailsBreite(), details});
    return endgueltig;
}

void DataGridRow::OrdneGruppenkoepfe(double links) {
    double oben = 0;
    for (const auto& kopf : gruppenkoepfe_) {
        // Collapsed headers get no height and do not push the next one down.
        const double hoehe = kopf->Visibility() == UI::Visibility::Visible ? kopf->DesiredSize().Height : 0;
        kopf->Arrange({links, oben, grid_.Flaeche().DetailsBreite(), hoehe});
        oben += hoehe;
    }
}

/// Frozen cells stay where they are while the others slide under them.
void DataGridRow::OrdneZellen(double versatz, double oben) {
    const Spaltenanordnung& anordnung = grid_.Anordnung;
    const double frost = anordnung.FrostBreite();
    FuerZellen([&](DataGridCell& zelle, int32_t spalte) {
        const bool fest = anordnung.IstEingefroren(spalte);
        // Adding the scroll offset cancels the scrolling for frozen cells, as it does for headers
        // and details.
        const double links = anordnung.SpaltenLage(spalte) + (fest ? versatz : 0);
        const double breite = anordnung.SpaltenBreite(spalte);
        zelle.Arrange({links, oben, breite, zeigtZellen_ ? zellenHoehe_ : 0});
        // With 100 frozen and an offset of 50, a scrolling column at 120 loses its first 50 + 100
        // - 120 = 30. Farther right the edge turns negative and lies outside the cell, so nothing
        // is hidden.
        Spaltenanordnung::Beschneide(zelle, fest ? 0 : versatz + frost - links, breite, zellenHoehe_);
    });
}

} // namespace Tervan::UI::Controls
