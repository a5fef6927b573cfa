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

double LiesDeckkraft(std::u16string_view wert) {
    return std::clamp(SvgLength::ParseUserUnits(wert, 1), 0.0, 1.0);
}

bool IstFett(std::u16string_view wert) {
    return Ist(wert, u"bold") || Ist(wert, u"bolder") || LiesGanzzahl<int32_t>(wert).value_or(0) >= 600;
}

/// An odd list counts twice. Null where the line is solid.
Szenen::Zahlen LiesStrichelung(std::u16string_view wert) {
    std::vector<double> striche;
    Grafik::SvgNumberScanner leser(wert);
    while (const auto strich = leser.TryReadNumber()) {
        if (*strich < 0)
            return nullptr;
        striche.push_back(*strich);
        if (leser.PeekNonSeparator() == u'%')
            leser.Skip();
    }
    if (leser.PeekNonSeparator() || std::ranges::all_of(striche, [](double s) { return s == 0; }))
        return nullptr;
    if (const size_t anzahl = striche.size(); anzahl % 2 != 0) {
        striche.resize(2 * anzahl);
        std::copy_n(striche.begin(), anzahl, striche.begin() + anzahl);
    }
    return std::make_shared<const std::vector<double>>(std::move(striche));
}

using Setzer = void (*)(SvgStyle&, std::u16string_view);

const std::unordered_map<std::u16string_view, Setzer>& Eigenschaften() {
    using S = SvgStyle;
    using Wert = std::u16string_view;
    constexpr Setzer marke = [](S& s, Wert w) { s.Markers = !Ist(w, u"none"); };
    static const std::unordered_map<std::u16string_view, Setzer> eigenschaften = {
        {u"fill", [](S& s, Wert w) { s.Fill = SvgPaintParser::Parse(w); }},
        {u"stroke", [](S& s, Wert w) { s.Stroke = SvgPaintParser::Parse(w); }},
        {u"color", [](S& s, Wert w) { s.Color = SvgPaintParser::Parse(w); }},
        {u"opacity", [](S& s, Wert w) { s.Opacity = LiesDeckkraft(w); }},
        {u"fill-opacity", [](S& s, Wert w) { s.FillOpacity = LiesDeckkraft(w); }},
        {u"stroke-opacity", [](S& s, Wert w) { s.StrokeOpacity = LiesDeckkraft(w); }},
        {u"display", [](S& s, Wert w) { s.Visible &= !Ist(w, u"none"); }},
        {u"visibility", [](S& s, Wert w) { s.Visible &= !Ist(w, u"hidden") && !Ist(w, u"collapse"); }},
        {u"fill-rule", [](S& s, Wert w) { s.FillRuleEvenOdd = Ist(w, u"evenodd"); }},
        {u"clip-rule", [](S& s, Wert w) { s.ClipRuleEvenOdd = Ist(w, u"evenodd"); }},
        {u"font-size",
         [](S& s, Wert w) {
             try {
                 if (const double groesse = SvgLength::ParseUserUnits(w, s.FontSize); groesse > 0)
                     s.FontSize = groesse;
             } catch (const InvalidDataException&) {
                 // Sizes such as "larger" leave the text as it is.
             }
         }},
        {u"font-style", [](S& s, Wert w) { s.Italic = Ist(w, u"italic") || Ist(w, u"oblique"); }},
        {u"font-weight", [](S& s, Wert w) { s.Bold = IstFett(w); }},
        {u"font-family", [](S& s, Wert w) { s.FontFamily = w; }},
        {u"text-anchor",
         [](S& s, Wert w) {
             s.TextAnchor = Ist(w, u"middle") ? S::Anchor::Middle
                            : Ist(w, u"end")  ? S::Anchor::End
                                              : S::Anchor::Start;
         }},
        {u"stroke-width",
         [](S& s, Wert w) { s.StrokeWidth = std::max(SvgLength::ParseUserUnits(w, 0), 0.0); }},
        {u"stroke-miterlimit",
         [](S& s, Wert w) { s.StrokeMiterLimit = std::max(SvgLength::ParseUserUnits(w, 0), 1.0); }},
        {u"stroke-dashoffset", [](S& s, Wert w) { s.StrokeDashOffset = SvgLength::ParseUserUnits(w, 0); }},
        {u"stroke-linecap",
         [](S& s, Wert w) {
             s.StrokeLineCap = w == u"round"    ? LineCap::Round
                               : w == u"square" ? LineCap::Square
                                                : LineCap::Butt;
         }},
        {u"stroke-linejoin",
         [](S& s, Wert w) {
             s.StrokeLineJoin = w == u"round"   ? LineJoin::Round
                                : w == u"bevel" ? LineJoin::Bevel
                                                : LineJoin::Miter;
         }},
        {u"stroke-dasharray", [](S& s, Wert w) { s.StrokeDashArray = LiesStrichelung(w); }},
        {u"clip-path", [](S& s, Wert w) { s.ClipPath = w; }},
        {u"filter", [](S& s, Wert w) { s.Filter = Ist(w, u"none") ? Wert() : w; }},
        {u"mask", [](S& s, Wert w) { s.Mask = Ist(w, u"none") ? Wert() : w; }},
        {u"marker", marke},
        {u"marker-start", marke},
        {u"marker-mid", marke},
        {u"marker-end", marke},
    };
    return eigenschaften;
}

