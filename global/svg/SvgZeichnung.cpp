/*
 * Draws SVG files onto a surface, and turns the SVG of a page into page elements. Groesse and
 * Zeichne load the document and derive its natural size in the same way; Zeichne then fits that
 * size into the target, clips to it and lets an SvgLauf walk the tree. SvgAnzeige puts a recording
 * surface underneath and replays the scene into a list of elements.
 */
#include "global/svg/SvgZeichnung.h"

#include "global/svg/SvgLauf.h"
#include "global/svg/SvgViewport.h"
#include "global/svg/SvgXmlLoader.h"
#include "global/szenen/AufzeichnendeZeichenflaeche.h"
#include "global/szenen/SzenenAbspieler.h"

namespace Tervan::Global::Svg {

Grafik::Size SvgZeichnung::Groesse(std::span<const uint8_t> data, const SvgLimits& limits) {
    const auto dokument = SvgXmlLoader::Load(data, limits);
    const SvgElement& root = *dokument->Root;
    return SvgViewport::NaturalSize(root,
                                    SvgViewport::ParseViewBox(root.Attribute(u"viewBox").value_or(u"")));
}

SvgConversionReport SvgZeichnung::Zeichne(std::span<const uint8_t> data, Szenen::IZeichenflaeche& flaeche,
                                          Grafik::Rect ziel, bool keepAspect, const SvgLimits& limits) {
    const auto dokument = SvgXmlLoader::Load(data, limits);
    const SvgElement& root = *dokument->Root;
    const auto viewBox = SvgViewport::ParseViewBox(root.Attribute(u"viewBox").value_or(u""));
    const Grafik::Size groesse = SvgViewport::NaturalSize(root, viewBox);
    // Comes after loading and sizing, so a file that fails there still throws when there is no
    // area to draw in.
    if (!ziel.IstEndlich() || ziel.IsEmpty())
        return {};
    if (keepAspect) {
        // The smaller ratio lets both sides fit: 100 × 50 in 75 × 75 gives s = 0.75, so 75 × 37.5,
        // moved up by 18.75.
        const double s = std::min(ziel.Width / groesse.Width, ziel.Height / groesse.Height);
        const Grafik::Size neue{groesse.Width * s, groesse.Height * s};
        ziel = {ziel.X + (ziel.Width - neue.Width) / 2, ziel.Y + (ziel.Height - neue.Height) / 2, neue.Width,
                neue.Height};
    }

    const SvgViewport sicht =
        SvgViewport::Create(groesse, viewBox, root.Attribute(u"preserveAspectRatio").value_or(u""));
    const Grafik::Matrix& m = sicht.Matrix;
    flaeche.Save().ClipRectangle(ziel.X, ziel.Y, ziel.Width, ziel.Height);
    // The later matrix applies first: a point goes through the viewport's matrix, then from
    // natural size to target.
    flaeche.ConcatMatrix(ziel.Width / groesse.Width, 0, 0, ziel.Height / groesse.Height, ziel.X, ziel.Y);
    flaeche.ConcatMatrix(m.M11, m.M12, m.M21, m.M22, m.OffsetX, m.OffsetY);
    SvgLauf lauf(root, flaeche, {sicht.Sichtbar.Width, sicht.Sichtbar.Height}, limits);
    lauf.Zeichne(root);
    flaeche.Restore();
    return lauf.Bericht();
}

Szenen::Anzeigeliste SvgAnzeige::Inhalt(const Szenen::AnzeigeSvg& svg) {
    Szenen::AufzeichnendeZeichenflaeche flaeche;
    const auto bericht =
        SvgZeichnung::Zeichne(svg.Datei, flaeche, {svg.X, svg.Y, svg.Breite, svg.Hoehe}, svg.Einpassen);
    Szenen::Anzeigeliste liste = Szenen::SzenenAbspieler::Spiele(*flaeche.Szene());
    // Adding up keeps the count right if a code comes more than once.
    for (const SvgFinding& fund : bericht.Findings)
        liste.Funde[u"SVG: " + std::u16string(fund.Code)] += fund.Count;
    return liste;
}

} // namespace Tervan::Global::Svg
