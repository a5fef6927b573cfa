#include "ui/controls/textfelder/SelectableTextBlock.h"

#include "ui/hosts/Probefenster.h"
#include "ui/text/TextElement.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using Eingabe::Key;
using enum Eingabe::ModifierKeys;

class SelectableTextBlockTest : public testing::Test {
protected:
    SelectableTextBlockTest() {
        TextElement::SetFontFamily(*block, u"DejaVu Sans Mono");
        TextElement::SetFontSize(*block, 2048 * 10 / 1233.0); // each letter is 10 wide
        block->SetText(u"Guten Tag 🙂!");
    }
    std::pair<int, int> Auswahl() const { return {block->SelectionStart(), block->SelectionEnd()}; }
    using Paar = std::pair<int, int>;

    const Ref<SelectableTextBlock> block = Neu<SelectableTextBlock>();
    Hosts::Probefenster fenster{block, 300, 40};
};

TEST_F(SelectableTextBlockTest, ZeigerUndTastenWaehlenUndKopieren) {
    int gemeldet = 0;
    block->SelectionChanged += [&](SelectableTextBlock&) { gemeldet++; };
    fenster->Klicke({88, 8});
    fenster->Klicke({88, 8}); // the last letter, nearer to what follows
    EXPECT_EQ(Auswahl(), Paar(6, 9));
    EXPECT_EQ(gemeldet, 2);
    fenster->Taste(Key::C, Control);
    EXPECT_EQ(fenster->Ablagetext, u"Tag");
    fenster->Taste(Key::Right, Shift);
    fenster->Taste(Key::Right, Shift);
    EXPECT_EQ(Auswahl(), Paar(6, 12)) << "the picture counts as one";
    fenster->Taste(Key::Home, Shift);
    EXPECT_EQ(Auswahl(), Paar(6, 0));
    fenster->BehalteBild(u"Waehlbarer Text");
    fenster->Taste(Key::Escape);
    EXPECT_FALSE(block->CanCopy());

    block->AddHandler(SelectableTextBlock::CopyingToClipboardEvent,
                      [](UIElement&, RoutedEventArgs& e) { e.Handled = true; });
    block->SelectAll();
    EXPECT_FALSE(block->Copy());
    EXPECT_EQ(fenster->Ablagetext, u"Tag");
}

TEST_F(SelectableTextBlockTest, AuswahlBleibtImText) {
    block->Select(11, 2'147'483'647); // between the halves of the picture
    EXPECT_EQ(Auswahl(), Paar(10, 13));
    block->Select(2, -3);
    EXPECT_EQ(Auswahl(), Paar(2, 2));
    block->SetSelectionEnd(11);
    EXPECT_EQ(Auswahl(), Paar(2, 12));
    block->SetText(u"kurz");
    fenster->Bilder();
    EXPECT_EQ(Auswahl(), Paar(2, 4));
    block->SetText(u"");
    block->SetText(u"wieder da");
    EXPECT_EQ(Auswahl(), Paar(0, 0));

    const auto neuer = Neu<SelectableTextBlock>(); // as markup may have it
    neuer->SetSelectionStart(2);
    neuer->SetSelectionEnd(9);
    neuer->SetText(u"kurz");
    EXPECT_EQ(neuer->SelectionStart(), 2);
    EXPECT_EQ(neuer->SelectionEnd(), 4);
}

TEST_F(SelectableTextBlockTest, MenueKopiertAuchOhneFokus) {
    block->Select(0, 5);
    fenster->Klicke({22, 8}, Eingabe::ZeigerTasten::Rechts);
    fenster->Bilder();
    EXPECT_EQ(Auswahl(), Paar(0, 5));
    EXPECT_NE(fenster->Vorgelesen().find("Kopieren"), std::string::npos);
    fenster->Taste(Key::Down);
    fenster->Taste(Key::Enter);
    EXPECT_EQ(fenster->Ablagetext, u"Guten");
}

} // namespace
} // namespace Tervan::UI::Controls
