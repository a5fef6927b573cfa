#pragma once

#include "ui/core/FrameworkElement.h"
#include "ui/media/schrift/TextLayout.h"

namespace Tervan::UI::Controls {

/// Shows a text that nobody edits, in the font of the element. A line of the text is
/// a line on the screen.
class TextBlock : public FrameworkElement {
    TERVAN_KLASSE(TextBlock, FrameworkElement, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(std::u16string, Text)

    /// Lets content controls show their texts in text blocks. Called once at start.
    static void ZeigeInhalte();

protected:
    void StelleVor(UI::Automation::AutomationDaten& daten) override;
    Size MeasureOverride(Size verfuegbar) override;
    void OnRender(Media::DrawingContext& zeichnung) override;
    bool BleibtUngespiegelt() const override { return true; }
    void SchreibrichtungGeaendert() override;

private:
    void TextGeaendert(const std::u16string& alt, const std::u16string& neu);
    void Setze();

    // The text as it was set last, and in what. Null where there are no fonts.
    Ref<Media::TextLayout> gesetzt_;
    Ref<Media::Schrift> schrift_;
    double groesse_ = 0;
};

} // namespace Tervan::UI::Controls
