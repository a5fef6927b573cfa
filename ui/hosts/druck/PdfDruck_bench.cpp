/*
 * Measures how long a recorded page of text takes to become a PDF, once through PdfDruck and once
 * through cairo. Both benchmarks build the same job with Textseite before the clock runs, and both
 * sinks only add up lengths, so neither storing the file nor laying out the text is timed.
 * Berichte then shows glyphs and size, so that the two files can be compared as well as the times.
 */
#include "ui/hosts/druck/PdfDruck.h"

#include "basis/dateien/Datei.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/schrift/TextFormatierer.h"
#include "ui/media/schrift/TextZeichner.h"

#include <benchmark/benchmark.h>
#include <cairo/cairo-ft.h>
#include <cairo/cairo-pdf.h>

// A page full of text, from its recording to the finished file, here and with cairo.

namespace Tervan::UI::Hosts::Drucken {
namespace {

constexpr const char* Datei = "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf";

// A4 is about 794 units wide, so lines of up to 700 units from x = 40 leave some 54 free at the
// right.
Ref<Dienste::Druckauftrag> Textseite() {
    auto schrift =
        Media::Schrift::Laden(LiesDatei(u"/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", 1 << 30));
    std::u16string text;
    for (int i = 0; i < 60; i++)
        text += u"Zwölf Boxkämpfer jagen Viktor quer über den großen Sylter Deich. ";
    Media::DrawingContext dc;
    auto layout = Media::TextFormatierer{}.Formatiere(text, schrift, 12, 700, Media::TextAusrichtung::Links);
    Media::TextZeichner::DrawTextLayout(dc, Neu<Media::SolidColorBrush>(Media::Color{255, 0, 0, 0}), *layout,
                                        {40, 40});
    return Neu<Dienste::Druckauftrag>(u"Text", Dienste::Seitenformat::A4().Groesse(),
                                      std::vector{dc.Close()});
}

// Glyphs are counted in the recording, not in the file; commands without a glyph run add nothing.
void Berichte(benchmark::State& zustand, const Dienste::Druckauftrag& auftrag, size_t bytes) {
    size_t glyphen = 0;
    for (auto& befehl : auftrag.Seiten()[0]->Commands())
        glyphen += befehl.GlyphRun ? befehl.GlyphRun->Count() : 0;
    zustand.counters["Glyphen"] = static_cast<double>(glyphen);
    zustand.counters["KB"] = static_cast<double>(bytes) / 1024;
}

void Seite(benchmark::State& zustand) {
    auto auftrag = Textseite();
    size_t bytes = 0;
    for (auto _ : zustand) {
        // Starts again each round, so that the counter shows the size of one file and not the sum
        // of all rounds.
        bytes = 0;
        PdfDruck::Schreibe(*auftrag, [&](std::string_view teil) { bytes += teil.size(); });
    }
    Berichte(zustand, *auftrag, bytes);
}
BENCHMARK(Seite)->Unit(benchmark::kMillisecond);

void SeiteCairo(benchmark::State& zustand) {
    auto auftrag = Textseite();
    FT_Library bibliothek;
    FT_Face face;
    FT_Init_FreeType(&bibliothek);
    FT_New_Face(bibliothek, Datei, 0, &face);
    cairo_font_face_t* schrift = cairo_ft_font_face_create_for_ft_face(face, FT_LOAD_NO_HINTING);
    size_t bytes = 0;
    std::vector<cairo_glyph_t> glyphen;
    for (auto _ : zustand) {
        bytes = 0;
        auto* ziel = cairo_pdf_surface_create_for_stream(
            [](void* summe, const unsigned char*, unsigned laenge) {
                *static_cast<size_t*>(summe) += laenge;
                return CAIRO_STATUS_SUCCESS;
            },
            &bytes, 595, 842);
        cairo_t* cr = cairo_create(ziel);
        // The surface is A4 in points, the recording in units of 1/96 inch: 72 / 96 = 0.75.
        cairo_scale(cr, 0.75, 0.75);
        cairo_set_font_face(cr, schrift);
        for (auto& befehl : auftrag->Seiten()[0]->Commands()) {
            if (!befehl.GlyphRun)
                continue;
            auto& lauf = *befehl.GlyphRun;
            cairo_set_font_size(cr, lauf.EmSize());
            glyphen.clear();
            for (size_t i = 0; i < lauf.Count(); i++) {
                // The run holds its positions relative to its origin, cairo wants them absolute.
                Media::Point ort = lauf.Origin() + lauf.Positions()[i];
                glyphen.push_back({static_cast<unsigned long>(lauf.GlyphIds()[i]), ort.X, ort.Y});
            }
            cairo_show_glyphs(cr, glyphen.data(), static_cast<int>(glyphen.size()));
        }
        cairo_destroy(cr);
        // Finishing sends the rest of the PDF through the callback, so it belongs to the timed
        // part, and bytes is complete only after it.
        cairo_surface_finish(ziel);
        cairo_surface_destroy(ziel);
    }
    cairo_font_face_destroy(schrift);
    Berichte(zustand, *auftrag, bytes);
}
BENCHMARK(SeiteCairo)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Tervan::UI::Hosts::Drucken
