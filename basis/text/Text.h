#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Texts are UTF-16 throughout; UTF-8 exists only at files, pipes and the display.
/// Lengths, offsets and limits count UTF-16 units. Names, keys and paths compare
/// by unit, with the operators of std::u16string_view; no function here depends
/// on the culture.
namespace Tervan {

// UTF-8 ---------------------------------------------------------------------

/// Lone surrogates become U+FFFD.
std::string NachUtf8(std::u16string_view text);
/// Tolerant: every maximal ill-formed part becomes one U+FFFD.
std::u16string VonUtf8(std::string_view text);
/// Strict: nothing if any part is ill-formed.
std::optional<std::u16string> VonUtf8Streng(std::string_view text);

// Comparison ----------------------------------------------------------------

enum class GrossKlein {
    Zaehlt,
    Egal,      // by the upper-case form of each character, for all scripts
    EgalAscii, // only A to Z equal a to z
};

bool Gleich(std::u16string_view a, std::u16string_view b, GrossKlein schreibung);
/// Less than, equal to or greater than 0.
int Vergleiche(std::u16string_view a, std::u16string_view b, GrossKlein schreibung);
bool Beginnt(std::u16string_view text, std::u16string_view anfang, GrossKlein schreibung);
bool Endet(std::u16string_view text, std::u16string_view ende, GrossKlein schreibung);
/// Offset of the first or last occurrence, or npos.
size_t Finde(std::u16string_view text, std::u16string_view gesucht, GrossKlein schreibung, size_t ab = 0);
size_t FindeLetztes(std::u16string_view text, std::u16string_view gesucht, GrossKlein schreibung);

/// Hash and equality for maps whose keys ignore case:
/// `std::unordered_map<std::u16string, T, SchreibungEgal, SchreibungEgal>`.
struct SchreibungEgal {
    using is_transparent = void;
    size_t operator()(std::u16string_view text) const;
    bool operator()(std::u16string_view a, std::u16string_view b) const {
        return Gleich(a, b, GrossKlein::Egal);
    }
};

std::u16string NachGross(std::u16string_view text);
std::u16string NachKlein(std::u16string_view text);

// Trimming and splitting ----------------------------------------------------

/// Without the White_Space at both ends.
std::u16string_view Trimme(std::u16string_view text);
/// Empty or nothing but White_Space.
inline bool IstLeer(std::u16string_view text) { return Trimme(text).empty(); }
/// The pieces between the separators, empty ones too: always one more than there are separators.
std::vector<std::u16string_view> Teile(std::u16string_view text, char16_t trenner);

// Surrogate pairs -----------------------------------------------------------

constexpr bool IstHoheHaelfte(char16_t c) { return (c & 0xFC00) == 0xD800; }
constexpr bool IstTiefeHaelfte(char16_t c) { return (c & 0xFC00) == 0xDC00; }

/// Whether `ort` lies between the two halves of a pair.
constexpr bool IstImPaar(std::u16string_view text, size_t ort) {
    return ort > 0 && ort < text.size() && IstTiefeHaelfte(text[ort]) && IstHoheHaelfte(text[ort - 1]);
}

/// The first `laenge` units, or one less where the cut would split a pair.
constexpr std::u16string_view Kuerze(std::u16string_view text, size_t laenge) {
    return text.substr(0, IstImPaar(text, laenge) ? laenge - 1 : laenge);
}

/// The Unicode scalar value at `ort`, which moves behind it. A lone half gives U+FFFD.
constexpr char32_t NimmSkalar(std::u16string_view text, size_t& ort) {
    char16_t c = text[ort++];
    if ((c & 0xF800) != 0xD800)
        return c;
    if (!IstImPaar(text, ort))
        return 0xFFFD;
    return 0x10000 + ((c - 0xD800u) << 10) + (text[ort++] - 0xDC00u);
}

/// Appends a scalar value; what is none becomes U+FFFD.
void HaengeSkalarAn(std::u16string& text, char32_t skalar);

/// `for (char32_t c : Skalare(text))`
class Skalare {
public:
    explicit constexpr Skalare(std::u16string_view text) : text_(text) {}
    explicit Skalare(std::u16string&&) = delete; // it would die before the loop begins

    class Stelle {
    public:
        constexpr Stelle(std::u16string_view text, size_t ort) : text_(text), ort_(ort) {}
        constexpr char32_t operator*() const {
            size_t ort = ort_;
            return NimmSkalar(text_, ort);
        }
        constexpr Stelle& operator++() {
            NimmSkalar(text_, ort_);
            return *this;
        }
        constexpr bool operator!=(const Stelle& andere) const { return ort_ != andere.ort_; }

    private:
        std::u16string_view text_;
        size_t ort_;
    };
    constexpr Stelle begin() const { return {text_, 0}; }
    constexpr Stelle end() const { return {text_, text_.size()}; }

private:
    std::u16string_view text_;
};

} // namespace Tervan
