/*
 * Compares parsed paths with a compact text form and checks the exact message of each fault. The
 * first test runs valid data through Parse and Text, covering repeated commands, mirrored control
 * points, arcs and numbers without separators. The second expects an exception for each entry and
 * then checks that a path exactly at the limit passes.
 */
#include "global/grafik/SvgPathParser.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Grafik {
namespace {

/// The segments, rounded to thousandths.
std::string Text(std::span<const SvgPathSegment> segmente) {
    std::ostringstream text;
    auto punkt = [&](double x, double y) {
        // Adding 0.0 turns a negative zero into a positive one; otherwise a tiny negative rounding
        // error would print as "-0".
        auto runde = [](double z) { return std::round(z * 1000) / 1000 + 0.0; };
        text << runde(x) << ',' << runde(y);
    };
    for (const SvgPathSegment& s : segmente) {
        // The letters are indexed by the value of Kind, so their order must match SvgSegmentKind.
        // The space is left out only before the first segment.
        text << (text.tellp() > 0 ? " " : "") << "MLCZ"[static_cast<int>(s.Kind)];
        if (s.Kind == SvgSegmentKind::CurveTo) {
            punkt(s.X1, s.Y1);
            text << ' ';
            punkt(s.X2, s.Y2);
            text << ' ';
        }
        if (s.Kind != SvgSegmentKind::Close)
            punkt(s.X, s.Y);
    }
    return text.str();
}

TEST(SvgPathParser, LiestAlleBefehle) {
    // Some entries show where numbers split: "1-2.5.5-1" is 1, -2.5, .5 and -1, a move followed by
    // an implied line. In "0 1110,10" the two flags take one digit each, which leaves 10,10 as the
    // end. After "z" the relative move in "zm1 1" starts from (1, 1), the start of the figure, and
    // so reaches (2, 2).
    const std::pair<std::u16string_view, std::string_view> faelle[] = {
        {u"", ""},
        {u" \u00A0 ", ""},
        {u",, M10 10 20 20,,30 30", "M10,10 L20,20 L30,30"},
        {u"m10 10 20 20", "M10,10 L30,30"},
        {u"m1,1h1v1H0V-1.5e1zm1 1", "M1,1 L2,1 L2,2 L0,2 L0,-15 Z M2,2"},
        {u"M0 0Zl5 0M1-2.5.5-1", "M0,0 Z L5,0 M1,-2.5 L0.5,-1"},
        {u"M0 0Q10 10 20 0T40 0L9 9T10 10",
         "M0,0 C6.667,6.667 13.333,6.667 20,0 C26.667,-6.667 33.333,-6.667 40,0 L9,9 C9,9 9.333,9.333 10,10"},
        {u"M0 0C0 10 10 10 10 0S20-10 20 0l1 0s1 1 2 2",
         "M0,0 C0,10 10,10 10,0 C10,-10 20,-10 20,0 L21,0 C21,0 22,1 23,2"},
        {u"M0 0c1 1 2 2 3 3 1 1 2 2 3 3", "M0,0 C1,1 2,2 3,3 C4,4 5,5 6,6"},
        {u"M0 0A10 10 0 0 1 20 0", "M0,0 C0,-5.523 4.477,-10 10,-10 C15.523,-10 20,-5.523 20,0"},
        {u"M0 0A-5 5 0 0 1 20 0", "M0,0 C0,-5.523 4.477,-10 10,-10 C15.523,-10 20,-5.523 20,0"},
        {u"M0 0A0 10 0 0 1 20 0A5 5 0 0 0 20 0", "M0,0 L20,0"},
        {u"M0,0a10,10 0 1110,10",
         "M0,0 C0,-5.523 4.477,-10 10,-10 C15.523,-10 20,-5.523 20,0 C20,5.523 15.523,10 10,10"},
        {u"M 1e5 2e-1", "M100000,0.2"},
    };
    for (auto& [pfad, gelesen] : faelle)
        EXPECT_EQ(Text(SvgPathParser::Parse(pfad, 100)), gelesen);
}

TEST(SvgPathParser, NenntFehler) {
    // In "M 1e 2" the "e" has no digits, so the number ends at 1 and the missing one is y. Seventy
    // times 'M' fails at the first number, while seventy times 'L' fails before any number is read
    // and shows the data cut to 60 characters.
    const std::pair<std::u16string, std::u16string> faelle[] = {
        {u"M0 0L10", u"SVG: in 'L' fehlt eine Zahl."},
        {u"M 1e 2", u"SVG: in 'M' fehlt eine Zahl."},
        {u"M0 0a5 5", u"SVG: in 'A' fehlt eine Zahl."},
        {u"M 1e999 0", u"SVG: '1e999' ist keine brauchbare Zahl."},
        {u"10 10", u"SVG: die Pfaddaten '10 10' beginnen nicht mit einem Befehl."},
        {u"L0 0", u"SVG: die Pfaddaten 'L0 0' beginnen nicht mit 'M'."},
        {u"M0 0Z 5 5", u"SVG: nach 'Z' stehen in 'M0 0Z 5 5' Zahlen ohne Befehl."},
        {u"M0 0 X", u"SVG: 'X' ist kein Pfadbefehl (in 'M0 0 X')."},
        {u"M0 0A1 1 0 2 0 5 5", u"SVG: '2' ist kein gueltiges Bogen-Flag (erlaubt sind nur 0 und 1)."},
        {u"M0 0L1 1L2 2L3 3",
         u"SVG: die Pfaddaten haben mehr als 3 Segmente — das ueberschreitet die eingestellte Grenze."},
        {std::u16string(70, u'M'), u"SVG: in 'M' fehlt eine Zahl."},
        {std::u16string(70, u'L'),
         u"SVG: die Pfaddaten '" + std::u16string(60, u'L') + u"…' beginnen nicht mit 'M'."},
    };
    for (auto& [pfad, meldung] : faelle)
        try {
            // The limit of 3 matters only to the entry with four segments; the others fail
            // earlier.
            SvgPathParser::Parse(pfad, 3);
            // Reached only if nothing was thrown; names the path that got through.
            ADD_FAILURE() << NachUtf8(pfad);
        } catch (const InvalidDataException& fehler) {
            EXPECT_EQ(NachUtf8(fehler.Nachricht()), NachUtf8(meldung));
        }
    // The limit itself is still allowed: three segments pass where four fail.
    EXPECT_EQ(SvgPathParser::Parse(u"M0 0L1 1L2 2", 3).size(), 3u);
}

} // namespace
} // namespace Tervan::Global::Grafik
