#pragma once

#include "basis/objekte/Wert.h"
#include "basis/text/Text.h"
#include "basis/zahlen/DateTime.h"
#include "basis/zahlen/Guid.h"
#include "basis/zahlen/Zahl.h"
#include "basis/zahlen/Zahlformat.h"

#include <compare>

/// What cells do with their values, by the types of these.
namespace Tervan::UI::Controls::Zellwert {

// To text: as much as there is room for. All answer its length. ---------------------------------

size_t Kopiere(std::u16string_view text, std::span<char16_t> ziel);
size_t Formatiere(double wert, std::span<char16_t> ziel, std::u16string_view format, const Kultur& kultur);
size_t Formatiere(float wert, std::span<char16_t> ziel, std::u16string_view format, const Kultur& kultur);
size_t Formatiere(int64_t wert, std::span<char16_t> ziel, std::u16string_view format, const Kultur& kultur);
size_t Formatiere(uint64_t wert, std::span<char16_t> ziel, std::u16string_view format, const Kultur& kultur);
// Without a format, dates are short, and times as long as they must be. "d", "D", "t", "T", "f", "F", "g",
// "G", "M" and "y" are the patterns of the culture, "s" is that of the ISO; others stand for themselves.
size_t Formatiere(DateTime wert, std::span<char16_t> ziel, std::u16string_view format, const Kultur& kultur);
size_t Formatiere(DateOnly wert, std::span<char16_t> ziel, std::u16string_view format, const Kultur& kultur);
size_t Formatiere(TimeOnly wert, std::span<char16_t> ziel, std::u16string_view format, const Kultur& kultur);
/// As "hh:mm", or "ss.ff" with an "f" for each decimal place.
size_t Formatiere(TimeSpan wert, std::span<char16_t> ziel, std::u16string_view format, const Kultur& kultur);
size_t Formatiere(const Decimal& wert, std::span<char16_t> ziel, std::u16string_view format,
                  const Kultur& kultur);
/// Numbers, dates and times in boxes like others.
size_t Formatiere(const Objekt& wert, std::span<char16_t> ziel, std::u16string_view format,
                  const Kultur& kultur);

/// What each culture writes in its own way, besides numbers of the machine.
template <typename T>
concept Kulturwert = std::is_same_v<T, DateTime> || std::is_same_v<T, DateOnly> ||
    std::is_same_v<T, TimeOnly> || std::is_same_v<T, Decimal>;
template <typename T>
concept Ganzzahl = std::integral<T> && !std::is_same_v<T, bool> && !std::is_same_v<T, char16_t>;
template <Ganzzahl T>
using GrosseGanzzahl = std::conditional_t<std::is_signed_v<T>, int64_t, uint64_t>;

template <typename T>
size_t FormatiereWert(const T& wert, std::span<char16_t> ziel, std::u16string_view format,
                      const Kultur& kultur) {
    if constexpr (IstOptional<T>)
        return wert ? FormatiereWert(*wert, ziel, format, kultur) : 0;
    else if constexpr (IstRef<T>)
        return wert ? Formatiere(AlsObjekt(wert), ziel, format, kultur) : 0;
    else if constexpr (Ganzzahl<T>)
        return format.starts_with(u'X') || format.starts_with(u'x') // as many digits as the type has
                   ? Formatiere(uint64_t(std::make_unsigned_t<T>(wert)), ziel, format, kultur)
                   : Formatiere(GrosseGanzzahl<T>(wert), ziel, format, kultur);
    else if constexpr (std::floating_point<T> || Kulturwert<T> || std::is_same_v<T, TimeSpan>)
        return Formatiere(wert, ziel, format, kultur);
    else if constexpr (std::is_convertible_v<const T&, std::u16string_view>)
        return Kopiere(wert, ziel);
    else
        return Kopiere(WertText(wert), ziel);
}

// Order: what is missing comes first. -----------------------------------------------------------

int Vergleiche(std::u16string_view a, std::u16string_view b);
/// Numbers in boxes by value, all else by its text.
int Vergleiche(const Objekt& a, const Objekt& b);

template <typename T>
int VergleicheWerte(const T& a, const T& b) {
    if constexpr (IstOptional<T> || IstRef<T>) {
        if (!a || !b)
            return int(bool(a)) - int(bool(b));
        if constexpr (IstRef<T>)
            return Vergleiche(AlsObjekt(a), AlsObjekt(b));
        else
            return VergleicheWerte(*a, *b);
    } else if constexpr (std::floating_point<T>) {
        return a < b || (a != a && b == b) ? -1 : a == b || (a != a && b != b) ? 0 : 1;
    } else if constexpr (std::is_convertible_v<const T&, std::u16string_view>) {
        return Vergleiche(std::u16string_view(a), std::u16string_view(b));
    } else if constexpr (std::totally_ordered<T>) {
        return a < b ? -1 : b < a ? 1 : 0;
    } else {
        return Vergleiche(WertText(a), WertText(b));
    }
}

/// Brings values into an order that names the place of each.
template <typename T>
void StelleUm(std::vector<T>& werte, std::span<const int32_t> folge) {
    std::vector<T> neue;
    neue.reserve(werte.size());
    for (int32_t ort : folge)
        neue.push_back(std::move(werte[size_t(ort)]));
    werte = std::move(neue);
}

/// The values of many rows, read once to be compared often.
class Reihe {
public:
    virtual ~Reihe() = default;
    /// As VergleicheWerte, for two rows by their numbers.
    virtual int Vergleiche(int32_t a, int32_t b) const = 0;
    virtual void StelleUm(std::span<const int32_t> folge) = 0;
};

template <typename T>
class Wertereihe final : public Reihe {
public:
    explicit Wertereihe(size_t anzahl) { werte_.reserve(anzahl); }
    void HaengeAn(std::optional<T> wert) { werte_.push_back(std::move(wert)); }
    int Vergleiche(int32_t a, int32_t b) const override {
        return VergleicheWerte(werte_[size_t(a)], werte_[size_t(b)]);
    }
    void StelleUm(std::span<const int32_t> folge) override { Zellwert::StelleUm(werte_, folge); }

private:
    std::vector<std::optional<T>> werte_;
};

/// Texts as keys that need no more knowledge of their language.
template <>
class Wertereihe<std::u16string> final : public Reihe {
public:
    explicit Wertereihe(size_t anzahl) { woerter_.reserve(anzahl); }
    void HaengeAn(const std::optional<std::u16string>& wort);
    int Vergleiche(int32_t a, int32_t b) const override;
    void StelleUm(std::span<const int32_t> folge) override { Zellwert::StelleUm(woerter_, folge); }

private:
    struct Wort {
        uint64_t Anfang = 0; // the first bytes of the key: they tell most words apart
        size_t Ort = 0;      // of its rest
        int32_t Laenge = -1; // of that; -1 where there is no value
    };
    std::vector<Wort> woerter_;
    std::string reste_;
};

// From text -------------------------------------------------------------------------------------

/// An infinite one only by its name or sign.
template <std::floating_point T>
std::optional<T> LiesGetippteZahl(std::u16string_view text, const Kultur& kultur);
std::optional<bool> LiesWahrheitswert(std::u16string_view text);
/// Nothing for a text of another kind. Day, month and year come in the order of the format, if it has one.
template <Kulturwert T>
std::optional<T> LiesKulturwert(std::u16string_view text, const Kultur& kultur,
                                std::u16string_view format = {});

std::u16string LehntAb(std::u16string_view text, std::u16string_view grund);
std::u16string NichtEingebbar(std::u16string_view typname);

/// A type that knows its own text: `static std::optional<T> Lies(std::u16string_view)`.
template <typename T>
concept Lesbar = requires(std::u16string_view text) {
    { T::Lies(text) } -> std::same_as<std::optional<T>>;
};

/// The value that a text without white space around it means. Nothing, with the reason, if it means none.
template <typename T>
std::optional<T> LiesWert(std::u16string_view text, const Kultur& kultur, std::u16string_view format,
                          std::u16string& fehler) {
    using Grenzen = std::numeric_limits<T>;
    std::optional<T> wert;
    std::u16string grund;
    if constexpr (IstOptional<T>) {
        if (auto innen = LiesWert<typename T::value_type>(text, kultur, format, fehler))
            wert.emplace(std::move(innen));
        return wert;
    } else if constexpr (Ganzzahl<T>) {
        wert = LiesGanzzahl<T>(OhneGruppen(text, kultur));
        grund = u" ist keine ganze Zahl von " + ZahlText(Grenzen::min()) + u" bis " +
                ZahlText(Grenzen::max()) + u".";
    } else if constexpr (std::floating_point<T>) {
        wert = LiesGetippteZahl<T>(text, kultur);
        grund = u" ist keine Zahl.";
    } else if constexpr (std::is_same_v<T, bool>) {
        wert = LiesWahrheitswert(text);
        grund = u" ist weder True noch False.";
    } else if constexpr (std::is_same_v<T, char16_t>) {
        if (text.size() == 1)
            wert = text[0];
        grund = u" ist nicht genau ein Zeichen.";
    } else if constexpr (Kulturwert<T>) {
        wert = LiesKulturwert<T>(text, kultur, format);
        grund = std::is_same_v<T, Decimal>    ? u" ist keine Zahl."
                : std::is_same_v<T, TimeOnly> ? u" ist keine gültige Uhrzeit."
                                              : u" ist kein gültiges Datum.";
    } else if constexpr (Lesbar<T>) {
        wert = T::Lies(text);
        if constexpr (std::is_same_v<T, TimeSpan>)
            grund = u" ist keine gültige Zeitspanne.";
        else if constexpr (std::is_same_v<T, Guid>)
            grund = u" ist keine gültige GUID.";
        else
            grund = u" passt nicht zu " + std::u16string(TypVon<T>().Name()) + u".";
    } else {
        fehler = NichtEingebbar(TypVon<T>().Name());
        return wert;
    }
    if (!wert)
        fehler = LehntAb(text, grund);
    return wert;
}

} // namespace Tervan::UI::Controls::Zellwert
