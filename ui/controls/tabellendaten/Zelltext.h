#pragma once

#include "ui/core/FrameworkElement.h"
#include "ui/media/schrift/TextLayout.h"

namespace Tervan::UI::Controls {

class TextBlock;

/// One line of text in a cell. Cheaper than a TextBlock: plain texts are measured and drawn from the widths
/// of the font's glyphs alone. What doesn't fit ends with "…".
class Zelltext : public FrameworkElement {
    TERVAN_KLASSE(Zelltext, FrameworkElement, u"Tervan.UI.Controls")

public:
    ~Zelltext() override;
    TERVAN_EIGENSCHAFT(Media::TextAusrichtung, TextAlignment)

    /// At most 4,096 characters; line breaks and tabs become spaces. The same text again costs nothing.
    void SetzeText(std::u16string_view text);
    const std::u16string& Text() const { return text_; }

    static constexpr size_t MaxLaenge = 4096;

protected:
    Size MeasureOverride(Size verfuegbar) override;
    Size ArrangeOverride(Size endgueltig) override;
    void OnRender(Media::DrawingContext& zeichnung) override;
    Rect Zeichenbereich() const override;
    bool BleibtUngespiegelt() const override { return true; }
    void SchreibrichtungGeaendert() override { Verwirf(); }

private:
    void Verwirf();
    void AusrichtungGeaendert();
    void Setze();
    bool SetzeEinfach();
    void Zeige(bool block);
    void Kuerze(double breite);
    double Ende(size_t anzahl) const { return anzahl ? enden_[anzahl - 1] : 0; }

    std::u16string text_;
    Ref<Media::Schrift> schrift_; // for which the text was set, and the size
    double groesse_ = 0;
    bool veraltet_ = true;

    // A plain text: one glyph a character, and where each ends.
    std::vector<int32_t> glyphen_;
    std::vector<double> enden_;
    size_t gezeigte_ = 0; // before the ellipsis, if there is one
    bool gekuerzt_ = false;
    double breite_ = 0; // without spaces at the end

    Ref<TextBlock> block_; // shows all other texts; made for the first one
};

} // namespace Tervan::UI::Controls
