/*
 * Lays out its visible children in a line with a gap between neighbours, and lets the user drag
 * those gaps. Measure and Arrange collect the children in angezeigte_ and work out laengen_, which
 * has the same indices, from the attached Length and MinLength. The splitters are read from these
 * arrays, and a drag writes new Length values, which the next layout turns into sizes. A drag runs
 * from Gedrueckt over Bewegt to Losgelassen, while Escape restores the state of the press.
 */
#include "ui/controls/andocken/DockSplitPanel.h"

#include "ui/controls/andocken/DockManager.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"

namespace Tervan::UI::Controls {

using Layout::GridLength;

TERVAN_DEFINIERE(DockSplitPanel, OrientationProperty, .Changed = &DockSplitPanel::InvalidateMeasure,
                 .Validate = IstMitglied<Layout::Orientation>);
// A length is either pixels or a weight. The calculations below know just these two, so Auto is
// refused.
TERVAN_DEFINIERE(
    DockSplitPanel, LengthProperty, .DefaultValue = GridLength::Star(),
    .Changed = &ElternNeuMessen<DockSplitPanel>, .Validate = [](GridLength l) { return !l.IsAuto(); },
    .Attached = true);
TERVAN_DEFINIERE(DockSplitPanel, MinLengthProperty, .DefaultValue = 40,
                 .Changed = &ElternNeuMessen<DockSplitPanel>, .Validate = IstLaenge, .Attached = true);

void DockSplitPanel::RichteKlasseEin() {
    PointerPressedEvent.RegisterClassHandler(Klasse(), &DockSplitPanel::Gedrueckt);
    PointerMovedEvent.RegisterClassHandler(Klasse(), &DockSplitPanel::Bewegt, true);
    PointerReleasedEvent.RegisterClassHandler(Klasse(), &DockSplitPanel::Losgelassen);
    PointerCaptureLostEvent.RegisterClassHandler(Klasse(), &DockSplitPanel::FangVerloren);
    PointerExitedEvent.RegisterClassHandler(Klasse(), &DockSplitPanel::Verlassen);
    PreviewKeyDownEvent.RegisterClassHandler(Fensterwurzel::Klasse(), &DockSplitPanel::TasteImFenster);
}

// Lengths ---------------------------------------------------------------------------------

void DockSplitPanel::Sammle() {
    // Has to run before Verteile. The pointers are plain ones and don't keep the children alive.
    angezeigte_.clear();
    for (UIElement& kind : Kinder<UIElement>())
        if (kind.Visibility() != UI::Visibility::Collapsed)
            angezeigte_.push_back(&kind);
    laengen_.resize(angezeigte_.size());
}

/// Until the next layout there is nothing to drag.
void DockSplitPanel::KindEntfernt(Visual& kind, Visual& wurzel) {
    // Both arrays are emptied together, so that no pointer to the removed child stays behind and
    // their indices keep matching.
    angezeigte_.clear();
    laengen_.clear();
    Panel::KindEntfernt(kind, wurzel);
}

// For unlimited room: a child with a share has no length of its own there and counts with its
// minimum. A fixed 200 and a share with the minimum 40 make 240 plus the gap.
double DockSplitPanel::Natuerlich() const {
    double summe = Luecken();
    for (const UIElement* kind : angezeigte_) {
        const GridLength laenge = GetLength(*kind);
        summe += std::max(GetMinLength(*kind), laenge.IsStar() ? 0 : laenge.Value);
    }
    return Layout::Endliche(summe);
}

// Fixed lengths are served first and the shares divide the rest. With 1000 left after the gaps, a
// fixed 200 and the weights 1 and 3, the shares get 200 and 600.
void DockSplitPanel::Verteile(double verfuegbar) {
    const double platz = std::max(0.0, verfuegbar - Luecken());
    double rest = platz;
    for (size_t i = 0; i < laengen_.size(); i++)
        if (const GridLength laenge = GetLength(*angezeigte_[i]); !laenge.IsStar())
            rest -= laengen_[i] = std::max(laenge.Value, GetMinLength(*angezeigte_[i]));
    TeileRestAuf(std::max(0.0, rest));
    NimmUeberhang(platz);
}

/// By their weights among the children that have one; but who would fall below his minimum gets that, and the
/// others share what is left then.
void DockSplitPanel::TeileRestAuf(double rest) {
    // Marks a child that still waits for its share; it can't be mistaken for a length, as those
    // aren't negative.
    constexpr double offen = -1;
    double gewichte = 0;
    for (size_t i = 0; i < laengen_.size(); i++)
        if (const GridLength laenge = GetLength(*angezeigte_[i]); laenge.IsStar()) {
            laengen_[i] = offen;
            gewichte += laenge.Value;
        }
    // Each minimum granted leaves less for the others and can push another child below its own,
    // hence the repetition. With 300 to share, equal weights of 1 and the minimums 40, 40 and 200,
    // the third gets 200 in the first pass; the second pass finds 100 for two, and 50 each is
    // enough. A pass that goes on has settled at least one child, so the loop ends.
    for (bool weiter = true; weiter && gewichte > 0;) {
        weiter = false;
        for (size_t i = 0; i < laengen_.size(); i++) {
            // For a fixed child this value is pixels and not a weight, but the test for the mark
            // skips such a child before it is used.
            const double gewicht = GetLength(*angezeigte_[i]).Value, minimum = GetMinLength(*angezeigte_[i]);
            if (laengen_[i] != offen || !(minimum > rest * gewicht / gewichte))
                continue;
            laengen_[i] = minimum;
            rest = std::max(0.0, rest - minimum);
            gewichte -= gewicht;
            weiter = true;
        }
    }
    for (size_t i = 0; i < laengen_.size(); i++)
        if (laengen_[i] == offen)
            laengen_[i] = gewichte > 0 ? rest * GetLength(*angezeigte_[i]).Value / gewichte : 0;
}

/// Where there is too little room, children with a fixed length give back what they have above their minimum.
void DockSplitPanel::NimmUeberhang(double platz) {
    // Starts below zero by the room there is, so that after adding the lengths it holds what is
    // missing.
    double zuviel = -platz, nachgiebig = 0;
    for (size_t i = 0; i < laengen_.size(); i++) {
        zuviel += laengen_[i];
        if (!GetLength(*angezeigte_[i]).IsStar())
            nachgiebig += laengen_[i] - GetMinLength(*angezeigte_[i]);
    }
    if (!(zuviel > 0 && nachgiebig > 0))
        return;
    // Everyone gives the same part of his surplus. Fixed 340 and 240 with minimums of 40 can give
    // 300 and 200; in a room of 330, 250 are missing, so each gives half and they become 190 and
    // 140. At 1 all stand at their minimum, and what is still missing runs over the edge.
    const double anteil = std::min(1.0, zuviel / nachgiebig);
    for (size_t i = 0; i < laengen_.size(); i++)
        if (!GetLength(*angezeigte_[i]).IsStar())
            laengen_[i] -= (laengen_[i] - GetMinLength(*angezeigte_[i])) * anteil;
}

Size DockSplitPanel::MeasureOverride(Size verfuegbar) {
    Sammle();
    const auto achse = Achse();
    const auto [entlang, quer] = achse.Teile(verfuegbar);
    // Unlimited room can't be divided into shares, so the natural length takes its place.
    Verteile(IstEndlich(entlang) ? entlang : Natuerlich());
    Layout::Laengen wunsch{Luecken(), 0};
    for (size_t i = 0; i < laengen_.size(); i++) {
        angezeigte_[i]->Measure(achse.Groesse({laengen_[i], quer}));
        wunsch.Entlang += laengen_[i];
        wunsch.Quer = std::max(wunsch.Quer, achse.Teile(angezeigte_[i]->DesiredSize()).Quer);
    }
    return achse.Groesse(wunsch);
}

Size DockSplitPanel::ArrangeOverride(Size endgueltig) {
    Sammle();
    const auto achse = Achse();
    const auto [entlang, quer] = achse.Teile(endgueltig);
    // Reckoned again, since the final size may differ from the measured one. The splitters work
    // with these lengths.
    Verteile(entlang);
    for (size_t i = 0; i < laengen_.size(); i++)
        angezeigte_[i]->Arrange(achse.Flaeche({Anfang(int(i)), 0}, {laengen_[i], quer}));
    // The splitters have moved with the children, so the manager has to hear of it after each
    // arrangement.
    if (auto* manager = DockManager::Von(*this))
        manager->TrennerGeaendert();
    return endgueltig;
}

// Splitters -------------------------------------------------------------------------------

double DockSplitPanel::Anfang(int k) const {
    double stelle = 0;
    for (int i = 0; i < k; i++)
        stelle += laengen_[size_t(i)] + Luecke;
    return stelle;
}

Rect DockSplitPanel::TrennerLage(int k) const {
    const auto achse = Achse();
    return achse.Flaeche({Anfang(k + 1) - Luecke, 0},
                         {Luecke, achse.Teile({ActualWidth(), ActualHeight()}).Quer});
}

// The start of a gap belongs to it and its end to the next child. -1 means that the point is on no
// splitter.
int DockSplitPanel::Trenner(Point punkt) const {
    const double stelle = Achse().Teile({punkt.X, punkt.Y}).Entlang;
    for (int k = 0; k < TrennerAnzahl(); k++)
        if (const double ende = Anfang(k + 1); stelle >= ende - Luecke && stelle < ende)
            return k;
    return -1;
}

std::optional<DockSplitPanel::Trennerstand> DockSplitPanel::LiesTrenner(int k) const {
    if (k < 0 || k >= TrennerAnzahl())
        return std::nullopt;
    const size_t i = size_t(k);
    // The two neighbours share a fixed sum. With lengths of 300 and 100 and minimums of 40, the
    // first can go from 40 to 360. If they have just 30 together, both limits are 30 and the
    // splitter can't be moved; the maximum never falls below the minimum.
    const double summe = laengen_[i] + laengen_[i + 1],
                 minimum = std::min(GetMinLength(*angezeigte_[i]), summe);
    return Trennerstand{laengen_[i], minimum, std::max(minimum, summe - GetMinLength(*angezeigte_[i + 1]))};
}

// Keeps the children weakly, as a drag may outlast them. The length as it was set serves for
// restoring, the length in pixels for reckoning.
auto DockSplitPanel::LiesStand() const -> Stand {
    Stand stand;
    for (size_t i = 0; i < laengen_.size(); i++)
        stand.push_back({Schwach<UIElement>(angezeigte_[i]), GetLength(*angezeigte_[i]), laengen_[i]});
    return stand;
}

namespace {

/// A child with a share keeps one, in proportion to its new size: those of the others stay right.
GridLength NeuesMass(GridLength alt, double neuePixel, double altePixel) {
    constexpr double kleinstesGewicht = 0.000001;
    if (alt.IsAbsolute())
        return GridLength::Pixel(std::max(0.0, neuePixel));
    // A weight of 1 that had 200 pixels and gets 300 becomes 1.5. The lower limit keeps it above
    // 0, as TeileRestAuf divides by the sum of the weights. A child that had no pixels gives no
    // ratio and keeps its weight.
    return altePixel > 0 ? GridLength::Star(std::max(kleinstesGewicht, alt.Value * neuePixel / altePixel))
                         : alt;
}

} // namespace

/// A child that stands at its minimum is longer than its share would be. It gets the share that it has.
GridLength DockSplitPanel::Anteil(const Stand& stand, const Kind& kind) {
    // The highest weight per pixel belongs to the children that aren't held up by a minimum.
    // Lengths of 50, 50 and 200 with weights of 1 give 0.02 per pixel, so the third gets the
    // weight 4, which yields the same lengths.
    double jePixel = 0;
    for (const Kind& k : stand)
        if (k.Mass.IsStar() && k.Laenge > 0)
            jePixel = std::max(jePixel, k.Mass.Value / k.Laenge);
    const double anteil = jePixel * kind.Laenge;
    // The small factor keeps rounding alone from changing a weight.
    return kind.Mass.IsStar() && anteil > kind.Mass.Value * 1.000001 ? GridLength::Star(anteil) : kind.Mass;
}

/// Not by their lengths: where there is too little room, each asks for more than it has.
void DockSplitPanel::StelleWiederHer(const Stand& vorher) {
    for (const Kind& kind : vorher)
        if (const Ref<UIElement> element = kind.Element.Hole())
            SetLength(*element, kind.Mass);
}

void DockSplitPanel::Verschiebe(int k, const Stand& vorher, double wert) {
    constexpr double merklich = 0.01;
    const size_t erster = size_t(k), zweiter = erster + 1;
    // Back to the starting lengths, because wert is reckoned from there and earlier moves have
    // already changed them.
    laengen_[erster] = vorher[erster].Laenge;
    laengen_[zweiter] = vorher[zweiter].Laenge;
    // A splitter brought back to its start restores the exact old values instead of ones that were
    // converted.
    if (std::abs(wert - laengen_[erster]) < merklich)
        return StelleWiederHer(vorher);
    // What the first gains the second loses, so the sum stays the same and the other children
    // don't move. laengen_ is kept up to date until the next layout.
    laengen_[zweiter] = std::max(0.0, laengen_[zweiter] + laengen_[erster] - wert);
    laengen_[erster] = wert;
    for (const size_t i : {erster, zweiter}) {
        const GridLength alt = Anteil(vorher, vorher[i]);
        // Setting the length tells listeners, which may remove the child; the reference keeps it
        // alive during the call.
        SetLength(*Ref(angezeigte_[i]), NeuesMass(alt, laengen_[i], vorher[i].Laenge));
        if (k >= TrennerAnzahl())
            return; // who heard of it has changed the layout
    }
    // Others that have too little room would take what a neighbour gets.
    for (size_t i = 0; i < laengen_.size(); i++)
        if (const Ref<UIElement> kind = angezeigte_[i];
            GetLength(*kind).IsAbsolute() && GetLength(*kind).Value > laengen_[i])
            SetLength(*kind, GridLength::Pixel(laengen_[i]));
}

void DockSplitPanel::SetzeTrenner(int k, double wert) {
    // An index without a splitter or a value that isn't finite changes nothing; other values are
    // brought into the allowed range.
    if (const auto stand = LiesTrenner(k); stand && IstEndlich(wert))
        Verschiebe(k, LiesStand(), Begrenze(wert, stand->Minimum, stand->Maximum));
}

// The pointer -----------------------------------------------------------------------------

void DockSplitPanel::Gedrueckt(Eingabe::PointerEventArgs& e) {
    const Point ort = e.PositionIn(*this);
    // Only a press on the panel itself counts, since one on a child has that child as its source.
    const int k = e.Source == this ? Trenner(ort) : -1;
    if (k < 0 || !zeiger_.Nimm(e))
        return;
    gezogener_ = k;
    startPosition_ = Achse().Teile({ort.X, ort.Y}).Entlang;
    // vorher_ stays for Escape, while start_ may be renewed during the drag.
    vorher_ = start_ = LiesStand();
}

/// Every move is reckoned from the start, so that the lengths don't drift.
void DockSplitPanel::Bewegt(Eingabe::PointerEventArgs& e) {
    if (!zeiger_)
        return ZeigeCursor(e);
    // Moves of another pointer are ignored, and so is a splitter that no longer exists.
    const auto stand = zeiger_.Haelt(e) ? LiesTrenner(gezogener_) : std::nullopt;
    if (!stand)
        return;
    e.Handled = true;
    const size_t erster = size_t(gezogener_), zweiter = erster + 1;
    for (const size_t i : {erster, zweiter})
        if (i >= start_.size() || !(start_[i].Element == angezeigte_[i]))
            return; // a neighbour has come or gone meanwhile
    const double summe = start_[erster].Laenge + start_[zweiter].Laenge;
    if (std::abs(laengen_[erster] + laengen_[zweiter] - summe) > 0.5) { // there is more room now, or less
        start_ = LiesStand();
        // The new start assumes the pointer in the middle of the gap, as the old distance no
        // longer fits the new lengths.
        startPosition_ = Anfang(gezogener_ + 1) - Luecke / 2;
    }
    const Point ort = e.PositionIn(*this);
    const double weg = Achse().Teile({ort.X, ort.Y}).Entlang - startPosition_;
    if (IstEndlich(weg))
        Verschiebe(gezogener_, start_, Begrenze(start_[erster].Laenge + weg, stand->Minimum, stand->Maximum));
}

// The lengths are already set by the last move, so letting go merely ends the hold.
void DockSplitPanel::Losgelassen(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Endet(e))
        return;
    e.Handled = true;
    zeiger_.Lasse();
}

