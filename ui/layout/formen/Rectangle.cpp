#include "ui/layout/formen/Rectangle.h"

namespace Tervan::UI::Shapes {

namespace {

bool IstRadius(double wert) { return std::isfinite(wert) && wert >= 0; }

} // namespace

TERVAN_DEFINIERE(Rectangle, RadiusXProperty, .Changed = &Rectangle::GeometrieGeaendert,
                 .Validate = IstRadius);
TERVAN_DEFINIERE(Rectangle, RadiusYProperty, .Changed = &Rectangle::GeometrieGeaendert,
                 .Validate = IstRadius);

} // namespace Tervan::UI::Shapes
