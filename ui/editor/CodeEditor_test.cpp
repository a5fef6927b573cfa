/*
 * Drives a code editor in a test window with keys, typed text and pointer events, and compares
 * what comes out. Most tests write a state with Setze, act through the window and read the state
 * back with Stand, which marks caret and anchor in the text. Others look at stored pictures, at
 * what is read aloud or at rectangles of characters. Random input is held against a simple model
 * or against a fresh editor that is given the finished text. Layout follows with the next frame,
 * so geometry is asked for after Bilder has run, which Bei does by itself.
 */
#include "ui/editor/CodeEditor.h"

#include "basis/text/Text.h"
#include "global/sprachen/CodeSprachen.h"
#include "global/sprachen/SqlSprache.h"
#include "ui/controls/menues/ContextMenuService.h"
#include "ui/controls/menues/MenuItem.h"
#include "ui/controls/rollen/ScrollViewer.h"
#include "ui/core/Fensterwurzel.h"
#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/editor/Aufrufsuche.h"
#include "ui/hosts/Probefenster.h"
#include "ui/hosts/barriere/Barrierebaum.h"
#include "ui/themes/Farben.h"
#include "ui/themes/Fluent.h"

#include <gtest/gtest.h>

#include <random>

namespace Tervan::UI::Controls {
namespace {

using namespace Global::Sprachen;
using Eingabe::Key;
using Eingabe::ModifierKeys;
constexpr auto Strg = ModifierKeys::Control, Alt = ModifierKeys::Alt, Umschalt = ModifierKeys::Shift;

class CodeEditorTest : public testing::Test {
protected:
    CodeEditorTest() {
        // A frame runs on both sides of Focus, so each test starts with an editor that has been
        // laid out and has the keyboard.
        fenster->Bilder(1);
        editor->Focus();
        fenster->Bilder(1);
    }
    /// The text with "|" for the caret and "^" for the other end of a selection.
    void Setze(std::u16string_view stand) {
        std::u16string text(stand);
        size_t caret = text.find(u'|'), anker = text.find(u'^');
        // The text must hold a "|". Without "^" the selection is empty. Otherwise the later mark
        // was counted with the earlier one still in the text, so it moves back by one: "a^b|c" has
        // marks at 1 and 3, which become 1 and 2 in "abc".
        if (anker == text.npos)
            anker = caret;
        else
            (anker < caret ? caret : anker)--;
        std::erase_if(text, [](char16_t c) { return c == u'|' || c == u'^'; });
        editor->SetText(text);
        editor->Waehle(int32_t(anker), int32_t(caret), true);
    }
    // The reverse of Setze for the main selection. Further carets aren't marked and show only in
    // what they do to the text.
    std::string Stand() const {
        const auto& puffer = editor->Document().Puffer();
        std::u16string text = puffer.ToString();
        const bool vorn = puffer.Anker() < puffer.Caret();
        // The mark at the end goes in first, so the index of the start still holds for the second
        // one.
        text.insert(size_t(puffer.AuswahlEnde()), vorn ? u"|" : u"^");
        text.insert(size_t(puffer.AuswahlAnfang()), vorn ? u"^" : u"|");
        // With nothing selected both marks land in one place, as in "a|^b", and the anchor is
        // taken out again, which leaves "a|b".
        if (!puffer.HatAuswahl())
            text.erase(text.find(u'^'), 1);
        return NachUtf8(text);
    }
    void Druecke(Key taste, ModifierKeys modifikatoren = ModifierKeys::None) {
        fenster->Taste(taste, modifikatoren);
    }
    // Gives a point just inside the left edge of a character, so a click there puts the caret
    // before it. The frame before it brings the layout up to date with the last change.
    Point Bei(int32_t zeile, int32_t spalte) {
        fenster->Bilder(1);
        const Rect r = editor->ZeichenRechteck(editor->Document().Index({zeile, spalte}));
        return {r.X + 1, r.Y + r.Height / 2};
    }

    // Has to stand before the window, which is built from it. Members are set up in the order of
    // declaration.
    const Ref<CodeEditor> editor = Neu<CodeEditor>();
    Hosts::Probefenster fenster{editor, 600, 320};
};

// Mixes a doc comment, a tab before a comment, a block comment over two lines, escaped quotes and
// an emoji of two UTF-16 units. Bild addresses it by line and column, so an inserted line shifts
// what that test points at.
constexpr std::u16string_view Beispiel = uR"(using System;

namespace Beispiel {
    /// <summary>Grüsst.</summary>
    public sealed class Gruss {
        private const int Anzahl = 0x10;	// so oft
        /* noch
           nicht */ string text = "Hallo \"Welt\" 😀";

        public void Sage(string name) {
            for (int i = 0; i < Anzahl; i++)
                Console.WriteLine($"{text}, {name}!");
        }
    }
}
)";

} // namespace

TEST_F(CodeEditorTest, Bild) {
    editor->SetLanguage(CodeSprachen::NachName(u"csharp"));
    editor->SetText(Beispiel);
    editor->Waehle(editor->Document().Index({5, 8}), editor->Document().Index({6, 12}), true);
    fenster->BehalteBild(u"editor_hell");
    const int32_t klammer = editor->Document().Index({9, 39});
    editor->Waehle(klammer, klammer, true);
    editor->SetTheme(&Themes::Fluent::Dunkel());
    // Looked up after the theme has changed, so it is the dark window colour. The pixel near the
    // lower right corner is checked against it below.
    editor->SetBackground(editor->TryFindResource(Themes::Farben::FensterHintergrund).value_or(nullptr));
    fenster->BehalteBild(u"editor_dunkel");
    EXPECT_LT(fenster->Farbe(580, 300).R, 128);
}

TEST_F(CodeEditorTest, Tasten) {
    // Each case is a state, the keys pressed and the state expected. In the second, Enter between
    // two tabs gives the new line the one tab in front of the caret and drops the one behind it.
    // In the sixth, the selection ends at the start of the line with d, so Tab leaves that line
    // alone.
    struct {
        std::u16string_view vorher;
        std::vector<std::pair<Key, ModifierKeys>> tasten;
        std::string_view nachher;
    } faelle[] = {
        {u"\t\t|x", {{Key::Enter, {}}}, "\t\t\n\t\t|x"},
        {u"\t|\tx", {{Key::Enter, {}}}, "\t\n\t|x"},
        {u"|\t\tx", {{Key::Enter, {}}}, "\n|\t\tx"},
        {u"\t\t|x", {{Key::Home, {}}}, "|\t\tx"},
        {u"\t\t|x", {{Key::Home, {}}, {Key::Home, {}}}, "\t\t|x"},
        {u"a^b\nc\n|d", {{Key::Tab, {}}}, "^\tab\n\tc|\nd"},
        {u"| \tx", {{Key::Tab, Umschalt}}, "|\tx"},
        {u"a\nb|c\nd", {{Key::Up, Alt}}, "b|c\na\nd"},
        {u"|a\nb", {{Key::Up, Alt}}, "|a\nb"},
        {u"a\n^b\nc|\nd", {{Key::Down, Alt}}, "a\nd\n^b\nc|"},
        {u"a^b|c", {{Key::D, Strg}}, "ab^b|c"},
        {u"x\na|b\n", {{Key::D, Strg}}, "x\nab\na|b\n"},
        {u"eins zwei|", {{Key::Back, Strg}}, "eins |"},
        {u"|abc", {{Key::Right, Umschalt}, {Key::Delete, {}}, {Key::Z, Strg}}, "^a|bc"},
        {u"a|b\ncd", {{Key::X, Strg}, {Key::V, Strg}}, "ab\n|cd"},
        {u"lang\n\nlan|g", {{Key::Up, {}}, {Key::Up, {}}}, "lan|g\n\nlang"},
        {u"a|b", {{Key::End, Strg | Umschalt}}, "a^b|"},
        {u"a|b", {{Key::K, Strg}, {Key::LeftCtrl, Strg}, {Key::C, Strg}}, "a|b"},
    };
    for (auto& f : faelle) {
        Setze(f.vorher);
        for (auto [taste, modifikatoren] : f.tasten)
            Druecke(taste, modifikatoren);
        EXPECT_EQ(Stand(), f.nachher) << NachUtf8(f.vorher);
    }
}

/// Who listens hears what others see beside the line, and white space that is a word of its own.
TEST_F(CodeEditorTest, SagtWasManSieht) {
    // Puts a full stop behind each message, so the final string shows their number and order as
    // well as their words.
    struct Zuhoerer final : Automation::IAutomationsBeobachter {
        void Geaendert(const Visual&, Automation::Anlass) override {}
        void NimmMeldung(UIElement&, std::u16string_view text, Automation::AutomationLiveSetting) override {
            Gehoert += text;
            Gehoert += u'.';
        }
        std::u16string Gehoert;
    } zuhoerer;
    auto* wurzel = Fensterwurzel::Von(*editor);
    wurzel->Beobachter = &zuhoerer;
    // Has to be paired with the call for -1 below. The observer is taken out there as well, since
    // it is a local that the window outlives.
    Automation::AutomationBeobachtung::Zaehle(1);
    Setze(u"|\t  x\ny");
    editor->SetLineMarkers({{1, CodeMarkenArt::Haltepunkt}});
    Druecke(Key::Right, Strg);
    Druecke(Key::Right, Strg);
    Druecke(Key::Down);
    Automation::AutomationBeobachtung::Zaehle(-1);
    wurzel->Beobachter = nullptr;
    EXPECT_EQ(zuhoerer.Gehoert, u"1 Tabulator 2 Leerzeichen.Haltepunkt.");
}

// Letters typed in one go are undone together, but moving the caret between them starts a new
// step, so the second Ctrl+Z takes back only the b.
TEST_F(CodeEditorTest, TippenUndRueckgaengig) {
    fenster->Tippe(u"ab");
    Druecke(Key::Z, Strg);
    EXPECT_EQ(Stand(), "|");
    fenster->Tippe(u"a");
    Druecke(Key::Left);
    Druecke(Key::Right);
    fenster->Tippe(u"b");
    Druecke(Key::Z, Strg);
    EXPECT_EQ(Stand(), "a|");

    Setze(u"|😀b");
    Druecke(Key::Insert);
    // In overwrite mode x replaces the emoji with both of its units, y replaces the b, and z is
    // added since the text ends there.
    fenster->Tippe(u"xyz");
    EXPECT_EQ(Stand(), "xyz|");
    editor->SetIsReadOnly(true);
    fenster->Tippe(u"x");
    Druecke(Key::Back);
    EXPECT_EQ(Stand(), "xyz|");
}

TEST_F(CodeEditorTest, Kommentare) {
    Setze(u"    ^a\n\n        b|");
    Druecke(Key::OemQuestion, Strg);
    EXPECT_EQ(Stand(), "    ^a\n\n        b|"); // no language
    editor->SetLanguage(SqlSprache::Gemeinsame(SqlDialekt::TSql));
    Druecke(Key::OemQuestion, Strg);
    // The signs go to the smallest indent of the lines that have text, here column 4 and not 8,
    // and the empty line gets none. The same key then takes them away again.
    EXPECT_EQ(Stand(), "^    --a\n\n    --    b|");
    Druecke(Key::OemQuestion, Strg);
    EXPECT_EQ(Stand(), "^    a\n\n        b|");
    Setze(u"  ab|c");
    // The chord works on the line with the caret, which keeps its place between b and c while the
    // text before it grows and shrinks.
    Druecke(Key::K, Strg);
    Druecke(Key::C, Strg);
    EXPECT_EQ(Stand(), "  --ab|c");
    Druecke(Key::K, Strg);
    Druecke(Key::U, Strg);
    EXPECT_EQ(Stand(), "  ab|c");
}

