/*
 * Tests Verbindung from the client's side, over two in-memory pipes and with raw JSON text. The
 * fixture runs Lauf on a thread of its own, while the test sends messages and reads the answers in
 * the order in which they are written. The tests cover the errors for bad messages and wrong
 * states, the limits with cancellation, and a client that leaves while a handler is still at work.
 */
#include "larix/server/Verbindung.h"

#include "basis/text/Text.h"
#include "global/lsp/Lsp.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Larix::Sprachserver {
namespace {

/// A client that sends raw messages, and a server whose clock stands still.
class VerbindungTest : public testing::Test {
protected:
    // The handlers are registered before the thread starts, since Lauf may look them up from then
    // on. The thread starts in the body, when all members, ergebnis included, are initialised.
    VerbindungTest() {
        verbindung.Anfrage<Json>(u"initialize", [](Json, const CancellationToken&) { return Json(true); });
        verbindung.Anfrage<Json>(u"warte", [&](Json, const CancellationToken& ct) {
            begonnen.Setze();
            // Keeps the thread of Lauf busy until the request is cancelled or Verwaist has been
            // called. In the first case Pruefe throws and the answer is -32800, in the second the
            // answer is null.
            while (!ct.IstAbgebrochen() && !verwaist.Warte(0))
                std::this_thread::yield();
            ct.Pruefe();
            return Json();
        });
        verbindung.Anfrage<Global::Lsp::Position>(
            u"zeile", [](Global::Lsp::Position p, const CancellationToken&) { return Json(p.Line); });
        verbindung.Anfrage<Json>(
            u"kaputt", [](Json, const CancellationToken&) -> Json { throw IndexOutOfRangeException(); });
        verbindung.Leerlauf = [&](const CancellationToken&) { leer.Setze(); };
        faden = std::thread([&] { ergebnis = verbindung.Lauf(); });
    }
    // Ends the thread before the members that it uses are destroyed; a std::thread that is still
    // joinable would also terminate the program.
    ~VerbindungTest() override { Ende(); }

    // Closing the input is how the client leaves without exit. A test may have joined the thread
    // already, hence the check, and a second call gives the same result.
    int32_t Ende() {
        hin.Eingang->Schliesse();
        if (faden.joinable())
            faden.join();
        return ergebnis;
    }
    void Sende(std::string_view text) { Global::NachrichtenSchreiber(hin.Eingang).Schreibe(text); }
    /// What comes back, without what is always the same.
    std::string Antwort() {
        std::string text = leser.Lies().Inhalt;
        constexpr std::string_view anfang = R"({"jsonrpc":"2.0",)";
        EXPECT_TRUE(text.starts_with(anfang)) << text;
        return text.substr(std::min(anfang.size(), text.size()));
    }
    // Fits only when no earlier answer is still due, because Antwort takes whatever comes next.
    std::string Frage(std::string_view text) {
        Sende(text);
        return Antwort();
    }
    // Reads the answer too, or the next Antwort would get it.
    void Initialisiere() { Frage(R"({"jsonrpc":"2.0","id":0,"method":"initialize"})"); }

