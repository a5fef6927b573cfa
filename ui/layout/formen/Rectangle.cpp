/*
 * Defines the two corner radii of Rectangle; a change to either discards the kept geometry and
 * asks for a new measure.
 */
#include "ui/layout/formen/Rectangle.h"

namespace Tervan::UI::Shapes {

TERVAN_DEFINIERE(Rectangle, RadiusXProperty, .Changed = &Rectangle::GeometrieGeaendert,
                 .Validate = IstLaenge);
TERVAN_DEFINIERE(Rectangle, RadiusYProperty, .Changed = &Rectangle::GeometrieGeaendert,
                 .Validate = IstLaenge);

} // namespace Tervan::UI::Shapes
