/*
 * Checks that a decoded picture is consistent before anyone can use it: a 2 by 2 Rgb picture must
 * bring exactly 12 bytes.
 */
#include "ui/media/bilder/DecodedImage.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"

namespace Tervan::UI::Media {

DecodedImage::DecodedImage(int32_t width, int32_t height, JpegColorSpace colorSpace, Feld<uint8_t> pixels)
    : width_(width), height_(height), colorSpace_(colorSpace), samples_(std::move(pixels)) {
    if (width <= 0)
        throw ArgumentOutOfRangeException(u"width");
    if (height <= 0)
        throw ArgumentOutOfRangeException(u"height");
    // Has to precede the size check, because Components() would count four bytes a pixel for an
    // unknown value.
    if (colorSpace > JpegColorSpace::Cmyk)
        throw ArgumentOutOfRangeException(u"colorSpace");
    if (int64_t erwartet = int64_t{width} * height * Components();
        std::cmp_not_equal(erwartet, samples_.size()))
        throw ArgumentException(
            Verbinde(u"Erwartet ", erwartet, u" Sample-Bytes, erhalten ", samples_.size(), u"."), u"pixels");
}

} // namespace Tervan::UI::Media
