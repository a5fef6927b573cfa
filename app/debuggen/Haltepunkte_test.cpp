/*
 * Checks how breakpoints behave in memory and on disk. The tests without a fixture drive one
 * Haltepunkte through toggling, moving, confirming and its limit, and compare the result as the
 * short text from Zeilen. Those on Haltepunktdatei load a folder, change something, run the
 * function that Speicherung returns and read the file back. What they check hangs on the order of
 * Lade, change and save.
 */
#include "app/debuggen/Haltepunkte.h"

#include "basis/dateien/Dateiuri.h"
#include "basis/proben/Probeordner.h"
#include "basis/text/Text.h"

#include <filesystem>

#include <gtest/gtest.h>

namespace Tervan::Studio {

namespace {

/// "9 12? 15-": the lines of a file, those that a debugger doesn't know, those that are off.
std::string Zeilen(const Haltepunkte& punkte, std::u16string_view datei) {
    std::string text;
    for (const Haltepunkt& p : punkte.InDatei(datei)) {
        const auto stand = *punkte.Stand(datei, p.Zeile);
        text += (text.empty() ? "" : " ") + std::to_string(p.Zeile) +
                (stand == HaltepunktStand::Unbestaetigt ? "?"
                 : stand == HaltepunktStand::Inaktiv    ? "-"
                                                        : "");
    }
    return text;
}

} // namespace

TEST(Haltepunkte, FolgenDemText) {
    auto punkte = Neu<Haltepunkte>();
    int gemeldet = 0;
    punkte->Geaendert += [&](const std::u16string& datei) { gemeldet += datei == u"/o/a.c"; };
    // The path is normalised, so this one and the URI below mean the same /o/a.c. The refused line
    // -1 reports nothing, which leaves the count at 3.
    EXPECT_TRUE(punkte->Schalte(u"/o/x/../a.c", 9));
    EXPECT_TRUE(punkte->Schalte(Dateiuri::Von(u"/o/a.c"), 15));
    EXPECT_TRUE(punkte->Setze({.Datei = u"/o/a.c", .Zeile = 10, .Aktiv = false}));
    EXPECT_FALSE(punkte->Schalte(u"/o/a.c", -1));
    EXPECT_EQ(gemeldet, 3);
    EXPECT_EQ(Zeilen(*punkte, u"/o/a.c"), "9 10- 15");

    punkte->SetzeStandAlle(false);
    punkte->Bestaetige(u"/o/a.c", 9, true);
    // Lines from 10 on move by 3: 10 becomes 13 and 15 becomes 18, while 9 stays. A point that is
    // off shows "-" even when unconfirmed.
    punkte->Verschiebe(u"/o/a.c", 10, 3);
    EXPECT_EQ(Zeilen(*punkte, u"/o/a.c"), "9 13- 18?");
    punkte->Verschiebe(u"/o/a.c", 12, -2);
    EXPECT_EQ(Zeilen(*punkte, u"/o/a.c"), "9 16?");
    punkte->SetzeStandAlle(true);
    EXPECT_EQ(Zeilen(*punkte, u"/o/a.c"), "9 16");
    punkte->Vertausche(u"/o/a.c", 9, 10, 17); // the others move up
    EXPECT_EQ(Zeilen(*punkte, u"/o/a.c"), "15 16");
    punkte->Vertausche(u"/o/a.c", 9, 16, 17);
    EXPECT_EQ(Zeilen(*punkte, u"/o/a.c"), "9 16");

    EXPECT_FALSE(punkte->Schalte(u"/o/a.c", 9));
    punkte->Entferne(u"/o/a.c", 16);
    EXPECT_TRUE(punkte->Dateien().empty());
    gemeldet = 0;
    punkte->Entferne(u"/o/a.c", 16);
    punkte->Verschiebe(u"/o/a.c", 0, 1);
    punkte->Bestaetige(u"/o/a.c", 16, true);
    EXPECT_EQ(gemeldet, 0);
}

TEST(Haltepunkte, DebuggerFindenBessereZeilen) {
    auto punkte = Neu<Haltepunkte>();
    for (int zeile : {4, 6, 9})
        punkte->Setze(
            {.Datei = u"/a.c", .Zeile = zeile, .Bedingung = zeile == 9 ? std::optional(u"x") : std::nullopt});
    punkte->Bestaetige(u"/a.c", 9, true, 11);
    punkte->Bestaetige(u"/a.c", 4, false, 6, u"dort nicht");
    EXPECT_EQ(Zeilen(*punkte, u"/a.c"), "4? 6 11") << "none takes the place of another";
    EXPECT_EQ(punkte->InDatei(u"/a.c")[2].Bedingung, u"x");
}

TEST(Haltepunkte, SoVieleWieErlaubt) {
    auto punkte = Neu<Haltepunkte>();
    for (int i = 0; i < 10'000; i++)
        punkte->Schalte(u"/a.c", i);
    EXPECT_FALSE(punkte->Schalte(u"/b.c", 1));
    EXPECT_FALSE(punkte->Setze({.Datei = u"/b.c"}));
    EXPECT_TRUE(punkte->Setze({.Datei = u"/a.c", .Zeile = 7, .Aktiv = false}));
}

class Haltepunktdatei : public Probeordner {
protected:
    static constexpr std::u16string_view Datei = u".tstudio/haltepunkte.json";
    Ref<Haltepunkte> punkte = Neu<Haltepunkte>();
};

TEST_F(Haltepunktdatei, KommtWiederWieGespeichert) {
    EXPECT_EQ(punkte->Lade(ordner), u"");
    // Speicherung returns a function, and the second pair of parentheses runs it. Nothing has
    // changed, so not even the folder is made.
    punkte->Speicherung()();
    EXPECT_EQ(ArtVon(In(u".tstudio")), Dateiart::Fehlt);
    // Outside the folder: it isn't written, and the Lade below, which replaces what is in memory,
    // drops it.
    punkte->Schalte(u"/anderswo.c", 1);
    punkte->Schalte(In(u"u/a.c"), 3);
    punkte->Setze({In(u"u/a.c"), 5, u"x > 1", u"3", u"hier", false});
    punkte->Speicherung()();
    EXPECT_EQ(
        Lies(Datei),
        "{\r\n  \"haltepunkte\": [\r\n    {\r\n      \"datei\": \"u/a.c\",\r\n      \"zeile\": 3\r\n    "
        "},\r\n"
        "    {\r\n      \"datei\": \"u/a.c\",\r\n      \"zeile\": 5,\r\n      \"bedingung\": \"x > 1\",\r\n"
        "      \"trefferzahl\": \"3\",\r\n      \"protokoll\": \"hier\",\r\n      \"aktiv\": false\r\n    "
        "}\r\n  ]\r\n}");
    const auto vorher = punkte->InDatei(In(u"u/a.c"));
    EXPECT_EQ(punkte->Lade(ordner), u"");
    EXPECT_EQ(punkte->Alle(), vorher);
    punkte->EntferneAlle();
    punkte->Speicherung()();
    EXPECT_EQ(Lies(Datei), "{\r\n  \"haltepunkte\": []\r\n}");

    const auto gelesene = Haltepunkte::Lies(ordner);
    punkte->Schalte(In(u"b.c"), 1); // by a user who is quicker than the disk
    // Applying what was read earlier must not lose the point that was set meanwhile.
    gelesene(*punkte);
    punkte->Speicherung()();
    punkte->Lade(ordner);
    EXPECT_EQ(Zeilen(*punkte, In(u"b.c")), "1");
}

TEST_F(Haltepunktdatei, ZweiStudiosVerlierenNichts) {
    const auto andere = Neu<Haltepunkte>();
    punkte->Lade(ordner);
    punkte->Schalte(In(u"a.c"), 1);
    punkte->Speicherung()();
    andere->Lade(ordner);
    andere->Schalte(In(u"a.c"), 1);
    andere->Schalte(In(u"a.c"), 2);
    andere->Speicherung()();
    // Saving merges this instance's own change into what the file holds by now: the other one's 2,
    // plus 3. Memory keeps 1 until the next Lade.
    punkte->Schalte(In(u"a.c"), 3);
    punkte->Speicherung()();
    EXPECT_EQ(Zeilen(*punkte, In(u"a.c")), "1 3") << "the text that is open here may have other lines";
    punkte->Lade(ordner);
    EXPECT_EQ(Zeilen(*punkte, In(u"a.c")), "2 3");
}

TEST_F(Haltepunktdatei, UnbrauchbaresWirdUebergangen) {
    Schreibe(Datei, R"({"haltepunkte": [ // von Hand
        {"datei":"a.c","zeile":1,"aktiv":0}, {"datei":"../a.c","zeile":1}, {"datei":"/a.c","zeile":1}, 7,
        {"datei":"a.c","zeile":-1}, {"datei":"a.c","zeile":1.5}, {"datei":"","zeile":1}, {"datei":"a.c","zeile":1},]})");
    EXPECT_EQ(punkte->Lade(ordner), In(Datei) + u": 6 unbrauchbare Einträge übergangen.");
    EXPECT_EQ(Zeilen(*punkte, In(u"a.c")), "1");
}

