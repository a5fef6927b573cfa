/*
 * Keeps the current cell and the selection in step with the rows and columns. A changed selection
 * ends in Auffrischen, or in AuswahlGeaendert where the selection itself reports, and both pass
 * through SyncIndex and then ZelleMelden, so SelectedIndex follows first and the cell event comes
 * last. When rows change, FolgeAuswahl shifts, drops or rebuilds what is selected; rebuilding goes
 * through an AuswahlStand, which holds row numbers rather than ranges. The flags fuehrtIndex_ and
 * stelltAuswahlWieder_ keep these steps from answering their own changes.
 */
#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/core/Anwendung.h"

namespace Tervan::UI::Controls {

// The current cell --------------------------------------------------------------------------------

DataGridCellInfo DataGrid::CurrentCell() const {
    return Auswahl.Aktuell() >= 0 ? DataGridCellInfo{aktuelleSpalte_, Auswahl.Aktuell()} : DataGridCellInfo();
}

// Keeps the current column as long as it belongs to the grid and is visible, and otherwise takes
// the first one from the start. With no visible column it stays null, which callers must reckon
// with.
void DataGrid::SichereSpalte() {
    if (!aktuelleSpalte_ || !spalten_.Contains(aktuelleSpalte_.get()) || !aktuelleSpalte_->IstSichtbar())
        aktuelleSpalte_ = NachbarSpalte(nullptr, 1);
}

void DataGrid::SichereAktuelle() {
    if (Auswahl.Aktuell() < 0)
        Auswahl.SetzeAktuell(0);
    SichereSpalte();
}

/// After columns have come, gone or moved.
void DataGrid::PruefeAktuelleSpalte() {
    if (!Zellen.Bereiche().empty()) {
        Zellen.ZellenNachQuelle(0, 0);
        Zellen.ZeilenAusZellen();
    }
    SichereSpalte();
    SyncIndex();
    ZelleMelden();
}

// A column of -1 asks for the row alone, so the view does not move sideways.
void DataGrid::ScrolleZurAktuellen(bool mitSpalte) {
    if (Auswahl.Aktuell() >= 0)
        Flaeche().RolleInsBild(Auswahl.Aktuell(), mitSpalte ? spalten_.IndexOf(aktuelleSpalte_.get()) : -1);
}

void DataGrid::ZelleMelden() {
    const DataGridCellInfo zelle = CurrentCell();
    // The cell is stored before the event is raised, so a handler that comes back here with the
    // same cell ends at this comparison.
    if (zelle == gemeldeteZelle_)
        return;
    gemeldeteZelle_ = zelle;
    Bearbeitung.PruefeZelle(zelle);
    RoutedEventArgs e(CurrentCellChangedEvent);
    RaiseEvent(e);
}

// The selection -----------------------------------------------------------------------------------

void DataGrid::Auffrischen() {
    Flaeche().AktualisiereAuswahl();
    SyncIndex();
    ZelleMelden();
}

void DataGrid::SyncIndex() {
    if (SelectedIndex() == Auswahl.Erste())
        return;
    // While the flag is set, SelectedIndexGesetzt returns at once and does not take the index
    // written here for a request to select. The former value is put back, not false, so that
    // nested calls stay covered.
    const bool davor = std::exchange(fuehrtIndex_, true);
    Endlich([&] { SetSelectedIndex(Auswahl.Erste()); }, [&] { fuehrtIndex_ = davor; });
}

/// What can't be selected gives way to what is.
void DataGrid::SelectedIndexGesetzt() {
    if (fuehrtIndex_)
        return;
    VerarbeiteEingang();
    Endlich(
        [&] {
            if (const int32_t zeile = SelectedIndex(); zeile >= 0) {
                // An index past the last row selects nothing, and SyncIndex then puts the old one
                // back: with 1000 rows and 2 as the first selected one, 5000 becomes 2 again.
                if (zeile < ZaehleZeilen())
                    WaehleZeile(zeile);
            } else {
                Zellen.Leere();
                Auswahl.Leere();
            }
            Auffrischen();
        },
        [&] { SyncIndex(); });
}

void DataGrid::WaehleZeile(int32_t zeile) {
    if (SelectionUnit() == DataGridSelectionUnit::FullRow)
        return Auswahl.Waehle(zeile);
    // WaehleZellen is given no row and works from the current cell, so row and column have to be
    // set first.
    Auswahl.SetzeAktuell(zeile);
    SichereSpalte();
    Zellen.WaehleZellen(Eingabe::ModifierKeys::None);
}

void DataGrid::SelectAll() {
    VerarbeiteEingang();
    if (SelectionUnit() == DataGridSelectionUnit::FullRow)
        Auswahl.AlleAuswaehlen();
    else
        Zellen.WaehleAlleZellen();
}
void DataGrid::FuegeZeileZurAuswahl(int32_t zeile) {
    VerarbeiteEingang();
    // Ranges are half open: zeile to zeile + 1 is one row.
    Auswahl.Fuege(zeile, zeile + 1);
    Auffrischen();
}
void DataGrid::EntferneZeileAusAuswahl(int32_t zeile) {
    VerarbeiteEingang();
    Auswahl.Entferne(zeile, zeile + 1);
    Auffrischen();
}

void DataGrid::AuswahlGeaendert(const AuswahlAenderung& aenderung) {
    // Restoring empties the selection and fills it again piece by piece; nobody is to hear of the
    // states in between.
    if (stelltAuswahlWieder_ || Zellen.BautZeilen())
        return;
    Flaeche().AktualisiereAuswahl();
    SyncIndex();
    DataGridSelectionChangedEventArgs e(SelectionChangedEvent);
    e.Hinzugekommen = aenderung.Hinzugekommen;
    e.Weggefallen = aenderung.Weggefallen;
    RaiseEvent(e);
    ZelleMelden();
}

void DataGrid::SetzeAuswahlZurueck() {
    Zellen.Leere();
    Anwendung::Versuche([&] {
        Auswahl.Leere();
        Auswahl.SetzeAktuell(-1);
        Auswahl.SetzeAnker(-1);
    });
    aktuelleSpalte_ = nullptr;
    SyncIndex();
    // With the current row at -1, CurrentCell gives an empty cell, which is told only if the last
    // one told was another.
    ZelleMelden();
}

// What becomes of it when rows change -------------------------------------------------------------

void DataGrid::FolgeAuswahl(const ZeilenAenderung& aenderung, const Zeilenverbleib& verbleib) {
    const auto [art, index, anzahl, ziel] = aenderung;
    switch (art) {
    case ZeilenAenderungsArt::Neu:
        if (verbleib) {
            TrageAuswahlDurch(verbleib);
        } else if (!Ansicht.Sicht()) {
            Auswahl.Begrenze();
        } else { // nobody knows which rows those were
            // The old row numbers may now stand for quite different rows, so keeping them would
            // select at random.
            Auswahl.Leere();
            Auswahl.SetzeAktuell(-1);
            Auswahl.SetzeAnker(-1);
        }
        return Zellen.ZellenNachQuelle(0, 0);
    case ZeilenAenderungsArt::Eingefuegt:
    case ZeilenAenderungsArt::Entfernt: {
        // Signed, so that one path serves both kinds: three rows removed at 10 shift by -3.
        const int32_t um = art == ZeilenAenderungsArt::Eingefuegt ? anzahl : -anzahl;
        if (anzahl <= 0)
            return;
        Zellen.ZellenNachQuelle(index, um);
        return Auswahl.Verschiebe(index, um);
    }
    case ZeilenAenderungsArt::Ersetzt:
        if (anzahl <= 0)
            return;
        // For the cells a replacement is a removal and an insertion at the same place; the two
        // shifts cancel out for rows further down.
        Zellen.ZellenNachQuelle(index, -anzahl);
        Zellen.ZellenNachQuelle(index, anzahl);
        // Added in 64 bits and capped, since the sum can exceed int32_t: 2147483640 + 100 becomes
        // INT32_MAX.
        return Auswahl.Entferne(index, int32_t(std::min<int64_t>(int64_t(index) + anzahl, INT32_MAX)));
    case ZeilenAenderungsArt::Bewegt:
        Zellen.BewegeZeile(index, ziel);
        return Auswahl.Bewege(index, ziel);
    case ZeilenAenderungsArt::Geladen:
        return;
    }
}

void DataGrid::TrageAuswahlDurch(const Zeilenverbleib& verbleib) {
    // verbleib gives the new place of an old row, or a negative number if it is gone, so stand
    // already holds new row numbers and no view is needed to restore it. Restoring is silent, and
    // the loss is therefore told afterwards: if 2 of 5 rows are gone, AuswahlGeaendert gets {0,
    // 2}.
    const AuswahlStand stand = MerkeAuswahl(verbleib);
    StelleAuswahlWieder(stand, nullptr);
    if (const int32_t weg = stand.Anzahl - Auswahl.AnzahlGewaehlte(); stand.Zeilen && weg > 0)
        AuswahlGeaendert({0, weg});
}

DataGrid::AuswahlStand DataGrid::SichereAuswahl(const SortierteQuelle* ansicht) const {
    return MerkeAuswahl([&](int32_t zeile) { return ansicht ? ansicht->Basisort(zeile) : zeile; });
}

DataGrid::AuswahlStand DataGrid::MerkeAuswahl(const std::function<int32_t(int32_t)>& zurBasis) const {
    // Beyond this only the number of rows is remembered; Zeilen stays empty and
    // StelleAuswahlWieder clears the selection. A million row numbers take 4 MB.
    constexpr int32_t hoechstens = 1'000'000;
    AuswahlStand stand;
    stand.Anzahl = Auswahl.AnzahlGewaehlte();
    if (stand.Anzahl > 0 && stand.Anzahl <= hoechstens) {
        auto& zeilen = stand.Zeilen.emplace();
        zeilen.reserve(stand.Anzahl);
        for (const Zeilenbereich& bereich : Auswahl.Bereiche())
            for (int32_t i = bereich.Von; i < bereich.Bis; i++)
                if (const int32_t basis = zurBasis(i); basis >= 0)
                    zeilen.push_back(basis);
    }
    // -1 means that there is no such row and must not be looked up as one.
    auto bilde = [&](int32_t zeile) { return zeile < 0 ? -1 : zurBasis(zeile); };
    stand.Aktuell = bilde(Auswahl.Aktuell());
    stand.Anker = bilde(Auswahl.Anker());
    return stand;
}

void DataGrid::StelleAuswahlWieder(const AuswahlStand& stand, const SortierteQuelle* ansicht) {
    auto zurAnzeige = [&](int32_t basis) { return ansicht ? ansicht->Position(basis) : basis; };
    const bool davor = std::exchange(stelltAuswahlWieder_, true);
    Endlich(
        [&] {
            if (stand.Zeilen) {
                std::vector<int32_t> zeilen;
                for (int32_t basis : *stand.Zeilen)
                    if (const int32_t zeile = zurAnzeige(basis); zeile >= 0)
                        zeilen.push_back(zeile);
                // Rows next to each other in the source may be scattered in the view. Neighbours
                // can only be joined in ascending order: 7, 3, 5, 4 become Fuege(3, 6) and
                // Fuege(7, 8).
                std::sort(zeilen.begin(), zeilen.end());
                Auswahl.Leere();
                for (size_t von = 0, bis; von < zeilen.size(); von = bis) {
                    for (bis = von + 1; bis < zeilen.size() && zeilen[bis] == zeilen[bis - 1] + 1;)
                        bis++;
                    Auswahl.Fuege(zeilen[von], zeilen[bis - 1] + 1);
                }
            }
            Auswahl.SetzeAktuell(zurAnzeige(stand.Aktuell));
            Auswahl.SetzeAnker(zurAnzeige(stand.Anker));
        },
        [&] { stelltAuswahlWieder_ = davor; });
    // Stands behind the restoring of the flag, so that the loss of a selection too large to be
    // listed is not kept silent.
    if (!stand.Zeilen && stand.Anzahl > 0)
        Auswahl.Leere();
    // MerkeAuswahl records no cell ranges, so selected cells can't be brought back and go together
    // with their rows.
    if (!Zellen.Bereiche().empty()) {
        Zellen.Leere();
        Auswahl.Leere();
    }
}

} // namespace Tervan::UI::Controls
