#pragma once

#include "ui/media/GlyphRun.h"
#include "ui/media/raster/Akkumulator.h"

#include <array>
#include <memory>
#include <unordered_map>

namespace Tervan::UI::Raster {

/// How much a glyph covers of each pixel, as a byte.
struct GlyphMaske {
    enum class Form : uint8_t {
        Pixel,   // none, if the glyph draws nothing
        Farbig,  // the face has colours for it
        ZuGross, // better drawn from its outline
    };

    Form Form = Form::Pixel;
    int32_t X = 0, Y = 0; // of the first pixel, seen from the glyph's origin
    int32_t Breite = 0, Hoehe = 0;
    int32_t Schritt = 0; // from row to row, a multiple of 8; what is right of the mask is 0
    std::vector<uint8_t> Pixel;
};

/// Keeps the masks of glyphs that were drawn, up to a number of bytes; those not used
/// for the longest time go first. Glyphs begin at quarters of a pixel in x and at
/// whole pixels in y.
class Glyphencache {
public:
    explicit Glyphencache(int64_t budget) : budget_(std::max<int64_t>(budget, 0)) {}

    /// False for text above 256 pixels per em: it is drawn from its outlines.
    static bool Fasst(const Media::IGlyphTypeface& schrift, double sx, double sy);

    /// Turns to the glyphs of one face at one scale, from font units to pixels. Masks that were handed
    /// out before may go now.
    void Waehle(Media::IGlyphTypeface& schrift, double sx, double sy);
    const GlyphMaske& Hole(int32_t glyphe, int32_t viertel) {
        uint64_t schluessel = satz_->Nummer << 34 | uint64_t{uint32_t(glyphe)} << 2 | uint32_t(viertel);
        Eintrag* eintrag = Schnell(schluessel);
        if (!eintrag || eintrag->Schluessel != schluessel)
            eintrag = &Suche(schluessel, glyphe, viertel);
        eintrag->Zuletzt = ++uhr_;
        return eintrag->Maske;
    }

    void Leere();
    int64_t Belegt() const { return belegt_; }

private:
    struct Satzschluessel {
        Ref<Media::IGlyphTypeface> Schrift;
        double Sx = 0, Sy = 0;
        TERVAN_VERBUND(Satzschluessel, Schrift, Sx, Sy)
    };
    struct Satz {
        uint64_t Nummer;
        int32_t Masken = 0;
    };
    struct Eintrag {
        uint64_t Schluessel;
        Satz* Besitzer;
        uint64_t Zuletzt; // when it was used
        GlyphMaske Maske;

        int64_t Kosten() const { return static_cast<int64_t>(Maske.Pixel.size()) + 128; }
    };

    Eintrag*& Schnell(uint64_t schluessel) {
        return schnell_[schluessel * 0x9E37'79B9'7F4A'7C15 >> (64 - std::bit_width(schnell_.size() - 1))];
    }
    Eintrag& Suche(uint64_t schluessel, int32_t glyphe, int32_t viertel);
    GlyphMaske Rastere(int32_t glyphe, int32_t viertel);
    void EntferneAeltesten();

    int64_t budget_, belegt_ = 0;
    uint64_t uhr_ = 0, naechsterSatz_ = 0;
    std::unordered_map<Satzschluessel, Satz, WertHash, WertGleich> saetze_;
    const Satzschluessel* wahl_ = nullptr;
    Satz* satz_ = nullptr;

    std::unordered_map<uint64_t, std::unique_ptr<Eintrag>> masken_;
    std::array<Eintrag*, 2048> schnell_{};            // the way to them that nearly always hits
    std::vector<std::pair<uint64_t, Eintrag*>> alte_; // by use as it once was, the oldest last
    std::vector<std::unique_ptr<Eintrag>> weg_;       // out of the cache, but handed out

    Akkumulator akkumulator_;
    Konturen konturen_;
};

} // namespace Tervan::UI::Raster
