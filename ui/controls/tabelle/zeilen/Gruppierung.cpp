#include "ui/controls/tabelle/zeilen/Gruppierung.h"

#include "basis/zahlen/Zahl.h"

namespace Tervan::UI::Controls {

namespace {

constexpr char16_t Trenner = 0x1F; // between the keys of two levels

} // namespace

Gruppierung::Gruppierung(const Zeilenquelle& quelle, std::span<const Ref<DataGridColumn>> spalten,
                         Sortierlauf& lauf, const Kultur& kultur)
    : stufen_(std::min<size_t>(spalten.size(), MaxStufen)) {
    const int32_t anzahl = quelle.Anzahl();
    std::vector<char16_t> puffer(65'536);
    Ref<Objekt> davor;
    for (int32_t zeile = 0; zeile < anzahl; zeile++) {
        Ref<Objekt> element = quelle.Zustand(zeile).Element;
        size_t stufe = 0; // from here on, new groups begin
        if (zeile > 0)
            while (stufe < stufen_.size() && !spalten[stufe]->Vergleiche(lauf, davor.get(), element.get()))
                stufe++;
        for (; stufe < stufen_.size(); stufe++) {
            const size_t laenge = spalten[stufe]->FormatiereKopie(element.get(), puffer, kultur);
            std::u16string text(puffer.data(), std::min(laenge, puffer.size()));
            Beginne(stufe, zeile, std::move(text));
        }
        davor = std::move(element);
    }
    for (size_t stufe = 0; stufe < stufen_.size(); stufe++)
        Beende(stufe, anzahl, spalten[stufe]->Header());
}

void Gruppierung::Beginne(size_t stufe, int32_t zeile, std::u16string text) {
    auto& gruppen = stufen_[stufe];
    if (!gruppen.empty())
        gruppen.back().Bis = zeile;
    std::u16string schluessel = stufe ? stufen_[stufe - 1].back().Schluessel + Trenner + text : text;
    gruppen.push_back({zeile, zeile, std::move(schluessel), std::move(text)});
}

/// The last group of a level ends, too; now all know how many rows they have.
void Gruppierung::Beende(size_t stufe, int32_t anzahl, const Objekt* titel) {
    auto& gruppen = stufen_[stufe];
    if (!gruppen.empty())
        gruppen.back().Bis = anzahl;
    const std::u16string anfang = (titel ? titel->ToString() : u"") + u": ";
    for (Gruppe& gruppe : gruppen)
        gruppe.Text = anfang + gruppe.Text + u" (" + ZahlText(gruppe.Anzahl()) + u")";
}

const Gruppierung::Gruppe* Gruppierung::Suche(int32_t stufe, int32_t zeile) const {
    if (stufe < 0 || stufe >= Stufen())
        return nullptr;
    const auto& gruppen = stufen_[size_t(stufe)];
    const auto danach = std::upper_bound(gruppen.begin(), gruppen.end(), zeile,
                                         [](int32_t z, const Gruppe& gruppe) { return z < gruppe.Von; });
    return danach != gruppen.begin() && zeile < danach[-1].Bis ? &danach[-1] : nullptr;
}

Gruppierung::Zeilenlage Gruppierung::Lage(int32_t zeile, const Schluesselmenge& zugeklappte) const {
    Zeilenlage lage{0, Stufen() - 1, true};
    for (int32_t stufe = 0; stufe < Stufen() && lage.ZeigtZellen; stufe++)
        if (const auto* gruppe = Suche(stufe, zeile); gruppe && zugeklappte.contains(gruppe->Schluessel))
            lage.Letzte = stufe, lage.ZeigtZellen = false;
    // Where a group begins, all below it begin, too.
    for (; lage.Erste <= lage.Letzte; lage.Erste++)
        if (const auto* gruppe = Suche(lage.Erste, zeile); gruppe && gruppe->Von == zeile)
            break;
    return lage;
}

} // namespace Tervan::UI::Controls
