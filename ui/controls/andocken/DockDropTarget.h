#pragma once

#include "ui/controls/andocken/DockTabGroup.h"
#include "ui/layout/DockPanel.h"

namespace Tervan::UI::Controls {

class DockManager;

/// A place where something that is dragged can go. In the coordinates of the manager.
struct DockDropTarget {
    /// Null: at the edge of the whole layout.
    Ref<DockTabGroup> Group;
    /// Nothing: among the tabs of the group.
    std::optional<Layout::Dock> Side;
    /// The square that the user hits.
    Rect Button;
    /// What it would take.
    Rect Preview;
    TERVAN_VERBUND(DockDropTarget, Group, Side, Button, Preview)
};

/// Draws the places where something can go: one layer lies over the manager, and one over the content of each
/// floating window of the desktop.
class DockZielEbene : public FrameworkElement {
    TERVAN_KLASSE(DockZielEbene, FrameworkElement, u"Tervan.UI.Controls")

public:
    explicit DockZielEbene(DockFloatingWindow* fenster = nullptr) : fenster_(fenster) {}

protected:
    bool HitTestCore(Point) override { return false; }
    void OnRender(Media::DrawingContext& zeichnung) override;

private:
    bool Hier(const DockDropTarget& ziel) const;
    void Zeichne(Media::DrawingContext& zeichnung, DockManager& manager);

    const Schwach<DockFloatingWindow> fenster_; // nothing: the manager's own layer
};

} // namespace Tervan::UI::Controls
