/*
 * Reads a gradient element and turns it into a shading. Resolve follows the references to other
 * gradients and keeps the coordinates as text, because they become numbers only in BuildShading,
 * where the size they refer to is known. A gradient that reflects or repeats is built as one
 * longer axis or larger circle that holds several copies of the stops, as many as the corners of
 * the shape's box ask for. The same path serves colours and opacities, which differ in colour
 * space and in the values per stop.
 */
#include "global/svg/SvgGradient.h"

#include "basis/text/Text.h"
#include "global/grafik/Vektoren.h"
#include "global/svg/SvgLength.h"

namespace Tervan::Global::Svg {

using Grafik::ColorStop;
using Grafik::Point;
using Grafik::Rect;
using Grafik::Skalar;
using Grafik::Verlauf;

namespace {

// Counts the original, too: the copies besides it must stay below this, and each copy brings all
// its stops along.
constexpr int32_t MostTiles = 64;

/// What the `style` attribute says of a property, else the attribute of its name.
std::optional<std::u16string_view> Angabe(const SvgElement& element, std::u16string_view name) {
    // The attribute is only the starting value; any fitting declaration in `style` replaces it.
    auto wert = element.Attribute(name);
    bool wichtig = false;
    if (const auto stil = element.Attribute(u"style"))
        for (std::u16string_view teil : Teile(*stil, u';')) {
            teil = Trimme(teil);
            const size_t trenner = teil.find(u':');
            if (trenner == teil.npos || trenner == 0 || Trimme(teil.substr(0, trenner)) != name)
                continue;
            const std::u16string_view angabe = Trimme(teil.substr(trenner + 1));
            const size_t ausruf = angabe.rfind(u'!');
            const bool istWichtig = ausruf != angabe.npos && Gleich(Trimme(angabe.substr(ausruf + 1)),
                                                                    u"important", GrossKlein::EgalAscii);
            // Later declarations win, but a plain one can't replace an important one: `stop-color:
            // red !important; stop-color: blue` gives red.
            if (istWichtig || !wichtig)
                wert = Trimme(angabe.substr(0, istWichtig ? ausruf : angabe.npos));
            wichtig |= istWichtig;
        }
    return wert;
}

bool IstGeerbt(std::u16string_view wert) { return Gleich(Trimme(wert), u"inherit", GrossKlein::EgalAscii); }

SvgColor Haltfarbe(const SvgElement& halt) {
    constexpr int MostParents = 32;
    const SvgElement* element = &halt;
    auto text = Angabe(halt, u"stop-color");
    // Only an explicit `inherit` leads to the parent. A parent that says nothing ends the walk
    // with the default colour, and so does running out of parents.
    for (int i = 0; i < MostParents && text && IstGeerbt(*text); i++) {
        element = element->Parent();
        if (!element)
            return {};
        text = Angabe(*element, u"stop-color");
    }
    if (!text)
        return {};
    const SvgPaint farbe = SvgPaintParser::Parse(*text);
    return farbe.Kind == SvgPaintKind::Color ? farbe.Color : SvgColor();
}

double Laenge(std::u16string_view text, double reference, double vorgabe) {
    // Empty stands for an attribute that no element of the chain gives, as Resolve's lookup
    // returns it.
    return IstLeer(text) ? vorgabe : SvgLength::ParseUserUnits(text, reference);
}

} // namespace

// Reading -------------------------------------------------------------------------

SvgGradient SvgGradient::Resolve(const SvgElement& element, const SvgIds& byId) {
    constexpr size_t Longest = 32;
    std::vector<const SvgElement*> kette = {&element};
    // The chain starts with the element and ends at a reference that isn't a known `#id`, doesn't
    // lead to a gradient or leads back into the chain. If a refers to b and b to a, it is {a, b}.
    while (kette.size() < Longest) {
        const std::u16string_view href = Trimme(kette.back()->Attribute(u"href").value_or(u""));
        const auto fund = href.size() > 1 && href[0] == u'#' ? byId.find(href.substr(1)) : byId.end();
        if (fund == byId.end() || !IsGradient(*fund->second) ||
            std::ranges::find(kette, fund->second) != kette.end())
            break;
        kette.push_back(fund->second);
    }
    // The nearest element with a value that isn't empty wins, for each attribute by itself.
    auto attribut = [&](std::u16string_view name) -> std::u16string_view {
        for (const SvgElement* e : kette)
            if (const auto wert = e->Attribute(name); wert && !wert->empty())
                return *wert;
        return {};
    };

    SvgGradient verlauf;
    // The kind comes from the element alone, so a linear gradient may take its stops from a radial
    // one.
    verlauf.radial_ = element.Name() == u"radialGradient";
    // Stops are never mixed: the first element of the chain that has any supplies all of them.
    for (size_t i = 0; i < kette.size() && verlauf.stops_.empty(); i++)
        verlauf.ReadStops(*kette[i]);
    // Any other value, or none, means units of the shape's box.
    verlauf.objectBoundingBox_ = attribut(u"gradientUnits") != u"userSpaceOnUse";
    verlauf.transform_ = SvgTransformParser::Parse(attribut(u"gradientTransform"));
    const std::u16string_view spread = attribut(u"spreadMethod");
    verlauf.spread_ = spread == u"reflect"  ? SvgSpreadMethod::Reflect
                      : spread == u"repeat" ? SvgSpreadMethod::Repeat
                                            : SvgSpreadMethod::Pad;
    verlauf.x1_ = attribut(u"x1"), verlauf.y1_ = attribut(u"y1");
    verlauf.x2_ = attribut(u"x2"), verlauf.y2_ = attribut(u"y2");
    verlauf.cx_ = attribut(u"cx"), verlauf.cy_ = attribut(u"cy"), verlauf.r_ = attribut(u"r");
    verlauf.fx_ = attribut(u"fx"), verlauf.fy_ = attribut(u"fy");
    return verlauf;
}

void SvgGradient::ReadStops(const SvgElement& element) {
    double bisher = 0;
    for (const SvgElement* halt = element.FirstChild(); halt; halt = halt->Next()) {
        if (halt->Name() != u"stop")
            continue;
        auto anteil = [&](std::u16string_view name, double vorgabe) {
            const auto text = Angabe(*halt, name);
            return text && !IstGeerbt(*text) ? SvgLength::ParseUserUnits(*text, 1) : vorgabe;
        };
        // Offsets stay within 0 and 1 and never fall: 0.5, 0.3, 2 become 0.5, 0.5, 1. ColorAt and
        // Farbstopps rely on this order.
        bisher = std::max(bisher, std::min(anteil(u"offset", 0), 1.0));
        stops_.push_back({bisher, Haltfarbe(*halt), std::clamp(anteil(u"stop-opacity", 1), 0.0, 1.0)});
    }
}

bool SvgGradient::HasTransparentStop() const {
    return std::ranges::any_of(stops_, [](const SvgGradientStop& s) { return s.Opacity < 1; });
}

// The spread method plays no part here: in front of the first stop and behind the last, their
// colours go on.
std::optional<SvgColor> SvgGradient::ColorAt(double offset) const {
    if (stops_.empty())
        return std::nullopt;
    // The first stop at or behind the offset. With stops at 0 and 0.5, an offset of 0.25 lies
    // halfway and mixes both colours equally.
    const auto nach = std::ranges::find_if(stops_, [&](auto& s) { return s.Offset >= offset; });
    if (nach == stops_.begin() || nach == stops_.end())
        return (nach == stops_.end() ? stops_.back() : stops_.front()).Color;
    const SvgGradientStop &a = nach[-1], &b = *nach;
    const double t = b.Offset > a.Offset ? (offset - a.Offset) / (b.Offset - a.Offset) : 0;
    return SvgColor{std::lerp(a.Color.Red, b.Color.Red, t), std::lerp(a.Color.Green, b.Color.Green, t),
                    std::lerp(a.Color.Blue, b.Color.Blue, t)};
}

// Shading -------------------------------------------------------------------------

SvgGradient::Shading SvgGradient::BuildShading(Grafik::Size viewport, const std::optional<Rect>& fillBox,
                                               bool opacity) const {
    // It takes two stops to shade between; with fewer the result is empty.
    if (stops_.size() < 2)
        return {};
    // Units of the box make every coordinate a fraction of a square of side 1. The shading stays
    // in the gradient's own space, without `transform_`, which is why Ecken brings the box back
    // into that space.
    const Grafik::Size bezug = objectBoundingBox_ ? Grafik::Size{1, 1} : viewport;
    const auto ecken = spread_ == SvgSpreadMethod::Pad ? std::nullopt : Ecken(fillBox);
    return radial_ ? Kreis(bezug, ecken, opacity) : Achse(bezug, ecken, opacity);
}

SvgGradient::Shading SvgGradient::Achse(Grafik::Size bezug, const std::optional<Eckpunkte>& ecken,
                                        bool opacity) const {
    Point a{Laenge(x1_, bezug.Width, 0), Laenge(y1_, bezug.Height, 0)};
    Point b{Laenge(x2_, bezug.Width, bezug.Width), Laenge(y2_, bezug.Height, 0)};
    // Without a direction there is nothing to project on.
    if (a == b)
        return {};
    int64_t davor = 0, danach = 0; // copies that the shape needs besides
    const Point d = b - a;
    const double laenge2 = Skalar(d, d);
    if (ecken) {
        double von = Unendlich, bis = -Unendlich;
        for (Point p : *ecken) {
            // The corner's place along the axis, 0 at `a` and 1 at `b`. If the corners reach from
            // -1.2 to 2.5, two copies are needed in front and two behind.
            const double t = Skalar(p - a, d) / laenge2;
            von = std::min(von, t);
            bis = std::max(bis, t);
        }
        davor = std::max(GanzInt(std::ceil(-von)), 0);
        danach = std::max(GanzInt(std::ceil(bis - 1)), 0);
    }
    // The squared length of a tiny axis can round to 0 although its ends differ; the places above
    // are then useless. Without corners, or with too many copies, the gradient is built once and
    // the second value of the result says so.
    const bool reicht =
        spread_ == SvgSpreadMethod::Pad || (ecken && laenge2 > 0 && davor + danach < MostTiles);
    if (!reicht)
        davor = danach = 0;
    // The ends move by whole lengths, to match the offsets from Farbstopps: from 0 to 10, with one
    // copy in front and two behind, the axis runs from -10 to 30.
    a = a - static_cast<double>(davor) * d;
    b = b + static_cast<double>(danach) * d;
    return {Verlauf::Achse(a.X, a.Y, b.X, b.Y, Farbraum(opacity),
                           Farbstopps(opacity, static_cast<int32_t>(davor), static_cast<int32_t>(danach)),
                           true, true),
            !reicht};
}

SvgGradient::Shading SvgGradient::Kreis(Grafik::Size bezug, const std::optional<Eckpunkte>& ecken,
                                        bool opacity) const {
    // The diagonal divided by the root of 2, so that the box's square gives 1 and the default
    // radius is 0.5.
    const double diagonale = std::sqrt((bezug.Width * bezug.Width + bezug.Height * bezug.Height) / 2);
    const Point mitte{Laenge(cx_, bezug.Width, 0.5 * bezug.Width),
                      Laenge(cy_, bezug.Height, 0.5 * bezug.Height)};
    const double r = Laenge(r_, diagonale, 0.5 * diagonale);
    // A missing focus falls on the middle as resolved above, not on 50%.
    Point fokus{Laenge(fx_, bezug.Width, mitte.X), Laenge(fy_, bezug.Height, mitte.Y)};
    // Put this way, it also turns away a radius that is not a number.
    if (!(r > 0))
        return {};
    const Point weg = fokus - mitte;
    // A focus on or outside the circle is drawn back to just within it. This keeps `luft` below
    // above 0, which the division needs, and each larger circle encloses the smaller ones.
    if (const double entfernung = Grafik::Laenge(weg); entfernung > 0.999 * r)
        fokus = mitte + 0.999 * r / entfernung * weg;

    // While the radius grows, the middle moves away from the focus at the same rate.
    const Point zug = mitte - fokus;
    int32_t danach = 0;
    if (ecken) {
        // The circle of size s has its middle at fokus + s * zug and the radius s * r. Setting its
        // distance to the corner equal to that radius gives a quadratic equation in s, whose
        // positive root is taken below. With the focus in the middle, r = 10 and a corner 25 away,
        // s is 2.5 and two copies are added.
        const double luft = r * r - Skalar(zug, zug);
        double weiteste = 0; // the circle that reaches a corner, in radii
        for (Point p : *ecken) {
            const Point d = p - fokus;
            const double laengs = Skalar(d, zug);
            weiteste = std::max(weiteste, (std::sqrt(laengs * laengs + luft * Skalar(d, d)) - laengs) / luft);
        }
        danach = std::max(GanzInt(std::ceil(weiteste - 1)), 0);
    }
    const bool reicht = spread_ == SvgSpreadMethod::Pad || (ecken && danach < MostTiles);
    if (!reicht)
        danach = 0;
    // Middle and radius grow by the same factor, so the original circle stays where it was. Copies
    // are only needed outwards, as the gradient starts from a point.
    const Point aussen = fokus + (danach + 1.0) * zug;
    return {Verlauf::Kreis(fokus.X, fokus.Y, 0, aussen.X, aussen.Y, r * (danach + 1), Farbraum(opacity),
                           Farbstopps(opacity, 0, danach), true, true),
            !reicht};
}

const std::shared_ptr<const Grafik::GeraeteFarbraum>& SvgGradient::Farbraum(bool opacity) {
    // One component for opacity, three for colour; Farbstopps has to supply as many values.
    return opacity ? Grafik::Farbraum::DeviceGray() : Grafik::Farbraum::DeviceRGB();
}

/// All stops, with copies of them in front and behind. Where the gradient reflects, each copy mirrors the
/// next.
std::vector<ColorStop> SvgGradient::Farbstopps(bool opacity, int32_t davor, int32_t danach) const {
    // Each copy must reach from 0 to 1, or colours would blend across the seam between two copies.
    // Stops at 0.2 and 0.8 therefore get neighbours at 0 and 1 with the same colours.
    std::vector<SvgGradientStop> stops = stops_;
    if (stops.front().Offset > 0)
        stops.insert(stops.begin(), {0, stops_.front().Color, stops_.front().Opacity});
    if (stops.back().Offset < 1)
        stops.push_back({1, stops_.back().Color, stops_.back().Opacity});
    // Reversed as well as mirrored, so that the offsets still rise: 0, 0.2, 1 become 0, 0.8, 1.
    std::vector<SvgGradientStop> gespiegelte(stops.rbegin(), stops.rend());
    for (SvgGradientStop& s : gespiegelte)
        s.Offset = 1 - s.Offset;

    std::vector<ColorStop> alle;
    const double anzahl = davor + 1 + danach;
    // The original is number 0, so the odd copies are the mirrored ones; comparing with 0 also
    // catches -1, whose remainder is -1. With one copy in front and two behind, the original's
    // stop at 0.5 lands at (0.5 + 1) / 4 = 0.375.
    for (int32_t i = -davor; i <= danach; i++)
        for (const SvgGradientStop& s :
             spread_ == SvgSpreadMethod::Reflect && i % 2 != 0 ? gespiegelte : stops)
            alle.emplace_back(std::clamp((s.Offset + i + davor) / anzahl, 0.0, 1.0),
                              opacity ? std::vector{s.Opacity}
                                      : std::vector{s.Color.Red, s.Color.Green, s.Color.Blue});
    return alle;
}

/// The corners of the shape's box, as the gradient sees them.
std::optional<SvgGradient::Eckpunkte> SvgGradient::Ecken(const std::optional<Rect>& fillBox) const {
    // Without a box in user space, or with a transform that can't be inverted, there are no
    // corners, and a repeating gradient is then built only once.
    const auto kasten = objectBoundingBox_ ? std::optional(Rect{0, 0, 1, 1}) : fillBox;
    const auto umkehrung = Umkehrung(transform_);
    if (!kasten || !umkehrung)
        return std::nullopt;
    Point min{Unendlich, Unendlich}, max{-Unendlich, -Unendlich};
    for (Point p : {Point{kasten->X, kasten->Y},
                    {kasten->Right(), kasten->Y},
                    {kasten->X, kasten->Bottom()},
                    {kasten->Right(), kasten->Bottom()}}) {
        const Point q = umkehrung->Transform(p);
        if (!q.IstEndlich())
            return std::nullopt;
        // A rotated box is replaced by the upright one around it. That can cost a few more copies
        // but leaves no part of the box out.
        min = {std::min(min.X, q.X), std::min(min.Y, q.Y)};
        max = {std::max(max.X, q.X), std::max(max.Y, q.Y)};
    }
    return Eckpunkte{min, {max.X, min.Y}, max, {min.X, max.Y}};
}

} // namespace Tervan::Global::Svg
