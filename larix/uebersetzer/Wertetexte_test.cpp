/*
 * Checks the conversion of attribute texts into C# expressions against tables of inputs and
 * expected results. Pruefe folds the two outcomes of a conversion into one string, the expression
 * or "!" and the reason, so accepted and refused texts can stand in the same table. Functions that
 * need more than the text and the reason, such as a type or the allowed counts, are wrapped in a
 * lambda that supplies it. The wording of the reasons is compared too, so a changed message breaks
 * these tests as much as a changed expression.
 */
#include "larix/uebersetzer/Wertetexte.h"

#include "basis/text/Text.h"

#include <gtest/gtest.h>

using namespace Tervan;
using namespace Tervan::UI::Larix;
using CSharp::SpecialType;

namespace {

// Holds views only, so the strings behind them must outlive the call of Pruefe. Sums such as
// `datum + "9: …"` do, because temporaries live until the end of the full expression.
struct Fall {
    std::string_view Text, Ergebnis; // the expression, or the reason with "!" in front
};

// `wandle` is called with the UTF-16 text and a place for the reason, and returns an optional
// expression.
template <typename F>
void Pruefe(std::initializer_list<Fall> faelle, F&& wandle) {
    for (const Fall& fall : faelle) {
        // Fresh for each row, so that a reason left by one row can't pass for that of the next.
        std::u16string grund;
        auto ausdruck = wandle(VonUtf8(fall.Text), grund);
        EXPECT_EQ(ausdruck ? NachUtf8(*ausdruck) : "!" + NachUtf8(grund), fall.Ergebnis) << fall.Text;
    }
}

} // namespace

TEST(Wertetexte, WandeltZahlen) {
    // Leading zeros and a plus sign vanish, and the suffix follows the type: U for UInt32, L for
    // Int64. A number of 25 digits is still reported as out of range, while one of 40 digits is no
    // longer taken for an integer.
    const std::tuple<SpecialType, std::string_view, std::string_view> ganze[] = {
        {SpecialType::Int32, "12", "12"},
        {SpecialType::Int32, "+007", "7"},
        {SpecialType::Int32, "-0", "0"},
        {SpecialType::Int32, "1.5", "!Ganzzahl erwartet."},
        {SpecialType::Int32, "", "!Ganzzahl erwartet."},
        {SpecialType::Byte, "300", "!Die Zahl liegt ausserhalb von 0 bis 255."},
        {SpecialType::SByte, "-128", "-128"},
        {SpecialType::UInt32, "4000000000", "4000000000U"},
        {SpecialType::Int64, "-9223372036854775808", "-9223372036854775808L"},
        {SpecialType::UInt64, "-1", "!Die Zahl liegt ausserhalb von 0 bis 18446744073709551615."},
        {SpecialType::Int32, "1234567890123456789012345",
         "!Die Zahl liegt ausserhalb von -2147483648 bis 2147483647."},
        {SpecialType::Int32, "1234567890123456789012345678901234567890", "!Ganzzahl erwartet."},
    };
    for (auto [typ, text, ergebnis] : ganze)
        Pruefe({{text, ergebnis}},
               [&](const auto& t, auto& grund) { return Wertetexte::Ganzzahl(t, typ, grund); });

    // Auto is case-sensitive here and becomes NaN. 1e39 exceeds the largest float, about 3.4e38,
    // and is refused instead of becoming infinity. Decimal keeps trailing zeros but has at most 28
    // places, so the last digits 15 round to 2. 7922816251426433759354395033.65 can't even keep
    // one place, since its digits would then exceed 79228162514264337593543950335, and it rounds
    // to a whole number ending in 34.
    const std::tuple<SpecialType, std::string_view, std::string_view> gebrochene[] = {
        {SpecialType::Double, "1", "1.0"},
        {SpecialType::Double, "-0.1", "-0.1"},
        {SpecialType::Double, "1e20", "1E+20"},
        {SpecialType::Double, "Auto", "double.NaN"},
        {SpecialType::Double, "auto", "!Zahl erwartet (Punkt als Dezimaltrenner; auch Auto, NaN, Infinity)."},
        {SpecialType::Double, "1,5", "!Zahl erwartet (Punkt als Dezimaltrenner; auch Auto, NaN, Infinity)."},
        {SpecialType::Single, "0.1", "0.1F"},
        {SpecialType::Single, "-Infinity", "float.NegativeInfinity"},
        {SpecialType::Single, "1e39", "!Zahl erwartet (Punkt als Dezimaltrenner; auch Auto, NaN, Infinity)."},
        {SpecialType::Decimal, "1.50", "1.50M"},
        {SpecialType::Decimal, "-1.5e3", "-1500M"},
        {SpecialType::Decimal, "1E-3", "0.001M"},
        {SpecialType::Decimal, "0.00000000000000000000000000015", "0.0000000000000000000000000002M"},
        {SpecialType::Decimal, "79228162514264337593543950335", "79228162514264337593543950335M"},
        {SpecialType::Decimal, "79228162514264337593543950336", "!Dezimalzahl erwartet."},
        {SpecialType::Decimal, "7922816251426433759354395033.65", "7922816251426433759354395034M"},
    };
    for (auto [typ, text, ergebnis] : gebrochene)
        Pruefe({{text, ergebnis}},
               [&](const auto& t, auto& grund) { return Wertetexte::Kommazahl(t, typ, grund); });
}

