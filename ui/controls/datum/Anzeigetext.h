#pragma once

#include "basis/objekte/Objekt.h"

namespace Tervan::UI::Controls {

/// What people read of a value: dates and times as their culture writes them, all else by its text. A date at
/// midnight stands for its day.
std::u16string Anzeigetext(const Objekt* wert);

} // namespace Tervan::UI::Controls
