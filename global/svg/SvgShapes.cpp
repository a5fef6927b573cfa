/*
 * Builds the outlines of the SVG shape elements and measures them. `Build` goes by the element's
 * name: path data is left to the SvgPathParser, point lists become lines, and circles, ellipses
 * and rounded rectangles are put together from cubic curves, one for each quarter. A rectangle
 * with square corners stays a Rect without any segments. `BoundingBox` walks the segments with a
 * current point and collects end points and turning points of the curves in a hull.
 */
#include "global/svg/SvgShapes.h"

#include "basis/text/Text.h"
#include "global/grafik/SvgNumberScanner.h"
#include "global/svg/SvgLength.h"

namespace Tervan::Global::Svg {

using Grafik::Point;
using Grafik::Rect;
using Grafik::Size;
using Grafik::SvgPathSegment;
using Grafik::SvgSegmentKind;

namespace {

// Distance of the control points of a quarter of an ellipse from its ends, as a fraction of the radius.
constexpr double Kappa = 0.5522847498307936;

// A missing or blank attribute counts as 0. Faulty lengths raise the exception of
// `ParseUserUnits`.
double Laenge(const SvgElement& element, std::u16string_view name) {
    const std::u16string_view text = element.Attribute(name).value_or(u"");
    return IstLeer(text) ? 0 : SvgLength::ParseUserUnits(text, 0);
}

/// A quarter of an ellipse from `von` over the corner to `bis`.
SvgPathSegment Viertel(Point von, Point ecke, Point bis) {
    // Both control points lie on the way from an end to the corner. From (100, 0) over (100, 100)
    // to (0, 100) they are about (100, 55.2) and (55.2, 100).
    return SvgPathSegment::Curve(von + Kappa * (ecke - von), bis + Kappa * (ecke - bis), bis);
}

SvgShape RundesRechteck(const Rect& r, Size radien) {
    const auto [rx, ry] = radien;
    const double rechts = r.Right(), unten = r.Bottom();
    // Two points for each side, in the order top, right, bottom, left, where the straight parts
    // begin and end. With a radius of half the side they coincide, and the line between them has
    // no length.
    const Point a{r.X + rx, r.Y}, b{rechts - rx, r.Y}, c{rechts, r.Y + ry}, d{rechts, unten - ry};
    const Point e{rechts - rx, unten}, f{r.X + rx, unten}, g{r.X, unten - ry}, h{r.X, r.Y + ry};
    return {{SvgPathSegment::Move(a), SvgPathSegment::Line(b), Viertel(b, {rechts, r.Y}, c),
             SvgPathSegment::Line(d), Viertel(d, {rechts, unten}, e), SvgPathSegment::Line(f),
             Viertel(f, {r.X, unten}, g), SvgPathSegment::Line(h), Viertel(h, {r.X, r.Y}, a),
             SvgPathSegment::Closing()}};
}

std::optional<SvgShape> Rechteck(const SvgElement& element) {
    const Rect r{Laenge(element, u"x"), Laenge(element, u"y"), Laenge(element, u"width"),
                 Laenge(element, u"height")};
    if (r.IsEmpty())
        return std::nullopt;
    auto radius = [&](std::u16string_view name) -> std::optional<double> {
        const auto text = element.Attribute(name);
        // Absent and "auto" stay apart from 0, because only an unset radius takes over the other
        // one. Negative radii lose their sign.
        return text && *text != u"auto" ? std::optional(std::abs(Laenge(element, name))) : std::nullopt;
    };
    const auto gesetztX = radius(u"rx"), gesetztY = radius(u"ry");
    // With only one radius given, both get it: `rx="4"` alone means 4 and 4. With neither, both
    // are 0.
    const double rx = gesetztX.value_or(gesetztY.value_or(0)), ry = gesetztY.value_or(rx);
    // Each radius is limited by its own side. Radii of 8 in a rectangle of 10 by 40 become 5 and
    // 8.
    const Size radien{std::min(rx, r.Width / 2), std::min(ry, r.Height / 2)};
    if (radien.Width > 0 && radien.Height > 0)
        return RundesRechteck(r, radien);
    return SvgShape{.Rectangle = r};
}

std::optional<SvgShape> Ellipse(const SvgElement& element, Size radien) {
    const auto [rx, ry] = radien;
    if (!(rx > 0 && ry > 0))
        return std::nullopt;
    const Point m{Laenge(element, u"cx"), Laenge(element, u"cy")};
    const double links = m.X - rx, rechts = m.X + rx, oben = m.Y - ry, unten = m.Y + ry;
    // Starts at the right and goes by the bottom, the left and the top. The last quarter ends
    // exactly in `a`, so closing adds no visible line.
    const Point a{rechts, m.Y}, b{m.X, unten}, c{links, m.Y}, d{m.X, oben};
    return SvgShape{{SvgPathSegment::Move(a), Viertel(a, {rechts, unten}, b), Viertel(b, {links, unten}, c),
                     Viertel(c, {links, oben}, d), Viertel(d, {rechts, oben}, a), SvgPathSegment::Closing()}};
}

/// Ends quietly where the list does.
std::optional<SvgShape> Punkte(std::u16string_view text, bool geschlossen) {
    SvgShape form;
    Grafik::SvgNumberScanner leser(text);
    for (;;) {
        // `y` is read only after an `x`, and an `x` without its `y` is dropped: "0,0 10,0 5" gives
        // two points.
        const auto x = leser.TryReadNumber(), y = x ? leser.TryReadNumber() : x;
        if (!y)
            break;
        const Point p{*x, *y};
        form.Segments.push_back(form.Segments.empty() ? SvgPathSegment::Move(p) : SvgPathSegment::Line(p));
    }
    if (form.Segments.size() < 2)
        return std::nullopt;
    if (geschlossen)
        form.Segments.push_back(SvgPathSegment::Closing());
    return form;
}

/// Adds the places between 0 and 1 where a coordinate of the curve turns back.
template <typename F>
void FuerWendestellen(double p0, double p1, double p2, double p3, F&& f) {
    // The ends are left out since the hull takes them anyway. NaN fails both comparisons, so roots
    // that don't exist are dropped here.
    auto nimm = [&](double t) {
        if (t > 0 && t < 1)
            f(t);
    };
    // The derivative of the curve, divided by 3, is a * t² + b * t + c. For 0, 1, 1, 0 this gives
    // a = 0, b = -2 and c = 1, so the curve turns at t = 0.5, where it reaches 0.75 and not the 1
    // of its control points.
    const double a = 3 * p1 - p0 - 3 * p2 + p3, b = 2 * p2 + 2 * p0 - 4 * p1, c = p1 - p0;
    // Without a square term the formula below would divide by nearly 0, so the linear equation is
    // solved instead. If `b` vanishes as well, there is no single turning point.
    if (std::abs(a) < 1e-12) {
        if (std::abs(b) >= 1e-12)
            nimm(-c / b);
        return;
    }
    const double wurzel = std::sqrt(b * b - 4 * a * c); // NaN where there is none
    nimm((wurzel - b) / (2 * a));
    nimm((-b - wurzel) / (2 * a));
}

class Huelle {
public:
    void Nimm(Point p) {
        // A single infinite or NaN coordinate would spoil the whole box, so such a point is left
        // out.
        if (!p.IstEndlich())
            return;
        min_ = {std::min(min_.X, p.X), std::min(min_.Y, p.Y)};
        max_ = {std::max(max_.X, p.X), std::max(max_.Y, p.Y)};
    }

