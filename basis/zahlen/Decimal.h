#pragma once

#include "basis/zahlen/Kultur.h"

#include <compare>
#include <cstdint>
#include <functional>
#include <optional>

namespace Tervan {

/// A number as people write it, for money and the like: 28 digits, and every one of them counts. It keeps the
/// zeros at its end.
class Decimal {
public:
    __extension__ using Gross = unsigned __int128;
    static constexpr std::u16string_view Typname = u"Decimal";

    constexpr Decimal() = default;
    constexpr Decimal(int64_t wert)
        : betrag_(wert < 0 ? 0 - uint64_t(wert) : uint64_t(wert)), minus_(wert < 0) {}

    /// A sign, digits and a decimal sign. More decimal places than there is room for are rounded; nothing for
    /// what is too large and for any other text.
    static std::optional<Decimal> Lies(std::u16string_view text, const Kultur& kultur);
    std::u16string Text(const Kultur& kultur) const;
    std::u16string ToString() const { return Text(Kultur::Aktuell()); }

    /// All digits as one whole number, and how many of them are decimal places.
    constexpr Gross Betrag() const { return betrag_; }
    constexpr int Nachkommastellen() const { return stellen_; }
    double AlsDouble() const;

    /// By value: 1.50 is 1.5.
    friend std::strong_ordering operator<=>(const Decimal& a, const Decimal& b);
    friend bool operator==(const Decimal& a, const Decimal& b) { return a <=> b == 0; }

private:
    static constexpr int MaxStellen = 28;
    Gross betrag_ = 0; // below 2^96
    uint8_t stellen_ = 0;
    bool minus_ = false;
};

} // namespace Tervan

template <>
struct std::hash<Tervan::Decimal> {
    size_t operator()(const Tervan::Decimal& zahl) const { return std::hash<double>{}(zahl.AlsDouble()); }
};
