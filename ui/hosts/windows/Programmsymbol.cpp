/*
 * Draws the program's icon with the framework's own vector drawing, rasterizes it at scale 1 and
 * turns the pixels into a bitmap handle.
 */
#include "ui/hosts/windows/Programmsymbol.h"

#include "ui/hosts/windows/WindowsZeiger.h"
#include "ui/media/Brush.h"
#include "ui/media/DrawingContext.h"
#include "ui/media/ImageSource.h"
#include "ui/media/raster/Rasterisierer.h"

namespace Tervan::UI::Hosts::Windows {

/// A white T on a blue tile.
Win32::HBITMAP Programmsymbol() {
    constexpr int Seite = 64;
    const auto blau = Neu<Media::SolidColorBrush>(Media::Color{255, 0, 120, 212});
    const auto weiss = Neu<Media::SolidColorBrush>(Media::Color{255, 255, 255, 255});
    Media::DrawingContext zeichnung;
    // The tile runs from 2 to 62, which leaves a margin of 2 pixels on each side.
    zeichnung.DrawRoundedRectangle(blau, nullptr, {2, 2, 60, 60}, 12, 12);
    zeichnung.DrawRectangle(weiss, nullptr, {16, 16, 32, 8});
    // The stem spans 28 to 36 and the bar 16 to 48, so both are centred on 32, the middle of the
    // tile.
    zeichnung.DrawRectangle(weiss, nullptr, {28, 16, 8, 34});
    Raster::PixelFlaeche flaeche(Seite, Seite);
    Raster::Rasterisierer().Zeichne(*zeichnung.Close(), flaeche, 1, flaeche.Gesamt());
    return WindowsZeiger::ErzeugeBitmap(
        *Neu<Media::BitmapSource>(Seite, Seite, std::as_const(flaeche).Pixel()));
}

} // namespace Tervan::UI::Hosts::Windows
