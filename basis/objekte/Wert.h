#pragma once

#include "basis/objekte/Aufzaehlung.h"
#include "basis/objekte/Objekt.h"
#include "basis/zahlen/Arithmetik.h"

#include <algorithm>
#include <bit>
#include <optional>
#include <span>
#include <tuple>
#include <vector>

/// What every value can be asked, whatever its type: equality, hash, text and the
/// name of its type. All detection of changes uses this equality: NaN equals NaN,
/// 0 equals -0, structures compare member by member, objects by their Equals.
namespace Tervan {

/// Gives a structure equality, hash and the text "Name { A = 1, B = 2 }" from its members:
///
///     struct Size {
///         double Width, Height;
///         TERVAN_VERBUND(Size, Width, Height)
///     };
///
/// A ToString() of its own takes the place of that text.
#define TERVAN_VERBUND(Name, ...)                                                                            \
    static constexpr std::u16string_view Typname = u"" #Name;                                                \
    static constexpr std::u16string_view Feldnamen = u"" #__VA_ARGS__;                                       \
    constexpr auto Felder() const { return std::tie(__VA_ARGS__); }                                          \
    friend constexpr bool operator==(const Name& a, const Name& b) {                                         \
        return ::Tervan::GleicheFelder(a.Felder(), b.Felder());                                              \
    }

template <typename T>
concept Verbund = requires(const T& t) {
    t.Felder();
    T::Feldnamen;
};

template <typename T>
inline constexpr bool IstRef = false;
template <typename T>
inline constexpr bool IstRef<Ref<T>> = true;
template <typename T>
inline constexpr bool IstSchwach = false;
template <typename T>
inline constexpr bool IstSchwach<Schwach<T>> = true;
template <typename T>
inline constexpr bool IstOptional = false;
template <typename T>
inline constexpr bool IstOptional<std::optional<T>> = true;
template <typename T>
inline constexpr bool IstListe = false;
template <typename T>
inline constexpr bool IstListe<std::vector<T>> = true;

/// As an Objekt, even where the class is only declared.
template <typename T>
const Objekt& AlsObjekt(const Ref<T>& r) {
    return *Innen::ObjektVon(&Innen::KopfVon(r.get()));
}

// Equality --------------------------------------------------------------------

template <typename T>
requires(!std::floating_point<T>) constexpr bool Gleich(const T& a, const T& b) {
    if constexpr (IstRef<T>)
        return a == b || (a && b && AlsObjekt(a).Equals(AlsObjekt(b)));
    else if constexpr (IstOptional<T>)
        return a.has_value() == b.has_value() && (!a || Gleich(*a, *b));
    else if constexpr (IstListe<T>)
        return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                          [](const auto& x, const auto& y) { return Gleich(x, y); });
    else
        return a == b;
}

template <typename... T>
constexpr bool GleicheFelder(const std::tuple<const T&...>& a, const std::tuple<const T&...>& b) {
    return [&]<size_t... I>(std::index_sequence<I...>) {
        return (Gleich(std::get<I>(a), std::get<I>(b)) && ...);
    }
    (std::index_sequence_for<T...>{});
}

// Hash --------------------------------------------------------------------------

constexpr size_t Mische(size_t bisher, size_t naechster) {
    return (bisher ^ naechster) * 0x9E37'79B9'7F4A'7C15 + (bisher >> 29);
}

/// Equal values have equal hashes.
template <typename T>
size_t Streuwert(const T& wert) {
    if constexpr (std::floating_point<T>)
        return wert != wert ? 1 : std::hash<T>{}(wert == 0 ? 0 : wert);
    else if constexpr (IstRef<T>)
        return wert ? AlsObjekt(wert).GetHashCode() : 0;
    else if constexpr (IstOptional<T>)
        return wert ? Streuwert(*wert) : 0;
    else if constexpr (IstListe<T>) {
        size_t h = 0;
        for (const auto& eintrag : wert)
            h = Mische(h, Streuwert(eintrag));
        return h;
    } else if constexpr (Verbund<T>)
        return std::apply(
            [](const auto&... felder) {
                size_t h = 0;
                ((h = Mische(h, Streuwert(felder))), ...);
                return h;
            },
            wert.Felder());
    else
        return std::hash<T>{}(wert);
}

