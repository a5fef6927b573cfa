#pragma once

#include "ui/core/RoutedEvent.h"
#include "ui/core/eingabe/EingabeEreignis.h"

namespace Tervan::UI::Eingabe {

struct ManipulationVelocities {
    double LinearX = 0, LinearY = 0; // units per second
    double Winkel = 0;               // degrees per second
    double Dehnung = 0;              // natural logarithm of the scale per second
    TERVAN_VERBUND(ManipulationVelocities, LinearX, LinearY, Winkel, Dehnung)
};

/// What fingers have done with an element since they took it. Points and lengths
/// are those of the window.
class ManipulationEventArgs : public RoutedEventArgs {
public:
    Eingabe::ZeigerArt ZeigerArt = Eingabe::ZeigerArt::Touch;
    /// Between the fingers.
    Media::Point Position;
    Media::Point Verschiebung;
    double Skalierung = 1;
    double Drehung = 0; // in degrees

protected:
    using RoutedEventArgs::RoutedEventArgs;
};

class ManipulationStartedEventArgs : public ManipulationEventArgs {
public:
    explicit ManipulationStartedEventArgs(const UI::RoutedEvent<ManipulationStartedEventArgs>& ereignis)
        : ManipulationEventArgs(ereignis, Abgeleitet()) {}
    /// Set by a handler that does not want it.
    bool Abgebrochen = false;
};

class ManipulationDeltaEventArgs : public ManipulationEventArgs {
public:
    explicit ManipulationDeltaEventArgs(const UI::RoutedEvent<ManipulationDeltaEventArgs>& ereignis)
        : ManipulationEventArgs(ereignis, Abgeleitet()) {}
    /// The fingers are gone, and it still moves.
    bool Traege = false;
    /// Set by a handler that has enough.
    bool Abschliessen = false;
    Media::Point DeltaVerschiebung;
    double DeltaSkalierung = 1;
    double DeltaDrehung = 0;
    ManipulationVelocities Geschwindigkeiten;
};

class ManipulationInertiaStartingEventArgs : public ManipulationEventArgs {
public:
    explicit ManipulationInertiaStartingEventArgs(
        const UI::RoutedEvent<ManipulationInertiaStartingEventArgs>& ereignis)
        : ManipulationEventArgs(ereignis, Abgeleitet()) {}
    /// Per second. Handlers may change both.
    double Verzoegerung = 4;
    ManipulationVelocities Geschwindigkeiten;
};

class ManipulationCompletedEventArgs : public ManipulationEventArgs {
public:
    explicit ManipulationCompletedEventArgs(const UI::RoutedEvent<ManipulationCompletedEventArgs>& ereignis)
        : ManipulationEventArgs(ereignis, Abgeleitet()) {}
    bool Traege = false;
    ManipulationVelocities Geschwindigkeiten;
};

class TappedEventArgs : public RoutedEventArgs {
public:
    explicit TappedEventArgs(const UI::RoutedEvent<TappedEventArgs>& ereignis)
        : RoutedEventArgs(ereignis, Abgeleitet()) {}
    Eingabe::ZeigerArt ZeigerArt = Eingabe::ZeigerArt::Maus;
    Media::Point Position; // of the press
};

enum class Wischrichtung : uint8_t { Links, Rechts, Oben, Unten };
TERVAN_AUFZAEHLUNG(Wischrichtung, Links, Rechts, Oben, Unten)

class GewischtEventArgs : public RoutedEventArgs {
public:
    explicit GewischtEventArgs(const UI::RoutedEvent<GewischtEventArgs>& ereignis)
        : RoutedEventArgs(ereignis, Abgeleitet()) {}
    Wischrichtung Richtung = Wischrichtung::Links;
    Eingabe::ZeigerArt ZeigerArt = Eingabe::ZeigerArt::Touch;
    double GeschwindigkeitX = 0, GeschwindigkeitY = 0; // units per second
    Media::Point Start;
};

} // namespace Tervan::UI::Eingabe
