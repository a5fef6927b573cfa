/*
 * Runs compiler output line by line through a Fundleser over small sources written for the test,
 * and compares what it finds as short strings. The helper collects the findings through the
 * callback and closes the stream before it returns, so what was still open is in the list as well.
 * One test is about turning a compiler's column into an index into the text, the other about
 * moving an error in a header to the line of the user's that led there.
 */
#include "app/kern/Fundleser.h"

#include "basis/dateien/Dateiuri.h"
#include "basis/proben/Probeordner.h"
#include "basis/text/Text.h"

namespace Tervan::Studio {

class FundleserTest : public Probeordner {
protected:
    /// As "name:line:column message", from 1 on, and the column as an index into the text.
    std::vector<std::string> Lies(std::u16string_view ausgabe) {
        std::vector<std::string> funde;
        const Fehlerleser muster({{u"$cc"}});
        const Makeordner ordner(In(u"w"));
        Fundleser leser(muster, ordner, u"q", In(u"w"), [&](const SprachDiagnose& d) {
            const std::u16string pfad = Dateiuri::Pfad(d.Uri).value_or(u"");
            funde.push_back(
                NachUtf8(Verbinde(pfad.substr(pfad.rfind(u'/') + 1), u":", d.Bereich.Start.Line + 1, u":",
                                  d.Bereich.Start.Character, u" ", d.Meldung)));
        });
        for (std::u16string_view zeile : Teile(ausgabe, u'\n'))
            leser.Lies(zeile);
        leser.Schliesse();
        return funde;
    }
    using Funde = std::vector<std::string>;
};

TEST_F(FundleserTest, FindetDieSpalteImText) {
    // The plus sign is what both compilers point at, index 8 in this text. With tab stops at eight
    // it stands in visible column 23; counted in bytes, where ä takes two, in column 10.
    Schreibe(u"w/a.c", "\t\ta = ä + *s;\n");
    // GCC names the column in which its arrow stands, clang counts bytes.
    EXPECT_EQ(
        Lies(u"a.c:1:23: error: gcc\n    1 |                 a = ä + *s;\n      |                       ^\n"),
        (Funde{"a.c:1:8 gcc"}));
    EXPECT_EQ(Lies(u"a.c:1:10: error: clang\n                a = ä + *s;\n                      ^\n"),
              (Funde{"a.c:1:8 clang"}));
    EXPECT_EQ(Lies(u"a.c:1:4: error: eins\na.c:9:4: error: zwei\n"), (Funde{"a.c:1:3 eins", "a.c:9:3 zwei"}));
}

TEST_F(FundleserTest, FuehrtAusVorlagenZurEigenenZeile) {
    Schreibe(u"w/a.cpp", "");
    Schreibe(u"lib/v.h", "");
    const std::u16string v = In(u"lib/v.h");
    const std::string aus = " (" + NachUtf8(v) + ":7)";
    // Of the user's two lines the first, 5:12, is nearest to the error and wins over 9:1. It
    // serves both errors that follow, until an error in a.cpp itself ends it; the last one
    // therefore stays in v.h.
    EXPECT_EQ(Lies(Verbinde(v, u": In instantiation of 'X':\n", v, u":3:4:   required from 'Y'\n",
                            u"a.cpp:5:12:   required from 'Z'\na.cpp:9:1:   required from here\n", v,
                            u":7:2: error: eins\n  7 |  x\n    |  ^\n", v, u":7:3: error: zwei\n",
                            u"a.cpp:2:1: error: eigener\n", v, u":7:1: error: ohne\n")),
              (Funde{"a.cpp:5:11 eins" + aus, "a.cpp:5:11 zwei" + aus, "a.cpp:2:0 eigener", "v.h:7:0 ohne"}));
    // The next header of the same source, and one of another.
    EXPECT_EQ(
        Lies(Verbinde(u"a.cpp:9:1:   required from here\n", v, u":7:2: error: eins\n",
                      u"In file included from ", v, u":3,\n                 from a.cpp:2:\n", v,
                      u":7:3: error: zwei\nIn file included from b.cpp:1:\n", v, u":7:4: error: drei\n")),
        (Funde{"a.cpp:9:0 eins" + aus, "a.cpp:9:0 zwei" + aus, "v.h:7:3 drei"}));
    // A source from beside the folder, which is built here as well.
    Schreibe(u"lib/u.cpp", "");
    // Like v.h, u.cpp lies outside the project folder, yet its error keeps its own place and isn't
    // moved to a.cpp:9.
    EXPECT_EQ(Lies(Verbinde(u"a.cpp:9:1:   required from here\n", v, u":7:2: warning: eins\n",
                            In(u"lib/u.cpp"), u":2:5: error: zwei\n")),
              (Funde{"a.cpp:9:0 eins" + aus, "u.cpp:2:4 zwei"}));
}

} // namespace Tervan::Studio
