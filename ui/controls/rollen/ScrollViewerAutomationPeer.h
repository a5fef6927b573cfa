#pragma once

#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/core/automation/AutomationPeer.h"

namespace Tervan::UI::Automation::Peers {

/// Lets assistive programs scroll.
class ScrollViewerAutomationPeer final : public PeerFuer<Layout::ScrollViewer, Provider::IScrollProvider> {
    TERVAN_KLASSE(ScrollViewerAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;

    /// Only while there is something to scroll, and no list or the like says so itself: else it says nothing
    /// that its content doesn't.
    AutomationRolle GetRolle() const override;
    double HorizontalScrollPercent() const override { return Waagrecht().Prozent(); }
    double VerticalScrollPercent() const override { return Senkrecht().Prozent(); }
    double HorizontalViewSize() const override { return Waagrecht().Sicht(); }
    double VerticalViewSize() const override { return Senkrecht().Sicht(); }
    bool HorizontallyScrollable() const override { return Waagrecht().Rollbar; }
    bool VerticallyScrollable() const override { return Senkrecht().Rollbar; }
    void Scroll(ScrollAmount waagrecht, ScrollAmount senkrecht) override;
    void SetScrollPercent(double waagrecht, double senkrecht) override;

private:
    struct Achse {
        Achse(Layout::ScrollBarVisibility leiste, double offset, double ganz, double ausschnitt)
            : Offset(offset), Ganz(ganz), Ausschnitt(ausschnitt),
              Rollbar(leiste != Layout::ScrollBarVisibility::Disabled && ganz > ausschnitt) {}
        double Prozent() const;
        double Sicht() const;
        double Schritt(ScrollAmount menge) const;
        double Stelle(double prozent) const;

        double Offset, Ganz, Ausschnitt;
        bool Rollbar;
    };
    Achse Waagrecht() const;
    Achse Senkrecht() const;
};

} // namespace Tervan::UI::Automation::Peers
