#include "ui/editor/CodeZeilenSatz.h"

#include "ui/core/FrameworkElement.h"
#include "ui/media/schrift/Schrift.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Controls {
namespace {

/// Each character is 8 wide, tab stops are 32 apart.
std::shared_ptr<Codeschrift> Achter() {
    auto element = Neu<FrameworkElement>();
    TextElement::SetFontFamily(*element, u"DejaVu Sans Mono");
    TextElement::SetFontSize(*element, 2048 * 8 / 1233.0);
    return std::make_shared<Codeschrift>(Codeschrift::Lies(*element, 4));
}

} // namespace

TEST(CodeZeilenSatz, Tabulatoren) {
    const auto schrift = Achter();
    struct {
        std::u16string_view zeile;
        std::vector<double> carets;
    } faelle[] = {
        {u"", {0}},
        {u"ab\tc", {0, 8, 16, 32, 40}},
        {u"abcd\tx", {0, 8, 16, 24, 32, 64, 72}},
        {u"\t\t", {0, 32, 64}},
    };
    for (auto& f : faelle) {
        const CodeZeilenSatz satz(f.zeile, {}, schrift);
        for (size_t i = 0; i < f.carets.size(); i++) {
            EXPECT_NEAR(satz.CaretX(int32_t(i)), f.carets[i], 1e-6);
            EXPECT_EQ(satz.SpalteBei(f.carets[i] + 1), int32_t(i));
        }
        EXPECT_NEAR(satz.Breite(), f.carets.back(), 1e-6);
    }
    const CodeZeilenSatz satz(u"ab\tc", {}, schrift);
    EXPECT_EQ(satz.SpalteBei(20), 2);
    EXPECT_EQ(satz.SpalteBei(26), 3);
    EXPECT_EQ(satz.SpalteBei(-5), 0);
}

/// What needs no setting stands where it would if it were set.
TEST(CodeZeilenSatz, ZellenStehenWieGesetzt) {
    const auto schrift = Achter(), gesetzt = Achter();
    ASSERT_GT(schrift->Zelle, 0);
    gesetzt->Zelle = 0;
    std::u16string lang;
    for (int i = 0; i < 1000; i++)
        lang += u"fi ffl -> != ist \"so\"  ";
    for (const auto& zeile : {lang, u"x\t" + lang + u"\täöü " + lang + u" 日本"}) {
        const CodeZeilenSatz a(zeile, {}, schrift), b(zeile, {}, gesetzt);
        for (int32_t i = 0; i <= a.Laenge(); i += 97) {
            ASSERT_NEAR(a.CaretX(i), b.CaretX(i), 0.01) << i;
            ASSERT_EQ(a.SpalteBei(b.CaretX(i) + 1), i);
        }
    }
}

/// Code runs from the left, whatever letters it has.
TEST(CodeZeilenSatz, WorteVonRechtsNachLinks) {
    const CodeZeilenSatz satz(u"\"שלום עולם\": 5,", {{0, 11, Global::Sprachen::CodeArt::Zeichenkette}},
                              Achter());
    EXPECT_EQ(satz.CaretX(0), 0);
    const auto erstes = satz.Strecken(1, 5), zweites = satz.Strecken(6, 10), rest = satz.Strecken(10, 15);
    ASSERT_EQ(erstes.size() + zweites.size() + rest.size(), 3u);
    EXPECT_LT(zweites[0].second, erstes[0].first);
    EXPECT_LE(erstes[0].second, rest[0].first + 0.01);
    EXPECT_EQ(satz.Strecken(0, 99).size(), 1u);
}

} // namespace Tervan::UI::Controls
