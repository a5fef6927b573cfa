/*
 * Checks the emulator against libvterm and against written-down results. Recorded sessions run
 * byte by byte through both, and Referent describes cells and cursor of each as text to find the
 * first difference. The other tests feed short inputs and compare the screen, the scrollback, the
 * pen, the answers or the events; there Text and Rueckblick turn lines into strings parted by "|",
 * so an expected picture fits on one line.
 */
#include "global/terminal/Emulator.h"

#include "basis/dateien/Datei.h"
#include "basis/proben/Testdaten.h"
#include "basis/speicher/Bytes.h"
#include "basis/text/Text.h"

#include <gtest/gtest.h>
#include <vterm.h>

namespace Tervan::Global::Terminal {
namespace {

/// What stands in a line, without the empty cells at its end.
std::u16string Text(const Zeile& zeile) {
    std::u16string text = zeile.Text();
    return text.substr(0, text.find_last_not_of(u' ') + 1);
}

/// The second emulator.
class Referent {
public:
    Referent(int spalten, int zeilen)
        : vterm_(vterm_new(zeilen, spalten)), schirm_(vterm_obtain_screen(vterm_)) {
        vterm_set_utf8(vterm_, true);
        vterm_screen_enable_altscreen(schirm_, true);
        vterm_screen_reset(schirm_, true);
    }
    ~Referent() { vterm_free(vterm_); }

    void Schreibe(std::string_view bytes) { vterm_input_write(vterm_, bytes.data(), bytes.size()); }

    /// Empty if both show the same.
    std::string Unterschied(const Emulator& emulator) const {
        // Whether a cell is empty is decided by this emulator's cell for both descriptions; the
        // cursor is compared only when all cells agree.
        for (int z = 0; z < emulator.Zeilen(); z++)
            for (int s = 0; s < emulator.Spalten(); s++)
                if (std::string meine = Beschreibe(*emulator.Speicher().Schirm()[z], s),
                    seine = Beschreibe(s, z, emulator.Speicher().Schirm()[z]->Zellen[s].Zeichen <= 0);
                    meine != seine)
                    return std::to_string(s) + ";" + std::to_string(z) + ": " + meine + " statt " + seine;
        VTermPos ort;
        vterm_state_get_cursorpos(vterm_obtain_state(vterm_), &ort);
        if (ort.col != emulator.CursorSpalte() || ort.row != emulator.CursorZeile())
            return "Cursor " + std::to_string(emulator.CursorSpalte()) + ";" +
                   std::to_string(emulator.CursorZeile()) + " statt " + std::to_string(ort.col) + ";" +
                   std::to_string(ort.row);
        return {};
    }

private:
    // The common form of a cell from either emulator. Only what has a field here is compared; a
    // difference in italics, say, goes unnoticed.
    struct Bild {
        char32_t Zeichen = ' ';
        std::u16string Zusatz;
        bool Fett = false, Unterstrichen = false, Umgekehrt = false;
        std::string Vordergrund, Hintergrund;

        /// Of an empty cell nobody sees more than the background.
        std::string ToString(bool istLeer) const {
            // Empty cells hold 0, which the callers turn into a blank; another value at or below 0
            // marks the right half of a wide character. If libvterm has a letter where this
            // emulator has nothing, its side reads "rechte Hälfte" and the texts differ.
            if (istLeer)
                return Zeichen == ' ' ? "leer " + Hintergrund : "rechte Hälfte";
            std::u16string text;
            HaengeSkalarAn(text, Zeichen);
            return NachUtf8(text + Zusatz) + (Fett ? " fett" : "") + (Unterstrichen ? " unterstrichen" : "") +
                   (Umgekehrt ? " umgekehrt " : " ") + Vordergrund + "/" + Hintergrund;
        }
    };
    static constexpr char32_t Fortsetzung = 0xFFFF'FFFF;

