/*
 * Lets a test type into an editor in a probe window while a probe language server runs beside it,
 * and compares what both ends hold. Keys go through the window to the editor, the binding passes
 * changes on to the server, and what the server reports comes back through Gemeldet into stand,
 * which a lock guards. Antworte lays down the server's next answers and Servertext asks for its
 * copy of the text; both need Starte first, because Kunde() is null until then. The waits keep the
 * window working, so that planned steps of the binding can take place meanwhile.
 */
#include "app/fenster/SprachAnbindung.h"

#include "app/kern/Probeoberflaeche.h"
#include "basis/dateien/Pfad.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"
#include "ui/hosts/Fensterwarten.h"
#include "ui/hosts/Probefenster.h"

#include <gtest/gtest.h>

#include <random>

namespace Tervan::Studio::App {
namespace {

using Global::Sprachen::CodeArt;
using UI::Controls::CodeDiagnose;
using UI::Controls::CodeSchwere;
using UI::Eingabe::Key;
using UI::Eingabe::ModifierKeys;

/// An editor and a language server that says what the test wants.
class SprachAnbindungTest : public testing::Test {
protected:
    SprachAnbindungTest() {
        dienste->Gemeldet += [this](const std::u16string&, const std::u16string&, const Json& wert) {
            // Whatever the server reports overwrites stand, so a reader has to empty it before
            // asking.
            std::lock_guard halt(sperre);
            stand = wert;
        };
        fenster->Bilder();
        editor->Focus();
    }
    ~SprachAnbindungTest() override {
        // A test may have disposed the binding already, so Dispose has to bear a second call.
        anbindung->Dispose();
        const auto ende = dienste->DisposeAsync();
        EXPECT_TRUE(Warte([&] { return ende.IstFertig(); }));
        // Comes last, since the wait above still runs the window while the services end.
        dispatcher->Dispose();
    }

    template <typename F>
    bool Warte(F&& bis) {
        return UI::Hosts::WarteBis(*fenster.operator->(), bis);
    }
    void Starte(std::vector<std::u16string> argumente = {}) {
        const auto start =
            dienste->StarteAsync({.Erweiterung = u"e",
                                  .Sprache = u"p",
                                  .Programm = Pfad::Verbinde(Programmordner(), u"kern/Probesprachserver"),
                                  .Argumente = std::move(argumente)});
        // A finished start isn't enough: the helpers below go through Kunde(), which stays null
        // until the server may hear of the document.
        ASSERT_TRUE(Warte([&] { return start.IstFertig() && anbindung->Kunde(); }));
    }
    void Antworte(std::u16string_view methode, std::string_view json) {
        const Json antwort = Json::Objekt{{u"methode", u"textDocument/" + std::u16string(methode)},
                                          {u"wert", Json::Lies(json)}};
        // Nothing confirms this message. The tests rely on the server reading it before the
        // question that follows on the same connection.
        anbindung->Kunde()->Melde(u"probe/antwort", antwort);
    }
    /// The text as the server has it at this moment.
    std::string Servertext() {
        {
            // Without this the wait below would end at once with an older report. The inner block
            // releases the lock, which the handler needs to store the reply.
            std::lock_guard halt(sperre);
            stand.reset();
        }
        anbindung->Kunde()->Melde(u"probe/text", Json(Json::Objekt{{u"uri", anbindung->Uri()}}));
        EXPECT_TRUE(Warte([&] {
            std::lock_guard halt(sperre);
            return stand.has_value();
        }));
        std::lock_guard halt(sperre);
        // After a wait in vain stand is still empty and the result is an empty text; a reply
        // without a text gives "?".
        return stand ? NachUtf8((*stand)[u"text"].AlsText().value_or(u"?")) : "";
    }
    std::string Text() const { return NachUtf8(editor->Text()); }

