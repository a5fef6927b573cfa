/*
 * Checks when opening a folder raises the event, and which patterns the search finds in a small
 * tree on disk. The tree has one trap for each limit: depth, skipped folders, links and letter
 * case.
 */
#include "app/kern/Arbeitsbereich.h"

#include "basis/proben/Probeordner.h"

#include <filesystem>

namespace Tervan::Studio {

class ArbeitsbereichTest : public Probeordner {};

TEST_F(ArbeitsbereichTest, OeffnenUndSchliessen) {
    Arbeitsbereich a;
    int geaendert = 0;
    a.Geaendert += [&] { geaendert++; };
    a.Oeffne(In(u"x/../y"));
    // This is the folder that is already open, so only the first call and the closing one count:
    // two events.
    a.Oeffne(In(u"y"));
    EXPECT_EQ(a.Einstellungsdatei(), In(u"y/.tstudio/einstellungen.json"));
    a.Oeffne(u"");
    EXPECT_EQ(a.Einstellungsdatei(), u"");
    EXPECT_EQ(geaendert, 2);
}

TEST_F(ArbeitsbereichTest, FindetEreignisse) {
    // "vier.x" lies in a folder of depth 4 and is found; "fuenf.y" is one deeper and isn't.
    for (auto datei :
         {u"oben.cs", u"1/2/3/Tief.CS", u"1/2/3/4/vier.x", u"1/2/3/4/5/fuenf.y", u"Bin/z.weg", u"a+b.c"})
        Schreibe(datei, "");
    std::filesystem::create_directory_symlink("/etc", std::filesystem::path(In(u"verweis")));
    using Texte = std::vector<std::u16string>;
    auto finde = [&](std::u16string muster) {
        return !FindeArbeitsbereichsereignisse(ordner, {u"arbeitsbereich:" + muster}).empty();
    };
    for (auto muster :
         {u"oben.cs", u"tief.cs", u"**/oben.cs", u"**/tief.cs", u"1/**", u"1/*/3/tief.?s", u"vier.*"})
        EXPECT_TRUE(finde(muster)) << testing::PrintToString(muster);
    // "*" doesn't cross "/", relative paths don't begin with one, a dot stands for itself, and
    // "ben.cs" must match the whole name.
    for (auto muster : {u"*.y", u"*.weg", u"passwd", u"1/*.cs", u"/oben.cs", u"obenxcs", u"ben.cs"})
        EXPECT_FALSE(finde(muster)) << testing::PrintToString(muster);
    Texte doppelt = {u"arbeitsbereich:vier.x", u"arbeitsbereich:oben.cs", u"arbeitsbereich:oben.cs",
                     u"beimStart"};
    EXPECT_EQ(FindeArbeitsbereichsereignisse(ordner, doppelt),
              (Texte{u"arbeitsbereich:oben.cs", u"arbeitsbereich:vier.x"}));
    EXPECT_TRUE(FindeArbeitsbereichsereignisse(In(u"fehlt"), doppelt).empty());
}

} // namespace Tervan::Studio
