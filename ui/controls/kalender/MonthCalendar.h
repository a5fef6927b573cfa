#pragma once

#include "ui/controls/kalender/Calendar.h"

namespace Tervan::UI::Controls {

/// The first and last of some days.
struct SelectionRange {
    DateTime Start, End;
    SelectionRange() = default;
    SelectionRange(DateTime eins, DateTime zwei) : Start(std::min(eins, zwei)), End(std::max(eins, zwei)) {}
    TERVAN_VERBUND(SelectionRange, Start, End)
    std::u16string ToString() const;
};

enum class Day : uint8_t { Monday, Tuesday, Wednesday, Thursday, Friday, Saturday, Sunday, Default };
TERVAN_AUFZAEHLUNG(Day, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday, Sunday, Default)

/// A calendar in which the user selects some days in a row. Days can be bold, and a button leads to today.
class MonthCalendar : public Calendar {
    TERVAN_KLASSE(MonthCalendar, Calendar, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(DateChanged)

public:
    // The selection. Without one, it is today. ----------------------------------------------------

    DateTime SelectionStart() const;
    DateTime SelectionEnd() const;
    Controls::SelectionRange SelectionRange() const { return {SelectionStart(), SelectionEnd()}; }
    /// The other end follows when there would be too many days.
    void SetSelectionStart(DateTime tag);
    void SetSelectionEnd(DateTime tag);
    void SetSelectionRange(DateTime von, DateTime bis);
    void SetSelectionRange(const Controls::SelectionRange& bereich) {
        SetSelectionRange(bereich.Start, bereich.End);
    }
    static const TervanProperty<int32_t> MaxSelectionCountProperty;
    int32_t MaxSelectionCount() const { return GetValue(MaxSelectionCountProperty); }
    void SetMaxSelectionCount(int32_t zahl);
    /// Any other mode fails.
    void SetSelectionMode(CalendarSelectionMode modus);

    /// Other days are selected.
    Ereignis<const Controls::SelectionRange&> DateChanged;
    /// The user has made up his mind.
    Ereignis<const Controls::SelectionRange&> DateSelected;

    // What is shown -------------------------------------------------------------------------------

    /// The first and last day that there is. Each fails beyond the other.
    static const TervanProperty<DateTime> MinDateProperty, MaxDateProperty;
    DateTime MinDate() const { return GetValue(MinDateProperty); }
    DateTime MaxDate() const { return GetValue(MaxDateProperty); }
    void SetMinDate(DateTime tag);
    void SetMaxDate(DateTime tag);
    /// By how many months the arrows go; 0: as many as are shown.
    TERVAN_EIGENSCHAFT(int32_t, ScrollChange)
    TERVAN_EIGENSCHAFT(bool, ShowToday)
    DateTime TodayDate() const { return Heute(); }
    /// Takes the place of the clock.
    void SetTodayDate(DateTime tag);
    Day FirstDayOfWeek() const;
    void SetFirstDayOfWeek(Day tag);
    void SetCalendarDimensions(int32_t spalten, int32_t zeilen);

    // Bold days: single ones, those of each year and those of each month. Of more than 10,000, the others are
    // left out.

    using Tage = SelectedDatesCollection::Tage;
    const Tage& BoldedDates() const { return fette_; }
    const Tage& AnnuallyBoldedDates() const { return jaehrlichFette_; }
    const Tage& MonthlyBoldedDates() const { return monatlichFette_; }
    void SetBoldedDates(Tage tage);
    void SetAnnuallyBoldedDates(Tage tage);
    void SetMonthlyBoldedDates(Tage tage);

protected:
    void Aufbau() override;
    DateTime Heute() const override { return heuteGesetzt_ ? *heuteGesetzt_ : Calendar::Heute(); }
    bool IstFett(DateTime tag) const override;
    bool ZeigtHeute() const override { return ShowToday(); }
    void HeuteGeklickt() override;
    int32_t Schrittweite() const override { return ScrollChange() ? ScrollChange() : Anzahl(); }
    int32_t Hoechstauswahl() const override { return MaxSelectionCount(); }
    bool WaehltImZug() const override { return true; }
    void AuswahlGewechselt() override { Melde(DateChanged); }
    void TageBestimmt() override { Melde(DateSelected); }

private:
    static void RichteKlasseEin();
    DateTime BegrenzeMinDate(DateTime tag) const;
    DateTime BegrenzeMaxDate(DateTime tag) const;
    void BereichGeaendert();
    void PruefeTag(DateTime tag, const char16_t* parameter) const;
    void Nimm(DateTime von, DateTime bis);
    Tage NimmFette(Tage tage, const char16_t* name);
    void Melde(const Ereignis<const Controls::SelectionRange&>& ereignis);

    std::optional<DateTime> heuteGesetzt_;
    Tage fette_, jaehrlichFette_, monatlichFette_;
    std::unordered_set<DateTime> fetteTage_;
    std::array<uint32_t, 12> fetteImJahr_{}; // a bit for each day of each month
    uint32_t fetteImMonat_ = 0;
};

} // namespace Tervan::UI::Controls
