#pragma once

#include "basis/fehler/Ausnahme.h"

namespace Tervan {

/// Sets a mark for as long as a step takes; steps may nest.
template <typename F>
void Solange(bool& marke, F&& schritt) {
    const bool davor = std::exchange(marke, true);
    Endlich(schritt, [&] { marke = davor; });
}

} // namespace Tervan
