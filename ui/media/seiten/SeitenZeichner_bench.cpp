/*
 * Measures how long it takes to turn a set of SVG files into pixels, once with this library and
 * once with librsvg. The files are read into memory once and shared by both benchmarks. A round
 * draws the whole set, so the reported time is that of the set, while the item rate counts single
 * files.
 */
#include "ui/media/seiten/SeitenZeichner.h"

#include "basis/dateien/Datei.h"
#include "basis/proben/Testdaten.h"
#include "basis/text/Text.h"
#include "ui/media/raster/Rasterisierer.h"

#include <benchmark/benchmark.h>
#include <librsvg/rsvg.h>

// Icons from their bytes to pixels, here and with librsvg. TERVAN_SVG=FOLDER takes other ones.

namespace Tervan::UI::Media {
namespace {

const std::vector<Bytes>& Dateien() {
    // Read at the first call and kept until the program ends.
    static const std::vector<Bytes> dateien = [] {
        const char* ordner = std::getenv("TERVAN_SVG");
        std::vector<Bytes> gelesen;
        for (auto& eintrag : LiesOrdner(VonUtf8(ordner ? ordner : Testdaten)))
            if (eintrag.pfad.ends_with(u".svg"))
                gelesen.push_back(LiesDatei(eintrag.pfad, 1 << 30));
        return gelesen;
    }();
    return dateien;
}

template <typename F>
void FuerJede(benchmark::State& zustand, F&& zeichne) {
    for (auto _ : zustand)
        for (const Bytes& datei : Dateien())
            zeichne(datei);
    // Ten rounds over 50 files count as 500 items.
    zustand.SetItemsProcessed(zustand.iterations() * static_cast<int64_t>(Dateien().size()));
}

void Symbole(benchmark::State& zustand) {
    const auto px = static_cast<int32_t>(zustand.range(0));
    // Lives across the rounds, while page and surface are made anew for each file.
    Raster::Rasterisierer rasterisierer;
    FuerJede(zustand, [&](const Bytes& datei) {
        Global::Szenen::Anzeigeliste liste{static_cast<double>(px), static_cast<double>(px)};
        liste.Elemente.push_back(
            {.Inhalt = Global::Szenen::AnzeigeSvg{datei, 0, 0, liste.Breite, liste.Hoehe, true}});
        auto seite = SeitenZeichner::Zeichne(liste);
        auto flaeche = Neu<Raster::PixelFlaeche>(px, px);
        rasterisierer.Zeichne(*seite.Zeichnung, *flaeche, 1, flaeche->Gesamt());
    });
}
BENCHMARK(Symbole)->Arg(24)->Arg(128)->Unit(benchmark::kMillisecond);

void SymboleLibrsvg(benchmark::State& zustand) {
    const auto px = static_cast<int>(zustand.range(0));
    FuerJede(zustand, [&](const Bytes& datei) {
        // Null for a file that librsvg can't read; nothing is owned yet then, so it can return at
        // once.
        RsvgHandle* bild = rsvg_handle_new_from_data(datei.data(), datei.size(), nullptr);
        if (!bild)
            return;
        cairo_surface_t* flaeche = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, px, px);
        cairo_t* cairo = cairo_create(flaeche);
        // Scales the picture to the size that the other benchmark draws.
        const RsvgRectangle rahmen{0, 0, double(px), double(px)};
        rsvg_handle_render_document(bild, cairo, &rahmen, nullptr);
        // These three are owned here; without the releases, memory would grow with each round.
        cairo_destroy(cairo);
        cairo_surface_destroy(flaeche);
        g_object_unref(bild);
    });
}
BENCHMARK(SymboleLibrsvg)->Arg(24)->Arg(128)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Tervan::UI::Media
