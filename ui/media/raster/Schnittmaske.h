#pragma once

#include "basis/speicher/Feld.h"
#include "ui/media/raster/Akkumulator.h"

namespace Tervan::UI::Raster {

/// How much of each pixel a clip lets through, where its edges don't run between
/// pixels. Most of a clip is open: each row knows its longest open stretch, and only
/// what lies beside it costs bytes and time.
class Schnittmaske {
public:
    /// Takes the coverage of the clip's shape; `aeussere` is the mask that holds already, if any.
    void Erzeuge(const Konturen& konturen, Media::FillRule regel, const PixelRechteck& bereich,
                 const Schnittmaske* aeussere, Akkumulator& akkumulator);

    /// Whether the block is seen whole.
    bool IstOffen(const PixelRechteck& r) const;
    /// Hands on what the mask leaves of the coverage. Both lie within the mask's area.
    void Begrenze(const PixelRechteck& r, float deckung, Deckungsziel& ziel) const;
    void Begrenze(int32_t x, int32_t y, std::span<const float> deckung, Deckungsziel& ziel) const;

private:
    class Schreiber;

    /// Left and right ends, in pixels of the frame.
    struct Zeile {
        int32_t Links = 0, Rechts = 0;           // beyond these, nothing is seen
        int32_t OffenLinks = 0, OffenRechts = 0; // between these, everything; the bytes there mean nothing
    };
    const Zeile& Bei(int32_t y) const { return zeilen_[y - bereich_.Y]; }
    size_t Stelle(int32_t x, int32_t y) const {
        return size_t(y - bereich_.Y) * bereich_.Breite + (x - bereich_.X);
    }

    PixelRechteck bereich_;
    std::vector<Zeile> zeilen_;
    Feld<uint8_t> werte_; // for the largest area so far
};

/// Puts a mask in front of whoever takes in coverage.
class Maskierung final : public Deckungsziel {
public:
    Maskierung(const Schnittmaske& maske, Deckungsziel& ziel) : maske_(maske), ziel_(ziel) {}
    void Block(PixelRechteck r, float deckung) override { maske_.Begrenze(r, deckung, ziel_); }
    void Reihe(int32_t x, int32_t y, std::span<const float> deckung) override {
        maske_.Begrenze(x, y, deckung, ziel_);
    }

private:
    const Schnittmaske& maske_;
    Deckungsziel& ziel_;
};

} // namespace Tervan::UI::Raster
