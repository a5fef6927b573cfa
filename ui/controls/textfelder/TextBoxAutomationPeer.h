#pragma once

#include "ui/core/automation/AutomationPeer.h"

namespace Tervan::UI::Controls {
class TextBox;
}

namespace Tervan::UI::Automation::Peers {

class TextBoxAutomationPeer : public UIElementAutomationPeer,
                              public Provider::IValueProvider,
                              public Provider::ITextProvider {
    TERVAN_KLASSE(TextBoxAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using UIElementAutomationPeer::UIElementAutomationPeer;

    std::u16string GetName() const override;
    std::u16string GetHelpText() const override;
    AutomationZustand GetZustand() const override;
    Objekt* GetPattern(PatternInterface muster) override;

    std::u16string ValueText() const override;
    bool IsTextReadOnly() const override;
    void SetValueText(std::u16string_view text) override;

    int32_t TextLength() const override;
    int32_t SelectionStart() const override;
    int32_t SelectionLength() const override;
    int32_t CaretIndex() const override;
    void Select(int32_t start, int32_t laenge) override;
    Media::Rect GetCharacterBounds(int32_t index) const override;

private:
    Controls::TextBox& Feld() const;
};

} // namespace Tervan::UI::Automation::Peers
