#pragma once

#include "ui/core/FrameworkElement.h"
#include "ui/core/eingabe/Tasten.h"

namespace Tervan::UI::Eingabe {

struct Schreibrichtung {
    /// What an arrow key means on the element: from right to left, Left goes forward and Right goes back.
    static Key Waagrecht(const FrameworkElement& element, Key taste) {
        if (element.FlowDirection() != FlowDirection::RightToLeft)
            return taste;
        return taste == Key::Left ? Key::Right : taste == Key::Right ? Key::Left : taste;
    }
};

} // namespace Tervan::UI::Eingabe
