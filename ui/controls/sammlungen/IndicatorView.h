#pragma once

#include "ui/controls/sammlungen/Punktreihe.h"

namespace Tervan::UI::Controls {

enum class IndicatorShape : uint8_t { Circle, Square };
TERVAN_AUFZAEHLUNG(IndicatorShape, Circle, Square)

/// Dots for the pages of a carousel, in any size and colour.
class IndicatorView : public Punktreihe {
    TERVAN_KLASSE(IndicatorView, Punktreihe, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(int32_t, Count)
    TERVAN_EIGENSCHAFT(int32_t, Position)
    /// Counts its items, up to a million.
    TERVAN_EIGENSCHAFT(Ref<IEnumerable>, ItemsSource)
    TERVAN_EIGENSCHAFT(int32_t, MaximumVisible)
    /// Nothing is shown for a single page.
    TERVAN_EIGENSCHAFT(bool, HideSingle)

    // With null, the colour of the text, and a pale one for the others.
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, IndicatorColor)
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, SelectedIndicatorColor)
    TERVAN_EIGENSCHAFT(double, IndicatorSize)
    TERVAN_EIGENSCHAFT(IndicatorShape, IndicatorsShape)

    /// Follows a selector, and has it follow. Null ends that.
    void Verbinde(Selector* selector) { Folge(selector); }

    int32_t Anzahl() const override { return Count(); }
    int32_t Stelle() const override { return Position(); }
    void GeheZu(int32_t stelle) override { SetPosition(stelle); }

protected:
    int32_t Hoechstens() const override;
    double Schritt() const override { return IndicatorSize() + 6; }
    void Zeichne(Media::DrawingContext& zeichnung, Point mitte, bool aktuell) const override;
    Ref<Media::Brush> Farbe(bool aktuell) const override;
    void Uebernimm(int32_t anzahl, int32_t stelle) override;
    Size MeasureOverride(Size verfuegbar) override;

private:
    int32_t Erlaubt(int32_t stelle) const { return std::clamp(stelle, 0, std::max(Count() - 1, 0)); }
    void AnzahlGeaendert();
    void StelleGeaendert();
    void QuelleGewechselt(IEnumerable* alt, IEnumerable* neu);
    void QuelleGeaendert(IEnumerable&, const NotifyCollectionChangedEventArgs&) { Zaehle(); }
    void Zaehle();
};

} // namespace Tervan::UI::Controls
