/*
 * Pins down how numbers become text and how text is read back, with tables of edge cases for the
 * plain form, for fractions and for the limits of integer types. A round trip over random bit
 * patterns covers what the tables can't. Expected texts are exact, so a change of exponent style
 * or digit count fails here.
 */
#include "basis/zahlen/Zahl.h"

#include <bit>
#include <gtest/gtest.h>
#include <random>

namespace Tervan {
namespace {

const Kultur& invariant = Kultur::Invariant();
constexpr double unendlich = std::numeric_limits<double>::infinity();

TEST(Zahl, KuerzesteForm) {
    struct {
        double wert;
        std::u16string text;
    } faelle[] = {
        {0, u"0"},
        {-0.0, u"-0"},
        {1.5, u"1.5"},
        {-0.0001, u"-0.0001"},
        {0.00001, u"1E-05"},
        {123456789012345, u"123456789012345"},
        {1e14, u"100000000000000"},
        {1e15, u"1E+15"},
        {-1.25e15, u"-1.25E+15"},
        {1234567890123456, u"1234567890123456"}, // as many digits as places
        {0.1 + 0.2, u"0.30000000000000004"},
        {1.7976931348623157e308, u"1.7976931348623157E+308"},
        {5e-324, u"5E-324"},
        {unendlich, u"Infinity"},
        {std::nan(""), u"NaN"},
    };
    for (auto& f : faelle)
        EXPECT_EQ(ZahlText(f.wert, invariant), f.text);
    // The float overload needs its own check: widened to double, 0.1f would be written as
    // 0.10000000149011612.
    EXPECT_EQ(ZahlText(0.1f, invariant), u"0.1");
    EXPECT_EQ(ZahlText(1e7f, invariant), u"1E+07");
    EXPECT_EQ(ZahlText(-1234.5, Kultur::Fuer(u"de-DE")), u"-1234,5");
    EXPECT_EQ(ZahlText(-unendlich, Kultur::Fuer(u"de-DE")), u"-∞");
}

// Goes from bits to text and back in the same culture. Comparing bits rather than values tells -0
// from 0 and lets no error in the last place through.
template <typename F, typename Bits>
void PruefeHinUndZurueck(Bits bits, const Kultur& kultur) {
    auto wert = std::bit_cast<F>(bits);
    // Infinity and NaN have no digits, and LiesZahl reads no names.
    if (!std::isfinite(wert))
        return;
    auto zurueck = LiesZahl<F>(ZahlText(wert, kultur), kultur);
    ASSERT_TRUE(zurueck);
    ASSERT_EQ(std::bit_cast<Bits>(*zurueck), bits);
}

TEST(Zahl, JedeZahlKommtZurueck) {
    std::mt19937_64 zufall(1);
    for (int i = 0; i < 20000; i++) {
        // Random bits spread over the whole range of exponents, where random values of an interval
        // would miss the tiny numbers.
        PruefeHinUndZurueck<double>(uint64_t{zufall()}, Kultur::Fuer(u"de-DE"));
        PruefeHinUndZurueck<float>(static_cast<uint32_t>(zufall()), invariant);
    }
}

// Exponents may be longer than an int can hold, and digits and exponent count together: 1 with 400
// zeros and e-50 is 1E+350, so still infinite.
TEST(Zahl, LesenVonGleitzahlen) {
    struct {
        std::u16string text;
        std::optional<double> wert;
    } faelle[] = {
        {u"\xA0 +1.5e+1\n", 15.0},
        {u".5", 0.5},
        {u"-5.", -5.0},
        {u"1e400", unendlich},
        {u"-1e99999999999999999999", -unendlich},
        {u"0." + std::u16string(400, u'0') + u"1", 0.0},
        {u"1" + std::u16string(400, u'0') + u"e-50", unendlich},
        {u"1e-99999999999999999999", 0.0},
        {u"", {}},
        {u".", {}},
        {u"e5", {}},
        {u"1e", {}},
        {u"--1", {}},
        {u"1 2", {}},
        {u"1,5", {}},
        {u"0x10", {}},
        {u"NaN", {}},
        {u"inf", {}},
        {u"1\xFF10", {}}, // a full-width digit
    };
    for (auto& f : faelle)
        EXPECT_EQ(LiesZahl(f.text, invariant), f.wert) << testing::PrintToString(f.text);
    EXPECT_EQ(LiesZahl(u"1,5", Kultur::Fuer(u"de-DE")), 1.5);
    EXPECT_EQ(LiesZahl(u"1.500", Kultur::Fuer(u"de-DE")), std::nullopt);
    // -0 equals 0 in a comparison, so the sign bit is looked at.
    EXPECT_TRUE(std::signbit(*LiesZahl(u"-0", invariant)));
}

// For a negative text the bound is the absolute value of the type's minimum: 2147483648 for
// int32_t, 0 for uint8_t. So "-1" is refused there while "-0" passes as 0.
TEST(Zahl, GanzeZahlenMitGrenzen) {
    EXPECT_EQ(LiesGanzzahl<int32_t>(u" -2147483648 "), std::numeric_limits<int32_t>::min());
    EXPECT_EQ(LiesGanzzahl<int32_t>(u"2147483648"), std::nullopt);
    EXPECT_EQ(LiesGanzzahl<int64_t>(u"-9223372036854775808"), std::numeric_limits<int64_t>::min());
    EXPECT_EQ(LiesGanzzahl<uint64_t>(u"+18446744073709551615"), std::numeric_limits<uint64_t>::max());
    EXPECT_EQ(LiesGanzzahl<uint64_t>(u"18446744073709551616"), std::nullopt);
    EXPECT_EQ(LiesGanzzahl<uint8_t>(u"256"), std::nullopt);
    EXPECT_EQ(LiesGanzzahl<uint8_t>(u"-1"), std::nullopt);
    EXPECT_EQ(LiesGanzzahl<uint8_t>(u"-0"), 0);
    for (auto text : {u"", u"-", u"1.0", u"1e2", u"1_0"})
        EXPECT_EQ(LiesGanzzahl<int>(text), std::nullopt);

    EXPECT_EQ(ZahlText(std::numeric_limits<int64_t>::min()), u"-9223372036854775808");
    EXPECT_EQ(ZahlText(uint8_t{7}), u"7");
    EXPECT_EQ(HexText(0xAB, 4), u"00AB");
    // Four is the least number of digits; longer values aren't cut.
    EXPECT_EQ(HexText(0x1F600, 4), u"1F600");
}

} // namespace
} // namespace Tervan
