/*
 * Holds Decimal and Guid to their text forms. The table sends texts through Lies and, where a
 * number is expected, back through Text in de-DE, so a lost digit or a wrong rounding shows as
 * another text. After that come equality, hash, order and grouped output, and the spellings of one
 * Guid must meet in the same value.
 */
#include "basis/zahlen/Decimal.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Guid.h"
#include "basis/zahlen/Zahlformat.h"

#include <gtest/gtest.h>

namespace Tervan {

TEST(Decimal, HaeltJedeZiffer) {
    const Kultur& kultur = Kultur::Fuer(u"de-DE");
    const struct {
        const char16_t *Text, *Gelesen;
    } faelle[] = {
        {u" 0,10 ", u"0,10"},
        {u"-,5", u"-0,5"},
        {u"79228162514264337593543950335", u"79228162514264337593543950335"},
        {u"79228162514264337593543950336", nullptr},
        {u"0,12345678901234567890123456785", u"0,1234567890123456789012345678"}, // to the even neighbour
        {u"0,12345678901234567890123456775", u"0,1234567890123456789012345678"},
        {u"7,92281625142643375935439503359", u"7,922816251426433759354395034"},
        {u"1.5", nullptr},
        {u"1,5,0", nullptr},
        {u",", nullptr},
        {u"", nullptr}};
    // The case 7,92…03359 has one decimal too many. Rounded to 28 decimals its digits would be
    // those of the fourth case, which is too large, so another decimal goes and …5034 remains.
    for (const auto& [text, gelesen] : faelle) {
        const auto zahl = Decimal::Lies(text, kultur);
        // Ends the test on a mismatch, as a number read where nullptr stands would be compared
        // with a null text below.
        ASSERT_EQ(zahl.has_value(), gelesen != nullptr) << NachUtf8(text);
        if (zahl) {
            EXPECT_EQ(zahl->Text(kultur), gelesen);
        }
    }
    auto lies = [&](const char16_t* text) { return *Decimal::Lies(text, kultur); };
    EXPECT_EQ(lies(u"1,50"), lies(u"1,5"));
    // Equal values must hash alike although one keeps its trailing zero.
    EXPECT_EQ(std::hash<Decimal>{}(lies(u"1,50")), std::hash<Decimal>{}(lies(u"1,5")));
    // Both have the same digits; just the place of the comma tells them apart.
    EXPECT_LT(lies(u"-79228162514264337593543950335"), lies(u"-7,9228162514264337593543950335"));
    EXPECT_LT(lies(u"0,1000000000000000000000000001"), lies(u"0,1000000000000000000000000002"));
    // Here a half goes up, ,005 to ,01, while Lies takes it to the even neighbour.
    EXPECT_EQ(ZahlText(lies(u"1234567890123456789,005"), u"N2", kultur), u"1.234.567.890.123.456.789,01");
}

TEST(Guid, LiestAlleFormen) {
    const auto guid = Guid::Lies(u"01234567-89AB-cdef-0123-456789abcdef");
    ASSERT_TRUE(guid);
    EXPECT_EQ(guid->ToString(), u"01234567-89ab-cdef-0123-456789abcdef");
    EXPECT_EQ(Guid::Lies(u" {01234567-89ab-cdef-0123-456789abcdef} "), guid);
    EXPECT_EQ(Guid::Lies(u"0123456789abcdef0123456789abcdef"), guid);
    // Near misses: a last digit g, a brace closed by a parenthesis, a digit too many, a dash one
    // place late.
    for (const char16_t* text :
         {u"", u"0123456789abcdef0123456789abcdeg", u"{01234567-89ab-cdef-0123-456789abcdef)",
          u"01234567-89ab-cdef-0123-456789abcdef0", u"012345678-9ab-cdef-0123-456789abcdef"})
        EXPECT_FALSE(Guid::Lies(text)) << NachUtf8(text);
}

} // namespace Tervan
