#pragma once

#include "ui/controls/textfelder/TextBoxBase.h"

namespace Tervan::UI::Controls {

/// A field for text, of one line or many.
class TextBox : public TextBoxBase {
    TERVAN_KLASSE(TextBox, TextBoxBase, u"Tervan.UI.Controls")

public:
    /// Follows what is typed, key by key. Setting it forgets what could be undone.
    TERVAN_EIGENSCHAFT(std::u16string, Text)

    /// For the control around it: shows another text. Who has the keyboard here goes on behind it.
    void ZeigeText(const std::u16string& text);

protected:
    /// What Text says of the content of the buffer.
    virtual std::u16string_view Wert() const { return Puffer().Text(); }
    /// Takes a new value of Text.
    virtual void UebernimmText(std::u16string_view text) { SetzeTextVonAussen(text); }
    /// Brings Text in line with the buffer.
    void OnTextGeaendert() override;
    bool TrageNach(const TervanProperty<>& eigenschaft) override;

    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    void TextGesetzt();
    void FolgePuffer();

    int tiefe_ = 0; // of setters within setters
};

} // namespace Tervan::UI::Controls
