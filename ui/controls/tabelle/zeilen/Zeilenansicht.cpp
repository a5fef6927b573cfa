/*
 * Keeps at most one sorted, filtered and grouped view over the bound source and answers which of
 * its rows collapsed groups hide. Clicks on headers, filter texts and group columns change their
 * own criteria and then pass through Ordne, which builds a new view from all of them, and Wechsle,
 * which puts it in place while selection and open edit follow their rows. Gruppen builds the
 * groups when asked and reuses them while the view and its Stand are the same. Foreign code such
 * as event handlers and cell getters can run in between, so conditions are checked again after
 * such calls.
 */
#include "ui/controls/tabelle/zeilen/Zeilenansicht.h"

#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/zeilen/DataGridRow.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/controls/tabelle/zeilen/Zeilenfilter.h"
#include "ui/core/Anwendung.h"

namespace Tervan::UI::Controls {

Zeilenansicht::~Zeilenansicht() {
    // Cuts a view off from the source and moves the grid's handler back to the bound source, which
    // is where the next step takes it off.
    Zeige(nullptr);
    if (gebunden_)
        gebunden_->Geaendert -= {&grid_, &DataGrid::QuelleGeaendert};
}

// Arrows and pinned items belong to the old rows, so they go first. Null is allowed and leaves
// nothing shown.
void Zeilenansicht::SetzeQuelle(Ref<Zeilenquelle> quelle) {
    LoeschePfeile();
    angeheftet_.clear();
    Zeige(nullptr);
    if (gebunden_)
        gebunden_->Geaendert -= {&grid_, &DataGrid::QuelleGeaendert};
    // Bound and shown source are the same again here, since Zeige(nullptr) has already let go of
    // any view.
    gebunden_ = angezeigt_ = std::move(quelle);
    if (gebunden_)
        gebunden_->Geaendert += {&grid_, &DataGrid::QuelleGeaendert};
}

/// With null, the bound source itself.
void Zeilenansicht::Zeige(Ref<SortierteQuelle> sicht) {
    if (!angezeigt_ || sicht == sicht_)
        return;
    const Rueckruf<const ZeilenAenderung&> handler{&grid_, &DataGrid::QuelleGeaendert};
    angezeigt_->Geaendert -= handler;
    grid_.eingang_.Nimm(); // a view hears of them itself
    if (sicht_)
        sicht_->Trenne();
    sicht_ = std::move(sicht);
    angezeigt_ = sicht_ ? Ref<Zeilenquelle>(sicht_) : gebunden_;
    angezeigt_->Geaendert += handler;
}

/// The same rows stay selected, and who types in one goes on there.
void Zeilenansicht::Wechsle(Ref<SortierteQuelle> sicht) {
    // Has to be read while the old view is still in place, because the selected positions are
    // counted in it.
    const auto auswahl = grid_.SichereAuswahl(sicht_.get());
    // Keeps the old view alive, since its row numbers are still translated after Zeige has
    // detached it.
    const Ref<SortierteQuelle> alte = sicht_;
    Zeige(std::move(sicht));
    // Goes from a position in the old view to the row of the source and on to the new view. If the
    // old view shows source row 2 at position 0 and the new one shows it at 3, then 0 becomes 3.
    // Without a view on one side, that side's positions are the source's own.
    const Zeilenverbleib verbleib = [&](int32_t zeile) {
        const int32_t basis = alte ? alte->Basisort(zeile) : zeile;
        return sicht_ ? sicht_->Position(basis) : basis;
    };
    grid_.Flaeche().FolgeZeilen(verbleib);
    if (grid_.Bearbeitung.IstOffen())
        grid_.Bearbeitung.FolgeZeile({}, verbleib);
    grid_.StelleAuswahlWieder(auswahl, sicht_.get());
    grid_.Flaeche().Aendere({});
    grid_.SyncIndex();
    grid_.ZelleMelden();
    grid_.ScrolleZurAktuellen(false);
}

/// Shows the rows as sort, filters and groups want them now. False when the source was changed meanwhile.
bool Zeilenansicht::Ordne() {
    SignalArgs::Bereich bereich;
    SortierteQuelle::Filter filter = NeuerFilter();
    // With no criteria left but a view still shown, the method goes on with `neue` null, and that
    // brings the bound source back.
    const bool ordnet = !sortierspalten_.empty() || !gruppenspalten_.empty() || filter;
    if (!gebunden_ || (!ordnet && !sicht_))
        return bool(gebunden_);

    // Processing messages and comparing cells can both lead to another source being set. This
    // reference keeps the old one alive and lets the checks below notice the exchange.
    const Ref<Zeilenquelle> basis = gebunden_;
    grid_.VerarbeiteEingang();
    Ref<SortierteQuelle> neue;
    if (ordnet && gebunden_ == basis) {
        // The column lists are copied, so the view goes on comparing by the criteria it was built
        // with when the members change later. Directions are not copied but read from the columns
        // at each comparison.
        auto vergleiche = [this, gruppiert = gruppenspalten_, sortiert = sortierspalten_](
                              Objekt* a, Objekt* b) { return Vergleiche(gruppiert, sortiert, a, b); };
        neue = Neu<SortierteQuelle>(basis, vergleiche, std::move(filter), &lauf_);
    }
    grid_.VerarbeiteEingang(); // a sort takes its time
    const bool gilt = gebunden_ == basis;
    if (neue && (!gilt || !neue->IstGeordnet())) { // the latter when there are too many rows
        // A view that is not going to be shown must be detached here, as Zeige detaches just the
        // one it replaces.
        neue->Trenne();
        neue = nullptr;
        if (gilt)
            LoeschePfeile();
    }
    if (gilt && neue != sicht_)
        Wechsle(std::move(neue));
    return gilt;
}

/// Rows of a group stand together, whatever else sorts them. Those that have yet to come are the last ones.
int Zeilenansicht::Vergleiche(const Spalten& gruppiert, const Spalten& sortiert, Objekt* a, Objekt* b) {
    // If only a is missing, 1 - 0 = 1 puts it behind b; if both are, 0 makes them equal. This
    // comes before any direction is looked at, so missing rows stay last in descending order too.
    if (!a || !b)
        return !a - !b;
    // Groups ascend whatever arrow their column carries, because the direction is read just in the
    // loop below.
    for (const auto& spalte : gruppiert)
        if (const int ergebnis = spalte->Vergleiche(lauf_, a, b))
            return ergebnis;
    // Turning the order round by picking 1 or -1 avoids negating the result, which would overflow
    // for the smallest int. A result of -3 becomes 1.
    for (const auto& spalte : sortiert)
        if (const int ergebnis = spalte->Vergleiche(lauf_, a, b))
            return spalte->SortDirection() == ListSortDirection::Descending ? (ergebnis < 0 ? 1 : -1)
                                                                            : ergebnis;
    return 0;
}

// Sorting ------------------------------------------------------------------------------------------

bool Zeilenansicht::KannSortieren(const DataGridColumn& spalte) const {
    // Asked again after each step of KopfGeklickt that may run foreign code, since column or
    // source can be gone by then.
    return gebunden_ && grid_.CanUserSortColumns() && spalte.CanUserSort() && spalte.Grid() == &grid_;
}

void Zeilenansicht::KopfGeklickt(DataGridColumn& spalte, bool additiv) {
    SignalArgs::Bereich bereich;
    if (!KannSortieren(spalte))
        return;
    DataGridSortingEventArgs e(DataGrid::SortingEvent, &spalte);
    grid_.RaiseEvent(e);
    if (e.Handled || !KannSortieren(spalte))
        return;
    // Sorting moves rows, so an open edit has to be finished first. When its value can't be taken
    // over, the click has no effect and the edit stays.
    if (!grid_.Bearbeitung.UebernimmOderBleibe() || grid_.Bearbeitung.IstOffen() || !KannSortieren(spalte))
        return;
    if (!grid_.SortiereSelbst(spalte, additiv))
        Sortiere(spalte, additiv);
}

void Zeilenansicht::Sortiere(DataGridColumn& spalte, bool additiv) {
    std::vector<std::pair<Ref<DataGridColumn>, std::optional<ListSortDirection>>> vorher;
    for (const auto& s : sortierspalten_)
        vorher.emplace_back(s, s->SortDirection());
    // Must be read before LoeschePfeile, which clears the direction. No arrow or a descending one
    // turns to ascending, an ascending one to descending.
    const bool aufsteigend = spalte.SortDirection() == ListSortDirection::Ascending;
    if (!additiv)
        LoeschePfeile();
    // With `additiv`, a column that already sorts keeps its rank and just turns round. Sorted by
    // name and then price, such a click on name leaves name first.
    if (std::find(sortierspalten_.begin(), sortierspalten_.end(), &spalte) == sortierspalten_.end())
        sortierspalten_.push_back(&spalte);
    spalte.SetSortDirection(aufsteigend ? ListSortDirection::Descending : ListSortDirection::Ascending);
    try {
        Ordne();
    } catch (...) { // the rows stand as before, and so do the arrows
        // Also takes the arrow off a newly added column, which `vorher` doesn't contain.
        LoeschePfeile();
        for (const auto& [s, richtung] : vorher) {
            sortierspalten_.push_back(s);
            s->SetSortDirection(richtung);
        }
        throw;
    }
}

// The member is empty before the first direction is cleared, so the loop runs over its own list. A
// column that has moved to another grid keeps its arrow, which now belongs there.
void Zeilenansicht::LoeschePfeile() {
    for (const auto& spalte : std::exchange(sortierspalten_, {}))
        if (!spalte->Grid() || spalte->Grid() == &grid_)
            spalte->SetSortDirection(std::nullopt);
}

// Filters and groups stay in force, because Ordne builds the next view from them alone.
void Zeilenansicht::VerwerfeSortierung() {
    LoeschePfeile();
    if (sicht_)
        Ordne();
}

// Filtering ----------------------------------------------------------------------------------------

bool Zeilenansicht::HatFilter() const {
    return std::any_of(grid_.Columns().begin(), grid_.Columns().end(), [](const auto& spalte) {
        return Spaltenfilter::Zerlege(spalte->FilterText()).has_value();
    });
}

void Zeilenansicht::WendeFilterAn() {
    // Remembered so that SpaltenGeaendert notices when the column with the last filter has left,
    // and brings the hidden rows back.
    filtert_ = HatFilter();
    angeheftet_.clear();
    Ordne();
}

void Zeilenansicht::Anheften(const Ref<Objekt>& item) {
    if (gebunden_ && filtert_)
        angeheftet_.insert(item);
}

SortierteQuelle::Filter Zeilenansicht::NeuerFilter() {
    auto filter = std::make_shared<Zeilenfilter>(grid_.Columns());
    if (filter->IstLeer())
        return {};
    // The set of pinned items is read at each call, so an item pinned later also passes the filter
    // of a view that already exists. Copies of the function share one Zeilenfilter.
    return [this, filter](Objekt* item) { return angeheftet_.contains(item) || filter->Zeigt(item); };
}

// Grouping -----------------------------------------------------------------------------------------

ObservableCollection& Zeilenansicht::GroupColumns() {
    if (!groupColumns_) {
        groupColumns_ = Neu<ObservableCollection>();
        // Holds the grid weakly, since whoever keeps the collection may change it after the grid
        // is gone.
        groupColumns_->CollectionChanged += [grid = Schwach<DataGrid>(&grid_)](auto&, auto&) {
            if (const Ref<DataGrid> da = grid.Hole())
                da->Ansicht.GruppenspaltenGeaendert();
        };
    }
    return *groupColumns_;
}

// Entries that are no columns, stand in another grid or repeat an earlier one are passed over but
// stay in the collection. They take effect once SpaltenGeaendert reads it again and finds the
// column in this grid.
void Zeilenansicht::LiesGruppenspalten() {
    gruppenspalten_.clear();
    for (const Ref<Objekt>& eintrag : GroupColumns()) {
        const Ref<DataGridColumn> spalte = Als<DataGridColumn>(eintrag);
        if (spalte && spalte->Grid() == &grid_ &&
            std::find(gruppenspalten_.begin(), gruppenspalten_.end(), spalte) == gruppenspalten_.end())
            gruppenspalten_.push_back(spalte);
    }
}

void Zeilenansicht::GruppenspaltenGeaendert() {
    // The edit is ended before the rows change places under it.
    grid_.Bearbeitung.Beende(DataGridEditAction::Commit);
    LiesGruppenspalten();
    Ordne();
    MissGruppen();
}

// The result holds until a call finds another view or Stand, so don't keep it, or a group from it,
// across changes of rows.
const Gruppierung* Zeilenansicht::Gruppen() {
    if (gruppenspalten_.empty() || !sicht_ || !sicht_->IstGeordnet())
        return nullptr;
    // Holding the view by reference keeps a later one from getting the same address and passing
    // for it.
    const std::pair folge(sicht_, sicht_->Stand());
    if (std::exchange(gruppierte_, folge) != folge) {
        gruppen_ = nullptr; // and stays so when reading the rows fails, until they change
        Anwendung::Versuche([&] {
            gruppen_ = std::make_unique<Gruppierung>(*sicht_, gruppenspalten_, lauf_, Kultur::Aktuell());
        });
        for (const auto& zeile : grid_.Flaeche().Zeilen())
            zeile->InvalidateMeasure();
    }
    return gruppen_.get();
}

void Zeilenansicht::MissGruppen() {
    for (const auto& zeile : grid_.Flaeche().Zeilen())
        zeile->InvalidateMeasure();
    grid_.Flaeche().GruppenGeaendert();
}

void Zeilenansicht::SchalteGruppe(int32_t stufe, int32_t zeile) {
    // Comes before Gruppen(), because taking over an edit can change the order of rows and with it
    // the groups.
    const bool bereit = grid_.Bearbeitung.UebernimmOderBleibe();
    const Gruppierung* gruppen = Gruppen();
    const auto* gruppe = gruppen ? gruppen->Suche(stufe, zeile) : nullptr;
    if (!bereit || !gruppe)
        return;
    // The key is kept, not the range of rows, so a group stays collapsed when sorting moves it.
    if (!zugeklappte_.erase(gruppe->Schluessel))
        zugeklappte_.insert(gruppe->Schluessel);
    MissGruppen();
}

void Zeilenansicht::KlappeGruppe(int32_t zeile, bool auf) {
    const Gruppierung* gruppen = Gruppen();
    const auto* zu = Verdeckende(zeile);
    // Ends at the level of the outermost collapsed group, or at Stufen() if none is. With three
    // levels and level 1 collapsed, `stufe` is 1: expanding switches level 1, collapsing level 0.
    // With all open it is 3, and collapsing switches level 2.
    int32_t stufe = 0;
    while (gruppen && stufe < gruppen->Stufen() && gruppen->Suche(stufe, zeile) != zu)
        stufe++;
    SchalteGruppe(auf ? stufe : stufe - 1, zeile);
}

void Zeilenansicht::OeffneGruppen(int32_t zeile) {
    if (ZeigtZellen(zeile))
        return;
    // Each pass removes the outermost collapsed key, so the next one finds a group further in,
    // until none hides the row.
    while (const auto* zu = Verdeckende(zeile))
        zugeklappte_.erase(zu->Schluessel);
    MissGruppen();
}

// With groups [0,1), [1,3) and [3,5), going back from row 2 gives 1, the start of its own group,
// and from row 1 gives 0. Forward from 2 gives 3; from 3 the row itself comes back, as no group
// follows.
int32_t Zeilenansicht::NachbarGruppe(int32_t zeile, int32_t richtung) {
    const Gruppierung* gruppen = Gruppen();
    const int32_t in = richtung < 0 ? std::max(0, zeile - 1) : zeile;
    const auto* gruppe = Verdeckende(in);
    if (!gruppe && gruppen)
        gruppe = gruppen->Suche(gruppen->Stufen() - 1, in);
    if (!gruppe || (richtung > 0 && gruppe->Bis == grid_.ZaehleZeilen()))
        return zeile;
    return richtung < 0 ? gruppe->Von : gruppe->Bis;
}

const Gruppierung::Gruppe* Zeilenansicht::Verdeckende(int32_t zeile) {
    // While nothing is collapsed, the groups need not be built for this question.
    const Gruppierung* gruppen = zugeklappte_.empty() ? nullptr : Gruppen();
    for (int32_t stufe = 0; gruppen && stufe < gruppen->Stufen(); stufe++)
        if (const auto* gruppe = gruppen->Suche(stufe, zeile);
            gruppe && zugeklappte_.contains(gruppe->Schluessel))
            return gruppe;
    return nullptr;
}

std::vector<Zeilenbereich> Zeilenansicht::VerdeckteZeilen() {
    std::vector<Zeilenbereich> verdeckte;
    const Gruppierung* gruppen = zugeklappte_.empty() ? nullptr : Gruppen();
    for (int32_t zeile = 0, anzahl = gruppen ? grid_.ZaehleZeilen() : 0; zeile < anzahl;) {
        const auto* gruppe = Verdeckende(zeile);
        // The first row stays out because it carries the header: a collapsed [1,3) yields [2,3),
        // and a group of one row yields nothing.
        if (gruppe && gruppe->Anzahl() > 1)
            verdeckte.push_back({gruppe->Von + 1, gruppe->Bis});
        // Rows of one innermost group share all outer groups too, so an open one can be skipped as
        // a whole.
        if (!gruppe)
            gruppe = gruppen->Suche(gruppen->Stufen() - 1, zeile);
        zeile = gruppe ? gruppe->Bis : zeile + 1;
    }
    return verdeckte;
}

// Cuts the ranges at the borders of innermost groups and drops collapsed ones. With groups [0,1),
// [1,3) and [3,5) and the middle one collapsed, [0,5) becomes [0,1) and [3,5). While nothing is
// collapsed, a range stays whole.
std::vector<Zeilenbereich> Zeilenansicht::OffeneZeilen(std::span<const Zeilenbereich> bereiche) {
    std::vector<Zeilenbereich> offene;
    const Gruppierung* gruppen = zugeklappte_.empty() ? nullptr : Gruppen();
    for (auto [von, bis] : bereiche)
        while ((von = OffeneZeile(von, 1)) >= 0 && von < bis) {
            const auto* gruppe = gruppen ? gruppen->Suche(gruppen->Stufen() - 1, von) : nullptr;
            const int32_t ende = gruppe ? std::min(gruppe->Bis, bis) : bis;
            offene.push_back({std::exchange(von, ende), ende});
        }
    return offene;
}

// The first row of a collapsed group counts as closed too, although its header is visible. Whole
// groups are leapt over, forwards to Bis and backwards to the row before Von.
int32_t Zeilenansicht::OffeneZeile(int32_t zeile, int32_t schritt) {
    const int32_t anzahl = grid_.ZaehleZeilen();
    while (zeile >= 0 && zeile < anzahl) {
        const auto* gruppe = Verdeckende(zeile);
        if (!gruppe)
            return zeile;
        zeile = schritt > 0 ? gruppe->Bis : gruppe->Von - 1;
    }
    return -1;
}

int32_t Zeilenansicht::SichtbareZeile(int32_t ziel, int32_t schritt, int32_t sonst) {
    const int32_t anzahl = grid_.ZaehleZeilen();
    if (anzahl == 0 || !Gruppen())
        return ziel;
    // A target of 9 among 5 rows becomes 4. Without groups the target goes back above as it came,
    // even out of range.
    ziel = std::clamp(ziel, 0, anzahl - 1);
    int32_t zeile = OffeneZeile(ziel, schritt);
    if (zeile < 0)
        zeile = OffeneZeile(ziel - schritt, -schritt);
    return zeile < 0 ? sonst : zeile;
}

// What becomes of rows and columns -------------------------------------------------------------------

void Zeilenansicht::ZeilenGeaendert() {
    if (sicht_ && !sicht_->IstGeordnet()) // it has grown too long
        VerwerfeSortierung();
}

void Zeilenansicht::WertGeaendert() {
    if (sicht_)
        sicht_->WerteGeaendert();
}

void Zeilenansicht::AendereZeilen(size_t anzahl, const std::function<void()>& schritt) {
    const Ref<SortierteQuelle> sicht = anzahl > 1 ? sicht_ : nullptr;
    if (!sicht)
        return schritt();
    grid_.Zellen.Leere();
    grid_.Auswahl.Leere();
    grid_.Auswahl.SetzeAktuell(-1);
    grid_.Auswahl.SetzeAnker(-1);
    // Detached, the view doesn't follow the changes of the step one by one. Ordne then builds a
    // new one, unless the step has already put another in place.
    sicht->Trenne();
    Endlich(schritt, [&] {
        if (sicht == sicht_)
            Ordne();
    });
}

void Zeilenansicht::SpaltenGeaendert() {
    auto fremd = [&](const auto& spalte) { return spalte->Grid() != &grid_; };
    Spalten ehemalige;
    std::copy_if(sortierspalten_.begin(), sortierspalten_.end(), std::back_inserter(ehemalige), fremd);
    std::erase_if(sortierspalten_, fremd);
    // Compared below with the list read anew, to order the rows again just when a group column
    // came, left or changed rank.
    const Spalten gruppiert = gruppenspalten_;
    if (groupColumns_)
        LiesGruppenspalten();
    for (const auto& spalte : ehemalige)
        if (!spalte->Grid())
            spalte->SetSortDirection(std::nullopt);
    // Filtering comes first because WendeFilterAn orders the rows as well, which covers changed
    // sort and group columns in the same run.
    if (filtert_ || HatFilter())
        WendeFilterAn();
    else if (!ehemalige.empty() || gruppiert != gruppenspalten_)
        Ordne();
}

} // namespace Tervan::UI::Controls
