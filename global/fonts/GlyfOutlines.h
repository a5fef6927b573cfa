#pragma once

#include "global/fonts/Arbeitsvorrat.h"
#include "global/fonts/GlyfData.h"
#include "global/fonts/GlyphOutlineSink.h"

namespace Tervan::Global::Fonts {

/// A point (x, y) of a component lies in the composite glyph at
/// (x·XX + y·YX + Dx, x·XY + y·YY + Dy).
struct GlyfComponent {
    int GlyphId = 0;
    double XX = 1, XY = 0, YX = 0, YY = 1, Dx = 0, Dy = 0;
};

/// Draws the glyphs of the `glyf` table.
class GlyfOutlines {
public:
    explicit GlyfOutlines(const GlyfTables& glyphen) : glyphen_(glyphen) {}

    /// False for a glyph without outline. A glyph that costs more than any sound one
    /// raises an InvalidDataException.
    bool Feed(int glyphe, IGlyphOutlineSink& ziel) const;
    /// None for a glyph that is not composite.
    std::vector<GlyfComponent> ResolveComposite(int glyphe) const;
    struct Punkt {
        double X = 0, Y = 0;
    };
    /// All points of the glyph, control points too. `vorrat` is for many glyphs; none
    /// may take more of it than a sound one.
    std::vector<Punkt> Points(int glyphe, Arbeitsvorrat& vorrat) const;

private:
    /// What one request carries along on its way through the components.
    struct Anfrage {
        Arbeitsvorrat& Vorrat;
        SimpleGlyph Glyphe;
    };

    static Punkt Abgebildet(const GlyfComponent& lage, double x, double y);
    static GlyfComponent Verkettet(const GlyfComponent& aussen, const GlyfComponent& innen);
    static void FeedContour(std::span<const GlyfPoint> kontur, const GlyfComponent& lage,
                            IGlyphOutlineSink& ziel);

    bool FeedGlyf(const GlyfComponent& lage, int tiefe, IGlyphOutlineSink& ziel, Anfrage& anfrage) const;
    bool FeedSimpleGlyf(const GlyfComponent& lage, IGlyphOutlineSink& ziel, const SimpleGlyph& glyphe) const;
    std::vector<GlyfComponent> ResolveComponents(std::span<const uint8_t> glyf, int tiefe,
                                                 Anfrage& anfrage) const;
    /// Appends the points that the component brings into the composite glyph.
    void SammlePunkte(const GlyfComponent& lage, int tiefe, Anfrage& anfrage,
                      std::vector<Punkt>& punkte) const;

    GlyfTables glyphen_;
};

} // namespace Tervan::Global::Fonts
