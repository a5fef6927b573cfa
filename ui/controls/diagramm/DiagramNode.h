#pragma once

#include "ui/vorlagen/ContentControl.h"

namespace Tervan::UI::Controls {

class DiagramSurface;

/// Something that stands at a place in a diagram, and that edges join.
class DiagramNode : public ContentControl {
    TERVAN_KLASSE(DiagramNode, ContentControl, u"Tervan.UI.Controls")
    TERVAN_ABLAGE(u"Content=\"Knoten\"")

public:
    // In the coordinates of the diagram's world.
    TERVAN_EIGENSCHAFT(double, X)
    TERVAN_EIGENSCHAFT(double, Y)
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsSelected)

    Rect WorldRect() const { return {X(), Y(), DesiredSize().Width, DesiredSize().Height}; }
    /// Null while the node stands in no diagram.
    DiagramSurface* Surface() const { return flaeche_; }

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    friend class DiagramNodeCollection;
    friend class DiagramSurface;
    static void RichteKlasseEin();
    void OrtGeaendert();

    DiagramSurface* flaeche_ = nullptr; // which holds this, and clears it
};

} // namespace Tervan::UI::Controls
