/*
 * Runs one RpcGegenstelle against a far side that the test plays itself: Schicke puts raw JSON
 * into one pipe, and Lies takes what the peer wrote from the other. The fixture registers the
 * handlers, and a test calls Starte when it wants incoming messages to be read. Reading happens on
 * another thread, so the tests wait for an answer or a task before they look at what the handlers
 * changed.
 */
#include "global/jsonrpc/RpcGegenstelle.h"

#include "basis/proben/Testfehler.h"

#include <gtest/gtest.h>

namespace Tervan::Global {

namespace {

// Fields missing from the JSON keep their 0 and unknown ones are ignored: {"y":-1} gives {0, -1},
// and an extra "z" changes nothing.
struct Punkt {
    int32_t X = 0, Y = 0;
    TERVAN_VERBUND(Punkt, X, Y)
};

/// A peer whose other side is written by hand.
class Rpc : public ::testing::Test {
protected:
    Rpc() {
        ich->BeiMeldung<Punkt>(u"punkt", [this](Punkt p) { punkte.push_back(p); });
        ich->Behandle<Punkt, int32_t>(u"summe", [](Punkt p, CancellationToken) -> Aufgabe<int32_t> {
            if (p.X < 0)
                throw JsonRpcFehler(5, u"Zu klein.");
            if (p.Y < 0)
                throw InvalidOperationException(u"Geht nicht.");
            co_return p.X + p.Y;
        });
        // Tells missing parameters from given ones. Braces are evaluated from left to right, so
        // IstDa is asked before p is moved from.
        ich->Behandle<Json, Json>(u"echo", [](Json p, CancellationToken) -> Aufgabe<Json> {
            co_return Json::Liste{p.IstDa(), std::move(p)};
        });
        // Has no end of its own, so it keeps a request open until that is cancelled. The callback
        // holds a copy of quelle, and anmeldung stays in the coroutine's frame while it waits.
        ich->Behandle<Json, Json>(u"warte", [](Json, CancellationToken abbruch) -> Aufgabe<Json> {
            Aufgabenquelle<Json> quelle;
            auto anmeldung = abbruch.BeiAbbruch([quelle] { quelle.BrichAb(); });
            co_return co_await quelle.HoleAufgabe();
        });
    }
    // The peer is disposed of while punkte, which its handler writes to, still exists; members are
    // destroyed after this body.
    ~Rpc() override {
        ich->Dispose();
        hin.Eingang->Schliesse();
    }

    void Schicke(std::string_view text) { schreiber.Schreibe(text); }
    std::string Lies() { return leser.Lies().Inhalt; }
    // Returns the next message the peer writes, whatever it belongs to. It is the answer to text
    // only if nothing else is on its way.
    std::string Frage(std::string_view text) {
        Schicke(text);
        return Lies();
    }
    // The id is inserted as raw JSON: a number as 7, a string with its own quotes as "7" in
    // AbbruchUndHoechstzahl, and null where the id could not be told.
    static std::string Fehler(std::string_view id, int code, std::string_view text) {
        return std::string(R"({"jsonrpc":"2.0","id":)") + std::string(id) + R"(,"error":{"code":)" +
               std::to_string(code) + R"(,"message":")" + std::string(text) + R"("}})";
    }

