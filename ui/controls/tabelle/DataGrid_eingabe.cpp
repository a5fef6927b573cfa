/*
 * Turns keys, typed text, clicks and focus into moves of the current cell, selections and edits.
 * TasteRunter offers a key to the header row, then to an open editor, then to Befehl, and at last
 * to Bewege or, with Alt, to BewegeGruppe. Moves to another row end in Navigiere, which decides
 * between the header of a collapsed group, whole rows and cells; TasteRunter then refreshes and
 * scrolls. Key, text and pointer input first call VerarbeiteEingang, so that waiting row changes
 * are in before any row number is used.
 */
#include "ui/controls/listen/Zeilenfokus.h"
#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/spalten/DataGridKopfzeile.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/Schreibrichtung.h"
#include "ui/core/eingabe/TextEventArgs.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;

// The keyboard ------------------------------------------------------------------------------------

/// What is typed into the fields of the header row is meant for them alone.
bool DataGrid::IstFuerKopf(const RoutedEventArgs& e) const {
    auto* kopfzeile = Kopfzeile();
    return kopfzeile && kopfzeile->Enthaelt(e.Source);
}

void DataGrid::ZeichenGetippt(Eingabe::TextInputEventArgs& e) {
    VerarbeiteEingang();
    // Without an open editor, text counts only if the grid itself is its source, not some other
    // control within a row.
    if (!IstFuerKopf(e) && (Bearbeitung.IstOffen() || e.Source == this))
        Bearbeitung.ZeichenGetippt(e);
}

void DataGrid::TasteRunter(Eingabe::KeyEventArgs& e) {
    VerarbeiteEingang();
    // Asked before IstFuerKopf, so that Escape reaches the header row even when the key comes from
    // the cells.
    if (e.Key == Key::Escape && Kopfzeile() && Kopfzeile()->BrichAb())
        e.Handled = true;
    if (e.Handled || IstFuerKopf(e))
        return;
    // An open editor comes before the test of GehoertDerListe, because its keys come from the
    // field within the cell.
    if (Bearbeitung.IstOffen())
        return Bearbeitung.Taste(e);
    if (!Zeilenfokus::GehoertDerListe(*this, e))
        return;
    // From here on only taste counts, not e.Key: where the grid runs from right to left, Left and
    // Right have changed places.
    const Key taste = Eingabe::Schreibrichtung::Waagrecht(*this, e.Key);
    const bool alt = Hat(e.Modifikatoren, ModifierKeys::Alt);
    // While editing rests, these keys must not change data. Any handled move ends the rest through
    // SetRuht(false) below.
    if (Bearbeitung.Ruht() && (taste == Key::Space || taste == Key::Delete || taste == Key::V))
        return;
    // A key that Befehl refuses still goes to Bewege, such as Space on a cell that can't be
    // switched or Down above the last row.
    if (!alt && Befehl(taste, e.Modifikatoren)) {
        e.Handled = true;
    } else if (alt ? e.Modifikatoren == ModifierKeys::Alt && BewegeGruppe(taste)
                   : Bewege(taste, e.Modifikatoren)) {
        e.Handled = true;
        Bearbeitung.SetRuht(false);
        if (!Bearbeitung.IstOffen()) // a new row is being filled in
            Focus();                 // something in the row may have had it
        Auffrischen();
        ScrolleZurAktuellen(true);
        // The grid may lie in a page that scrolls as a whole. Its own view is moved first and the
        // page after it.
        Flaeche().ZeigeAufSeite(Auswahl.Aktuell(), spalten_.IndexOf(aktuelleSpalte_.get()));
    }
}

/// Whether Down leads beyond the last row.
bool DataGrid::VerlangtNeueZeile(ModifierKeys tasten) const {
    // With 10 rows this holds on row 9. It also holds in an empty grid without a current row,
    // where -1 equals 0 - 1, so that Down starts the first row.
    return tasten == ModifierKeys::None && CanUserAddRows() && Auswahl.Aktuell() == ZaehleZeilen() - 1;
}

