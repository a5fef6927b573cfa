#pragma once

#include "ui/media/DrawingList.h"

namespace Tervan::UI::Media {

/// Records what is drawn. Pushes nest: each applies to everything until its Pop.
///
///     zeichnung.PushOpacity(0.5);
///     zeichnung.DrawRectangle(pinsel, nullptr, {0, 0, 10, 10});
///     zeichnung.Pop();
///
/// Where there is nothing to paint with or nothing to paint, nothing is recorded.
class DrawingContext {
public:
    DrawingContext() = default;
    DrawingContext(const DrawingContext&) = delete;
    DrawingContext& operator=(const DrawingContext&) = delete;

    void DrawRectangle(Ref<Brush> brush, Ref<Pen> pen, const Rect& flaeche);
    void DrawRoundedRectangle(Ref<Brush> brush, Ref<Pen> pen, const Rect& flaeche, double radiusX,
                              double radiusY);
    void DrawEllipse(Ref<Brush> brush, Ref<Pen> pen, Point mitte, double radiusX, double radiusY);
    void DrawLine(Ref<Pen> pen, Point von, Point bis);
    void DrawGeometry(Ref<Brush> brush, Ref<Pen> pen, Ref<PathGeometry> geometry);
    void DrawGlyphRun(Ref<Brush> brush, Ref<GlyphRun> glyphRun);
    /// Keeps pictures upright where the drawing is mirrored.
    void DrawImage(Ref<ImageSource> imageSource, const Rect& flaeche,
                   BitmapScalingMode scalingMode = BitmapScalingMode::Unspecified);
    /// Copies the commands of another recording.
    void DrawDrawing(const DrawingList& drawing);

    void PushTransform(const Matrix& transform);
    void PushClip(Ref<PathGeometry> clip);
    void PushClip(const Rect& clip);
    void PushOpacity(double opacity);
    void PushBlendMode(BlendMode mode);
    void PushOpacityMask(OpacityMask mask);
    void Pop();

    /// Whether what is drawn now appears mirrored on the screen.
    bool IstGespiegelt() const { return grundGespiegelt_ != (spiegelungen_.size() % 2 != 0); }

    // The recording as a whole.

    /// Records over a reusable list. Without it, the first command begins a new snapshot.
    /// `gespiegelt` says how the place looks where the list will be drawn.
    void Open(Ref<DrawingList> reusable, bool gespiegelt = false);
    Ref<DrawingList> Close();

private:
    DrawingList& Liste();
    void SichereRaum(size_t anzahl);
    DrawingCommand& Fuege(DrawingCommandKind art);
    DrawingCommand& Lege(DrawingCommandKind art);
    PathGeometry& Eigene(PathGeometry::Form form);
    Ref<PathGeometry> Rechteck(const Rect& flaeche);

    Ref<DrawingList> liste_;
    bool grundGespiegelt_ = false;
    uint32_t tiefe_ = 0;
    std::vector<uint32_t> spiegelungen_; // the depths of the transforms that mirror
};

} // namespace Tervan::UI::Media
