#pragma once

#include "ui/media/BitmapScalingMode.h"
#include "ui/media/BlendMode.h"
#include "ui/media/PathGeometry.h"

namespace Tervan::UI::Media {

class Brush;
class DrawingList;
class GlyphRun;
class ImageSource;
class Pen;

enum class OpacityMaskKind : uint8_t { Alpha, Luminosity };

/// A drawing whose alpha or luminance says how much of a group is seen.
struct OpacityMask {
    Ref<DrawingList> Drawing;
    OpacityMaskKind Kind = OpacityMaskKind::Alpha;
    bool operator==(const OpacityMask&) const = default;
};

/// In brackets the members that say what to draw.
enum class DrawingCommandKind : uint8_t {
    DrawGeometry,    // (Geometry; Brush, Pen or both)
    PushTransform,   // (Transform) applies before the outer ones
    PushClip,        // (Geometry)
    PushOpacity,     // (Opacity) from 0 to 1
    Pop,             // ends the innermost push
    DrawGlyphRun,    // (GlyphRun, Brush)
    DrawImage,       // (Image, Scaling, Geometry: its rectangle, Transform: the unit square onto it)
    PushBlendMode,   // (Blend)
    PushOpacityMask, // (Mask)
};

/// One step of a recording. It holds what it draws; members that its kind does
/// not use keep their defaults.
struct DrawingCommand {
    DrawingCommandKind Kind = DrawingCommandKind::Pop;
    BitmapScalingMode Scaling = BitmapScalingMode::Unspecified;
    BlendMode Blend = BlendMode::Normal;
    Ref<PathGeometry> Geometry;
    Ref<Media::Brush> Brush;
    Ref<Media::Pen> Pen;
    Ref<Media::GlyphRun> GlyphRun;
    Ref<ImageSource> Image;
    OpacityMask Mask;
    double Opacity = 1;
    Matrix Transform;
    bool operator==(const DrawingCommand&) const = default;
};

/// A recording, made by a DrawingContext. Every push in it has its pop.
///
/// Most are snapshots that never change. An element that draws itself again and
/// again keeps reusable ones: recorded over, they allocate nothing new, because
/// their simple shapes are rewritten in place. Other recordings into which a
/// reusable list was drawn share these shapes; so record over it only when they
/// are no longer needed.
class DrawingList final : public Objekt {
    TERVAN_KLASSE(DrawingList, Objekt, u"Tervan.UI.Media")

public:
    static Ref<DrawingList> CreateReusable();
    /// The shared list of those who draw nothing.
    static const Ref<DrawingList>& LeereListe();

    std::span<const DrawingCommand> Commands() const { return befehle_; }

private:
    friend class DrawingContext;
    void Beginne();
    /// The next simple shape, to be rewritten: that of the last recording where the form is the same.
    PathGeometry& EigeneGeometrie(PathGeometry::Form form);
    /// Makes a snapshot of the recording: what others rewrite in place is copied.
    void Versiegle();

    std::vector<DrawingCommand> befehle_;
    std::vector<Ref<PathGeometry>> vorrat_;
    size_t naechste_ = 0;
    bool wiederverwendbar_ = false;
};

} // namespace Tervan::UI::Media
