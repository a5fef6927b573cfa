#include "ui/controls/reiter/Reiterreihe.h"

namespace Tervan::UI::Controls {

Size Reiterreihe::ArrangeOverride(Size endgueltig) {
    if (!Geteilt)
        return HorizontalStackLayout::ArrangeOverride(endgueltig);
    double laengster = 0, ganz = 0;
    int anzahl = 0;
    for (UIElement& kopf : Kinder<UIElement>()) {
        laengster = std::max(laengster, kopf.DesiredSize().Width);
        ganz += kopf.DesiredSize().Width;
        anzahl += kopf.Visibility() != UI::Visibility::Collapsed;
    }
    // Equal parts, unless one needs more than that.
    const double teil = anzahl > 0 ? endgueltig.Width / anzahl : 0;
    const double zugabe = std::max(0.0, endgueltig.Width - ganz) / std::max(1, anzahl);
    double x = 0;
    for (UIElement& kopf : Kinder<UIElement>()) {
        const bool sichtbar = kopf.Visibility() != UI::Visibility::Collapsed;
        const double breite = !sichtbar ? 0 : laengster <= teil ? teil : kopf.DesiredSize().Width + zugabe;
        kopf.Arrange({x, 0, breite, endgueltig.Height});
        x += breite;
    }
    return endgueltig;
}

} // namespace Tervan::UI::Controls
