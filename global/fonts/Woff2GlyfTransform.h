#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace Tervan::Global::Fonts {

/// WOFF2 stores glyphs as seven streams of numbers of one kind each.
class Woff2GlyfTransform {
public:
    struct Tables {
        std::vector<uint8_t> Glyf;
        std::vector<uint8_t> Loca;
        int IndexFormat = 0;
    };

    /// Writes `glyf` and `loca` as fonts have them. Gives up when `glyf` outgrows `hoechstens`.
    static Tables Rebuild(std::span<const uint8_t> umgeformt, size_t hoechstens);

private:
    /// Reads one of the streams.
    class Reader {
    public:
        Reader() = default;
        Reader(std::span<const uint8_t> tabelle, size_t ort, size_t laenge)
            : tabelle_(tabelle), ort_(ort), ende_(ort + laenge) {}

        uint8_t Byte() { return Bytes(1)[0]; }
        std::span<const uint8_t> Bytes(size_t anzahl);
        int16_t S16();
        /// Numbers up to 65535 of which the small ones take one byte.
        size_t Read255();

    private:
        std::span<const uint8_t> tabelle_;
        size_t ort_ = 0;
        size_t ende_ = 0;
    };

    explicit Woff2GlyfTransform(std::span<const uint8_t> umgeformt);
    void EmitSimpleGlyph(size_t konturen, bool mitRahmen, bool ueberlappt);
    void EmitCompositeGlyph();
    void Kopiere(std::span<const uint8_t> bytes);

    int glyphCount_ = 0;
    int indexFormat_ = 0;
    Reader nContour_, nPoints_, flag_, glyph_, composite_, bbox_, instruction_;
    std::span<const uint8_t> bboxBitmap_;
    std::span<const uint8_t> overlapBitmap_;
    std::vector<uint8_t> aus_;
};

} // namespace Tervan::Global::Fonts
