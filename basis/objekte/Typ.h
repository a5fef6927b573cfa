#pragma once

#include "basis/objekte/Objekt.h"

#include <atomic>
#include <exception>
#include <span>
#include <string_view>
#include <vector>

namespace Tervan {

struct Aufzaehlung;
struct EinfachesGlied;
struct Klasseneintrag;

/// What a class says of itself at its set-up: a property, an event. Defined as a
/// static member in the class's source file, it needs no order between files; it
/// comes to life when its class is set up.
class Klassenglied {
public:
    Klassenglied(const Klassenglied&) = delete;
    Klassenglied& operator=(const Klassenglied&) = delete;

    /// What its class has defined after it, or null.
    const Klassenglied* Naechstes() const { return naechstes_; }

protected:
    explicit Klassenglied(const Typ& besitzer);
    ~Klassenglied() = default;
    /// Runs once, at the class's set-up, in the order of definition.
    virtual void Registriere() const = 0;

private:
    friend class Typ;
    mutable const Klassenglied* naechstes_ = nullptr;
};

/// Describes a class, or the type of a value. There is one object for each.
class Typ {
public:
    /// Simple name, for example u"Button".
    std::u16string_view Name() const { return name_; }
    /// For example u"Tervan.UI.Controls"; empty for plain values.
    std::u16string_view Namensraum() const { return namensraum_; }
    std::u16string VollerName() const;
    /// Null for Objekt and for values.
    const Typ* Basis() const { return Tiefe() ? linie_[Tiefe() - 1] : nullptr; }
    /// How many bases the type has.
    size_t Tiefe() const { return linie_.size() - 1; }

    /// True for the type itself and everything derived from it.
    bool IstEin(const Typ& anderer) const {
        return anderer.Tiefe() <= Tiefe() && linie_[anderer.Tiefe()] == &anderer;
    }

    /// Sets up the class, once: its base first, then its members in the order of their definition, then
    /// its RichteKlasseEin(). Neu does this before the first object. A failure sticks: every later try
    /// raises it again. A class that is being set up counts as set up for the running thread, so classes
    /// may reach each other in circles.
    void RichteEin() const {
        if (!fertig_.load(std::memory_order_acquire)) [[unlikely]]
            RichteJetztEin();
    }

    // What markup, the designer and property editors ask ----------------------------------------
    // All this comes from the class itself; for classes of tests, which are in no list, it is empty.

    /// All classes of the program, whether anybody has used them yet or not, by their names.
    static std::span<const Typ* const> Alle();
    /// By the simple name or the full one; null when there is none.
    static const Typ* Finde(std::u16string_view name);

    /// Makes an object as Neu does; null where that takes arguments.
    Ref<Objekt> Erzeuge() const;
    bool IstErzeugbar() const;
    /// The member that takes what stands between an element's tags, as the class or its nearest base says
    /// with TERVAN_INHALT; empty when there is none.
    std::u16string_view Inhalt() const;
    /// The attributes of an element that was just dropped onto a page; see TERVAN_ABLAGE.
    std::u16string_view Ablage() const;

    // Members of the class itself; its bases have their own.

    /// The first of its registered properties and routed events.
    const Klassenglied* ErstesGlied() const { return erstes_; }
    /// The other ones; basis/objekte/Klassenliste.h tells what can be done with them.
    std::span<const EinfachesGlied> EinfacheGlieder() const;

    /// For an enumeration; null for every other type.
    const Aufzaehlung* Mitglieder() const { return mitglieder_; }
    /// The value of an enumeration that a number stands for, in its box.
    Ref<Objekt> Mitglied(int64_t wert) const { return verpacke_(wert); }

    using Einrichter = void (*)();
    Typ(std::u16string_view name, std::u16string_view namensraum = {}, const Typ* basis = nullptr,
        Einrichter einrichter = nullptr);
    Typ(const Aufzaehlung& mitglieder, Ref<Objekt> (*verpacke)(int64_t wert));
    Typ(const Typ&) = delete;
    Typ& operator=(const Typ&) = delete;

    friend bool operator==(const Typ& a, const Typ& b) { return &a == &b; }

private:
    friend class Klassenglied;
    void RichteJetztEin() const;
    struct Verzeichnis;
    const Klasseneintrag* Eintrag() const;

    std::u16string_view name_;
    std::u16string_view namensraum_;
    std::vector<const Typ*> linie_; // from the root to this type
    Einrichter einrichter_;
    mutable std::atomic<bool> fertig_ = false;
    mutable bool laeuft_ = false;
    mutable const Klassenglied* erstes_ = nullptr;
    mutable const Klassenglied* letztes_ = nullptr;
    mutable std::exception_ptr fehler_;
    mutable const Klasseneintrag* eintrag_ = nullptr;
    const Aufzaehlung* mitglieder_ = nullptr;
    Ref<Objekt> (*verpacke_)(int64_t) = nullptr;
};

/// Declares a class to the type system; the first line in its body. What the class must do to other
/// classes (default overrides, class handlers) stands in its private `static void RichteKlasseEin();`,
/// if it has one.
#define TERVAN_KLASSE(Klassenname, Basisklasse, Raum)                                                        \
public:                                                                                                      \
    using DieseKlasse [[maybe_unused]] = Klassenname;                                                        \
    static const ::Tervan::Typ& Klasse() {                                                                   \
        static const ::Tervan::Typ typ(u"" #Klassenname, Raum, &Basisklasse::Klasse(),                       \
                                       []<typename K>(K*) -> ::Tervan::Typ::Einrichter {                     \
                                           if constexpr (requires { K::RichteKlasseEin(); })                 \
                                               return &K::RichteKlasseEin;                                   \
                                           else                                                              \
                                               return nullptr;                                               \
                                       }(static_cast<Klassenname*>(nullptr)));                               \
        return typ;                                                                                          \
    }                                                                                                        \
    const ::Tervan::Typ& GetType() const override { return Klasse(); }                                       \
                                                                                                             \
private:

/// Below TERVAN_KLASSE, for markup and the designer: the member that takes what stands between the tags, and
/// the event that a double click gives a handler. Derived classes have both, too, unless they name others.
#define TERVAN_INHALT(Glied)
#define TERVAN_STANDARDEREIGNIS(Name)
/// Attributes for a new element that is dropped onto a page: `u"Width=\"100\""`. Not for derived classes.
#define TERVAN_ABLAGE(Attribute)

template <typename T>
T* Als(Objekt* objekt) {
    if constexpr (std::is_base_of_v<Objekt, T>) {
        static_assert(HatEigeneKlasse<T>, "the class lacks its TERVAN_KLASSE line");
        return objekt && objekt->GetType().IstEin(T::Klasse()) ? static_cast<T*>(objekt) : nullptr;
    } else {
        return dynamic_cast<T*>(objekt);
    }
}

/// True for objects of just this class, not of one derived from it.
template <typename T>
bool IstGenau(const Objekt* objekt) {
    return objekt && objekt->GetType() == T::Klasse();
}

} // namespace Tervan
