/*
 * Runs the reader and the writer against in-memory pipes. The reader tests feed a whole stream
 * through LiesAlle and compare the short list of results, so they check both what is reported and
 * whether the reader finds the next frame afterwards. The last test puts three writing threads on
 * one pipe and lets the reader take their frames apart again.
 */
#include "global/jsonrpc/NachrichtenLeser.h"
#include "global/jsonrpc/NachrichtenSchreiber.h"

#include "basis/aufgaben/Aufgabe.h"
#include "basis/aufgaben/Hintergrund.h"
#include "basis/speicher/Bytes.h"
#include "basis/text/Text.h"

#include <gtest/gtest.h>

namespace Tervan::Global {

namespace {

/// What the reader makes of a stream, in short: "=body", "!reason", and nothing for the end.
std::vector<std::string> LiesAlle(std::string text) {
    Rohr rohr;
    // The whole text is written before anybody reads, and the end is closed so that the loop below
    // meets LeseArt::Ende.
    rohr.Eingang->Schreibe(AlsBytes(text));
    rohr.Eingang->Schliesse();
    NachrichtenLeser leser(rohr.Ausgang);
    std::vector<std::string> ergebnisse;
    while (true) {
        auto [art, inhalt, fehler] = leser.Lies();
        if (art == LeseArt::Ende)
            return ergebnisse;
        ergebnisse.push_back(art == LeseArt::Nachricht ? "=" + inhalt : "!" + NachUtf8(fehler));
    }
}

/// A long beginning.
std::string Nach(size_t anzahl, std::string text) { return text.insert(0, anzahl, 'a'); }

using Liste = std::vector<std::string>;

} // namespace

TEST(NachrichtenLeser, KoepfeInJederZulaessigenForm) {
    // Covers empty lines between frames, bare line feeds, blanks around name and value, and a
    // repeated length: 001 and 1 are the same number and so no contradiction.
    EXPECT_EQ(LiesAlle("Content-Length: 2\r\n\r\n{}\r\n\nCONTENT-LENGTH:3\nContent-Type: x\n\nabc"
                       "\t content-length \t:\t 001 \r\nContent-Length: 1\r\n\r\nxContent-Length: 0\r\n\r\n"),
              (Liste{"={}", "=abc", "=x", "="}));
    // With "X:" this makes 1024 bytes, the longest line allowed; its carriage return doesn't
    // count.
    std::string lang = "X:" + std::string(1022, 'a');
    EXPECT_EQ(LiesAlle("Content-Length: 1\r\n" + lang + "\r\n\r\na"), Liste{"=a"});
}

TEST(NachrichtenLeser, BeschaedigteRahmenKostenNurSichSelbst) {
    const std::string gut = "Content-Length: 2\r\n\r\nok";
    // The first line is 2 + 1023 = 1025 bytes long, one too many. The second is longer than the
    // reader's buffer of 65536 bytes and so needs several fills. Cases without a usable length
    // have no body, since the reader skips none for them.
    const std::vector<std::pair<std::string, std::string>> faelle = {
        {"X:" + Nach(1023, "\r\nContent-Length: 3\r\n\r\nabc"), "Eine Kopfzeile ist länger als 1024 Bytes."},
        {Nach(100'000, "\nContent-Length: 3\r\n\r\nabc"), "Eine Kopfzeile ist länger als 1024 Bytes."},
        {"Kaputt\r\nContent-Length: 3\r\n\r\nabc", "Eine Kopfzeile hat keinen Doppelpunkt."},
        {"Content-Length: +3\r\n\r\n", "Content-Length ist keine Zahl."},
        {"Content-Length: 1 2\r\n\r\n", "Content-Length ist keine Zahl."},
        {"Content-Length:\r\n\r\n", "Content-Length ist keine Zahl."},
        {"Content-Length: 0000000000000000003\r\n\r\n", "Content-Length ist keine Zahl."},
        {"Content-Length: 9\r\nContent-Length: 3\r\n\r\nabc",
         "Content-Length ist widersprüchlich (mehrere verschiedene Werte)."},
        {"A: b\r\n\r\n", "Content-Length fehlt."},
        {"Kaputt\nContent-Length: 20000000\r\n\r\n" + Nach(20'000'000, ""),
         "Die Nachricht hat 20000000 Bytes, erlaubt sind 16777216."},
    };
    // The intact frame behind each damaged one shows that exactly the right number of bytes was
    // skipped.
    for (auto& [rahmen, grund] : faelle)
        EXPECT_EQ(LiesAlle(rahmen + gut), (Liste{"!" + grund, "=ok"}));
    std::string viele;
    for (int i = 0; i < 17; i++)
        viele += "A: b\n";
    EXPECT_EQ(LiesAlle(viele + "\n" + gut), (Liste{"!Mehr als 16 Kopfzeilen.", "=ok"}));
}

TEST(NachrichtenLeser, DasEndeMittendrinGibtKeineHalbeNachricht) {
    // The stream ends within a header line, within a body, and within a body that is being
    // discarded.
    for (auto text : {"Content-Le", "Content-Length: 5\r\n\r\nabc", "Kaputt\nContent-Length: 5\r\n\r\nabc"})
        EXPECT_EQ(LiesAlle(text), Liste());
    // Exactly the limit still counts as a message.
    std::string groesste(NachrichtenLeser::Hoechstlaenge, 'x');
    EXPECT_EQ(LiesAlle("Content-Length: 16777216\r\n\r\n" + groesste), Liste{"=" + groesste});
}

TEST(NachrichtenSchreiber, RahmenMischenSichNicht) {
    Rohr rohr;
    NachrichtenSchreiber schreiber(rohr.Eingang);
    std::vector<Aufgabe<>> fertig;
    for (char wer : {'a', 'b', 'c'}) {
        Aufgabenquelle<> quelle;
        fertig.push_back(quelle.HoleAufgabe());
        StarteFaden("Schreiber", [&schreiber, wer, quelle] {
            for (size_t i = 0; i < 300; i++)
                schreiber.Schreibe(std::string(i * 10, wer));
            quelle.Setze();
        });
    }
    NachrichtenLeser leser(rohr.Ausgang);
    std::array<size_t, 3> zahl{};
    for (int i = 0; i < 900; i++) {
        auto nachricht = leser.Lies();
        ASSERT_EQ(nachricht.Art, LeseArt::Nachricht);
        // The first message of each thread is empty and names no writer, so it isn't counted. The
        // next has 10 letters and raises the count to 1, which also checks that each thread's
        // messages keep their order.
        if (!nachricht.Inhalt.empty()) {
            char wer = nachricht.Inhalt[0];
            EXPECT_EQ(nachricht.Inhalt, std::string(++zahl[wer - 'a'] * 10, wer));
        }
    }
    // The threads use schreiber by reference, so they have to be finished before it goes.
    for (auto& aufgabe : fertig)
        aufgabe.Warte();
    // With the reading end closed the next write fails, and that is how the writer learns of it.
    rohr.Ausgang->Schliesse();
    schreiber.Schreibe("x");
    EXPECT_TRUE(schreiber.Getrennt());
    rohr.Eingang->Schliesse();
}

} // namespace Tervan::Global
