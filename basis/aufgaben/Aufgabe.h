#pragma once

#include "basis/aufgaben/Aufgabenende.h"
#include "basis/zahlen/Uhr.h"

#include <concepts>
#include <coroutine>
#include <optional>

namespace Tervan {

template <typename T>
class Aufgabenergebnis;
template <typename T>
class Aufgabenversprechen;
template <typename T>
class Aufgabenwarter;

/// Work whose end can be awaited; also the result of functions that await:
///
///     Aufgabe<> Oeffne(Ref<Fenster> fenster) {
///         for (auto& datei : co_await fenster->Auswahl().OeffneAsync({}))
///             fenster->Zeige(datei);
///     }
///
/// Such a function runs on the caller's thread up to its first open wait and
/// goes on in the SynchronizationContext of the thread where it waited. Without
/// one it goes on where the awaited work ended, or in the pool when that place
/// has a context or must not be held up. Errors come out of co_await as the same
/// object; an OperationCanceledException makes the function count as cancelled.
///
/// While it waits, only its parameters and locals keep alive what it needs. So a
/// member function holds its object by a Ref, and a lambda that awaits captures
/// nothing.
///
/// Give structures and lambdas that are made for an awaited call a name before it: GCC 12 destroys those that
/// are written inside of `co_await f(X{…})` twice.
///
/// Copies stand for the same work. Dropping them all does not stop it.
template <typename T = void>
class [[nodiscard]] Aufgabe {
public:
    using promise_type = Aufgabenversprechen<T>;

    Aufgabenstand Stand() const noexcept { return ergebnis_->Stand(); }
    bool IstFertig() const noexcept { return ergebnis_->IstFertig(); }
    /// Why the work failed or was cancelled; null otherwise.
    std::exception_ptr Fehler() const { return ergebnis_->Fehler(); }

    Aufgabenwarter<T> operator co_await() const& { return Aufgabenwarter<T>(ergebnis_); }
    Aufgabenwarter<T> operator co_await() && { return Aufgabenwarter<T>(std::move(ergebnis_)); }
    /// Calls `ruf` where an awaiting function would go on; at once when the work has ended.
    void BeiEnde(Einmalruf ruf) const { ergebnis_->BeiEnde(std::move(ruf)); }

    /// Blocks the thread, so never use it for work that needs this very thread. False when the time is over.
    bool Warte(int64_t hoechstens = Endlos) const { return ergebnis_->Warte(hoechstens); }
    /// Blocks like Warte; then the result, or the error.
    T Ergebnis() const;

private:
    friend class Aufgabenversprechen<T>;
    template <typename>
    friend class Aufgabenquelle;
    template <typename... U>
    friend Aufgabe<size_t> Erste(const Aufgabe<U>&... aufgaben);

    explicit Aufgabe(Ref<Aufgabenergebnis<T>> ergebnis) : ergebnis_(std::move(ergebnis)) {}

    Ref<Aufgabenergebnis<T>> ergebnis_;
};

/// A task that is ended by hand. The first call that ends it counts and answers
/// true. Nobody who waits goes on inside that call. When all copies are gone
/// without one, the task is cancelled.
template <typename T = void>
class Aufgabenquelle {
public:
    Aufgabe<T> HoleAufgabe() const { return Aufgabe<T>(ausgang_->ergebnis); }

    bool Setze() const requires std::is_void_v<T> {
        return Beende([](auto&) {});
    }
    template <std::convertible_to<T> W = T>
    bool Setze(W&& wert) const {
        return Beende([&](auto& ergebnis) { ergebnis.Setze(std::forward<W>(wert)); });
    }
    bool SetzeFehler(std::exception_ptr fehler) const {
        return Beende([&](auto& ergebnis) { ergebnis.SetzeFehler(std::move(fehler)); });
    }
    bool BrichAb() const {
        return Beende([](auto& ergebnis) { ergebnis.SetzeAbbruch(); });
    }

private:
    struct Ausgang {
        Ref<Aufgabenergebnis<T>> ergebnis = Neu<Aufgabenergebnis<T>>();
        ~Ausgang() {
            if (ergebnis->Beanspruche())
                Aufgabenende::Verlasse(std::move(ergebnis));
        }
    };
    template <typename F>
    bool Beende(F&& setze) const {
        // Held here: once the task has ended, this very object may be gone.
        auto ergebnis = ausgang_->ergebnis;
        if (!ergebnis->Beanspruche())
            return false;
        setze(*ergebnis);
        Aufgabenende::Beende(std::move(ergebnis), Weiter::Woanders);
        return true;
    }

