/*
 * Feeds single command lines to Baubefehle and compares the arguments that are kept.
 */
#include "app/kern/Baubefehle.h"

#include "basis/proben/Probeordner.h"
#include "basis/text/Text.h"

namespace Tervan::Studio {

class BaubefehleTest : public Probeordner {};

TEST_F(BaubefehleTest, FindetWasDieQuelleSieht) {
    // Warnings, optimisation, output names and plugins are dropped, while defines, header folders
    // and the language standard stay. What follows ";" belongs to another command. An empty text
    // means no entry: the source is missing, or the program is no compiler.
    constexpr std::pair<const char16_t*, const char*> Faelle[] = {
        {u"gcc -Wall -DNAME=\\\"x\\\" -I ../inc -O2 -c -o a.o a.c",
         R"(["cc","-DNAME=\"x\"","-I","../inc","A"])"},
        {u"cd x && /usr/bin/x86_64-linux-gnu-gcc-12 '-DA=b c' -std=c99 a.c -o a; rm -D b.c",
         R"(["cc","-DA=b c","-std=c99","A"])"},
        {u"/bin/sh ./libtool --mode=compile cc -fplugin=x.so -include h.h -c `test -f 'a.c' || echo './'`a.c",
         R"(["cc","-include","h.h","A"])"},
        {u"gcc -c fehlt.c", ""},
        {u"echo a.c", ""},
    };
    Schreibe(u"a.c", "");
    for (const auto& [zeile, erwartet] : Faelle) {
        Baubefehle befehle;
        befehle.Lies(zeile, Makeordner(In(u"")));
        std::string text;
        for (const Json& eintrag : befehle.Eintraege())
            text += eintrag[u"arguments"].Schreibe();
        // The full path depends on the test folder, so "A" stands for it.
        if (const size_t ort = text.find(NachUtf8(In(u"a.c"))); ort != text.npos)
            text.replace(ort, NachUtf8(In(u"a.c")).size(), "A");
        EXPECT_EQ(text, erwartet);
    }
}

} // namespace Tervan::Studio
