#pragma once

#include "ui/core/CornerRadius.h"
#include "ui/core/FrameworkElement.h"
#include "ui/media/ImageSource.h"

namespace Tervan::UI::Controls {

enum class PictureBoxSizeMode : uint8_t {
    Normal,
    StretchImage,
    AutoSize, // the box is as large as the picture
    CenterImage,
    Zoom,
};
TERVAN_AUFZAEHLUNG(PictureBoxSizeMode, Normal, StretchImage, AutoSize, CenterImage, Zoom)

enum class BorderStyle : uint8_t { None, FixedSingle, Fixed3D };
TERVAN_AUFZAEHLUNG(BorderStyle, None, FixedSingle, Fixed3D)

/// A box of a fixed size with a picture in it, perhaps from a file.
class PictureBox : public FrameworkElement {
    TERVAN_KLASSE(PictureBox, FrameworkElement, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Ref<Media::ImageSource>, Image)
    TERVAN_EIGENSCHAFT(PictureBoxSizeMode, SizeMode)
    TERVAN_EIGENSCHAFT(Controls::BorderStyle, BorderStyle)
    /// Loads the picture of a file; none when it can't be read.
    TERVAN_EIGENSCHAFT(std::u16string, ImageLocation)

    /// Where the picture stands inside the border.
    Rect Bildlage(Size kasten) const;

protected:
    void Aufbau() override;
    Size MeasureOverride(Size verfuegbar) override;
    void OnRender(Media::DrawingContext& zeichnung) override;

private:
    void Geaendert();
    void Lade();
    double Rand() const;
};

/// An area in one colour.
class BoxView : public FrameworkElement {
    TERVAN_KLASSE(BoxView, FrameworkElement, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Ref<Media::Brush>, Color)
    /// All corners are as round as the left top one.
    TERVAN_EIGENSCHAFT(UI::CornerRadius, CornerRadius)

protected:
    Size MeasureOverride(Size verfuegbar) override;
    void OnRender(Media::DrawingContext& zeichnung) override;
};

} // namespace Tervan::UI::Controls
