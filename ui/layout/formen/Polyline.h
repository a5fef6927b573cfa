#pragma once

#include "ui/layout/formen/Shape.h"

namespace Tervan::UI::Shapes {

/// A line from point to point.
class Polyline : public Shape {
    TERVAN_KLASSE(Polyline, Shape, u"Tervan.UI.Shapes")
    TERVAN_ABLAGE(u"Points=\"0,40 50,0 100,40\" Stroke=\"Black\" StrokeThickness=\"2\"")

public:
    static const TervanProperty<Ref<Media::PointCollection>> PointsProperty;
    /// The shape follows the list, which many may share. When none was set, the first question makes an
    /// empty one: `linie->Points()->Add({10, 20})`.
    Media::PointCollection* Points();
    void SetPoints(Ref<Media::PointCollection> punkte) { SetValue(PointsProperty, std::move(punkte)); }
    TERVAN_EIGENSCHAFT(Media::FillRule, FillRule)

protected:
    Ref<PathGeometry> DefiningGeometry() override;

private:
    void PunkteGeaendert(Media::PointCollection* alt, Media::PointCollection* neu);
};

/// A closed line.
class Polygon : public Polyline {
    TERVAN_KLASSE(Polygon, Polyline, u"Tervan.UI.Shapes")
    TERVAN_ABLAGE(u"Points=\"0,40 50,0 100,40\" Fill=\"#0078D4\"")
};

} // namespace Tervan::UI::Shapes
