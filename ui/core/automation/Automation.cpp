/*
 * Hands the attached name to the element's automation data and, unless it is empty, writes it back
 * when the data report a change.
 */
#include "ui/core/automation/Automation.h"

#include "ui/core/automation/AutomationDaten.h"

namespace Tervan::UI::Markup {

TERVAN_DEFINIERE(Automation, NameProperty, .Changed = Automation::NameGeaendert, .Attached = true);

namespace {

/// Belongs to the element's data, and so never outlives it.
struct Namenswache {
    UIElement* Element;
    void operator()(UI::Automation::AutomationDaten& daten) const {
        daten.SetName(Automation::GetName(*Element));
    }
    bool operator==(const Namenswache&) const = default;
};

} // namespace

void Automation::NameGeaendert(UIElement& element, const std::u16string&, const std::u16string& neu) {
    auto& daten = element.Automation();
    // Unhooked first, so that SetName does not call the guard and a second name does not hook it
    // twice.
    daten.Geaendert -= Namenswache{&element};
    daten.SetName(neu);
    if (!neu.empty())
        daten.Geaendert += Namenswache{&element};
}

} // namespace Tervan::UI::Markup
