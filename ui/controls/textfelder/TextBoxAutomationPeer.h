#pragma once

#include "ui/controls/textfelder/TextfeldAutomationPeer.h"

namespace Tervan::UI::Controls {
class TextBox;
}

namespace Tervan::UI::Automation::Peers {

class TextBoxAutomationPeer : public TextfeldAutomationPeer, public Provider::ITextAttributeProvider {
    TERVAN_KLASSE(TextBoxAutomationPeer, TextfeldAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using TextfeldAutomationPeer::TextfeldAutomationPeer;

    std::u16string GetName() const override;
    std::u16string GetHelpText() const override;
    std::u16string ValueText() const override;
    void Select(int32_t start, int32_t laenge) override;
    Media::Rect GetCharacterBounds(int32_t index) const override;
    Provider::TextAttribute GetAttributes(int32_t index, Provider::Textspanne& lauf) const override;
    Provider::Textspanne GetLine(int32_t index) const override;
    Provider::Textspanne GetParagraph(int32_t index) const override;

protected:
    const Controls::TextPuffer& Puffer() const override;
    bool IstSchreibgeschuetzt() const override;
    bool IstMehrzeilig() const override;
    void Schreibe(std::u16string_view text) override;

private:
    Controls::TextBox& Feld() const;
};

} // namespace Tervan::UI::Automation::Peers
