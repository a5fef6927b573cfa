/*
 * Checks how manifest texts turn into a manifest plus a list of messages. Two helpers wrap a valid
 * minimal head around the part under test, so a case spells out just what it varies. The cases
 * cover two outcomes: a fault in the head or a broken limit yields no manifest, while a bad
 * contribution or activation event is dropped with a message and the manifest stays. Messages are
 * compared word for word and in order, so rewording one in the reader means changing it here. The
 * last test goes through a real folder instead of a string.
 */
#include "app/protokoll/ManifestLeser.h"

#include "basis/proben/Probeordner.h"
#include "basis/text/Text.h"

#include <gtest/gtest.h>

namespace Tervan::Studio {

using Texte = std::vector<std::u16string>;

// `rest` is pasted between the last member and the closing brace, so it has to start with a comma
// or be empty.
static ManifestErgebnis Lies(const std::string& rest) {
    return ManifestLeser::Lies(
        R"({"id":"Firma.Werkzeug","name":"N","version":"1","einstieg":"a.DLL")" + rest + "}", u"/o");
}

/// With this list among the contributions.
static ManifestErgebnis LiesBeitrag(const std::string& name, const std::string& liste) {
    // For "menues" and "{}" the pasted part becomes ,"beitraege":{"menues":{}} and stays inside
    // the outer object.
    return Lies(R"(,"beitraege":{")" + name + "\":" + liste + "}");
}

// One input with every kind of contribution must pass without a message. It also pins what is
// tolerated, namely comments and trailing commas, and what is normalised.
TEST(ManifestLeser, GanzesManifest) {
    auto [manifest, fehler] = Lies(R"(, // people write comments
        "aktivierung": ["beimStart", "*", "arbeitsbereich:**/*.cs", "debuggen:core.clr"],
        "beitraege": {
            "befehle": [{"id":"a","titel":"A","freigabe":"editorOffen"},],
            "menues": [{"ort":"hauptmenue/datei","befehl":"a","gruppe":""}],
            "leisten": [{"ort":"standard","befehl":"a"}],
            "kuerzel": [{"befehl":"a","taste":"F5","wenn":"x"}],
            "ansichten": [{"id":"v","titel":"V","ort":"Links","art":"BAUM"}],
            "einstellungen": [{"schluessel":"s","typ":"TEXT","titel":"S","vorgabe":"x"}, {"schluessel":"z","typ":"zahl","titel":"Z","vorgabe":1.50}],
            "sprachen": [{"id":"Cs","name":"C#","endungen":[".CS","cs","..razor"],"hervorhebung":"CSharp"},
                         {"id":"x","name":"X","endungen":["x"],"regeln":{"schluesselwoerter":["if"],"blockkommentar":["/*","*/"],
                          "zeichenketten":[{"begrenzer":"'","mehrereZeilen":true}],"fluchtzeichen":null,"grossKleinEgal":true}}],
            "debugger": [{"typ":"clr","titel":"D","sprachen":["Cs","cs"]}]
        })");
    // Normalising is silent: the doubled "cs" and the leading dots of "..razor" vanish without a
    // message.
    EXPECT_EQ(fehler, Texte());
    // The values follow the member order of RegelBeitrag; the two lists at its end are left out
    // and stay empty. The last value is nullopt because the text says null, where the struct's own
    // default would be a backslash.
    RegelBeitrag regeln{{u"if"}, {}, true, u"", u"/*", u"*/", {{u"'", true}}, std::nullopt};
    // Ids, places, kinds and extensions come back in lower case, as "Links" becomes "links", but
    // the entry file keeps its spelling "a.DLL". Of the debugger's "Cs" and "cs" one "cs" remains.
    EXPECT_EQ(
        manifest,
        (Manifest{u"firma.werkzeug",
                  u"N",
                  u"1",
                  u"a.DLL",
                  {u"beimStart", u"*", u"arbeitsbereich:**/*.cs", u"debuggen:core.clr"},
                  {{{u"a", u"A", u"", u"", u"editorOffen"}},
                   {{u"hauptmenue/datei", u"a", u"", u""}},
                   {{u"standard", u"a", u""}},
                   {{u"a", u"F5", u"x"}},
                   {{u"v", u"V", u"links", u"baum"}},
                   {{u"s", u"text", u"x", u"S"}, {u"z", u"zahl", Json::Lies("1.50"), u"Z"}},
                   {{u"cs", u"C#", {u"cs", u"razor"}, u"csharp", {}}, {u"x", u"X", {u"x"}, u"", regeln}},
                   {{u"clr", u"D", {u"cs"}}}},
                  u"/o"}));
}