/// Keys that do something with the rows. True when they did.
bool DataGrid::Befehl(Key taste, ModifierKeys tasten) {
    const bool allein = tasten == ModifierKeys::None;
    const bool strg = tasten == ModifierKeys::Control,
               strgUmschalt = tasten == (ModifierKeys::Control | ModifierKeys::Shift);
    switch (taste) {
    case Key::C:
        if (!strg && !strgUmschalt)
            return false;
        if (ClipboardCopyMode() != DataGridClipboardCopyMode::None)
            Pflege.Kopiere(strgUmschalt || ClipboardCopyMode() == DataGridClipboardCopyMode::IncludeHeader);
        // True even when copying is switched off, so that the key counts as handled and goes no
        // further.
        return true;
    case Key::V:
        if (strg)
            Pflege.FuegeEin();
        return strg;
    case Key::F2:
        return allein && Bearbeitung.Beginne();
    case Key::Space: {
        if (!allein || !Bearbeitung.KannAktuelleSchalten())
            return false;
        std::u16string meldung;
        // Holds the column through the call, as writing a value may change the columns or the
        // current one.
        const Ref<DataGridColumn> spalte = aktuelleSpalte_;
        Bearbeitung.SchreibeSofort(Auswahl.Aktuell(), *spalte, std::nullopt, meldung);
        return true;
    }
    case Key::Delete:
        return allein && CanUserDeleteRows() && SelectionUnit() == DataGridSelectionUnit::FullRow &&
               Pflege.DeleteSelectedRows();
    case Key::Down:
        return VerlangtNeueZeile(tasten) && Pflege.AddNewRow();
    default:
        return false;
    }
}

/// Keys that go to another cell or select. True when the grid is to be shown anew.
bool DataGrid::Bewege(Key taste, ModifierKeys tasten) {
    const int32_t anzahl = ZaehleZeilen();
    const bool strg = Hat(tasten, ModifierKeys::Control);
    if ((taste == Key::Space || taste == Key::Enter) && !Ansicht.ZeigtZellen(Auswahl.Aktuell()))
        return BewegeGruppe(Key::Right); // the header of a collapsed group is a button
    switch (taste) {
    case Key::A:
        if (tasten != ModifierKeys::Control || SelectionMode() == Controls::SelectionMode::Single ||
            anzahl == 0)
            return false;
        SelectAll();
        return true;
    case Key::Tab:
        // Only the grid itself takes Tab; from a control inside a cell it moves the focus as
        // usual.
        return IsFocused() && !strg && Tab(Hat(tasten, ModifierKeys::Shift), anzahl);
    case Key::Space:
        if ((tasten != ModifierKeys::None && tasten != ModifierKeys::Control) || anzahl == 0)
            return false;
        SichereAktuelle();
        if (SelectionUnit() == DataGridSelectionUnit::FullRow)
            Auswahl.Leertaste(tasten);
        else
            Zellen.WaehleZellen(tasten);
        return true;
    case Key::Left:
    case Key::Right:
        return BewegeSpalte(taste, tasten);
    case Key::Home:
    case Key::End:
        // With Control, BewegeZeile goes to the first or last row and sets the column as well;
        // without it the row stays.
        return strg ? BewegeZeile(taste, tasten) : BewegeSpalte(taste, tasten);
    case Key::Down:
        // If Down asks for a new row, Befehl has already tried to add one and failed, so the key
        // is left alone.
        return !VerlangtNeueZeile(tasten) && BewegeZeile(taste, tasten);
    case Key::Up:
    case Key::PageUp:
    case Key::PageDown:
        return BewegeZeile(taste, tasten);
    default:
        return false;
    }
}

bool DataGrid::BewegeSpalte(Key taste, ModifierKeys tasten) {
    if (ZaehleZeilen() == 0 || spalten_.Count() == 0)
        return false;
    SichereAktuelle();
    // Left and End look backwards, Right and Home forwards. With Control an arrow starts from the
    // opposite end: for Control+Left, -richtung is 1, and the search from nullptr yields the first
    // column.
    const int32_t richtung = taste == Key::Left || taste == Key::End ? -1 : 1;
    DataGridColumn* ziel = NachbarSpalte(nullptr, richtung); // from the far end, for Home and End
    if (taste == Key::Left || taste == Key::Right)
        ziel = Hat(tasten, ModifierKeys::Control) ? NachbarSpalte(nullptr, -richtung)
                                                  : NachbarSpalte(aktuelleSpalte_.get(), richtung);
    // At the edge there is no neighbour. The column then stays, and the key still counts as
    // handled.
    if (ziel)
        aktuelleSpalte_ = ziel;
    // Whole rows don't depend on the column, so going sideways leaves them selected. Cells get
    // only Shift, since Control has already meant the far end.
    if (SelectionUnit() != DataGridSelectionUnit::FullRow)
        Zellen.WaehleZellen(tasten & ModifierKeys::Shift);
    return true;
}

