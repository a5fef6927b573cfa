#pragma once

#include "plattform/barriere/Busbaum.h"

namespace Tervan::Barriere {

/// Answers a call of an assistive program. 0 for what nobody knows here, as sd-bus wants it.
int Beantworte(Busbaum& baum, const Verweis& schreibtisch, sd_bus_message* frage);

} // namespace Tervan::Barriere
