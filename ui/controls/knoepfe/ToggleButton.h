#pragma once

#include "ui/controls/knoepfe/ButtonBase.h"
#include "ui/core/automation/AutomationPeer.h"

namespace Tervan::UI::Controls {

/// A button that stays on or off. Each click goes on to the next state.
class ToggleButton : public ButtonBase {
    TERVAN_KLASSE(ToggleButton, ButtonBase, u"Tervan.UI.Controls")

public:
    /// Nothing stands for neither on nor off.
    TERVAN_EIGENSCHAFT(std::optional<bool>, IsChecked)
    /// Whether clicks lead to the third state, too; code can always set it.
    TERVAN_EIGENSCHAFT(bool, IsThreeState)
    static const RoutedEvent<RoutedEventArgs> CheckedEvent, UncheckedEvent, IndeterminateEvent;

    void OnClick() override;
    /// Goes on to the next state.
    virtual void OnToggle();
    bool IstHervorgehoben() const override { return IsChecked() == true; }

protected:
    virtual bool PruefeDreiZustaende(bool wert) const { return wert; }
    virtual void OnIsCheckedChanged(std::optional<bool> /*wert*/) {}

    void Aufbau() override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    void ZustandGeaendert(std::optional<bool> alt, std::optional<bool> neu);
};

/// Yes, no or undecided.
class CheckBox : public ToggleButton {
    TERVAN_KLASSE(CheckBox, ToggleButton, u"Tervan.UI.Controls")

protected:
    void Aufbau() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
};

/// On or off, with a label for each; without one, the content stands there.
class ToggleSwitch : public ToggleButton {
    TERVAN_KLASSE(ToggleSwitch, ToggleButton, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Ref<Objekt>, OnContent)
    TERVAN_EIGENSCHAFT(Ref<Objekt>, OffContent)
    void OnToggle() override { SetIsChecked(IsChecked() != true); }

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
};

} // namespace Tervan::UI::Controls

namespace Tervan::UI::Automation::Peers {

/// Lets assistive programs switch.
class ToggleButtonAutomationPeer : public PeerFuer<Controls::ToggleButton, Provider::IToggleProvider> {
    TERVAN_KLASSE(ToggleButtonAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using PeerFuer::PeerFuer;
    std::u16string GetName() const override;
    Automation::ToggleState ToggleState() const override;
    void Toggle() override { Aktives(u"Umschalten").OnToggle(); }
};

} // namespace Tervan::UI::Automation::Peers
