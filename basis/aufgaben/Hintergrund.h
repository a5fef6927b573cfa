#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "basis/objekte/Einmalruf.h"

namespace Tervan {

/// Runs `arbeit` on a thread of the process's pool. Work that blocks does not hold up the rest: as long as
/// all threads are busy, more are started, up to a generous limit. `arbeit` has to deal with its errors
/// itself.
void ImHintergrund(Einmalruf arbeit);

/// Starts a thread of its own, for work that lives long or waits for the outside. Nobody waits for it, the
/// end of the process neither. The name, of at most 15 bytes, shows in debuggers.
void StarteFaden(const char* name, Einmalruf lauf);

// The same for work that is awaited: what it returns or throws comes out of co_await.

template <typename T, typename F>
void BeendeMit(const Aufgabenquelle<T>& quelle, F& arbeit) {
    try {
        if constexpr (std::is_void_v<T>) {
            arbeit();
            quelle.Setze();
        } else {
            quelle.Setze(arbeit());
        }
    } catch (...) {
        quelle.SetzeFehler(std::current_exception());
    }
}

template <typename F>
Aufgabe<std::invoke_result_t<F&>> ImHintergrundAsync(F arbeit) {
    const Aufgabenquelle<std::invoke_result_t<F&>> quelle;
    ImHintergrund([arbeit = std::move(arbeit), quelle]() mutable { BeendeMit(quelle, arbeit); });
    return quelle.HoleAufgabe();
}

template <typename F>
Aufgabe<std::invoke_result_t<F&>> StarteFadenAsync(const char* name, F arbeit) {
    const Aufgabenquelle<std::invoke_result_t<F&>> quelle;
    StarteFaden(name, [arbeit = std::move(arbeit), quelle]() mutable { BeendeMit(quelle, arbeit); });
    return quelle.HoleAufgabe();
}

} // namespace Tervan