    // Declared before the others, because the binding fetches the current dispatcher while it is
    // being built.
    const Ref<UI::Dispatcher> dispatcher = UI::Dispatcher::Erzeuge();
    const Ref<UI::Controls::CodeEditor> editor = Neu<UI::Controls::CodeEditor>();
    UI::Hosts::Probefenster fenster{editor, 600, 320};
    std::mutex sperre;
    std::optional<Json> stand; // what the server told last
    const Ref<DiagnosenSammlung> diagnosen = Neu<DiagnosenSammlung>();
    const Ref<SprachDienste> dienste = Neu<SprachDienste>(std::make_shared<Probeoberflaeche>(), diagnosen);
    // A URI can't hold the space of this path as it is, so tests take the URI from the binding
    // instead of building one.
    const Ref<SprachAnbindung> anbindung =
        Neu<SprachAnbindung>(*editor, u"/a b.p", SprachBeitrag{.Id = u"p"}, dienste, diagnosen);
};

// Needs no server: the binding alone moves findings that another source has set.
TEST_F(SprachAnbindungTest, FundeDesErstellensFolgenDemText) {
    editor->SetText(u"a\nb\nc\n");
    diagnosen->SetzeQuelle(u"make", {{.Uri = anbindung->Uri(), .Bereich = {{0, 0}, {0, 1}}},
                                     {.Uri = anbindung->Uri(), .Bereich = {{2, 0}, {2, 1}}}});
    auto zeilen = [&] {
        const auto funde = diagnosen->Von(anbindung->Uri());
        return std::pair(funde[0].Bereich.Start.Line, funde[1].Bereich.End.Line);
    };
    editor->Document().ErsetzeMehrere({{2, 2, u"neu\nneu\n"}}); // in front of b
    EXPECT_EQ(zeilen(), std::pair(0, 4));
    editor->Document().ErsetzeMehrere({{2, 12, u""}}); // with b
    EXPECT_EQ(zeilen(), std::pair(0, 1));
}

TEST_F(SprachAnbindungTest, WasAuchGeschiehtDerServerHatDenText) {
    Starte();
    // The seed is fixed, so a failure comes back at the same step.
    std::mt19937 zufall(5);
    const std::pair<Key, ModifierKeys> tasten[] = {
        {Key::Enter, {}},
        {Key::Back, {}},
        {Key::Delete, {}},
        {Key::Tab, {}},
        {Key::Z, ModifierKeys::Control},
        {Key::Y, ModifierKeys::Control},
        {Key::D, ModifierKeys::Control},
        {Key::X, ModifierKeys::Control},
        {Key::V, ModifierKeys::Control},
        {Key::Up, ModifierKeys::Alt},
        {Key::Down, ModifierKeys::Shift},
        {Key::Down, ModifierKeys::Control | ModifierKeys::Alt},
        {Key::Escape, {}},
    };
    for (int i = 0; i < 800; i++) {
        auto& dokument = editor->Document();
        const int32_t laenge = dokument.Laenge();
        switch (zufall() % 8) {
        case 0:
            // One more than the length, so that the caret can reach the end and an empty text
            // doesn't divide by zero.
            editor->SetCaretIndex(int32_t(zufall() % (size_t(laenge) + 1)));
            break;
        case 1:
            // A surrogate pair, a letter beyond ASCII and a bracket: columns counted in bytes or
            // whole characters would drift apart here.
            fenster->Tippe(u"😀ä(");
            break;
        case 2:
            // Three edits in one change, all placed in the text before it, with three kinds of
            // line end. The middle may fall between \r and \n or inside a surrogate pair.
            dokument.ErsetzeMehrere(
                {{0, 0, u"a\r\n"}, {laenge / 2, laenge / 2, u"b\r"}, {laenge, laenge, u"\n"}});
            break;
        case 3:
            // Only 16 of the 800 steps qualify, and each has one chance in eight, so the grown
            // text is seldom thrown away.
            if (i % 50 == 0)
                editor->SetText(u"neu\r\nund\nganz\randers");
            break;
        default:
            const auto [taste, modifikatoren] = tasten[zufall() % std::size(tasten)];
            fenster->Taste(taste, modifikatoren);
        }
        if (i % 20 == 0) {
            // Typing goes out only after a pause, so the comparison has to send first.
            anbindung->Sende();
            ASSERT_EQ(Servertext(), Text()) << i;
        }
        // Happens at steps 250 and 750. What is typed during the restart must reach the new server
        // too, which the comparisons at 260 and 760 show.
        if (i % 500 == 250) {
            const auto neustart = dienste->NeuStartenAsync(u"p");
            fenster->Tippe(u"unterdessen");
            ASSERT_TRUE(Warte([&] { return neustart.IstFertig() && anbindung->Kunde(); }));
        }
    }
}

TEST_F(SprachAnbindungTest, GetipptesGehtNachEinerPauseHinaus) {
    Starte();
    fenster->Tippe(u"123"); // nothing that asks
    // Asks again and again until the binding has sent by itself; no call to Sende helps here.
    EXPECT_TRUE(Warte([&] { return Servertext() == "123"; }));
    fenster->Tippe(u"4");
    // Saving doesn't wait for the pause, so a single question must already find the 4.
    anbindung->Gespeichert();
    EXPECT_EQ(Servertext(), "1234");
}

TEST_F(SprachAnbindungTest, Vorschlaege) {
    Starte();
    // A textEdit beats insertText, and a snippet leaves its placeholders' texts: lang(${1:a},
    // $2)${0} becomes "lang(a, )". The range may begin after the editor's word, as in #inc, or
    // cover the dot, as in "o.". The empty range at 1 in "la" stands for an answer from before the
    // last letter; taken literally it would give "llanga".
    struct {
        std::u16string_view getippt;
        std::string_view antwort;
        std::string_view danach;
    } faelle[] = {
        {u"x.", R"([{"label":"lang : int","insertText":"lang"}])", "x.lang"},
        {u"la", R"([{"label":"lang","insertTextFormat":2,"insertText":"lang(${1:a}, $2)${0}"}])",
         "lang(a, )"},
        {u"la", R"([{"label":" lang","filterText":"lang","insertText":"nein","textEdit":{"newText":"ja",
                 "range":{"start":{"line":0,"character":0},"end":{"line":0,"character":2}}}}])",
         "ja"},
        // What the editor takes for one word begins elsewhere for the server.
        {u"#inc", R"([{"label":"include","textEdit":{"newText":"include <>",
                 "range":{"start":{"line":0,"character":1},"end":{"line":0,"character":4}}}}])",
         "#include <>"},
        {u"la", R"([{"label":"lang","textEdit":{"newText":"lang",
                 "range":{"start":{"line":0,"character":1},"end":{"line":0,"character":1}}}}])",
         "lang"},
        {u"a/bc", R"([{"label":"bcd","filterText":"a/bcd","textEdit":{"newText":"a/bcd",
                 "range":{"start":{"line":0,"character":0},"end":{"line":0,"character":4}}}}])",
         "a/bcd"},
        {u"o.", R"([{"label":"b-c","textEdit":{"newText":"['b-c']",
                 "range":{"start":{"line":0,"character":1},"end":{"line":0,"character":2}}}}])",
         "o['b-c']"},
        {u"st", R"([{"label":"std","additionalTextEdits":[{"newText":"#x\n",
                 "range":{"start":{"line":0,"character":0},"end":{"line":0,"character":0}}}]}])",
         "#x\nstd"},
    };
    for (const auto& f : faelle) {
        editor->SetText({});
        // Laid down before typing, because typing is what asks.
        Antworte(u"completion", f.antwort);
        fenster->Tippe(f.getippt);
        // Tab takes a suggestion only once one is selected.
        EXPECT_TRUE(Warte([&] { return editor->SelectedCompletionIndex() >= 0; })) << f.danach;
        fenster->Taste(Key::Tab);
        EXPECT_EQ(Text(), f.danach);
    }
}

