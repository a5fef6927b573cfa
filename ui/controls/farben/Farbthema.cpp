/*
 * Holds the theme keys and defaults for the colour controls: the edge, the two tones of the
 * chequered ground, radii and sizes. The thickness of the rail gets a function besides, as it is
 * looked up for a control and then limited.
 */
#include "ui/controls/farben/Farbthema.h"

#include "ui/themes/Vorlagenteile.h"

namespace Tervan::UI::Controls::Farbthema {

using Themes::Ecken;
using Themes::Farbe;
using Themes::Mass;

const Farbe Rand{u"Theme.FarbflaecheRand", Themes::Farben::Rand};
const Farbe Schachbrett1{u"Theme.Schachbrett1", 0xFFFFFFFF, 0xFF3C3C3C};
const Farbe Schachbrett2{u"Theme.Schachbrett2", 0xFFD9D9D9, 0xFF2A2A2A};
const Mass<UI::CornerRadius> FlaechenRadius{u"Theme.FarbflaecheRadius", Ecken(4)};
const Mass<UI::CornerRadius> ReglerRadius{u"Theme.FarbreglerRadius", Ecken(6)};
const Mass<UI::CornerRadius> FeldRadius{u"Theme.FarbfeldRadius", Ecken(4)};
const Mass<double> Ringdicke{u"Theme.FarbauswahlRing", 2};
const Mass<double> ReglerHoehe{u"Theme.FarbreglerHoehe", 12};
const Mass<double> FeldGroesse{u"Theme.FarbfeldGroesse", 24};
const Mass<double> FeldAbstand{u"Theme.FarbfeldAbstand", 4};
const Mass<double> VorschauHoehe{u"Theme.FarbvorschauHoehe", 24};

// The height found is held within 1 to 200, so 0 gives 1 and 500 gives 200.
double Reglerdicke(const Control& regler) {
    return std::min(std::max(Themes::Suche<double>(regler, ReglerHoehe, 12), 1.0), 200.0);
}

} // namespace Tervan::UI::Controls::Farbthema
