/*
 * Measures what it costs to record a page of 5000 small elements, not to paint it. One benchmark
 * records everything into a single list, one assembles the page from kept recordings, one creates
 * the list of each element anew, and one does similar work with a cairo recording surface. All
 * report elements as items, so their rates can be set side by side.
 */
#include "ui/media/DrawingContext.h"

#include "ui/media/Pen.h"

#include <benchmark/benchmark.h>
#include <cairo/cairo.h>

namespace Tervan::UI::Media {
namespace {

/// A page of small elements: each a filled rectangle with a line below it, at a place of its own.
constexpr int Elemente = 5000;
constexpr Rect Flaeche{0, 0, 60, 20};

const Ref<Brush> pinsel = Neu<SolidColorBrush>(Color{255, 30, 60, 90});
const Ref<Pen> stift = Neu<Pen>(pinsel, 1);

void ZeichneElement(DrawingContext& zeichnung) {
    zeichnung.DrawRectangle(pinsel, nullptr, Flaeche);
    zeichnung.DrawLine(stift, {0, 20}, {60, 20});
}

// Twenty columns, with places 64 by 24 apart. Element 45 sits in column 5 of row 2, at 320, 48;
// the integer division has to come before the multiplication.
Matrix Ort(int element) { return Matrix::CreateTranslation(element % 20 * 64, element / 20 * 24); }

/// Everything drawn anew into the same list.
void SeiteNeuGezeichnet(benchmark::State& zustand) {
    // Created outside the timed loop, so that later rounds record over what earlier ones left in
    // the list.
    Ref<DrawingList> liste = DrawingList::CreateReusable();
    DrawingContext zeichnung;
    for (auto _ : zustand) {
        zeichnung.Open(liste);
        for (int i = 0; i < Elemente; i++) {
            // Each element adds four commands, push, rectangle, line and pop, which makes 20000
            // for the page.
            zeichnung.PushTransform(Ort(i));
            ZeichneElement(zeichnung);
            zeichnung.Pop();
        }
        zeichnung.Close();
    }
    zustand.SetItemsProcessed(zustand.iterations() * Elemente);
}
BENCHMARK(SeiteNeuGezeichnet);

/// As a window does for each frame: the elements keep their recordings, the page puts them together.
void SeiteAusAufnahmen(benchmark::State& zustand) {
    DrawingContext zeichnung;
    std::vector<Ref<DrawingList>> elemente;
    // Not timed: each element is recorded once, into a list of its own. The loop below only copies
    // these commands between a push and a pop.
    for (int i = 0; i < Elemente; i++) {
        zeichnung.Open(elemente.emplace_back(DrawingList::CreateReusable()));
        ZeichneElement(zeichnung);
        zeichnung.Close();
    }
    Ref<DrawingList> seite = DrawingList::CreateReusable();
    for (auto _ : zustand) {
        zeichnung.Open(seite);
        for (int i = 0; i < Elemente; i++) {
            zeichnung.PushTransform(Ort(i));
            zeichnung.DrawDrawing(*elemente[i]);
            zeichnung.Pop();
        }
        zeichnung.Close();
    }
    zustand.SetItemsProcessed(zustand.iterations() * Elemente);
}
BENCHMARK(SeiteAusAufnahmen);

/// The first recording of elements that did not exist before.
void NeueElemente(benchmark::State& zustand) {
    DrawingContext zeichnung;
    for (auto _ : zustand) {
        // Lives inside the loop, so releasing the lists is timed along with filling them.
        std::vector<Ref<DrawingList>> elemente;
        for (int i = 0; i < Elemente; i++) {
            zeichnung.Open(elemente.emplace_back(DrawingList::CreateReusable()));
            ZeichneElement(zeichnung);
            zeichnung.Close();
        }
    }
    zustand.SetItemsProcessed(zustand.iterations() * Elemente);
}
BENCHMARK(NeueElemente);

void SeiteCairo(benchmark::State& zustand) {
    for (auto _ : zustand) {
        // Surface and context are made and released within each round, so their cost is part of
        // the result. Without extents the surface is unbounded.
        cairo_surface_t* seite = cairo_recording_surface_create(CAIRO_CONTENT_COLOR_ALPHA, nullptr);
        cairo_t* cairo = cairo_create(seite);
        cairo_set_source_rgb(cairo, 0.1, 0.2, 0.4);
        cairo_set_line_width(cairo, 1);
        for (int i = 0; i < Elemente; i++) {
            cairo_save(cairo);
            Matrix ort = Ort(i);
            cairo_translate(cairo, ort.OffsetX, ort.OffsetY);
            cairo_rectangle(cairo, Flaeche.X, Flaeche.Y, Flaeche.Width, Flaeche.Height);
            // Filling also clears the path, so the line below begins a new one.
            cairo_fill(cairo);
            cairo_move_to(cairo, 0, 20);
            cairo_line_to(cairo, 60, 20);
            cairo_stroke(cairo);
            cairo_restore(cairo);
        }
        // Both references have to be released, as the context holds one of its own to the surface.
        cairo_destroy(cairo);
        cairo_surface_destroy(seite);
    }
    zustand.SetItemsProcessed(zustand.iterations() * Elemente);
}
BENCHMARK(SeiteCairo);

} // namespace
} // namespace Tervan::UI::Media
