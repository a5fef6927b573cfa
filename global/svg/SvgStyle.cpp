/*
 * Works out how an element is drawn. `Inherit` starts from a copy of the parent's style, resets
 * what children don't take over, and then applies attributes, style sheet and inline declarations
 * from the weakest to the strongest, so that later values simply overwrite earlier ones. Every
 * value passes through `Apply`, which looks the property up in one table of setters and inheriting
 * functions. Parsed inline styles are kept by the address of their element, so elements must stay
 * where they are as long as the cascade is in use.
 */
#include "global/svg/SvgStyle.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "global/css/CssParser.h"
#include "global/grafik/SvgNumberScanner.h"
#include "global/svg/SvgLength.h"

namespace Tervan::Global::Svg {

using Szenen::LineCap;
using Szenen::LineJoin;

namespace {

bool Ist(std::u16string_view a, std::u16string_view b) { return Gleich(a, b, GrossKlein::EgalAscii); }

// The reference of 1 turns "50%" into 0.5; what lies outside of 0 to 1 is clamped.
double LiesDeckkraft(std::u16string_view wert) {
    return std::clamp(SvgLength::ParseUserUnits(wert, 1), 0.0, 1.0);
}

// Words that are no number, such as "normal", count as 0 and so are not bold.
bool IstFett(std::u16string_view wert) {
    return Ist(wert, u"bold") || Ist(wert, u"bolder") || LiesGanzzahl<int32_t>(wert).value_or(0) >= 600;
}

/// An odd list counts twice. Null where the line is solid.
Szenen::Zahlen LiesStrichelung(std::u16string_view wert) {
    std::vector<double> striche;
    Grafik::SvgNumberScanner leser(wert);
    while (const auto strich = leser.TryReadNumber()) {
        // One negative number makes the whole line solid, not just its own dash.
        if (*strich < 0)
            return nullptr;
        striche.push_back(*strich);
        if (leser.PeekNonSeparator() == u'%')
            leser.Skip();
    }
    // `all_of` is also true for an empty list, so no numbers at all mean a solid line, just like
    // "0 0". Text that is left unread, such as "none", does so too.
    if (leser.PeekNonSeparator() || std::ranges::all_of(striche, [](double s) { return s == 0; }))
        return nullptr;
    if (const size_t anzahl = striche.size(); anzahl % 2 != 0) {
        // Resized before the iterators are taken, as growing may move the elements. 5, 3, 2
        // becomes 5, 3, 2, 5, 3, 2, so that dashes and gaps always come in pairs.
        striche.resize(2 * anzahl);
        std::copy_n(striche.begin(), anzahl, striche.begin() + anzahl);
    }
    return std::make_shared<const std::vector<double>>(std::move(striche));
}

// The two ways to fill a property: from its text or from the parent. Both are plain function
// pointers, so the lambdas in the table can't capture anything and get all they need as arguments.
struct Eigenschaft {
    void (*Setze)(SvgStyle&, std::u16string_view);
    void (*Erbe)(SvgStyle&, const SvgStyle& eltern);
};

// The member is a template argument, which makes a separate function for each field, with an
// address that fits into `Eigenschaft`.
template <auto Feld>
void Erbe(SvgStyle& stil, const SvgStyle& eltern) {
    stil.*Feld = eltern.*Feld;
}

const std::unordered_map<std::u16string_view, Eigenschaft>& Eigenschaften() {
    using S = SvgStyle;
    using Wert = std::u16string_view;
    // Shared by the four marker names, which all write the same flag.
    constexpr Eigenschaft marke{[](S& s, Wert w) { s.Markers = !Ist(w, u"none"); }, Erbe<&S::Markers>};
    // Built once, at the first call. The keys are views of literals and so stay valid. A new
    // property needs an entry here with both functions; without one, `Apply` ignores its name.
    static const std::unordered_map<std::u16string_view, Eigenschaft> eigenschaften = {
        {u"fill", {[](S& s, Wert w) { s.Fill = SvgPaintParser::Parse(w); }, Erbe<&S::Fill>}},
        {u"stroke", {[](S& s, Wert w) { s.Stroke = SvgPaintParser::Parse(w); }, Erbe<&S::Stroke>}},
        {u"color", {[](S& s, Wert w) { s.Color = SvgPaintParser::Parse(w); }, Erbe<&S::Color>}},
        {u"opacity", {[](S& s, Wert w) { s.Opacity = LiesDeckkraft(w); }, Erbe<&S::Opacity>}},
        {u"fill-opacity", {[](S& s, Wert w) { s.FillOpacity = LiesDeckkraft(w); }, Erbe<&S::FillOpacity>}},
        {u"stroke-opacity",
         {[](S& s, Wert w) { s.StrokeOpacity = LiesDeckkraft(w); }, Erbe<&S::StrokeOpacity>}},
        {u"display", {[](S& s, Wert w) { s.DisplayNone = Ist(w, u"none"); }, Erbe<&S::DisplayNone>}},
        {u"visibility",
         {[](S& s, Wert w) { s.Hidden = Ist(w, u"hidden") || Ist(w, u"collapse"); }, Erbe<&S::Hidden>}},
        {u"fill-rule",
         {[](S& s, Wert w) { s.FillRuleEvenOdd = Ist(w, u"evenodd"); }, Erbe<&S::FillRuleEvenOdd>}},
        {u"clip-rule",
         {[](S& s, Wert w) { s.ClipRuleEvenOdd = Ist(w, u"evenodd"); }, Erbe<&S::ClipRuleEvenOdd>}},
        {u"font-size",
         {[](S& s, Wert w) {
              // Caught only for this property; faults in others, such as an unknown colour in
              // `fill`, leave `Apply` as an exception.
              try {
                  // Percentages go by `EmSize` and not by `FontSize`, which a weaker declaration
                  // may have changed already. With a parent's size of 20, "150%" gives 30 however
                  // often it is applied. Sizes of 0 or less are ignored.
                  if (const double groesse = SvgLength::ParseUserUnits(w, s.EmSize); groesse > 0)
                      s.FontSize = groesse;
              } catch (const InvalidDataException&) {
                  // Sizes such as "larger" leave the text as it is.
              }
          },
          Erbe<&S::FontSize>}},
        {u"font-style",
         {[](S& s, Wert w) { s.Italic = Ist(w, u"italic") || Ist(w, u"oblique"); }, Erbe<&S::Italic>}},
        {u"font-weight", {[](S& s, Wert w) { s.Bold = IstFett(w); }, Erbe<&S::Bold>}},
        {u"font-family", {[](S& s, Wert w) { s.FontFamily = w; }, Erbe<&S::FontFamily>}},
        {u"text-anchor",
         {[](S& s, Wert w) {
              // An unknown word sets `Start` and doesn't keep the inherited value.
              s.TextAnchor = Ist(w, u"middle") ? S::Anchor::Middle
                             : Ist(w, u"end")  ? S::Anchor::End
                                               : S::Anchor::Start;
          },
          Erbe<&S::TextAnchor>}},
        {u"stroke-width",
         {[](S& s, Wert w) { s.StrokeWidth = std::max(SvgLength::ParseUserUnits(w, 0), 0.0); },
          Erbe<&S::StrokeWidth>}},
        {u"stroke-miterlimit",
         {[](S& s, Wert w) { s.StrokeMiterLimit = std::max(SvgLength::ParseUserUnits(w, 0), 1.0); },
          Erbe<&S::StrokeMiterLimit>}},
        {u"stroke-dashoffset",
         {[](S& s, Wert w) { s.StrokeDashOffset = SvgLength::ParseUserUnits(w, 0); },
          Erbe<&S::StrokeDashOffset>}},
        {u"stroke-linecap",
         {[](S& s, Wert w) {
              s.StrokeLineCap = w == u"round"    ? LineCap::Round
                                : w == u"square" ? LineCap::Square
                                                 : LineCap::Butt;
          },
          Erbe<&S::StrokeLineCap>}},
        {u"stroke-linejoin",
         {[](S& s, Wert w) {
              s.StrokeLineJoin = w == u"round"   ? LineJoin::Round
                                 : w == u"bevel" ? LineJoin::Bevel
                                                 : LineJoin::Miter;
          },
          Erbe<&S::StrokeLineJoin>}},
        {u"stroke-dasharray",
         {[](S& s, Wert w) { s.StrokeDashArray = LiesStrichelung(w); }, Erbe<&S::StrokeDashArray>}},
        {u"clip-path", {[](S& s, Wert w) { s.ClipPath = w; }, Erbe<&S::ClipPath>}},
        {u"filter", {[](S& s, Wert w) { s.Filter = Ist(w, u"none") ? Wert() : w; }, Erbe<&S::Filter>}},
        {u"mask", {[](S& s, Wert w) { s.Mask = Ist(w, u"none") ? Wert() : w; }, Erbe<&S::Mask>}},
        {u"marker", marke},
        {u"marker-start", marke},
        {u"marker-mid", marke},
        {u"marker-end", marke},
    };
    return eigenschaften;
}

/// Attributes can't be important; who writes so means a style.
bool EndsWithImportant(std::u16string_view wert) {
    // Searches for the last '!' and trims what follows, so "red ! important" is recognised as
    // well.
    const size_t ausruf = wert.rfind(u'!');
    return ausruf != wert.npos && Ist(Trimme(wert.substr(ausruf + 1)), u"important");
}

} // namespace

void SvgStyle::Apply(std::u16string_view name, std::u16string_view value, const SvgStyle& eltern,
                     bool istAttribut) {
    static const auto& eigenschaften = Eigenschaften();
    const auto fund = eigenschaften.find(name);
    // An attribute that claims to be important is dropped as a whole, not applied without the
    // claim.
    if (fund == eigenschaften.end() || (istAttribut && EndsWithImportant(value)))
        return;
    value = Trimme(value);
    // Has to come before the setter, which would take "inherit" for a value of its own and, for a
    // colour, try to parse it.
    if (Ist(value, u"inherit"))
        fund->second.Erbe(*this, eltern);
    else
        fund->second.Setze(*this, value);
    // Derived anew after every change, since either flag alone hides the element: "visibility:
    // visible" doesn't bring back what "display: none" took away.
    Visible = !DisplayNone && !Hidden;
}

SvgStyle SvgCascade::Inherit(const SvgStyle& parent, const SvgElement& element) {
    SvgStyle stil = parent;
    stil.Opacity = 1;
    stil.Visible = true;
    // Must be set before the first property is applied, because the setter of `font-size` reads
    // it.
    stil.EmSize = parent.FontSize;
    stil.DisplayNone = stil.Hidden = false;
    stil.ClipPath = stil.Filter = stil.Mask = {};
    // First and therefore weakest. All attributes are passed on; those that are no properties,
    // such as `id`, are ignored by `Apply`. The untouched `parent` goes along, so "inherit" finds
    // even the values that were reset above.
    for (const SvgElement::Attribut& a : element.Attributes())
        stil.Apply(a.Name, a.Wert, parent, true);

    // Without any rules there is nothing to match, which saves the search for each element.
    const auto blatt = stylesheet_->Rules().empty()
                           ? Css::CssStylesheet::Cascade()
                           : stylesheet_->CascadeFor(element, Css::CssPseudoElement::None, aufwand_);
    const Css::CssDeclarations& eigene = Inline(element);
    auto wende = [&](const Css::CssDeclaration& d) { stil.Apply(d.Property, d.Value, parent); };
    // Goes over the inline declarations for one level of importance at a time, as the important
    // rules of the style sheet belong between the two.
    auto wendeEigene = [&](bool wichtig) {
        for (const Css::CssDeclaration& d : eigene)
            if (d.IsImportant == wichtig)
                wende(d);
    };
    // The order is the precedence. "fill: red !important" in the sheet beats `style="fill: blue"`
    // but loses to `style="fill: blue !important"`.
    for (const Css::CssDeclaration* d : blatt.Normal)
        wende(*d);
    wendeEigene(false);
    for (const Css::CssDeclaration* d : blatt.Important)
        wende(*d);
    wendeEigene(true);
    return stil;
}

// Parses the `style` attribute at the first request and returns the kept result afterwards. The
// reference stays valid when further elements are added, since an unordered_map doesn't move its
// entries.
const Css::CssDeclarations& SvgCascade::Inline(const SvgElement& element) {
    static const Css::CssDeclarations keine;
    const auto text = element.Attribute(u"style");
    if (!text)
        return keine;
    const auto [eintrag, neu] = inline_.try_emplace(&element);
    // The parser is given `speicher_`, a resource that frees its memory only as a whole. It is
    // declared before `inline_` and so is destroyed after it; that order has to stay.
    if (neu)
        eintrag->second = Css::CssParser::ParseInlineDeclarations(*text, Css::CssLimits::Default, speicher_);
    return eintrag->second;
}

} // namespace Tervan::Global::Svg
