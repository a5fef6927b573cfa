/*
 * Divides the room by the content's length along each axis, makes the two factors agree where the
 * stretch or an endless axis demands it, and lets the direction limit them last.
 */
#include "ui/layout/Streckung.h"

namespace Tervan::UI::Layout {

Streckung Streckung::Faktor(Media::Size inhalt, Media::Size verfuegbar, Stretch stretch,
                            StretchDirection richtung) {
    // NaN fails this comparison too. A negative finite room passes and counts as 0 below.
    auto istPlatz = [](double wert) { return wert > -Unendlich; };
    const auto [breite, hoehe] = verfuegbar;
    if (stretch == Stretch::None || !IstLaenge(inhalt.Width) || !IstLaenge(inhalt.Height) ||
        !istPlatz(breite) || !istPlatz(hoehe) || (breite == Unendlich && hoehe == Unendlich))
        return {};

    auto faktor = [](double platz, double laenge) { return laenge > 0 ? std::max(0.0, platz) / laenge : 0; };
    // Content of 100 by 50 in a room of 200 by 200 gets 2 and 4: Uniform makes both 2,
    // UniformToFill both 4.
    Streckung s{faktor(breite, inhalt.Width), faktor(hoehe, inhalt.Height)};
    if (breite == Unendlich)
        s.X = s.Y;
    else if (hoehe == Unendlich)
        s.Y = s.X;
    else if (stretch == Stretch::Uniform)
        s.X = s.Y = std::min(s.X, s.Y);
    else if (stretch == Stretch::UniformToFill)
        s.X = s.Y = std::max(s.X, s.Y);

    auto begrenzt = [&](double f) {
        if (richtung == StretchDirection::UpOnly)
            f = std::max(f, 1.0);
        else if (richtung == StretchDirection::DownOnly)
            f = std::min(f, 1.0);
        return std::isfinite(f) ? f : 1;
    };
    return {begrenzt(s.X), begrenzt(s.Y)};
}

} // namespace Tervan::UI::Layout
