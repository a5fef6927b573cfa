#pragma once

#include "basis/objekte/Ereignis.h"
#include "basis/objekte/Wert.h"
#include "basis/zahlen/DateTime.h"
#include "ui/controls/kalender/Meldefolge.h"

namespace Tervan::UI::Controls {

class SelectedDatesCollection;

/// Days one after the other, both ends included. When the end lies before the start, it is that day alone.
class CalendarDateRange final : public Objekt {
    TERVAN_KLASSE(CalendarDateRange, Objekt, u"Tervan.UI.Controls")

public:
    explicit CalendarDateRange(DateTime start = DateTime::Min(), DateTime ende = DateTime::Max())
        : start_(start), ende_(ende) {}

    DateTime Start() const { return start_; }
    DateTime End() const { return ende_; }
    void SetStart(DateTime wert) { Setze(start_, wert, wert, ende_); }
    void SetEnd(DateTime wert) { Setze(ende_, wert, start_, wert); }

    DateTime ErsterTag() const { return start_.Datum(); }
    DateTime LetzterTag() const { return std::max(start_, ende_).Datum(); }

    /// The first and last day that it is going to have. Whoever is against it throws.
    Ereignis<DateTime, DateTime> Aendert;
    Ereignis<> Geaendert;

private:
    void Setze(DateTime& feld, DateTime wert, DateTime start, DateTime ende);
    DateTime start_, ende_;
};

/// The days that a calendar doesn't let the user select.
class CalendarBlackoutDatesCollection final : public Objekt {
    TERVAN_KLASSE(CalendarBlackoutDatesCollection, Objekt, u"Tervan.UI.Controls")

public:
    int32_t Count() const { return int32_t(bereiche_.size()); }
    CalendarDateRange& operator[](int32_t index) const { return *bereiche_.at(size_t(index)); }
    // For loops, which must not change it.
    auto begin() const { return bereiche_.begin(); }
    auto end() const { return bereiche_.end(); }

    /// Fails when a day in it is selected, and so does changing it later.
    void Add(const Ref<CalendarDateRange>& bereich);
    void Add(DateTime start, DateTime ende) { Add(Neu<CalendarDateRange>(start, ende)); }
    void Remove(const CalendarDateRange& bereich);
    void Clear();

    bool Contains(DateTime tag) const { return ContainsAny(tag, tag); }
    /// Whether one of the days between the two, in any order, is in it.
    bool ContainsAny(DateTime von, DateTime bis) const;
    bool ContainsAny(const CalendarDateRange& bereich) const {
        return ContainsAny(bereich.ErsterTag(), bereich.LetzterTag());
    }

    Ereignis<> Geaendert;

    static constexpr size_t MaxBereiche = 10'000;

private:
    friend class Calendar;
    void PruefeAuswahl(DateTime von, DateTime bis);
    void BereichGeaendert();

    std::vector<Ref<CalendarDateRange>> bereiche_;
    Schwach<SelectedDatesCollection> auswahl_; // of the same calendar
    /// By their first days, each with the last day of all up to there.
    mutable std::vector<std::pair<DateTime, DateTime>> sortiert_;
    mutable bool veraltet_ = true;
    Meldefolge folge_;
    bool offen_ = false; // a change to tell of
};

} // namespace Tervan::UI::Controls
