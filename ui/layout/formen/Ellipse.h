/*
 * Draws an ellipse that touches all four sides of the box that Kastenform works out.
 */
#pragma once

#include "ui/layout/formen/Kastenform.h"

namespace Tervan::UI::Shapes {

class Ellipse : public Kastenform {
    TERVAN_KLASSE(Ellipse, Shape, u"Tervan.UI.Shapes")
    TERVAN_ABLAGE(u"Width=\"100\" Height=\"60\" Fill=\"#0078D4\"")

protected:
    Ref<PathGeometry> Umriss(const Rect& kasten) const override {
        const double radiusX = kasten.Width / 2, radiusY = kasten.Height / 2;
        return PathGeometry::Ellipse({kasten.X + radiusX, kasten.Y + radiusY}, radiusX, radiusY);
    }

private:
    // With Fill as the default, width and height count separately; Uniform would give a circle.
    static void RichteKlasseEin() { StretchProperty.OverrideMetadata(Klasse(), Media::Stretch::Fill); }
};

} // namespace Tervan::UI::Shapes
