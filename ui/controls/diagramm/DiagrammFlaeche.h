#pragma once

#include "ui/controls/rollen/IScrollInhalt.h"
#include "ui/core/FrameworkElement.h"

namespace Tervan::UI::Controls {

class DiagramEdge;
class DiagramSurface;

/// The part of a diagram that is seen: knows where the plane stands in the view.
class DiagrammFlaeche final : public FrameworkElement, public Layout::IScrollInhalt {
    TERVAN_KLASSE(DiagrammFlaeche, FrameworkElement, u"Tervan.UI.Controls")

public:
    explicit DiagrammFlaeche(DiagramSurface& diagramm) : Diagramm(diagramm) {}
    DiagramSurface& Diagramm; // in whose template this stands

    /// The point of the world at the origin of the area.
    Point Ursprung() const;
    Point WeltZuFlaeche(Point welt) const;
    Point FlaecheZuWelt(Point ort) const;
    Rect SichtbareWelt() const;
    Size Ansicht() const { return ansicht_; }

    Size ExtentSize() const override;
    Point Offset() const override { return offset_; }
    void SetOffset(Point offset) override;

    void FuegeKnoten(const Ref<UIElement>& knoten);
    void EntferneKnoten(UIElement& knoten);
    void ZeichneKanten();
    /// Between two points of the area; nothing hides it.
    void ZeigeRahmen(const std::optional<Rect>& rahmen);

    /// Smaller than that, nodes are boxes without content: nobody could read it.
    static constexpr double Lesbar = 0.4;
    bool IstFern() const;

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;

private:
    class Ebene;
    class Knotenebene;
    class RahmenBild;
    class Uebersicht;
    Ref<Ebene> ebene_;
    Ref<Knotenebene> knoten_;
    Ref<RahmenBild> rahmen_;
    Ref<Uebersicht> uebersicht_;
    Size ansicht_;
    Point offset_;
    Rect gezeigt_; // of the world, since the last arrange
};

} // namespace Tervan::UI::Controls
