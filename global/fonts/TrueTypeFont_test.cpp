/*
 * Tests opening, metrics, names and sharing of a font on small files built in memory. Several
 * tests patch bytes at fixed places. They count on a 12-byte header, then directory entries of 16
 * bytes in tag order, then the table data in the same order. With the three basic tables, `head`
 * thus begins at 60.
 */
#include "global/fonts/TrueTypeFont.h"

#include "basis/fehler/Ausnahme.h"
#include "global/fonts/Testschrift.h"

#include <gtest/gtest.h>

#include <thread>

namespace Tervan::Global::Fonts {

// Gives the message of the refusal, or an empty text when the font opens. Exceptions of another
// type escape and fail the test.
static std::u16string Fehler(std::vector<uint8_t> datei) {
    try {
        TrueTypeFont::Parse(Bytes(std::move(datei)));
    } catch (const InvalidDataException& fehler) {
        return fehler.Nachricht();
    }
    return u"";
}

TEST(TrueTypeFont, BeschaedigteDateien) {
    auto ohne = [](std::initializer_list<Tag> fehlende) {
        Testschrift schrift;
        for (Tag tag : fehlende)
            schrift.Tabellen.erase(tag);
        auto datei = schrift.Datei();
        return std::vector<uint8_t>(datei.begin(), datei.end());
    };
    auto ganz = ohne({});
    auto kurz = ganz;
    // Leaves 80 bytes: the directory and the em size at 78 are whole, but xMin at 60 + 36 = 96 is
    // gone.
    kurz.resize(12 + 3 * 16 + 20); // ends inside `head`
    auto negativ = ganz;
    // The top byte of the offset in the second entry, `hhea`, which makes the offset negative as a
    // signed number.
    negativ[12 + 16 + 8] = 0x80;
    auto ohneEm = ganz;
    ohneEm[12 + 3 * 16 + 18] = ohneEm[12 + 3 * 16 + 19] = 0;

    EXPECT_EQ(Fehler(ganz), u"");
    EXPECT_EQ(Fehler(std::vector<uint8_t>(11)), u"Zu kurz fuer eine sfnt-Datei.");
    // Announces one table but ends right behind the header.
    EXPECT_EQ(Fehler({0, 1, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0}), u"Tabellenverzeichnis abgeschnitten.");
    EXPECT_EQ(Fehler(negativ), u"Tabelle 'hhea' hat einen ungueltigen Offset/Laenge.");
    EXPECT_EQ(Fehler(ohne({"maxp"})), u"Pflichttabelle 'maxp' fehlt.");
    EXPECT_EQ(Fehler(ohne({"maxp", "head"})), u"Pflichttabelle 'head' fehlt.");
    EXPECT_EQ(Fehler(kurz), u"sfnt: Lesezugriff jenseits der Datei.");
    EXPECT_EQ(Fehler(ohneEm), u"sfnt: unitsPerEm ist 0.");
}

TEST(TrueTypeFont, VonZweiGleichenTabellenGiltDieZweite) {
    Testschrift schrift;
    // The map can't hold one tag twice. So the copy gets a neighbouring name, which keeps it
    // behind `hhea`, and is renamed in the finished file.
    schrift.Tabellen["hheb"] = schrift.Tabellen["hhea"];
    schrift.Setze("hheb", 4, 777);
    auto datei = schrift.Datei();
    std::vector<uint8_t> bytes(datei.begin(), datei.end());
    // Last letter of the third entry's tag, at 12 + 32 + 3 = 47.
    bytes[12 + 2 * 16 + 3] = 'a';
    auto font = TrueTypeFont::Parse(Bytes(std::move(bytes)));
    EXPECT_EQ(font->Ascender(), 777);
    EXPECT_EQ(font->Tables().size(), 3u);
}

TEST(TrueTypeFont, BreitenHinterDerLetztenLangenMetrik) {
    Testschrift schrift(4);
    schrift.Setze("hhea", 34, 2);
    // Two long metrics, (500, 10) and (600, 20), then the bearings 30 and -40 for glyphs 2 and 3.
    schrift.Tabellen["hmtx"] = Testschrift::Worte({500, 10, 600, 20, 30, -40});
    auto font = schrift.Font();
    // The first and last values belong to glyphs -1 and 4, which don't exist.
    int breiten[] = {0, 500, 600, 600, 600, 0};
    int abstaende[] = {0, 10, 20, 30, -40, 0};
    for (int glyphe = -1; glyphe <= 4; glyphe++) {
        EXPECT_EQ(font->AdvanceWidth(glyphe), breiten[glyphe + 1]) << glyphe;
        EXPECT_EQ(font->LeftSideBearing(glyphe), abstaende[glyphe + 1]) << glyphe;
    }
    schrift.Setze("hhea", 34, 0);
    EXPECT_EQ(schrift.Font()->AdvanceWidth(1), 0);
}

TEST(TrueTypeFont, NamenEnglischZuerst) {
    // For name 1 the English Windows record beats the German and the Macintosh one before it. The
    // blank name 16 and platform 2 must not count, so both lookups fall back to the plain names.
    struct {
        int plattform, sprache, name;
        std::u16string text;
    } saetze[] = {
        {1, 0, 1, u"Mac"},      {3, 0x407, 1, u"Deutsch"}, {3, 0x409, 1, u" Englisch "},
        {3, 0x409, 16, u"   "}, {0, 0, 2, u"Fett\0"},      {2, 0, 17, u"ISO"},
    };
    std::vector<uint8_t> texte;
    // The texts begin behind 6 header bytes and six records of 12, at 78.
    auto tabelle = Testschrift::Worte({0, int(std::size(saetze)), 6 + 12 * int(std::size(saetze))});
    for (auto& satz : saetze) {
        size_t anfang = texte.size();
        for (char16_t c : satz.text)
            satz.plattform == 1 ? texte.push_back(uint8_t(c)) : BigEndian::Haenge<uint16_t>(texte, c);
        // The 1 is the encoding, which ReadNameRecord doesn't look at. The offset counts from the
        // start of the texts.
        for (int wort : {satz.plattform, 1, satz.sprache, satz.name, int(texte.size() - anfang), int(anfang)})
            BigEndian::Haenge<uint16_t>(tabelle, uint16_t(wort));
    }
    tabelle.insert(tabelle.end(), texte.begin(), texte.end());
    Testschrift schrift;
    EXPECT_FALSE(schrift.Font()->FamilyName());
    schrift.Tabellen["name"] = tabelle;
    EXPECT_EQ(schrift.Font()->FamilyName(), u"Englisch");
    EXPECT_EQ(schrift.Font()->SubfamilyName(), u"Fett");
}

TEST(TrueTypeFont, AbleitungenGibtEsEinmalFuerAlleFaeden) {
    auto font = Testschrift().Font();
    // Sized beforehand, so that each thread writes to an element of its own and none of them
    // moves.
    std::vector<const Cmap*> karten(8);
    std::vector<std::thread> faeden;
    for (auto& karte : karten)
        faeden.emplace_back([&] { karte = &font->Cmap(); });
    for (auto& faden : faeden)
        faden.join();
    EXPECT_EQ(karten, std::vector(8, &font->Cmap()));
}

} // namespace Tervan::Global::Fonts
