#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

namespace Tervan {

/// The members of an enumeration, for texts, markup and the property grid.
struct Aufzaehlung {
    std::u16string_view Name;
    /// As they stand in the declaration, separated by ", ".
    std::u16string_view Namen;
    std::span<const int64_t> Werte;
    bool Flaggen;

    /// The member's name; for flags those that are set, joined by ", "; the number where no name fits.
    std::u16string Text(int64_t wert) const;
    /// Names in any case, for flags several separated by commas; white space around them does not count.
    std::optional<int64_t> Lies(std::u16string_view text) const;
};

/// Makes the member names of an enumeration known; stands after it, in the same namespace:
///
///     enum class Orientation : uint8_t { Horizontal, Vertical };
///     TERVAN_AUFZAEHLUNG(Orientation, Horizontal, Vertical)
#define TERVAN_AUFZAEHLUNG(E, ...) TERVAN_AUFZAEHLUNG_(E, false, __VA_ARGS__)
/// The same for sets of flags, which can then be combined with |, & and ~ and asked with Hat().
#define TERVAN_FLAGGEN(E, ...)                                                                               \
    TERVAN_AUFZAEHLUNG_(E, true, __VA_ARGS__)                                                                \
    constexpr E operator|(E a, E b) { return E(int64_t(a) | int64_t(b)); }                                   \
    constexpr E operator&(E a, E b) { return E(int64_t(a) & int64_t(b)); }                                   \
    constexpr E operator~(E a) { return E(~int64_t(a)); }                                                    \
    constexpr E& operator|=(E& a, E b) { return a = a | b; }                                                 \
    constexpr E& operator&=(E& a, E b) { return a = a & b; }                                                 \
    constexpr bool Hat(E menge, E teil) { return (menge & teil) == teil; }
#define TERVAN_AUFZAEHLUNG_(E, flaggen, ...)                                                                 \
    [[maybe_unused]] inline ::Tervan::Aufzaehlung BeschreibeAufzaehlung(E) {                                 \
        using enum E;                                                                                        \
        static constexpr auto werte = ::Tervan::AlsZahlen({__VA_ARGS__});                                    \
        return {u"" #E, u"" #__VA_ARGS__, werte, flaggen};                                                   \
    }

template <typename E, size_t N>
constexpr std::array<int64_t, N> AlsZahlen(const E (&werte)[N]) {
    std::array<int64_t, N> zahlen{};
    for (size_t i = 0; i < N; i++)
        zahlen[i] = static_cast<int64_t>(werte[i]);
    return zahlen;
}

template <typename E>
concept BenannteAufzaehlung = std::is_enum_v<E> && requires(E e) {
    BeschreibeAufzaehlung(e);
};

template <BenannteAufzaehlung E>
std::u16string AufzaehlungsText(E wert) {
    return BeschreibeAufzaehlung(wert).Text(static_cast<int64_t>(wert));
}
/// Whether the number stands for a member: `.Validate = IstMitglied<UI::Visibility>`.
template <BenannteAufzaehlung E>
bool IstMitglied(E wert) {
    auto werte = BeschreibeAufzaehlung(wert).Werte;
    return std::find(werte.begin(), werte.end(), static_cast<int64_t>(wert)) != werte.end();
}
template <BenannteAufzaehlung E>
std::optional<E> LiesAufzaehlung(std::u16string_view text) {
    auto zahl = BeschreibeAufzaehlung(E{}).Lies(text);
    return zahl ? std::optional(static_cast<E>(*zahl)) : std::nullopt;
}

} // namespace Tervan
