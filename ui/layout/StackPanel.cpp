/*
 * Puts the children one behind another along the orientation and lets each fill the panel across
 * it. Measuring adds up the wishes along that axis and keeps the largest one across; arranging
 * walks the same children and gives each the length it wished for, so it relies on an earlier
 * measure. Richtung lets the same code serve both orientations.
 */
#include "ui/layout/StackPanel.h"

namespace Tervan::UI::Layout {

TERVAN_DEFINIERE(StackPanel, OrientationProperty, .DefaultValue = Layout::Orientation::Vertical,
                 .Changed = &StackPanel::InvalidateMeasure, .Validate = IstMitglied<Layout::Orientation>);
TERVAN_DEFINIERE(StackPanel, SpacingProperty, .Changed = &StackPanel::InvalidateMeasure,
                 .Validate = IstLaenge);

Size StackPanel::MeasureOverride(Size verfuegbar) {
    const Richtung richtung(Orientation());
    const Size vorgabe = richtung.Groesse({Unendlich, richtung.Teile(verfuegbar).Quer});
    Laengen wunsch;
    int sichtbare = 0;
    bool genuegsam = true;
    for (UIElement& kind : Kinder<UIElement>()) {
        kind.Measure(vorgabe);
        genuegsam &= kind.IstGenuegsam();
        // A collapsed child is still measured and counts for genuegsam, but it takes neither room
        // nor spacing.
        if (kind.Visibility() == UI::Visibility::Collapsed)
            continue;
        const auto [entlang, quer] = richtung.Teile(kind.DesiredSize());
        wunsch = {Endliche(wunsch.Entlang + entlang), Max(wunsch.Quer, quer)};
        sichtbare++;
    }
    // Without this test a panel with nothing visible would subtract one spacing. Lengths 10, 20
    // and 30 with spacing 5 make 70, and arranging puts them at 0, 15 and 40.
    if (sichtbare > 1)
        wunsch.Entlang = Endliche(wunsch.Entlang + Spacing() * (sichtbare - 1));
    return Genuegt(richtung.Groesse(wunsch), genuegsam);
}

Size StackPanel::ArrangeOverride(Size endgueltig) {
    const Richtung richtung(Orientation());
    const double quer = richtung.Teile(endgueltig).Quer, abstand = Spacing();
    double stelle = 0;
    for (UIElement& kind : Kinder<UIElement>()) {
        if (kind.Visibility() == UI::Visibility::Collapsed) {
            kind.Arrange({});
            continue;
        }
        const double entlang = richtung.Teile(kind.DesiredSize()).Entlang;
        kind.Arrange(richtung.Flaeche({stelle, 0}, {entlang, quer}));
        stelle = Endliche(stelle + entlang + abstand);
    }
    return endgueltig;
}

void HorizontalStackLayout::Aufbau() {
    StackPanel::Aufbau();
    SetOrientation(Layout::Orientation::Horizontal);
}

} // namespace Tervan::UI::Layout
