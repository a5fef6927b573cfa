#pragma once

#include "ui/media/bilder/JpegScan.h"

namespace Tervan::UI::Media {

/// Blocks of a Huffman-coded scan.
class JpegHuffmanScan final : public JpegBlockDecoder {
public:
    JpegHuffmanScan(const JpegFrame& frame, const JpegScan& scan, const JpegTabellen& tabellen,
                    std::span<const uint8_t> daten)
        : scan_(scan), tabellen_(tabellen), progressiv_(frame.Progressive), leser_(daten) {}

    void DecodeBlock(JpegComponent& k, int16_t* block) override;
    void Restart() override;

private:
    int32_t DecodeDc(JpegComponent& k);
    void DecodeBaselineBlock(JpegComponent& k, int16_t* block);
    void DecodeAcFirst(const JpegHuffmanTable& tabelle, int16_t* block);
    void DecodeAcRefine(const JpegHuffmanTable& tabelle, int16_t* block);

    const JpegScan& scan_;
    const JpegTabellen& tabellen_;
    bool progressiv_;
    JpegBitReader leser_;
    int eobRun_ = 0; // further blocks without new coefficients

    // While bits are refined: a coefficient that has been read and waits for its place, which is the first
    // zero after `nullen_` others. Files may leave it to the next block.
    bool offen_ = false;
    int neu_ = 0; // 0 for a run that brings none
    int nullen_ = 0;
};

} // namespace Tervan::UI::Media
