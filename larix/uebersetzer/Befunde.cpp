/*
 * Works out where in the markup a given unit of an attribute's value stands, and enters finds into
 * the book of the language features, dropping them without a message when there is no book or it
 * is full.
 */
#include "larix/uebersetzer/Befunde.h"

#include "basis/text/Text.h"

namespace Tervan::UI::Larix {

Ort Befunde::Verschiebe(const LxAttribut& attribut, size_t n) {
    Ort ort = attribut.WertOrt;
    if (attribut.Unveraendert) {
        ort.Spalte += static_cast<int32_t>(n);
        return ort;
    }
    const std::u16string_view roh = attribut.Roh;
    // `davor` counts units of the value, `i` units of the raw text. For the raw text a&lt;b and n
    // = 2 the loop takes 1 unit, then 4, so the column grows by 5.
    for (size_t i = 0, davor = 0; davor < n && i < roh.size(); davor++) {
        size_t ende = i + (roh.substr(i).starts_with(u"\r\n") ? 2 : 1);
        if (roh[i] == u'&') {
            ende = roh.find(u';', i) + 1;
            davor += IstHoheHaelfte(attribut.Wert[davor]); // a character of two units
        }
        // Only the raw unit is looked at, so a line break written as an entity begins with & and
        // stays on its line.
        const bool istZeilenende = std::u16string_view(u"\r\n\u0085\u2028\u2029").find(roh[i]) != roh.npos;
        ort = istZeilenende ? Ort{ort.Zeile + 1, 1}
                            : Ort{ort.Zeile, ort.Spalte + static_cast<int32_t>(ende - i)};
        i = ende;
    }
    return ort;
}

void Befunde::Merke(FundArt art, Ort ort, size_t laenge, std::u16string_view text,
                    const CSharp::ISymbol& symbol, const Ref<Namensbereich>& bereich,
                    std::u16string_view datei) {
    if (!buch_ || buch_->Voll())
        return;
    buch_->Neu({.Art = art,
                .Ort = ort,
                .Laenge = static_cast<int32_t>(laenge),
                .Text = std::u16string(text),
                .Symbol = symbol,
                .Bereich = bereich ? buch_->Bereich(bereich) : 0,
                .Datei = std::u16string(datei)});
}

void Befunde::MerkeEigenschaft(Ort ort, size_t laenge, std::u16string_view text, const Ziel& ziel) {
    if (buch_)
        Merke(FundArt::Eigenschaft, ort, laenge, text, ziel.Symbol());
}

} // namespace Tervan::UI::Larix
