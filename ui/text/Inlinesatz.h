#pragma once

#include "ui/media/schrift/TextFormatierer.h"
#include "ui/text/Verweisflaechen.h"

namespace Tervan::UI::Controls {

/// The inlines of a text block as the block shows them: one text in sections, each with
/// its look, and the elements and link areas that stand in it.
class Inlinesatz {
public:
    explicit Inlinesatz(TextBlock& block);

    InlineCollection Inlines;
    void Geaendert();
    void VerweisGeaendert(Hyperlink& verweis) { verweise_.VerweisGeaendert(verweis, text_); }

    /// Reads what has changed. True when the text must be set anew.
    bool Lies();
    const std::u16string& Text() const { return text_.Text; } // as read last
    std::u16string NeuesterText() const;
    /// None while a font is missing.
    std::span<const Media::TextAbschnitt> Abschnitte() const { return abschnitte_; }
    bool HatElemente() const;

    /// Puts elements and link areas where the text has room for them.
    void Ordne(const Ref<Media::TextLayout>& layout, Size groesse);
    void Zeichne(Media::DrawingContext& zeichnung, const Media::TextLayout& layout) const;

private:
    void TauscheElemente();
    void GibElementeFrei();
    UIElement* ElementIn(const Inlinetext::Stueck& stueck) const;
    void OrdneElemente(const Media::TextLayout& layout);
    Media::TextAbschnitt Abschnitt(const Inlinetext::Stueck& stueck) const;
    double GroesseVon(const Inline& eines) const;
    Ref<Media::Brush> PinselFuer(const Inline& eines, const Ref<Media::Brush>& vordergrund) const;

    void Unterlege(Media::DrawingContext& zeichnung, const Media::TextLayout& layout) const;
    void Verziere(Media::DrawingContext& zeichnung, const Media::TextLayout& layout,
                  std::span<const Ref<Media::Brush>> pinsel) const;
    void UnterstreicheVerweise(Media::DrawingContext& zeichnung, const Media::TextLayout& layout,
                               const Ref<Media::Brush>& vordergrund) const;
    void Ziehe(Media::DrawingContext& zeichnung, const Media::TextLayout& layout, int von, int bis,
               const Ref<Media::Brush>& pinsel, double unterGrundlinie, double groesse) const;

    TextBlock& block_; // owns this
    bool veraltet_ = true;
    Inlinetext text_;
    std::vector<Media::TextAbschnitt> abschnitte_; // one for each piece of the text
    struct Element {
        Ref<InlineUIContainer> Behaelter;
        Ref<UIElement> Kind;
    };
    std::vector<Element> elemente_; // in the text as read last
    Verweisflaechen verweise_;
};

} // namespace Tervan::UI::Controls
