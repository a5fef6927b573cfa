#pragma once

#include "ui/media/Brush.h"

namespace Tervan::UI::Hosts::Drucken {

/// How a PDF file describes a gradient. Colours and alpha are two gradients there; the second serves as a
/// mask for the first.
class PdfVerlauf {
public:
    explicit PdfVerlauf(const Media::GradientBrush& pinsel);

    /// What leads from where both are described to where the brush is; empty when that is the same.
    const std::string& Abbildung() const { return abbildung_; }
    bool IstDurchsichtig() const;
    std::string Farben() const;
    std::string Deckung() const;

private:
    using Operand = std::string (*)(Media::Color);

    void Umreisse(const Media::LinearGradientBrush& pinsel);
    void Umreisse(const Media::RadialGradientBrush& pinsel);
    void LiesStopps(const Media::GradientBrush& pinsel);
    std::string Funktion(Operand operand) const;

    /// The positions of the brush between which the file describes it. Beyond, the last colour goes on.
    double von_, bis_;
    std::vector<Media::GradientStop> stopps_; // from 0 to 1
    std::string abbildung_, form_;
};

/// The same for a mesh of triangles: the properties of a stream, and its content.
struct PdfGitter {
    PdfGitter(const Media::MeshGradientBrush& pinsel, bool deckung);

    std::string Verzeichnis;
    std::string Daten;
};

} // namespace Tervan::UI::Hosts::Drucken
