#pragma once

#include "ui/media/bilder/JpegFrame.h"

namespace Tervan::UI::Media {

/// JPEG pictures: baseline, extended and progressive, with Huffman or arithmetic
/// coding. Orientation and colour profiles are left aside.
struct JpegDecoder {
    static JpegFrame ParseFrame(std::span<const uint8_t> bytes);
};

} // namespace Tervan::UI::Media
