#include "basis/dateien/Datei.h"
#include "basis/proben/Testdaten.h"
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "basis/xml/Xml.h"
#include "basis/zahlen/Zahl.h"
#include "global/css/CssMediaQuery.h"
#include "global/css/CssParser.h"

#include <gtest/gtest.h>

#include <chrono>
#include <fstream>

namespace Tervan::Global::Css {
namespace {

class Element final : public ICssElement {
public:
    Element(const XmlKnoten& knoten, Element* parent) : name_(knoten.Name), parent_(parent) {
        for (const XmlAttribut& a : knoten.Attribute)
            attribute_.emplace_back(a.Name, a.Wert);
        for (std::u16string_view klasse : Teile(Attribute(u"class").value_or(u""), u' '))
            if (!klasse.empty())
                klassen_.emplace_back(klasse);
        if (parent)
            parent->kinder_.push_back(this);
        nummer_ = parent ? parent->kinder_.size() - 1 : 0;
    }

    std::u16string_view Name() const override { return name_; }
    std::optional<std::u16string_view> Id() const override { return Attribute(u"id"); }
    std::span<const std::u16string_view> Classes() const override { return klassen_; }
    std::optional<std::u16string_view> Attribute(std::u16string_view name) const override {
        for (auto& [n, wert] : attribute_)
            if (n == name)
                return wert;
        return {};
    }
    const ICssElement* Parent() const override { return parent_; }
    const ICssElement* CssPreviousSibling() const override {
        return nummer_ > 0 ? parent_->kinder_[nummer_ - 1] : nullptr;
    }
    int64_t CssPosition(bool fromEnd) const override {
        if (!parent_)
            return 1;
        return static_cast<int64_t>(fromEnd ? parent_->kinder_.size() - nummer_ : nummer_ + 1);
    }

private:
    std::u16string name_;
    std::vector<std::pair<std::u16string, std::u16string>> attribute_;
    std::vector<std::u16string_view> klassen_;
    Element* parent_;
    std::vector<Element*> kinder_;
    size_t nummer_;
};

using Baum = std::vector<std::unique_ptr<Element>>;

/// All elements in their order.
Baum LiesBaum(std::u16string_view xml) {
    Baum baum;
    std::vector<Element*> offen = {nullptr};
    XmlLeser leser(xml);
    while (const XmlKnoten* knoten = leser.Lies()) {
        if (knoten->Art == XmlArt::Element) {
            baum.push_back(std::make_unique<Element>(*knoten, offen.back()));
            if (!knoten->IstLeer)
                offen.push_back(baum.back().get());
        } else if (knoten->Art == XmlArt::EndElement) {
            offen.pop_back();
        }
    }
    return baum;
}

std::u16string LiesText(const char* name) {
    const Bytes bytes = LiesDatei(VonUtf8(std::string(Testdaten) + name), 1 << 20);
    return VonUtf8(AlsZeichen(bytes));
}

/// The lines of a table, each with its columns.
std::vector<std::vector<std::u16string>> LiesTafel(const char* name) {
    const std::u16string text = LiesText(name);
    std::vector<std::vector<std::u16string>> zeilen;
    for (std::u16string_view zeile : Teile(text, u'\n'))
        if (!zeile.empty()) {
            auto& spalten = zeilen.emplace_back();
            for (std::u16string_view spalte : Teile(zeile, u'\t'))
                spalten.emplace_back(spalte);
        }
    return zeilen;
}

std::string Text(std::span<const CssDeclaration> angaben) {
    std::string text;
    for (const CssDeclaration& d : angaben)
        text += (text.empty() ? "" : "; ") + NachUtf8(d.Property) + ": " + NachUtf8(d.Value) +
                (d.IsImportant ? " !" : "");
    return text;
}

std::string Text(std::span<const CssRule> regeln) {
    std::string text;
    for (const CssRule& r : regeln)
        text += std::to_string(r.Order) + " " + NachUtf8(r.Selector.Compounds()[0].TypeName) + " {" +
                Text(*r.Declarations) + "} ";
    return text;
}

TEST(CssSelector, WaehltElemente) {
    const Baum baum = LiesBaum(LiesText("baum.xml"));
    const auto tafel = LiesTafel("selektoren.tsv");
    ASSERT_GT(tafel.size(), 100u);
    for (auto& zeile : tafel) {
        std::pmr::monotonic_buffer_resource speicher;
        const auto selektor = CssSelector::TryParse(zeile[0], CssLimits::Default, speicher);
        if (!selektor) {
            EXPECT_EQ(NachUtf8(zeile[1]), "-") << NachUtf8(zeile[0]);
            continue;
        }
        const CssSpecificity s = selektor->Specificity();
        std::u16string gewaehlt;
        CssAufwand aufwand;
        for (size_t i = 0; i < baum.size(); i++)
            if (selektor->Matches(*baum[i], aufwand))
                gewaehlt += (gewaehlt.empty() ? u"" : u" ") + ZahlText(i);
        EXPECT_EQ(NachUtf8(zeile[1]),
                  std::to_string(s.Ids) + "," + std::to_string(s.Classes) + "," + std::to_string(s.Types))
            << NachUtf8(zeile[0]);
        EXPECT_EQ(NachUtf8(zeile[2]), NachUtf8(gewaehlt)) << NachUtf8(zeile[0]);
    }
}

TEST(CssStylesheet, OrdnetAngabenNachIhremGewicht) {
    const Baum baum = LiesBaum(LiesText("baum.xml"));
    const auto blatt = CssParser::Parse(LiesText("blatt.css"));
    const auto tafel = LiesTafel("kaskade.tsv");
    ASSERT_EQ(tafel.size(), baum.size());
    for (size_t i = 0; i < baum.size(); i++) {
        CssAufwand aufwand;
        const auto kaskade = blatt->CascadeFor(*baum[i], CssPseudoElement::None, aufwand);
        auto text = [](const std::vector<const CssDeclaration*>& angaben) {
            std::map<std::string, std::string> gueltige;
            for (const CssDeclaration* d : angaben)
                gueltige[NachUtf8(d->Property)] = NachUtf8(d->Value);
            std::string t;
            for (auto& [name, wert] : gueltige)
                t += (t.empty() ? "" : "; ") + name + ": " + wert;
            return t;
        };
        EXPECT_EQ(text(kaskade.Normal), NachUtf8(tafel[i][1])) << i;
        EXPECT_EQ(text(kaskade.Important), NachUtf8(tafel[i][2])) << i;
    }
}

TEST(CssParser, UebergehtWasErNichtVersteht) {
    struct {
        std::u16string_view css;
        std::string_view regeln, anfangsregeln;
        std::string_view fremde = "";
    } faelle[] = {
        {u"a { fill: red !important; Stroke: blue }", "0 a {fill: red !; stroke: blue} ", ""},
        {u"a { fill: ! important; x: red !imp }", "0 a {x: red !imp} ", ""},
        {u"a, b:hover, , c { fill: red }", "0 a {fill: red} 1 c {fill: red} ", "", "b:hover "},
        {u"@import url(x.css); a { fill: red }", "0 a {fill: red} ", ""},
        {u"@supports (x: y) { b { z: 1 } } a { fill: red", "0 a {fill: red} ", ""},
        {u"@media screen { a { fill: red } } b { x: 1 }", "0 b {x: 1} ", ""},
        {u"a { content: '/* x */'; y: /* z */ 1 } b { x: 1 /* c { y: 2 }",
         "0 a {content: '/* x */'; y: 1} 1 b {x: 1} ", ""},
        {u"a { x: url(a;b) \"}\" ; y: '\\'}' } b { x: 1 }", "0 a {x: url(a;b) \"}\"; y: '\\'}'} 1 b {x: 1} ",
         ""},
        {u"@starting-style { a { opacity: 0 } } b { x: 1 }", "0 b {x: 1} ", "0 a {opacity: 0} "},
        {u"a { opacity: 1; @Starting-Style { opacity: 0 } x: 2 }", "0 a {opacity: 1; x: 2} ",
         "0 a {opacity: 0} "},
        // Declarations without a rule around them cost no rule behind them.
        {u"@starting-style{opacity:0} rect{fill:red} circle{fill:blue}",
         "0 rect {fill: red} 1 circle {fill: blue} ", ""},
    };
    for (auto& f : faelle) {
        const auto blatt = CssParser::Parse(f.css);
        std::string fremde;
        for (std::u16string_view s : blatt->UnsupportedSelectors())
            fremde += NachUtf8(s) + " ";
        EXPECT_EQ(Text(blatt->Rules()), f.regeln);
        EXPECT_EQ(Text(blatt->StartingStyleRules()), f.anfangsregeln);
        EXPECT_EQ(fremde, f.fremde);
    }
    for (std::u16string_view leer : {u"", u"a { }", u"/* a { x: 1 } */", u"a { x: 1"})
        EXPECT_EQ(CssParser::Parse(leer) == CssStylesheet::Empty(), leer != u"a { x: 1");
}

TEST(CssParser, LiestKeyframes) {
    const auto blatt = CssParser::Parse(
        u"@keyframes spin { from { opacity: 0 } 50%, to { opacity: 1 !important; fill: red } 101% { x: 1 } }"
        u"@-webkit-keyframes 'Spin' { to { x: 1 } } @keyframes spin x { to { y: 1 } } a { x: 1 }");
    ASSERT_EQ(blatt->Keyframes().size(), 2u);
    const auto& spin = blatt->Keyframes().at(u"spin");
    ASSERT_EQ(spin.size(), 3u);
    EXPECT_EQ(spin[1].Offset, 0.5);
    EXPECT_EQ(spin[2].Declarations, spin[1].Declarations);
    EXPECT_EQ(Text(*spin[2].Declarations), "fill: red");
    EXPECT_EQ(blatt->Rules().size(), 1u);
}

TEST(CssMediaQuery, EntscheidetFuerEinMedium) {
    using enum CssMediaMatch;
    struct {
        std::u16string_view abfrage;
        std::optional<double> breite;
        CssMediaMatch ergebnis;
    } faelle[] = {
        {u"", {}, Applies},
        {u"Screen", {}, Applies},
        {u"print", {}, DoesNotApply},
        {u"not print", {}, Applies},
        {u"not tv", {}, Applies},
        {u"not (min-width: 600px)", 600, Unsupported},
        {u"only", {}, Unsupported},
        {u"only all", {}, Applies},
        {u"print, screen", {}, Applies},
        {u"screen and (min-width: 600px)", 600, Applies},
        {u"screen AND (min-width: 600px)", 599.9, DoesNotApply},
        {u"(min-width: 600px)", {}, Unsupported},
        {u"(width: 450pt)", 599.6, Applies},
        {u"(width: 450pt)", 599.5, DoesNotApply},
        {u"(max-width: 40em)", 10, Unsupported},
        {u"(orientation: landscape), print", 10, Unsupported},
    };
    for (auto& f : faelle)
        EXPECT_EQ(CssMediaQuery::Evaluate(f.abfrage, u"screen", f.breite), f.ergebnis) << NachUtf8(f.abfrage);

    const auto blatt = CssParser::Parse(
        u"@media screen { a { x: 1 } } @media print { b { x: 1 } } @media (hover) { c { x: 1 } } d { x: 1 }",
        CssLimits::Default, u"screen");
    EXPECT_EQ(Text(blatt->Rules()), "0 a {x: 1} 1 d {x: 1} ");
    EXPECT_EQ(blatt->UnsupportedMediaQueries(), std::vector<std::u16string_view>{u"(hover)"});
}

/// What would take others hours takes a moment here, or is refused.
TEST(Css, KeinTextDauertLange) {
    std::u16string xml, zu, selektor = u"y", geschwister = u"<svg>";
    for (int i = 0; i < 40; i++) {
        xml += u"<g>";
        zu += u"</g>";
    }
    for (int i = 0; i < 15; i++)
        selektor += u" g";
    const Baum tief = LiesBaum(xml + u"<rect/>" + zu);
    CssAufwand aufwand(1'000'000);
    auto blatt = CssParser::Parse(selektor + u" rect { x: 1 }");
    EXPECT_TRUE(blatt->CascadeFor(*tief.back(), CssPseudoElement::None, aufwand).Normal.empty());

    for (int i = 0; i < 2000; i++)
        geschwister += u"<a/>";
    const Baum breit = LiesBaum(geschwister + u"</svg>");
    blatt = CssParser::Parse(u"b ~ a ~ a ~ a { x: 1 }");
    for (auto& element : breit)
        EXPECT_TRUE(blatt->CascadeFor(*element, CssPseudoElement::None, aufwand).Normal.empty());
    CssAufwand wenig(100);
    EXPECT_THROW(blatt->CascadeFor(*breit.back(), CssPseudoElement::None, wenig), InvalidDataException);

    std::u16string bloecke;
    for (int i = 0; i < 60'000; i++)
        bloecke += u"@starting-style{";
    EXPECT_EQ(CssParser::Parse(bloecke), CssStylesheet::Empty());
    EXPECT_EQ(CssParser::Parse(u"a{" + bloecke), CssStylesheet::Empty());
}

} // namespace
} // namespace Tervan::Global::Css
