/*
 * Checks how the protocol records look as JSON and how the readers treat answers that are
 * incomplete, of the wrong kind or too long. Most cases mix good and bad entries in one answer, so
 * that they show both what is kept and that a bad neighbour does no harm. Ranges are written as
 * "@" in the JSON and expanded by MitBereich; the expected side uses Wo, which has to hold the
 * same numbers.
 */
#include "global/lsp/LspLeser.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Lsp {

namespace {

constexpr const char* Bereich = R"({"start":{"line":1,"character":2},"end":{"line":3,"character":4}})";

/// The text with "@" replaced by a range.
Json MitBereich(std::string text) {
    // Ends because the inserted range has no "@" of its own. The search starts from the front
    // again each time, which is fine for texts this short.
    for (size_t ort; (ort = text.find('@')) != text.npos;)
        text.replace(ort, 1, Bereich);
    return Json::Lies(text);
}

Json Liste(int anzahl, const Json& eintrag) { return Json::Liste(anzahl, eintrag); }

// The same place as in the JSON text above; change both together.
constexpr Range Wo{{1, 2}, {3, 4}};

} // namespace

TEST(Lsp, SaetzeAufDemDraht) {
    EXPECT_EQ(NachJson(TextDocumentContentChangeEvent{.Text = u"x"}).Schreibe(), R"({"text":"x"})");
    // An empty source is written, an absent code isn't: only the missing optional leaves the field
    // out.
    EXPECT_EQ(NachJson(Diagnostic{.Severity = 2, .Source = u"", .Message = u"m"}).Schreibe(),
              R"({"range":{"start":{"line":0,"character":0},"end":{"line":0,"character":0}},)"
              R"("severity":2,"source":"","message":"m"})");
    // The options are undefined and vanish, whereas an empty object counts as a value and is
    // written.
    EXPECT_EQ(NachJson(InitialisierungsParameter{.Capabilities = Json::Objekt()}).Schreibe(),
              R"({"capabilities":{}})");
    EXPECT_EQ(VonJson<ConfigurationParams>(Json::Lies("{}")).Items, std::nullopt);
    // Reading records with VonJson is strict and throws on a wrong kind, unlike the readers tested
    // below.
    EXPECT_THROW(VonJson<ShowMessageParams>(Json::Lies(R"({"type":"1"})")), FormatException);
    EXPECT_EQ(KundenFaehigkeiten()[u"general"][u"positionEncodings"][0].AlsText(), u"utf-16");
}

TEST(LspLeser, Faehigkeiten) {
    EXPECT_EQ(LspLeser::Faehigkeiten(Json()), ServerFaehigkeiten());
    // The first three are the bare number: 7 is clamped to 2, -1 to 0, and 1.5 counts as no number
    // at all. The others are objects, where opening must be said outright: "change":2 alone leaves
    // it false.
    struct {
        const char* sync;
        int32_t abgleich;
        bool oeffnen, speichern, mitText;
    } faelle[] = {
        {"7", 2, true, false, false},
        {"-1", 0, false, false, false},
        {"1.5", 0, false, false, false},
        {R"({"change":1,"openClose":true,"save":{}})", 1, true, true, false},
        {R"({"change":2,"save":{"includeText":true}})", 2, false, true, true},
        {R"({"save":false})", 0, false, false, false},
    };
    for (auto& f : faelle) {
        auto gelesen = LspLeser::Faehigkeiten(Json::Objekt{{u"textDocumentSync", Json::Lies(f.sync)}});
        // Names only the first four members, in the order of their declaration; the rest must have
        // kept their defaults.
        EXPECT_EQ(gelesen, (ServerFaehigkeiten{f.abgleich, f.oeffnen, f.speichern, f.mitText})) << f.sync;
    }
    // The number 1 is neither true nor an object, so it offers no diagnostics.
    auto f = LspLeser::Faehigkeiten(Json::Lies(R"({"completionProvider":{"triggerCharacters":["(",5,"",","]},
        "signatureHelpProvider":true,"hoverProvider":{},"renameProvider":false,"diagnosticProvider":1,
        "semanticTokensProvider":{"full":{"delta":true},"legend":{"tokenTypes":["a",3,"b"]}}})"));
    // Triggers aren't counted by place, so the 5 and the empty text simply go.
    EXPECT_EQ(f.VorschlagAusloeser, (std::vector<std::u16string>{u"(", u","}));
    EXPECT_TRUE(f.Vorschlaege && f.Signaturen && f.Hover);
    EXPECT_FALSE(f.Umbenennen || f.DiagnosenAbruf);
    // Here the 3 leaves an empty text behind, or "b" would slip from index 2 to 1.
    EXPECT_EQ(f.Farblegende->TokenTypes, (std::vector<std::u16string>{u"a", u"", u"b"}));
}

TEST(LspLeser, Vorschlaege) {
    // The first item has a kind that is text, so it falls to 0, and takes its range from "insert".
    // The second has no usable label and is dropped. The third has an edit without new text, so
    // the edit goes but the item stays.
    auto liste = LspLeser::Vorschlaege(
        MitBereich(
            R"({"isIncomplete":true,"items":[{"label":"a","kind":"3","textEdit":{"newText":"n","insert":@}},
                       {"label":3},{"label":"b","kind":4,"insertTextFormat":2,"detail":"d","textEdit":{"range":@}}]})"),
        9);
    EXPECT_TRUE(liste.Unvollstaendig);
    EXPECT_EQ(liste.Verworfen, 1);
    EXPECT_EQ(liste.Elemente, (std::vector<CompletionItem>{
                                  {.Label = u"a", .TextEdit = TextEdit{Wo, u"n"}},
                                  {.Label = u"b", .Kind = 4, .Detail = u"d", .InsertTextFormat = 2}}));
    liste = LspLeser::Vorschlaege(Liste(60, Json::Objekt{{u"label", u"x"}}), 50);
    EXPECT_EQ(liste.Elemente.size(), 50u);
    EXPECT_EQ(liste.Verworfen, 10);
}