    static std::string Beschreibe(const Zeile& zeile, int spalte) {
        const Zelle& z = zeile.Zellen[spalte];
        auto zusatz = zeile.Zusaetze.find(spalte);
        // Must write colours just as the lambda in the other Beschreibe does: "1" for the palette,
        // "#" and a number for RGB, "-" for the default.
        auto farbe = [](Farbe f) {
            return f.IstPalette() ? std::to_string(f.Index())
                   : f.IstRgb()   ? "#" + std::to_string(f.Rgb())
                                  : "-";
        };
        return Bild{z.Zeichen ? char32_t(z.Zeichen) : U' ',
                    zusatz == zeile.Zusaetze.end() ? u"" : zusatz->second,
                    Hat(z.Merkmale, Merkmal::Fett),
                    Hat(z.Merkmale, Merkmal::Unterstrichen),
                    Hat(z.Merkmale, Merkmal::Umgekehrt),
                    farbe(z.Vordergrund),
                    farbe(z.Hintergrund)}
            .ToString(z.Zeichen <= 0);
    }
    std::string Beschreibe(int spalte, int zeile, bool istLeer) const {
        VTermScreenCell z;
        vterm_screen_get_cell(schirm_, {zeile, spalte}, &z);
        auto farbe = [](VTermColor f) {
            // Asked first because libvterm keeps an index or RGB value in default colours, too.
            if (VTERM_COLOR_IS_DEFAULT_FG(&f) || VTERM_COLOR_IS_DEFAULT_BG(&f))
                return std::string("-");
            return VTERM_COLOR_IS_INDEXED(&f)
                       ? std::to_string(f.indexed.idx)
                       : "#" + std::to_string(f.rgb.red << 16 | f.rgb.green << 8 | f.rgb.blue);
        };
        Bild bild{z.chars[0] ? z.chars[0] : ' ', {},          z.attrs.bold != 0, z.attrs.underline != 0,
                  z.attrs.reverse != 0,          farbe(z.fg), farbe(z.bg)};
        for (int i = 1; z.chars[0] && i < VTERM_MAX_CHARS_PER_CELL && z.chars[i]; i++)
            HaengeSkalarAn(bild.Zusatz, z.chars[i]);
        return bild.ToString(istLeer);
    }

