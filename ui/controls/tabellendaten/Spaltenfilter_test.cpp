/*
 * Checks which operator and value are read from a filter text, above all where operators overlap,
 * stand alone or come later in the text.
 */
#include "ui/controls/tabellendaten/Spaltenfilter.h"

#include <gtest/gtest.h>

using namespace Tervan::UI::Controls;
using enum FilterVergleich;

TEST(Spaltenfilter, OperatorenStehenAmAnfang) {
    struct Fall {
        std::u16string_view Text, Wert;
        FilterVergleich Vergleich;
    };
    // In `=<5` no longer operator fits at the start, so `=` is taken and `<5` is left as the
    // value.
    for (const auto& [text, wert, vergleich] : std::initializer_list<Fall>{
             {u" >=  10 ", u"10", GroesserGleich},
             {u"=", u"", Gleich},
             {u"<>", u"", Ungleich},
             {u"=<5", u"<5", Gleich},
             {u"<<3", u"<3", Kleiner},
             {u"<=1", u"1", KleinerGleich},
             {u">a b ", u"a b", Groesser},
             {u" a<b", u"a<b", Enthaelt},
         }) {
        const auto gelesen = Spaltenfilter::Zerlege(text);
        ASSERT_TRUE(gelesen);
        EXPECT_TRUE(gelesen->Wert == wert && gelesen->Vergleich == vergleich) << int(gelesen->Vergleich);
    }
    // Tabs are trimmed like spaces, so this text is empty and filters nothing.
    EXPECT_FALSE(Spaltenfilter::Zerlege(u" \t"));
}
