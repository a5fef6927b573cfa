#pragma once

#include "ui/controls/knoepfe/ButtonBase.h"
#include "ui/controls/tabelle/spalten/DataGridColumn.h"

namespace Tervan::UI::Controls {

/// The header of a column. A click sorts by it. The row of headers hears the pointer and tells it.
class DataGridColumnHeader : public ButtonBase {
    TERVAN_KLASSE(DataGridColumnHeader, ButtonBase, u"Tervan.UI.Controls")

public:
    explicit DataGridColumnHeader(DataGridColumn& spalte) : spalte_(&spalte) {}

    TERVAN_LESBARE_EIGENSCHAFT(std::optional<ListSortDirection>, SortDirection)
    /// Null once the column is gone.
    Ref<DataGridColumn> Spalte() const { return spalte_.Hole(); }

    /// Shows what its column says.
    void Aktualisiere();
    void OnClick() override;
    /// Shift was held at the press: the sort goes on with this column.
    bool Additiv = false;
    using ButtonBase::SetzeGedrueckt;

protected:
    void Aufbau() override;
    void StelleVor(UI::Automation::AutomationDaten& daten) override;
    Ref<UI::Automation::Peers::AutomationPeer> OnCreateAutomationPeer() override;

private:
    static void RichteKlasseEin();
    static Ref<UI::Style> Aussehen();
    const Schwach<DataGridColumn> spalte_;
};

} // namespace Tervan::UI::Controls
