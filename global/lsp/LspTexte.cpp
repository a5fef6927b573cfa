/*
 * Turns the JSON of hovers and signature help into plain text, and strips the placeholders from
 * snippets. HoverText and Signatur hand each piece of text to Markiert, which decides whether it
 * is code, plain text or Markdown; Markdown then goes line by line through OhneMarkdown and Zeile.
 * Pieces of an unexpected shape are skipped, and if nothing is left the caller gets no value.
 * Hoechstzahl bounds how many pieces one answer may contribute.
 */
#include "global/lsp/LspHelfer.h"
#include "global/lsp/LspLeser.h"

/// Hover and signatures, which are shown as plain text.
namespace Tervan::Global::Lsp::LspLeser {

namespace {

constexpr size_t Hoechstzahl = 64; // of parts, signatures and parameters

// If the text consists of nothing but rand, ab is its size and the count may wrap round to a huge
// number; substr from the end still gives an empty view.
std::u16string_view OhneRand(std::u16string_view text, std::u16string_view rand) {
    size_t ab = std::min(text.find_first_not_of(rand), text.size());
    return text.substr(ab, text.find_last_not_of(rand) + 1 - ab);
}

// What has been put in is not searched again, as the search goes on behind each hit. alt must not
// be empty, or the loop would not advance.
std::u16string Ersetzt(std::u16string_view text, std::u16string_view alt, std::u16string_view neu) {
    std::u16string ergebnis;
    for (size_t ort; (ort = text.find(alt)) != text.npos; text.remove_prefix(ort + alt.size())) {
        ergebnis += text.substr(0, ort);
        ergebnis += neu;
    }
    return ergebnis.append(text);
}

/// Without the marks for emphasis and code. Names and code have such marks, too, and keep them.
std::u16string Zeile(std::u16string_view zeile) {
    constexpr std::u16string_view Maskierbar = u"\\`*_{}[]()#+-.!<>|";
    std::u16string ergebnis;
    while (!zeile.empty()) {
        const char16_t c = zeile[0], danach = zeile.size() > 1 ? zeile[1] : u'\0';
        // Emphasis counts only when its mark is doubled, so single ones in names survive: "**x**
        // snake_case `a*b`" becomes "x snake_case a*b".
        const bool istCode = c == '`', istBetont = (c == '*' || c == '_') && danach == c;
        const size_t laenge = istBetont ? 2 : 1;
        const size_t ende = istCode || istBetont ? zeile.find(zeile.substr(0, laenge), laenge) : zeile.npos;
        // The backslash goes only before a character that Markdown can escape; in "C:\temp" it
        // stays.
        if (c == '\\' && danach && Maskierbar.find(danach) != Maskierbar.npos) {
            ergebnis += danach;
            zeile.remove_prefix(2);
        } else if (ende != zeile.npos && ende > laenge && (istCode || zeile[laenge] != ' ')) {
            const auto inhalt = zeile.substr(laenge, ende - laenge);
            // Code is taken as it stands, while emphasised text may hold further marks and goes
            // through Zeile again.
            ergebnis += istCode ? std::u16string(inhalt) : Zeile(inhalt);
            zeile.remove_prefix(ende + laenge);
        } else {
            // A backtick without a partner is dropped; a star or underscore without one is kept.
            if (!istCode)
                ergebnis += c;
            zeile.remove_prefix(1);
        }
    }
    return Ersetzt(ergebnis, u"&nbsp;", u" ");
}

std::u16string OhneMarkdown(std::u16string_view markdown) {
    std::u16string text = Ersetzt(markdown, u"\r\n", u"\n"), ergebnis;
    bool code = false;
    for (auto zeile : Teile(text, u'\n')) {
        // Fences leave no line of their own. If the last one is not closed, the rest of the text
        // counts as code.
        if (Trimme(zeile).starts_with(u"```")) {
            code = !code;
            continue;
        }
        ergebnis += code ? std::u16string(zeile) : Zeile(zeile);
        if (!ergebnis.ends_with(u"\n\n")) // at most one empty line between paragraphs
            ergebnis += u'\n';
    }
    return std::u16string(OhneRand(ergebnis, u"\n "));
}

/// A marked string, a piece of code or marked content.
std::optional<std::u16string> Markiert(const Json& wert) {
    // The order decides: a bare string is Markdown, a value with a language is code and keeps its
    // marks, and only then does the kind matter. Any kind but plaintext is read as Markdown.
    if (auto text = Text(wert))
        return OhneMarkdown(*text);
    auto text = Text(wert[u"value"]);
    if (!text)
        return std::nullopt;
    if (Vorhanden(wert[u"language"]))
        return std::u16string(OhneRand(*text, u"\n"));
    return wert[u"kind"].AlsText() == u"plaintext" ? std::move(*text) : OhneMarkdown(*text);
}

/// A parameter is named by a text or by its place in the signature.
std::optional<std::u16string> Parameter(const Json& label, std::u16string_view signatur) {
    if (!label.IstListe())
        return Text(label);
    // Offsets of the start and of the end, which is exclusive: in "f(int a)" the pair [2, 7] gives
    // "int a".
    auto start = Zahl(label[0]), ende = Zahl(label[1]);
    if (label.AlsListe().size() != 2 || !start || !ende || *start < 0 || *start > *ende ||
        static_cast<size_t>(*ende) > signatur.size())
        return std::nullopt;
    return std::u16string(signatur.substr(*start, *ende - *start));
}

LspSignatur Signatur(const Json& wert, std::u16string_view label) {
    LspSignatur signatur;
    for (auto& parameter : wert[u"parameters"].AlsListe()) {
        if (signatur.Parameter.size() == Hoechstzahl)
            break;
        if (auto name = Parameter(parameter[u"label"], label))
            signatur.Parameter.push_back(std::move(*name));
    }
    // "f(int a)" gives the name "f". A label without a bracket, or with one at its very start, is
    // the name as a whole.
    size_t klammer = label.find(u'(');
    signatur.Name = klammer != 0 && klammer != label.npos ? Trimme(label.substr(0, klammer)) : label;
    signatur.Beschreibung = Markiert(wert[u"documentation"]);
    if (signatur.Beschreibung == u"")
        signatur.Beschreibung.reset();
    return signatur;
}

} // namespace

// Copies the text and puts the default of each numbered placeholder in its place, or nothing if it
// has none: "foo(${1:x}, $2)$0" becomes "foo(x, )".
std::u16string OhneSchnipsel(std::u16string_view text) {
    const auto istZiffer = [](char16_t c) { return c >= u'0' && c <= u'9'; };
    std::u16string ergebnis;
    for (size_t i = 0; i < text.size();) {
        const bool klammer = text.substr(i).starts_with(u"${");
        size_t j = i + (klammer ? 2 : 1);
        const size_t ziffern = j;
        while (text[i] == u'$' && j < text.size() && istZiffer(text[j]))
            j++;
        const size_t ende = klammer ? text.find(u'}', j) : j;
        const bool platzhalter =
            text[i] == u'$' && j > ziffern && ende != text.npos && (!klammer || j == ende || text[j] == u':');
        // Whatever is no such placeholder, such as "$x" or "${1|a,b|}", is copied one character at
        // a time.
        if (!platzhalter) {
            ergebnis += text[i++];
            continue;
        }
        if (j < ende)
            ergebnis += text.substr(j + 1, ende - j - 1);
        i = ende + (klammer ? 1 : 0);
    }
    return ergebnis;
}

std::optional<std::u16string> HoverText(const Json& hover) {
    const Json& inhalt = hover[u"contents"];
    std::u16string text;
    size_t teile = 0;
    // A single value is treated as a list of one, without a copy.
    for (auto& wert : inhalt.IstListe() ? inhalt.AlsListe() : std::span(&inhalt, 1)) {
        auto teil = teile < Hoechstzahl ? Markiert(wert) : std::nullopt;
        if (!teil)
            continue;
        teile++;
        // Only pieces with text get an empty line between them, so an empty piece leaves no gap.
        if (!text.empty() && !teil->empty())
            text += u"\n\n";
        text += *teil;
    }
    if (text.empty())
        return std::nullopt;
    return std::u16string(Kuerze(text, 20'000));
}

std::optional<LspSignaturHilfe> Signaturen(const Json& hilfe) {
    LspSignaturHilfe ergebnis;
    for (auto& wert : hilfe[u"signatures"].AlsListe()) {
        if (ergebnis.Signaturen.size() == Hoechstzahl)
            break;
        if (auto label = wert[u"label"].AlsText())
            ergebnis.Signaturen.push_back(Signatur(wert, *label));
    }
    if (ergebnis.Signaturen.empty())
        return std::nullopt;
    // With two signatures, an active one of 7 becomes 1, and a missing one 0. The check for an
    // empty list has to come first, because clamp needs an upper bound that is not below the lower
    // one.
    ergebnis.Aktiv = std::clamp(Zahl(hilfe[u"activeSignature"]).value_or(0), 0,
                                static_cast<int32_t>(ergebnis.Signaturen.size()) - 1);
    // Here -1 means that no parameter was named as active.
    ergebnis.Parameter = Zahl(hilfe[u"activeParameter"]).value_or(-1);
    return ergebnis;
}

} // namespace Tervan::Global::Lsp::LspLeser