// Faults that leave no manifest at all. The size case is 1048577 spaces, one byte over the limit,
// and must give the size message alone, not a JSON error.
TEST(ManifestLeser, WeistGanzeManifesteAb) {
    struct {
        std::string text;
        Texte fehler;
    } faelle[] = {
        {"[]", {u"Das Manifest ist kein JSON-Objekt."}},
        {std::string((1 << 20) + 1, ' '), {u"Das Manifest ist grösser als 1048576 Bytes."}},
        {R"({"id":7,"name":"","einstieg":"bin/a.dll","aktivierung":"egal","beitraege":[]})",
         {u"„id“ muss Text sein.", u"„name“ ist leer.", u"„version“ fehlt.",
          u"„einstieg“ muss ein Dateiname mit der Endung .dll sein, ohne Pfad."}},
    };
    // The last case shows that faults of the head are gathered, not cut off at the first: four
    // come at once. The wrong types of "aktivierung" and "beitraege" add nothing to them.
    for (auto& f : faelle) {
        auto [manifest, fehler] = ManifestLeser::Lies(f.text, u"");
        EXPECT_FALSE(manifest);
        EXPECT_EQ(fehler, f.fehler);
    }
    // Just the beginning is compared, since the rest of the message is the JSON parser's own
    // wording.
    EXPECT_TRUE(ManifestLeser::Lies("", u"").Fehler.at(0).starts_with(u"Kein gültiges JSON: "));
    // One entry before the loop and 1000 in it make 1001. The entries themselves are plain words,
    // so it is their number that refuses the manifest.
    std::string viele = "[\"a\"";
    for (int i = 0; i < 1000; i++)
        viele += ",\"a\"";
    EXPECT_FALSE(Lies(",\"aktivierung\":" + viele + "]").Manifest);
    // An id may not be empty, begin or end with a dot, have a part that begins with a hyphen, or
    // contain a space or an umlaut.
    for (auto id : {"", ".a", "a.", "a.-b", "a b", "ä"})
        EXPECT_FALSE(
            ManifestLeser::Lies(
                std::string(R"({"name":"N","version":"1","einstieg":"a.dll","id":")") + id + "\"}", u"")
                .Manifest);
}