TEST(LspLeser, Orte) {
    // The target range can't be read, which doesn't matter as long as the selection range can.
    Json ort = MitBereich(R"({"targetUri":"u","targetRange":3,"targetSelectionRange":@})");
    EXPECT_EQ(LspLeser::Orte(ort), (std::vector<Location>{{u"u", Wo}}));
    // The second entry lacks a range and the third is no object; only the first is left.
    EXPECT_EQ(LspLeser::Orte(MitBereich(R"([{"uri":"u","range":@},{"uri":"u"},4])")).size(), 1u);
    EXPECT_EQ(LspLeser::Orte(Liste(1500, ort)).size(), 1000u);
    EXPECT_TRUE(LspLeser::Orte(nullptr).empty());
}

TEST(LspLeser, Diagnosen) {
    // Severity 9 becomes 1, the code keeps its spelling 1e3, the missing source is present but
    // empty, and the finding without a range is counted as dropped.
    auto liste = LspLeser::Diagnosen(
        MitBereich(
            R"({"uri":"u","version":3,"diagnostics":[{"range":@,"code":1e3,"severity":9,"message":"m"},{}]})"),
        5);
    EXPECT_EQ(liste, (Diagnosenliste{u"u", 3, {{Wo, 1, u"1e3", u"", u"m"}}, 1}));

    Json lang = MitBereich(R"({"range":@})");
    lang.Setze(u"message", std::u16string(5000, u'x'));
    // Seven findings with a limit of 5 leave 2 dropped; each message of 5,000 characters is cut to
    // 4,000.
    Json bericht = Json::Objekt{{u"kind", u"full"}, {u"items", Liste(7, lang)}};
    auto abruf = LspLeser::DiagnosenAbruf(bericht, u"v", 5);
    EXPECT_EQ(abruf->Uri, u"v");
    EXPECT_EQ(abruf->Diagnostics.size(), 5u);
    EXPECT_EQ(abruf->Diagnostics[0].Message.size(), 4000u);
    EXPECT_EQ(abruf->Verworfen, 2);
    bericht.Setze(u"kind", u"unchanged");
    EXPECT_EQ(LspLeser::DiagnosenAbruf(bericht, u"v", 5), std::nullopt);
}

