/*
 * Decides whether a media query applies to a medium and a width. Evaluate splits at commas and
 * Pruefe takes each part apart at "and": LiesMedium reads a medium at the start, Gilt a feature in
 * brackets, LiesLaenge its length. An empty optional from these means that the text isn't
 * understood, which makes the part Unsupported instead of false.
 */
#include "global/css/CssMediaQuery.h"

#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "basis/zahlen/Zahl.h"

namespace Tervan::Global::Css {

namespace {

using enum CssMediaMatch;

bool Ist(std::u16string_view a, std::u16string_view b) { return Gleich(a, b, GrossKlein::EgalAscii); }

/// In CSS pixels.
std::optional<double> LiesLaenge(std::u16string_view text) {
    // An "e" already belongs to the unit, so "1e3px" is not understood. A number without a unit
    // gives nothing either, not even 0.
    size_t ende = text.find_first_not_of(u"0123456789+-.");
    ende = std::min(ende, text.size());
    const auto zahl = LiesZahl(text.substr(0, ende), Kultur::Invariant());
    const std::u16string_view einheit = Trimme(text.substr(ende));
    if (!zahl || !std::isfinite(*zahl))
        return std::nullopt;
    // A point is 1/72 inch and a pixel 1/96, hence 0.75: 450pt are 600 pixels.
    return Ist(einheit, u"px") ? zahl : Ist(einheit, u"pt") ? std::optional(*zahl / 0.75) : std::nullopt;
}

/// Such as "(min-width: 600px)".
std::optional<bool> Gilt(std::u16string_view merkmal, std::optional<double> width) {
    if (merkmal.size() < 2 || merkmal.front() != u'(' || merkmal.back() != u')' || !width)
        return std::nullopt;
    merkmal = Trimme(merkmal.substr(1, merkmal.size() - 2));
    const size_t trenner = merkmal.find(u':');
    if (trenner == merkmal.npos)
        return std::nullopt;
    const std::u16string_view name = Trimme(merkmal.substr(0, trenner));
    const auto laenge = LiesLaenge(Trimme(merkmal.substr(trenner + 1)));
    if (!laenge)
        return std::nullopt;
    if (Ist(name, u"min-width"))
        return *width >= *laenge;
    if (Ist(name, u"max-width"))
        return *width <= *laenge;
    // Half a pixel of tolerance, so 599.6 counts as 600.
    return Ist(name, u"width") ? std::optional(std::abs(*width - *laenge) < 0.5) : std::nullopt;
}

// The defaults fit a query that starts with a feature: then the features alone decide.
struct Medium {
    bool Bekannt = true;
    bool Passt = true;
    bool Verneint = false;
};

/// Such as "not print".
std::optional<Medium> LiesMedium(std::u16string_view text, std::u16string_view mediaType) {
    Medium medium;
    auto nimm = [&](std::u16string_view wort) {
        // The word must end there, so "notebook" is not taken for "not".
        const bool da = Beginnt(text, wort, GrossKlein::EgalAscii) &&
                        (text.size() == wort.size() || IstWhiteSpace(text[wort.size()]));
        if (da)
            text = Trimme(text.substr(wort.size()));
        return da;
    };
    medium.Verneint = nimm(u"not");
    if (!medium.Verneint)
        nimm(u"only");
    if (text.empty() || text.front() == u'(' ||
        std::ranges::any_of(text, [](char16_t c) { return IstWhiteSpace(c); }))
        return std::nullopt;
    const bool alle = Ist(text, u"all");
    medium.Bekannt = alle || Ist(text, u"print") || Ist(text, u"screen") || Ist(text, u"speech");
    medium.Passt = alle || Ist(text, mediaType);
    return medium;
}

CssMediaMatch Pruefe(std::u16string_view query, std::u16string_view mediaType, std::optional<double> width) {
    constexpr std::u16string_view Und = u" and ";
    if (query.empty())
        return DoesNotApply;
    Medium medium;
    bool merkmale = true, erster = true;
    for (size_t ort = 0; ort != query.npos; erster = false) {
        const size_t ende = Finde(query, Und, GrossKlein::EgalAscii, ort);
        const std::u16string_view teil = Trimme(query.substr(ort, ende == query.npos ? ende : ende - ort));
        ort = ende == query.npos ? ende : ende + Und.size();
        // A medium may stand in the first part alone. Later parts go to Gilt, which refuses what
        // has no brackets.
        if (erster && !teil.starts_with(u'(')) {
            const auto gelesen = LiesMedium(teil, mediaType);
            if (!gelesen)
                return Unsupported;
            medium = *gelesen;
            // An unknown type matches no medium, so "not" makes the query true whatever features
            // follow; they aren't read.
            if (!medium.Bekannt)
                return medium.Verneint ? Applies : DoesNotApply;
        } else {
            const auto gilt = Gilt(teil, width);
            if (!gilt)
                return Unsupported;
            merkmale &= *gilt;
        }
    }
    // "not" turns the whole query around, features included: "not screen and (min-width: 600px)"
    // applies to a screen of 500 pixels.
    return (medium.Passt && merkmale) != medium.Verneint ? Applies : DoesNotApply;
}

} // namespace

CssMediaMatch CssMediaQuery::Evaluate(std::u16string_view query, std::u16string_view mediaType,
                                      std::optional<double> width) {
    if (IstLeer(query))
        return Applies;
    bool unlesbar = false;
    for (std::u16string_view teil : Teile(query, u',')) {
        const CssMediaMatch ergebnis = Pruefe(Trimme(teil), mediaType, width);
        // One part that applies is enough, even behind one that isn't understood. Unsupported is
        // the answer when no part applies and at least one was unreadable.
        if (ergebnis == Applies)
            return Applies;
        unlesbar |= ergebnis == Unsupported;
    }
    return unlesbar ? Unsupported : DoesNotApply;
}

} // namespace Tervan::Global::Css
