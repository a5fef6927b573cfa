#pragma once

#include "ui/media/bilder/JpegFrame.h"
#include "ui/media/bilder/JpegHuffman.h"

namespace Tervan::UI::Media {

/// What the segments in front of a scan have defined for it.
struct JpegTabellen {
    /// How arithmetic coding sorts values into contexts.
    struct Bedingung {
        int L = 0, U = 1; // for the DC difference
        int K = 5;        // for AC coefficients
    };
    std::array<Quantisierung, 4> Quantisierungen;
    std::array<std::optional<JpegHuffmanTable>, 4> Dc, Ac;
    std::array<Bedingung, 4> Bedingungen;
    int RestartInterval = 0;
};

/// What a file may cost, in visited coefficients: files that go on sending scans or frames would take any
/// amount of time for next to no data.
class JpegBudget {
public:
    void Beginne(const JpegFrame& frame);
    void Verbrauche(int64_t koeffizienten);

private:
    int64_t verbraucht_ = 0, erlaubt_ = 0;
};

struct JpegScan {
    std::vector<JpegComponent*> Components;
    int Ss, Se; // first and last coefficient
    int Ah, Al; // bits sent before, and the lowest one sent now
};

/// Entropy decoding of the blocks of one scan.
class JpegBlockDecoder {
public:
    virtual ~JpegBlockDecoder() = default;
    /// The coefficients are in rows and columns and keep what earlier scans brought.
    virtual void DecodeBlock(JpegComponent& k, int16_t* block) = 0;
    virtual void Restart() = 0;
};

/// Reads one scan into the frame. `daten` starts with its entropy-coded data, of which `laenge` bytes are its
/// own. After the last scan of a file samples can be made at once, without storing coefficients.
void DecodeScan(JpegFrame& frame, std::span<const uint8_t> payload, std::span<const uint8_t> daten,
                size_t laenge, const JpegTabellen& tabellen, bool letzter, JpegBudget& budget);

} // namespace Tervan::UI::Media
