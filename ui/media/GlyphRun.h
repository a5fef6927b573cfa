#pragma once

#include "basis/objekte/Spaetwert.h"
#include "ui/media/Rect.h"

#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace Tervan::UI::Media {

struct Farbbild;
struct Farbebene;
class PathGeometry;

/// A font face as drawing sees it. What it hands out lives as long as the face.
class IGlyphTypeface : public Objekt {
    TERVAN_KLASSE(IGlyphTypeface, Objekt, u"Tervan.UI.Media")

public:
    /// Font units in the em square.
    virtual int32_t UnitsPerEm() const { return 1000; }
    /// In font units, y pointing up; null when the glyph has no outline.
    virtual const PathGeometry* TryGetGlyphOutline(int32_t glyph) = 0;
    /// The layers of a coloured glyph, from the lowest up; null when it has none.
    virtual const std::vector<Farbebene>* TryGetFarbebenen(int32_t) { return nullptr; }
    /// The glyph's picture for a size in pixels; null when it has none.
    virtual const Farbbild* TryGetFarbbild(int32_t, double) { return nullptr; }
    /// Whether frames are made of the glyph: it has to meet others.
    virtual bool IstRahmen(int32_t) const { return false; }
};

/// What glyphs say, for those who draw text that can be searched and copied.
struct Wortlaut {
    std::u16string Text;
    bool RechtsNachLinks = false;
};

/// Glyphs of one face and one size, each with its place relative to the origin.
/// Never changes, unless it was made to be refilled.
class GlyphRun final : public Objekt {
    TERVAN_KLASSE(GlyphRun, Objekt, u"Tervan.UI.Media")

public:
    GlyphRun(Ref<IGlyphTypeface> typeface, double emSize, Point origin, std::span<const int32_t> glyphIds,
             std::span<const Point> positions, Wortlaut wortlaut = {});
    /// An empty run to be refilled with Setze, without allocating up to this many glyphs.
    explicit GlyphRun(size_t kapazitaet);
    void Setze(Ref<IGlyphTypeface> typeface, double emSize, Point origin, std::span<const int32_t> glyphIds,
               std::span<const Point> positions);

    const Ref<IGlyphTypeface>& Typeface() const { return typeface_; }
    double EmSize() const { return emSize_; }
    Point Origin() const { return origin_; }
    std::span<const int32_t> GlyphIds() const { return glyphen_; }
    std::span<const Point> Positions() const { return positionen_; }
    size_t Count() const { return glyphen_.size(); }
    /// Empty where nobody has told.
    const Wortlaut& Sagt() const { return wortlaut_; }
    /// Around all that the outlines cover, or nothing when there are coloured glyphs, which may cover more.
    /// Found once; cheap to ask again.
    std::optional<Rect> Grenzen() const;
    /// Calls `f(from, to)` for ranges of glyphs, in their order. All that reach into the area are among them;
    /// long runs leave out most others.
    template <typename F>
    void FuerSichtbare(const Rect& flaeche, F&& f) const {
        if (Count() <= Abschnitt)
            return f(0, Count());
        auto abschnitte = Abschnitte();
        for (size_t i = 0; i < abschnitte->size(); i++)
            if (const auto& grenzen = (*abschnitte)[i]; !grenzen || IstBeruehrt(*grenzen, flaeche))
                f(i * Abschnitt, std::min((i + 1) * Abschnitt, Count()));
    }

    /// The face of runs that are still empty: it draws nothing.
    static const Ref<IGlyphTypeface>& OhneUmrisse();

private:
    static constexpr size_t Abschnitt = 256;
    using Teilgrenzen = std::vector<std::optional<Rect>>;

    static bool IstBeruehrt(const Rect& a, const Rect& b) {
        return !a.IsEmpty() &&
               !(a.X > b.Right() || b.X > a.Right() || a.Y > b.Bottom() || b.Y > a.Bottom()); // NaN: touched
    }
    std::shared_ptr<const Teilgrenzen> Abschnitte() const;
    std::optional<Rect> BerechneGrenzen(size_t von, size_t bis) const;
    void Uebernimm(Ref<IGlyphTypeface> typeface, double emSize, Point origin,
                   std::span<const int32_t> glyphIds, std::span<const Point> positions);

    Ref<IGlyphTypeface> typeface_;
    double emSize_ = 1;
    Point origin_;
    std::vector<int32_t> glyphen_;
    std::vector<Point> positionen_;
    Wortlaut wortlaut_;
    Spaetwert<std::optional<Rect>> grenzen_;
    Spaetwert<std::shared_ptr<const Teilgrenzen>> abschnitte_; // of long runs
    bool wiederverwendbar_ = false;
};

} // namespace Tervan::UI::Media
