/*
 * Walks from the innermost element up to the outer one, which is itself not asked, and stops at
 * the first that claims the finger.
 */
#include "ui/core/eingabe/IFingerschieber.h"

#include "ui/core/eingabe/EingabeVerwaltung.h"

namespace Tervan::UI::Eingabe {

bool IFingerschieber::InnererUebernimmt(UIElement* innen, const UIElement& aussen, PointerEventArgs& e) {
    const auto* eingabe = EingabeVerwaltung::Von(aussen);
    const UIElement* faenger = eingabe ? eingabe->Fang(e.ZeigerId) : nullptr;
    Visual* v = innen;
    for (int i = 0; v && v != &aussen && i < Visual::MaxTiefe; i++, v = v->RoutenEltern()) {
        auto* objekt = static_cast<Objekt*>(v);
        // An IFingerzug counts only if the element that has captured this pointer lies in it.
        if (faenger && Als<IFingerzug>(objekt) && v->Enthaelt(faenger))
            return true;
        if (auto* schieber = Als<IFingerschieber>(objekt); schieber && schieber->SchiebtOderFaengt(e))
            return true;
    }
    return false;
}

} // namespace Tervan::UI::Eingabe
