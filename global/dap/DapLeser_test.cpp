/*
 * Feeds the readers with incomplete, wrongly typed and oversized JSON and compares the whole
 * structs that come out, so a field filled by mistake shows up as well. A last test pins down the
 * JSON that request arguments are written as.
 */
#include "global/dap/DapLeser.h"

#include "global/dap/Dap.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Dap {

TEST(DapLeser, FehlendesUndFalschesZaehltAlsNichtVorhanden) {
    auto lies = [](const char* text) { return Json::Lies(text); };
    EXPECT_EQ(DapLeser::Faehigkeiten(Json()), DapFaehigkeiten());
    // The string "true" does not switch a capability on.
    EXPECT_EQ(
        DapLeser::Faehigkeiten(lies(R"({"supportsTerminateRequest":"true","supportsSetVariable":true})")),
        (DapFaehigkeiten{.VariableSetzen = true}));

    // The 5 is no breakpoint but keeps its place as a default entry, so the second result still
    // belongs to the second one sent.
    const auto punkte = DapLeser::Haltepunkte(lies(R"({"breakpoints":[5,{"verified":true,"line":3}]})"));
    EXPECT_EQ(punkte, (std::vector<DapHaltepunkt>{{}, {.Bestaetigt = true, .Zeile = 3}}));
    // A line of 1.5 is absent rather than rounded. The source exists because an object came,
    // though its reference of 0 is dropped.
    EXPECT_EQ(DapLeser::Haltepunkt(lies(R"({"line":1.5,"source":{"sourceReference":0}})")),
              (DapHaltepunkt{.Quelle = DapQuelle()}));

    // The middle entry has a name but is dropped, since its id is a string.
    EXPECT_EQ(DapLeser::Threads(lies(R"({"threads":[{"id":7},{"id":"8","name":"a"},{"id":9,"name":"b"}]})")),
              (std::vector<DapThread>{{7, u"Thread 7"}, {9, u"b"}}));
    EXPECT_EQ(DapLeser::Rahmen(lies(R"({"stackFrames":[{"id":1},{"name":"x"}]})")),
              (std::vector<DapRahmen>{{1, u"?"}}));
    EXPECT_EQ(DapLeser::Bereiche(lies(R"({"scopes":[{"variablesReference":1},{"name":"a"},
                                          {"name":"b","variablesReference":2,"expensive":true}]})")),
              (std::vector<DapBereich>{{u"b", 2, true}}));
    EXPECT_EQ(DapLeser::Variablen(lies(R"({"variables":[{"value":"1"},{"name":"a","indexedVariables":3}]})")),
              (std::vector<DapVariable>{{.Name = u"a", .Indiziert = 3}}));

    // A type alone is no result; either "result" or "value" has to hold a text.
    EXPECT_EQ(DapLeser::Auswertung(lies(R"({"type":"int"})")), std::nullopt);
    EXPECT_EQ(DapLeser::Auswertung(lies(R"({"value":"3"})")), (DapVariable{.Wert = u"3"}));
    EXPECT_EQ(DapLeser::Halt(Json()), (DapHalt{.Grund = u"unbekannt"}));
    // The description stands in for the missing text, and of the breakpoint ids just the whole
    // numbers 1 and 4 remain.
    EXPECT_EQ(DapLeser::Halt(lies(R"({"description":"d","hitBreakpointIds":[1,"2",3.5,4]})")),
              (DapHalt{.Grund = u"unbekannt", .Text = u"d", .Haltepunkte = {1, 4}}));
    EXPECT_EQ(DapLeser::Ausgabe(lies(R"({"output":"a\n"})")), (DapAusgabe{u"console", u"a\n"}));

    // The number among the arguments is dropped. B is kept without a value because null asks for
    // the variable not to be set, while C with its number vanishes.
    const auto terminal =
        DapLeser::TerminalAnfrage(lies(R"({"args":["a",1],"env":{"A":"x","B":null,"C":1}})"));
    EXPECT_EQ(terminal, (DapTerminalAnfrage{u"integrated", {}, u"", {u"a"}, {{u"A", u"x"}, {u"B", {}}}}));
    EXPECT_EQ(DapLeser::TerminalAnfrage(lies(R"({"args":[]})")), std::nullopt);
    EXPECT_EQ(DapLeser::StartAnfrage(lies(R"({"request":"attach"})")), std::nullopt);
    // Upper and lower case matter, so "Attach" falls back to "launch".
    EXPECT_EQ(DapLeser::StartAnfrage(lies(R"({"request":"Attach","configuration":{}})"))->Anfrage, u"launch");
}

TEST(DapLeser, GrenzenHalten) {
    Json::Liste viele;
    // More entries than the largest limit of 10,000. Each has all the members that threads, scopes
    // and variables need, so nothing but the limits can shorten the lists.
    for (int i = 0; i < 12'000; i++)
        viele.push_back(Json::Objekt{{u"id", i}, {u"name", u"x"}, {u"variablesReference", i}});
    EXPECT_EQ(DapLeser::Threads(Json::Objekt{{u"threads", viele}}).size(), 1'000u);
    EXPECT_EQ(DapLeser::Bereiche(Json::Objekt{{u"scopes", viele}}).size(), 64u);
    EXPECT_EQ(DapLeser::Variablen(Json::Objekt{{u"variables", viele}}).size(), 10'000u);

    const std::u16string lang(100'000, u'x');
    // The cut text has 65,537 characters, as the "…" comes on top of the limit. Source text below
    // passes uncut.
    EXPECT_EQ(DapLeser::Ausgabe(Json::Objekt{{u"output", lang}}).Text, lang.substr(0, 65'536) + u"…");
    EXPECT_EQ(DapLeser::Quelltext(Json::Objekt{{u"content", lang}}), lang);
}

TEST(DapLeser, ArgumenteWieDasProtokollSieNennt) {
    // Flags are written even when false, and fields without a value leave no member behind.
    EXPECT_EQ(NachJson(InitializeRequestArguments{.ClientID = u"a", .AdapterID = u"b"}).Schreibe(),
              R"({"clientID":"a","adapterID":"b","linesStartAt1":true,"columnsStartAt1":true,)"
              R"("supportsVariableType":false,"supportsVariablePaging":false,)"
              R"("supportsRunInTerminalRequest":false,"supportsStartDebuggingRequest":false})");
    EXPECT_EQ(NachJson(VariablesArguments{4}).Schreibe(), R"({"variablesReference":4})");
    // A start of 0 is a value and is written; the call above, which gives neither start nor count,
    // shows them left out.
    EXPECT_EQ(NachJson(VariablesArguments{4, 0, 50}).Schreibe(),
              R"({"variablesReference":4,"start":0,"count":50})");
}

} // namespace Tervan::Global::Dap