    // The order of these members matters: the pipes must exist before the writer, the reader and
    // the peer take their ends, and protokoll before the peer's callback copies it.
    Rohr hin, her;
    NachrichtenSchreiber schreiber{hin.Eingang};
    NachrichtenLeser leser{her.Ausgang};
    // The reading thread may still write its last line when the test is over.
    std::shared_ptr<std::vector<std::string>> protokoll = std::make_shared<std::vector<std::string>>();
    Ref<RpcGegenstelle> ich =
        Neu<RpcGegenstelle>(hin.Ausgang, her.Eingang, [protokoll = protokoll](std::u16string_view zeile) {
            protokoll->push_back(NachUtf8(zeile));
        });
    std::vector<Punkt> punkte;
};

} // namespace

TEST_F(Rpc, AnfragenBekommenIhreAntwort) {
    ich->Starte();
    struct {
        const char* frage;
        std::string antwort;
    } faelle[] = {
        {R"({"id":7,"method":"summe","params":{"x":1,"y":2,"z":3}})",
         R"({"jsonrpc":"2.0","id":7,"result":3})"},
        {R"({"id":"7\u0041","method":"summe","params":{}})", R"({"jsonrpc":"2.0","id":"7A","result":0})"},
        {R"({"id":1,"method":"echo"})", R"({"jsonrpc":"2.0","id":1,"result":[false,null]})"},
        {R"({"id":1.50,"method":"summe"})", Fehler("1.50", -32602, "Die Parameter fehlen.")},
        {R"({"id":1,"method":"summe","params":{"x":"a"}})",
         Fehler("1", -32602, "Die Parameter passen nicht: „x“: Der Wert hat die falsche Art.")},
        {R"({"id":1,"method":"summe","params":{"x":-1}})", Fehler("1", 5, "Zu klein.")},
        {R"({"id":1,"method":"summe","params":{"y":-1}})",
         Fehler("1", -32603, "InvalidOperationException: Geht nicht.")},
        {R"({"id":1,"method":"$/cancelRequest"})",
         Fehler("1", -32601, "Unbekannte Methode „$/cancelRequest“.")},
        {"[]", Fehler("null", -32600, "Keine Nachricht nach JSON-RPC 2.0.")},
        {R"({"id":null})", Fehler("null", -32600, "Keine Nachricht nach JSON-RPC 2.0.")},
        {"{", Fehler("null", -32700, "Kein gültiges JSON (oder tiefer als 64 Stufen).")},
        {"", Fehler("null", -32700, "Kein gültiges JSON (oder tiefer als 64 Stufen).")},
    };
    for (auto& f : faelle)
        EXPECT_EQ(Frage(f.frage), f.antwort);
}

// A message has no answer, so its failure shows up only in the log, and the next one is still
// handled. Both the log callback and the handler for unknown methods write to protokoll, which
// proves their order as well.
TEST_F(Rpc, MeldungenKommenDerReihe) {
    ich->BeiSonstigerMeldung = [this](const std::u16string& methode, Json) {
        protokoll->push_back(NachUtf8(methode));
    };
    ich->Starte();
    Schicke(R"({"method":"punkt","params":{"x":1}})");
    Schicke(R"({"method":"punkt"})");
    Schicke(R"({"method":"fremd"})");
    Schicke(R"({"method":"punkt","params":{"x":2}})");
    // Works as a barrier: messages are handled in turn, so once this answer is here, the four
    // before it are done and both vectors can be compared.
    Frage(R"({"id":1,"method":"echo"})");
    EXPECT_EQ(punkte, (std::vector<Punkt>{{1, 0}, {2, 0}}));
    EXPECT_EQ(*protokoll, (std::vector<std::string>{
                              "[jsonrpc] Meldung punkt: JsonRpcFehler: Die Parameter fehlen.", "fremd"}));
}

// Own requests are numbered from 1, and the expected ids below depend on each earlier FrageAsync.
// Another request in between would shift all that follow.
TEST_F(Rpc, EigeneAnfragen) {
    ich->Starte();
    auto erste = ich->FrageAsync<Punkt>(u"a", Punkt{1, 2});
    EXPECT_EQ(Lies(), R"({"jsonrpc":"2.0","id":1,"method":"a","params":{"x":1,"y":2}})");
    auto zweite = ich->FrageAsync(u"b", Json());
    EXPECT_EQ(Lies(), R"({"jsonrpc":"2.0","id":2,"method":"b"})");
    Schicke(R"({"id":"1","result":{"x":9}})"); // no answer to anything
    // Answers may come in another order than the requests: 2 is settled before 1. An error object
    // without a message still fails the request, with a substitute text.
    Schicke(R"({"id":2,"error":{}})");
    Schicke(R"({"id":1,"result":{"x":5}})");
    // A second answer to the same id is dropped; the result stays {5, 0}.
    Schicke(R"({"id":1,"result":{"x":6}})");
    EXPECT_EQ(erste.Ergebnis(), (Punkt{5, 0}));
    EXPECT_EQ(Fehlertext([&] { zweite.Ergebnis(); }), "JsonRpcFehler: Fehler ohne Text.");

    auto ohne = ich->FrageAsync<Punkt>(u"c", Json());
    Lies();
    // An "error" that is no object does not count as a failure here. The request ends as if the
    // result were missing, with a default Punkt.
    Schicke(R"({"id":3,"error":1})");
    EXPECT_EQ(ohne.Ergebnis(), Punkt());

    auto lange = ich->FrageAsync(u"l", Json());
    Lies();
    // The x's alone reach the length limit and the rest of the message goes beyond it. The request
    // must still end with an error, or its caller would wait forever.
    Schicke(R"({"jsonrpc":"2.0","id":4,"result":")" + std::string(NachrichtenLeser::Hoechstlaenge, 'x') +
            "\"}");
    EXPECT_EQ(Fehlertext([&] { lange.Ergebnis(); }), "JsonRpcFehler: Die Antwort ist zu lang.");

