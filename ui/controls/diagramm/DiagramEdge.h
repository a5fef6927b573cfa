#pragma once

#include "ui/controls/diagramm/DiagramNode.h"
#include "ui/media/Brush.h"

namespace Tervan::UI::Controls {

enum class EdgeRouting : uint8_t { Straight, Orthogonal };
TERVAN_AUFZAEHLUNG(EdgeRouting, Straight, Orthogonal)

enum class EdgeArrowHead : uint8_t { None, End };
TERVAN_AUFZAEHLUNG(EdgeArrowHead, None, End)

class Kantenschild;

/// A line from one node of a diagram to another, or back to the same.
class DiagramEdge : public TervanObject {
    TERVAN_KLASSE(DiagramEdge, TervanObject, u"Tervan.UI.Controls")

public:
    ~DiagramEdge() override;

    TERVAN_EIGENSCHAFT(Ref<DiagramNode>, Source)
    TERVAN_EIGENSCHAFT(Ref<DiagramNode>, Target)
    /// A text or an element in the middle of the line.
    TERVAN_EIGENSCHAFT(Ref<Objekt>, Label)
    TERVAN_EIGENSCHAFT(EdgeRouting, Routing)
    TERVAN_EIGENSCHAFT(EdgeArrowHead, ArrowHead)
    /// Null: that of the theme.
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, Stroke)
    TERVAN_EIGENSCHAFT(Ref<Objekt>, ToolTip)
    TERVAN_EIGENSCHAFT(double, Thickness)

    DiagramSurface* Surface() const { return flaeche_; }
    bool IstGewaehlt() const { return gewaehlt_; }
    /// How far the line stands beside the direct one: other edges join the same nodes.
    double Versatz() const { return versatz_; }

private:
    friend class DiagramEdgeCollection;
    friend class DiagramSurface;
    void Geaendert();

    DiagramSurface* flaeche_ = nullptr; // which holds this, and clears it
    bool gewaehlt_ = false;
    double versatz_ = 0;
    Ref<Kantenschild> schild_; // while there is a label
};

/// The label of an edge, over the middle of its line.
class Kantenschild final : public ContentControl {
    TERVAN_KLASSE(Kantenschild, ContentControl, u"Tervan.UI.Controls")

public:
    explicit Kantenschild(DiagramEdge& kante) : kante_(&kante) {}
    /// Where it stands in the world.
    Rect Platz() const;

protected:
    ControlTemplate* StandardVorlage() const override;

private:
    const Schwach<DiagramEdge> kante_; // which holds this
};

} // namespace Tervan::UI::Controls
