#pragma once

#include "ui/media/Rect.h"

#include <span>

namespace Tervan::UI::Hosts {

/// A window that can serve for menus that belong to no other window.
class IHostMenuefenster {
public:
    /// Asked before the window is shown: it then covers the screen in which a place lies, in pixels of the
    /// desktop, stands in front of everything, and pointer and keys are its own until it is closed. Answers
    /// where the place is in the window.
    virtual Media::Point BedeckeSchirm(Media::Point ort) = 0;
    /// Only these parts of the window are there.
    virtual void SetzeForm(std::span<const Media::Rect> teile) = 0;

protected:
    ~IHostMenuefenster() = default;
};

} // namespace Tervan::UI::Hosts
