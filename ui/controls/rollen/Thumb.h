#pragma once

#include "ui/core/eingabe/Zeigerfang.h"
#include "ui/vorlagen/Control.h"

namespace Tervan::UI::Controls {

class ZiehArgs;

/// A handle that is dragged. It stays where it is: whoever owns it moves it, or
/// something else.
class Thumb : public Control {
    TERVAN_KLASSE(Thumb, Control, u"Tervan.UI.Controls")
    TERVAN_STANDARDEREIGNIS(DragDelta)

public:
    /// Each drag has one start and one end, and tells in between how far the pointer is from its start.
    static const RoutedEvent<ZiehArgs> DragStartedEvent, DragDeltaEvent, DragCompletedEvent;
    TERVAN_LESBARE_EIGENSCHAFT(bool, IsDragging)
    void CancelDrag();

protected:
    ControlTemplate* StandardVorlage() const override;

private:
    static void RichteKlasseEin();
    void Gedrueckt(Eingabe::PointerEventArgs& e);
    void Bewegt(Eingabe::PointerEventArgs& e);
    void Losgelassen(Eingabe::PointerEventArgs& e);
    void FangVerloren(Eingabe::PointerEventArgs& e);
    void Beende(Point weg, bool abgebrochen);

    Eingabe::Zeigerfang zeiger_{*this};
    Point anfang_;
};

class ZiehArgs : public RoutedEventArgs {
public:
    explicit ZiehArgs(const UI::RoutedEvent<ZiehArgs>& ereignis, Point weg = {}, bool abgebrochen = false)
        : RoutedEventArgs(ereignis, Abgeleitet()), HorizontalChange(weg.X), VerticalChange(weg.Y),
          Canceled(abgebrochen) {}

    /// From the press on, in the coordinates of the window.
    const double HorizontalChange, VerticalChange;
    const bool Canceled;

    /// The same as an element sees it that may be mirrored, turned or stretched; nothing where that has no
    /// sense.
    Point WegIn(const Visual& element) const;
};

} // namespace Tervan::UI::Controls