bool DataGrid::BewegeZeile(Key taste, ModifierKeys tasten) {
    const int32_t anzahl = ZaehleZeilen(), jetzt = Auswahl.Aktuell();
    if (anzahl == 0)
        return false;
    const bool strg = Hat(tasten, ModifierKeys::Control);
    const bool anEnde = taste == Key::Home || taste == Key::End;
    // Stays 0 for Home, for Control+Up and, except for End, when no row is current yet.
    int32_t ziel = 0;
    if (taste == Key::End || (taste == Key::Down && strg && jetzt >= 0))
        ziel = anzahl - 1;
    else if (jetzt >= 0 && !anEnde && !(taste == Key::Up && strg))
        ziel = taste == Key::Up       ? jetzt - 1
               : taste == Key::Down   ? jetzt + 1
               : taste == Key::PageUp ? jetzt - Seite()
                                      : int32_t(std::min<int64_t>(int64_t(jetzt) + Seite(), anzahl - 1));
    // PageUp from row 3 by 6 gives -3 and ends at 0. PageDown is added in 64 bits above and needs
    // no more than this.
    ziel = Begrenze(ziel, 0, anzahl - 1);
    // A target within a collapsed group gives way to a row in the direction of travel. Without a
    // current row the search falls back on 0.
    ziel = Ansicht.SichtbareZeile(ziel, ziel >= jetzt ? 1 : -1, std::max(0, jetzt));
    SichereSpalte();
    // Home and End come here only with Control, and then go to the corner of the table, not just
    // to its first or last row.
    if (anEnde)
        if (auto* spalte = NachbarSpalte(nullptr, taste == Key::Home ? 1 : -1))
            aktuelleSpalte_ = spalte;
    Navigiere(ziel, tasten);
    return true;
}

void DataGrid::Navigiere(int32_t zeile, ModifierKeys tasten) {
    if (const auto* zu = Ansicht.Verdeckende(zeile)) { // what nobody sees must not be selected
        Zellen.Leere();
        Auswahl.Leere();
        // Von stands for the header of the collapsed group. If rows 10000 to 19999 are hidden,
        // going to 10500 makes 10000 current and leaves nothing selected.
        Auswahl.SetzeAktuell(zu->Von);
    } else if (SelectionUnit() == DataGridSelectionUnit::FullRow) {
        Auswahl.Navigiere(zeile, tasten);
    } else {
        Auswahl.SetzeAktuell(zeile);
        // Control is dropped for cells. Whole rows do get it, and it then moves the current row
        // without selecting.
        Zellen.WaehleZellen(tasten & ModifierKeys::Shift);
    }
}

/// With Alt, the arrows collapse and expand the current group and go from one to the next, also to collapsed
/// ones, which other keys skip.
bool DataGrid::BewegeGruppe(Key taste) {
    if (!Ansicht.Gruppen() || ZaehleZeilen() == 0)
        return false;
    SichereAktuelle();
    int32_t zeile = Auswahl.Aktuell();
    if (taste == Key::Left || taste == Key::Right)
        Ansicht.KlappeGruppe(zeile, taste == Key::Right);
    else if (taste == Key::Up || taste == Key::Down)
        zeile = Ansicht.NachbarGruppe(zeile, taste == Key::Up ? -1 : 1);
    else
        return false;
    // Needed even if zeile is the same: once the group is collapsed, its rows are hidden, and
    // Navigiere moves to its header and clears the selection.
    Navigiere(zeile, ModifierKeys::None);
    return true;
}

/// How many rows a page goes: one of those in sight stays.
int32_t DataGrid::Seite() const {
    constexpr double hoechstens = 1000;
    // With 8 rows in full sight a page goes 7.
    double ganze = Flaeche().GanzSichtbareZeilen();
    // A negative number means that the rows can't tell. The height then has to do: 300 at 32 a row
    // gives 9, and so a page of 8.
    if (ganze < 0)
        ganze = std::floor(Flaeche().Ausschnitt().Height / ZeilenHoehe());
    // A row height of 0 leads to infinity or NaN, which becomes 1. The lower bound of 1 keeps
    // paging from standing still when hardly a row fits.
    return int32_t(std::isfinite(ganze) ? Begrenze(ganze - 1, 1.0, hoechstens) : 1);
}

