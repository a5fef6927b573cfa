#pragma once

#include "ui/media/Rect.h"

namespace Tervan::UI::Layout {

/// Content of a scroll viewer that scrolls itself, so that it need not lay out
/// what nobody sees. It gets the size of the view, and arranges itself anew when
/// its offset is set.
class IScrollInhalt {
public:
    /// The size of everything that could be shown.
    virtual Media::Size ExtentSize() const = 0;
    /// The point of it that stands in the left top corner of the view.
    virtual Media::Point Offset() const = 0;
    /// Is told only points to which the view can go.
    virtual void SetOffset(Media::Point offset) = 0;

protected:
    ~IScrollInhalt() = default;
};

} // namespace Tervan::UI::Layout
