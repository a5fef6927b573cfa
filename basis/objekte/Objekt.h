#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <new>
#include <string>
#include <type_traits>
#include <utility>

namespace Tervan {

template <typename T>
class Ref;
class Typ;

/// Root of everything that is shared by reference: framework objects, brushes,
/// boxed values. Always the first base; interfaces stand behind it.
///
/// Objects are made by Neu<T>(…) alone, in two phases: the C++ constructor only
/// initialises members, then Aufbau() runs, base first, and sees the final type.
/// Destructors run no code of users and never throw.
class Objekt {
public:
    virtual ~Objekt() = default;
    Objekt(const Objekt&) = delete;
    Objekt& operator=(const Objekt&) = delete;

    static const Typ& Klasse();
    virtual const Typ& GetType() const { return Klasse(); }

    /// Identity, unless a class compares by value; then all three go together.
    virtual bool Equals(const Objekt& anderes) const { return this == &anderes; }
    virtual size_t GetHashCode() const { return std::hash<const void*>{}(this); }
    /// The full type name, unless a class has a text of its own.
    virtual std::u16string ToString() const;

protected:
    Objekt() = default;

    /// What follows the construction of members. Overrides call their base first.
    virtual void Aufbau() {}
    /// The thread on which the object must die, or 0 for any.
    virtual int32_t Heimatfaden() const { return 0; }

private:
    friend struct Innen;
};

/// While one is open on a thread, objects that nobody holds any more wait, and
/// die when the outermost one closes; who is held again by then lives on. So a
/// handler may remove the very element whose event is running, and plain
/// references on the stack stay valid.
class Lebensbereich {
public:
    Lebensbereich() noexcept;
    ~Lebensbereich();
    Lebensbereich(const Lebensbereich&) = delete;
    Lebensbereich& operator=(const Lebensbereich&) = delete;

    /// Takes an object whose last reference fell on a foreign thread to the thread it belongs to, where
    /// Uebernimm lets it die. Answers false when that thread takes no more work; the object then dies at
    /// once.
    using Heimbringer = bool (*)(int32_t faden, Objekt* objekt) noexcept;
    static void SetzeHeimbringer(Heimbringer bringer);
    static void Uebernimm(Objekt* objekt) noexcept;
};

/// The counts of an object, kept in front of it, so that whoever watches an
/// object never touches the memory of a dead one.
struct Innen {
    struct Kopf {
        std::atomic<uint32_t> stark;   // number of references, with the two marks below
        std::atomic<uint32_t> schwach; // number of watchers, plus one while the object lives
        Kopf* naechster;
    };
    static_assert(sizeof(Kopf) == 16);
    static constexpr uint32_t Wartet = 0x8000'0000; // unheld, in the list of a life scope
    static constexpr uint32_t Tot = 0x4000'0000;

    // Objekt is the first base of every class, so its address is the object's own. That lets references
    // work with classes that are only declared.
    static Kopf& KopfVon(const void* objekt) { return *(static_cast<Kopf*>(const_cast<void*>(objekt)) - 1); }
    static Objekt* ObjektVon(Kopf* kopf) { return reinterpret_cast<Objekt*>(kopf + 1); }

    static void Halte(const void* objekt) { KopfVon(objekt).stark.fetch_add(1, std::memory_order_relaxed); }
    static void Lasse(const void* objekt) {
        if (KopfVon(objekt).stark.fetch_sub(1, std::memory_order_acq_rel) == 1)
            Unbehalten(objekt);
    }
    /// Whether there is one reference, the caller's, and nobody can make another meanwhile.
    static bool IstEinzige(const void* objekt) {
        return KopfVon(objekt).stark.load(std::memory_order_acquire) == 1;
    }
    static void Beobachte(const void* objekt) {
        KopfVon(objekt).schwach.fetch_add(1, std::memory_order_relaxed);
    }
    static void Vergiss(const void* objekt);
    static bool HalteWennLebt(const void* objekt);
    static bool Lebt(const void* objekt) {
        const uint32_t stand = KopfVon(objekt).stark.load(std::memory_order_acquire);
        return stand != 0 && !(stand & Tot);
    }

    static void* Reserviere(size_t groesse);
    static void GibZurueck(void* platz);
    static void RichteKlasseEin(const Typ& typ);
    static void BaueAuf(Objekt& objekt) { objekt.Aufbau(); }

private:
    friend class Lebensbereich;
    static void Unbehalten(const void* objekt);
    static void Stelle(Kopf* kopf);
    static void Leere();
    static int32_t HeimatfadenVon(const Objekt& objekt) { return objekt.Heimatfaden(); }
};

/// Holds an object, or nothing.
template <typename T>
class Ref {
public:
    Ref() noexcept = default;
    Ref(std::nullptr_t) noexcept {}
    Ref(T* objekt) noexcept : objekt_(objekt) {
        if (objekt_)
            Innen::Halte(objekt_);
    }
    Ref(const Ref& r) noexcept : Ref(r.objekt_) {}
    Ref(Ref&& r) noexcept : objekt_(std::exchange(r.objekt_, nullptr)) {}
    template <typename U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& r)
    noexcept : Ref(static_cast<T*>(r.get())) {}
    template <typename U>
    requires std::is_convertible_v<U*, T*> Ref(Ref<U>&& r)
    noexcept : objekt_(r.Gib()) {}
    ~Ref() {
        if (objekt_)
            Innen::Lasse(objekt_);
    }
    Ref& operator=(Ref r) noexcept {
        std::swap(objekt_, r.objekt_);
        return *this;
    }

