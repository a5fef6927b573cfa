/*
 * Drives the studio without a screen from key presses to what is read aloud, marked in the editor
 * or written to disk. SetUp lays out a folder, an extension with its start profiles and a small
 * debug adapter; the tests then press keys and wait for each effect, since nearly everything
 * behind a key runs asynchronously. They cover stepping, building, working directories and the
 * consent to foreign expressions. The last test needs no studio and checks which expression is
 * found at a position in the text.
 */
#include "app/fenster/Studioprobe.h"
#include "app/kern/Arbeitsbereich.h"
#include "app/werkzeuge/AufruflisteFenster.h"
#include "app/werkzeuge/Haltmarken.h"
#include "basis/text/Text.h"

namespace Tervan::Studio::App {
namespace {

using UI::Controls::CodeMarkenArt;
using UI::Eingabe::Key;

/// The studio without a screen, with a debugger that is a small program.
class DebuggerTest : public Studioprobe {
protected:
    void SetUp() override {
        Studioprobe::SetUp();
        // The folder and the extension must be complete before StarteMitErweiterungen at the end,
        // which starts the studio with them.
        Schreibe(u"w/a.txt", "eins\nzwei\ndrei\nvier\n");
        Schreibe(u"e/p/erweiterung.json",
                 R"({"id":"p","name":"P","version":"1","einstieg":"p.dll","aktivierung":["*"],
            "beitraege":{"debugger":[{"typ":"probe","titel":"Probe"}],
                "sprachen":[{"id":"x","name":"X","endungen":["x"]}]}})");
        const std::string programm = NachUtf8(Pfad::Verbinde(Programmordner(), u"debuggen/Probeadapter"));
        // This p.dll is JSON and no library. The tests choose its profiles by their order: 0
        // debugs a.txt, 1 runs a shell and 2 first needs the task "bau", which sleeps for 1000
        // seconds and so doesn't end by itself during a test.
        Schreibe(u"e/p/p.dll", R"({"startprofile":[{"profil":{"id":"a","titel":"A","programm":"a",
            "debuggen":{"typ":"probe","anfrage":"launch","argumente":{"datei":"${ordner}/a.txt"}}}},
            {"profil":{"id":"vorn","titel":"Vorn","programm":"sh","argumente":["-c","pwd >$0.ort","${vorn}"],
            "arbeitsordner":"${vornOrdner}"}},
            {"profil":{"id":"gebaut","titel":"Gebaut","programm":"a","vorherAufgabe":"bau",
            "debuggen":{"typ":"probe","anfrage":"launch","argumente":{}}}}],
            "aufgaben":[{"aufgabe":{"id":"bau","titel":"Bau","gruppe":"erstellen","programm":"sleep","argumente":["1000"]}}],
            "debugger":[{"typ":"probe","start":{"programm":")" +
                                   programm + R"(","argumente":[]}}]})");
        fenster = StarteMitErweiterungen();
    }
    // False only after Warte has given up, so a text may come late but must come.
    bool Zeigt(std::string_view text) {
        return Warte([&] { return bild->Vorgelesen().find(text) != std::string::npos; });
    }
    /// "2H 3>": breakpoints and where the program stands.
    static std::string Marken(const EditorDokument& dokument) {
        // Lines count from 0: "2H 0> " is a breakpoint in the third line and the program standing
        // in the first. Every marker ends in a space, the last one too, and an unexpected kind
        // shows up as "?".
        std::string text;
        for (const auto& m : dokument.Editor().LineMarkers())
            text += std::to_string(m.Zeile) + (m.Art == CodeMarkenArt::Ausfuehrung  ? "> "
                                               : m.Art == CodeMarkenArt::Haltepunkt ? "H "
                                                                                    : "? ");
        return text;
    }

    Ref<Hauptfenster> fenster;
};

