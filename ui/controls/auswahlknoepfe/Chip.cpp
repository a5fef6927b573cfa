/*
 * Makes a toggle button that switches only if it is checkable, and adds a cross that asks for its
 * removal. In a ChipGroup the chip doesn't decide about its own state: OnToggle and
 * OnIsCheckedChanged hand over to the group, which changes its selection and writes IsChecked
 * back. Nachfuehren derives the check mark, the role and the actions from the state and has to run
 * after whatever they depend on has changed. The cross and the keys meet in Schliesse, which
 * raises an event and removes nothing.
 */
#include "ui/controls/auswahlknoepfe/Chip.h"

#include "basis/fehler/Meldung.h"
#include "ui/controls/auswahlknoepfe/ChipGroup.h"
#include "ui/controls/knoepfe/ButtonBaseAutomationPeer.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/Zeigertafel.h"
#include "ui/text/Standardtexte.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Automation::Peers {

/// Switches those that can be, and presses the others.
class ChipAutomationPeer final : public ToggleButtonAutomationPeer, public Provider::IInvokeProvider {
    TERVAN_KLASSE(ChipAutomationPeer, ToggleButtonAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using ToggleButtonAutomationPeer::ToggleButtonAutomationPeer;

    std::u16string GetName() const override { return Controls::Inhaltsname(Element()); }
    Objekt* GetPattern(PatternInterface muster) override {
        const bool schaltet = static_cast<Controls::Chip&>(Owner()).IsCheckable();
        // Exactly one of the two patterns is offered: Toggle for a checkable chip, Invoke for the
        // others. Null for the other one keeps the base class from offering it.
        if (muster == PatternInterface::Toggle || muster == PatternInterface::Invoke)
            return schaltet == (muster == PatternInterface::Toggle) ? this : nullptr;
        return ToggleButtonAutomationPeer::GetPattern(muster);
    }
    AutomationRolle GetRolle() const override {
        return static_cast<Controls::Chip&>(Owner()).WirksameRolle();
    }
    void Invoke() override { Aktives(u"Auslösen").OnClick(); }
};

class SchliessknopfAutomationPeer final : public ButtonBaseAutomationPeer {
    TERVAN_KLASSE(SchliessknopfAutomationPeer, ButtonBaseAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using ButtonBaseAutomationPeer::ButtonBaseAutomationPeer;

    std::u16string GetName() const override {
        // A name set by the application wins. Otherwise the text for removing is joined with that
        // of the chip, so that the crosses of several chips can be told apart: for a chip
        // "Entwurf" the name ends in ": Entwurf".
        const std::u16string& eigener = Element().Automation().Name();
        const auto* chip = eigener.empty() ? Owner().Naechstes<Controls::Chip>() : nullptr;
        return chip ? Verbinde(Controls::Standardtexte::Text(Controls::Standardtext::Entfernen), u": ",
                               Controls::Inhaltsname(*chip))
                    : eigener;
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

using Eingabe::Key;

// Has to run Nachfuehren, as the check mark, the role and the actions all depend on it.
TERVAN_DEFINIERE(Chip, IsCheckableProperty, .Changed = &Chip::Nachfuehren);
TERVAN_DEFINIERE(Chip, IconProperty);
TERVAN_DEFINIERE(Chip, IsCheckedIconVisibleProperty, .DefaultValue = true, .Changed = &Chip::Nachfuehren);
// Read-only from outside; Nachfuehren works it out.
TERVAN_DEFINIERE(Chip, HakenSichtbarPropertyKey);
TERVAN_DEFINIERE(Chip, IsCloseIconVisibleProperty);
// Bubbles, so one handler on a parent can serve several chips.
const RoutedEvent<RoutedEventArgs> Chip::CloseIconClickEvent{Klasse(), u"CloseIconClick",
                                                             RoutingStrategy::Bubble};

void Chip::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    KeyDownEvent.RegisterClassHandler(Klasse(), &Chip::BeiTaste);
}

void Chip::Aufbau() {
    ToggleButton::Aufbau();
    // Gives a chip whose properties were never set its role and actions too.
    Nachfuehren();
}

Ref<Automation::Peers::AutomationPeer> Chip::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::ChipAutomationPeer>(*this);
}

// On and off --------------------------------------------------------------------------------------

ChipGroup* Chip::Gruppe() const { return Als<ChipGroup>(ItemsControl::ItemsControlFromItemContainer(*this)); }

Automation::AutomationRolle Chip::WirksameRolle() const {
    const auto* gruppe = Gruppe();
    using enum Automation::AutomationRolle;
    // Comes first, because without being checkable the chip is a plain button even if it sits in a
    // group.
    if (!IsCheckable())
        return Schaltflaeche;
    // One of several excludes the others, hence an option button. A checkable chip without a group
    // is a check box, like one in a group that allows several.
    return gruppe && gruppe->SelectionMode() == SelectionMode::Single ? Optionsfeld : Kontrollkaestchen;
}

void Chip::Nachfuehren() {
    using enum Automation::AutomationAktionen;
    // Needs both: with IsCheckedIconVisible off, a chip that is on shows no check mark.
    SetHakenSichtbar(IstGewaehlt() && IsCheckedIconVisible());
    Automation().SetRolle(WirksameRolle());
    Automation().SetAktionen(IsCheckable() ? Umschalten : Ausloesen);
}

bool Chip::PruefeDreiZustaende(bool wert) const {
    // Refused since on and off are what a selection can express; false passes through.
    if (wert)
        throw InvalidOperationException(u"Ein Chip kennt keinen dritten Zustand.");
    return wert;
}

void Chip::OnToggle() {
    // The click itself still reaches the handlers of ClickEvent.
    if (!IsCheckable())
        return;
    // The group changes its selection first and sets IsChecked from it. Toggling here as well
    // would go past its mode and its required selection.
    if (auto* gruppe = Gruppe())
        gruppe->ChipGeschaltet(*this);
    else
        ToggleButton::OnToggle();
}

void Chip::OnIsCheckedChanged(std::optional<bool> wert) {
    Nachfuehren();
    // Reached for clicks and for code that sets IsChecked directly. An empty value counts as off.
    // The group ignores the call while it is writing IsChecked itself.
    if (auto* gruppe = Gruppe())
        gruppe->ChipGesetzt(*this, wert == true);
}

// Taking it away ----------------------------------------------------------------------------------

void Chip::OnApplyTemplate() {
    ToggleButton::OnApplyTemplate();
    if (auto* knopf = GetTemplateChild<Button>(u"PART_Schliessknopf")) {
        // The focus stays on the chip when the cross is clicked, so the keys go on working there.
        knopf->SetFocusable(false);
        knopf->AddHandler(ClickEvent, {this, &Chip::Schliesse});
    }
}

void Chip::Schliesse(UIElement&, RoutedEventArgs& e) {
    e.Handled = true; // no click on the chip
    // A cross that isn't shown raises nothing, but the click counts as handled all the same.
    if (!IsCloseIconVisible())
        return;
    RoutedEventArgs schliesst(CloseIconClickEvent);
    RaiseEvent(schliesst);
}

void Chip::BeiTaste(Eingabe::KeyEventArgs& e) {
    // Keys from an element inside the chip are left to that element, and so are combinations such
    // as Control with Backspace.
    if (e.Source == this && e.Modifikatoren == Eingabe::ModifierKeys::None && IsCloseIconVisible() &&
        (e.Key == Key::Back || e.Key == Key::Delete))
        Schliesse(*this, e);
}

// The cross ---------------------------------------------------------------------------------------

void Schliessknopf::RichteKlasseEin() { Themes::Fluent::Gestalte<Aussehen>(Klasse()); }

bool Schliessknopf::ImKlickbereich(Point punkt, Eingabe::ZeigerArt art) const {
    // The smallest size of the area in each direction; a cross that is larger keeps its own size.
    const double mindestens = art == Eingabe::ZeigerArt::Touch ? 48 : 24;
    const auto trifft = [&](double abstand, double laenge) {
        // Measures from the middle. For a cross 16 wide the middle is at 8: a mouse hits from -4
        // to 20, a finger from -16 to 32, both ends included.
        return std::abs(abstand - laenge / 2) <= std::max(mindestens, laenge) / 2;
    };
    return trifft(punkt.X, Kasten().Width) && trifft(punkt.Y, Kasten().Height);
}

// The area reaches beyond the box of the cross, so hit testing has to use the same rule, for the
// kind of pointer being tested.
bool Schliessknopf::HitTestCore(Point lokal) { return ImKlickbereich(lokal, Eingabe::TrefferZeigerArt()); }

Ref<Automation::Peers::AutomationPeer> Schliessknopf::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::SchliessknopfAutomationPeer>(*this);
}

} // namespace Tervan::UI::Controls
