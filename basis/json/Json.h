#pragma once

#include "basis/fehler/Ausnahme.h"

#include <concepts>
#include <cstdint>
#include <cstring>
#include <optional>
#include <span>
#include <string>
#include <string_view>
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
    Json(const Json& anderer) {
        if (anderer.form_ & ImBlock)
            KopiereInhalt(anderer);
        else
            UebernimmBytes(anderer);
    }
    Json(Json&& anderer) noexcept {
        UebernimmBytes(anderer);
        anderer.form_ = 0;
    }
    Json& operator=(Json anderer) noexcept {
        std::swap(inhalt_, anderer.inhalt_);
        std::swap(form_, anderer.form_);
        return *this;
    }
    ~Json() {
        if (form_ & ImBlock)
            GibInhalt();
    }
    Json(std::nullptr_t) { Beginne(Form::Null); }
    template <std::same_as<bool> B>
    Json(B wert) {
        Beginne(Form::Wahrheitswert);
        inhalt_[0] = std::byte(wert);
    }
    template <std::integral I>
    requires(!std::same_as<I, bool> && !std::same_as<I, char16_t>) Json(I wert) {
        if (std::in_range<int64_t>(wert))
            Setze(static_cast<int64_t>(wert));
        else
            Setze(static_cast<uint64_t>(wert));
    }
    /// Infinite numbers and NaN cannot be written: an ArgumentException.
    Json(double wert);
    template <std::convertible_to<std::u16string_view> T>
    Json(const T& text) {
        SetzeText(text);
    }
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

    Art WelcheArt() const { return Arten[form_ & 7]; }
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
        if (WelcheForm() == Form::Ganzzahl)
            if (const int64_t zahl = Lade<int64_t>(); std::in_range<I>(zahl))
                return static_cast<I>(zahl);
        if constexpr (std::same_as<I, uint64_t>)
            return AlsGrosseGanzzahl();
        return std::nullopt;
    }
    /// Nothing for numbers beyond the range of double.
    std::optional<double> AlsZahl() const;
    /// Empty for everything that is no list or no object.
    std::span<const Json> AlsListe() const&;
    std::span<const Mitglied> AlsObjekt() const&;
    std::span<const Json>
    AlsListe() const&& = delete; // a loop would go over what is gone: give the value a name
    std::span<const Mitglied> AlsObjekt() const&& = delete;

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
    friend class JsonLeser;
    enum class Form : uint8_t { Undefiniert, Null, Wahrheitswert, Ganzzahl, Ziffern, Text, Liste, Objekt };
    static constexpr Art Arten[] = {Art::Undefiniert, Art::Null, Art::Wahrheitswert, Art::Zahl,
                                    Art::Zahl,        Art::Text, Art::Liste,         Art::Objekt};
    /// Where the content of a value stands, and how far behind the beginning of its block.
    struct Platz {
        std::byte* Ort;
        uint32_t Abstand; // in steps of 8 bytes
    };
    struct Block;
    class Halde;
    struct Abgabe;

    void UebernimmBytes(const Json& anderer) {
        std::memcpy(inhalt_, anderer.inhalt_, Kurz);
        form_ = anderer.form_;
    }
    template <typename T>
    T Lade(size_t ort = 0) const {
        T wert;
        std::memcpy(&wert, inhalt_ + ort, sizeof wert);
        return wert;
    }
    Form WelcheForm() const { return Form(form_ & 7); }
    size_t Laenge() const;
    const std::byte* Inhalt() const;
    template <typename T>
    std::span<const T> Eintraege() const {
        return {reinterpret_cast<const T*>(Inhalt()), Laenge()};
    }
    std::string_view Ziffern() const;
    std::optional<uint64_t> AlsGrosseGanzzahl() const;
    const Json& Eintrag(size_t ort) const;
    void Schreibe(std::string& ziel, int32_t einzug) const;
    Json* Finde(std::u16string_view name);

    // Only for values that are Undefiniert.
    void Beginne(Form form) { form_ = uint32_t(form); }
    void Setze(int64_t wert);
    void Setze(uint64_t wert);
    std::byte* Belege(Form form, size_t laenge, size_t bytes, Halde* halde);
    void SetzeText(std::u16string_view text, Halde* halde = nullptr);
    void SetzeZiffern(std::string_view ziffern, Halde* halde = nullptr);
    template <typename T>
    void SetzeEintraege(Form form, std::span<T> eintraege, Halde* halde = nullptr);

    static Platz NeuerBlock(size_t bytes);
    Block& MeinBlock() const;
    template <typename T>
    void Haenge(T eintrag);
    void KopiereInhalt(const Json& anderer);
    void GibInhalt();

    // Short texts and numbers stand here; of everything else the address and the length. Behind the form are
    // flags, and with them the length of a short text or the distance to the block. Nobody changes a text, so
    // copies share it.
    static constexpr uint32_t ImBlock = 8, Gewachsen = 16, Ausmass = 5;
    static constexpr size_t Kurz = 12;
    alignas(8) std::byte inhalt_[Kurz] = {};
    uint32_t form_ = 0;
};

/// The name of a member; a text.
class Jsonname {
public:
    template <std::convertible_to<std::u16string_view> T>
    Jsonname(const T& name) : text_(std::u16string_view(name)) {}
    operator std::u16string_view() const { return *text_.AlsText(); }
    template <std::convertible_to<std::u16string_view> T>
    bool operator==(const T& anderer) const {
        return std::u16string_view(*this) == std::u16string_view(anderer);
    }

private:
    friend class Json;
    friend class JsonLeser;
    Jsonname() = default;
    Json text_;
};

struct Json::Mitglied {
    Jsonname Name;
    Json Wert;
    bool operator==(const Mitglied&) const = default;
};

} // namespace Tervan
