/*
 * Runs installations from small archives written on the spot and looks at what is left in the
 * target folder "e" afterwards: one complete version and no temporary folders, whether the attempt
 * succeeded or not. It also checks that work of one's own is kept until the caller gives it up,
 * and that removal is confined to direct subfolders. The last test saves on/off switches from two
 * objects on the same file.
 */
#include "app/kern/ErweiterungsPaket.h"

#include "app/kern/ErweiterungsSchalter.h"
#include "basis/fehler/Ausnahme.h"
#include "basis/proben/Probeordner.h"
#include "global/kompression/Probearchiv.h"

#include <unistd.h>

namespace Tervan::Studio {

class ErweiterungsPaketTest : public Probeordner {
protected:
    static std::string ManifestText(const std::string& version) {
        // The id has capitals, while the folder it is installed to is firma.x.
        return R"({"id":"Firma.X","name":"X","einstieg":"x.dll","version":")" + version + "\"}";
    }
    PaketErgebnis Installiere(const std::vector<Global::Kompression::Probeeintrag>& eintraege) {
        // Each call overwrites p.zip, so tests that call ErweiterungsPaket::Installiere directly
        // use the archive written last.
        Global::Kompression::SchreibeProbearchiv(In(u"p.zip"), eintraege);
        return ErweiterungsPaket::Installiere(In(u"p.zip"), In(u"e"), {u"studio.eigene"});
    }
};

TEST_F(ErweiterungsPaketTest, InstalliertErsetztUndEntfernt) {
    EXPECT_EQ(Installiere({{"erweiterung.json", ManifestText("1")}, {"alt.txt", ""}}).Manifest->Ordner,
              In(u"e/firma.x"));
    EXPECT_EQ(Installiere({{"erweiterung.json", ManifestText("2")}}).Manifest->Version, u"2");
    // The folder is replaced, not merged: alt.txt came only with version 1.
    EXPECT_EQ(ArtVon(In(u"e/firma.x/alt.txt")), Dateiart::Fehlt);
    // A single entry means that neither a .neu- nor an .alt- folder remains.
    EXPECT_EQ(LiesOrdner(In(u"e")).size(), 1u);
    // In turn: e by a detour, its parent, an extension that doesn't exist, e itself, and something
    // below an extension.
    for (auto ordner : {u"e/../e", u"e/..", u"e/firma.y", u"e", u"e/firma.x/x"})
        EXPECT_FALSE(ErweiterungsPaket::Entferne(In(ordner), In(u"e")));
    EXPECT_TRUE(ErweiterungsPaket::Entferne(In(u"e/firma.x/"), In(u"e")));
    EXPECT_TRUE(LiesOrdner(In(u"e")).empty());
}

/// Somebody may work on an extension where it would be installed.
TEST_F(ErweiterungsPaketTest, EigenesWeichtNurAufWunsch) {
    const std::vector<Global::Kompression::Probeeintrag> paket{{"erweiterung.json", ManifestText("1")},
                                                               {"x/y.txt", "alt"}};
    // Three ways to differ from what was unpacked: a file added, a file changed, and a seal that
    // no longer matches.
    for (const auto& [name, inhalt] : {std::pair(u"e/firma.x/.git/HEAD", "viel Arbeit"),
                                       {u"e/firma.x/x/y.txt", "neu"},
                                       {u"e/firma.x/.entpackt", "0"}}) {
        EXPECT_TRUE(Installiere(paket).Manifest);
        EXPECT_TRUE(ErweiterungsPaket::IstWieEntpackt(In(u"e/firma.x")));
        Schreibe(name, inhalt);
        EXPECT_EQ(Installiere(paket).EigenerOrdner, In(u"e/firma.x"));
        EXPECT_EQ(Lies(name), inhalt);
        EXPECT_EQ(LiesOrdner(In(u"e")).size(), 1u);
        // This also puts the sealed state back; without it the next round's first installation
        // would be refused.
        EXPECT_TRUE(
            ErweiterungsPaket::Installiere(In(u"p.zip"), In(u"e"), {}, ErweiterungsPaket::Eigenes::Weicht)
                .Manifest);
    }
}

