/*
 * Shows the pages as round dots, the current one larger, and keeps the accessible name in step
 * with them. Changes of number or page renew the name and the picture; a page change also goes to
 * the followed selector.
 */
#include "ui/controls/sammlungen/PipsPager.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/media/DrawingContext.h"
#include "ui/text/Standardtexte.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(
    PipsPager, NumberOfPagesProperty, .Changed = &PipsPager::AnzahlGeaendert,
    .Validate = [](int32_t wert) { return wert >= 0; });
TERVAN_DEFINIERE(PipsPager, SelectedPageIndexProperty, .Changed = &PipsPager::StelleGeaendert);
TERVAN_DEFINIERE(
    PipsPager, MaxVisiblePipsProperty, .DefaultValue = 5, .Changed = &PipsPager::AnzahlGeaendert,
    .Validate = [](int32_t wert) { return wert > 0; });

namespace {
constexpr double Reihenhoehe = 18;
} // namespace

void PipsPager::RichteKlasseEin() { HeightProperty.OverrideMetadata(Klasse(), Reihenhoehe); }

// Five dots at a step of 12, with 8 to spare, make 68 by 18.
Size PipsPager::MeasureOverride(Size verfuegbar) {
    Punktreihe::MeasureOverride(verfuegbar);
    return {Sichtbare() * Schritt() + 8, Reihenhoehe};
}

void PipsPager::Zeichne(Media::DrawingContext& zeichnung, Point mitte, bool aktuell) const {
    const double radius = aktuell ? 5 : 3;
    zeichnung.DrawEllipse(Farbe(aktuell), nullptr, mitte, radius, radius);
}

void PipsPager::BenenneSeite() {
    // Without a valid page the name is cleared; otherwise index 0 is read as page 1.
    const bool istEine = SelectedPageIndex() >= 0 && SelectedPageIndex() < NumberOfPages();
    Automation().SetName(istEine ? Formatiere(Standardtexte::Text(Standardtext::SeiteVon),
                                              SelectedPageIndex() + 1, NumberOfPages())
                                 : std::u16string());
}

void PipsPager::AnzahlGeaendert() {
    // When 5 pages become 3, index 4 is pulled back to 2. With no pages it stays as it is.
    if (NumberOfPages() > 0 && SelectedPageIndex() >= NumberOfPages())
        SetSelectedPageIndex(NumberOfPages() - 1);
    BenenneSeite();
    InvalidateMeasure();
    InvalidateVisual();
}

void PipsPager::StelleGeaendert() {
    BenenneSeite();
    InvalidateVisual();
    TeileMit(SelectedPageIndex());
}

void PipsPager::Uebernimm(int32_t anzahl, int32_t stelle) {
    SetNumberOfPages(anzahl);
    // A negative index, meaning no selection, leaves the page shown before.
    if (stelle >= 0)
        SetSelectedPageIndex(stelle);
}

} // namespace Tervan::UI::Controls
