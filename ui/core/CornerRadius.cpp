/*
 * Turns four corner radii and a box into outlines. Radii are first cleaned and shrunk by one
 * common factor until they fit the box; from then on each corner is an ellipse, because a border
 * may take different amounts from its width and height. Flaeche and FuelleRing send these ellipses
 * through Berechne, which fits them to their own rectangle, and Setze, which writes the figure.
 * The functions keep no state of their own.
 */
#include "ui/core/CornerRadius.h"

namespace Tervan::UI {

using Media::Rect;
using Media::Size;

namespace {

// A border as thick as the radius or thicker leaves a sharp corner: radius 8 less 10 gives 0, not
// -2.
double Rest(double radius, double dicke) { return std::max(0.0, radius - dicke); }

Thickness Saubere(const Thickness& t) {
    return {AlsLaenge(t.Left), AlsLaenge(t.Top), AlsLaenge(t.Right), AlsLaenge(t.Bottom)};
}

/// Makes all corners smaller by the same factor until neighbours no longer overlap.
void PasseEin(CornerRadius::EckenEllipsen& ecken, double breite, double hoehe) {
    auto& [tl, tr, br, bl] = ecken;
    // Two radii of 10 and 30 on a side of 20 give 0.5. Radii that just fit give 1, and so do two
    // zero radii on a side of length zero, which avoids 0 / 0.
    auto faktor = [](double platz, double a, double b) { return a + b > platz ? platz / (a + b) : 1; };
    const double f = std::min({faktor(breite, tl.Width, tr.Width), faktor(breite, bl.Width, br.Width),
                               faktor(hoehe, tl.Height, bl.Height), faktor(hoehe, tr.Height, br.Height)});
    for (Size& ecke : ecken)
        ecke = {ecke.Width * f, ecke.Height * f};
}

} // namespace

bool CornerRadius::IstGueltig() const {
    return IstLaenge(TopLeft) && IstLaenge(TopRight) && IstLaenge(BottomRight) && IstLaenge(BottomLeft);
}

std::u16string CornerRadius::ToString() const {
    const std::u16string texte[] = {WertText(TopLeft),    WertText(TopRight),     WertText(BottomRight),
                                    WertText(BottomLeft), WertText(IstGueltig()), WertText(IstEckig())};
    return VerbundText(Typname, u"TopLeft, TopRight, BottomRight, BottomLeft, IstGueltig, IstEckig", texte);
}

auto CornerRadius::Ellipsen(const CornerRadius& r) -> EckenEllipsen {
    return {{{r.TopLeft, r.TopLeft},
             {r.TopRight, r.TopRight},
             {r.BottomRight, r.BottomRight},
             {r.BottomLeft, r.BottomLeft}}};
}

CornerRadius CornerRadius::Aussen(const Rect& r) const {
    // Cleaning comes before fitting: an infinite radius would make the factor 0, and infinity
    // times 0 is not a number.
    auto ecken =
        Ellipsen({AlsLaenge(TopLeft), AlsLaenge(TopRight), AlsLaenge(BottomRight), AlsLaenge(BottomLeft)});
    PasseEin(ecken, AlsLaenge(r.Width), AlsLaenge(r.Height));
    // The width speaks for both axes, since they start equal and are scaled by the same factor.
    return {ecken[0].Width, ecken[1].Width, ecken[2].Width, ecken[3].Width};
}

auto CornerRadius::Innen(const Rect& r, const Thickness& dicke) const -> EckenEllipsen {
    // Starts from the fitted radii, not the wanted ones, so that the inner corners follow the
    // outline really drawn. The result is not yet fitted to the inner box; Berechne does that.
    const CornerRadius o = Aussen(r);
    const Thickness t = Saubere(dicke);
    return {{{Rest(o.TopLeft, t.Left), Rest(o.TopLeft, t.Top)},
             {Rest(o.TopRight, t.Right), Rest(o.TopRight, t.Top)},
             {Rest(o.BottomRight, t.Right), Rest(o.BottomRight, t.Bottom)},
             {Rest(o.BottomLeft, t.Left), Rest(o.BottomLeft, t.Bottom)}}};
}

// Takes the thickness as it is, so FuelleRing cleans it first. Borders wider than the box leave a
// size of 0, never a negative one.
Rect CornerRadius::Eingerueckt(const Rect& r, const Thickness& dicke) {
    return {r.X + dicke.Left, r.Y + dicke.Top, Max(0.0, r.Width - dicke.Waagrecht()),
            Max(0.0, r.Height - dicke.Senkrecht())};
}

auto CornerRadius::Berechne(const Rect& r, EckenEllipsen ecken) -> Figur {
    // A position that is not finite counts as 0, so that it cannot spoil all four edges.
    const double x = std::isfinite(r.X) ? r.X : 0, y = std::isfinite(r.Y) ? r.Y : 0;
    const double breite = AlsLaenge(r.Width), hoehe = AlsLaenge(r.Height);
    PasseEin(ecken, breite, hoehe);
    return {x, y, x + breite, y + hoehe, ecken};
}

void CornerRadius::Setze(Media::PathGeometry& geometrie, int32_t teilfigur, const Figur& figur, bool rund) {
    if (rund)
        geometrie.SetzeRund(teilfigur, figur.Left, figur.Top, figur.Right, figur.Bottom, figur.Ecken);
    else
        geometrie.SetzeRechteck(teilfigur, figur.Left, figur.Top, figur.Right, figur.Bottom);
}

Ref<Media::PathGeometry> CornerRadius::Flaeche(const Rect& r) const {
    auto flaeche = Media::PathGeometry::EigenerPuffer(true, 1, Media::FillRule::Nonzero);
    Setze(*flaeche, 0, Berechne(r, Ellipsen(Aussen(r))), true);
    return flaeche->Fertig().Versiegle();
}

void CornerRadius::FuelleRing(Media::PathGeometry& geometrie, const Rect& r, const Thickness& dicke,
                              bool rund) const {
    const Thickness t = Saubere(dicke);
    Setze(geometrie, 0, Berechne(r, Ellipsen(Aussen(r))), rund);
    // The cleaned thickness goes into both the box and its corners, so they agree. The geometry
    // needs two figures, made with the same `rund`.
    Setze(geometrie, 1, Berechne(Eingerueckt(r, t), Innen(r, t)), rund);
    geometrie.Fertig();
}

} // namespace Tervan::UI
