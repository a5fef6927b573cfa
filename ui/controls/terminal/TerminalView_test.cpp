/*
 * Drives a terminal view in a probe window and checks pixels, sent bytes, selection and
 * scrollback. Text goes through the mirror into the emulator and the view's buffer; keys, mouse
 * and paste come back as bytes through `Senden`, which the fixture collects. The view reports its
 * size in cells during layout, and the fixture passes that on to the emulator. Positions are given
 * in cells and turned into points with the bounds that the automation text provider reports.
 */
#include "ui/controls/terminal/TerminalView.h"

#include "basis/text/Text.h"
#include "ui/controls/terminal/TerminalSpiegel.h"
#include "ui/core/Dispatcher.h"
#include "ui/core/automation/AutomationPeer.h"
#include "ui/hosts/Probefenster.h"

#include <gtest/gtest.h>

#include <thread>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using Eingabe::ModifierKeys;
using Eingabe::ZeigerTasten;
constexpr auto Strg = ModifierKeys::Control, Alt = ModifierKeys::Alt, Umschalt = ModifierKeys::Shift;

class TerminalViewTest : public testing::Test {
protected:
    // The handlers have to be attached before the first frames: layout reports the size then, and
    // without the handler the emulator would stay at 80 by 24 while the view has another size.
    TerminalViewTest() {
        ansicht->Senden += [this](std::string_view bytes) { gesendet += bytes; };
        ansicht->GroesseGeaendert += [this](int spalten, int zeilen) {
            emulator.SetzeGroesse(spalten, zeilen);
            spiegel.Uebertrage();
        };
        fenster->Bilder();
    }
    // Empties the collected bytes as well, so a check sees just what was sent since the one
    // before.
    std::string Gesendet() { return std::exchange(gesendet, ""); }
    // The middle of a cell, measured by the first character's bounds. With cells of 8 by 16,
    // column 2 in row 1 gives (20, 24). This holds while the view begins at the window's origin.
    Point Zelle(int spalte, int zeile) {
        auto r = Text()->GetCharacterBounds(0);
        return {(spalte + 0.5) * r.Width, (zeile + 0.5) * r.Height};
    }
    Automation::Provider::ITextProvider* Text() {
        auto& peer = Automation::Peers::UIElementAutomationPeer::CreatePeerForElement(*ansicht);
        return dynamic_cast<Automation::Provider::ITextProvider*>(
            peer.GetPattern(Automation::PatternInterface::Text));
    }
    void Ziehe(Point von, Point bis) {
        fenster->Druecke(von);
        fenster->Bewege(bis);
        fenster->Lasse(bis);
    }

    // The order of the members matters: the mirror takes the emulator and the view's buffer, and
    // the window takes the view, so those have to exist first.
    Ref<TerminalView> ansicht = Neu<TerminalView>();
    Global::Terminal::Emulator emulator{80, 24, 1000};
    TerminalSpiegel spiegel{emulator, Ref(&ansicht->Puffer())};
    Hosts::Probefenster fenster{ansicht, 500, 200};
    std::string gesendet;
};

} // namespace

TEST_F(TerminalViewTest, Bild) {
    // Fills rows 0 to 5: attributes, colours with wide and combining characters, a line of double
    // width, the two halves of a double height line, and a prompt that leaves the cursor in column
    // 2 of row 5.
    spiegel.Schreibe(
        u"\x1B[1;31mfett rot\x1B[0m normal \x1B[7mumgekehrt\x1B[0m \x1B[4munterstrichen\x1B[0m\r\n"
        u"\x1B[38;2;255;128;0;44m farbig\x1B[0m 日本語 e\u0301 \x1B[3mkursiv\x1B[0m \x1B(0lqqk\x1B(B\r\n"
        u"\x1B#6doppelt\r\n\x1B#3hoch\r\n\x1B#4hoch\r\n$ ");
    ansicht->Focus();
    auto farbe = [&](int spalte, int zeile) {
        const Point mitte = Zelle(spalte, zeile);
        return fenster->Farbe(int(mitte.X), int(mitte.Y));
    };
    auto& dunkel = *TerminalFarbschema::Dunkel();
    EXPECT_EQ(farbe(40, 0), dunkel.Hintergrund);
    // "fett rot" and " normal " take 8 columns each, so column 16 is the first reversed cell. One
    // pixel below the top is above its small letter, where the reversed background shows.
    EXPECT_EQ(fenster->Farbe(int(Zelle(16, 0).X), 1), dunkel.Vordergrund);
    EXPECT_EQ(farbe(0, 1), dunkel.Palette[4]);
    EXPECT_EQ(farbe(2, 5), dunkel.Cursor);
    fenster->BehalteBild(u"terminal_dunkel");

    ansicht->SetFarbschema(TerminalFarbschema::Hell());
    EXPECT_EQ(farbe(40, 0), TerminalFarbschema::Hell()->Hintergrund);
    EXPECT_EQ(farbe(2, 5), TerminalFarbschema::Hell()->Cursor);
    spiegel.Schreibe(u"\x1B[?5h"); // as programs flash instead of ringing
    EXPECT_EQ(farbe(40, 0), TerminalFarbschema::Hell()->Vordergrund);
    spiegel.Schreibe(u"\x1B[?5l");
    fenster->BehalteBild(u"terminal_hell");
}