TEST(LspLeser, Bearbeitungen) {
    // "b" comes twice and ends as one document with both edits, before "a" because it came first.
    // The empty edit is skipped, the creation of a file only sets the flag, and "c" is ignored
    // since "documentChanges" is there.
    auto edit = LspLeser::Bearbeitung(MitBereich(
        R"({"documentChanges":[{"kind":"create"},{"textDocument":{"uri":"b"},"edits":[{"range":@,"newText":"1"},{}]},
            {"textDocument":{"uri":"a","version":3},"edits":[]},{"textDocument":{"uri":"b"},"edits":[{"range":@,"newText":"2"}]}],
            "changes":{"c":[]}})"));
    EXPECT_TRUE(edit.HatDateiOperationen);
    EXPECT_EQ(edit.Aenderungen,
              (std::vector<Dokumentaenderung>{{u"b", {{Wo, u"1"}, {Wo, u"2"}}}, {u"a", {}, 3}}));
    EXPECT_TRUE(LspLeser::Bearbeitung(Json::Lies(R"({"documentChanges":[],"changes":{"c":[]}})"))
                    .Aenderungen.empty());

    Json aenderungen;
    // Makes 501 different keys by length: "x", "xy", "xyy" and so on. The longest has 501
    // characters, well below the limit for addresses, so it is the number of files that is
    // refused.
    for (int i = 0; i < 501; i++)
        aenderungen.Setze(std::to_string(i) == "0" ? u"x" : u"x" + std::u16string(i, u'y'), Json::Liste());
    edit = LspLeser::Bearbeitung(Json::Objekt{{u"changes", aenderungen}});
    EXPECT_EQ(edit.Fehler, u"Die Bearbeitung betrifft mehr als 500 Dateien.");
    EXPECT_TRUE(edit.Aenderungen.empty());
    // One edit too many: TextEdits cuts the list to 50,000, while a workspace edit is refused as a
    // whole. The list is moved away below, so the first check has to come before that.
    Json viele = Liste(50'001, MitBereich(R"({"range":@,"newText":""})"));
    EXPECT_EQ(LspLeser::TextEdits(viele).size(), 50'000u);
    aenderungen = Json();
    aenderungen.Setze(u"a", std::move(viele));
    edit = LspLeser::Bearbeitung(Json::Objekt{{u"changes", aenderungen}});
    EXPECT_EQ(edit.Fehler, u"Die Bearbeitung hat mehr als 50000 Änderungen.");
    EXPECT_TRUE(edit.Aenderungen.empty());
}

TEST(LspLeser, Farben) {
    // Twelve numbers make two whole tokens. The -1 stands in the incomplete third and is cut off
    // before it could spoil the result.
    Json daten = Json::Lies(R"({"data":[1,2,3,4,5,6,7,8,9,10,-1,12]})");
    EXPECT_EQ(LspLeser::Farben(daten, 9).size(), 10u);
    EXPECT_EQ(LspLeser::Farben(daten, 1), (std::vector<int32_t>{1, 2, 3, 4, 5}));
    // Here the negative number is inside a whole token, so nothing is returned at all.
    EXPECT_TRUE(LspLeser::Farben(Json::Lies(R"({"data":[1,2,3,4,-5]})"), 9).empty());
    EXPECT_TRUE(LspLeser::Farben(nullptr, 9).empty());
}

TEST(LspLeser, HoverAlsText) {
    // Markdown loses its marks, while plain text and code keep theirs, so "__a__" stays inside the
    // fence and becomes "a" behind it. Empty parts of a list leave no gap, and if nothing is left
    // there is no text.
    struct {
        const char* inhalt;
        std::optional<std::u16string> text;
    } faelle[] = {
        {R"("**fett** `code` \\* \\q a*b &nbsp;x")", u"fett code * \\q a*b  x"},
        {R"({"kind":"plaintext","value":" **a** "})", u" **a** "},
        {R"({"kind":"markdown","value":"a\r\n\r\n\r\n\r\nb __c__"})", u"a\n\nb c"},
        {R"({"language":"c","value":"\n\nint **a;\n"})", u"int **a;"},
        {R"(["a",{"value":""},3,"b"])", u"a\n\nb"},
        {R"("x\n  ```c\n__a__\n\n\n\ny\n```\n__a__")", u"x\n__a__\n\ny\na"},
        {R"(["",""])", std::nullopt},
        {"null", std::nullopt},
    };
    for (auto& f : faelle)
        EXPECT_EQ(LspLeser::HoverText(Json::Objekt{{u"contents", Json::Lies(f.inhalt)}}), f.text) << f.inhalt;
    // 70 parts of 400 characters make at least 28,000, so the result must be cut.
    auto lang = LspLeser::HoverText(Json::Objekt{{u"contents", Liste(70, std::u16string(400, u'a'))}});
    EXPECT_EQ(lang->size(), 20'000u);
}

TEST(LspLeser, Signaturen) {
    // The first signature has no label and goes, leaving two, and the active index 7 becomes 1,
    // the last of them. [5,10] cuts "int a" out of the label, with the end not included; [12,99]
    // reaches beyond the label and is dropped. The name is what stands before the bracket, but
    // "(a)" has nothing there and stays whole.
    auto hilfe = LspLeser::Signaturen(Json::Lies(R"j({"activeSignature":7,"signatures":[{},
        {"label":"Add (int a, int b)","documentation":"**x**","parameters":[{"label":[5,10]},{"label":[12,99]},{"label":"b"}]},
        {"label":"(a)"}]
})j"));
    ASSERT_TRUE(hilfe);
    EXPECT_EQ(hilfe->Signaturen,
              (std::vector<LspSignatur>{{u"Add", {u"int a", u"b"}, u"x"}, {u"(a)", {}, std::nullopt}}));
    EXPECT_EQ(hilfe->Aktiv, 1);
    EXPECT_EQ(hilfe->Parameter, -1);
    // A label that is no text leaves no signature, and then there is no help at all, not an empty
    // one.
    EXPECT_FALSE(LspLeser::Signaturen(Json::Lies(R"({"signatures":[{"label":1}]})")));
}

} // namespace Tervan::Global::Lsp
