#pragma once

#include "global/pdf/Type0FontBuilder.h"
#include "ui/hosts/druck/IPdfMittel.h"
#include "ui/media/DrawingList.h"

#include <functional>
#include <map>

namespace Tervan::UI::Hosts::Drucken {

/// Writes recorded pages as a PDF file. What pages share is in the file once; of fonts it holds the glyphs
/// that were used, so fonts and pages come last.
class PdfSchreiber final : private IPdfMittel {
public:
    /// Takes the next bytes of the file.
    using Ausgabe = std::function<void(std::string_view)>;

    PdfSchreiber(Ausgabe ziel, std::u16string titel);

    /// A page of this size in points.
    void FuegeVektorSeiteHinzu(const Media::DrawingList& liste, double breite, double hoehe);
    /// Ends the file. Again, it does nothing.
    void Schliesse();

private:
    /// Names of resources and the objects behind them, in the order of the file.
    using Verzeichnis = std::vector<std::pair<std::string, int>>;
    struct Verlaufsmittel {
        std::string Name, Davor;
    };
    struct Schriftmittel {
        Ref<Media::Schrift> Schrift;
        std::vector<bool> Gebraucht; // by glyph; at least the one for missing characters
        int Objekt = 0;
        std::vector<int> Codes = {}; // by glyph
        Global::Pdf::GlyphTexts Texte = {};
    };
    /// The content of a page or a group, in which glyphs do not have their codes yet.
    struct Aufgeschobenes {
        std::string Inhalt;
        double Breite, Hoehe;
        int Nummer;
        bool IstGruppe;
    };

    // What pages ask for
    std::string Bild(Media::BitmapSource& bild) override;
    std::string Deckkraft(double fuellung, double strich) override;
    std::string Mischmodus(Media::BlendMode modus) override;
    std::string Schrift(Media::Schrift& schrift) override;
    std::string Glyphe(Media::Schrift& schrift, int32_t glyphe) override;
    bool Bedeutet(Media::Schrift& schrift, int32_t glyphe, std::u16string_view text) override;
    std::string Verlauf(Media::GradientBrush& pinsel, std::string& davor) override;
    std::string Gitter(Media::MeshGradientBrush& pinsel, std::string& davor) override;
    std::string Gruppe(std::string inhalt) override;
    std::string Maske(std::string_view gruppe, bool helligkeit) override;

    void PruefeMittel() const;
    size_t SchriftIndex(Media::Schrift& schrift);
    std::string Zustand(std::string_view eigenschaften);
    std::string Verlaufsmaske(int schattierung);
    static std::string Merke(Verzeichnis& verzeichnis, std::string name, int objekt);

    // The objects of the file
    int Neu();
    void Beginne(int nummer);
    void Objekt(int nummer, std::string_view text);
    int Objekt(std::string_view text);
    void Strom(int nummer, std::string_view verzeichnis, std::string_view daten);
    int Strom(std::string_view verzeichnis, std::string_view daten);
    void Schreibe(std::string_view text);

    // The end of the file
    void SchreibeAufgeschobenes();
    void SchreibeSchrift(Schriftmittel& schrift);
    std::string MitCodes(std::string_view inhalt) const;
    void SchreibeQuerverweise(int info);

    Ausgabe ziel_;
    std::u16string titel_;
    int64_t geschrieben_ = 0;
    std::vector<int64_t> orte_; // of the objects, from number 1 on
    std::vector<int> seiten_;
    std::vector<Aufgeschobenes> aufgeschobene_;
    int mittel_ = 0; // the object that lists all resources, once there is a page
    bool geschlossen_ = false;

    Verzeichnis xObjekte_, zustaende_, schattierungen_;
    std::vector<Schriftmittel> schriften_;
    std::unordered_map<Ref<Media::Schrift>, size_t> schriftindex_;
    std::unordered_map<Ref<Media::BitmapSource>, std::string> bilder_;
    std::unordered_map<Ref<Media::Brush>, Verlaufsmittel> verlaeufe_;
    std::map<std::string, std::string, std::less<>> zustandsnamen_; // by their properties
};

} // namespace Tervan::UI::Hosts::Drucken
