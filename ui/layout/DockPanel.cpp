/*
 * Docks children to the edges one after the other, in child order, so an earlier child narrows the
 * room of the later ones. Measuring carries the width and height used so far from child to child
 * and offers each what is left. Arranging takes the DesiredSize from that pass and keeps the room
 * taken at each of the four edges, between which the next child is placed.
 */
#include "ui/layout/DockPanel.h"

namespace Tervan::UI::Layout {

TERVAN_DEFINIERE(DockPanel, DockProperty, .Changed = &Panel::ElternNeuMessen<DockPanel>,
                 .Validate = IstMitglied<Layout::Dock>, .Attached = true);
TERVAN_DEFINIERE(DockPanel, LastChildFillProperty, .DefaultValue = true,
                 .Changed = &DockPanel::InvalidateArrange);

Size DockPanel::MeasureOverride(Size verfuegbar) {
    Size belegt, groesste;
    for (UIElement& kind : Kinder<UIElement>()) {
        kind.Measure(
            {Max(0.0, verfuegbar.Width - belegt.Width), Max(0.0, verfuegbar.Height - belegt.Height)});
        if (kind.Visibility() == UI::Visibility::Collapsed)
            continue;
        const Size mit{Endliche(belegt.Width + kind.DesiredSize().Width),
                       Endliche(belegt.Height + kind.DesiredSize().Height)};
        const Layout::Dock seite = GetDock(kind);
        if (seite == Dock::Top || seite == Dock::Bottom) {
            groesste.Width = Max(groesste.Width, mit.Width);
            // A child at the top or bottom uses up height only; its width counts together with
            // what the sides took before it. Left 30 x 50, then Top 80 x 20 gives a width of 30 +
            // 80 = 110 and a height of 50.
            belegt.Height = mit.Height;
        } else {
            groesste.Height = Max(groesste.Height, mit.Height);
            belegt.Width = mit.Width;
        }
    }
    return {Max(belegt.Width, groesste.Width), Max(belegt.Height, groesste.Height)};
}

Size DockPanel::ArrangeOverride(Size endgueltig) {
    const auto kinder = Kinder<UIElement>();
    const UIElement* fuellendes = nullptr;
    // Ends at the last child, collapsed or not. A collapsed one is skipped below, and then nobody
    // fills the rest.
    if (LastChildFill())
        for (UIElement& kind : kinder)
            fuellendes = &kind;

    Thickness belegt;
    for (UIElement& kind : kinder) {
        if (kind.Visibility() == UI::Visibility::Collapsed) {
            kind.Arrange({});
            continue;
        }
        const auto [breite, hoehe] = kind.DesiredSize();
        Rect platz{belegt.Left, belegt.Top, Max(0.0, Max(0.0, endgueltig.Width - belegt.Left) - belegt.Right),
                   Max(0.0, Max(0.0, endgueltig.Height - belegt.Top) - belegt.Bottom)};
        if (&kind != fuellendes)
            switch (GetDock(kind)) {
            case Dock::Left:
                platz.Width = breite;
                belegt.Left = Endliche(belegt.Left + breite);
                break;
            case Dock::Top:
                platz.Height = hoehe;
                belegt.Top = Endliche(belegt.Top + hoehe);
                break;
            case Dock::Right:
                // Reckoned from the far edge: in a width of 200 with 30 taken at the right, a
                // child 50 wide starts at 120. One that doesn't fit starts at 0.
                platz.X = Max(0.0, Max(0.0, endgueltig.Width - belegt.Right) - breite);
                platz.Width = breite;
                belegt.Right = Endliche(belegt.Right + breite);
                break;
            case Dock::Bottom:
                platz.Y = Max(0.0, Max(0.0, endgueltig.Height - belegt.Bottom) - hoehe);
                platz.Height = hoehe;
                belegt.Bottom = Endliche(belegt.Bottom + hoehe);
                break;
            }
        kind.Arrange(platz);
    }
    return endgueltig;
}

} // namespace Tervan::UI::Layout
