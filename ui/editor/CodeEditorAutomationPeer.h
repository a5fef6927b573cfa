#pragma once

#include "ui/core/automation/AutomationPeer.h"

namespace Tervan::UI::Controls {
class CodeEditor;
}

namespace Tervan::UI::Automation::Peers {

class CodeEditorAutomationPeer : public UIElementAutomationPeer,
                                 public Provider::IValueProvider,
                                 public Provider::ITextProvider {
    TERVAN_KLASSE(CodeEditorAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using UIElementAutomationPeer::UIElementAutomationPeer;

    /// What diagnostics say about the place of the caret.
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
    Controls::CodeEditor& Editor() const;
};

} // namespace Tervan::UI::Automation::Peers
