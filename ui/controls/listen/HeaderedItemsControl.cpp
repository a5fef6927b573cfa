#include "ui/controls/listen/HeaderedItemsControl.h"

#include "ui/core/automation/AutomationDaten.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(HeaderedItemsControl, HeaderProperty, .Changed = &HeaderedItemsControl::KopfGeaendert,
                 .Coerce = &HeaderedItemsControl::NimmKopf);
TERVAN_DEFINIERE(HeaderedItemsControl, HeaderTemplateProperty);

void HeaderedItemsControl::OnHeaderChanged(Objekt* neu) {
    if (auto* text = Entpacke<std::u16string>(neu))
        Automation().SetName(*text);
}

} // namespace Tervan::UI::Controls
