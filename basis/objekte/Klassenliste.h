#pragma once

#include "basis/fehler/Ausnahme.h"
#include "basis/objekte/Ereignis.h"
#include "basis/objekte/Kiste.h"

/// Outside of Tervan: names are written as they are seen from the function's own namespace.
namespace Funktionstexte {
template <typename T>
constexpr std::string_view Mit() {
    return __PRETTY_FUNCTION__;
}
} // namespace Funktionstexte

namespace Tervan {

/// A type as C++ writes it, `Tervan::Ref<Tervan::UI::Media::Brush>`; it need not be complete. For those who
/// tell other languages of our classes: a Typ does not say where a plain value is at home, nor what an event
/// gives.
template <typename T>
constexpr std::string_view CppName() {
    constexpr std::string_view probe = Funktionstexte::Mit<int>(), text = Funktionstexte::Mit<T>();
    return text.substr(probe.find("int"), text.size() - probe.size() + 3);
}

/// A public member of a class that is no registered property and no routed event: the Child of a border, the
/// Children of a panel, the Closed of a window. Nobody lists these; see tools/klassen.
struct EinfachesGlied {
    std::u16string_view Name;
    /// Of the value; of a list: of its items; null for an event.
    const Typ& (*Werttyp)() = nullptr;

    // What cannot be done with the member is null. Values travel in boxes.

    Ref<Objekt> (*Lies)(Objekt& objekt) = nullptr;
    void (*Setze)(Objekt& objekt, const Ref<Objekt>& wert) = nullptr;
    /// Adds an item to a list.
    void (*Fuege)(Objekt& objekt, const Ref<Objekt>& wert) = nullptr;
    void (*Leere)(Objekt& objekt) = nullptr;
    /// The handler is called without the event's arguments, until the handle is disposed.
    Ref<Griff> (*Abonniere)(Objekt& objekt, const Rueckruf<>& handler) = nullptr;

    /// Of the value, of a list's items, or of the event.
    std::string_view Cpp = {};
};

/// A registered property or event: its field, `WidthProperty`, and the field's type.
struct Feldform {
    std::u16string_view Name;
    std::string_view Cpp;
};

/// What the program knows of a class before anybody has used it.
struct Klasseneintrag {
    const Typ& (*Klasse)() = nullptr;
    Ref<Objekt> (*Erzeuge)() = nullptr; // null where that takes arguments
    std::string_view Cpp = {};
    std::u16string_view Inhalt = {}, Ablage = {}, Standardereignis = {};
    std::span<const EinfachesGlied> Glieder = {};
    std::span<const Feldform> Felder = {};
    const void* Anker =
        nullptr; // a property of the class: brings the file with their definitions into the program
};

/// What handlers of an event are told, and what that is derived from.
struct Argumentklasse {
    std::string_view Cpp, Basis;
};

/// The classes of a room; made by tools/klassen for programs that ask for them with tervan_klassen().
class Klassenliste {
public:
    Klassenliste(std::span<const Klasseneintrag> klassen, std::span<const Argumentklasse> argumente)
        : Klassen(klassen), Argumente(argumente), Naechste(std::exchange(Erste, this)) {}
    Klassenliste(const Klassenliste&) = delete;