/// For maps and sets whose keys compare as values.
struct WertHash {
    template <typename T>
    size_t operator()(const T& wert) const {
        return Streuwert(wert);
    }
};
struct WertGleich {
    template <typename T>
    bool operator()(const T& a, const T& b) const {
        return Gleich(a, b);
    }
};

// Text ----------------------------------------------------------------------------

std::u16string WertText(double wert);
std::u16string WertText(float wert);
std::u16string WertText(int64_t wert);
std::u16string WertText(uint64_t wert);
std::u16string VerbundText(std::u16string_view name, std::u16string_view feldnamen,
                           std::span<const std::u16string> felder);

/// The value as messages show it: numbers in the current culture, True and False, names of enumeration
/// members, nothing for null.
template <typename T>
std::u16string WertText(const T& wert) {
    if constexpr (std::is_same_v<T, bool>)
        return wert ? u"True" : u"False";
    else if constexpr (std::is_same_v<T, char16_t>)
        return std::u16string(1, wert);
    else if constexpr (std::integral<T>)
        return WertText(static_cast<std::conditional_t<std::is_signed_v<T>, int64_t, uint64_t>>(wert));
    else if constexpr (std::is_enum_v<T>)
        return AufzaehlungsText(wert);
    else if constexpr (std::is_convertible_v<const T&, std::u16string_view>)
        return std::u16string(std::u16string_view(wert));
    else if constexpr (IstRef<T>)
        return wert ? AlsObjekt(wert).ToString() : std::u16string();
    else if constexpr (IstOptional<T>)
        return wert ? WertText(*wert) : std::u16string();
    else if constexpr (requires { wert.ToString(); })
        return wert.ToString();
    else
        return std::apply(
            [](const auto&... felder) {
                const std::u16string texte[] = {WertText(felder)...};
                return VerbundText(T::Typname, T::Feldnamen, texte);
            },
            wert.Felder());
}

// Type ------------------------------------------------------------------------------

template <typename T>
constexpr std::u16string_view WertTypname() {
    if constexpr (std::is_same_v<T, bool>)
        return u"Boolean";
    else if constexpr (std::is_same_v<T, char16_t>)
        return u"Char";
    else if constexpr (std::is_same_v<T, double>)
        return u"Double";
    else if constexpr (std::is_same_v<T, float>)
        return u"Single";
    else if constexpr (std::is_same_v<T, std::u16string>)
        return u"String";
    else if constexpr (std::integral<T>) {
        constexpr std::u16string_view namen[] = {u"SByte", u"Int16",  u"Int32",  u"Int64",
                                                 u"Byte",  u"UInt16", u"UInt32", u"UInt64"};
        return namen[std::countr_zero(sizeof(T)) + (std::is_signed_v<T> ? 0 : 4)];
    } else
        return T::Typname;
}

/// A number as the member of an enumeration, in its box.
template <typename E>
Ref<Objekt> VerpackeMitglied(int64_t zahl);

/// The type of a class or of a value.
template <typename T>
const Typ& TypVon() {
    if constexpr (std::is_base_of_v<Objekt, T>) {
        return T::Klasse();
    } else if constexpr (IstRef<T>) {
        return TypVon<std::remove_cvref_t<decltype(*std::declval<T>())>>();
    } else if constexpr (IstSchwach<T>) {
        return TypVon<decltype(std::declval<T>().Hole())>();
    } else if constexpr (IstOptional<T>) {
        return TypVon<typename T::value_type>();
    } else if constexpr (std::is_enum_v<T>) {
        static const Aufzaehlung mitglieder = BeschreibeAufzaehlung(T{});
        static const Typ typ(mitglieder, &VerpackeMitglied<T>);
        return typ;
    } else {
        static const Typ typ(WertTypname<T>());
        return typ;
    }
}

} // namespace Tervan

#include "basis/objekte/Kiste.h"