TEST(Wertetexte, WandeltDatenUndAdressen) {
    const std::string datum =
        "!Datum wie yyyy-MM-dd, yyyy-MM-ddTHH:mm oder yyyy-MM-ddTHH:mm:ss (ISO 8601) erwartet. Stelle ";
    // Positions count from 1. The impossible day 30 is reported where the day begins, at 9, and a
    // text of 12 characters that breaks off is reported at 13, just behind its end. The year is
    // checked before the month: 0000-13-01 complains about the year alone.
    Pruefe({{"2024-02-29", "new global::System.DateTime(2024, 2, 29)"},
            {"2024-01-02T03:04", "new global::System.DateTime(2024, 1, 2, 3, 4, 0)"},
            {"2024-02-30", datum + "9: Der Monat 2024-02 hat 29 Tage."},
            {"2024-2-3", datum + "7: Ziffer erwartet."},
            {"2024-12-24 1", datum + "11: „T“ erwartet."},
            {"2024-12-24T1", datum + "13: Der Text ist unvollständig."},
            {"2024-12-24T10:11:12Z", datum + "20: Unerwartetes Zeichen am Ende."},
            {"0000-13-01", datum + "1: Das Jahr muss von 0001 bis 9999 reichen."}},
           Wertetexte::Datum);
    // 1 day, 2 hours, 3 minutes and 4 seconds are 86400 + 7200 + 180 + 4 = 93784 seconds, at
    // 10,000,000 ticks each.
    Pruefe({{"1.02:03:04", "global::System.TimeSpan.FromTicks(937840000000L)"}}, Wertetexte::Zeitspanne);
    const std::string adresse = " (absolut wie https://… oder relativ wie seite.html).";
    // A space is refused in the host but accepted in the path, even behind an IPv6 address with a
    // port. Port 70000 fails because ports end at 65535.
    Pruefe(
        {{"seite.html", "new global::System.Uri(\"seite.html\", global::System.UriKind.RelativeOrAbsolute)"},
         {"", "!Adresse erwartet" + adresse},
         {"http://", "!Keine gültige Adresse" + adresse},
         {"http://a b/", "!Keine gültige Adresse" + adresse},
         {"http://[::1]:80/a b",
          "new global::System.Uri(\"http://[::1]:80/a b\", global::System.UriKind.RelativeOrAbsolute)"},
         {"http://www..de/", "!Keine gültige Adresse" + adresse},
         {"http://a=b/", "!Keine gültige Adresse" + adresse},
         {"c:a.png", "!Keine gültige Adresse" + adresse},
         {"http://a:70000", "!Keine gültige Adresse" + adresse}},
        Wertetexte::Adresse);
}

