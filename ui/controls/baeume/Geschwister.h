#pragma once

#include "ui/core/daten/IList.h"

#include <algorithm>
#include <optional>

namespace Tervan::UI::Controls {

/// The rows of a tree that a change of `kinder` has replaced, and where the new ones belong. The children,
/// with all that is shown below them, have the rows from `ab` up to `ende`; each row has a Knoten and a
/// Tiefe. Nothing when these rows can't be those of the list as it was before.
template <typename Zeile>
std::optional<std::pair<int32_t, int32_t>> FindeGeschwister(const std::vector<Zeile>& zeilen, int32_t ab,
                                                            int32_t ende, const IList& kinder,
                                                            const NotifyCollectionChangedEventArgs& e) {
    const auto alte = int32_t(e.OldItems.size()), neue = int32_t(e.NewItems.size());
    const int32_t anzahl = kinder.Count(), stelle = std::max(e.NewStartingIndex, e.OldStartingIndex);
    if (!e.Passt() || e.Action == NotifyCollectionChangedAction::Move || stelle > anzahl - neue ||
        std::ranges::count(e.NewItems, nullptr) > 0)
        return std::nullopt;
    const int32_t danach = stelle + neue;
    const int32_t tiefe = ab < ende ? zeilen[size_t(ab)].Tiefe : 0;
    auto naechstes = [&](int32_t zeile) {
        while (++zeile < ende && zeilen[size_t(zeile)].Tiefe > tiefe) {
        }
        return zeile;
    };
    auto ist = [&](int32_t zeile, int32_t kind) { return zeilen[size_t(zeile)].Knoten == kinder.Item(kind); };

    int32_t von = ab;
    if (ende - ab == anzahl - neue + alte) // nothing is shown below them
        von = std::min(ab + stelle, ende);
    else if (danach == anzahl && alte == 0)
        von = ende;
    else
        for (int32_t i = 0; i < stelle && von < ende; i++)
            von = naechstes(von);
    int32_t bis = von;
    for (const auto& alter : e.OldItems) {
        if (bis >= ende || zeilen[size_t(bis)].Knoten != alter)
            return std::nullopt;
        bis = naechstes(bis);
    }
    // Those in front and behind must be the ones that the list has there.
    int32_t davor = von - 1;
    while (davor >= ab && zeilen[size_t(davor)].Tiefe > tiefe)
        davor--;
    if ((bis < ende) != (danach < anzahl) || (davor >= ab) != (stelle > 0) ||
        (bis < ende && !ist(bis, danach)) || (davor >= ab && !ist(davor, stelle - 1)))
        return std::nullopt;
    return std::pair(von, bis);
}

} // namespace Tervan::UI::Controls
