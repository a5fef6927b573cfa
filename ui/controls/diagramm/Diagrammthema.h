/*
 * Shares the diagram's theme colours; Diagramm_fluent.cpp holds their definitions.
 */
#pragma once

#include "ui/themes/Vorlagenteile.h"

namespace Tervan::UI::Controls::Diagrammthema {

extern const Themes::Farbe Kante, Auswahl, Hintergrund;

} // namespace Tervan::UI::Controls::Diagrammthema
