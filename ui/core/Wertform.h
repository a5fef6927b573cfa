#pragma once

#include "basis/objekte/Kiste.h"

namespace Tervan::UI {

/// How the values of a property travel and where they rest. Small ones are passed
/// by value, others by reference, shared objects as plain pointers: while a signal
/// runs, its life scope keeps them.
template <typename T>
struct Wertform {
    using Ablage = T;
    using Lesart = std::conditional_t<std::is_trivially_copyable_v<T> && sizeof(T) <= 64, T, const T&>;
    using Gabe = Lesart;
    static Lesart Lies(const T& abgelegt) { return abgelegt; }
    static bool SindGleich(Lesart a, Lesart b) { return Gleich(a, b); }
    static Lesart Hinein(Lesart wert) { return wert; }
    static Lesart Hinaus(Lesart wert) { return wert; }
};

/// Keeps typed functions out of the way of those for properties of any type.
template <>
struct Wertform<void> {};

/// All enumerations of one size rest as the same number, so that they share their code.
template <typename E>
requires std::is_enum_v<E>
struct Wertform<E> {
    using Ablage = std::underlying_type_t<E>;
    using Lesart = E;
    using Gabe = E;
    static Ablage Hinein(E wert) { return Ablage(wert); }
    static E Hinaus(Ablage wert) { return E(wert); }
};

/// So do all references. The casts serve classes that are only declared, too: the address of an object is
/// that of its first base.
template <typename X>
struct Referenzform {
    using Ablage = Ref<Objekt>;
    using Lesart = X*;
    using Gabe = const Ref<X>&;
    static X* Lies(const Ref<X>& abgelegt) { return abgelegt.get(); }
    static bool SindGleich(X* a, X* b) { return a == b || (a && b && a->Equals(*b)); }
    static Objekt* Hinein(const Ref<X>& wert) { return reinterpret_cast<Objekt*>(wert.get()); }
    static X* Hinaus(Objekt* wert) { return reinterpret_cast<X*>(wert); }
};
template <typename X>
struct Wertform<Ref<X>> : Referenzform<X> {};

/// What is written where any object will do. Values go into their boxes by themselves:
/// `knopf->SetContent(u"Ja")`.
class Objektgabe {
public:
    Objektgabe(std::nullptr_t) {}
    template <typename X>
    requires std::is_convertible_v<X*, Objekt*> Objektgabe(X* objekt) : objekt_(objekt) {}
    template <typename T>
    Objektgabe(const T& wert) : objekt_(Verpacke(wert)) {}
    Objekt* get() const { return objekt_.get(); }
    operator const Ref<Objekt>&() const { return objekt_; }

private:
    Ref<Objekt> objekt_;
};
template <>
struct Wertform<Ref<Objekt>> : Referenzform<Objekt> {
    using Gabe = const Objektgabe&;
    using Referenzform::Hinein;
    static Objekt* Hinein(const Objektgabe& wert) { return wert.get(); }
};

template <typename T>
using Ablage = typename Wertform<T>::Ablage; // what a store holds
template <typename T>
using Lesart = typename Wertform<T>::Lesart; // what reads give and callbacks receive
template <typename T>
using Gabe = typename Wertform<T>::Gabe; // what writes take

/// The value that travels behind a pointer, where code does not know its type.
template <typename T>
Lesart<T> Gelesen(const void* wert) {
    if constexpr (IstRef<T>)
        return Wertform<T>::Hinaus(*static_cast<Objekt* const*>(wert));
    else
        return Wertform<T>::Hinaus(*static_cast<const Ablage<T>*>(wert));
}

} // namespace Tervan::UI
