/*
 * Lays tabs side by side and decides which of them have room. Measuring adds up their widths;
 * arranging moves the first visible index, kept from pass to pass, until the selected tab is in
 * view, and hides what does not fit. The width hidden in front is kept for whoever maps a pointer
 * to a tab, as DockZug does.
 */
#include "ui/controls/andocken/DockTabStrip.h"

#include "ui/controls/andocken/DockTabHeader.h"
#include "ui/themes/Vorlagenteile.h"

namespace Tervan::UI::Controls {

using Themes::WennSichtbar;

Size DockTabStrip::MeasureOverride(Size verfuegbar) {
    Size wunsch;
    for (UIElement& kind : Kinder<UIElement>()) {
        kind.Measure(verfuegbar);
        wunsch = {wunsch.Width + kind.DesiredSize().Width,
                  std::max(wunsch.Height, kind.DesiredSize().Height)};
    }
    return {std::min(wunsch.Width, verfuegbar.Width), wunsch.Height};
}

Size DockTabStrip::ArrangeOverride(Size endgueltig) {
    constexpr double toleranz = 0.5;
    // Widths of 50, 70 and 60 give 0, 50, 120, 180, so a run of tabs is as wide as the difference
    // of two entries.
    std::vector<double> links{0}; // of each, and the right of the last one, if there were room
    size_t gewaehlter = erster_;
    for (UIElement& kind : Kinder<UIElement>()) {
        if (auto* kopf = Als<DockTabHeader>(&kind); kopf && kopf->IsSelected())
            gewaehlter = links.size() - 1;
        links.push_back(links.back() + kind.DesiredSize().Width);
    }
    const size_t anzahl = links.size() - 1;
    auto passt = [&](size_t von, size_t bis) {
        return links[bis] - links[von] <= endgueltig.Width + toleranz;
    };
    // Without tabs this yields 0 instead of a size_t that wraps around.
    gewaehlter = std::min(gewaehlter, std::max<size_t>(anzahl, 1) - 1);
    erster_ = std::min(erster_, gewaehlter);
    // With those widths, a row of 140 and the last tab selected, 180 is too wide but 130 fits, so
    // one tab goes. It stops at the selected one, even if that is too wide alone.
    while (erster_ < gewaehlter && !passt(erster_, gewaehlter + 1))
        erster_++;
    // Room that has become free goes back to the tabs in front, once the whole rest of the row
    // fits beside them.
    while (erster_ > 0 && passt(erster_ - 1, anzahl))
        erster_--;
    verborgen_ = links[erster_];

    bool ueberlauf = false;
    size_t i = 0;
    for (UIElement& kind : Kinder<UIElement>()) {
        const bool istDa = i == erster_ || (i > erster_ && passt(erster_, i + 1));
        ueberlauf |= !istDa;
        const auto sichtbar = WennSichtbar(istDa, UI::Visibility::Hidden);
        if (kind.Visibility() != sichtbar)
            kind.SetVisibility(sichtbar);
        kind.Arrange({istDa ? links[i] - verborgen_ : 0, 0, kind.DesiredSize().Width, endgueltig.Height});
        i++;
    }
    if (std::exchange(laeuftUeber_, ueberlauf) != ueberlauf)
        UeberlaufGeaendert(ueberlauf);
    return endgueltig;
}

} // namespace Tervan::UI::Controls
