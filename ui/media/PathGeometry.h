#pragma once

#include "basis/objekte/Spaetwert.h"
#include "ui/media/Matrix.h"

namespace Tervan::UI::Media {

class Pen;

enum class PathVerb : uint8_t { MoveTo, LineTo, QuadraticTo, CubicTo, Close };

/// A curve takes its control points first, then its end.
constexpr size_t PunkteJeVerb(PathVerb verb) {
    switch (verb) {
    case PathVerb::Close:
        return 0;
    case PathVerb::QuadraticTo:
        return 2;
    case PathVerb::CubicTo:
        return 3;
    default:
        return 1;
    }
}

enum class FillRule : uint8_t { EvenOdd, Nonzero };
TERVAN_AUFZAEHLUNG(FillRule, EvenOdd, Nonzero)

/// Figures of lines and Bézier curves. A geometry never changes and may be read
/// on any thread, unless it is a buffer that its owner rewrites (see below).
class PathGeometry final : public Objekt {
    TERVAN_KLASSE(PathGeometry, Objekt, u"Tervan.UI.Media")

public:
    /// There must be just as many points as the verbs take.
    PathGeometry(std::vector<PathVerb> verben, std::vector<Point> punkte, Media::FillRule regel);

    static Ref<PathGeometry> Rectangle(const Rect& flaeche);
    /// Radii that are too large are cut to half the side; without any, it is a rectangle.
    static Ref<PathGeometry> RoundedRectangle(const Rect& flaeche, double radiusX, double radiusY);
    static Ref<PathGeometry> Ellipse(Point mitte, double radiusX, double radiusY);
    static Ref<PathGeometry> Linie(Point von, Point bis);
    /// Reads path text such as "M0 0 L10 0 10 10 Z"; raises a FormatException that names the place.
    static Ref<PathGeometry> Parse(std::u16string_view daten);

    std::span<const PathVerb> Verben() const { return verben_; }
    std::span<const Point> Punkte() const { return punkte_; }
    Media::FillRule FillRule() const { return regel_; }

    /// Around all points, control points too: cheap, and never too small.
    const Rect& Grenzen() const { return grenzen_; }
    /// Around the curves themselves; points that are not finite do not count.
    Rect EngeGrenzen() const;
    bool Contains(Point p) const;
    /// Whether the pen's outline covers the point; dashes count as solid.
    bool StrokeContains(const Pen& stift, Point p) const;

    Ref<PathGeometry> Kopie() const;
    /// Coordinates that come out infinite or NaN become 0.
    Ref<PathGeometry> Transformiert(const Matrix& matrix);

    // Buffers: geometries whose points their owner rewrites in place, so that drawing the same shapes
    // again allocates nothing. A recording that outlives the frame keeps copies of them.

    enum class Form : uint8_t { Rechteck, RundesRechteck, Ellipse, Linie };
    static Ref<PathGeometry> Eigene(Form form);
    bool IstForm(Form form) const;
    bool IstPuffer() const { return puffer_; }
    /// Ends the rewriting: from now on it is a geometry like any other.
    Ref<PathGeometry> Versiegle();

    PathGeometry& AlsRechteck(const Rect& flaeche);
    /// Takes the radii as they are, see Radien.
    PathGeometry& AlsRundesRechteck(const Rect& flaeche, Size radien);
    PathGeometry& AlsEllipse(Point mitte, double radiusX, double radiusY);
    PathGeometry& AlsLinie(Point von, Point bis);
    /// The radii that fit into the rectangle.
    static Size Radien(const Rect& flaeche, double radiusX, double radiusY);

    /// One or two rectangles, with or without round corners: areas and rings of borders. Write each
    /// figure, then call Fertig.
    static Ref<PathGeometry> EigenerPuffer(bool rund, int teilfiguren, Media::FillRule regel);
    void SetzeRechteck(int teilfigur, double links, double oben, double rechts, double unten);
    /// Radii from the left top corner on, clockwise. A corner without both radii is square.
    void SetzeRund(int teilfigur, double links, double oben, double rechts, double unten,
                   const std::array<Size, 4>& radien);
    PathGeometry& Fertig();

private:
    template <typename T, typename... Args>
    friend Ref<T> Tervan::Neu(Args&&...);
    PathGeometry(const PathGeometry& vorlage, std::vector<Point> punkte);
    PathGeometry(std::span<const PathVerb> festeVerben, size_t punkte, Media::FillRule regel);
    Point* Schreibbar(int teilfigur, size_t punkte);

    std::vector<PathVerb> eigeneVerben_;
    std::span<const PathVerb> verben_;
    std::vector<Point> punkte_;
    Rect grenzen_;
    Media::FillRule regel_;
    bool puffer_ = false;
    Spaetwert<Rect> engeGrenzen_;
};

} // namespace Tervan::UI::Media
