/*
 * Holds the default behaviour of the completion and signature interfaces and the helpers that turn
 * word lists and document text into suggestions. The asynchronous defaults just wrap the
 * synchronous methods, so a language that answers at once need only implement those. The helpers
 * append to the caller's list and copy each word, as views of the text die with its next change.
 */
#include "global/sprachen/Codehilfen.h"

#include "global/sprachen/Zeichenmenge.h"

#include <unordered_set>

namespace Tervan::Global::Sprachen {

Aufgabe<Vorschlagsantwort> ICodeVorschlaege::VorschlaegeAsync(std::u16string_view text, size_t ort, bool,
                                                              CancellationToken) {
    // Unvollstaendig stays false: a list made this way is final.
    Vorschlagsantwort antwort;
    Vorschlaege(text, ort, antwort.Liste);
    co_return antwort;
}

bool ICodeVorschlaege::IstStandardWortzeichen(char16_t zeichen) {
    return Ist(zeichen, Zeichen::Wort | Zeichen::Raute | Zeichen::Dollar) || zeichen == u'@';
}

Aufgabe<std::optional<CodeSignaturHilfe>> ICodeParameterhilfe::SignaturenAsync(std::u16string_view, size_t,
                                                                               std::u16string_view name,
                                                                               CancellationToken) {
    // Aktiv and Parameter keep their defaults, so the first signature is active and the editor
    // counts the parameters itself. No signatures means no help at all, not an empty one.
    CodeSignaturHilfe hilfe;
    Signaturen(name, hilfe.Signaturen);
    co_return hilfe.Signaturen.empty() ? std::nullopt : std::optional(std::move(hilfe));
}

std::u16string CodeSignatur::ToString() const {
    std::u16string text = Name + u"(";
    // Compares addresses, not values, so a second parameter with the same text as the first still
    // gets its comma.
    for (auto& parameter : Parameter)
        text += (&parameter == &Parameter.front() ? u"" : u", ") + parameter;
    return text + u")";
}

// Vorschlagshilfe -----------------------------------------------------------

namespace {

// Colours without a kind of their own, such as CodeArt::Konstante, end up as plain text.
CodeVorschlagArt Vorschlagart(CodeArt farbe) {
    switch (farbe) {
    case CodeArt::Schluesselwort:
        return CodeVorschlagArt::Schluesselwort;
    case CodeArt::Typ:
        return CodeVorschlagArt::Typ;
    case CodeArt::Funktion:
        return CodeVorschlagArt::Funktion;
    case CodeArt::Variable:
        return CodeVorschlagArt::Variable;
    default:
        return CodeVorschlagArt::Text;
    }
}

} // namespace

void Vorschlagshilfe::AusListe(const Wortliste& woerter, std::vector<CodeVorschlag>& ziel) {
    for (auto& [wort, farbe] : woerter.Alle())
        ziel.push_back({std::u16string(wort), Vorschlagart(farbe)});
}

std::vector<CodeVorschlag> Vorschlagshilfe::Sortiert(const Wortliste& woerter) {
    std::vector<CodeVorschlag> liste;
    AusListe(woerter, liste);
    // Sorts by the list's own rule for upper and lower case.
    std::ranges::sort(liste,
                      [&](auto& a, auto& b) { return Vergleiche(a.Text, b.Text, woerter.Schreibung()) < 0; });
    return liste;
}

void Vorschlagshilfe::Dokumentwoerter(std::u16string_view text, size_t ort, bool (*istWortzeichen)(char16_t),
                                      std::vector<CodeVorschlag>& ziel, const Wortliste* ausser,
                                      size_t mindestens) {
    constexpr size_t hoechstens = 800;
    // Views into `text`, which live only as long as this call. Words at `ort` or in `ausser` count
    // towards the limit, too, though they aren't offered.
    std::unordered_set<std::u16string_view> gesehen;
    ort = std::min(ort, text.size());
    size_t anfang = ort, ende = ort;
    while (anfang > 0 && istWortzeichen(text[anfang - 1]))
        anfang--;
    while (ende < text.size() && istWortzeichen(text[ende]))
        ende++;
    // Empty when `ort` touches no word; then nothing is left out on its account.
    auto hier = text.substr(anfang, ende - anfang);

    for (size_t i = 0; i < text.size() && gesehen.size() < hoechstens;) {
        if (!istWortzeichen(text[i])) {
            i++;
            continue;
        }
        size_t ab = i;
        while (i < text.size() && istWortzeichen(text[i]))
            i++;
        auto wort = text.substr(ab, i - ab);
        bool zahl = wort[0] >= u'0' && wort[0] <= u'9';
        // The order matters: short words and those that begin with a digit, like "12px", drop out
        // before the insert and use up none of the 800. The word at `ort` is left out wherever
        // else it stands.
        if (wort.size() < mindestens || zahl || !gesehen.insert(wort).second || wort == hier)
            continue;
        if (!ausser || !ausser->Enthaelt(wort))
            ziel.push_back({std::u16string(wort)});
    }
}

} // namespace Tervan::Global::Sprachen
