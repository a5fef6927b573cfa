#pragma once

#include "ui/controls/tabelle/spalten/DataGridColumn.h"
#include "ui/vorlagen/DataTemplate.h"

namespace Tervan::UI::Controls {

/// A column whose cells are built by a template from the whole row. The editing one writes into the row by
/// itself.
class DataGridTemplateColumn : public DataGridColumn {
    TERVAN_KLASSE(DataGridTemplateColumn, DataGridColumn, u"Tervan.UI.Controls")

public:
    TERVAN_EIGENSCHAFT(Ref<DataTemplate>, CellTemplate)
    TERVAN_EIGENSCHAFT(Ref<DataTemplate>, CellEditingTemplate)

    bool IstBearbeitbar() const override { return CellEditingTemplate() != nullptr; }
    bool BestimmtZeilenhoehe() const override { return true; }
    Ref<UIElement> ErzeugeElement() override;
    void ZeigeWert(UIElement& element, Objekt* item, ZeilenZustand zustand) override;
    Ref<UIElement> ErzeugeEditor() override;
    bool ZeigeImEditor(UIElement& editor, Objekt* item,
                       const std::optional<std::u16string>& eingabe) override;
};

} // namespace Tervan::UI::Controls
