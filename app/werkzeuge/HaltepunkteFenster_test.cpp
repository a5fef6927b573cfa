#include "app/werkzeuge/HaltepunkteFenster.h"

#include "app/werkzeuge/AufruflisteFenster.h"
#include "app/werkzeuge/FehlerListe.h"
#include "ui/hosts/Probefenster.h"

#include <gtest/gtest.h>

namespace Tervan::Studio::App {

using UI::Eingabe::Key;

/// Whatever is in the name of a file, a row is one line, also where it is read out or copied.
TEST(Werkzeugtabellen, DateienStehenAufEinerZeile) {
    EXPECT_EQ(HaltepunktEintrag({u"/tmp/a\nb.c", 2}).Ort(), u"a\uFFFDb.c, Zeile 3");
    EXPECT_EQ(AufrufEintrag({.Datei = u"/tmp/a\nb.c", .Zeile = 2}, u"").Ort(), u"a\uFFFDb.c, Zeile 3");
    const auto diagnosen = Neu<DiagnosenSammlung>();
    diagnosen->SetzeQuelle(u"bau", {{.Uri = u"file:///tmp/a%0Ab.c"}});
    UI::Hosts::Probefenster fenster(Neu<FehlerListe>(diagnosen), 1200, 300);
    fenster->Bilder();
    EXPECT_NE(fenster->Vorgelesen().find("\"a\uFFFDb.c\""), std::string::npos);
}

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

/// As the message asks for, wherever in the row one is. The debugger hears of it, though the text is the
/// same.
TEST(HaltepunkteFenster, FremdesGiltSobaldManEsBestaetigt) {
    const auto punkte = Neu<Haltepunkte>();
    punkte->Setze({u"/tmp/a.c", 3, u"i==3"});
    const auto pane = Neu<HaltepunkteFenster>();
    pane->Setze(punkte);
    UI::Hosts::Probefenster fenster(pane, 800, 200);
    fenster->Bilder();
    int geaenderte = 0;
    punkte->Geaendert += [&](const std::u16string&) { geaenderte++; };
    constexpr double Ort = 100, Bedingung = 340, Trefferzahl = 500;
    for (const auto& [x, tippt] :
         {std::pair(Bedingung, true), {Bedingung, false}, {Ort, false}, {Trefferzahl, false}}) {
        punkte->Fremde->Nimm(u"i==3");
        fenster->Klicke({x, 40});
        if (tippt)
            fenster->Tippe(u"i==3");
        else
            fenster->Taste(Key::F2);
        fenster->Taste(Key::Enter);
        EXPECT_FALSE(punkte->IstFremd(punkte->Alle()[0]));
    }
    EXPECT_EQ(geaenderte, 4);
}

TEST(HaltepunkteFenster, TastenUndKlicks) {
    const auto punkte = Neu<Haltepunkte>();
    for (int32_t zeile : {3, 7, 9})
        punkte->Schalte(u"/tmp/a.c", zeile);
    const auto pane = Neu<HaltepunkteFenster>();
    pane->Setze(punkte);
    std::vector<int32_t> geoeffnete;
    pane->Geoeffnet += [&](const Haltepunkt& punkt) { geoeffnete.push_back(punkt.Zeile); };
    UI::Hosts::Probefenster fenster(pane, 900, 400);
    fenster->Bilder();
    fenster->Klicke({100, 70});  // the place of the second one
    fenster->Klicke({100, 300}); // below them
    fenster->Klicke({860, 70});  // beside them
    fenster->Taste(Key::Enter);
    EXPECT_EQ(geoeffnete, (std::vector{7, 7}));

    fenster->Klicke({16, 40}); // one click is enough for its box
    EXPECT_FALSE(punkte->Alle()[0].Aktiv);
    for (int i = 0; i < 2; i++) {
        fenster->Taste(Key::Delete);
        pane->Aktualisiere();
        fenster->Bilder();
    }
    EXPECT_EQ(punkte->Alle(), (std::vector{Haltepunkt{u"/tmp/a.c", 9}}));
    EXPECT_EQ(geoeffnete.size(), 2u);
}

} // namespace Tervan::Studio::App
