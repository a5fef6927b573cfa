#include "ui/controls/knoepfe/ButtonBase.h"

#include "ui/controls/knoepfe/ButtonBaseAutomationPeer.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/core/eingabe/PointerEventArgs.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;
using Eingabe::ModifierKeys;

TERVAN_DEFINIERE(ButtonBase, IsPressedPropertyKey);
TERVAN_DEFINIERE(ButtonBase, ClickModeProperty, .Validate = IstMitglied<Controls::ClickMode>);
TERVAN_DEFINIERE(ButtonBase, CommandProperty, .Changed = &ButtonBase::PruefeCommand);
TERVAN_DEFINIERE(ButtonBase, CommandParameterProperty, .Changed = &ButtonBase::PruefeCommand);
const RoutedEvent<RoutedEventArgs> ButtonBase::ClickEvent{Klasse(), u"Click", RoutingStrategy::Bubble};

void ButtonBase::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    PointerPressedEvent.RegisterClassHandler(Klasse(), &ButtonBase::Gedrueckt);
    PointerMovedEvent.RegisterClassHandler(Klasse(), &ButtonBase::Bewegt);
    PointerReleasedEvent.RegisterClassHandler(Klasse(), &ButtonBase::Losgelassen);
    PointerCaptureLostEvent.RegisterClassHandler(Klasse(), &ButtonBase::FangVerloren);
    KeyDownEvent.RegisterClassHandler(Klasse(), &ButtonBase::TasteRunter);
    KeyUpEvent.RegisterClassHandler(Klasse(), &ButtonBase::TasteHoch);
    LostFocusEvent.RegisterClassHandler(Klasse(), &ButtonBase::Abbrechen);
}

void ButtonBase::StelleVor(UI::Automation::AutomationDaten& daten) {
    ContentControl::StelleVor(daten);
    daten.SetRolle(Automation::AutomationRolle::Schaltflaeche);
    daten.SetAktionen(Automation::AutomationAktionen::Ausloesen);
}

ControlTemplate* ButtonBase::StandardVorlage() const {
    static const auto vorlage = ControlTemplate::Fuer<ButtonBase>([](ButtonBase&, VorlagenKontext& kontext) {
        auto rahmen = Border::Fuer(kontext);
        rahmen->SetChild(Darsteller(kontext));
        return rahmen;
    });
    return vorlage.get();
}

Ref<Automation::Peers::AutomationPeer> ButtonBase::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::ButtonBaseAutomationPeer>(*this);
}

// Clicks --------------------------------------------------------------------------------

void ButtonBase::OnClick() {
    SignalArgs::Bereich bereich;
    RoutedEventArgs e(ClickEvent);
    RaiseEvent(e);
    if (auto* command = Command(); command && command->CanExecute(CommandParameter()))
        command->Execute(CommandParameter());
}

void ButtonBase::KlickeWennAktiv() {
    if (IsEnabled())
        OnClick();
}

void ButtonBase::PruefeCommand() {
    PruefeZugriff(); // commands may tell of changes on any thread
    if (befehl_.Pruefe(Command(), CommandParameter(), {this, &ButtonBase::PruefeCommand}))
        AktualisiereIsEnabled();
}

// Presses -------------------------------------------------------------------------------

void ButtonBase::SetzeGedrueckt(bool gedrueckt) {
    if (IsPressed() == gedrueckt)
        return;
    SetIsPressed(gedrueckt);
    OnIsPressedChanged(gedrueckt);
}

bool ButtonBase::ImKlickbereich(Point punkt, Eingabe::ZeigerArt) const { return Kasten().Contains(punkt); }

bool ButtonBase::IstGetroffen(const Eingabe::PointerEventArgs& e) const {
    return ImKlickbereich(e.PositionIn(*this), e.ZeigerArt);
}

void ButtonBase::Gedrueckt(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Nimm(e))
        return;
    SetzeGedrueckt(true);
    if (ClickMode() == ClickMode::Press)
        KlickeWennAktiv();
}

void ButtonBase::Bewegt(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Haelt(e))
        return;
    e.Handled = true;
    SetzeGedrueckt(IstGetroffen(e));
}

void ButtonBase::Losgelassen(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Endet(e))
        return;
    e.Handled = true;
    const bool klickt = IsPressed() && ClickMode() == ClickMode::Release && IstGetroffen(e);
    SetzeGedrueckt(false);
    zeiger_.Lasse();
    if (klickt)
        KlickeWennAktiv();
}

void ButtonBase::FangVerloren(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Haelt(e))
        return;
    zeiger_.Lasse();
    if (!leertaste_)
        SetzeGedrueckt(false);
}

void ButtonBase::TasteRunter(Eingabe::KeyEventArgs& e) {
    if (e.Source != this || e.Modifikatoren != ModifierKeys::None ||
        (e.Key != Key::Space && e.Key != Key::Enter))
        return;
    e.Handled = true;
    if (e.Key == Key::Enter)
        return KlickeWennAktiv();
    if (e.Wiederholung)
        return;
    leertaste_ = true;
    SetzeGedrueckt(true);
    if (ClickMode() == ClickMode::Press)
        KlickeWennAktiv();
}

void ButtonBase::TasteHoch(Eingabe::KeyEventArgs& e) {
    if (e.Key != Key::Space || !leertaste_)
        return;
    e.Handled = true;
    leertaste_ = false;
    const bool klickt = IsPressed() && ClickMode() == ClickMode::Release && !e.Abgebrochen;
    if (!zeiger_)
        SetzeGedrueckt(false);
    if (klickt)
        KlickeWennAktiv();
}

/// The focus has gone elsewhere.
void ButtonBase::Abbrechen(RoutedEventArgs& e) {
    if (e.Source != this)
        return;
    leertaste_ = false;
    zeiger_.Lasse();
    SetzeGedrueckt(false);
}

} // namespace Tervan::UI::Controls
