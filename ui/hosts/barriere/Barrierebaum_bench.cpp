#include "ui/controls/text/TextBlock.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/hosts/Fensterbindung.h"
#include "ui/hosts/HeadlessHost.h"
#include "ui/hosts/barriere/Barrierebaum.h"
#include "ui/layout/StackPanel.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Hosts {
namespace {

using Controls::TextBlock;
using Layout::StackPanel;

/// 100 groups of 50 labels.
struct Beschriftet {
    Beschriftet() {
        auto inhalt = Neu<StackPanel>();
        for (int i = 0; i < 100; i++) {
            auto gruppe = Neu<StackPanel>();
            gruppe->Automation().SetRolle(Automation::AutomationRolle::Gruppe);
            for (int j = 0; j < 50; j++) {
                Letzter = Neu<TextBlock>();
                Letzter->SetText(u"Zeile");
                gruppe->FuegeHinzu(Letzter);
            }
            inhalt->FuegeHinzu(gruppe);
        }
        Bindung = Neu<Fensterbindung>(Fenster, inhalt);
        Fenster->Bilder();
    }

    Ref<HeadlessFenster> Fenster = Neu<HeadlessFenster>(nullptr, FensterOptionen());
    Ref<TextBlock> Letzter;
    Ref<Fensterbindung> Bindung;
};

void Aufbauen(benchmark::State& lauf) {
    Beschriftet fenster;
    Barrierebaum& baum = fenster.Bindung->Barriere();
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
    Barrierebaum& baum = fenster.Bindung->Barriere();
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
