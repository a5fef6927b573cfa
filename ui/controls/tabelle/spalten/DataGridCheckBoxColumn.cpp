/*
 * Shows truth values in grid cells and turns them round on request. ZeigeWert asks the binding for
 * a row's state and hands it to the cell, which swaps whole boxes instead of changing one. Schalte
 * goes the other way: it reads the value, picks the next one and writes it through the same
 * binding, without touching the element that shows it.
 */
#include "ui/controls/tabelle/spalten/DataGridCheckBoxColumn.h"

#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/core/automation/AutomationDaten.h"

namespace Tervan::UI::Controls {

// The cell -----------------------------------------------------------------------------------------

DataGridKaestchen::~DataGridKaestchen() = default;

void DataGridKaestchen::Zeige(KaestchenZustand zustand) {
    if (zustand == zustand_)
        return;
    // Keins has no box, as its call returns before one is made. Its slot stays null, and this
    // check covers the way from Keins to a box.
    if (const auto& altes = kaestchen_[size_t(zustand_)])
        altes->SetVisibility(Visibility::Collapsed);
    zustand_ = zustand;
    if (zustand == KaestchenZustand::Keins)
        return;
    auto& neues = kaestchen_[size_t(zustand)];
    if (!neues)
        AddVisualChild(neues = NeuesKaestchen(zustand));
    neues->SetVisibility(Visibility::Visible);
}

Ref<CheckBox> DataGridKaestchen::NeuesKaestchen(KaestchenZustand zustand) const {
    auto neues = Neu<CheckBox>();
    neues->SetIsThreeState(dreiZustaende_);
    if (zustand == KaestchenZustand::Unbestimmt)
        neues->SetIsChecked(std::nullopt);
    else
        neues->SetIsChecked(zustand == KaestchenZustand::An);
    // Input goes past the box to the cell. A box that took clicks would change its own look and
    // leave the row's value as it was.
    neues->SetIsHitTestVisible(false);
    neues->SetFocusable(false);
    neues->SetHorizontalAlignment(HorizontalAlignment::Center);
    neues->SetVerticalAlignment(VerticalAlignment::Center);
    neues->Automation().SetVerborgen(true); // the cell speaks for it
    return neues;
}

// The column ---------------------------------------------------------------------------------------

TERVAN_DEFINIERE(DataGridCheckBoxColumn, IsThreeStateProperty,
                 .Changed = &DataGridCheckBoxColumn::Melde<SpaltenAenderung::Zellaufbau>);

void DataGridCheckBoxColumn::ZeigeWert(UIElement& element, Objekt* item, ZeilenZustand zustand) {
    auto* bindung = Binding();
    if (auto* kaestchen = Als<DataGridKaestchen>(&element))
        kaestchen->Zeige(zustand == ZeilenZustand::Vorhanden && bindung ? bindung->LiesKaestchen(item)
                                                                        : KaestchenZustand::Keins);
}

bool DataGridCheckBoxColumn::Schalte(Objekt* item, std::u16string& fehler) {
    auto* bindung = Binding();
    if (!bindung || !bindung->IstWahrheitswert()) {
        fehler = u"Der Wert ist kein Wahrheitswert.";
        return false;
    }
    const auto wert = bindung->Lies(item);
    if (!wert) {
        fehler = u"Der Wert liess sich nicht lesen.";
        return false;
    }
    const bool* jetzt = Entpacke<bool>(*wert);
    // Absence takes part in the round just where the binding admits it. With it the round is
    // false, true, absent; without it true and false alternate, and an absent value becomes true.
    const bool dreiZustaende = IsThreeState() && bindung->DarfFehlen();
    Ref<Objekt> naechster; // none, after yes
    if (!jetzt)
        naechster = Verpacke(!dreiZustaende);
    else if (!*jetzt || !dreiZustaende)
        naechster = Verpacke(!*jetzt);
    // An empty answer means success, and it also wipes what an earlier call left in fehler.
    fehler = bindung->Schreibe(item, naechster);
    return fehler.empty();
}

} // namespace Tervan::UI::Controls
