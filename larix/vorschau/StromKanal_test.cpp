#include "basis/proben/Probeordner.h"
#include "basis/proben/Testdaten.h"
#include "basis/speicher/Bytes.h"
#include "basis/text/Text.h"
#include "larix/vorschau/ProzessKanal.h"

namespace Tervan::UI::Designer {

using namespace Protokoll;

TEST(VorschauRahmen, GehtHinUndZurueck) {
    Rohr rohr;
    const VorschauKopf kopf{.Art = u"laden",
                            .Id = 7,
                            .Abhaengigkeiten = {u"a", u""},
                            .Breite = 800.5,
                            .Ok = true,
                            .Kacheln = {{Kachel{0, 0, 3, 4, 5}}},
                            .Kette = {{Glied{.Zeile = 1, .Typ = u"Knopf „ä“"}}}};
    VorschauRahmen::Schreibe(*rohr.Eingang, kopf, std::vector<uint8_t>{1, 2, 3});
    VorschauRahmen::Schreibe(*rohr.Eingang, {});
    rohr.Eingang->Schliesse();
    const auto inhalt = VorschauRahmen::Lies(*rohr.Ausgang);
    EXPECT_EQ(inhalt->Kopf, kopf);
    EXPECT_EQ(inhalt->Nutzlast, (std::vector<uint8_t>{1, 2, 3}));
    EXPECT_EQ(VorschauRahmen::Lies(*rohr.Ausgang)->Kopf, VorschauKopf());
    EXPECT_FALSE(VorschauRahmen::Lies(*rohr.Ausgang));
    EXPECT_THROW(VorschauRahmen::Schreibe(*rohr.Eingang, {.X = NAN}), VorschauProtokollFehler);
}

TEST(VorschauRahmen, WeistUnsinnZurueck) {
    using namespace std::string_literals;
    const std::pair<std::string, std::u16string> faelle[] = {
        {"\0\0\0"s, u"Der Rahmen ist abgeschnitten."},
        {"\0\0\0\0\0\0\0\0"s, u"Unzulässige Längen im Rahmen (0, 0)."},
        {"\xFF\xFF\xFF\xFF\0\0\0\0"s, u"Unzulässige Längen im Rahmen (-1, 0)."},
        {"\x01\0\0\0\x01\0\0\x08{"s, u"Unzulässige Längen im Rahmen (1, 134217729)."},
        {"\x05\0\0\0\0\0\0\0{"s, u"Der Rahmen ist abgeschnitten."},
        {"\x01\0\0\0\0\0\0\0{"s, u"Der Kopf des Rahmens ist kein gültiges JSON."},
        {"\x04\0\0\0\0\0\0\0null"s, u"Der Kopf des Rahmens ist leer."},
        {"\x10\0\0\0\0\0\0\0{\"kette\":[null]}"s, u"Der Kopf des Rahmens enthält eine nicht-endliche Zahl."},
    };
    for (const auto& [bytes, meldung] : faelle) {
        Rohr rohr;
        rohr.Eingang->Schreibe(AlsBytes(bytes));
        rohr.Eingang->Schliesse();
        try {
            VorschauRahmen::Lies(*rohr.Ausgang);
            ADD_FAILURE() << NachUtf8(meldung);
        } catch (const VorschauProtokollFehler& fehler) {
            EXPECT_EQ(fehler.Nachricht(), meldung);
        }
    }
}

/// Against hosts that are programs of somebody else.
class ProzessKanalTest : public Probeordner {
protected:
    std::unique_ptr<IVorschauKanal> Starte(const char* art, int64_t frist = 60'000) {
        const std::u16string pfad = In(VonUtf8(art) + u".py");
        ErsetzeDatei(pfad, LiesDatei(VonUtf8(Testdaten) + u"Wirt.py", 1 << 20));
        return ProzessKanal::Starte(u"python3", pfad, frist).Kanal;
    }
};

TEST_F(ProzessKanalTest, EndetMitSchlechtenHosts) {
    struct Fall {
        const char* Art;
        std::u16string Grund;
        int64_t Frist = 60'000; // the others answer, though perhaps not soon
    };
    const Fall faelle[] = {
        {"haengt",
         u"Die Vorschau antwortet nicht innerhalb von 1 s (hängt der Code des Projekts?) und wurde "
         u"beendet.",
         1'000},
        {"tropft",
         u"Die Vorschau antwortet nicht innerhalb von 1 s (hängt der Code des Projekts?) und wurde "
         u"beendet.",
         1'000},
        {"stirbt", u"Die Vorschau ist beendet. Ausgabe: Mir ist nicht gut: ä"},
        {"luegt", u"Die Vorschau hat auf eine andere Anfrage geantwortet."},
        {"uebertreibt",
         u"Die Vorschau hat das Protokoll verletzt: Unzulässige Längen im Rahmen (2, 134217729)."},
        {"stammelt",
         u"Die Vorschau hat das Protokoll verletzt: Der Kopf des Rahmens ist kein gültiges JSON."},
    };
    for (const auto& [art, grund, frist] : faelle) {
        auto kanal = Starte(art, frist);
        EXPECT_FALSE(kanal->Frage({.Art = u"bild"}));
        EXPECT_EQ(kanal->TotGrund(), grund) << art;
        EXPECT_FALSE(kanal->Frage({.Art = u"bild"}));
        EXPECT_EQ(kanal->TotGrund(), grund);
    }
    EXPECT_EQ(ProzessKanal::Starte(u"", In(u"fehlt")).Fehler, u"Der Vorschauprozess fehlt: " + In(u"fehlt"));
}

TEST_F(ProzessKanalTest, NimmtAntwortenInStueckenUndVerraetNichts) {
    setenv("TERVAN_GEHEIMNIS", "x", 1);
    auto kanal = Starte("stueckelt");
    for (int i = 0; i < 2; i++) {
        const auto antwort = kanal->Frage({.Art = u"bild"});
        ASSERT_TRUE(antwort);
        EXPECT_EQ(antwort->Nutzlast.size(), 3u);
        EXPECT_EQ(antwort->Kopf.Fehler.find(u"GEHEIMNIS"), std::u16string::npos);
        EXPECT_NE(antwort->Kopf.Fehler.find(u"DOTNET_gcServer"), std::u16string::npos);
    }
    kanal->Schliesse();
    EXPECT_EQ(kanal->TotGrund(), u"Die Vorschau ist geschlossen.");
}

TEST(StderrPuffer, BehaeltDasEnde) {
    auto puffer = Neu<StderrPuffer>();
    std::string viel;
    for (int i = 0; i < 70'000; i++)
        viel += "\xF0\x9F\x98\x80"; // a character of four bytes
    viel += "x";
    puffer->Nimm(AlsBytes(viel));
    const std::u16string text = puffer->Text();
    EXPECT_EQ(text.size(), 4095u);
    EXPECT_TRUE(IstHoheHaelfte(text[0]));
    EXPECT_TRUE(text.ends_with(u"x"));
}

} // namespace Tervan::UI::Designer
