/*
 * Checks the order of words, the search for them and the sort keys, with German rules where a
 * culture is named. The keys are held against the comparison itself, so both must agree.
 */
#include "basis/text/Kollation.h"

#include <gtest/gtest.h>

namespace Tervan {

TEST(Kollation, WieImWoerterbuch) {
    std::vector<std::u16string> woerter = {u"Zebra", u"Öl", u"apfel", u"Ofen", u"Äpfel", u"", u"Apfel"};
    auto sortiert = [&](const char16_t* kultur) {
        // Sorts the shared list itself and not a copy, so the later pairs start from this order.
        std::ranges::sort(
            woerter, [&](auto& a, auto& b) { return VergleicheWoerter(a, b, Kultur::Fuer(kultur)) < 0; });
        return woerter;
    };
    EXPECT_EQ(sortiert(u"de-DE"),
              (std::vector<std::u16string>{u"", u"apfel", u"Apfel", u"Äpfel", u"Ofen", u"Öl", u"Zebra"}));
    EXPECT_EQ(VergleicheWoerter(u"a", u"a"), 0);

    woerter.insert(woerter.end(), {u"Öl", u"Öle", u"日本", std::u16string(50, u'ß'), u"co-op"});
    auto schluessel = [](const std::u16string& wort) { return Wortschluessel(wort, Kultur::Fuer(u"de-DE")); };
    // Takes each pair in both directions; equal words, such as the second "Öl", must be less in
    // neither.
    for (auto& a : woerter)
        for (auto& b : woerter)
            EXPECT_EQ(schluessel(a) < schluessel(b), VergleicheWoerter(a, b, Kultur::Fuer(u"de-DE")) < 0);
}

TEST(Kollation, FindetWoerterWieSieAuchGeschriebenSind) {
    const Kultur& deutsch = Kultur::Fuer(u"de-DE");
    // The umlaut stands once as letter and combining mark and once as one character; each spelling
    // must find the other.
    for (const auto* text : {u"A\u0308pfel", u"\u00C4pfel"})
        for (const auto* wort : {u"a\u0308PF", u"\u00C4pf", u"\u00E4", u"pfel", u""})
            EXPECT_TRUE(EnthaeltWort(text, wort, deutsch));
    // Accents still count: a plain a is not an ä.
    EXPECT_FALSE(EnthaeltWort(u"\u00C4pfel", u"apf", deutsch));
    EXPECT_FALSE(EnthaeltWort(u"", u"\u00E4", deutsch));
}

TEST(Kollation, Dateinamen) {
    std::vector<std::u16string> namen = {u"Bild 10", u"bild 9", u"ähre", u"Bild 9b", u"Zahl", u"", u"Ahorn"};
    // Digits compare as a number, so 9b comes before 10, and case doesn't separate "bild 9" from
    // "Bild 9b".
    std::ranges::sort(namen, {}, [](auto& name) { return Namensschluessel(name, Kultur::Fuer(u"de-DE")); });
    EXPECT_EQ(namen, (std::vector<std::u16string>{u"", u"Ahorn", u"ähre", u"bild 9", u"Bild 9b", u"Bild 10",
                                                  u"Zahl"}));
    const std::u16string lang(1000, u'\u4e16');
    EXPECT_LT(Namensschluessel(lang), Namensschluessel(lang + u"1"));
}

} // namespace Tervan
