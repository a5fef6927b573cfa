#pragma once

#include "ui/media/ImageSource.h"

namespace Tervan::UI::Controls {

struct Bildquelle {
    /// The picture in a PNG or JPEG file; null when it can't be read and the application has dealt with the
    /// failure.
    static Ref<Media::ImageSource> AusDatei(std::u16string_view pfad);
};

} // namespace Tervan::UI::Controls
