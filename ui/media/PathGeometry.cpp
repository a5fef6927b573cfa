/*
 * Makes geometries from verbs and points and answers what they cover. A geometry either owns its
 * verbs or views the constant table of a simple shape. The simple shapes start as buffers: their
 * points are written in place, then the bounds are found anew, and sealing ends the writing.
 * Sealed shapes can be shared, while those kept as buffers may be rewritten by their owner.
 */
#include "ui/media/PathGeometry.h"

#include "basis/fehler/Ausnahme.h"
#include "ui/media/Pen.h"
#include "ui/media/PfadLeser.h"
#include "ui/media/PfadTreffer.h"

namespace Tervan::UI::Media {

namespace {

using enum PathVerb;

// The verbs of the simple shapes; rectangles also twice in a row, for rings.
constexpr PathVerb Rechtecke[] = {MoveTo, LineTo, LineTo, LineTo, Close,
                                  MoveTo, LineTo, LineTo, LineTo, Close};
// One figure takes 17 points: one for MoveTo, four for the lines and four times three for the
// corners.
constexpr PathVerb RundeRechtecke[] = {MoveTo,  LineTo,  CubicTo, LineTo, CubicTo, LineTo,  CubicTo,
                                       LineTo,  CubicTo, Close,   MoveTo, LineTo,  CubicTo, LineTo,
                                       CubicTo, LineTo,  CubicTo, LineTo, CubicTo, Close};
constexpr PathVerb Ellipsenbogen[] = {MoveTo, CubicTo, CubicTo, CubicTo, CubicTo, Close};
constexpr PathVerb Strecke[] = {MoveTo, LineTo};

constexpr size_t PunkteImRechteck = 4, PunkteImRunden = 17;

struct Bauplan {
    std::span<const PathVerb> Verben;
    size_t Punkte;
};
// PlanVon uses the value of Form as the index, so the order here must follow that of the enum.
// Each count of points must be what the verbs beside it need, as the buffer constructor does not
// check it.
constexpr Bauplan Bauplaene[] = {{std::span(Rechtecke).first(5), PunkteImRechteck},
                                 {std::span(RundeRechtecke).first(10), PunkteImRunden},
                                 {Ellipsenbogen, 13},
                                 {Strecke, 2}};
constexpr const Bauplan& PlanVon(PathGeometry::Form form) { return Bauplaene[static_cast<size_t>(form)]; }

// Distance of the control points of a quarter of an ellipse from its ends, as a fraction of the radius.
constexpr double Kappa = 0.5522847498307936;

// Takes in control points too. Curves stay within the hull of their points, so nothing lies
// outside, but the rectangle may be too large: a quadratic from (0, 0) over (5, 10) to (10, 0)
// gives the height 10, though the curve rises only to 5.
Rect Huelle(std::span<const Point> punkte) {
    if (punkte.empty())
        return {};
    Point min = punkte[0], max = min;
    for (Point p : punkte.subspan(1)) {
        min = {Min(min.X, p.X), Min(min.Y, p.Y)};
        max = {Max(max.X, p.X), Max(max.Y, p.Y)};
    }
    return {min.X, min.Y, max.X - min.X, max.Y - min.Y};
}

void SchreibeRechteck(Point* p, double links, double oben, double rechts, double unten) {
    p[0] = {links, oben};
    p[1] = {rechts, oben};
    p[2] = {rechts, unten};
    p[3] = {links, unten};
}

// A quarter of an ellipse from `von` over the corner to `bis`: its control points lie on the tangents.
void SchreibeBogen(Point* p, Point von, Point ecke, Point bis) {
    // Writes three points; the start must already stand before them. From (100, 0) over the corner
    // (100, 100) to (0, 100) the control points are about (100, 55.2) and (55.2, 100).
    p[0] = von + Kappa * (ecke - von);
    p[1] = bis + Kappa * (ecke - bis);
    p[2] = bis;
}

// The radii belong to the corners left top, right top, right bottom and left bottom, and are a
// copy because they may be changed here. For 0, 0, 100, 50 and radii of 10, the top side runs from
// p[0] = (10, 0) to p[1] = (90, 0), and the first corner ends at p[4] = (100, 10).
void SchreibeRund(Point* p, double links, double oben, double rechts, double unten,
                  std::array<Size, 4> radien) {
    // Corners without radii still get all their points, which then fall together in the corner; so
    // the count keeps fitting the verbs.
    for (Size& r : radien)
        if (!(r.Width > 0 && r.Height > 0))
            r = {}; // one radius alone would tilt the whole next side
    const auto& [lo, ro, ru, lu] = radien;
    p[0] = {links + lo.Width, oben};
    p[1] = {rechts - ro.Width, oben};
    SchreibeBogen(p + 2, p[1], {rechts, oben}, {rechts, oben + ro.Height});
    p[5] = {rechts, unten - ru.Height};
    SchreibeBogen(p + 6, p[5], {rechts, unten}, {rechts - ru.Width, unten});
    p[9] = {links + lu.Width, unten};
    SchreibeBogen(p + 10, p[9], {links, unten}, {links, unten - lu.Height});
    p[13] = {links, oben + lo.Height};
    SchreibeBogen(p + 14, p[13], {links, oben}, p[0]);
}

} // namespace

// Construction ----------------------------------------------------------------

PathGeometry::PathGeometry(std::vector<PathVerb> verben, std::vector<Point> punkte, Media::FillRule regel)
    : eigeneVerben_(std::move(verben)), verben_(eigeneVerben_), punkte_(std::move(punkte)),
      grenzen_(Huelle(punkte_)), regel_(regel) {
    // MoveTo, LineTo and Close, for example, need 1 + 1 + 0 = 2 points. Whoever walks along the
    // verbs may then rely on finding their points.
    size_t noetig = 0;
    for (PathVerb verb : verben_)
        noetig += PunkteJeVerb(verb);
    if (noetig != punkte_.size())
        throw ArgumentException(u"Die Punkte passen nicht zu den Verben.", u"punkte");
}

// Verbs that the template owns are copied and viewed in the copy, as a view into the template
// would not outlive it. Tables last as long as the program, so there the view is enough. The new
// points must be as many as the old, which is not checked; the mark of a buffer is not taken over.
PathGeometry::PathGeometry(const PathGeometry& vorlage, std::vector<Point> punkte)
    : eigeneVerben_(vorlage.eigeneVerben_),
      verben_(eigeneVerben_.empty() ? vorlage.verben_ : std::span<const PathVerb>(eigeneVerben_)),
      punkte_(std::move(punkte)), grenzen_(Huelle(punkte_)), regel_(vorlage.regel_) {}

// The bounds are not found here: a new buffer has to be written and finished with Fertig before
// they mean anything.
PathGeometry::PathGeometry(std::span<const PathVerb> festeVerben, size_t punkte, Media::FillRule regel)
    : verben_(festeVerben), punkte_(punkte), regel_(regel), puffer_(true) {}

// The Ref from Eigene lives until the end of the statement; by then Versiegle has returned
// another, so the shape is not lost on the way.
Ref<PathGeometry> PathGeometry::Rectangle(const Rect& flaeche) {
    return Eigene(Form::Rechteck)->AlsRechteck(flaeche).Versiegle();
}

Ref<PathGeometry> PathGeometry::RoundedRectangle(const Rect& flaeche, double radiusX, double radiusY) {
    // Decided with the limited radii, so a rectangle without width or height also becomes a plain
    // one with four points.
    Size radien = Radien(flaeche, radiusX, radiusY);
    if (!(radien.Width > 0 && radien.Height > 0))
        return Rectangle(flaeche);
    return Eigene(Form::RundesRechteck)->AlsRundesRechteck(flaeche, radien).Versiegle();
}

Ref<PathGeometry> PathGeometry::Ellipse(Point mitte, double radiusX, double radiusY) {
    return Eigene(Form::Ellipse)->AlsEllipse(mitte, radiusX, radiusY).Versiegle();
}

Ref<PathGeometry> PathGeometry::Linie(Point von, Point bis) {
    return Eigene(Form::Linie)->AlsLinie(von, bis).Versiegle();
}

Ref<PathGeometry> PathGeometry::Parse(std::u16string_view daten) { return PfadLeser(daten).Lies(); }

Ref<PathGeometry> PathGeometry::Kopie() const { return Neu<PathGeometry>(*this, punkte_); }

Ref<PathGeometry> PathGeometry::Transformiert(const Matrix& matrix) {
    // A sealed geometry can stand for itself, but a buffer may be rewritten later, and the result
    // must not change with it.
    if (matrix.IsIdentity())
        return puffer_ ? Kopie() : this;
    std::vector<Point> neue;
    neue.reserve(punkte_.size());
    for (Point p : punkte_) {
        p = matrix.Transform(p);
        // A coordinate that overflows becomes 0, so that neither infinity nor NaN gets into the
        // points; the other one of the pair is kept.
        neue.push_back({std::isfinite(p.X) ? p.X : 0, std::isfinite(p.Y) ? p.Y : 0});
    }
    return Neu<PathGeometry>(*this, std::move(neue));
}

// Questions -------------------------------------------------------------------

Rect PathGeometry::EngeGrenzen() const {
    // Found when first asked for; Fertig drops it when the points are rewritten.
    return engeGrenzen_.Hole([this] { return BerechneEngeGrenzen(*this); });
}

bool PathGeometry::Contains(Point p) const {
    // The bounds, edges included, hold the whole area, so points outside are refused without the
    // costlier test of the figures.
    return p.IstEndlich() && p.X >= grenzen_.Left() && p.X <= grenzen_.Right() && p.Y >= grenzen_.Top() &&
           p.Y <= grenzen_.Bottom() && TrifftFlaeche(*this, p);
}

bool PathGeometry::StrokeContains(const Pen& stift, Point p) const {
    // The bounds are of no help here, as a stroke reaches beyond them.
    return stift.Thickness() > 0 && p.IstEndlich() && TrifftStrich(*this, stift, p);
}

// Buffers ---------------------------------------------------------------------

Ref<PathGeometry> PathGeometry::Eigene(Form form) {
    const Bauplan& plan = PlanVon(form);
    return Neu<PathGeometry>(plan.Verben, plan.Punkte, FillRule::EvenOdd);
}

// Compares where the verbs lie, not what they are. A parsed rectangle is therefore not of the
// form, while one turned by Transformiert still is, though its sides may be slanted. The length
// tells a single rectangle from a ring, whose verbs begin at the same address.
bool PathGeometry::IstForm(Form form) const {
    const Bauplan& plan = PlanVon(form);
    return verben_.data() == plan.Verben.data() && verben_.size() == plan.Verben.size();
}

// Negative radii become 0, and none exceeds half its side: 80 and 10 in an area of 100 × 50 give
// 50 and 10.
Size PathGeometry::Radien(const Rect& flaeche, double radiusX, double radiusY) {
    return {Min(Max(radiusX, 0.0), flaeche.Width / 2), Min(Max(radiusY, 0.0), flaeche.Height / 2)};
}

PathGeometry& PathGeometry::AlsRechteck(const Rect& flaeche) {
    SetzeRechteck(0, flaeche.Left(), flaeche.Top(), flaeche.Right(), flaeche.Bottom());
    return Fertig();
}

PathGeometry& PathGeometry::AlsRundesRechteck(const Rect& flaeche, Size radien) {
    SetzeRund(0, flaeche.Left(), flaeche.Top(), flaeche.Right(), flaeche.Bottom(),
              {radien, radien, radien, radien});
    return Fertig();
}

PathGeometry& PathGeometry::AlsEllipse(Point mitte, double radiusX, double radiusY) {
    double links = mitte.X - radiusX, rechts = mitte.X + radiusX;
    double oben = mitte.Y - radiusY, unten = mitte.Y + radiusY;
    // Begins at the right and goes over the bottom. With the centre (10, 10) and radii of 5 the
    // quarters meet at p[0] = (15, 10), p[3] = (10, 15), p[6] = (5, 10) and p[9] = (10, 5); the
    // last one returns to p[0].
    Point* p = Schreibbar(0, PlanVon(Form::Ellipse).Punkte);
    p[0] = {rechts, mitte.Y};
    SchreibeBogen(p + 1, p[0], {rechts, unten}, {mitte.X, unten});
    SchreibeBogen(p + 4, p[3], {links, unten}, {links, mitte.Y});
    SchreibeBogen(p + 7, p[6], {links, oben}, {mitte.X, oben});
    SchreibeBogen(p + 10, p[9], {rechts, oben}, p[0]);
    return Fertig();
}

PathGeometry& PathGeometry::AlsLinie(Point von, Point bis) {
    Point* p = Schreibbar(0, 2);
    p[0] = von;
    p[1] = bis;
    return Fertig();
}

Ref<PathGeometry> PathGeometry::EigenerPuffer(bool rund, int teilfiguren, Media::FillRule regel) {
    // The tables hold each figure twice, so a third would reach beyond their end.
    if (teilfiguren < 1 || teilfiguren > 2)
        throw ArgumentOutOfRangeException(u"teilfiguren");
    const Bauplan& plan = PlanVon(rund ? Form::RundesRechteck : Form::Rechteck);
    // The plan's view covers one figure; the longer one runs on into the second half of the table.
    // A ring of rounded rectangles gets 20 verbs and 34 points.
    return Neu<PathGeometry>(std::span(plan.Verben.data(), plan.Verben.size() * teilfiguren),
                             plan.Punkte * teilfiguren, regel);
}

// Leaves the bounds as they were, so that both figures of a ring can be written first; Fertig must
// follow once.
void PathGeometry::SetzeRechteck(int teilfigur, double links, double oben, double rechts, double unten) {
    SchreibeRechteck(Schreibbar(teilfigur, PunkteImRechteck), links, oben, rechts, unten);
}

void PathGeometry::SetzeRund(int teilfigur, double links, double oben, double rechts, double unten,
                             const std::array<Size, 4>& radien) {
    SchreibeRund(Schreibbar(teilfigur, PunkteImRunden), links, oben, rechts, unten, radien);
}

// Figure 1 of a ring of rectangles starts at point 4 and needs 8 points in all. The count must be
// that of the buffer's own form, since just the end is checked.
Point* PathGeometry::Schreibbar(int teilfigur, size_t punkte) {
    if (!puffer_)
        throw InvalidOperationException(u"Nur ein eigener Puffer darf neu beschrieben werden.");
    size_t start = teilfigur * punkte;
    // The sign needs its own test: -1 with 4 points wraps to a huge start, and adding 4 gives 0,
    // which would pass as within range.
    if (teilfigur < 0 || start + punkte > punkte_.size())
        throw IndexOutOfRangeException();
    return &punkte_[start];
}

// Has to follow every rewriting, or Contains would go on sorting out points by the old bounds.
PathGeometry& PathGeometry::Fertig() {
    grenzen_ = Huelle(punkte_);
    engeGrenzen_.Vergiss();
    return *this;
}

// From here on Schreibbar throws, and Transformiert may return the geometry itself.
Ref<PathGeometry> PathGeometry::Versiegle() {
    puffer_ = false;
    return this;
}

} // namespace Tervan::UI::Media