/// Beside the data of a program, say.
TEST(TerminalViewVorDemStart, FolgtAnderenThreads) {
    auto ansicht = Neu<TerminalView>();
    auto dispatcher = Dispatcher::Erzeuge();
    Hosts::Probefenster fenster{ansicht, 300, 100};
    Global::Terminal::Emulator emulator{80, 24, 0};
    TerminalSpiegel spiegel{emulator, Ref(&ansicht->Puffer())};
    // The second text goes home first and so paints the same cell again, the one that pixel (2, 2)
    // lies in: red, then green.
    for (const auto& [text, farbe] : {std::pair(u"\x1B[41m ", 1), {u"\x1B[H\x1B[42m ", 2}}) {
        // The writing thread has ended before the dispatcher works here, so the result does not
        // hang on timing.
        std::thread([&, text = text] { spiegel.Schreibe(text); }).join();
        dispatcher->Abarbeiten();
        fenster->Bilder();
        EXPECT_EQ(fenster->Farbe(2, 2), TerminalFarbschema::Dunkel()->Palette[size_t(farbe)]);
    }
    dispatcher->Dispose();
}

TEST_F(TerminalViewTest, RahmenHabenKeineLuecken) {
    spiegel.Schreibe(u"│\r\n│\r\n│");
    const int x = int(Zelle(0, 0).X);
    const auto farbe = fenster->Farbe(x, 1);
    EXPECT_NE(farbe, TerminalFarbschema::Dunkel()->Hintergrund);
    // Runs from the top to the middle of the third row and so crosses two borders between rows,
    // where a gap would show the background.
    for (int y = 0; y < int(Zelle(0, 2).Y); y++)
        EXPECT_EQ(fenster->Farbe(x, y), farbe) << y;
}

/// Also where a cell doesn't end at a whole pixel.
TEST_F(TerminalViewTest, FarbigeZellenHabenKeineNaehte) {
    constexpr double Skalierung = 1.25;
    fenster->SetzeSkalierung(Skalierung);
    fenster->Bilder();
    // A field of 4 by 3 cells in one blue, made in turn from full blocks in the foreground colour
    // and spaces with a background. The cursor is hidden because it would cover a cell.
    spiegel.Schreibe(u"\x1B[?25l\x1B[34m███\x1B[44m \r\n\x1B[49m█\x1B[44m  \x1B[49m█\r\n\x1B[44m    ");
    const Point mitte = Zelle(0, 0);
    // The middle of cell (0, 0) is half a cell, so twice that is a whole one, and the scale turns
    // units into device pixels. A cell 8 wide gives 4 * 8 * 1.25 = 40 pixels across.
    for (int y = 0; y < int(3 * 2 * mitte.Y * Skalierung); y++)
        for (int x = 0; x < int(4 * 2 * mitte.X * Skalierung); x++)
            ASSERT_EQ(fenster->Farbe(x, y), TerminalFarbschema::Dunkel()->Palette[4]) << x << ", " << y;
}

