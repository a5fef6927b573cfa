/*
 * Binds the shared row of dots to a number of pages and a page index. The overrides give the base
 * class the count and the place, and its input comes back through GeheZu as a change of
 * SelectedPageIndex.
 */
#pragma once

#include "ui/controls/sammlungen/Punktreihe.h"

namespace Tervan::UI::Controls {

/// A few dots for any number of pages.
class PipsPager : public Punktreihe {
    TERVAN_KLASSE(PipsPager, Punktreihe, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(int32_t, NumberOfPages)
    TERVAN_EIGENSCHAFT(int32_t, SelectedPageIndex)
    TERVAN_EIGENSCHAFT(int32_t, MaxVisiblePips)
    /// The selector whose pages these are.
    Selector* Ziel() const { return Gefolgter(); }
    void SetZiel(Selector* ziel) { Folge(ziel); }

    int32_t Anzahl() const override { return NumberOfPages(); }
    int32_t Stelle() const override { return SelectedPageIndex(); }
    void GeheZu(int32_t stelle) override { SetSelectedPageIndex(stelle); }

protected:
    int32_t Hoechstens() const override { return MaxVisiblePips(); }
    // The current dot is 10 wide and the others 6, so a gap of 4 remains beside it.
    double Schritt() const override { return 12; }
    void Zeichne(Media::DrawingContext& zeichnung, Point mitte, bool aktuell) const override;
    void Uebernimm(int32_t anzahl, int32_t stelle) override;
    Size MeasureOverride(Size verfuegbar) override;

private:
    static void RichteKlasseEin();
    void AnzahlGeaendert();
    void StelleGeaendert();
    void BenenneSeite();
};

} // namespace Tervan::UI::Controls
