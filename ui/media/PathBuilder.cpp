/*
 * Collects verbs and their points in two lists and makes geometries of them. Every step goes
 * through one method, which refuses it while no figure is open.
 */
#include "ui/media/PathBuilder.h"

#include "basis/fehler/Ausnahme.h"

namespace Tervan::UI::Media {

PathBuilder& PathBuilder::MoveTo(double x, double y) {
    // Set before the call, or Fuege would refuse the very first MoveTo.
    offen_ = true;
    return Fuege(PathVerb::MoveTo, {{x, y}});
}

PathBuilder& PathBuilder::LineTo(double x, double y) { return Fuege(PathVerb::LineTo, {{x, y}}); }

PathBuilder& PathBuilder::QuadraticTo(double cx, double cy, double x, double y) {
    return Fuege(PathVerb::QuadraticTo, {{cx, cy}, {x, y}});
}

PathBuilder& PathBuilder::CubicTo(double c1x, double c1y, double c2x, double c2y, double x, double y) {
    return Fuege(PathVerb::CubicTo, {{c1x, c1y}, {c2x, c2y}, {x, y}});
}

PathBuilder& PathBuilder::Close() {
    // Added while the figure still counts as open. Afterwards anything but MoveTo throws, a second
    // Close too.
    Fuege(PathVerb::Close, {});
    offen_ = false;
    return *this;
}

PathBuilder& PathBuilder::Fuege(PathVerb verb, std::initializer_list<Point> punkte) {
    if (!offen_)
        throw InvalidOperationException(u"Vor LineTo, QuadraticTo, CubicTo und Close muss MoveTo stehen.");
    verben_.push_back(verb);
    punkte_.insert(punkte_.end(), punkte);
    return *this;
}

// Both lists are copied, so later steps do not change a geometry that was already built.
Ref<PathGeometry> PathBuilder::Build(FillRule regel) const {
    return Neu<PathGeometry>(verben_, punkte_, regel);
}

} // namespace Tervan::UI::Media
