#pragma once

#include "ui/core/eingabe/ITaktTeilnehmer.h"

#include <optional>

namespace Tervan::UI {
class UIElement;
}
namespace Tervan::UI::Eingabe {
class EingabeVerwaltung;
}

namespace Tervan::UI::Controls {

/// The time of a movement that goes with the frames of a window.
class Ablauf {
public:
    /// Whether the element can move now: it stands in a window, and the user likes movement.
    static bool Moeglich(const UIElement& element);

    /// Starts anew. The element is asked with each frame from now on.
    void Beginne(Eingabe::ITaktTeilnehmer& element, double dauer);
    void Beende(Eingabe::ITaktTeilnehmer& element);
    bool Laeuft() const { return eingabe_ != nullptr; }

    /// How far it is, from 0 to 1. It is over, too, when the element has left its window or the clock stands
    /// still.
    double Anteil(const UIElement& element, int64_t zeit);

private:
    Eingabe::EingabeVerwaltung* eingabe_ = nullptr; // only compared once the element may have left its window
    double dauer_ = 0;                              // in milliseconds
    std::optional<int64_t> beginn_;                 // the first frame
    int stillstand_ = 0;
};

} // namespace Tervan::UI::Controls
