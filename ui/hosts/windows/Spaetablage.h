#pragma once

#include "ui/core/eingabe/DragDrop.h"

/// Files that are written only when the user has dropped them somewhere.
namespace Tervan::UI::Hosts::Windows::Spaetablage {

/// What becomes of them after a drop with this result: they are moved only while Shift is held.
Eingabe::DragDropEffects Wirkung(Eingabe::DragDropEffects ergebnis, bool shift);
/// Keeps the promise in the background, or lets it lapse when nobody named a folder. The drag is over by
/// then, so the application hears of failures.
Aufgabe<> SchliesseAbAsync(Ref<Eingabe::Dateiversprechen> versprechen, std::u16string ordner,
                           Eingabe::DragDropEffects wirkung);

} // namespace Tervan::UI::Hosts::Windows::Spaetablage
