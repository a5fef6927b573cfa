/*
 * Lets a colour picker appear to UI automation as its button. The peer belongs to the Farbknopf
 * and reads the name and the colour from the picker that owns this button, so neither is kept
 * twice. Its value is a description of the colour in words and cannot be written.
 */
#include "ui/controls/farben/ColorPicker.h"

#include "ui/controls/farben/Farbknopf.h"
#include "ui/controls/farben/Farbnamen.h"
#include "ui/controls/klappknoepfe/DropDownButtonAutomationPeer.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/text/Standardtexte.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Automation::Peers {

/// That of the button: the picker itself is only its place.
class ColorPickerAutomationPeer final : public DropDownButtonAutomationPeer, public Provider::IValueProvider {
    TERVAN_KLASSE(ColorPickerAutomationPeer, DropDownButtonAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    explicit ColorPickerAutomationPeer(Controls::Farbknopf& knopf) : DropDownButtonAutomationPeer(knopf) {}

    std::u16string GetName() const override {
        // The name is that set on the picker, not on the button; if it is empty, a standard text
        // stands in.
        const std::u16string& name = Waehler().Automation().Name();
        return name.empty() ? Controls::Standardtexte::Text(Controls::Standardtext::FarbeWaehlen) : name;
    }
    Objekt* GetPattern(PatternInterface muster) override {
        return muster == PatternInterface::Value ? this : DropDownButtonAutomationPeer::GetPattern(muster);
    }
    std::u16string ValueText() const override {
        return Controls::Farbpalette::Beschreibung(Waehler().Color());
    }
    bool IsTextReadOnly() const override { return true; }
    void SetValueText(std::u16string_view) override {
        throw InvalidOperationException(
            u"Der Wert des Farbwählers ist nur lesbar; die Farbe setzen die Teile in der Klappe oder Code.");
    }

private:
    const Controls::ColorPicker& Waehler() const {
        // The cast holds because the constructor takes nothing but a Farbknopf.
        return static_cast<Controls::Farbknopf&>(Owner()).Besitzer();
    }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

void ColorPicker::RichteKlasseEin() { Themes::Fluent::Gestalte<Aussehen>(Klasse()); }

void ColorPicker::Aufbau() {
    ColorView::Aufbau();
    // The button's peer already speaks for the picker; with a role of its own the picker would
    // show up a second time.
    Automation().SetRolle(Automation::AutomationRolle::Keine);
}

// The peer class is declared in this source only, so this method of the button has to stand beside
// it.
Ref<Automation::Peers::AutomationPeer> Farbknopf::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::ColorPickerAutomationPeer>(*this);
}

} // namespace Tervan::UI::Controls
