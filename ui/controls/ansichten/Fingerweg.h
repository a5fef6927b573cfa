#pragma once

#include "ui/core/eingabe/PointerEventArgs.h"

namespace Tervan::UI::Controls {

/// How far a finger has gone in the window, as an element sees it that may be mirrored, turned or stretched.
inline Media::Point WegIn(const Visual& element, Media::Point weg) {
    return Eingabe::VomFensterIn(element, weg) - Eingabe::VomFensterIn(element, {});
}

} // namespace Tervan::UI::Controls
