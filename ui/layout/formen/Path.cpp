/*
 * Defines Data, whose change discards the geometry that Shape keeps.
 */
#include "ui/layout/formen/Path.h"

namespace Tervan::UI::Shapes {

TERVAN_DEFINIERE(Path, DataProperty, .Changed = &Path::GeometrieGeaendert);

} // namespace Tervan::UI::Shapes
