#pragma once

#include "ui/vorlagen/Border.h"
#include "ui/vorlagen/ControlTemplate.h"

namespace Tervan::UI::Controls {

/// What the Fluent look must know of a row.
struct Zeilenfragen {
    bool (*Gewaehlt)(const Control&);
    /// The keys have led there, though the row has no focus of its own.
    bool (*Hervorgehoben)(const Control&) = [](const Control&) { return false; };
};

/// Rows of lists and trees look alike: a rounded surface that shows pointer and selection, a mark at the left
/// of selected ones, the row itself, and the frame of the focus.
Ref<UIElement> FluentZeile(VorlagenKontext& kontext, const Ref<Border>& zeile, Zeilenfragen fragen);

} // namespace Tervan::UI::Controls
