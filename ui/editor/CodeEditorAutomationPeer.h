#pragma once

#include "ui/controls/textfelder/TextfeldAutomationPeer.h"

namespace Tervan::UI::Controls {
class CodeEditor;
}

namespace Tervan::UI::Automation::Peers {

class CodeEditorAutomationPeer : public TextfeldAutomationPeer {
    TERVAN_KLASSE(CodeEditorAutomationPeer, TextfeldAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using TextfeldAutomationPeer::TextfeldAutomationPeer;

    /// What diagnostics say about the place of the caret.
    std::u16string GetHelpText() const override;
    std::u16string ValueText() const override;
    void SetValueText(std::u16string_view text) override;
    void Select(int32_t start, int32_t laenge) override;
    Media::Rect GetCharacterBounds(int32_t index) const override;

protected:
    const Controls::TextPuffer& Puffer() const override;
    bool IstSchreibgeschuetzt() const override;
    bool IstMehrzeilig() const override { return true; }
    void Schreibe(std::u16string_view text) override;

private:
    Controls::CodeEditor& Editor() const;
};

} // namespace Tervan::UI::Automation::Peers
