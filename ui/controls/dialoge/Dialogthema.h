#pragma once

#include "ui/core/Thickness.h"
#include "ui/themes/Themenwert.h"

/// What dialogs and message cards look like.
namespace Tervan::UI::Controls::Dialogthema {

extern const Themes::Farbe DialogFlaeche, DialogRand, DialogFussFlaeche;
extern const Themes::Mass<Thickness> DialogAbstand;
extern const Themes::Mass<double> DialogEckenRadius;

} // namespace Tervan::UI::Controls::Dialogthema
