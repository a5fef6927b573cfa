#pragma once

#include "ui/controls/tabelle/spalten/DataGridColumn.h"

namespace Tervan::UI {
class IList;
}

namespace Tervan::UI::Controls {

class ComboBox;

/// A column whose values are chosen from a list.
class DataGridComboBoxColumn : public DataGridBoundColumn {
    TERVAN_KLASSE(DataGridComboBoxColumn, DataGridBoundColumn, u"Tervan.UI.Controls")

public:
    ~DataGridComboBoxColumn() override;

    TERVAN_EIGENSCHAFT(Ref<IList>, ItemsSource)
    /// What people read of a value; by default its own text.
    std::function<std::u16string(Objekt* wert)> AnzeigeFunktion;

    Ref<UIElement> ErzeugeElement() override;
    void ZeigeWert(UIElement& element, Objekt* item, ZeilenZustand zustand) override;
    size_t FormatiereKopie(Objekt* item, std::span<char16_t> ziel, const Kultur& kultur) override;

    Ref<UIElement> ErzeugeEditor() override;
    bool ZeigeImEditor(UIElement& editor, Objekt* item,
                       const std::optional<std::u16string>& eingabe) override;
    bool Uebernimm(UIElement& editor, Objekt* item, std::u16string& fehler) override;
    void GibEditorFrei(UIElement& editor) override;
    /// The text of an entry, in any case.
    bool SchreibeEingefuegt(Objekt* item, std::u16string_view text, std::u16string& fehler) override;

private:
    std::u16string Anzeige(Objekt* wert) const;
    std::u16string AnzeigeVon(Objekt* item) const;
    std::vector<Ref<Objekt>> Eintraege() const;

    Ref<ComboBox> editor_;
    std::vector<Ref<Objekt>> angebotene_; // in the open editor, whatever becomes of the list
};

} // namespace Tervan::UI::Controls