namespace {

/// An editor in its simplest form: whatever it does, it does to the whole text.
struct Modell {
    std::u16string text;
    // Equal values mean that nothing is selected. The anchor may lie before or behind the caret,
    // so Von and Bis put the two in order.
    size_t anker = 0, caret = 0;

    size_t Von() const { return std::min(anker, caret); }
    size_t Bis() const { return std::max(anker, caret); }
    void Gehe(size_t ziel, bool erweitert) {
        caret = ziel;
        if (!erweitert)
            anker = ziel;
    }
    // Both ends are still the old ones after the replacement, so Von() gives the start of what was
    // put in. The caret ends behind it with nothing selected.
    void Ersetze(std::u16string_view neu) {
        text.replace(Von(), Bis() - Von(), neu);
        Gehe(Von() + neu.size(), false);
    }
    // A line end is "\r\n" in this model and counts as one step. In "a\r\nb" this goes from 3 to
    // 1, and Rechts from 1 to 3. A lone "\r" or "\n" would break both.
    size_t Links(size_t ort) const { return ort == 0 ? 0 : ort - (text[ort - 1] == u'\n' ? 2 : 1); }
    size_t Rechts(size_t ort) const { return ort == text.size() ? ort : ort + (text[ort] == u'\r' ? 2 : 1); }
    // If no line end is found, npos plus 1 wraps around to 0, which is the start of the first
    // line.
    size_t Zeilenanfang(size_t ort) const { return ort == 0 ? 0 : text.rfind(u'\n', ort - 1) + 1; }
    // In the last line the search gives npos, and the minimum turns it into the end of the text.
    size_t Zeilenende(size_t ort) const { return std::min(text.find(u'\r', ort), text.size()); }
    // Copies the indent of the line, but no more of it than lies before the selection. With tabs
    // around the caret, as in "\t|\tx", the result is "\t\r\n\t|x": one tab is copied and the one
    // behind the caret is swallowed.
    void Enter() {
        const size_t anfang = Zeilenanfang(Von());
        size_t einzug = anfang, bis = Bis();
        while (einzug < Von() && (text[einzug] == u'\t' || text[einzug] == u' '))
            einzug++;
        // Blanks behind the selection go too, but not if it ends where the line starts: there
        // Enter pushes the line down with its indent, as the editor does.
        while (bis > anfang && bis < text.size() && (text[bis] == u'\t' || text[bis] == u' '))
            bis++;
        const auto neu = u"\r\n" + text.substr(anfang, einzug - anfang);
        const size_t von = Von();
        // The selection is stretched over the swallowed blanks, so Ersetze removes them together
        // with what was selected.
        anker = von, caret = bis;
        Ersetze(neu);
    }
    // Knows just the keys that the random test sends. Whatever isn't listed acts as Enter, so a
    // key added to that test needs a case here.
    void Taste(Key taste, bool umschalt) {
        switch (taste) {
        case Key::Left:
            return Gehe(anker != caret && !umschalt ? Von() : Links(caret), umschalt);
        case Key::Right:
            return Gehe(anker != caret && !umschalt ? Bis() : Rechts(caret), umschalt);
        case Key::End:
            return Gehe(Zeilenende(caret), umschalt);
        case Key::Back:
            // With nothing selected, one step is selected first and then removed. At the start of
            // the text the step is empty, and so nothing happens.
            if (anker == caret)
                anker = Links(caret);
            return Ersetze(u"");
        case Key::Delete:
            if (anker == caret)
                anker = Rechts(caret);
            return Ersetze(u"");
        default:
            return Enter();
        }
    }
};

} // namespace

/// Random keys do what they do to the simple editor, and what is seen in the end is what a fresh editor
/// shows of the same text.
TEST_F(CodeEditorTest, ZufaelligeTasten) {
    // Quotes, comment signs and brackets are among them, so a single key can change how the lines
    // after it are coloured.
    constexpr std::u16string_view Zeichen = u"ab1 \t{}()\"'/*/*+;äx";
    // Otherwise Enter could take a suggestion, which the model knows nothing of.
    editor->SetIsCompletionOnTyping(false);
    constexpr Key Tasten[] = {Key::Left, Key::Right, Key::End, Key::Back, Key::Delete, Key::Enter};
    for (unsigned lauf = 0; lauf < 6; lauf++) {
        // The number of the run is the seed, and failures print it with the step, so a failing run
        // can be repeated exactly.
        std::mt19937 zufall(lauf);
        editor->SetLanguage(CodeSprachen::NachName(lauf % 2 ? u"csharp" : u"sql"));
        std::u16string anfang;
        // Line ends become "\r\n", as the model expects. Units from 0xD800 to 0xDFFF are left out,
        // since the model steps by single units and would stop inside a pair.
        for (char16_t c : Beispiel)
            if (c == u'\n')
                anfang += u"\r\n";
            else if ((c & 0xF800) != 0xD800)
                anfang += c;
        editor->SetText(anfang);
        Modell modell{anfang};
        for (int i = 0; i < 300; i++) {
            if (zufall() % 2) {
                const char16_t c = Zeichen[zufall() % Zeichen.size()];
                fenster->Tippe({&c, 1});
                modell.Ersetze({&c, 1});
            } else {
                const Key taste = Tasten[zufall() % std::size(Tasten)];
                // Relies on the order of the key values to pick out the caret keys. Shift must not
                // go with Back or Delete: in the editor the first does nothing and the second
                // cuts, while the model ignores Shift there.
                const bool umschalt = taste <= Key::Right && taste >= Key::End && zufall() % 3 == 0;
                Druecke(taste, umschalt ? Umschalt : ModifierKeys::None);
                modell.Taste(taste, umschalt);
            }
            if (zufall() % 20 == 0) {
                modell.Gehe(zufall() % modell.text.size(), false);
                // The jump may hit the gap between "\r" and "\n", where the model has no place for
                // a caret, so both ends step back in front of the pair.
                if (modell.caret > 0 && modell.text[modell.caret - 1] == u'\r')
                    modell.caret = --modell.anker;
                editor->Waehle(int32_t(modell.anker), int32_t(modell.caret), true);
            }
            // Compared after each step and with ASSERT, since everything after the first
            // difference would only follow from it.
            ASSERT_EQ(NachUtf8(editor->Text()), NachUtf8(modell.text)) << lauf << " " << i;
            ASSERT_EQ(editor->CaretIndex(), int32_t(modell.caret)) << lauf << " " << i;
            if (i % 10 == 0) { // there an input method shows its words
                fenster->Bilder(1);
                const Rect ort = editor->ZeichenRechteck(editor->CaretIndex());
                // The input method is told a strip two wide around the left edge of the caret's
                // character, which takes a frame to be up to date.
                ASSERT_EQ(fenster->Texteingabe().Caret, Rect(ort.X - 1, ort.Y, 2, ort.Height))
                    << lauf << " " << i;
            }
        }
        // Gets the finished text in one go. If the editor that was changed key by key shows
        // anything else, it has kept something stale.
        auto frisch = Neu<CodeEditor>();
        Hosts::Probefenster anderes(frisch, 600, 320);
        frisch->SetLanguage(editor->Language());
        frisch->SetText(editor->Text());
        anderes->Bilder(1);
        frisch->Focus();
        const int32_t anker = editor->Document().Puffer().Anker(), caret = editor->CaretIndex();
        // Both get the same scroll position and the same selection, so that only the text and its
        // colours can make a difference.
        for (auto& e : {editor, frisch}) {
            e->Waehle(0, 0, true); // scrolls to the start
            e->Waehle(anker, caret, false);
        }
        ASSERT_EQ(fenster->Gesehen(), anderes->Gesehen()) << lauf;

        // Undo gives false when no step is left. Setting the text isn't one of them, so the loop
        // ends at the text the run began with, and Redo leads back to the final one.
        while (editor->Undo()) {
        }
        EXPECT_EQ(NachUtf8(editor->Text()), NachUtf8(anfang)) << lauf;
        while (editor->Redo()) {
        }
        EXPECT_EQ(NachUtf8(editor->Text()), NachUtf8(modell.text)) << lauf;
    }
}

