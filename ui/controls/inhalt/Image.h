#pragma once

#include "ui/core/FrameworkElement.h"
#include "ui/layout/Streckung.h"
#include "ui/media/BitmapScalingMode.h"
#include "ui/media/ImageSource.h"

namespace Tervan::UI::Controls {

/// Shows a picture, scaled to its room and in the middle of it. What sticks out
/// is cut off.
class Image : public FrameworkElement {
    TERVAN_KLASSE(Image, FrameworkElement, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Ref<Media::ImageSource>, Source)
    TERVAN_EIGENSCHAFT(Media::Stretch, Stretch)
    TERVAN_EIGENSCHAFT(Layout::StretchDirection, StretchDirection)
    TERVAN_EIGENSCHAFT(Media::BitmapScalingMode, BitmapScalingMode)

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    void OnRender(Media::DrawingContext& zeichnung) override;
    /// By the picture, not by the room around it.
    bool HitTestCore(Point lokal) override;

private:
    void GroesseGeaendert();
    Size Skaliert(Size platz) const;
    Rect Ziel() const;
};

} // namespace Tervan::UI::Controls
