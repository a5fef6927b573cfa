/*
 * Splits rows into nested groups and tells which headers and cells a row shows. The constructor
 * goes down the levels recursively: each run of equal values becomes a group, which the next
 * column divides further. The source must already be sorted by these columns, or equal values end
 * up in several groups. Each level's list is therefore in ascending order without overlaps, which
 * Suche needs for its binary search and Lage builds on.
 */
#include "ui/controls/tabelle/zeilen/Gruppierung.h"

#include "basis/zahlen/Zahl.h"

#include <ranges>

namespace Tervan::UI::Controls {

namespace {

constexpr char16_t Trenner = 0x1F; // between the keys of two levels

/// Behind the last row that belongs to the first one. Such rows stand together, so there are few to ask.
template <typename F>
int32_t Ende(int32_t erste, int32_t bis, F&& gehoertDazu) {
    // For rows 0 to 5 of 100, this asks 1, 3 and 7; only 4 to 6 stay open, and the search returns
    // 6.
    int32_t letzte = erste, schritt = 1;
    for (; schritt < bis - letzte && gehoertDazu(letzte + schritt); schritt *= 2)
        letzte += schritt;
    const auto offene = std::views::iota(letzte + 1, letzte + std::min(schritt, bis - letzte));
    return *std::ranges::partition_point(offene, gehoertDazu);
}

} // namespace

Gruppierung::Gruppierung(const Zeilenquelle& quelle, std::span<const Ref<DataGridColumn>> spalten,
                         Sortierlauf& lauf, const Kultur& kultur)
    : stufen_(std::min<size_t>(spalten.size(), MaxStufen)) {
    std::vector<char16_t> puffer(65'536);
    auto teile = [&](auto& teile, size_t stufe, int32_t von, int32_t bis) -> void {
        if (stufe == stufen_.size())
            return;
        DataGridColumn& spalte = *spalten[stufe];
        const std::u16string titel = (spalte.Header() ? spalte.Header()->ToString() : u"") + u": ";
        for (int32_t ende; von < bis; von = ende) {
            const Ref<Objekt> erste = quelle.Zustand(von).Element;
            ende = Ende(von, bis, [&](int32_t zeile) {
                return !spalte.Vergleiche(lauf, erste.get(), quelle.Zustand(zeile).Element.get());
            });
            const size_t laenge = spalte.FormatiereKopie(erste.get(), puffer, kultur);
            // Copied before the recursion, since deeper levels write to the same buffer. Longer
            // texts are cut.
            const std::u16string text(puffer.data(), std::min(laenge, puffer.size()));
            // The last group one level up is the enclosing one, as it is added before its rows are
            // divided.
            stufen_[stufe].push_back({von, ende,
                                      stufe ? stufen_[stufe - 1].back().Schluessel + Trenner + text : text,
                                      titel + text + u" (" + ZahlText(ende - von) + u")"});
            teile(teile, stufe + 1, von, ende);
        }
    };
    teile(teile, 0, 0, quelle.Anzahl());
}

const Gruppierung::Gruppe* Gruppierung::Suche(int32_t stufe, int32_t zeile) const {
    if (stufe < 0 || stufe >= Stufen())
        return nullptr;
    const auto& gruppen = stufen_[size_t(stufe)];
    // The group before the first one that begins behind the row is the only candidate.
    const auto danach = std::upper_bound(gruppen.begin(), gruppen.end(), zeile,
                                         [](int32_t z, const Gruppe& gruppe) { return z < gruppe.Von; });
    return danach != gruppen.begin() && zeile < danach[-1].Bis ? &danach[-1] : nullptr;
}

Gruppierung::Zeilenlage Gruppierung::Lage(int32_t zeile, const Schluesselmenge& zugeklappte) const {
    Zeilenlage lage{0, Stufen() - 1, true};
    // Stops at the outermost collapsed level; headers below it are hidden, too.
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
