/*
 * Holds DatenWerte to the edges of its limits: for depth, count and size, a value that just passes
 * stands beside one that just fails, and paths get good and bad examples.
 */
#include "app/protokoll/DatenWerte.h"

#include "basis/proben/Testfehler.h"

#include <gtest/gtest.h>

namespace Tervan::Studio {

TEST(DatenWerte, HabenGrenzen) {
    auto liste = [](size_t n) { return Json(Json::Liste(n, 1)); };
    Json tief = 1;
    for (int i = 0; i < 32; i++)
        tief = Json::Liste{tief};
    EXPECT_EQ(DatenWerte::Pruefe(tief), u"");
    EXPECT_EQ(DatenWerte::Pruefe(Json::Liste{tief}), u"Die Daten sind tiefer als 32 Stufen.");
    // The list itself counts as one value, so 99,999 entries make 100,000, which is just allowed.
    EXPECT_EQ(DatenWerte::Pruefe(liste(99'999)), u"");
    EXPECT_EQ(DatenWerte::Pruefe(liste(100'000)), u"Mehr als 100000 Werte.");
    EXPECT_EQ(DatenWerte::Pruefe(Json::Objekt{{u"a", Json::Lies("1e400")}}), u"Die Zahl ist zu gross.");
    EXPECT_EQ(DatenWerte::Pruefe(Json()), u"Kein JSON-Wert.");
    // The two quotation marks of the written text count too: 4,194,302 letters fill the 4,194,304
    // bytes exactly.
    EXPECT_EQ(DatenWerte::ZuJson(std::u16string((4 << 20) - 2, u'x')).AlsText()->size(), 4'194'302u);
    EXPECT_EQ(Fehlertext([] { DatenWerte::ZuJson(std::u16string((4 << 20) - 1, u'x')); }),
              "ArgumentException wert: Die Daten sind grösser als 4194304 Bytes.");
}

TEST(DatenWerte, Pfade) {
    for (auto pfad : {u"", u"a", u"a.b-c.x_1"})
        EXPECT_TRUE(DatenWerte::IstPfad(pfad));
    std::u16string lang(129, u'a');
    // The last of these has 17 names, one more than allowed.
    for (std::u16string_view pfad :
         {u"a..b", u".a", u"-a", u"a-", u"a--b", u"ä", u"a.b.c.d.e.f.g.h.i.j.k.l.m.n.o.p.q"})
        EXPECT_FALSE(DatenWerte::IstPfad(pfad));
    EXPECT_FALSE(DatenWerte::IstPfad(lang));
}

} // namespace Tervan::Studio
