/*
 * Checks how the contributions of manifests become menus, toolbars, shortcuts and command titles,
 * and how commands run. The first two tests hand a Manifest to Fuege, which returns its complaints
 * as texts, and then ask what shows under a given KontextWerte. The third needs no manifest: it
 * registers handlers itself and runs them by ID.
 */
#include "app/kern/BeitragsRegister.h"

#include "basis/proben/Testfehler.h"

#include <gtest/gtest.h>

namespace Tervan::Studio {

/// The titles of a menu, separators as "-", sub-menus with what is in them.
static std::u16string Zeige(const std::vector<MenueEintrag>& eintraege) {
    std::u16string text;
    // A space goes in front of each entry but the first, at each depth anew: a sub-menu Öffnen
    // with Auf in it, a separator and Zu give "Öffnen(Auf) - Zu".
    for (auto& e : eintraege)
        text += (text.empty() ? u"" : u" ") + (e.IstTrenner ? u"-" : e.Titel) +
                (e.Kinder.empty() ? u"" : u"(" + Zeige(e.Kinder) + u")");
    return text;
}

TEST(BeitragsRegister, BautMenues) {
    auto beitraege = Neu<BeitragsRegister>(Neu<BefehlsRegister>());
    KontextWerte kontext;
    Manifest m{.Id = u"a"};
    m.Beitraege.Befehle = {{u"auf", u"Auf"}, {u"zu", u"Zu", u"", u"", u"offen"}};
    m.Beitraege.Kuerzel = {{u"zu", u"ctrl+w"}};
    // The number after @ orders a group: Auf (@1) comes before Zu (@2) though it is listed later.
    // With @x, no number and @5@6, the result is a, ä, b. Commands that nobody registered show
    // their ID as title.
    m.Beitraege.Menues = {
        {u"hauptmenue/datei", u"ohneGruppe", {}},
        {u"hauptmenue/datei", u"zu", u"1_a@2"},
        {u"hauptmenue/datei", u"auf", u"1_a@1"},
        {u"hauptmenue/datei", u"auf", u"9"}, // the same command again
        {u"hauptmenue/datei", u"b", u"1_b@x"},
        {u"hauptmenue/datei", u"ä", u"1_b"},
        {u"hauptmenue/datei", u"a", u"1_b@5@6"},
        {u"hauptmenue/datei/oeffnen", u"auf", u"1"},
        {u"hauptmenue/datei/neu", u"auf", u"1", u"fehlt"},
        {u"hauptmenue/dateien", u"auf", u"1", u"fehlt"},
        {u"kontext/editor", u"zu", u"1"},
    };
    EXPECT_TRUE(beitraege->Fuege(m).empty());
    // Sub-menu neu is gone, since its one entry depends on fehlt, which isn't set. The repeated
    // auf is gone too, along with its group.
    EXPECT_EQ(Zeige(beitraege->Menue(u"hauptmenue/datei", kontext)),
              u"Öffnen(Auf) - Auf Zu - a ä b - ohneGruppe");
    // Top-level menus stay even when nothing in them shows. The entry of Dateien mustn't land in
    // Datei, although one path begins with the other.
    EXPECT_EQ(Zeige(beitraege->Menue(u"hauptmenue", kontext)),
              u"Datei(Öffnen(Auf) - Auf Zu - a ä b - ohneGruppe) Bearbeiten Ansicht Git Projekt Erstellen "
              u"Debuggen Test Analysieren Extras Erweiterungen Fenster Dateien Hilfe");
    // The condition offen decides whether the command can be used, not whether it shows: until it
    // is set, the entry is there but disabled.
    MenueEintrag zu{.Titel = u"Zu", .Befehl = u"zu", .Kuerzel = u"Strg+W", .Freigegeben = false};
    EXPECT_EQ(beitraege->Menue(u"kontext/editor", kontext), std::vector{zu});
    kontext.Setze(u"offen", true);
    EXPECT_TRUE(beitraege->Menue(u"kontext/editor", kontext)[0].Freigegeben);
}

TEST(BeitragsRegister, WerZuerstKommt) {
    auto beitraege = Neu<BeitragsRegister>(Neu<BefehlsRegister>());
    Manifest m{.Id = u"eins"};
    m.Beitraege.Befehle = {{u"b", u"B"}};
    m.Beitraege.Kuerzel = {{u"b", u"f5"}, {u"b", u"Strg+"}};
    m.Beitraege.Ansichten = {{u"v", u"V", u"links", u"baum"}};
    m.Beitraege.Einstellungen = {{u"s", u"zahl", u"1", u"S"}};
    m.Beitraege.Leisten = {
        {u"standard", u"b"}, {u"standard", u"b"}, {u"andere", u"c"}, {u"standard", u"d", u"nie"}};
    EXPECT_EQ(beitraege->Fuege(m), (std::vector<std::u16string>{u"eins: „Strg+“ ist kein gültiges Kürzel."}));
    // The same contributions come again under another ID. The first owner keeps its place, and the
    // repeated toolbar buttons bring no complaint.
    m.Id = u"zwei";
    m.Beitraege.Befehle[0].Titel = u"Anders";
    m.Beitraege.Kuerzel.pop_back();
    EXPECT_EQ(beitraege->Fuege(m), (std::vector<std::u16string>{
                                       u"zwei: Der Befehl „b“ ist schon belegt.",
                                       u"zwei: Das Kürzel „F5“ für „b“ ist schon belegt.",
                                       u"zwei: Die Ansicht „v“ ist schon belegt.",
                                       u"zwei: Die Einstellung „s“ ist schon belegt.",
                                   }));
    EXPECT_EQ(beitraege->BefehlsTitel(u"b"), u"B");
    EXPECT_EQ(beitraege->Ansichten()[0].Erweiterung, u"eins");
    EXPECT_EQ(beitraege->Leiste(u"standard", KontextWerte()), std::vector<std::u16string>{u"b"});
}

TEST(BefehlsRegister, FuehrtAus) {
    auto befehle = Neu<BefehlsRegister>();
    std::u16string gerufen;
    befehle->Registriere({u"gut", u"", u"", u"", [&](std::vector<std::u16string> a) -> Aufgabe<> {
                              gerufen += a.at(0);
                              co_return;
                          }});
    EXPECT_FALSE(befehle->Registriere({u"gut"}));
    befehle->Registriere({u"schlecht", u"", u"", u"", [](auto) -> Aufgabe<> {
                              co_await Verzoegerung(1);
                              throw IOException(u"weg");
                          }});
    std::u16string gemeldet;
    befehle->Fehlgeschlagen += [&](const std::u16string& id, const std::exception_ptr& fehler) {
        gemeldet += id + u": " + Beschreibe(fehler).Nachricht;
    };
    // The result is true for a command that failed. One that ran and one that was blocked both
    // give false, so gerufen has to show that the call with y never reached the handler.
    EXPECT_FALSE(befehle->AusfuehrenAsync(u"gut", {u"x"}).Ergebnis());
    EXPECT_TRUE(befehle->AusfuehrenAsync(u"schlecht").Ergebnis());
    EXPECT_EQ(gemeldet, u"schlecht: weg");
    EXPECT_EQ(Fehlertext([&] { befehle->AusfuehrenAsync(u"x").Ergebnis(); }),
              "InvalidOperationException: Der Befehl „x“ ist unbekannt.");
    befehle->IstFreigegeben = [](std::u16string_view) { return false; };
    EXPECT_FALSE(befehle->AusfuehrenAsync(u"gut", {u"y"}).Ergebnis());
    EXPECT_EQ(gerufen, u"x");
    EXPECT_EQ(befehle->Alle().size(), 2u);
}

} // namespace Tervan::Studio
