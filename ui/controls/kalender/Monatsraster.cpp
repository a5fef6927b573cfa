/*
 * Works out which date stands in each of the 42 cells, and from the dates of a row the number of
 * its week.
 */
#include "ui/controls/kalender/Monatsraster.h"

namespace Tervan::UI::Controls {

Monatsraster::Monatsraster(DateTime monat, DayOfWeek ersterWochentag)
    : erster_(monat.Jahr(), monat.Monat(), 1), wochentag_(ersterWochentag) {
    const int32_t abstand = (int32_t(erster_.Wochentag()) - int32_t(ersterWochentag) + 7) % 7;
    // A month that begins on the first day of the week still gets a full row before it: a distance
    // of 0 becomes 7, while Wednesday in weeks from Monday gives 2.
    vortage_ = abstand ? abstand : 7;
}

std::optional<DateTime> Monatsraster::Tag(int32_t zelle) const {
    return zelle < 0 || zelle >= Zellen ? std::nullopt : erster_.PlusTage(zelle - vortage_);
}

int32_t Monatsraster::Zelle(DateTime tag) const {
    const int64_t zelle = (tag.Datum() - erster_).count() / DateTime::TicksAmTag + vortage_;
    return zelle < 0 || zelle >= Zellen ? -1 : int32_t(zelle);
}

int32_t Monatsraster::Wochennummer(int32_t zeile, const Kalenderformat& format) const {
    if (zeile < 0 || zeile >= Zeilen)
        return 0;
    // The day that decides to which year the week belongs.
    int32_t spalte = 0;
    switch (format->Wochenzaehlung) {
    case Wochenzaehlung::Iso:
        // The column of Thursday: weeks from Monday (1) give 10 % 7 = 3, those from Sunday (0) 11
        // % 7 = 4.
        spalte = (11 - int32_t(wochentag_)) % 7;
        break;
    case Wochenzaehlung::ErsterTag:
        spalte = 6;
        break;
    case Wochenzaehlung::ViertageWoche:
        spalte = 3;
        break;
    case Wochenzaehlung::VolleWoche:
        break;
    }
    // Where the calendar ends, the nearest column with a date decides instead.
    for (int32_t abstand = 0; abstand < 7; abstand++)
        for (const int32_t naechste : {spalte - abstand, spalte + abstand})
            if (naechste >= 0 && naechste < 7)
                if (const auto tag = Tag(zeile * 7 + naechste))
                    return format.Woche(*tag, wochentag_);
    return 0;
}

} // namespace Tervan::UI::Controls
