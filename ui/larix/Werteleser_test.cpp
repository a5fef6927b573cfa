/*
 * Checks Werteleser in three steps: reading text by target type, writing values back to the same
 * text, and converting data values. The first two tests run under a German culture, so a reader or
 * writer that followed the culture would show up through its decimal comma. The helper Lies
 * unboxes what TryLies returns and turns null into an empty optional, which lets the tests compare
 * plain values.
 */
#include "ui/larix/Werteleser.h"

#include "basis/zahlen/Kultur.h"
#include "basis/zahlen/TimeSpan.h"
#include "ui/core/CornerRadius.h"
#include "ui/core/Thickness.h"
#include "ui/layout/Richtung.h"
#include "ui/media/Brush.h"
#include "ui/media/PathGeometry.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Markup {
namespace {

using Layout::GridLength;

template <typename T>
std::optional<T> Lies(std::u16string_view text) {
    auto wert = Werteleser::TryLies(text, TypVon<T>());
    auto* entpackt = Entpacke<T>(wert);
    // A box that is not null must hold exactly a T, so a reader entered under the wrong type fails
    // here and does not pass as unreadable text.
    EXPECT_EQ(bool(wert), entpackt != nullptr);
    return entpackt ? std::optional(*entpackt) : std::nullopt;
}

TEST(Werteleser, LiestTexteNachDemTyp) {
    Kulturwechsel deutsch(u"de-DE");
    EXPECT_EQ(Lies<int32_t>(u" 12 "), 12);
    EXPECT_FALSE(Lies<uint8_t>(u"256") || Lies<int32_t>(u"1.5"));
    EXPECT_EQ(Lies<std::u16string>(u" x "), u" x ");
    EXPECT_EQ(Lies<bool>(u"TRUE"), true);
    EXPECT_EQ(Lies<double>(u"-1.5e2"), -150);
    // The first is beyond the range of a double, the second is not finite, and the third would be
    // one and a half in German notation.
    for (auto* text : {u"1e400", u"NaN", u"1,5", u""})
        EXPECT_FALSE(Lies<double>(text)) << testing::PrintToString(std::u16string(text));
    EXPECT_EQ(Lies<Layout::Orientation>(u" horizontal "), Layout::Orientation::Horizontal);
    EXPECT_FALSE(Lies<Layout::Orientation>(u"Schraeg"));
    // One day, two hours, three minutes and four seconds are 93,784 seconds, at ten million ticks
    // each.
    EXPECT_EQ(Lies<TimeSpan>(u"1.02:03:04")->Ticks(), 937'840'000'000);

    EXPECT_EQ(Lies<Thickness>(u"1, 2"), (Thickness{1, 2, 1, 2}));
    EXPECT_EQ(Lies<Thickness>(u"1 2 3 4"), (Thickness{1, 2, 3, 4}));
    // The first parses as three numbers, for which Rand has no case. The others fail in Zahlen: an
    // empty piece, a ninth number, and a word that is no number.
    for (auto* text : {u"1,2,3", u"1,,2", u"1 2 3 4 5 6 7 8 9", u"1;2"})
        EXPECT_FALSE(Lies<Thickness>(text)) << testing::PrintToString(std::u16string(text));

    EXPECT_EQ(Lies<GridLength>(u"2*"), GridLength::Star(2));
    EXPECT_EQ(Lies<GridLength>(u"*"), GridLength::Star());
    EXPECT_EQ(Lies<GridLength>(u"auto"), GridLength::Auto());
    EXPECT_EQ(Lies<GridLength>(u"7"), GridLength::Pixel(7));
    EXPECT_FALSE(Lies<GridLength>(u"-1") || Lies<GridLength>(u"") || Lies<GridLength>(u"-1*"));

    EXPECT_EQ(Lies<Media::Color>(u"Red"), Lies<Media::Color>(u"#F00"));
    EXPECT_FALSE(Lies<Media::Color>(u"") || Lies<Media::Color>(u"Rosig"));
    const auto pinsel = Werteleser::TryLies(u"#80FF0000", TypVon<Media::Brush>());
    EXPECT_EQ(Als<Media::SolidColorBrush>(pinsel)->Color(), (Media::Color{0x80, 0xFF, 0, 0}));
    EXPECT_TRUE(Werteleser::TryLies(u"M0,0 L1,1", TypVon<Media::PathGeometry>()));
    EXPECT_FALSE(Werteleser::TryLies(u"M0,0 Q", TypVon<Media::PathGeometry>()));
    EXPECT_FALSE(Werteleser::TryLies(u"x", UI::TervanObject::Klasse()));
}

TEST(Werteleser, SchreibtWasErLiest) {
    Kulturwechsel deutsch(u"de-DE");
    // The texts stand in the exact form that TrySchreibe produces. Other readable forms, such as
    // "1 2" for a thickness, would come back changed. The types are held by reference because the
    // reader table looks them up by address.
    const std::pair<const char16_t*, const Typ&> texte[] = {
        {u"True", TypVon<bool>()},
        {u"-12", TypVon<int32_t>()},
        {u"1.5", TypVon<double>()},
        {u"Größe", TypVon<std::u16string>()},
        {u"Vertical", TypVon<Layout::Orientation>()},
        {u"#FF0080", TypVon<Media::Color>()},
        {u"#80FF0080", TypVon<Media::Brush>()},
        {u"4", TypVon<Thickness>()},
        {u"1,2.5,1,2", TypVon<Thickness>()},
        {u"1,2,3,4", TypVon<CornerRadius>()},
        {u"Auto", TypVon<GridLength>()},
        {u"2.5*", TypVon<GridLength>()},
        {u"7", TypVon<GridLength>()},
        {u"1.02:03:04", TypVon<TimeSpan>()},
    };
    for (const auto& [text, typ] : texte)
        EXPECT_EQ(Werteleser::TrySchreibe(*Werteleser::TryLies(text, typ)), text);
    EXPECT_FALSE(Werteleser::TrySchreibe(*Verpacke(std::nan(""))));
    // A path can be read but not written, so reading does not imply a way back.
    EXPECT_FALSE(Werteleser::TrySchreibe(*Media::PathGeometry::Parse(u"M0,0 L1,1")));
    EXPECT_TRUE(Werteleser::Kennt(TypVon<Media::Brush>()));
    EXPECT_FALSE(Werteleser::Kennt(UI::TervanObject::Klasse()));
}

TEST(Werteleser, WandeltDatenwerte) {
    // Folds both outcomes into one text, so that a refusal can be compared like a value.
    auto text = [](const auto& quelle, const Typ& ziel) {
        auto wert = Werteleser::TryWandle(Verpacke(quelle), ziel);
        return wert ? (*wert)->ToString() : u"passt nicht";
    };
    const Typ &ganz = TypVon<int32_t>(), &string = TypVon<std::u16string>();
    EXPECT_EQ(text(3.0, ganz), u"3");
    EXPECT_EQ(text(3.5, ganz), u"passt nicht");
    EXPECT_EQ(text(1e10, ganz), u"passt nicht");
    // The largest int64_t is about 9.22e18, so this whole number is refused by range and not for a
    // fraction.
    EXPECT_EQ(text(9.3e18, TypVon<int64_t>()), u"passt nicht");
    EXPECT_EQ(text(int64_t(5), string), u"5");
    EXPECT_EQ(text(int64_t(-1), TypVon<uint8_t>()), u"passt nicht");
    EXPECT_EQ(text(true, ganz), u"passt nicht");
    EXPECT_EQ(text(true, string), u"True");
    EXPECT_EQ(text(0.5, string), u"0.5");
    EXPECT_EQ(text(u"Vertical", TypVon<Layout::Orientation>()), u"Vertical");
    // Objekt takes other values unchanged, but an infinite double is still refused.
    EXPECT_EQ(text(std::numeric_limits<double>::infinity(), Objekt::Klasse()), u"passt nicht");

    // Null fits a string by itself, but an integer only when the caller allows it with the last
    // argument.
    EXPECT_TRUE(Werteleser::TryWandle(nullptr, string));
    EXPECT_FALSE(Werteleser::TryWandle(nullptr, ganz));
    EXPECT_TRUE(Werteleser::TryWandle(nullptr, ganz, true));
}

} // namespace
} // namespace Tervan::UI::Markup
