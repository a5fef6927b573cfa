#pragma once

#include "ui/hosts/barriere/Knotentafel.h"

namespace Tervan::UI::Hosts {

/// A window as assistive programs see it at one moment.
class BarriereStand {
public:
    /// Null when the window has no node of that id.
    const BarriereKnoten* Knoten(int32_t id) const { return Tafel.Finde(id); }
    const BarriereKnoten& Wurzelknoten() const { return *Knoten(Wurzel); }
    /// The innermost node at a point of the window; the root where there is none.
    const BarriereKnoten& KnotenBei(Media::Point punkt) const;

    Knotentafel Tafel;
    int32_t Wurzel = 0;
    int32_t Fokus = 0;     // 0 while nothing has it
    int64_t Folge = 0;     // counts the snapshots
    bool Gekuerzt = false; // there was more than can be told

    /// What has changed since an earlier snapshot; `geaenderte` are the ids of all nodes that may differ.
    std::vector<BarriereEreignis> EreignisseSeit(const BarriereStand& alt,
                                                 std::span<const int32_t> geaenderte) const;
};

/// How tables hang together: rows, cells and column headers are nodes below the table.
class BarriereTabelle {
public:
    /// The table that the node is or belongs to, or null.
    static const BarriereKnoten* TabelleVon(const BarriereStand& stand, const BarriereKnoten& knoten);
    /// Appends the column headers of the table and answers how many there are.
    static int Koepfe(const BarriereStand& stand, const BarriereKnoten& tabelle,
                      std::vector<const BarriereKnoten*>& ziel);
    /// The header above a cell, or null.
    static const BarriereKnoten* Kopf(const BarriereStand& stand, const BarriereKnoten& zelle);
    static const BarriereKnoten* KopfDerSpalte(const BarriereStand& stand, const BarriereKnoten& tabelle,
                                               int32_t spalte);
};

} // namespace Tervan::UI::Hosts
