#include "ui/hosts/Probefenster.h"
#include "ui/hosts/barriere/Barrierebaum.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextBlock.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Hosts {
namespace {

using Controls::TextBlock;
using Layout::StackPanel;

/// A window full of labels, in stacks side by side.
struct Beschriftet {
    Beschriftet(int stapel, int jeStapel) {
        Inhalt->SetOrientation(Layout::Orientation::Horizontal);
        for (int i = 0; i < stapel; i++) {
            auto einer = Neu<StackPanel>();
            for (int j = 0; j < jeStapel; j++) {
                Letzter = Neu<TextBlock>();
                Letzter->SetText(u"Zeile " + std::u16string(1, u'a' + j % 26));
                einer->FuegeHinzu(Letzter);
                if (i == stapel / 2 && j == 10)
                    Mitte = Letzter;
            }
            Inhalt->FuegeHinzu(einer);
        }
        if (!Mitte)
            Mitte = Letzter;
        Fenster->Bilder();
    }

    Ref<StackPanel> Inhalt = Neu<StackPanel>();
    Ref<TextBlock> Mitte, Letzter;
    Probefenster Fenster{Inhalt, 1600, 1000};
};

/// One frame after one label has changed; its width stays.
void EinTextAendert(benchmark::State& lauf) {
    Beschriftet fenster(int(lauf.range(0)), int(lauf.range(1)));
    if (lauf.range(2))
        fenster.Fenster.Bindung().Barriere().Aktiviere();
    bool anders = false;
    for (auto _ : lauf) {
        fenster.Mitte->SetText((anders = !anders) ? u"Zeile k" : u"Zeile x");
        fenster.Fenster->Bild();
    }
}
BENCHMARK(EinTextAendert)
    ->ArgNames({"stapel", "zeilen", "barriere"})
    ->ArgsProduct({{1}, {1, 5000}, {0, 1}})
    ->ArgsProduct({{10}, {500}, {0, 1}})
    ->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Tervan::UI::Hosts
