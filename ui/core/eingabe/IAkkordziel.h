#pragma once

#include "ui/core/eingabe/KeyGesture.h"

namespace Tervan::UI::Eingabe {

/// An element that knows commands of two strokes, such as Ctrl+K Ctrl+C. The window has one pending first
/// stroke; whoever knows it calls EingabeVerwaltung::BeginneAkkord when it is pressed. The second one is no
/// key press for anybody: it is offered to these elements, from the one with the keyboard upwards.
class IAkkordziel {
public:
    /// True when the two are a command here, or the user has been told that they are none. If nobody says so,
    /// the second stroke counts as an ordinary key.
    virtual bool Vollende(const KeyGesture& erste, const KeyGesture& zweite) = 0;
    /// A first stroke is pending now; with null, it no longer is.
    virtual void AkkordWartet(const KeyGesture* erste) { (void)erste; }

protected:
    ~IAkkordziel() = default;
};

} // namespace Tervan::UI::Eingabe
