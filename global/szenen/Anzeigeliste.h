#pragma once

#include "global/grafik/Matrix.h"
#include "global/szenen/Seitenszene.h"

#include <map>

/// Pages as elements that know all about their looks, ready to be painted in their order. In points, with the
/// y axis pointing up. None of this changes once it is made.
namespace Tervan::Global::Szenen {

struct AnzeigeFarbe {
    uint8_t R = 0, G = 0, B = 0;
    bool operator==(const AnzeigeFarbe&) const = default;

    /// From 1 (grey), 3 (RGB) or 4 (CMYK) components; black for any other number.
    static AnzeigeFarbe Aus(std::span<const double> komponenten);
};

// Gradients -------------------------------------------------------------------

struct AnzeigeHalt {
    double Position = 0;
    AnzeigeFarbe Farbe;
    bool operator==(const AnzeigeHalt&) const = default;
};

struct AnzeigeAchsenVerlauf {
    double X0 = 0, Y0 = 0, X1 = 0, Y1 = 0;
};
struct AnzeigeKreisVerlauf {
    double X0 = 0, Y0 = 0, R0 = 0, X1 = 0, Y1 = 0, R1 = 0;
};
struct AnzeigeGitterVerlauf {
    std::vector<Grafik::GitterDreieck> Dreiecke;
};

struct AnzeigeVerlauf {
    std::vector<AnzeigeHalt> Halte; ///< by position; meshes have none
    bool ErweiterungAnfang = false, ErweiterungEnde = false;
    std::variant<AnzeigeAchsenVerlauf, AnzeigeKreisVerlauf, AnzeigeGitterVerlauf> Form;
};

// Style -----------------------------------------------------------------------

struct AnzeigeElement;

/// Elements that fill an area again and again, side by side.
struct AnzeigeMuster {
    std::vector<AnzeigeElement> Elemente;
    double X = 0, Y = 0;               ///< where one of them begins
    double SchrittX = 0, SchrittY = 0; ///< to the next
};

/// Elements whose alpha or luminance says how much is seen of others.
struct AnzeigeMaske {
    std::vector<AnzeigeElement> Elemente;
    bool Helligkeit = false;
};

struct AnzeigeStil {
    AnzeigeFarbe Fuellung, Kontur;
    double Linienbreite = 1;
    Zahlen Strichelung; ///< null for a solid line
    double StrichPhase = 0;
    LineCap Linienende = LineCap::Butt;
    LineJoin Linienstoss = LineJoin::Miter;
    double Deckkraft = 1;
    std::u16string_view Mischmodus; ///< empty for the normal one
    Grafik::Matrix Matrix;          ///< from the element to the page
    // These go before the colour.
    Geteilt<AnzeigeVerlauf> FuellVerlauf;
    Geteilt<AnzeigeMuster> FuellMuster;
    Geteilt<AnzeigeMaske> Maske;
    bool operator==(const AnzeigeStil&) const = default;
};

// Elements --------------------------------------------------------------------

enum class PfadSchrittArt : uint8_t { MoveTo, LineTo, CurveTo, ClosePath };

/// Lines and curves end at X3, Y3. Members that a step doesn't use are 0.
struct PfadSchritt {
    PfadSchrittArt Art = PfadSchrittArt::MoveTo;
    double X1 = 0, Y1 = 0, X2 = 0, Y2 = 0, X3 = 0, Y3 = 0;
    bool operator==(const PfadSchritt&) const = default;
};

enum class AnzeigeFormArt : uint8_t {
    Pfad,
    Rechteck, ///< x, y, width, height
    Ellipse,  ///< the same, of the rectangle around it
    Linie,    ///< from x, y to x, y
};

struct Umriss {
    AnzeigeFormArt Art = AnzeigeFormArt::Pfad;
    std::array<double, 4> Werte{};
    std::vector<PfadSchritt> Pfad;
    bool GeradeUngerade = false; ///< how areas that lie in several figures are filled
};

struct AnzeigeForm {
    Szenen::Umriss Umriss;
    bool Fuellen = false, Konturieren = false;
};
/// Nothing is seen outside of it, up to the end of its group.
struct AnzeigeBeschneidung {
    Szenen::Umriss Umriss;
};
/// Ends the last clip that is still open.
struct AnzeigeGruppenEnde {};
struct AnzeigeText {
    std::u16string Text;
    double X = 0, Grundlinie = 0, Groesse = 0;
    AnzeigeFarbe Farbe;
    TextRenderMode Darstellung = TextRenderMode::Fill;
    Geteilt<Fonts::PhysicalFont> Schrift; ///< null for a standard font
    Fonts::StandardFont Standard = Fonts::StandardFont::Helvetica;
    double Breite = 0;
    bool operator==(const AnzeigeText&) const = default;
};
struct AnzeigeBild {
    Bytes Datei; ///< PNG or JPEG
    ImagePlacement Platzierung;
};
struct AnzeigeSvg {
    Bytes Datei;
    double X = 0, Y = 0, Breite = 0, Hoehe = 0;
    bool Einpassen = false; ///< keeps the proportions of the drawing
};
/// Covers all that is not clipped away.
struct AnzeigeVerlaufsFlaeche {
    Geteilt<AnzeigeVerlauf> Verlauf;
};

struct AnzeigeElement {
    int32_t Folge = 0; ///< in which place it was made
    AnzeigeStil Stil;
    std::variant<AnzeigeForm, AnzeigeBeschneidung, AnzeigeGruppenEnde, AnzeigeText, AnzeigeBild, AnzeigeSvg,
                 AnzeigeVerlaufsFlaeche>
        Inhalt;
};

/// What a page could not show, and how often.
using Funde = std::map<std::u16string, int32_t, std::less<>>;

struct Anzeigeliste {
    double Breite = 0, Hoehe = 0;
    std::vector<AnzeigeElement> Elemente;
    Szenen::Funde Funde;
};

} // namespace Tervan::Global::Szenen
