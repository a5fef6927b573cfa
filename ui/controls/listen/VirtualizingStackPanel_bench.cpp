/*
 * Times a list of a million rows with Google Benchmark: opening it, and one wheel step with the
 * layout and picture that follow, with rows of fixed height 20 and with measured ones. A Fenster
 * wires panel, template and source together and draws once before the wheel loop starts, so that
 * the loop times scrolling alone.
 */
#include "ui/controls/listen/VirtualizingStackPanel.h"

#include "ui/controls/listen/ItemsControl.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/hosts/Probefenster.h"
#include "ui/vorlagen/ControlTemplate.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Controls {
namespace {

class Zeilen : public IList {
    TERVAN_KLASSE(Zeilen, IList, u"Test")
public:
    int32_t Count() const override { return 1'000'000; }
    Ref<Objekt> Item(int32_t index) const override { return Verpacke(index); }
};

/// A list of texts in a window 600 high.
struct Fenster {
    explicit Fenster(double zeilenhoehe) {
        panel->SetZeilenhoehe(zeilenhoehe);
        // The template hands out the member panel, so the benchmark can set its offset directly.
        liste->SetItemsPanel(Neu<ItemsPanelTemplate>([this] { return panel; }));
        liste->SetTemplate(ControlTemplate::Fuer<ItemsControl>([](ItemsControl&, VorlagenKontext& k) {
            auto sicht = Neu<Layout::ScrollViewer>();
            sicht->SetContent(ItemsControl::ElementPanel(k));
            return sicht;
        }));
        liste->SetItemsSource(Neu<Zeilen>());
        fenster->Bilder();
    }
    // The order matters: the window is built from liste, which must exist by then.
    Ref<VirtualizingStackPanel> panel = Neu<VirtualizingStackPanel>();
    Ref<ItemsControl> liste = Neu<ItemsControl>();
    Hosts::Probefenster fenster{liste, 400, 600};
};

/// Input, layout and the new picture.
void Radschritt(benchmark::State& state, double zeilenhoehe) {
    Fenster f(zeilenhoehe);
    // Half way down, wheel steps have rows to move to; with height 20 that is 10'000'000.
    f.panel->SetOffset({0, f.panel->ExtentSize().Height / 2});
    f.fenster->Bilder();
    for (auto _ : state) {
        f.fenster->Rolle({200, 300}, -1);
        f.fenster->Bilder();
    }
}
void RadschrittFest(benchmark::State& state) { Radschritt(state, 20); }
BENCHMARK(RadschrittFest)->Unit(benchmark::kMicrosecond);
void RadschrittGeschaetzt(benchmark::State& state) {
    Radschritt(state, std::numeric_limits<double>::quiet_NaN());
}
BENCHMARK(RadschrittGeschaetzt)->Unit(benchmark::kMicrosecond);

void Oeffnen(benchmark::State& state) {
    // The window is also torn down within the iteration, so that time counts too.
    for (auto _ : state)
        Fenster f(std::numeric_limits<double>::quiet_NaN());
}
BENCHMARK(Oeffnen)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Tervan::UI::Controls
