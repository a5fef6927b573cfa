#pragma once

#include "basis/objekte/Aufzaehlung.h"
#include "basis/zahlen/TimeSpan.h"

#include <compare>

namespace Tervan {

enum class DayOfWeek : uint8_t { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };
TERVAN_AUFZAEHLUNG(DayOfWeek, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday)

/// A day of the Gregorian calendar and a time of that day, as calendars and clocks on the wall show them:
/// from the first day of the year 1 to the last one of 9999, in ticks of 100 ns. It belongs to no time zone.
class DateTime {
    using Tage = std::chrono::sys_days;

public:
    static constexpr std::u16string_view Typname = u"DateTime";
    static constexpr int64_t TicksAmTag = TimeSpan(std::chrono::days(1)).count();

    constexpr DateTime() = default;
    /// A day that exists.
    constexpr DateTime(int32_t jahr, int32_t monat, int32_t tag, TimeSpan uhrzeit = {})
        : ticks_(Ab1(Tage(std::chrono::year(jahr) / monat / tag)) * TicksAmTag + uhrzeit.count()) {}
    static constexpr DateTime Min() { return {}; }
    static constexpr DateTime Max() { return {9999, 12, 31, TimeSpan(TicksAmTag - 1)}; }
    /// Nothing for what lies outside.
    static constexpr std::optional<DateTime> VonTicks(int64_t ticks) {
        if (ticks < 0 || ticks > Max().ticks_)
            return std::nullopt;
        DateTime zeit;
        zeit.ticks_ = ticks;
        return zeit;
    }

    constexpr int64_t Ticks() const { return ticks_; }
    constexpr int32_t Jahr() const { return int32_t(Zerlegt().year()); }
    constexpr int32_t Monat() const { return int32_t(unsigned(Zerlegt().month())); }
    constexpr int32_t Tag() const { return int32_t(unsigned(Zerlegt().day())); }
    constexpr int32_t Stunde() const { return int32_t(Uhrzeit() / std::chrono::hours(1)); }
    constexpr int32_t Minute() const { return int32_t(Uhrzeit() / std::chrono::minutes(1) % 60); }
    constexpr int32_t Sekunde() const { return int32_t(Uhrzeit() / std::chrono::seconds(1) % 60); }
    constexpr DayOfWeek Wochentag() const { return DayOfWeek((ticks_ / TicksAmTag + 1) % 7); }
    constexpr TimeSpan Uhrzeit() const { return TimeSpan(ticks_ % TicksAmTag); }
    /// The day at midnight.
    constexpr DateTime Datum() const { return *VonTicks(ticks_ - ticks_ % TicksAmTag); }

    // Nothing for what lies outside. --------------------------------------------------------------

    constexpr std::optional<DateTime> Plus(TimeSpan dauer) const {
        int64_t summe = 0;
        return __builtin_add_overflow(ticks_, dauer.count(), &summe) ? std::nullopt : VonTicks(summe);
    }
    constexpr std::optional<DateTime> PlusTage(int64_t tage) const {
        constexpr int64_t alle = 10'000 * 366;
        return tage < -alle || tage > alle ? std::nullopt : VonTicks(ticks_ + tage * TicksAmTag);
    }
    /// The same day of another month, or its last one.
    constexpr std::optional<DateTime> PlusMonate(int64_t monate) const {
        const int64_t monat = Monatszahl() + monate;
        if (monat < 12 || monat >= 12 * 10'000)
            return std::nullopt;
        const auto jahr = int32_t(monat / 12), im = int32_t(monat % 12) + 1;
        return DateTime(jahr, im, std::min(Tag(), TageIn(jahr, im)), Uhrzeit());
    }
    constexpr TimeSpan operator-(DateTime frueher) const { return TimeSpan(ticks_ - frueher.ticks_); }

    /// Months from the beginning of the year 0: the difference of two tells how far they are apart.
    constexpr int32_t Monatszahl() const { return Jahr() * 12 + Monat() - 1; }
    static constexpr int32_t TageIn(int32_t jahr, int32_t monat) {
        return int32_t(unsigned((std::chrono::year(jahr) / monat / std::chrono::last).day()));
    }

    constexpr auto operator<=>(const DateTime&) const = default;

    /// "2026-12-24" or "2026-12-24T14:05:09", the same in every culture.
    std::u16string ToString() const;
    /// "yyyy-MM-dd", "yyyy-MM-ddTHH:mm" or "yyyy-MM-ddTHH:mm:ss"; nothing for any other text.
    static std::optional<DateTime> Lies(std::u16string_view text);

private:
    static constexpr int64_t Ab1(Tage tag) { return (tag - Tage(std::chrono::year(1) / 1 / 1)).count(); }
    constexpr std::chrono::year_month_day Zerlegt() const {
        return Tage(std::chrono::year(1) / 1 / 1) + std::chrono::days(ticks_ / TicksAmTag);
    }

    int64_t ticks_ = 0;
};

/// A day alone.
struct DateOnly {
    static constexpr std::u16string_view Typname = u"DateOnly";
    DateTime Datum;
    constexpr auto operator<=>(const DateOnly&) const = default;
    std::u16string ToString() const { return Datum.ToString(); }
};

/// A time of day: from midnight until a tick before the next one.
struct TimeOnly {
    static constexpr std::u16string_view Typname = u"TimeOnly";
    TimeSpan Uhrzeit;
    constexpr auto operator<=>(const TimeOnly&) const = default;
    std::u16string ToString() const { return Uhrzeit.ToString(); }
};

} // namespace Tervan

template <>
struct std::hash<Tervan::DateTime> {
    size_t operator()(Tervan::DateTime zeit) const { return std::hash<int64_t>{}(zeit.Ticks()); }
};
template <>
struct std::hash<Tervan::DateOnly> {
    size_t operator()(Tervan::DateOnly tag) const { return std::hash<Tervan::DateTime>{}(tag.Datum); }
};
template <>
struct std::hash<Tervan::TimeOnly> {
    size_t operator()(Tervan::TimeOnly zeit) const { return std::hash<Tervan::TimeSpan>{}(zeit.Uhrzeit); }
};
