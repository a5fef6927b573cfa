/*
 * Turns a list of points into one connected run of lines, and rebuilds it when another list is
 * set.
 */
#include "ui/layout/formen/Polyline.h"

namespace Tervan::UI::Shapes {

using enum Media::PathVerb;

TERVAN_DEFINIERE(Polyline, PointsProperty, .Changed = &Polyline::PunkteGeaendert);
TERVAN_DEFINIERE(Polyline, FillRuleProperty, .Changed = &Polyline::GeometrieGeaendert,
                 .Validate = IstMitglied<Media::FillRule>);

Media::PointCollection* Polyline::Points() {
    constexpr int hoechstens = 1'000'000;
    // Only the home thread makes the list. On another thread, or where null was set explicitly,
    // the caller gets null.
    if (!GetValue(PointsProperty) && FadenId() == Heimatfaden() && !HasLocalValue(PointsProperty))
        SetPoints(Neu<Media::PointCollection>(hoechstens));
    return GetValue(PointsProperty);
}

void Polyline::PunkteGeaendert(Media::PointCollection* alt, Media::PointCollection* neu) {
    Beobachte(alt, neu);
    GeometrieGeaendert();
}

Ref<PathGeometry> Polyline::DefiningGeometry() {
    auto* liste = GetValue(PointsProperty);
    std::vector<Point> punkte = liste ? liste->Werte() : std::vector<Point>();
    if (punkte.empty())
        return nullptr;
    // Each point needs one verb: three points give MoveTo, LineTo, LineTo.
    std::vector verben(punkte.size(), LineTo);
    verben[0] = MoveTo;
    // Any derived class, such as Polygon, is closed; Close uses no point.
    if (!IstGenau<Polyline>(this))
        verben.push_back(Close);
    return Neu<PathGeometry>(std::move(verben), std::move(punkte), FillRule());
}

} // namespace Tervan::UI::Shapes
