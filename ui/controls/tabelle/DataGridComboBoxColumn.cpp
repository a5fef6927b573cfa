/*
 * Shows bound values as text in grid cells and lets the user pick them from a list. One ComboBox
 * is made on first use and lent to one edit after another; ZeigeImEditor fills it, Uebernimm
 * writes the choice back and GibEditorFrei empties it. The box holds only display texts, in the
 * order of ItemsSource, so an index in the box is also the index of the value in the source.
 * Pasted text has no index and is matched against the display texts instead.
 */
#include "ui/controls/tabelle/DataGridComboBoxColumn.h"

#include "basis/Text.h"
#include "ui/controls/klappfelder/ComboBox.h"
#include "ui/controls/tabellendaten/Zelltext.h"
#include "ui/core/daten/IList.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(DataGridComboBoxColumn, ItemsSourceProperty,
                 .Changed = &DataGridComboBoxColumn::Melde<SpaltenAenderung::Zellaufbau>);

DataGridComboBoxColumn::~DataGridComboBoxColumn() = default;

// Cells --------------------------------------------------------------------------------------------

std::u16string DataGridComboBoxColumn::Anzeige(Objekt* wert) const {
    // A set AnzeigeFunktion also receives null and decides how to show it. Without one, null
    // becomes empty text.
    return AnzeigeFunktion ? AnzeigeFunktion(wert) : wert ? wert->ToString() : std::u16string();
}

std::u16string DataGridComboBoxColumn::AnzeigeVon(Objekt* item) const {
    // No result from the binding gives empty text at once, while a result that holds null still
    // goes through Anzeige.
    const auto wert = Binding() ? Binding()->Lies(item) : std::nullopt;
    return wert ? Anzeige(wert->get()) : std::u16string();
}

Ref<UIElement> DataGridComboBoxColumn::ErzeugeElement() { return Neu<Zelltext>(); }

void DataGridComboBoxColumn::ZeigeWert(UIElement& element, Objekt* item, ZeilenZustand zustand) {
    auto* text = Als<Zelltext>(&element);
    if (!text)
        return;
    // A failed row shows a dash and a pending one stays blank. The item is read only when it is
    // there.
    if (zustand == ZeilenZustand::Fehlerhaft)
        text->SetzeText(u"—");
    else
        text->SetzeText(zustand == ZeilenZustand::Vorhanden ? AnzeigeVon(item) : std::u16string());
}

size_t DataGridComboBoxColumn::FormatiereKopie(Objekt* item, std::span<char16_t> ziel, const Kultur&) {
    return Zellwert::Kopiere(AnzeigeVon(item), ziel);
}

// Editing ------------------------------------------------------------------------------------------

Ref<UIElement> DataGridComboBoxColumn::ErzeugeEditor() {
    if (!editor_) {
        editor_ = Neu<ComboBox>();
        editor_->SetMinHeight(0);
        editor_->SetHorizontalAlignment(HorizontalAlignment::Stretch);
    }
    return editor_;
}

bool DataGridComboBoxColumn::ZeigeImEditor(UIElement& editor, Objekt* item,
                                           const std::optional<std::u16string>&) {
    const auto wert = editor_.get() == &editor && Binding() ? Binding()->Lies(item) : std::nullopt;
    if (!wert)
        return false;
    editor_->Items().Clear();
    int32_t gewaehlter = -1;
    if (auto* quelle = ItemsSource())
        for (const Ref<Objekt>& eintrag : *quelle) {
            if (gewaehlter < 0 && Gleich(eintrag, *wert))
                gewaehlter = editor_->Items().Count();
            editor_->Items().Add(Anzeige(eintrag.get()));
        }
    editor_->SetSelectedIndex(gewaehlter);
    return true;
}

bool DataGridComboBoxColumn::Uebernimm(UIElement& editor, Objekt* item, std::u16string& fehler) {
    if (editor_.get() != &editor || !Binding()) {
        fehler = u"Die Zelle lässt sich nicht bearbeiten.";
        return false;
    }
    fehler.clear();
    auto* quelle = ItemsSource();
    const int32_t gewaehlter = editor_->SelectedIndex();
    // With nothing chosen, nothing is written and the edit still succeeds, so a value outside the
    // list survives. The upper bound covers a source that has become shorter since the box was
    // filled.
    if (quelle && gewaehlter >= 0 && gewaehlter < quelle->Count())
        fehler = Binding()->Schreibe(item, quelle->Item(gewaehlter));
    return fehler.empty();
}

void DataGridComboBoxColumn::GibEditorFrei(UIElement& editor) {
    if (editor_.get() != &editor)
        return;
    // Only the entries go; the box itself stays for the next edit.
    editor_->SetIsDropDownOpen(false);
    editor_->Items().Clear();
}

bool DataGridComboBoxColumn::SchreibeEingefuegt(Objekt* item, std::u16string_view text,
                                                std::u16string& fehler) {
    fehler.clear();
    if (!Binding())
        return false;
    auto schreibe = [&](const Ref<Objekt>& wert) {
        fehler = Binding()->Schreibe(item, wert);
        return fehler.empty();
    };
    // Empty text clears the value by writing null. Other text is trimmed and compared without
    // regard to case, so " berlin " finds "Berlin".
    if (text.empty())
        return schreibe(nullptr);
    if (auto* quelle = ItemsSource())
        for (const Ref<Objekt>& eintrag : *quelle)
            if (Gleich(Anzeige(eintrag.get()), Trimme(text), GrossKlein::Egal))
                return schreibe(eintrag);
    fehler.append(u"„").append(text).append(u"“: kein Eintrag der Liste.");
    return false;
}

} // namespace Tervan::UI::Controls
