#pragma once

#include "ui/core/RoutedEvent.h"
#include "ui/core/eingabe/EingabeEreignis.h"

namespace Tervan::UI {
class Visual;
}

namespace Tervan::UI::Eingabe {

/// A point of the window in the coordinates of an element; NaN where a transform cannot be undone.
Media::Point VomFensterIn(const Visual& element, Media::Point punkt);
/// A way in the window, as an element sees it that may be mirrored, turned or stretched.
inline Media::Point WegIn(const Visual& element, Media::Point weg) {
    return VomFensterIn(element, weg) - VomFensterIn(element, {});
}

class PointerEventArgs : public RoutedEventArgs {
public:
    explicit PointerEventArgs(const UI::RoutedEvent<PointerEventArgs>& ereignis)
        : RoutedEventArgs(ereignis, Abgeleitet()) {}

    Eingabe::ZeigerArt ZeigerArt = Eingabe::ZeigerArt::Maus;
    /// The buttons that are held after the event.
    ZeigerTasten Tasten = ZeigerTasten::Keine;
    ZeigerTasten GeaenderteTaste = ZeigerTasten::Keine;
    /// For capturing the pointer.
    uint32_t ZeigerId = 0;
    int64_t Zeit = 0;
    float Druck = 0;
    ModifierKeys Modifikatoren = ModifierKeys::None;
    /// In the coordinates of the window.
    Media::Point Position;

    /// In the coordinates of an element, by VomFensterIn.
    Media::Point PositionIn(const Visual& element) const { return VomFensterIn(element, Position); }

protected:
    using RoutedEventArgs::RoutedEventArgs;

private:
    friend class Zeigertafel;
    void Uebernimm(const EingabeEreignis& e);
};

class PointerWheelEventArgs : public PointerEventArgs {
public:
    explicit PointerWheelEventArgs(const UI::RoutedEvent<PointerWheelEventArgs>& ereignis)
        : PointerEventArgs(ereignis, Abgeleitet()) {}

    /// In notches; positive is up and to the right.
    double RadX = 0, RadY = 0;
};

} // namespace Tervan::UI::Eingabe
