/*
 * Checks the reader against sample lines of the tools it knows, with each diagnosis flattened to
 * one string for comparison. The helper builds a new reader for each line, so no case depends on
 * another. A second test, for Makeordner, follows the folders that make enters and leaves.
 */
#include "app/kern/Fehlerleser.h"

#include "app/kern/Makeordner.h"

#include "basis/text/Text.h"

#include <gtest/gtest.h>

namespace Tervan::Studio {

/// As "uri:line:column severity code message", with the folder of the workspace left out.
static std::string Lies(const std::vector<Fehlermuster>& muster, std::u16string_view zeile) {
    auto d = Fehlerleser(muster).Lies(zeile, u"/w", u"q");
    // An empty string stands for no finding, which the cases use for lines that must not match.
    if (!d)
        return "";
    EXPECT_EQ(d->Sprache, u"q");
    // Positions count from 0, so "(7,3)" appears as "6:2"; a missing code appears as "-". For the
    // severity, 1 is an error, 2 a warning and 3 a hint.
    return NachUtf8(Verbinde(d->Uri, u":", d->Bereich.Start.Line, u":", d->Bereich.Start.Character, u" ",
                             static_cast<int32_t>(d->Schwere), u" ", d->Code.value_or(u"-"), u" ",
                             d->Meldung));
}

TEST(Fehlerleser, KenntDieWerkzeuge) {
    // The last cases use expressions of their own: one without groups, one with a severity alone,
    // and "(", which doesn't compile and therefore finds nothing.
    struct {
        std::u16string muster, zeile;
        std::string diagnose;
    } faelle[] = {
        {u"$msbuild", u"  12>Seite.cs(7,3): error CS0103: Das fehlt. [/w/p.csproj]",
         "file:///w/Seite.cs:6:2 1 CS0103 Das fehlt."},
        {u"$msbuild", u"a/../b c.cs(0): WARNING X1: y", "file:///w/b%20c.cs:0:0 2 X1 y"},
        {u"$msbuild", u"MSBUILD : error MSB1009: Die Datei fehlt.", ":0:0 1 MSB1009 Die Datei fehlt."},
        {u"$msbuild", u"Alles gut.", ""},
        {u"$tsc", u"src/a.ts:12:5 - error TS2304: Cannot find name 'x'.",
         "file:///w/src/a.ts:11:4 1 TS2304 Cannot find name 'x'."},
        {u"$tsc", u"src/a.ts(12,5): error TS2304: Cannot find name 'x'.",
         "file:///w/src/a.ts:11:4 1 TS2304 Cannot find name 'x'."},
        {u"$javac", u"/x/A.java:3: Warnung: [deprecation] alt", "file:///x/A.java:2:0 2 - [deprecation] alt"},
        {u"$javac", u"A.java:99999999: error: ';' expected", "file:///w/A.java:9999999:0 1 - ';' expected"},
        {u"$maven", u"[ERROR] /x/A.java:[5,10] cannot find symbol",
         "file:///x/A.java:4:9 1 - cannot find symbol"},
        {u"$gradle", u"e: file:///x/A.kt:3:8 Unresolved reference: y",
         "file:///x/A.kt:2:7 1 - Unresolved reference: y"},
        {u"$gradle", u"w: /x/A.kt: (3, 8): unused", "file:///x/A.kt:2:7 2 - unused"},
        {u"$gradle", u"e: file://server/A.kt:3:8 weg", "file://server/A.kt:2:7 1 - weg"},
        {u"$cc", u"a.c:3:7: warning: unused variable ‘x’ [-Wunused-variable]",
         "file:///w/a.c:2:6 2 -Wunused-variable unused variable ‘x’"},
        {u"$cc", u"/usr/bin/ld: a.c:(.text+0x5): undefined reference to `f'",
         "file:///w/a.c:0:0 1 - undefined reference to `f'"},
        {u"$cc", u"/x/a.c:4: undefined reference to `f'", "file:///x/a.c:3:0 1 - undefined reference to `f'"},
        {u"$cc", u"/usr/bin/ld: cannot find -lfoo: No such file or directory",
         ":0:0 1 - cannot find -lfoo: No such file or directory"},
        {u"$cc", u"/usr/bin/ld: a.o: in function `main':", ""},
        {u"x+", u"  ein xx  ", ":0:0 1 - ein xx"},
        {u"(?<schwere>note)", u"note", ":0:0 3 - note"},
        {u"(", u"(", ""},
    };
    for (auto& f : faelle)
        EXPECT_EQ(Lies({{f.muster}}, f.zeile), f.diagnose) << NachUtf8(f.zeile);
    // Both patterns fit; the first wins, and its own folder takes precedence over "/w".
    EXPECT_EQ(Lies({{u"(?<datei>a)", u"/b/c"}, {u"a"}}, u"a"), "file:///b/c/a:0:0 1 - a");
    // The cut at 8192 leaves 8190 spaces and "en", so "ende" is no longer found.
    EXPECT_EQ(Lies({{u"ende"}}, std::u16string(8190, u' ') + u"ende"), "");
}

TEST(Makeordner, DerWahrscheinlichsteZuerst) {
    using Ordner = std::vector<std::u16string>;
    Makeordner ordner(u"/p");
    // Both languages of make are understood, and the compiler call between them changes nothing.
    for (const char16_t* zeile : {u"make[1]: Entering directory '/p/sub'", u"cc -c a.c",
                                  u"make[2]: Verzeichnis „/p/sub/teil“ wird betreten"})
        ordner.Folge(zeile);
    // The folder entered last comes first, the one given at the start last.
    EXPECT_EQ(ordner.Alle(), (Ordner{u"/p/sub/teil", u"/p/sub", u"/p"}));
    ordner.Folge(u"make[2]: Leaving directory '/p/sub/teil'");
    // The folder that was left moves to the end of the list instead of dropping out.
    EXPECT_EQ(ordner.Alle(), (Ordner{u"/p/sub", u"/p", u"/p/sub/teil"})) << "its errors may come later";
}

} // namespace Tervan::Studio