TEST_F(SprachAnbindungTest, FarbenUndBefunde) {
    editor->SetText(u"fest = 1;\r\nx");
    Starte();
    // Five numbers describe a token: steps in line and column, length, type and modifiers. This
    // one covers the 4 characters of "fest".
    Antworte(u"semanticTokens/full", R"({"data":[0,0,4,1,1]})");
    auto farbe = [&] {
        const auto farben = editor->GetLineTokens(0);
        return farben.empty() ? CodeArt::Text : farben[0].Art;
    };
    EXPECT_TRUE(Warte([&] { return farbe() == CodeArt::Konstante; }));
    Antworte(u"semanticTokens/full", R"({"data":[0,0,4,0,0]})");
    // The text hasn't changed, so it is saving that has to fetch the colours anew.
    anbindung->Gespeichert();
    EXPECT_TRUE(Warte([&] { return farbe() == CodeArt::Schluesselwort; }));

    const Json befunde = Json::Lies(R"([
        {"message":"hinten","severity":2,"range":{"start":{"line":1,"character":0},"end":{"line":9,"character":0}}},
        {"message":"vorn","code":"C1","range":{"start":{"line":0,"character":5},"end":{"line":0,"character":99}}}])");
    anbindung->Kunde()->Melde(
        u"probe/melde",
        Json(Json::Objekt{{u"methode", u"textDocument/publishDiagnostics"},
                          {u"wert", Json::Objekt{{u"uri", anbindung->Uri()}, {u"diagnostics", befunde}}}}));
    EXPECT_TRUE(Warte([&] { return !editor->Diagnostics().empty(); }));
    // Findings come out in the order of the text and are cut to it. Columns 5 to 99 of a line of 9
    // leave length 4, and x stands at 9 + 2 = 11 with length 1. One without a severity counts as
    // an error, and a code goes in front of the message.
    EXPECT_EQ(editor->Diagnostics(), (std::vector<CodeDiagnose>{{5, 4, CodeSchwere::Fehler, u"C1: vorn"},
                                                                {11, 1, CodeSchwere::Warnung, u"hinten"}}));
}

/// Whoever asks a server that says nothing can go on working, and close the document.
TEST_F(SprachAnbindungTest, SchweigenStoertNicht) {
    Starte();
    for (auto methode : {u"completion", u"signatureHelp", u"hover", u"semanticTokens/full"})
        Antworte(methode, R"("schweig")");
    fenster->Tippe(u"a.b(");
    fenster->Taste(Key::Space, ModifierKeys::Control);
    const auto info = anbindung->KurzinfoAsync(editor->Document(), 0, {});
    fenster->Tippe(u"c");
    // The open questions must not hold back the text.
    EXPECT_EQ(Servertext(), "a.b(c");
    EXPECT_FALSE(info.IstFertig());
    // Closes with questions still open; after that typing reaches only the editor.
    anbindung->Dispose();
    fenster->Tippe(u"d.");
    EXPECT_EQ(Text(), "a.b(cd.");
}

} // namespace
} // namespace Tervan::Studio::App