TEST_F(Haltepunktdatei, UnlesbaresBleibtErhalten) {
    const std::string kaputt = "<<<<<<< HEAD\n{}";
    Schreibe(Datei, kaputt);
    EXPECT_NE(punkte->Lade(ordner), u"");
    // Without a change the damaged file stays as it is. The first change moves it aside to
    // ".unlesbar" and writes a new one.
    punkte->Speicherung()();
    EXPECT_EQ(Lies(Datei), kaputt);
    punkte->Schalte(In(u"a.c"), 1);
    punkte->Speicherung()();
    EXPECT_EQ(Lies(u".tstudio/haltepunkte.json.unlesbar"), kaputt);
    EXPECT_EQ(punkte->Lade(ordner), u"");
    EXPECT_EQ(Zeilen(*punkte, In(u"a.c")), "1");
}

/// Whoever made the folder may have put it there.
TEST_F(Haltepunktdatei, VerweiseFuehrenNichtHinaus) {
    const std::string fremd = R"({"haltepunkte": [{"datei":"a.c","zeile":1}]})";
    Schreibe(u"fremd", fremd);
    LegeOrdnerAn(In(u"o/.tstudio"));
    std::filesystem::create_symlink("../../fremd", NachUtf8(In(u"o/.tstudio/haltepunkte.json")));
    EXPECT_NE(punkte->Lade(In(u"o")), u"");
    punkte->Schalte(In(u"o/a.c"), 2);
    // Saving replaces the link with a real file instead of writing through it, so the next Lade
    // succeeds.
    punkte->Speicherung()();
    EXPECT_EQ(Lies(u"fremd"), fremd);
    EXPECT_EQ(punkte->Lade(In(u"o")), u"");
    EXPECT_EQ(Zeilen(*punkte, In(u"o/a.c")), "2");
}

} // namespace Tervan::Studio
