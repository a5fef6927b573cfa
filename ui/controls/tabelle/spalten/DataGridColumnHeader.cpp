/*
 * Mirrors a column's header and sort direction in a button and turns a click into a request to the
 * grid's view. The column owns this header, so the way back is a weak reference; with a strong one
 * the two would keep each other alive.
 */
#include "ui/controls/tabelle/spalten/DataGridColumnHeader.h"

#include "ui/controls/tabelle/DataGrid.h"
#include "ui/core/SignalArgs.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/themes/Fluent.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(DataGridColumnHeader, SortDirectionPropertyKey);

void DataGridColumnHeader::RichteKlasseEin() {
    Themes::Fluent::Gestalte<Aussehen>(Klasse());
    FocusableProperty.OverrideMetadata(Klasse(), false);
    IsTabStopProperty.OverrideMetadata(Klasse(), false);
}

void DataGridColumnHeader::Aufbau() {
    ButtonBase::Aufbau();
    SetClipToBounds(true);
}

void DataGridColumnHeader::StelleVor(UI::Automation::AutomationDaten& daten) {
    ButtonBase::StelleVor(daten);
    daten.SetRolle(Automation::AutomationRolle::Spaltenkopf);
}

void DataGridColumnHeader::Aktualisiere() {
    if (const Ref<DataGridColumn> spalte = spalte_.Hole()) {
        SetContent(spalte->Header());
        SetSortDirection(spalte->SortDirection());
    }
}

void DataGridColumnHeader::OnClick() {
    SignalArgs::Bereich bereich;
    ButtonBase::OnClick();
    // Looked up after the base has handled the click, as that may run code that removes the
    // column. A column without a grid has nothing to sort.
    const Ref<DataGridColumn> spalte = spalte_.Hole();
    if (spalte && spalte->Grid())
        spalte->Grid()->Ansicht.KopfGeklickt(*spalte, Additiv);
}

} // namespace Tervan::UI::Controls
