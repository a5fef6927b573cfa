/*
 * Measures and arranges a window until nothing in its layout is open, for what follows a layout
 * may open it again.
 */
#include "ui/core/LayoutManager.h"

#include "ui/core/Fensterwurzel.h"
#include "ui/core/SignalArgs.h"

namespace Tervan::UI {

bool LayoutManager::Aktualisiere(UIElement& wurzel, Size groesse) {
    constexpr int maxDurchgaenge = 16;
    SignalArgs::Bereich bereich;
    const Visual::GanzesBild ganz(wurzel, groesse);
    try {
        for (int i = 0; i < maxDurchgaenge; i++) {
            wurzel.Measure(groesse);
            wurzel.Arrange({0, 0, groesse.Width, groesse.Height});
            if (auto* fenster = Als<Fensterwurzel>(&wurzel))
                LaufeNach([&] { fenster->Nachlauf(); });
            if (!wurzel.IstLayoutOffen())
                return true;
        }
    } catch (...) {
        // Once MeldeEinmal has taken the exception, the answer is false, as for a layout that
        // isn't settled.
        if (!SignalArgs::MeldeEinmal(std::current_exception()))
            throw;
    }
    return false;
}

} // namespace Tervan::UI
