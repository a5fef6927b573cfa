/*
 * Checks the path reader through Parse, from both sides. Good texts are read and written back as
 * absolute commands, which shows how shorthand, relative points, smooth curves and arcs are
 * resolved. Bad texts must raise a FormatException with the exact message and place.
 */
#include "ui/media/PathGeometry.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"

#include <gtest/gtest.h>

namespace Tervan::UI::Media {
namespace {

/// The path in absolute commands, rounded to thousandths.
std::string Text(const PathGeometry& pfad) {
    std::ostringstream text;
    const Point* p = pfad.Punkte().data();
    // Adding 0.0 turns a negative zero into a plain one, which would otherwise print as "-0".
    auto runde = [](double x) { return std::round(x * 1000) / 1000 + 0.0; };
    for (PathVerb verb : pfad.Verben()) {
        // The letters stand in the order of PathVerb; a change there must be made here too.
        text << (text.tellp() > 0 ? " " : "") << "MLQCZ"[static_cast<int>(verb)];
        for (size_t i = PunkteJeVerb(verb); i > 0; i--, p++)
            text << runde(p->X) << ',' << runde(p->Y) << (i > 1 ? " " : "");
    }
    return text.str();
}

TEST(PfadLeser, LiestAlleBefehle) {
    // The second arc has a radius of 1 for a span of 10, so it is enlarged to 5. In the last row
    // the first arc ends at its start and vanishes, and the second, with a radius of 0, becomes a
    // line.
    struct {
        std::u16string_view pfad;
        std::string_view gelesen;
    } faelle[] = {
        {u"", ""},
        {u" M 10 10 20 20", "M10,10 L20,20"},
        {u"m1,1 2,0h1v1H0V-1.5e1z", "M1,1 L3,1 L4,1 L4,2 L0,2 L0,-15 Z"},
        {u"M0 0L1 1Zl5 0", "M0,0 L1,1 Z M0,0 L5,0"},
        {u"M.5.5-1-1", "M0.5,0.5 L-1,-1"},
        {u"M0 0C0 1 1 2 2 2S4 3 4 4s1 1 2 2", "M0,0 C0,1 1,2 2,2 C3,2 4,3 4,4 C4,5 5,5 6,6"},
        {u"M0 0Q1 2 2 0T4 0t2 0L9 9T10 10", "M0,0 Q1,2 2,0 Q3,-2 4,0 Q5,2 6,0 L9,9 Q9,9 10,10"},
        {u"M0 0S1 1 2 2", "M0,0 C0,0 1,1 2,2"},
        {u"M0 0A5 5 0 0110 0", "M0,0 C0,-2.761 2.239,-5 5,-5 C7.761,-5 10,-2.761 10,0"},
        {u"M0 0a1 1 0 1 0 10 0", "M0,0 C0,2.761 2.239,5 5,5 C7.761,5 10,2.761 10,0"},
        {u"M1 1A5 5 0 1 1 1 1A0 5 0 1 1 2 2", "M1,1 L2,2"},
    };
    for (auto& f : faelle)
        EXPECT_EQ(Text(*PathGeometry::Parse(f.pfad)), f.gelesen);
    EXPECT_EQ(PathGeometry::Parse(u"M0 0")->FillRule(), FillRule::Nonzero);
    EXPECT_EQ(PathGeometry::Parse(u" f 0M0 0")->FillRule(), FillRule::EvenOdd);
}

TEST(PfadLeser, NenntFehlerMitStelle) {
    // Places count UTF-16 units from 0. A vertical tab is no blank here, and a relative step can
    // overflow although both numbers are finite. The last text is all blanks: the length is
    // checked before anything is skipped, hence place 0.
    struct {
        std::u16string pfad;
        std::u16string_view fehler;
    } faelle[] = {
        {u"L 1 1", u"Der Pfad muss mit M beginnen; Stelle 2."},
        {u"F2 M0 0", u"Nach F muss 0 oder 1 stehen; Stelle 1."},
        {u"M0 0 X", u"Unbekannter Befehl „X“; Stelle 6."},
        {u"M0 0 #", u"Befehl erwartet, nicht „#“; Stelle 5."},
        {u"M0 0 😀", u"Befehl erwartet, nicht „😀“; Stelle 5."},
        {u"M0 0\v", u"Befehl erwartet, nicht „\v“; Stelle 4."},
        {u"M0 0 L", u"Zahl erwartet; Stelle 6."},
        {u"M 1e 2", u"Zahl erwartet; Stelle 3."},
        {u"M 1,", u"Nach dem Komma fehlt eine Zahl; Stelle 4."},
        {u"M0 0ZZ", u"Z ohne offene Teilfigur; Stelle 6."},
        {u"M0 0A1 1 0 2 0 5 5", u"Bogenflagge 0 oder 1 erwartet; Stelle 11."},
        {u"M0 1e999", u"Zahl ausserhalb des Bereichs; Stelle 3."},
        {u"M1e308 0 l0 0 1e308 0", u"Koordinate wird zu gross (nicht endlich); Stelle 14."},
        {u"M1e308 0 c1e308 0 0 0 0 0", u"Koordinate wird zu gross (nicht endlich); Stelle 25."},
        {std::u16string(1'000'001, u' '), u"Pfad zu lang (1000001 Zeichen, erlaubt 1000000); Stelle 0."},
    };
    for (auto& f : faelle)
        try {
            PathGeometry::Parse(f.pfad);
            // Reached when a bad text is accepted; without it, such a row would pass unnoticed.
            ADD_FAILURE() << NachUtf8(f.pfad);
        } catch (const FormatException& fehler) {
            EXPECT_EQ(NachUtf8(fehler.Nachricht()), NachUtf8(f.fehler));
        }
}

} // namespace
} // namespace Tervan::UI::Media
