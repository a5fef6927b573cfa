/*
 * Describes gradients and triangle meshes as PDF shadings. The constructor of PdfVerlauf first
 * settles the range from von_ to bis_, then writes the geometry into form_, and last fits the
 * stops to that range, since the geometry may still narrow it. Farben and Deckung join the same
 * form_ with functions for colour or alpha, so that the mask covers its gradient exactly.
 * PdfGitter does the same for meshes with binary data, one object for colour and one for alpha.
 */
#include "ui/hosts/druck/PdfVerlauf.h"

#include "basis/speicher/Bytes.h"
#include "ui/hosts/druck/PdfVektor.h"

namespace Tervan::UI::Hosts::Drucken {

using Media::Color;
using Media::GradientStop;
using Media::Point;

namespace {

std::string Deckungsoperand(Color farbe) { return PdfVektor::Z(farbe.A / 255.0); }

// Two colours at one position: the gradient jumps there.
bool HatHarteKante(const GradientStop& a, const GradientStop& b) {
    return a.Offset == b.Offset && !(a.Color == b.Color);
}

} // namespace

// Gradients -----------------------------------------------------------------------------

PdfVerlauf::PdfVerlauf(const Media::GradientBrush& pinsel) {
    // Where colours go on beyond the ends, stops there count too. A colour that is seen only beyond an end
    // needs a stretch of its own.
    constexpr double rand = 0.001;
    auto stopps = pinsel.Stops();
    bool mehrere = stopps.size() > 1;
    // With red and blue both at 0, red is seen only before the start. The range then begins at
    // -0.001, which leaves red a stretch that survives rounding to four decimals.
    double vorn = mehrere && HatHarteKante(stopps[0], stopps[1]) ? rand : 0;
    double hinten = mehrere && HatHarteKante(stopps.end()[-2], stopps.back()) ? rand : 0;
    von_ = pinsel.ErweiterungAnfang() ? std::min(0.0, stopps.front().Offset - vorn) : 0;
    bis_ = pinsel.ErweiterungEnde() ? std::max(1.0, stopps.back().Offset + hinten) : 1;

    if (auto* linear = Als<Media::LinearGradientBrush>(&pinsel))
        Umreisse(*linear);
    else if (auto* radial = Als<Media::RadialGradientBrush>(&pinsel))
        Umreisse(*radial);
    auto jaNein = [](bool wert) { return wert ? "true" : "false"; };
    // Closes the list of coordinates that Umreisse has left open, so the brush has to be linear or
    // radial.
    form_ = form_ + "] /Extend [" + jaNein(pinsel.ErweiterungAnfang()) + " " +
            jaNein(pinsel.ErweiterungEnde()) + "]";
    // Must follow Umreisse, which may still change von_ and bis_ for a radial brush.
    LiesStopps(pinsel);
}

void PdfVerlauf::Umreisse(const Media::LinearGradientBrush& pinsel) {
    Point start = pinsel.StartPoint(), weg = pinsel.EndPoint() - start;
    // The ends move with the range: from x = 0 to 100 with bis_ = 1.5, the second point is at 150.
    form_ = "/ShadingType 2 /Coords [" + PdfVektor::Punkt(start + von_ * weg) + " " +
            PdfVektor::Punkt(start + bis_ * weg);
}

/// Pages know circles alone: the ellipse becomes the unit circle.
void PdfVerlauf::Umreisse(const Media::RadialGradientBrush& pinsel) {
    Point mitte = pinsel.Center(), ursprung = pinsel.GradientOrigin() - mitte;
    // Both radii must be above 0, as kreis divides by them. The radius r + (1 - r) * t reaches 0
    // at -r / (1 - r), which limits the range: for r = 0.2 at t = -0.25, for r = 1.5 at t = 3.
    // With r = 1 it stays the same and sets no limit.
    double rx = pinsel.RadiusX(), ry = pinsel.RadiusY(), r = pinsel.Anfangsradius();
    abbildung_ = PdfVektor::Matrix({rx, 0, 0, ry, mitte.X, mitte.Y}) + " cm ";
    // No circle is smaller than a point.
    if (r < 1)
        von_ = std::max(von_, -r / (1 - r));
    else if (r > 1)
        bis_ = std::min(bis_, r / (r - 1));
    // At t = 0 the circle lies around the origin of the gradient with radius r, at t = 1 it is the
    // unit circle.
    auto kreis = [&](double t) {
        return PdfVektor::Punkt({(1 - t) * ursprung.X / rx, (1 - t) * ursprung.Y / ry}) + " " +
               PdfVektor::Z(r + (1 - r) * t);
    };
    form_ = "/ShadingType 3 /Coords [" + kreis(von_) + " " + kreis(bis_);
}

void PdfVerlauf::LiesStopps(const Media::GradientBrush& pinsel) {
    // Stops outside the range are dropped, and its ends get the colour the brush has there.
    // Positions are then scaled to 0 to 1: in a range from -0.25 to 1, a stop at 0.5 moves to 0.6.
    for (const GradientStop& stopp : pinsel.Stops())
        if (stopp.Offset >= von_ && stopp.Offset <= bis_)
            stopps_.push_back(stopp);
    if (stopps_.empty() || stopps_.front().Offset > von_)
        stopps_.insert(stopps_.begin(), {von_, pinsel.ColorAt(von_)});
    if (stopps_.back().Offset < bis_)
        stopps_.push_back({bis_, pinsel.ColorAt(bis_)});
    // As exact as the numbers in the file, where no stretch may be without length.
    for (GradientStop& stopp : stopps_)
        stopp.Offset = RundeGerade((stopp.Offset - von_) / (bis_ - von_) * 10'000) / 10'000;
}

bool PdfVerlauf::IstDurchsichtig() const {
    return std::ranges::any_of(stopps_, [](const GradientStop& stopp) { return stopp.Color.A < 255; });
}

std::string PdfVerlauf::Farben() const {
    return "<< " + form_ + " /ColorSpace /DeviceRGB /Function " + Funktion(PdfVektor::Rgb) + " >>";
}

std::string PdfVerlauf::Deckung() const {
    return "<< " + form_ + " /ColorSpace /DeviceGray /Function " + Funktion(Deckungsoperand) + " >>";
}

/// One function for each stretch between two stops, and one that chooses among them.
std::string PdfVerlauf::Funktion(Operand operand) const {
    std::string funktionen, grenzen, kodierung;
    int anzahl = 0;
    for (size_t i = 1; i < stopps_.size(); i++) {
        const GradientStop &a = stopps_[i - 1], &b = stopps_[i];
        // Stops at the same place, also those that only rounding brought together, form no
        // stretch. The next one starts with the later colour, which keeps the jump.
        if (!(a.Offset < b.Offset))
            continue;
        // Only inner borders are listed, one fewer than functions: stops at 0, 0.5 and 1 give two
        // functions and the bound 0.5.
        if (anzahl++ > 0) {
            funktionen += " ";
            grenzen += (grenzen.empty() ? "" : " ") + PdfVektor::Z(a.Offset);
        }
        funktionen += "<< /FunctionType 2 /Domain [0 1] /C0 [" + operand(a.Color) + "] /C1 [" +
                      operand(b.Color) + "] /N 1 >>";
        kodierung += "0 1 ";
    }
    // A single stretch already runs from 0 to 1 and needs nothing to choose among.
    if (anzahl == 1)
        return funktionen;
    return "<< /FunctionType 3 /Domain [0 1] /Functions [" + funktionen + "] /Bounds [" + grenzen +
           "] /Encode [" + kodierung + "] >>";
}

// Meshes ------------------------------------------------------------------------------------

PdfGitter::PdfGitter(const Media::MeshGradientBrush& pinsel, bool deckung) {
    constexpr double weit = 1e6;
    double links = weit, oben = weit, rechts = -weit, unten = -weit;
    std::vector<const Media::MeshTriangle*> dreiecke;
    for (const Media::MeshTriangle& t : pinsel.Triangles()) {
        // One coordinate that is infinite or NaN spoils the sum. This comes first because minmax
        // gives no useful order with NaN.
        if (!(t.A + t.B + t.C).IstEndlich())
            continue;
        auto [x, y] = std::pair(std::minmax({t.A.X, t.B.X, t.C.X}), std::minmax({t.A.Y, t.B.Y, t.C.Y}));
        if (!(x.first >= -weit && x.second <= weit && y.first >= -weit && y.second <= weit))
            continue;
        dreiecke.push_back(&t);
        // Whole numbers are written exactly in Decode, and the added 1 keeps the extent above
        // zero: 2.3 to 7 becomes 2 to 8. So anteil never divides by zero and stays below the
        // largest value.
        links = std::min(links, std::floor(x.first));
        rechts = std::max(rechts, std::floor(x.second) + 1);
        oben = std::min(oben, std::floor(y.first));
        unten = std::max(unten, std::floor(y.second) + 1);
    }

    std::vector<uint8_t> daten;
    auto ecke = [&](Point p, Color farbe) {
        auto anteil = [](double wert, double von, double bis) {
            return Ganz<uint32_t>((wert - von) / (bis - von) * std::numeric_limits<uint32_t>::max());
        };
        // A corner takes 12 bytes with colours and 10 with alpha: the flag, two coordinates of 4
        // bytes, and 3 or 1 components. The bit counts in Verzeichnis must agree with this.
        daten.push_back(0); // the triangle shares no side with the one before
        BigEndian::Haenge<uint32_t>(daten, anteil(p.X, links, rechts));
        BigEndian::Haenge<uint32_t>(daten, anteil(p.Y, oben, unten));
        if (deckung)
            daten.push_back(farbe.A);
        else
            daten.insert(daten.end(), {farbe.R, farbe.G, farbe.B});
    };
    for (auto* t : dreiecke) {
        ecke(t->A, t->ColorA);
        ecke(t->B, t->ColorB);
        ecke(t->C, t->ColorC);
    }
    Daten.assign(daten.begin(), daten.end());
    // Decode leads the stored integers back to coordinates, so it needs the very limits that
    // anteil used.
    Verzeichnis = std::string("/ShadingType 4 /ColorSpace ") + (deckung ? "/DeviceGray" : "/DeviceRGB") +
                  " /BitsPerCoordinate 32 /BitsPerComponent 8 /BitsPerFlag 8 /Decode [" +
                  PdfVektor::Punkt({links, rechts}) + " " + PdfVektor::Punkt({oben, unten}) +
                  (deckung ? " 0 1]" : " 0 1 0 1 0 1]");
}

} // namespace Tervan::UI::Hosts::Drucken