TEST_F(DebuggerTest, VonF5BisZumEnde) {
    const auto geoeffnet = fenster->OeffneDateiAsync(In(u"w/a.txt"));
    ASSERT_TRUE(Warte([&] { return geoeffnet.IstFertig(); }));
    const auto dokument = geoeffnet.Ergebnis();
    dokument->Editor().GlyphMarginClick(2);
    EXPECT_TRUE(Warte([&] { return Marken(*dokument) == "2H "; }));
    // Offset 5 is the start of "zwei", and the deletion takes "drei" with it, the line of the
    // breakpoint. Its marker must go with the line and come back with Undo.
    dokument->Editor().Document().Ersetze(5, 15, u"", UI::Controls::AenderungsArt::Loeschen);
    EXPECT_EQ(Marken(*dokument), "");
    dokument->Editor().Undo();
    EXPECT_EQ(Marken(*dokument), "2H ");
    bild->Taste(Key::F5);
    EXPECT_TRUE(Zeigt("Angehalten (Einstieg)"));
    EXPECT_TRUE(Warte([&] { return Marken(*dokument) == "2H 0> "; }));
    EXPECT_TRUE(fenster->Title().ends_with(u" (Angehalten)"));
    EXPECT_TRUE(Zeigt("Hauptfaden"));

    bild->Taste(Key::F10);
    EXPECT_TRUE(Warte([&] { return Marken(*dokument) == "2H 1> "; }));
    EXPECT_TRUE(Zeigt("Angehalten (Schritt)"));
    bild->BehalteBild(u"Debuggen");

    bild->Taste(Key::F5);
    EXPECT_TRUE(Zeigt("Bereit"));
    // At the end the arrow goes and the breakpoint stays; the title loses its addition.
    EXPECT_TRUE(
        Warte([&] { return Marken(*dokument) == "2H " && fenster->Title() == u"w – Tervan.Studio"; }));
    fenster->Close();
    EXPECT_TRUE(Warte([&] { return bild->IstGeschlossen(); }));
    // Read only after the window has closed. The file counts lines from 0 as well, so the number
    // is that of the marker.
    EXPECT_NE(Lies(u"w/.tstudio/haltepunkte.json").find("\"zeile\": 2"), std::string::npos);
}

TEST_F(DebuggerTest, DerBauEndetAuchNachZweimalF5) {
    // The profile with the long build. The second start comes while the first still waits for it.
    fenster->Aufgaben().Leiste->Waehle(2);
    const auto erster = fenster->Befehle().AusfuehrenAsync(u"debuggen.starten"),
               zweiter = fenster->Befehle().AusfuehrenAsync(u"debuggen.starten");
    EXPECT_TRUE(Warte([&] { return zweiter.IstFertig(); }));
    // Must end the build although a second start came in between; otherwise the first start would
    // go on waiting for the sleeping task.
    bild->Taste(Key::F5, UI::Eingabe::ModifierKeys::Shift);
    EXPECT_TRUE(Warte([&] { return erster.IstFertig(); }));
}

TEST_F(DebuggerTest, DerStartknopfIstWieF5) {
    bild->Klicke(*fenster->Aufgaben().Leiste->Knopf);
    EXPECT_TRUE(Zeigt("Angehalten (Einstieg)"));
    // Raises the window's event directly, as a choice in the list would, and expects the path
    // through ZeigeThread to end with the other thread shown.
    fenster->Werkzeug<AufruflisteFenster>().ThreadGewaehlt(2);
    EXPECT_TRUE(Zeigt("\"Thread\" = \"[2] Nebenfaden\""));
    // Another folder while the program stands: the title takes the new name and keeps the state of
    // the session.
    OeffneOrdner(*fenster, u"e");
    EXPECT_EQ(fenster->Title(), u"e – Tervan.Studio (Angehalten)");
    EXPECT_TRUE(Warte([&] { return ArtVon(In(u"k/sitzungen.json")) == Dateiart::Datei; }))
        << "that of the other";
}

TEST_F(DebuggerTest, EigeneDateienLaufenNichtInEinemFremdenOrdner) {
    fenster->Aufgaben().Leiste->Waehle(1);
    // The script writes its working directory to "$0.ort", where $0 is the argument after the
    // script, the file in front. A file inside the opened folder runs in that folder, so
    // w/tief/a.x gives w and not w/tief; one from outside runs in its own.
    for (const auto& [datei, ordner] :
         {std::pair(u"w/tief/a.x", u"w"), std::pair(u"eigene/b.x", u"eigene")}) {
        Schreibe(datei, "");
        Oeffne(*fenster, datei);
        fenster->FuehreAus(u"starten.ohneDebuggen");
        const std::u16string ort = datei + std::u16string(u".ort");
        // The shell creates the file before pwd writes to it, so being there isn't enough: it must
        // also have content.
        EXPECT_TRUE(Warte([&] { return ArtVon(In(ort)) == Dateiart::Datei && !Lies(ort).empty(); }));
        EXPECT_EQ(Lies(ort), NachUtf8(In(ordner)) + "\n");
    }
}

