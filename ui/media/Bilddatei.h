#pragma once

#include "ui/media/Bildcache.h"

namespace Tervan::UI::Media {

/// Makes pictures of PNG and JPEG files, 96 pixels to the inch whatever the file
/// says. What cannot be decoded is an InvalidDataException or a
/// NotSupportedException. For any thread.
struct Bilddatei {
    static constexpr int64_t GroessteDatei = 256 << 20;

    static Ref<BitmapSource> Dekodiere(std::span<const uint8_t> bytes);
    /// A file that has not changed since comes from the cache.
    static Ref<BitmapSource> Lade(std::u16string_view pfad, Bildcache& cache = Bildcache::Standard(),
                                  int64_t hoechstens = GroessteDatei);
};

} // namespace Tervan::UI::Media
