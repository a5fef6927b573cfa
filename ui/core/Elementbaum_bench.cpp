/*
 * Measures what a large tree of elements costs to build, lay out, draw, hit and route an event
 * through. Stacking panels and plain tiles make up the tree, and every benchmark but the one for
 * events starts from the same shape of it. Where repeated work is measured, the tree is laid out
 * once before the loop, so that the loop times only the change, the picture or the search.
 */
#include "ui/core/FrameworkElement.h"
#include "ui/core/LayoutManager.h"
#include "ui/media/Brush.h"
#include "ui/media/DrawingContext.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI {
namespace {

/// Puts its children one below the other.
class Stapel : public FrameworkElement {
    TERVAN_KLASSE(Stapel, FrameworkElement, u"Test")
    Size MeasureOverride(Size verfuegbar) override {
        Size groesse;
        for (UIElement& kind : Kinder<UIElement>()) {
            // The height is left open, so each child reports what it needs instead of what is left
            // over. The sum may exceed what was available.
            kind.Measure({verfuegbar.Width, std::numeric_limits<double>::infinity()});
            groesse.Width = std::max(groesse.Width, kind.DesiredSize().Width);
            groesse.Height += kind.DesiredSize().Height;
        }
        return groesse;
    }
    Size ArrangeOverride(Size endgueltig) override {
        double y = 0;
        for (UIElement& kind : Kinder<UIElement>()) {
            // Relies on the sizes of the last measure. The heights given here add up to the height
            // reported there.
            kind.Arrange({0, y, endgueltig.Width, kind.DesiredSize().Height});
            y += kind.DesiredSize().Height;
        }
        return endgueltig;
    }
};

class Kachel : public FrameworkElement {
    TERVAN_KLASSE(Kachel, FrameworkElement, u"Test")
    void OnRender(Media::DrawingContext& dc) override {
        // One brush for all tiles, made at the first drawing, so that the benchmarks don't time
        // the making of brushes.
        static const auto pinsel = Neu<Media::SolidColorBrush>(Media::Color{});
        dc.DrawRectangle(pinsel, nullptr, Kasten());
    }
};

/// 10,000 elements at a depth of 4, and the last one made.
struct Baum {
    Ref<Stapel> Wurzel = Neu<Stapel>();
    Ref<Kachel> Blatt;
    // That is 10 * (1 + 91 * (1 + 10)) = 10,020 elements and the root. The 9,100 tiles of height
    // 10 stack up to 91,000.
    Baum() {
        for (int i = 0; i < 10; i++) {
            auto zweig = Neu<Stapel>();
            Wurzel->AddVisualChild(zweig);
            for (int j = 0; j < 91; j++) {
                auto zeile = Neu<Stapel>();
                zweig->AddVisualChild(zeile);
                for (int k = 0; k < 10; k++) {
                    Blatt = Neu<Kachel>();
                    Blatt->SetHeight(10);
                    zeile->AddVisualChild(Blatt);
                }
            }
        }
    }
};

void Bauen(benchmark::State& lauf) {
    for (auto _ : lauf)
        Baum();
}
BENCHMARK(Bauen)->Unit(benchmark::kMillisecond);

void ErstesLayout(benchmark::State& lauf) {
    for (auto _ : lauf) {
        lauf.PauseTiming();
        // Held by pointer so that the tree can be torn down at a chosen point, while the clock
        // stands still.
        auto baum = std::make_unique<Baum>();
        lauf.ResumeTiming();
        LayoutManager::Aktualisiere(*baum->Wurzel, {1000, 1000});
        lauf.PauseTiming();
        baum = nullptr;
        lauf.ResumeTiming();
    }
}
BENCHMARK(ErstesLayout)->Unit(benchmark::kMillisecond);

void EinBlattAendern(benchmark::State& lauf) {
    Baum baum;
    LayoutManager::Aktualisiere(*baum.Wurzel, {1000, 1000});
    double hoehe = 10;
    for (auto _ : lauf) {
        // Alternates between 11 and 10. Setting the same height again would leave nothing to lay
        // out.
        baum.Blatt->SetHeight(hoehe = 21 - hoehe);
        LayoutManager::Aktualisiere(*baum.Wurzel, {1000, 1000});
    }
}
BENCHMARK(EinBlattAendern)->Unit(benchmark::kMicrosecond);

void EinBildMitEinerAenderung(benchmark::State& lauf) {
    Baum baum;
    // High enough for all 91,000 of the tree, so the last tile, at 90,990, lies within the window.
    LayoutManager::Aktualisiere(*baum.Wurzel, {1000, 100000});
    Media::DrawingContext ziel;
    baum.Wurzel->Zeichne(ziel);
    ziel.Close();
    // Takes away what building and the first layout reported. Otherwise the first round would
    // redraw far more than one tile.
    baum.Wurzel->NimmSchmutzBereich();
    auto liste = Media::DrawingList::CreateReusable();
    for (auto _ : lauf) {
        baum.Blatt->InvalidateVisual();
        const Rect bereich = baum.Wurzel->NimmSchmutzBereich();
        ziel.Open(liste);
        baum.Wurzel->Zeichne(ziel, &bereich);
        benchmark::DoNotOptimize(ziel.Close());
    }
}
BENCHMARK(EinBildMitEinerAenderung)->Unit(benchmark::kMicrosecond);

void GanzesBild(benchmark::State& lauf) {
    Baum baum;
    LayoutManager::Aktualisiere(*baum.Wurzel, {1000, 100000});
    Media::DrawingContext ziel;
    auto liste = Media::DrawingList::CreateReusable();
    for (auto _ : lauf) {
        ziel.Open(liste);
        baum.Wurzel->Zeichne(ziel);
        benchmark::DoNotOptimize(ziel.Close());
    }
}
BENCHMARK(GanzesBild)->Unit(benchmark::kMicrosecond);

void EreignisAus30Ebenen(benchmark::State& lauf) {
    Ref<Stapel> wurzel = Neu<Stapel>();
    Stapel* unterstes = wurzel.get();
    int rufe = 0;
    // Makes 29 elements below the root, each with a handler. None marks the event as handled, so
    // it isn't cut short on its way up.
    for (int i = 1; i < 30; i++) {
        auto kind = Neu<Stapel>();
        kind->AddHandler(UIElement::GotFocusEvent, [&](UIElement&, RoutedEventArgs&) { rufe++; });
        unterstes->AddVisualChild(kind);
        unterstes = kind.get();
    }
    for (auto _ : lauf) {
        RoutedEventArgs e(UIElement::GotFocusEvent);
        unterstes->RaiseEvent(e);
    }
    benchmark::DoNotOptimize(rufe);
}
BENCHMARK(EreignisAus30Ebenen)->Unit(benchmark::kNanosecond);

void Treffertest(benchmark::State& lauf) {
    Baum baum;
    LayoutManager::Aktualisiere(*baum.Wurzel, {1000, 100000});
    // The point lies in the very first tile, which covers the heights from 0 to 10.
    for (auto _ : lauf)
        benchmark::DoNotOptimize(baum.Wurzel->HitTest({500, 5}));
}
BENCHMARK(Treffertest)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Tervan::UI