/// It could run anything in a program of the user's.
TEST_F(DebuggerTest, WasDerOrdnerAuswertenWillBrauchtDieZustimmung) {
    Schreibe(u"f/.tstudio/einstellungen.json", R"({"debuggen.ueberwachen":["fremdes"]})");
    Schreibe(u"f/a.txt", "eins\n");
    Schreibe(u"g/.tstudio/einstellungen.json", R"({"debuggen.ueberwachen":["altes"]})");
    Schreibe(u"g/a.txt", "eins\n");
    // F5 needs a start profile, so each folder counts as open only once one is chosen.
    const auto oeffne = [&](std::u16string_view ordner) {
        OeffneOrdner(*fenster, ordner);
        EXPECT_TRUE(Warte([&] { return fenster->Aufgaben().Leiste->Gewaehlt() != nullptr; }));
    };
    const auto siehHalt = [&] {
        EXPECT_TRUE(Zeigt("Angehalten (Einstieg)"));
        EXPECT_TRUE(Zeigt("Hauptfaden"));
        fenster->FuehreAus(u"debuggen.fenster.ueberwachen");
    };
    const auto antworte = [&](std::initializer_list<Key> tasten) {
        // The question is a second window beside the studio's. If it doesn't come, the assertion
        // leaves the lambda before back() could take the wrong one.
        ASSERT_TRUE(Warte([&] { return host->Fenster().size() == 2; }));
        const Ref<UI::Hosts::HeadlessFenster> frage = host->Fenster().back();
        frage->Bilder();
        frage->Bild(frage->Zeit() + 1'000); // to read it
        for (const Key taste : tasten)
            frage->Taste(taste);
    };
    const auto beende = [&] {
        bild->Taste(Key::F5);
        EXPECT_TRUE(Zeigt("Bereit"));
    };
    oeffne(u"f");
    bild->Taste(Key::F5);
    // Escape refuses. The stop must still be shown, with the hint in place of the foreign value,
    // and what the user types is evaluated without any question.
    antworte({Key::Escape});
    siehHalt();
    EXPECT_TRUE(Zeigt(NachUtf8(FremdeAusdruecke::Hinweis)));
    bild->Tippe(u"eigenes");
    bild->Taste(Key::Enter);
    EXPECT_TRUE(Zeigt("Wert von eigenes"));
    beende();

    oeffne(u"w");
    // The folder is opened a second time and no answer is given here: the refusal is remembered,
    // and so is the user's own expression.
    oeffne(u"f");
    bild->Taste(Key::F5);
    siehHalt();
    EXPECT_TRUE(Zeigt("Wert von eigenes"));
    // Goes up to the foreign expression, opens it for editing and leaves it unchanged with Tab.
    // That must not pass for consent.
    for (const Key taste : {Key::Up, Key::Up, Key::F2, Key::Tab})
        bild->Taste(taste); // which decides nothing
    EXPECT_EQ(bild->Vorgelesen().find("Wert von fremdes"), std::string::npos);
    // Confirming the same text with Enter does count, and from then on its value is shown.
    for (const Key taste : {Key::F2, Key::Enter}) // where the message stands
        bild->Taste(taste);
    EXPECT_TRUE(Zeigt("Wert von fremdes"));
    beende();

    oeffne(u"g"); // the user's own, from before anybody asked
    bild->Taste(Key::F5);
    // Tab and Space press a button of the question this time, and the folder's expression is
    // evaluated at the first stop.
    antworte({Key::Tab, Key::Space});
    siehHalt();
    EXPECT_TRUE(Zeigt("Wert von altes"));
}

} // namespace

TEST(DebugKurzinfo, FindetAusdruecke) {
    // Position 5 lies in "feld" and gives "a.feld": what stands to the left belongs to it, what
    // follows doesn't. Dots, blanks, the 2x at 13 and 14 and a position beyond the end give
    // nothing.
    const auto dokument = Neu<UI::Controls::CodeDokument>(u"  a.feld.x = 2x + f(größe_1);");
    struct {
        int32_t ort;
        const char16_t* ausdruck;
    } faelle[] = {{0, u""},  {2, u"a"}, {3, u""},         {5, u"a.feld"},   {9, u"a.feld.x"}, {10, u""},
                  {13, u""}, {14, u""}, {20, u"größe_1"}, {26, u"größe_1"}, {1000, u""}};
    for (const auto& [ort, ausdruck] : faelle)
        EXPECT_EQ(DebugKurzinfo::Ausdruck(*dokument, ort), ausdruck) << ort;

    // Asked at the last character of each text. Plain chains of names, members and indices are
    // found from their beginning; as soon as a call, a template or a bracketed sum is part of the
    // chain, the result is empty instead of a fragment such as "x".
    constexpr std::pair<const char16_t*, const char16_t*> Enden[] = {
        {u"if (q->n.x", u"q->n.x"},
        {u"f(a[0][i].x", u"a[0][i].x"},
        {u"-N::x", u"N::x"},
        {u"a[i", u"i"},
        {u"f().x", u""},
        {u"a[f(1)]->x", u""},
        {u"K<int>::x", u""},
        {u"(a + b).x", u""},
    };
    for (const auto& [text, ausdruck] : Enden) {
        const auto zeile = Neu<UI::Controls::CodeDokument>(text);
        EXPECT_EQ(DebugKurzinfo::Ausdruck(*zeile, zeile->Laenge() - 1), ausdruck);
    }
}

} // namespace Tervan::Studio::App
