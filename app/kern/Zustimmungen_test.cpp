#include "app/kern/Zustimmungen.h"

#include "basis/dateien/Datei.h"
#include "basis/proben/Probeordner.h"

namespace Tervan::Studio {
namespace {

class ZustimmungenTest : public Probeordner {
protected:
    bool Gilt(std::u16string_view pfad) const {
        return Zustimmungen(In(u"zustimmungen.json"))
            .GiltAsync(In(pfad), In(u"p"))
            .Ergebnis(); // after a restart
    }
    void Setze(std::u16string_view pfad, bool zu) const {
        Zustimmungen(In(u"zustimmungen.json")).SetzeAsync(In(pfad), In(u"p"), zu).Ergebnis();
    }
};

TEST_F(ZustimmungenTest, GeltenFuerDasGeseheneProjekt) {
    Schreibe(u"aussen.csproj", ""); // above the open folder, so it doesn't count
    Schreibe(u"p/P.csproj", "");
    Schreibe(u"p/tief/a.larix", "");
    EXPECT_FALSE(Gilt(u"p/tief/a.larix"));
    Setze(u"p/tief/a.larix", true);
    EXPECT_TRUE(Gilt(u"p/tief/a.larix"));
    EXPECT_TRUE(Gilt(u"p/b.larix"));
    EXPECT_FALSE(Gilt(u"p")) << "the folder itself is another question";

    Schreibe(u"p/A.csproj", "");
    EXPECT_FALSE(Gilt(u"p/tief/a.larix")) << "now it belongs to another project";
    Loesche(In(u"p/A.csproj"));
    EXPECT_TRUE(Gilt(u"p/tief/a.larix"));

    Verschiebe(In(u"p"), In(u"alt"));
    Schreibe(u"p/P.csproj", "");
    EXPECT_FALSE(Gilt(u"p/b.larix")) << "another folder in its place";

    Loesche(In(u"p"));
    Verschiebe(In(u"alt"), In(u"p"));
    EXPECT_TRUE(Gilt(u"p/b.larix"));
    Zustimmungen anderes(In(u"zustimmungen.json"));
    EXPECT_TRUE(anderes.GiltAsync(In(u"p/b.larix"), In(u"p")).Ergebnis());
    Setze(u"p/b.larix", false);
    EXPECT_FALSE(Gilt(u"p/b.larix"));
    EXPECT_FALSE(anderes.GiltAsync(In(u"p/b.larix"), In(u"p")).Ergebnis()) << "in a studio that runs already";
    EXPECT_FALSE(anderes.GiltAsync({}, {}).Ergebnis()) << "no folder is open";
}

} // namespace
} // namespace Tervan::Studio
