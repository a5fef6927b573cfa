/*
 * Checks conditions over context keys with two tables, one of expressions with the result they
 * must give, one of broken texts with the exact message. Each row goes through TryLies, and those
 * of the first table are then evaluated with a lookup over a small map.
 */
#include "app/protokoll/WennAusdruck.h"

#include "basis/zahlen/Kultur.h"

#include <map>

#include <gtest/gtest.h>

namespace Tervan::Studio {

TEST(WennAusdruck, Gilt) {
    Kulturwechsel deutsch(u"de-DE"); // numbers don't follow it
    std::map<std::u16string_view, Kontextwert> werte = {
        {u"ja", true},         {u"nein", false},    {u"text", u"1"}, {u"leer", u""},
        {u"eins", int64_t{1}}, {u"einsKomma", 1.0}, {u"halb", 1.5},  {u"a.b-c_1", true},
    };
    // Asking contains first keeps werte[k] from adding the missing key. Such a key gives
    // monostate, which doesn't hold by itself, yet isn't equal to false either.
    auto lies = [&](std::u16string_view k) { return werte.contains(k) ? werte[k] : Kontextwert(); };
    struct {
        std::u16string_view ausdruck;
        bool gilt;
    } faelle[] = {
        {u"ja && a.b-c_1", true},
        {u"ja && fehlt", false},
        {u"fehlt || nein || text", true},
        {u"ja || ja && nein", true}, // && binds tighter
        {u"(ja || ja) && nein", false},
        {u"fehlt == false", false},
        {u"fehlt == auchNicht", true},
        {u"!fehlt == false", true}, // negates the whole comparison
        {u"!!ja", true},
        {u"text == '1'", true},
        {u"text == 1", false},
        {u"ja == 'true'", false},
        {u"ja == 1", false},
        {u"eins == 1 && einsKomma == 1 && einsKomma != 2", true},
        {u"halb == 1.5 && halb == 15e-1", true},
        {u"leer || nein || 0 || -0.0", false},
        {u"\t-1\n", true},
    };
    for (auto& f : faelle) {
        auto ausdruck = WennAusdruck::TryLies(f.ausdruck);
        // Gilt and ToString need a value, so a row that doesn't parse ends the test here.
        ASSERT_TRUE(ausdruck);
        EXPECT_EQ(ausdruck->Gilt(lies), f.gilt) << testing::PrintToString(f.ausdruck);
        EXPECT_EQ(ausdruck->ToString(), f.ausdruck);
    }
}

TEST(WennAusdruck, NenntDenErstenFehler) {
    // Both limits are inclusive: 16 negations still parse and a 17th level fails, be it another !
    // or a bracket; 512 characters pass and 513 don't.
    std::u16string tief(16, u'!');
    EXPECT_TRUE(WennAusdruck::TryLies(tief + u"a") && WennAusdruck::TryLies(std::u16string(512, u'a')));
    // Positions count from 1: in "a && *" the star has index 5 and is reported at 6; for "(a" the
    // missing bracket is at 3, one past the end.
    struct {
        std::u16string ausdruck, meldung;
    } faelle[] = {
        {u" \t", u"Der Ausdruck ist leer."},
        {std::u16string(513, u'a'), u"Der Ausdruck hat mehr als 512 Zeichen."},
        {tief + u"!a", u"Der Ausdruck ist tiefer als 16 Stufen."},
        {tief + u"(a)", u"Der Ausdruck ist tiefer als 16 Stufen."},
        {u"a &&", u"Am Ende fehlt ein Wert."},
        {u"a && *", u"An Stelle 6 wird ein Wert erwartet, nicht „*“."},
        {u"'abc", u"Der Text ab Stelle 1 ist nicht geschlossen."},
        {u"(a", u"An Stelle 3 fehlt „)“."},
        {u"1,5", u"Unerwartetes Zeichen an Stelle 2."},
        {u"a == 1.5.1", u"„1.5.1“ ist keine Zahl."},
        {u"a b", u"Unerwartetes Zeichen an Stelle 3."},
        {u"a == b == c", u"Unerwartetes Zeichen an Stelle 8."},
    };
    for (auto& f : faelle) {
        std::u16string meldung;
        EXPECT_FALSE(WennAusdruck::TryLies(f.ausdruck, &meldung));
        EXPECT_EQ(meldung, f.meldung);
    }
}

} // namespace Tervan::Studio