/// Attributes can't be important; who writes so means a style.
bool EndsWithImportant(std::u16string_view wert) {
    const size_t ausruf = wert.rfind(u'!');
    return ausruf != wert.npos && Ist(Trimme(wert.substr(ausruf + 1)), u"important");
}

} // namespace

void SvgStyle::Apply(std::u16string_view name, std::u16string_view value, bool istAttribut) {
    static const auto& eigenschaften = Eigenschaften();
    const auto fund = eigenschaften.find(name);
    if (fund == eigenschaften.end() || (istAttribut && EndsWithImportant(value)))
        return;
    value = Trimme(value);
    if (!Ist(value, u"inherit"))
        fund->second(*this, value);
}

SvgStyle SvgCascade::Inherit(const SvgStyle& parent, const SvgElement& element) {
    SvgStyle stil = parent;
    stil.Opacity = 1;
    stil.Visible = true;
    stil.ClipPath = stil.Filter = stil.Mask = {};
    for (const SvgElement::Attribut& a : element.Attributes())
        stil.Apply(a.Name, a.Wert, true);

    const auto blatt = stylesheet_->Rules().empty()
                           ? Css::CssStylesheet::Cascade()
                           : stylesheet_->CascadeFor(element, Css::CssPseudoElement::None, aufwand_);
    const Css::CssDeclarations& eigene = Inline(element);
    auto wende = [&](const Css::CssDeclaration& d) { stil.Apply(d.Property, d.Value); };
    auto wendeEigene = [&](bool wichtig) {
        for (const Css::CssDeclaration& d : eigene)
            if (d.IsImportant == wichtig)
                wende(d);
    };
    for (const Css::CssDeclaration* d : blatt.Normal)
        wende(*d);
    wendeEigene(false);
    for (const Css::CssDeclaration* d : blatt.Important)
        wende(*d);
    wendeEigene(true);
    return stil;
}

const Css::CssDeclarations& SvgCascade::Inline(const SvgElement& element) {
    static const Css::CssDeclarations keine;
    const auto text = element.Attribute(u"style");
    if (!text)
        return keine;
    const auto [eintrag, neu] = inline_.try_emplace(&element);
    if (neu)
        eintrag->second = Css::CssParser::ParseInlineDeclarations(*text, Css::CssLimits::Default, speicher_);
    return eintrag->second;
}

} // namespace Tervan::Global::Svg