    // `p0` is the current point, which the segment itself doesn't hold. X and Y turn at different
    // places; each place adds a whole point of the curve, so the box never grows beyond it.
    void NimmKurve(Point p0, const SvgPathSegment& s) {
        const Point p1{s.X1, s.Y1}, p2{s.X2, s.Y2}, p3{s.X, s.Y};
        Nimm(p0);
        Nimm(p3);
        auto stelle = [&](double t) {
            const double u = 1 - t;
            Nimm(u * u * u * p0 + 3 * u * u * t * p1 + 3 * u * t * t * p2 + t * t * t * p3);
        };
        FuerWendestellen(p0.X, p1.X, p2.X, p3.X, stelle);
        FuerWendestellen(p0.Y, p1.Y, p2.Y, p3.Y, stelle);
    }

    std::optional<Rect> Ergebnis() const {
        const Rect r{min_.X, min_.Y, max_.X - min_.X, max_.Y - min_.Y};
        return r.IstEndlich() ? std::optional(r) : std::nullopt;
    }

private:
    // Inverted at first, so that the first point sets all four limits. If none arrives, the width
    // is minus infinity and `Ergebnis` gives nothing.
    Point min_{Unendlich, Unendlich}, max_{-Unendlich, -Unendlich};
};

} // namespace

std::optional<Rect> SvgShape::BoundingBox() const {
    if (Rectangle)
        return Rectangle;
    Huelle huelle;
    Point punkt, start;
    for (const SvgPathSegment& s : Segments) {
        if (s.Kind == SvgSegmentKind::Close) {
            // Closing leads back to where the subpath began, and a curve that follows without a
            // new move starts from there. The closing line needs no point of its own because both
            // its ends are already in the hull.
            punkt = start;
            continue;
        }
        if (s.Kind == SvgSegmentKind::CurveTo)
            huelle.NimmKurve(punkt, s);
        else
            huelle.Nimm({s.X, s.Y});
        punkt = {s.X, s.Y};
        if (s.Kind == SvgSegmentKind::MoveTo)
            start = punkt;
    }
    return huelle.Ergebnis();
}

// The same names that `Build` handles, in exact spelling. A new shape has to be added in both
// places.
bool SvgShapes::IsShape(std::u16string_view name) {
    return name == u"path" || name == u"rect" || name == u"circle" || name == u"ellipse" || name == u"line" ||
           name == u"polyline" || name == u"polygon";
}

std::optional<SvgShape> SvgShapes::Build(const SvgElement& element, const SvgLimits& limits) {
    const std::u16string_view name = element.Name();
    if (name == u"path") {
        auto segmente =
            Grafik::SvgPathParser::Parse(element.Attribute(u"d").value_or(u""), limits.MaxPathSegments);
        return segmente.empty() ? std::nullopt : std::optional(SvgShape{std::move(segmente)});
    }
    if (name == u"rect")
        return Rechteck(element);
    if (name == u"circle") {
        const double r = Laenge(element, u"r");
        return Ellipse(element, {r, r});
    }
    if (name == u"ellipse")
        return Ellipse(element, {Laenge(element, u"rx"), Laenge(element, u"ry")});
    // The `false` is `Fillable`: a line encloses nothing.
    if (name == u"line")
        return SvgShape{{SvgPathSegment::Move({Laenge(element, u"x1"), Laenge(element, u"y1")}),
                         SvgPathSegment::Line({Laenge(element, u"x2"), Laenge(element, u"y2")})},
                        false};
    if (name == u"polyline" || name == u"polygon")
        return Punkte(element.Attribute(u"points").value_or(u""), name == u"polygon");
    return std::nullopt;
}

} // namespace Tervan::Global::Svg
