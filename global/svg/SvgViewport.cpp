/*
 * Works out how large an SVG drawing is and how its coordinates map to a box in points.
 * ParseViewBox supplies the optional view box, NaturalSize combines it with 'width' and 'height',
 * and Create turns both into a matrix and the visible area. The y axis is flipped on the way, as
 * SVG counts downwards and the box upwards.
 */
#include "global/svg/SvgViewport.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "global/grafik/SvgNumberScanner.h"
#include "global/svg/SvgLength.h"

namespace Tervan::Global::Svg {

using Grafik::Point;
using Grafik::Rect;
using Grafik::Size;

std::optional<Rect> SvgViewport::ParseViewBox(std::u16string_view text) {
    if (IstLeer(text))
        return std::nullopt;
    // Does not return, which is why the number can be dereferenced right after the check that
    // calls it.
    auto wirf = [&](std::u16string_view ende) {
        throw InvalidDataException(Verbinde(u"SVG: 'viewBox=\"", text, u"\"' ", ende));
    };
    Grafik::SvgNumberScanner leser(text);
    std::array<double, 4> zahlen{};
    for (double& zahl : zahlen) {
        const auto gelesen = leser.TryReadNumber();
        if (!gelesen)
            wirf(u"braucht vier Zahlen.");
        zahl = *gelesen;
    }
    // A fifth number or other leftover text is refused; an empty box passes here and is left to
    // Create.
    if (leser.PeekNonSeparator())
        wirf(u"hat mehr als vier Zahlen.");
    return Rect{zahlen[0], zahlen[1], zahlen[2], zahlen[3]};
}

Size SvgViewport::NaturalSize(const SvgElement& root, const std::optional<Rect>& viewBox) {
    auto lies = [&](std::u16string_view name) -> std::optional<double> {
        const std::u16string_view text = Trimme(root.Attribute(name).value_or(u""));
        // A percentage counts as missing, since there is no outer box to relate it to.
        return text.empty() || text.ends_with(u'%') ? std::nullopt
                                                    : std::optional(SvgLength::ParseUserUnits(text, 0));
    };
    auto breite = lies(u"width"), hoehe = lies(u"height");
    if (viewBox && !(breite && hoehe)) {
        // One known side gives the other: height 200 with a 200 x 100 view box has ratio 0.5, so
        // the width is 400. A zero view box width makes this infinite or NaN, which the check
        // further down refuses.
        const double verhaeltnis = viewBox->Height / viewBox->Width;
        if (breite)
            hoehe = verhaeltnis * *breite;
        else if (hoehe)
            breite = verhaeltnis == 0 ? 0 : *hoehe / verhaeltnis;
        else
            breite = viewBox->Width, hoehe = viewBox->Height;
    }
    if (!breite || !hoehe)
        throw InvalidDataException(
            u"SVG: die Datei nennt weder 'width'/'height' noch eine 'viewBox' — ihre Groesse steht damit "
            u"nicht "
            u"fest. Eine angenommene Groesse waere eine stille Falschaussage ueber das Bild.");
    // Written as a negated conjunction so that NaN, for which comparisons are false, fails as
    // well.
    if (!(*breite > 0 && *hoehe > 0 && IstEndlich(*breite) && IstEndlich(*hoehe)))
        throw InvalidDataException(u"SVG: die Groesse der Datei ist nicht positiv.");
    // 96 user units and 72 points both make an inch, so 200 units become 150 points.
    return {*breite * 72 / 96, *hoehe * 72 / 96};
}

SvgViewport::Ausrichtung SvgViewport::ParsePreserveAspectRatio(std::u16string_view text) {
    std::vector<std::u16string_view> worte;
    for (std::u16string_view wort : Teile(Trimme(text), u' '))
        if (!Trimme(wort).empty())
            worte.push_back(Trimme(wort));
    if (!worte.empty() && worte[0] == u"defer")
        worte.erase(worte.begin());
    if (worte.empty())
        return {};

    // Another second word is ignored and leaves the whole view box visible.
    const bool slice = worte.size() > 1 && worte[1] == u"slice";
    const std::u16string_view lage = worte[0];
    if (lage == u"none")
        return {std::nullopt, slice};
    // Such as "xMidYMax".
    auto anteil = [](std::u16string_view wort) {
        return wort == u"Min" ? 0 : wort == u"Mid" ? 0.5 : wort == u"Max" ? 1 : Unbestimmt;
    };
    // Length 8 makes both substr calls valid; "xMidYMax" gives {0.5, 1}.
    const Point p = lage.size() == 8 && lage[0] == u'x' && lage[4] == u'Y'
                        ? Point{anteil(lage.substr(1, 3)), anteil(lage.substr(5))}
                        : Point{Unbestimmt, Unbestimmt};
    if (!p.IstEndlich())
        throw InvalidDataException(
            Verbinde(u"SVG: '", lage, u"' ist keine gueltige Ausrichtung in 'preserveAspectRatio'."));
    return {p, slice};
}

SvgViewport SvgViewport::Create(Size groesse, const std::optional<Rect>& viewBox,
                                std::u16string_view preserveAspectRatio) {
    // Without a view box the ratio text isn't even parsed, so a malformed one does no harm.
    if (!viewBox)
        return {{0.75, 0, 0, -0.75, 0, groesse.Height}, {0, 0, groesse.Width / 0.75, groesse.Height / 0.75}};
    if (viewBox->IsEmpty())
        throw InvalidDataException(u"SVG: die 'viewBox' hat keine positive Breite/Hoehe.");

    const Ausrichtung ausrichtung = ParsePreserveAspectRatio(preserveAspectRatio);
    double sx = groesse.Width / viewBox->Width, sy = groesse.Height / viewBox->Height;
    Point rand; // left of the view box, and above it
    if (ausrichtung.Lage) {
        // The smaller scale fits the whole view box in, the larger one covers the box. The spare
        // room, negative where slicing cuts, is then shared out by Lage.
        sx = sy = ausrichtung.Slice ? std::max(sx, sy) : std::min(sx, sy);
        rand = {(groesse.Width - viewBox->Width * sx) * ausrichtung.Lage->X,
                (groesse.Height - viewBox->Height * sy) * ausrichtung.Lage->Y};
    }
    // For a 150 x 75 box and view box 0 0 100 100, centred, the scale is 0.75 and the left margin
    // (150 - 75) * 0.5 = 37.5; the offsets are 37.5 and 75.
    const Grafik::Matrix matrix{
        sx, 0, 0, -sy, rand.X - viewBox->X * sx, groesse.Height - rand.Y + viewBox->Y * sy};
    const auto umkehrung = Umkehrung(matrix);
    if (!umkehrung)
        throw InvalidDataException(
            u"SVG: aus 'width'/'height'/'viewBox' ergibt sich keine brauchbare Abbildung.");
    // The flip swaps the corners' y order, here 100 and 0, hence min and abs. In the same example
    // x runs from -50 to 150, wider than the view box.
    const Point a = umkehrung->Transform({0, 0}), b = umkehrung->Transform({groesse.Width, groesse.Height});
    return {matrix, {std::min(a.X, b.X), std::min(a.Y, b.Y), std::abs(b.X - a.X), std::abs(b.Y - a.Y)}};
}

} // namespace Tervan::Global::Svg
