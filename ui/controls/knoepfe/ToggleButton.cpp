#include "ui/controls/knoepfe/ToggleButton.h"

#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Kopfname.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(ToggleButton, IsCheckedProperty, .DefaultValue = false,
                 .Changed = &ToggleButton::ZustandGeaendert);
TERVAN_DEFINIERE(ToggleButton, IsThreeStateProperty, .Coerce = &ToggleButton::PruefeDreiZustaende);
const RoutedEvent<RoutedEventArgs> ToggleButton::CheckedEvent{Klasse(), u"Checked", RoutingStrategy::Bubble};
const RoutedEvent<RoutedEventArgs> ToggleButton::UncheckedEvent{Klasse(), u"Unchecked",
                                                                RoutingStrategy::Bubble};
const RoutedEvent<RoutedEventArgs> ToggleButton::IndeterminateEvent{Klasse(), u"Indeterminate",
                                                                    RoutingStrategy::Bubble};

void ToggleButton::Aufbau() {
    ButtonBase::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Umschaltflaeche);
    Automation().SetAktionen(Automation::AutomationAktionen::Umschalten);
}

Ref<Automation::Peers::AutomationPeer> ToggleButton::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::ToggleButtonAutomationPeer>(*this);
}

/// Who hears of the click sees the new state.
void ToggleButton::OnClick() {
    SignalArgs::Bereich bereich;
    OnToggle();
    ButtonBase::OnClick();
}

void ToggleButton::OnToggle() {
    const std::optional<bool> jetzt = IsChecked();
    if (jetzt == true && IsThreeState())
        SetIsChecked(std::nullopt);
    else
        SetIsChecked(jetzt == false);
}

void ToggleButton::ZustandGeaendert(std::optional<bool>, std::optional<bool> neu) {
    using enum Automation::AutomationZustand;
    Automation().SetZustand(Angekreuzt, neu == true);
    Automation().SetZustand(Unbestimmt, !neu);

    Sammler fehler;
    SignalArgs::Versuche(fehler, [&] { OnIsCheckedChanged(neu); });
    RoutedEventArgs e(!neu ? IndeterminateEvent : *neu ? CheckedEvent : UncheckedEvent);
    RaiseEvent(e);
    fehler.Wirf();
}

void CheckBox::RichteKlasseEin() { Themes::Fluent::Gestalte<Aussehen>(Klasse()); }

void CheckBox::Aufbau() {
    ToggleButton::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Kontrollkaestchen);
}

TERVAN_DEFINIERE(ToggleSwitch, OnContentProperty);
TERVAN_DEFINIERE(ToggleSwitch, OffContentProperty);

void ToggleSwitch::RichteKlasseEin() { Themes::Fluent::Gestalte<Aussehen>(Klasse()); }

} // namespace Tervan::UI::Controls

namespace Tervan::UI::Automation::Peers {

std::u16string ToggleButtonAutomationPeer::GetName() const { return Controls::Inhaltsname(Element()); }

ToggleState ToggleButtonAutomationPeer::ToggleState() const {
    const auto an = Element().IsChecked();
    return !an ? ToggleState::Indeterminate : *an ? ToggleState::On : ToggleState::Off;
}

} // namespace Tervan::UI::Automation::Peers
