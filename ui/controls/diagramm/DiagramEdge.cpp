/*
 * Keeps a diagram in step with the properties of its edges and places their labels. A change of a
 * property defined here ends in Geaendert, which hands the edge to its surface; there stored
 * routes are dropped and the label is brought up to date.
 */
#include "ui/controls/diagramm/DiagramEdge.h"

#include "ui/controls/diagramm/DiagramSurface.h"
#include "ui/controls/diagramm/Kantenweg.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(DiagramEdge, SourceProperty, .Changed = &DiagramEdge::Geaendert);
TERVAN_DEFINIERE(DiagramEdge, TargetProperty, .Changed = &DiagramEdge::Geaendert);
TERVAN_DEFINIERE(DiagramEdge, LabelProperty, .Changed = &DiagramEdge::Geaendert);
TERVAN_DEFINIERE(DiagramEdge, RoutingProperty, .Changed = &DiagramEdge::Geaendert,
                 .Validate = IstMitglied<EdgeRouting>);
TERVAN_DEFINIERE(DiagramEdge, ArrowHeadProperty, .DefaultValue = EdgeArrowHead::End,
                 .Changed = &DiagramEdge::Geaendert, .Validate = IstMitglied<EdgeArrowHead>);
TERVAN_DEFINIERE(DiagramEdge, StrokeProperty, .Changed = &DiagramEdge::Geaendert);
TERVAN_DEFINIERE(DiagramEdge, ToolTipProperty, .Changed = &DiagramEdge::Geaendert);
TERVAN_DEFINIERE(
    DiagramEdge, ThicknessProperty, .DefaultValue = 1, .Changed = &DiagramEdge::Geaendert,
    .Validate = [](double dicke) { return dicke > 0 && dicke <= 64; });

DiagramEdge::~DiagramEdge() = default;

Rect Kantenschild::Platz() const {
    const Ref<DiagramEdge> kante = kante_.Hole();
    const auto* diagramm = kante ? kante->Surface() : nullptr;
    if (!diagramm)
        return {};
    // With the middle of the line at (100, 50) and a desired size of 40 by 20, the label stands at
    // (80, 40).
    const Point mitte = Kantenweg::Mitte(diagramm->Weg(*kante));
    const auto [breite, hoehe] = DesiredSize();
    return {mitte.X - breite / 2, mitte.Y - hoehe / 2, breite, hoehe};
}

void DiagramEdge::Geaendert() {
    // Outside a diagram there is nobody to tell; DiagramEdgeCollection::Insert reports the edge
    // once it has a surface.
    if (flaeche_)
        flaeche_->KanteGeaendert(*this);
}

} // namespace Tervan::UI::Controls
