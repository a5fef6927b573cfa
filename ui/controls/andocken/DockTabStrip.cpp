#include "ui/controls/andocken/DockTabStrip.h"

namespace Tervan::UI::Controls {

Size DockTabStrip::MeasureOverride(Size verfuegbar) {
    Size wunsch;
    for (UIElement& kind : Kinder<UIElement>()) {
        kind.Measure({wunsch.Width > 0 ? Unendlich : verfuegbar.Width, verfuegbar.Height});
        wunsch = {wunsch.Width + kind.DesiredSize().Width,
                  std::max(wunsch.Height, kind.DesiredSize().Height)};
    }
    return {std::min(wunsch.Width, verfuegbar.Width), wunsch.Height};
}

Size DockTabStrip::ArrangeOverride(Size endgueltig) {
    constexpr double toleranz = 0.5;
    double x = 0;
    bool ueberlauf = false;
    for (UIElement& kind : Kinder<UIElement>()) {
        const double breite = kind.DesiredSize().Width;
        ueberlauf |= x + breite > endgueltig.Width + toleranz;
        const auto sichtbar = ueberlauf ? UI::Visibility::Hidden : UI::Visibility::Visible;
        if (kind.Visibility() != sichtbar)
            kind.SetVisibility(sichtbar);
        kind.Arrange({ueberlauf ? 0 : x, 0, breite, endgueltig.Height});
        if (!ueberlauf)
            x += breite;
    }
    if (std::exchange(laeuftUeber_, ueberlauf) != ueberlauf)
        UeberlaufGeaendert(ueberlauf);
    if (ueberlauf)
        LaeuftUeber();
    return endgueltig;
}

} // namespace Tervan::UI::Controls
