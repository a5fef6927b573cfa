/*
 * Defines the four coordinates of Line; a change to one discards the kept geometry and asks for a
 * new measure.
 */
#include "ui/layout/formen/Line.h"

namespace Tervan::UI::Shapes {

#define KOORDINATE(Name)                                                                                     \
    TERVAN_DEFINIERE(Line, Name##Property, .Changed = &Line::GeometrieGeaendert, .Validate = IstEndlich)
KOORDINATE(X1);
KOORDINATE(Y1);
KOORDINATE(X2);
KOORDINATE(Y2);

} // namespace Tervan::UI::Shapes
