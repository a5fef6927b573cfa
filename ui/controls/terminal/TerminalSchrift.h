#pragma once

#include "ui/controls/terminal/TerminalPuffer.h"
#include "ui/media/Matrix.h"
#include "ui/text/TextElement.h"

#include <array>
#include <unordered_map>

namespace Tervan::UI::Controls {

/// The faces in which a terminal view writes, and the size of its cells.
class TerminalSchrift {
public:
    struct Glyphe {
        Ref<Media::Schrift> Schrift;
        int32_t Nummer = 0;
    };

    double Breite = 8, Hoehe = 16, Grundlinie = 12;
    double Groesse = 0;
    /// Stretches the lines of frames, which fonts draw a little less high than a cell, until they meet.
    Media::Matrix Rahmenstreckung;

    /// Takes over what holds for the element. False when nothing has changed.
    bool Lies(const FrameworkElement& element);
    /// How a character is drawn; without a face when there is none.
    const Glyphe& Finde(char32_t zeichen, TerminalMerkmal merkmale, bool fettAlsSchrift);

private:
    Ref<Media::Schrift> Grundschrift(const FrameworkElement& element) const;
    Ref<Media::Schrift> Variante(int gewicht, bool kursiv) const;
    Media::Matrix MissRahmen() const;
    Glyphe Suche(char32_t zeichen, size_t stil) const;

    Ref<Media::Schriftbibliothek> bibliothek_;
    std::array<Ref<Media::Schrift>, 4> schriften_; // regular, bold, italic, both
    std::unordered_map<uint64_t, Glyphe> glyphen_; // by style and character
};

} // namespace Tervan::UI::Controls
