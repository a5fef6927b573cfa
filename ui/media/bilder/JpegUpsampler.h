#pragma once

#include "ui/media/bilder/JpegFrame.h"

namespace Tervan::UI::Media {

/// Gives the rows of a component at the size of the picture. Components of half
/// the size are interpolated: each new sample takes three quarters from the
/// nearest old one and one quarter from the next, in both directions.
class JpegUpsampler {
public:
    /// Refuses what can be reached neither by copying nor by doubling.
    JpegUpsampler(const JpegComponent& component, int32_t breite, int32_t hoehe);

    /// `y` lies within the height of the picture. The row is good until the next one is asked for.
    const uint8_t* Zeile(int32_t y);

private:
    /// Beyond the edge the outermost row goes on.
    void LiesZeile(int32_t y, std::vector<uint8_t>& ziel) const;

    const JpegComponent& k_;
    bool waagerecht_, senkrecht_; // whether it is doubled
    std::vector<uint8_t> nah_, fern_;
    std::vector<uint16_t> summen_; // of both, with one more at each end
    std::vector<uint8_t> doppelt_;
};

} // namespace Tervan::UI::Media
