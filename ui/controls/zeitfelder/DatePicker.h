#pragma once

#include "ui/controls/kalender/CalendarBlackoutDatesCollection.h"
#include "ui/controls/zeitfelder/Datumsfeld.h"

namespace Tervan::UI::Controls {

class Calendar;
class SelectionChangedEventArgs;
class TextBox;

enum class DatePickerFormat : uint8_t { Long, Short, Custom };
TERVAN_AUFZAEHLUNG(DatePickerFormat, Long, Short, Custom)

struct DatePickerDateValidationErrorEventArgs {
    const std::exception_ptr Exception;
    const std::u16string Text; // that can't be taken
};

/// A field for a date, typed as people write dates or chosen from a calendar. What can't be taken stays in
/// the field and is marked; the last good date holds.
class DatePicker : public Datumsfeld {
    TERVAN_KLASSE(DatePicker, Datumsfeld, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(SelectedDateChanged)

public:
    static const TervanProperty<std::optional<DateTime>> SelectedDateProperty;
    std::optional<DateTime> SelectedDate() const { return GetValue(SelectedDateProperty); }
    /// Fails for a blocked day.
    void SetSelectedDate(std::optional<DateTime> tag);
    static const RoutedEvent<SelectionChangedEventArgs> SelectedDateChangedEvent;

    /// Where the calendar opens without a date; nothing: at today.
    TERVAN_EIGENSCHAFT(std::optional<DateTime>, DisplayDate)
    TERVAN_EIGENSCHAFT(std::optional<DateTime>, DisplayDateStart)
    TERVAN_EIGENSCHAFT(std::optional<DateTime>, DisplayDateEnd)
    TERVAN_EIGENSCHAFT(std::optional<DayOfWeek>, FirstDayOfWeek)
    TERVAN_EIGENSCHAFT(bool, IsTodayHighlighted)
    CalendarBlackoutDatesCollection& BlackoutDates() const { return *sperren_; }
    using Sperre = std::function<bool(DateTime)>;
    void SetIstGesperrt(Sperre gesperrt);
    bool IstTagGesperrt(DateTime tag) const;

    /// As it stands in the field.
    TERVAN_EIGENSCHAFT(std::u16string, Text)
    TERVAN_EIGENSCHAFT(DatePickerFormat, SelectedDateFormat)
    TERVAN_EIGENSCHAFT(std::u16string, CustomDateFormat)
    TERVAN_EIGENSCHAFT(std::u16string, PlaceholderText)
    /// The own one, or a common text.
    TERVAN_LESBARE_EIGENSCHAFT(std::u16string, PlatzhalterAnzeige)
    /// Takes what was typed, as Enter does.
    void Uebernimm();
    Ereignis<const DatePickerDateValidationErrorEventArgs&> DateValidationError;

    Ereignis<DatePicker&> CalendarOpened, CalendarClosed;

    /// For templates: the calendar on the given surface.
    static Ref<Popup> Klappe(VorlagenKontext& kontext, const Ref<Border>& flaeche);

protected:
    void Aufbau() override;
    void OnApplyTemplate() override;
    UIElement* Feld() const override;
    std::u16string Knopfname() const override;
    void FormatGeaendert() override;
    void Beschrifte() override;
    void BereiteKlappe() override;
    void Aufgeklappt() override;
    void Zugeklappt() override { CalendarClosed(*this); }
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    std::optional<DateTime> BegrenzeWahl(std::optional<DateTime> tag) const;
    std::optional<DateTime> BegrenzeAnzeige(std::optional<DateTime> tag) const;
    std::optional<DateTime> BegrenzeStart(std::optional<DateTime> tag) const;
    std::optional<DateTime> BegrenzeEnde(std::optional<DateTime> tag) const;
    void GrenzeGeaendert();
    void WahlGeaendert(std::optional<DateTime> alt, std::optional<DateTime> neu);
    void TextGesetzt();
    void SperrenGeaendert();
    void TagBestaetigt(DateTime tag);

    TextBox* Textfeld() const;
    std::u16string_view Muster() const;
    void ZeigeDatum();
    void Schreibe(std::u16string_view text);
    bool IstNeu() const;
    void Beanstande(const std::u16string& meldung, std::exception_ptr fehler);
    void LoescheFehler();

    void BeiTaste(Eingabe::KeyEventArgs& e);
    void FeldGeaendert(RoutedEventArgs& e);
    void OhneFokus(RoutedEventArgs& e);

    const Ref<CalendarBlackoutDatesCollection> sperren_ = Neu<CalendarBlackoutDatesCollection>();
    Sperre gesperrt_;
    Ref<Calendar> kalender_;          // that drops down
    std::u16string letzter_;          // the text that was last shown or taken
    bool schreibt_ = false;           // the picker itself writes the text
    int tiefe_ = 0;                   // of what is taken while something is
    std::optional<Ref<Objekt>> tipp_; // that an error has displaced
};

} // namespace Tervan::UI::Controls
