/*
 * Turns rows of terminal cells into drawing commands: first the backgrounds, then the characters,
 * then the strokes under, through and above them. Characters gather in `lauf_` until face, colour
 * or kind changes, and `Schliesse` then puts them out as one glyph run. As `lauf_` outlives a
 * call, the public drawing methods close it before they return. Block characters skip the fonts
 * and become rectangles, through the same rounding to device pixels that the backgrounds use.
 */
#include "ui/controls/terminal/TerminalZeichner.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Arithmetik.h"
#include "global/terminal/Zeichenbreite.h"
#include "ui/core/UIElement.h"
#include "ui/media/GlyphRun.h"
#include "ui/media/schrift/Schrift.h"

namespace Tervan::UI::Controls {

using Media::Color;
using Media::DrawingContext;

namespace {

using enum TerminalMerkmal;

/// Lines, corners and blocks.
bool IstLinie(char32_t c) { return c >= 0x2500 && c <= 0x259F; }

Ref<Media::Brush> Pinsel(Color farbe) { return Neu<Media::SolidColorBrush>(farbe); }

/// The parts of a cell that a character fills, from its left top, in eighths.
struct Block {
    // An entry with `Rechts` at 0 is unused; the drawing code relies on that to tell one part from
    // two.
    int Links, Oben, Rechts, Unten;
};

/// Up to two; empty for those that are no blocks, or shaded ones.
std::array<Block, 2> BloeckeVon(char32_t c) {
    constexpr Block Oben{0, 0, 8, 4}, Unten{0, 4, 8, 8};
    constexpr Block LinksOben{0, 0, 4, 4}, RechtsOben{4, 0, 8, 4}, LinksUnten{0, 4, 4, 8},
        RechtsUnten{4, 4, 8, 8};
    // In the order of the code points from 0x2596 on, which index it directly. Three quarters are
    // made of a half and a quarter, so two parts are enough.
    constexpr std::array<Block, 2> Viertel[] = {{LinksUnten},
                                                {RechtsUnten},
                                                {LinksOben},
                                                {LinksOben, Unten},
                                                {LinksOben, RechtsUnten},
                                                {Oben, LinksUnten},
                                                {Oben, RechtsUnten},
                                                {RechtsOben},
                                                {RechtsOben, LinksUnten},
                                                {RechtsOben, Unten}};
    // These grow from the bottom: 0x2584 begins at 0x2588 - 0x2584 = 4 eighths and fills the lower
    // half, 0x2588 begins at 0 and fills the cell.
    if (c >= 0x2581 && c <= 0x2588)
        return {Block{0, 0x2588 - int(c), 8, 8}};
    // These shrink towards the left: 0x2589 is 7 eighths wide, 0x258F one.
    if (c >= 0x2589 && c <= 0x258F)
        return {Block{0, 0, 0x2590 - int(c), 8}};
    if (c >= 0x2596 && c <= 0x259F)
        return Viertel[c - 0x2596];
    switch (c) {
    case 0x2580:
        return {Oben};
    case 0x2590:
        return {Block{4, 0, 8, 8}};
    case 0x2594:
        return {Block{0, 0, 8, 1}};
    case 0x2595:
        return {Block{7, 0, 8, 8}};
    }
    // Shades and frame lines end here and are left to the font.
    return {};
}

} // namespace

// Either half of a wide character gives the same span: if it stands in columns 4 and 5, both 4 and
// 5 yield 4 to 6. The column has to lie within the line, as it is used as an index unchecked.
TerminalSpanne TerminalSpanne::Zeichen(const TerminalZeile& zeile, int spalte) {
    const int von = spalte > 0 && zeile.Zellen[spalte].IstFortsetzung() ? spalte - 1 : spalte;
    const bool breit = von + 1 < zeile.Breite() && zeile.Zellen[von + 1].IstFortsetzung();
    return {von, von + (breit ? 2 : 1)};
}

void TerminalZeichner::ZeichneZeile(DrawingContext& ziel, const TerminalZeile& zeile,
                                    TerminalSpanne auswahl) {
    const auto art = zeile.Zeilenart;
    if (art != TerminalZeile::Normal) {
        const double hoch = art == TerminalZeile::DoppeltBreit ? 1 : 2;
        // The lower half is the same text at twice the height, moved up by one row: y becomes 2y -
        // height, so what lies between half the height and the full height fills the row.
        ziel.PushTransform({2, 0, 0, hoch, 0, art == TerminalZeile::DoppeltHochUnten ? -Schrift.Hoehe : 0});
    }
    // Backgrounds of the whole line come first; drawn cell by cell, they would cover what a glyph
    // puts into its neighbour's cell.
    ZeichneFlaechen(ziel, zeile, auswahl);
    for (int i = 0; i < zeile.Breite(); i++) {
        const TerminalZelle& zelle = zeile.Zellen[i];
        // Hidden and blinked out characters lose just their glyph. Their background and strokes
        // are drawn all the same.
        if (zelle.Zeichen > 0 && !Hat(zelle.Merkmale, Verborgen) &&
            !(BlinktAus && Hat(zelle.Merkmale, Blinkend)))
            Setze(ziel, zeile, i, i * Schrift.Breite, Textfarbe(zelle));
    }
    // The open run must go out before the transform is popped, or its glyphs would be drawn
    // without it. It also puts the strokes above the letters.
    Schliesse(ziel);
    ZeichneStriche(ziel, zeile);
    if (art != TerminalZeile::Normal)
        ziel.Pop();
}

// The colour comes from the caller, and neither the cell's own colours nor `BlinktAus` count here.
void TerminalZeichner::ZeichneZelle(DrawingContext& ziel, const TerminalZeile& zeile, int spalte,
                                    Color farbe) {
    if (zeile.Zellen[spalte].Zeichen > 0 && !Hat(zeile.Zellen[spalte].Merkmale, Verborgen))
        Setze(ziel, zeile, spalte, 0, farbe);
    Schliesse(ziel);
}

void TerminalZeichner::ZeichneText(DrawingContext& ziel, std::u16string_view text, Color farbe) {
    double x = 0;
    for (char32_t c : Skalare(text)) {
        const int breite = Global::Terminal::Zeichenbreite::Von(c, false);
        if (breite > 0)
            Setze(ziel, c, Keine, x, farbe);
        x += breite * Schrift.Breite;
    }
    Schliesse(ziel);
}

// Colours -----------------------------------------------------------------------------------

Color TerminalZeichner::Textfarbe(const TerminalZelle& zelle) const {
    // The defaults passed along already follow the reversal of the whole view, so a reversed cell
    // in a reversed view looks plain again. `TerminalMerkmal::` is needed because the member
    // `Umgekehrt` hides the enumerator.
    Color farbe =
        Hat(zelle.Merkmale, TerminalMerkmal::Umgekehrt)
            ? Farbschema->Von(zelle.Hintergrund, Hintergrund(), false)
            : Farbschema->Von(zelle.Vordergrund, Vordergrund(), FettAlsFarbe && Hat(zelle.Merkmale, Fett));
    // Faint text keeps two thirds of each channel, 255 becoming 170. The product is computed as
    // int and cannot overflow a byte.
    if (Hat(zelle.Merkmale, Schwach))
        farbe = {255, uint8_t(farbe.R * 2 / 3), uint8_t(farbe.G * 2 / 3), uint8_t(farbe.B * 2 / 3)};
    return farbe;
}

// The counterpart of `Textfarbe`, with the roles exchanged; faintness does not reach the
// background.
Color TerminalZeichner::Flaechenfarbe(const TerminalZelle& zelle) const {
    return Hat(zelle.Merkmale, TerminalMerkmal::Umgekehrt)
               ? Farbschema->Von(zelle.Vordergrund, Vordergrund(), FettAlsFarbe && Hat(zelle.Merkmale, Fett))
               : Farbschema->Von(zelle.Hintergrund, Hintergrund(), false);
}

// Parts of a line ---------------------------------------------------------------------------

/// Neighbours of one colour become one rectangle; what looks like the view itself is left out.
void TerminalZeichner::ZeichneFlaechen(DrawingContext& ziel, const TerminalZeile& zeile,
                                       TerminalSpanne auswahl) const {
    auto farbeVon = [&](int i) {
        return auswahl.Enthaelt(i) ? Farbschema->Auswahl : Flaechenfarbe(zeile.Zellen[i]);
    };
    for (int i = 0, ende; i < zeile.Breite(); i = ende) {
        const Color farbe = farbeVon(i);
        // Starting at i + 1 makes a run at least one cell long, so the outer loop moves on. Red,
        // red, plain gives one rectangle over columns 0 and 1.
        for (ende = i + 1; ende < zeile.Breite() && farbeVon(ende) == farbe; ende++)
            ;
        if (farbe != Hintergrund())
            ziel.DrawRectangle(Pinsel(farbe), nullptr,
                               Flaeche(i * Schrift.Breite, 0, ende * Schrift.Breite, Schrift.Hoehe));
    }
}

/// A part of the row with its edges on whole device pixels. Rows may be a pixel higher than others; what is
/// too much, they cut off.
Media::Rect TerminalZeichner::Flaeche(double links, double oben, double rechts, double unten) const {
    auto kante = [&](double ort) { return UIElement::AufPixel(ort, Skalierung); };
    // The edges are rounded, not the width, so the right edge of one part is the left edge of the
    // next. At scale 1, cells 7.4 wide come out 7 or 8 wide, without a gap.
    const double x = kante(links), y = kante(oben);
    return {x, y, kante(rechts) - x, (unten < Schrift.Hoehe ? kante(unten) : Schrift.Hoehe + 1) - y};
}

/// Fonts draw blocks with soft edges, which show where two meet.
bool TerminalZeichner::ZeichneBlock(DrawingContext& ziel, char32_t zeichen, double x, Color farbe) const {
    const auto bloecke = BloeckeVon(zeichen);
    // Eight times an eighth gives back the full height exactly, so a part that reaches the bottom
    // is seen as such in `Flaeche` and gets the extra unit there.
    const double breite = Schrift.Breite / 8, hoehe = Schrift.Hoehe / 8;
    for (const Block& b : bloecke)
        if (b.Rechts > 0)
            ziel.DrawRectangle(
                Pinsel(farbe), nullptr,
                Flaeche(x + b.Links * breite, b.Oben * hoehe, x + b.Rechts * breite, b.Unten * hoehe));
    // False sends the caller to the font.
    return bloecke[0].Rechts > 0;
}

void TerminalZeichner::ZeichneStriche(DrawingContext& ziel, const TerminalZeile& zeile) const {
    constexpr auto Alle = Unterstrichen | DoppeltUnterstrichen | Durchgestrichen | Ueberstrichen;
    // One unit below the baseline, but within the row: height 16 and baseline 12 give 13, and a
    // second line at 15.
    const double unten = Schrift.Hoehe - 1, strich = Min(Schrift.Grundlinie + 1, unten);
    for (int i = 0, ende; i < zeile.Breite(); i = ende) {
        const auto merkmale = zeile.Zellen[i].Merkmale & Alle;
        const Color farbe = Textfarbe(zeile.Zellen[i]);
        // The colour counts too, since a stroke has the colour of its text. Stretches without
        // strokes form runs as well and draw nothing.
        for (ende = i + 1; ende < zeile.Breite() && (zeile.Zellen[ende].Merkmale & Alle) == merkmale &&
                           Textfarbe(zeile.Zellen[ende]) == farbe;
             ende++)
            ;
        auto ziehe = [&](double y) {
            // Just the horizontal edges are used from this; height and place come from the stroke.
            const auto r = Flaeche(i * Schrift.Breite, 0, ende * Schrift.Breite, 0);
            ziel.DrawRectangle(Pinsel(farbe), nullptr, {r.X, y, r.Width, 1});
        };
        if (Hat(merkmale, Unterstrichen) || Hat(merkmale, DoppeltUnterstrichen))
            ziehe(strich);
        if (Hat(merkmale, DoppeltUnterstrichen))
            ziehe(Min(strich + 2, unten));
        // With a baseline of 12 this is 7.8 and becomes 8.
        if (Hat(merkmale, Durchgestrichen))
            ziehe(RundeGerade(0.65 * Schrift.Grundlinie));
        if (Hat(merkmale, Ueberstrichen))
            ziehe(0);
    }
}

// Characters --------------------------------------------------------------------------------

/// With what is attached to the character. Fonts draw such marks to the left of where the next character
/// begins, or give them a cell of their own.
void TerminalZeichner::Setze(DrawingContext& ziel, const TerminalZeile& zeile, int spalte, double x,
                             Color farbe) {
    const TerminalZelle& zelle = zeile.Zellen[spalte];
    const auto zusatz = zeile.Zusaetze.find(spalte);
    const bool allein = zusatz == zeile.Zusaetze.end();
    // With marks attached, even a space or a block goes through the font, because the marks join
    // the run that the base character has just set up.
    if (allein && (zelle.Zeichen == ' ' || ZeichneBlock(ziel, zelle.Zeichen, x, farbe)))
        return;
    Setze(ziel, char32_t(zelle.Zeichen), zelle.Merkmale, x, farbe);
    if (allein || !lauf_.Schrift)
        return;
    const auto& font = lauf_.Schrift->Font();
    const auto spalten = TerminalSpanne::Zeichen(zeile, spalte);
    // A mark is placed so that its advance ends where the character's cells end. With a cell from
    // 24 to 32, a mark 8 wide begins at 24, and one without an advance at 32, from where it
    // reaches back to the left.
    const double ende = x + (spalten.Bis - spalten.Von) * Schrift.Breite;
    for (char32_t c : Skalare(zusatz->second))
        if (int32_t glyphe = font.GidForCodepoint(c)) {
            lauf_.Glyphen.push_back(glyphe);
            lauf_.Orte.push_back({ende - Schrift.Groesse * font.AdvanceWidth(glyphe) / font.UnitsPerEm(), 0});
        }
}

void TerminalZeichner::Setze(DrawingContext& ziel, char32_t zeichen, TerminalMerkmal merkmale, double x,
                             Color farbe) {
    const auto& glyphe = Schrift.Finde(zeichen, merkmale, FettAlsSchrift);
    // The old run has to be drawn before its face, colour and kind are overwritten below.
    if (glyphe.Schrift != lauf_.Schrift || farbe != lauf_.Farbe || IstLinie(zeichen) != lauf_.Linien)
        Schliesse(ziel);
    lauf_.Schrift = glyphe.Schrift;
    lauf_.Farbe = farbe;
    lauf_.Linien = IstLinie(zeichen);
    lauf_.Glyphen.push_back(glyphe.Nummer);
    lauf_.Orte.push_back({x, 0});
}

void TerminalZeichner::Schliesse(DrawingContext& ziel) {
    if (!lauf_.Schrift || lauf_.Glyphen.empty())
        return;
    // The stretch applies to a whole run, which is why frame characters do not share one with
    // letters.
    if (lauf_.Linien)
        ziel.PushTransform(Schrift.Rahmenstreckung);
    ziel.DrawGlyphRun(Pinsel(lauf_.Farbe),
                      Neu<Media::GlyphRun>(lauf_.Schrift, Schrift.Groesse,
                                           Media::Point{0, Schrift.Grundlinie}, lauf_.Glyphen, lauf_.Orte));
    if (lauf_.Linien)
        ziel.Pop();
    // Face and colour stay, so the next character that matches them goes on without another close.
    lauf_.Glyphen.clear();
    lauf_.Orte.clear();
}

} // namespace Tervan::UI::Controls
