/*
 * Keeps one run of selected days within a first day, a last day and a greatest length, and knows
 * which days are bold. The setters check their dates, shorten a run that is too long and hand it
 * to Nimm, which replaces the days in the collection of the base calendar. Changed bounds go
 * through BereichGeaendert, which moves the selection inside them before the display follows. Bold
 * days are kept twice: as the lists that were set, and as a set and bit masks that IstFett looks
 * into.
 */
#include "ui/controls/kalender/MonthCalendar.h"

#include "basis/fehler/Meldung.h"
#include "basis/zahlen/Kultur.h"
#include "ui/core/automation/AutomationDaten.h"

namespace Tervan::UI::Controls {

namespace {

constexpr DateTime fruehestes(1753, 1, 1), spaetestes(9998, 12, 31);

// Stops at the end of the calendar when the sum would lie beyond it.
DateTime PlusTage(DateTime tag, int32_t tage) {
    return tag.PlusTage(tage).value_or(tage < 0 ? DateTime::Min() : DateTime::Max().Datum());
}
// Counts steps, not days: the 1st to the 7th gives 6. That is why the callers compare with >=
// MaxSelectionCount().
int64_t Abstand(DateTime von, DateTime bis) { return (bis - von).count() / DateTime::TicksAmTag; }

} // namespace

std::u16string SelectionRange::ToString() const {
    const auto format = Kalenderformat::Fuer(Kultur::Aktuell().Name);
    auto text = [&](DateTime zeit) {
        return format->Formatiere(zeit, (*format)->KurzesDatum) + u' ' +
               format->Formatiere(zeit, (*format)->LangeZeit);
    };
    return Verbinde(u"SelectionRange: Start: ", text(Start), u", End: ", text(End));
}

TERVAN_DEFINIERE(
    MonthCalendar, MaxSelectionCountProperty, .DefaultValue = 7,
    .Validate = [](int32_t zahl) { return zahl > 0; });
TERVAN_DEFINIERE(
    MonthCalendar, ScrollChangeProperty,
    .Validate = [](int32_t zahl) { return zahl >= 0 && zahl <= 20'000; });
TERVAN_DEFINIERE(MonthCalendar, ShowTodayProperty, .DefaultValue = true,
                 .Changed = &MonthCalendar::Aktualisiere);
TERVAN_DEFINIERE(MonthCalendar, MinDateProperty, .DefaultValue = fruehestes,
                 .Changed = &MonthCalendar::BereichGeaendert, .Coerce = &MonthCalendar::BegrenzeMinDate);
TERVAN_DEFINIERE(MonthCalendar, MaxDateProperty, .DefaultValue = spaetestes,
                 .Changed = &MonthCalendar::BereichGeaendert, .Coerce = &MonthCalendar::BegrenzeMaxDate);

void MonthCalendar::RichteKlasseEin() {
    SelectionModeProperty.OverrideMetadata(Klasse(), CalendarSelectionMode::SingleRange);
}

void MonthCalendar::Aufbau() {
    Calendar::Aufbau();
    SetDisplayDateStart(MinDate());
    SetDisplayDateEnd(MaxDate());
    Nimm(Heute(), Heute());
}

// The selection -----------------------------------------------------------------------------------

DateTime MonthCalendar::SelectionStart() const { return SelectedDates().Kleinster().value_or(Heute()); }
DateTime MonthCalendar::SelectionEnd() const { return SelectedDates().Groesster().value_or(Heute()); }

void MonthCalendar::SetSelectionMode(CalendarSelectionMode modus) {
    if (modus != CalendarSelectionMode::SingleRange)
        throw InvalidOperationException(
            u"Ein MonthCalendar wählt immer einen zusammenhängenden Bereich (SelectionMode = SingleRange).");
}

void MonthCalendar::SetMaxSelectionCount(int32_t zahl) {
    if (zahl <= 0)
        throw ArgumentOutOfRangeException(u"value", u"Mindestens ein Tag.");
    SetValue(MaxSelectionCountProperty, zahl);
}

void MonthCalendar::PruefeTag(DateTime tag, const char16_t* parameter) const {
    const auto format = GeltendesFormat();
    auto text = [&](DateTime d) { return format->Formatiere(d, (*format)->KurzesDatum); };
    if (tag < MinDate())
        throw ArgumentOutOfRangeException(parameter,
                                          Verbinde(text(tag), u" liegt vor ", text(MinDate()), u"."));
    if (tag > MaxDate())
        throw ArgumentOutOfRangeException(parameter,
                                          Verbinde(text(tag), u" liegt nach ", text(MaxDate()), u"."));
}

void MonthCalendar::Nimm(DateTime von, DateTime bis) {
    // SelectionStart and SelectionEnd answer today for an empty collection, so the count is asked
    // first. Without that, Aufbau could not select today.
    if (!SelectedDates().Count() || von != SelectionStart() || bis != SelectionEnd())
        SelectedDates().AddRangeGekappt(von, bis, true);
}

void MonthCalendar::SetSelectionStart(DateTime tag) {
    tag = tag.Datum();
    if (tag == SelectionStart())
        return;
    PruefeTag(tag, u"value");
    // With 7 days at most and the 10th to 12th selected, a start on the 1st is 11 steps from the
    // end, so the end comes back to the 7th. A start behind the old end selects that day alone.
    DateTime ende = std::max(SelectionEnd(), tag);
    if (Abstand(tag, ende) >= MaxSelectionCount())
        ende = PlusTage(tag, MaxSelectionCount() - 1);
    Nimm(tag, ende);
    ZeigeDatum(tag, false);
}

void MonthCalendar::SetSelectionEnd(DateTime tag) {
    tag = tag.Datum();
    if (tag == SelectionEnd())
        return;
    PruefeTag(tag, u"value");
    // The mirror image: from the 10th to 12th, an end on the 20th moves the start to 20 + 1 - 7 =
    // 14.
    DateTime start = std::min(SelectionStart(), tag);
    if (Abstand(start, tag) >= MaxSelectionCount())
        start = PlusTage(tag, 1 - MaxSelectionCount());
    Nimm(start, tag);
    ZeigeDatum(start, false);
}

void MonthCalendar::SetSelectionRange(DateTime von, DateTime bis) {
    von = von.Datum();
    bis = bis.Datum();
    PruefeTag(von, u"date1");
    PruefeTag(bis, u"date2");
    // An end before the start gives a single day; the two are not swapped.
    bis = std::max(von, bis);
    if (Abstand(von, bis) >= MaxSelectionCount()) {
        // The end that is new wins. With 7 days at most and the 10th to 12th selected, 5 to 20
        // becomes 5 to 11, but 10 to 20 keeps its end and becomes 14 to 20.
        if (von != SelectionStart())
            bis = PlusTage(von, MaxSelectionCount() - 1);
        else
            von = PlusTage(bis, 1 - MaxSelectionCount());
    }
    Nimm(von, bis);
    ZeigeDatum(von, false);
}

void MonthCalendar::Melde(const Ereignis<const Controls::SelectionRange&>& ereignis) {
    // Read once, so that the handlers get the same range even when one of them changes the
    // selection.
    const Controls::SelectionRange bereich = SelectionRange();
    Sammler fehler;
    SignalArgs::RufeAlle(fehler, ereignis, bereich);
    SignalArgs::Wirf(fehler);
}

// What is shown -----------------------------------------------------------------------------------

DateTime MonthCalendar::BegrenzeMinDate(DateTime tag) const {
    // The fixed limits come first and the other bound last, so that MinDate never lies after
    // MaxDate.
    return std::min(std::clamp(tag.Datum(), fruehestes, spaetestes), MaxDate());
}
DateTime MonthCalendar::BegrenzeMaxDate(DateTime tag) const {
    return std::max(std::clamp(tag.Datum(), fruehestes, spaetestes), MinDate());
}

void MonthCalendar::SetMinDate(DateTime tag) {
    // DateTime::Min() gets through and becomes 1 January 1753 in BegrenzeMinDate.
    if (tag != DateTime::Min() && tag < fruehestes)
        throw ArgumentOutOfRangeException(u"value", u"Der Kalender beginnt mit dem Jahr 1753.");
    if (tag.Datum() > MaxDate())
        throw ArgumentOutOfRangeException(u"value.Date", u"MinDate darf nicht nach MaxDate liegen.");
    SetValue(MinDateProperty, tag);
}

void MonthCalendar::SetMaxDate(DateTime tag) {
    if (tag.Datum() < MinDate())
        throw ArgumentOutOfRangeException(u"value.Date", u"MaxDate darf nicht vor MinDate liegen.");
    // A date after the year 9998 doesn't fail here; BegrenzeMaxDate cuts it.
    SetValue(MaxDateProperty, tag);
}

void MonthCalendar::BereichGeaendert() {
    // With the 10th to 12th selected and a MinDate on the 15th, both ends become the 15th, and
    // that day alone is selected.
    const DateTime von = std::clamp(SelectionStart(), MinDate(), MaxDate());
    const DateTime bis = std::clamp(SelectionEnd(), MinDate(), MaxDate());
    // An empty selection stays empty: von comes from today then, and Nimm would select it.
    if (SelectedDates().Count())
        Nimm(von, bis);
    SetDisplayDateStart(MinDate());
    SetDisplayDateEnd(MaxDate());
    ZeigeDatum(von, false);
}

void MonthCalendar::SetTodayDate(DateTime tag) {
    tag = tag.Datum();
    // Compares with the day that was set and not with Heute(), so that the day of the clock can be
    // set too, and then stays.
    if (heuteGesetzt_ == tag)
        return;
    PruefeTag(tag, u"value");
    heuteGesetzt_ = tag;
    Aktualisiere();
}

void MonthCalendar::HeuteGeklickt() {
    const DateTime heute = Heute();
    if (heute < MinDate() || heute > MaxDate())
        return;
    Nimm(heute, heute);
    FokussiereTag(heute);
    // DateSelected is raised even when today was selected already and Nimm changed nothing.
    TageBestimmt();
}

Day MonthCalendar::FirstDayOfWeek() const {
    const auto tag = Calendar::FirstDayOfWeek();
    // DayOfWeek has Sunday as 0, Day has Monday as 0: Sunday gives (0 + 6) % 7 = 6, and the setter
    // goes back with (6 + 1) % 7 = 0.
    return tag ? Day((int(*tag) + 6) % 7) : Day::Default;
}

void MonthCalendar::SetFirstDayOfWeek(Day tag) {
    if (tag > Day::Default)
        throw ArgumentOutOfRangeException(u"value", u"Erlaubt sind die Werte von Day.");
    Calendar::SetFirstDayOfWeek(tag == Day::Default ? std::nullopt
                                                    : std::optional(DayOfWeek((int(tag) + 1) % 7)));
}

void MonthCalendar::SetCalendarDimensions(int32_t spalten, int32_t zeilen) {
    if (spalten <= 0)
        throw ArgumentOutOfRangeException(u"x", u"Mindestens ein Monat in der Breite.");
    if (zeilen <= 0)
        throw ArgumentOutOfRangeException(u"y", u"Mindestens ein Monat in der Höhe.");
    SetzeMonate(spalten, zeilen);
}

// Bold days ---------------------------------------------------------------------------------------

MonthCalendar::Tage MonthCalendar::NimmFette(Tage tage, const char16_t* name) {
    constexpr size_t hoechstens = 10'000;
    if (tage.size() > hoechstens) {
        tage.resize(hoechstens);
        MeldeUeberlauf(Verbinde(name, u" hat schon ", hoechstens, u" Einträge; weitere werden ignoriert."));
    }
    return tage;
}

void MonthCalendar::SetBoldedDates(Tage tage) {
    fetteTage_.clear();
    // Keeps the first entry of each day before the list is cut, so that duplicates don't use up
    // places.
    std::erase_if(tage, [&](DateTime tag) { return !fetteTage_.insert(tag.Datum()).second; });
    fette_ = NimmFette(std::move(tage), u"BoldedDates");
    // The set still holds the days of entries that were cut, so it is built again from those that
    // stay.
    fetteTage_.clear();
    for (const DateTime tag : fette_)
        fetteTage_.insert(tag.Datum());
    Aktualisiere();
}

static uint32_t Bit(DateTime tag) { return 1u << (tag.Tag() - 1); }

void MonthCalendar::SetAnnuallyBoldedDates(Tage tage) {
    jaehrlichFette_ = NimmFette(std::move(tage), u"AnnuallyBoldedDates");
    fetteImJahr_ = {};
    for (const DateTime tag : jaehrlichFette_)
        fetteImJahr_[size_t(tag.Monat() - 1)] |= Bit(tag);
    Aktualisiere();
}

void MonthCalendar::SetMonthlyBoldedDates(Tage tage) {
    monatlichFette_ = NimmFette(std::move(tage), u"MonthlyBoldedDates");
    fetteImMonat_ = 0;
    for (const DateTime tag : monatlichFette_)
        fetteImMonat_ |= Bit(tag);
    Aktualisiere();
}

bool MonthCalendar::IstFett(DateTime tag) const {
    // The set holds days without a time, so `tag` must have none either. A yearly 29 February
    // shows only in leap years, a monthly 31st only in months that have one.
    return fetteTage_.contains(tag) || ((fetteImJahr_[size_t(tag.Monat() - 1)] | fetteImMonat_) & Bit(tag));
}

} // namespace Tervan::UI::Controls
