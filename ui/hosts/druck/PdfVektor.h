#pragma once

#include "ui/hosts/druck/IPdfMittel.h"
#include "ui/media/DrawingList.h"

namespace Tervan::UI::Hosts::Drucken {

/// Says in the language of PDF pages what a recording draws.
class PdfVektor {
public:
    /// The content of a page of this height in points, with the recording in its upper left corner.
    static std::string Seite(const Media::DrawingList& liste, double hoehe, IPdfMittel& mittel);

    // Numbers as PDF files have them: up to four decimals, blanks between them.

    static std::string Z(double zahl);
    static std::string Punkt(Media::Point punkt);
    static std::string Matrix(const Media::Matrix& matrix);
    static std::string Rgb(Media::Color farbe);

private:
    /// A push whose pop is still to come.
    struct Stufe {
        enum class Art : uint8_t { Zustand, Gruppe, Uebergangen };
        Art Art;
        const Media::DrawingCommand* Push = nullptr;
        std::string Davor = {}; // of a group: the content into which it will be painted
    };

    explicit PdfVektor(IPdfMittel& mittel) : mittel_(mittel) {}

    void Inhalt(const Media::DrawingList& liste);
    Stufe Beginne(const Media::DrawingCommand& push);
    void Beende(Stufe stufe);
    void SchliesseGruppe(const Media::DrawingCommand& push, std::string inhalt);
    std::string Gruppenzustand(const Media::DrawingCommand& push);

    void Geometrie(const Media::PathGeometry& form, Media::Brush* pinsel, const Media::Pen* stift);
    void Fuelle(const Media::PathGeometry& form, Media::Brush& pinsel);
    void Konturiere(const Media::PathGeometry& form, const Media::Pen& stift);
    void Strich(const Media::PathGeometry& form, const Media::Pen& stift, Media::Color farbe);
    void Muster(const Media::Pen& stift);
    void Pfad(const Media::PathGeometry& form);
    void Flaeche(Media::Brush& verlauf);
    void Farbe(Media::Color farbe, std::string_view operation);
    void Bild(Media::BitmapSource& bild, const Media::Matrix& einheitsquadrat);

    void Text(const Media::GlyphRun& lauf, Media::Brush& pinsel);
    void Schriftzug(const Media::GlyphRun& lauf, Media::Schrift& schrift, std::span<const size_t> glyphen);
    void FarbigeGlyphe(const Media::GlyphRun& lauf, size_t stelle, Media::Brush& pinsel);

    IPdfMittel& mittel_;
    std::string text_;
};

} // namespace Tervan::UI::Hosts::Drucken
