#include "ui/controls/tabellendaten/Sortierlauf.h"

#include "ui/controls/tabellendaten/Zellbindung.h"
#include "ui/core/Anwendung.h"

namespace Tervan::UI::Controls {

int Sortierlauf::Vergleiche(const Zellbindung& bindung, Objekt* a, Objekt* b) {
    if (gescheitert_)
        return 0;
    try {
        return bindung.Vergleiche(a, b);
    } catch (...) {
        gescheitert_ = true;
        Anwendung::MeldeAusnahme(std::current_exception());
        return 0;
    }
}

} // namespace Tervan::UI::Controls
