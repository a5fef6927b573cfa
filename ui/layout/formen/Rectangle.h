/*
 * Draws a rectangle, its corners rounded by two radii, in the box that Kastenform has already
 * narrowed by the outline.
 */
#pragma once

#include "ui/layout/formen/Kastenform.h"

namespace Tervan::UI::Shapes {

class Rectangle : public Kastenform {
    TERVAN_KLASSE(Rectangle, Shape, u"Tervan.UI.Shapes")
    TERVAN_ABLAGE(u"Width=\"100\" Height=\"60\" Fill=\"#0078D4\"")

public:
    /// The corners are round where both radii are above 0.
    TERVAN_EIGENSCHAFT(double, RadiusX)
    TERVAN_EIGENSCHAFT(double, RadiusY)

protected:
    Ref<PathGeometry> Umriss(const Rect& kasten) const override {
        return PathGeometry::RoundedRectangle(kasten, RadiusX(), RadiusY());
    }

private:
    // With Fill as the default, both sides follow the place; Uniform would give a square.
    static void RichteKlasseEin() { StretchProperty.OverrideMetadata(Klasse(), Media::Stretch::Fill); }
};

} // namespace Tervan::UI::Shapes
