#pragma once

#include "ui/media/schrift/Absatz.h"

namespace Tervan::UI::Media {

/// Puts one line of a paragraph into a layout: its glyphs, from the left, and the edges
/// of its characters.
class Zeilensatz {
public:
    /// The characters on the line. Those from `Sichtbar` on are white space that hangs over its end.
    struct Teil {
        int Ab, Sichtbar, Bis;
    };
    /// Memory for one line after the other.
    struct Platz {
        std::vector<uint8_t> Ebenen;
        std::vector<int> Ordnung;
        std::vector<Global::Text::ShapedGlyph> Glyphen;
    };

    /// The line is the last one of `inhalt`, and all in front of it is there.
    Zeilensatz(const Absatz& absatz, Teil teil, TextLayout::Inhalt& inhalt, Platz& platz)
        : absatz_(absatz), teil_(teil), inhalt_(inhalt), zeile_(inhalt.Zeilen.back()), platz_(platz) {}

    /// Makes each white space wider by `zusatz`.
    void Setze(double zusatz);

private:
    TextLayout::Zeichenlage& Lage(int zeichen) { return inhalt_.Zeichen[size_t(absatz_.Ort(zeichen))]; }
    void BeginneKanten();
    void SetzeStueck(const Absatz::Stueck& stueck, double zusatz);
    void ErgaenzeKanten();
    void Teile(int ab, int bis);
    void SetzeZweiteHaelften();
    void SetzeUeberhang();

    const Absatz& absatz_;
    Teil teil_;
    TextLayout::Inhalt& inhalt_;
    TextZeile& zeile_;
    Platz& platz_;
};

} // namespace Tervan::UI::Media
