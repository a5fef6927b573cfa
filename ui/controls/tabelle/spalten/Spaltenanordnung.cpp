/*
 * Keeps the order, widths and places of a grid's columns. Two numberings run side by side: masse_,
 * stellen_ and gewuenschte_ go by the index in the collection, folge_ by the position on screen,
 * and folge_ and stellen_ are inverse to each other. Changes of order end in SetzeFolge, which
 * renews both, and SchreibeAnzeigeStellen then tells the columns their positions. Widths are dealt
 * out separately by VerteileBreiten, which also lays the columns side by side.
 */
#include "ui/controls/tabelle/spalten/Spaltenanordnung.h"

#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/tabelle/spalten/DataGridKopfzeile.h"
#include "ui/controls/tabelle/zeilen/DataGridRow.h"
#include "ui/controls/tabelle/zeilen/DataGridZeilenbereich.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/media/PathGeometry.h"

#include <numeric>

namespace Tervan::UI::Controls {

namespace {

/// The lower bound wins.
double Hoechstens(const DataGridColumn& spalte) { return std::max(spalte.MinWidth(), spalte.MaxWidth()); }
double Begrenzt(const DataGridColumn& spalte, double breite) {
    return Begrenze(breite, spalte.MinWidth(), Hoechstens(spalte));
}

// The cap keeps sums and products of weights finite; an infinite one would make the share infinity
// divided by infinity, which is no number.
double Gewicht(const DataGridColumn& spalte) { return std::min(spalte.Width().Value, 1e100); }

} // namespace

// Where columns stand -----------------------------------------------------------------------------

double Spaltenanordnung::SpaltenBreite(int32_t index) const {
    return Kennt(index) ? masse_[index].Breite : 0;
}
double Spaltenanordnung::SpaltenLage(int32_t index) const {
    return Kennt(index) ? masse_[index].Lage : gesamt_;
}

bool Spaltenanordnung::IstEingefroren(int32_t index) const {
    return Kennt(index) && stellen_[index] < grid_.FrozenColumnCount();
}
// With two frozen columns of 110 this is the place of the third, 220. If all are frozen there is
// none at that position, and for the index -1 SpaltenLage gives the whole width.
double Spaltenanordnung::FrostBreite() const { return SpaltenLage(IndexBei(grid_.FrozenColumnCount())); }

int32_t Spaltenanordnung::IndexBei(int32_t position) const {
    return position >= 0 && size_t(position) < folge_.size() ? folge_[position] : -1;
}
int32_t Spaltenanordnung::StelleVon(const DataGridColumn* spalte) const {
    const int32_t index = spalte ? grid_.Columns().IndexOf(spalte) : -1;
    return Kennt(index) ? stellen_[index] : -1;
}

const std::vector<Ref<DataGridColumn>>& Spaltenanordnung::SichtbareSpalten() const {
    // Built on first use after a change and then kept; PositionenGeaendert makes it void.
    if (!std::exchange(sichtbareGelten_, true)) {
        sichtbare_.clear();
        for (int32_t index : folge_)
            if (DataGridColumn& spalte = grid_.Columns()[index]; spalte.IstSichtbar())
                sichtbare_.push_back(&spalte);
    }
    return sichtbare_;
}
int32_t Spaltenanordnung::SichtbarePosition(const DataGridColumn& spalte) const {
    const auto& sichtbare = SichtbareSpalten();
    const auto ort = std::find(sichtbare.begin(), sichtbare.end(), &spalte);
    return ort == sichtbare.end() ? -1 : int32_t(ort - sichtbare.begin());
}

// Widths ------------------------------------------------------------------------------------------

void Spaltenanordnung::VerteileBreiten(double verfuegbar, std::span<const Ref<DataGridRow>> zeilen,
                                       std::span<const Ref<DataGridRow>> neue) {
    // Dealing out widths ends the series of told positions; the next StelleAuf starts from the
    // order as it stands.
    std::ranges::fill(gewuenschte_, -1);
    const bool gefuellt = std::any_of(zeilen.begin(), zeilen.end(), [](const auto& zeile) {
        return zeile->Inhalt().Zustand == ZeilenZustand::Vorhanden;
    });
    auto* kopfzeile = grid_.Kopfzeile();
    const std::vector<Masse> vorher = masse_;
    std::vector<int32_t> sterne;
    double feste = 0;
    for (int32_t i = 0; Kennt(i); i++) {
        const DataGridColumn& spalte = grid_.Columns()[i];
        const Layout::GridLength breite = spalte.Width();
        Masse& m = masse_[i];
        m.Breite = 0;
        if (!spalte.IstSichtbar())
            continue;
        if (breite.IsStar()) {
            sterne.push_back(i);
            continue;
        }
        if (breite.IsAuto()) {
            // The first time the header and all given rows are measured, afterwards only new rows
            // and a changed header. So an automatic width only grows until it is forgotten: 80
            // becomes 95 for a wider new row and stays 95 when narrower ones follow.
            const bool kopfNeu = std::exchange(m.KopfNeu, false) || !m.Gemessen;
            m.Natuerlich = std::max({m.Gemessen ? m.Natuerlich : 0,
                                     kopfNeu && kopfzeile ? kopfzeile->NatuerlicheBreite(i) : 0,
                                     DataGridRow::NatuerlicheBreite(m.Gemessen ? neue : zeilen, i)});
            m.Gemessen |= gefuellt; // else the rows to come will tell
        }
        m.Breite = Begrenzt(spalte, breite.IsAuto() ? m.Natuerlich : breite.Value);
        feste += m.Breite;
    }
    // With unlimited room there is nothing to share out, and the star columns fall back on their
    // lower bounds.
    VerteileSterne(std::isfinite(verfuegbar) ? std::max(0.0, verfuegbar - feste) : 0, std::move(sterne));
    LegeAneinander();
    if (masse_ == vorher)
        return;
    stand_++;
    if (kopfzeile)
        kopfzeile->InvalidateArrange();
}

/// A column whose share lies outside its bounds gets the bound, and the others share what that leaves: first
/// those that would be too wide, as they leave more.
void Spaltenanordnung::VerteileSterne(double rest, std::vector<int32_t> sterne) {
    double gewichte = 0;
    for (int32_t i : sterne)
        gewichte += Gewicht(grid_.Columns()[i]);
    auto anteil = [&](const DataGridColumn& spalte, double von, double aller) {
        return aller > 0 ? Gewicht(spalte) * std::max(von, 0.0) / aller : 0;
    };
    auto setzeFest = [&](auto grenze, auto verletzt) {
        // Both values are held for the round, so that its columns are judged by the same share,
        // whatever their order.
        const double von = rest, aller = gewichte;
        return std::erase_if(sterne, [&](int32_t i) {
            const DataGridColumn& spalte = grid_.Columns()[i];
            if (!verletzt(anteil(spalte, von, aller), grenze(spalte)))
                return false;
            masse_[i].Breite = grenze(spalte);
            rest -= masse_[i].Breite;
            gewichte -= Gewicht(spalte);
            return true;
        });
    };
    // Each round that finds something takes out at least one column, so this ends. Take 300 for
    // three columns of equal weight, the first at most 50 wide, the second at least 150: shares of
    // 100 fix the first at 50, shares of 125 fix the second at 150, and the third gets the 100
    // left.
    while (setzeFest(Hoechstens, std::greater<>()) ||
           setzeFest([](const DataGridColumn& spalte) { return spalte.MinWidth(); }, std::less<>())) {
    }
    for (int32_t i : sterne)
        masse_[i].Breite = Begrenzt(grid_.Columns()[i], anteil(grid_.Columns()[i], rest, gewichte));
}

void Spaltenanordnung::LegeAneinander() {
    gesamt_ = 0;
    for (int32_t index : folge_) {
        masse_[index].Lage = gesamt_;
        gesamt_ += masse_[index].Breite;
    }
}

void Spaltenanordnung::VergissGemessene() {
    for (Masse& m : masse_)
        m.Gemessen = false;
}

void Spaltenanordnung::KopfGeaendert(const DataGridColumn& spalte) {
    // A new header can widen the column but not narrow it, as the width found so far stays a lower
    // limit.
    if (const int32_t index = grid_.Columns().IndexOf(&spalte); Kennt(index))
        masse_[index].KopfNeu = true;
}

// What the user does with the header --------------------------------------------------------------

void Spaltenanordnung::ZieheBreite(int32_t index, double breite) {
    if (!Kennt(index) || !std::isfinite(breite))
        return;
    DataGridColumn& spalte = grid_.Columns()[index];
    spalte.SetWidth(Layout::GridLength::Pixel(Begrenzt(spalte, std::max(0.0, breite))));
}

void Spaltenanordnung::MesseSpalteNeu(int32_t index) {
    if (!Kennt(index))
        return;
    DataGridColumn& spalte = grid_.Columns()[index];
    if (!spalte.Width().IsAuto())
        spalte.SetWidth(Layout::GridLength::Auto());
    // Without this an automatic column would keep its old width as a minimum. As its Width may not
    // change here, the layout is asked for explicitly.
    masse_[index].Gemessen = false;
    grid_.Flaeche().InvalidateMeasure();
}

bool Spaltenanordnung::VerschiebeSpalte(DataGridColumn& spalte, int32_t position) {
    // Drops positions told earlier, so that the drag moves this one column and the others keep
    // their order.
    std::ranges::fill(gewuenschte_, -1);
    return Stelle(spalte, Begrenze(position, 0, int32_t(folge_.size()) - 1));
}

bool Spaltenanordnung::Stelle(DataGridColumn& spalte, int32_t position) {
    const int32_t alt = StelleVon(&spalte);
    if (alt < 0)
        return false;
    const Ref<DataGridColumn> halt = &spalte;
    const bool bewegt = StelleAuf(folge_[alt], position);
    // Written even if nothing moved, since the number set may not be the real one: with three
    // columns, 9 becomes 2.
    SchreibeAnzeigeStellen();
    grid_.Flaeche().InvalidateMeasure(); // until then counts what has been told
    if (!bewegt)
        return false;
    if (auto* kopfzeile = grid_.Kopfzeile())
        kopfzeile->InvalidateMeasure();
    DataGridColumnEventArgs e(DataGrid::ColumnReorderedEvent, halt);
    grid_.RaiseEvent(e);
    return true;
}

/// A column is told its position. Those that have been told one stand there, and the others fill the gaps.
/// False when all stand there already.
bool Spaltenanordnung::StelleAuf(int32_t index, int32_t position) {
    std::ranges::replace(gewuenschte_, position, -1); // who was told the same gives way
    gewuenschte_[index] = position;
    std::vector<int32_t> gewollte, ziel;
    std::ranges::copy_if(folge_, std::back_inserter(gewollte),
                         [&](int32_t i) { return gewuenschte_[i] >= 0; });
    std::ranges::stable_sort(gewollte, {}, [&](int32_t i) { return gewuenschte_[i]; });
    auto naechste = gewollte.begin();
    // Columns told a position go in as soon as the list is long enough: with 0 1 2 3 and column 0
    // told 2, it grows to 1 2, then takes 0, then 3. One told a position past the end comes last.
    for (const int32_t i : folge_) {
        if (gewuenschte_[i] >= 0)
            continue;
        while (naechste != gewollte.end() && size_t(gewuenschte_[*naechste]) <= ziel.size())
            ziel.push_back(*naechste++);
        ziel.push_back(i);
    }
    ziel.insert(ziel.end(), naechste, gewollte.end());

    // The selected cells go along, first those of the column itself: mostly it is the only one to move.
    std::vector<int32_t> folge = folge_;
    // Zellen hears of each move in positions as they are at that moment, so the moves are made one
    // by one on this copy; neu counts after the column has been taken out.
    auto bringe = [&](int32_t i, int32_t neu) {
        const auto alt = int32_t(std::ranges::find(folge, i) - folge.begin());
        folge.erase(folge.begin() + alt);
        folge.insert(folge.begin() + neu, i);
        grid_.Zellen.FolgeSpalte({ZeilenAenderungsArt::Bewegt, alt, 1, neu});
    };
    if (folge != ziel)
        bringe(index, int32_t(std::ranges::find(ziel, index) - ziel.begin()));
    for (size_t i = 0; i < ziel.size(); i++)
        if (folge[i] != ziel[i])
            bringe(ziel[i], int32_t(i));
    const bool bewegt = folge != folge_;
    SetzeFolge(std::move(folge));
    return bewegt;
}

// What becomes of the columns ---------------------------------------------------------------------

void Spaltenanordnung::SpaltenGeaendert(const NotifyCollectionChangedEventArgs& e) {
    FolgeGeaendert(e);
    // The indices may have shifted, so old widths could belong to the wrong columns; all start
    // unmeasured.
    masse_.assign(folge_.size(), {});
    gesamt_ = 0;
    stand_++;
    SchreibeAnzeigeStellen();
}

void Spaltenanordnung::FolgeGeaendert(const NotifyCollectionChangedEventArgs& e) {
    using enum NotifyCollectionChangedAction;
    const DataGridColumnCollection& spalten = grid_.Columns();
    const int32_t anzahl = spalten.Count(), alt = int32_t(folge_.size());
    std::vector<int32_t> folge = folge_;
    if (e.Action == Add && anzahl == alt + 1 && e.NewStartingIndex >= 0 && e.NewStartingIndex <= alt) {
        // With the order 2 0 1 and a new column at index 1 this gives 3 0 2, and 1 is put at the
        // end. StelleAuf moves it from there if it brings a DisplayIndex, and leaves it last for
        // -1.
        for (int32_t& index : folge)
            index += index >= e.NewStartingIndex;
        folge.push_back(e.NewStartingIndex);
        folge_ = std::move(folge);
        gewuenschte_.insert(gewuenschte_.begin() + e.NewStartingIndex, -1);
        StelleAuf(e.NewStartingIndex, spalten[e.NewStartingIndex].DisplayIndex());
        return;
    } else if (e.Action == Remove && anzahl == alt - 1 && e.OldStartingIndex >= 0 &&
               e.OldStartingIndex < alt) {
        // stellen_ still holds the old position here; SetzeFolge below overwrites it.
        grid_.Zellen.FolgeSpalte({ZeilenAenderungsArt::Entfernt, stellen_[e.OldStartingIndex], 1});
        gewuenschte_.erase(gewuenschte_.begin() + e.OldStartingIndex);
        std::erase(folge, e.OldStartingIndex);
        for (int32_t& index : folge)
            index -= index > e.OldStartingIndex;
    } else if (e.Action != Replace || anzahl != alt) {
        // A replaced column takes over the place of the old one, so only other changes, or counts
        // that don't fit, rebuild the order from what the columns say themselves.
        gewuenschte_.assign(anzahl, -1);
        folge.resize(anzahl);
        std::iota(folge.begin(), folge.end(), 0);
        std::stable_sort(folge.begin(), folge.end(), [&](int32_t a, int32_t b) {
            return uint32_t(spalten[a].DisplayIndex()) < uint32_t(spalten[b].DisplayIndex()); // -1: the end
        });
    }
    SetzeFolge(std::move(folge));
}

void Spaltenanordnung::SetzeFolge(std::vector<int32_t> folge) {
    folge_ = std::move(folge);
    stellen_.resize(folge_.size());
    // Each index must occur exactly once in folge_: the order 2 0 1 gives the positions 1 2 0.
    for (size_t i = 0; i < folge_.size(); i++)
        stellen_[folge_[i]] = int32_t(i);
    PositionenGeaendert();
}

/// Each column says where it is shown.
void Spaltenanordnung::SchreibeAnzeigeStellen() {
    // While this is set, AnzeigeStelleGeaendert ignores the numbers written here, which it would
    // otherwise take as wishes to move. The former value is put back, so a nested call doesn't
    // lift the guard of the outer one.
    const bool davor = std::exchange(schreibtStellen_, true);
    Endlich(
        [&] {
            for (size_t i = 0; i < folge_.size() && folge_[i] < grid_.Columns().Count(); i++)
                grid_.Columns()[folge_[i]].SetDisplayIndex(int32_t(i));
        },
        [&] { schreibtStellen_ = davor; });
}

void Spaltenanordnung::AnzeigeStelleGeaendert(DataGridColumn& spalte) {
    if (schreibtStellen_)
        return;
    // A negative number is no position; the column gets its real one back.
    if (spalte.DisplayIndex() >= 0)
        Stelle(spalte, spalte.DisplayIndex());
    else
        SchreibeAnzeigeStellen();
}

/// Cells and headers tell assistive programs at which position they are.
void Spaltenanordnung::PositionenGeaendert() {
    sichtbareGelten_ = false;
    Automation::AutomationBeobachtung::Geaendert(&grid_, Automation::Anlass::Aufbau);
}

void Spaltenanordnung::SichtbarkeitGeaendert() {
    PositionenGeaendert();
    VergissGemessene();
}

void Spaltenanordnung::FrostGeaendert() {
    if (auto* kopfzeile = grid_.Kopfzeile())
        kopfzeile->InvalidateArrange();
    DataGridZeilenbereich& flaeche = grid_.Flaeche();
    flaeche.InvalidateMeasure();
    for (const auto& zeile : flaeche.Zeilen())
        zeile->InvalidateArrange();
}

void Spaltenanordnung::Beschneide(UIElement& element, double links, double rechts, double hoehe) {
    // links is how much of the element is covered on its left: 30 of 110 leaves a clip from 30 on,
    // 80 wide. If nothing is covered, the clip goes.
    if (links <= 0) {
        if (element.Clip())
            element.ClearValue(Visual::ClipProperty);
        return;
    }
    const Rect flaeche{links, 0, std::max(0.0, rechts - links), std::max(0.0, hoehe)};
    if (const Ref<Media::PathGeometry> alt = element.Clip(); !alt || alt->Grenzen() != flaeche)
        element.SetClip(Media::PathGeometry::Rectangle(flaeche));
}

} // namespace Tervan::UI::Controls
