/*
 * Checks SVG drawing from the file to the elements by way of short strings. Zeichne wraps a
 * fragment in a root of 100 × 100, draws it onto a recording surface, replays the scene and has
 * Text turn the elements into tokens; findings follow with their count, and a failed drawing gives
 * only its message. The tests of SvgZeichnung compare tables of fragments with such strings, so
 * that one comparison covers what is drawn, in which order, and what is reported. The last test
 * goes through SvgAnzeige instead.
 */
#include "global/svg/SvgZeichnung.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/speicher/Bytes.h"
#include "basis/text/Text.h"
#include "global/szenen/AufzeichnendeZeichenflaeche.h"
#include "global/szenen/SzenenAbspieler.h"

#include <gtest/gtest.h>

#include <iomanip>

namespace Tervan::Global::Svg {
namespace {

using namespace Szenen;

/// The elements of a drawing that is 75 points, or 100 user units, large: their colours, and the text with
/// its place in user units. In front of it what else is not as usual.
std::string Text(const AnzeigeElement& element) {
    std::ostringstream text;
    const AnzeigeStil& stil = element.Stil;
    auto farbe = [&](AnzeigeFarbe f) {
        // Six digits with leading zeros: a green of 0, 128, 0 becomes 008000.
        text << std::hex << std::setfill('0') << std::setw(6) << (f.R << 16 | f.G << 8 | f.B) << std::dec;
    };
    // Three decimals hide the rounding errors of multiplied opacities.
    if (stil.Deckkraft < 1)
        text << std::round(stil.Deckkraft * 1000) / 1000 << "*";
    if (auto* form = std::get_if<AnzeigeForm>(&element.Inhalt)) {
        // A stroke shows its width between bars, with a colon if it is dashed: |1:|808080 is a
        // dashed grey line, 1 wide.
        if (form->Konturieren)
            text << "|" << stil.Linienbreite << (stil.Strichelung ? ":" : "") << "|";
        if (form->Umriss.GeradeUngerade)
            text << "eo";
        // One colour is enough, as the fill and the stroke of a shape arrive as two elements.
        farbe(form->Konturieren ? stil.Kontur : stil.Fuellung);
    } else if (auto* t = std::get_if<AnzeigeText>(&element.Inhalt)) {
        // 75 points for 100 units make 0.75 points a unit, so an offset of 9.75 points reads @13.
        text << NachUtf8(t->Text) << "@" << std::round(stil.Matrix.OffsetX / 0.75);
    } else if (auto* b = std::get_if<AnzeigeBeschneidung>(&element.Inhalt)) {
        // The number of path steps tells a clip made of a rectangle, (5, from an empty one, (1.
        text << "(" << b->Umriss.Pfad.size();
    } else if (std::holds_alternative<AnzeigeGruppenEnde>(element.Inhalt)) {
        text << ")";
    } else if (std::holds_alternative<AnzeigeVerlaufsFlaeche>(element.Inhalt)) {
        text << "verlauf";
    } else {
        // Images and nested SVGs are the kinds left here.
        text << "bild";
    }
    return text.str();
}

/// What is drawn, and what is found. Of a drawing that fails, why.
std::string Zeichne(std::string_view inhalt, const SvgLimits& limits = {}) {
    const std::string svg = "<svg width='100' height='100' xmlns:xlink='http://www.w3.org/1999/xlink'>" +
                            std::string(inhalt) + "</svg>";
    AufzeichnendeZeichenflaeche flaeche;
    std::string text;
    SvgConversionReport bericht;
    try {
        bericht = SvgZeichnung::Zeichne(AlsBytes(svg), flaeche, {0, 0, 75, 75}, true, limits);
    } catch (const InvalidDataException& fehler) {
        // What was recorded before the failure is dropped, so an expected message stands alone.
        return fehler.what();
    }
    const auto elemente = SzenenAbspieler::Spiele(*flaeche.Szene()).Elemente;
    // Written as i + 1 < size, as size - 1 would wrap around for an empty list.
    for (size_t i = 1; i + 1 < elemente.size(); i++) // the first and the last are the clip around all
        text += (i > 1 ? " " : "") + Text(elemente[i]);
    // Cuts the "SVG_" in front of the code. The space comes first even if nothing was drawn, hence
    // the expected strings that begin with one.
    for (const SvgFinding& fund : bericht.Findings)
        text += " !" + std::to_string(fund.Count) + NachUtf8(fund.Code.substr(4));
    return text;
}

// Both are views, so rows have to be made of literals or of strings that outlive the table.
struct Fall {
    std::string_view Svg, Bild;
};

TEST(SvgZeichnung, FolgtDerKaskade) {
    // In the first row the style sheet's blue beats the attribute's green, the inline lime beats
    // the sheet, and the sheet's important red stroke beats the inline none. In the third, 50% and
    // .5 multiply to 0.25, while a fill-opacity of 2 counts as 1; the keyword EvenOdd is accepted
    // in mixed case. A unit that depends on the font size fails the whole drawing.
    const Fall faelle[] = {
        {"<style>rect{fill:blue}.a{stroke:red!important;stroke-width:2}</style><rect width='1' height='1' "
         "fill='green'/>"
         "<rect width='1' height='1' fill='green' class='a' style='fill:lime;stroke:none'/>",
         "0000ff 00ff00 |2|ff0000"},
        {"<rect width='1' height='1' fill='red !important' style='fill:lime !important'/><line stroke='gray' "
         "stroke-dasharray='5 3 2'/>",
         "00ff00 |1:|808080"},
        {"<g fill='red' opacity='50%' fill-rule='EvenOdd'><rect width='1' height='1' opacity='.5' "
         "fill-opacity='2'/></g>",
         "0.25*eoff0000"},
        {"<g color='red' fill='currentColor' visibility='hidden'><rect width='1' height='1' "
         "visibility='visible'/></g>"
         "<g color='red' fill='currentColor' stroke-width='-1' stroke='blue'><rect width='1' "
         "height='1'/></g>",
         "ff0000"},
        {"<rect width='1' height='1' stroke-width='2em'/>",
         "SVG: die Einheit 'em' haengt an der Schriftgroesse und wird hier nicht unterstuetzt (in '2em')."},
    };
    // The fragment is added to the message, as all rows share this one line.
    for (auto& f : faelle)
        EXPECT_EQ(Zeichne(f.Svg), f.Bild) << f.Svg;
}

TEST(SvgZeichnung, MaltVerlaeufeUndErsatzfarben) {
    // The first stop has neither offset nor opacity and relies on the defaults. The half opacity
    // of the second is what causes GRADIENT_OPACITY_PREVIEW.
    const std::string halte =
        "<stop stop-color='red'/><stop offset='1' stop-color='blue' stop-opacity='.5'/>";
    // A gradient fill is a clip, the gradient and the end of the clip; line and path have no area,
    // so they add neither elements nor findings. A stroke gets the mean of the stops instead: red
    // and blue give 127.5 each, so 800080. A single stop is a plain colour, and no stops paint
    // nothing. A pattern is reported only where no fallback colour follows the reference.
    const Fall faelle[] = {
        {"<rect width='1' height='1' fill='url(#v)'/><line fill='url(#v)' x2='1'/><path d='M0 0H5' "
         "fill='url(#v)'/>",
         "(5 verlauf ) !1GRADIENT_OPACITY_PREVIEW"},
        {"<rect width='1' height='1' fill='none' stroke='url(#v)'/><text fill='url(#v)'>x</text>",
         "|1|800080 x@0 !2GRADIENT_PREVIEW"},
        {"<rect width='1' height='1' fill='url(#eins)'/>", "008000"},
        {"<rect width='1' height='1' fill='url(#leer)'/>", ""},
        {"<rect width='1' height='1' fill='url(#p)'/>", " !1PAINT_PREVIEW"},
        {"<rect width='1' height='1' fill='url(#p) red'/><rect width='1' height='1' fill='url(#weg) none'/>",
         "ff0000"},
    };
    for (auto& f : faelle)
        EXPECT_EQ(Zeichne("<defs><linearGradient id='v'>" + halte +
                          "</linearGradient><linearGradient id='leer'/><pattern id='p'/>"
                          "<linearGradient id='eins'><stop stop-color='green'/></linearGradient></defs>" +
                          std::string(f.Svg)),
                  f.Bild)
            << f.Svg;
}

TEST(SvgZeichnung, SetztText) {
    // Courier at size 10 advances 6 units a character, which gives the places: "abcd" is 24 wide,
    // so it starts at 50 - 12 = 38 in the middle and at 26 when it ends at 50. A space between
    // pieces goes to the front of the next one, so " b" starts at 6 and c's piece at 18; that is
    // why two spaces stand in the expected string. An x of its own drops that space: "drei" runs
    // from 5 to 29, and dx puts " vier" at 30.
    const Fall faelle[] = {
        // Spaces stand where the file has some.
        {"<text x='1'> H<tspan>2</tspan>O </text>", "H@1 2@13 O@21"},
        {"<text font-family='Courier' font-size='10'>a <tspan>b</tspan>\n<tspan>c</tspan></text>",
         "a@0  b@6  c@18"},
        {"<text font-family='Courier' font-size='10'>eins  zwei<tspan x='5' dy='3'> drei </tspan><tspan "
         "dx='1'>vier</tspan></text>",
         "eins zwei@0 drei@5  vier@30"},
        {"<text x='50' text-anchor='middle' font-family='Courier' font-size='10'>abcd</text>", "abcd@38"},
        {"<text x='50' text-anchor='end' font-family='Courier' font-size='10'>ab<tspan>cd</tspan></text>",
         "ab@26 cd@38"},
        {"<text x='50' text-anchor='end'><tspan x='1'>ab</tspan></text>", "ab@1"},
        {"<text opacity='.5'>a<tspan opacity='.5'>b</tspan><tspan display='none'>c</tspan></text>",
         "0.5*a@0 0.25*b@9"},
        {"<text><textPath href='#x'>weg</textPath><b/></text>", " !1TEXTPATH_SKIPPED !1ELEMENT_SKIPPED"},
        {"<text fill='none' stroke='red'>Umriss</text>", " !1TEXT_STROKE_SKIPPED"},
    };
    for (auto& f : faelle)
        EXPECT_EQ(Zeichne(f.Svg), f.Bild) << f.Svg;
}

TEST(SvgZeichnung, VerwendetUndBeschneidet) {
    // Content of defs appears only through a use, by either spelling of href, and a symbol's
    // opacity applies to what it uses. Each of the two clipped rectangles reports the text inside
    // the clip path, hence 2, while title stays silent. An empty clip path still clips, but one
    // with objectBoundingBox or one that isn't found opens no clip and is reported. Of the images,
    // only the one with well-formed base64 data is drawn.
    const Fall faelle[] = {
        {"<defs><rect id='r' width='1' height='1' fill='red'/><symbol id='s' opacity='.5'><use "
         "href='#r'/></symbol></defs>"
         "<use href='#r'/><use xlink:href='#s' x='5'/><use href='#weg'/>",
         "ff0000 0.5*ff0000 !1USE_UNRESOLVED"},
        {"<g id='a'><use href='#a'/></g>", "SVG: der <use>-Verweis auf '#a' ist zyklisch."},
        {"<clipPath id='c'><rect width='1' height='1'/><title/><text>x</text></clipPath><rect "
         "clip-path='url(#c)' width='2' height='2'/>"
         "<rect style='clip-path:url(#c)' width='2' height='2'/>",
         "(5 000000 ) (5 000000 ) !2ELEMENT_SKIPPED"},
        {"<clipPath id='c'/><g clip-path='url(#c)'><line/></g>", "(1 )"},
        {"<clipPath id='c' clipPathUnits='objectBoundingBox'/><g clip-path='url(#c)'/><g "
         "clip-path='url(#d)'/>",
         " !1CLIPUNITS_PREVIEW !1CLIPPATH_UNRESOLVED"},
        {"<image width='9' height='9' href='data:image/png;base64,QUJD'/><image width='9' height='9' "
         "href='a.png'/>"
         "<image width='9' height='9' href='data:image/png;base64,?'/>",
         "bild !2IMAGE_SKIPPED"},
    };
    for (auto& f : faelle)
        EXPECT_EQ(Zeichne(f.Svg), f.Bild) << f.Svg;
}

TEST(SvgZeichnung, VerschweigtNichts) {
    // Attributes and style properties are both noticed, and none is not a finding. A marker is
    // inherited, so it counts at the line inside the group. Two percentages on one rectangle count
    // once. Nothing inside foreignObject is reported separately.
    const Fall faelle[] = {
        {"<g filter='url(#f)' mask='none'/><g style='filter:url(#f);mask:url(#m)'/>",
         " !2FILTER_PREVIEW !1MASK_PREVIEW"},
        {"<g style='marker:url(#m)'><line/></g><line marker-end='none'/>", " !1MARKER_PREVIEW"},
        {"<rect width='100%' height='100%'/><rect width='0' height='1'/>", " !1PERCENT_SKIPPED"},
        {"<foreignObject><p/></foreignObject><tref/><blink/><title/><animate/>",
         " !1FOREIGNOBJECT_SKIPPED !1TEXTPATH_SKIPPED !1ELEMENT_SKIPPED"},
    };
    for (auto& f : faelle)
        EXPECT_EQ(Zeichne(f.Svg), f.Bild) << f.Svg;
}

TEST(SvgZeichnung, VerbrauchtNichtMehrAlsErlaubt) {
    // Group i uses group i - 1 twice and so draws the path 2^i times. All 12 groups are drawn
    // themselves too, which makes 4095 paths out of a file of a few hundred characters.
    std::string geschachtelt = "<g id='u0'><path d='M0 0h1h1h1' fill='red'/></g>";
    for (int i = 1; i < 12; i++) {
        const std::string n = std::to_string(i), vor = std::to_string(i - 1);
        geschachtelt += "<g id='u" + n + "'><use href='#u" + vor + "'/><use href='#u" + vor + "'/></g>";
    }
    // The last group nests 11 uses, one more than the default allows, so the other limits are
    // reached only with a higher depth.
    const SvgLimits tief{.MaxUseDepth = 20};
    struct {
        // The rows name their members in the order in which SvgLimits declares them, as C++20
        // demands.
        SvgLimits grenzen;
        std::string_view meldung;
    } faelle[] = {
        {{}, "SVG: die <use>-Verweise sind tiefer als 10 geschachtelt."},
        {{.MaxUseDepth = 20, .MaxDrawnElements = 500}, "SVG: es würden mehr als 500 Elemente gezeichnet."},
        {{.MaxUseDepth = 20, .MaxDrawnSegments = 1000}, "SVG: es würden mehr als 1000 Segmente gezeichnet."},
        {{.MaxCharacters = 5000, .MaxUseDepth = 20}, "SVG: es würden mehr als 20000 Zeichen gelesen."},
    };
    for (auto& f : faelle)
        EXPECT_EQ(Zeichne(geschachtelt, f.grenzen), f.meldung);
    // With only the depth raised, the remaining defaults let the whole drawing through.
    EXPECT_TRUE(Zeichne(geschachtelt, tief).starts_with("ff0000 ff0000"));
}

TEST(SvgAnzeige, ZaehltFundeZusammen) {
    const std::string svg = "<svg width='9' height='9'><image/><image/></svg>";
    const AnzeigeSvg element{Bytes(std::vector<uint8_t>(svg.begin(), svg.end())), 0, 0, 9, 9};
    // Two images without a source share one entry. Here the code keeps its SVG_ behind the added
    // "SVG: ".
    EXPECT_EQ(SvgAnzeige::Inhalt(element).Funde, (Funde{{u"SVG: SVG_IMAGE_SKIPPED", 2}}));
}

} // namespace
} // namespace Tervan::Global::Svg
