/*
 * Sets or clears an error text and its flag together, so the two agree; the keys for writing them
 * are private to the class.
 */
#include "ui/core/daten/Validation.h"

namespace Tervan::UI::Bindung {

TERVAN_DEFINIERE(Validation, FehlerPropertyKey, .Attached = true);
TERVAN_DEFINIERE(Validation, HasErrorPropertyKey, .Attached = true);

void Validation::Setze(TervanObject& element, const std::optional<std::u16string>& fehler) {
    if (fehler) {
        element.SetValue(FehlerPropertyKey, *fehler);
        element.SetValue(HasErrorPropertyKey, true);
    } else {
        element.ClearValue(FehlerPropertyKey);
        element.ClearValue(HasErrorPropertyKey);
    }
}

} // namespace Tervan::UI::Bindung
