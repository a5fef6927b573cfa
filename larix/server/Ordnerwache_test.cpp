#include "larix/server/Ordnerwache.h"

#include "basis/proben/Probeordner.h"

namespace Tervan::UI::Larix::Sprachserver {
namespace {

using OrdnerwacheTest = Probeordner;

TEST_F(OrdnerwacheTest, BemerktWasKommtUndGeht) {
    using Aenderungen = std::vector<Ordnerwache::Aenderung>;
    Ordnerwache wache;
    Schreibe(u"alt.cs", "");
    Schreibe(u"tief/alt.larix", "");
    EXPECT_EQ(wache.Sieh(ordner), Aenderungen());
    Schreibe(u"neu.cs", "");
    Schreibe(u"egal.txt", "");
    Schreibe(u"obj/erzeugt.cs", "");
    Schreibe(u"ganz/neu/b.larix", "");
    Loesche(In(u"tief"));
    EXPECT_EQ(wache.Sieh(ordner), (Aenderungen{{In(u"neu.cs"), DateiAenderung::Erzeugt},
                                               {In(u"ganz/neu/b.larix"), DateiAenderung::Erzeugt},
                                               {In(u"tief/alt.larix"), DateiAenderung::Geloescht}}));
    EXPECT_EQ(wache.Sieh(ordner), Aenderungen());
}

} // namespace
} // namespace Tervan::UI::Larix::Sprachserver
