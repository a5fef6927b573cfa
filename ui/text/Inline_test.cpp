#include "ui/text/Inline.h"

#include "basis/proben/Testfehler.h"
#include "ui/media/Brush.h"
#include "ui/text/TextBlock.h"
#include "ui/text/TextElement.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

Ref<Run> Lauf(std::u16string_view text) {
    auto lauf = Neu<Run>();
    lauf->SetText(std::u16string(text));
    return lauf;
}

TEST(Inline, ErgibtEinenTextMitSeinenTeilen) {
    auto block = Neu<TextBlock>();
    auto span = Neu<Bold>();
    span->Inlines.Add(Lauf(u"b"));
    span->Inlines.Add(Neu<InlineUIContainer>());
    for (const Ref<Inline>& eines : {Ref<Inline>(Neu<LineBreak>()), Ref<Inline>(span)})
        block->Inlines().Add(eines);
    block->Inlines().Insert(0, Lauf(u"aa"));

    Inlinetext text;
    block->Inlines().Sammle(text);
    EXPECT_EQ(text.Text, u"aa\nb\uFFFC");
    std::vector<std::pair<int, int>> teile;
    for (auto& stueck : text.Stuecke)
        teile.push_back({stueck.Start, stueck.Laenge});
    EXPECT_EQ(teile, (std::vector<std::pair<int, int>>{{0, 2}, {2, 1}, {3, 1}, {4, 1}}));
    EXPECT_EQ(span->Inlines[0].Wurzel(), block.get());
}

TEST(Inline, StehtAnEinemOrtUndNichtZuTief) {
    auto block = Neu<TextBlock>();
    auto aussen = Neu<Span>(), innen = Neu<Span>();
    aussen->Inlines.Add(innen);
    auto versuche = [](InlineCollection& ziel, const Ref<Inline>& eines, size_t index = 0) {
        return Fehlertext([&] { ziel.Insert(index, eines); });
    };
    EXPECT_EQ(versuche(block->Inlines(), nullptr),
              "ArgumentNullException inline: Der Wert darf nicht fehlen.");
    EXPECT_EQ(versuche(block->Inlines(), aussen, 1),
              "ArgumentOutOfRangeException index: Der Wert liegt ausserhalb des gültigen Bereichs.");
    EXPECT_EQ(versuche(block->Inlines(), innen),
              "InvalidOperationException: Das Inline steckt schon in einer Sammlung.");
    for (auto& ziel : {aussen, innen})
        EXPECT_EQ(
            versuche(ziel->Inlines, aussen),
            "InvalidOperationException: Ein Span kann nicht sich selbst oder einen Vorfahren enthalten.");

    block->Inlines().Add(aussen);
    for (int ebene = 3; ebene <= 64; ebene++) {
        auto neuer = Neu<Span>();
        innen->Inlines.Add(neuer);
        innen = neuer;
    }
    EXPECT_EQ(versuche(innen->Inlines, Lauf(u"")),
              "InvalidOperationException: Die Inlines wären tiefer als 64 Ebenen verschachtelt.");
    EXPECT_EQ(innen->Inlines.Count(), 0u);

    block->Inlines().Clear();
    EXPECT_EQ(aussen->Eltern(), nullptr);
    block->Inlines().Add(aussen); // it is free again
    block = nullptr;
    EXPECT_EQ(aussen->Wurzel(), nullptr);
}

TEST(Inline, SagtDemBlockObSichDerSatzAendert) {
    auto block = Neu<TextBlock>();
    auto span = Neu<Span>();
    auto lauf = Lauf(u"Wort");
    span->Inlines.Add(lauf);
    block->Inlines().Add(span);
    auto setztNeu = [&](auto&& aenderung) {
        block->Measure({100, 100});
        block->Arrange({0, 0, 100, 100});
        aenderung();
        return block->IstLayoutOffen();
    };
    const Ref<Media::Brush> pinsel = Neu<Media::SolidColorBrush>(Media::Color{});
    EXPECT_FALSE(setztNeu([&] { lauf->SetBackground(pinsel); }));
    EXPECT_FALSE(setztNeu([&] { TextElement::SetForeground(*span, pinsel); }));
    EXPECT_TRUE(setztNeu([&] { TextElement::SetFontSize(*span, 20); }));
    EXPECT_TRUE(setztNeu([&] { lauf->SetText(u"Worte"); }));
    EXPECT_TRUE(setztNeu([&] { TextElement::SetFontWeight(*lauf, 400); })) << "the block may be bold";
    EXPECT_TRUE(setztNeu([&] { lauf->ClearValue(TextElement::FontWeightProperty); }));
    EXPECT_TRUE(setztNeu([&] { span->Inlines.Clear(); }));
}

} // namespace
} // namespace Tervan::UI::Controls
