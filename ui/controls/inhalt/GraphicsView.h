#pragma once

#include "ui/controls/inhalt/Zeichenleinwand.h"
#include "ui/core/eingabe/EingabeEreignis.h"

namespace Tervan::UI::Controls {

struct TouchEventArgs {
    /// In the coordinates of the view.
    std::vector<Point> Touches;
    bool IsInsideBounds = false;
};

/// Shows what an IDrawable draws, and tells where the user touches it.
class GraphicsView : public FrameworkElement {
    TERVAN_KLASSE(GraphicsView, FrameworkElement, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(StartInteraction)

public:
    /// Call InvalidateVisual when it would draw something else.
    TERVAN_EIGENSCHAFT(Ref<IDrawable>, Drawable)

    Ereignis<GraphicsView&, const TouchEventArgs&> StartInteraction, DragInteraction, EndInteraction;
    Ereignis<GraphicsView&, const TouchEventArgs&> StartHoverInteraction, MoveHoverInteraction,
        EndHoverInteraction;

protected:
    void OnRender(Media::DrawingContext& zeichnung) override;

private:
    using Beruehrung = Ereignis<GraphicsView&, const TouchEventArgs&>;
    static void RichteKlasseEin();
    void Melde(const Beruehrung& ereignis, const Eingabe::PointerEventArgs& e);
    bool Haelt(const Eingabe::PointerEventArgs& e) const;
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    void FangVerloren(Eingabe::PointerEventArgs& e);
    void Betreten(Eingabe::PointerEventArgs& e) { Melde(StartHoverInteraction, e); }
    void Verlassen(Eingabe::PointerEventArgs& e) { Melde(EndHoverInteraction, e); }

    /// The pointer that interacts, and the button that it began with, whichever that was.
    struct Griff {
        uint32_t Zeiger;
        Eingabe::ZeigerTasten Taste;
    };
    std::optional<Griff> griff_;
};

} // namespace Tervan::UI::Controls
