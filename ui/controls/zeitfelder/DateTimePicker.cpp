/*
 * Keeps one DateTime in step with a segment field, an optional check box and a drop-down with
 * calendar and drums. Typing arrives in Getippt, a choice from the drop-down in Uebernommen and
 * text from automation in LiesText; all three set Value, which is coerced into the bounds and then
 * announced through ValueChanged. ZeigeWert carries format, bounds and value back to the segments,
 * with schreibt_ set so that this isn't mistaken for typing. The parts exist only once a template
 * is applied, so most methods check for them first.
 */
#include "ui/controls/zeitfelder/DateTimePicker.h"

#include "basis/zahlen/Ortszeit.h"
#include "ui/controls/datum/Datumsleser.h"
#include "ui/controls/kalender/Calendar.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/ueberlagerung/Popup.h"
#include "ui/controls/zeitfelder/KlappfeldAutomationPeer.h"
#include "ui/controls/zeitfelder/Segmentfeld.h"
#include "ui/controls/zeitfelder/Zeitklappe.h"
#include "ui/core/Anwendung.h"
#include "ui/text/Standardtexte.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/VorlagenKontext.h"

namespace Tervan::UI::Automation::Peers {

class DateTimePickerAutomationPeer final : public KlappfeldAutomationPeer<Controls::DateTimePicker> {
    TERVAN_KLASSE(DateTimePickerAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    explicit DateTimePickerAutomationPeer(Controls::DateTimePicker& feld) : KlappfeldAutomationPeer(feld) {}
    // With ShowUpDown nothing can drop down, as BereiteKlappe closes it again, so the pattern
    // isn't offered.
    Objekt* GetPattern(PatternInterface muster) override {
        return muster == PatternInterface::ExpandCollapse && Element().ShowUpDown()
                   ? nullptr
                   : KlappfeldAutomationPeer::GetPattern(muster);
    }
    std::u16string ValueText() const override { return Element().Text(); }
    void SetValueText(std::u16string_view text) override {
        // A text that can't be read leaves Value as it was and is reported to the caller by the
        // exception; no error mark is set.
        if (!Aktives(u"Wert setzen").LiesText(text))
            throw ArgumentException(Controls::Standardtexte::Text(Controls::Standardtext::DatumUnlesbar),
                                    u"value");
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(DateTimePicker, ValueProperty, .Changed = &DateTimePicker::WertGeaendert,
                 .Coerce = &DateTimePicker::BegrenzeWert);
TERVAN_DEFINIERE(DateTimePicker, MinDateProperty, .Changed = &DateTimePicker::GrenzeGeaendert);
TERVAN_DEFINIERE(DateTimePicker, MaxDateProperty, .DefaultValue = DateTime::Max(),
                 .Changed = &DateTimePicker::GrenzeGeaendert);
TERVAN_DEFINIERE(DateTimePicker, MusterProperty, .Changed = &DateTimePicker::FormatGeaendert);
TERVAN_DEFINIERE(DateTimePicker, ShowUpDownProperty);
TERVAN_DEFINIERE(DateTimePicker, ShowCheckBoxProperty, .Changed = &DateTimePicker::HakenGeaendert);
TERVAN_DEFINIERE(DateTimePicker, CheckedProperty, .DefaultValue = true,
                 .Changed = &DateTimePicker::HakenGeaendert);
TERVAN_DEFINIERE(DateTimePicker, SegmentFokusPropertyKey);

void DateTimePicker::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    ButtonBase::ClickEvent.RegisterClassHandler(Klasse(), &DateTimePicker::Geklickt);
    GotFocusEvent.RegisterClassHandler(Klasse(), &DateTimePicker::BeimFokus, true);
    LostFocusEvent.RegisterClassHandler(Klasse(), &DateTimePicker::BeimFokus, true);
}

void DateTimePicker::Aufbau() {
    Datumsfeld::Aufbau();
    const DateTime jetzt = Ortszeit::Jetzt();
    // Starts at the current full minute: 14:35:27.4 loses 27 seconds and then the remaining 0.4,
    // which gives 14:35:00. If the sum yields no value, the uncut time is used.
    SetValue(jetzt.Plus(std::chrono::seconds(-jetzt.Sekunde()) - jetzt.Uhrzeit() % std::chrono::seconds(1))
                 .value_or(jetzt));
}

Ref<Automation::Peers::AutomationPeer> DateTimePicker::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::DateTimePickerAutomationPeer>(*this);
}

UIElement* DateTimePicker::Feld() const { return segmente_.get(); }
std::u16string DateTimePicker::Knopfname() const {
    return Standardtexte::Text(Standardtext::KalenderOeffnen);
}

std::u16string DateTimePicker::GeltendesMuster() const {
    const std::u16string& eigenes = Muster();
    return eigenes.empty() ? (*GeltendesFormat())->KurzesDatum : eigenes;
}

void DateTimePicker::OnApplyTemplate() {
    // The old segment field may outlive its template and must not go on reporting. The new parts
    // are then filled by HakenGeaendert and ZeigeWert.
    if (segmente_)
        segmente_->WertGeaendert -= {this, &DateTimePicker::Getippt};
    segmente_ = GetTemplateChild<Segmentfeld>(u"PART_Segmente", true);
    if (segmente_)
        segmente_->WertGeaendert += {this, &DateTimePicker::Getippt};
    haken_ = GetTemplateChild<ToggleButton>(u"PART_Haken");
    HakenGeaendert();
    ZeigeWert();
    Datumsfeld::OnApplyTemplate();
}

// The value ---------------------------------------------------------------------------------------

DateTime DateTimePicker::BegrenzeWert(DateTime wert) const {
    // The upper bound is never below the lower one. With MinDate 10 May and MaxDate 1 May both
    // limits are 10 May, so MinDate wins while the two are crossed, for instance between two calls
    // that set them.
    return Begrenze(wert, MinDate(), std::max(MinDate(), MaxDate()));
}

void DateTimePicker::GrenzeGeaendert() {
    CoerceValue(ValueProperty);
    // Needed even if the value didn't move, because the segments hold bounds of their own.
    ZeigeWert();
}

void DateTimePicker::ZeigeWert() {
    if (!segmente_)
        return;
    const bool vorher = std::exchange(schreibt_, true);
    Endlich(
        [&] {
            segmente_->SetKalenderformat(Kalenderformat());
            segmente_->SetMuster(Muster());
            // The maximum is opened wide first, so that the new minimum never lies above the old
            // maximum. Going from 2020–2021 to 2023–2024, a minimum of 2023 would otherwise meet a
            // maximum of 2021. The value comes last, when format and bounds already fit it.
            segmente_->SetMaximum(DateTime::Max());
            segmente_->SetMinimum(MinDate());
            segmente_->SetMaximum(std::max(MinDate(), MaxDate()));
            segmente_->SetWert(Value());
        },
        [&] { schreibt_ = vorher; });
}

void DateTimePicker::FormatGeaendert() { ZeigeWert(); }

void DateTimePicker::WertGeaendert() {
    // While the user types, the segments are the source and aren't rewritten; the event is raised
    // either way.
    if (!schreibt_)
        ZeigeWert();
    Anwendung::Versuche([&] { ValueChanged(*this); });
}

void DateTimePicker::Getippt(Segmentfeld& feld) {
    // Ignores the echo of ZeigeWert and a field that belongs to an earlier template.
    if (schreibt_ || &feld != segmente_.get())
        return;
    schreibt_ = true; // the field goes on with what is typed into it
    Endlich([&] { SetValue(feld.Wert()); }, [&] { schreibt_ = false; });
    // Differs if the bounds or a ValueChanged handler changed the value meanwhile; WertGeaendert
    // skipped the display then, so it is made up for here. Otherwise the typed segments stay
    // untouched.
    if (Value() != feld.Wert())
        ZeigeWert();
}

void DateTimePicker::HakenGeaendert() {
    // Clearing the check box disables typing and closes the drop-down but leaves Value alone, so
    // callers have to look at Checked. Without ShowCheckBox the field stays open whatever Checked
    // says.
    if (segmente_)
        segmente_->SetIsEnabled(IstOffen());
    if (haken_)
        haken_->SetIsChecked(Checked());
    if (!IstOffen())
        SetIsDropDownOpen(false);
}

std::u16string DateTimePicker::Text() const {
    // Before a template is applied there are no segments, and the text is formatted straight from
    // Value.
    return segmente_ ? segmente_->Text() : GeltendesFormat()->Formatiere(Value(), GeltendesMuster());
}

bool DateTimePicker::LiesText(std::u16string_view text) {
    const auto wert = Datumsleser::LiesBeides(text, *GeltendesFormat(), Value());
    if (wert)
        SetValue(*wert);
    return wert.has_value();
}

// The drop-down -----------------------------------------------------------------------------------

Ref<Popup> DateTimePicker::Klappe(VorlagenKontext& kontext, const Ref<Border>& flaeche) {
    auto* feld = Als<DateTimePicker>(&kontext.Ziel());
    if (!feld)
        throw InvalidOperationException(u"Die Klappe baut sich nur in der Vorlage eines DateTimePicker.");
    auto klappe = feld->klappe_ = Neu<Zeitklappe>(true);
    klappe->Uebernommen += {feld, &DateTimePicker::Uebernommen};
    klappe->Abgebrochen += {feld, &DateTimePicker::Abgebrochen};
    // Just the calendar format is bound. The bounds are handed over at each opening, in
    // Aufgeklappt.
    kontext.Binde(*klappe->Kalender(), Calendar::KalenderformatProperty, KalenderformatProperty);
    return Datumsfeld::Klappe(kontext, flaeche, klappe);
}

void DateTimePicker::BereiteKlappe() {
    // Takes back an opening that isn't allowed, wherever it came from.
    if (!IstOffen() || ShowUpDown())
        SetIsDropDownOpen(false);
}

void DateTimePicker::Aufgeklappt() {
    if (!klappe_ || !segmente_)
        return;
    bool datum = false, zeit = false, sekunden = false, zwoelf = false;
    for (int32_t i = 0; i < int32_t(segmente_->Anzahl()); i++) {
        const Segmentart art = segmente_->Art(i);
        // Relies on the order of Segmentart, with the date parts before Stunde and the time parts
        // from there on. For "dd.MM.yyyy HH:mm" both datum and zeit become true and sekunden stays
        // false, so the drop-down gets both halves without seconds.
        datum |= Segmente::IstBearbeitbar(art) && art < Segmentart::Stunde;
        zeit |= Segmente::IstBearbeitbar(art) && art >= Segmentart::Stunde;
        sekunden |= art == Segmentart::Sekunde;
        zwoelf |= art == Segmentart::Stunde12;
    }
    auto format = GeltendesFormat();
    // Some cultures have no texts for the halves of the day; the labels are then borrowed from
    // en-CH. This affects the drop-down alone, not how the value is written.
    if ((*format)->Vormittag.empty())
        format = Kalenderformat::Fuer(u"en-CH");
    klappe_->Kalender()->SetDisplayDateStart(MinDate());
    klappe_->Kalender()->SetDisplayDateEnd(MaxDate());
    klappe_->Stelle({.Zwoelf = zwoelf,
                     .Sekunden = sekunden,
                     .Vormittag = (*format)->Vormittag,
                     .Nachmittag = (*format)->Nachmittag});
    klappe_->Teile(datum, zeit);
    klappe_->Oeffne(Value().Datum(), Value().Uhrzeit());
}

void DateTimePicker::Uebernommen(std::optional<DateTime> tag, TimeSpan zeit) {
    // Read before closing, so that the answer can't depend on what closing does to the drop-down.
    const bool mitZeit = klappe_->ZeigtZeit();
    SetIsDropDownOpen(false);
    // The half that wasn't chosen keeps its old value. From 5.3.2024 14:30, choosing 8.3. without
    // a time part gives 8.3.2024 14:30; 09:15 without a day gives 5.3.2024 09:15.
    SetValue(*tag.value_or(Value()).Datum().Plus(mitZeit ? zeit : Value().Uhrzeit()));
}

// Input -------------------------------------------------------------------------------------------

void DateTimePicker::Geklickt(RoutedEventArgs& e) {
    const bool hoch = e.Source == GetTemplateChild<ButtonBase>(u"PART_Hoch");
    if (haken_ && e.Source == haken_.get()) {
        // Clicks on the picker's own parts are marked as handled here; others pass through
        // unchanged.
        e.Handled = true;
        SetChecked(haken_->IsChecked().value_or(false));
    } else if (segmente_ && (hoch || e.Source == GetTemplateChild<ButtonBase>(u"PART_Runter"))) {
        e.Handled = true;
        // The click may have moved the focus to the button, so it goes back to the segments before
        // the marked part is turned.
        segmente_->Focus();
        segmente_->Drehe(hoch ? 1 : -1);
    }
}

void DateTimePicker::BeimFokus(RoutedEventArgs& e) {
    // Serves both focus events by asking for the present state, not for which event came.
    if (e.Source && e.Source == segmente_.get())
        SetSegmentFokus(segmente_->IsFocused());
}

} // namespace Tervan::UI::Controls
