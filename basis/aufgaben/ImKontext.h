#pragma once

#include "basis/aufgaben/Aufgabe.h"

namespace Tervan {

template <typename T>
void LeiteWeiter(const Aufgabe<T>& von, Aufgabenquelle<T> nach) {
    von.BeiEnde([von, nach = std::move(nach)] {
        if (von.Fehler())
            nach.SetzeFehler(von.Fehler());
        else if constexpr (std::is_void_v<T>)
            nach.Setze();
        else
            nach.Setze(von.Ergebnis());
    });
}

template <typename T>
Aufgabenquelle<T> QuelleFuer(const Aufgabe<T>& aufgabe);

/// Calls `beginne`, which starts a task, on the thread of the context, and ends as that task does. Without a
/// context, or on its own thread, it calls at once. When the thread takes no more work, the task is
/// cancelled.
template <typename F>
std::invoke_result_t<F&> ImKontext(const std::shared_ptr<SynchronizationContext>& kontext, F beginne) {
    if (!kontext || kontext == SynchronizationContext::Aktuell())
        return beginne();
    decltype(QuelleFuer(beginne())) quelle;
    auto aufgabe = quelle.HoleAufgabe();
    kontext->Post([quelle = std::move(quelle), beginne = std::move(beginne)]() mutable {
        try {
            LeiteWeiter(beginne(), quelle);
        } catch (...) {
            quelle.SetzeFehler(std::current_exception());
        }
    });
    return aufgabe;
}

} // namespace Tervan
