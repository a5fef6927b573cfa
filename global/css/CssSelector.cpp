/*
 * Decides whether an element fits a selector. The last compound is tried on the element itself;
 * from there each combinator leads to the parent, the ancestors or the preceding siblings, and the
 * walk tries the next candidate when one fails further on. Failures are remembered, some for one
 * call and some in the CssAufwand, which also counts the steps and throws when they run out. Its
 * entries are addresses, so selectors and elements must stay in place and unchanged while it is in
 * use.
 */
#include "global/css/CssSelector.h"

#include "basis/text/Text.h"
#include "basis/text/Unicode.h"

#include <set>

namespace Tervan::Global::Css {

namespace {

bool HatWort(std::u16string_view text, std::u16string_view wort) {
    for (size_t ort = 0; ort < text.size();) {
        if (IstWhiteSpace(text[ort])) {
            ort++;
            continue;
        }
        const size_t anfang = ort;
        while (ort < text.size() && !IstWhiteSpace(text[ort]))
            ort++;
        if (text.substr(anfang, ort - anfang) == wort)
            return true;
    }
    return false;
}

/// Walks from the element that fits the last compound to those that must fit the others.
class Abgleich {
public:
    Abgleich(const std::vector<CssCompoundSelector>& compounds, CssAufwand& aufwand)
        : compounds_(compounds), aufwand_(aufwand) {}

    bool Passt(const ICssElement& element, size_t index) {
        const CssCompoundSelector& compound = compounds_[index];
        // Paid before the comparison and by its size: each class that is wanted may be compared
        // with each one of the element.
        aufwand_.Nimm(1 + compound.Attributes.size() + compound.Classes.size() * element.Classes().size());
        return compound.Matches(element);
    }

    /// Whether the compounds before `index` find their elements, seen from the one that fits it.
    bool PasstDavor(const ICssElement& element, size_t index) {
        if (index == 0)
            return true;
        const CssCombinator verbindung = compounds_[index].Combinator;
        const bool geschwister =
            verbindung == CssCombinator::AdjacentSibling || verbindung == CssCombinator::GeneralSibling;
        auto naechstes = [&](const ICssElement& e) {
            return geschwister ? e.CssPreviousSibling() : e.Parent();
        };
        const ICssElement* kandidat = naechstes(element);
        // These two allow a single candidate, so there is nothing else to try.
        if (verbindung == CssCombinator::Child || verbindung == CssCombinator::AdjacentSibling)
            return kandidat && Passt(*kandidat, index - 1) && PasstDavor(*kandidat, index - 1);

        // Different elements lead to the same candidates, but one of them was enough to try them all.
        const bool mehrfach = index + 1 < compounds_.size();
        const ICssElement* erster = kandidat;
        // The nearest fit may be the wrong one: in ".x > .y .z" the first ".y" above may have no
        // ".x" as its parent, while one further up has.
        for (; kandidat; kandidat = naechstes(*kandidat)) {
            if (aufwand_.IstVergeblich(&compounds_, index, kandidat))
                break;
            // The walk that tried this candidate went on through those behind it and failed as
            // well; a success would have ended the whole search.
            if (mehrfach && gescheitert_.contains({index, kandidat}))
                return false;
            if (Passt(*kandidat, index - 1) && PasstDavor(*kandidat, index - 1))
                return true;
            if (mehrfach) {
                aufwand_.Nimm(20); // what keeping it costs
                gescheitert_.insert({index, kandidat});
            }
        }
        // One entry for the start is enough: a sibling walking up from the same parent stops at
        // its first candidate. If the first was already known, there is nothing to add.
        if (erster && erster != kandidat)
            aufwand_.MerkeVergeblich(&compounds_, index, erster);
        return false;
    }

private:
    const std::vector<CssCompoundSelector>& compounds_;
    CssAufwand& aufwand_;
    std::set<std::pair<size_t, const ICssElement*>> gescheitert_;
};

} // namespace

bool CssAttributeSelector::Matches(const ICssElement& element) const {
    const auto fund = element.Attribute(Name);
    if (!fund)
        return false;
    const std::u16string_view wert = *fund;
    switch (Operator) {
    case CssAttributeMatch::Exists:
        return true;
    case CssAttributeMatch::Equals:
        return wert == Value;
    case CssAttributeMatch::DashMatch:
        // "en" fits "en" and "en-US" but not "english".
        return wert.starts_with(Value) && (wert.size() == Value.size() || wert[Value.size()] == u'-');
    default:
        break;
    }
    // Every text begins with, ends with and contains the empty one, so without this an empty value
    // would fit them all.
    if (Value.empty())
        return false;
    switch (Operator) {
    case CssAttributeMatch::Prefix:
        return wert.starts_with(Value);
    case CssAttributeMatch::Suffix:
        return wert.ends_with(Value);
    case CssAttributeMatch::Contains:
        return wert.find(Value) != wert.npos;
    default:
        return HatWort(wert, Value);
    }
}

// The pseudo-element isn't looked at; the caller has to ask the selector for it.
bool CssCompoundSelector::Matches(const ICssElement& element) const {
    if (!TypeName.empty() && TypeName != element.Name())
        return false;
    if (!Id.empty() && Id != element.Id())
        return false;
    const auto klassen = element.Classes();
    auto hatKlasse = [&](std::u16string_view k) { return std::ranges::find(klassen, k) != klassen.end(); };
    // The position is asked for last, and only if all else fits.
    return std::ranges::all_of(Classes, hatKlasse) &&
           std::ranges::all_of(Attributes, [&](auto& a) { return a.Matches(element); }) &&
           std::ranges::all_of(PseudoClasses,
                               [&](auto& p) { return p.Matches(element.CssPosition(p.FromEnd)); });
}

CssSelector::CssSelector(std::vector<CssCompoundSelector> sequence) : compounds_(std::move(sequence)) {
    for (const CssCompoundSelector& c : compounds_) {
        // "#a rect.b[c]" gives 1 id, 2 classes and 1 type. "*" leaves the type name empty and adds
        // nothing.
        specificity_.Ids += !c.Id.empty();
        specificity_.Types += !c.TypeName.empty();
        specificity_.Classes +=
            static_cast<int32_t>(c.Classes.size() + c.Attributes.size() + c.PseudoClasses.size());
    }
}

bool CssSelector::Matches(const ICssElement& element, CssAufwand& aufwand) const {
    Abgleich abgleich(compounds_, aufwand);
    // Needs at least one compound, or the index would wrap around.
    const size_t letztes = compounds_.size() - 1;
    return abgleich.Passt(element, letztes) && abgleich.PasstDavor(element, letztes);
}

} // namespace Tervan::Global::Css
