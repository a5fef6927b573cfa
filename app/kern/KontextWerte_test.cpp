/*
 * Checks that KontextWerte reports real changes only and keeps its limits.
 */
#include "app/kern/KontextWerte.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/zahlen/Zahl.h"

#include <gtest/gtest.h>

namespace Tervan::Studio {

TEST(KontextWerte, MeldetNurAenderungen) {
    KontextWerte werte;
    int meldungen = 0;
    werte.Geaendert += [&] { meldungen++; };
    werte.Setze(u"a", 5);
    EXPECT_EQ(werte.Lies(u"a"), Kontextwert(int64_t{5}));
    werte.Setze(u"a", int64_t{5});
    werte.Setze(u"b", {});
    // Only the first call counts: both fives are the same whole number, and removing the missing b
    // changes nothing.
    EXPECT_EQ(meldungen, 1);
    werte.Setze(u"a", 5.0); // of another kind
    werte.Setze(u"a", {});
    EXPECT_EQ(meldungen, 3);
    // The removed key counts as not set, so its negation holds.
    EXPECT_TRUE(werte.Gilt(*WennAusdruck::TryLies(u"!a")));
}

TEST(KontextWerte, HatGrenzen) {
    KontextWerte werte;
    EXPECT_THROW(werte.Setze(u"", true), ArgumentException);
    EXPECT_THROW(werte.Setze(std::u16string(257, u'a'), true), ArgumentException);
    for (int i = 0; i < 4096; i++)
        werte.Setze(ZahlText(i), true);
    EXPECT_THROW(werte.Setze(u"neu", true), ArgumentException);
    // A full table refuses new keys but still lets existing ones change.
    werte.Setze(u"0", u"geht");
    EXPECT_EQ(werte.Lies(u"0"), Kontextwert(u"geht"));
}

} // namespace Tervan::Studio
