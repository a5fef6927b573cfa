/*
 * Checks the SVG value parsers, the loader, shapes, fonts, viewport and gradients against tables
 * of inputs and expected results. Where a test needs elements, it loads a small document through
 * SvgXmlLoader, so parsing is exercised along the way. Failures are compared by their exact
 * message, which ties these tests to the wording of the exceptions.
 */
#include "basis/fehler/Ausnahme.h"
#include "basis/speicher/Bytes.h"
#include "basis/text/Text.h"
#include "global/svg/SvgGradient.h"
#include "global/svg/SvgLength.h"
#include "global/svg/SvgShapes.h"
#include "global/svg/SvgTextFont.h"
#include "global/svg/SvgViewport.h"
#include "global/svg/SvgXmlLoader.h"

#include <gtest/gtest.h>

namespace Tervan::Global::Svg {
namespace {

using Grafik::Matrix;
using Grafik::Point;
using Grafik::Rect;

// The elements belong to the returned document, so a test has to hold on to it for as long as it
// uses any of them.
std::unique_ptr<const SvgDocument> Lade(std::string_view svg, const SvgLimits& limits = {}) {
    return SvgXmlLoader::Load(AlsBytes(svg), limits);
}

/// What a call fails with, behind "SVG: "; "-" if it doesn't.
template <typename F>
std::string Meldung(F&& f) {
    try {
        f();
        return "-";
    } catch (const InvalidDataException& fehler) {
        // Drops the five characters of "SVG: ". Exceptions of other types aren't caught and make
        // the test fail.
        return std::string(fehler.what()).substr(5);
    }
}

// Values ------------------------------------------------------------------------------

TEST(SvgLength, KenntEinheiten) {
    // The percentage relates to the 300 passed below, so -50% is -150. "1e2" has to be read as an
    // exponent, while the 'e' in "2em" further down starts a unit.
    const std::pair<std::u16string_view, double> faelle[] = {
        {u" 10 ", 10}, {u"10px", 10},   {u"10 px", 10},  {u"1in", 96},    {u"72pt", 96},
        {u"1pc", 16},  {u"2.54cm", 96}, {u"25.4mm", 96}, {u"-50%", -150}, {u"1e2", 100},
    };
    for (auto& [text, laenge] : faelle)
        EXPECT_NEAR(SvgLength::ParseUserUnits(text, 300), laenge, 1e-12) << NachUtf8(text);
    // Units are case-sensitive, hence "3PX" fails. "1e308in" is readable as a number, but times 96
    // it overflows a double.
    const std::pair<std::u16string_view, std::string_view> fehler[] = {
        {u" ", "leere Laengenangabe."},
        {u"breit", "'breit' ist keine Laengenangabe."},
        {u"3PX", "'PX' ist keine bekannte Laengeneinheit (in '3PX')."},
        {u"2em",
         "die Einheit 'em' haengt an der Schriftgroesse und wird hier nicht unterstuetzt (in '2em')."},
        {u"1e308in", "'1e308in' ergibt keine endliche Laenge."},
    };
    for (auto& [text, meldung] : fehler)
        EXPECT_EQ(Meldung([&] { SvgLength::ParseUserUnits(text, 0); }), meldung);
}

TEST(SvgTransformParser, LiestListen) {
    // The last function in a list acts first: with translate(10,20), scale(2) the point (1, 1)
    // becomes (2, 2) and then (12, 22). The other order would give (22, 42).
    struct {
        std::u16string_view text;
        Point von, nach;
    } faelle[] = {
        {u"", {1, 2}, {1, 2}},
        {u"translate(10)", {1, 2}, {11, 2}},
        {u" translate (10,20) , scale(2)", {1, 1}, {12, 22}},
        {u"rotate(90 10 10)", {10, 0}, {20, 10}},
        {u"skewX(45)", {0, 1}, {1, 1}},
        {u"skewY(45)", {1, 0}, {1, 1}},
        {u"matrix(1 2 3 4 5 6)", {1, 1}, {9, 12}},
    };
    for (auto& f : faelle) {
        const Point p = SvgTransformParser::Parse(f.text).Transform(f.von);
        // Rotation and skew go through trigonometric functions, so exact equality can't be
        // expected.
        EXPECT_NEAR(p.X, f.nach.X, 1e-9) << NachUtf8(f.text);
        EXPECT_NEAR(p.Y, f.nach.Y, 1e-9) << NachUtf8(f.text);
    }
    // Function names are case-sensitive, and a known name with an argument count it doesn't have
    // gets the same message as an unknown name.
    const std::pair<std::u16string_view, std::string_view> fehler[] = {
        {u"translate 10", "ist syntaktisch kaputt."},
        {u"rotate(45", "hat eine nicht geschlossene Klammer."},
        {u"rotate(1 2)", "nennt 'rotate' mit 2 Argument(en) — das gibt es nicht."},
        {u"Rotate(1)", "nennt 'Rotate' mit 1 Argument(en) — das gibt es nicht."},
        {u"matrix(1 2 3 4 5 6 7)", "hat zu viele Argumente."},
        {u"scale(2x)", "enthaelt unlesbare Argumente."},
    };
    for (auto& [text, ende] : fehler)
        EXPECT_EQ(Meldung([&] { SvgTransformParser::Parse(text); }),
                  "'transform=\"" + NachUtf8(text) + "\"' " + std::string(ende));
}

TEST(SvgViewport, PasstDieZeichnungEin) {
    // Takes the same path as a real file: load, read the view box from the root, then ask for the
    // size.
    auto groesse = [](std::string_view attribute) {
        const auto dokument = Lade("<svg " + std::string(attribute) + "/>");
        const SvgElement& root = *dokument->Root;
        return SvgViewport::NaturalSize(root,
                                        SvgViewport::ParseViewBox(root.Attribute(u"viewBox").value_or(u"")));
    };
    // The percentage is disregarded, so the view box alone sets 200 x 100 units, which is 150 x 75
    // points.
    EXPECT_EQ(groesse("width='50%' viewBox='0 0 200 100'"), (Grafik::Size{150, 75}));
    // Commas separate as well as spaces. The width follows from the ratio: 200 / 0.5 = 400 units,
    // or 300 points.
    EXPECT_EQ(groesse("height='200' viewBox='0,0,200,100'"), (Grafik::Size{300, 150}));
    EXPECT_EQ(groesse("width='1in' height='2in'"), (Grafik::Size{72, 144}));
    EXPECT_TRUE(
        Meldung([&] { groesse("width='5'"); }).starts_with("die Datei nennt weder 'width'/'height' noch"));
    EXPECT_EQ(Meldung([&] { groesse("width='0' height='5'"); }), "die Groesse der Datei ist nicht positiv.");
    EXPECT_EQ(Meldung([&] { groesse("viewBox='0 0 1'"); }), "'viewBox=\"0 0 1\"' braucht vier Zahlen.");
    EXPECT_EQ(Meldung([&] { groesse("viewBox='0 0 1 1 1'"); }),
              "'viewBox=\"0 0 1 1 1\"' hat mehr als vier Zahlen.");

    const Rect kasten{0, 0, 100, 100};
    // A blank ratio means centred and fully visible: the scale is min(1.5, 0.75), and the 75
    // points left over in width are halved.
    const auto mittig = SvgViewport::Create({150, 75}, kasten, u"");
    EXPECT_EQ(mittig.Matrix, (Matrix{0.75, 0, 0, -0.75, 37.5, 75}));
    EXPECT_EQ(mittig.Sichtbar, (Rect{-50, 0, 200, 100}));
    // Here the sides scale independently, by 150 / 100 and 75 / 100, and no margin remains.
    EXPECT_EQ(SvgViewport::Create({150, 75}, kasten, u"none").Matrix, (Matrix{1.5, 0, 0, -0.75, 0, 75}));
    // The larger scale, 1.5, makes the drawing 150 points high in a box of 75; with YMin its top
    // stays and the bottom is cut.
    EXPECT_EQ(SvgViewport::Create({150, 75}, kasten, u"xMinYMin slice").Matrix,
              (Matrix{1.5, 0, 0, -1.5, 0, 75}));
    // The unreadable ratio must not throw, as there is no view box for it to act on. 75 points are
    // 100 units.
    EXPECT_EQ(SvgViewport::Create({75, 75}, {}, u"unlesbar").Sichtbar, (Rect{0, 0, 100, 100}));

    using A = SvgViewport::Ausrichtung;
    // "defer" is dropped before the alignment is read, and an unknown second word such as "quer"
    // changes nothing.
    const std::pair<std::u16string_view, A> lagen[] = {{u"defer xMinYMax slice", {Point{0, 1}, true}},
                                                       {u"defer", {}},
                                                       {u"xMidYMid quer", {}},
                                                       {u"none", {std::nullopt, false}}};
    for (auto& [text, lage] : lagen)
        EXPECT_EQ(SvgViewport::ParsePreserveAspectRatio(text), lage) << NachUtf8(text);
    // Wrong case, seven characters instead of eight, and a second axis that isn't introduced by
    // 'Y'.
    for (std::u16string_view text : {u"XMIDYMID", u"xMidYMi", u"xMidxMid"})
        EXPECT_THROW(SvgViewport::ParsePreserveAspectRatio(text), InvalidDataException);
}

TEST(SvgPaintParser, LiestFarbenUndVerweise) {
    using enum SvgPaintKind;
    // A short hex digit is doubled, so 'a' is 0xaa = 170. In rgb() the values 300 and -5 are
    // clamped to the range, and text behind the bracket is ignored. A reference may name a
    // fallback colour; an explicit "none" there is kept apart from naming none at all.
    const std::pair<std::u16string_view, SvgPaint> faelle[] = {
        {u" NONE ", {}},
        {u"Transparent", {}},
        {u"CURRENTCOLOR", {CurrentColor}},
        {u"#F0a", SvgPaint::Of({1, 0, 170 / 255.0})},
        {u"#00ff00", SvgPaint::Of({0, 1, 0})},
        {u"RGB(300 -5 50%) x", SvgPaint::Of({1, 0, 0.5})},
        {u"Grey", SvgPaint::Of({128 / 255.0, 128 / 255.0, 128 / 255.0})},
        {u"url(#a)", {Reference, {}, u"a"}},
        {u"URL( '#a' ) red", {Reference, {1, 0, 0}, u"a", Color}},
        {u"url(#a) none", {Reference, {}, u"a", None}},
    };
    for (auto& [text, farbe] : faelle)
        EXPECT_EQ(SvgPaintParser::Parse(text), farbe) << NachUtf8(text);
    // Four hex digits are refused, references must start with '#', and currentColor is not
    // accepted as a fallback behind a url().
    const std::pair<std::u16string_view, std::string_view> fehler[] = {
        {u"", "leere Farbangabe."},
        {u"#1234", "'#1234' ist keine gueltige Hex-Farbe (#rgb oder #rrggbb)."},
        {u"#ggg", "'#ggg' ist keine gueltige Hex-Farbe (#rgb oder #rrggbb)."},
        {u"rgb(1 2)", "'rgb(1 2)' braucht drei Kanalwerte."},
        {u"rgb(1 2 3 4)", "'rgb(1 2 3 4)' hat mehr als drei Kanalwerte."},
        {u"rgb(1 2 3", "'rgb(1 2 3' hat eine nicht geschlossene rgb()-Klammer."},
        {u"hsl(1 2 3)", "'hsl(1 2 3)' ist keine bekannte Farbe."},
        {u"url(#a", "'url(#a' hat eine nicht geschlossene url()-Klammer."},
        {u"url(b.svg#a)",
         "'url(b.svg#a)' verweist nicht auf ein Element im selben Dokument — externe Farbserver "
         "werden nicht geladen."},
        {u"url(#a) currentColor", "'currentColor' ist keine bekannte Farbe."},
    };
    for (auto& [text, meldung] : fehler)
        EXPECT_EQ(Meldung([&] { SvgPaintParser::Parse(text); }), meldung);
}

TEST(SvgTextFont, FindetDieNaechsteStandardschrift) {
    using Fonts::StandardFont;
    std::u16string_view familie;
    // "Fraktur" is unknown and skipped; the next entry decides before "serif" is reached, and it
    // is reported without its quotes.
    EXPECT_EQ(SvgTextFont::Resolve(u"Fraktur, \"Times New Roman\", serif", true, false, &familie),
              StandardFont::TimesBold);
    EXPECT_EQ(familie, u"Times New Roman");
    EXPECT_EQ(SvgTextFont::Resolve(u"Consolas, monospace", false, true), StandardFont::CourierOblique);
    // Reuses the variable on purpose: the name from the first call has to be cleared when nothing
    // matches.
    EXPECT_EQ(SvgTextFont::Resolve(u"cursive", true, true, &familie), StandardFont::HelveticaBoldOblique);
    EXPECT_EQ(familie, u"");
}

// Elements ----------------------------------------------------------------------------

TEST(SvgXmlLoader, BehaeltWasZumBildGehoert) {
    // One document holds the cases together: a foreign element to be dropped, a prefixed and a
    // plain href, foreign content inside foreignObject, and a text parted by a comment.
    const auto dokument = Lade("<!DOCTYPE svg><s:svg xmlns:s='http://www.w3.org/2000/svg' "
                               "xmlns:x='http://www.w3.org/1999/xlink' xmlns:f='f'>"
                               "<f:fremd><rect/></f:fremd> <s:use x:href='#b' href='#a' class=' a  b '/>"
                               "<s:foreignObject><f:p/></s:foreignObject><s:text>a<!-- x "
                               "-->b<s:tspan>c</s:tspan> <s:tspan/></s:text></s:svg>");
    // The foreign element and its rect are gone, so 'use' is the first child.
    const SvgElement* use = dokument->Root->FirstChild();
    EXPECT_EQ(use->Name(), u"use");
    // Both attributes are called href once the prefix is dropped; the one written first wins.
    EXPECT_EQ(use->Attribute(u"href"), u"#b");
    EXPECT_EQ(std::vector(use->Classes().begin(), use->Classes().end()),
              (std::vector<std::u16string_view>{u"a", u"b"}));
    // Counted from the front and from the back among the three children kept; the skipped element
    // takes no number.
    EXPECT_EQ(use->CssPosition(false), 1);
    EXPECT_EQ(use->CssPosition(true), 3);
    // Inside foreignObject, elements of other namespaces are kept.
    EXPECT_EQ(use->Next()->FirstChild()->Name(), u"p");
    const SvgElement* text = use->Next()->Next();
    // The comment doesn't split the text, and the "c" of the nested tspan isn't part of it.
    EXPECT_EQ(text->Text(), u"ab");
    // The first tspan follows the "b" directly, the second one follows a space, which is
    // remembered as a flag instead of a text node.
    EXPECT_FALSE(text->FirstChild()->Next()->LeerraumDavor());
    EXPECT_TRUE(text->FirstChild()->Next()->Next()->LeerraumDavor());
}

TEST(SvgXmlLoader, HaeltGrenzenEin) {
    // Small enough that short strings reach each limit: svg with two children makes three elements
    // and passes, a third child is one too many. The padded document exceeds 40 characters and is
    // reported like malformed XML.
    const SvgLimits wenig{.MaxCharacters = 40, .MaxDepth = 2, .MaxElements = 3};
    const std::pair<std::string_view, std::string_view> faelle[] = {
        {"", "die Daten sind leer."},
        {"<html/>", "das Wurzelelement heisst 'html', erwartet wird 'svg'."},
        {"<SVG/>", "das Wurzelelement heisst 'SVG', erwartet wird 'svg'."},
        {"<svg xmlns='u'><svg xmlns=''/></svg>", "die Datei enthaelt kein 'svg'-Element."},
        {"<svg>", "die Datei liess sich nicht lesen (XmlException)."},
        {"<svg>                                   </svg>",
         "die Datei liess sich nicht lesen (XmlException)."},
        {"<svg><a/><a/></svg>", "-"},
        {"<svg><a/><a/><a/></svg>", "die Datei hat mehr als 3 Elemente — das ueberschreitet die Grenze."},
        {"<svg><a><a/></a></svg>",
         "die Elemente sind tiefer als 2 geschachtelt — das ueberschreitet die Grenze."},
    };
    for (auto& [svg, meldung] : faelle)
        EXPECT_EQ(Meldung([&] { Lade(svg, wenig); }), meldung) << svg;
}

TEST(SvgShapes, BautFormen) {
    // A plain rectangle has a box but no segments, while a rounded one becomes ten; rx='0' keeps
    // it plain although ry is set. The polygon's odd last number is dropped, and the polyline
    // stops at the unreadable 'x'. Percentages come to nothing here, as Build gets an empty
    // reference size.
    struct {
        std::string_view form;
        size_t segmente;
        std::optional<Rect> kasten; // nothing: nothing is drawn
    } faelle[] = {
        {"rect x='1' width='30' height='20'", 0, Rect{1, 0, 30, 20}},
        {"rect width='30' height='0'", 0, {}},
        {"rect width='50%' height='5'", 0, {}},
        {"rect width='30' height='20' rx='auto' ry='5'", 10, Rect{0, 0, 30, 20}},
        {"rect width='30' height='20' rx='0' ry='5'", 0, Rect{0, 0, 30, 20}},
        {"circle r='5'", 6, Rect{-5, -5, 10, 10}},
        {"circle", 0, {}},
        {"ellipse cx='1' rx='2' ry='3'", 6, Rect{-1, -3, 4, 6}},
        {"line", 2, Rect{0, 0, 0, 0}},
        {"polygon points='10 10 20 20 30'", 3, Rect{10, 10, 10, 10}},
        {"polyline points='1,1 2,2 x'", 2, Rect{1, 1, 1, 1}},
        {"polyline points='1,1'", 0, {}},
        {"path d='M0 0C0 10 10 10 10 0'", 2, Rect{0, 0, 10, 7.5}},
        {"path d='M0 0V20ZC0 -10 10 -10 10 0'", 4, Rect{0, -7.5, 10, 27.5}},
        {"path d='M5 7'", 1, Rect{5, 7, 0, 0}},
        {"path", 0, {}},
        {"image", 0, {}},
    };
    for (auto& f : faelle) {
        const auto dokument = Lade("<svg><" + std::string(f.form) + "/></svg>");
        const auto form = SvgShapes::Build(*dokument->Root->FirstChild(), {});
        // Must be an ASSERT, since the code below dereferences both values.
        ASSERT_EQ(form.has_value(), f.kasten.has_value()) << f.form;
        if (!form)
            continue;
        EXPECT_EQ(form->Segments.size(), f.segmente) << f.form;
        const Rect kasten = *form->BoundingBox();
        // The box follows the curve and not its control points: with control points at y = 10
        // between ends at 0, the peak is 0.75 * 10 = 7.5.
        for (auto feld : {&Rect::X, &Rect::Y, &Rect::Width, &Rect::Height})
            EXPECT_NEAR(kasten.*feld, (*f.kasten).*feld, 1e-9) << f.form;
    }
}

// Gradients ---------------------------------------------------------------------------

TEST(SvgGradient, UebernimmtVonAnderen) {
    // The two gradients refer to each other, so Resolve also has to end on a cycle. 'a' keeps its
    // own x1 = 5 and takes x2, the transform and the stops from 'b', though 'b' is radial.
    const auto dokument =
        Lade("<svg><linearGradient id='a' href='#b' x1='5' gradientUnits='userSpaceOnUse'/>"
             "<radialGradient id='b' href='#a' x1='7' x2='9' gradientTransform='scale(2)' stop-color='red'>"
             "<stop offset='20%' stop-color='inherit'/><stop offset='.1' style='stop-color: blue; "
             "stop-opacity:.5'/>"
             "<stop offset='1.5' stop-color='currentColor'/></radialGradient></svg>");
    const SvgIds ids = {{u"a", dokument->Root->FirstChild()}, {u"b", dokument->Root->FirstChild()->Next()}};
    const SvgGradient verlauf = SvgGradient::Resolve(*ids.at(u"a"), ids);
    // Offset .1 lies before its predecessor and is raised to 0.2; 1.5 is cut to 1. 'inherit' takes
    // the red of the gradient element, and style supplies blue and its opacity.
    const std::vector<SvgGradientStop> stops = {{0.2, {1, 0, 0}}, {0.2, {0, 0, 1}, 0.5}, {1, {0, 0, 0}}};
    EXPECT_EQ(verlauf.Stops(), stops);
    EXPECT_EQ(verlauf.Transform(), Matrix::CreateScale(2, 2));
    EXPECT_TRUE(verlauf.HasTransparentStop());
    // 0.6 is halfway between the stops at 0.2 and 1, so blue has faded to half.
    EXPECT_EQ(verlauf.ColorAt(0.6), (SvgColor{0, 0, 0.5}));
    const auto [achse, angenaehert] = verlauf.BuildShading({100, 100}, {});
    // The cast to a reference throws for another kind, so this also proves that 'a' stayed linear.
    EXPECT_EQ(dynamic_cast<const Grafik::AchsenVerlauf&>(*achse).X0, 5);
    EXPECT_EQ(dynamic_cast<const Grafik::AchsenVerlauf&>(*achse).X1, 9);
    EXPECT_EQ(verlauf.BuildShading({100, 100}, {}, true).Verlauf->Stopps[2].Components, std::vector{0.5});
}

TEST(SvgGradient, WiederholtSichUeberDieForm) {
    // Repeating is done by lengthening the axis: 0.25..0.75 grows by one period on each side to
    // -0.25..1.25, which covers 0..1, with the stops squeezed into thirds. Two stops at one
    // position make the hard jump; reflecting reverses the outer thirds. An axis of 0.01 would
    // need about a hundred periods, so it stays single and is marked as near.
    struct {
        std::string_view attribute;
        std::string_view verlauf; // ends of the axis, or the circle, and the stops; "~" where it is only near
    } faelle[] = {
        {"linearGradient x1='.25' x2='.75'", "0.25..0.75 0:0 1:1"},
        {"linearGradient x1='.25' x2='.75' spreadMethod='repeat'",
         "-0.25..1.25 0:0 0.333:1 0.333:0 0.667:1 0.667:0 1:1"},
        {"linearGradient x1='.25' x2='.75' spreadMethod='reflect'",
         "-0.25..1.25 0:1 0.333:0 0.333:0 0.667:1 0.667:1 1:0"},
        {"linearGradient x1='.5' x2='.51' spreadMethod='reflect'", "~0.5..0.51 0:0 1:1"},
        {"linearGradient x1='1'", "-"},
        {"radialGradient r='.4' spreadMethod='repeat'", "0.5r0.8 0:0 0.5:1 0.5:0 1:1"},
        {"radialGradient fx='.25' spreadMethod='repeat'", "0.75r1 0:0 0.5:1 0.5:0 1:1"},
        {"radialGradient fx='9'", "0.5r0.5 0:0 1:1"},
        {"radialGradient r='0'", "-"},
    };
    for (auto& f : faelle) {
        // The element name up to the first space is needed again for the closing tag.
        const std::string name(f.attribute.substr(0, f.attribute.find(' ')));
        const auto dokument =
            Lade("<svg><" + std::string(f.attribute) +
                 "><stop stop-color='#000'/><stop offset='1' stop-color='#fff'/></" + name + "></svg>");
        // The expected ends are fractions of the form's box: x1='.25' prints as 0.25 although the
        // box is 5 wide.
        const auto [verlauf, angenaehert] =
            SvgGradient::Resolve(*dokument->Root->FirstChild(), {}).BuildShading({9, 9}, Rect{0, 0, 5, 5});
        std::ostringstream text;
        // Three digits turn a third into 0.333, which lets the whole result be compared as one
        // string.
        text.precision(3);
        text << (angenaehert ? "~" : "");
        if (!verlauf)
            text << "-";
        else if (auto* achse = dynamic_cast<const Grafik::AchsenVerlauf*>(verlauf.get()))
            text << achse->X0 << ".." << achse->X1;
        else if (auto* kreis = dynamic_cast<const Grafik::KreisVerlauf*>(verlauf.get()))
            text << kreis->X1 << 'r' << kreis->R1;
        // Checks the pointer first, since a gradient that draws nothing comes back null. The first
        // component is enough to tell black, 0, from white, 1.
        for (size_t i = 0; verlauf && i < verlauf->Stopps.size(); i++)
            text << ' ' << verlauf->Stopps[i].Position << ':' << verlauf->Stopps[i].Components[0];
        EXPECT_EQ(text.str(), f.verlauf) << f.attribute;
    }
}

} // namespace
} // namespace Tervan::Global::Svg
