#include "basis/fehler/Meldung.h"
#include "basis/json/Json.h"
#include "ui/controls/andocken/Dockprobe.h"

#include <random>

namespace Tervan::UI::Controls {
namespace {

using Layout::Dock;

struct Anordnungstest : Dockprobe {
    Anordnungstest() {
        for (const auto* id : {u"a", u"b", u"c"})
            alle.push_back(Dokument(id));
        for (const auto* id : {u"p", u"q", u"r", u"s", u"t"})
            alle.push_back(Pane(id));
    }
    Ref<DockContent> Finde(const std::u16string& id) const {
        for (const auto& inhalt : alle)
            if (inhalt->Id() == id)
                return inhalt;
        return nullptr;
    }
    /// "nein" or "ja", and the messages.
    std::string Lade(std::string_view json) {
        const auto ergebnis = manager->LoadLayout(json, [&](const auto& id) { return Finde(id); });
        std::string text = ergebnis.Success ? "ja" : "nein";
        for (const auto& meldung : ergebnis.Messages)
            text += "\n" + NachUtf8(meldung);
        fenster->Bilder();
        return text;
    }
    /// A split, a window, a hidden group, and a place for t.
    void Ordne() {
        manager->Show(Finde(u"a"));
        manager->Show(Finde(u"b"));
        manager->Show(Finde(u"p"));
        manager->Show(Finde(u"q"), Dock::Bottom);
        manager->Show(Finde(u"r"), Dock::Right);
        manager->Show(Finde(u"t"), Dock::Top);
        fenster->Bilder();
        manager->AutoHide(Finde(u"r")->Gruppe());
        manager->Float(Finde(u"c")->Gruppe() ? nullptr : Finde(u"a"), Rect{40, 50, 300, 222});
        Finde(u"t")->Close();
        manager->SetActiveContent(Finde(u"q"));
        fenster->Bilder();
    }

