#pragma once

#include "ui/controls/datum/Kalenderformat.h"

namespace Tervan::UI::Controls {

/// Which day of a month stands where: six weeks of seven days, the first of which begins before the month.
class Monatsraster {
public:
    static constexpr int32_t Zeilen = 6, Zellen = 42;

    Monatsraster() = default;
    Monatsraster(DateTime monat, DayOfWeek ersterWochentag);

    /// Nothing where the calendar ends.
    std::optional<DateTime> Tag(int32_t zelle) const;
    /// -1 for a day that stands on another page.
    int32_t Zelle(DateTime tag) const;
    /// 0 for a row without days.
    int32_t Wochennummer(int32_t zeile, const Kalenderformat& format) const;

private:
    DateTime erster_; // of the month
    int32_t vortage_ = 7;
    DayOfWeek wochentag_ = DayOfWeek::Monday;
};

} // namespace Tervan::UI::Controls
