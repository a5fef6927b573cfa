/*
 * Checks the German word order against a fixed list, then checks for each pair of words that their
 * sort keys stand in the same order as the direct comparison.
 */
#include "basis/Kollation.h"

#include <gtest/gtest.h>

namespace Tervan {

TEST(Kollation, WieImWoerterbuch) {
    std::vector<std::u16string> woerter = {u"Zebra", u"Öl", u"apfel", u"Ofen", u"Äpfel", u"", u"Apfel"};
    auto sortiert = [&](const char16_t* kultur) {
        std::ranges::sort(
            woerter, [&](auto& a, auto& b) { return VergleicheWoerter(a, b, Kultur::Fuer(kultur)) < 0; });
        return woerter;
    };
    // Umlauts stand with their base letter: Öl follows Ofen because l follows f.
    EXPECT_EQ(sortiert(u"de-DE"),
              (std::vector<std::u16string>{u"", u"apfel", u"Apfel", u"Äpfel", u"Ofen", u"Öl", u"Zebra"}));
    EXPECT_EQ(VergleicheWoerter(u"a", u"a"), 0);

    woerter.insert(woerter.end(), {u"Öl", u"Öle", u"日本", std::u16string(50, u'ß'), u"co-op"});
    auto schluessel = [](const std::u16string& wort) {
        // The x in front shows that keys are appended; being the same everywhere, it doesn't
        // change the order.
        std::string bytes = "x";
        HaengeWortschluesselAn(bytes, wort, Kultur::Fuer(u"de-DE"));
        return bytes;
    };
    for (auto& a : woerter)
        for (auto& b : woerter)
            EXPECT_EQ(schluessel(a) < schluessel(b), VergleicheWoerter(a, b, Kultur::Fuer(u"de-DE")) < 0);
}

} // namespace Tervan
