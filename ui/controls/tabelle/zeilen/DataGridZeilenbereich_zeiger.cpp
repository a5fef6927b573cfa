/*
 * Turns pointer events over the rows into clicks on cells, drags, double clicks and followed
 * links. A press finds the cell and either clicks it at once or, where a drag of rows may start,
 * keeps it in `klick_` while `fang_` holds the pointer. The next events decide: a move past the
 * threshold starts the drag, a release before that makes up for the click. Without a waiting
 * click, moves under capture pull the cell selection along. A link is remembered at the press and
 * followed at the release.
 */
#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/spalten/DataGridHyperlinkColumn.h"
#include "ui/controls/tabelle/zeilen/DataGridRow.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/core/eingabe/PointerEventArgs.h"

namespace Tervan::UI::Controls {

using Eingabe::ModifierKeys;
using Eingabe::ZeigerTasten;

void DataGridZeilenbereich::RichteKlasseEin() {
    PointerPressedEvent.RegisterClassHandler(Klasse(), &DataGridZeilenbereich::Gedrueckt);
    PointerMovedEvent.RegisterClassHandler(Klasse(), &DataGridZeilenbereich::Bewegt);
    PointerReleasedEvent.RegisterClassHandler(Klasse(), &DataGridZeilenbereich::Losgelassen);
    PointerCaptureLostEvent.RegisterClassHandler(Klasse(), &DataGridZeilenbereich::FangVerloren);
}

void DataGridZeilenbereich::Aufbau() {
    FrameworkElement::Aufbau();
    // Rows at the edges may be only partly in sight; what sticks out must not be drawn.
    SetClipToBounds(true);
}

void DataGridZeilenbereich::Gedrueckt(Eingabe::PointerEventArgs& e) {
    const bool links = e.GeaenderteTaste == ZeigerTasten::Links,
               rechts = e.GeaenderteTaste == ZeigerTasten::Rechts;
    if (!links && !rechts)
        return;
    grid_.VerarbeiteEingang();
    // Stands before the early returns, so each left or right press replaces the link of the one
    // before, if only by none.
    verweis_ = VerweisUnter(e);
    const Point ort = e.PositionIn(*this);
    const Zelle zelle{ort.IstEndlich() ? ZeileBei(ort.Y) : -1, SpalteBei(ort.X)};
    if (zelle.Zeile < 0)
        return;
    const bool finger = e.ZeigerArt == Eingabe::ZeigerArt::Touch;
    const ModifierKeys tasten = finger ? ModifierKeys::None : e.Modifikatoren;
    const bool zeilenweise = grid_.SelectionUnit() == DataGridSelectionUnit::FullRow;
    if (LiegtInDetails(zelle.Zeile, ort.Y)) {
        if (zeilenweise)
            grid_.KlickeZelle(zelle.Zeile, -1, rechts, tasten, false);
        e.Handled = true;
        return;
    }
    // Asked for left presses only; right ones leave the remembered press as it is.
    const bool doppelt = links && IstDoppelklick({zelle, ort, e.Zeit});
    if (links && !finger && !zeilenweise)
        fang_.Nimm(e);
    if (links && !finger && !doppelt && tasten == ModifierKeys::None &&
        grid_.Pflege.ZiehtVielleicht(zelle.Zeile) && fang_.Nimm(e)) {
        // The click has to wait: done now, it could change the selection that is about to be
        // dragged.
        klick_ = zelle;
        ziehbeginn_.Druecke(ort);
        e.Handled = true;
        return;
    }
    grid_.KlickeZelle(zelle.Zeile, zelle.Spalte, rechts, tasten, true);
    if (doppelt)
        grid_.Bearbeitung.BeginneDurchDoppelklick();
    e.Handled |= links && !finger;
}

/// The third click is a first one again.
bool DataGridZeilenbereich::IstDoppelklick(const Druck& druck) {
    constexpr int64_t hoechstens = 500;
    constexpr double weit = 4;
    // Three presses on one spot at times 0, 300 and 600 count as single, double, single, because
    // the second leaves nothing to compare with.
    const auto voriger = std::exchange(letzterDruck_, druck);
    const bool doppelt = voriger && voriger->Ort == druck.Ort && druck.Zeit - voriger->Zeit <= hoechstens &&
                         std::abs(druck.Punkt.X - voriger->Punkt.X) <= weit &&
                         std::abs(druck.Punkt.Y - voriger->Punkt.Y) <= weit;
    if (doppelt)
        letzterDruck_.reset();
    return doppelt;
}

bool DataGridZeilenbereich::LiegtInDetails(int32_t zeile, double y) const {
    const DataGridRow* da = ZeileMit(zeile);
    // With the row's top at 100, a header of 24 and cells of 28, the details begin at 152.
    return da && da->ZeigtDetails() && y - ZeileLage(zeile).Oben >= da->KopfHoehe() + da->ZellenHoehe();
}

void DataGridZeilenbereich::Bewegt(Eingabe::PointerEventArgs& e) {
    if (!fang_.Haelt(e))
        return;
    e.Handled = true;
    const Point ort = e.PositionIn(*this);
    if (klick_) {
        if (!ziehbeginn_.Ueberschritten(ort))
            return;
        // Emptied before the drag, so that no release can click the cell afterwards.
        klick_.reset();
        fang_.Lasse();
        grid_.Pflege.BeginneZeilenZiehen();
        return;
    }
    fang_.GeheWeiterAusserhalb(e, *this);
    // `karte_` is read directly below, so it must be up to date first.
    StimmeKarteAb();
    const int32_t spalte = SpalteBei(ort.X);
    if (spalte >= 0 && std::isfinite(ort.Y) && karte_.Anzahl() > 0)
        grid_.Zellen.ZieheZelle(karte_.IndexBei(ort.Y + versatz_.Y), spalte);
}

void DataGridZeilenbereich::Losgelassen(Eingabe::PointerEventArgs& e) {
    const Ref<DataGridVerweis> verweis = std::exchange(verweis_, {}).Hole();
    if (fang_.Endet(e)) {
        fang_.Lasse();
        ziehbeginn_.Lasse();
        // No modifiers are lost here, as only presses without any are put off.
        if (const auto zelle = std::exchange(klick_, std::nullopt))
            grid_.KlickeZelle(zelle->Zeile, zelle->Spalte, false, ModifierKeys::None, true);
    }
    if (verweis && e.GeaenderteTaste == ZeigerTasten::Links && verweis->TrifftText(e.PositionIn(*verweis)))
        verweis->Loese();
}

/// The link whose text is under the pointer, or null.
DataGridVerweis* DataGridZeilenbereich::VerweisUnter(const Eingabe::PointerEventArgs& e) {
    auto* verweis = e.Source ? e.Source->Naechstes<DataGridVerweis>() : nullptr;
    return verweis && verweis->TrifftText(e.PositionIn(*verweis)) ? verweis : nullptr;
}

void DataGridZeilenbereich::FangVerloren(Eingabe::PointerEventArgs& e) {
    if (!fang_.Haelt(e))
        return;
    fang_.Lasse();
    ziehbeginn_.Lasse();
    // A capture that is lost without a release drops the waiting click.
    klick_.reset();
}

} // namespace Tervan::UI::Controls
