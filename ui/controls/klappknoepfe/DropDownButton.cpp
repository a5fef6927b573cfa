/*
 * Makes a button open its flyout on a click, on Alt+Down or on F4, and close it when the button is
 * disabled. Click and keys both end in Klappe->Oeffne with the Flyout set at that moment. The
 * arrow beside the content comes from MitPfeil, in one form for any content and one for templates.
 */
#include "ui/controls/klappknoepfe/DropDownButton.h"

#include "ui/controls/klappknoepfe/DropDownButtonAutomationPeer.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/layout/DockPanel.h"
#include "ui/themes/Fluent.h"
#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"
#include "ui/vorlagen/PathIcon.h"
#include "ui/vorlagen/Symbole.h"

namespace Tervan::UI::Controls {

using Layout::Dock;
using Layout::DockPanel;

TERVAN_DEFINIERE(DropDownButton, FlyoutProperty, .Changed = &DropDownButton::FlyoutGeaendert,
                 .Coerce = &DropDownButton::NimmFlyout);
TERVAN_DEFINIERE(DropDownButton, IsFlyoutOpenPropertyKey);

void DropDownButton::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    KeyDownEvent.RegisterClassHandler(Klasse(), &DropDownButton::BeiTaste);
}

void DropDownButton::Aufbau() {
    Button::Aufbau();
    Automation().SetZustand(Automation::AutomationZustand::HatPopup);
}

Ref<Automation::Peers::AutomationPeer> DropDownButton::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::DropDownButtonAutomationPeer>(*this);
}

// Only the change to disabled closes the flyout; enabling the button again does not bring it back.
void DropDownButton::EigenschaftGeaendert(const TervanProperty<>& eigenschaft) {
    Button::EigenschaftGeaendert(eigenschaft);
    if (&eigenschaft == &IsEnabledProperty && !IsEnabled())
        Klappe->Schliesse();
}

// The base runs first, so a Click handler can still set or exchange the Flyout that is opened
// afterwards. The Bereich lasts until the end and so spans both steps.
void DropDownButton::OnClick() {
    SignalArgs::Bereich bereich;
    Button::OnClick();
    Klappe->Oeffne(Flyout());
}

// The modifiers must match exactly: Control+F4 or Alt+Shift+Down does not open anything.
bool DropDownButton::OeffnetKlappe(const Eingabe::KeyEventArgs& e) {
    using namespace Eingabe;
    return (e.Key == Key::Down && e.Modifikatoren == ModifierKeys::Alt) ||
           (e.Key == Key::F4 && e.Modifikatoren == ModifierKeys::None);
}

// Keys that come from an element inside the button are left alone. The flyout opens without
// OnClick, so these keys raise no Click.
void DropDownButton::BeiTaste(Eingabe::KeyEventArgs& e) {
    if (e.Source != this || !OeffnetKlappe(e))
        return;
    e.Handled = true;
    Klappe->Oeffne(Flyout());
}

Ref<UIElement> DropDownButton::MitPfeil(const Ref<UIElement>& inhalt) {
    if (!inhalt)
        throw ArgumentNullException(u"inhalt");
    auto pfeil = Neu<PathIcon>();
    pfeil->SetData(Symbole::ChevronUnten());
    pfeil->SetWidth(12);
    pfeil->SetHeight(12);
    pfeil->SetMargin({8, 0, 0, 0});
    pfeil->SetVerticalAlignment(UI::VerticalAlignment::Center);
    DockPanel::SetDock(*pfeil, Dock::Right);
    auto panel = Neu<DockPanel>();
    // The arrow has to stay the first child, since the overload for templates reaches it as
    // Children[0].
    panel->FuegeHinzu(pfeil);
    panel->FuegeHinzu(inhalt);
    return panel;
}

// The binding replaces the margin of 8 at the arrow's left: with a right padding of 11 it becomes
// 0, 0, 11, 0.
Ref<UIElement> DropDownButton::MitPfeil(VorlagenKontext& kontext) {
    auto panel = MitPfeil(Darsteller(kontext));
    // The content has its padding on both sides, so only the arrow's other side is missing.
    kontext.Binde(static_cast<DockPanel&>(*panel).Children[0], MarginProperty, [](const Control& knopf) {
        return Thickness{0, 0, knopf.Padding().Right, 0};
    });
    return panel;
}

ControlTemplate* DropDownButton::StandardVorlage() const {
    // Built on the first call and shared by all buttons; the static reference keeps the returned
    // pointer valid.
    static const auto vorlage =
        ControlTemplate::Fuer<DropDownButton>([](DropDownButton&, VorlagenKontext& kontext) {
            auto rahmen = Border::Fuer(kontext);
            rahmen->SetChild(MitPfeil(Darsteller(kontext)));
            return rahmen;
        });
    return vorlage.get();
}

} // namespace Tervan::UI::Controls
