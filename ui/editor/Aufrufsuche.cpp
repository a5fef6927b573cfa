/*
 * Finds the call around a place by walking backwards from it and counting brackets. A bracket that
 * opens at depth 0 encloses the place; if it is a parenthesis behind a name, that is the call, and
 * the commas passed at depth 0 give the parameter.
 */
#include "ui/editor/Aufrufsuche.h"

#include "global/sprachen/Codehilfen.h"

#include <algorithm>

namespace Tervan::UI::Controls {

namespace {

// The limit on characters keeps a few very long lines from holding up the search.
constexpr int32_t Zeilen = 50, Zeichen = 4'000;

/// The word that ends at a place, with spaces behind it.
std::u16string_view NameVor(std::u16string_view zeile, size_t ende) {
    while (ende > 0 && (zeile[ende - 1] == u' ' || zeile[ende - 1] == u'\t'))
        ende--;
    size_t anfang = ende;
    while (anfang > 0 && Global::Sprachen::ICodeVorschlaege::IstStandardWortzeichen(zeile[anfang - 1]))
        anfang--;
    return zeile.substr(anfang, ende - anfang);
}

} // namespace

std::optional<CodeAufruf> CodeAufruf::Um(int32_t ort, const CodeDokument& dokument,
                                         Global::Sprachen::CodeHervorhebung& hervorhebung) {
    std::vector<CodeAbschnitt> abschnitte;
    int32_t tiefe = 0, kommas = 0, uebrig = Zeichen;
    const auto [hier, spalte] = dokument.Position(ort);
    for (int32_t z = hier; z >= 0 && z > hier - Zeilen; z--) {
        hervorhebung.Abschnitte(dokument, z, abschnitte);
        const auto zeile = dokument.Zeile(z);
        for (size_t i = z == hier ? size_t(spalte) : zeile.size(); i-- > 0;) {
            if (--uebrig < 0)
                return {};
            const char16_t c = zeile[i];
            if (std::u16string_view(u"()[]{},;").find(c) == std::u16string_view::npos)
                continue;
            // The first section that ends behind i is the one that can contain it; this needs
            // sections sorted by their end.
            auto a = std::ranges::upper_bound(abschnitte, int32_t(i), {},
                                              [](auto& x) { return x.Anfang + x.Laenge; });
            if (a != abschnitte.end() && a->Anfang <= int32_t(i) &&
                (a->Art == CodeArt::Bezeichner || a->Art == CodeArt::Zeichenkette ||
                 a->Art == CodeArt::Kommentar))
                continue;
            // Read backwards from its end, "f(a, g(b, c), " gives a comma, a bracket pair whose
            // comma is ignored, another comma, then f with parameter 2. A semicolon ends the
            // search only at depth 0.
            if (c == u')' || c == u']' || c == u'}')
                tiefe++; // what stands in a list or a function is no argument of its own
            else if (c == u',')
                kommas += tiefe == 0;
            else if (tiefe > 0)
                tiefe -= c != u';';
            else if (c == u';')
                return {};
            else if (const auto name = NameVor(zeile, i); c == u'(' && !name.empty())
                return CodeAufruf{std::u16string(name), dokument.Anfang(z) + int32_t(i), kommas};
            else
                kommas = 0; // it only groups
        }
    }
    return {};
}

} // namespace Tervan::UI::Controls
