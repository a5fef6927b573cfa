#include "ui/layout/WrapPanel.h"

#include "ui/layout/Zeilenfluss.h"

namespace Tervan::UI::Layout {

TERVAN_DEFINIERE(WrapPanel, OrientationProperty, .Changed = &WrapPanel::InvalidateMeasure,
                 .Validate = IstMitglied<Layout::Orientation>);

Size WrapPanel::MeasureOverride(Size verfuegbar) {
    const Richtung richtung(Orientation());
    Zeilenfluss fluss(richtung, richtung.Teile(verfuegbar).Entlang);
    for (UIElement& kind : Kinder<UIElement>()) {
        kind.Measure(verfuegbar);
        if (kind.Visibility() != UI::Visibility::Collapsed)
            fluss.Nimm(kind);
    }
    return fluss.Beende();
}

Size WrapPanel::ArrangeOverride(Size endgueltig) {
    const Richtung richtung(Orientation());
    auto ordneZeile = [&](const Zeilenfluss::Zeile& zeile) {
        double stelle = 0;
        for (UIElement* kind : zeile.Kinder) {
            const double entlang = richtung.Teile(kind->DesiredSize()).Entlang;
            kind->Arrange(richtung.Flaeche({stelle, zeile.Stelle}, {entlang, zeile.Dicke}));
            stelle = Endliche(stelle + entlang);
        }
    };
    Zeilenfluss fluss(richtung, richtung.Teile(endgueltig).Entlang, ordneZeile);
    const auto kinder = Kinder<UIElement>();
    for (UIElement& kind : kinder)
        if (kind.Visibility() == UI::Visibility::Collapsed)
            kind.Arrange({});
        else
            fluss.Nimm(kind);
    fluss.Beende();
    return endgueltig;
}

} // namespace Tervan::UI::Layout