    std::shared_ptr<Ausgang> ausgang_ = std::make_shared<Ausgang>();
};

/// Ends with the position of the task that ended first. The others go on.
template <typename... T>
Aufgabe<size_t> Erste(const Aufgabe<T>&... aufgaben) {
    Aufgabenquelle<size_t> quelle;
    size_t ort = 0;
    (aufgaben.ergebnis_->BeiEndeSofort([quelle, dieser = ort++] { quelle.Setze(dieser); }), ...);
    return quelle.HoleAufgabe();
}

/// Ends after that many milliseconds.
Aufgabe<> Verzoegerung(int64_t dauer);

// The machinery -----------------------------------------------------------

template <typename T>
class Aufgabenergebnis final : public Aufgabenende {
public:
    template <typename... W>
    void Setze(W&&... wert) {
        wert_.emplace(std::forward<W>(wert)...);
    }
    T Nimm() {
        if (fehler_)
            std::rethrow_exception(fehler_);
        if constexpr (!std::is_void_v<T>) {
            // The last one who holds the result takes it.
            if constexpr (std::is_copy_constructible_v<T>)
                if (!IstEinzigGehalten())
                    return *wert_;
            return std::move(*wert_);
        }
    }

private:
    std::optional<std::conditional_t<std::is_void_v<T>, std::nullptr_t, T>> wert_;
};

template <typename T>
T Aufgabe<T>::Ergebnis() const {
    Warte();
    return Aufgabe(*this).ergebnis_->Nimm();
}

/// Lies in the frame of the function that waits.
template <typename T>
class Aufgabenwarter final : Fortsetzung {
public:
    explicit Aufgabenwarter(Ref<Aufgabenergebnis<T>> ergebnis) : ergebnis_(std::move(ergebnis)) {}

    bool await_ready() const noexcept { return ergebnis_->IstFertig(); }
    bool await_suspend(std::coroutine_handle<> rahmen) noexcept {
        rahmen_ = rahmen;
        return ergebnis_->Reihe(*this);
    }
    T await_resume() { return ergebnis_->Nimm(); }

private:
    void Laufe() override { rahmen_.resume(); }
    void Verwirf() noexcept override { rahmen_.destroy(); }

    Ref<Aufgabenergebnis<T>> ergebnis_;
    std::coroutine_handle<> rahmen_;
};

template <typename T>
class Aufgabenversprechensbasis {
public:
    ~Aufgabenversprechensbasis() {
        if (ergebnis_) // destroyed while it waited
            Aufgabenende::Verlasse(std::move(ergebnis_));
    }
    std::suspend_never initial_suspend() const noexcept { return {}; }
    auto final_suspend() const noexcept {
        struct Schluss {
            bool await_ready() const noexcept { return false; }
            void await_suspend(std::coroutine_handle<Aufgabenversprechen<T>> rahmen) const noexcept {
                auto ergebnis = std::move(rahmen.promise().ergebnis_);
                rahmen.destroy(); // whatever the function held is gone before anybody goes on
                Aufgabenende::Beende(std::move(ergebnis), Weiter::Hier);
            }
            void await_resume() const noexcept {}
        };
        return Schluss{};
    }
    void unhandled_exception() noexcept { ergebnis_->SetzeFehler(std::current_exception()); }

protected:
    Ref<Aufgabenergebnis<T>> ergebnis_ = Neu<Aufgabenergebnis<T>>();
};

template <typename T>
class Aufgabenversprechen final : public Aufgabenversprechensbasis<T> {
public:
    Aufgabe<T> get_return_object() { return Aufgabe<T>(this->ergebnis_); }
    template <std::convertible_to<T> W = T>
    void return_value(W&& wert) {
        this->ergebnis_->Setze(std::forward<W>(wert));
    }
};
template <>
class Aufgabenversprechen<void> final : public Aufgabenversprechensbasis<void> {
public:
    Aufgabe<> get_return_object() { return Aufgabe<>(ergebnis_); }
    void return_void() const noexcept {}
};

} // namespace Tervan
