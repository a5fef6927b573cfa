#pragma once

#include "basis/aufgaben/CancellationToken.h"
#include "ui/controls/dateidialog/Dateieintrag.h"

#include <functional>
#include <vector>

namespace Tervan::UI::Controls {

/// What has been found in a folder since the last delivery.
struct Ordnerlieferung {
    struct Angabe {
        Ref<Dateieintrag> Eintrag;
        int64_t Groesse, Geaendert;
    };
    std::vector<Ref<Dateieintrag>> Neue;
    std::vector<Angabe> Angaben; // on entries that are known already
    bool Fertig = false;
    std::u16string Fehler; // why there is no more
};

/// Reads a folder on a thread of its own, which hangs as long as the disk does, and hands over here what it
/// finds: the names first, then what takes longer. Nothing comes once it was cancelled.
void LiesOrdnerNebenbei(std::u16string pfad, CancellationToken abbruch,
                        std::function<void(const Ordnerlieferung&)> nimm);

} // namespace Tervan::UI::Controls
