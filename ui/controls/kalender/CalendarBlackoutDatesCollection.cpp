/*
 * Keeps the ranges of days that can't be selected and tells whether a span touches one. No range
 * may cover a selected day: this is checked when a range is added and, through Aendert, before one
 * already held changes. Each change marks the sorted copy that ContainsAny() searches as outdated
 * and is reported through Geaendert.
 */
#include "ui/controls/kalender/CalendarBlackoutDatesCollection.h"

#include "basis/zahlen/Zahl.h"
#include "ui/controls/kalender/SelectedDatesCollection.h"

namespace Tervan::UI::Controls {

// Aendert comes before the write, so that a handler that throws, as PruefeAuswahl() does, leaves
// the old value. An end before the start counts as the start day alone: 10 and 5 are checked as 10
// to 10.
void CalendarDateRange::Setze(DateTime& feld, DateTime wert, DateTime start, DateTime ende) {
    if (feld == wert)
        return;
    Aendert(start.Datum(), std::max(start, ende).Datum());
    feld = wert;
    Geaendert();
}

void CalendarBlackoutDatesCollection::PruefeAuswahl(DateTime von, DateTime bis) {
    if (const auto auswahl = auswahl_.Hole(); auswahl && auswahl->EnthaeltTagIn(von, bis))
        throw ArgumentOutOfRangeException(
            u"start", u"Der Bereich enthält einen gewählten Tag und kann nicht gesperrt werden.");
}

void CalendarBlackoutDatesCollection::Add(const Ref<CalendarDateRange>& bereich) {
    if (!bereich)
        throw ArgumentNullException(u"item");
    if (bereiche_.size() >= MaxBereiche)
        throw InvalidOperationException(u"Es sind höchstens " + ZahlText(MaxBereiche) +
                                        u" gesperrte Bereiche möglich.");
    // Has to come before the range is stored and subscribed to, so that a refused one leaves the
    // collection as it was.
    PruefeAuswahl(bereich->ErsterTag(), bereich->LetzterTag());
    bereiche_.push_back(bereich);
    bereich->Aendert += {this, &CalendarBlackoutDatesCollection::PruefeAuswahl};
    bereich->Geaendert += {this, &CalendarBlackoutDatesCollection::BereichGeaendert};
    BereichGeaendert();
}

void CalendarBlackoutDatesCollection::Remove(const CalendarDateRange& bereich) {
    // Looks for the same object, not for equal dates.
    const auto ort = std::ranges::find(bereiche_, &bereich, &Ref<CalendarDateRange>::get);
    if (ort == bereiche_.end())
        return;
    // Keeps the range alive after the erase, since the list may have held the last reference.
    const auto weg = *ort;
    bereiche_.erase(ort);
    weg->Aendert -= {this, &CalendarBlackoutDatesCollection::PruefeAuswahl};
    weg->Geaendert -= {this, &CalendarBlackoutDatesCollection::BereichGeaendert};
    BereichGeaendert();
}

void CalendarBlackoutDatesCollection::Clear() {
    for (const auto& weg : std::exchange(bereiche_, {})) {
        weg->Aendert -= {this, &CalendarBlackoutDatesCollection::PruefeAuswahl};
        weg->Geaendert -= {this, &CalendarBlackoutDatesCollection::BereichGeaendert};
    }
    BereichGeaendert();
}

bool CalendarBlackoutDatesCollection::ContainsAny(DateTime von, DateTime bis) const {
    if (bereiche_.empty())
        return false;
    if (std::exchange(veraltet_, false)) {
        sortiert_.clear();
        for (const auto& bereich : bereiche_)
            sortiert_.emplace_back(bereich->ErsterTag(), bereich->LetzterTag());
        std::ranges::sort(sortiert_);
        // Carries the latest end forward, as an early range can outlast later ones. With 1 to 20
        // and 5 to 8, the second end becomes 20. A search for 10 to 12 looks only at the last
        // range that starts by 12, and so still finds the overlap.
        for (size_t i = 1; i < sortiert_.size(); i++)
            sortiert_[i].second = std::max(sortiert_[i].second, sortiert_[i - 1].second);
    }
    const auto [erster, letzter] = std::minmax({von.Datum(), bis.Datum()});
    const auto danach =
        std::ranges::upper_bound(sortiert_, letzter, {}, &std::pair<DateTime, DateTime>::first);
    return danach != sortiert_.begin() && std::prev(danach)->second >= erster;
}

void CalendarBlackoutDatesCollection::BereichGeaendert() {
    veraltet_ = true;
    offen_ = true;
    folge_.Melde(
        [this] {
            // Cleared before the handlers run, so that a change made by one of them sets it again
            // and isn't lost.
            const bool offen = std::exchange(offen_, false);
            if (offen)
                Geaendert();
            return offen;
        },
        [this] { return std::exchange(offen_, false); },
        u"Die Handler der gesperrten Tage lösen sich immer wieder selbst aus; weitere Meldungen entfallen.");
}

} // namespace Tervan::UI::Controls
