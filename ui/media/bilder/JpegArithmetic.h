#pragma once

#include "ui/media/bilder/JpegScan.h"

namespace Tervan::UI::Media {

/// One adaptive estimate: the more probable decision in the top bit, the state of the estimate below.
using JpegBin = uint8_t;

/// The binary arithmetic decoder of JPEG. Past a marker or the end of its data
/// it reads zeros, as the standard wants it.
class JpegArithmeticDecoder {
public:
    explicit JpegArithmeticDecoder(std::span<const uint8_t> daten) : daten_(daten) {}

    int DecodeBit(JpegBin& bin);
    /// A decision as likely as not.
    int DecodeFixed() {
        JpegBin fest = 113;
        return DecodeBit(fest);
    }
    /// Goes on behind the next restart marker.
    void Restart();

private:
    uint8_t NextByte();

    std::span<const uint8_t> daten_; // unread
    bool amMarker_ = false;
    uint32_t c_ = 0;
    uint32_t a_ = 0;
    int ct_ = -16; // reads the first two bytes with the first decision
};

/// Blocks of an arithmetic-coded scan.
class JpegArithmeticScan final : public JpegBlockDecoder {
public:
    /// `laenge` bytes of `daten` belong to the scan.
    JpegArithmeticScan(const JpegFrame& frame, const JpegScan& scan, const JpegTabellen& tabellen,
                       std::span<const uint8_t> daten, size_t laenge);

    void DecodeBlock(JpegComponent& k, int16_t* block) override;
    void Restart() override;

private:
    /// What has been learnt about the values that share a table index.
    struct Modell {
        std::array<JpegBin, 64> Dc{};
        std::array<JpegBin, 245> Ac{};
    };

    int16_t DecodeDc(JpegComponent& k);
    int DecodeDiff(std::array<JpegBin, 64>& bins, JpegTabellen::Bedingung bedingung, int& kontext);
    int DecodeMagnitude(JpegBin* bin, int bit, const char16_t* zuGross);
    void DecodeBand(int tabelle, int16_t* block, int von, int bis, int al);
    void DecodeBandRefine(int tabelle, int16_t* block);

    const JpegScan& scan_;
    const JpegTabellen& tabellen_;
    bool progressiv_;
    JpegArithmeticDecoder decoder_;
    std::array<Modell, 4> modelle_;
};

} // namespace Tervan::UI::Media
