#include "ui/controls/textfelder/TextBoxAutomationPeer.h"

#include "ui/controls/textfelder/TextBox.h"
#include "ui/core/automation/AutomationDaten.h"

namespace Tervan::UI::Automation::Peers {

Controls::TextBox& TextBoxAutomationPeer::Feld() const { return static_cast<Controls::TextBox&>(Owner()); }

/// The field of a number, search or combo box has the focus in its place, and so its name.
std::u16string TextBoxAutomationPeer::GetName() const {
    std::u16string name = UIElementAutomationPeer::GetName();
    for (Visual* v = Feld().VisualParent(); name.empty() && v; v = v->VisualParent()) {
        auto* control = Als<Controls::Control>(v);
        if (!control)
            continue;
        const AutomationRolle rolle = control->Automation().Rolle();
        if (rolle != AutomationRolle::Drehfeld && rolle != AutomationRolle::Suchfeld &&
            rolle != AutomationRolle::Kombinationsfeld)
            break;
        name = CreatePeerForElement(*control).GetName();
    }
    return name;
}

std::u16string TextBoxAutomationPeer::GetHelpText() const {
    std::u16string hilfe = UIElementAutomationPeer::GetHelpText();
    return hilfe.empty() ? Feld().PlaceholderText() : hilfe;
}

AutomationZustand TextBoxAutomationPeer::GetZustand() const {
    auto zustand = UIElementAutomationPeer::GetZustand();
    if (Feld().IstMehrzeilig())
        zustand = zustand | AutomationZustand::Mehrzeilig;
    return zustand |
           (IsTextReadOnly() ? AutomationZustand::Schreibgeschuetzt : AutomationZustand::Editierbar);
}

Objekt* TextBoxAutomationPeer::GetPattern(PatternInterface muster) {
    const bool eigenes = muster == PatternInterface::Value || muster == PatternInterface::Text;
    return eigenes ? this : UIElementAutomationPeer::GetPattern(muster);
}

std::u16string TextBoxAutomationPeer::ValueText() const { return Feld().Text(); }

bool TextBoxAutomationPeer::IsTextReadOnly() const { return Feld().IsReadOnly() || !Feld().IsEnabled(); }

void TextBoxAutomationPeer::SetValueText(std::u16string_view text) {
    ElementNotEnabledException::WennInaktiv(Feld(), u"Wert setzen");
    if (Feld().IsReadOnly())
        throw InvalidOperationException(u"Wert setzen ist nicht möglich: Das Feld ist schreibgeschützt.");
    if (Feld().PruefeWert(text))
        Feld().SetText(std::u16string(text));
}

int32_t TextBoxAutomationPeer::TextLength() const { return Feld().Puffer().Laenge(); }
int32_t TextBoxAutomationPeer::SelectionStart() const { return Feld().Puffer().AuswahlAnfang(); }
int32_t TextBoxAutomationPeer::SelectionLength() const { return Feld().SelectionLength(); }
int32_t TextBoxAutomationPeer::CaretIndex() const { return Feld().Puffer().Caret(); }
void TextBoxAutomationPeer::Select(int32_t start, int32_t laenge) { Feld().Select(start, laenge); }

Media::Rect TextBoxAutomationPeer::GetCharacterBounds(int32_t index) const {
    return Feld().ZeichenRechteck(index);
}

} // namespace Tervan::UI::Automation::Peers
