/*
 * Keeps one time of day in step between three places: the property SelectedTime, the typed
 * Segmentfeld of the template and the drums in the popup. The property leads. ZeigeWert writes it
 * into the field, Getippt brings typed values back, and Uebernommen takes what was chosen on the
 * drums. While schreibt_ is set, one side is already writing, and the other direction stays quiet
 * so that the two don't chase each other. A change of clock, minute step or seconds goes through
 * FormatGeaendert, which sets up the field anew and, if they are open, the drums.
 */
#include "ui/controls/zeitfelder/TimePicker.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Ortszeit.h"
#include "ui/controls/datum/Datumsleser.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/controls/zeitfelder/KlappfeldAutomationPeer.h"
#include "ui/controls/zeitfelder/Segmentfeld.h"
#include "ui/controls/zeitfelder/Zeitklappe.h"
#include "ui/core/Anwendung.h"
#include "ui/text/Standardtexte.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/VorlagenKontext.h"

namespace Tervan::UI::Automation::Peers {

class TimePickerAutomationPeer final : public KlappfeldAutomationPeer<Controls::TimePicker> {
    TERVAN_KLASSE(TimePickerAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    explicit TimePickerAutomationPeer(Controls::TimePicker& feld) : KlappfeldAutomationPeer(feld) {}
    std::u16string GetName() const override {
        const std::u16string name = KlappfeldAutomationPeer::GetName(),
                             &platzhalter = Element().PlaceholderText();
        // The first that isn't empty wins: the name set for the control, then the placeholder,
        // then the standard text.
        return !name.empty()          ? name
               : !platzhalter.empty() ? platzhalter
                                      : Controls::Standardtexte::Text(Controls::Standardtext::ZeitWaehlen);
    }
    std::u16string ValueText() const override { return Element().Text(); }
    void SetValueText(std::u16string_view text) override {
        // An empty text is accepted here and takes the time away; one that can't be read throws
        // and leaves the time as it was.
        if (!Aktives(u"Wert setzen").LiesText(text))
            throw ArgumentException(Controls::Standardtexte::Text(Controls::Standardtext::ZeitUnlesbar),
                                    u"value");
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

namespace {

// The field holds a DateTime, so a bare time needs some day to sit on. Getippt reads back the time
// of day alone, so this date doesn't reach SelectedTime.
constexpr DateTime grundtag(2000, 1, 1); // on which the field shows the time

bool Gilt(std::optional<TimeSpan> zeit) {
    // Null stands for no time and is valid. Midnight is 0; a full 24 hours is already outside.
    return !zeit || (zeit->count() >= 0 && zeit->count() < DateTime::TicksAmTag);
}
bool GiltUhr(const std::u16string& uhr) {
    // Empty is valid too and means the clock of the culture.
    return uhr.empty() || uhr == u"12HourClock" || uhr == u"24HourClock";
}

} // namespace

// SetSelectedTime throws for a bad time, but a value set on the property directly doesn't pass
// through it. Here such a value is dropped and the present one stays: 25 hours on top of 08:00
// leaves 08:00.
TERVAN_DEFINIERE(
    TimePicker, SelectedTimeProperty, .Changed = &TimePicker::ZeitGeaendert,
    .Coerce = [](TimePicker& feld, std::optional<TimeSpan> zeit) {
        return Gilt(zeit) ? zeit : feld.SelectedTime();
    });
TERVAN_DEFINIERE(
    TimePicker, ClockIdentifierProperty, .Changed = &TimePicker::FormatGeaendert,
    .Coerce = [](TimePicker& feld, const std::u16string& uhr) {
        // Falls back on the raw property, not on ClockIdentifier(): that would put the culture's
        // clock in place of an empty value and so fix it for good.
        return GiltUhr(uhr) ? uhr : std::u16string(feld.GetValue(ClockIdentifierProperty));
    });
TERVAN_DEFINIERE(
    TimePicker, MinuteIncrementProperty, .DefaultValue = 1, .Changed = &TimePicker::FormatGeaendert,
    .Coerce = [](TimePicker& feld, int32_t schritt) {
        return schritt >= 1 && schritt <= 59 ? schritt : feld.MinuteIncrement();
    });
TERVAN_DEFINIERE(TimePicker, UseSecondsProperty, .Changed = &TimePicker::FormatGeaendert);
TERVAN_DEFINIERE(TimePicker, PlaceholderTextProperty);
TERVAN_DEFINIERE(TimePicker, SegmentFokusPropertyKey);

void TimePicker::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    GotFocusEvent.RegisterClassHandler(Klasse(), &TimePicker::BeimFokus, true);
    LostFocusEvent.RegisterClassHandler(Klasse(), &TimePicker::BeimFokus, true);
}

Ref<Automation::Peers::AutomationPeer> TimePicker::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::TimePickerAutomationPeer>(*this);
}

void TimePicker::SetSelectedTime(std::optional<TimeSpan> zeit) {
    if (!Gilt(zeit))
        throw ArgumentOutOfRangeException(u"value", u"Die Zeit muss zwischen 0 und unter 24 Stunden liegen.");
    SetValue(SelectedTimeProperty, zeit);
}

void TimePicker::SetClockIdentifier(std::u16string_view uhr) {
    if (!GiltUhr(std::u16string(uhr)))
        throw ArgumentException(u"Erlaubt sind „12HourClock“ und „24HourClock“.", u"value");
    SetValue(ClockIdentifierProperty, std::u16string(uhr));
}

void TimePicker::SetMinuteIncrement(int32_t schritt) {
    if (schritt < 1 || schritt > 59)
        throw ArgumentOutOfRangeException(u"value", u"Der Minutenschritt liegt zwischen 1 und 59.");
    SetValue(MinuteIncrementProperty, schritt);
}

std::u16string TimePicker::ClockIdentifier() const {
    const std::u16string& eigene = GetValue(ClockIdentifierProperty);
    // Worked out at each call while the property is empty, so it follows the format in force.
    return !eigene.empty() ? eigene : GeltendesFormat()->ZwoelfStunden() ? u"12HourClock" : u"24HourClock";
}

/// Where a language has no words for the halves of the day, they are English.
Ref<Kalenderformat> TimePicker::Segmentformat() const {
    auto format = GeltendesFormat();
    const bool fehlen = (*format)->Vormittag.empty() || (*format)->Nachmittag.empty();
    // Only the 12-hour pattern shows the halves of the day; with 24 hours, missing words don't
    // matter and the format stays.
    return IstZwoelf() && fehlen ? Kalenderformat::Fuer(u"en-CH") : format;
}

std::u16string TimePicker::Muster() const {
    // Gives "h:mm:ss tt" for 12 hours with seconds and "HH:mm" for 24 hours without.
    return std::u16string(IstZwoelf() ? u"h:mm" : u"HH:mm") + (UseSeconds() ? u":ss" : u"") +
           (IstZwoelf() ? u" tt" : u"");
}

UIElement* TimePicker::Feld() const { return segmente_.get(); }
std::u16string TimePicker::Knopfname() const { return Standardtexte::Text(Standardtext::ZeitWaehlen); }

void TimePicker::OnApplyTemplate() {
    // A template can be applied again. The field of the earlier one must be let go first, or it
    // would go on reporting into this picker.
    if (segmente_)
        segmente_->WertGeaendert -= {this, &TimePicker::Getippt};
    segmente_ = GetTemplateChild<Segmentfeld>(u"PART_Segmente", true);
    if (segmente_)
        segmente_->WertGeaendert += {this, &TimePicker::Getippt};
    ZeigeWert();
    Datumsfeld::OnApplyTemplate();
}

// The time ----------------------------------------------------------------------------------------

void TimePicker::ZeigeWert() {
    if (!segmente_)
        return;
    // Whatever the field raises while it is being filled is ignored by Getippt. The earlier value
    // is put back, not simply false, because this can run while Getippt itself has the flag set.
    const bool vorher = std::exchange(schreibt_, true);
    Endlich(
        [&] {
            segmente_->SetKalenderformat(Segmentformat());
            segmente_->SetMuster(Muster());
            // Without a time the field gets midnight underneath, and the next line has it shown as
            // empty.
            segmente_->SetWert(*grundtag.Plus(SelectedTime().value_or(TimeSpan())));
            segmente_->SetIstLeer(!SelectedTime());
        },
        [&] { schreibt_ = vorher; });
}

void TimePicker::FormatGeaendert() {
    ZeigeWert();
    // Closed drums need nothing here, since Aufgeklappt sets them up before they open.
    if (IsDropDownOpen())
        StelleKlappe();
}

void TimePicker::ZeitGeaendert(std::optional<TimeSpan> alt, std::optional<TimeSpan> neu) {
    // With the flag set the time comes from the field itself; writing it back would disturb typing
    // that isn't finished. Otherwise the field is brought up to date before the event, so handlers
    // that read Text() get the new time.
    if (!schreibt_)
        ZeigeWert();
    Sammler fehler;
    SignalArgs::RufeAlle(fehler, SelectedTimeChanged, {alt, neu});
    SignalArgs::Wirf(fehler);
}

void TimePicker::Getippt(Segmentfeld& feld) {
    // Drops what ZeigeWert causes, reports of a field no longer in use, and a field that has no
    // value yet.
    if (schreibt_ || &feld != segmente_.get() || feld.IstLeer())
        return;
    const TimeSpan zeit = feld.Wert().Uhrzeit();
    schreibt_ = true; // the field goes on with what is typed into it
    Endlich([&] { SetSelectedTime(zeit); }, [&] { schreibt_ = false; });
    // A handler of SelectedTimeChanged may have set another time meanwhile, and ZeitGeaendert left
    // the field alone. If 14:37 was typed and a handler made it 14:30, the field is corrected
    // here.
    if (SelectedTime() != zeit)
        ZeigeWert();
}

std::u16string TimePicker::Text() const {
    // The field's own text comes first, as it may hold typing in progress. Without a template the
    // same format and pattern are used, so both ways read alike.
    if (segmente_)
        return segmente_->Text();
    const auto zeit = SelectedTime();
    return zeit ? Segmentformat()->Formatiere(*grundtag.Plus(*zeit), Muster()) : u"";
}

bool TimePicker::LiesText(std::u16string_view text) {
    TimeSpan zeit;
    // A text that can't be read leaves SelectedTime untouched.
    if (!IstLeer(text) && !Datumsleser::LiesZeit(text, *Segmentformat(), zeit))
        return false;
    SetSelectedTime(IstLeer(text) ? std::nullopt : std::optional(zeit));
    return true;
}

// The drums ---------------------------------------------------------------------------------------

Ref<Popup> TimePicker::Klappe(VorlagenKontext& kontext, const Ref<Border>& flaeche) {
    auto* feld = Als<TimePicker>(&kontext.Ziel());
    if (!feld)
        throw InvalidOperationException(u"Die Klappe baut sich nur in der Vorlage eines TimePicker.");
    // The drums belong to the picker for which the template is being built. They are kept there
    // because StelleKlappe and Aufgeklappt work on them later.
    feld->klappe_ = Neu<Zeitklappe>(false);
    feld->klappe_->Uebernommen += {feld, &TimePicker::Uebernommen};
    feld->klappe_->Abgebrochen += {feld, &TimePicker::Abgebrochen};
    return Datumsfeld::Klappe(kontext, flaeche, feld->klappe_);
}

void TimePicker::StelleKlappe() {
    // The same format as in the field, so that both use the same words for the halves of the day,
    // including the English ones.
    const auto format = Segmentformat();
    if (klappe_)
        klappe_->Stelle({.Zwoelf = IstZwoelf(),
                         .Sekunden = UseSeconds(),
                         .Schritt = MinuteIncrement(),
                         .Vormittag = (*format)->Vormittag,
                         .Nachmittag = (*format)->Nachmittag});
}

void TimePicker::Aufgeklappt() {
    // Clock, seconds and step must be in place before the drums are opened on a time. Without a
    // selected time they start at the present one, which isn't selected until it is accepted.
    StelleKlappe();
    if (klappe_)
        klappe_->Oeffne({}, SelectedTime().value_or(Ortszeit::Jetzt().Uhrzeit()));
}

void TimePicker::Uebernommen(std::optional<DateTime>, TimeSpan zeit) {
    // Closed first, so that handlers of SelectedTimeChanged find the popup shut. The day that
    // comes along has no meaning here.
    SetIsDropDownOpen(false);
    SetSelectedTime(zeit);
}

void TimePicker::BeimFokus(RoutedEventArgs& e) {
    // Focus events from other parts of the picker, such as its button, don't touch SegmentFokus.
    if (e.Source && e.Source == segmente_.get())
        SetSegmentFokus(segmente_->IsFocused());
}

} // namespace Tervan::UI::Controls
