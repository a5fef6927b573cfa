#pragma once

#include "ui/layout/formen/Shape.h"

namespace Tervan::UI::Shapes {

/// Draws any geometry, such as one of PathGeometry::Parse.
class Path : public Shape {
    TERVAN_KLASSE(Path, Shape, u"Tervan.UI.Shapes")
    TERVAN_ABLAGE(u"Data=\"M0,0 L100,0 L50,60 Z\" Fill=\"#0078D4\"")

public:
    TERVAN_EIGENSCHAFT(Ref<PathGeometry>, Data)

protected:
    Ref<PathGeometry> DefiningGeometry() override { return Data(); }
};

} // namespace Tervan::UI::Shapes