TEST(Wertetexte, WandeltFarbenUndLaengen) {
    // In the short form each digit is doubled, so F00 gives FF, 00, 00, and a missing alpha
    // becomes FF. With eight digits alpha comes first: 12 in #12345678. Five digits fit none of
    // the forms.
    Pruefe({{"#F00", "global::Tervan.UI.Media.Color.FromArgb(0xFF, 0xFF, 0x00, 0x00)"},
            {"#12345678", "global::Tervan.UI.Media.Color.FromArgb(0x12, 0x34, 0x56, 0x78)"},
            {"red", "global::Tervan.UI.Media.Color.FromArgb(0xFF, 0xFF, 0x00, 0x00)"},
            {"#12345", "!Farbe als #RGB, #ARGB, #RRGGBB, #AARRGGBB oder als englischer Farbname (Red, "
                       "CornflowerBlue, Transparent …) erwartet."}},
           Wertetexte::Farbe);
    // Unlike the Auto of a double, this one may be written in lower case. A star without a number
    // has the weight 1.
    Pruefe({{"auto", "global::Tervan.UI.Layout.GridLength.Auto"},
            {"*", "global::Tervan.UI.Layout.GridLength.Star(1.0)"},
            {"2*", "global::Tervan.UI.Layout.GridLength.Star(2.0)"},
            {"30", "global::Tervan.UI.Layout.GridLength.Pixel(30.0)"},
            {"-1", "!Auto, *, n* oder eine Zahl ab 0 erwartet."}},
           Wertetexte::Gitterlaenge);
    // Tasten wants the Steckbrief of the gesture type, so a tiny project declares one. Its Key
    // lists just None and S, yet Entf is accepted below.
    const auto projekt = CSharp::Compilation::Create(
        u"P", {CSharp::SyntaxTree::ParseText(u"class KeyGesture { } enum Key { None, S }")}, {});
    const Steckbrief& geste = *Typkunde::Zu(*projekt).Finde(u"KeyGesture");
    const std::string falsch = "!Tastenkombination erwartet, etwa „Ctrl+S“, „Shift+F10“ oder „F5“.";
    // The text goes into the expression as it was written, German key names included, and
    // KeyGesture.Parse reads it when the generated code runs.
    Pruefe({{"Ctrl+S", "global::Tervan.UI.Eingabe.KeyGesture.Parse(\"Ctrl+S\")"},
            {"strg+Entf", "global::Tervan.UI.Eingabe.KeyGesture.Parse(\"strg+Entf\")"},
            {"Ctrl+ ", falsch},
            {"Ctrl+Foo", falsch},
            {"Ctrl+Strg+S", falsch}, // the same key
            {"Foo+S", falsch}},
           [&](const auto& t, auto& grund) { return Wertetexte::Tasten(t, geste, grund); });
}

TEST(Wertetexte, LiestListenVonZahlen) {
    // White space and a single comma both separate numbers, also mixed, but two commas in a row
    // are an error and not a zero. Three numbers fail because only 1, 2 or 4 are allowed by the
    // lambda.
    Pruefe({{"4", "new T(4.0)"},
            {" 1,2 3\t4", "new T(1.0, 2.0, 3.0, 4.0)"},
            {"1,,2", "!Leeres Element in der Zahlenliste (doppeltes, führendes oder abschliessendes Komma)."},
            {"1,2,3", "!1 oder 2 oder 4 Zahlen erwartet."},
            {"1,x", "!„x“ ist keine endliche Zahl."}},
           [](const auto& text, auto& grund) {
               return Wertetexte::Zahlenreihe(text, u"T", {1, 2, 4}, grund);
           });
    // Here the reasons carry a position, counted from 1 with white space included: in "1 , ,2" the
    // second comma is the fifth character. A number missing at the end is reported one behind the
    // text, so at 3 for "1,".
    Pruefe({{"4 2", "new global::Tervan.UI.Media.DoubleCollection(new double[] { 4.0, 2.0 })"},
            {",1", "!Unerwartetes Komma (Stelle 1)."},
            {"1 , ,2", "!Unerwartetes Komma (Stelle 5)."},
            {"1,", "!Nach dem Komma fehlt eine Zahl (Stelle 3)."},
            {"1 x", "!„x“ ist keine endliche Zahl (Stelle 3)."}},
           Wertetexte::Zahlenliste);
    // Numbers are taken in pairs, so an odd count leaves an x without its y.
    Pruefe({{"1,2", "new global::Tervan.UI.Media.PointCollection(new global::Tervan.UI.Media.Point[] { new "
                    "global::Tervan.UI.Media.Point(1.0, 2.0) })"},
            {"1,2 3", "!Zu x=3.0 fehlt der y-Wert (Stelle 6)."}},
           Wertetexte::Punktliste);
    std::u16string viele, grund;
    // The bound is inclusive and gives 1001 points. For a list this long the expression hands the
    // text to PointCollection.Parse instead of creating each point in an array.
    for (int i = 0; i <= 1'000; i++)
        viele += u"1,2 ";
    // Compares just the beginning, as the rest of the expression repeats the long input.
    EXPECT_TRUE(Wertetexte::Punktliste(viele, grund)
                    ->starts_with(u"global::Tervan.UI.Media.PointCollection.Parse(\"1,2 "));
}
