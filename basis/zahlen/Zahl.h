#pragma once

#include "basis/zahlen/Kultur.h"

#include <concepts>
#include <cstdint>
#include <limits>
#include <optional>
#include <utility>

/// Numbers as text and back. Numbers with a fraction always name their culture:
/// Kultur::Invariant() for what programs read, Kultur::Aktuell() for what people read.
namespace Tervan {

// To text -------------------------------------------------------------------

/// The fewest digits that read back as the same number: "0.1", "1E+15", "1E-05", "-0", "NaN".
std::u16string ZahlText(double wert, const Kultur& kultur);
std::u16string ZahlText(float wert, const Kultur& kultur);
void HaengeZahlAn(std::u16string& text, double wert, const Kultur& kultur);
void HaengeZahlAn(std::u16string& text, float wert, const Kultur& kultur);

/// Digits alone, with "-" for negative numbers, the same in every culture.
std::u16string ZahlText(int64_t wert);
std::u16string ZahlText(uint64_t wert);
template <std::integral I>
std::u16string ZahlText(I wert) {
    return ZahlText(static_cast<std::conditional_t<std::signed_integral<I>, int64_t, uint64_t>>(wert));
}
/// Digits with zeros in front up to `stellen`; hexadecimal ones are upper-case.
std::u16string DezimalText(uint64_t wert, int stellen);
std::u16string HexText(uint64_t wert, int stellen);

// From text -----------------------------------------------------------------

/// White space around, a sign, digits with a decimal sign and an exponent may stand there, but no group
/// separators and no names. Nothing if the text is anything else. What is too large becomes infinite, what
/// is too small 0.
template <std::floating_point F = double>
std::optional<F> LiesZahl(std::u16string_view text, const Kultur& kultur);

/// Sign and absolute value of a whole number with white space around it.
std::optional<std::pair<bool, uint64_t>> LiesBetrag(std::u16string_view text);
/// Nothing if the text is no whole number or if it doesn't fit the type.
template <std::integral I>
std::optional<I> LiesGanzzahl(std::u16string_view text) {
    auto gelesen = LiesBetrag(text);
    if (!gelesen)
        return std::nullopt;
    auto [minus, betrag] = *gelesen;
    uint64_t grenze =
        minus ? 0 - static_cast<uint64_t>(std::numeric_limits<I>::min()) : std::numeric_limits<I>::max();
    if (betrag > grenze)
        return std::nullopt;
    return static_cast<I>(minus ? 0 - betrag : betrag);
}

} // namespace Tervan