TEST_F(TerminalViewTest, Tasten) {
    // Modifiers travel as 1 plus 1 for Shift, 2 for Alt and 4 for Control, so Control with Shift
    // is 6. With a modifier, Home keeps the `[` form even in the mode that turns it into `O`.
    // Control with Space is a zero byte, which needs the string constructor because a literal
    // would end there.
    struct {
        std::u16string_view modus;
        Key taste;
        ModifierKeys modifikatoren;
        std::string gesendet;
    } faelle[] = {
        {u"", Key::Up, {}, "\x1B[A"},
        {u"", Key::Up, Strg | Umschalt, "\x1B[1;6A"},
        {u"\x1B[?1h", Key::Up, {}, "\x1BOA"},
        {u"\x1B[?1h", Key::Home, Alt, "\x1B[1;3H"},
        {u"", Key::Delete, {}, "\x1B[3~"},
        {u"", Key::PageUp, Strg, "\x1B[5;5~"},
        {u"", Key::F1, {}, "\x1BOP"},
        {u"", Key::F4, Umschalt, "\x1B[1;2S"},
        {u"", Key::F12, {}, "\x1B[24~"},
        {u"", Key::F13, {}, ""},
        {u"", Key::Back, {}, "\x7F"},
        {u"", Key::Back, Strg, "\b"},
        {u"", Key::Tab, Umschalt | Alt, "\x1B[Z"},
        {u"", Key::Enter, Alt, "\x1B\r"},
        {u"", Key::C, Strg, "\x03"},
        {u"", Key::Space, Strg, std::string(1, 0)},
        {u"", Key::X, Alt, "\x1Bx"},
        {u"", Key::X, {}, "x"},
        {u"", Key::NumPad7, {}, "7"},
        {u"\x1B=", Key::NumPad7, {}, "\x1BOw"},
        {u"\x1B=", Key::Divide, {}, "\x1BOo"},
    };
    ansicht->Focus();
    for (auto& f : faelle) {
        // A full reset, so that no mode stays from the case before. The literal is in two parts
        // because c is a hex digit and would be read as part of the escape.
        spiegel.Schreibe(u"\x1B"
                         u"c");
        spiegel.Schreibe(f.modus);
        fenster->Taste(f.taste, f.modifikatoren);
        EXPECT_EQ(Gesendet(), f.gesendet) << int(f.taste);
    }
    fenster->Tippe(u"ä😀");
    EXPECT_EQ(Gesendet(), "ä😀");
}

TEST_F(TerminalViewTest, EinfuegenUndFokus) {
    ansicht->Focus();
    EXPECT_TRUE(fenster->Texteingabe().Aktiv) << "a click that closes a menu doesn't wait for a frame";
    // Line ends of either kind become one carriage return and the tab stays, while the other
    // control characters drop out. The d stands apart because it would extend the hex escape.
    ansicht->FuegeEin(u"ä\r\nb\nc\t\x03\x1B\x7F\x9B"
                      u"d"); // nothing that would end a command and begin another
    EXPECT_EQ(Gesendet(), "ä\rb\rc\td");
    spiegel.Schreibe(u"\x1B[?2004h\x1B[?1004h");
    // The end mark within the pasted text loses its ESC and arrives as plain characters, so the
    // one real end mark is the one that the view appends.
    fenster->Ablagetext = u"a\n\x1B[201~rm";
    fenster->Taste(Key::V, Strg);
    EXPECT_EQ(Gesendet(), "\x1B[200~a\r[201~rm\x1B[201~");
    fenster.Bindung().EingabeVerwaltung().Fokussiere(nullptr);
    EXPECT_EQ(Gesendet(), "\x1B[O");
}

TEST_F(TerminalViewTest, AuswahlUndZwischenablage) {
    // At 20 columns the first text wraps before "fünf", which puts 漢字 in row 2. The view must not
    // fit the size to the window again, or the wrap would move.
    emulator.SetzeGroesse(20, 6);
    ansicht->SetGroesseAnpassen(false);
    spiegel.Schreibe(u"eins zwei/drei vier fünf sechs\r\n漢字 ende  \r\nletzte");
    // Both ends belong to the selection: columns 5 to 8 are the four letters.
    Ziehe(Zelle(5, 0), Zelle(8, 0));
    EXPECT_EQ(ansicht->Auswahltext(), u"zwei");
    fenster->Taste(Key::C, Strg); // copies, and is no signal to the program
    EXPECT_EQ(fenster->Ablagetext, u"zwei");
    EXPECT_EQ(Gesendet(), "");
    EXPECT_EQ(ansicht->Auswahltext(), u"");

    // The first click selects nothing yet, the second takes the word, in which the slash counts as
    // a letter.
    fenster->Klicke(Zelle(6, 0));
    fenster->Klicke(Zelle(6, 0));
    EXPECT_EQ(ansicht->Auswahltext(), u"zwei/drei");
    fenster->Klicke(Zelle(6, 0)); // one line of text, though it takes two on the screen
    EXPECT_EQ(ansicht->Auswahltext(), u"eins zwei/drei vier fünf sechs");
    // Backwards, and from the right half of one wide character to the right half of another; both
    // are taken whole.
    Ziehe(Zelle(3, 2), Zelle(1, 2));
    EXPECT_EQ(ansicht->Auswahltext(), u"漢字");

    fenster->Druecke(Zelle(5, 0));
    fenster->Bewege(Zelle(8, 0));
    // Deactivation ends the drag, so the later move to row 2 must leave the selection as it was.
    fenster->Melde(Hosts::FensterAenderungsArt::Deaktiviert); // and the button is let go elsewhere
    fenster->Bewege(Zelle(8, 2));
    EXPECT_EQ(ansicht->Auswahltext(), u"zwei");
}

