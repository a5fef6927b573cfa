#pragma once

#include "basis/objekte/Ableitungen.h"
#include "ui/media/Color.h"
#include "ui/media/Rect.h"

namespace Tervan::UI::Media {

/// What an area is painted with. Brushes never change and may be shared by
/// anybody, on any thread; the one exception is noted at SolidColorBrush.
class Brush : public Objekt {
    TERVAN_KLASSE(Brush, Objekt, u"Tervan.UI.Media")

protected:
    Brush() = default;
};

class SolidColorBrush final : public Brush {
    TERVAN_KLASSE(SolidColorBrush, Brush, u"Tervan.UI.Media")

public:
    explicit SolidColorBrush(Media::Color farbe) : farbe_(farbe) {}
    Media::Color Color() const { return farbe_; }

    /// For animations alone: a brush whose colour is rewritten from frame to frame. Recordings that
    /// outlive the frame keep a copy of it.
    static Ref<SolidColorBrush> Veraenderlicher(Media::Color farbe);
    bool Veraenderlich() const { return veraenderlich_; }
    /// Fails for all other brushes.
    void SetColor(Media::Color farbe);

private:
    Media::Color farbe_;
    bool veraenderlich_ = false;
};

struct GradientStop {
    double Offset = 0;
    Media::Color Color;
    TERVAN_VERBUND(GradientStop, Offset, Color)
};

/// Whether a gradient goes on before its position 0 and after its position 1;
/// where it does not, nothing is painted.
struct Verlaufsenden {
    bool ErweiterungAnfang = true, ErweiterungEnde = true;
};

class GradientBrush : public Brush {
    TERVAN_KLASSE(GradientBrush, Brush, u"Tervan.UI.Media")

public:
    /// Sorted by offset; equal offsets keep their order.
    std::span<const GradientStop> Stops() const { return stops_; }
    bool ErweiterungAnfang() const { return enden_.ErweiterungAnfang; }
    bool ErweiterungEnde() const { return enden_.ErweiterungEnde; }

    /// The colour at position t, whatever the ends say.
    Media::Color ColorAt(double t) const;

    /// What drawing makes of the brush once, such as a table of colours.
    template <typename T>
    const T& Abgeleitet() const {
        return ableitungen_.Hole<T>(*this);
    }

protected:
    GradientBrush(std::vector<GradientStop> stops, Verlaufsenden enden);

private:
    std::vector<GradientStop> stops_;
    Verlaufsenden enden_;
    Ableitungen ableitungen_;
};

/// Position 0 lies at the start point, 1 at the end point.
class LinearGradientBrush final : public GradientBrush {
    TERVAN_KLASSE(LinearGradientBrush, GradientBrush, u"Tervan.UI.Media")

public:
    LinearGradientBrush(std::vector<GradientStop> stops, Point startPoint, Point endPoint,
                        Verlaufsenden enden = {})
        : GradientBrush(std::move(stops), enden), startPoint_(startPoint), endPoint_(endPoint) {}

    Point StartPoint() const { return startPoint_; }
    Point EndPoint() const { return endPoint_; }

private:
    Point startPoint_, endPoint_;
};

/// Position 0 lies on a circle around the origin, 1 on the ellipse around the center.
class RadialGradientBrush final : public GradientBrush {
    TERVAN_KLASSE(RadialGradientBrush, GradientBrush, u"Tervan.UI.Media")

public:
    /// Without an origin of its own, the gradient begins at the center.
    RadialGradientBrush(std::vector<GradientStop> stops, Point center, double radiusX, double radiusY,
                        std::optional<Point> gradientOrigin = {}, double anfangsradius = 0,
                        Verlaufsenden enden = {})
        : GradientBrush(std::move(stops), enden), center_(center),
          gradientOrigin_(gradientOrigin.value_or(center)), radiusX_(radiusX), radiusY_(radiusY),
          anfangsradius_(anfangsradius) {}

    Point Center() const { return center_; }
    double RadiusX() const { return radiusX_; }
    double RadiusY() const { return radiusY_; }
    Point GradientOrigin() const { return gradientOrigin_; }
    /// Of the circle at position 0, as a fraction of the radii.
    double Anfangsradius() const { return anfangsradius_; }

private:
    Point center_, gradientOrigin_;
    double radiusX_, radiusY_, anfangsradius_;
};

struct MeshTriangle {
    Point A;
    Color ColorA;
    Point B;
    Color ColorB;
    Point C;
    Color ColorC;
    TERVAN_VERBUND(MeshTriangle, A, ColorA, B, ColorB, C, ColorC)
};

/// Triangles that blend the colours of their corners.
class MeshGradientBrush final : public Brush {
    TERVAN_KLASSE(MeshGradientBrush, Brush, u"Tervan.UI.Media")

public:
    explicit MeshGradientBrush(std::vector<MeshTriangle> triangles) : triangles_(std::move(triangles)) {}
    std::span<const MeshTriangle> Triangles() const { return triangles_; }

    template <typename T>
    const T& Abgeleitet() const {
        return ableitungen_.Hole<T>(*this);
    }

private:
    std::vector<MeshTriangle> triangles_;
    Ableitungen ableitungen_;
};

} // namespace Tervan::UI::Media