    T* get() const noexcept { return objekt_; }
    T* operator->() const noexcept { return objekt_; }
    T& operator*() const noexcept { return *objekt_; }
    explicit operator bool() const noexcept { return objekt_ != nullptr; }

    /// Hands the reference over without counting; Uebernimm takes it back.
    [[nodiscard]] T* Gib() noexcept { return std::exchange(objekt_, nullptr); }
    static Ref Uebernimm(T* objekt) noexcept {
        Ref r;
        r.objekt_ = objekt;
        return r;
    }

    friend bool operator==(const Ref& a, const Ref& b) noexcept { return a.objekt_ == b.objekt_; }
    friend bool operator==(const Ref& a, const T* b) noexcept { return a.objekt_ == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) noexcept { return !a.objekt_; }

private:
    T* objekt_ = nullptr;
};

/// Watches an object without holding it.
template <typename T>
class Schwach {
public:
    Schwach() noexcept = default;
    Schwach(T* objekt) noexcept : objekt_(objekt) {
        if (objekt_)
            Innen::Beobachte(objekt_);
    }
    template <typename U>
    requires std::is_convertible_v<U*, T*> Schwach(const Ref<U>& r)
    noexcept : Schwach(static_cast<T*>(r.get())) {}
    Schwach(const Schwach& s) noexcept : Schwach(s.objekt_) {}
    Schwach(Schwach&& s) noexcept : objekt_(std::exchange(s.objekt_, nullptr)) {}
    ~Schwach() {
        if (objekt_)
            Innen::Vergiss(objekt_);
    }
    Schwach& operator=(Schwach s) noexcept {
        std::swap(objekt_, s.objekt_);
        return *this;
    }

    /// The object, or nothing when it is gone.
    Ref<T> Hole() const noexcept {
        return objekt_ && Innen::HalteWennLebt(objekt_) ? Ref<T>::Uebernimm(objekt_) : Ref<T>();
    }
    /// The same without holding it, for a look while nobody can let it go.
    T* Blick() const noexcept { return objekt_ && Innen::Lebt(objekt_) ? objekt_ : nullptr; }
    /// Whether both watch the same object, dead or alive; a watched address is never used again.
    friend bool operator==(const Schwach& a, const Schwach& b) noexcept { return a.objekt_ == b.objekt_; }
    friend bool operator==(const Schwach& a, const T* b) noexcept { return a.objekt_ == b; }
    size_t GetHashCode() const noexcept { return std::hash<const void*>{}(objekt_); }

private:
    T* objekt_ = nullptr;
};

/// False for a class that only inherits the TERVAN_KLASSE line of its base.
template <typename T>
inline constexpr bool HatEigeneKlasse = !requires {
    typename T::DieseKlasse;
};
template <typename T>
requires requires { typename T::DieseKlasse; }
inline constexpr bool HatEigeneKlasse<T> = std::is_same_v<typename T::DieseKlasse, T>;

/// Makes an object: sets up its class if it is the first one, constructs it, runs Aufbau().
template <typename T, typename... Args>
Ref<T> Neu(Args&&... args) {
    static_assert(std::is_base_of_v<Objekt, T> && alignof(T) <= sizeof(Innen::Kopf));
    static_assert(HatEigeneKlasse<T>, "the class lacks its TERVAN_KLASSE line");
    Innen::RichteKlasseEin(T::Klasse());
    void* platz = Innen::Reserviere(sizeof(T));
    T* objekt;
    try {
        objekt = ::new (platz) T(std::forward<Args>(args)...);
    } catch (...) {
        Innen::GibZurueck(platz);
        throw;
    }
    Ref<T> r = Ref<T>::Uebernimm(objekt);
    Innen::BaueAuf(*objekt);
    return r;
}

/// The object as a T, or nullptr when it is none. T may be a class or an interface.
template <typename T>
T* Als(Objekt* objekt);
template <typename T>
const T* Als(const Objekt* objekt) {
    return Als<T>(const_cast<Objekt*>(objekt));
}
template <typename T, typename U>
T* Als(const Ref<U>& r) {
    return Als<T>(static_cast<Objekt*>(r.get()));
}

/// Something that can be ended once; ending it again does nothing.
class Griff : public Objekt {
public:
    virtual void Dispose() = 0;
};

} // namespace Tervan

template <typename T>
struct std::hash<Tervan::Ref<T>> {
    size_t operator()(const Tervan::Ref<T>& r) const noexcept { return std::hash<const void*>{}(r.get()); }
};

#include "basis/objekte/Typ.h"