TEST_F(TerminalViewTest, StehtAuchInRechtslaeufigenFensternVonLinks) {
    ansicht->Focus();
    spiegel.Schreibe(u"alpha beta");
    ansicht->SetFlowDirection(FlowDirection::RightToLeft);
    fenster->Bilder();
    Ziehe(Zelle(0, 0), Zelle(4, 0));
    EXPECT_EQ(ansicht->Auswahltext(), u"alpha");
    // Ten letters fill columns 0 to 9, so the cursor stands in column 10, still counted from the
    // left.
    const Point cursor = Zelle(10, 0);
    EXPECT_EQ(fenster->Farbe(int(cursor.X), int(cursor.Y)), TerminalFarbschema::Dunkel()->Cursor);
}

TEST_F(TerminalViewTest, Maus) {
    // Mode 1006 writes button, column and row as numbers from 1, with M for a press and m for a
    // release; a move adds 32 to the button. The older form sends each value plus 32 as a byte:
    // column 3 is 35, `#`, and a release is button 3, also `#`. Mode 9 reports presses and no
    // releases.
    struct {
        std::u16string_view modus;
        std::string gesendet;
    } faelle[] = {
        {u"\x1B[?1000h\x1B[?1006h", "\x1B[<0;1;1M\x1B[<0;3;2m"},
        {u"\x1B[?1002h\x1B[?1006h", "\x1B[<0;1;1M\x1B[<32;3;2M\x1B[<0;3;2m"},
        {u"\x1B[?1000h", "\x1B[M !!\x1B[M##\""},
        {u"\x1B[?9h", "\x1B[M !!"},
    };
    for (auto& f : faelle) {
        spiegel.Schreibe(u"\x1B"
                         u"c");
        spiegel.Schreibe(f.modus);
        Ziehe(Zelle(0, 0), Zelle(2, 1));
        EXPECT_EQ(Gesendet(), f.gesendet);
        EXPECT_EQ(ansicht->Auswahltext(), u"");
    }
    // No button stays down for the program that is let go elsewhere, or with Shift.
    spiegel.Schreibe(u"\x1B[?1000h\x1B[?1006h");
    fenster->Druecke(Zelle(0, 0));
    fenster->Melde(Hosts::FensterAenderungsArt::Deaktiviert);
    EXPECT_EQ(Gesendet(), "\x1B[<0;1;1M\x1B[<0;1;1m");
    // The release has been sent on deactivation already. This one must add nothing, which the next
    // comparison shows by beginning with a new press.
    fenster->Lasse(Zelle(0, 0));
    fenster->Druecke(Zelle(0, 0));
    fenster->Gehalten = Umschalt;
    fenster->Lasse(Zelle(0, 0));
    fenster->Gehalten = {};
    EXPECT_EQ(Gesendet(), "\x1B[<0;1;1M\x1B[<4;1;1m");
    fenster->Druecke(Zelle(0, 0));
    fenster->Druecke(Zelle(0, 0), Eingabe::ZeigerTasten::Rechts);
    // The single call yields a release for both buttons that are down, 0 before 2.
    fenster->Lasse(Zelle(0, 0));
    EXPECT_EQ(Gesendet(), "\x1B[<0;1;1M\x1B[<2;1;1M\x1B[<0;1;1m\x1B[<2;1;1m");
    spiegel.Schreibe(u"\x1B[?1006l");

    // Far to the right each value is still one byte.
    fenster->SetzeGroesse({2000, 200});
    fenster->Bilder();
    spiegel.Schreibe(u"\x1B[?9h");
    // Column 150 is 151 counted from 1, and plus 32 that is 183, or B7. As UTF-8 it would take two
    // bytes.
    fenster->Klicke(Zelle(150, 0));
    EXPECT_EQ(Gesendet(), "\x1B[M \xB7!");
}

