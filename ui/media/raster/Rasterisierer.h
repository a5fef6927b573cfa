#pragma once

#include "ui/media/GlyphRun.h"
#include "ui/media/raster/Ablauf.h"
#include "ui/media/raster/Bildauftrag.h"
#include "ui/media/raster/Ebene.h"
#include "ui/media/raster/Farbauftrag.h"
#include "ui/media/raster/Glyphencache.h"
#include "ui/media/raster/Schnittmaske.h"
#include "ui/media/raster/Stempelkissen.h"
#include "ui/media/raster/Strichzieher.h"

namespace Tervan::UI::Raster {

/// Turns recordings into pixels. One object draws frame after frame and keeps what
/// the next will need again: masks of glyphs, surfaces, buffers.
class Rasterisierer {
public:
    Rasterisierer();

    /// Draws over what is there and changes no pixel outside of `bereich`. The scale leads from units to
    /// pixels.
    void Zeichne(const Media::DrawingList& liste, PixelFlaeche& ziel, double skalierung,
                 const PixelRechteck& bereich);
    void GibVorraeteFrei();

private:
    explicit Rasterisierer(std::shared_ptr<Glyphencache> glyphen) : glyphen_(std::move(glyphen)) {}

    using Befehl = Media::DrawingCommand;

    /// What pushes change and pops restore.
    struct Zustand {
        Media::Matrix Matrix;
        Ebene Ziel;
        PixelRechteck Grenze;                // nothing is drawn outside
        const Schnittmaske* Maske = nullptr; // of clips whose edges run through pixels
    };
    struct Eintrag {
        const Befehl* Push;
        Zustand Davor;
        std::unique_ptr<Schnittmaske> EigeneMaske = nullptr;
        Ref<PixelFlaeche> EigeneFlaeche = nullptr;
    };

    void Spiele(const Media::DrawingList& liste, const Zustand& anfang);
    void SpieleStreifen(std::span<const Befehl> befehle);
    void FuehreAus(const Befehl& befehl, const PixelRechteck& bereich);
    void Lege(const Befehl& push, const PixelRechteck& bereich);
    void Nimm();
    void Beschneide(const Media::PathGeometry& form, Eintrag& eintrag);
    void BeginneGruppe(const PixelRechteck& bereich, Eintrag& eintrag);
    void BeendeGruppe(const Befehl& push, const Zustand& gruppe);
    std::vector<float> Maskenwerte(const Media::OpacityMask& maske, const PixelRechteck& r);

    void ZeichneGeometrie(const Befehl& befehl);
    void Konturiere(const Media::Pen& stift);
    void ZeichneBild(const Befehl& befehl);
    void Fuelle(const Konturen& konturen, Media::FillRule regel, const Media::Brush* pinsel,
                const Media::Matrix& matrix);
    void Fuelle(const Konturen& konturen, Media::FillRule regel, Deckungsziel& auftrag);

    // In Rasterisierer_text.cpp
    Media::Rect Sichtfeld() const;
    void ZeichneGlyphen(const Media::GlyphRun& lauf, const Media::Brush* pinsel);
    bool ZeichneMaske(int32_t glyphe, Media::Point ort, Farbauftrag& auftrag);
    void ZeichneMaskenteil(const GlyphMaske& maske, int32_t x, int32_t y, Farbauftrag& auftrag);
    void ZeichneUmriss(const Media::GlyphRun& lauf, int32_t glyphe, const Media::Matrix& matrix,
                       Farbauftrag& auftrag);
    void ZeichneFarbig(std::span<const Media::Farbebene> ebenen, const Media::Matrix& matrix,
                       Farbauftrag& auftrag);
    void ZeichneFarbbild(const Media::Farbbild& farbbild, const Media::Matrix& matrix);

    Ablauf ablauf_;
    PixelRechteck decke_; // what is drawn here now isn't seen later
    Zustand zustand_;
    std::vector<Eintrag> stapel_;

    Konturen fuellkonturen_, strichkonturen_;
    Strichzieher strichzieher_;
    Akkumulator akkumulator_;
    Stempelkissen kissen_;
    std::shared_ptr<Glyphencache> glyphen_;
    Ebenenvorrat flaechen_;
    std::vector<std::unique_ptr<Schnittmaske>> masken_; // at rest
};

} // namespace Tervan::UI::Raster
