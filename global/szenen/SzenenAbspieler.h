#pragma once

#include "global/szenen/Anzeigeliste.h"

namespace Tervan::Global::Szenen {

struct SzenenAbspieler {
    /// What a scene shows. Commands that can't be shown, or whose arguments don't fit, are found in the
    /// `Funde`; nothing in a scene makes this fail.
    static Anzeigeliste Spiele(const Seitenszene& szene);
};

} // namespace Tervan::Global::Szenen