    // These stand before verbindung because it takes ends of the pipes and its callbacks use the
    // events and the log. Members are destroyed in reverse order, so they outlive it.
    Rohr hin, her;
    Warteereignis begonnen{Warteereignis::Bleibend}, leer{Warteereignis::Bleibend},
        verwaist{Warteereignis::Bleibend};
    Global::NachrichtenLeser leser{her.Ausgang};
    std::vector<std::u16string> protokoll;
    // With the clock at 0 the bucket never refills, so a test has exactly 200 requests. The short
    // Geduld makes Verwaist come after 1 ms.
    Verbindung verbindung{hin.Ausgang,
                          her.Eingang,
                          {.Uhr = [] { return int64_t{0}; },
                           .Protokoll = [&](std::u16string_view z) { protokoll.emplace_back(z); },
                           .Verwaist = [&] { verwaist.Setze(); },
                           .Geduld = std::chrono::milliseconds(1)}};
    std::thread faden;
    int32_t ergebnis = -1;
};

TEST_F(VerbindungTest, WeistAbWasKeineNachrichtIst) {
    // The order counts, as all cases go through one connection: id 4 comes before initialize, 5
    // initialises, 10 shuts down and 11 comes too late. Id 8 can serve three times because each
    // request is closed before its answer goes out.
    const std::pair<const char*, const char*> faelle[] = {
        {"{",
         R"("id":null,"error":{"code":-32700,"message":"Kein gültiges JSON (oder tiefer als 64 Stufen)."}})"},
        {"[]",
         R"("id":null,"error":{"code":-32600,"message":"Eine Nachricht ist ein JSON-Objekt (Stapel gibt es nicht)."}})"},
        {R"({"jsonrpc":"2.0","id":1.5,"method":"a"})",
         R"("id":null,"error":{"code":-32600,"message":"Die Id ist eine ganze Zahl oder eine Zeichenkette mit höchstens 256 Zeichen."}})"},
        {R"({"jsonrpc":2,"id":2,"method":"shutdown"})",
         R"("id":2,"error":{"code":-32600,"message":"Das Feld jsonrpc fehlt oder ist nicht \"2.0\"."}})"},
        {R"({"jsonrpc":"2.0"})",
         R"("id":null,"error":{"code":-32600,"message":"Die Nachricht hat keine Methode."}})"},
        {R"({"jsonrpc":"2.0","id":"7","method":""})",
         R"("id":"7","error":{"code":-32600,"message":"Die Methode ist eine Zeichenkette mit 1 bis 128 Zeichen."}})"},
        {R"({"jsonrpc":"2.0","id":3,"method":"$/cancelRequest"})",
         R"("id":3,"error":{"code":-32600,"message":"$/cancelRequest ist eine Benachrichtigung, keine Anfrage."}})"},
        {R"({"jsonrpc":"2.0","id":4,"method":"zeile"})",
         R"("id":4,"error":{"code":-32002,"message":"Der Server ist noch nicht initialisiert."}})"},
        {R"({"jsonrpc":"2.0","id":5,"method":"initialize"})", R"("id":5,"result":true})"},
        {R"({"jsonrpc":"2.0","id":6,"method":"initialize"})",
         R"("id":6,"error":{"code":-32600,"message":"initialize kommt nur einmal."}})"},
        {R"({"jsonrpc":"2.0","id":7,"method":"fremd"})",
         R"("id":7,"error":{"code":-32601,"message":"Unbekannte Methode „fremd“."}})"},
        {R"({"jsonrpc":"2.0","id":8,"method":"zeile","params":[1]})",
         R"("id":8,"error":{"code":-32602,"message":"zeile: Parameter fehlen oder sind kein Objekt."}})"},
        {R"({"jsonrpc":"2.0","id":8,"method":"zeile","params":{"line":"x"}})",
         R"("id":8,"error":{"code":-32602,"message":"zeile: Parameter passen nicht."}})"},
        {R"({"jsonrpc":"2.0","id":8,"method":"zeile","params":{"line":12}})", R"("id":8,"result":12})"},
        {R"({"jsonrpc":"2.0","id":9,"method":"kaputt"})",
         R"("id":9,"error":{"code":-32603,"message":"Interner Fehler des Sprachservers bei kaputt (IndexOutOfRangeException)."}})"},
        {R"({"jsonrpc":"2.0","id":10,"method":"shutdown"})", R"("id":10,"result":null})"},
        {R"({"jsonrpc":"2.0","id":11,"method":"zeile"})",
         R"("id":11,"error":{"code":-32600,"message":"Der Server ist heruntergefahren; erlaubt ist nur noch exit."}})"},
    };
    for (const auto& [nachricht, antwort] : faelle)
        EXPECT_EQ(Frage(nachricht), antwort) << nachricht;
    // Refusals are answered but not logged; the one line comes from the unexpected exception in
    // kaputt.
    EXPECT_EQ(protokoll,
              std::vector<std::u16string>{
                  u"[larix] Fehler in kaputt: IndexOutOfRangeException: Der Index liegt ausserhalb "
                  u"der Grenzen."});
    // The input stays open here, so the join shows that exit alone ends Lauf. The result is 0
    // because shutdown came before.
    Sende(R"({"jsonrpc":"2.0","method":"exit"})");
    faden.join();
    EXPECT_EQ(ergebnis, 0);
}