    CancellationTokenSource abbruch;
    auto vierte = ich->FrageAsync(u"d", Json(), abbruch.Token());
    Lies();
    // Cancelling does two things: the other side is told the id, and the local task ends without
    // waiting for its reply. With a token already cancelled, FrageAsync ends the same way.
    abbruch.BrichAb();
    EXPECT_EQ(Lies(), R"({"jsonrpc":"2.0","method":"$/cancelRequest","params":{"id":5}})");
    EXPECT_THROW(vierte.Ergebnis(), OperationCanceledException);
    EXPECT_THROW(ich->FrageAsync(u"e", Json(), abbruch.Token()).Ergebnis(), OperationCanceledException);
}

TEST_F(Rpc, AbbruchUndHoechstzahl) {
    ich->Starte();
    // Fills all 64 places with requests that stay open, ids 0 to 63, so the next one is refused at
    // once instead of being queued.
    for (int i = 0; i < 64; i++)
        Schicke(R"({"id":)" + std::to_string(i) + R"(,"method":"warte"})");
    EXPECT_EQ(Frage(R"({"id":"7","method":"echo"})"), Fehler("\"7\"", -32603, "Zu viele offene Anfragen."));
    Schicke(R"({"method":"$/cancelRequest","params":{"id":"7"}})");
    // A cancel message has no answer of its own. What is read here is the error with which the
    // waiting request 7 ends.
    EXPECT_EQ(Frage(R"({"method":"$/cancelRequest","params":{"id":7}})"),
              Fehler("7", -32800, "Die Anfrage wurde abgebrochen."));
    // The cancelled request has freed one of the 64 places as well as its id, so 7 can be used
    // again while the other 63 still wait.
    EXPECT_EQ(Frage(R"({"id":7,"method":"echo"})"), R"({"jsonrpc":"2.0","id":7,"result":[false,null]})");
}

TEST_F(Rpc, TrennungBeendetAlles) {
    std::atomic<int> getrennt = 0;
    Aufgabenquelle<> gesehen;
    ich->Getrennt += [&, gesehen] {
        getrennt++;
        gesehen.Setze();
    };
    // A handler that throws must not keep the open request from ending or bring the process down.
    ich->Getrennt += [&] { throw IOException(u"x"); };
    ich->Starte();
    auto offen = ich->FrageAsync(u"a", Json());
    hin.Eingang->Schliesse();
    EXPECT_EQ(Fehlertext([&] { offen.Ergebnis(); }), "JsonRpcFehler: Die Gegenstelle ist getrennt.");
    EXPECT_EQ(Fehlertext([&] { ich->FrageAsync(u"a", Json()).Ergebnis(); }),
              "JsonRpcFehler: Die Gegenstelle ist getrennt.");
    ich->Melde(u"b", Json());
    ich->Dispose();
    // Takes the first request, which was written before the break. The end follows directly, so
    // neither the second request nor the message "b" was written.
    Lies();
    EXPECT_EQ(leser.Lies().Art, LeseArt::Ende);
    // The handler may run later than the failure of the open request, so the counter is read only
    // after it has reported. It stays at 1 although Dispose came on top of the broken connection.
    gesehen.HoleAufgabe().Warte();
    EXPECT_EQ(getrennt, 1);
}

TEST_F(Rpc, WerNichtMehrLiestIstGetrennt) {
    auto offen = ich->FrageAsync(u"a", Json());
    // Starte is not called here, so no reading can notice the break. The failing write in Melde
    // has to, and it must also end the request that was already open.
    her.Ausgang->Schliesse();
    ich->Melde(u"b", Json());
    EXPECT_TRUE(ich->IstGetrennt());
    EXPECT_THROW(offen.Ergebnis(), JsonRpcFehler);
}

} // namespace Tervan::Global
