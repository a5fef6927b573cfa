#pragma once

#include "ui/themes/Farben.h"
#include "ui/themes/Themenwert.h"
#include "ui/vorlagen/Control.h"

/// What the colour controls take from the theme.
namespace Tervan::UI::Controls::Farbthema {

extern const Themes::Farbe Rand, Schachbrett1, Schachbrett2;
extern const Themes::Mass<UI::CornerRadius> FlaechenRadius, ReglerRadius, FeldRadius;
extern const Themes::Mass<double> Ringdicke, ReglerHoehe, FeldGroesse, FeldAbstand, VorschauHoehe;

/// Of what is disabled: its colours stay what they are.
inline constexpr double DeckkraftAus = 0.4;

/// How thick the rail of a slider is.
double Reglerdicke(const Control& regler);

} // namespace Tervan::UI::Controls::Farbthema
