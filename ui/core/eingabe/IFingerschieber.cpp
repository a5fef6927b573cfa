#include "ui/core/eingabe/IFingerschieber.h"

#include "ui/core/UIElement.h"

namespace Tervan::UI::Eingabe {

bool IFingerschieber::InnererUebernimmt(UIElement* innen, const UIElement& aussen, PointerEventArgs& e) {
    Visual* v = innen;
    for (int i = 0; v && v != &aussen && i < Visual::MaxTiefe; i++, v = v->RoutenEltern())
        if (auto* schieber = Als<IFingerschieber>(static_cast<Objekt*>(v));
            schieber && schieber->SchiebtOderFaengt(e))
            return true;
    return false;
}

} // namespace Tervan::UI::Eingabe
