/*
 * Makes one peer serve as value provider and text provider at once. Its state, its selection
 * queries and the writing of a value rest on four protected members, so a concrete field has to
 * supply just its buffer, two flags and its way of writing.
 */
#pragma once

#include "ui/core/automation/AutomationPeer.h"

namespace Tervan::UI::Controls {
class TextPuffer;
}

namespace Tervan::UI::Automation::Peers {

/// Of elements in which a text is written.
class TextfeldAutomationPeer : public UIElementAutomationPeer,
                               public Provider::IValueProvider,
                               public Provider::ITextProvider {
    TERVAN_KLASSE(TextfeldAutomationPeer, UIElementAutomationPeer, u"Tervan.UI.Automation.Peers")

public:
    using UIElementAutomationPeer::UIElementAutomationPeer;

    AutomationZustand GetZustand() const override;
    Objekt* GetPattern(PatternInterface muster) override;

    // A disabled field counts as read-only here, even when IstSchreibgeschuetzt() is false.
    bool IsTextReadOnly() const override { return IstSchreibgeschuetzt() || !Owner().IsEnabled(); }
    void SetValueText(std::u16string_view text) override;

    int32_t TextLength() const override;
    int32_t SelectionStart() const override;
    int32_t SelectionLength() const override;
    int32_t CaretIndex() const override;

protected:
    virtual const Controls::TextPuffer& Puffer() const = 0;
    virtual bool IstSchreibgeschuetzt() const = 0;
    virtual bool IstMehrzeilig() const = 0;
    virtual void Schreibe(std::u16string_view text) = 0;
};

} // namespace Tervan::UI::Automation::Peers
