#pragma once

#include "basis/fehler/Ausnahme.h"

#include <concepts>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Tervan {

/// Says what is wrong and where; line and column count from 1.
class JsonException : public FormatException {
public:
    JsonException(std::u16string nachricht, int32_t zeile, int32_t spalte)
        : FormatException(std::move(nachricht)), zeile_(zeile), spalte_(spalte) {}
    int32_t Zeile() const { return zeile_; }
    int32_t Spalte() const { return spalte_; }
    const char* Typname() const noexcept override { return "JsonException"; }

private:
    int32_t zeile_, spalte_;
};

struct JsonRegeln {
    int32_t Tiefe = 64;       ///< how many lists and objects may lie in each other
    bool Nachsichtig = false; ///< comments and a comma behind the last entry, for files that people write
};

/// A JSON value, with everything in it. Reading never fails: what is missing is Undefiniert, and every As…
/// gives nothing for a value of another kind, so a path through a foreign message needs no checks:
///
///     auto name = antwort[u"serverInfo"][u"name"].AlsText().value_or(u"");
///
/// Values are written down as they will look:
///
///     Json meldung = Json::Objekt{{u"method", u"exit"}, {u"params", Json::Liste{1, u"zwei", nullptr}}};
///
/// Members keep their order. Numbers keep their digits: 1.50 stays 1.50.
class Json {
public:
    enum class Art : uint8_t { Undefiniert, Null, Wahrheitswert, Zahl, Text, Liste, Objekt };
    struct Mitglied;
    using Liste = std::vector<Json>;
    using Objekt = std::vector<Mitglied>;

    Json() = default; ///< Undefiniert: as a member it isn't written, anywhere else it is null
    Json(std::nullptr_t);
    template <std::same_as<bool> B>
    Json(B wert) : wert_(wert) {}
    template <std::integral I>
    requires(!std::same_as<I, bool> && !std::same_as<I, char16_t>) Json(I wert) {
        if (std::in_range<int64_t>(wert))
            Setze(static_cast<int64_t>(wert));
        else
            Setze(static_cast<uint64_t>(wert));
    }
    /// Infinite numbers and NaN cannot be written: an ArgumentException.
    Json(double wert);
    Json(std::u16string wert);
    Json(std::u16string_view wert);
    Json(const char16_t* wert);
    Json(Liste wert);
    Json(Objekt wert);
    template <typename T>
    Json(const std::optional<T>& wert) {
        if (wert)
            *this = Json(*wert);
    }
    Json(const void*) = delete; // would be a bool

    // Texts ------------------------------------------------------------------

    /// A JsonException for anything that is no JSON in UTF-8. Of members with the same name the last counts.
    static Json Lies(std::string_view utf8, JsonRegeln regeln = {});
    static Json Lies(std::span<const uint8_t> utf8, JsonRegeln regeln = {});

    std::string Schreibe() const;
    /// For people: two spaces a level, lines end in LF.
    std::string SchreibeEingerueckt() const;

    // Reading ----------------------------------------------------------------

    Art WelcheArt() const { return Arten[wert_.index()]; }
    bool IstDa() const { return WelcheArt() != Art::Undefiniert; }
    bool IstNull() const { return WelcheArt() == Art::Null; }
    bool IstZahl() const { return WelcheArt() == Art::Zahl; }
    bool IstText() const { return WelcheArt() == Art::Text; }
    bool IstListe() const { return WelcheArt() == Art::Liste; }
    bool IstObjekt() const { return WelcheArt() == Art::Objekt; }

    /// Views last as long as the value.
    std::optional<std::u16string_view> AlsText() const;
    std::optional<bool> AlsWahrheitswert() const;
    /// Only whole numbers that fit, written without fraction and exponent: 2.0 is none.
    template <std::integral I = int64_t>
    std::optional<I> AlsGanzzahl() const {
        if (auto* zahl = std::get_if<int64_t>(&wert_); zahl && std::in_range<I>(*zahl))
            return static_cast<I>(*zahl);
        if constexpr (std::same_as<I, uint64_t>)
            return AlsGrosseGanzzahl();
        return std::nullopt;
    }
    /// Nothing for numbers beyond the range of double.
    std::optional<double> AlsZahl() const;
    /// Empty for everything that is no list or no object.
    std::span<const Json> AlsListe() const;
    std::span<const Mitglied> AlsObjekt() const;

    const Json& operator[](std::u16string_view name) const;
    const Json& operator[](const char16_t* name) const { return (*this)[std::u16string_view(name)]; }
    const Json& operator[](std::integral auto ort) const { return Eintrag(static_cast<size_t>(ort)); }

    // Changing ---------------------------------------------------------------

    /// Replaces the member or appends it. What was no object becomes one.
    void Setze(std::u16string_view name, Json wert);
    /// False when there was no such member.
    bool Entferne(std::u16string_view name);
    /// Takes the member out of its value, without a copy; Undefiniert stays behind.
    Json Nimm(std::u16string_view name);
    /// What was no list becomes one.
    void Haenge(Json wert);

    /// The same kinds and contents; numbers have to be written alike.
    bool operator==(const Json& anderer) const;

private:
    struct Ziffern { // a number that is no int64_t in its shortest form
        std::string text;
        bool operator==(const Ziffern&) const = default;
    };
    static constexpr Art Arten[] = {Art::Undefiniert, Art::Null, Art::Wahrheitswert, Art::Zahl,
                                    Art::Zahl,        Art::Text, Art::Liste,         Art::Objekt};

    friend class JsonLeser;
    explicit Json(Ziffern wert);
    void Setze(int64_t wert);
    void Setze(uint64_t wert);
    std::optional<uint64_t> AlsGrosseGanzzahl() const;
    const Json& Eintrag(size_t ort) const;
    void Schreibe(std::string& ziel, int32_t einzug) const;
    Json* Finde(std::u16string_view name);

    std::variant<std::monostate, std::nullptr_t, bool, int64_t, Ziffern, std::u16string, Liste, Objekt> wert_;
};

struct Json::Mitglied {
    std::u16string Name;
    Json Wert;
    bool operator==(const Mitglied&) const = default;
};

} // namespace Tervan
