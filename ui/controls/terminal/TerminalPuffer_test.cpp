/*
 * Drives a buffer through a mirror fed by an emulator, and also directly under its lock. The
 * random test compares buffer and emulator line by line; the others settle how many reports a
 * change gives, which lines keep their number and which error comes out. A last test checks how a
 * color scheme turns terminal colors into RGB.
 */
#include "basis/fehler/Ausnahme.h"
#include "ui/controls/terminal/TerminalFarbschema.h"
#include "ui/controls/terminal/TerminalSpiegel.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {

using Global::Terminal::Emulator;

/// Whatever a program and the user do, the buffer shows what the emulator shows, also when its view has
/// changed the size first.
TEST(TerminalPuffer, ZeigtWasDerEmulatorZeigt) {
    Emulator emulator(20, 6, 40);
    auto puffer = Neu<TerminalPuffer>(20, 6, 40);
    TerminalSpiegel spiegel(emulator, puffer);
    std::mt19937 zufall(7);
    for (int runde = 0; runde < 3000; runde++) {
        switch (zufall() % 20) {
        case 0:
            spiegel.Schreibe(u"\x1B[?1049h");
            break;
        case 1:
            spiegel.Schreibe(u"\x1B[?1049l");
            break;
        case 2:
            spiegel.Schreibe(u"\x1B[3J");
            break;
        case 3:
        case 4: {
            // 2 to 31 columns and 1 to 12 rows; two columns are the least in which the wide
            // character written below fits.
            int spalten = 2 + int(zufall() % 30), zeilen = 1 + int(zufall() % 12);
            if (zufall() % 2) {
                TerminalPuffer::Zugriff zugriff(*puffer);
                puffer->SetzeGroesse(spalten, zeilen);
            }
            emulator.SetzeGroesse(spalten, zeilen);
            break;
        }
        default:
            // Mostly 0 to 3 pieces, one time in ten up to 59, which is more than the screen holds
            // and can push lines out of the 40 of the scrollback. They go past the mirror, so
            // nothing is transferred yet.
            for (int n = int(zufall() % (zufall() % 10 ? 4 : 60)); n > 0; n--)
                emulator.Schreibe(std::to_string(zufall()) + (zufall() % 2 ? "\r\n" : "漢\u0301 "));
        }
        if (zufall() % 3 == 0)
            continue;
        spiegel.Uebertrage();
        auto& vorbild = emulator.Speicher();
        ASSERT_EQ(puffer->RueckblickLaenge(), vorbild.RueckblickLaenge());
        ASSERT_EQ(puffer->Verworfen(), vorbild.Verworfen());
        ASSERT_EQ(puffer->CursorZeile(), emulator.CursorZeile());
        for (int i = 0; i < puffer->RueckblickLaenge(); i++)
            ASSERT_EQ(puffer->ZeileGesamt(i), vorbild.Rueckblick()[i]);
        for (int i = 0; i < emulator.Zeilen(); i++)
            ASSERT_FALSE(puffer->Bildschirmzeile(i)->GleicheAn(*vorbild.Schirm()[i]));
    }
}

TEST(TerminalPuffer, MeldetNurAenderungen) {
    Emulator emulator(10, 4, 10);
    auto puffer = Neu<TerminalPuffer>(10, 4, 10);
    TerminalSpiegel spiegel(emulator, puffer);
    int meldungen = 0;
    puffer->Geaendert += [&] { meldungen++; };
    spiegel.Schreibe(u"1\r\n2\r\n3\r\n4");
    EXPECT_EQ(meldungen, 1);
    spiegel.Uebertrage();
    // The emulator is written to, but the same 4 in the same cell and the same cursor leave
    // nothing to report.
    spiegel.Schreibe(u"\r4");
    EXPECT_EQ(meldungen, 1);

    // Lines that move up stay the same ones, without a change.
    Ref<TerminalZeile> dritte = puffer->Bildschirmzeile(2);
    int64_t stand = dritte->Stand;
    spiegel.Schreibe(u"\r\n5");
    EXPECT_EQ(meldungen, 2);
    EXPECT_EQ(puffer->Bildschirmzeile(1), dritte);
    EXPECT_EQ(dritte->Stand, stand);
    EXPECT_GT(puffer->Bildschirmzeile(3)->Stand, stand);

    spiegel.Schreibe(u"\x1B[?1049h\x1B[?1049l"); // too fast to be seen
    EXPECT_EQ(dritte->Stand, stand);
    // In two writes, each with its own transfer, the buffer does show the other screen, so the
    // line counts as changed on its return.
    spiegel.Schreibe(u"\x1B[?1049h");
    spiegel.Schreibe(u"\x1B[?1049l");
    EXPECT_GT(dritte->Stand, stand);
}

