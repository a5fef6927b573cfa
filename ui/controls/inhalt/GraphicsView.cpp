#include "ui/controls/inhalt/GraphicsView.h"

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
            Zeichenleinwand leinwand(*this, zeichnung);
            bild->Draw(leinwand, Kasten());
        },
        [&] { zeichnung.Pop(); });
}

void GraphicsView::Melde(const Beruehrung& ereignis, const Eingabe::PointerEventArgs& e) {
    if (!ereignis)
        return;
    const Point ort = e.PositionIn(*this);
    const bool innen = ort.X >= 0 && ort.Y >= 0 && ort.X <= ActualWidth() && ort.Y <= ActualHeight();
    ereignis(*this, {{ort}, innen});
}

void GraphicsView::Gedrueckt(Eingabe::PointerEventArgs& e) {
    if (zeiger_.Nimm(e))
        Melde(StartInteraction, e);
}

void GraphicsView::Bewegt(Eingabe::PointerEventArgs& e) {
    if (zeiger_.Haelt(e)) {
        e.Handled = true;
        Melde(DragInteraction, e);
    } else if (!zeiger_) {
        Melde(MoveHoverInteraction, e);
    }
}

void GraphicsView::Losgelassen(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Endet(e))
        return;
    e.Handled = true;
    zeiger_.Lasse();
    Melde(EndInteraction, e);
}

void GraphicsView::FangVerloren(Eingabe::PointerEventArgs& e) {
    if (!zeiger_.Haelt(e))
        return;
    zeiger_.Lasse();
    Melde(EndInteraction, e);
}

} // namespace Tervan::UI::Controls
