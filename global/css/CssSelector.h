#pragma once

#include "basis/fehler/Ausnahme.h"
#include "global/css/CssLimits.h"
#include "global/css/ICssElement.h"

#include <compare>
#include <memory_resource>
#include <set>
#include <tuple>
#include <vector>

namespace Tervan::Global::Css {

/// How a part of a selector relates to the part before it.
enum class CssCombinator : uint8_t { None, Descendant, Child, AdjacentSibling, GeneralSibling };

enum class CssAttributeMatch : uint8_t { Exists, Equals, Prefix, Suffix, Contains, Includes, DashMatch };

enum class CssPseudoElement : uint8_t { None, Before, After };

struct CssAttributeSelector {
    std::u16string_view Name; // in lower case
    std::u16string_view Value;
    CssAttributeMatch Operator = CssAttributeMatch::Exists;

    bool Matches(const ICssElement& element) const;
};

/// The positions A·n + B, for n from 0 on.
struct CssNthChild {
    int32_t A = 0, B = 0;
    bool FromEnd = false;

    bool Matches(int64_t position) const {
        const int64_t rest = position - B;
        return A == 0 ? rest == 0 : rest % A == 0 && rest / A >= 0;
    }
};

/// Some selector on some document may try combinations without end. All that is matched for
/// one document shares a supply of steps; when it is used up, an InvalidDataException ends the work.
class CssAufwand {
public:
    explicit CssAufwand(int64_t schritte = 100'000'000) : rest_(schritte) {}
    void Nimm(size_t schritte) {
        if ((rest_ -= static_cast<int64_t>(schritte)) < 0)
            throw InvalidDataException(u"CSS: die Selektoren brauchen zu viele Schritte.");
    }

    /// From that element on, going away from those that were asked, no element fits the compound before
    /// `index`. The next ones that are asked need not try them all again.
    bool IstVergeblich(const void* selektor, size_t index, const ICssElement* ab) const {
        return vergebliche_.contains({selektor, index, ab});
    }
    void MerkeVergeblich(const void* selektor, size_t index, const ICssElement* ab) {
        Nimm(20); // what keeping it costs
        vergebliche_.insert({selektor, index, ab});
    }

private:
    int64_t rest_;
    std::set<std::tuple<const void*, size_t, const ICssElement*>> vergebliche_;
};

/// The conditions on one element. What is empty demands nothing.
struct CssCompoundSelector {
    std::u16string_view TypeName, Id;
    std::vector<std::u16string_view> Classes;
    std::vector<CssAttributeSelector> Attributes;
    std::vector<CssNthChild> PseudoClasses;
    CssCombinator Combinator = CssCombinator::Descendant;
    CssPseudoElement PseudoElement = CssPseudoElement::None;

    bool Matches(const ICssElement& element) const;
};

struct CssSpecificity {
    int32_t Ids = 0, Classes = 0, Types = 0;
    auto operator<=>(const CssSpecificity&) const = default;
};

class CssSelector {
public:
    explicit CssSelector(std::vector<CssCompoundSelector> sequence);

    /// Nothing for what is no selector or beyond what is supported. Names are pieces of `text`, or of
    /// `speicher` where they had to be changed.
    static std::optional<CssSelector> TryParse(std::u16string_view text, const CssLimits& limits,
                                               std::pmr::memory_resource& speicher);

    /// From left to right, at least one.
    const std::vector<CssCompoundSelector>& Compounds() const { return compounds_; }
    const CssSpecificity& Specificity() const { return specificity_; }
    CssPseudoElement PseudoElement() const { return compounds_.back().PseudoElement; }

    bool Matches(const ICssElement& element, CssAufwand& aufwand) const;

private:
    std::vector<CssCompoundSelector> compounds_;
    CssSpecificity specificity_;
};

} // namespace Tervan::Global::Css
