/*
 * Tests the masked field through key presses and the clipboard of a test window, comparing the
 * display, the value and the rejected positions. `Maskenprobe` sets the mask, collects the
 * rejections and puts the caret at the start, so each test begins in a known state. In the
 * expected displays a bar marks the caret.
 */
#include "ui/controls/textfelder/MaskedTextBox.h"

#include "ui/controls/textfelder/Feldprobe.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using enum Eingabe::ModifierKeys;

// `Abgewiesen` gathers the positions of all rejections in order, while `Hinweis` keeps just the
// last reason.
struct Maskenprobe : Feldprobe<MaskedTextBox> {
    explicit Maskenprobe(std::u16string_view maske) {
        Feld->SetMask(std::u16string(maske));
        Feld->MaskInputRejected += [this](MaskedTextBox&, const MaskInputRejectedEventArgs& e) {
            Abgewiesen.push_back(e.Position);
            Hinweis = e.RejectionHint;
        };
        Fenster->Taste(Key::Home);
    }
    std::vector<int32_t> Abgewiesen;
    Maskenhinweis Hinweis{};
};

TEST(MaskedTextBox, TippenGehtUeberDieZeichenDerMaske) {
    // `stand` is the display with placeholders, `text` the value with the signs of the mask. With
    // "2x4" the x is rejected at 1 and the 4 then takes that same place; in "24.12" the typed
    // point only goes past the sign.
    struct {
        std::u16string_view maske, getippt, stand, text;
        std::vector<int32_t> abgewiesen;
    } faelle[] = {
        {u"00.00.0000", u"24122026", u"24.12.2026|", u"24.12.2026", {}},
        {u"00.00.0000", u"24.12", u"24.12|.____", u"24.12.", {}},
        {u"00.00.0000", u"2x4", u"24|.__.____", u"24.  .", {1}},
        {u"(999) 000", u"1 ", u"(1_|_) ___", u"(1  ) ", {}},
        {u">LL<LL|L", u"abCDe", u"ABcde|", u"ABcde", {}},
        {u"\\0#0", u"-5", u"0-5|", u"0-5", {}},
        {u"00", u"123", u"12|", u"12", {2}},
    };
    for (auto& f : faelle) {
        Maskenprobe probe(f.maske);
        probe.Fenster->Tippe(f.getippt);
        EXPECT_EQ(NachUtf8(probe.Stand()), NachUtf8(f.stand));
        EXPECT_EQ(NachUtf8(probe.Feld->Text()), NachUtf8(f.text));
        EXPECT_EQ(probe.Abgewiesen, f.abgewiesen) << NachUtf8(f.getippt);
    }
}

TEST(MaskedTextBox, LoeschenZiehtNach) {
    Maskenprobe probe(u"00.00.0000");
    probe.Fenster->Tippe(u"24122026");
    probe.Fenster->Taste(Key::Home);
    probe.Fenster->Taste(Key::Delete);
    // The digits move across the points: 24122026 without its first digit is 4122026, and the last
    // place falls empty.
    EXPECT_EQ(probe.Stand(), u"|41.22.026_");
    probe.Feld->Select(2, 0);
    probe.Fenster->Taste(Key::Delete); // there is only the point
    EXPECT_EQ(probe.Stand(), u"41.|22.026_");
    probe.Fenster->Taste(Key::Back, Control);
    // The word for Control+Back reaches to the start of the mask, so 41 and its point are covered
    // and 22026 moves up.
    EXPECT_EQ(probe.Stand(), u"|22.02.6___");
    probe.Fenster->Taste(Key::Back);
    // Neither Back at the start nor undo does anything; with a mask the field keeps no undo
    // record.
    probe.Fenster->Taste(Key::Z, Control);
    EXPECT_EQ(probe.Stand(), u"|22.02.6___");
    // Switches to overwriting: the 3 replaces the first 2 instead of pushing it on.
    probe.Fenster->Taste(Key::Insert);
    probe.Fenster->Tippe(u"3");
    EXPECT_EQ(probe.Stand(), u"3|2.02.6___");
}

TEST(MaskedTextBox, ZwischenablageUndText) {
    Maskenprobe probe(u"00.00.0000");
    probe.Fenster->Ablagetext = u"1a2";
    probe.Fenster->Taste(Key::V, Control);
    EXPECT_EQ(probe.Stand(), u"12|.__.____");
    EXPECT_EQ(probe.Abgewiesen, std::vector{1});
    EXPECT_EQ(probe.Hinweis, Maskenhinweis::ZifferErwartet);
    probe.Feld->SetRejectInputOnFirstFailure(true);
    // The 1 would fit, but the a does not, so nothing of the text is taken.
    probe.Fenster->Taste(Key::V, Control);
    EXPECT_EQ(probe.Stand(), u"12|.__.____");

    probe.Feld->SetText(u"24.12.2026");
    EXPECT_EQ(probe.Feld->Text(), u"24.12.2026");
    probe.Feld->SetTextMaskFormat(MaskFormat::ExcludePromptAndLiterals);
    EXPECT_EQ(probe.Feld->Text(), u"24122026");
    probe.Feld->SetText(u"24");
    EXPECT_EQ(probe.Feld->Text(), u"24");
    probe.Feld->SetText(u"24122026");
    probe.Feld->SetCutCopyMaskFormat(MaskFormat::ExcludePromptAndLiterals);
    // The range covers "24.12"; the point is left out of the copy.
    probe.Feld->Select(0, 5);
    probe.Fenster->Taste(Key::C, Control);
    EXPECT_EQ(probe.Fenster->Ablagetext, u"2412");

    // Although the value was without points up to here, removing the mask leaves them in the text.
    probe.Feld->SetMask(u"");
    EXPECT_EQ(probe.Feld->Text(), u"24.12.2026");

    probe.Feld->SetMask(u"\\978-0-00");
    probe.Feld->SetText(u"912");
    // A new placeholder rebuilds the mask, and the input has to survive that although its 9 equals
    // the mask's first sign.
    probe.Feld->SetPromptChar(u'.');
    EXPECT_EQ(probe.Feld->Text(), u"912") << "the first digit is none of the mask's";
    // One character more than the 256 allowed; the mask after it has places for input but ends in
    // an unfinished escape.
    EXPECT_THROW(probe.Feld->SetMask(std::u16string(257, u'0')), ArgumentException);
    EXPECT_THROW(probe.Feld->SetMask(u"kein Platz?\\"), ArgumentException);
}

} // namespace
} // namespace Tervan::UI::Controls
