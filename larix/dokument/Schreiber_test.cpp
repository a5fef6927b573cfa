/*
 * Checks the exact text that Schreiber gives for lines with a place, at the column limit and with
 * a path that can't be quoted.
 */
#include "larix/dokument/Schreiber.h"

#include "basis/text/Text.h"

#include <gtest/gtest.h>

using namespace Tervan;
using namespace Tervan::UI::Larix;

TEST(Schreiber, NenntDieHerkunftWoDasGeht) {
    Schreiber schreiber(u"C:\\{0}.larix");
    schreiber.Einrueckung = 1;
    schreiber.Zeile({u"a();"}, {3, 7}, 0);
    schreiber.Zeile({u"b();"}, {3, 65'530}, 5);
    // 65530 + 6 is 65536, one more than a #line may name, so only the plain line appears.
    schreiber.Zeile({u"c();"}, {3, 65'530}, 6);
    EXPECT_EQ(NachUtf8(schreiber.ToString()), "#line (3, 7) - (3, 8) \"C:\\{0}.larix\"\n"
                                              "    a();\n"
                                              "#line default\n"
                                              "#line (3, 65530) - (3, 65535) \"C:\\{0}.larix\"\n"
                                              "    b();\n"
                                              "#line default\n"
                                              "    c();\n");

    Schreiber ohne(u"a\".larix");
    // The quote in the path rules out the directive; the twelve spaces are the default indentation
    // of three steps.
    ohne.Zeile({u"a();"}, {3, 7}, 1);
    EXPECT_EQ(ohne.ToString(), u"            a();\n");
}
