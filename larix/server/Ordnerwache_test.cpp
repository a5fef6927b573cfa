/*
 * Checks Ordnerwache against real files: what a look tells of files made and deleted since the one
 * before, and that deleted folders give up their places under MaxOrdner.
 */
#include "larix/server/Ordnerwache.h"

#include "basis/dateien/Datei.h"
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
    // The .txt ending doesn't count and obj is left out. Files directly in the project folder come
    // first, then subfolders in sorted order, ganz before tief.
    EXPECT_EQ(wache.Sieh(ordner), (Aenderungen{{In(u"neu.cs"), DateiAenderung::Erzeugt},
                                               {In(u"ganz/neu/b.larix"), DateiAenderung::Erzeugt},
                                               {In(u"tief/alt.larix"), DateiAenderung::Geloescht}}));
    EXPECT_EQ(wache.Sieh(ordner), Aenderungen());
}

/// Programs make and delete them by the thousands.
TEST_F(OrdnerwacheTest, VergisstWasGegangenIst) {
    Ordnerwache wache;
    // Room for the project folder, fluechtig and tief. Were the last two not forgotten, neu would
    // find 3 of 3 places taken.
    wache.MaxOrdner = 3;
    LegeOrdnerAn(In(u"fluechtig/tief"));
    wache.Sieh(ordner);
    Loesche(In(u"fluechtig"));
    wache.Sieh(ordner);
    Schreibe(u"neu/a.cs", "");
    EXPECT_EQ(wache.Sieh(ordner),
              (std::vector<Ordnerwache::Aenderung>{{In(u"neu/a.cs"), DateiAenderung::Erzeugt}}));
}

} // namespace
} // namespace Tervan::UI::Larix::Sprachserver
