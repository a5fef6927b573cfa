/*
 * Draws `glyf` entries as moves, lines and quadratic curves, or gathers their mapped points. A
 * composite glyph is resolved into components, and each is chained with its parent's placement
 * until a simple glyph is reached. ResolveComponents and SammlePunkte call each other, since a
 * component placed by points needs the points before it. A request shares one supply of steps and
 * one SimpleGlyph, which each Read overwrites, so its points must be used before the next Read.
 */
#include "global/fonts/GlyfOutlines.h"

#include <algorithm>

namespace Tervan::Global::Fonts {

namespace {

constexpr size_t HoechstensPunkte = 20000;
// The requested glyph has depth 0, so depth 10 is still followed and 11 is not. This ends a glyph
// that contains itself.
constexpr int HoechsteTiefe = 10;
/// For one request: points, and ten thousand components. The richest emblems have a tenth of that.
constexpr size_t Schritte = 50'000;
constexpr size_t SchritteJeKomponente = 5;

} // namespace

bool GlyfOutlines::Feed(int glyphe, IGlyphOutlineSink& ziel) const {
    Arbeitsvorrat vorrat(Schritte);
    Anfrage anfrage{.Vorrat = vorrat};
    return FeedGlyf({.GlyphId = glyphe}, 0, ziel, anfrage);
}

std::vector<GlyfComponent> GlyfOutlines::ResolveComposite(int glyphe) const {
    Arbeitsvorrat vorrat(Schritte);
    Anfrage anfrage{.Vorrat = vorrat};
    auto glyf = glyphen_.Locate(glyphe);
    return glyf && IsComposite(*glyf) ? ResolveComponents(*glyf, 0, anfrage) : std::vector<GlyfComponent>();
}

std::vector<GlyfOutlines::Punkt> GlyfOutlines::Points(int glyphe, Arbeitsvorrat& vorrat) const {
    std::vector<Punkt> punkte;
    // With 30,000 steps left for many glyphs, this one may use 30,000, not 50,000. Only what it
    // used is taken from `vorrat` below.
    size_t anteil = std::min(Schritte, vorrat.Rest());
    Arbeitsvorrat eigener(anteil);
    Anfrage anfrage{.Vorrat = eigener};
    SammlePunkte({.GlyphId = glyphe}, 0, anfrage, punkte);
    vorrat.Nimm(anteil - eigener.Rest());
    return punkte;
}

bool GlyfOutlines::FeedGlyf(const GlyfComponent& lage, int tiefe, IGlyphOutlineSink& ziel,
                            Anfrage& anfrage) const {
    auto glyf = glyphen_.Locate(lage.GlyphId);
    if (tiefe > HoechsteTiefe || !glyf)
        return false;
    if (!IsComposite(*glyf)) {
        if (!anfrage.Glyphe.Read(*glyf, HoechstensPunkte))
            return false;
        anfrage.Vorrat.Nimm(anfrage.Glyphe.Points.size());
        return FeedSimpleGlyf(lage, ziel, anfrage.Glyphe);
    }
    // One component with an outline is enough. `|=` still visits the others, so an unreadable one
    // does not keep its neighbours from being drawn.
    bool gezeichnet = false;
    for (auto& teil : ResolveComponents(*glyf, tiefe, anfrage))
        gezeichnet |= FeedGlyf(Verkettet(lage, teil), tiefe + 1, ziel, anfrage);
    return gezeichnet;
}

// Simple glyphs -------------------------------------------------------------------

bool GlyfOutlines::FeedSimpleGlyf(const GlyfComponent& lage, IGlyphOutlineSink& ziel,
                                  const SimpleGlyph& glyphe) const {
    std::span<const GlyfPoint> punkte = glyphe.Points;
    size_t anfang = 0;
    for (size_t letzter : glyphe.EndPoints) {
        // End points {3, 7} of eight points give points 0 to 3 and 4 to 7. A number that goes back
        // or lies past the points ends the walk. What passes here has at least one point, as
        // FeedContour needs.
        if (letzter < anfang || letzter >= punkte.size())
            break;
        FeedContour(punkte.subspan(anfang, letzter + 1 - anfang), lage, ziel);
        anfang = letzter + 1;
    }
    return anfang > 0;
}

void GlyfOutlines::FeedContour(std::span<const GlyfPoint> kontur, const GlyfComponent& lage,
                               IGlyphOutlineSink& ziel) {
    auto ort = [&](const GlyfPoint& punkt) { return Abgebildet(lage, punkt.X, punkt.Y); };
    auto mitte = [](Punkt a, Punkt b) { return Punkt{(a.X + b.X) / 2, (a.Y + b.Y) / 2}; };

    // The contour is walked as a ring from its first point on the curve. With none, it begins
    // halfway between its first and last point: (0, 0) and (0, 10) give (0, 5).
    auto erster = std::find_if(kontur.begin(), kontur.end(), [](auto& punkt) { return punkt.OnCurve(); });
    bool nurSteuerpunkte = erster == kontur.end();
    Punkt start = nurSteuerpunkte ? mitte(ort(kontur.front()), ort(kontur.back())) : ort(*erster);
    ziel.MoveTo(start.X, start.Y);

    std::optional<Punkt> steuer;
    auto weiter = [&](Punkt punkt) {
        if (steuer)
            ziel.QuadraticTo(steuer->X, steuer->Y, punkt.X, punkt.Y);
        else
            ziel.LineTo(punkt.X, punkt.Y);
        steuer.reset();
    };
    auto gehe = [&](const GlyfPoint& punkt) {
        Punkt hier = ort(punkt);
        if (punkt.OnCurve())
            return weiter(hier);
        // Two control points in a row imply a point on the curve halfway between them.
        if (steuer)
            weiter(mitte(*steuer, hier));
        steuer = hier;
    };
    // Without a point on the curve `erster` is the end and must not be advanced; the step after
    // this one then walks the whole contour.
    if (!nurSteuerpunkte)
        std::for_each(erster + 1, kontur.end(), gehe);
    std::for_each(kontur.begin(), erster, gehe);
    weiter(start);
}

// Composite glyphs ------------------------------------------------------------------

GlyfOutlines::Punkt GlyfOutlines::Abgebildet(const GlyfComponent& lage, double x, double y) {
    return {x * lage.XX + y * lage.YX + lage.Dx, x * lage.XY + y * lage.YY + lage.Dy};
}

GlyfComponent GlyfOutlines::Verkettet(const GlyfComponent& aussen, const GlyfComponent& innen) {
    // The inner placement applies first, then the outer. An inner Dx of 10 under an outer scale of
    // 2 and Dx of 100 gives 10·2 + 100 = 120.
    Punkt versatz = Abgebildet(aussen, innen.Dx, innen.Dy);
    return {
        .GlyphId = innen.GlyphId,
        .XX = innen.XX * aussen.XX + innen.XY * aussen.YX,
        .XY = innen.XX * aussen.XY + innen.XY * aussen.YY,
        .YX = innen.YX * aussen.XX + innen.YY * aussen.YX,
        .YY = innen.YX * aussen.XY + innen.YY * aussen.YY,
        .Dx = versatz.X,
        .Dy = versatz.Y,
    };
}

// Resolves one level, in the glyph's own coordinates. An offset is taken as it stands, not scaled
// by the component's matrix. If the glyph is cut off, the components before that point are kept.
std::vector<GlyfComponent> GlyfOutlines::ResolveComponents(std::span<const uint8_t> glyf, int tiefe,
                                                           Anfrage& anfrage) const {
    std::vector<GlyfComponent> teile;
    // Gathered from the first component on that is placed by points.
    std::optional<std::vector<Punkt>> punkte;
    for (CompositeReader leser(glyf); leser.Next();) {
        anfrage.Vorrat.Nimm(SchritteJeKomponente);
        GlyfComponent teil{leser.GlyphId, leser.XX, leser.XY, leser.YX, leser.YY};
        if (leser.Flags & CompositeReader::ArgsAreXY) {
            teil.Dx = leser.Arg1;
            teil.Dy = leser.Arg2;
        } else if (!punkte) {
            // Point numbers run through all earlier components, so their points are caught up on
            // here. A glyph placed by offsets alone is spared this work.
            punkte.emplace();
            for (auto& frueher : teile)
                SammlePunkte(frueher, tiefe + 1, anfrage, *punkte);
        }
        if (punkte) {
            size_t bisher = punkte->size();
            SammlePunkte(teil, tiefe + 1, anfrage, *punkte);
            // Arg1 numbers a point of the glyph so far, Arg2 one of the new component, whose
            // points begin at `bisher`. If they lie at (110, 20) and (0, 0), the component moves
            // by (110, 20). If either number is too high, the offset stays 0.
            size_t hier = static_cast<size_t>(leser.Arg1);
            size_t dort = bisher + static_cast<size_t>(leser.Arg2);
            if (!(leser.Flags & CompositeReader::ArgsAreXY) && hier < bisher && dort < punkte->size()) {
                teil.Dx = (*punkte)[hier].X - (*punkte)[dort].X;
                teil.Dy = (*punkte)[hier].Y - (*punkte)[dort].Y;
                // Later components may refer to these points, so they must move along with the
                // component.
                for (size_t i = bisher; i < punkte->size(); i++) {
                    (*punkte)[i].X += teil.Dx;
                    (*punkte)[i].Y += teil.Dy;
                }
            }
        }
        teile.push_back(teil);
    }
    return teile;
}

void GlyfOutlines::SammlePunkte(const GlyfComponent& lage, int tiefe, Anfrage& anfrage,
                                std::vector<Punkt>& punkte) const {
    auto glyf = glyphen_.Locate(lage.GlyphId);
    if (tiefe > HoechsteTiefe || !glyf)
        return;
    if (IsComposite(*glyf)) {
        for (auto& teil : ResolveComponents(*glyf, tiefe, anfrage))
            SammlePunkte(Verkettet(lage, teil), tiefe + 1, anfrage, punkte);
        return;
    }
    if (!anfrage.Glyphe.Read(*glyf, HoechstensPunkte))
        return;
    anfrage.Vorrat.Nimm(anfrage.Glyphe.Points.size());
    for (auto& punkt : anfrage.Glyphe.Points)
        punkte.push_back(Abgebildet(lage, punkt.X, punkt.Y));
}

} // namespace Tervan::Global::Fonts
