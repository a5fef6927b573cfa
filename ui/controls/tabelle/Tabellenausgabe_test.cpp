/*
 * Exports the fruit table as Csv, Json and Text and compares the result with exact strings, with
 * the project's own JSON reader and, where python3 runs, with Python's csv and json modules. The
 * helper Text builds a new exporter for each call, joins the pieces it hands out and leaves the
 * row count and the cut flag in ergebnis, which therefore speaks of the latest call.
 */
#include "ui/controls/tabelle/Tabellenausgabe.h"

#include "basis/json/Json.h"
#include "basis/proben/Probeordner.h"
#include "ui/controls/tabelle/Tabellenprobe.h"

namespace Tervan::UI::Controls {
namespace {

using enum DataGridExportFormat;

class Ausgabe : public Tabellenprobe {
protected:
    std::u16string Text(DataGridExportFormat format, bool auswahl = false, bool kopf = true,
                        Tabellenausgabe::Grenzen grenzen = {}) {
        std::u16string text;
        ergebnis = Tabellenausgabe(*grid, format, u';')
                       .Schreibe(
                           auswahl, kopf, [&](std::u16string_view teil) { text += teil; }, grenzen);
        return text;
    }
    Tabellenausgabe::Ergebnis ergebnis;
};

// What other programs read is what stood there.
TEST_F(Ausgabe, AndereProgrammeLesenSie) {
    const std::u16string_view namen[] = {u"a\"b;c\r\nd",     u" vorn", u"\thinten\t", u"",
                                         u"😀 \\ \u2028\x01", u"'"};
    liste->Clear();
    for (const auto text : namen)
        Lege(text, -1, 0.1);
    // Row 6, after the six names. JSON has no number for NaN, so its price is expected as text
    // below.
    Lege(u"", 0, std::numeric_limits<double>::quiet_NaN());

    const std::string csv = NachUtf8(Text(Csv)), json = NachUtf8(Text(Json));
    const auto gelesen = Tervan::Json::Lies(json);
    for (size_t i = 0; i < std::size(namen); i++)
        EXPECT_EQ(gelesen[i][u"Name"].AlsText(), namen[i]);
    EXPECT_EQ(gelesen[0][u"Preis"].AlsZahl(), 0.1);
    EXPECT_TRUE(gelesen[6][u"Preis"].AlsText());

    if (std::system("python3 -c '' 2>/dev/null") != 0)
        GTEST_SKIP() << "no Python to read it";
    const std::u16string ordner = Pfad::Verbinde(Zwischenordner(), ZufallsId());
    LegeOrdnerAn(ordner);
    auto lege = [&](std::u16string_view name, const std::string& text) {
        ErsetzeDatei(Pfad::Verbinde(ordner, name), AlsBytes(text));
    };
    lege(u"t.csv", csv);
    lege(u"t.json", json);
    // newline='' keeps the line break inside the first name as it is. Anzahl goes through int()
    // because CSV holds only text.
    lege(u"vergleiche.py", R"(import csv, json
zeilen = list(csv.DictReader(open('t.csv', newline='', encoding='utf-8'), delimiter=';'))
objekte = json.load(open('t.json', encoding='utf-8'))
assert len(zeilen) == len(objekte) == 7
for zeile, objekt in zip(zeilen, objekte):
    assert zeile['Name'] == objekt['Name'], (zeile, objekt)
    assert int(zeile['Anzahl']) == objekt['Anzahl']
)");
    // A failed assert makes Python exit with a code other than 0.
    EXPECT_EQ(std::system(("cd '" + NachUtf8(ordner) + "' && python3 vergleiche.py").c_str()), 0);
    Loesche(ordner);
}

TEST_F(Ausgabe, SchreibtWasZuSehenIst) {
    anzahl->SetVisibility(UI::Visibility::Collapsed);
    preis->SetDisplayIndex(0);
    EXPECT_EQ(Text(Csv), u"Preis;Name\r\n2,5;Birne\r\n1,2;Äpfel\r\n4;Quitte\r\n0,8;Apfelsine\r\n");
    preis->SetHeader(u"Name");
    grid->Auswahl.Waehle(2);
    // Both visible columns are now headed Name, but the keys of an object must differ. Preis
    // stands first, so it keeps the plain key and the other becomes Name_2.
    EXPECT_EQ(Text(Json, true), u"[\r\n{\"Name\":4,\"Name_2\":\"Quitte\"}\r\n]\r\n");
    grid->Auswahl.Leere();
    EXPECT_EQ(Text(Json, true), u"[]\r\n");

    grid->SetSelectionUnit(DataGridSelectionUnit::Cell);
    // Ends are excluded: the first range is row 0 in Preis, the second row 1 in Name. The output
    // covers the rectangle around both and leaves its other two cells empty.
    grid->Zellen.Setze({{0, 1, 0, 1}, {1, 2, 1, 2}});
    EXPECT_EQ(Text(DataGridExportFormat::Text, true, false), u"2,5\t\r\n\tÄpfel\r\n");
}

TEST_F(Ausgabe, LaesstDezimalzahlenIhreStellen) {
    // Twenty digits with a zero at the end; a detour through double would lose some of them.
    preis->SetBinding(Zellbindung::Aus(
        Bindung::BindingPath::Stufe<Obst, Decimal>(
            u"", [](Obst&) { return *Decimal::Lies(u"12345678901234567.890", Kultur::Invariant()); }),
        false));
    grid->Auswahl.Waehle(2);
    EXPECT_EQ(Text(Json, true),
              u"[\r\n{\"Name\":\"Quitte\",\"Anzahl\":1,\"Preis\":12345678901234567.890}\r\n]\r\n");
}

TEST_F(Ausgabe, HaeltDieGrenzenEin) {
    preis->SetVisibility(UI::Visibility::Collapsed);
    const std::u16string drei = u"Name;Anzahl\r\nBirne;3\r\nÄpfel;12"; // and no break at the end
    const auto passt = int64_t(drei.size());
    EXPECT_EQ(Text(Csv, false, true, {passt}), drei);
    EXPECT_EQ(ergebnis.Zeilen, 2);
    EXPECT_TRUE(ergebnis.Gekuerzt);
    // One character less than the 30 needed drops the whole last row and the break before it, not
    // just a letter.
    EXPECT_EQ(Text(Csv, false, true, {passt - 1}), u"Name;Anzahl\r\nBirne;3");
    // The header line alone needs 11 characters, so nothing is written.
    EXPECT_EQ(Text(Csv, false, true, {5}), u"");
    EXPECT_TRUE(ergebnis.Gekuerzt);
    // The table has exactly four rows, so this limit cuts nothing.
    Text(Csv, false, true, {.Zeilen = 4});
    EXPECT_FALSE(ergebnis.Gekuerzt);
}

} // namespace
} // namespace Tervan::UI::Controls
