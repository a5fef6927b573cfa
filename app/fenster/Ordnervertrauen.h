#pragma once

#include "app/fenster/Dialoge.h"

namespace Tervan::Studio::App {

class IStudio;

/// Asks whether what this folder brings along may run programs, and remembers it when the user agrees.
Aufgabe<bool> FrageNachVertrauenAsync(IStudio& studio, std::u16string ordner, std::u16string frage,
                                      Dialoge::Anlass anlass);

} // namespace Tervan::Studio::App
