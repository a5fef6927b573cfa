#pragma once

#include "ui/core/FrameworkElement.h"
#include "ui/media/schrift/TextLayout.h"

namespace Tervan::UI::Controls {

/// One line of text in a cell. Cheaper than a TextBlock: plain texts are measured and drawn from the widths
/// of the font's glyphs alone. What doesn't fit ends with "…".
class Zelltext : public FrameworkElement {
    TERVAN_KLASSE(Zelltext, FrameworkElement, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Media::TextAusrichtung, TextAlignment)

    /// At most 4,096 characters; line breaks and tabs become spaces. The same text again costs nothing.
    void SetzeText(std::u16string_view text);
    const std::u16string& Text() const { return text_; }

    static constexpr size_t MaxLaenge = 4096;

private:
    std::u16string text_;
};

} // namespace Tervan::UI::Controls
