/*
 * Moves finished polygons into place and recognises the simple shapes among them. The contours
 * share one flat list of points, each being a start and a length in it, so moving the points moves
 * the contours too. The tests for a rectangle and for a frame rest on the same exact comparison of
 * corners. RichteBalkenAus expects that SindBalken has said yes for the same points, because it
 * divides by the height of each contour.
 */
#include "ui/media/raster/Konturen.h"

#include "ui/media/raster/Rundung.h"

namespace Tervan::UI::Raster {

void Konturen::Transformiere(const Media::Matrix& matrix) {
    // Held within ±1e9 while still double, a coordinate can later be rounded to int32_t, as in
    // Grenzen, without passing the limit of about 2.147e9.
    constexpr double WeitesterOrt = 1e9;
    auto fassbar = [](double x) { return static_cast<float>(Begrenze(x, -WeitesterOrt, WeitesterOrt)); };
    for (Punkt& punkt : punkte_) {
        const Media::Point p = matrix.Transform({punkt.X, punkt.Y});
        punkt = {fassbar(p.X), fassbar(p.Y)};
    }
}

PixelRechteck Konturen::Grenzen() const {
    if (punkte_.empty())
        return {};
    Punkt min = punkte_[0], max = min;
    for (Punkt p : punkte_) {
        min = {std::min(min.X, p.X), std::min(min.Y, p.Y)};
        max = {std::max(max.X, p.X), std::max(max.Y, p.Y)};
    }
    // Left and top are rounded down, right and bottom up, so a pixel that is merely touched
    // counts: points from 1.2 to 3.1 give columns 1 to 3. A vertical line at exactly 2 gives equal
    // edges and so the empty rectangle.
    return PixelRechteck::AusKanten(Abgerundet(min.X), Abgerundet(min.Y), Aufgerundet(max.X),
                                    Aufgerundet(max.Y));
}

namespace {

std::optional<Konturen::Ecken> RechteckAus(std::span<const Konturen::Punkt> punkte) {
    if (punkte.size() != 4)
        return {};
    const Konturen::Punkt &a = punkte[0], &b = punkte[1], &c = punkte[2], &d = punkte[3];
    // The first edge may be vertical or horizontal, and the points may run either way round. In
    // both cases a and c are opposite corners, which is why they suffice for the result.
    bool aufrecht = (a.X == b.X && b.Y == c.Y && c.X == d.X && d.Y == a.Y) ||
                    (a.Y == b.Y && b.X == c.X && c.Y == d.Y && d.X == a.X);
    if (!aufrecht)
        return {};
    return Konturen::Ecken{{std::min(a.X, c.X), std::min(a.Y, c.Y)},
                           {std::max(a.X, c.X), std::max(a.Y, c.Y)}};
}

bool Rechtsherum(std::span<const Konturen::Punkt> p) {
    // The cross product of the first two edges. With y growing downwards, (0,0), (4,0), (4,2)
    // gives 8 > 0, which is clockwise. In a rectangle one corner speaks for the others.
    return (p[1].X - p[0].X) * (p[2].Y - p[1].Y) > (p[1].Y - p[0].Y) * (p[2].X - p[1].X);
}

} // namespace

std::optional<Konturen::Ecken> Konturen::AlsRechteck() const {
    return teile_.size() == 1 ? RechteckAus(punkte_) : std::nullopt;
}

std::optional<std::pair<Konturen::Ecken, Konturen::Ecken>> Konturen::AlsRahmen(Media::FillRule regel) const {
    if (teile_.size() != 2 || punkte_.size() != 8)
        return {};
    const auto eines = Punkte(teile_[0]), anderes = Punkte(teile_[1]);
    auto aussen = RechteckAus(eines), innen = RechteckAus(anderes);
    // Under Nonzero, two contours of the same direction add up to a winding of 2 inside, which
    // would fill the hole. With the other rule the direction doesn't matter.
    if (!aussen || !innen ||
        (regel == Media::FillRule::Nonzero && Rechtsherum(eines) == Rechtsherum(anderes)))
        return {};
    if (innen->first.X < aussen->first.X)
        std::swap(innen, aussen);
    const auto& [von, bis] = *innen;
    if (von.X < aussen->first.X || von.Y < aussen->first.Y || bis.X > aussen->second.X ||
        bis.Y > aussen->second.Y)
        return {};
    return std::pair(*aussen, *innen);
}

bool Konturen::SindRechteck(const PixelRechteck& r) const {
    auto ecken = AlsRechteck();
    return ecken && ecken->first == Punkt{static_cast<float>(r.X), static_cast<float>(r.Y)} &&
           ecken->second == Punkt{static_cast<float>(r.Rechts()), static_cast<float>(r.Unten())};
}

// Bars ------------------------------------------------------------------------------------------

std::pair<float, float> Konturen::Hoehen(const Kontur& teil) const {
    // Needs at least one point, as minmax has no result for an empty range; BeendeKontur makes no
    // empty contour.
    const auto [oben, unten] = std::ranges::minmax(Punkte(teil), {}, &Punkt::Y);
    return {oben.Y, unten.Y};
}

/// Flat, with a straight upper and lower edge; the ends may lean, as in italics, or be round.
bool Konturen::IstBalken(const Kontur& teil) const {
    constexpr float ungenau = 0.01f, flach = 1.5f;
    const auto [oben, unten] = Hoehen(teil);
    const auto [links, rechts] = std::ranges::minmax(Punkte(teil), {}, &Punkt::X);
    // How far in from either end a point may lie between the two edges: for a bar of 80 by 4 that
    // is min(4, 10) = 4 pixels.
    const float breite = rechts.X - links.X, hoehe = unten - oben, ende = std::min(hoehe, breite / 8);
    return teil.Laenge >= 4 && hoehe > 0 && breite >= flach * hoehe &&
           std::ranges::all_of(Punkte(teil), [&, l = links.X, r = rechts.X, o = oben, u = unten](Punkt p) {
               return p.Y - o < ungenau || u - p.Y < ungenau || std::min(p.X - l, r - p.X) <= ende;
           });
}

bool Konturen::SindBalken() const {
    return std::ranges::all_of(teile_, [&](const Kontur& teil) { return IstBalken(teil); });
}

void Konturen::RichteBalkenAus() {
    if (teile_.empty())
        return;
    auto zeilenVon = [](auto hoehen) { return std::max(1.0f, std::round(hoehen.second - hoehen.first)); };
    auto mitteVon = [](auto hoehen) { return (hoehen.first + hoehen.second) / 2; };
    // The others keep their distance to the one in the middle.
    const auto [hoch, tief] = std::ranges::minmax(punkte_, {}, &Punkt::Y);
    const auto mittlerer =
        Hoehen(*std::ranges::min_element(teile_, {}, [&, m = (hoch.Y + tief.Y) / 2](auto& teil) {
            return std::abs(mitteVon(Hoehen(teil)) - m);
        }));
    // A bar from 2.3 to 3.9 gets two rows; its centre 3.1 less 1 plus 0.5 is 2.6, so it starts at
    // row 2.
    const float fest = std::floor(mitteVon(mittlerer) - zeilenVon(mittlerer) / 2 + 0.5f);
    for (const Kontur& teil : teile_) {
        const auto [oben, unten] = Hoehen(teil);
        const float zeilen = zeilenVon(std::pair(oben, unten));
        // Distances count from the unrounded top of the middle bar. Without the factor, a gap of
        // 2.5 that comes out as 2.4999 would round to 2 on one side and to 3 on the other.
        const float anfang = fest + std::round((oben - mittlerer.first) * 1.001f); // halves the same way
        for (Punkt& p : std::span(punkte_).subspan(teil.Start, teil.Laenge))
            p.Y = anfang + (p.Y - oben) / (unten - oben) * zeilen;
    }
}

} // namespace Tervan::UI::Raster
