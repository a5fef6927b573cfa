/*
 * Draws a run of glyphs with one brush. ZeichneGlyphen moves each visible glyph to its place in
 * pixels and tries its cached mask first; a glyph that can't go that way is painted from colour
 * layers, a colour picture or its outline. Single-colour masks go to kissen_, which is closed
 * before any other painting and at the end of the run, an order that has to be kept. All outlines
 * share fuellkonturen_, so each is flattened and filled before the next.
 */
#include "ui/media/raster/Abflacher.h"
#include "ui/media/raster/Rasterisierer.h"
#include "ui/media/raster/Rundung.h"

// How text is drawn: upright glyphs from their masks, all others from their outlines.

namespace Tervan::UI::Raster {

using Media::FillRule;
using Media::GlyphRun;
using Media::Matrix;
using Media::Point;

namespace {

// Four times this, 4e7, still fits in int32_t, which the quarter pixels in ZeichneMaske need.
constexpr double WeitesterOrt = 1e7; // in pixels

} // namespace

/// False for glyphs that must be drawn another way.
inline bool Rasterisierer::ZeichneMaske(int32_t glyphe, Point ort, Farbauftrag& auftrag) {
    // Written as a negation so that NaN, which fails both comparisons, is turned away too and
    // doesn't reach the conversion to int32_t.
    if (!(std::abs(ort.X) <= WeitesterOrt && std::abs(ort.Y) <= WeitesterOrt))
        return false;
    // Places are rounded to quarter pixels across: 10.3 * 4 + 0.5 = 41.7 gives 41, so the mask for
    // quarter 1 is drawn at pixel 10. The shift and & 3 work below 0 as well: -0.3 gives -1,
    // quarter 3 of pixel -1.
    int32_t viertel = Abgerundet(ort.X * 4 + 0.5);
    const GlyphMaske& maske = glyphen_->Hole(glyphe, viertel & 3);
    if (maske.Form != GlyphMaske::Form::Pixel)
        return false;
    if (maske.Pixel.empty())
        return true;
    PixelRechteck r{(viertel >> 2) + maske.X, Abgerundet(ort.Y + 0.5) + maske.Y, maske.Breite, maske.Hoehe};
    if (auftrag.IstEinfarbig() && !zustand_.Maske && zustand_.Grenze.Enthaelt(r))
        kissen_.Drucke(zustand_.Ziel, maske, r);
    else
        ZeichneMaskenteil(maske, r.X, r.Y, auftrag);
    return true;
}

/// The place where something is seen, in the coordinates of what is drawn, with room for masks that stand
/// beside their glyphs.
Media::Rect Rasterisierer::Sichtfeld() const {
    // The result is the upright box round the transformed corners. Negative steps move its corner:
    // with M11 = -1 and an area from 0 to 100, xx is -104, and x runs from 2 - 104 = -102 to 2.
    constexpr double rand = 2;
    auto zurueck = zustand_.Matrix.TryInvert();
    if (!zurueck) // nowhere in particular
        return {std::nan(""), std::nan(""), 0, 0};
    const PixelRechteck& r = zustand_.Grenze;
    double breite = r.Breite + 2 * rand, hoehe = r.Hoehe + 2 * rand;
    Point ecke = zurueck->Transform({r.X - rand, r.Y - rand});
    double xx = zurueck->M11 * breite, xy = zurueck->M12 * breite;
    double yx = zurueck->M21 * hoehe, yy = zurueck->M22 * hoehe;
    return {ecke.X + std::min(xx, 0.0) + std::min(yx, 0.0), ecke.Y + std::min(xy, 0.0) + std::min(yy, 0.0),
            std::abs(xx) + std::abs(yx), std::abs(xy) + std::abs(yy)};
}

void Rasterisierer::ZeichneGlyphen(const GlyphRun& lauf, const Media::Brush* pinsel) {
    auto abtaster = Abtaster::Erzeuge(pinsel, zustand_.Matrix);
    Media::IGlyphTypeface& schrift = *lauf.Typeface();
    if (!abtaster || schrift.UnitsPerEm() < 1)
        return;

    // Leads from font units, with y upwards, to pixels.
    double einheit = lauf.EmSize() / schrift.UnitsPerEm();
    Matrix matrix = Matrix::CreateScale(einheit, -einheit) * zustand_.Matrix;
    bool mitMasken =
        matrix.M12 == 0 && matrix.M21 == 0 && Glyphencache::Fasst(schrift, matrix.M11, matrix.M22);
    Farbauftrag auftrag(zustand_.Ziel, *abtaster);
    if (mitMasken)
        glyphen_->Waehle(schrift, matrix.M11, matrix.M22);
    // The default colour for other brushes goes unused, since both calls of Drucke ask
    // IstEinfarbig first.
    kissen_.Faerbe(abtaster->Einfarbig() ? *abtaster->Einfarbig() : Media::Color());

    lauf.FuerSichtbare(Sichtfeld(), [&](size_t von, size_t bis) {
        for (size_t i = von; i < bis; i++) {
            Point ort = zustand_.Matrix.Transform(lauf.Origin() + lauf.Positions()[i]);
            if (mitMasken && ZeichneMaske(lauf.GlyphIds()[i], ort, auftrag))
                continue;
            kissen_.Schliesse();
            matrix.OffsetX = ort.X;
            matrix.OffsetY = ort.Y;
            ZeichneUmriss(lauf, lauf.GlyphIds()[i], matrix, auftrag);
        }
    });
    kissen_.Schliesse();
}

void Rasterisierer::ZeichneMaskenteil(const GlyphMaske& maske, int32_t x, int32_t y, Farbauftrag& auftrag) {
    // x and y place the whole mask, r is the part in sight: a mask at x = -3 with a limit at 0 is
    // read from its fourth column on.
    PixelRechteck r = PixelRechteck{x, y, maske.Breite, maske.Hoehe}.Schnitt(zustand_.Grenze);
    if (r.IstLeer())
        return;
    if (auftrag.IstEinfarbig() && (!zustand_.Maske || zustand_.Maske->IstOffen(r)))
        return kissen_.Drucke(zustand_.Ziel, maske, r, x, y);

    kissen_.Schliesse();
    float deckung[512];
    for (int32_t zeile = r.Y; zeile < r.Unten(); zeile++) {
        const uint8_t* werte = &maske.Pixel[(zeile - y) * maske.Schritt + (r.X - x)];
        std::transform(werte, werte + r.Breite, deckung, [](uint8_t wert) { return wert * JeByte; });
        std::span reihe(deckung, r.Breite);
        if (zustand_.Maske)
            zustand_.Maske->Begrenze(r.X, zeile, reihe, auftrag);
        else
            auftrag.Reihe(r.X, zeile, reihe);
    }
}

void Rasterisierer::ZeichneUmriss(const GlyphRun& lauf, int32_t glyphe, const Matrix& matrix,
                                  Farbauftrag& auftrag) {
    Media::IGlyphTypeface& schrift = *lauf.Typeface();
    if (auto* ebenen = schrift.TryGetFarbebenen(glyphe))
        return ZeichneFarbig(*ebenen, matrix, auftrag);
    // The determinant is the factor for areas, so its root is a mean scale: 2 across and 8 down
    // give 4, and an em of 12 counts as 48 pixels.
    double em = lauf.EmSize() * std::sqrt(std::abs(zustand_.Matrix.Determinant()));
    if (auto* bild = schrift.TryGetFarbbild(glyphe, em))
        return ZeichneFarbbild(*bild, matrix);
    const Media::PathGeometry* umriss = schrift.TryGetGlyphOutline(glyphe);
    if (umriss && Abflacher::Flache(*umriss, matrix, fuellkonturen_))
        Fuelle(fuellkonturen_, FillRule::Nonzero, auftrag);
}

void Rasterisierer::ZeichneFarbig(std::span<const Media::Farbebene> ebenen, const Matrix& matrix,
                                  Farbauftrag& auftrag) {
    for (const Media::Farbebene& ebene : ebenen) {
        Matrix m = ebene.Transform * matrix;
        if (!Abflacher::Flache(*ebene.Umriss, m, fuellkonturen_))
            continue;
        // A layer's own brush is laid out in the layer's coordinates and needs m; a layer without
        // one takes the brush of the text.
        if (ebene.Pinsel)
            Fuelle(fuellkonturen_, FillRule::Nonzero, ebene.Pinsel.get(), m);
        else
            Fuelle(fuellkonturen_, FillRule::Nonzero, auftrag);
    }
}

void Rasterisierer::ZeichneFarbbild(const Media::Farbbild& farbbild, const Matrix& matrix) {
    // lage is in font units. For lage {0, -200, 1000, 1000} and a picture of 100 by 100 pixels,
    // the top of row 0 lands on Bottom() = 800 and the end of the last row on -200.
    const auto& [bild, lage] = farbbild;
    if (!Abflacher::Flache(*Media::PathGeometry::Rectangle(lage), matrix, fuellkonturen_))
        return;
    // The picture's rows run down, font units up.
    Matrix m = Matrix{lage.Width / bild->PixelWidth(),    0,      0,
                      -lage.Height / bild->PixelHeight(), lage.X, lage.Bottom()} *
               matrix;
    if (auto auftrag = Bildauftrag::Erzeuge(zustand_.Ziel, *bild, m, Media::BitmapScalingMode::HighQuality))
        Fuelle(fuellkonturen_, FillRule::Nonzero, *auftrag);
}

} // namespace Tervan::UI::Raster
