/*
 * Lets an application's drawable paint the view and turns pointer input into touch events. A press
 * captures one pointer and starts an interaction; the moves of that pointer become drags, and the
 * release of the same button or the loss of the capture ends it. The handlers share griff_: while
 * it is set, another pointer can neither start an interaction nor report hover moves.
 */
#include "ui/controls/inhalt/GraphicsView.h"

#include "ui/core/eingabe/EingabeVerwaltung.h"
#include "ui/core/eingabe/PointerEventArgs.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(GraphicsView, DrawableProperty, .Changed = &GraphicsView::InvalidateVisual);

void GraphicsView::RichteKlasseEin() {
    PointerPressedEvent.RegisterClassHandler(Klasse(), &GraphicsView::Gedrueckt);
    PointerMovedEvent.RegisterClassHandler(Klasse(), &GraphicsView::Bewegt);
    PointerReleasedEvent.RegisterClassHandler(Klasse(), &GraphicsView::Losgelassen);
    PointerCaptureLostEvent.RegisterClassHandler(Klasse(), &GraphicsView::FangVerloren);
    PointerEnteredEvent.RegisterClassHandler(Klasse(), &GraphicsView::Betreten);
    PointerExitedEvent.RegisterClassHandler(Klasse(), &GraphicsView::Verlassen);
}

void GraphicsView::OnRender(Media::DrawingContext& zeichnung) {
    const Ref<IDrawable> bild = Drawable();
    if (!bild)
        return;
    zeichnung.PushClip(Kasten());
    Endlich(
        [&] {
            // The canvas lives in this scope alone, so it is gone before the clip is popped.
            Zeichenleinwand leinwand(*this, zeichnung);
            bild->Draw(leinwand, Kasten());
        },
        [&] { zeichnung.Pop(); });
}

void GraphicsView::Melde(const Beruehrung& ereignis, const Eingabe::PointerEventArgs& e) {
    if (!ereignis)
        return;
    const Point ort = e.PositionIn(*this);
    // The far edges count as inside: in a view 100 wide, X = 100 is still in and 100.5 is out.
    const bool innen = ort.X >= 0 && ort.Y >= 0 && ort.X <= ActualWidth() && ort.Y <= ActualHeight();
    ereignis(*this, {{ort}, innen});
}

bool GraphicsView::Haelt(const Eingabe::PointerEventArgs& e) const {
    return griff_ && griff_->Zeiger == e.ZeigerId;
}

void GraphicsView::Gedrueckt(Eingabe::PointerEventArgs& e) {
    auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this);
    // The grip is tested first, so a second button or finger during an interaction does not touch
    // the capture.
    if (griff_ || !eingabe || !eingabe->Fange(*this, e.ZeigerId))
        return;
    griff_ = {e.ZeigerId, e.GeaenderteTaste};
    e.Handled = true;
    Melde(StartInteraction, e);
}

void GraphicsView::Bewegt(Eingabe::PointerEventArgs& e) {
    if (Haelt(e)) {
        e.Handled = true;
        Melde(DragInteraction, e);
    } else if (!griff_) {
        Melde(MoveHoverInteraction, e);
    }
}

void GraphicsView::Losgelassen(Eingabe::PointerEventArgs& e) {
    if (!Haelt(e) || e.GeaenderteTaste != griff_->Taste)
        return;
    e.Handled = true;
    // Cleared before the capture is given back: if that raises FangVerloren, Haelt fails there and
    // EndInteraction is not raised twice.
    griff_.reset();
    if (auto* eingabe = Eingabe::EingabeVerwaltung::Von(*this))
        eingabe->GibFrei(*this, e.ZeigerId);
    Melde(EndInteraction, e);
}

void GraphicsView::FangVerloren(Eingabe::PointerEventArgs& e) {
    if (!Haelt(e))
        return;
    griff_.reset();
    Melde(EndInteraction, e);
}

} // namespace Tervan::UI::Controls
