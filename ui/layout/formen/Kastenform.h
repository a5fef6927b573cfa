#pragma once

#include "ui/layout/formen/Shape.h"

namespace Tervan::UI::Shapes {

/// Base of the shapes that have no size of their own: they fill the place that
/// they are given, outline included. With Stretch None, they draw nothing.
class Kastenform : public Shape {
protected:
    /// The outline in a box, whose sides may be 0.
    virtual Ref<PathGeometry> Umriss(const Rect& kasten) const = 0;

    Ref<PathGeometry> DefiningGeometry() final { return nullptr; }
    Size MesseForm(Size verfuegbar, double dicke) final;
    Ref<PathGeometry> BaueGerendert(Size& groesse, double dicke) final;
};

} // namespace Tervan::UI::Shapes
