/*
 * Turns button clicks, arrow keys and wheel turns into one bubbling Spin event and leaves it to a
 * listener to change a value. BeimKlick, BeiTaste and BeimRad check AllowSpin, mark the input as
 * handled and pass a direction to Drehe, which raises the event if ValidSpinDirection has that way
 * open. SperreKnoepfe shows the same two conditions on the buttons, so it runs when either changes
 * and when the template is applied.
 */
#include "ui/controls/zahlen/ButtonSpinner.h"

#include "ui/controls/knoepfe/ButtonBase.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/text/Standardtexte.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using enum SpinDirection;

const RoutedEvent<SpinEventArgs> Spinner::SpinEvent{Klasse(), u"Spin", RoutingStrategy::Bubble};
// Both ways are open from the start. They are single bits, 1 and 2, so 3 is the largest valid mix
// and 4 is refused.
TERVAN_DEFINIERE(
    Spinner, ValidSpinDirectionProperty,
    .DefaultValue = ValidSpinDirections::Increase | ValidSpinDirections::Decrease,
    .Changed = &Spinner::OnValidSpinDirectionChanged,
    .Validate = [](ValidSpinDirections wege) { return uint8_t(wege) <= 3; });

bool Spinner::Drehe(SpinDirection richtung, bool perRad) {
    const auto weg = richtung == Increase ? ValidSpinDirections::Increase : ValidSpinDirections::Decrease;
    if ((ValidSpinDirection() & weg) == ValidSpinDirections::None)
        return false;
    SignalArgs::Bereich bereich;
    SpinEventArgs e(richtung, perRad);
    RaiseEvent(e);
    return true;
}

TERVAN_DEFINIERE(ButtonSpinner, AllowSpinProperty, .DefaultValue = true,
                 .Changed = &ButtonSpinner::SperreKnoepfe);
TERVAN_DEFINIERE(ButtonSpinner, ShowButtonSpinnerProperty, .DefaultValue = true);
TERVAN_DEFINIERE(ButtonSpinner, ButtonSpinnerLocationProperty, .DefaultValue = Location::Right,
                 .Validate = IstMitglied<Location>);

void ButtonSpinner::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
    ButtonBase::ClickEvent.RegisterClassHandler(Klasse(), &ButtonSpinner::BeimKlick);
    KeyDownEvent.RegisterClassHandler(Klasse(), &ButtonSpinner::BeiTaste);
    PointerWheelChangedEvent.RegisterClassHandler(Klasse(), &ButtonSpinner::BeimRad);
}

void ButtonSpinner::Aufbau() {
    Spinner::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Drehfeld);
}

void ButtonSpinner::OnApplyTemplate() {
    for (const auto& [name, text] : {std::pair(u"PART_IncreaseButton", Standardtext::Erhoehen),
                                     {u"PART_DecreaseButton", Standardtext::Verringern}})
        if (auto* knopf = GetTemplateChild<ButtonBase>(name)) {
            knopf->SetFocusable(false);
            knopf->SetIsTabStop(false);
            knopf->Automation().SetName(Standardtexte::Text(text));
        }
    SperreKnoepfe();
}

void ButtonSpinner::SperreKnoepfe() {
    // With AllowSpin on and ValidSpinDirection at Decrease (2), 2 & 1 is 0 and disables the upper
    // button, while 2 & 2 keeps the lower one enabled. A template may leave out either button.
    for (const auto& [name, weg] : {std::pair(u"PART_IncreaseButton", ValidSpinDirections::Increase),
                                    {u"PART_DecreaseButton", ValidSpinDirections::Decrease}})
        if (auto* knopf = GetTemplateChild<ButtonBase>(name))
            knopf->SetIsEnabled(AllowSpin() && (ValidSpinDirection() & weg) != ValidSpinDirections::None);
}

void ButtonSpinner::BeimKlick(RoutedEventArgs& e) {
    // A template without this button yields null here, and an event without a source would then
    // match it; hence the test of Source first.
    const bool mehr = e.Source && e.Source == GetTemplateChild<ButtonBase>(u"PART_IncreaseButton");
    const bool weniger = e.Source && e.Source == GetTemplateChild<ButtonBase>(u"PART_DecreaseButton");
    if (!AllowSpin() || (!mehr && !weniger))
        return;
    e.Handled = true;
    Drehe(mehr ? Increase : Decrease, false);
}

void ButtonSpinner::BeiTaste(Eingabe::KeyEventArgs& e) {
    if (!AllowSpin() || e.Modifikatoren != Eingabe::ModifierKeys::None ||
        (e.Key != Key::Up && e.Key != Key::Down))
        return;
    // Handled even if Drehe then finds the way closed, so at the end of a range the key goes no
    // further.
    e.Handled = true;
    Drehe(e.Key == Key::Up ? Increase : Decrease, false);
}

void ButtonSpinner::BeimRad(Eingabe::PointerWheelEventArgs& e) {
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    UIElement* fokus = eingabe ? eingabe->FokusElement() : nullptr;
    // Without the focus in here the wheel stays unhandled, so that a scrolling area around can
    // still use it.
    if (!AllowSpin() || e.RadY == 0 || !fokus || (fokus != this && !Enthaelt(fokus)))
        return;
    e.Handled = true;
    Drehe(e.RadY > 0 ? Increase : Decrease, true);
}

} // namespace Tervan::UI::Controls
