/*
 * Draws a dot for each page, with the number set directly, counted from ItemsSource or taken over
 * from a followed selector. The callbacks of the properties tie this together: a new number first
 * corrects the position and then renews size and picture, and a new position is redrawn and passed
 * on to the selector.
 */
#include "ui/controls/sammlungen/IndicatorView.h"

#include "ui/media/DrawingContext.h"

namespace Tervan::UI::Controls {

namespace {
bool IstNichtNegativ(int32_t wert) { return wert >= 0; }
} // namespace

TERVAN_DEFINIERE(IndicatorView, CountProperty, .Changed = &IndicatorView::AnzahlGeaendert,
                 .Validate = IstNichtNegativ);
// Position is held between 0 and Count - 1, and at 0 when there are no pages: 7 of 5 pages becomes
// 4.
TERVAN_DEFINIERE(IndicatorView, PositionProperty, .Changed = &IndicatorView::StelleGeaendert,
                 .Coerce = &IndicatorView::Erlaubt);
TERVAN_DEFINIERE(IndicatorView, ItemsSourceProperty, .Changed = &IndicatorView::QuelleGewechselt);
TERVAN_DEFINIERE(IndicatorView, MaximumVisibleProperty, .DefaultValue = std::numeric_limits<int32_t>::max(),
                 .Changed = &IndicatorView::AnzahlGeaendert, .Validate = IstNichtNegativ);
TERVAN_DEFINIERE(IndicatorView, HideSingleProperty, .DefaultValue = true,
                 .Changed = &IndicatorView::AnzahlGeaendert);
TERVAN_DEFINIERE(IndicatorView, IndicatorColorProperty, .Changed = &IndicatorView::InvalidateVisual);
TERVAN_DEFINIERE(IndicatorView, SelectedIndicatorColorProperty, .Changed = &IndicatorView::InvalidateVisual);
// The size also sets the distance between dots, so a change has to measure again, not just redraw.
// NaN fails both comparisons and is refused.
TERVAN_DEFINIERE(
    IndicatorView, IndicatorSizeProperty, .DefaultValue = 6, .Changed = &IndicatorView::AnzahlGeaendert,
    .Validate = [](double wert) { return wert > 0 && wert <= 1000; });
TERVAN_DEFINIERE(IndicatorView, IndicatorsShapeProperty, .Changed = &IndicatorView::InvalidateVisual,
                 .Validate = IstMitglied<IndicatorShape>);

int32_t IndicatorView::Hoechstens() const { return Count() == 1 && HideSingle() ? 0 : MaximumVisible(); }

// The size of the template is replaced by that of the dots: at size 6 the step is 12, so five dots
// take 60 by 12. Without dots nothing is taken up.
Size IndicatorView::MeasureOverride(Size verfuegbar) {
    Punktreihe::MeasureOverride(verfuegbar);
    return {Sichtbare() * Schritt(), Sichtbare() > 0 ? Schritt() : 0};
}

Ref<Media::Brush> IndicatorView::Farbe(bool aktuell) const {
    const Ref<Media::Brush> eigene = aktuell ? SelectedIndicatorColor() : IndicatorColor();
    return eigene ? eigene : Punktreihe::Farbe(aktuell);
}

void IndicatorView::Zeichne(Media::DrawingContext& zeichnung, Point mitte, bool aktuell) const {
    const double seite = IndicatorSize(), halb = seite / 2;
    if (IndicatorsShape() == IndicatorShape::Square)
        zeichnung.DrawRectangle(Farbe(aktuell), nullptr, {mitte.X - halb, mitte.Y - halb, seite, seite});
    else
        zeichnung.DrawEllipse(Farbe(aktuell), nullptr, mitte, halb, halb);
}

// What it counts ------------------------------------------------------------------------------------

void IndicatorView::AnzahlGeaendert() {
    // Comes first, so that measuring and drawing find a valid position: when 5 pages become 3,
    // position 4 turns into 2.
    CoerceValue(PositionProperty);
    InvalidateMeasure();
    InvalidateVisual();
}

void IndicatorView::StelleGeaendert() {
    InvalidateVisual();
    TeileMit(Position());
}

// The number goes first, since the position is limited by it; a later page would otherwise be cut
// to the old number. A selector with nothing selected gives -1, shown as the first dot.
void IndicatorView::Uebernimm(int32_t anzahl, int32_t stelle) {
    SetCount(anzahl);
    SetPosition(std::max(stelle, 0));
}

void IndicatorView::QuelleGewechselt(IEnumerable* alt, IEnumerable* neu) {
    if (alt)
        alt->CollectionChanged -= {this, &IndicatorView::QuelleGeaendert};
    if (neu)
        neu->CollectionChanged += {this, &IndicatorView::QuelleGeaendert};
    Zaehle();
}

void IndicatorView::Zaehle() {
    constexpr int32_t hoechstens = 1'000'000;
    const Ref<IEnumerable> quelle = ItemsSource();
    // Without a source, Count keeps its value, so it can be set by hand.
    if (!quelle)
        return;
    int32_t anzahl = 0;
    // Returning false ends the walk, so even an endless sequence stops at the limit.
    quelle->Durchlaufe([&](const Ref<Objekt>&) { return ++anzahl < hoechstens; });
    SetCount(anzahl);
}

} // namespace Tervan::UI::Controls
