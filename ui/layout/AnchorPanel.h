#pragma once

#include "ui/layout/Panel.h"

namespace Tervan::UI::Layout {

enum class AnchorStyles : uint8_t { None = 0, Top = 1, Bottom = 2, Left = 4, Right = 8 };
TERVAN_FLAGGEN(AnchorStyles, None, Top, Bottom, Left, Right)

enum class DockStyle : uint8_t { None, Top, Bottom, Left, Right, Fill };
TERVAN_AUFZAEHLUNG(DockStyle, None, Top, Bottom, Left, Right, Fill)

/// Children that are docked take an edge of what later ones have left. The others
/// stand where Canvas.Left and Canvas.Top say while the panel has the size for
/// which it was designed; when it grows or shrinks, they keep their distance to
/// the edges to which they are anchored.
class AnchorPanel : public Panel {
    TERVAN_KLASSE(AnchorPanel, Panel, u"Tervan.UI.Layout")
    TERVAN_ABLAGE(u"MinWidth=\"100\" MinHeight=\"60\"")

public:
    // Also for the children of a TableLayoutPanel, within their cells.
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(AnchorStyles, Anchor)
    TERVAN_ANGEHAENGTE_EIGENSCHAFT(DockStyle, Dock)

    // NaN: the size at which the panel was arranged first.
    TERVAN_EIGENSCHAFT(double, DesignWidth)
    TERVAN_EIGENSCHAFT(double, DesignHeight)
    /// Keeps docked children away from the edges.
    TERVAN_EIGENSCHAFT(Thickness, Padding)

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    static void AnkerGeaendert(Visual& element);
    template <typename F>
    void VonHinten(F&& besuche);
    Rect Verankere(UIElement& kind, Size zuwachs) const;

    Size bezug_{Unbestimmt, Unbestimmt};
};

} // namespace Tervan::UI::Layout
