/*
 * Filters a toolbox of 100 entries by typing, scrolls the result away from its start, types on,
 * and expects the first match in view again.
 */
#include "app/designer/Werkzeugkiste.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "ui/hosts/Probefenster.h"

#include <gtest/gtest.h>

namespace Tervan::Studio::App {
namespace {

TEST(Werkzeugkiste, ZeigtWasGefundenWirdVonVorn) {
    auto kiste = Neu<Werkzeugkiste>();
    UI::Larix::VorschauWerkzeugkiste angebot;
    for (int i = 0; i < 100; i++)
        angebot.Eintraege.push_back({u"Element" + ZahlText(i), u"Typ", u"Projekt"});
    UI::Hosts::Probefenster fenster(kiste, 250, 300);
    kiste->Nimm(angebot);
    fenster->Klicke({60, 12});
    fenster->Tippe(u"e");
    // Without this the list would still stand at its start and the check would prove nothing.
    fenster->Rolle({50, 200}, -20);
    fenster->Tippe(u"l");
    EXPECT_NE(fenster->Vorgelesen().find("\"Element0\""), std::string::npos);
}

} // namespace
} // namespace Tervan::Studio::App
