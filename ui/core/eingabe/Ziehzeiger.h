#pragma once

#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/EingabeEreignis.h"

namespace Tervan::UI::Eingabe {

/// The shared cursor that says what would become of the dragged things.
Cursor& Ziehzeiger(DragDropEffects wirkung);

} // namespace Tervan::UI::Eingabe