TEST_F(ErweiterungsPaketTest, FehlschlaegeAendernNichts) {
    // Version 1 is the state that every failed attempt below must leave as it is.
    Installiere({{"erweiterung.json", ManifestText("1")}});
    // The slash begins the path that the manifest reader puts before its message.
    EXPECT_TRUE(
        Installiere({{"x", ""}}).Fehler.starts_with(u"Das Paket hat kein gültiges erweiterung.json: /"));
    // The entry leads out of the folder, so unpacking refuses it. Its name was "../Archiv": the
    // change of wording applies to the whole message, names included.
    EXPECT_EQ(Installiere({{"erweiterung.json", ManifestText("2")}, {"../Archiv", ""}}).Fehler,
              u"„../Paket“ ist kein erlaubter Pfad im Paket.");
    std::string eigene = R"({"id":"studio.eigene","name":"X","einstieg":"x.dll","version":"1"})";
    EXPECT_EQ(Installiere({{"erweiterung.json", eigene}}).Fehler,
              u"„studio.eigene“ ist mitgeliefert und lässt sich nicht durch ein Paket ersetzen (ausschalten "
              u"geht).");
    EXPECT_EQ(LiesOrdner(In(u"e")).size(), 1u);
    EXPECT_EQ(Lies(u"e/firma.x/erweiterung.json"), ManifestText("1"));
    // A file stands where the folder for extensions should be, so the exception from the file
    // operations must arrive as text.
    Schreibe(u"datei", "");
    EXPECT_TRUE(ErweiterungsPaket::Installiere(In(u"p.zip"), In(u"datei"), {})
                    .Fehler.starts_with(u"Das Paket liess sich nicht installieren: "));
}

TEST_F(ErweiterungsPaketTest, Schalter) {
    std::u16string datei = In(u"k/erweiterungen.json");
    {
        ErweiterungsSchalter schalter(datei);
        EXPECT_TRUE(schalter.Setze(u"b", false) && schalter.Setze(u"a", false));
        // False means that nothing changed: "a" is off already, and "c" is on because nobody
        // switched it off.
        EXPECT_FALSE(schalter.Setze(u"a", false) || schalter.Setze(u"c", true));
        EXPECT_THROW(schalter.Setze(u"../a", false), ArgumentException);
        // Reads before the first save, so it learns that "a" is off only when its own save merges
        // with the file.
        ErweiterungsSchalter anderer(datei); // of another studio
        schalter.Speicherung()();
        // Off and on again are two changes, but "d" ends up on and is missing from the saved list.
        EXPECT_TRUE(anderer.Setze(u"d", false) && anderer.Setze(u"d", true) && !anderer.IstAus(u"a"));
        anderer.Speicherung()();
        EXPECT_TRUE(anderer.IstAus(u"a"));
    }
    EXPECT_EQ(Lies(u"k/erweiterungen.json"), R"({"aus":["a","b"]})");
    EXPECT_TRUE(ErweiterungsSchalter(datei).IstAus(u"a"));

    std::string kaputt = R"({"aus":["a" "b"]})";
    Schreibe(u"k/erweiterungen.json", kaputt);
    ErweiterungsSchalter schalter(datei);
    EXPECT_TRUE(schalter.Fehler().starts_with(datei + u": ") && !schalter.IstAus(u"a"));
    // The unreadable file is set aside when saving, and the new one begins with this choice alone.
    schalter.Setze(u"c", false);
    schalter.Speicherung()();
    EXPECT_EQ(Lies(u"k/erweiterungen.json.unlesbar"), kaputt);
    EXPECT_EQ(Lies(u"k/erweiterungen.json"), R"({"aus":["c"]})");
}

} // namespace Tervan::Studio
