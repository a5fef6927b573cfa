#pragma once

#include "basis/objekte/Wert.h"
#include "basis/zahlen/DateTime.h"
#include "ui/controls/kalender/Meldefolge.h"

#include <span>
#include <unordered_set>

namespace Tervan::UI::Controls {

class CalendarBlackoutDatesCollection;

enum class CalendarSelectionMode : uint8_t { SingleDate, SingleRange, MultipleRange, None };
TERVAN_AUFZAEHLUNG(CalendarSelectionMode, SingleDate, SingleRange, MultipleRange, None)

/// The days that are selected in a calendar, in the order in which they were. Times of day don't count.
class SelectedDatesCollection final : public Objekt {
    TERVAN_KLASSE(SelectedDatesCollection, Objekt, u"Tervan.UI.Controls")

public:
    using Tage = std::vector<DateTime>;
    using Sperre = std::function<bool(DateTime)>;

    int32_t Count() const { return int32_t(tage_.size()); }
    DateTime operator[](int32_t index) const { return tage_.at(size_t(index)); }
    const Tage& Alle() const { return tage_; }
    bool Contains(DateTime tag) const { return menge_.contains(tag.Datum()); }
    std::optional<DateTime> Kleinster() const;
    std::optional<DateTime> Groesster() const;
    /// Whether a selected day lies between the two, both included.
    bool EnthaeltTagIn(DateTime von, DateTime bis) const;

    /// Fails for a day that can't be selected. In a mode for one range, the day takes the place of all
    /// others.
    void Add(DateTime tag);
    /// False when it wasn't selected.
    bool Remove(DateTime tag);
    void Clear();
    /// Selects the day alone.
    void Ersetze(DateTime tag);
    /// Selects the days from one towards the other, in either direction, at most so many. A blocked day ends
    /// a single range and is left out of others. With `ersetzen`, other days are selected no more, unless all
    /// of these are blocked. Answers the last day that was reached.
    std::optional<DateTime> AddRangeGekappt(DateTime von, DateTime bis, bool ersetzen,
                                            int32_t hoechstens = MaxTage, const Sperre& gesperrt = {});

    /// What was selected no more, and what was selected.
    Ereignis<const Tage&, const Tage&> Geaendert;

    static constexpr int32_t MaxTage = 100'000;

private:
    friend class Calendar;
    void PruefeModus() const;
    bool IstGesperrt(DateTime tag) const;
    void Nimm(Tage tage);
    void Melde(const Tage& weg, const Tage& dazu);

    CalendarSelectionMode modus_ = CalendarSelectionMode::SingleDate;
    Schwach<CalendarBlackoutDatesCollection> sperren_; // of the same calendar
    Tage tage_;
    std::unordered_set<DateTime> menge_;
    Meldefolge folge_;
    Tage weg_, dazu_; // to tell of
};

} // namespace Tervan::UI::Controls
