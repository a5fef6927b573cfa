/*
 * Supplies what sets a field for secrets apart from other text fields: the text is drawn as a row
 * of equal marks, changes are announced without their content, and automation may set the value
 * but gets an empty one when it reads. The actual text stays in the buffer of the base class;
 * `AnzeigeText` gives only the marks for the range asked for.
 */
#include "ui/controls/textfelder/PasswordBox.h"

#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/automation/AutomationPeer.h"

namespace Tervan::UI::Automation::Peers {

class PasswordBoxAutomationPeer final : public UIElementAutomationPeer, public Provider::IValueProvider {
    TERVAN_KLASSE(PasswordBoxAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using UIElementAutomationPeer::UIElementAutomationPeer;

    bool IsPassword() const override { return true; }
    Objekt* GetPattern(PatternInterface muster) override {
        return muster == PatternInterface::Value ? this : UIElementAutomationPeer::GetPattern(muster);
    }
    // The value pattern is offered for the sake of setting; reading it yields nothing.
    std::u16string ValueText() const override { return {}; }
    bool IsTextReadOnly() const override { return Feld().IsReadOnly() || !Feld().IsEnabled(); }
    void SetValueText(std::u16string_view text) override {
        // A disabled or read-only field answers with an exception, whereas a text that
        // `PruefeWert` turns down is dropped without one.
        ElementNotEnabledException::WennInaktiv(Owner(), u"Wert setzen");
        if (Feld().IsReadOnly())
            throw InvalidOperationException(u"Wert setzen ist nicht möglich: Das Feld ist schreibgeschützt.");
        if (Feld().PruefeWert(text))
            Feld().SetPassword(text);
    }

private:
    Controls::PasswordBox& Feld() const { return static_cast<Controls::PasswordBox&>(Owner()); }
};

} // namespace Tervan::UI::Automation::Peers

namespace Tervan::UI::Controls {

// Half of a surrogate pair or a control character cannot stand for a character, so both are
// refused: 0xD800 and the bell throw on setting.
TERVAN_DEFINIERE(
    PasswordBox, PasswordCharProperty, .DefaultValue = u'●', .Changed = &PasswordBox::AnsichtGeaendert,
    .Validate = [](char16_t c) {
        const auto kategorie = KategorieVon(c);
        return kategorie != Kategorie::Cs && kategorie != Kategorie::Cc;
    });
const RoutedEvent<RoutedEventArgs> PasswordBox::PasswordChangedEvent{Klasse(), u"PasswordChanged",
                                                                     RoutingStrategy::Bubble};

void PasswordBox::Aufbau() {
    TextBoxBase::Aufbau();
    Automation().SetRolle(Automation::AutomationRolle::Kennwortfeld);
}

std::u16string_view PasswordBox::AnzeigeText(int32_t von, int32_t bis, Zeichenfeld& ablage) const {
    // One mark for each UTF-16 unit, so that positions in the display and in the text agree; the
    // range 2 to 5 gives three marks. The returned view points into `ablage`, which must therefore
    // outlive its use.
    ablage = Zeichenfeld(std::u16string(size_t(bis - von), PasswordChar()));
    return ablage;
}

void PasswordBox::OnTextGeaendert() {
    // The event carries no text; a handler has to ask `Password`, which gives a copy that wipes
    // itself.
    RoutedEventArgs e(PasswordChangedEvent);
    RaiseEvent(e);
}

Ref<Automation::Peers::AutomationPeer> PasswordBox::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::PasswordBoxAutomationPeer>(*this);
}

} // namespace Tervan::UI::Controls
