/*
 * Shows a bound value as text in the cells and lets it be changed by picking from ItemsSource or
 * by pasting an entry's text. Anzeige makes the text for cells, copies, the drop-down and the
 * comparison on paste, so these agree. Editing runs from ErzeugeEditor through ZeigeImEditor,
 * which fills the box and angebotene_ in step, to Uebernimm, which turns the chosen index back
 * into an object. GibEditorFrei empties both, so it has to come after Uebernimm.
 */
#include "ui/controls/tabelle/spalten/DataGridComboBoxColumn.h"

#include "basis/text/Text.h"
#include "ui/controls/klappfelder/ComboBox.h"
#include "ui/controls/tabellendaten/Zelltext.h"
#include "ui/core/Anwendung.h"
#include "ui/core/daten/IList.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(DataGridComboBoxColumn, ItemsSourceProperty,
                 .Changed = &DataGridComboBoxColumn::Melde<SpaltenAenderung::Zellaufbau>);

// Defined here because the header only forward-declares ComboBox and IList, whose Refs are
// released with the column.
DataGridComboBoxColumn::~DataGridComboBoxColumn() = default;

// Cells --------------------------------------------------------------------------------------------

std::u16string DataGridComboBoxColumn::Anzeige(Objekt* wert) const {
    // Asked before the null check, so the function is also called with null and can give an empty
    // value a text of its own.
    if (AnzeigeFunktion)
        return Anwendung::Versuche([&] { return AnzeigeFunktion(wert); }, {});
    if (!wert)
        return {};
    std::u16string text(Zelltext::MaxLaenge, u'\0');
    // Formats into a buffer of MaxLaenge characters and then cuts it to the length that was
    // written.
    text.resize(Zellwert::Formatiere(*wert, text, {}, Kultur::Aktuell()));
    return text;
}

std::u16string DataGridComboBoxColumn::AnzeigeVon(Objekt* item) const {
    const auto wert = Binding() ? Binding()->Lies(item) : std::nullopt;
    return wert ? Anzeige(wert->get()) : std::u16string();
}

Ref<UIElement> DataGridComboBoxColumn::ErzeugeElement() { return Neu<Zelltext>(); }

void DataGridComboBoxColumn::ZeigeWert(UIElement& element, Objekt* item, ZeilenZustand zustand) {
    auto* text = Als<Zelltext>(&element);
    if (!text)
        return;
    if (zustand == ZeilenZustand::Fehlerhaft)
        text->SetzeText(u"—");
    else
        text->SetzeText(zustand == ZeilenZustand::Vorhanden ? AnzeigeVon(item) : std::u16string());
}

// Copies what the cell shows, not the value behind it; SchreibeEingefuegt compares with the same
// text.
size_t DataGridComboBoxColumn::FormatiereKopie(Objekt* item, std::span<char16_t> ziel, const Kultur&) {
    return Zellwert::Kopiere(AnzeigeVon(item), ziel);
}

// Editing ------------------------------------------------------------------------------------------

std::vector<Ref<Objekt>> DataGridComboBoxColumn::Eintraege() const {
    std::vector<Ref<Objekt>> eintraege;
    if (auto* quelle = ItemsSource())
        for (const Ref<Objekt>& eintrag : *quelle)
            eintraege.push_back(eintrag);
    return eintraege;
}

Ref<UIElement> DataGridComboBoxColumn::ErzeugeEditor() {
    // One box serves all cells of the column and outlives each edit, so it can stand in one cell
    // at a time.
    if (!editor_) {
        editor_ = Neu<ComboBox>();
        editor_->SetMinHeight(0);
        editor_->SetHorizontalAlignment(HorizontalAlignment::Stretch);
        editor_->SetVerticalAlignment(VerticalAlignment::Stretch);
    }
    return editor_;
}

bool DataGridComboBoxColumn::ZeigeImEditor(UIElement& editor, Objekt* item,
                                           const std::optional<std::u16string>&) {
    const auto wert = editor_.get() == &editor && Binding() ? Binding()->Lies(item) : std::nullopt;
    if (!wert)
        return false;
    // A snapshot: index i in the box is index i here, even if ItemsSource changes while the editor
    // is open.
    angebotene_ = Eintraege();
    editor_->Items().Clear();
    for (const auto& eintrag : angebotene_)
        editor_->Items().Add(Anzeige(eintrag.get()));
    const auto jetziger =
        std::ranges::find_if(angebotene_, [&](const auto& eintrag) { return Gleich(eintrag, *wert); });
    // With entries A, B, C and the value C this selects 2; a value outside the list selects
    // nothing.
    editor_->SetSelectedIndex(jetziger == angebotene_.end() ? -1 : int32_t(jetziger - angebotene_.begin()));
    return true;
}

bool DataGridComboBoxColumn::Uebernimm(UIElement& editor, Objekt* item, std::u16string& fehler) {
    if (editor_.get() != &editor || !Binding()) {
        fehler = u"Die Zelle lässt sich nicht bearbeiten.";
        return false;
    }
    fehler.clear();
    // Without a selection nothing is written and the edit still succeeds, so a value that is not
    // in the list survives.
    const int32_t gewaehlter = editor_->SelectedIndex();
    if (gewaehlter >= 0 && size_t(gewaehlter) < angebotene_.size())
        fehler = Binding()->Schreibe(item, angebotene_[size_t(gewaehlter)]);
    return fehler.empty();
}

void DataGridComboBoxColumn::GibEditorFrei(UIElement& editor) {
    if (editor_.get() != &editor)
        return;
    editor_->SetIsDropDownOpen(false);
    editor_->Items().Clear();
    angebotene_.clear();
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
    // Tested before trimming: empty text writes null, while blanks alone are looked up as an
    // entry.
    if (text.empty())
        return schreibe(nullptr);
    // The first entry with a matching text wins where several read the same.
    for (const auto& eintrag : Eintraege())
        if (Gleich(Anzeige(eintrag.get()), Trimme(text), GrossKlein::Egal))
            return schreibe(eintrag);
    fehler.append(u"„").append(text).append(u"“: kein Eintrag der Liste.");
    return false;
}

} // namespace Tervan::UI::Controls