// Losing the capture ends the drag too and leaves the children at the lengths reached so far.
void DockSplitPanel::FangVerloren(Eingabe::PointerEventArgs& e) {
    if (zeiger_.Haelt(e))
        zeiger_.Lasse();
}

/// Whoever has the focus meanwhile.
void DockSplitPanel::TasteImFenster(Fensterwurzel& fenster, Eingabe::KeyEventArgs& e) {
    // The panel being dragged is found through the mouse capture; without one the key goes on to
    // others untouched.
    const auto* eingabe = e.Key == Eingabe::Key::Escape ? Eingabe::EingabeVerwaltung::Von(fenster) : nullptr;
    auto* panel = eingabe ? Als<DockSplitPanel>(eingabe->Mausfang()) : nullptr;
    if (!panel || !panel->zeiger_)
        return;
    e.Handled = true;
    // Ended before restoring, so that a further move can't set the lengths again. vorher_ leads
    // back to the press even if start_ was renewed.
    panel->zeiger_.Lasse();
    StelleWiederHer(panel->vorher_);
}

void DockSplitPanel::ZeigeCursor(const Eingabe::PointerEventArgs& e) {
    using Eingabe::CursorArt;
    // Over a child the panel's own cursor is cleared, so that it shows only on the gaps.
    if (e.Source != this || Trenner(e.PositionIn(*this)) < 0)
        return ClearValue(CursorProperty);
    const bool waagrecht = Orientation() == Layout::Orientation::Horizontal;
    SetCursor(&Eingabe::Cursor::Von(waagrecht ? CursorArt::SizeWE : CursorArt::SizeNS));
}

void DockSplitPanel::Verlassen(Eingabe::PointerEventArgs&) {
    // During a drag the pointer may leave the panel, and the cursor stays as it is.
    if (!zeiger_)
        ClearValue(CursorProperty);
}

} // namespace Tervan::UI::Controls
