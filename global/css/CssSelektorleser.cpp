/*
 * Parses a single selector, without commas. The text is first cut at white space and combinator
 * signs outside of brackets; then each piece is read from left to right into the conditions on one
 * element. One condition that can't be read makes the whole selector fail, because leaving it out
 * would let the rule fit too many elements. Names and values are views into the text, except that
 * attribute names are put into lower case with the help of `speicher`.
 */
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "basis/zahlen/Zahl.h"
#include "global/css/CssSelector.h"
#include "global/css/CssText.h"

namespace Tervan::Global::Css {

namespace {

// From 0x80 on everything is allowed, so the halves of a surrogate pair pass one by one. A
// backslash is not, so a name with an escape makes the selector fail.
constexpr bool IstNamensanfang(char16_t c) {
    return (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z') || c == u'_' || c >= 0x80;
}
constexpr bool IstNamenszeichen(char16_t c) {
    return IstNamensanfang(c) || (c >= u'0' && c <= u'9') || c == u'-';
}

/// Fails with a whole number that is none.
std::optional<CssNthChild> LiesPosition(std::u16string_view text) {
    // Without its spaces, "2n + 1" reads like "2n+1".
    std::u16string s = NachKlein(Trimme(text));
    std::erase(s, u' ');
    // The words come first, since "even" holds an "n" and would be cut there.
    if (s == u"odd")
        return CssNthChild{2, 1};
    if (s == u"even")
        return CssNthChild{2, 0};
    const size_t n = s.find(u'n');
    // Without an "n" there is only B: "3" gives A 0 and B 3. With one, nothing or a bare sign
    // before it means 1 or -1, and nothing behind it means 0, so "-n" gives A -1 and B 0. The
    // views point into `s`.
    const std::u16string_view vor = n == s.npos ? u"0" : std::u16string_view(s).substr(0, n);
    const std::u16string_view nach = n == s.npos ? s : std::u16string_view(s).substr(n + 1);
    const auto a = vor.empty() || vor == u"+" ? 1 : vor == u"-" ? -1 : LiesGanzzahl<int32_t>(vor);
    const auto b = n != s.npos && nach.empty() ? 0 : LiesGanzzahl<int32_t>(nach);
    return a && b ? std::optional(CssNthChild{*a, *b}) : std::nullopt;
}

/// Reads the conditions on one element, such as "rect.a[width]".
class Compoundleser {
public:
    Compoundleser(std::u16string_view text, std::pmr::memory_resource& speicher)
        : text_(text), speicher_(speicher) {}

    // Good for one call, as the compound is moved out. Each round consumes a character or fails,
    // so the loop ends.
    std::optional<CssCompoundSelector> Lies() {
        while (ort_ < text_.size())
            if (!LiesBedingung())
                return std::nullopt;
        return std::move(compound_);
    }

private:
    bool LiesBedingung() {
        const char16_t c = text_[ort_];
        // A second type fails, as in "*a". LiesTyp needs `ort_` on this character, so the step
        // past it comes afterwards.
        if (IstNamensanfang(c) || c == u'*')
            return !hatTyp_ && (c == u'*' || !HatMerkmale()) && LiesTyp();
        ort_++;
        switch (c) {
        // In "svg|rect" the "svg" was first taken for the type. It is dropped here and "rect"
        // takes its place, so the prefix has no part in matching.
        case u'|': // what stands before it is the prefix of a namespace
            hatTyp_ = false;
            compound_.TypeName = {};
            return !HatMerkmale() && ort_ < text_.size() &&
                   (IstNamensanfang(text_[ort_]) || text_[ort_] == u'*') && LiesTyp();
        case u'.':
            compound_.Classes.push_back(LiesName());
            return !compound_.Classes.back().empty();
        case u'#': {
            // Has to be asked before the id is overwritten; a second one, as in "#a#b", makes the
            // compound fail.
            const bool erste = compound_.Id.empty();
            compound_.Id = LiesName();
            return erste && !compound_.Id.empty();
        }
        case u'[': {
            const auto innen = BisZu(u']');
            return innen && LiesAttribut(Trimme(*innen));
        }
        case u':':
            return LiesPseudo();
        default:
            return false;
        }
    }

    // A pseudo-element needn't be asked for, since nothing may follow it in its compound.
    bool HatMerkmale() const {
        return !compound_.Id.empty() || !compound_.Classes.empty() || !compound_.Attributes.empty() ||
               !compound_.PseudoClasses.empty();
    }

    bool LiesTyp() {
        // "*" leaves the type name empty, so only this flag tells that a type was given.
        hatTyp_ = true;
        if (text_[ort_] == u'*')
            ort_++;
        else
            compound_.TypeName = LiesName();
        return true;
    }

    bool LiesAttribut(std::u16string_view text) {
        using enum CssAttributeMatch;
        static constexpr std::pair<char16_t, CssAttributeMatch> Zeichen[] = {
            {u'^', Prefix}, {u'$', Suffix}, {u'*', Contains}, {u'~', Includes}, {u'|', DashMatch}};

        CssAttributeSelector attribut;
        // Without a "=" this is `npos`: the whole text is the name, and the operator stays Exists.
        size_t ende = text.find(u'=');
        if (ende != text.npos) {
            attribut.Operator = Equals;
            // Must happen while `ende` is still at the "=". In "class~='a'" that is 6; the "~" at
            // 5 then selects Includes and moves `ende` to 5, so that the name is "class".
            attribut.Value = OhneQuotes(Trimme(text.substr(ende + 1)));
            for (auto& [zeichen, art] : Zeichen)
                if (ende > 0 && text[ende - 1] == zeichen) {
                    attribut.Operator = art;
                    ende--;
                    break;
                }
        }
        const std::u16string_view name = Trimme(text.substr(0, ende));
        if (name.empty() || !IstNamensanfang(name[0]) || !std::ranges::all_of(name, IstNamenszeichen))
            return false;
        attribut.Name = InKleinschrift(name, speicher_);
        compound_.Attributes.push_back(attribut);
        return true;
    }

    static std::u16string_view OhneQuotes(std::u16string_view wert) {
        // A lone quote is first and last character at once; the size keeps it from passing for a
        // pair.
        const bool hat = wert.size() >= 2 && wert.front() == wert.back() &&
                         (wert.front() == u'"' || wert.front() == u'\'');
        return hat ? wert.substr(1, wert.size() - 2) : wert;
    }

    bool LiesPseudo() {
        const bool doppelt = ort_ < text_.size() && text_[ort_] == u':';
        ort_ += doppelt;
        const std::u16string name = NachKlein(LiesName());
        // These two may have one colon or two but must end the compound. Behind two colons, other
        // names fail.
        if (name == u"before" || name == u"after") {
            compound_.PseudoElement = name == u"before" ? CssPseudoElement::Before : CssPseudoElement::After;
            return ort_ == text_.size();
        }
        if (doppelt)
            return false;

        auto& positionen = compound_.PseudoClasses;
        // Stands for two conditions: first from the front and first from the end.
        const bool einziges = name == u"only-child";
        if (einziges || name == u"first-child")
            positionen.push_back({0, 1, false});
        if (einziges || name == u"last-child")
            positionen.push_back({0, 1, true});
        if (einziges || name == u"first-child" || name == u"last-child")
            return true;

        const bool vomEnde = name == u"nth-last-child";
        // The last test also steps over the parenthesis. The one before it makes sure that there
        // is a character to read.
        if ((name != u"nth-child" && !vomEnde) || ort_ == text_.size() || text_[ort_++] != u'(')
            return false;
        const auto innen = BisZu(u')');
        auto position = innen ? LiesPosition(*innen) : std::nullopt;
        if (!position)
            return false;
        position->FromEnd = vomEnde;
        positionen.push_back(*position);
        return true;
    }

    std::u16string_view LiesName() {
        const size_t anfang = ort_;
        while (ort_ < text_.size() && IstNamenszeichen(text_[ort_]))
            ort_++;
        return text_.substr(anfang, ort_ - anfang);
    }

    std::optional<std::u16string_view> BisZu(char16_t ende) {
        // Takes the first `ende` without matching up brackets, and leaves `ort_` behind it.
        const size_t anfang = ort_, stelle = text_.find(ende, ort_);
        if (stelle == text_.npos)
            return std::nullopt;
        ort_ = stelle + 1;
        return text_.substr(anfang, stelle - anfang);
    }

    const std::u16string_view text_;
    std::pmr::memory_resource& speicher_;
    size_t ort_ = 0;
    bool hatTyp_ = false;
    CssCompoundSelector compound_;
};

/// Cuts a selector where its compounds and their combinators meet.
class Zerteiler {
public:
    using Teil = std::pair<CssCombinator, std::u16string_view>;

    /// None for what is no selector.
    static std::vector<Teil> Teile(std::u16string_view text) {
        // "a > b.c d" becomes "a" with None, "b.c" with Child and "d" with Descendant.
        Zerteiler z;
        for (size_t i = 0; i < text.size(); i++)
            if (!z.Nimm(text, i))
                return {};
        z.Schliesse(text, text.size());
        // Fails with a bracket left open and with a sign that nothing follows, as in "a >".
        return z.tiefe_ == 0 && !z.gewaehlt_ ? std::move(z.teile_) : std::vector<Teil>();
    }

private:
    static constexpr size_t Keiner = SIZE_MAX;

    bool Nimm(std::u16string_view text, size_t ort) {
        const char16_t c = text[ort];
        if (c == u')' || c == u']') {
            if (tiefe_-- == 0)
                return false;
        } else if (tiefe_ == 0 && IstWhiteSpace(c)) {
            // White space only ends the compound. A sign behind it still replaces the Descendant
            // that Schliesse has set.
            Schliesse(text, ort);
            return true;
        } else if (tiefe_ == 0 && (c == u'+' || c == u'>' || c == u'~')) {
            Schliesse(text, ort);
            // A sign needs a compound before it and no other sign in between: "> a" and "a > > b"
            // fail.
            if (teile_.empty() || gewaehlt_)
                return false;
            gewaehlt_ = true;
            verbindung_ = c == u'+'   ? CssCombinator::AdjacentSibling
                          : c == u'>' ? CssCombinator::Child
                                      : CssCombinator::GeneralSibling;
            return true;
        }
        // While this is above 0, white space and signs belong to the compound, as in
        // ":nth-child(2n + 1)".
        tiefe_ += c == u'(' || c == u'[';
        if (anfang_ == Keiner)
            anfang_ = ort;
        return true;
    }

    void Schliesse(std::u16string_view text, size_t ende) {
        // After a sign or more white space no compound is open, and the chosen combinator must
        // survive until the next one closes.
        if (anfang_ == Keiner)
            return;
        teile_.emplace_back(verbindung_, text.substr(anfang_, ende - anfang_));
        anfang_ = Keiner;
        verbindung_ = CssCombinator::Descendant;
        gewaehlt_ = false;
    }

    std::vector<Teil> teile_;
    size_t anfang_ = Keiner; // of the compound that is open
    int tiefe_ = 0;
    CssCombinator verbindung_ = CssCombinator::None; // of the next compound
    bool gewaehlt_ = false;                          // by a sign, not by white space
};

} // namespace

std::optional<CssSelector> CssSelector::TryParse(std::u16string_view text, const CssLimits& limits,
                                                 std::pmr::memory_resource& speicher) {
    const auto teile = Zerteiler::Teile(text);
    // Turning away an empty list here ensures the one compound that matching and PseudoElement
    // rely on.
    if (teile.empty() || teile.size() > static_cast<size_t>(std::max(limits.MaxCompounds, 0)))
        return std::nullopt;
    std::vector<CssCompoundSelector> compounds;
    for (auto& [verbindung, teil] : teile) {
        // Only the last compound may have a pseudo-element, so "a::before b" fails.
        if (!compounds.empty() && compounds.back().PseudoElement != CssPseudoElement::None)
            return std::nullopt;
        auto compound = Compoundleser(teil, speicher).Lies();
        if (!compound)
            return std::nullopt;
        compound->Combinator = verbindung;
        compounds.push_back(std::move(*compound));
    }
    return CssSelector(std::move(compounds));
}

} // namespace Tervan::Global::Css
