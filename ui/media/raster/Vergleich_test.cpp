/*
 * Draws every subject twice, once with the rasterizer and once with a library, and sets bounds for
 * how far the two may differ. Forms and strokes go through VergleicheForm, which shrinks an
 * enlarged cairo picture; gradients and blend modes are compared with cairo pixel by pixel at
 * their true size. Glyph masks are set against FreeType's rendering of the same outlines, moved to
 * the same place. The results come together in Erwarte, which prints the measured values of
 * passing cases too if RASTERVERGLEICH is set in the environment.
 */
#include "basis/text/Text.h"
#include "ui/media/raster/Musterschrift.h"
#include "ui/media/raster/Vergleich.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include <gtest/gtest.h>

// Compares what comes out with cairo and FreeType, by the mean and by the largest difference of a channel.

namespace Tervan::UI::Raster {
namespace {

using namespace Media;

constexpr int32_t Breite = 160, Hoehe = 120;

// Both are in steps of a channel, from 0 to 255.
struct Unterschied {
    double Mittel = 0;
    int Groesster = 0;
};
std::ostream& operator<<(std::ostream& strom, const Unterschied& u) {
    return strom << "mean " << u.Mittel << ", largest " << u.Groesster;
}

// Goes by the length of `a`, so `b` must hold at least as many pixels in the same order.
Unterschied Vergleiche(std::span<const uint32_t> a, std::span<const uint32_t> b) {
    Unterschied unterschied;
    for (size_t i = 0; i < a.size(); i++)
        for (int stelle = 0; stelle < 32; stelle += 8) {
            int u = std::abs(int(a[i] >> stelle & 255) - int(b[i] >> stelle & 255));
            // The mean runs over channels, not pixels: at 160 by 120, a single alpha value that is
            // off by 255 adds 255 / 76800, about 0.003. Small areas of error therefore show in the
            // largest difference rather than here.
            unterschied.Mittel += u / (4. * a.size());
            unterschied.Groesster = std::max(unterschied.Groesster, u);
        }
    return unterschied;
}
void Erwarte(const char* was, const Unterschied& u, double mittel, int groesster) {
    EXPECT_TRUE(u.Mittel <= mittel && u.Groesster <= groesster) << was << ": " << u;
    if (std::getenv("RASTERVERGLEICH"))
        std::cout << was << ": " << u << "\n";
}

Ref<PixelFlaeche> Zeichne(DrawingContext& aufnahme) {
    auto flaeche = Neu<PixelFlaeche>(Breite, Hoehe);
    Rasterisierer().Zeichne(*aufnahme.Close(), *flaeche, 1, flaeche->Gesamt());
    return flaeche;
}

/// Cairo draws edges in steps. So it draws them eight times as large, and the mean of 64 pixels counts.
constexpr int32_t Lupe = 8;
// Reads alpha alone and leaves the colours at 0, which is right for black only.
std::vector<uint32_t> Verkleinere(std::span<const uint32_t> gross) {
    std::vector<uint32_t> klein;
    for (int32_t y = 0; y < Hoehe; y++)
        for (int32_t x = 0; x < Breite; x++) {
            uint32_t summe = 0;
            for (int32_t i = 0; i < Lupe * Lupe; i++)
                summe += gross[(y * Lupe + i / Lupe) * Breite * Lupe + x * Lupe + i % Lupe] >> 24;
            // Adding half the divisor rounds to the nearest value: with 32 of 64 pixels full,
            // (8160 + 32) / 64 gives 128.
            klein.push_back((summe + Lupe * Lupe / 2) / (Lupe * Lupe) << 24);
        }
    return klein;
}

// Multiplied with alpha, black has 0 in its three colour channels. Differences of forms thus lie
// in alpha, and their mean over four channels is a quarter of alpha's own.
const auto schwarz = Neu<SolidColorBrush>(Color{255, 0, 0, 0});

/// Filled without a pen, else stroked.
Unterschied VergleicheForm(const PathGeometry& form, const Ref<Pen>& stift) {
    DrawingContext aufnahme;
    aufnahme.DrawGeometry(stift ? nullptr : schwarz, stift, form.Kopie());
    Vergleichsbild bild(Breite * Lupe, Hoehe * Lupe);
    // Must come before the path is laid, since cairo transforms points as they are added. It
    // enlarges the line width and the dashes as well.
    cairo_scale(bild.Stift(), Lupe, Lupe);
    bild.SetzeFarbe({255, 0, 0, 0});
    if (stift)
        bild.Ziehe(form, *stift);
    else
        bild.Fuelle(form);
    // The surface that Zeichne returns lives until the end of this expression, so its span
    // outlasts the comparison.
    return Vergleiche(Zeichne(aufnahme)->Pixel(), Verkleinere(bild.Pixel()));
}

TEST(Vergleich, Flaechen) {
    // Slanted edges and borders at fractions such as 10.3 give partly covered pixels. The star
    // crosses itself, so its middle depends on the fill rule.
    constexpr const char16_t* gerade[] = {u"M10 10 L150 20 L80 110 Z", u"M10.3 10.7 H140.2 V100.9 H10.3 Z",
                                          u"M80 5 L110 110 L10 40 L150 40 L50 110 Z",
                                          u"F0 M80 5 L110 110 L10 40 L150 40 L50 110 Z"};
    for (auto* pfad : gerade)
        Erwarte("straight edges", VergleicheForm(*PathGeometry::Parse(pfad), nullptr), 0.01, 2);
    auto krumm = PathGeometry::Parse(
        u"M20 60 C20 0 140 0 140 60 C140 130 20 130 20 60 Z M40 60 C60 90 100 90 120 60 Z");
    // An edge that lies a tenth of a pixel beside changes the coverage by a tenth of 255, about
    // 25.
    Erwarte("curves, up to a tenth of a pixel beside", VergleicheForm(*krumm, nullptr), 0.1, 25);
}

TEST(Vergleich, Striche) {
    auto zacken = PathGeometry::Parse(u"M15 100 L40 20 L65 100 L80 15 L90 100 L150 90 L100 70 L150 50");
    auto kurve = PathGeometry::Parse(u"M10 60 C40 -50 90 170 120 60 C130 20 150 20 150 110");
    for (auto verbindung : {PenLineJoin::Miter, PenLineJoin::Bevel, PenLineJoin::Round})
        for (auto ende : {PenLineCap::Flat, PenLineCap::Square, PenLineCap::Round})
            for (double breite : {1., 7.}) {
                // In thicknesses, like the offset of 1.2, which leaves 1.8 of the first dash: 12.6
                // pixels at width 7.
                std::vector<double> muster{3, 2.5};
                Erwarte("corners", VergleicheForm(*zacken, Neu<Pen>(schwarz, breite, verbindung, ende)), 0.02,
                        25);
                Erwarte("curve", VergleicheForm(*kurve, Neu<Pen>(schwarz, breite, verbindung, ende)), 0.05,
                        25);
                // Dash ends sit at a length measured along the line, so small differences in
                // length add up on the way and shift the later ends. The bounds are wider than for
                // the undashed curve.
                Erwarte("dashes",
                        VergleicheForm(*kurve, Neu<Pen>(schwarz, breite, verbindung, ende, 10, muster, 1.2)),
                        0.08, 60);
            }
}

// Colours ---------------------------------------------------------------------------

struct Muster {
    Ref<Brush> Pinsel;
    std::unique_ptr<cairo_pattern_t, void (*)(cairo_pattern_t*)> Gegenstueck;
};

// Takes over `muster`, which the result destroys. Both sides get the same stops, with colours not
// yet multiplied with alpha.
Muster MitStopps(Ref<Brush> pinsel, cairo_pattern_t* muster) {
    for (const GradientStop& s : Als<GradientBrush>(pinsel)->Stops())
        cairo_pattern_add_color_stop_rgba(muster, s.Offset, s.Color.R / 255., s.Color.G / 255.,
                                          s.Color.B / 255., s.Color.A / 255.);
    return {std::move(pinsel), {muster, cairo_pattern_destroy}};
}

// The stops are opaque, so it makes no difference whether colours are mixed before or after
// multiplying with alpha.
const std::vector<GradientStop> Bunt{
    {0, {255, 255, 40, 0}}, {0.4, {255, 20, 200, 90}}, {1, {255, 40, 60, 250}}};

Muster Linear(Point von, Point bis) {
    return MitStopps(Neu<LinearGradientBrush>(Bunt, von, bis),
                     cairo_pattern_create_linear(von.X, von.Y, bis.X, bis.Y));
}
// `anfang` is a share of the radius: 0.3 lets the gradient begin on a circle of radius 21 around
// `ursprung`.
Muster Radial(Point ursprung, double anfang) {
    return MitStopps(Neu<RadialGradientBrush>(Bunt, Point{80, 60}, 70, 70, ursprung, anfang),
                     cairo_pattern_create_radial(ursprung.X, ursprung.Y, anfang * 70, 80, 60, 70));
}

TEST(Vergleich, Verlaeufe) {
    Muster faelle[] = {Linear({0, 0}, {0, 120}), Linear({20, 0}, {140, 0}), Linear({10, 100}, {130, 20}),
                       Radial({80, 60}, 0),      Radial({100, 40}, 0),      Radial({60, 60}, 0.3)};
    for (const Muster& muster : faelle) {
        DrawingContext aufnahme;
        aufnahme.DrawRectangle(muster.Pinsel, nullptr, {0, 0, Breite, Hoehe});
        Vergleichsbild bild(Breite, Hoehe);
        // Beyond its ends a gradient goes on in the colour of the nearest stop, as left of x = 20
        // in the second case.
        cairo_pattern_set_extend(muster.Gegenstueck.get(), CAIRO_EXTEND_PAD);
        cairo_set_source(bild.Stift(), muster.Gegenstueck.get());
        cairo_paint(bild.Stift());
        Erwarte("gradient", Vergleiche(Zeichne(aufnahme)->Pixel(), bild.Pixel()), 0.1, 1);
    }
}

TEST(Vergleich, Mischmodi) {
    // The index is also the value of the BlendMode, so the order here must follow that enum.
    constexpr cairo_operator_t modi[] = {
        CAIRO_OPERATOR_OVER,          CAIRO_OPERATOR_MULTIPLY,       CAIRO_OPERATOR_SCREEN,
        CAIRO_OPERATOR_OVERLAY,       CAIRO_OPERATOR_DARKEN,         CAIRO_OPERATOR_LIGHTEN,
        CAIRO_OPERATOR_COLOR_DODGE,   CAIRO_OPERATOR_COLOR_BURN,     CAIRO_OPERATOR_HARD_LIGHT,
        CAIRO_OPERATOR_SOFT_LIGHT,    CAIRO_OPERATOR_DIFFERENCE,     CAIRO_OPERATOR_EXCLUSION,
        CAIRO_OPERATOR_HSL_HUE,       CAIRO_OPERATOR_HSL_SATURATION, CAIRO_OPERATOR_HSL_COLOR,
        CAIRO_OPERATOR_HSL_LUMINOSITY};
    const Color halb{120, 250, 160, 20};
    // One runs across and the other upwards, so that many pairs of colours meet.
    Muster unten = Linear({0, 0}, {160, 0}), oben = Linear({0, 120}, {0, 0});
    for (size_t i = 0; i < std::size(modi); i++) {
        DrawingContext aufnahme;
        // Ends 20 columns early, so the mode is also tested on empty ground.
        aufnahme.DrawRectangle(unten.Pinsel, nullptr, {0, 0, 140, 120});
        aufnahme.PushBlendMode(static_cast<BlendMode>(i));
        aufnahme.DrawRectangle(oben.Pinsel, nullptr, {0, 0, 160, 80});
        // Lies below the gradient without overlapping it. So it doesn't matter whether the mode
        // applies to both together or, as with cairo, to one after the other.
        aufnahme.DrawRectangle(Neu<SolidColorBrush>(halb), nullptr, {0, 80, 160, 40});
        aufnahme.Pop();

        Vergleichsbild bild(Breite, Hoehe);
        auto fuelle = [&](const Muster* muster, Rect r) {
            if (muster)
                cairo_set_source(bild.Stift(), muster->Gegenstueck.get());
            else
                bild.SetzeFarbe(halb);
            cairo_rectangle(bild.Stift(), r.X, r.Y, r.Width, r.Height);
            cairo_fill(bild.Stift());
        };
        fuelle(&unten, {0, 0, 140, 120});
        cairo_set_operator(bild.Stift(), modi[i]);
        fuelle(&oben, {0, 0, 160, 80});
        fuelle(nullptr, {0, 80, 160, 40});
        // Dodge and burn divide by a value that can come close to 0, where a rounding step grows
        // large.
        bool steil = modi[i] == CAIRO_OPERATOR_COLOR_DODGE || modi[i] == CAIRO_OPERATOR_COLOR_BURN;
        Erwarte(NachUtf8(WertText(static_cast<BlendMode>(i))).c_str(),
                Vergleiche(Zeichne(aufnahme)->Pixel(), bild.Pixel()), 0.25, steil ? 15 : 3);
    }
}

// Text ------------------------------------------------------------------------------

TEST(Vergleich, GlyphenmaskenOhneHinting) {
    FT_Library freetype;
    FT_Face gesicht;
    ASSERT_EQ(FT_Init_FreeType(&freetype), 0);
    ASSERT_EQ(FT_New_Face(freetype, Musterschrift::Datei, 0, &gesicht), 0);
    Musterschrift schrift;
    Glyphencache cache(1 << 20);
    Unterschied gesamt;
    int anzahl = 0;
    for (double groesse : {9., 13., 26., 60.})
        for (char32_t zeichen = 0x21; zeichen < 0x17F; zeichen++) {
            // The code point picks the shift in quarters of a pixel: 'A' is 65, so it moves by
            // 0.25. The glyph's number serves both libraries, which must therefore have the same
            // font.
            int32_t glyphe = schrift.Glyphe(zeichen), viertel = zeichen % 4;
            double einheit = groesse / schrift.Schrift->UnitsPerEm();
            // Hole takes no size, so the font and scale must be chosen first. The vertical scale
            // is negative because fonts count upwards and rows downwards.
            cache.Waehle(*schrift.Schrift, einheit, -einheit);
            const GlyphMaske& maske = cache.Hole(glyphe, viertel);
            const bool balken =
                std::u32string_view(U"-=_\u00AD\u00AF").find(zeichen) != std::u32string_view::npos;
            if (maske.Breite == 0 || balken) // bars lie on whole rows
                continue;

            // In 64ths of a pixel, from the mask's lower left corner.
            ASSERT_EQ(FT_Load_Glyph(gesicht, glyphe, FT_LOAD_NO_SCALE), 0);
            FT_Outline& umriss = gesicht->glyph->outline;
            // Changes the points in place, from font units to 64ths. FreeType counts rows from the
            // bottom: if the mask has Y = -9 and 11 rows, the baseline lies 2 pixels above its
            // lower edge, and a point at height 0 goes to 128.
            for (FT_Vector& p : std::span(umriss.points, umriss.n_points))
                p = {std::lround((p.x * einheit + viertel * 0.25 - maske.X) * 64),
                     std::lround((p.y * einheit + maske.Y + maske.Hoehe) * 64)};
            std::vector<uint8_t> pixel(maske.Pixel.size());
            // With the mask's own stride, and the top row first as a positive stride means, equal
            // indices are equal pixels.
            FT_Bitmap bild{unsigned(maske.Hoehe), unsigned(maske.Breite), maske.Schritt, pixel.data(), 256,
                           FT_PIXEL_MODE_GRAY};
            ASSERT_EQ(FT_Outline_Get_Bitmap(freetype, &umriss, &bild), 0);
            // Bytes between width and stride count too. FreeType leaves them 0, so the mask must
            // hold next to nothing there.
            for (size_t i = 0; i < pixel.size(); i++, anzahl++) {
                gesamt.Mittel += std::abs(pixel[i] - maske.Pixel[i]);
                gesamt.Groesster = std::max(gesamt.Groesster, std::abs(pixel[i] - maske.Pixel[i]));
            }
        }
    // Had no glyph been compared, 0 / 0 would give NaN, and the check would fail instead of
    // passing unnoticed.
    gesamt.Mittel /= anzahl;
    Erwarte("glyphs", gesamt, 0.5, 30);
    // Also frees the face that was opened with it.
    FT_Done_FreeType(freetype);
}

} // namespace
} // namespace Tervan::UI::Raster
