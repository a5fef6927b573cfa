#pragma once

#include "ui/media/raster/Farbwert.h"

#include <array>
#include <cstddef>
#include <span>

namespace Tervan::UI::Raster {

/// A block of pixels inside a surface.
struct Pixelblock {
    uint32_t* Pixel;
    ptrdiff_t Schritt; // from one row to the next
    int32_t Breite, Hoehe;
};

/// A mask of bytes, one for each pixel, and where it goes.
struct Abdruck {
    uint32_t* Ziel;
    const uint8_t* Maske;
    int32_t Schritt; // from one row of the mask to the next
    int32_t Breite, Hoehe;
};

/// What becomes of pixels of one value when a colour is laid over them, for each byte
/// of a mask: text mostly stands on such a ground. Each channel, from blue to alpha,
/// goes along a straight line, in units of 2^-24.
struct Grundgerade {
    uint32_t Grund = 0;
    std::array<uint32_t, 4> Anfang{}, Steigung{};
    bool Gilt = false; // in very few cases the line rounds another way than the rule, and is not used
    bool Grau = false; // one line for all colours, on an opaque ground

    static Grundgerade Von(uint32_t grund, Media::Color farbe);
};

/// Where a row of the frame runs through a picture: its pixel x lies at (X + x · JeX, Y + x · JeY),
/// counted from the centre of the picture's first pixel. Beyond the edges, the last ones go on.
struct Bildlauf {
    static constexpr int32_t Laenge = 128; // pixels that are read at once, at most
    const uint32_t* Pixel;
    int32_t Breite, Hoehe;
    double X, Y, JeX, JeY;
};

/// From the unit range to numbers in 2^-15, just below which they end.
inline uint32_t In32768steln(double anteil) {
    return static_cast<uint32_t>(std::min(static_cast<int32_t>(anteil * 32768 + 0.5), 32767));
}
/// The same for two channels at once.
inline uint32_t InBeidenHaelften(double anteil) { return In32768steln(anteil) * 0x1'0001; }

/// Where columns of the frame lie in the rows of a picture: `Anteil` · 2^-15 of the way from the pixel `Ort`
/// to the next. Neighbours lie no more than two pixels apart.
struct Bildspalten {
    static constexpr int32_t Laenge = 2048;
    static constexpr int32_t Gruppe = 16; // filled up to a multiple of it
    static constexpr int32_t MindesteBreite = 2 * Gruppe + 1;
    alignas(64) int32_t Ort[Laenge];
    alignas(64) uint32_t Anteil[Laenge]; // in both halves
    // How much of them is covered, likewise. Only where edges run through some of them.
    alignas(64) uint32_t Deckung[Laenge];
    bool MitKanten = false;
};

/// A row of a picture at these columns: channels with 7 binary places, two in a number.
struct Bildzeile {
    alignas(64) uint32_t RotBlau[Bildspalten::Laenge], AlphaGruen[Bildspalten::Laenge];
    bool Deckend;
};
struct Zeilenpaar {
    const Bildzeile *Oben, *Unten;
    uint32_t Anteil; // of the lower one, in 2^-15
};

/// The loops in which all drawing ends. Everything is laid over what is there:
/// new = old · (1 − alpha) + colour, for each channel and alpha itself, rounded to
/// the nearest byte. There is one set of them for each generation of processors;
/// all sets give the same pixels.
struct Pixelreihen {
    void (*Fuelle)(const Pixelblock& ziel, uint32_t pixel);
    void (*Lasiere)(const Pixelblock& ziel, Media::Color farbe);
    /// A colour through masks; the line must be its own. Widths that are multiples of 8 are the fastest.
    void (*Stemple)(std::span<const Abdruck> abdruecke, ptrdiff_t schritt, Media::Color farbe,
                    const Grundgerade& gerade);

    void (*MischeFarbe)(const Pixelblock& ziel, const Farbwert& farbe);
    void (*MischeDeckung)(uint32_t* ziel, int32_t anzahl, const float* deckung, const Farbwert& farbe);
    /// A colour for each pixel.
    void (*LasiereReihe)(uint32_t* ziel, int32_t anzahl, const Media::Color* farben);
    void (*MischeReihe)(uint32_t* ziel, int32_t anzahl, const float* deckung, const Media::Color* farben);

    /// Reads pixels of a picture, from pixel x of the frame on: those that are nearest, or what lies between
    /// four, times the coverage of each, if there is one.
    void (*LiesNaechste)(const Bildlauf& lauf, int32_t x, int32_t anzahl, uint32_t* ziel);
    void (*LiesDazwischen)(const Bildlauf& lauf, int32_t x, int32_t anzahl, const float* deckung,
                           Bildzeile& ziel);

    /// The row must have the least width.
    void (*Strecke)(std::span<const uint32_t> zeile, const Bildspalten& spalten, int32_t anzahl,
                    Bildzeile& ziel);
    /// Lays what is between two rows over others, mixed with what is between those of a smaller copy, if
    /// there is one. How much of it, and how much of the pixels is covered, are in 2^-15, too.
    void (*LegeDazwischen)(uint32_t* ziel, int32_t anzahl, uint32_t deckung, const Zeilenpaar& paar,
                           const Zeilenpaar* kleineres, uint32_t anteil);

    /// Pixels of another surface, all with one factor or each with its own.
    void (*LegePixel)(const Pixelblock& ziel, const uint32_t* quelle, ptrdiff_t schritt, float anteil);
    void (*MischePixel)(uint32_t* ziel, int32_t anzahl, const uint32_t* quelle, const float* anteile);

    /// Adds up the cells of a row from `summe` on, clears them and writes the coverage of each pixel: by
    /// the even-odd rule or the other. The number of cells is a multiple of 4. Answers the new sum.
    uint32_t (*Summiere)(uint32_t* zellen, int32_t anzahl, uint32_t summe, bool gerade, float* deckung);
    static constexpr int32_t VolleZelle = 65536;

    /// The set for this processor.
    static const Pixelreihen& Beste();
    /// All sets that this processor can run.
    static std::span<const Pixelreihen* const> Alle();
};

} // namespace Tervan::UI::Raster
