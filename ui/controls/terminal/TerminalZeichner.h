#pragma once

#include "ui/controls/terminal/TerminalFarbschema.h"
#include "ui/controls/terminal/TerminalSchrift.h"
#include "ui/media/DrawingContext.h"

namespace Tervan::UI::Controls {

/// Columns of a line, from `Von` to before `Bis`.
struct TerminalSpanne {
    int Von = 0, Bis = 0;
    /// Those of the character that stands in a column.
    static TerminalSpanne Zeichen(const TerminalZeile& zeile, int spalte);
    bool Enthaelt(int spalte) const { return spalte >= Von && spalte < Bis; }
    friend bool operator==(TerminalSpanne, TerminalSpanne) = default;
};

/// Draws the lines of a terminal.
class TerminalZeichner {
public:
    TerminalSchrift Schrift;
    Ref<TerminalFarbschema> Farbschema = TerminalFarbschema::Dunkel();
    bool Umgekehrt = false; ///< foreground and background change places
    bool FettAlsFarbe = true;
    bool FettAlsSchrift = true;
    bool BlinktAus = false; ///< blinking characters are dark now
    double Skalierung = 1;  ///< device pixels for one unit: coloured cells meet at whole ones

    Media::Color Vordergrund() const { return Umgekehrt ? Farbschema->Hintergrund : Farbschema->Vordergrund; }
    Media::Color Hintergrund() const { return Umgekehrt ? Farbschema->Vordergrund : Farbschema->Hintergrund; }

    void ZeichneZeile(Media::DrawingContext& ziel, const TerminalZeile& zeile, TerminalSpanne auswahl);
    /// The character of a cell alone, at the origin.
    void ZeichneZelle(Media::DrawingContext& ziel, const TerminalZeile& zeile, int spalte,
                      Media::Color farbe);
    /// A text that is not on the screen yet, one character behind the other.
    void ZeichneText(Media::DrawingContext& ziel, std::u16string_view text, Media::Color farbe);

private:
    /// Glyphs of one face and one colour.
    struct Lauf {
        Ref<Media::Schrift> Schrift;
        Media::Color Farbe;
        bool Linien = false; ///< characters that frames are made of; they have to meet
        std::vector<int32_t> Glyphen;
        std::vector<Media::Point> Orte;
    };

    Media::Color Textfarbe(const TerminalZelle& zelle) const;
    Media::Color Flaechenfarbe(const TerminalZelle& zelle) const;
    void ZeichneFlaechen(Media::DrawingContext& ziel, const TerminalZeile& zeile,
                         TerminalSpanne auswahl) const;
    bool ZeichneBlock(Media::DrawingContext& ziel, char32_t zeichen, double x, Media::Color farbe) const;
    Media::Rect Flaeche(double links, double oben, double rechts, double unten) const;
    void ZeichneStriche(Media::DrawingContext& ziel, const TerminalZeile& zeile) const;
    void Setze(Media::DrawingContext& ziel, const TerminalZeile& zeile, int spalte, double x,
               Media::Color farbe);
    void Setze(Media::DrawingContext& ziel, char32_t zeichen, TerminalMerkmal merkmale, double x,
               Media::Color farbe);
    void Schliesse(Media::DrawingContext& ziel);

    Lauf lauf_;
};

} // namespace Tervan::UI::Controls
