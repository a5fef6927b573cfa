/*
 * Holds the cell's line of text against a TextBlock with the same font, text and width, then
 * checks its own rules for switching, cleaning and cutting texts. Fester makes either element in a
 * font with equal widths, and Zeichne lays it out, draws it and reads text and place back from the
 * drawing commands.
 */
#include "ui/controls/tabellendaten/Zelltext.h"

#include "ui/hosts/Probefenster.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/GlyphRun.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

using enum Media::TextAusrichtung;

/// Each letter is 10 wide.
template <typename T = Zelltext>
Ref<T> Fester(std::u16string_view text) {
    auto element = Neu<T>();
    TextElement::SetFontFamily(*element, u"DejaVu Sans Mono");
    // A letter takes 1,233 of the font's 2,048 units, so this size makes it 10 wide.
    TextElement::SetFontSize(*element, 2048 * 10 / 1233.0);
    if constexpr (std::is_same_v<T, Zelltext>)
        element->SetzeText(text);
    else
        element->SetText(std::u16string(text));
    return element;
}

/// What is drawn, and where it begins.
struct Bild {
    std::u16string Text;
    long X = 0, Y = 0;
    bool operator==(const Bild&) const = default;
};
Bild Zeichne(UIElement& element, double breite) {
    // Measuring, arranging and drawing have to run in this order, as each uses what the one before
    // it found.
    element.Measure({breite, 40});
    element.Arrange({0, 0, breite, element.DesiredSize().Height});
    Media::DrawingContext zeichnung;
    element.Zeichne(zeichnung);
    const auto liste = zeichnung.Close();
    Bild bild;
    for (auto& befehl : liste->Commands())
        if (befehl.Kind == Media::DrawingCommandKind::DrawGlyphRun) {
            // An element may draw its text in several runs. The first one gives the place, and the
            // texts are joined.
            if (bild.Text.empty())
                bild.X = std::lround(befehl.GlyphRun->Origin().X),
                bild.Y = std::lround(befehl.GlyphRun->Origin().Y);
            bild.Text += befehl.GlyphRun->Sagt().Text;
        }
    return bild;
}

TEST(Zelltext, StehtWieEinTextBlock) {
    // The Greek and Russian texts take the way through the inner block, the others that of plain
    // glyphs. One has spaces at its end, which must not count for the width.
    for (std::u16string_view text :
         {u"Grüße", u"ab cdefghi", u"ab cdefghi  ", u"Ωmega", u"Наташа Ростова", u"i"})
        for (double breite : {200., 100., 55., 35., 5.})
            for (auto ausrichtung : {Anfang, Mitte, Rechts}) {
                auto zelle = Fester(text);
                auto block = Fester<TextBlock>(text);
                zelle->SetTextAlignment(ausrichtung);
                block->SetTextAlignment(ausrichtung);
                block->SetTextTrimming(TextTrimming::CharacterEllipsis);
                const Bild bild = Zeichne(*zelle, breite), erwartet = Zeichne(*block, breite);
                EXPECT_EQ(testing::PrintToString(bild.Text), testing::PrintToString(erwartet.Text));
                // A text that was cut asks for the whole width on offer, so only whole ones are
                // compared.
                if (bild.Text == text) {
                    EXPECT_NEAR(zelle->DesiredSize().Width, block->DesiredSize().Width, 0.01);
                }
                EXPECT_NEAR(zelle->DesiredSize().Height, block->DesiredSize().Height, 0.01);
                if (breite < 10) // an ellipsis that doesn't fit stands anywhere
                    continue;
                EXPECT_EQ(bild.X, erwartet.X);
                EXPECT_EQ(bild.Y, erwartet.Y);
            }
}

TEST(Zelltext, WechseltZwischenDenArtenVonText) {
    auto zelle = Fester(u"eins");
    const auto einfach = Zeichne(*zelle, 100);
    zelle->SetzeText(u"один");
    EXPECT_EQ(Zeichne(*zelle, 100).Text, u"один");
    zelle->SetzeText(u"eins");
    // The inner block still exists here, and must leave no trace.
    EXPECT_EQ(Zeichne(*zelle, 100), einfach);
    TextElement::SetFontSize(*zelle, 2048 * 20 / 1233.0);
    // Letters are 20 wide now. Beside the ellipsis 30 are left, enough for one.
    EXPECT_EQ(Zeichne(*zelle, 50).Text, u"e…");
    zelle->SetFlowDirection(FlowDirection::RightToLeft);
    // Four letters take 80 of 100, and from right to left the line ends at the left with 20 to
    // spare.
    EXPECT_EQ(Zeichne(*zelle, 100).X, 20);
}

TEST(Zelltext, HatEineZeileUndEineGrenze) {
    auto zelle = Neu<Zelltext>();
    zelle->SetzeText(u"a\r\nb\tc\rd\u2028e\vf");
    // The vertical tab is none of the characters that become spaces.
    EXPECT_EQ(zelle->Text(), u"a b c d e\vf");
    // 4,097 units. The first round brings the whole emoji, the second only its first half; neither
    // may leave a half behind.
    const std::u16string lang = std::u16string(4095, u'x') + u"😀";
    for (const size_t laenge : {4097, 4096}) { // whole, and cut by whoever brought it
        zelle->SetzeText(lang.substr(0, laenge));
        EXPECT_EQ(zelle->Text().size(), 4095u);
    }
    zelle->SetzeText(std::u16string(5000, u'x'));
    EXPECT_EQ(zelle->Text().size(), 4096u);
    // Closes the layout, so that the check below can tell whether the next text opens it again.
    Zeichne(*zelle, 100);
    // Cut to the same 4,096 letters as before, so nothing has changed.
    zelle->SetzeText(std::u16string(6000, u'x'));
    EXPECT_FALSE(zelle->IstLayoutOffen());
}

} // namespace
} // namespace Tervan::UI::Controls
