#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "basis/aufgaben/Hintergrund.h"

namespace Tervan {

/// The result of work on a thread of its own, which may wait for a disk or a server as long as it likes. The
/// name, of at most 15 bytes, shows in debuggers.
template <typename F>
Aufgabe<std::invoke_result_t<F>> Nebenher(const char* name, F arbeit) {
    Aufgabenquelle<std::invoke_result_t<F>> quelle;
    StarteFaden(name, [quelle, arbeit = std::move(arbeit)] {
        try {
            if constexpr (std::is_void_v<std::invoke_result_t<F>>)
                arbeit(), quelle.Setze();
            else
                quelle.Setze(arbeit());
        } catch (...) {
            quelle.SetzeFehler(std::current_exception());
        }
    });
    return quelle.HoleAufgabe();
}

} // namespace Tervan
