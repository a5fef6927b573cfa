#pragma once

#include "ui/media/Brush.h"
#include "ui/media/PathGeometry.h"

namespace Tervan::UI::Controls {

/// What the colour areas and rails of all controls are painted with. Each is made once, when it is first
/// needed, and stays. The shapes are of size 1: who draws them scales.
struct Farbvorrat {
    using Pinsel = const Ref<Media::Brush>&;
    using Form = const Ref<Media::PathGeometry>&;

    /// The full colour of a hue, in whole degrees.
    static Pinsel Farbton(double grad);
    /// Black that covers so much, from 0 to 1.
    static Pinsel Abdunkeln(double anteil);
    /// White that does.
    static Pinsel Aufhellen(double anteil);

    static Form Quadrat();
    /// Around the origin.
    static Form Kreis();
    /// The sectors of that circle for each degree, counter-clockwise from the right. Neighbours overlap, so
    /// that no seams show.
    static const std::vector<Ref<Media::PathGeometry>>& Keile();
    /// Every other square of a chequered area, beginning at the left top.
    static Ref<Media::PathGeometry> Schachbrett(const Media::Rect& flaeche, double zelle);

    static Pinsel WeissNachRechts();
    static Pinsel WeissNachUnten();
    static Pinsel SchwarzNachUnten();
    static Pinsel Farbband();
    static Pinsel WeissVonDerMitte();
    /// All hues from 0 to 360 degrees, for gradients from 0 to 1.
    static std::vector<Media::GradientStop> Regenbogen(double saettigung = 1, double helligkeit = 1);
};

} // namespace Tervan::UI::Controls
