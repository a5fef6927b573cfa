/*
 * Compares formatted numbers with expected texts, first from tables and then with what ICU writes
 * for random values. The tables hold cases where rounding, sign, exponent and pattern affect each
 * other; whole numbers get their own test because a double would lose digits. The last test also
 * reads texts back, which ties formatting to LiesZahl.
 */
#include "basis/zahlen/Zahlformat.h"

#include "basis/zahlen/Zahl.h"

#include <gtest/gtest.h>
#include <random>
#include <unicode/numfmt.h>

namespace Tervan {

TEST(Zahlformat, Formate) {
    const Kultur &invariant = Kultur::Invariant(), &deutsch = Kultur::Fuer(u"de-DE");
    // The rounding rows rest on the digits of the plain form: 1.005 gives 1.01, and -99.995
    // carries through to -100.00. 5e-324 with 15 places loses its one digit, so zeros remain.
    struct {
        double wert;
        std::u16string format;
        const Kultur& kultur;
        std::u16string text;
    } faelle[] = {
        {12.345, u"F2", deutsch, u"12,35"},
        {1.005, u"F2", invariant, u"1.01"}, // a little less in binary
        {2.5, u"f0", invariant, u"3"},
        {0.6, u"F0", invariant, u"1"},
        {-99.995, u"F2", invariant, u"-100.00"},
        {-0.004, u"F2", invariant, u"0.00"},
        {1e22, u"F1", invariant, u"10000000000000000000000.0"},
        {5e-324, u"F15", invariant, u"0.000000000000000"},
        {-1234567.5, u"N", deutsch, u"-1.234.567,50"},
        {999.5, u"N0", invariant, u"1,000"},
        {0.125, u"P1", deutsch, u"12,5\u00A0%"},
        {-1234.5, u"C", Kultur::Fuer(u"en-US"), u"-$1,234.50"},
        {1234.5, u"C0", Kultur::Fuer(u"de-CH"), u"CHF\u00A01’235"},
        {1234.5, u"E3", invariant, u"1.235E+003"},
        {0, u"E1", invariant, u"0.0E+000"},
        {1234.5, u"G3", invariant, u"1.23E+03"},
        {0.00012345, u"G3", invariant, u"0.000123"},
        {99.95, u"G3", invariant, u"100"},
        {1e15, u"G", invariant, u"1E+15"},
        // patterns
        {0.1 + 0.2, u"0.####", invariant, u"0.3"},
        {100, u"0.####", invariant, u"100"},
        {-0.00001, u"0.####", invariant, u"0"},
        {1234.5, u"#,##0.00 km", deutsch, u"1.234,50 km"},
        {7, u"000", invariant, u"007"},
        {0.5, u".00", invariant, u".50"},
        {0, u"#", invariant, u""},
        {0.256, u"0.#%", invariant, u"25.6%"},
        {5, u"'0 bis' 0 \\# \"Stück", invariant, u"0 bis 5 # Stück"},
        {-5, u"ca. 0 Std.", invariant, u"-ca. 5 Std."},
        // for numbers below zero, and for zero
        {-5, u"0;(0)", invariant, u"(5)"},
        {-5, u"0.0;;'- ; -'", invariant, u"-5.0"},
        {-0.04, u"0.0;(0.0);–", invariant, u"–"},
        // what means nothing
        {1.5, u"Q2", invariant, u"1.5"},
        {1.5, u"km", invariant, u"1.5"},
        {1.5, u"0-0", invariant, u"1.5"},
        {-HUGE_VAL, u"F2", deutsch, u"-∞"},
    };
    for (auto& f : faelle)
        EXPECT_EQ(ZahlText(f.wert, f.format, f.kultur), f.text) << testing::PrintToString(f.format);
}

// The limits of the 64-bit types lie beyond 2^53, so a detour through double would show in the
// last digits.
TEST(Zahlformat, GanzeZahlenBehaltenIhreZiffern) {
    const Kultur& deutsch = Kultur::Fuer(u"de-DE");
    EXPECT_EQ(GanzzahlText(INT64_MIN, u"N0", deutsch), u"-9.223.372.036.854.775.808");
    // A comma among the whole places turns groups on, wherever it stands: "#,0" works like
    // "#,##0".
    EXPECT_EQ(GanzzahlText(UINT64_MAX, u"#,0 Stück", deutsch), u"18.446.744.073.709.551.615 Stück");
    EXPECT_EQ(GanzzahlText(int64_t(0), u"F1", deutsch), u"0,0");
    EXPECT_EQ(GanzzahlText(int64_t(-1200), u"E1", deutsch), u"-1,2E+003");
}

TEST(Zahlformat, GetippteGruppen) {
    const Kultur &deutsch = Kultur::Fuer(u"de-DE"), &franzoesisch = Kultur::Fuer(u"fr-FR"),
                 &schweizer = Kultur::Fuer(u"de-CH");
    // `zahl` equals `getippt` where a dot doesn't part groups of three. The French and Swiss rows
    // use a plain blank and a straight apostrophe, as typed, instead of the separators that the
    // cultures write.
    struct {
        std::u16string getippt;
        const Kultur& kultur;
        std::u16string zahl;
    } faelle[] = {
        {u"-1.234.567,25", deutsch, u"-1234567,25"},
        {u"1.5", deutsch, u"1.5"},
        {u"1.2345", deutsch, u"1.2345"},
        {u"1234.567", deutsch, u"1234.567"},
        {u"12 345,5", franzoesisch, u"12345,5"},
        {u"1'000.5", schweizer, u"1000.5"},
        {u" 1.000 ", deutsch, u" 1000 "},
        {u"", deutsch, u""},
    };
    for (auto& f : faelle)
        EXPECT_EQ(OhneGruppen(f.getippt, f.kultur), f.zahl);
}

TEST(Zahlformat, SchreibtUndLiestWieIcuInSechsKulturen) {
    // A fixed seed, so a failure comes again with the same numbers.
    std::mt19937_64 zufall(7);
    for (const char* name : {"de-DE", "de-AT", "de-CH", "en-US", "fr-FR", "it-IT"})
        for (const auto& [format, stil, stellen] :
             {std::tuple(u"F3", UNUM_DECIMAL, 3), {u"N2", UNUM_DECIMAL, 2}, {u"P1", UNUM_PERCENT, 1}}) {
            const Kultur& kultur = Kultur::Fuer(std::u16string(name, name + 5));
            UErrorCode fehler = U_ZERO_ERROR;
            const std::unique_ptr<icu::NumberFormat> icu(
                icu::NumberFormat::createInstance(icu::Locale(name), stil, fehler));
            icu->setMinimumFractionDigits(stellen);
            icu->setMaximumFractionDigits(stellen);
            icu->setGroupingUsed(*format != u'F');
            // ICU rounds halves to even by default; this makes it round them away from zero, as
            // ZahlText does.
            icu->setRoundingMode(icu::NumberFormat::kRoundHalfUp);
            // The random 64-bit integers are scaled down by 2^40 to 2^59, so values reach from
            // about 8 million down to small fractions.
            for (int i = 0; i < 300; i++) {
                // Also numbers with few digits, whose halves are ties. Around zero, signs are not the same.
                double wert = std::ldexp(double(int64_t(zufall())), -40 - int(zufall() % 20));
                // Four decimal places can put a lone 5 right behind the last place of F3 and P1,
                // where rounding up and rounding to even differ: 0.0625 is 6.25 %.
                if (i % 2)
                    wert = std::round(wert * 1e4) / 1e4;
                if (std::abs(wert) < 0.01)
                    continue;
                icu::UnicodeString erwartet;
                icu->format(wert, erwartet);
                const std::u16string text = ZahlText(wert, format, kultur);
                EXPECT_EQ(text, std::u16string(erwartet.getBuffer(), erwartet.length())) << name << wert;
                // F writes no groups and no percent sign, so LiesZahl can read it. It must find
                // the same double as ICU's own parser does in ICU's text.
                if (*format == u'F') {
                    icu::Formattable gelesen;
                    icu->parse(erwartet, gelesen, fehler);
                    EXPECT_EQ(LiesZahl(text, kultur), gelesen.getDouble(fehler)) << name << wert;
                    // The plain form is unrounded, so it must give back `wert` itself.
                    EXPECT_EQ(LiesZahl(ZahlText(wert, kultur), kultur), wert) << name;
                }
            }
        }
}

} // namespace Tervan
