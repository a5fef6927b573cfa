#pragma once

#include "ui/controls/textfelder/TextBoxBase.h"

namespace Tervan::UI::Controls {

/// A field for a secret: shown masked, never copied, gone without a trace when the
/// field is.
class PasswordBox : public TextBoxBase {
    TERVAN_KLASSE(PasswordBox, TextBoxBase, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(PasswordChanged)

public:
    static const RoutedEvent<RoutedEventArgs> PasswordChangedEvent;
    /// Stands for each character.
    TERVAN_EIGENSCHAFT(char16_t, PasswordChar)

    void SetPassword(std::u16string_view kennwort) { SetzeTextVonAussen(kennwort); }
    /// A copy that wipes itself.
    Zeichenfeld Password() const { return Zeichenfeld(Puffer().Text()); }

protected:
    std::u16string_view AnzeigeText(int32_t von, int32_t bis, Zeichenfeld& ablage) const override;
    void OnTextGeaendert() override;
    bool KopierenErlaubt() const override { return false; }
    bool ProtokollErlaubt() const override { return false; }
    bool WortgrenzenErlaubt() const override { return false; }
    bool ImeErlaubt() const override { return false; }
    bool Kennwortfeld() const override { return true; }

    void Aufbau() override;
    Ref<Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;
};

} // namespace Tervan::UI::Controls
