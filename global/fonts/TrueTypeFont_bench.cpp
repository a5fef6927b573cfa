/*
 * Times this library and FreeType on the same tasks and the same font files: opening with a
 * thousand outlines, opening with names, and character lookup. Each task has a twin whose name
 * ends in FreeType, and the two figures are meant to be read side by side. Font bytes for the
 * opening tasks are loaded before the timed loop, so disk access does not count. The fonts must be
 * installed at the fixed paths.
 */
#include "global/fonts/Testschrift.h"

#include <benchmark/benchmark.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace Tervan::Global::Fonts {
namespace {

constexpr const char* TrueType = "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf";
constexpr const char* Cff = "/usr/share/texmf/fonts/opentype/public/tex-gyre/texgyreheros-regular.otf";

/// Adds up the points, so that nothing is left out as unused.
struct Summe final : IGlyphOutlineSink {
    // Only end points are added, in all four methods. The FreeType callbacks can therefore pass
    // zeros for the control points.
    double Wert = 0;
    void MoveTo(double x, double y) override { Wert += x + y; }
    void LineTo(double x, double y) override { Wert += x + y; }
    void QuadraticTo(double, double, double x, double y) override { Wert += x + y; }
    void CubicTo(double, double, double, double, double x, double y) override { Wert += x + y; }
};

void OeffnenUndTausendUmrisse(benchmark::State& zustand, const char* pfad) {
    Bytes datei = LiesDatei(pfad);
    for (auto _ : zustand) {
        // Parse takes its bytes by value, so `datei` remains for the next round. Opening is part
        // of the measured time.
        auto leser = GlyphBoundsReader::Create(TrueTypeFont::Parse(datei));
        Summe summe;
        for (int glyphe = 0; glyphe < 1000; glyphe++)
            leser.TryGetOutline(glyphe, summe);
        benchmark::DoNotOptimize(summe.Wert);
    }
}
// The second argument names the case in the report, the third is the path constant.
BENCHMARK_CAPTURE(OeffnenUndTausendUmrisse, TrueType, TrueType);
BENCHMARK_CAPTURE(OeffnenUndTausendUmrisse, Cff, Cff);

void OeffnenUndTausendUmrisseFreeType(benchmark::State& zustand, const char* pfad) {
    Bytes datei = LiesDatei(pfad);
    FT_Library bibliothek;
    FT_Init_FreeType(&bibliothek);
    // FreeType wants plain C callbacks: lambdas without captures convert to them, and the sum
    // travels through the void pointer. The comma operator returns 0, which means success; any
    // other value would stop the walk. The last two fields, shift and delta, leave the coordinates
    // unchanged.
    FT_Outline_Funcs funktionen{
        [](const FT_Vector* p, void* ziel) { return static_cast<Summe*>(ziel)->MoveTo(p->x, p->y), 0; },
        [](const FT_Vector* p, void* ziel) { return static_cast<Summe*>(ziel)->LineTo(p->x, p->y), 0; },
        [](const FT_Vector*, const FT_Vector* p, void* ziel) {
            return static_cast<Summe*>(ziel)->QuadraticTo(0, 0, p->x, p->y), 0;
        },
        [](const FT_Vector*, const FT_Vector*, const FT_Vector* p, void* ziel) {
            return static_cast<Summe*>(ziel)->CubicTo(0, 0, 0, 0, p->x, p->y), 0;
        },
        0,
        0};
    for (auto _ : zustand) {
        FT_Face face;
        // FreeType does not copy the memory, so `datei` must outlive the face.
        FT_New_Memory_Face(bibliothek, datei.data(), static_cast<FT_Long>(datei.size()), 0, &face);
        Summe summe;
        for (FT_UInt glyphe = 0; glyphe < 1000; glyphe++) {
            // Unscaled outlines come in font units, so no size has to be set first.
            FT_Load_Glyph(face, glyphe, FT_LOAD_NO_SCALE | FT_LOAD_NO_HINTING);
            FT_Outline_Decompose(&face->glyph->outline, &funktionen, &summe);
        }
        benchmark::DoNotOptimize(summe.Wert);
        // Closing belongs in the loop, as the other side also lets go of its font in every round.
        FT_Done_Face(face);
    }
    FT_Done_FreeType(bibliothek);
}
BENCHMARK_CAPTURE(OeffnenUndTausendUmrisseFreeType, TrueType, TrueType);
BENCHMARK_CAPTURE(OeffnenUndTausendUmrisseFreeType, Cff, Cff);

/// What listing the installed fonts costs for each of them.
void NamenUndMasse(benchmark::State& zustand) {
    Bytes datei = LiesDatei(TrueType);
    for (auto _ : zustand) {
        auto font = TrueTypeFont::Parse(datei);
        benchmark::DoNotOptimize(font->FamilyName());
        benchmark::DoNotOptimize(font->SubfamilyName());
        benchmark::DoNotOptimize(font->Ascender());
    }
}
BENCHMARK(NamenUndMasse);

void NamenUndMasseFreeType(benchmark::State& zustand) {
    Bytes datei = LiesDatei(TrueType);
    FT_Library bibliothek;
    FT_Init_FreeType(&bibliothek);
    for (auto _ : zustand) {
        FT_Face face;
        FT_New_Memory_Face(bibliothek, datei.data(), static_cast<FT_Long>(datei.size()), 0, &face);
        // FreeType has already filled in this name while opening; here only the pointer is read.
        benchmark::DoNotOptimize(face->family_name);
        FT_Done_Face(face);
    }
    FT_Done_FreeType(bibliothek);
}
BENCHMARK(NamenUndMasseFreeType);

void ZeichenNachschlagen(benchmark::State& zustand) {
    // The font is opened once, outside the loop. The first lookup also obtains the derived Cmap,
    // which later ones reuse.
    auto font = TrueTypeFont::Parse(LiesDatei(TrueType));
    for (auto _ : zustand)
        for (char32_t zeichen = 0x20; zeichen < 0x420; zeichen++)
            benchmark::DoNotOptimize(font->GidForCodepoint(zeichen));
    // 0x420 - 0x20 = 0x400 = 1024 lookups in each round.
    zustand.SetItemsProcessed(zustand.iterations() * 1024);
}
BENCHMARK(ZeichenNachschlagen);

void ZeichenNachschlagenFreeType(benchmark::State& zustand) {
    FT_Library bibliothek;
    FT_Init_FreeType(&bibliothek);
    FT_Face face;
    FT_New_Face(bibliothek, TrueType, 0, &face);
    for (auto _ : zustand)
        for (FT_ULong zeichen = 0x20; zeichen < 0x420; zeichen++)
            benchmark::DoNotOptimize(FT_Get_Char_Index(face, zeichen));
    zustand.SetItemsProcessed(zustand.iterations() * 1024);
    // This also frees the face, which has no FT_Done_Face of its own.
    FT_Done_FreeType(bibliothek);
}
BENCHMARK(ZeichenNachschlagenFreeType);

} // namespace
} // namespace Tervan::Global::Fonts