bool DataGrid::Tab(bool rueckwaerts, int32_t anzahlZeilen) {
    const int32_t richtung = rueckwaerts ? -1 : 1;
    // False lets the key go on, so that the focus leaves the grid: here if there is nothing to
    // stop at, below at either end of the table.
    if (anzahlZeilen <= 0 || !NachbarSpalte(nullptr, 1))
        return false;
    // The first Tab only makes a cell current; it selects nothing and goes no further.
    if (Auswahl.Aktuell() < 0) {
        SichereAktuelle();
        return true;
    }
    SichereSpalte();
    auto* naechste = NachbarSpalte(aktuelleSpalte_.get(), richtung);
    // The header of a collapsed group has no cells to walk through, so Tab goes straight on to the
    // next open row.
    if (naechste && Ansicht.ZeigtZellen(Auswahl.Aktuell())) {
        aktuelleSpalte_ = naechste;
        if (SelectionUnit() != DataGridSelectionUnit::FullRow)
            Zellen.WaehleZellen(ModifierKeys::None);
        return true;
    }
    const int32_t zeile = Ansicht.OffeneZeile(Auswahl.Aktuell() + richtung, richtung);
    if (zeile < 0 && !rueckwaerts && CanUserAddRows())
        return Pflege.AddNewRow();
    if (zeile < 0) {
        Auffrischen(); // a row that had no current cell has one now
        return false;
    }
    // Forwards the next row begins at its first column, backwards at its last: Tab goes from d13
    // to a14, and Shift+Tab back to d13.
    aktuelleSpalte_ = NachbarSpalte(nullptr, richtung);
    Navigiere(zeile, ModifierKeys::None);
    return true;
}

// The pointer and the focus -----------------------------------------------------------------------

void DataGrid::KlickeZelle(int32_t zeile, int32_t spalte, bool rechts, ModifierKeys tasten, bool mitSpalte) {
    VerarbeiteEingang();
    // A click beside the columns has no ziel. The column is held because ending an edit below may
    // change the columns.
    Ref<DataGridColumn> ziel = spalte >= 0 && spalte < spalten_.Count() ? &spalten_[spalte] : nullptr;
    if (zeile < 0 || zeile >= ZaehleZeilen() || !Ansicht.ZeigtZellen(zeile))
        return;
    Bearbeitung.SetRuht(false);
    if (Bearbeitung.IstOffen()) {
        // A click into the cell being edited belongs to its editor.
        if (zeile == Bearbeitung.Zeile() && ziel == Bearbeitung.Spalte())
            return;
        // If the input can't be taken over, the editor stays open and the click does nothing.
        // Taking it over may also remove rows, so zeile is checked again.
        if (!Bearbeitung.UebernimmOderBleibe() || zeile >= ZaehleZeilen())
            return;
    }
    // Worked out before the current cell moves: only a click on the cell that was already current
    // switches it, and the first one just goes there.
    const bool schaltet = !rechts && tasten == ModifierKeys::None && ziel && ziel->IstSofortSchalter() &&
                          zeile == Auswahl.Aktuell() && ziel == aktuelleSpalte_;
    if (ziel)
        aktuelleSpalte_ = ziel;
    else
        SichereSpalte();
    Endlich(
        [&] {
            if (SelectionUnit() != DataGridSelectionUnit::FullRow) {
                // A right click on something selected keeps the whole selection and only moves the
                // current cell. Elsewhere it selects like a plain click, whatever keys are held.
                const bool gewaehlt =
                    Zellen.IstZelleGewaehlt(zeile, Anordnung.StelleVon(aktuelleSpalte_.get()));
                Auswahl.SetzeAktuell(zeile);
                if (!rechts || !gewaehlt)
                    Zellen.WaehleZellen(rechts ? ModifierKeys::None : tasten);
            } else if (rechts && Auswahl.IstAusgewaehlt(zeile)) {
                Auswahl.SetzeAktuell(zeile);
            } else {
                Auswahl.Klicke(zeile, rechts ? ModifierKeys::None : tasten);
            }
        },
        [&] { Auffrischen(); });
    // A column wider than the view is not scrolled to, or its content would jump away under the
    // pointer.
    ScrolleZurAktuellen(mitSpalte && !Flaeche().ReichtHinaus(spalten_.IndexOf(aktuelleSpalte_.get())));
    std::u16string meldung;
    // schaltet implies a ziel, so it can be dereferenced here.
    if (schaltet)
        Bearbeitung.SchreibeSofort(zeile, *ziel, std::nullopt, meldung);
}

/// Who comes by keyboard finds a current cell.
void DataGrid::FokusErhalten(RoutedEventArgs& e) {
    const auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    if (e.Source == this)
        Bearbeitung.SetRuht(false);
    // With the pointer, the click itself chooses the cell in KlickeZelle; a cell set here would be
    // changed again at once.
    if (e.Source != this || !eingabe || !eingabe->FokusPerTastatur())
        return;
    VerarbeiteEingang();
    if (Auswahl.Aktuell() >= 0 || ZaehleZeilen() == 0)
        return;
    // Makes a cell current but selects nothing, so that merely passing through by Tab doesn't
    // change the selection.
    SichereAktuelle();
    Auffrischen();
    ScrolleZurAktuellen(true);
}

void DataGrid::SchreibschutzGeaendert() {
    if (IsReadOnly())
        Bearbeitung.BearbeitenErzwungenBeenden();
}

} // namespace Tervan::UI::Controls
