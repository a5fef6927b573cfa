#pragma once

#include "ui/hosts/barriere/BarriereKnoten.h"

#include <memory>

namespace Tervan::UI::Hosts {

/// The nodes of a snapshot by their ids, in leaves of a few dozen. The next table
/// shares all leaves in which nothing has changed, so it costs what has changed
/// and not what there is.
class Knotentafel {
public:
    struct Eintrag {
        int32_t Id;
        std::shared_ptr<const BarriereKnoten> Knoten;
    };

    size_t Anzahl() const { return anzahl_; }
    /// Null when there is none.
    const BarriereKnoten* Finde(int32_t id) const;
    /// In the order of their ids.
    template <typename F>
    void FuerAlle(F f) const {
        for (const Ort& ort : blaetter_)
            for (const Eintrag& eintrag : *ort.Eintraege)
                f(*eintrag.Knoten);
    }

    /// The table after some changes, in the order of their ids, each at most once; null removes a node.
    Knotentafel Mit(std::span<const Eintrag> aenderungen) const;

private:
    using Blatt = std::vector<Eintrag>;
    static constexpr size_t Blattgroesse = 64;
    void Haenge(Blatt eintraege);

    struct Ort {
        int32_t ErsteId;
        std::shared_ptr<const Blatt> Eintraege; // never empty
    };
    std::vector<Ort> blaetter_;
    size_t anzahl_ = 0;
};

} // namespace Tervan::UI::Hosts
