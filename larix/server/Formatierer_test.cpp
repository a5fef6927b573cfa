/*
 * Checks the formatter by applying its edits to the input and comparing whole documents, so that a
 * wrong range shows as well as a wrong indentation.
 */
#include "larix/server/Formatierer.h"

#include "basis/text/Text.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Larix::Sprachserver {
namespace {

std::string Formatiert(const std::u16string& text, int32_t breite = 2, bool leerzeichen = true) {
    const Schnappschuss stand(text, 0, 0);
    const auto edits = Formatierer::Formatiere(stand, {breite, leerzeichen}, {});
    std::u16string ergebnis = text;
    // From the last edit to the first, because `stand` knows only the old offsets and these stay
    // valid in front of a change.
    for (size_t i = edits.size(); i-- > 0;) {
        const size_t von = stand.Offset(edits[i].Range.Start);
        ergebnis.replace(von, stand.Offset(edits[i].Range.End) - von, edits[i].NewText);
    }
    return NachUtf8(ergebnis);
}

TEST(Formatierer, RuecktEin) {
    // Height lines up with Width: 2 for the depth and 8 for "<Border ". Where A has a line of its
    // own, it gets one level more than its tag. Blanks inside the value and the comment stay.
    EXPECT_EQ(Formatiert(u"<Grid xmlns='u'>  \r\n"
                         u"<Border Width='1'\n"
                         u"Height='2'\r"
                         u"/>\n"
                         u"      \n"
                         u"    <Border\n"
                         u"  A='1' B='2' C='a  \n b'>\n"
                         u"zwei\n"
                         u"  Zeilen <Bold A='1'\n"
                         u"B='2' />\n"
                         u"  <!-- a  \n"
                         u" b -->\n"
                         u"</Border>\n"
                         u"  </Grid>"),
              "<Grid xmlns='u'>\r\n"
              "  <Border Width='1'\n"
              "          Height='2'\r"
              "  />\n"
              "\n"
              "  <Border\n"
              "    A='1' B='2' C='a  \n b'>\n"
              "    zwei\n"
              "    Zeilen <Bold A='1'\n"
              "                 B='2' />\n"
              "    <!-- a  \n"
              " b -->\n"
              "  </Border>\n"
              "</Grid>");
    // The width is clamped: 0 becomes 1 here, 40 becomes 16 below.
    EXPECT_EQ(Formatiert(u"<A>\n<B/></A>", 0), "<A>\n <B/></A>");
    EXPECT_EQ(Formatiert(u"<A>\n<B/></A>", 40), "<A>\n" + std::string(16, ' ') + "<B/></A>");
    EXPECT_EQ(Formatiert(u"<A>\n<B/></A>", 4, false), "<A>\n\t<B/></A>");
    EXPECT_EQ(Formatiert(u"<A>\n<B></A>"), "<A>\n<B></A>");
}

} // namespace
} // namespace Tervan::UI::Larix::Sprachserver
