#include "ui/media/raster/Musterschrift.h"
#include "ui/media/raster/Vergleich.h"

#include <benchmark/benchmark.h>

// Every row draws the same thing twice: with the rasterizer, from a finished recording, and with cairo.

namespace Tervan::UI::Raster {
namespace {

using namespace Media;

constexpr int Anzahl = 100; // of small things in one picture
constexpr Color Deckend{255, 40, 90, 160}, Durchscheinend{140, 40, 90, 160}, Textfarbe{0xE4, 0, 0, 0};

Point Ort(int i) { return {double(i * 173 % 1700), double(i * 97 % 900)}; }
Ref<SolidColorBrush> Pinsel(Color farbe) { return Neu<SolidColorBrush>(farbe); }

void Zeichne(benchmark::State& zustand, int32_t breite, int32_t hoehe, DrawingContext& aufnahme) {
    Ref<DrawingList> liste = aufnahme.Close();
    auto flaeche = Neu<PixelFlaeche>(breite, hoehe);
    std::ranges::fill(flaeche->Pixel(), 0xFFFF'FFFF);
    Rasterisierer rasterisierer;
    for (auto _ : zustand)
        rasterisierer.Zeichne(*liste, *flaeche, 1, flaeche->Gesamt());
}

void WaehleSchrift(cairo_t* stift) {
    cairo_font_options_t* wahl = cairo_font_options_create();
    cairo_font_options_set_hint_style(wahl, CAIRO_HINT_STYLE_NONE);
    cairo_font_options_set_antialias(wahl, CAIRO_ANTIALIAS_GRAY);
    cairo_select_font_face(stift, "DejaVu Sans Mono", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_NORMAL);
    cairo_set_font_options(stift, wahl);
    cairo_font_options_destroy(wahl);
}

template <typename F>
void ZeichneMitCairo(benchmark::State& zustand, int32_t breite, int32_t hoehe, F&& zeichne) {
    Vergleichsbild bild(breite, hoehe);
    bild.SetzeFarbe({255, 255, 255, 255});
    cairo_paint(bild.Stift());
    WaehleSchrift(bild.Stift());
    for (auto _ : zustand)
        zeichne(bild);
}

// Rectangles ----------------------------------------------------------------------

constexpr Size Klein{120, 32}, Vollbild{3840, 2160};

void Rechtecke(benchmark::State& zustand, Color farbe, Size groesse, int anzahl) {
    DrawingContext aufnahme;
    for (int i = 0; i < anzahl; i++)
        aufnahme.DrawRectangle(Pinsel(farbe), nullptr, {Ort(i).X, Ort(i).Y, groesse.Width, groesse.Height});
    Zeichne(zustand, 3840, 2160, aufnahme);
}
void RechteckeCairo(benchmark::State& zustand, Color farbe, Size groesse, int anzahl) {
    ZeichneMitCairo(zustand, 3840, 2160, [&](const Vergleichsbild& bild) {
        for (int i = 0; i < anzahl; i++) {
            bild.SetzeFarbe(farbe);
            cairo_rectangle(bild.Stift(), Ort(i).X, Ort(i).Y, groesse.Width, groesse.Height);
            cairo_fill(bild.Stift());
        }
    });
}
#define ZEILE(Name, ...)                                                                                     \
    BENCHMARK_CAPTURE(Name, __VA_ARGS__)->Unit(benchmark::kMicrosecond);                                     \
    BENCHMARK_CAPTURE(Name##Cairo, __VA_ARGS__)->Unit(benchmark::kMicrosecond)
ZEILE(Rechtecke, Deckend, Deckend, Klein, Anzahl);
ZEILE(Rechtecke, Durchscheinend, Durchscheinend, Klein, Anzahl);
ZEILE(Rechtecke, VollbildDeckend, Deckend, Vollbild, 1);
ZEILE(Rechtecke, VollbildDurchscheinend, Durchscheinend, Vollbild, 1);

// Shapes ------------------------------------------------------------------------------

struct Form {
    Ref<PathGeometry> Geometrie;
    Ref<Pen> Stift;
};

Ref<PathGeometry> Rahmen() {
    auto rahmen = PathGeometry::EigenerPuffer(true, 2, FillRule::EvenOdd);
    rahmen->SetzeRund(0, 0, 0, 160, 90, {Size{6, 6}, {6, 6}, {6, 6}, {6, 6}});
    rahmen->SetzeRund(1, 1, 1, 159, 89, {Size{5, 5}, {5, 5}, {5, 5}, {5, 5}});
    return rahmen->Fertig().Versiegle();
}
const Form Gefuellt{PathGeometry::RoundedRectangle({0, 0, 160, 90}, 6, 6)}, Rand{Rahmen()},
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
    Zeichne(zustand, 1920, 1080, aufnahme);
}
void FormenCairo(benchmark::State& zustand, const Form& form) {
    ZeichneMitCairo(zustand, 1920, 1080, [&](const Vergleichsbild& bild) {
        for (int i = 0; i < Anzahl; i++) {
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
const Verlaufsart Senkrecht = Linear({0, 300}), Schraeg = Linear({400, 300}),
                  Rund{Neu<RadialGradientBrush>(Stopps, Point{200, 150}, 200, 200),
                       cairo_pattern_create_radial(200, 150, 0, 200, 150, 200)};

void Verlaeufe(benchmark::State& zustand, const Verlaufsart& verlauf) {
    DrawingContext aufnahme;
    aufnahme.DrawRectangle(verlauf.Pinsel, nullptr, {0, 0, 400, 300});
    Zeichne(zustand, 1920, 1080, aufnahme);
}
void VerlaeufeCairo(benchmark::State& zustand, const Verlaufsart& verlauf) {
    if (int stopps = 0; cairo_pattern_get_color_stop_count(verlauf.Muster, &stopps), stopps == 0)
        for (const auto& [ort, f] : Stopps)
            cairo_pattern_add_color_stop_rgb(verlauf.Muster, ort, f.R / 255., f.G / 255., f.B / 255.);
    ZeichneMitCairo(zustand, 1920, 1080, [&](const Vergleichsbild& bild) {
        cairo_set_source(bild.Stift(), verlauf.Muster);
        cairo_rectangle(bild.Stift(), 0, 0, 400, 300);
        cairo_fill(bild.Stift());
    });
}
ZEILE(Verlaeufe, Senkrecht, Senkrecht);
ZEILE(Verlaeufe, Schraeg, Schraeg);
ZEILE(Verlaeufe, Rund, Rund);

// Text ----------------------------------------------------------------------------------

constexpr std::u16string_view Quelltext =
    u"    for (const auto& zeile : zeilen) if (zeile.IstSichtbar()) Zeichne(zeile); // ";

/// Lines of source text over the whole width.
struct Textseite {
    Textseite(int32_t breite, int32_t hoehe, double groesse)
        : Breite(breite), Hoehe(hoehe), Groesse(groesse) {
        auto schrift = Neu<Musterschrift>();
        for (double y = Zeilenhoehe(); y < hoehe; y += Zeilenhoehe()) {
            std::u16string text;
            while (text.size() * groesse * 0.602 < breite - groesse)
                text += Quelltext[(text.size() + size_t(y)) % Quelltext.size()];
            Zeilen.push_back(schrift->Setze(text, groesse, {4, y}));
        }
    }
    double Zeilenhoehe() const { return std::round(Groesse * 1.4); }
    Ref<DrawingList> Aufnahme(Color farbe) const {
        DrawingContext aufnahme;
        aufnahme.DrawRectangle(Pinsel({255, 255, 255, 255}), nullptr, {0, 0, double(Breite), double(Hoehe)});
        for (const Ref<GlyphRun>& zeile : Zeilen)
            aufnahme.DrawGlyphRun(Pinsel(farbe), zeile);
        return aufnahme.Close();
    }

    int32_t Breite, Hoehe;
    double Groesse;
    std::vector<Ref<GlyphRun>> Zeilen;
};

/// The size of the text, as a screen of that height shows it.
double Groesse(int32_t hoehe) { return hoehe / 1080 * 13; }

void Text(benchmark::State& zustand, int32_t breite, int32_t hoehe, Color farbe, bool nurEineZeile) {
    Textseite seite(breite, hoehe, Groesse(hoehe));
    auto liste = seite.Aufnahme(farbe);
    auto flaeche = Neu<PixelFlaeche>(breite, hoehe);
    PixelRechteck bereich = flaeche->Gesamt();
    if (nurEineZeile)
        bereich = {0, static_cast<int32_t>(seite.Zeilenhoehe() * 9.3), breite,
                   static_cast<int32_t>(seite.Zeilenhoehe())};
    Rasterisierer rasterisierer;
    for (auto _ : zustand)
        rasterisierer.Zeichne(*liste, *flaeche, 1, bereich);
}
void TextCairo(benchmark::State& zustand, int32_t breite, int32_t hoehe, Color farbe, bool nurEineZeile) {
    Textseite seite(breite, hoehe, Groesse(hoehe));
    std::vector<std::vector<cairo_glyph_t>> zeilen;
    for (const Ref<GlyphRun>& lauf : seite.Zeilen) {
        auto& zeile = zeilen.emplace_back();
        for (size_t i = 0; i < lauf->Count(); i++)
            zeile.push_back(
                {size_t(lauf->GlyphIds()[i]), lauf->Origin().X + lauf->Positions()[i].X, lauf->Origin().Y});
    }
    if (nurEineZeile)
        zeilen = {zeilen[9]};
    ZeichneMitCairo(zustand, breite, hoehe, [&](const Vergleichsbild& bild) {
        cairo_t* stift = bild.Stift();
        cairo_set_font_size(stift, seite.Groesse);
        bild.SetzeFarbe({255, 255, 255, 255});
        cairo_rectangle(stift, 0, 0, breite, nurEineZeile ? seite.Zeilenhoehe() : hoehe);
        cairo_fill(stift);
        bild.SetzeFarbe(farbe);
        for (const auto& zeile : zeilen)
            cairo_show_glyphs(stift, zeile.data(), static_cast<int>(zeile.size()));
    });
}
ZEILE(Text, Seite1080, 1920, 1080, {255, 0, 0, 0}, false);
ZEILE(Text, Seite1080InThemenfarbe, 1920, 1080, Textfarbe, false);
ZEILE(Text, Seite2160, 3840, 2160, {255, 0, 0, 0}, false);
ZEILE(Text, Seite2160InThemenfarbe, 3840, 2160, Textfarbe, false);
ZEILE(Text, Zeile1080, 1920, 1080, Textfarbe, true);
ZEILE(Text, Zeile2160, 3840, 2160, Textfarbe, true);

} // namespace
} // namespace Tervan::UI::Raster
