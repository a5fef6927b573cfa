/*
 * Ends overspent work, blaming the current symbol before unwinding resets jetzt_.
 */
#include "plattform/csharp/Aufwand.h"

#include "plattform/csharp/Welt.h"

namespace Tervan::CSharp {

void Aufwand::Scheitere() {
    if (jetzt_)
        WeltVon(*jetzt_).Beschuldige(*jetzt_);
    throw ZuAufwendig();
}

} // namespace Tervan::CSharp
