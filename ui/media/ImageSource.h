#pragma once

#include "basis/objekte/Ableitungen.h"
#include "basis/speicher/Feld.h"
#include "ui/media/Brush.h"
#include "ui/media/PathGeometry.h"

namespace Tervan::UI::Media {

/// Something that can be drawn as a picture. Sizes count in units of 1/96 inch.
class ImageSource : public Objekt {
    TERVAN_KLASSE(ImageSource, Objekt, u"Tervan.UI.Media")

public:
    virtual double Width() const = 0;
    virtual double Height() const = 0;
};

/// A picture of pixels. Never changes; any thread may read it.
class BitmapSource final : public ImageSource {
    TERVAN_KLASSE(BitmapSource, ImageSource, u"Tervan.UI.Media")

public:
    static constexpr int64_t HoechstePixelzahl = 132'710'400;

    /// Each pixel is 0xAARRGGBB with its colours multiplied by alpha; rows follow each other from the top.
    BitmapSource(int32_t breite, int32_t hoehe, Feld<uint32_t> pixel, double dpiX = 96, double dpiY = 96);
    /// Copies the pixels.
    BitmapSource(int32_t breite, int32_t hoehe, std::span<const uint32_t> pixel, double dpiX = 96,
                 double dpiY = 96);
    static Ref<BitmapSource> Create(int32_t breite, int32_t hoehe, std::span<const uint32_t> pixel,
                                    double dpiX, double dpiY);

    std::span<const uint32_t> Pixels() const { return pixel_; }
    int32_t PixelWidth() const { return breite_; }
    int32_t PixelHeight() const { return hoehe_; }
    double DpiX() const { return dpiX_; }
    double DpiY() const { return dpiY_; }
    double Width() const override { return breite_ * 96.0 / dpiX_; }
    double Height() const override { return hoehe_ * 96.0 / dpiY_; }

    /// What drawing makes of the picture once, such as smaller copies.
    template <typename T>
    const T& Abgeleitet() const {
        return ableitungen_.Hole<T>(*this);
    }

private:
    int32_t breite_, hoehe_;
    double dpiX_, dpiY_;
    Feld<uint32_t> pixel_;
    Ableitungen ableitungen_;
};

/// A glyph that is a picture, and where it lies in font units, y pointing up.
struct Farbbild {
    Ref<BitmapSource> Bild;
    Rect Lage;
    TERVAN_VERBUND(Farbbild, Bild, Lage)
};

/// One layer of a glyph that is made of coloured shapes.
struct Farbebene {
    Ref<PathGeometry> Umriss;
    Ref<Brush> Pinsel; // none: that of the text
    Matrix Transform;
    TERVAN_VERBUND(Farbebene, Umriss, Pinsel, Transform)
};

} // namespace Tervan::UI::Media
