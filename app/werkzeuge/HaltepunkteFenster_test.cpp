#include "app/werkzeuge/HaltepunkteFenster.h"

#include "ui/hosts/Probefenster.h"

#include <gtest/gtest.h>

namespace Tervan::Studio::App {

using UI::Eingabe::Key;

/// What is half typed stays when the debugger has something to say of the breakpoints.
TEST(HaltepunkteFenster, BedingungWaehrendDerDebuggerBestaetigt) {
    const auto punkte = Neu<Haltepunkte>();
    for (int32_t zeile : {3, 7, 9})
        punkte->Schalte(u"/tmp/a.c", zeile);
    const auto pane = Neu<HaltepunkteFenster>();
    pane->Setze(punkte);
    UI::Hosts::Probefenster fenster(pane, 800, 200);
    fenster->Bilder();
    fenster->Klicke({340, 70}); // the condition of the second one
    fenster->Tippe(u"i==3");
    punkte->Bestaetige(u"/tmp/a.c", 3, true);
    punkte->Bestaetige(u"/tmp/a.c", 7, true, 8);
    pane->Aktualisiere();
    fenster->Bilder();
    fenster->Tippe(u"0");
    fenster->Taste(Key::Tab);
    fenster->Tippe(u"5");
    fenster->Taste(Key::Enter);
    const std::vector<Haltepunkt> alle = punkte->Alle();
    EXPECT_EQ(alle[1], (Haltepunkt{u"/tmp/a.c", 8, u"i==30", u"5"}));
}

} // namespace Tervan::Studio::App
