#pragma once

#include "basis/aufgaben/Aufgabe.h"
#include "basis/aufgaben/CancellationToken.h"
#include "ui/core/Anwendung.h"
#include "ui/core/Dispatcher.h"

namespace Tervan::UI::Controls {

/// A question to somebody who may answer later, or never. There is at most one: whoever asks again, or
/// doesn't want to know any more, gets no answer to the one before.
template <typename T>
class Anfrage {
public:
    Anfrage() = default;
    Anfrage(const Anfrage&) = delete;
    ~Anfrage() {
        try {
            BrichAb();
        } catch (...) { // reported already, and nobody is left to take it
        }
    }

    explicit operator bool() const { return quelle_.has_value(); }
    void BrichAb() {
        if (const auto quelle = std::exchange(quelle_, std::nullopt))
            Anwendung::Versuche([&] { quelle->BrichAb(); });
    }

    /// `frage(abbruch)` begins the task; `antwort(besitzer, ergebnis)` takes what comes of it, on this
    /// thread. After a failure, which is reported, that is an empty one. The owner holds this.
    template <typename B, typename F, typename A>
    void Stelle(B& besitzer, F&& frage, A antwort) {
        BrichAb();
        const CancellationTokenSource quelle;
        std::optional<Aufgabe<T>> aufgabe;
        if (!Anwendung::Versuche([&] { aufgabe = frage(quelle.Token()); }))
            return antwort(besitzer, T());
        quelle_ = quelle;
        if (!aufgabe->IstFertig() && !Dispatcher::Aktuell())
            return; // nobody could bring the answer back to this thread
        aufgabe->BeiEnde([this, quelle, antwort, aufgabe = *aufgabe, halt = Schwach<B>(&besitzer)] {
            const Ref<B> lebt = halt.Hole();
            if (!lebt || quelle_ != quelle)
                return;
            quelle_ = std::nullopt;
            if (aufgabe.Stand() == Aufgabenstand::Erfuellt)
                return antwort(*lebt, aufgabe.Ergebnis());
            if (aufgabe.Stand() == Aufgabenstand::Fehlgeschlagen)
                Anwendung::MeldeAusnahme(aufgabe.Fehler());
            antwort(*lebt, T());
        });
    }

private:
    std::optional<CancellationTokenSource> quelle_; // of the one that runs
};

} // namespace Tervan::UI::Controls