/// What is put off while somebody types in a very long line, or in a long text with folds, is made up for in
/// a pause.
TEST_F(CodeEditorTest, LangeZeilenUndTexte) {
    std::mt19937 zufall(7);
    editor->SetIsCompletionOnTyping(false);
    std::u16string zeile, sql;
    // One line of at least 40,000 units, and below it a text of at least 210,000 with a fold every
    // three lines. The caret at 25 stands inside the long line in the first text.
    while (zeile.size() < 40'000)
        zeile += u"var x = f(1, \"text\") /* so */ + y; ";
    while (sql.size() < 210'000)
        sql += u"BEGIN\n  SELECT 1\nEND\n";
    for (auto& [sprache, text] : {std::pair(u"javascript", u"a\n" + zeile + u"\nlet b"), {u"sql", sql}}) {
        editor->SetLanguage(CodeSprachen::NachName(sprache));
        editor->SetText(text);
        editor->Waehle(25, 25, true);
        fenster->Bilder(1);
        // About a third of the steps delete. A fifth of the others move right and the rest type
        // one of seven characters, some of which open a string or a comment. Enter follows after
        // steps 19, 39 and 59.
        for (int i = 0; i < 60; i++) {
            if (zufall() % 3 == 0)
                Druecke(zufall() % 2 ? Key::Back : Key::Delete);
            else if (zufall() % 5 == 0)
                Druecke(Key::Right);
            else
                fenster->Tippe(std::u16string(1, u"x\"/*( \t"[zufall() % 7]));
            if (i % 20 == 19)
                Druecke(Key::Enter);
        }
        // These frames without input are the pause in which the editor catches up. The comparison
        // with the fresh one would come too early without them.
        fenster->Bilder(60);
        auto frisch = Neu<CodeEditor>();
        Hosts::Probefenster anderes(frisch, 600, 320);
        frisch->SetLanguage(editor->Language());
        frisch->SetText(editor->Text());
        anderes->Bilder(1);
        frisch->Focus();
        for (auto& e : {editor, frisch}) {
            e->Waehle(0, 0, true);
            e->Waehle(10, 12, false); // the caret doesn't blink
        }
        // The new selection may put off work again, so both windows get the same pause before they
        // are compared.
        anderes->Bilder(60), fenster->Bilder(60);
        ASSERT_EQ(fenster->Gesehen(), anderes->Gesehen());
    }
}

TEST_F(CodeEditorTest, Maus) {
    Setze(u"|eins zwei\n\tdrei\nvier");
    // Three clicks on one spot count up: the first sets the caret, the second takes the word, and
    // the third takes the line with its break, so that the caret ends at the start of the next
    // line.
    fenster->Klicke(Bei(1, 2));
    EXPECT_EQ(Stand(), "eins zwei\n\td|rei\nvier");
    fenster->Klicke(Bei(1, 2));
    EXPECT_EQ(Stand(), "eins zwei\n\t^drei|\nvier");
    fenster->Klicke(Bei(1, 2));
    EXPECT_EQ(Stand(), "eins zwei\n^\tdrei\n|vier");
    // Both points are taken before the button goes down, since asking for a point runs a frame.
    const Point von = Bei(0, 5), bis = Bei(2, 2);
    fenster->Druecke(von);
    fenster->Bewege(bis);
    fenster->Lasse(bis);
    EXPECT_EQ(Stand(), "eins ^zwei\n\tdrei\nvi|er");
    // A click left of the text, at 5 from the edge, selects the whole line at once.
    fenster->Klicke({5, Bei(1, 0).Y}); // beside the text
    EXPECT_EQ(Stand(), "eins zwei\n^\tdrei\n|vier");
}

/// A caret stands in the nearest gap, but a word is what the pointer lies on.
TEST_F(CodeEditorTest, DerDoppelklickTrifftDenBuchstaben) {
    for (const std::u16string_view zeile : {u"|f(ab) + 1", u"|f(ab) + 日"}) { // the second one has to be set
        Setze(zeile);
        // Character 3 is the b, and the point lies just inside its right edge. The nearest gap is
        // therefore 4, behind the word, while the character under the pointer still belongs to it.
        const double y = Bei(0, 3).Y, rechts = editor->ZeichenRechteck(3).Right() - 1;
        fenster->Klicke({rechts, y});
        EXPECT_EQ(editor->CaretIndex(), 4);
        fenster->Druecke({rechts, y});
        // The first eight characters are the two marks and "f(ab) ", so the check is the same for
        // both texts.
        EXPECT_EQ(Stand().substr(0, 8), "f(^ab|) ");
        // Dragging after a double click goes by words. To the left of the start it takes in f as a
        // whole, and the anchor jumps to the far end of ab so that ab stays selected.
        fenster->Bewege({editor->ZeichenRechteck(0).Right() - 1, y});
        EXPECT_EQ(Stand().substr(0, 8), "|f(ab^) ");
        fenster->Lasse({rechts, y});
        // Time moves on, so the first click of the next round isn't taken for another one of this
        // series.
        fenster->Bild(fenster->Zeit() + 1000);
    }
}

/// A menu is about what is selected, if it opens there, or else about where it opens.
TEST_F(CodeEditorTest, DieRechteTasteSetztDasCaretNebenDerAuswahl) {
    const Ref<ContextMenu> menue = Neu<ContextMenu>();
    menue->Items().Add(Neu<MenuItem>());
    ContextMenuService::SetContextMenu(*editor, menue);
    // Closes the menu again before it returns, so a later call can't mistake a menu left open for
    // one that its own click has opened.
    auto oeffnet = [&](Point ort) {
        fenster->Klicke(ort, Eingabe::ZeigerTasten::Rechts);
        const bool offen = menue->IsOpen();
        menue->SetIsOpen(false);
        return offen;
    };
    auto klicke = [&](int32_t spalte) {
        EXPECT_TRUE(oeffnet(Bei(0, spalte)));
        return Stand();
    };
    // Characters 2 to 6 are selected. A click on 2 or 6 leaves that as it is, but character 7 lies
    // just outside, so the caret goes there.
    Setze(u"ei^ns zw|ei drei\nvier");
    EXPECT_EQ(klicke(2), "ei^ns zw|ei drei\nvier");
    EXPECT_EQ(klicke(6), "ei^ns zw|ei drei\nvier");
    EXPECT_EQ(klicke(7), "eins zw|ei drei\nvier");
    editor->Select(0, 2);
    editor->AddSelection(5, 7);
    // Character 6 lies in the second selection, and that is enough to keep both. Stand marks just
    // the main one. Character 3 lies in neither, so both go.
    EXPECT_EQ(klicke(6), "^ei|ns zwei drei\nvier");
    EXPECT_TRUE(editor->Mehrere());
    EXPECT_EQ(klicke(3), "ein|s zwei drei\nvier");
    EXPECT_FALSE(editor->Mehrere());
    // Makes a column one character wide from column 3 over both lines. Character 3 is inside it
    // and keeps it, character 4 ends it.
    Druecke(Key::Down, Alt | Umschalt);
    Druecke(Key::Right, Alt | Umschalt);
    klicke(3);
    EXPECT_TRUE(editor->ColumnSelection());
    klicke(4);
    EXPECT_FALSE(editor->ColumnSelection());

    // Beside a line, its last character counts, and a number is about the line.
    const double rechts = 400, nummern = Bei(0, 0).X - 30, hoehe = Bei(1, 0).Y - Bei(0, 0).Y;
    // Zeile counts line heights down from the first line, so 12 lies below the text. There the
    // last character counts, and as it is selected, the selection stays. In the third case the
    // selection ends at the start of the empty line, which holds nothing selected, so the caret
    // goes there.
    const struct {
        const char16_t* Text;
        double X, Zeile;
        std::string_view Nachher;
    } faelle[] = {
        {u"eins ^zwei|\n\ndrei", rechts, 0, "eins ^zwei|\n\ndrei"},
        {u"eins ^zwei|\n\ndrei", rechts, 1, "eins zwei\n|\ndrei"},
        {u"^eins\n|\ndrei", rechts, 1, "eins\n|\ndrei"},
        {u"^eins\nzwei|", rechts, 12, "^eins\nzwei|"},
        {u"^eins\nzwei\n|drei", nummern, 1, "^eins\nzwei\n|drei"},
        {u"^eins\nzwei\n|drei", nummern, 2, "eins\nzwei\n|drei"},
    };
    for (const auto& [text, x, zeile, nachher] : faelle) {
        Setze(text);
        EXPECT_TRUE(oeffnet({x, Bei(0, 0).Y + zeile * hoehe}));
        EXPECT_EQ(Stand(), nachher);
    }

    // It isn't about what lies beside the text.
    editor->SetText(std::u16string(500, u'\n'));
    editor->OpenFindBar(false);
    fenster->Bilder();
    EXPECT_TRUE(oeffnet(fenster->Mitte(*fenster.Fokus()))) << "one pastes there, too";
    // One point lies at the top in the area of the find bar but outside its field, the other at
    // the right edge of the window. Neither may open the menu or move the caret.
    EXPECT_FALSE(oeffnet({100, 12}));
    EXPECT_FALSE(oeffnet({594, 200}));
    EXPECT_EQ(editor->CaretIndex(), 0);
    EXPECT_TRUE(oeffnet({10, 200})) << "the line numbers belong to it";
    EXPECT_GT(editor->CaretIndex(), 0);
}

TEST_F(CodeEditorTest, DerZeigerSagtWoManSchreibt) {
    editor->SetText(std::u16string(500, u'\n'));
    fenster->Bilder();
    // The text comes up twice, so the pointer has to change back as well after it was over the
    // line numbers.
    const std::pair<double, Eingabe::CursorArt> faelle[] = {{100, Eingabe::CursorArt::IBeam},
                                                            {5, Eingabe::CursorArt::Arrow},
                                                            {100, Eingabe::CursorArt::IBeam},
                                                            {594, Eingabe::CursorArt::Arrow}};
    for (const auto& [x, art] : faelle) {
        fenster->Bewege({x, 100});
        EXPECT_EQ(fenster->Cursor(), &Eingabe::Cursor::Von(art)) << x;
    }
}

TEST_F(CodeEditorTest, Klammern) {
    editor->SetLanguage(CodeSprachen::NachName(u"csharp"));
    using Paar = std::pair<int32_t, int32_t>;
    // The caret stands between the two brackets, which match at 1 and 2. The one in the string
    // doesn't count.
    Setze(u"f(|) + \")\"");
    EXPECT_EQ(editor->MatchingBrackets(), Paar(1, 2));
    // The brackets at 3, in the string, and at 9, in the comment, are passed over, and the one at
    // 11 closes the call.
    Setze(u"f(\")\"\n// )\n)|");
    EXPECT_EQ(editor->MatchingBrackets(), Paar(1, 11));
    // An opening bracket and a closing one of another kind are no pair.
    Setze(u"f(|]");
    EXPECT_EQ(editor->MatchingBrackets(), std::nullopt);
    // The partner exists, but 2001 line breaks lie in between, and the search gives up before
    // that.
    Setze(u"{|" + std::u16string(2001, u'\n') + u"}");
    EXPECT_EQ(editor->MatchingBrackets(), std::nullopt);
}

TEST_F(CodeEditorTest, Faltung) {
    editor->SetLanguage(SqlSprache::Gemeinsame(SqlDialekt::TSql));
    Setze(u"BEGIN\n  SELECT 1|\nEND\nGO");
    // Two strokes of Ctrl+M fold the block that holds the caret. The caret would be hidden in it,
    // so it moves to the line that stays visible.
    Druecke(Key::M, Strg);
    Druecke(Key::M, Strg);
    EXPECT_EQ(Stand(), "|BEGIN\n  SELECT 1\nEND\nGO");
    fenster->BehalteBild(u"editor_faltung");
    // Down counts the fold as one row and lands on GO. Left from there would end in the hidden END
    // and goes behind BEGIN instead.
    Druecke(Key::Down);
    EXPECT_EQ(Stand(), "BEGIN\n  SELECT 1\nEND\n|GO");
    Druecke(Key::Left);
    EXPECT_EQ(Stand(), "BEGIN|\n  SELECT 1\nEND\nGO");
    // Character 8 is the S of SELECT in the folded part. What is hidden has an empty rectangle.
    EXPECT_TRUE(editor->ZeichenRechteck(8).IsEmpty());
    editor->Select(8, 0); // opens it
    EXPECT_FALSE(editor->ZeichenRechteck(8).IsEmpty());
    // The next text may have no folds at all.
    Setze(u"\nBEGIN\n  SELECT 1|\nEND\nGO");
    editor->ToggleAllFolds();
    editor->SetLanguage(nullptr);
    editor->SetText(u"a\nb\nc\nd");
    EXPECT_FALSE(editor->ZeichenRechteck(4).IsEmpty());
}

/// In long texts, what can be folded isn't read anew with every key.
TEST(CodeFaltung, EineZeileWenigerWeitDarunterAendertNichts) {
    auto dokument = Neu<CodeDokument>(std::u16string(20, u'\n'));
    CodeFaltung faltung;
    faltung.Uebernimm(*dokument, nullptr, {{0, 2}, {4, 9}});
    faltung.FalteAlle();
    faltung.Folge({{{15, -1}}}, 1);
    EXPECT_TRUE(faltung.IstGefaltet(0));
    EXPECT_EQ(faltung.Verborgen().Reihen(20), 13);
    // Two lines fewer inside the second range make it end at 7. It then hides three lines, the
    // first still two, and 18 minus 5 is 13 again.
    faltung.Folge({{{8, -2}}}, 2); // the end of the second
    EXPECT_EQ(faltung.Verborgen().Reihen(18), 13);
}

TEST_F(CodeEditorTest, GefaltetesWandertAlsGanzes) {
    editor->SetLanguage(SqlSprache::Gemeinsame(SqlDialekt::TSql));
    Setze(u"SELECT 0\nBEGIN\n  SELECT 1|\nEND\nGO");
    using enum CodeMarkenArt;
    editor->SetLineMarkers({{0, Haltepunkt}, {1, Haltepunkt}});
    // The markers keep the order in which they were set, so the first is that of SELECT 0 and the
    // second that of BEGIN, wherever the lines go.
    auto marken = [&] { return std::pair(editor->LineMarkers()[0].Zeile, editor->LineMarkers()[1].Zeile); };
    Druecke(Key::M, Strg);
    Druecke(Key::M, Strg);
    // The three folded lines move above SELECT 0 together, so its marker goes from 0 to 3 and that
    // of BEGIN from 1 to 0. The fold goes along, and character 8 stays hidden. Undo puts the
    // markers back, too.
    Druecke(Key::Up, ModifierKeys::Alt);
    EXPECT_EQ(Stand(), "|BEGIN\n  SELECT 1\nEND\nSELECT 0\nGO");
    EXPECT_TRUE(editor->ZeichenRechteck(8).IsEmpty());
    EXPECT_EQ(marken(), std::pair(3, 0));
    Druecke(Key::Z, Strg);
    EXPECT_EQ(marken(), std::pair(0, 1));
    // Now the single line moves down, past the whole fold and not just past one line, which gives
    // the same result from the other side.
    editor->Select(0, 0);
    Druecke(Key::Down, ModifierKeys::Alt);
    EXPECT_EQ(Stand(), "BEGIN\n  SELECT 1\nEND\n|SELECT 0\nGO");
    EXPECT_EQ(marken(), std::pair(3, 0));
    // The six characters are BEGIN with its line break. The other marker moves up from 3 to 2.
    editor->Select(0, 6); // the first line goes, and its mark
    Druecke(Key::Delete);
    ASSERT_EQ(editor->LineMarkers().size(), 1u);
    EXPECT_EQ(editor->LineMarkers()[0].Zeile, 2);
}

TEST_F(CodeEditorTest, DieSuchleisteVerdecktKeinenTreffer) {
    std::u16string text;
    // The blanks push the hits well to the right, where the bar would cover them if the text
    // didn't give way.
    for (int i = 0; i < 60; i++)
        text += std::u16string(50, u' ') + u"hier\n";
    editor->SetText(text);
    Druecke(Key::F, Strg);
    fenster->Tippe(u"hier");
    fenster->Bilder();
    fenster->BehalteBild(u"editor_suchleiste");
    const auto& leiste = *editor->GetTemplateChild<UIElement>(u"PART_Suchleiste");
    // The lower edge of the bar: its middle plus half its height. A hit must lie wholly between it
    // and the lower edge of the window.
    const double unten = fenster->Mitte(leiste).Y + leiste.Lage().Height / 2;
    // One step more than there are hits, so the way from the last back to the first is checked as
    // well.
    for (int i = 0; i < 61; i++) {
        const Rect treffer = editor->ZeichenRechteck(editor->Document().Puffer().AuswahlAnfang());
        ASSERT_TRUE(treffer.Y >= unten && treffer.Bottom() <= 320) << i << " " << treffer.Y;
        Druecke(Key::F3);
        fenster->Bilder();
    }
}

/// Whatever one does in the text, the find bar searches where it was told to, and says what is so.
TEST_F(CodeEditorTest, DieSuchleisteFolgtDemText) {
    editor->SetText(u"alt\nalt\nalt\nalt\n");
    // Starts at 4 and is eight long. As it spans several lines, it becomes the range to search and
    // not the term, so two of the four hits count.
    editor->Select(4, 8); // the second and third line
    Druecke(Key::F, Strg);
    fenster->Tippe(u"alt");
    EXPECT_NE(fenster->Vorgelesen().find("1 von 2"), std::string::npos);
    // From within the text, F3 still goes by the range of the bar and reaches the second hit in
    // it.
    editor->Focus();
    Druecke(Key::F3);
    EXPECT_NE(fenster->Vorgelesen().find("2 von 2"), std::string::npos);
    Druecke(Key::H, Strg); // the range stays
    Druecke(Key::Tab);
    fenster->Tippe(u"neu");
    // Replaces within the range alone, so the first and the last line keep their word.
    Druecke(Key::A, ModifierKeys::Alt);
    EXPECT_EQ(editor->Text(), u"alt\nneu\nneu\nalt\n");
}

/// Up and down keep their column only among themselves.
TEST_F(CodeEditorTest, NachEinemSprungGehtEsGeradeHinunter) {
    Setze(u"lange Zei|le\nlange Zeile\nlange Zeile");
    Druecke(Key::Down);
    // Index 12 is the start of the second line, after eleven characters and a break. Setting the
    // caret drops the remembered column 9, so Down goes to column 0 of the third line.
    editor->SetCaretIndex(12);
    Druecke(Key::Down);
    EXPECT_EQ(Stand(), "lange Zeile\nlange Zeile\n|lange Zeile");
}

TEST_F(CodeEditorTest, EineAuswahlWaechstWaehrendDerZeigerRuht) {
    editor->SetText(std::u16string(500, u'\n'));
    fenster->Bilder();
    fenster->Druecke({100, 100});
    // The pointer stops below the window, which is 320 high. From then on no event comes, and the
    // selection has to grow with the frames.
    fenster->Bewege({100, 340});
    const int32_t vorher = editor->SelectionLength();
    for (int i = 0; i < 10; i++)
        fenster->Bild(fenster->Zeit() + 60);
    // A line is a single break here, so ten frames that scroll by at least one line each add at
    // least ten characters. After the button is let go, a frame adds nothing.
    EXPECT_GE(editor->SelectionLength(), vorher + 10);
    fenster->Lasse({100, 340});
    const int32_t nachher = editor->SelectionLength();
    fenster->Bild(fenster->Zeit() + 60);
    EXPECT_EQ(editor->SelectionLength(), nachher);
}

TEST_F(CodeEditorTest, DieSucheBeginntWoManStandAuchWennDavorErsetztWurde) {
    Setze(u"xxx xxx\r\nab\r\n|ab\r\nab");
    Druecke(Key::H, Strg);
    fenster->Tippe(u"xxx");
    // Replaces both xxx by nothing, which makes the text before the caret six characters shorter.
    // The new search has to start from the shifted place, or it would miss the ab that follows the
    // old caret.
    Druecke(Key::A, Alt);
    Druecke(Key::A, Strg);
    fenster->Tippe(u"ab");
    EXPECT_EQ(Stand(), " \r\nab\r\n^ab|\r\nab");
}

TEST_F(CodeEditorTest, DieSucheNachAusdrueckenFindetWasGewaehltIst) {
    Setze(u"f(a); ^f(a[0]|];");
    Druecke(Key::F, Strg);
    // Five steps with Tab lead to the switch for regular expressions, and Space turns it on.
    for (int i = 0; i < 5; i++)
        Druecke(Key::Tab);
    Druecke(Key::Space); // ".*"
    Druecke(Key::Escape);
    // Selects the same text as before. Read as an expression, "f(a[0]" would have a group that
    // isn't closed, yet one hit is found: what comes from a selection stands for itself.
    editor->Select(6, 6);
    Druecke(Key::F, Strg);
    EXPECT_NE(fenster->Vorgelesen().find("1 von 1"), std::string::npos);
    EXPECT_EQ(Stand(), "f(a); ^f(a[0]|];");
}

TEST_F(CodeEditorTest, WerDieSucheMitDerMausUmschaltetTipptWeiter) {
    Setze(u"|ab a.b axb");
    Druecke(Key::F, Strg);
    fenster->Tippe(u"a.");
    for (int i = 0; i < 5; i++)
        Druecke(Key::Tab);
    const Ref<UIElement> schalter = fenster.Fokus(); // ".*"
    // After a click on the switch the keyboard is back in the field, so the b goes behind "a."
    // there and not into the text. As an expression "a.b" passes over "ab " and finds the first
    // hit at 3.
    fenster->Klicke(*schalter);
    Druecke(Key::End);
    fenster->Tippe(u"b");
    EXPECT_EQ(Stand(), "ab ^a.b| axb");

    Druecke(Key::H, Strg);
    Druecke(Key::Tab);
    fenster->Tippe(u"x");
    // Two clicks leave the switch as it was, and y still lands behind x in the replacement field.
    // The term came from the selected a.b and stands for itself, so axb isn't replaced.
    for (int i = 0; i < 2; i++)
        fenster->Klicke(*schalter);
    fenster->Tippe(u"y");
    Druecke(Key::A, Alt);
    EXPECT_EQ(NachUtf8(editor->Text()), "ab xy axb");
}

TEST_F(CodeEditorTest, DasRadRolltAuchBeimZiehen) {
    editor->SetText(std::u16string(500, u'\n'));
    fenster->Bilder();
    fenster->Druecke({100, 100});
    fenster->Bewege({100, 200});
    const int32_t vorher = editor->SelectionLength();
    // The pointer stays in place while the text moves under it, and the selection must follow.
    // Four steps of the wheel have to bring at least eight lines, each of one character.
    fenster->Rolle({100, 200}, -4);
    fenster->Bild(fenster->Zeit() + 60);
    fenster->Bild(fenster->Zeit() + 60);
    EXPECT_GE(editor->SelectionLength(), vorher + 8);
    fenster->Lasse({100, 200});
}

TEST_F(CodeEditorTest, MehrereCarets) {
    Setze(u"ab|c abc abc");
    // Together with the main caret at 2 there is now one behind each b, and Back removes all
    // three.
    editor->AddSelection(6, 6);
    editor->AddSelection(10, 10);
    fenster->BehalteBild(u"editor_carets");
    Druecke(Key::Back);
    EXPECT_EQ(Stand(), "a|c ac ac");
    fenster->Tippe(u"😀-");
    EXPECT_EQ(Stand(), "a😀-|c a😀-c a😀-c");
    // Three steps cover Back and the two characters typed after it, and each step changes the text
    // at all carets at once.
    Druecke(Key::Z, Strg);
    Druecke(Key::Z, Strg);
    Druecke(Key::Z, Strg);
    EXPECT_EQ(Stand(), "ab|c abc abc") << "the next letter replaces nothing";

    Setze(u"a|aaa");
    editor->Select(0, 2);
    // Hits don't overlap, so "aaaa" holds "aa" twice, at 0 and 2. Copying them gives one line for
    // each.
    EXPECT_EQ(editor->SelectAllOccurrences(), 2);
    Druecke(Key::C, Strg);
    EXPECT_EQ(fenster->Ablagetext, u"aa\naa");
    // As many lines as there are carets are dealt out one by one, so x and y stand in different
    // places and neither caret gets both.
    fenster->Ablagetext = u"x\ny\n"; // a line for each
    Druecke(Key::V, Strg);
    EXPECT_EQ(Stand(), "x|y");
    Druecke(Key::C, Strg); // nothing is selected
    EXPECT_EQ(fenster->Ablagetext, u"x\ny\n");

    Setze(u"ein|s zwei eins");
    // The first call selects the word at the caret, the second adds the next one like it, and the
    // third finds no more.
    EXPECT_TRUE(editor->SelectNextOccurrence());
    EXPECT_TRUE(editor->SelectNextOccurrence());
    EXPECT_FALSE(editor->SelectNextOccurrence());
    // Stretches the first word over the blank behind it, while the second can't grow at the end of
    // the text. Delete then leaves "zwei ", with the main caret where the last hit was.
    Druecke(Key::Right, Umschalt);
    Druecke(Key::Delete);
    EXPECT_EQ(Stand(), "zwei |");
    // Drops the further carets, which have fallen together with none of the text by now, so the
    // next character is typed once.
    Druecke(Key::Escape);
    fenster->Tippe(u"!");
    EXPECT_EQ(Stand(), "zwei !|");

    Setze(u"ein|s zwei");
    // The two selections that grow from these carets would be the same word, so they become one
    // and the character is typed once.
    editor->AddSelection(1, 1);
    EXPECT_TRUE(editor->SelectNextOccurrence()); // both are in the same word
    fenster->Tippe(u"!");
    EXPECT_EQ(Stand(), "!| zwei");

    Setze(u"^--|--"); // hits that overlap what is selected are none
    EXPECT_TRUE(editor->SelectNextOccurrence());
    EXPECT_FALSE(editor->SelectNextOccurrence());
    // With characters 1 to 2 selected, the hits at 0 and 2 would overlap them, so the selection
    // itself remains the only one.
    Setze(u"a^aa|a");
    EXPECT_EQ(editor->SelectAllOccurrences(), 1);

    Setze(u"a\nb|c\nd");
    editor->AddSelection(0, 0);
    Druecke(Key::Up, Alt); // means lines, not carets
    EXPECT_EQ(Stand(), "b|c\na\nd");

    Setze(u"ab\nx😀\n|c");
    // Going down from column 2, the second caret would split the emoji and moves in front of it.
    // The main caret is in the last line and stays where it is.
    editor->AddSelection(2, 2);
    Druecke(Key::Down); // into the middle of a character
    fenster->Tippe(u"!");
    EXPECT_EQ(NachUtf8(editor->Text()), "ab\nx!😀\n!c");

    Setze(u"a|b\nab ab");
    fenster->Gehalten = Strg | Alt;
    // The main caret stays in the first line, and of the clicked ones only that at column 4 is
    // left, so Delete removes one b in each line.
    for (int32_t spalte : {1, 4, 1}) // the second click on a caret takes it away
        fenster->Klicke(Bei(1, spalte));
    fenster->Gehalten = ModifierKeys::None;
    Druecke(Key::Delete);
    EXPECT_EQ(Stand(), "a|\nab a");
}

/// What a menu calls takes what is seen as selected.
TEST_F(CodeEditorTest, AblageOhneTasten) {
    Setze(u"a|bc\ndef\nghi");
    // Makes a column one character wide over the first two lines. Cut takes b and e, and Paste
    // puts them back into their lines rather than as one block.
    Druecke(Key::Down, Alt | Umschalt);
    Druecke(Key::Right, Alt | Umschalt);
    editor->Cut();
    EXPECT_EQ(NachUtf8(editor->Text()), "ac\ndf\nghi");
    editor->Paste();
    EXPECT_EQ(NachUtf8(editor->Text()), "abc\ndef\nghi");
    Setze(u"^a|bc\ndef");
    // Two separate selections go the same way: a and d are cut and come back at their own carets.
    editor->AddSelection(4, 5);
    editor->Cut();
    EXPECT_EQ(NachUtf8(editor->Text()), "bc\nef");
    editor->Paste();
    EXPECT_EQ(NachUtf8(editor->Text()), "abc\ndef");
    Setze(u"a\n|");
    // With nothing to copy the call fails and leaves the clipboard as the last cut filled it.
    EXPECT_FALSE(editor->Copy()); // an empty line
    EXPECT_EQ(fenster->Ablagetext, u"a\nd");
}

TEST_F(CodeEditorTest, Spaltenauswahl) {
    auto druecke = [&](Key taste, int mal) {
        for (int i = 0; i < mal; i++)
            Druecke(taste, Alt | Umschalt);
    };
    Setze(u"eins|\nzw\n\tdrei\nvier");
    // The column lies at 4. The second line has just two characters and is filled up with two
    // blanks, and in the third the tab reaches up to column 4, so the x goes right behind it.
    druecke(Key::Down, 3);
    fenster->Tippe(u"x");
    EXPECT_EQ(Stand(), "einsx\nzw  x\n\txdrei\nvierx|");
    // Back takes the x but not the blanks that were put in. They go with the undo of the typing.
    Druecke(Key::Back);
    EXPECT_EQ(Stand(), "eins\nzw  \n\tdrei\nvier|");
    Druecke(Key::Z, Strg);
    Druecke(Key::Z, Strg);
    EXPECT_EQ(NachUtf8(editor->Text()), "eins\nzw\n\tdrei\nvier");

    Setze(u"a|bcd\nefgh\nijkl");
    druecke(Key::Down, 1);
    druecke(Key::Right, 2);
    fenster->BehalteBild(u"editor_spalten");
    // Columns 1 to 3 over two lines. Cutting and pasting go line by line, so the text is the same
    // again afterwards.
    EXPECT_EQ(editor->SelectedText(), u"bc\nfg");
    Druecke(Key::X, Strg);
    EXPECT_EQ(NachUtf8(editor->Text()), "ad\neh\nijkl");
    Druecke(Key::V, Strg);
    EXPECT_EQ(NachUtf8(editor->Text()), "abcd\nefgh\nijkl");
    // After the paste the column is empty and stands at 3, so one step left takes in c and g.
    druecke(Key::Left, 1);
    EXPECT_EQ(editor->SelectedText(), u"c\ng");
    editor->ReplaceSelection(u"C\nG");
    EXPECT_EQ(NachUtf8(editor->Text()), "abCd\nefGh\nijkl");
    fenster->Gehalten = Alt;
    // Dragged with Alt from the upper right to the lower left corner, which selects the same
    // columns as the other way round.
    fenster->Druecke(Bei(0, 3));
    fenster->Bewege(Bei(2, 1));
    fenster->Lasse(Bei(2, 1));
    fenster->Gehalten = ModifierKeys::None;
    EXPECT_EQ(editor->SelectedText(), u"bC\nfG\njk");
    // The text gets shorter behind the editor's back.
    editor->Document().Ersetze(0, 9, u"", AenderungsArt::Ersetzen);
    // The text is now "\nijkl", two lines where the column covered three. Typing has to cope with
    // that and must not add a line.
    fenster->Tippe(u"x");
    EXPECT_EQ(editor->Document().Zeilenzahl(), 2);

    Setze(u"|😀x\n😀y");
    druecke(Key::Right, 1); // into the middle of a character
    druecke(Key::Down, 1);
    fenster->Tippe(u"a");
    // These are the UTF-8 bytes of U+FFFD, the character that takes the place of a broken
    // surrogate pair.
    EXPECT_EQ(NachUtf8(editor->Text()).find("\xEF\xBF\xBD"), std::string::npos);
}

TEST_F(CodeEditorTest, Suchleiste) {
    Setze(u"Wert = ^Wert|2;\nwert(Wert_3);\nWert");
    Druecke(Key::F, Strg);
    EXPECT_TRUE(editor->IsFindBarOpen());
    // The hits are counted without regard to case, so there are five. The one selected before is
    // the second, and it stays selected while the term is typed again.
    fenster->Tippe(u"wert"); // in place of "Wert"
    EXPECT_EQ(Stand(), "Wert = ^Wert|2;\nwert(Wert_3);\nWert");
    fenster->BehalteBild(u"editor_suche");
    editor->SetTheme(&Themes::Fluent::Dunkel());
    editor->SetBackground(editor->TryFindResource(Themes::Farben::FensterHintergrund).value_or(nullptr));
    fenster->BehalteBild(u"editor_suche_dunkel");
    EXPECT_NE(fenster->Vorgelesen().find("2 von 5"), std::string::npos);
    // The first step back leads to the first hit, and the next goes around to the last.
    Druecke(Key::Enter, Umschalt);
    Druecke(Key::F3, Umschalt);
    EXPECT_EQ(Stand(), "Wert = Wert2;\nwert(Wert_3);\n^Wert|");
    Druecke(Key::Escape);
    EXPECT_FALSE(editor->IsFindBarOpen());
    // F3 works with the bar closed, too, on the term last searched for, and goes around from the
    // last hit to the first.
    Druecke(Key::F3);
    EXPECT_EQ(Stand(), "^Wert| = Wert2;\nwert(Wert_3);\nWert");

    Druecke(Key::H, Strg);
    Druecke(Key::Tab);
    fenster->Tippe(u"Zahl");
    Druecke(Key::A, Alt);
    EXPECT_EQ(Stand(), "|Zahl = Zahl2;\nZahl(Zahl_3);\nZahl");
    const auto zeigt = [&](std::string_view text) {
        return fenster->Vorgelesen().find(text) != std::string::npos;
    };
    EXPECT_TRUE(zeigt("Alle ersetzen: 5"));
    // One step takes back all five replacements, and the message about them goes away since it is
    // no longer true.
    editor->Undo();
    EXPECT_FALSE(zeigt("Alle ersetzen: 5"));
    EXPECT_EQ(NachUtf8(editor->Text()), "Wert = Wert2;\nwert(Wert_3);\nWert");
    Druecke(Key::Tab);
    Druecke(Key::Enter, Umschalt); // backwards to the last one
    // The first stroke replaces the last hit and goes around to the first. The second replaces
    // that one and selects the hit in Wert2. Each is an undo step of its own.
    for (Key taste : {Key::R, Key::R})
        Druecke(taste, Alt);
    EXPECT_EQ(Stand(), "Zahl = ^Wert|2;\nwert(Wert_3);\nZahl");
    editor->Undo();
    editor->Undo();
    // Several lines are where to search, not what.
    editor->Select(7, 15);
    Druecke(Key::F, Strg);
    // The range runs from 7 to 22, and the word in Wert_3 from 19 to 23, so it sticks out and only
    // two hits are left. The groups swap places: "Wert" becomes "rt" and "W".
    EXPECT_EQ(editor->ReplaceAll(u"(w)e(rt)", u"$2$1", {.Regex = true}), 2);
    EXPECT_EQ(NachUtf8(editor->Text()), "Wert = rtW2;\nrtw(Wert_3);\nWert");
    // An expression that can't be read finds nothing and leaves the text alone.
    EXPECT_EQ(editor->ReplaceAll(u"(", u"", {.Regex = true}), 0);
    Druecke(Key::F, Strg);
    Druecke(Key::Tab, Umschalt);
    EXPECT_TRUE(editor->IsFocused()) << "the bar itself takes no letters";
    const auto ort = editor->GetTemplateChild<UIElement>(u"PART_Suchleiste")->LokalZuWurzel();
    // Three in from the corner lies the bar itself and none of its fields.
    fenster->Klicke(Point{ort.OffsetX + 3, ort.OffsetY + 3});
    EXPECT_FALSE(editor->IsFocused()) << "what is typed now isn't meant for the text";
}

TEST_F(CodeEditorTest, GeheZuZeile) {
    // That makes 120 empty lines, so the index of the caret is also the number of its line,
    // counted from 0.
    editor->SetText(std::u16string(119, u'\n'));
    Druecke(Key::G, Strg);
    EXPECT_NE(fenster->Vorgelesen().find("Zeile (1–120)"), std::string::npos);
    struct {
        std::u16string_view eingabe;
        int32_t zeile;
    } faelle[] = {{u" 42 ", 41}, {u"0", 0}, {u"99999", 119}, {u"-5", 0}};
    for (auto& f : faelle) {
        Druecke(Key::G, Strg);
        fenster->Tippe(f.eingabe);
        Druecke(Key::Enter);
        EXPECT_EQ(editor->CaretIndex(), f.zeile);
        EXPECT_TRUE(editor->IsFocused());
    }
    Druecke(Key::G, Strg);
    // No whole number, so Enter does nothing and the keyboard stays in the field until Escape
    // gives it back to the text.
    fenster->Tippe(u"4.5");
    Druecke(Key::Enter);
    EXPECT_FALSE(editor->IsFocused());
    fenster->BehalteBild(u"editor_sprung");
    Druecke(Key::Escape);
    EXPECT_TRUE(editor->IsFocused());
}

TEST_F(CodeEditorTest, Diagnosen) {
    Setze(u"|ein text mit fehlern");
    using enum CodeSchwere;
    const CodeDiagnose alle[] = {
        {9, 99, Warnung, u"w"}, {4, 4, Hinweis, u"h"}, {4, 4, Fehler, u"f"}, {-3, 2, Hinweis, u"vorn"}};
    editor->SetDiagnostics(alle);
    // The list is sorted by start. The range from -3 to -1 lies before the text and is cut down to
    // an empty one at 0.
    EXPECT_EQ(editor->Diagnostics().front(), (CodeDiagnose{0, 0, Hinweis, u"vorn"}));
    // The end doesn't belong to a range: 4 plus 4 is 8, and the next one begins at 9.
    EXPECT_TRUE(editor->GetDiagnosticsAt(8).empty());
    fenster->BehalteBild(u"editor_diagnosen");
    // The empty range at 0 is where the caret already stands, so the next one is at 4. Of the two
    // there, the error is told before the hint.
    Druecke(Key::F8);
    EXPECT_EQ(Stand(), "ein ^text| mit fehlern");
    EXPECT_NE(fenster->Vorgelesen().find("f|h"), std::string::npos) << fenster->Vorgelesen();
    Druecke(Key::G, Strg);
    EXPECT_EQ(fenster->Vorgelesen().find("f|h"), std::string::npos) << "it goes with the keyboard";
    Druecke(Key::Escape);
    fenster->Barriere()->Aktiviere();
    // Drops the earlier events, so what is collected below comes from this one key.
    fenster->Barriereereignisse.clear();
    Druecke(Key::F8, Umschalt);
    EXPECT_EQ(Stand(), "|ein text mit fehlern");
    fenster->Bilder();
    std::u16string gesagt;
    for (const auto& ereignis : fenster->Barriereereignisse)
        if (ereignis.Art == Hosts::BarriereEreignisArt::Meldung)
            gesagt += ereignis.Text + u'|';
    EXPECT_EQ(gesagt, u"Zeile 1: ein text mit fehlern|vorn|");
    fenster->Tippe(u"x");
    // The character typed at 0 shifts the range from 4 to 5. The hint comes before the error here,
    // since both start at the same place and keep the order they were given in.
    EXPECT_EQ(editor->Diagnostics()[1], (CodeDiagnose{5, 4, Hinweis, u"h"}));
}

/// After any change, diagnostics stand where the rules put them one by one.
TEST(Diagnoseliste, FolgtDemText) {
    // A change names its place, how much goes and how much comes, while ranges are start and
    // length. Inserting at 10 doesn't stretch a range that ends there, but it pushes an empty one
    // at 10. When 4 to 8 becomes one character, the range from 6 to 12 takes that one in and runs
    // from 4 to 9.
    struct {
        CodeAenderung aenderung;
        std::pair<int32_t, int32_t> vorher, nachher;
    } faelle[] = {
        {{10, 0, 1, 0, 0}, {12, 2}, {13, 2}}, {{10, 0, 1, 0, 0}, {3, 4}, {3, 4}},
        {{10, 0, 1, 0, 0}, {3, 7}, {3, 7}},   {{10, 0, 1, 0, 0}, {10, 0}, {11, 0}},
        {{4, 4, 1, 0, 0}, {6, 6}, {4, 5}},    {{4, 4, 1, 0, 0}, {5, 2}, {4, 1}},
    };
    for (auto& f : faelle) {
        Diagnoseliste liste;
        const CodeDiagnose eine{f.vorher.first, f.vorher.second, CodeSchwere::Fehler, u""};
        liste.Setze({&eine, 1}, 100);
        liste.Folge(CodeStellen(f.aenderung));
        EXPECT_EQ(std::pair(liste.Alle()[0].Anfang, liste.Alle()[0].Laenge), f.nachher);
    }
}

/// Of dots under a long line, only those are drawn that are seen.
TEST_F(CodeEditorTest, LangeHinweise) {
    const CodeDiagnose ganz{0, 100'000, CodeSchwere::Hinweis, u"h"};
    editor->SetText(std::u16string(100'000, u'a'));
    editor->SetDiagnostics({&ganz, 1});
    // The middle of the line, so both of its ends lie far outside the window.
    editor->SetCaretIndex(50'000);
    fenster->Bilder(1);
    Media::DrawingContext zeichnung;
    editor->Zeichne(zeichnung);
    const size_t befehle = zeichnung.Close()->Commands().size();
    // A window 600 wide holds about 200 dots if one comes every three. The bounds, 160 and 400,
    // leave room for what else is drawn, while dots for the whole line would go far beyond them.
    EXPECT_TRUE(befehle > 600 / 3 - 40 && befehle < 400) << befehle;
}

TEST_F(CodeEditorTest, Uebersicht) {
    std::u16string text(Beispiel);
    while (text.size() < 20'000)
        text += Beispiel;
    editor->SetLanguage(CodeSprachen::NachName(u"csharp"));
    editor->SetText(text);
    editor->SetShowMinimap(true);
    const CodeDiagnose fehler{7000, 3, CodeSchwere::Fehler, u"f"};
    editor->SetDiagnostics({&fehler, 1});
    Druecke(Key::F, Strg);
    fenster->Tippe(u"Sage");
    fenster->BehalteBild(u"editor_uebersicht");
    Druecke(Key::Escape);
    // The line under the pointer comes to the middle.
    fenster->Klicke({560, 100});
    const int32_t mitte = 100 / 2;
    const Rect ort = editor->ZeichenRechteck(editor->Document().Anfang(mitte));
    EXPECT_NEAR(ort.Y, 160, 20);
    // Who vanishes under the pointer isn't held any more.
    fenster->Druecke({560, 100});
    editor->SetShowMinimap(false);
    fenster->Bilder(1);
    editor->SetShowMinimap(true);
    fenster->Bilder(1);
    const Rect vorher = editor->ZeichenRechteck(0);
    fenster->Bewege({560, 10});
    EXPECT_EQ(editor->ZeichenRechteck(0), vorher);
}

TEST_F(CodeEditorTest, Marken) {
    Setze(u"a\nb\nc\nd\ne|");
    editor->SetShowGlyphMargin(true);
    using enum CodeMarkenArt;
    editor->SetLineMarkers(
        {{1, Haltepunkt}, {2, HaltepunktBedingt}, {3, HaltepunktInaktiv}, {3, Ausfuehrung}});
    fenster->BehalteBild(u"editor_marken");
    std::vector<std::pair<int32_t, int32_t>> verschoben;
    // Notes the first line that moves and by how much.
    editor->LinesShifted += [&](const CodeZeilenVerschiebung& v) {
        verschoben.emplace_back(v.Stellen[0].AbZeile, v.Stellen[0].Delta);
    };
    editor->Select(2, 0);
    Druecke(Key::Enter); // at the very start of line 1
    editor->Select(5, 0);
    Druecke(Key::Enter); // behind the text of line 2
    EXPECT_EQ(verschoben, (std::vector<std::pair<int32_t, int32_t>>{{1, 1}, {3, 1}}));
    EXPECT_EQ(editor->LineMarkers()[0].Zeile, 2);
    EXPECT_EQ(editor->LineMarkers()[1].Zeile, 4);
    int32_t geklickt = -1;
    editor->GlyphMarginClick += [&](int32_t zeile) { geklickt = zeile; };
    fenster->Klicke({8, Bei(4, 0).Y});
    EXPECT_EQ(geklickt, 4);

    // Those of lines that are gone come back with them, also where it took many keys.
    Setze(u"a|\nb\nc\nd\ne");
    const std::vector<CodeZeilenmarke> marken{{4, Haltepunkt}, {1, Haltepunkt}, {2, HaltepunktBedingt}};
    editor->SetLineMarkers(marken);
    for (int i = 0; i < 4; i++)
        Druecke(Key::Delete);
    EXPECT_EQ(Stand(), "a|\nd\ne");
    EXPECT_EQ(editor->LineMarkers(), (std::vector<CodeZeilenmarke>{{2, Haltepunkt}}));
    // Done twice, so a marker that came back once must also survive being removed and restored
    // again. The list comes back in the order it was set, not sorted.
    for (int i = 0; i < 2; i++) {
        Druecke(Key::Z, Strg);
        EXPECT_EQ(editor->LineMarkers(), marken);
        Druecke(Key::Y, Strg);
        EXPECT_EQ(editor->LineMarkers(), (std::vector<CodeZeilenmarke>{{2, Haltepunkt}}));
    }
}

namespace {

/// Offers what it is told to, at once or when it is told to.
class Helfer final : public Objekt, public ICodeVorschlaege, public ICodeKurzinfo {
public:
    std::vector<CodeVorschlag> Angebot;
    // Spaeter holds the answer back until the test sets Liste. WirftBeiAbbruch makes a cancelled
    // question throw. Weiter keeps what the editor passed last, so a test can see whether it asked
    // for more of the same list.
    bool Spaeter = false, WirftBeiAbbruch = false, Weiter = false;
    CancellationToken::Anmeldung Abbruch;
    Aufgabenquelle<Vorschlagsantwort> Liste;
    Aufgabenquelle<std::u16string> Info;

    bool IstAusloeser(char16_t c) const override { return c == u'.' || c == u':'; }
    void Vorschlaege(std::u16string_view, size_t, std::vector<CodeVorschlag>& ziel) const override {
        ziel = Angebot;
    }
    Aufgabe<Vorschlagsantwort> VorschlaegeAsync(std::u16string_view text, size_t ort, bool weiter,
                                                CancellationToken abbruch) override {
        Weiter = weiter;
        // The registration is kept in a member, as it would end with this call otherwise.
        if (WirftBeiAbbruch)
            Abbruch = abbruch.BeiAbbruch([] { throw InvalidOperationException(u"Abbruch"); });
        return Spaeter ? Liste.HoleAufgabe() : ICodeVorschlaege::VorschlaegeAsync(text, ort, weiter, abbruch);
    }
    Aufgabe<std::u16string> KurzinfoAsync(CodeDokument&, int32_t, CancellationToken) override {
        // Has no answer until the test sets one, so it decides whether the pointer is still there
        // when it comes.
        return Info.HoleAufgabe();
    }
};

} // namespace

TEST_F(CodeEditorTest, Vorschlaege) {
    auto helfer = Neu<Helfer>();
    helfer->Angebot = {{u"Abc"}, {u"xab"}, {u"abd"}, {u""}};
    editor->SetCompletionProvider(helfer);
    fenster->Tippe(u"ab");
    fenster->BehalteBild(u"editor_vorschlaege");
    const auto gelesen = fenster->Vorgelesen();
    EXPECT_LT(gelesen.find("\"abd\""), gelesen.find("\"xab\"")) << gelesen;
    // With "ab" typed, abd comes first as it begins just like that. Abc differs in case and comes
    // next, and xab merely contains it. One step down therefore takes Abc.
    Druecke(Key::Down);
    Druecke(Key::Tab);
    EXPECT_EQ(Stand(), "Abc|");
    EXPECT_EQ(editor->SelectedCompletionIndex(), -1);

    // A result that ends in a line break or a tab means that the key did its own work and no
    // suggestion was taken. Typing "x1" with "x1" on offer ends in a new line, for instance, since
    // taking it would change nothing.
    struct {
        std::u16string_view vorher, getippt;
        std::vector<CodeVorschlag> angebot;
        Key taste;
        std::string_view nachher;
        std::u16string_view sprache = {};
    } faelle[] = {
        {u"a|", u":", {{u":hover"}}, Key::Tab, "a:hover|"},
        {u"a|", u":ho", {{u"::xhox"}, {u":hover"}}, Key::Tab, "a:hover|"},
        {u"|", u"Pun", {{u"punkt"}, {u"Punkt"}}, Key::Tab, "Punkt|"},
        {u"|", u"Punk", {{u"Punktzahl"}, {u"Punkt"}}, Key::Tab, "Punkt|"},
        {u"foo|bar", u" ", {{u"x"}}, Key::Enter, "foo |bar"}, // nothing that opens the list
        // The keys take only what nobody can have meant otherwise.
        {u"|",
         u"ite",
         {{.Text = u"Items (3)", .Einfuegen = u"Items[3]", .Filter = u"Items"}},
         Key::Enter,
         "Items[3]|"},
        {u"|", u"x1", {{u"x1"}}, Key::Enter, "x1\n|"},
        {u"x = |", u"it", {{u"items"}}, Key::Enter, "x = it\n|"},
        {u"|", u"tem", {{u"items"}}, Key::Enter, "tem\n|"},
        {u"Ite = |", u"ite", {{u"items"}}, Key::Enter, "Ite = items|"}, // a server knows how it is written
        {u"|", u"ite", {{u"items"}, {u"ITE"}}, Key::Enter, "items|"},
        {u"|", u"ite", {{u"items"}, {u"ite"}}, Key::Enter, "ite\n|"},
        {u"v|", u".", {{u"alter"}}, Key::Enter, "v.\n|"}, // and the next line goes on
        {u"v|", u".al", {{.Text = u"alter", .Art = CodeVorschlagArt::Variable}}, Key::Enter, "v.alter|"},
        {u"al = v|",
         u".al",
         {{.Text = u"alter", .Art = CodeVorschlagArt::Variable}},
         Key::Enter,
         "al = v.al\n|"},
        {u"v|", u"..", {{u"alter"}}, Key::Enter, "v..\n|"},
        {u"if x|", u":", {{u"alter"}}, Key::Enter, "if x:\n|"},
        {u"|", u"int", {{u"int"}, {u"int16_t"}}, Key::Tab, "int\t|"},
        {u"f(|",
         u"rechne",
         {{.Text = u"rechne", .Zusaetze = {{0, 0, u"#include \"r.h\"\n"}}}},
         Key::Tab,
         "#include \"r.h\"\nf(rechne|"},
        {u"int |", u"id", {{u"width"}}, Key::Tab, "int id\t|"},
        {u"x = |", u"summe", {{u"berechne_summe"}}, Key::Tab, "x = berechne_summe|"},
        {u"x = |", u"summe", {{u"BerechneSumme"}}, Key::Tab, "x = BerechneSumme|"},
        {u"v|", u".", {{u"alter"}}, Key::Tab, "v.alter|"},
        // New names.
        {u"enum F {\nBlau,\n|", u"Rot", {{u"Rotation"}}, Key::Enter, "enum F {\nBlau,\nRot\n|"},
        {u"f(enum F a) {\n|", u"zwei", {{u"zweite"}}, Key::Enter, "f(enum F a) {\nzweite|"},
        {u"f(a,\n|", u"zwei", {{u"zweite"}}, Key::Enter, "f(a,\nzweite|"}, // an argument is none
        {u"class |", u"Text", {{u"Textfeld"}}, Key::Enter, "class Text\n|", u"csharp"},
        {u"class |", u"Text", {{u"Textfeld"}}, Key::Tab, "class Textfeld|", u"csharp"},
        {u"#define |", u"DEBUG", {{u"DEBUG_LEVEL"}}, Key::Tab, "#define DEBUG\t|", u"csharp"},
        {u"|", u"try", {{u"try_lock"}}, Key::Enter, "try\n|", u"csharp"},
        // No line ends in a tag.
        {u"<Button |", u"row", {{u"Flex.Grow"}, {u"Grid.Row"}}, Key::Enter, "<Button Grid.Row|", u"xml"},
        {u"<Button |", u"Text", {{u"Text"}, {u"Textart"}}, Key::Enter, "<Button Text\n|", u"xml"},
        {u"<Button |",
         u"Text",
         {{.Text = u"Text", .Einfuegen = u"Text=\""}},
         Key::Tab,
         "<Button Text=\"|",
         u"xml"},
        {u"<div |", u"hidden", {{u"aria-hidden"}}, Key::Enter, "<div hidden\n|", u"xml"},
        {u"<n|", u":", {{u"Kopf"}}, Key::Enter, "<n:Kopf|", u"xml"},
    };
    for (auto& f : faelle) {
        helfer->Angebot = f.angebot;
        editor->SetLanguage(CodeSprachen::NachName(f.sprache));
        Setze(f.vorher);
        fenster->Tippe(f.getippt);
        // The key is pressed only if something is chosen. Where typing opens no list, as for the
        // blank in "foo bar", the result is what was typed.
        if (editor->SelectedCompletionIndex() >= 0)
            Druecke(f.taste);
        EXPECT_EQ(Stand(), f.nachher);
    }
    editor->SetLanguage(nullptr);
    Setze(u"|"); // a word that is taken back takes its list along
    fenster->Tippe(u"it");
    Druecke(Key::Z, Strg);
    Druecke(Key::Tab);
    EXPECT_EQ(Stand(), "\t|");
    Setze(u"|");
    helfer->Angebot = {{u"xa"}, {u"xb"}};
    fenster->Tippe(u"x");
    fenster->Bilder(2);
    const Rect liste = Popup::Huelle(*editor->GetTemplateChild<UIElement>(u"PART_Vorschlagsliste"));
    fenster->Klicke({liste.X + 30, liste.Y + 18}); // the first row is chosen already
    fenster->Tippe(u"!");
    EXPECT_EQ(Stand(), "xa!|");
    Setze(u"foo|bar");
    helfer->Angebot = {{u"foobar2"}};
    Druecke(Key::Space, Strg); // the only one, and part of a word
    EXPECT_EQ(Stand(), "foobar2|");

    Setze(u"x|");
    helfer->Angebot = {{u"xa"}, {u"xb"}};
    // A list that was asked for gives its first entry to Enter, even though just one letter of it
    // stands there.
    Druecke(Key::Space, Strg); // wanted
    Druecke(Key::Enter);
    EXPECT_EQ(Stand(), "xa|");
    Setze(u"z|");
    // Nothing fits z. The wish must not last until the next list, which comes from typing x, so
    // Enter there is a new line.
    Druecke(Key::Space, Strg); // in vain
    fenster->Tippe(u" x");
    Druecke(Key::Enter);
    EXPECT_EQ(Stand(), "z x\n|");

    helfer->Angebot = {{u"print"}, {u"private"}};
    Setze(u"x = |");
    fenster->Tippe(u"pr");
    // The change in front shifts the word under the open list. Taking a suggestion by the old
    // place would hit the wrong text, so the list is given up.
    editor->Document().ErsetzeMehrere({{0, 0, u"int "}}); // by somebody else
    EXPECT_FALSE(editor->CommitCompletion());
    EXPECT_EQ(Stand(), "int x = pr|");
}

/// Further down stand longer ones.
TEST_F(CodeEditorTest, WerDurchVorschlaegeBlaettertNimmtKeinen) {
    auto helfer = Neu<Helfer>();
    // The names up to j have one letter behind the w, the later ones forty. The rows seen first
    // are short, and scrolling brings the long ones.
    for (char16_t c = u'a'; c <= u'z'; c++)
        helfer->Angebot.push_back({u"w" + std::u16string(c < u'k' ? 1 : 40, c)});
    editor->SetCompletionProvider(helfer);
    Setze(u"|");
    fenster->Tippe(u"w");
    fenster->Bilder(2);
    const auto* liste = editor->GetTemplateChild<UIElement>(u"PART_Vorschlagsliste");
    const Rect schmal = Popup::Huelle(*liste);
    for (int i = 0; i < 3; i++) {
        // The clicks go to the lower right edge of the list, where it is scrolled. They must not
        // take an entry, and the width has to stay, or the edge would run away from under the
        // pointer.
        fenster->Klicke({schmal.Right() - 6, schmal.Bottom() - 20});
        fenster->Bilder(2);
    }
    EXPECT_EQ(Stand(), "w|");
    EXPECT_EQ(Popup::Huelle(*liste).Width, schmal.Width);
    // Over the rows themselves the list may grow to fit the long names.
    fenster->Bewege({schmal.X + 20, schmal.Y + 20});
    fenster->Bilder(2);
    EXPECT_GT(Popup::Huelle(*liste).Width, schmal.Width) << "to be read";
}

TEST_F(CodeEditorTest, GetipptesBleibt) {
    struct {
        std::u16string_view sprache, text;
    } faelle[] = {
        {u"sql", u"SELECT a.id, b.n\nFROM kunde a\nON a.o = b.i\nbegin\n-- das ist in\n"},
        {u"yaml", u"runs-on: ubuntu-latest\nname: test\nx: n\n# das ist ein a\n"},
        {u"csharp", u"var s = \"do\";\n// nie\nreturn s\n+ i;\n"},
        {u"html", u"<p>Das ist ti\nein t\n</p>\n"},
        {u"css", u"a\n{\nmargin: 0\n}\n/* das ist co\n"},
    };
    for (auto& [sprache, text] : faelle) {
        editor->SetLanguage(CodeSprachen::NachName(sprache));
        editor->SetText(u"");
        // Typed key by key with suggestions left on. Words such as "in", "do" or "a" begin many
        // others, and Enter right behind them still has to be a new line.
        for (char16_t c : text)
            if (c == u'\n')
                Druecke(Key::Enter);
            else
                fenster->Tippe({&c, 1});
        EXPECT_EQ(NachUtf8(editor->Text()), NachUtf8(text));
    }
}

/// What helps stands beside the line, and is no higher than the room there.
TEST_F(CodeEditorTest, HilfeVerdecktNichts) {
    auto helfer = Neu<Helfer>();
    helfer->Angebot.assign(40, {u"wort"});
    editor->SetCompletionProvider(helfer);
    // The help must be more than 50 high, lie within the window of 320 and stand wholly above or
    // wholly below the line of the caret.
    auto frei = [&](std::u16string_view teil) {
        fenster->Bilder(2);
        const Rect zeile = editor->ZeichenRechteck(editor->CaretIndex());
        const Rect hilfe = Popup::Huelle(*editor->GetTemplateChild<UIElement>(teil));
        return hilfe.Height > 50 && hilfe.Y >= 0 && hilfe.Bottom() <= 320 &&
               (hilfe.Y >= zeile.Bottom() || hilfe.Bottom() <= zeile.Y);
    };
    const std::u16string viel(40, u'\n');
    for (int32_t zeile : {0, 8, 40}) {
        editor->SetText(viel);
        editor->Select(zeile, 0);
        fenster->Tippe(u"w");
        EXPECT_TRUE(frei(u"PART_Vorschlagsliste")) << zeile;
        editor->SetDiagnostics(std::vector<CodeDiagnose>{{zeile, 1, CodeSchwere::Fehler, viel + u"Ende"}});
        editor->ShowQuickInfo(zeile);
        EXPECT_TRUE(frei(u"PART_KurzinfoText")) << zeile;
    }

    editor->SetLanguage(SqlSprache::Gemeinsame(SqlDialekt::TSql));
    for (const char16_t* aufruf : {u"ROUND(", u"ROUND(\n1,\n"}) { // with no room above it
        editor->SetText(aufruf);
        editor->SetCaretIndex(int32_t(editor->Text().size()));
        editor->ShowParameterHelp();
        fenster->Tippe(u"w");
        // Both are open now and need to share the room: the parameters stand below the line of the
        // caret, and the list below them.
        fenster->Bilder(2);
        const Rect hilfe = Popup::Huelle(*editor->GetTemplateChild<UIElement>(u"PART_Parameterhilfe"));
        const Rect liste = Popup::Huelle(*editor->GetTemplateChild<UIElement>(u"PART_Vorschlagsliste"));
        EXPECT_GE(hilfe.Y, editor->ZeichenRechteck(editor->CaretIndex()).Bottom());
        EXPECT_TRUE(liste.Y >= hilfe.Bottom() && liste.Height > 50) << liste.Y;
    }
}

TEST_F(CodeEditorTest, SpaeteAntworten) {
    // Late answers come in through this queue, so nothing is taken up before Abarbeiten runs. It
    // has to exist before the first question.
    const Ref<Dispatcher> dispatcher = Dispatcher::Erzeuge();
    auto helfer = Neu<Helfer>();
    helfer->Spaeter = true;
    editor->SetCompletionProvider(helfer);
    editor->SetQuickInfoProvider(helfer);
    fenster->Tippe(u"ab ");
    helfer->Liste.Setze({{{u"abc"}}}); // the word is left
    dispatcher->Abarbeiten();
    EXPECT_EQ(editor->SelectedCompletionIndex(), -1);
    // A source answers once, so each new question needs a new one.
    helfer->Liste = {};
    fenster->Tippe(u"a");
    Druecke(Key::Escape);
    helfer->Liste.Setze({{{u"abc"}}});
    dispatcher->Abarbeiten();
    EXPECT_EQ(editor->SelectedCompletionIndex(), -1) << "nobody wants it any more";

    // The pointer rests long enough for a question, leaves, and then the answer comes. It is about
    // a place nobody points at any more and must not show.
    for (const Point weg : {Point{500, 5}, Point{10, 300}}) { // beside the text, and below it
        fenster->Bewege(Bei(0, 0));
        fenster->Bilder(60);
        fenster->Bewege(weg);
        // Puts in a fresh source before the old one answers, so the next question in the loop
        // waits again.
        std::exchange(helfer->Info, {}).Setze(u"Erklärung");
        fenster->Bilder(60);
        dispatcher->Abarbeiten();
        EXPECT_EQ(fenster->Vorgelesen().find("Erklärung"), std::string::npos);
    }
    fenster->Bewege(Bei(0, 0));
    fenster->Bilder(60);
    EXPECT_EQ(fenster->Vorgelesen().find("Erklärung"), std::string::npos);
    helfer->Info.Setze(u"Erklärung");
    dispatcher->Abarbeiten();
    EXPECT_NE(fenster->Vorgelesen().find("Erklärung"), std::string::npos);
    fenster->BehalteBild(u"editor_kurzinfo");
    // Once shown, it goes as soon as the pointer is elsewhere, without waiting for a frame.
    fenster->Bewege({500, 300});
    EXPECT_EQ(fenster->Vorgelesen().find("Erklärung"), std::string::npos);
    fenster->Bewege(Bei(0, 0));
    // The source has been answered by now, so a question would get its text at once. That nothing
    // shows means that the click has called the question off.
    fenster->Klicke(Bei(0, 0), Eingabe::ZeigerTasten::Rechts); // wants a menu
    fenster->Bilder(60);
    dispatcher->Abarbeiten();
    EXPECT_EQ(fenster->Vorgelesen().find("Erklärung"), std::string::npos);

    // Only what is answered at once is taken at once.
    Setze(u"|");
    helfer->Liste = {};
    fenster->Tippe(u"pr");
    // The flag says that the list isn't complete. The next letter therefore has to ask again
    // instead of sorting out what is there, and the provider is told so through Weiter.
    helfer->Liste.Setze({{{u"print"}}, true});
    dispatcher->Abarbeiten();
    EXPECT_EQ(editor->SelectedCompletionIndex(), 0);
    helfer->Liste = {};
    fenster->Tippe(u"i"); // there may be others now
    EXPECT_TRUE(helfer->Weiter);
    helfer->Liste.Setze({{{u"print"}, {u"private"}}});
    dispatcher->Abarbeiten();
    Druecke(Key::Down);
    EXPECT_EQ(editor->SelectedCompletionIndex(), 1);
    Druecke(Key::Back);
    helfer->Liste = {};
    // A single fitting entry would be taken at once, but this answer is still open, so the text
    // must stay as it is.
    Druecke(Key::Space, Strg);
    EXPECT_EQ(Stand(), "pr|");

    helfer->Liste = {};
    helfer->WirftBeiAbbruch = true;
    {
        // The editor goes while its question is open. That cancels the question, the callback
        // throws, and the exception must not get out of the clean-up.
        auto anderer = Neu<CodeEditor>();
        Hosts::Probefenster anderes(anderer, 600, 320);
        anderes->Bilder(1);
        anderer->SetCompletionProvider(helfer);
        anderer->ShowCompletion();
    } // dies with the question
    dispatcher->Dispose();
}

TEST_F(CodeEditorTest, Parameterhilfe) {
    editor->SetLanguage(SqlSprache::Gemeinsame(SqlDialekt::TSql));
    editor->SetIsCompletionOnTyping(false);
    fenster->Tippe(u"SELECT ROUND(");
    fenster->BehalteBild(u"editor_hilfe");
    EXPECT_NE(fenster->Vorgelesen().find("ROUND("), std::string::npos) << fenster->Vorgelesen();
    // Neither the inner bracket nor the one in quotes ends the call. The last one does, and the
    // help goes with it.
    fenster->Tippe(u"(1), ')', 2)");
    EXPECT_EQ(fenster->Vorgelesen().find("ROUND(numeric"), std::string::npos);

    // What stands in a list or a function within a call is no argument of its own.
    editor->SetLanguage(CodeSprachen::NachDateiname(u"a.cs"));
    // Parameters count from 0. Commas in lists, in inner calls and in the body of a function don't
    // count, so the third text is at 2 after two commas of its own.
    for (const auto& [text, parameter] : {std::pair(u"f([1, 2], x|", 1), std::pair(u"f(1, new[] {2, 3|", 1),
                                          std::pair(u"f(x => { g(1, 2); y; }, a[1, 2], |", 2)}) {
        Setze(text);
        const auto aufruf = CodeAufruf::Um(editor->CaretIndex(), editor->Document(), editor->Hervorhebung());
        ASSERT_TRUE(aufruf);
        EXPECT_EQ(aufruf->Parameter, parameter) << NachUtf8(text);
    }
}

TEST_F(CodeEditorTest, Eingabemethode) {
    Setze(u"a^b|c");
    auto komponiere = [&](Eingabe::EingabeArt art, std::u16string_view text) {
        // Goes straight to the input manager, as an input method would, and not through keys.
        fenster.Bindung().EingabeVerwaltung().Verarbeite(
            Eingabe::EingabeEreignis::Komposition(art, text, -1, 0));
    };
    using enum Eingabe::EingabeArt;
    komponiere(KompositionBeginn, u"");
    komponiere(KompositionAenderung, u"にほん");
    EXPECT_EQ(Stand(), "aにほん|c");
    komponiere(KompositionEnde, u"日本");
    EXPECT_EQ(Stand(), "a日本|c");
    // Begin, change and end make up one undo step, which brings back the replaced b and its
    // selection.
    Druecke(Key::Z, Strg);
    EXPECT_EQ(Stand(), "a^b|c");

    Setze(u"|");
    fenster->Tippe(u"abcd");
    editor->Select(0, 0);
    komponiere(KompositionBeginn, u"");
    komponiere(KompositionAenderung, u"日本");
    // Keeps the document alive while the editor shows another. The switch comes in the middle of a
    // composition, which must end as a step of its own, so Undo removes it and leaves the typed
    // letters.
    const Ref<CodeDokument> dokument = &editor->Document();
    editor->SetDocument(Neu<CodeDokument>());
    editor->SetDocument(dokument);
    editor->Undo();
    EXPECT_EQ(Stand(), "|abcd");

    // Every caret gets it, and every line of a column.
    Setze(u"|\n");
    editor->AddSelection(1, 1);
    fenster->Tippe(u"Caf");
    komponiere(KompositionBeginn, u"");
    // The accent is shown at both carets for the time being and is replaced at both by the
    // finished letter.
    komponiere(KompositionAenderung, u"´");
    komponiere(KompositionEnde, u"é");
    EXPECT_EQ(editor->Text(), u"Café\nCafé");
    Setze(u"X|\nX");
    Druecke(Key::Down, Alt | Umschalt);
    // A finished text may come without a beginning and still has to reach both lines of the
    // column.
    komponiere(KompositionEnde, u"é");
    EXPECT_EQ(editor->Text(), u"Xé\nXé");

    // Others change the text meanwhile.
    Setze(u"|abcd");
    komponiere(KompositionAenderung, u"日本");
    // Adds a character at the end while the composition is open. The two are separate steps: the
    // first undo takes the "!", the second the composed text.
    editor->Document().ErsetzeMehrere({{6, 6, u"!"}});
    EXPECT_EQ(Stand(), "日本|abcd!");
    for (std::string_view davor : {"日本abcd", "abcd"}) {
        editor->Undo();
        EXPECT_EQ(NachUtf8(editor->Text()), davor);
    }

    // Who clicks elsewhere has finished: the text stays, and the input method must not go on with it.
    Eingabe::EingabeVerwaltung& eingabe = fenster.Bindung().EingabeVerwaltung();
    std::string zustaende;
    eingabe.TexteingabeGeaendert +=
        [&](const Eingabe::TexteingabeZustand& z) { zustaende += z.Aktiv ? '1' : '0'; };
    komponiere(KompositionBeginn, u"");
    komponiere(KompositionAenderung, u"日本");
    zustaende.clear();
    // The composed text is two units long, so 4 lies behind ab. The input goes off and on again,
    // which tells the input method to drop what it was composing.
    editor->Select(4, 0);
    EXPECT_EQ(Stand(), "日本ab|cd");
    EXPECT_EQ(zustaende.substr(0, 2), "01");

    eingabe.Fokussiere(nullptr);
    editor->Focus();
    EXPECT_TRUE(fenster->Texteingabe().Aktiv) << "a click that closes a menu doesn't wait for a frame";
}

/// Whoever hears of a change may change the text, too.
TEST_F(CodeEditorTest, HoererKuerztDenText) {
    // Empties the text from within the notice as soon as it has six characters. Of eight typed, f
    // is the sixth and sets it off, so g and h are left.
    editor->TextChanged += [&] {
        if (editor->Document().Laenge() > 5)
            editor->SetText(u"");
    };
    fenster->Tippe(u"abcdefgh");
    EXPECT_EQ(Stand(), "gh|");
    Setze(u"ab|c");
    // Two carets add two characters a key: three become five with x and seven with y, which
    // empties the text. The carets then fall together, and z is typed once. The column below goes
    // the same way.
    editor->AddSelection(0, 0);
    fenster->Tippe(u"xyz");
    EXPECT_EQ(Stand(), "z|");
    Setze(u"|a\nb");
    Druecke(Key::Down, Alt | Umschalt);
    fenster->Tippe(u"xyz");
    EXPECT_EQ(Stand(), "z|");
}

/// Two editors show one text, and a program corrects it whenever it changes.
TEST_F(CodeEditorTest, ZweiEditorenHoerenAllesDerReiheNach) {
    auto zweiter = Neu<CodeEditor>();
    zweiter->SetDocument(Ref(&editor->Document()));
    Hosts::Probefenster neben(zweiter, 300, 200);
    std::string spur;
    // Corrects only a text with "#" in it. The correction has none, so it doesn't set off another
    // one.
    auto korrigiere = [&] {
        if (editor->Text().find(u'#') != std::u16string::npos)
            editor->SetText(u"kurz");
    };
    editor->LinesShifted += [&](const CodeZeilenVerschiebung&) { korrigiere(); };
    zweiter->LinesShifted +=
        [&](const CodeZeilenVerschiebung& v) { spur += std::to_string(v.Stellen[0].Delta) + " "; };
    editor->SetText(u"#1\n2\n3");
    fenster->Bilder();
    neben->Bilder();
    // The first editor's listener changes the text while the first notice is still being passed
    // on. The second one must nevertheless hear of the two new lines before it hears that they are
    // gone.
    EXPECT_EQ(spur, "2 -2 ");
    EXPECT_EQ(zweiter->Text(), u"kurz");
    EXPECT_EQ(zweiter->GetLineTokens(0).size(), editor->GetLineTokens(0).size());
}

TEST(CodeEditorNeu, EineSeiteFolgtDemDerSchreibt) {
    auto editor = Neu<CodeEditor>();
    editor->SetText(std::u16string(40, u'\n'));
    // Taller than its text and than the window of 100, so the page around the editor has to scroll
    // and not the editor itself.
    editor->SetHeight(1200);
    auto seite = Neu<Layout::ScrollViewer>();
    seite->SetContent(editor);
    const Hosts::Probefenster fenster(seite, 300, 100);
    fenster->Bilder();
    editor->Focus();
    editor->Select(40, 0);
    fenster->Bilder();
    EXPECT_EQ(seite->Offset().Y, 0) << "the program moves it, not the user";
    fenster->Tippe(u"x");
    const Rect caret = editor->ZeichenRechteck(40);
    EXPECT_GT(seite->Offset().Y, 0);
    // The page moves just as far as needed: its lower edge ends at the lower edge of the caret.
    EXPECT_NEAR(seite->Offset().Y + 100, caret.Bottom(), 1);
    fenster->Taste(Key::Home, Strg);
    EXPECT_LT(seite->Offset().Y, caret.Height);
}

/// Whoever opens a file for a line in it has no editor on the screen yet.
TEST(CodeEditorNeu, ZeigtDieGewuenschteZeile) {
    auto editor = Neu<CodeEditor>();
    editor->SetText(std::u16string(300, u'\n'));
    editor->Waehle(200, 200, true);
    Hosts::Probefenster fenster(editor, 400, 300);
    fenster->Bilder();
    const double y = editor->ZeichenRechteck(200).Y;
    EXPECT_TRUE(y > 50 && y < 250) << y;
}

} // namespace Tervan::UI::Controls
