/*
 * Finds the group that holds a row at a given level, and from this works out which group levels
 * begin at the row and whether its cells show.
 */
#include "ui/controls/tabelle/Gruppierung.h"

namespace Tervan::UI::Controls {

Gruppierung::Gruppierung(const Zeilenquelle&, std::span<const Ref<DataGridColumn>>, Sortierlauf&,
                         const Kultur&) {}

const Gruppierung::Gruppe* Gruppierung::Suche(int32_t stufe, int32_t zeile) const {
    if (stufe < 0 || stufe >= Stufen())
        return nullptr;
    const auto& gruppen = stufen_[size_t(stufe)];
    // Needs the groups sorted by Von. The group before the first later one is the only candidate,
    // and its Bis is exclusive: with 0 to 3 and 5 to 8, row 4 finds the first and is rejected.
    const auto danach = std::upper_bound(gruppen.begin(), gruppen.end(), zeile,
                                         [](int32_t z, const Gruppe& gruppe) { return z < gruppe.Von; });
    return danach != gruppen.begin() && zeile < danach[-1].Bis ? &danach[-1] : nullptr;
}

Gruppierung::Zeilenlage Gruppierung::Lage(int32_t zeile, const Schluesselmenge& zugeklappte) const {
    // Erste past Letzte means that no group begins here: with two levels, nothing collapsed and a
    // row inside both groups, the result is 2 and 1.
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