    const std::span<const Klasseneintrag> Klassen;
    const std::span<const Argumentklasse> Argumente;
    const Klassenliste* const Naechste;
    static constinit inline const Klassenliste* Erste = nullptr;
};

/// What is the class's own to say is in the entry already.
template <typename K>
constexpr Klasseneintrag KlasseneintragFuer(Klasseneintrag e) {
    e.Klasse = &K::Klasse;
    e.Cpp = CppName<K>();
    if constexpr (std::is_default_constructible_v<K>)
        e.Erzeuge = [] { return Ref<Objekt>(Neu<K>()); };
    return e;
}

// Members -----------------------------------------------------------------------------------

template <typename T>
struct Gliedwert {
    using Typ = T;
};
template <typename X>
struct Gliedwert<X*> {
    using Typ = Ref<X>;
};
template <>
struct Gliedwert<std::u16string_view> {
    using Typ = std::u16string;
};

/// Whether a value has a type that can be named, and so can travel in a box.
template <typename T>
concept Benannt =
    std::is_arithmetic_v<T> || std::is_same_v<T, std::u16string> || BenannteAufzaehlung<T> || requires {
    T::Typname;
} || std::is_base_of_v<Objekt, T>;
template <typename T>
inline constexpr bool Verpackbar = Benannt<T>;
template <typename X>
inline constexpr bool Verpackbar<Ref<X>> = Benannt<X>;
template <typename X>
inline constexpr bool Verpackbar<Schwach<X>> = Benannt<X>;
template <typename X>
inline constexpr bool Verpackbar<std::optional<X>> = Benannt<X>;

template <typename T>
T PackeGliedAus(const Ref<Objekt>& wert) {
    if (auto ausgepackt = PackeAus<T>(wert))
        return *std::move(ausgepackt);
    throw ArgumentException(u"Der Wert ist nicht vom Typ „" + std::u16string(TypVon<T>().Name()) + u"“.",
                            u"wert");
}

template <typename K, typename FLies, typename FSetze>
constexpr EinfachesGlied Wertglied(std::u16string_view name, FLies, FSetze) {
    if constexpr (std::is_invocable_v<FLies, K&>) {
        using T = typename Gliedwert<std::remove_cvref_t<std::invoke_result_t<FLies, K&>>>::Typ;
        if constexpr (Verpackbar<T> && std::is_invocable_v<FSetze, K&, T&>)
            return {.Name = name,
                    .Werttyp = &TypVon<T>,
                    .Lies = [](Objekt& o) { return Verpacke(T(FLies()(static_cast<K&>(o)))); },
                    .Setze =
                        [](Objekt& o, const Ref<Objekt>& wert) {
                            T t = PackeGliedAus<T>(wert);
                            FSetze()(static_cast<K&>(o), t);
                        },
                    .Cpp = CppName<T>()};
    }
    return {};
}

template <typename L>
auto Listenwert(L& liste) {
    static_assert(
        requires { sizeof(L); }, "the header of a class includes those of its collections");
    if constexpr (requires { liste[0]; }) {
        using T = std::remove_cvref_t<decltype(liste[0])>;
        return std::type_identity<std::conditional_t<std::is_base_of_v<Objekt, T>, Ref<T>, T>>();
    } else {
        return std::type_identity<Ref<Objekt>>();
    }
}

template <typename K, typename FLies>
constexpr EinfachesGlied Listenglied(std::u16string_view name, FLies) {
    using T = typename decltype(Listenwert(FLies()(std::declval<K&>())))::type;
    if constexpr (!Verpackbar<T>)
        return {};
    else
        return {.Name = name,
                .Werttyp = &TypVon<T>,
                .Fuege =
                    [](Objekt& o, const Ref<Objekt>& wert) {
                        auto& liste = FLies()(static_cast<K&>(o));
                        if constexpr (requires { liste.push_back(std::declval<T>()); })
                            liste.push_back(PackeGliedAus<T>(wert));
                        else
                            liste.Add(PackeGliedAus<T>(wert));
                    },
                .Leere =
                    [](Objekt& o) {
                        auto& liste = FLies()(static_cast<K&>(o));
                        if constexpr (requires { liste.clear(); })
                            liste.clear();
                        else
                            liste.Clear();
                    },
                .Cpp = CppName<T>()};
}

template <auto Feld, typename K, typename... A>
class Gliedgriff final : public Griff {
public:
    Gliedgriff(K& objekt, const Rueckruf<>& handler)
        : objekt_(&objekt), handler_([handler](A...) { handler(); }) {
        objekt.*Feld += handler_;
    }
    void Dispose() override {
        if (auto objekt = std::exchange(objekt_, {}).Hole())
            (*objekt).*Feld -= handler_;
        handler_ = {};
    }

private:
    Schwach<K> objekt_;
    Rueckruf<A...> handler_;
};

template <auto Feld, typename K, typename... A>
constexpr EinfachesGlied Ereignisglied(std::u16string_view name, Ereignis<A...> K::*) {
    return {.Name = name,
            .Abonniere =
                [](Objekt& o, const Rueckruf<>& handler) {
                    return Ref<Griff>(Neu<Gliedgriff<Feld, K, A...>>(static_cast<K&>(o), handler));
                },
            .Cpp = CppName<Ereignis<A...>>()};
}

#define TERVAN_WERTGLIED(K, Name)                                                                            \
    ::Tervan::Wertglied<K>(                                                                                  \
        u"" #Name, [](auto& o) -> decltype(o.Name()) { return o.Name(); },                                   \
        [](auto& o, auto& wert) -> decltype(o.Set##Name(wert)) { return o.Set##Name(wert); })
#define TERVAN_LISTENGLIED(K, Name, Aufruf)                                                                  \
    ::Tervan::Listenglied<K>(                                                                                \
        u"" #Name, [](K & o) -> auto& { return o.Name Aufruf; })
#define TERVAN_EREIGNISGLIED(K, Name) ::Tervan::Ereignisglied<&K::Name>(u"" #Name, &K::Name)
#define TERVAN_FELDFORM(K, Feld)                                                                             \
    { u"" #Feld, ::Tervan::CppName<std::remove_cvref_t<decltype(K::Feld)>>() }

/// Members without those that nobody could do anything with.
template <size_t N>
class Gliedertafel {
public:
    constexpr Gliedertafel(const EinfachesGlied (&glieder)[N]) {
        for (const EinfachesGlied& g : glieder)
            if (!g.Name.empty())
                glieder_[anzahl_++] = g;
    }
    constexpr operator std::span<const EinfachesGlied>() const { return {glieder_, anzahl_}; }

private:
    EinfachesGlied glieder_[N];
    size_t anzahl_ = 0;
};

} // namespace Tervan
