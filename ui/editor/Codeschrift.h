#pragma once

#include "ui/text/TextElement.h"

namespace Tervan::UI::Controls {

/// The font of a code view, and what is measured in it.
struct Codeschrift {
    Ref<Media::Schriftbibliothek> Bibliothek;
    Ref<Media::Schrift> Schrift; // null where there are no fonts at all
    double Groesse = 0;
    double Zeilenhoehe = 0;
    double Grundlinie = 0; // from the top of a line
    double BreiteM = 0;
    double BreiteLeer = 0;
    double Tabweite = 0; // from one tab stop to the next
    /// That of every printable ASCII character; 0 where they differ.
    double Zelle = 0;

    /// That of the element, or else the first fixed-width one that there is.
    static Codeschrift Lies(const FrameworkElement& element, int32_t tabSize);
    /// Whether the element still has this font.
    bool GiltFuer(const FrameworkElement& element) const;
};

} // namespace Tervan::UI::Controls
