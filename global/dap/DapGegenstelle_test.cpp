/*
 * Plays a debug adapter by hand against a real DapGegenstelle. The tests write raw JSON into one
 * pipe and compare what the peer writes to the other, so both the wire format and the outcome of
 * each request are pinned down. Handlers are registered before Starte, which begins the reading.
 * The peer gives its requests and its answers numbers from one count that starts at 1, so the
 * expected texts depend on how many messages it has sent before.
 */
#include "global/dap/DapGegenstelle.h"

#include "basis/proben/Warten.h"
#include "basis/text/Text.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Dap {

namespace {

/// A peer whose adapter is written by hand.
class Dap : public ::testing::Test {
protected:
    ~Dap() override {
        // Runs while the pipes still exist, because members are destroyed after this body.
        ich->Dispose();
        hin.Eingang->Schliesse();
    }

    void Schicke(std::string_view text) { schreiber.Schreibe(text); }
    std::string Lies() { return leser.Lies().Inhalt; }
    /// What becomes of a request that the adapter answers so; "#" stands for its number.
    std::u16string Beantwortet(std::string antwort) {
        auto frage = ich->FrageAsync(u"x");
        // Takes the next unread message for the request just made, so a test has to read whatever
        // the peer sent earlier; otherwise the answer would carry a wrong number.
        const Json gesendet = Json::Lies(Lies());
        // Replaces the first "#" alone, and the answer must contain one: without it, replace would
        // throw for a position out of range.
        antwort.replace(antwort.find('#'), 1, gesendet[u"seq"].Schreibe());
        Schicke(antwort);
        // Waits for the answer. A body comes back as its JSON text, a refusal as "! " and its
        // message, so one comparison covers both outcomes.
        try {
            return VonUtf8(frage.Ergebnis().Schreibe());
        } catch (const DapFehler& e) {
            return u"! " + e.Nachricht();
        }
    }

    // Messages to the peer go through hin, those from it through her. Both stand before the
    // members below, which are built from their ends.
    Rohr hin, her;
    NachrichtenSchreiber schreiber{hin.Eingang};
    NachrichtenLeser leser{her.Ausgang};
    Ref<DapGegenstelle> ich = Neu<DapGegenstelle>(hin.Ausgang, her.Eingang);
};

} // namespace

TEST_F(Dap, AntwortenKommenZuIhrerFrage) {
    ich->Starte();
    auto erste = ich->FrageAsync(u"threads");
    // An argument left out gives no "arguments" member, whereas an explicit null is written, as
    // the second request shows.
    EXPECT_EQ(Lies(), R"({"seq":1,"type":"request","command":"threads"})");
    auto zweite = ich->FrageAsync(u"a", nullptr);
    EXPECT_EQ(Lies(), R"({"seq":2,"type":"request","command":"a","arguments":null})");
    // A number sent as a string and an unknown number match no request. The first proper answer to
    // request 2 counts, so its body stays 2 although another with 3 follows. Request 1 is answered
    // last, which shows that order plays no part.
    Schicke(R"({"type":"response","request_seq":"2","success":true})");
    Schicke(R"({"type":"response","request_seq":99,"success":true})");
    Schicke(R"({"type":"response","request_seq":2,"success":true,"body":2})");
    Schicke(R"({"type":"response","request_seq":2,"success":true,"body":3})");
    Schicke(R"({"type":"response","request_seq":1,"success":true})");
    EXPECT_EQ(zweite.Ergebnis(), Json(2));
    EXPECT_FALSE(erste.Ergebnis().IstDa());

    const std::string lang(70'000, 'x');
    // Success must be a JSON true; the string "true" is a refusal. A format in the error body goes
    // before the message, unless it is empty. In "{a} {b}{a}" both {a} are filled in, but {b}
    // stays because its variable is a number. The last text is cut from 70,000 to 65,536
    // characters plus "…".
    const std::pair<std::string, std::u16string> faelle[] = {
        {R"("success":"true")", u"Der Adapter lehnt ab (ohne Text)."},
        {R"("success":false,"message":"nein")", u"nein"},
        {R"("message":"nein","body":{"error":{"format":"{a} {b}{a}","variables":{"a":"x.c","b":1}}})",
         u"x.c {b}x.c"},
        {R"("message":"nein","body":{"error":{"format":""}})", u"nein"},
        {R"("message":")" + lang + '"', std::u16string(65'536, u'x') + u"…"},
    };
    for (auto& [rest, text] : faelle)
        EXPECT_EQ(Beantwortet(R"({"type":"response","request_seq":#,)" + rest + "}"), u"! " + text);
}

TEST_F(Dap, WerAufgibtBekommtNichtsMehr) {
    ich->Starte();
    CancellationTokenSource abbruch;
    auto frage = ich->FrageAsync(u"x", {}, abbruch.Token());
    abbruch.BrichAb();
    // The cancellation ends the wait although no answer has come.
    EXPECT_THROW(frage.Ergebnis(), OperationCanceledException);
    // The abandoned request was still sent; it is taken out of the pipe so that Beantwortet reads
    // its own.
    Lies();
    // The late answer finds nobody waiting and must not disturb the request that follows.
    Schicke(R"({"type":"response","request_seq":1,"success":true})");
    EXPECT_EQ(Beantwortet(R"({"type":"response","request_seq":#,"success":true,"body":1})"), u"1");
}

