#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "ui/core/Anwendung.h"

namespace Tervan {

/// Work that nobody waits for. Its failure is reported like that of a handler.
template <typename T>
void Nebenbei(const Aufgabe<T>& arbeit) {
    arbeit.BeiEnde([arbeit] {
        if (arbeit.Fehler() && arbeit.Stand() != Aufgabenstand::Abgebrochen)
            UI::Anwendung::Melde(arbeit.Fehler());
    });
}

} // namespace Tervan
