/*
 * Tests LarixLeser through its only method, from text to document. Baum and Ergebnis turn a tree
 * or a diagnosis into plain text, so that a case compares names, values and places at once. The
 * cases cover places across all kinds of line breaks, the choice of the message, the exact limits
 * and the equality of documents.
 */
#include "larix/dokument/LarixLeser.h"

#include "basis/text/Text.h"

#include <gtest/gtest.h>

using namespace Tervan;
using namespace Tervan::UI::Larix;

namespace {

std::string Text(Ort ort) { return std::to_string(ort.Zeile) + ":" + std::to_string(ort.Spalte); }

/// One line for each thing in the tree. A "~" marks values that do not stand in the text as they are.
std::string Baum(const LxKnoten& knoten, const std::string& einzug = "") {
    if (knoten.IstText())
        return einzug + Text(knoten.Ort) + " '" + NachUtf8(*knoten.Text) + "'\n";
    std::string baum =
        einzug + Text(knoten.Ort) + " " + NachUtf8(knoten.Ns) + "|" + NachUtf8(knoten.Name) + "\n";
    for (const LxNamensraum& n : knoten.Namensraeume)
        baum += einzug + "  " + NachUtf8(n.Praefix) + " -> " + NachUtf8(n.Uri) + "\n";
    for (const LxAttribut& a : knoten.Attribute)
        baum += einzug + "  " + Text(a.Ort) + " " + NachUtf8(a.Ns) + "|" + NachUtf8(a.Name) + " = " +
                Text(a.WertOrt) + (a.Unveraendert ? " " : " ~") + NachUtf8(a.Wert) + "\n";
    for (const LxKnoten& kind : knoten.Kinder)
        baum += Baum(kind, einzug + "  ");
    return baum;
}

// Gives "gelesen" or the diagnosis as id, place and text. EXPECT_EQ does not stop the test, so a
// document with neither root nor diagnosis would still reach the access below.
std::string Ergebnis(std::u16string_view text) {
    Dokument dokument = LarixLeser::Lies(u"a.larix", std::u16string(text));
    if (dokument.Wurzel)
        return "gelesen";
    EXPECT_EQ(dokument.Diagnosen.size(), 1u);
    const DiagnoseInfo& diagnose = dokument.Diagnosen[0];
    return NachUtf8(diagnose.Id) + " " + Text(diagnose.Ort) + " " + NachUtf8(diagnose.Text);
}

std::u16string Wiederhole(std::u16string_view stueck, size_t anzahl) {
    std::u16string text;
    while (anzahl--)
        text += stueck;
    return text;
}

} // namespace

TEST(LarixLeser, GibtDenBaumMitAllenOrten) {
    Dokument dokument =
        LarixLeser::Lies(u"a.larix", u"\uFEFF<?xml version='1.0'?>\r\n"
                                     u"<!-- \u2028 --><Fenster xmlns='urn:m' xmlns:x=\"urn:x\"\r"
                                     u"\tx:Name = \n 'f\"1' Titel='a&amp;b'>\u0085"
                                     u"<Grid.Zeilen a='1\n2' b='1\u20282'/>\n"
                                     u"  Text &#65;<!-- --> <![CDATA[ <b> ]]>\n"
                                     u"</Fenster>\n");
    ASSERT_TRUE(dokument.Wurzel);
    EXPECT_EQ(Baum(*dokument.Wurzel), "3:6 urn:m|Fenster\n"
                                      "   -> urn:m\n"
                                      "  x -> urn:x\n"
                                      "  4:2 urn:x|Name = 5:3 f\"1\n"
                                      "  5:8 |Titel = 5:15 ~a&b\n"
                                      "  5:24 '\u0085'\n"
                                      "  6:2 urn:m|Grid.Zeilen\n"
                                      "    6:14 |a = 6:17 ~1 2\n"
                                      "    7:4 |b = 7:7 ~1\u20282\n"
                                      "  8:5 '\n  Text A'\n"
                                      "  9:31 ' <b> '\n");
}

TEST(LarixLeser, NenntDenErstenFehler) {
    const std::string keineWurzel = "LX0007 1:1 Die Datei enthält kein Wurzelelement.";
    const std::string mitDtd = " DTDs und Entitätsdeklarationen sind in LARIX nicht erlaubt.";
    const std::string keinXml =
        " Die Datei ist kein wohlgeformtes XML (etwa ein nicht oder falsch geschlossenes Element, "
        "ein doppeltes Attribut, eine unbekannte Entität oder ein ungültiges Zeichen).";
    // A closed comment or instruction alone means that the root is missing; an unclosed one is
    // malformed, with its fault at the end of the text. In the last case the document type stands
    // in a comment, so the message is the general one, at column 25 behind the 24 characters.
    const std::pair<std::u16string_view, std::string> faelle[] = {
        {u"", keineWurzel},
        {u" \uFEFF<?xml?>\r\n<!-- <a/> --> ", keineWurzel},
        {u"\n<!-- ", "LX0002 2:6" + keinXml},
        {u"a<b/>", "LX0002 1:1" + keinXml},
        {u"<a>\u2028</b></a>", "LX0002 2:1" + keinXml},
        {u"<!doctype a><a/>", "LX0002 1:1" + mitDtd},
        {u"<!-- <!DOCTYPE a> --><a>", "LX0002 1:25" + keinXml},
    };
    for (const auto& [text, ergebnis] : faelle)
        EXPECT_EQ(Ergebnis(text), ergebnis) << NachUtf8(text);
}

