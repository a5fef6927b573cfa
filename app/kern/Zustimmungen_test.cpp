#include "app/kern/Zustimmungen.h"

#include "basis/dateien/Datei.h"
#include "basis/proben/Probeordner.h"

namespace Tervan::Studio {
namespace {

using ZustimmungenTest = Probeordner;

TEST_F(ZustimmungenTest, GeltenFuerDasGeseheneProjekt) {
    Schreibe(u"p/P.csproj", "");
    Schreibe(u"p/tief/a.larix", "");
    const std::u16string seite = In(u"p/tief/a.larix"), datei = In(u"zustimmungen.json");
    EXPECT_FALSE(Zustimmungen(datei).Gilt(seite));
    Zustimmungen(datei).Setze(seite, true);
    EXPECT_TRUE(Zustimmungen(datei).Gilt(seite)) << "after a restart";
    EXPECT_TRUE(Zustimmungen(datei).Gilt(In(u"p/b.larix")));

    Schreibe(u"p/A.csproj", "");
    EXPECT_FALSE(Zustimmungen(datei).Gilt(seite)) << "now it belongs to another project";
    Loesche(In(u"p/A.csproj"));
    EXPECT_TRUE(Zustimmungen(datei).Gilt(seite));

    Verschiebe(In(u"p"), In(u"alt"));
    Schreibe(u"p/P.csproj", "");
    EXPECT_FALSE(Zustimmungen(datei).Gilt(In(u"p/b.larix"))) << "another folder in its place";

    Loesche(In(u"p"));
    Verschiebe(In(u"alt"), In(u"p"));
    EXPECT_TRUE(Zustimmungen(datei).Gilt(seite));
    Zustimmungen(datei).Setze(seite, false);
    EXPECT_FALSE(Zustimmungen(datei).Gilt(seite));
}

} // namespace
} // namespace Tervan::Studio
