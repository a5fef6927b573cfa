#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Tervan {

/// A length of time in ticks of 100 ns. Works with all of std::chrono: `TimeSpan pause = 400ms;`
struct TimeSpan : std::chrono::duration<int64_t, std::ratio<1, 10'000'000>> {
    static constexpr std::u16string_view Typname = u"TimeSpan";

    using duration::duration;
    constexpr TimeSpan() : duration(0) {}
    constexpr TimeSpan(duration dauer) : duration(dauer) {}

    int64_t Ticks() const { return count(); }

    /// "[-][d.]hh:mm:ss[.fffffff]", the same in every culture.
    std::u16string ToString() const;
    /// "[-][d.]hh:mm[:ss[.fffffff]]" or whole days, with white space around. Nothing for any other text or if
    /// hours, minutes or seconds are out of their range.
    static std::optional<TimeSpan> Lies(std::u16string_view text);
};

} // namespace Tervan

template <>
struct std::hash<Tervan::TimeSpan> {
    size_t operator()(Tervan::TimeSpan dauer) const { return std::hash<int64_t>{}(dauer.Ticks()); }
};
