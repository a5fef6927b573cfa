/*
 * Tests one element against the conditions, stopping at the first that fails.
 */
#include "ui/core/stil/Trigger.h"

namespace Tervan::UI {

bool Trigger::IstAktiv(const TervanObject& element) const {
    // all_of is true of an empty list, so the count keeps a trigger without conditions inactive.
    return Bedingungen.Count() > 0 &&
           std::all_of(Bedingungen.begin(), Bedingungen.end(),
                       [&](const Bedingung& bedingung) { return bedingung.Gilt(element); });
}

} // namespace Tervan::UI
