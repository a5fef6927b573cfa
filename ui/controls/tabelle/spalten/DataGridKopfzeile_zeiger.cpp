/*
 * Turns pointer input on the header row into sorting clicks, column moves, column widths and
 * clicks on the corner. A press picks an edge or a header and starts one gesture, which then
 * belongs to a single pointer; a press on a header becomes a move of the column once it has gone
 * far enough. Widths apply while dragging, a new order or a click only on release. Release, abort
 * and lost capture all go through Beende, which resets the gesture, so what is needed afterwards
 * must be read before it.
 */
#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/Tabellenmasse.h"
#include "ui/controls/tabelle/spalten/DataGridColumnHeader.h"
#include "ui/controls/tabelle/spalten/DataGridKopfzeile.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/PointerEventArgs.h"

namespace Tervan::UI::Controls {

void DataGridKopfzeile::RichteKlasseEin() {
    PreviewPointerPressedEvent.RegisterClassHandler(Klasse(), &DataGridKopfzeile::Gedrueckt);
    PreviewPointerMovedEvent.RegisterClassHandler(Klasse(), &DataGridKopfzeile::Bewegt);
    PreviewPointerReleasedEvent.RegisterClassHandler(Klasse(), &DataGridKopfzeile::Losgelassen);
    PointerCaptureLostEvent.RegisterClassHandler(Klasse(), &DataGridKopfzeile::FangVerloren);
    RequestBringIntoViewEvent.RegisterClassHandler(Klasse(), &DataGridKopfzeile::BringeInSicht);
}

// What lies under a point --------------------------------------------------------------------------------

/// The column whose right edge can be dragged there; -1 for none.
int32_t DataGridKopfzeile::KanteBei(Point ort) const {
    constexpr double Griffweite = 4;
    const Ref<DataGrid> grid = grid_.Hole();
    if (!grid || !grid->CanUserResizeColumns() || !(ort.X >= links_ && ort.Y >= 0 && ort.Y < kopfhoehe_))
        return -1;
    int32_t naechste = -1;
    double weite = Griffweite;
    for (int32_t i = 0; i < grid->Columns().Count(); i++) {
        const double breite = grid->Anordnung.SpaltenBreite(i), kante = X(i) + breite;
        // Edges scrolled behind the frozen columns can't be seen and must not be grabbed.
        if (breite <= 0 || !grid->Columns()[i].CanUserResize() ||
            (!grid->Anordnung.IstEingefroren(i) && kante < FrostKante()))
            continue;
        // The range shrinks to the nearest edge found so far. On a tie the later column wins: at
        // 112, edges at 111 and 113 are equally near, and the second is taken.
        if (const double abstand = std::abs(ort.X - kante); abstand <= weite)
            naechste = i, weite = abstand;
    }
    return naechste;
}

int32_t DataGridKopfzeile::KopfBei(double x) const {
    const Ref<DataGrid> grid = grid_.Hole();
    if (!grid || !(x >= links_ && x <= ActualWidth()))
        return -1;
    // Scrolled columns may lie under the frozen ones at the same x, so left of the frost edge only
    // frozen columns count, and from there on only the others.
    const bool imFrost = x < FrostKante();
    for (int32_t i = 0; i < grid->Columns().Count(); i++)
        if (grid->Anordnung.IstEingefroren(i) == imFrost && x >= X(i) &&
            x < X(i) + grid->Anordnung.SpaltenBreite(i))
            return i;
    return -1;
}

// Gestures -------------------------------------------------------------------------------------------------

void DataGridKopfzeile::Gedrueckt(Eingabe::PointerEventArgs& e) {
    const Ref<DataGrid> grid = grid_.Hole();
    const Point ort = e.PositionIn(*this);
    if (!grid || zeiger_ || e.GeaenderteTaste != Eingabe::ZeigerTasten::Links || !(ort.Y < kopfhoehe_))
        return;
    if (ort.X < links_) {
        e.Handled = true;
        return grid->Zellen.KlickeEcke();
    }
    const int32_t kante = KanteBei(ort), spalte = kante >= 0 ? kante : KopfBei(ort.X);
    if (spalte < 0)
        return;
    e.Handled = true;
    // Called for headers too, with -1, since a press there must forget the last press on an edge.
    if (PasstEin(kante, e))
        return grid->Anordnung.MesseSpalteNeu(kante);
    if (!zeiger_.Nimm(e))
        return;
    spalte_ = spalte;
    startX_ = ort.X;
    umschalt_ = (e.Modifikatoren & Eingabe::ModifierKeys::Shift) != Eingabe::ModifierKeys::None;
    if (kante >= 0) {
        geste_ = Geste::Breite;
        startBreite_ = grid->Anordnung.SpaltenBreite(spalte);
        // This is the width as it was set, which may be automatic or a share, so BrichAb can give
        // back more than the number in startBreite_.
        vorher_ = grid->Columns()[spalte].Width();
        SetCursor(&Eingabe::Cursor::Von(Eingabe::CursorArt::SizeWE));
    } else {
        geste_ = Geste::Druck;
        if (auto* kopf = Kopf(spalte))
            kopf->SetzeGedrueckt(true);
    }
}

/// Whether it is a double click on an edge, which fits the column to its content.
bool DataGridKopfzeile::PasstEin(int32_t kante, const Eingabe::PointerEventArgs& e) {
    constexpr int64_t HoechsteZeit = 500;
    constexpr double HoechsterAbstand = 4;
    // Taking the last press out means that a third quick press starts a new pair and doesn't fit
    // the column again.
    const auto vorher = std::exchange(letzter_, std::nullopt);
    if (kante < 0)
        return false;
    const Point ort = e.PositionIn(*this);
    if (vorher && vorher->Kante == kante && e.Zeit - vorher->Zeit <= HoechsteZeit &&
        std::abs(ort.X - vorher->Ort.X) <= HoechsterAbstand &&
        std::abs(ort.Y - vorher->Ort.Y) <= HoechsterAbstand)
        return true;
    letzter_ = Kantendruck{kante, e.Zeit, ort};
    return false;
}

void DataGridKopfzeile::Bewegt(Eingabe::PointerEventArgs& e) {
    const Point ort = e.PositionIn(*this);
    if (!zeiger_) {
        if (KanteBei(ort) >= 0)
            SetCursor(&Eingabe::Cursor::Von(Eingabe::CursorArt::SizeWE));
        else
            ClearValue(CursorProperty);
    } else if (zeiger_.Haelt(e) && std::isfinite(ort.X)) {
        e.Handled = true;
        Ziehe(ort);
    }
}

void DataGridKopfzeile::Ziehe(Point ort) {
    constexpr double Ziehweite = 6;
    const Ref<DataGrid> grid = grid_.Hole();
    const Ref<DataGridColumn> spalte = Spalte(spalte_);
    if (!spalte)
        return;
    // Reckoned from the start and not from the last move, so bounds hit on the way leave no drift.
    if (geste_ == Geste::Breite)
        return grid->Anordnung.ZieheBreite(spalte_, startBreite_ + ort.X - startX_);
    // Up to 6 it stays a click; beyond that it is a move for good, even if the pointer comes back.
    if (geste_ == Geste::Druck && std::abs(ort.X - startX_) > Ziehweite && grid->CanUserReorderColumns() &&
        spalte->CanUserReorder()) {
        geste_ = Geste::Verschieben;
        marke_->SetBackground(TryFindResource(Themes::Farben::Akzent).value_or(nullptr));
        marke_->SetVisibility(UI::Visibility::Visible);
    }
    if (geste_ == Geste::Verschieben)
        ZeigeZiel(ort.X);
}

/// The column goes behind all those whose middle lies left of the pointer.
void DataGridKopfzeile::ZeigeZiel(double x) {
    const Ref<DataGrid> grid = grid_.Hole();
    // Counts without the dragged column, so it is the position after taking that one out. With
    // three columns of 110 from 1 on, the first dragged to 250 passes the middle at 166 but not
    // the one at 276: ziel_ is 1 and the mark stands at 221.
    ziel_ = 0;
    markeX_ = links_;
    for (int32_t stelle = 0; stelle < grid->Columns().Count(); stelle++) {
        const int32_t i = grid->Anordnung.IndexBei(stelle);
        if (i < 0 || i == spalte_)
            continue;
        const double breite = grid->Anordnung.SpaltenBreite(i);
        if (X(i) + breite / 2 >= x)
            break;
        ziel_++;
        markeX_ = std::max(markeX_, X(i) + breite);
    }
    InvalidateArrange();
}

void DataGridKopfzeile::Losgelassen(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Endet(e))
        return;
    e.Handled = true;
    const Geste geste = geste_;
    const int32_t index = spalte_, ziel = ziel_;
    const bool additiv = umschalt_;
    Beende();
    const Ref<DataGrid> grid = grid_.Hole();
    const Ref<DataGridColumn> spalte = Spalte(index);
    if (!spalte)
        return;
    if (geste == Geste::Verschieben)
        grid->Anordnung.VerschiebeSpalte(*spalte, ziel);
    const Ref<DataGridColumnHeader> kopf = Kopf(index);
    // A click counts only if the pointer is let go over the header it was pressed on.
    if (geste != Geste::Druck || KopfBei(e.PositionIn(*this).X) != index || !kopf || !kopf->IsEnabled())
        return;
    kopf->Additiv = additiv;
    Endlich([&] { kopf->OnClick(); }, [&] { kopf->Additiv = false; });
}

// Only a width has changed already and must be put back; the order is first touched on release.
bool DataGridKopfzeile::BrichAb() {
    if (!zeiger_)
        return false;
    if (const Ref<DataGridColumn> spalte = Spalte(spalte_); spalte && geste_ == Geste::Breite)
        spalte->SetWidth(vorher_);
    Beende();
    return true;
}

void DataGridKopfzeile::FangVerloren(Eingabe::PointerEventArgs& e) {
    if (zeiger_.Haelt(e))
        Beende();
}

void DataGridKopfzeile::Beende() {
    if (auto* kopf = Kopf(spalte_))
        kopf->SetzeGedrueckt(false);
    geste_ = Geste::Keine;
    spalte_ = -1;
    ClearValue(CursorProperty);
    marke_->SetVisibility(UI::Visibility::Collapsed);
    // Comes last, so that whatever it sets off finds the gesture already reset.
    zeiger_.Lasse();
}

} // namespace Tervan::UI::Controls
