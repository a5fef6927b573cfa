/*
 * Times the rasterizer and cairo on the same scenes. A function such as Rechtecke records a scene
 * and passes it to Zeichne, which replays it; its twin ending in Cairo makes the matching cairo
 * calls through ZeichneMitCairo. Both helpers begin with a white picture and draw once before the
 * timed loop. ZEILE registers the two functions under one label with equal arguments. Recordings,
 * pictures and glyph lists are built ahead of the loop and don't count towards the time.
 */
#include "ui/media/raster/Musterschrift.h"
#include "ui/media/raster/Vergleich.h"

#include <benchmark/benchmark.h>

// Every row draws the same thing twice: with the rasterizer, from a finished recording, and with cairo.

namespace Tervan::UI::Raster {
namespace {

using namespace Media;

constexpr Size Hd{1920, 1080}, Uhd{3840, 2160};
constexpr int Anzahl = 100; // of small things in one picture
constexpr Color Deckend{255, 40, 90, 160}, Durchscheinend{140, 40, 90, 160}, Schwarz{255, 0, 0, 0},
    Themenfarbe{0xE4, 0, 0, 0};

// Scatters things in a fixed pattern: Ort(10) is 30, 70. With x below 1700 and y below 900,
// anything up to 160 by 90 stays inside 1920 by 1080. Ort(0) is the corner, which the full-screen
// rectangles rely on.
Point Ort(int i) { return {double(i * 173 % 1700), double(i * 97 % 900)}; }
Ref<SolidColorBrush> Pinsel(Color farbe) { return Neu<SolidColorBrush>(farbe); }

void Zeichne(benchmark::State& zustand, Size groesse, const DrawingList& liste,
             const PixelRechteck& bereich = {0, 0, INT32_MAX, INT32_MAX}) {
    auto flaeche = Neu<PixelFlaeche>(GanzInt(groesse.Width), GanzInt(groesse.Height));
    std::ranges::fill(flaeche->Pixel(), 0xFFFF'FFFF);
    Rasterisierer rasterisierer;
    // This first frame isn't timed. It fills the glyph cache and the buffers that the frames in
    // the loop use again. Those draw over what is there, since the white isn't restored.
    rasterisierer.Zeichne(liste, *flaeche, 1, bereich);
    for (auto _ : zustand)
        rasterisierer.Zeichne(liste, *flaeche, 1, bereich);
}

// Turns hinting off and smooths in grey, with one coverage per pixel instead of one per colour
// stripe. cairo keeps its own copy of the options, so they can be destroyed right away.
void WaehleSchrift(cairo_t* stift) {
    cairo_font_options_t* wahl = cairo_font_options_create();
    cairo_font_options_set_hint_style(wahl, CAIRO_HINT_STYLE_NONE);
    cairo_font_options_set_antialias(wahl, CAIRO_ANTIALIAS_GRAY);
    cairo_select_font_face(stift, "DejaVu Sans Mono", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_NORMAL);
    cairo_set_font_options(stift, wahl);
    cairo_font_options_destroy(wahl);
}

template <typename F>
void ZeichneMitCairo(benchmark::State& zustand, Size groesse, F&& zeichne) {
    Vergleichsbild bild(GanzInt(groesse.Width), GanzInt(groesse.Height));
    bild.SetzeFarbe({255, 255, 255, 255});
    cairo_paint(bild.Stift());
    WaehleSchrift(bild.Stift());
    zeichne(bild);
    for (auto _ : zustand)
        zeichne(bild);
}

// Rectangles ----------------------------------------------------------------------

constexpr Size Klein{120, 32}, Bruchteile{120.4, 32.7};

void Rechtecke(benchmark::State& zustand, Color farbe, Size groesse, int anzahl) {
    DrawingContext aufnahme;
    for (int i = 0; i < anzahl; i++)
        aufnahme.DrawRectangle(Pinsel(farbe), nullptr, {Ort(i).X, Ort(i).Y, groesse.Width, groesse.Height});
    // A single rectangle lies at 0, 0 and gets a surface of its own size, so it covers all of it.
    Zeichne(zustand, anzahl == 1 ? groesse : Hd, *aufnahme.Close());
}
void RechteckeCairo(benchmark::State& zustand, Color farbe, Size groesse, int anzahl) {
    ZeichneMitCairo(zustand, anzahl == 1 ? groesse : Hd, [&](const Vergleichsbild& bild) {
        for (int i = 0; i < anzahl; i++) {
            bild.SetzeFarbe(farbe);
            cairo_rectangle(bild.Stift(), Ort(i).X, Ort(i).Y, groesse.Width, groesse.Height);
            cairo_fill(bild.Stift());
        }
    });
}
// The first argument after the function is only a label; the rest go to the function. The first
// row below thus gives the entries Rechtecke/Deckend and RechteckeCairo/Deckend and passes the
// constant Deckend as the colour. The last semicolon is left to the place of use.
#define ZEILE(Name, ...)                                                                                     \
    BENCHMARK_CAPTURE(Name, __VA_ARGS__)->Unit(benchmark::kMicrosecond);                                     \
    BENCHMARK_CAPTURE(Name##Cairo, __VA_ARGS__)->Unit(benchmark::kMicrosecond)
ZEILE(Rechtecke, Deckend, Deckend, Klein, Anzahl);
ZEILE(Rechtecke, Durchscheinend, Durchscheinend, Klein, Anzahl);
// The positions are whole numbers, so the right edge covers 0.4 of a pixel column and the lower
// edge 0.7 of a row, and partial coverage has to be worked out.
ZEILE(Rechtecke, MitBruchteilen, Deckend, Bruchteile, Anzahl);
ZEILE(Rechtecke, VollbildDeckend, Deckend, Uhd, 1);
ZEILE(Rechtecke, VollbildDurchscheinend, Durchscheinend, Uhd, 1);

// Shapes ------------------------------------------------------------------------------

struct Form {
    Ref<PathGeometry> Geometrie;
    // Null means that the shape is filled; otherwise just its stroke is drawn.
    Ref<Pen> Stift;
};

// Under even-odd the inner rectangle counts twice and stays empty, which leaves a ring 1 wide.
// Radii of 6 and 5 put the corner arcs around the same centres, so the ring is as wide there as
// along the sides.
Ref<PathGeometry> Rahmen() {
    auto rahmen = PathGeometry::EigenerPuffer(true, 2, FillRule::EvenOdd);
    rahmen->SetzeRund(0, 0, 0, 160, 90, {Size{6, 6}, {6, 6}, {6, 6}, {6, 6}});
    rahmen->SetzeRund(1, 1, 1, 159, 89, {Size{5, 5}, {5, 5}, {5, 5}, {5, 5}});
    return rahmen->Fertig().Versiegle();
}
// Schief is a rectangle turned so that no side runs along the pixels. Kontur lies on half units,
// so its stroke of width 1 reaches from 0 to 1 and fills whole pixels along the straight sides.
const Form Gefuellt{PathGeometry::RoundedRectangle({0, 0, 160, 90}, 6, 6)}, Rand{Rahmen()},
    Schief{PathGeometry::Parse(u"M30 0 L160 60 L130 125 L0 65 Z")},
    Symbol{PathGeometry::Parse(
        u"M10 1a1 1 0 0 1 1 .9l.01.1v7h7a1 1 0 0 1 .1 2H11v7a1 1 0 0 1-2 .1V11H2a1 1 0 0 1-.1"
        "-2H9V2a1 1 0 0 1 1-1zM4 4a2 2 0 1 0 0 .1zM16 14a2 2 0 1 0 0 .1z")},
    Kontur{PathGeometry::RoundedRectangle({.5, .5, 159, 89}, 6, 6), Neu<Pen>(Pinsel(Deckend), 1)},
    Kurve{PathGeometry::Parse(u"M0 40 C30 -40 60 120 90 40 S140 0 160 60 L100 80 L20 90"),
          Neu<Pen>(Pinsel(Deckend), 2, PenLineJoin::Round, PenLineCap::Round)},
    Gestrichelt{
        PathGeometry::RoundedRectangle({0, 0, 160, 90}, 6, 6),
        Neu<Pen>(Pinsel(Deckend), 1.5, PenLineJoin::Miter, PenLineCap::Flat, 10, std::vector{3., 2.})};

void Formen(benchmark::State& zustand, const Form& form) {
    DrawingContext aufnahme;
    for (int i = 0; i < Anzahl; i++) {
        aufnahme.PushTransform(Matrix::CreateTranslation(Ort(i).X, Ort(i).Y));
        aufnahme.DrawGeometry(form.Stift ? nullptr : Pinsel(Deckend), form.Stift, form.Geometrie);
        aufnahme.Pop();
    }
    Zeichne(zustand, Hd, *aufnahme.Close());
}
void FormenCairo(benchmark::State& zustand, const Form& form) {
    ZeichneMitCairo(zustand, Hd, [&](const Vergleichsbild& bild) {
        for (int i = 0; i < Anzahl; i++) {
            // Begins again from the identity, or the shifts would add up from shape to shape and
            // frame to frame.
            cairo_identity_matrix(bild.Stift());
            cairo_translate(bild.Stift(), Ort(i).X, Ort(i).Y);
            bild.SetzeFarbe(Deckend);
            if (form.Stift)
                bild.Ziehe(*form.Geometrie, *form.Stift);
            else
                bild.Fuelle(*form.Geometrie);
        }
    });
}
ZEILE(Formen, RundesRechteck, Gefuellt);
ZEILE(Formen, GedrehtesRechteck, Schief);
ZEILE(Formen, RunderRahmen, Rand);
ZEILE(Formen, Symbol, Symbol);
ZEILE(Formen, Strich, Kontur);
ZEILE(Formen, StrichUmKurven, Kurve);
ZEILE(Formen, Gestrichelt, Gestrichelt);

// Gradients ---------------------------------------------------------------------------

const std::vector<GradientStop> Stopps{{0, {255, 30, 90, 200}}, {1, {255, 240, 180, 60}}};

struct Verlaufsart {
    Ref<Brush> Pinsel;
    cairo_pattern_t* Muster;
};
Verlaufsart Linear(Point bis) {
    return {Neu<LinearGradientBrush>(Stopps, Point{0, 0}, bis),
            cairo_pattern_create_linear(0, 0, bis.X, bis.Y)};
}
// The linear axes span the 400 by 300 rectangle from top to bottom and from corner to corner. The
// circle has a radius of 200 while the corners are 250 from its centre, so they lie beyond the
// last stop.
const Verlaufsart Senkrecht = Linear({0, 300}), Schraeg = Linear({400, 300}),
                  Rund{Neu<RadialGradientBrush>(Stopps, Point{200, 150}, 200, 200),
                       cairo_pattern_create_radial(200, 150, 0, 200, 150, 200)};

void Verlaeufe(benchmark::State& zustand, const Verlaufsart& verlauf) {
    DrawingContext aufnahme;
    aufnahme.DrawRectangle(verlauf.Pinsel, nullptr, {0, 0, 400, 300});
    Zeichne(zustand, Hd, *aufnahme.Close());
}
void VerlaeufeCairo(benchmark::State& zustand, const Verlaufsart& verlauf) {
    // The benchmark library may call this function several times, and those calls share the
    // pattern. Stops are added only while it has none, or they would pile up.
    if (int stopps = 0; cairo_pattern_get_color_stop_count(verlauf.Muster, &stopps), stopps == 0)
        for (const auto& [ort, f] : Stopps)
            cairo_pattern_add_color_stop_rgb(verlauf.Muster, ort, f.R / 255., f.G / 255., f.B / 255.);
    ZeichneMitCairo(zustand, Hd, [&](const Vergleichsbild& bild) {
        cairo_set_source(bild.Stift(), verlauf.Muster);
        cairo_rectangle(bild.Stift(), 0, 0, 400, 300);
        cairo_fill(bild.Stift());
    });
}
ZEILE(Verlaeufe, Senkrecht, Senkrecht);
ZEILE(Verlaeufe, Schraeg, Schraeg);
ZEILE(Verlaeufe, Rund, Rund);

// Pictures ------------------------------------------------------------------------------

struct Bildlage {
    Size Groesse;
    Matrix Transform;
};
// Scaled, the next four measure 1600 by 900, 1376 by 774, 1600 by 1040 and 1700 by 1020 on the
// screen. Genau is only moved by whole pixels, so its pixels fall exactly on those of the target.
const Bildlage Genau{{1600, 900}, Matrix::CreateTranslation(40, 30)},
    Halbiert{{3200, 1800}, Matrix::CreateScale(0.5, 0.5)},
    Verkleinert{{3200, 1800}, Matrix::CreateScale(0.43, 0.43)},
    EtwasKleiner{{2000, 1300}, Matrix::CreateScale(0.8, 0.8)},
    Vergroessert{{1000, 600}, Matrix::CreateScale(1.7, 1.7)},
    Gedreht{{1100, 700}, Matrix::CreateRotation(23) * Matrix::CreateTranslation(350, 10)};

/// Opaque, like a photograph.
std::vector<uint32_t> Foto(Size groesse) {
    // Filled row by row, with channels that wrap at 256. At x = 30, y = 100 red is 3000 / 300 =
    // 10, green 130 and blue 33, which makes 0xFF0A8221.
    std::vector<uint32_t> pixel;
    for (int y = 0; y < groesse.Height; y++)
        for (int x = 0; x < groesse.Width; x++)
            pixel.push_back(0xFF00'0000 | (x * y / 300 & 255) << 16 | ((x + y) & 255) << 8 | (y / 3 & 255));
    return pixel;
}
void Bilder(benchmark::State& zustand, const Bildlage& lage) {
    auto [breite, hoehe] = lage.Groesse;
    DrawingContext aufnahme;
    aufnahme.PushTransform(lage.Transform);
    aufnahme.DrawImage(Neu<BitmapSource>(GanzInt(breite), GanzInt(hoehe), Foto(lage.Groesse)),
                       {0, 0, breite, hoehe});
    aufnahme.Pop();
    Zeichne(zustand, Hd, *aufnahme.Close());
}
void BilderCairo(benchmark::State& zustand, const Bildlage& lage) {
    auto [breite, hoehe] = lage.Groesse;
    auto pixel = Foto(lage.Groesse);
    // cairo uses the pixels in place, so the vector has to outlive the surface. RGB24 ignores the
    // top byte, so the picture counts as opaque. The last argument is the length of a row in
    // bytes.
    cairo_surface_t* foto = cairo_image_surface_create_for_data(
        reinterpret_cast<unsigned char*>(pixel.data()), CAIRO_FORMAT_RGB24, GanzInt(breite), GanzInt(hoehe),
        GanzInt(breite) * 4);
    const Matrix& m = lage.Transform;
    const cairo_matrix_t matrix{m.M11, m.M12, m.M21, m.M22, m.OffsetX, m.OffsetY};
    ZeichneMitCairo(zustand, Hd, [&](const Vergleichsbild& bild) {
        // Has to come before the source, which is tied to the matrix in force when it is set.
        cairo_set_matrix(bild.Stift(), &matrix);
        cairo_set_source_surface(bild.Stift(), foto, 0, 0);
        // The filter belongs to the pattern that setting the source has just created, so it must
        // be set anew in each frame.
        cairo_pattern_set_filter(cairo_get_source(bild.Stift()), CAIRO_FILTER_BILINEAR);
        cairo_rectangle(bild.Stift(), 0, 0, breite, hoehe);
        cairo_fill(bild.Stift());
    });
    cairo_surface_destroy(foto);
}
ZEILE(Bilder, Genau, Genau);
ZEILE(Bilder, Halbiert, Halbiert);
ZEILE(Bilder, Verkleinert, Verkleinert);
ZEILE(Bilder, EtwasKleiner, EtwasKleiner);
ZEILE(Bilder, Vergroessert, Vergroessert);
ZEILE(Bilder, Gedreht, Gedreht);

/// Icons, drawn smaller than they are.
void Symbole(benchmark::State& zustand, double gross, double klein, double bruchteil) {
    auto symbol = Neu<BitmapSource>(GanzInt(gross), GanzInt(gross), Foto({gross, gross}));
    DrawingContext aufnahme;
    for (int i = 0; i < Anzahl; i++)
        aufnahme.DrawImage(symbol, {Ort(i).X + bruchteil, Ort(i).Y + bruchteil, klein, klein});
    Zeichne(zustand, Hd, *aufnahme.Close());
}
void SymboleCairo(benchmark::State& zustand, double gross, double klein, double bruchteil) {
    auto pixel = Foto({gross, gross});
    cairo_surface_t* symbol = cairo_image_surface_create_for_data(
        reinterpret_cast<unsigned char*>(pixel.data()), CAIRO_FORMAT_RGB24, GanzInt(gross), GanzInt(gross),
        GanzInt(gross) * 4);
    ZeichneMitCairo(zustand, Hd, [&](const Vergleichsbild& bild) {
        for (int i = 0; i < Anzahl; i++) {
            cairo_identity_matrix(bild.Stift());
            cairo_translate(bild.Stift(), Ort(i).X + bruchteil, Ort(i).Y + bruchteil);
            // With this scale, 20 / 48 in the first row below, the rectangle can be given in
            // pixels of the picture.
            cairo_scale(bild.Stift(), klein / gross, klein / gross);
            cairo_set_source_surface(bild.Stift(), symbol, 0, 0);
            cairo_rectangle(bild.Stift(), 0, 0, gross, gross);
            cairo_fill(bild.Stift());
        }
    });
    cairo_surface_destroy(symbol);
}
// Genau puts icons of 20 on whole pixels. The next row moves icons of 24 by 0.4, so all their
// edges cut through pixels.
ZEILE(Symbole, Genau, 48, 20, 0);
ZEILE(Symbole, ZwischenPixeln, 64, 24, 0.4);

// Text ----------------------------------------------------------------------------------

constexpr std::u16string_view Quelltext =
    u"    for (const auto& zeile : zeilen) if (zeile.IstSichtbar()) Zeichne(zeile); // ";

/// A screen full of source text, at the size that suits it.
struct Textseite {
    explicit Textseite(Size groesse) : Groesse(groesse) {
        Musterschrift schrift;
        // y is the baseline, so the first line sits one line height down. Lines are 18 high at
        // 1080 and 36 at 2160, which gives 59 of them either way.
        for (double y = Zeilenhoehe(); y < groesse.Height; y += Zeilenhoehe()) {
            std::u16string text;
            // Counts a character as 0.602 of Em, so a width of 1920 takes 244 characters. Adding y
            // to the index lets lines start at different places in the sample.
            while (text.size() * Em() * 0.602 < groesse.Width - Em())
                text += Quelltext[(text.size() + size_t(y)) % Quelltext.size()];
            Zeilen.push_back(schrift.Setze(text, Em(), {4, y}));
        }
    }
    double Em() const { return Groesse.Height / 1080 * 13; }
    // Rounded so that baselines fall on whole pixels: 13 * 1.4 = 18.2 becomes 18.
    double Zeilenhoehe() const { return std::round(Em() * 1.4); }

    Size Groesse;
    std::vector<Ref<GlyphRun>> Zeilen;
};

/// The whole page is recorded, as after every change, even if only one line of it is drawn.
void Text(benchmark::State& zustand, Size groesse, Color farbe, bool nurEineZeile) {
    Textseite seite(groesse);
    DrawingContext aufnahme;
    aufnahme.DrawRectangle(Pinsel({255, 255, 255, 255}), nullptr, {0, 0, groesse.Width, groesse.Height});
    for (const Ref<GlyphRun>& zeile : seite.Zeilen)
        aufnahme.DrawGlyphRun(Pinsel(farbe), zeile);
    PixelRechteck bereich{0, 0, INT32_MAX, INT32_MAX};
    // Aims at the tenth line, the one TextCairo keeps as zeilen[9]. At 1080 its baseline is 180,
    // and the area starts at 9.3 * 18 = 167.4, brought to a whole pixel, and is 18 high.
    if (nurEineZeile)
        bereich = {0, GanzInt(seite.Zeilenhoehe() * 9.3), INT32_MAX, GanzInt(seite.Zeilenhoehe())};
    Zeichne(zustand, groesse, *aufnahme.Close(), bereich);
}
void TextCairo(benchmark::State& zustand, Size groesse, Color farbe, bool nurEineZeile) {
    Textseite seite(groesse);
    // Glyph ids mean something only within one font, so WaehleSchrift has to pick the font that
    // the runs were set in.
    std::vector<std::vector<cairo_glyph_t>> zeilen;
    for (const Ref<GlyphRun>& lauf : seite.Zeilen) {
        auto& zeile = zeilen.emplace_back();
        for (size_t i = 0; i < lauf->Count(); i++)
            zeile.push_back(
                {size_t(lauf->GlyphIds()[i]), lauf->Origin().X + lauf->Positions()[i].X, lauf->Origin().Y});
    }
    if (nurEineZeile)
        zeilen = {zeilen[9]};
    ZeichneMitCairo(zustand, groesse, [&](const Vergleichsbild& bild) {
        cairo_t* stift = bild.Stift();
        bild.SetzeFarbe({255, 255, 255, 255});
        cairo_rectangle(stift, 0, 0, groesse.Width, nurEineZeile ? seite.Zeilenhoehe() : groesse.Height);
        cairo_fill(stift);
        cairo_set_font_size(stift, seite.Em());
        bild.SetzeFarbe(farbe);
        for (const auto& zeile : zeilen)
            cairo_show_glyphs(stift, zeile.data(), static_cast<int>(zeile.size()));
    });
}
// Schwarz is opaque. Themenfarbe has an alpha of 228, so in its rows even fully covered pixels
// have to be mixed with the ground.
ZEILE(Text, Seite1080, Hd, Schwarz, false);
ZEILE(Text, Seite1080InThemenfarbe, Hd, Themenfarbe, false);
ZEILE(Text, Seite2160, Uhd, Schwarz, false);
ZEILE(Text, Seite2160InThemenfarbe, Uhd, Themenfarbe, false);
ZEILE(Text, Zeile1080, Hd, Themenfarbe, true);
ZEILE(Text, Zeile2160, Uhd, Themenfarbe, true);

} // namespace
} // namespace Tervan::UI::Raster
