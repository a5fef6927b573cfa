#pragma once

#include "ui/media/Rect.h"

namespace Tervan::UI::Controls {

/// The places around a rectangle for something that opens beside it, and whether
/// it fits there into the window.
struct Nachbarplaetze {
    Nachbarplaetze(const Media::Rect& ziel, Media::Size kind, Media::Size ebene, double dx, double dy)
        : Unten(ziel.Bottom() + dy), Oben(ziel.Y - kind.Height - dy), Rechts(ziel.Right() + dx),
          Links(ziel.X - kind.Width - dx), PasstUnten(Unten + kind.Height <= ebene.Height),
          PasstOben(Oben >= 0), PasstRechts(Rechts + kind.Width <= ebene.Width), PasstLinks(Links >= 0) {}

    const double Unten, Oben, Rechts, Links;
    const bool PasstUnten, PasstOben, PasstRechts, PasstLinks;

    // The first one, unless only the second has room.
    double UntenOderOben() const { return PasstUnten || !PasstOben ? Unten : Oben; }
    double ObenOderUnten() const { return PasstOben || !PasstUnten ? Oben : Unten; }
    double RechtsOderLinks() const { return PasstRechts || !PasstLinks ? Rechts : Links; }
    double LinksOderRechts() const { return PasstLinks || !PasstRechts ? Links : Rechts; }
};

} // namespace Tervan::UI::Controls
