/*
 * Checks which face the library picks, how it walks folders and uses a catalogue, and what it does
 * when files are broken, gone, changed or unreadable for a moment. Datei builds tiny fonts with a
 * chosen name and merits, which is enough where only the choice matters. Tests about characters
 * and outlines need the Noto and DejaVu fonts installed under /usr/share/fonts. The last test
 * covers the chain of helpers without a library.
 */
#include "ui/media/schrift/Schriftbibliothek.h"

#include "basis/dateien/Pfad.h"
#include "basis/prozesse/Umgebung.h"
#include "global/fonts/Testschrift.h"

#include <filesystem>

#include <sys/resource.h>

#include <gtest/gtest.h>

namespace Tervan::UI::Media {
namespace {

using Global::Fonts::Testschrift;

/// A font file with nothing but its name and its merits.
Bytes Datei(std::u16string_view familie, int gewicht, int breite = 5, bool kursiv = false) {
    Testschrift schrift;
    int laenge = int(2 * familie.size());
    // Nine words of 16 bits make 18 bytes, and the text follows right after them, hence the 18 as
    // its place. It is UTF-16, so "Größe" takes 10 bytes.
    auto& name = schrift.Tabellen["name"] = Testschrift::Worte({0, 1, 18, 3, 1, 0x409, 1, laenge, 0});
    for (char16_t c : familie)
        BigEndian::Haenge<uint16_t>(name, c);
    // Just long enough for the last field set here, the 16 bits of style flags at 62, whose lowest
    // bit means italic. Weight lies at 4, width at 6.
    schrift.Tabellen["OS/2"] = std::vector<uint8_t>(64);
    schrift.Setze("OS/2", 4, gewicht);
    schrift.Setze("OS/2", 6, breite);
    schrift.Setze("OS/2", 62, kursiv);
    return schrift.Datei();
}

Ref<Schriftbibliothek> Leere() { return Neu<Schriftbibliothek>(100'000, 10, 20); }

TEST(Schriftbibliothek, WaehltDieAehnlichste) {
    // Gewaehlt is an index into Vorhanden. The nearest number does not always win: for 500, weight
    // 300 beats 600, though it is 200 away and not 100. For 450, 480 goes before both 300 and 600.
    // For 400, 501 is taken because nothing lighter is there.
    struct {
        std::vector<Schriftwunsch> Vorhanden;
        Schriftwunsch Gewuenscht;
        int Gewaehlt;
    } faelle[] = {
        {{{300}, {600}}, {500}, 0},
        {{{300}, {480}, {600}}, {450}, 1},
        {{{480}, {450}}, {450}, 1},
        {{{501}, {900}}, {400}, 0},
        {{{400}, {900}}, {700}, 1},
        {{{400}, {600}}, {700}, 1},
        {{{100}, {500}}, {300}, 0},
        {{{400, 3}, {400, 9}}, {400, 7}, 1},
        {{{400, 3}, {400, 9}}, {400, 4}, 0},
        {{{400, 5, false}, {900, 5, true}}, {400, 5, true}, 1},
        {{{900, 5, true}, {400, 6, false}}, {400, 5, false}, 0}, // width before style before weight
    };
    for (auto& fall : faelle) {
        auto bibliothek = Leere();
        for (auto& v : fall.Vorhanden)
            bibliothek->Registriere(Datei(u"Größe", v.Gewicht, v.Breite, v.Kursiv), u"",
                                    SchriftHerkunft::System);
        auto& w = fall.Gewuenscht;
        // The spelling differs in case, also in the ö, and must still find the family.
        auto merkmale = bibliothek->Finde(u"GRÖßE", w.Gewicht, w.Breite, w.Kursiv)->Merkmale();
        auto& erwartet = fall.Vorhanden[size_t(fall.Gewaehlt)];
        EXPECT_EQ(merkmale.Gewicht, erwartet.Gewicht);
        EXPECT_EQ(merkmale.Breite, erwartet.Breite);
    }
}

/// One file has all weights of its family.
TEST(Schriftbibliothek, VariableSchriftenNehmenDasGewicht) {
    const Bytes datei = LiesDatei(
        Pfad::Voll(VonUtf8(Testdaten) + u"../../../../global/fonts/testdaten/variabel.ttf"), 10'000);
    const auto familie = Schrift::Laden(datei)->Merkmale().Familie;
    auto bibliothek = Leere();
    bibliothek->Registriere(datei, u"", SchriftHerkunft::System);
    // The library holds a single entry, yet each wish comes back with exactly its weight, because
    // Waehle sets the axes before it returns the face.
    for (int gewicht : {300, 400, 700})
        EXPECT_EQ(bibliothek->Finde(familie, gewicht, 5, false)->Merkmale().Gewicht, gewicht);
}

TEST(Schriftbibliothek, EigeneSchriftenVerdeckenInstallierte) {
    auto bibliothek = Leere();
    // This null is remembered and must be forgotten when a font is registered, or the last line
    // would fail.
    EXPECT_EQ(bibliothek->Rueckfall(400, 5, false), nullptr);
    bibliothek->Registriere(Datei(u"A", 400), u"installiert", SchriftHerkunft::System);
    EXPECT_EQ(bibliothek->Finde(u"A", 400, 5, false)->Merkmale().Gewicht, 400);
    bibliothek->Registriere(Datei(u"A", 700), u"eigene", SchriftHerkunft::Anwendung);
    // The installed face would fit exactly, but the application's own wins with 700. The 400 from
    // before must be forgotten as well.
    EXPECT_EQ(bibliothek->Finde(u"A", 400, 5, false)->Merkmale().Gewicht, 700);
    EXPECT_EQ(bibliothek->Finde(u"B", 400, 5, false), nullptr);
    // None of the helper families is there, so the family of the first entry steps in, and in it
    // the own face again hides the installed one.
    EXPECT_EQ(bibliothek->Rueckfall(400, 5, false)->Merkmale().Gewicht, 700);
}

TEST(Schriftbibliothek, MeldungenHabenEinEnde) {
    auto bibliothek = Leere();
    // Lasting failures are not merged even when alike, so each round brings a message: 1000 are
    // kept, the next becomes the closing line, and the last nine vanish.
    for (int i = 0; i < 1010; i++)
        bibliothek->Registriere(Bytes(std::vector<uint8_t>(20)), u"kaputt.ttf", SchriftHerkunft::System);
    auto meldungen = bibliothek->Meldungen();
    ASSERT_EQ(meldungen.size(), 1001u);
    EXPECT_EQ(meldungen[999], (SchriftMeldung{u"kaputt.ttf", u"Pflichttabelle 'head' fehlt."}));
    EXPECT_EQ(meldungen[1000].Text, u"Weitere Meldungen unterdrückt (Deckel 1000).");
}

class Schriftordner : public testing::Test {
protected:
    void SetUp() override { LegeOrdnerAn(ordner); }
    void TearDown() override { std::filesystem::remove_all(ordner); }
    std::u16string In(std::u16string_view name) const { return Pfad::Verbinde(ordner, name); }

    const std::u16string ordner = Pfad::Verbinde(Pfad::Verbinde(Zwischenordner(), u"test"), ZufallsId());
};

TEST_F(Schriftordner, Durchsuchen) {
    std::u16string tief = ordner;
    for (int tiefe = 1; tiefe <= 17; tiefe++) {
        tief += u"/x";
        LegeOrdnerAn(tief);
        // Level 16 is the deepest that is read. Its face has weight 100 and that on level 17 has
        // 200, so the weight tells which was found.
        if (tiefe >= 16)
            ErsetzeDatei(tief + u"/a.TTF", Datei(u"Tief", 100 * (tiefe - 15)));
    }
    // If this link were followed, it would lead back into the folder and find a.otf again and
    // again.
    std::filesystem::create_directory_symlink(ordner, In(u"kreis"));
    ErsetzeDatei(In(u"a.otf"), Datei(u"A", 400));
    ErsetzeDatei(In(u"leer.ttf"), {});
    ErsetzeDatei(In(u"lang.ttf"), std::vector<uint8_t>(100'001));
    ErsetzeDatei(In(u"kurz.woff2"), std::vector<uint8_t>(3));
    ErsetzeDatei(In(u"liesmich.txt"), {});

    auto bibliothek = Leere();
    EXPECT_EQ(bibliothek->DurchsucheOrdner(ordner, SchriftHerkunft::System), 2);
    EXPECT_EQ(bibliothek->Finde(u"Tief", 900, 5, false)->Merkmale().Gewicht, 100);
    auto meldungen = bibliothek->Meldungen();
    ASSERT_EQ(meldungen.size(), 3u);
    EXPECT_EQ(meldungen[0].Quelle, In(u"kurz.woff2"));
    EXPECT_EQ(meldungen[1].Text, u"Datei grösser als 100000 Bytes; übersprungen.");
    EXPECT_EQ(meldungen[2].Text, u"Keine lesbare reguläre Datei (Gerät oder leer); übersprungen.");

    // What went away since is passed over.
    std::filesystem::remove(In(u"a.otf"));
    // So far the library has read only the name and merits of this face; now it wants to open the
    // file again.
    EXPECT_EQ(bibliothek->Finde(u"A", 400, 5, false), nullptr);
    EXPECT_EQ(bibliothek->Meldungen().back(), (SchriftMeldung{In(u"a.otf"), u"Datei nicht gefunden."}));

    EXPECT_EQ(Neu<Schriftbibliothek>(100'000, 10, 1)->DurchsucheOrdner(ordner, SchriftHerkunft::System), 1);
    EXPECT_EQ(bibliothek->DurchsucheOrdner(In(u"fehlt"), SchriftHerkunft::System), 0);
}

/// What one program has found, the next one knows until it has looked itself.
TEST_F(Schriftordner, Katalog) {
    setenv("XDG_DATA_HOME", NachUtf8(ordner).c_str(), true);
    setenv("XDG_DATA_DIRS", "/gibt/es/nicht", true);
    LegeOrdnerAn(In(u"fonts"));
    const auto a = In(u"fonts/a.otf"), b = In(u"fonts/b.otf"), c = In(u"fonts/c.otf"),
               ablage = In(u"x/ablage");
    // Family names of one letter make all files equally long, so here the write time alone tells
    // whether one has changed.
    const auto schreibe = [](const std::u16string& pfad, std::u16string_view familie, int stunde) {
        ErsetzeDatei(pfad, Datei(familie, 400));
        std::filesystem::last_write_time(NachUtf8(pfad),
                                         std::filesystem::file_time_type(std::chrono::hours(stunde)));
    };
    schreibe(a, u"A", 1);
    schreibe(b, u"B", 1);
    schreibe(c, u"C", 1);
    const auto erste = Neu<Schriftbibliothek>(100'000, 1000, 1000);
    erste->DurchsucheSystemschriften();
    erste->Katalog().Schreibe(ablage);
    const auto katalog = Schriftkatalog::Lies(ablage);
    EXPECT_EQ(katalog, erste->Katalog());

    schreibe(a, u"X", 1); // can't be told from the old one, so nobody reads it
    schreibe(b, u"Y", 2);
    std::filesystem::remove(NachUtf8(c));
    const auto hat = [](Schriftbibliothek& bibliothek, std::u16string_view familien) {
        std::u16string da;
        for (const char16_t& familie : familien)
            if (bibliothek.Finde({&familie, 1}, 400, 5, false))
                da += familie;
        return da;
    };
    const auto zweite = Neu<Schriftbibliothek>(100'000, 1000, 1000),
               dritte = Neu<Schriftbibliothek>(100'000, 1000, 1000);
    zweite->Registriere(katalog);
    // C is listed, but its file is gone. B keeps its old name although the file now says Y,
    // because only the catalogue was asked.
    EXPECT_EQ(hat(*zweite, u"ABCXY"), u"AB");
    dritte->DurchsucheSystemschriften(katalog);
    // a.otf has kept its size and time and passes for A, b.otf is newer and is read as Y, and
    // c.otf is not found.
    EXPECT_EQ(hat(*dritte, u"ABCXY"), u"AY");
    EXPECT_NE(dritte->Katalog(), katalog);

    auto inhalt = LiesDatei(ablage, 100'000);
    std::vector<uint8_t> beschaedigt(inhalt.begin(), inhalt.end());
    // One flipped bit, and then cuts to 20, 3 and 0 bytes: each must give an empty catalogue, not
    // an exception or half the content.
    beschaedigt[beschaedigt.size() / 2] ^= 1;
    for (size_t laenge : {beschaedigt.size(), size_t{20}, size_t{3}, size_t{0}}) {
        ErsetzeDatei(ablage, std::span(beschaedigt).first(laenge));
        EXPECT_EQ(Schriftkatalog::Lies(ablage), Schriftkatalog());
    }
    // The folder is deleted after this test, so later tests in the same process should not be sent
    // there.
    unsetenv("XDG_DATA_HOME");
    unsetenv("XDG_DATA_DIRS");
}

/// Scripts that the usual helpers lack, such as Bengali, are looked for in all fonts.
TEST_F(Schriftordner, JedeSchriftHilftAus) {
    const std::string noto = "/usr/share/fonts/truetype/noto/";
    for (std::string datei : {"NotoSans-Regular.ttf", "NotoSansKhmer-Regular.ttf",
                              "NotoSansBengali-Regular.ttf", "NotoSansLao-Regular.ttf"})
        std::filesystem::copy(noto + datei, NachUtf8(ordner));
    auto bibliothek = Neu<Schriftbibliothek>(10'000'000, 10, 20);
    bibliothek->DurchsucheOrdner(ordner, SchriftHerkunft::System);
    auto text = bibliothek->Rueckfall(400, 5, false);
    auto familie = [&](char32_t zeichen) {
        return bibliothek->FuerZeichen(zeichen, text)->Merkmale().Familie;
    };
    // Bengali, Khmer and Lao are not among the fixed helpers, so these faces come from the search
    // through all families.
    EXPECT_EQ(familie(U'ক'), u"Noto Sans Bengali");
    EXPECT_EQ(familie(U'খ'), u"Noto Sans Bengali");
    EXPECT_EQ(familie(U'ខ'), u"Noto Sans Khmer");
    EXPECT_EQ(familie(U'漢'), u"Noto Sans");
    EXPECT_EQ(familie(U'\u0E86'), u"Noto Sans"); // a letter so rare that its script's font lacks it
    EXPECT_EQ(familie(U'ກ'), u"Noto Sans Lao");
}

/// The descriptors of the process, but for those that are in use.
class OhneDeskriptoren {
public:
    OhneDeskriptoren() {
        getrlimit(RLIMIT_NOFILE, &grenze_);
        // With a soft limit of 0 each new opening fails, while open files go on working. The hard
        // limit stays, so that the destructor can raise the soft one again without privileges.
        rlimit keine{0, grenze_.rlim_max};
        setrlimit(RLIMIT_NOFILE, &keine);
    }
    ~OhneDeskriptoren() { setrlimit(RLIMIT_NOFILE, &grenze_); }

private:
    rlimit grenze_;
};

TEST_F(Schriftordner, NichtLesbarIstNichtVerloren) {
    std::filesystem::copy("/usr/share/fonts/truetype/noto/NotoSansBengali-Regular.ttf", NachUtf8(ordner));
    ErsetzeDatei(In(u"a.otf"), Datei(u"A", 400));
    auto bibliothek = Neu<Schriftbibliothek>(10'000'000, 10, 20);
    bibliothek->DurchsucheOrdner(ordner, SchriftHerkunft::System);
    auto text = bibliothek->Finde(u"A", 400, 5, false);
    auto helfer = [&] { return bibliothek->FuerZeichen(U'ক', text); };
    {
        OhneDeskriptoren moment;
        EXPECT_EQ(bibliothek->Finde(u"Noto Sans Bengali", 400, 5, false), nullptr);
        EXPECT_EQ(helfer(), text);
    }
    // Both failures were passing, so neither the null from Finde nor the lack of a helper may have
    // been remembered.
    EXPECT_NE(helfer(), text);
    EXPECT_NE(bibliothek->Finde(u"Noto Sans Bengali", 400, 5, false), nullptr);
    // Finde and the search for a helper failed at the same file with the same words, which makes
    // one message.
    EXPECT_EQ(bibliothek->Meldungen().size(), 1u);
}

/// As `cp` does it. What is on the screen has been read.
TEST_F(Schriftordner, DateiWirdUeberschrieben) {
    auto pfad = In(u"a.ttf");
    std::filesystem::copy("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", NachUtf8(pfad));
    auto bibliothek = Neu<Schriftbibliothek>(10'000'000, 10, 20);
    bibliothek->DurchsucheOrdner(ordner, SchriftHerkunft::System);
    auto schrift = bibliothek->Finde(u"DejaVu Sans", 400, 5, false);
    // The file lies outside /usr/share, so it was read as a whole. Had it been mapped, reading an
    // outline after this cut could end the process.
    std::filesystem::resize_file(NachUtf8(pfad), 0);
    EXPECT_NE(schrift->TryGetGlyphOutline(schrift->Font().GidForCodepoint(U'Ž')), nullptr);
}

TEST(Schriftbibliothek, Systemschriftordner) {
    auto ordner = Schriftbibliothek::Systemschriftordner;
    EXPECT_EQ(ordner(u"", u"", u"/heim/"),
              (std::vector<std::u16string>{u"/heim/.local/share/fonts", u"/usr/local/share/fonts",
                                           u"/usr/share/fonts", u"/heim/.fonts"}));
    // The relative b and the empty part are skipped, /a/ and /a are the same folder, and an empty
    // home adds nothing.
    EXPECT_EQ(ordner(u"/daten", u"/a/:b::/a", u""),
              (std::vector<std::u16string>{u"/daten/fonts", u"/a/fonts"}));
}

TEST(Ersatzkette, HilftMitZeichenAus) {
    auto lade = [](const char* datei) {
        return Schrift::Laden(Global::Fonts::LiesDatei(std::string("/usr/share/fonts/truetype/") + datei));
    };
    auto text = lade("noto/NotoSans-Regular.ttf"), hebraeisch = lade("noto/NotoSansHebrew-Regular.ttf"),
         symbole = lade("dejavu/DejaVuSans.ttf"), emoji = lade("noto/NotoColorEmoji.ttf");
    Ersatzkette kette({symbole, hebraeisch, emoji});
    EXPECT_EQ(kette.Fuer(U'a', text), text);
    // DejaVu has Hebrew letters too and stands before the Hebrew font in the chain.
    EXPECT_EQ(kette.Fuer(U'א', text), symbole);
    EXPECT_EQ(kette.Fuer(U'\u2764', text), symbole);      // a heart in the colour of the text
    EXPECT_EQ(kette.Fuer(U'\U0001F600', symbole), emoji); // though DejaVu has it
    EXPECT_EQ(kette.Fuer(U'漢', text), text);
    EXPECT_EQ(kette.Fuer(U'\u2764', text, Zeichendarstellung::AlsEmoji), emoji);
    EXPECT_EQ(kette.Fuer(U'\U0001F600', text, Zeichendarstellung::AlsText), symbole);

    auto arabisch = lade("noto/NotoSansArabic-Regular.ttf");
    Ersatzkette urdu({symbole, arabisch});
    // A word is given to one face that has all its letters, not split between several.
    EXPECT_EQ(*urdu.FuerWort(U"گھر", text), symbole);
    EXPECT_EQ(*urdu.FuerWort(U"صفحہ", text), arabisch); // DejaVu lacks one of its letters
    EXPECT_EQ(urdu.FuerWort(U"漢a", text), nullptr);
}

} // namespace
} // namespace Tervan::UI::Media