TEST(TerminalPuffer, ReichtFehlerSeinerHoererWeiter) {
    Emulator emulator(10, 4, 10);
    auto puffer = Neu<TerminalPuffer>(10, 4, 10);
    TerminalSpiegel spiegel(emulator, puffer);
    puffer->Geaendert += [] { throw InvalidOperationException(u"nein"); };
    // The handler runs as the transfer gives up the buffer's lock, so its error comes out of
    // Schreibe.
    EXPECT_THROW(spiegel.Schreibe(u"a"), InvalidOperationException);
    auto scheitere = [&] {
        TerminalPuffer::Zugriff zugriff(*puffer);
        puffer->SetzeGroesse(8, 4);
        // The size has changed, so the handler would throw while this exception unwinds the stack;
        // a second one leaving the destructor would end the process. The first must arrive.
        throw ArgumentException(u"erster");
    };
    EXPECT_THROW(scheitere(), ArgumentException);
}

TEST(TerminalPuffer, GehtAuchOhneEmulator) {
    auto puffer = Neu<TerminalPuffer>(6, 2, 3);
    int meldungen = 0;
    puffer->Geaendert += [&] { meldungen++; };
    {
        TerminalPuffer::Zugriff zugriff(*puffer);
        puffer->LeerHintergrund = TerminalFarbe::Palette(4);
        // The terminating null belongs to the array, so five lines are appended: three stay, two
        // are gone, and the limit of 1 below drops two more, which makes 4.
        for (char32_t c : U"abcd") {
            auto zeile = puffer->LeereZeile();
            zeile->Zellen[0].Zeichen = int32_t(c);
            puffer->HaengeAnRueckblick(zeile);
        }
        EXPECT_EQ(puffer->RueckblickLaenge(), 3);
        puffer->SetzeMaxRueckblick(1);
        EXPECT_EQ(puffer->Verworfen(), 4);

        Emulator emulator(6, 2, 0);
        emulator.Schreibe(u"a漢字b");
        TerminalZeile& zeile = *puffer->Bildschirmzeile(0);
        zeile.GleicheAn(*emulator.Speicher().Schirm()[0]);
        // 漢 lies in cells 1 and 2, 字 in 3 and 4. Clearing from 2 up to 4 touches half of each, so
        // both go whole and four blanks remain.
        zeile.LoescheGanze(2, 4, {});
        EXPECT_EQ(zeile.Text(), u"a    b") << "from the middle of one character to that of the next";
        zeile.LoescheGanze(5, 9, {});
        EXPECT_EQ(zeile.Text(0, 6, true), u"a");
        puffer->Markiere(zeile);
        EXPECT_EQ(zeile.Stand, puffer->Stand());

        puffer->SetzeCursor(9, -1);
        EXPECT_EQ(puffer->CursorSpalte(), 5);
        const int64_t stand = puffer->Stand();
        puffer->Setze(&Global::Terminal::Betriebsarten::CursorSichtbar, true);
        EXPECT_EQ(puffer->Stand(), stand);
        puffer->Setze(&Global::Terminal::Betriebsarten::CursorSichtbar, false);
        EXPECT_GT(puffer->Stand(), stand);
        puffer->WechsleBildschirm(true, true);
        EXPECT_EQ(puffer->Bildschirmzeile(1)->Zellen[0].Hintergrund, puffer->LeerHintergrund);
        puffer->WechsleBildschirm(false, true);
        EXPECT_EQ(puffer->Bildschirmzeile(0)->Text(0, 6, true), u"a");
        puffer->LoescheRueckblick();
        EXPECT_EQ(puffer->Verworfen(), 5);
    }
    EXPECT_EQ(meldungen, 1);
}

TEST(TerminalFarbschema, Farben) {
    auto& schema = *TerminalFarbschema::Dunkel();
    struct {
        TerminalFarbe farbe;
        bool hell;
        const char16_t* erwartet;
    } faelle[] = {
        {{}, true, u"#123"},
        {TerminalFarbe::Palette(1), false, u"#C50F1F"},
        {TerminalFarbe::Palette(1), true, u"#E74856"},
        {TerminalFarbe::Palette(9), true, u"#E74856"},
        {TerminalFarbe::Palette(16), false, u"#000000"},
        {TerminalFarbe::Palette(21), false, u"#0000FF"},
        {TerminalFarbe::Palette(196), false, u"#FF0000"},
        {TerminalFarbe::Palette(232), false, u"#080808"},
        {TerminalFarbe::Palette(255), false, u"#EEEEEE"},
        {TerminalFarbe::Direkt(1, 2, 3), true, u"#010203"},
    };
    // The color cube begins at 16: 21 is 16 + 5, full blue, and 196 is 16 + 5 * 36, full red.
    // Greys begin at 232 with 8 and rise by 10, so 255 is 8 + 230 = 238, or EE. Bright turns 1
    // into 9 and leaves direct colors alone.
    for (auto& f : faelle)
        EXPECT_EQ(schema.Von(f.farbe, *Media::Color::TryParse(u"#123"), f.hell),
                  *Media::Color::TryParse(f.erwartet));
}

} // namespace Tervan::UI::Controls
