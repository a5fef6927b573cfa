#include "ui/layout/UniformGrid.h"

#include "basis/fehler/Meldung.h"
#include "ui/core/Anwendung.h"

namespace Tervan::UI::Layout {

#define ZAHL(Name, maximum)                                                                                  \
    TERVAN_DEFINIERE(                                                                                        \
        UniformGrid, Name##Property, .Changed = &UniformGrid::ZahlGeaendert,                                 \
        .Validate = [](int32_t wert) { return wert >= 0 && wert <= maximum; })
ZAHL(Rows, 100'000);
ZAHL(Columns, 100'000);
ZAHL(FirstColumn, std::numeric_limits<int32_t>::max());

void UniformGrid::ZahlGeaendert() {
    gemeldet_ = false;
    InvalidateMeasure();
}

namespace {

constexpr int64_t MaxZellen = 1'000'000;
int64_t Aufgerundet(int64_t a, int64_t b) { return (a + b - 1) / b; }

} // namespace

auto UniformGrid::Berechne() const -> Raster {
    int64_t zeilen = Rows(), spalten = Columns(), erste = FirstColumn() < spalten ? FirstColumn() : 0;
    if (zeilen == 0 || spalten == 0) {
        int64_t anzahl = 0;
        for (UIElement& kind : Kinder<UIElement>())
            anzahl += kind.Visibility() != UI::Visibility::Collapsed;
        anzahl = std::max<int64_t>(anzahl, 1);
        if (zeilen > 0)
            spalten = Aufgerundet(anzahl, zeilen);
        else if (spalten > 0)
            zeilen = Aufgerundet(anzahl + erste, spalten);
        else
            zeilen = spalten = int64_t(std::ceil(std::sqrt(double(anzahl))));
    }
    const bool begrenzt = zeilen * spalten > MaxZellen;
    if (begrenzt) {
        spalten = std::min(spalten, MaxZellen);
        zeilen = std::max<int64_t>(1, MaxZellen / spalten);
    }
    return {zeilen, spalten, erste < spalten ? erste : 0, begrenzt};
}

Size UniformGrid::MeasureOverride(Size verfuegbar) {
    const Raster raster = Berechne();
    const Size zelle{verfuegbar.Width / raster.Spalten, verfuegbar.Height / raster.Zeilen};
    Size groesste;
    for (UIElement& kind : Kinder<UIElement>()) {
        kind.Measure(zelle);
        groesste = {Max(groesste.Width, kind.DesiredSize().Width),
                    Max(groesste.Height, kind.DesiredSize().Height)};
    }
    return {Endliche(groesste.Width * raster.Spalten), Endliche(groesste.Height * raster.Zeilen)};
}

Size UniformGrid::ArrangeOverride(Size endgueltig) {
    const Raster raster = Berechne();
    const Size zelle{endgueltig.Width / raster.Spalten, endgueltig.Height / raster.Zeilen};
    int64_t i = raster.Erste;
    for (UIElement& kind : Kinder<UIElement>()) {
        if (kind.Visibility() == UI::Visibility::Collapsed) {
            kind.Arrange({});
            continue;
        }
        kind.Arrange(
            {i % raster.Spalten * zelle.Width, i / raster.Spalten * zelle.Height, zelle.Width, zelle.Height});
        i++;
    }
    if (raster.Begrenzt && !std::exchange(gemeldet_, true))
        Anwendung::Melde(std::make_exception_ptr(
            InvalidOperationException(Verbinde(u"Das Raster hätte mehr als ", MaxZellen,
                                               u" Zellen (Rows × Columns); die Zeilen werden begrenzt."))));
    gemeldet_ = raster.Begrenzt;
    return endgueltig;
}

} // namespace Tervan::UI::Layout