TEST_F(VerbindungTest, BegrenztUndBrichtAb) {
    Initialisiere();
    Sende(R"({"jsonrpc":"2.0","id":1,"method":"warte"})");
    begonnen.Warte();
    // The number and the text are two ids.
    Sende(R"({"jsonrpc":"2.0","id":"1","method":"zeile","params":{}})");
    // The answer comes although warte still blocks the handlers, since the reading thread refuses
    // the request itself.
    EXPECT_EQ(Frage(R"({"jsonrpc":"2.0","id":1,"method":"zeile"})"),
              R"("id":1,"error":{"code":-32802,"message":"Diese Id ist schon offen."}})");
    // Ids 1, "1" and 2 to 63 make 64 open requests, which is MaxOffen; 99 would be the 65th.
    for (int id = 2; id < 64; id++)
        Sende(R"({"jsonrpc":"2.0","id":)" + std::to_string(id) + R"(,"method":"zeile","params":{}})");
    EXPECT_EQ(Frage(R"({"jsonrpc":"2.0","id":99,"method":"zeile"})"),
              R"("id":99,"error":{"code":-32802,"message":"Zu viele offene Anfragen."}})");
    // 63 is cancelled while warte still holds up the queue. The other way round, 63 might be
    // answered before its cancellation is read.
    Sende(R"({"jsonrpc":"2.0","method":"$/cancelRequest","params":{"id":63}})");
    Sende(R"({"jsonrpc":"2.0","method":"$/cancelRequest","params":{"id":1}})");
    EXPECT_EQ(Antwort(), R"("id":1,"error":{"code":-32800,"message":"Abgebrochen."}})");
    EXPECT_EQ(Antwort(), R"("id":"1","result":0})");
    for (int id = 2; id < 63; id++)
        Antwort();
    EXPECT_EQ(Antwort(), R"("id":63,"error":{"code":-32800,"message":"Abgebrochen."}})");
    // Just 63 counts, as it was cancelled before its handler ran; 1 was stopped inside its
    // handler.
    EXPECT_EQ(verbindung.Zaehler().Abgebrochene, 1);

    // 67 have come by now, of 200 that may come at once.
    std::string letzte;
    // 200 - 67 leaves 133 marks, so the last of these 134 requests is the first to be refused. The
    // cancellations took none.
    for (int i = 0; i < 134; i++)
        letzte = Frage(R"({"jsonrpc":"2.0","id":5,"method":"zeile","params":{}})");
    EXPECT_EQ(
        letzte,
        R"("id":5,"error":{"code":-32802,"message":"Zu viele Anfragen in kurzer Zeit; bitte später erneut."}})");
    leer.Warte();
    EXPECT_EQ(Ende(), 1); // without a word
}

TEST_F(VerbindungTest, MerktDassFuerNiemandenGearbeitetWird) {
    Initialisiere();
    Sende(R"({"jsonrpc":"2.0","id":1,"method":"warte"})");
    begonnen.Warte();
    // Nothing cancels request 1. The reading thread sees the end of the input, waits 1 ms for Lauf
    // and calls Verwaist, which sets the event that warte looks at; only then can the join return.
    Ende(); // it would wait for ever
}

} // namespace
} // namespace Tervan::UI::Larix::Sprachserver
