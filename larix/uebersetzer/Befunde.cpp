#include "larix/uebersetzer/Befunde.h"

namespace Tervan::UI::Larix {

Ort Befunde::Verschiebe(const LxAttribut& attribut, size_t n) {
    Ort ort = attribut.WertOrt;
    if (attribut.Unveraendert)
        ort.Spalte += static_cast<int32_t>(n);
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
