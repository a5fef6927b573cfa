/*
 * Tells the local time and how long the local day still lasts. Both start from an Augenblick,
 * which splits a moment into whole seconds, the rest and the local calendar fields. Its source is
 * the system clock, or the second that a Zeithalt has set for this thread.
 */
#include "basis/zahlen/Ortszeit.h"

#include <ctime>

namespace Tervan {

namespace {

thread_local std::optional<int64_t> halt;

struct Augenblick {
    time_t Sekunden;
    TimeSpan Rest; // of the second
    tm Ort{};

    explicit Augenblick(TimeSpan seit1970) : Sekunden(seit1970 / std::chrono::seconds(1)) {
        Rest = seit1970 - std::chrono::seconds(Sekunden);
        // If there is no local time for the moment, UTC stands in.
        if (!localtime_r(&Sekunden, &Ort))
            gmtime_r(&Sekunden, &Ort);
    }
    static Augenblick Jetzt() {
        if (halt)
            return Augenblick(std::chrono::seconds(*halt));
        // localtime_r need not look at the time zone again by itself.
        tzset(); // the user may be elsewhere by now
        return Augenblick(std::chrono::duration_cast<TimeSpan::duration>(
            std::chrono::system_clock::now().time_since_epoch()));
    }
};

} // namespace

DateTime Ortszeit::Jetzt() {
    const auto [sekunden, rest, ort] = Augenblick::Jetzt();
    // A leap second may come as 60; it is shown as 59.
    return {ort.tm_year + 1900, ort.tm_mon + 1, ort.tm_mday,
            std::chrono::hours(ort.tm_hour) + std::chrono::minutes(ort.tm_min) +
                std::chrono::seconds(std::min(ort.tm_sec, 59)) + rest};
}

TimeSpan Ortszeit::BisMorgen() {
    const auto jetzt = Augenblick::Jetzt();
    // The first second of another day: where clocks go forward at midnight, that isn't 0:00.
    time_t heute = jetzt.Sekunden, morgen = heute + 26 * 3600;
    // Halves the span while heute lies in today and morgen in another day. 26 hours are enough
    // even for a day of 25.
    while (morgen - heute > 1) {
        const time_t mitte = heute + (morgen - heute) / 2;
        (Augenblick(std::chrono::seconds(mitte)).Ort.tm_mday == jetzt.Ort.tm_mday ? heute : morgen) = mitte;
    }
    // At 23:59:59.25 the search gives 1 s, and 0.75 s remain.
    return std::chrono::seconds(morgen - jetzt.Sekunden) - jetzt.Rest;
}

Zeithalt::Zeithalt(int64_t sekunden) { halt = sekunden; }
// Zeithalt doesn't nest: the clock runs again even if an outer one still lives.
Zeithalt::~Zeithalt() { halt.reset(); }

} // namespace Tervan
