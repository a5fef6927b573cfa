/*
 * Lays out a text once and draws it until something changes. A new text or direction drops the
 * layout, and the next measure makes another; font and size are compared in `Setze` instead.
 * Drawing uses what measuring left behind.
 */
#include "ui/controls/text/TextBlock.h"

#include "ui/controls/text/TextElement.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/markup/ContentPresenter.h"
#include "ui/media/schrift/TextFormatierer.h"
#include "ui/media/schrift/TextZeichner.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(TextBlock, TextProperty, .Changed = &TextBlock::TextGeaendert);

void TextBlock::StelleVor(UI::Automation::AutomationDaten& daten) {
    daten.SetRolle(UI::Automation::AutomationRolle::Text);
    daten.SetName(Text());
}

void TextBlock::ZeigeInhalte() {
    ContentPresenter::ZeigeText = [](Ref<UIElement>& element, const std::u16string& text) {
        // An element handed in again is reused, and the cast relies on its being a text block made
        // here before.
        if (!element)
            element = Neu<TextBlock>();
        static_cast<TextBlock&>(*element).SetText(text);
    };
}

void TextBlock::TextGeaendert(const std::u16string&, const std::u16string& neu) {
    gesetzt_ = nullptr;
    if (IstVorgestellt())
        Automation().SetName(neu);
    InvalidateMeasure();
    InvalidateVisual();
}

void TextBlock::SchreibrichtungGeaendert() {
    gesetzt_ = nullptr;
    // No redraw is asked for here, because `Setze` does so after the new layout.
    InvalidateMeasure();
}

void TextBlock::Setze() {
    const auto schrift = TextElement::LoeseSchrift(*this);
    const double groesse = TextElement::WirksameGroesse(*this);
    if (gesetzt_ && schrift_ == schrift && groesse_ == groesse)
        return;
    schrift_ = schrift;
    groesse_ = groesse;
    gesetzt_ = nullptr;
    if (schrift) {
        const Media::TextFormatierer formatierer{TextElement::WirksameBibliothek(*this),
                                                 FlowDirection() == UI::FlowDirection::RightToLeft};
        // With no limit to the width nothing wraps, so the layout holds for whatever width is
        // offered later.
        gesetzt_ = formatierer.Formatiere(Text(), schrift, groesse, std::numeric_limits<double>::infinity(),
                                          Media::TextAusrichtung::Links);
    }
    InvalidateVisual();
}

Size TextBlock::MeasureOverride(Size verfuegbar) {
    Setze();
    // The width is cut to what is available, the height is not.
    return gesetzt_ ? Size{std::min(gesetzt_->Breite(), verfuegbar.Width), gesetzt_->Hoehe()} : Size();
}

void TextBlock::OnRender(Media::DrawingContext& zeichnung) {
    if (!gesetzt_)
        return;
    // Flush right: a text 150 wide in an element of 200 begins at 50.
    const double x =
        FlowDirection() == UI::FlowDirection::RightToLeft ? ActualWidth() - gesetzt_->Breite() : 0;
    Media::TextZeichner::DrawTextLayout(zeichnung, TextElement::WirksamerVordergrund(*this), *gesetzt_,
                                        {x, 0});
}

} // namespace Tervan::UI::Controls
