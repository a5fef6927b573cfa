#pragma once

#include "ui/core/stil/Theme.h"

/// What the plain theme is made of: colours that its styles share, and a function for each family of
/// controls.
namespace Tervan::UI::Themes::Schlichtes {

using Farbe = RessourcenSchluessel<Ref<Media::Brush>>;

inline constexpr Farbe Flaeche{u"Schlicht.Flaeche"}, FlaecheUeber{u"Schlicht.FlaecheUeber"},
    FlaecheGedrueckt{u"Schlicht.FlaecheGedrueckt"};
inline constexpr Farbe Rand{u"Schlicht.Rand"}, RandUeber{u"Schlicht.RandUeber"};
/// For borders: what has the focus, or would take Enter. The other one lies behind what has the focus.
inline constexpr Farbe Akzent{u"Schlicht.Akzent"}, FlaecheFokus{u"Schlicht.FlaecheFokus"};
/// Of what is disabled.
inline constexpr Farbe RandBlass{u"Schlicht.RandBlass"}, TextBlass{u"Schlicht.TextBlass"};

Ref<Media::Brush> Farbton(uint8_t rot, uint8_t gruen, uint8_t blau);

void GestalteKnoepfe(Theme& theme);
void GestalteRollen(Theme& theme);
void GestalteTexte(Theme& theme);
void GestalteMenues(Theme& theme);

} // namespace Tervan::UI::Themes::Schlichtes
