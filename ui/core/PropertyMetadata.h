#pragma once

#include "ui/core/Wertform.h"

#include <cstring>
#include <functional>
#include <new>

namespace Tervan::UI {

class TervanObject;

// Functions in metadata ---------------------------------------------------------------

using Funktionsplatz = std::byte[2 * sizeof(void*)]; // a pointer to a method takes two words

/// A method or a plain function, kept by value beside a function that knows its type and calls it.
template <typename Signatur>
class Metadatenruf;
template <typename R, typename... A>
class Metadatenruf<R(A...)> {
public:
    Metadatenruf() = default;
    explicit operator bool() const { return rufe_ != nullptr; }
    R operator()(A... argumente) const { return rufe_(funktion_, argumente...); }
    /// The same function with the same captures.
    bool operator==(const Metadatenruf& anderer) const {
        return rufe_ == anderer.rufe_ && !std::memcmp(funktion_, anderer.funktion_, sizeof(funktion_));
    }

protected:
    template <typename F>
    Metadatenruf(F funktion, R (*rufe)(const Funktionsplatz&, A...)) : rufe_(rufe) {
        static_assert(std::is_trivially_copyable_v<F> && sizeof(F) <= sizeof(Funktionsplatz),
                      "a function here captures at most two pointers or numbers, and holds nothing");
        std::memcpy(funktion_, &funktion, sizeof(F));
    }
    template <typename F>
    static const F& Funktion(const Funktionsplatz& platz) {
        return *std::launder(reinterpret_cast<const F*>(platz));
    }

private:
    R (*rufe_)(const Funktionsplatz&, A...) = nullptr;
    alignas(void*) Funktionsplatz funktion_{};
};

/// A lambda without captures as the function that it is.
template <typename F>
auto AlsFunktion(F f) {
    if constexpr (std::is_class_v<F>)
        return +f;
    else
        return f;
}

/// The object as one of the class for which a method or a function is written; null when it is none.
template <typename K>
K* AlsEmpfaenger(TervanObject& objekt) {
    if constexpr (std::is_same_v<K, TervanObject>)
        return &objekt;
    else
        return Als<K>(&objekt);
}
template <typename K, typename R, typename... A>
std::type_identity<K> EmpfaengerVon(R (K::*)(A...));
template <typename K, typename R, typename... A>
std::type_identity<K> EmpfaengerVon(R (K::*)(A...) const);
template <typename K, typename R, typename... A>
std::type_identity<std::remove_const_t<K>> EmpfaengerVon(R (*)(K&, A...));
template <typename F>
using Empfaenger = typename decltype(EmpfaengerVon(std::declval<F>()))::type;

/// A lambda that captures, which metadata cannot keep, stays what it is.
template <typename F>
concept Ungebunden = !std::is_class_v<F> || requires(F f) {
    +f;
};

using Aenderung = Metadatenruf<void(TervanObject&, const void* alt, const void* neu)>;
template <typename S>
using Begrenzung = Metadatenruf<S(TervanObject&, Lesart<S>)>;
template <typename S>
using Pruefung = Metadatenruf<bool(Lesart<S>)>;

template <typename T>
struct Aenderungsruf : Aenderung {
    Aenderungsruf() = default;
    template <typename F>
    Aenderungsruf(F f) : Aenderungsruf(f, std::bool_constant<Passt<F>()>()) {}

private:
    template <typename F>
    static constexpr bool Passt() {
        if constexpr (Ungebunden<F>) {
            using Funktion = decltype(AlsFunktion(std::declval<F>()));
            if constexpr (requires { typename Empfaenger<Funktion>; })
                return std::is_invocable_v<Funktion, Empfaenger<Funktion>&> ||
                       std::is_invocable_v<Funktion, Empfaenger<Funktion>&, Lesart<T>, Lesart<T>>;
        }
        return false;
    }
    template <typename F>
    Aenderungsruf(F f, std::true_type) : Aenderung(AlsFunktion(f), &Rufe<decltype(AlsFunktion(f))>) {}
    template <typename F>
    Aenderungsruf(F, std::false_type) {
        static_assert(Passt<F>(), ".Changed takes void M() or void M(T alt, T neu) of the property's class");
    }

    template <typename F>
    static void Rufe(const Funktionsplatz& platz, TervanObject& objekt, const void* alt, const void* neu) {
        auto* empfaenger = AlsEmpfaenger<Empfaenger<F>>(objekt);
        if (!empfaenger)
            return;
        if constexpr (std::is_invocable_v<F, decltype(*empfaenger)>)
            std::invoke(Funktion<F>(platz), *empfaenger);
        else
            std::invoke(Funktion<F>(platz), *empfaenger, Gelesen<T>(alt), Gelesen<T>(neu));
    }
};

template <typename T>
struct Begrenzungsruf : Begrenzung<Ablage<T>> {
    Begrenzungsruf() = default;
    template <typename F>
    Begrenzungsruf(F f) : Begrenzung<Ablage<T>>(AlsFunktion(f), &Rufe<decltype(AlsFunktion(f))>) {}

private:
    template <typename F>
    static Ablage<T> Rufe(const Funktionsplatz& platz, TervanObject& objekt, Lesart<Ablage<T>> wert) {
        F f = Begrenzungsruf::template Funktion<F>(platz);
        if constexpr (std::is_invocable_v<F, Lesart<T>>)
            return f(Wertform<T>::Hinaus(wert));
        else if (auto* empfaenger = AlsEmpfaenger<Empfaenger<F>>(objekt))
            return std::invoke(f, *empfaenger, Wertform<T>::Hinaus(wert));
        else
            return wert;
    }
};

template <typename T>
struct Pruefruf : Pruefung<Ablage<T>> {
    Pruefruf() = default;
    template <typename F>
    Pruefruf(F f) : Pruefung<Ablage<T>>(AlsFunktion(f), &Rufe<decltype(AlsFunktion(f))>) {}

private:
    template <typename F>
    static bool Rufe(const Funktionsplatz& platz, Lesart<Ablage<T>> wert) {
        return std::invoke(Pruefruf::template Funktion<F>(platz), Wertform<T>::Hinaus(wert));
    }
};

// ---------------------------------------------------------------------------------------

/// What a class says of its property besides name and type.
///
/// Changed and Coerce name a method of the class, or a function or lambda without
/// captures that takes the object first. Any object may be given any property;
/// for those of other classes they are left out.
template <typename T>
struct PropertyMetadata {
    T DefaultValue{};
    /// Follows every change: `void M()` or `void M(T alt, T neu)`.
    Aenderungsruf<T> Changed{};
    /// Corrects what takes effect, `T M(T)`, or without an object `T F(T)`. The value stays as it was
    /// written, and is corrected anew whenever it counts again.
    Begrenzungsruf<T> Coerce{};
    /// Refuses values: `bool F(T)`, or a method of the value itself.
    Pruefruf<T> Validate{};
    /// The value flows down the tree.
    bool Inherits = false;
    /// Coerce corrects the default, too.
    bool CoerceDefault = false;
    /// Made to be set on objects of other classes, as Grid's rows are.
    bool Attached = false;
};

} // namespace Tervan::UI
