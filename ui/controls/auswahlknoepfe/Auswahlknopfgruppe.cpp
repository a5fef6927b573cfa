/*
 * Holds the rules for switching buttons that ChipGroup and SegmentedControl share. A click or key
 * in either ends in Schalte, which changes the selection of the Selector and leaves it to the
 * caller to show the result on the button. The functions keep no state of their own; whether one
 * has to stay selected is passed in with each call.
 */
#include "ui/controls/auswahlknoepfe/Auswahlknopfgruppe.h"

#include "ui/core/automation/AutomationBeobachtung.h"
#include "ui/core/automation/AutomationDaten.h"

namespace Tervan::UI::Controls {

void Auswahlknopfgruppe::SetzeModus(Selector& gruppe, SelectionMode modus) {
    const bool einer = modus == SelectionMode::Single;
    // Extended is treated as Multiple.
    gruppe.Auswahl.SetModus(einer ? SelectionMode::Single : SelectionMode::Multiple);
    gruppe.Automation().SetRolle(einer ? Automation::AutomationRolle::Optionsgruppe
                                       : Automation::AutomationRolle::Gruppe);
    // The roles of the buttons depend on the mode, so assistive programs have to ask again.
    gruppe.FuerContainer([](UIElement& knopf) { Automation::AutomationBeobachtung::Geaendert(&knopf); });
}

void Auswahlknopfgruppe::Schalte(Selector& gruppe, const UIElement& container, bool pflicht) {
    const int32_t index = gruppe.ItemContainerGenerator.IndexFromContainer(container);
    // The container may no longer belong to this group.
    if (index < 0)
        return;
    if (const Ref<Objekt> element = ItemsControl::ElementDesContainers(container);
        gruppe.Auswahl.Enthaelt(element))
        WaehleAb(gruppe, element, pflicht);
    else if (gruppe.Auswahl.Modus() == SelectionMode::Single)
        gruppe.Auswahl.Waehle(element, index); // that one of equal items
    else
        gruppe.Auswahl.Fuege(element);
}

bool Auswahlknopfgruppe::WaehleAb(Selector& gruppe, const Ref<Objekt>& element, bool pflicht) {
    // True means that the element is off afterwards, so one that wasn't on counts as done.
    if (!gruppe.Auswahl.Enthaelt(element))
        return true;
    // With one selected the answer is no; with two, one may go because the other remains.
    if (pflicht && gruppe.Auswahl.Auswahl().size() < 2)
        return false;
    gruppe.Auswahl.Entferne(element);
    return true;
}

void Auswahlknopfgruppe::FokusNachEntfernen(Selector& gruppe, int32_t index) {
    const int32_t anzahl = gruppe.AnzeigeAnzahl();
    // If index 2 of three goes, two are left and the index becomes 1. For an empty group the upper
    // bound is kept at 0, since std::clamp needs a range that isn't reversed.
    index = std::clamp(index, 0, std::max(anzahl - 1, 0));
    // The second try is for when the first button can't take the focus. At index 0 it would be -1,
    // which the range check below skips.
    for (const int32_t ort : {index, index - 1})
        if (UIElement* knopf =
                ort >= 0 && ort < anzahl ? gruppe.ItemContainerGenerator.ContainerFromIndex(ort) : nullptr)
            if (knopf->Focus())
                return;
    gruppe.Focus();
}

} // namespace Tervan::UI::Controls
