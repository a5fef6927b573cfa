/*
 * Checks through a surrounding ContentControl what size a text asks for: after its text changes,
 * after a font size is set on the parent, and when the content is a string or a number instead of
 * an element.
 */
#include "ui/controls/text/TextBlock.h"

#include "ui/controls/text/TextElement.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/markup/ContentControl.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

Size Wunsch(UIElement& element) {
    element.Measure({1000, 1000});
    return element.DesiredSize();
}

TEST(TextBlock, IstSoGrossWieSeinText) {
    auto feld = Neu<ContentControl>();
    auto text = Neu<TextBlock>();
    feld->SetContent(text);
    text->SetText(u"Ein Wort");
    EXPECT_EQ(text->Automation().Name(), u"Ein Wort");
    const Size klein = Wunsch(*feld);
    EXPECT_GT(klein.Width, klein.Height);
    // 28 is twice the 14 that holds while neither an element nor the theme names a size, so the
    // width has to double.
    TextElement::SetFontSize(*feld, 28); // what holds above, holds below
    const Size gross = Wunsch(*feld);
    EXPECT_NEAR(gross.Width, 2 * klein.Width, 1);
    text->SetText(u"Ein Wort\nund noch eines");
    EXPECT_NEAR(Wunsch(*feld).Height, 2 * gross.Height, 1);
}

TEST(TextBlock, ZeigtWasKeinElementIst) {
    TextBlock::ZeigeInhalte();
    auto feld = Neu<ContentControl>();
    feld->SetContent(u"Ja");
    const double ja = Wunsch(*feld).Width;
    feld->SetContent(123456);
    EXPECT_GT(Wunsch(*feld).Width, ja);
    EXPECT_GT(ja, 0);
}

} // namespace
} // namespace Tervan::UI::Controls
