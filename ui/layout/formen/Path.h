#pragma once

#include "ui/layout/formen/Shape.h"

namespace Tervan::UI::Shapes {

/// Draws any geometry, such as one of PathGeometry::Parse.
class Path : public Shape {
    TERVAN_KLASSE(Path, Shape, u"Tervan.UI.Shapes")

public:
    TERVAN_EIGENSCHAFT(Ref<PathGeometry>, Data)

protected:
    Ref<PathGeometry> DefiningGeometry() override { return Data(); }
};

} // namespace Tervan::UI::Shapes