// Each case keeps its manifest and names the dropped entries by their index in the input, counted
// from 0. An entry with several faults reports the first: the menu with the overlong place says
// nothing of its bad "wenn".
TEST(ManifestLeser, LaesstNurDenSchlechtenEintragWeg) {
    // Longer than the 64 characters that a message quotes, so the expected text is cut there and
    // ends in "…".
    std::u16string lang(100, u'x');
    struct {
        std::string name, liste;
        Texte fehler;
    } faelle[] = {
        {"befehle",
         R"([{"id":"a"},{"id":"b","titel":"B"},"c",{"id":"d","titel":"D","freigabe":"a b"},{"id":"e","titel":"E","freigabe":""}])",
         {u"befehle[0]: „titel“ fehlt.", u"befehle[2]: kein Objekt.",
          u"befehle[3]: „freigabe“ ist ungültig (Unerwartetes Zeichen an Stelle 3.): a b",
          u"befehle[4]: „freigabe“ ist ungültig (Der Ausdruck ist leer.): "}},
        {"menues", "{}", {u"„menues“ muss eine Liste sein."}},
        {"menues",
         R"([{"ort":")" + NachUtf8(lang) + R"(","befehl":"a","wenn":"&"}])",
         {u"menues[0]: „ort“ ist ungültig: " + lang.substr(0, 64) + u"…"}},
        {"ansichten",
         R"([{"id":"v","titel":"V","ort":"dokument","art":"baum"},{"id":"v","titel":"V","ort":"oben","art":"x"}])",
         {u"ansichten[0]: Eine Baumansicht steht nicht im dokument-Bereich; dort nur „art“: „larix“.",
          u"ansichten[1]: „ort“ muss links, rechts, unten oder dokument sein, nicht oben."}},
        {"einstellungen",
         R"([{"schluessel":"s","typ":"zahl","titel":"S","vorgabe":"1"},{"schluessel":"s","typ":"bool","titel":"S"}])",
         {u"einstellungen[0]: „vorgabe“ passt nicht zum Typ.", u"einstellungen[1]: „vorgabe“ fehlt."}},
        {"sprachen",
         R"([{"id":"s","name":"S","endungen":["a.b"]},{"id":"s","name":"S","endungen":["a"],"regeln":{"fluchtzeichen":"ab"}}])",
         {u"sprachen[0]: „endungen“ enthält eine ungültige Endung.",
          u"sprachen[1]: „regeln“: „fluchtzeichen“ muss ein einzelnes Zeichen oder null sein."}},
        {"debugger",
         R"([{"typ":"a","titel":"1"},{"typ":"b","titel":"2"},{"typ":"b","titel":"3"},{"typ":"a","titel":"4"}])",
         {u"„debugger“: Die Art „a“ steht doppelt; nur die erste gilt."}},
    };
    for (auto& f : faelle) {
        auto [manifest, fehler] = LiesBeitrag(f.name, f.liste);
        EXPECT_TRUE(manifest);
        EXPECT_EQ(fehler, f.fehler);
    }
    // Of five commands four are faulty, which leaves "b". The indices 0 and 6 below refer to the
    // order of the cases above, so new ones belong at the end.
    EXPECT_EQ(LiesBeitrag("befehle", faelle[0].liste).Manifest->Beitraege.Befehle.size(), 1u);
    // The types come as a, b, b, a. The second debugger in the result must still be the first "b",
    // with the title "2".
    EXPECT_EQ(LiesBeitrag("debugger", faelle[6].liste).Manifest->Beitraege.Debugger[1].Titel, u"2");

    // Three events go: one with nothing behind its colon, one that is no text, and a pattern that
    // climbs out with "..". An unknown word such as "x" is kept.
    auto [manifest, fehler] = Lies(R"(,"aktivierung":["debuggen:",7,"arbeitsbereich:../x","x"])");
    EXPECT_EQ(manifest->Aktivierung, Texte{u"x"});
    EXPECT_EQ(fehler.size(), 3u);
}

class ManifestOrdner : public Probeordner {};

// Read from a folder, a message starts with the path of the file. The second text begins with a
// UTF-8 byte order mark; that the complaint is about the version and not about JSON proves that
// the mark is skipped.
TEST_F(ManifestOrdner, NenntDieDatei) {
    std::u16string pfad = In(u"erweiterung.json");
    EXPECT_EQ(ManifestLeser::LiesOrdner(ordner).Fehler, Texte{pfad + u": Datei fehlt."});
    Schreibe(pfad, "\xEF\xBB\xBF{\"id\":\"a\",\"name\":\"N\",\"einstieg\":\"a.dll\"}");
    EXPECT_EQ(ManifestLeser::LiesOrdner(ordner).Fehler, Texte{pfad + u": „version“ fehlt."});
}

} // namespace Tervan::Studio
