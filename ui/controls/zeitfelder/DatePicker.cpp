/*
 * Turns typed text or a calendar click into a day and keeps text field, calendar and error marks
 * in step with it. Typing flows from the text box into Text and waits there; Enter, loss of focus
 * or opening the drop-down hands it to Uebernimm, which reads and checks it. A good day goes on to
 * SetSelectedDate, whose change callback refreshes bounds, text and calendar before it raises the
 * event; a bad text goes to Beanstande and the selected day stays. schreibt_ keeps the picker's
 * own writes from counting as input, and letzter_ tells pending text from text already dealt with.
 */
#include "ui/controls/zeitfelder/DatePicker.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Ortszeit.h"
#include "ui/controls/datum/Datumsleser.h"
#include "ui/controls/kalender/Calendar.h"
#include "ui/controls/kalender/Kalenderregeln.h"
#include "ui/controls/listen/Selector.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/controls/ueberlagerung/ToolTip.h"
#include "ui/controls/zeitfelder/KlappfeldAutomationPeer.h"
#include "ui/core/daten/Validation.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/text/Standardtexte.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/VorlagenKontext.h"

namespace Tervan::UI::Automation::Peers {

class DatePickerAutomationPeer final : public KlappfeldAutomationPeer<Controls::DatePicker> {
    TERVAN_KLASSE(DatePickerAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    explicit DatePickerAutomationPeer(Controls::DatePicker& feld) : KlappfeldAutomationPeer(feld) {}
    std::u16string GetName() const override {
        const std::u16string name = KlappfeldAutomationPeer::GetName();
        return name.empty() ? Element().PlatzhalterAnzeige() : name;
    }
    std::u16string GetHelpText() const override {
        // An error message takes the place of the usual help text for as long as it stands.
        const std::u16string fehler = Element().GetValue(Bindung::Validation::FehlerProperty);
        return fehler.empty() ? KlappfeldAutomationPeer::GetHelpText() : fehler;
    }
    std::u16string ValueText() const override { return Element().Text(); }
    // Goes through the Text property and so through TextGesetzt: a text that can't be read stays
    // in the field with an error mark, just as a typed one does.
    void SetValueText(std::u16string_view text) override {
        Aktives(u"Wert setzen").SetText(std::u16string(text)); // which takes it
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Bindung::Validation;

TERVAN_DEFINIERE(DatePicker, SelectedDateProperty, .Changed = &DatePicker::WahlGeaendert,
                 .Coerce = &DatePicker::BegrenzeWahl);
const RoutedEvent<SelectionChangedEventArgs> DatePicker::SelectedDateChangedEvent{
    Klasse(), u"SelectedDateChanged", RoutingStrategy::Bubble};
TERVAN_DEFINIERE(DatePicker, DisplayDateProperty, .Coerce = &DatePicker::BegrenzeAnzeige);
TERVAN_DEFINIERE(DatePicker, DisplayDateStartProperty, .Changed = &DatePicker::GrenzeGeaendert,
                 .Coerce = &DatePicker::BegrenzeStart);
TERVAN_DEFINIERE(DatePicker, DisplayDateEndProperty, .Changed = &DatePicker::GrenzeGeaendert,
                 .Coerce = &DatePicker::BegrenzeEnde);
TERVAN_DEFINIERE(
    DatePicker, FirstDayOfWeekProperty,
    .Validate = [](std::optional<DayOfWeek> tag) { return !tag || *tag <= DayOfWeek::Saturday; });
TERVAN_DEFINIERE(DatePicker, IsTodayHighlightedProperty, .DefaultValue = true);
TERVAN_DEFINIERE(DatePicker, TextProperty, .Changed = &DatePicker::TextGesetzt);
TERVAN_DEFINIERE(
    DatePicker, SelectedDateFormatProperty, .DefaultValue = DatePickerFormat::Short,
    .Changed = &DatePicker::FormatGeaendert,
    .Validate = [](DatePickerFormat format) { return format <= DatePickerFormat::Custom; });
TERVAN_DEFINIERE(DatePicker, CustomDateFormatProperty, .Changed = &DatePicker::FormatGeaendert);
TERVAN_DEFINIERE(DatePicker, PlaceholderTextProperty, .Changed = &DatePicker::Beschrifte);
TERVAN_DEFINIERE(DatePicker, PlatzhalterAnzeigePropertyKey);

void DatePicker::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    PreviewKeyDownEvent.RegisterClassHandler(Klasse(), &DatePicker::BeiTaste);
    TextBoxBase::TextChangedEvent.RegisterClassHandler(Klasse(), &DatePicker::FeldGeaendert, true);
    LostFocusEvent.RegisterClassHandler(Klasse(), &DatePicker::OhneFokus, true);
}

void DatePicker::Aufbau() {
    Datumsfeld::Aufbau();
    sperren_->Geaendert += {this, &DatePicker::SperrenGeaendert};
    Beschrifte();
}

Ref<Automation::Peers::AutomationPeer> DatePicker::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::DatePickerAutomationPeer>(*this);
}

TextBox* DatePicker::Textfeld() const { return GetTemplateChild<TextBox>(u"PART_Text"); }
UIElement* DatePicker::Feld() const { return Textfeld(); }
std::u16string DatePicker::Knopfname() const { return Standardtexte::Text(Standardtext::KalenderOeffnen); }

void DatePicker::Beschrifte() {
    Datumsfeld::Beschrifte();
    const std::u16string eigener = PlaceholderText();
    SetPlatzhalterAnzeige(eigener.empty() ? Standardtexte::Text(Standardtext::DatumWaehlen) : eigener);
}

void DatePicker::OnApplyTemplate() {
    GetTemplateChild<TextBox>(u"PART_Text", true);
    const std::u16string letzter = letzter_;
    Schreibe(Text());
    letzter_ = letzter; // what is being typed isn't taken yet
    // The error may be older than this template, so the new text box has to be given the mark that
    // the picker already carries.
    if (auto* feld = Textfeld(); feld && GetValue(Validation::HasErrorProperty))
        Validation::Setze(*feld, GetValue(Validation::FehlerProperty));
    Datumsfeld::OnApplyTemplate();
}

// Which days there are ----------------------------------------------------------------------------

std::optional<DateTime> DatePicker::BegrenzeWahl(std::optional<DateTime> tag) const {
    // Cuts off the time of day, so 5.3.2024 14:30 becomes 5.3.2024. For a day in sperren_ the
    // present selection is kept. Neither the bounds nor the predicate gesperrt_ are asked here;
    // Uebernimm checks both for typed text.
    return !tag ? tag : sperren_->Contains(*tag) ? SelectedDate() : std::optional(tag->Datum());
}
std::optional<DateTime> DatePicker::BegrenzeAnzeige(std::optional<DateTime> tag) const {
    return tag ? std::optional(Kalenderregeln::BegrenzeAnzeige(*tag, DisplayDateStart(), DisplayDateEnd()))
               : tag;
}
std::optional<DateTime> DatePicker::BegrenzeStart(std::optional<DateTime> tag) const {
    return Kalenderregeln::BegrenzeStart(tag, SelectedDate());
}
std::optional<DateTime> DatePicker::BegrenzeEnde(std::optional<DateTime> tag) const {
    return Kalenderregeln::BegrenzeEnde(tag, DisplayDateStart(), SelectedDate());
}

void DatePicker::GrenzeGeaendert() {
    // The order matters: the end is limited by the start, and the display day by both. Start and
    // end also depend on the selected day, which is why WahlGeaendert calls this too.
    CoerceValue(DisplayDateStartProperty);
    CoerceValue(DisplayDateEndProperty);
    CoerceValue(DisplayDateProperty);
}

void DatePicker::SetIstGesperrt(Sperre gesperrt) {
    PruefeZugriff();
    gesperrt_ = std::move(gesperrt);
    SperrenGeaendert();
}

bool DatePicker::IstTagGesperrt(DateTime tag) const {
    // Joins the two sources of blocked days, the collection and the predicate. Without a predicate
    // the collection alone decides.
    return sperren_->Contains(tag) ||
           (gesperrt_ && Anwendung::Versuche([&] { return gesperrt_(tag); }, false));
}

void DatePicker::SperrenGeaendert() {
    // Hands the calendar one function for both sources, and hands it over again whenever either is
    // replaced or changed. It holds the picker weakly, so that the calendar doesn't keep its owner
    // alive; once the picker is gone, no day counts as blocked.
    if (kalender_)
        kalender_->SetIstGesperrt([ich = Schwach<DatePicker>(this)](DateTime tag) {
            const auto feld = ich.Hole();
            return feld && feld->IstTagGesperrt(tag);
        });
}

// The text ----------------------------------------------------------------------------------------

std::u16string_view DatePicker::Muster() const {
    return SelectedDateFormat() == DatePickerFormat::Custom ? std::u16string_view(CustomDateFormat())
                                                            : std::u16string_view();
}

void DatePicker::Schreibe(std::u16string_view text) {
    // A copy, because the view may point into a string that the writes below replace.
    const std::u16string neu(text);
    // The earlier value is put back instead of false, so that a nested call doesn't lift the guard
    // of the outer one. Under the guard TextGesetzt and FeldGeaendert both return at once; without
    // it each write would be taken as new input.
    const bool vorher = std::exchange(schreibt_, true);
    Endlich(
        [&] {
            letzter_ = neu;
            SetText(neu);
            if (auto* feld = Textfeld())
                feld->ZeigeText(neu);
        },
        [&] { schreibt_ = vorher; });
}

void DatePicker::ZeigeDatum() {
    const auto tag = SelectedDate();
    if (!tag)
        return Schreibe(u"");
    const auto format = GeltendesFormat();
    const std::u16string_view eigenes = Muster();
    // Custom with an empty pattern falls back to the short date, since Muster is then as empty as
    // it is for Short.
    Schreibe(format->Formatiere(*tag,
                                SelectedDateFormat() == DatePickerFormat::Long ? (*format)->LangesDatum
                                : eigenes.empty()                              ? (*format)->KurzesDatum
                                                                               : eigenes,
                                true));
}

void DatePicker::FormatGeaendert() {
    // Text that is pending or marked as wrong belongs to the user; writing the selected date over
    // it would lose it. The new format then shows with the next date that is taken.
    if (!GetValue(Validation::HasErrorProperty) && !IstNeu())
        ZeigeDatum();
}

void DatePicker::TextGesetzt() {
    if (schreibt_)
        return;
    // Text set from outside is shown first and read afterwards, so that it stands in the field
    // even if it is turned down.
    const std::u16string text = Text();
    Schreibe(text);
    Uebernimm();
}

bool DatePicker::IstNeu() const { return Text() != letzter_; }

void DatePicker::Uebernimm() {
    PruefeZugriff();
    // Handlers of the events raised below may set Text again and so come back here. Eight calls
    // can nest, with tiefe_ running from 0 to 7 on entry; the ninth returns without doing
    // anything, which ends an endless exchange.
    if (tiefe_ == 8)
        return;
    tiefe_++;
    Endlich(
        [&] {
            // Marked as dealt with before it is read. A rejected text is therefore no longer new,
            // and losing the focus doesn't report it a second time; BeiTaste asks for the error as
            // well, so Enter still tries again.
            const std::u16string text = letzter_ = Text();
            if (IstLeer(text))
                return SetSelectedDate(std::nullopt);
            DateTime tag;
            const auto gelesen =
                Datumsleser::LiesDatum(text, *GeltendesFormat(), Muster(), Ortszeit::Heute(), tag);
            if (!gelesen) {
                // The quoted input is kept to 40 characters: 40 stand as they are, while 41 or
                // more get an ellipsis.
                const bool lang = text.size() > 40;
                return Beanstande(gelesen.Text(), std::make_exception_ptr(FormatException(Verbinde(
                                                      u"„", Kuerze(text, 40), lang ? u"…" : u"",
                                                      u"“ ist kein Datum (Stelle ", gelesen.Stelle, u")."))));
            }
            // A missing bound is replaced by the day itself, which is neither below nor above
            // itself. With no start and an end of 31.12.2024, 5.1.2025 fails the second comparison
            // only. The check has to come before SetSelectedDate, which doesn't look at the
            // bounds.
            const bool ausserhalb =
                tag < DisplayDateStart().value_or(tag) || tag > DisplayDateEnd().value_or(tag);
            if (ausserhalb || IstTagGesperrt(tag))
                return Beanstande(
                    Standardtexte::Text(ausserhalb ? Standardtext::DatumAusserhalb
                                                   : Standardtext::DatumGesperrt),
                    std::make_exception_ptr(ArgumentOutOfRangeException(
                        u"text", ausserhalb ? u"Das Datum liegt ausserhalb des erlaubten Bereichs."
                                            : u"Das Datum ist gesperrt.")));
            SetSelectedDate(tag);
        },
        [&] { tiefe_--; });
}

void DatePicker::Beanstande(const std::u16string& meldung, std::exception_ptr fehler) {
    // Saved for the first error only; at a second one the tooltip is already the first message.
    // The outer optional tells "nothing displaced" from a displaced tooltip that was itself null.
    if (!tipp_)
        tipp_.emplace(ToolTipService::GetToolTip(*this));
    ToolTipService::SetToolTip(*this, meldung);
    Validation::Setze(*this, meldung);
    if (auto* feld = Textfeld())
        Validation::Setze(*feld, meldung);
    Sammler weitere;
    // Raised after the marks are set, so handlers find the picker in its error state. SelectedDate
    // still holds the last good day.
    SignalArgs::RufeAlle(weitere, DateValidationError, {std::move(fehler), letzter_});
    SignalArgs::Wirf(weitere);
}

void DatePicker::LoescheFehler() {
    // Without a displaced tooltip there is nothing to restore, and one set by the application
    // stays untouched.
    if (tipp_)
        ToolTipService::SetToolTip(*this, *std::exchange(tipp_, std::nullopt));
    Validation::Setze(*this, std::nullopt);
    if (auto* feld = Textfeld())
        Validation::Setze(*feld, std::nullopt);
}

// The date ----------------------------------------------------------------------------------------

void DatePicker::SetSelectedDate(std::optional<DateTime> tag) {
    // BegrenzeWahl would quietly keep the old day, so a caller learns of the refusal only through
    // this check. Days blocked by the predicate alone pass.
    if (tag && sperren_->Contains(*tag))
        throw ArgumentOutOfRangeException(u"value", u"Der Tag ist gesperrt.");
    const auto vorher = SelectedDate();
    SetValue(SelectedDateProperty, tag);
    // An unchanged date doesn't reach WahlGeaendert, yet text and marks may need tidying. Example:
    // nothing is selected, "abc" was rejected and is then erased; the date goes from null to null,
    // and the mark is removed here.
    if (SelectedDate() == vorher) {
        LoescheFehler();
        ZeigeDatum();
    }
}

void DatePicker::WahlGeaendert(std::optional<DateTime> alt, std::optional<DateTime> neu) {
    // Bounds, marks, text and calendar are brought up to date before the event, so that its
    // handlers see the new state throughout.
    GrenzeGeaendert();
    LoescheFehler();
    ZeigeDatum();
    // A closed calendar can wait, as Aufgeklappt gives it the date on opening. If the date was
    // cleared, the calendar turns to DisplayDate, or stays where it is if that is null too.
    if (IsDropDownOpen() && kalender_) {
        kalender_->SetSelectedDate(neu);
        if (const auto tag = neu ? neu : DisplayDate())
            kalender_->SetDisplayDate(*tag);
    }
    SelectionChangedEventArgs::Elemente dazu, weg;
    if (neu)
        dazu.push_back(Verpacke(*neu));
    if (alt)
        weg.push_back(Verpacke(*alt));
    SelectionChangedEventArgs e(SelectedDateChangedEvent, dazu, weg);
    RaiseEvent(e);
}

// The calendar ------------------------------------------------------------------------------------

Ref<Popup> DatePicker::Klappe(VorlagenKontext& kontext, const Ref<Border>& flaeche) {
    auto* feld = Als<DatePicker>(&kontext.Ziel());
    if (!feld)
        throw InvalidOperationException(u"Die Klappe baut sich nur in der Vorlage eines DatePicker.");
    // A new template builds a new calendar; the old one must no longer be able to set the date.
    if (feld->kalender_)
        feld->kalender_->TagBestaetigt -= {feld, &DatePicker::TagBestaetigt};
    auto kalender = feld->kalender_ = Neu<Calendar>();
    kalender->SetBackground(nullptr);
    kalender->TagBestaetigt += {feld, &DatePicker::TagBestaetigt};
    kontext.Binde(*kalender, Calendar::DisplayDateStartProperty, DisplayDateStartProperty);
    kontext.Binde(*kalender, Calendar::DisplayDateEndProperty, DisplayDateEndProperty);
    kontext.Binde(*kalender, Calendar::FirstDayOfWeekProperty, FirstDayOfWeekProperty);
    kontext.Binde(*kalender, Calendar::IsTodayHighlightedProperty, IsTodayHighlightedProperty);
    kontext.Binde(*kalender, Calendar::KalenderformatProperty, KalenderformatProperty);
    // Blocked days aren't among the bound properties and are passed on by hand. This needs
    // kalender_ to be set already.
    feld->SperrenGeaendert();
    return Datumsfeld::Klappe(kontext, flaeche, Rollend(kalender));
}

void DatePicker::BereiteKlappe() {
    // Takes pending text now, so that the calendar starts from what was typed and not from the
    // date before it.
    if (IsDropDownOpen() && IstNeu())
        Uebernimm();
}

void DatePicker::Aufgeklappt() {
    if (kalender_) {
        Anwendung::Versuche([&] { kalender_->SetSelectedDate(SelectedDate()); });
        // The focus goes to the selected day, else to DisplayDate, else to today.
        kalender_->FokussiereTag(SelectedDate().value_or(DisplayDate().value_or(Ortszeit::Heute())));
    }
    CalendarOpened(*this);
}

void DatePicker::TagBestaetigt(DateTime tag) {
    // A click on a blocked day leaves the drop-down open. The check also keeps SetSelectedDate
    // from throwing.
    if (IstTagGesperrt(tag))
        return;
    SetSelectedDate(tag);
    SetIsDropDownOpen(false);
}

// Input -------------------------------------------------------------------------------------------

void DatePicker::BeiTaste(Eingabe::KeyEventArgs& e) {
    // The null check on Source matters when the template has no text box: two null pointers would
    // compare equal.
    if (e.Key == Eingabe::Key::Enter && e.Modifikatoren == Eingabe::ModifierKeys::None && e.Source &&
        e.Source == Textfeld() && (IstNeu() || GetValue(Validation::HasErrorProperty))) {
        Uebernimm();
        e.Handled = GetValue(Validation::HasErrorProperty); // no default button goes on with the old date
    }
}

void DatePicker::FeldGeaendert(RoutedEventArgs& e) {
    auto* feld = Textfeld();
    if (schreibt_ || !feld || e.Source != feld)
        return;
    // Keeps TextGesetzt from reading a half-typed date such as "1" on the way to "12.3.2024".
    // letzter_ stays as it was, which is what makes the text count as new.
    schreibt_ = true;
    Endlich([&] { SetText(feld->Text()); }, [&] { schreibt_ = false; });
}

void DatePicker::OhneFokus(RoutedEventArgs& e) {
    if (e.Source && e.Source == Textfeld() && IstNeu())
        Uebernimm();
}

} // namespace Tervan::UI::Controls
