#pragma once

#include "ui/controls/kalender/Calendar.h"
#include "ui/controls/kalender/Kalenderteile.h"
#include "ui/controls/kalender/Monatsraster.h"
#include "ui/controls/tabellendaten/Zelltext.h"

namespace Tervan::UI::Controls {

/// The parts of one month, which come and go with its template.
struct Calendar::Monatsblock {
    Ref<Kalendermonat>
        Monat; // in whose template they are; null for the first month, which is in the calendar's
    std::vector<Ref<CalendarDayButton>> Tage;
    std::vector<Ref<Zelltext>> Koepfe; // above the weeks, and above each day of them
    std::vector<Ref<Zelltext>> Wochen;
    Ref<UIElement> Gitter;
    Ref<Kalenderknopf> Zurueck, Titel, Vor;
    /// Nothing behind the last month that there is.
    std::optional<Monatsraster> Raster{};
};

} // namespace Tervan::UI::Controls
