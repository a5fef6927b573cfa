#pragma once

#include "ui/controls/tabelle/spalten/DataGridColumn.h"

#include <unordered_set>

namespace Tervan::UI::Controls {

/// The groups of rows that are sorted by the group columns, one level for each column.
class Gruppierung {
public:
    struct Gruppe {
        int32_t Von = 0, Bis = 0;
        std::u16string Schluessel; // of this level and all above
        std::u16string Text;
        TERVAN_VERBUND(Gruppe, Von, Bis, Schluessel, Text)
        int32_t Anzahl() const { return Bis - Von; }
    };
    using Schluesselmenge = std::unordered_set<std::u16string>;

    Gruppierung(const Zeilenquelle& quelle, std::span<const Ref<DataGridColumn>> spalten, Sortierlauf& lauf,
                const Kultur& kultur);

    int32_t Stufen() const { return int32_t(stufen_.size()); }
    /// Null when no group of that level has the row.
    const Gruppe* Suche(int32_t stufe, int32_t zeile) const;

    /// What is shown at a row: headers of the levels from `Erste` to `Letzte`, if any, and the cells.
    struct Zeilenlage {
        int32_t Erste = 0, Letzte = -1;
        bool ZeigtZellen = true;
    };
    Zeilenlage Lage(int32_t zeile, const Schluesselmenge& zugeklappte) const;

    static constexpr int32_t MaxStufen = 8;

private:
    std::vector<std::vector<Gruppe>> stufen_;
};

} // namespace Tervan::UI::Controls
