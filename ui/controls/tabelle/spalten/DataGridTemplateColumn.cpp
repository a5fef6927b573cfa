/*
 * Builds a cell or its editor as a ContentPresenter that holds the matching template of the
 * column, and later hands it the row item as the content to show.
 */
#include "ui/controls/tabelle/spalten/DataGridTemplateColumn.h"

#include "ui/vorlagen/ContentPresenter.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(DataGridTemplateColumn, CellTemplateProperty,
                 .Changed = &DataGridTemplateColumn::Melde<SpaltenAenderung::Zellaufbau>);
TERVAN_DEFINIERE(DataGridTemplateColumn, CellEditingTemplateProperty);

namespace {

Ref<UIElement> MitVorlage(DataTemplate* vorlage) {
    auto inhalt = Neu<ContentPresenter>();
    inhalt->SetContentTemplate(vorlage);
    return inhalt;
}

} // namespace

Ref<UIElement> DataGridTemplateColumn::ErzeugeElement() { return MitVorlage(CellTemplate()); }

void DataGridTemplateColumn::ZeigeWert(UIElement& element, Objekt* item, ZeilenZustand zustand) {
    // In any other state the content is emptied, so a reused cell doesn't go on showing the last
    // row.
    if (auto* inhalt = Als<ContentPresenter>(&element))
        inhalt->SetContent(zustand == ZeilenZustand::Vorhanden ? item : nullptr);
}

Ref<UIElement> DataGridTemplateColumn::ErzeugeEditor() {
    // No editing template means no editor, in step with IstBearbeitbar.
    return CellEditingTemplate() ? MitVorlage(CellEditingTemplate()) : nullptr;
}

bool DataGridTemplateColumn::ZeigeImEditor(UIElement& editor, Objekt* item,
                                           const std::optional<std::u16string>&) {
    // The text typed to open the editor is not used here.
    auto* inhalt = Als<ContentPresenter>(&editor);
    if (inhalt)
        inhalt->SetContent(item);
    return inhalt != nullptr;
}

} // namespace Tervan::UI::Controls
