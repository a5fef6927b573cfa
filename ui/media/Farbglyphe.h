#pragma once

#include "ui/media/Brush.h"
#include "ui/media/Matrix.h"
#include "ui/media/PathGeometry.h"

/// What faces have for glyphs with colours of their own. All places are in font
/// units, with y pointing up.
namespace Tervan::UI::Media {

class BitmapSource;

/// One of the layers that lie over each other in a glyph.
struct Farbebene {
    Ref<PathGeometry> Umriss;
    Ref<Brush> Pinsel; // none for the brush of the text
    Matrix Transform;  // of outline and brush
    TERVAN_VERBUND(Farbebene, Umriss, Pinsel, Transform)
};

/// A glyph that is a picture, and the place that it fills.
struct Farbbild {
    Ref<BitmapSource> Bild;
    Rect Lage;
    TERVAN_VERBUND(Farbbild, Bild, Lage)
};

} // namespace Tervan::UI::Media
