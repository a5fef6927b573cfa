#include "ui/controls/text/TextBlock.h"
#include "ui/hosts/Fensterbindung.h"
#include "ui/hosts/HeadlessHost.h"
#include "ui/hosts/barriere/Barrierebaum.h"
#include "ui/layout/StackPanel.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Hosts {
namespace {

using Controls::TextBlock;
using Layout::StackPanel;

/// A window full of labels, in stacks side by side.
struct Beschriftet {
    Beschriftet(int stapel, int jeStapel) {
        auto inhalt = Neu<StackPanel>();
        inhalt->SetOrientation(Layout::Orientation::Horizontal);
        for (int i = 0; i < stapel; i++) {
            auto einer = Neu<StackPanel>();
            for (int j = 0; j < jeStapel; j++) {
                Letzter = Neu<TextBlock>();
                Letzter->SetText(u"Zeile " + std::u16string(1, u'a' + j % 26));
                einer->FuegeHinzu(Letzter);
                if (i == stapel / 2 && j == 10)
                    Mitte = Letzter;
            }
            inhalt->FuegeHinzu(einer);
        }
        if (!Mitte)
            Mitte = Letzter;
        Bindung = Neu<Fensterbindung>(Fenster, inhalt);
        Fenster->Bilder();
    }

    Ref<HeadlessFenster> Fenster =
        Neu<HeadlessFenster>(nullptr, FensterOptionen{.Breite = 1600, .Hoehe = 1000});
    Ref<TextBlock> Mitte, Letzter;
    Ref<Fensterbindung> Bindung;
};

/// One frame after one label has changed; its width stays.
void EinTextAendert(benchmark::State& lauf) {
    Beschriftet fenster(int(lauf.range(0)), int(lauf.range(1)));
    if (lauf.range(2))
        fenster.Bindung->Barriere().Aktiviere();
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
