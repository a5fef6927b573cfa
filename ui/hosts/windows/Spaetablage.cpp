/*
 * Decides what a drop does with files that are yet to be written, and then has them written in the
 * background.
 */
#include "ui/hosts/windows/Spaetablage.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/aufgaben/ImKontext.h"
#include "basis/dateien/Datei.h"
#include "ui/core/Anwendung.h"

namespace Tervan::UI::Hosts::Windows::Spaetablage {

using Eingabe::DragDropEffects;

// Move without Shift becomes Copy, and so does Copy together with Move; a result with neither
// gives None.
DragDropEffects Wirkung(DragDropEffects ergebnis, bool shift) {
    const bool kopieren = Hat(ergebnis, DragDropEffects::Copy),
               verschieben = Hat(ergebnis, DragDropEffects::Move);
    return verschieben && shift      ? DragDropEffects::Move
           : kopieren || verschieben ? DragDropEffects::Copy
                                     : DragDropEffects::None;
}

Aufgabe<> SchliesseAbAsync(Ref<Eingabe::Dateiversprechen> versprechen, std::u16string ordner,
                           DragDropEffects wirkung) {
    // Without an effect the promise is left untouched, neither kept nor lapsed.
    if (wirkung == DragDropEffects::None)
        co_return;
    Aufgabenquelle<> ende;
    ImHintergrund([=] {
        try {
            // Checking the folder and writing may block, so both happen off the calling thread.
            // Each path completes the source, or the await below would never end.
            if (!ordner.empty() && ArtVon(ordner) == Dateiart::Ordner)
                return LeiteWeiter(versprechen->Erfuellen(ordner, wirkung), ende);
            versprechen->Verfallen();
            ende.Setze();
        } catch (...) {
            ende.SetzeFehler(std::current_exception());
        }
    });
    try {
        co_await ende.HoleAufgabe();
    } catch (...) {
        Anwendung::MeldeAusnahme(std::current_exception());
    }
}

} // namespace Tervan::UI::Hosts::Windows::Spaetablage
