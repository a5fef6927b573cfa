#pragma once

#include "ui/core/UIElement.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/raster/PixelFlaeche.h"

namespace Tervan::UI::Raster {
class Rasterisierer;
}

namespace Tervan::UI::Hosts {

using Raster::PixelFlaeche;
using Raster::PixelRechteck;

/// Turns the element tree of a window into pixels. Keeps the picture and draws only
/// what has changed since the last frame.
class Darstellung {
public:
    explicit Darstellung(UIElement& wurzel);
    ~Darstellung();

    /// Lays out and draws one frame. Answers with the part of Flaeche() that is new; empty if none is.
    PixelRechteck Zeichne(Size groesse, double skalierung);
    const Ref<PixelFlaeche>& Flaeche() const { return flaeche_; }
    /// False when the last layout left the tree unsettled.
    bool LayoutFertig() const { return layoutFertig_; }

    /// Lets go of what only makes drawing quicker.
    void Entlaste();
    /// Lets go of the picture, too: the next frame draws all of it.
    void GibFrei();

    /// The picture's size for a size in device pixels that need not be whole or sensible.
    static Raster::PixelRechteck Pixelmass(double breite, double hoehe);
    /// The pixels that a rectangle touches, with one more on each side for soft edges.
    static PixelRechteck InPixel(const Rect& r, double skalierung);

private:
    void Male(PixelFlaeche& flaeche, const PixelRechteck& bereich, double skalierung);

    UIElement& wurzel_;
    std::unique_ptr<Raster::Rasterisierer> rasterisierer_;
    std::unique_ptr<Media::DrawingContext> zeichnung_ = std::make_unique<Media::DrawingContext>();
    Ref<Media::DrawingList> liste_ = Media::DrawingList::CreateReusable();
    Ref<PixelFlaeche> flaeche_;
    bool allesNeu_ = true;
    bool gescheitert_ = false; // the last picture did
    bool layoutFertig_ = true;
};

} // namespace Tervan::UI::Hosts