    std::vector<Ref<DockContent>> alle;
};

TEST_F(Anordnungstest, KommtZurueckWieSieWar) {
    Ordne();
    const std::string text = manager->SaveLayout(), vorher = Anordnung();
    for (const auto& inhalt : alle)
        inhalt->Close();
    manager->SetRoot(nullptr);
    EXPECT_EQ(Lade(text), "ja");
    EXPECT_EQ(Anordnung(), vorher);
    EXPECT_EQ(manager->SaveLayout(), text);
    EXPECT_EQ(manager->ActiveContent(), Finde(u"q").get());
    EXPECT_EQ(manager->Fenster().at(0)->FloatingBounds(), (Rect{40, 50, 300, 222}));
    manager->Restore(Als<DockPane>(Finde(u"r")));
    manager->Show(Finde(u"t"));
    EXPECT_EQ(Anordnung(), "{[t]:160 ({([p]:250 <b>:*):* [q]:160}:* [r]:250):*}");
}

TEST_F(Anordnungstest, EinFensterStehtImmerIrgendwo) {
    manager->Show(Finde(u"a"));
    manager->Show(Finde(u"p"));
    fenster->Bilder();
    EXPECT_TRUE(manager->Float(Finde(u"p"), Rect{NAN, 0, 100, 100}).FloatingBounds().IstEndlich());
    EXPECT_EQ(Lade(manager->SaveLayout()), "ja");
}

TEST_F(Anordnungstest, GeschlosseneKommenZurueckOhneSpuren) {
    Ordne();
    ASSERT_EQ(Lade(manager->SaveLayout()), "ja");
    const std::string vorher = Anordnung();
    Finde(u"r")->Close(); // while it is hidden
    manager->Show(Finde(u"r"));
    EXPECT_EQ(Anordnung(), "{[]:160 ({([p]:250 <b>:*):* [q]:160}:* [r]:250):*}") << "before: " << vorher;
    for (int i = 0; i < 80; i++) {
        Finde(u"p")->Close();
        manager->Show(Finde(u"p"), i % 2 ? Dock::Left : Dock::Bottom);
    }
    EXPECT_EQ(Lade(manager->SaveLayout()), "ja") << "not nested ever deeper";
}

TEST_F(Anordnungstest, SchwebendeFindenHeim) {
    manager->Show(Finde(u"a"));
    manager->Show(Finde(u"p"));
    manager->Show(Finde(u"q"), Dock::Bottom);
    const std::string vorher = Anordnung();
    for (int i = 0; i < 3; i++) {
        manager->Float(Finde(u"q"));
        Finde(u"q")->Close();
        EXPECT_EQ(Lade(manager->SaveLayout()), "ja");
        EXPECT_EQ(manager->Find(u"q"), nullptr);
        manager->Show(Finde(u"q"));
        EXPECT_EQ(Anordnung(), vorher);
        manager->Float(Finde(u"q"));
        EXPECT_EQ(Lade(manager->SaveLayout()), "ja");
        manager->Redock(manager->Fenster().at(0).get());
        EXPECT_EQ(Anordnung(), vorher);
    }
    // Who comes and never comes back leaves nothing that grows.
    for (int i = 0; i < 40; i++) {
        const auto neues = Pane(u"neu" + WertText(i));
        manager->Show(neues, Dock(i % 4));
        neues->Close();
    }
    EXPECT_LT(manager->Groups().size(), 10u);
}

TEST_F(Anordnungstest, FremdesAendertNichtsUndSagtWarum) {
    Ordne();
    const std::string vorher = manager->SaveLayout();
    const std::string kopf = R"({"format":"Tervan.Andocken","version":1,)";
    const std::pair<std::string, std::string> faelle[] = {
        {"[]", "Keine Anordnung: kein JSON-Objekt."},
        {"{}", "Kein Format „Tervan.Andocken“."},
        {R"({"format":"Tervan.Andocken","version":2})", "Nur Version 1 wird gelesen."},
        {R"({"format":"Tervan.Andocken","version":1.0})", "Nur Version 1 wird gelesen."},
        {kopf + R"("root":3})", "Ein Knoten ist kein Objekt."},
        {kopf + R"("root":{"type":"leaf"}})", "Unbekannter Knoten „leaf“."},
        {kopf +
             R"("root":{"type":"split","orientation":"schief","children":[{"type":"group","items":[1]}]}})",
         "Ein Inhalt ist keine Id (Zeichenkette)."},
        {kopf + R"("closed":{}})", "„closed“ ist keine Liste."},
        {kopf + R"("floating":[1]})", "Ein schwebendes Fenster ist kein Objekt."},
    };
    for (const auto& [json, meldung] : faelle)
        EXPECT_EQ(Lade(json), "nein\n" + meldung);
    EXPECT_TRUE(Lade("{,}").starts_with("nein\nKein gültiges JSON: "));
    EXPECT_EQ(manager->SaveLayout(), vorher);
}

TEST_F(Anordnungstest, RepariertWasSichReparierenLaesst) {
    EXPECT_EQ(Lade(R"({"format":"Tervan.Andocken","version":1,"active":"weg","root":
        {"type":"split","orientation":"schief","min":-1,"children":[
            {"type":"group","items":["p","a","p","fremd"],"length":{"unit":"star","value":0}},
            {"type":"group","document":true,"items":["b","c"],"selected":"c"}]},
        "autoHidden":[{"side":"middle","group":1,"items":["q"]},{"side":"top","size":90,"items":["gibtsnicht"]}],
        "floating":[{"bounds":[10,20,50,30],"items":["r"]},{"bounds":[1,2,3],"items":["s"]}],
        "closed":[{"id":"t","group":1},{"id":"p","group":0},{"id":"t"}]})"),
              R"(ja
Unsinnige Mindestlänge: Vorgabe.
Unbekannte Richtung „schief“: waagrecht.
Unsinnige Länge: ein Stern.
Unbekannte Seite „middle“: links.
Unsinnige Grösse eines ausgeblendeten Fensters: Vorgabe.
Unsinnige Lage eines schwebenden Fensters: mittig.
Unsinniger Platz eines geschlossenen Fensters übersprungen.
„p“ steht doppelt in der Anordnung; nur der erste Platz gilt.
Unbekannter Inhalt „fremd“ übersprungen.
Unbekannter Inhalt „gibtsnicht“ übersprungen.
Das Dokument „a“ stand in einer Werkzeuggruppe; übersprungen.
Der Platz eines ausgeblendeten Fensters fehlt; es kehrt an den Rand zurück.
Der Platz von „t“ fehlt.
Der aktive Inhalt „weg“ fehlt.)");
    EXPECT_EQ(Anordnung(), "([p]:* <b c*>:*)");
    ASSERT_EQ(manager->Fenster().size(), 2u);
    EXPECT_EQ(manager->Fenster()[0]->FloatingBounds(), (Rect{10, 20, 160, 100}));
    EXPECT_EQ(manager->Fenster()[1]->FloatingBounds(), (Rect{350, 200, 300, 200}));
    EXPECT_EQ(manager->ActiveContent(), Finde(u"c").get());
}

/// Whatever is done to a text: either it is refused and nothing changes, or what it makes can be saved and
/// loaded again.
TEST_F(Anordnungstest, VerstuemmelteTexteSchadenNicht) {
    Ordne();
    std::string text = manager->SaveLayout();
    std::mt19937 zufall(3);
    auto zahl = [&](size_t grenze) { return std::uniform_int_distribution<size_t>(0, grenze - 1)(zufall); };
    int genommene = 0;
    for (int i = 0; i < 400; i++) {
        std::string kaputt = text;
        for (size_t j = zahl(3) + 1; j > 0; j--) {
            const size_t ort = zahl(kaputt.size()), laenge = zahl(12);
            if (zahl(2))
                kaputt.replace(ort, laenge, text.substr(zahl(text.size()), zahl(12)));
            else
                kaputt[ort] = "0123456789-\"{}[],:abpq"[zahl(22)];
        }
        const std::string vorher = manager->SaveLayout();
        if (Lade(kaputt).starts_with("nein")) {
            ASSERT_EQ(manager->SaveLayout(), vorher) << kaputt;
            continue;
        }
        genommene++;
        const std::string nachher = manager->SaveLayout();
        ASSERT_TRUE(Lade(nachher).starts_with("ja")) << kaputt;
        ASSERT_EQ(manager->SaveLayout(), nachher) << kaputt;
    }
    EXPECT_GT(genommene, 20);
}

} // namespace
} // namespace Tervan::UI::Controls
