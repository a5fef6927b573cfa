#include "ui/core/automation/AutomationDaten.h"
#include "ui/hosts/Probefenster.h"
#include "ui/hosts/barriere/Barrierebaum.h"
#include "ui/layout/StackPanel.h"
#include "ui/text/TextBlock.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Hosts {
namespace {

using Controls::TextBlock;
using Layout::StackPanel;

/// 100 groups of 50 labels.
struct Beschriftet {
    Beschriftet() {
        for (int i = 0; i < 100; i++) {
            auto gruppe = Neu<StackPanel>();
            gruppe->Automation().SetRolle(Automation::AutomationRolle::Gruppe);
            for (int j = 0; j < 50; j++) {
                Letzter = Neu<TextBlock>();
                Letzter->SetText(u"Zeile");
                gruppe->FuegeHinzu(Letzter);
            }
            Inhalt->FuegeHinzu(gruppe);
        }
        Fenster->Bilder();
    }

    Ref<StackPanel> Inhalt = Neu<StackPanel>();
    Ref<TextBlock> Letzter;
    Probefenster Fenster{Inhalt, 800, 600};
};

void Aufbauen(benchmark::State& lauf) {
    Beschriftet fenster;
    Barrierebaum& baum = fenster.Fenster.Bindung().Barriere();
    for (auto _ : lauf) {
        baum.Aktiviere();
        lauf.PauseTiming();
        baum.Deaktiviere();
        lauf.ResumeTiming();
    }
}
BENCHMARK(Aufbauen)->Unit(benchmark::kMicrosecond);

void EinNameAendert(benchmark::State& lauf) {
    Beschriftet fenster;
    Barrierebaum& baum = fenster.Fenster.Bindung().Barriere();
    baum.Aktiviere();
    bool anders = false;
    for (auto _ : lauf) {
        fenster.Letzter->Automation().SetName((anders = !anders) ? u"a" : u"b");
        baum.Aktualisiere();
    }
}
BENCHMARK(EinNameAendert)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Tervan::UI::Hosts
