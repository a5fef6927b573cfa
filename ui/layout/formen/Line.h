/*
 * Draws a straight line between two points; the geometry is made anew on each call, as Shape keeps
 * the result until a coordinate changes.
 */
#pragma once

#include "ui/layout/formen/Shape.h"

namespace Tervan::UI::Shapes {

class Line : public Shape {
    TERVAN_KLASSE(Line, Shape, u"Tervan.UI.Shapes")
    TERVAN_ABLAGE(u"X2=\"100\" Stroke=\"Black\" StrokeThickness=\"2\"")

public:
    TERVAN_EIGENSCHAFT(double, X1)
    TERVAN_EIGENSCHAFT(double, Y1)
    TERVAN_EIGENSCHAFT(double, X2)
    TERVAN_EIGENSCHAFT(double, Y2)

protected:
    Ref<PathGeometry> DefiningGeometry() override { return PathGeometry::Linie({X1(), Y1()}, {X2(), Y2()}); }
};

} // namespace Tervan::UI::Shapes
