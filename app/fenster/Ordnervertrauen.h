#pragma once

#include "app/fenster/Dialoge.h"

namespace Tervan::Studio::App {

class IStudio;

/// Asks whether what this folder brings along may run programs, and remembers it when the user agrees.
/// `frage` says what is wanted now; a name in it is a Namenszeile.
Aufgabe<bool> FrageNachVertrauenAsync(IStudio& studio, std::u16string ordner, std::u16string frage,
                                      Dialoge::Anlass anlass);
/// For what a file belongs to. The user hears when it can't be remembered.
Aufgabe<> StimmeZuAsync(IStudio& studio, std::u16string pfad, std::u16string grenze);

} // namespace Tervan::Studio::App
