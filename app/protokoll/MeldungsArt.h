/*
 * Sorts messages into three kinds, stored in one byte.
 */
#pragma once

#include "basis/objekte/Aufzaehlung.h"

namespace Tervan::Studio {

enum class MeldungsArt : uint8_t { Info, Warnung, Fehler };
// Repeats the names by hand, so a new kind belongs in both lines.
TERVAN_AUFZAEHLUNG(MeldungsArt, Info, Warnung, Fehler)

} // namespace Tervan::Studio