    VTerm* vterm_;
    VTermScreen* schirm_;
};

/// What a program wrote, without the sequences that the second emulator lacks or means differently: 132
/// columns, reverse video for the whole screen, lines of double size.
std::string LiesAufnahme(const char* name) {
    Bytes bytes = LiesDatei(VonUtf8(Testdaten) + VonUtf8(name) + u".vt", 1 << 20);
    std::string text(bytes.begin(), bytes.end());
    // Searches from the front again after each removal, so a sequence that forms from the pieces
    // around a gap goes as well.
    for (const char* folge : {"\x1B[?3h", "\x1B[?3l", "\x1B[?5h", "\x1B[?5l", "\x1B#3", "\x1B#4", "\x1B#6"})
        for (size_t ort; (ort = text.find(folge)) != text.npos;)
            text.erase(ort, strlen(folge));
    return text;
}

constexpr size_t Abstand = 251; // of comparisons, in bytes

class Aufnahmen : public testing::TestWithParam<const char*> {};

/// The screen, its lines parted by "|".
std::u16string Text(const Emulator& emulator) {
    std::u16string aus;
    for (int i = 0; i < emulator.Zeilen(); i++)
        aus += (i > 0 ? u"|" : u"") + Text(*emulator.Speicher().Schirm()[i]);
    // Empty lines are dropped at the end only: "||x" stands for an x in the third row.
    return aus.substr(0, aus.find_last_not_of(u'|') + 1);
}

std::u16string Rueckblick(const Emulator& emulator) {
    // Each line ends with "|", so that Text of the screen can be put right behind.
    std::u16string aus;
    for (auto& zeile : emulator.Speicher().Rueckblick())
        aus += Text(*zeile) + u"|";
    return aus;
}

} // namespace

/// Sessions of programs that use the terminal hard, arriving byte by byte.
TEST_P(Aufnahmen, ZeigenWasEinZweiterEmulatorZeigt) {
    std::string aufnahme = LiesAufnahme(GetParam());
    // The first gets single bytes, the second the whole recording, so long runs of ASCII must
    // leave the same cells as runs of one.
    Emulator emulator(80, 24, 1000), amStueck(80, 24, 1000);
    Referent referent(80, 24);
    for (size_t i = 0; i < aufnahme.size(); i++) {
        emulator.Schreibe(std::string_view(aufnahme).substr(i, 1));
        referent.Schreibe(std::string_view(aufnahme).substr(i, 1));
        if (i % Abstand == 0 || i + 1 == aufnahme.size()) {
            // The message shows the bytes since the last comparison; min keeps the start from
            // going below 0 at i = 0.
            ASSERT_EQ(referent.Unterschied(emulator), "")
                << "hinter "
                << testing::PrintToString(aufnahme.substr(i - std::min(i, Abstand), Abstand + 1));
        }
    }
    amStueck.Schreibe(aufnahme);
    for (int i = 0; i < 24; i++)
        EXPECT_EQ(amStueck.Speicher().Schirm()[i]->Zellen, emulator.Speicher().Schirm()[i]->Zellen);
}
// Each name is a file of test data and, through the last argument, part of the test's name, so
// only letters, digits and underscores will do.
INSTANTIATE_TEST_SUITE_P(Emulator, Aufnahmen,
                         testing::Values("vim", "less", "htop", "mc", "tmux", "vttest_cursor",
                                         "vttest_schirm", "vttest_loeschen"),
                         [](auto& info) { return std::string(info.param); });

TEST(Emulator, Folgen) {
    // A full line leaves the cursor in its last column, and only the next printed character wraps:
    // ten digits end at 9;0, an "a" behind them lands in the second row and the cursor at 1;1. A
    // tab or a colour in between does not change that.
    struct {
        std::string_view eingabe;
        std::u16string_view bild; // 10 columns, 4 rows
        int spalte, zeile;
    } faelle[] = {
        {"0123456789", u"0123456789", 9, 0},
        {"0123456789a", u"0123456789|a", 1, 1},
        {"\x1B[?7l0123456789ab", u"012345678b", 9, 0},
        {"0123456789\tab", u"0123456789|ab", 2, 1},
        {"0123456789\x1B[m\x1B[Kab", u"0123456789|ab", 2, 1}, // as compilers colour words
        {"012345678漢", u"012345678|漢", 2, 1},
        {"\x1B[?7l012345678漢", u"012345678", 9, 0},
        {"a漢b\x1B[1;3Hx", u"a xb", 3, 0},      // over the right half
        {"a漢b\x1B[1;2Hx", u"ax b", 2, 0},      // over the left half
        {"漢漢\x1B[1;2Hab", u" ab", 3, 0},      // over one half each
        {"漢漢\x1B[1;1H\x1B[Pab", u"ab", 2, 0}, // nothing eats what was just written
        {"\u0301e\u0301x", u"e\u0301x", 2, 0},
        {"漢\u0301", u"漢\u0301", 2, 0},
        {"e\u0301x\x1B[1;1H\x1B[@", u" e\u0301x", 0, 0},
        {"abcdef\x1B[1;3H\x1B[4hxy", u"abxycdef", 4, 0},
        {"漢b\r\x1B[4ha", u"a漢b", 1, 0},
        {"漢b\x1B[1;2H\x1B[4ha", u" a b", 2, 0}, // into the middle
        {"abcdef\x1B[1;3H\x1B[2P", u"abef", 2, 0},
        {"ab\x1B[5b\x1B[1;1H\x1B[2X", u"  bbbbb", 0, 0},
        {"a漢\x1B[5b", u"a漢漢漢漢|漢漢", 4, 1},
        {"\x1B[?7l漢\x1B[9b", u"漢漢漢漢漢", 9, 0},
        {"1\r\n2\r\n3\r\n4\x1B[2;3r\x1B[2;1H\x1B[L", u"1||2|4", 0, 1},
        {"1\r\n2\r\n3\r\n4\x1B[2;3r\x1B[2;1H\x1B[M", u"1|3||4", 0, 1},
        {"1\r\n2\r\n3\r\n4\x1B[2;3r\x1B[2;1H\x1BM", u"1||2|4", 0, 1},
        {"\x1B[2;3r\x1B[?6h\x1B[9;1Hx", u"||x", 1, 2},
        {"\x1B[2;1r\x1B[1;200r\x1B[4Bx", u"|||x", 1, 3}, // impossible margins
        {"\tx\x1B[1;1H\x1B[g\x1B[3g\tx", u"        xx", 9, 0},
        {"\x1B(0qx\x1B(B\x0Eqx\x1B)A\x1BN#\x0E#", u"─│qx#£", 6, 0},
        {"\x1B#8\x1B[2;2H\x1B[1J\x1B[0K", u"||EEEEEEEEEE|EEEEEEEEEE", 1, 1},
        {"ab\x1B[1\r2mc", u"cb", 1, 0},          // a control inside a sequence
        {"ab\x1B[1\x18mc", u"abmc", 4, 0},       // and one that ends it
        {"a\x1B]0;x\x1B[5Cb", u"a     b", 7, 0}, // a string that a sequence cuts off
        {"a\x1B_xyz\x1B\\b\xC2\x9B"
         "3Cc",
         u"ab   c", 6, 0},
        {"a\x1B[?1049hb\x1B[?1049lc", u"ac", 2, 0},
        {"a\xE2\x82z\xFF", u"a\uFFFDz\uFFFD", 4, 0},
    };
    for (auto& f : faelle) {
        // A new terminal for each case, since many of them leave modes, margins or tabs behind.
        Emulator emulator(10, 4, 100);
        emulator.Schreibe(f.eingabe);
        auto beschreibung = testing::PrintToString(f.eingabe);
        // Wide characters count once in the text but take two cells: "a漢" and five repetitions
        // fill nine cells with "a漢漢漢漢", the next one does not fit into the tenth and wraps, and
        // the last two end at column 4.
        EXPECT_EQ(Text(emulator), f.bild) << beschreibung;
        EXPECT_EQ(emulator.CursorSpalte(), f.spalte) << beschreibung;
        EXPECT_EQ(emulator.CursorZeile(), f.zeile) << beschreibung;
    }
}

/// However many a program asks for at once, the screen and its scrollback are as if each were printed.
TEST(Emulator, VieleWiederholungen) {
    // Six columns hold three wide characters exactly, seven leave one cell over. 200 repetitions
    // overflow even the scrollback, as 4 + 20 lines of seven cells hold 168.
    for (const char* anfang :
         {"ab", "a漢", "\x1B[44mab\r\n\r\nx", "\x1B[2;3rx", "\x1B[1;2r\x1B[4;5Hx", "\x1B[1;1rx", "\x1B[?7l漢",
          "\x1B[?7lx", "12345\r\x1B[4h漢", "\x1B[?1049hx", "q\x1B(0"})
        for (int spalten : {6, 7})
            for (int anzahl : {1, 6, 35, 60, 61, 200}) {
                Emulator aufEinmal(spalten, 4, 20), einzeln(spalten, 4, 20);
                aufEinmal.Schreibe(anfang + std::string("\x1B[") + std::to_string(anzahl) + "b");
                einzeln.Schreibe(anfang);
                for (int i = 0; i < anzahl; i++)
                    einzeln.Schreibe("\x1B[b");
                for (auto* e :
                     {&aufEinmal, &einzeln}) { // lines come back from the scrollback and are written on
                    e->SetzeGroesse(spalten, 8);
                    e->Schreibe("\x1B[3;1Hy");
                }
                const auto beschreibung = testing::PrintToString(anfang) + " " + std::to_string(anzahl);
                EXPECT_EQ(Text(aufEinmal), Text(einzeln)) << beschreibung;
                EXPECT_EQ(Rueckblick(aufEinmal), Rueckblick(einzeln)) << beschreibung;
                EXPECT_EQ(aufEinmal.Speicher().Ende(), einzeln.Speicher().Ende()) << beschreibung;
            }
}

TEST(Emulator, Darstellung) {
    using enum Merkmal;
    // Numbers out of range differ by kind: 300 as part of a colour keeps its low byte, 300 - 256 =
    // 44, while the index 999 becomes 255. A colon binds a number to the one before it: 4:2 is a
    // double underline, 4;2 an underline and weak.
    struct {
        const char* folge;
        Merkmal merkmale;
        Farbe vordergrund;
    } faelle[] = {
        {"1;4;31", Fett | Unterstrichen, Farbe::Palette(1)},
        {"1;2;3;31;22;39", Kursiv, {}},
        {"38;2;300;0;0", Keine, Farbe::Direkt(44, 0, 0)},
        {"38:2::255:0:0", Keine, Farbe::Direkt(255, 0, 0)},
        {"38:2:0:255:0:0", Keine, Farbe::Direkt(255, 0, 0)},
        {"38:2:255:0:0", Keine, Farbe::Direkt(255, 0, 0)},
        {"38;5;999;1", Fett, Farbe::Palette(255)},
        {"31;38;5", Blinkend, {}},
        {"31;38;2;1;2", Keine, {}},
        {"4:3", Unterstrichen, {}},
        {"4:2", DoppeltUnterstrichen, {}},
        {"4;4:0", Keine, {}},
        {"4;2", Unterstrichen | Schwach, {}},
        {"32;58;5;1", Keine, Farbe::Palette(2)},
        {"32;58;2;255;0;0;1", Fett, Farbe::Palette(2)},
        {"4:3;58:2::1:7:8;97", Unterstrichen, Farbe::Palette(15)}, // the line's own colour is not known here
        {"0;0;0;0;0;0;0;0;0;0;0;0;0;0;0;0;0;0;0;0;0;0;0;0;0;0;0;0;0;0;0;3;1;1",
         Keine,
         {}}, // the 32nd reads 311
    };
    for (auto& f : faelle) {
        Emulator emulator(10, 4, 0);
        emulator.Schreibe("\x1B[" + std::string(f.folge) + "mx");
        // Compares the whole cell, so a background or a link that a case sets by mistake shows,
        // too.
        EXPECT_EQ(emulator.Speicher().Schirm()[0]->Zellen[0],
                  (Zelle{.Zeichen = 'x', .Vordergrund = f.vordergrund, .Merkmale = f.merkmale}))
            << f.folge;
    }
}

TEST(Emulator, Antworten) {
    // Last case: the title report comes back empty, the clipboard is not told, and ENQ stays
    // silent because Rueckmeldetext is empty.
    struct {
        const char *frage, *antwort;
    } faelle[] = {
        {"\x1B[5n", "\x1B[0n"},
        {"\x1B[3;9r\x1B[?6h\x1B[2;4H\x1B[6n\x1B[?6n", "\x1B[2;4R\x1B[?4;4R"},
        {"\x1B[c", "\x1B[?62;1;2;6;22c"},
        {"\x1B[4h\x1B[4$p\x1B[?7$p\x1B[?1049$p\x1B[?77$p", "\x1B[4;1$y\x1B[?7;1$y\x1B[?1049;2$y\x1B[?77;0$y"},
        {"\x1B[18t", "\x1B[8;24;80t"},
        {"\x1BP$qr\x1B\\\x1BP$qx\x1B\\", "\x1BP1$r1;24r\x1B\\\x1BP0$r\x1B\\"},
        {"\x1B]11;?\a", "\x1B]11;rgb:0000/0000/0000\x1B\\"},
        // What a program set itself never comes back as if it were typed.
        {"\x1B]0;rm -r\r\a\x1B[21t\x1B]52;c;?\a\x05", "\x1B]l\x1B\\"},
    };
    for (auto& f : faelle) {
        Emulator emulator(80, 24, 0);
        std::string antwort;
        emulator.Antwort += [&](std::string_view bytes) { antwort += bytes; };
        emulator.Schreibe(f.frage);
        EXPECT_EQ(antwort, f.antwort);
        // Takes effect with the next question; antwort still begins with the earlier answers,
        // hence ends_with.
        emulator.Hell = true;
        emulator.Schreibe("\x1B]11;?\a");
        EXPECT_TRUE(antwort.ends_with("ffff/ffff/ffff\x1B\\"));
    }
}

TEST(Emulator, MeldetTitelOrdnerUndZwischenablage) {
    Emulator emulator(80, 24, 0);
    std::u16string gemeldet;
    emulator.TitelGeaendert += [&](std::u16string_view text) { gemeldet += u"T:" + std::u16string(text); };
    emulator.OrdnerGeaendert += [&](std::u16string_view text) { gemeldet += u" O:" + std::u16string(text); };
    emulator.Zwischenablage += [&](std::u16string_view text) { gemeldet += u" Z:" + std::u16string(text); };
    emulator.Schreibe(
        "\x1B]0;a\tb\a\x1B]7;file://rechner/home/m%C3%BCller%20x\x1B\\\x1B]52;c;w6Q=\a\x1B]52;c;w6Q\x1B\\"
        "\x1B]52;c;?!\a\x1B]7;http://a/b\a");
    EXPECT_EQ(gemeldet, u"T:ab O:/home/müller x Z:ä Z:ä");

    // The first link gets number 1, the empty address sets the pen back to 0 before the y, and
    // id=1 is not kept.
    emulator.Schreibe("\x1B]8;id=1;https://a.example/\x1B\\x\x1B]8;;\x1B\\y");
    EXPECT_EQ(emulator.Speicher().Schirm()[0]->Zellen[0].Verweis, 1);
    EXPECT_EQ(emulator.Speicher().Schirm()[0]->Zellen[1].Verweis, 0);
    EXPECT_EQ(emulator.Verweise(), std::vector<std::u16string>{u"https://a.example/"});
}

TEST(Emulator, RueckblickNimmtAufWasObenHinausgeht) {
    Emulator emulator(10, 4, 3);
    emulator.Schreibe("1\r\n2\r\n3\r\n4\r\n5\r\n6");
    EXPECT_EQ(Rueckblick(emulator), u"1|2|");
    // Only a line that leaves the top row of the main screen is kept. Margins 1;2 push out the 3;
    // with margins 2;3 the top row stays, and the alternate screen gives nothing.
    emulator.Schreibe("\x1B[1;2r\x1B[2;1H\n\x1B[2;3r\x1B[3;1H\n\x1B[r\x1B[?1049h\x1B[4;1H\n\n\x1B[?1049l");
    EXPECT_EQ(Rueckblick(emulator), u"1|2|3|");
    // 4 and 5 follow, but three lines are the limit, so 1 and 2 go: Verworfen is 2.
    emulator.Schreibe("\x1B[4;1H\n\n");
    EXPECT_EQ(Rueckblick(emulator), u"3|4|5|");
    EXPECT_EQ(emulator.Speicher().Verworfen(), 2);
    // Written in two parts because c is a hexadecimal digit and would belong to \x1B. A full reset
    // leaves the scrollback as long as it was.
    emulator.Schreibe("\x1B"
                      "c");
    EXPECT_EQ(emulator.Speicher().RueckblickLaenge(), 3);
    for (auto leere : {"\x1B[3J", "\x1B[?3J"}) {
        emulator.Schreibe("\x1B[4;1H\n");
        emulator.Schreibe(leere);
        EXPECT_EQ(emulator.Speicher().RueckblickLaenge(), 0);
    }
}

TEST(Emulator, GroesseFolgtDemCursor) {
    Emulator emulator(10, 4, 100);
    emulator.Schreibe("1\r\n2\r\n3\r\n4");
    // The cursor is on the 4, so the two upper lines move to the scrollback instead of the lower
    // ones being lost.
    emulator.SetzeGroesse(10, 2);
    EXPECT_EQ(Rueckblick(emulator) + Text(emulator), u"1|2|3|4");
    EXPECT_EQ(emulator.CursorZeile(), 1);
    // The extra row is filled from the scrollback: the 2 comes back and the cursor moves down with
    // its line.
    emulator.SetzeGroesse(10, 3);
    EXPECT_EQ(Rueckblick(emulator) + u"/" + Text(emulator), u"1|/2|3|4");
    EXPECT_EQ(emulator.CursorZeile(), 2);

    // In front of a full-screen program the shell's lines stay whole, too.
    emulator.Schreibe("\x1B[?1049h\x1B[1;1Hoben");
    emulator.SetzeGroesse(10, 2);
    EXPECT_EQ(Text(emulator), u"oben");
    // The stored cursor has moved with its line, so the $ lands behind the 4.
    emulator.Schreibe("\x1B[?1049l$");
    EXPECT_EQ(Rueckblick(emulator) + u"/" + Text(emulator), u"1|2|/3|4$");
}

TEST(Emulator, VerdecktesKommtMitDerBreiteWieder) {
    Emulator emulator(12, 3, 10);
    emulator.Schreibe("eins zwei dr\r\nab\xE6\xBC\xA2 cd\u0301 ef\r\ndrei vier fu");
    // Cells beyond column 3 are hidden, not lost. The wide character would start in the third
    // column and need a fourth, so only "ab" shows.
    emulator.SetzeGroesse(3, 3);
    EXPECT_EQ(Text(emulator), u"ein|ab|dre");
    emulator.Schreibe("\r\x1B[Ax\r\n\n"); // the second line is written anew, the first one scrolls out
    emulator.SetzeGroesse(7, 3);
    emulator.SetzeGroesse(12, 3);
    // Writing into the narrow line gave up its hidden rest, hence "xb"; the other two show theirs
    // again, even from the scrollback.
    EXPECT_EQ(Rueckblick(emulator) + Text(emulator), u"eins zwei dr|xb|drei vier fu");
}

/// A program may end in the middle of a full screen, of line drawing, of anything.
TEST(Emulator, NachEinemProgrammBleibtAllesLesbar) {
    Emulator emulator(10, 4, 10);
    emulator.Schreibe("1\r\n2\r\n3\x1B[?1049h\x1B[1;2r\x1B[HTUI\r\nx\x1B[?1002h\x1B[4h\x1B)0\x0E\x1B]0;");
    emulator.RaeumeAuf();
    // Were line drawing still on, this would read ─│.
    emulator.Schreibe("\r\nqx");
    EXPECT_EQ(Rueckblick(emulator) + Text(emulator), u"1|2|3|TUI|x|qx");
    EXPECT_EQ(emulator.Modi(), Betriebsarten());
}

/// Nothing that arrives takes long, takes much memory or breaks anything.
TEST(Emulator, BoesartigeEingabenSchadenNicht) {
    Emulator emulator(80, 24, 1000);
    for (const char* anfang : {"\x1B]0;", "\x1BP$q", "\x1B_", "\x1B[", "\x1B[?"})
        emulator.Schreibe(anfang + std::string(3'000'000, '7') + "\x1B\\");
    for (char ende = '@'; ende <= '~'; ende++)
        emulator.Schreibe("\x1B[99999999999;99999999999;99999999999" + std::string(1, ende) + "x\x1B[m");
    // The fixed seed gives the same input in each run, so a failure can be repeated.
    std::mt19937 zufall(1);
    // ESC and [ stand in it several times to come up more often, so that many sequences get beyond
    // their start.
    std::string alphabet =
        "\x1B\x1B\x1B[[[]P?;;:0123456789 !\"$#mhlrHJKLMPSTX@bu\a\t\r\n\x0E\\x漢\u0301\xC2\x9B";
    for (int i = 0; i < 300; i++) {
        std::string text(1000, 0);
        for (char& c : text)
            c = i % 3 ? alphabet[zufall() % alphabet.size()] : static_cast<char>(zufall());
        emulator.Schreibe(text);
        if (i % 10 == 0)
            emulator.SetzeGroesse(int(zufall() % 100), int(zufall() % 50));
        if (i % 7 == 0)
            emulator.RaeumeAuf();
        // Sizes of 0 may be among those set above, so this also demands that at least one column
        // and row remain.
        ASSERT_LT(emulator.CursorSpalte(), emulator.Spalten());
        ASSERT_LT(emulator.CursorZeile(), emulator.Zeilen());
    }
    // Ends whatever is still open, then resets, so that only "gut" is left.
    emulator.Schreibe("\x1B\\\x18\x1B"
                      "cgut");
    EXPECT_EQ(Text(emulator), u"gut");
}

} // namespace Tervan::Global::Terminal
