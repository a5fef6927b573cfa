#include "ui/controls/textfelder/TextBoxAutomationPeer.h"

#include "ui/controls/textfelder/TextBox.h"
#include "ui/core/Baumlauf.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/text/TextElement.h"

namespace Tervan::UI::Automation::Peers {

Controls::TextBox& TextBoxAutomationPeer::Feld() const { return static_cast<Controls::TextBox&>(Owner()); }

/// The field of a number, search or combo box has the focus in its place, and so its name.
std::u16string TextBoxAutomationPeer::GetName() const {
    std::u16string name = TextfeldAutomationPeer::GetName();
    for (auto& control : Aufwaerts<Controls::Control>(Feld().VisualParent())) {
        const AutomationRolle rolle = control.Automation().Rolle();
        if (!name.empty() || (rolle != AutomationRolle::Drehfeld && rolle != AutomationRolle::Suchfeld &&
                              rolle != AutomationRolle::Kombinationsfeld))
            break;
        name = CreatePeerForElement(control).GetName();
    }
    return name;
}

std::u16string TextBoxAutomationPeer::GetHelpText() const {
    std::u16string hilfe = TextfeldAutomationPeer::GetHelpText();
    return hilfe.empty() ? Feld().PlaceholderText() : hilfe;
}

std::u16string TextBoxAutomationPeer::ValueText() const { return Feld().Text(); }
void TextBoxAutomationPeer::Select(int32_t start, int32_t laenge) { Feld().Select(start, laenge); }

Media::Rect TextBoxAutomationPeer::GetCharacterBounds(int32_t index) const {
    return Feld().ZeichenRechteck(index);
}

/// All of the text looks alike.
Provider::TextAttribute TextBoxAutomationPeer::GetAttributes(int32_t, Provider::Textspanne& lauf) const {
    using Controls::TextElement;
    lauf = {0, TextLength()};
    return {.Schriftart = TextElement::GetFontFamily(Feld()),
            .Schriftgroesse = TextElement::GetFontSize(Feld()),
            .Schriftgewicht = TextElement::GetFontWeight(Feld()),
            .Kursiv = TextElement::GetFontStyle(Feld()) != Controls::FontStyle::Normal};
}
Provider::Textspanne TextBoxAutomationPeer::GetLine(int32_t index) const {
    const auto [anfang, ende] = Feld().SichtzeileBei(index);
    return {anfang, ende};
}
Provider::Textspanne TextBoxAutomationPeer::GetParagraph(int32_t index) const {
    return {Puffer().ZeilenAnfang(index), Puffer().ZeilenEnde(index)};
}

const Controls::TextPuffer& TextBoxAutomationPeer::Puffer() const { return Feld().Puffer(); }
bool TextBoxAutomationPeer::IstSchreibgeschuetzt() const { return Feld().IsReadOnly(); }
bool TextBoxAutomationPeer::IstMehrzeilig() const { return Feld().IstMehrzeilig(); }

void TextBoxAutomationPeer::Schreibe(std::u16string_view text) {
    if (Feld().PruefeWert(text))
        Feld().SetText(std::u16string(text));
}

} // namespace Tervan::UI::Automation::Peers
