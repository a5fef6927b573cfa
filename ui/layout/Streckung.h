#pragma once

#include "ui/media/Rect.h"
#include "ui/media/Stretch.h"

namespace Tervan::UI::Layout {

using Media::Stretch;

/// Whether content may be made larger, smaller, or both.
enum class StretchDirection : uint8_t { UpOnly, DownOnly, Both };
TERVAN_AUFZAEHLUNG(StretchDirection, UpOnly, DownOnly, Both)

/// How much content is scaled to fit its room.
struct Streckung {
    double X = 1, Y = 1;

    /// 1 where nothing can be said. When the room has no end along one axis, the other one decides.
    static Streckung Faktor(Media::Size inhalt, Media::Size verfuegbar, Stretch stretch,
                            StretchDirection richtung);
};

} // namespace Tervan::UI::Layout