TEST_F(Dap, EreignisseInIhrerReihe) {
    std::vector<int64_t> gesehene;
    ich->BeiEreignis(u"wirft", [](const Json&) { throw InvalidOperationException(); });
    // An event without a whole number as its body is recorded as -1.
    ich->BeiEreignis(u"zahl",
                     [&](const Json& inhalt) { gesehene.push_back(inhalt.AlsGanzzahl().value_or(-1)); });
    ich->Starte();
    // Between the two events that count lie a throwing handler, JSON that is no object, broken
    // JSON and messages lacking a usable type, name or number. None of them may end the reading.
    for (const char* text :
         {R"({"type":"event","event":"zahl","body":1})", R"({"type":"event","event":"wirft"})", "[]", "{",
          R"({"type":7})", R"({"type":"event"})", R"({"type":"event","event":"unbekannt"})",
          R"({"type":"request","command":"a"})", R"({"type":"event","event":"zahl"})"})
        Schicke(text);
    // Serves as a barrier: events are handled in order on the reading thread, so once this later
    // answer has arrived, the handlers before it have finished and the list can be compared.
    Beantwortet(R"({"type":"response","request_seq":#,"success":true})");
    EXPECT_EQ(gesehene, (std::vector<int64_t>{1, -1}));
}

TEST_F(Dap, FragenDesAdapters) {
    ich->Behandle(u"doppelt", [](Json argumente, CancellationToken) -> Aufgabe<Json> {
        const auto zahl = argumente.AlsGanzzahl();
        if (!zahl)
            throw DapFehler(u"doppelt", u"Keine Zahl.");
        co_return *zahl * 2;
    });
    std::atomic<int> abgebrochene = 0;
    // Never finishes by itself. It holds its place among the running requests until its token is
    // cancelled.
    ich->Behandle(u"warte", [&](Json, CancellationToken abbruch) -> Aufgabe<Json> {
        Aufgabenquelle<Json> quelle;
        auto anmeldung = abbruch.BeiAbbruch([&, quelle] { abgebrochene++, quelle.BrichAb(); });
        co_return co_await quelle.HoleAufgabe();
    });
    ich->Starte();
    // The answer has its own "seq" and repeats the adapter's number in "request_seq", where 0 is
    // as good as any other. A handler's DapFehler and an unknown command both become answers
    // without success.
    const std::pair<const char*, const char*> faelle[] = {
        {R"({"type":"request","seq":7,"command":"doppelt","arguments":4})",
         R"({"seq":1,"type":"response","request_seq":7,"success":true,"command":"doppelt","body":8})"},
        {R"({"type":"request","seq":0,"command":"doppelt"})",
         R"({"seq":2,"type":"response","request_seq":0,"success":false,"command":"doppelt","message":"Keine Zahl."})"},
        {R"({"type":"request","seq":8,"command":"nix"})",
         R"({"seq":3,"type":"response","request_seq":8,"success":false,"command":"nix","message":"Unbekannter Befehl „nix“."})"},
    };
    // Reads each answer before sending the next request, since handlers run in the pool and might
    // otherwise answer in another order.
    for (auto& [frage, antwort] : faelle) {
        Schicke(frage);
        EXPECT_EQ(Lies(), antwort);
    }
    // One more than the 64 allowed at once. The others hang in their handler, so the first message
    // to arrive is the refusal of the surplus one.
    for (int i = 0; i < 65; i++)
        Schicke(R"({"type":"request","seq":1,"command":"warte"})");
    EXPECT_EQ(Json::Lies(Lies())[u"message"].AlsText(), u"Zu viele offene Anfragen.");
    ich->Dispose();
    // Cancelled handlers may still be running when Dispose returns. Waiting for all 64 also keeps
    // the counter alive until they have used it.
    EXPECT_TRUE(WarteBis([&] { return abgebrochene == 64; }));
}

TEST_F(Dap, OhneAdapterScheitertAlles) {
    std::atomic<int> getrennt = 0;
    Warteereignis gemeldet(Warteereignis::Bleibend);
    ich->Getrennt += [&] { getrennt++, gemeldet.Setze(); };
    auto offene = ich->FrageAsync(u"x");
    ich->Starte();
    // A second start must have no effect; the single report counted at the end depends on it.
    ich->Starte();
    hin.Eingang->Schliesse();
    // One request was open when the connection was lost, the other is made after the input was
    // closed. Both have to fail in the same way.
    for (auto frage : {offene, ich->FrageAsync(u"y")})
        try {
            frage.Ergebnis();
            ADD_FAILURE();
        } catch (const DapFehler& e) {
            EXPECT_TRUE(e.IstGetrennt());
            EXPECT_EQ(e.Nachricht(), u"Der Debug-Adapter ist getrennt.");
        }
    // The requests may fail before the event is raised, so the count is compared after the report
    // has come. Dispose must not add a second one.
    gemeldet.Warte();
    ich->Dispose();
    EXPECT_EQ(getrennt, 1);
}

} // namespace Tervan::Global::Dap
