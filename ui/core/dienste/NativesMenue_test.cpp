/*
 * Checks how labels are split into canonical text, plain text and access key, and how entries are
 * found by number in a nested menu.
 */
#include "ui/core/dienste/NativesMenue.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Dienste {

TEST(NativesMenueTest, ZugriffstastenWerdenAusDerBeschriftungGelesen) {
    struct Fall {
        std::u16string_view Text, Kanonisch, Klar;
        char16_t Taste;
    };
    // The cases in turn: a key at the start, one inside a word, a doubled mark, a second mark, a
    // mark before a character that cannot be a key, a mark at the end, and a key outside ASCII.
    const Fall faelle[] = {
        {u"_Datei", u"_Datei", u"Datei", u'D'},
        {u"Spei_chern", u"Spei_chern", u"Speichern", u'C'},
        {u"a__b", u"a__b", u"a_b", 0},
        {u"_Eins _zwei", u"_Eins zwei", u"Eins zwei", u'E'},
        {u"_-Strich", u"-Strich", u"-Strich", 0},
        {u"Ende_", u"Ende__", u"Ende_", 0},
        {u"_ähnlich", u"_ähnlich", u"ähnlich", u'Ä'},
    };
    for (const Fall& fall : faelle) {
        const auto b = NativesMenue::Zerlege(fall.Text);
        EXPECT_EQ(b.Text, fall.Kanonisch);
        EXPECT_EQ(b.Klartext, fall.Klar);
        EXPECT_EQ(b.Zugriffstaste, fall.Taste);
    }
    EXPECT_EQ(NativesMenue::Zerlege(std::u16string(300, u'x')).Klartext.size(), 256u);
}

TEST(NativesMenueTest, EintraegeWerdenNachIhrerNummerGefunden) {
    std::vector<NativerMenueeintrag> eintraege(3);
    eintraege[0].Id = 1;
    eintraege[1].Id = 2;
    eintraege[1].Kinder.resize(2);
    eintraege[1].Kinder[0].Id = 3;
    eintraege[1].Kinder[1].Id = 4;
    eintraege[2].Id = 5;
    EXPECT_EQ(NativesMenue::Finde(eintraege, 4), &eintraege[1].Kinder[1]);
    // As 5 is greater than 2, the children of the second entry are searched in vain before the
    // third is reached.
    EXPECT_EQ(NativesMenue::Finde(eintraege, 5), &eintraege[2]);
    EXPECT_EQ(NativesMenue::Finde(eintraege, 6), nullptr);
}

} // namespace Tervan::UI::Dienste