TEST_F(TerminalViewTest, Rueckblick) {
    for (int i = 0; i < 100; i++)
        spiegel.Schreibe(u"\r\nx");
    // A step of the wheel is three lines, so two steps give 6. Two new lines below then need 8 to
    // keep the same lines in view.
    fenster->Rolle(Zelle(0, 0), 2);
    EXPECT_EQ(ansicht->RueckblickVersatz(), 6);
    ansicht->BeiAusgabeNachUnten = false;
    spiegel.Schreibe(u"\r\nx\r\nx"); // the lines in view stay where they are
    EXPECT_EQ(ansicht->RueckblickVersatz(), 8);
    ansicht->BeiAusgabeNachUnten = true;
    spiegel.Schreibe(u"x");
    EXPECT_EQ(ansicht->RueckblickVersatz(), 0);

    // The alternate screen has no lines to scroll back to, so the wheel becomes arrow keys, three
    // for a step.
    spiegel.Schreibe(u"\x1B[?1049h");
    fenster->Rolle(Zelle(0, 0), -1);
    EXPECT_EQ(ansicht->RueckblickVersatz(), 0);
    EXPECT_EQ(Gesendet(), "\x1B[B\x1B[B\x1B[B");
}

TEST_F(TerminalViewTest, GroesseFolgtDemPlatz) {
    const auto zelle = Text()->GetCharacterBounds(0);
    // A column or row that fits only in part is not counted.
    EXPECT_EQ(emulator.Spalten(), int(500 / zelle.Width));
    EXPECT_EQ(emulator.Zeilen(), int(200 / zelle.Height));
    fenster->SetzeGroesse({10, 10});
    fenster->Bilder();
    // However small the window, two columns and one row remain, enough for one wide character.
    EXPECT_EQ(std::pair(emulator.Spalten(), emulator.Zeilen()), std::pair(2, 1));
}

TEST_F(TerminalViewTest, NeueGroesseUndIhreAntwort) {
    // Reads the 200 by 60 picture row by row after pending frames are done: index 450 is x 50, y
    // 2.
    const auto bild = [&] {
        fenster->Bilder();
        std::vector<Media::Color> farben;
        for (int i = 0; i < 200 * 60; i++)
            farben.push_back(fenster->Farbe(i % 200, i / 200));
        return farben;
    };
    ansicht->Focus();
    // The cursor ends on the second letter of "sechs" in the sixth row, which the smaller window
    // no longer has room for at that place.
    spiegel.Schreibe(u"\x1B[?1049heins\r\nzwei\r\ndrei\r\nvier\r\nfünf\r\nsechs\x1B[6;2H");
    fenster->Bilder();
    fenster->SetzeGroesse({200, 60});
    const auto gesehenes = bild();
    // On and off again ends in the same settings, so a picture drawn anew has to equal the one
    // seen after the resize.
    ansicht->SetUmgekehrt(true);
    ansicht->SetUmgekehrt(false);
    EXPECT_TRUE(gesehenes == bild()) << "the cursor has the letter that it stands on now";

    spiegel.Schreibe(u"\x1B[?1049l");
    for (int i = 0; i < 40; i++)
        spiegel.Schreibe(u"\r\nx");
    fenster->Bilder();
    ansicht->SetRueckblickVersatz(5);
    fenster->SetzeGroesse({180, 60});
    fenster->Bilder();
    EXPECT_EQ(ansicht->RueckblickVersatz(), 5);
    // Writes in the middle of the resize, as a program does that repaints on a new size. The
    // resize before it, without an answer, kept the offset of 5.
    ansicht->GroesseGeaendert += [&](int, int) { spiegel.Schreibe(u"neu"); };
    fenster->SetzeGroesse({160, 60});
    fenster->Bilder();
    EXPECT_EQ(ansicht->RueckblickVersatz(), 0) << "what the program answers is output like any other";
}

TEST_F(TerminalViewTest, WirdVorgelesen) {
    spiegel.Schreibe(u"a漢b  \r\n😀c");
    auto* text = Text();
    // Positions count UTF-16 units, without the blanks at a line's end: a is 0, 漢 1, b 2, the line
    // break 3, 😀 4 and 5, c 6. The selection from 4 with length 3 therefore ends at 7.
    text->Select(1, 1);
    EXPECT_EQ(ansicht->Auswahltext(), u"漢");
    EXPECT_EQ(std::pair(text->SelectionStart(), text->SelectionLength()), std::pair(1, 1));
    text->Select(4, 3);
    EXPECT_EQ(ansicht->Auswahltext(), u"😀c");
    EXPECT_EQ(text->CaretIndex(), 7);
    // b is the third character but stands in column 3, because 漢 takes two columns.
    EXPECT_EQ(text->GetCharacterBounds(2).X, 3 * text->GetCharacterBounds(0).Width);
}

} // namespace Tervan::UI::Controls