TEST(LarixLeser, LiestBisGenauZurGrenze) {
    // The 4 characters of the element count too, so the text has exactly the given length.
    const auto fuelle = [](size_t anzahl) { return u"<a/>" + std::u16string(anzahl - 4, u' '); };
    const auto schachtle = [](size_t anzahl) {
        // One start per line, so the element too many, the 65th, stands at 65:2.
        return Wiederhole(u"<a>\n", anzahl) + Wiederhole(u"</a>", anzahl);
    };
    const auto reihe = [](size_t anzahl) {
        // Each "x<b/>" gives two nodes, and an odd count adds one element behind white space,
        // which is not counted. The root is one more, so 19,999 fills the limit of 20,000. With
        // 20,000 the last b is too many: 3 + 9,999 * 5 + 2 characters stand before its name, which
        // gives column 50,001.
        return u"<a>" + Wiederhole(u"x<b/>", anzahl / 2) + Wiederhole(u"\n<b/>", anzahl % 2) + u"</a>";
    };
    const auto attribute = [](size_t anzahl) {
        std::u16string text = u"<a xmlns='u'";
        // Starts at 1, as xmlns counts as the first attribute. The names grow by a letter each,
        // since a repeated one would be malformed.
        for (size_t i = 1; i < anzahl; i++)
            text += u" b" + std::u16string(i, u'b') + u"=''";
        return text + u"/>";
    };
    const auto wert = [](size_t anzahl) { return u"<a b='" + std::u16string(anzahl, u'x') + u"'/>"; };
    // "&lt;" counts as the one character it stands for: the limit applies to the text after
    // replacement, not to the four characters in the file.
    const auto inhalt = [](size_t anzahl) { return u"<a>&lt;" + std::u16string(anzahl - 1, u'x') + u"</a>"; };

    const struct {
        std::function<std::u16string(size_t)> Text;
        size_t Grenze;
        std::string Fehler;
    } faelle[] = {
        {fuelle, 2'097'152, "LX0003 1:1 Die Datei hat 2097153 Zeichen, erlaubt sind 2097152."},
        {schachtle, 64, "LX0004 65:2 Elemente dürfen höchstens 64 Stufen tief geschachtelt sein."},
        {reihe, 19'999, "LX0005 1:50001 Mehr als 20000 Elemente und Texte."},
        {attribute, 128, "LX0005 1:2 Ein Element hat höchstens 128 Attribute."},
        {wert, 65'536, "LX0006 1:4 Der Wert hat 65537 Zeichen, erlaubt sind 65536."},
        {inhalt, 65'536, "LX0006 1:4 Der Text hat 65537 Zeichen, erlaubt sind 65536."},
    };
    // Each limit is tried from both sides: the largest allowed size is read, one more gives the
    // fault.
    for (const auto& fall : faelle) {
        EXPECT_EQ(Ergebnis(fall.Text(fall.Grenze)), "gelesen") << fall.Fehler;
        EXPECT_EQ(Ergebnis(fall.Text(fall.Grenze + 1)), fall.Fehler);
    }
}

TEST(LarixLeser, GibtDenOrtDesWertesNurInDerNaehe) {
    // Between the end of the name and the value stand "=", the spaces and the quote: 4,094 spaces
    // make 4,096 characters, just what MaxSuche allows, and the value starts at column 4,101. One
    // space more, and the place of the attribute stands in for it.
    for (size_t abstand : {4094u, 4095u}) {
        Dokument dokument = LarixLeser::Lies(u"", u"<a b=" + std::u16string(abstand, u' ') + u"'c'/>");
        const LxAttribut& attribut = dokument.Wurzel->Attribute[0];
        EXPECT_EQ(attribut.WertOrt, (abstand == 4094 ? Ort{1, 4101} : attribut.Ort));
        EXPECT_EQ(attribut.Unveraendert, abstand == 4094);
    }
}

TEST(LarixLeser, GleicheTexteGebenGleicheDokumente) {
    const auto lies = [](std::u16string_view wert) {
        return LarixLeser::Lies(u"a.larix", u"<a><b><c d='" + std::u16string(wert) + u"'/></b>e</a>");
    };
    EXPECT_EQ(lies(u"1"), lies(u"1"));
    EXPECT_EQ(Streuwert(lies(u"1")), Streuwert(lies(u"1")));
    // The difference sits in an attribute two levels below the root, so the comparison must go all
    // the way down.
    EXPECT_FALSE(lies(u"1") == lies(u"2"));
}
