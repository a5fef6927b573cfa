#pragma once

#include "basis/speicher/Feld.h"
#include "ui/media/bilder/DecodedImage.h"

#include <array>
#include <optional>
#include <span>
#include <vector>

namespace Tervan::UI::Media {

/// From the order in which files list coefficients, low frequencies first, to rows and columns.
constexpr std::array<uint8_t, 64> Zickzack = {0,  1,  8,  16, 9,  2,  3,  10, 17, 24, 32, 25, 18, 11, 4,  5,
                                              12, 19, 26, 33, 40, 48, 41, 34, 27, 20, 13, 6,  7,  14, 21, 28,
                                              35, 42, 49, 56, 57, 50, 43, 36, 29, 22, 15, 23, 30, 37, 44, 51,
                                              58, 59, 52, 45, 38, 31, 39, 46, 53, 60, 61, 54, 47, 55, 62, 63};

/// 64 factors in rows and columns, or nothing where the file has not defined the table.
using Quantisierung = std::optional<std::array<uint16_t, 64>>;

struct JpegComponent {
    int Id;
    int H, V; // sampling factors
    int Tq;   // index of the quantization table

    int32_t Breite, Hoehe;   // in samples
    int32_t Spalten, Zeilen; // in blocks of 8 x 8

    // Of the running scan: tables for DC and AC, the last DC value and what the last difference was like.
    int Td, Ta;
    uint32_t Predictor;
    int DcContext;

    int ScanCount = 0;

    // Block after block, 64 each: in their order writing them never jumps through memory.
    Feld<int16_t> Koeffizienten;
    Feld<uint8_t> Samples;

    size_t Umfang() const { return size_t{64} * Spalten * Zeilen; }
    size_t Ort(int32_t spalte, int32_t zeile) const { return (size_t(zeile) * Spalten + spalte) * 64; }
};

/// A picture whose scans are being read, then its samples.
class JpegFrame {
public:
    /// Reads the frame header.
    JpegFrame(std::span<const uint8_t> payload, int adobeTransform, bool progressive, bool arithmetic);

    /// Makes the samples that are still missing; the coefficients are gone afterwards.
    void Finish(std::span<const Quantisierung, 4> tabellen);
    DecodedImage ToImage() const;

    int32_t Width, Height;
    int Precision;      // 8 or 12 bits
    int AdobeTransform; // -1 without a word from the file
    bool Progressive, Arithmetic;
    int Hmax = 1, Vmax = 1;
    std::vector<JpegComponent> Components;

private:
    void EnsureSupportedSampling() const;
};

} // namespace Tervan::UI::Media
