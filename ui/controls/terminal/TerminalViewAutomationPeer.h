/*
 * Keeps no state of its own: answers are worked out from the owning view, whose private selection,
 * text and font it reaches as a friend. Text can be read and selected through it, but not
 * replaced, so the value is read-only and setting it throws.
 */
#pragma once

#include "ui/controls/terminal/TerminalView.h"
#include "ui/core/automation/AutomationPeer.h"

namespace Tervan::UI::Controls {

/// Lets assistive programs read the whole text of a terminal, and select in it.
class TerminalViewAutomationPeer final : public Automation::Peers::UIElementAutomationPeer,
                                         public Automation::Provider::ITextProvider,
                                         public Automation::Provider::IValueProvider {
    TERVAN_KLASSE(TerminalViewAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Controls")

public:
    using UIElementAutomationPeer::UIElementAutomationPeer;

    Objekt* GetPattern(Automation::PatternInterface muster) override;

    std::u16string ValueText() const override;
    bool IsTextReadOnly() const override { return true; }
    void SetValueText(std::u16string_view text) override;

    int32_t TextLength() const override;
    int32_t SelectionStart() const override { return Auswahl().Anfang; }
    // The end is exclusive: a span from 5 to 8 has length 3, and without a selection both ends are
    // the caret, which gives 0.
    int32_t SelectionLength() const override { return Auswahl().Ende - Auswahl().Anfang; }
    int32_t CaretIndex() const override;
    void Select(int32_t start, int32_t laenge) override;
    Media::Rect GetCharacterBounds(int32_t index) const override;

private:
    // The cast is unchecked, so the owner has to be a TerminalView.
    TerminalView& Ansicht() const { return static_cast<TerminalView&>(Owner()); }
    Automation::Provider::Textspanne Auswahl() const;
    /// Up to date; with the buffer's lock.
    const TerminalText& Text() const;
};

} // namespace Tervan::UI::Controls
