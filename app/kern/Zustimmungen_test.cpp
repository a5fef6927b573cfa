/*
 * Runs the store of consents against real folders and files below a probe folder. Gilt and
 * StimmeZu each open a new store on the same zustimmungen.json, so what one has agreed to reaches
 * the other through the file alone. The stores named `alle` and `anderes` live through several
 * steps instead and show whether one that runs already sees what others have written.
 */
#include "app/kern/Zustimmungen.h"

#include "basis/dateien/Datei.h"
#include "basis/proben/Probeordner.h"

#include <filesystem>

namespace Tervan::Studio {
namespace {

// Paths are given relative to the probe folder. Both helpers pass "p" as the open folder, also for
// paths outside it such as "pp/c.larix".
class ZustimmungenTest : public Probeordner {
protected:
    bool Gilt(std::u16string_view pfad) const {
        return Zustimmungen(In(u"zustimmungen.json"))
            .GiltAsync(In(pfad), In(u"p"))
            .Ergebnis(); // after a restart
    }
    void StimmeZu(std::u16string_view pfad) const {
        Zustimmungen(In(u"zustimmungen.json")).StimmeZuAsync(In(pfad), In(u"p")).Ergebnis();
    }
};

TEST_F(ZustimmungenTest, GeltenFuerDasGeseheneProjekt) {
    Schreibe(u"aussen.csproj", ""); // above the open folder, so it doesn't count
    Schreibe(u"p/P.csproj", "");
    Schreibe(u"p/tief/a.larix", "");
    EXPECT_FALSE(Gilt(u"p/tief/a.larix"));
    StimmeZu(u"p/tief/a.larix");
    EXPECT_TRUE(Gilt(u"p/tief/a.larix"));
    EXPECT_TRUE(Gilt(u"p/b.larix"));
    EXPECT_FALSE(Gilt(u"p")) << "the folder itself is another question";

    // The consent for P.csproj stays remembered while A.csproj lies beside it, so deleting A
    // brings it back without asking again.
    Schreibe(u"p/A.csproj", "");
    EXPECT_FALSE(Gilt(u"p/tief/a.larix")) << "now it belongs to another project";
    Loesche(In(u"p/A.csproj"));
    EXPECT_TRUE(Gilt(u"p/tief/a.larix"));

    // The path p/P.csproj is the same as before, but the folder is new: consent can't rest on the
    // path alone. Moving the old folder back makes it count again.
    Verschiebe(In(u"p"), In(u"alt"));
    Schreibe(u"p/P.csproj", "");
    EXPECT_FALSE(Gilt(u"p/b.larix")) << "another folder in its place";

    Loesche(In(u"p"));
    Verschiebe(In(u"alt"), In(u"p"));
    EXPECT_TRUE(Gilt(u"p/b.larix"));
    Zustimmungen anderes(In(u"zustimmungen.json"));
    // Asked once before the consent is taken back, so that this store has an answer it could
    // wrongly hold on to.
    EXPECT_TRUE(anderes.GiltAsync(In(u"p/b.larix"), In(u"p")).Ergebnis());
    EXPECT_TRUE(Zustimmungen(In(u"zustimmungen.json")).NimmZurueckAsync(In(u"p"), {}).Ergebnis());
    EXPECT_FALSE(Gilt(u"p/b.larix"));
    EXPECT_FALSE(anderes.GiltAsync(In(u"p/b.larix"), In(u"p")).Ergebnis()) << "in a studio that runs already";
    EXPECT_FALSE(anderes.GiltAsync({}, {}).Ergebnis()) << "no folder is open";
}

TEST_F(ZustimmungenTest, ZurueckGehtAllesEinesOrdners) {
    Schreibe(u"p/tief/P.csproj", "");
    Schreibe(u"p/tief/a.larix", "");
    Schreibe(u"p/b.larix", "");
    Schreibe(u"pp/c.larix", "");
    Zustimmungen alle(In(u"zustimmungen.json"));
    EXPECT_EQ(alle.OrdnerFuerAsync(In(u"p/tief/a.larix"), In(u"p")).Ergebnis(), u"");
    EXPECT_EQ(alle.OrdnerFuerAsync(In(u"p/b.larix"), In(u"p")).Ergebnis(), In(u"p"));
    for (const char16_t* pfad : {u"p", u"p/tief/a.larix", u"pp/c.larix"})
        StimmeZu(pfad);
    EXPECT_FALSE(alle.KenntTerminalAsync(In(u"p")).Ergebnis());
    alle.MerkeTerminal(In(u"p"))();
    EXPECT_TRUE(alle.KenntTerminalAsync(In(u"p")).Ergebnis());
    EXPECT_TRUE(Gilt(u"p/b.larix")) << "it counts for what lies in the folder itself";

    // "pp" begins with the same letter as "p" but doesn't lie in it; its consent has to outlast
    // this call.
    EXPECT_TRUE(alle.NimmZurueckAsync(In(u"p"), {}).Ergebnis());
    EXPECT_FALSE(Gilt(u"p") || Gilt(u"p/tief/a.larix") || alle.KenntTerminalAsync(In(u"p")).Ergebnis());
    EXPECT_FALSE(alle.NimmZurueckAsync(In(u"p"), {}).Ergebnis()) << "there is none any more";
    EXPECT_TRUE(Gilt(u"pp/c.larix"));
    // Nothing is left in p itself, so the true comes from the second argument, a file outside p.
    EXPECT_TRUE(alle.NimmZurueckAsync(In(u"p"), In(u"pp/c.larix")).Ergebnis());
    EXPECT_FALSE(Gilt(u"pp/c.larix"));
}

TEST_F(ZustimmungenTest, GeltenAuchFuerDateienAnderswo) {
    Schreibe(u"platte/eigen/tief/a.c", "");
    Schreibe(u"platte/fremd/b.c", "");
    // The link's target is relative and therefore seen from the link's own folder: projekte/eigen
    // is platte/eigen. Consent is given by the one path and asked for by the other.
    std::filesystem::create_symlink("platte", Pfad::FuerSystem(In(u"projekte")));
    StimmeZu(u"projekte/eigen");
    Zustimmungen alle(In(u"zustimmungen.json"));
    alle.MerkeTerminal(In(u"platte/fremd"))(); // says nothing of what may run by itself
    const auto gilt = [&](std::u16string_view pfad) { return alle.GiltDarueberAsync(In(pfad)).Ergebnis(); };
    EXPECT_TRUE(gilt(u"platte/eigen"));
    EXPECT_TRUE(gilt(u"platte/eigen/tief"));
    EXPECT_FALSE(gilt(u"platte/fremd"));
    EXPECT_FALSE(gilt(u"platte"));
}

} // namespace
} // namespace Tervan::Studio
