#pragma once

#include "ui/core/FrameworkElement.h"
#include "ui/media/schrift/TextFormatierer.h"

namespace Tervan::UI::Controls {

class Hyperlink;
class InlineCollection;
class Inlinesatz;

enum class TextWrapping : uint8_t { NoWrap, Wrap };
TERVAN_AUFZAEHLUNG(TextWrapping, NoWrap, Wrap)

enum class TextTrimming : uint8_t { None, CharacterEllipsis };
TERVAN_AUFZAEHLUNG(TextTrimming, None, CharacterEllipsis)

/// Shows text that nobody edits, in the font of the element: a plain one, or inlines
/// with looks of their own, with links and elements among them.
class TextBlock : public FrameworkElement {
    TERVAN_KLASSE(TextBlock, FrameworkElement, u"Tervan.UI.Controls")
    TERVAN_INHALT(Inlines)

public:
    TextBlock();
    ~TextBlock() override;

    TERVAN_EIGENSCHAFT(std::u16string, Text)
    /// Shown in place of Text as soon as there are any.
    InlineCollection& Inlines();

    TERVAN_EIGENSCHAFT(Controls::TextWrapping, TextWrapping)
    /// Only for text that does not wrap.
    TERVAN_EIGENSCHAFT(Controls::TextTrimming, TextTrimming)
    TERVAN_EIGENSCHAFT(Media::TextAusrichtung, TextAlignment)

    /// The text as it can be read now: that of the inlines, and no more than fits.
    std::u16string Inhalt() const;

    // For inlines ------------------------------------------------------------------------

    void InlinesGeaendert();
    /// A link looks different, or does something else.
    void VerweisGeaendert(Hyperlink& verweis);

protected:
    Size MeasureOverride(Size verfuegbar) override;
    const Typ* GenuegsameKlasse() const override { return &Klasse(); }
    Size ArrangeOverride(Size endgueltig) override;
    void OnRender(Media::DrawingContext& zeichnung) override;
    Rect Zeichenbereich() const override;
    bool BleibtUngespiegelt() const override { return true; }
    void SchreibrichtungGeaendert() override { Verwirf(); }
    void StelleVor(UI::Automation::AutomationDaten& daten) override;

    /// The text in its place; null where there are no fonts.
    const Media::TextLayout* Layout() const { return gesetzt_.get(); }

private:
    void TextGeaendert();
    void Verwirf();
    bool HatInlines() const;
    std::u16string GanzerText() const;

    void Setze(double breite);
    void SetzeNeu(double breite);
    bool LiesSchrift();
    bool PasstIn(double breite) const;
    Ref<Media::TextLayout> Formatiere(double breite);
    void RichteAus(double breite);

    Ref<Media::TextLayout> gesetzt_; // null where there are no fonts
    Ref<Media::Schrift> schrift_;    // of a plain text, and its size
    double groesse_ = 0;
    double platz_ = 0;     // for which lines were wrapped or cut; infinity where neither was needed
    int gekuerztAuf_ = -1; // so much of the text stands before the ellipsis; -1 for all of it
    bool veraltet_ = true;
    std::unique_ptr<Inlinesatz> inlines_; // since somebody asked for them
};

} // namespace Tervan::UI::Controls
