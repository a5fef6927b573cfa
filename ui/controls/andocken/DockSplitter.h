#pragma once

#include "ui/controls/andocken/DockSplitPanel.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

/// Stands over a gap of a split panel, for the keyboard and for assistive programs. Pointers reach the panel
/// beneath it.
class DockSplitter : public Control {
    TERVAN_KLASSE(DockSplitter, Control, u"Tervan.UI.Controls")

public:
    DockSplitter(DockSplitPanel& panel, int nummer) : panel_(&panel), nummer_(nummer) {}

    /// Null once it is gone.
    DockSplitPanel* Panel() const { return panel_.Hole().get(); }
    int Nummer() const { return nummer_; }

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    void BeiTaste(Eingabe::KeyEventArgs& e);

    const Schwach<DockSplitPanel> panel_;
    const int nummer_;
};

/// Lies over the whole docked layout and holds a splitter for each gap of its panels.
class DockTrennerEbene : public Layout::Panel {
    TERVAN_KLASSE(DockTrennerEbene, Panel, u"Tervan.UI.Controls")

public:
    /// Keeps the splitters that still have their gap.
    void Gleiche(const std::vector<DockSplitPanel*>& panels);
    /// An area of one element in the coordinates of another in the same window; empty where that can't be
    /// told.
    static Rect Uebertrage(const Rect& r, const Visual& von, const Visual& nach);

protected:
    bool HitTestCore(Point) override { return false; }
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    std::vector<Ref<DockSplitter>> trenner_;
};

} // namespace Tervan::UI::Controls
