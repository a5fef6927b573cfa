/*
 * Times an open palette from a key to the drawn frame. Each pass types b, which is in the Befehl
 * of every title, then deletes it, so the next pass starts from an empty field again. Opening and
 * the first frames come before the loop and are not timed.
 */
#include "ui/controls/palette/CommandPalette.h"

#include "basis/zahlen/Zahl.h"
#include "ui/core/eingabe/Befehl.h"
#include "ui/hosts/Probefenster.h"

#include <benchmark/benchmark.h>

namespace Tervan::UI::Controls {
namespace {

/// One key in a palette with 5,000 commands: search them, and show what was found.
void Tastendruck(benchmark::State& state) {
    auto palette = Neu<CommandPalette>();
    const Ref<Befehle::ICommand> befehl = Neu<Befehle::RelayCommand>([] {});
    for (int i = 0; i < 5000; i++) {
        auto eintrag = Neu<CommandPaletteItem>();
        eintrag->SetGroup(u"Gruppe " + ZahlText(i % 70));
        eintrag->SetTitle(u"Befehl " + ZahlText(i) + (i % 3 ? u" öffnen" : u" schließen"));
        eintrag->SetCommand(befehl);
        palette->Items().Add(Ref<Objekt>(eintrag));
    }
    Hosts::Probefenster fenster(palette, 800, 600);
    fenster->Bilder();
    palette->SetIsOpen(true);
    fenster->Bilder();
    for (auto _ : state) {
        fenster->Tippe(u"b");
        fenster->Bild();
        fenster->Taste(Eingabe::Key::Back);
        fenster->Bild();
    }
    // A pass is two keys, so the item rate counts keys, while the reported time is for both
    // together.
    state.SetItemsProcessed(state.iterations() * 2);
}
BENCHMARK(Tastendruck)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Tervan::UI::Controls
