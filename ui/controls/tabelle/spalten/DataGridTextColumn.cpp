/*
 * Shows bound values as formatted text and edits them in a text box that comes from the grid.
 * ZeigeImEditor formats the value, keeps that text in anfangstext_ and fills the box; Uebernimm
 * writes back only if the box differs from it; GibEditorFrei empties both when the editor is done.
 * This order matters, as the comparison means nothing without the text of the same cell. Display,
 * copying and pasting go straight through the binding and leave anfangstext_ alone.
 */
#include "ui/controls/tabelle/spalten/DataGridTextColumn.h"

#include "basis/zahlen/Zahl.h"
#include "ui/controls/tabelle/DataGrid.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/core/Anwendung.h"

namespace Tervan::UI::Controls {

using Media::TextAusrichtung;
using enum SpaltenAenderung;

TERVAN_DEFINIERE(DataGridTextColumn, FormatProperty, .Changed = &DataGridTextColumn::Melde<Zellaufbau>);
// Justified text, and whatever follows it in the enumeration, is refused.
TERVAN_DEFINIERE(
    DataGridTextColumn, TextAlignmentProperty, .DefaultValue = TextAusrichtung::Anfang,
    .Changed = &DataGridTextColumn::Melde<Zellaufbau>,
    .Validate = [](TextAusrichtung wert) { return wert < TextAusrichtung::Blocksatz; });

// Cells --------------------------------------------------------------------------------------------

Ref<UIElement> DataGridTextColumn::ErzeugeElement() {
    auto text = Neu<Zelltext>();
    text->SetTextAlignment(TextAlignment());
    return text;
}

void DataGridTextColumn::ZeigeWert(UIElement& element, Objekt* item, ZeilenZustand zustand) {
    if (auto* text = Als<Zelltext>(&element))
        ZeigeText(*text, Binding(), Format(), item, zustand);
}

void DataGridTextColumn::ZeigeText(Zelltext& ziel, const Zellbindung* bindung, std::u16string_view format,
                                   Objekt* item, ZeilenZustand zustand) const {
    // One buffer for each thread serves its cells in turn; the next call overwrites it.
    thread_local std::array<char16_t, Zelltext::MaxLaenge> puffer;
    if (ziel.TextAlignment() != TextAlignment())
        ziel.SetTextAlignment(TextAlignment());
    if (zustand == ZeilenZustand::Fehlerhaft)
        return ziel.SetzeText(u"—");
    // Any state but Vorhanden, or a column without a binding, gives a length of 0 and so an empty
    // text.
    const size_t laenge = zustand == ZeilenZustand::Vorhanden && bindung
                              ? bindung->Formatiere(item, puffer, format, Kultur::Aktuell())
                              : 0;
    ziel.SetzeText({puffer.data(), laenge});
}

size_t DataGridTextColumn::FormatiereKopie(Objekt* item, std::span<char16_t> ziel, const Kultur& kultur) {
    auto* bindung = Binding();
    return bindung ? bindung->Formatiere(item, ziel, Format(), kultur) : 0;
}

// Editing ------------------------------------------------------------------------------------------

Ref<UIElement> DataGridTextColumn::ErzeugeEditor() {
    return Grid() ? Ref<UIElement>(&Grid()->Bearbeitung.TextEditor()) : nullptr;
}

bool DataGridTextColumn::ZeigeImEditor(UIElement& editor, Objekt* item,
                                       const std::optional<std::u16string>& eingabe) {
    auto* bindung = Binding();
    auto* feld = Als<TextBox>(&editor);
    if (!feld || !bindung || !Grid() || !bindung->Lies(item))
        return false;

    auto& bearbeitung = Grid()->Bearbeitung;
    size_t laenge;
    // A full buffer may mean that the text was cut off, so it grows and the value is formatted
    // again until there is room to spare or it can't grow further.
    do
        laenge = bindung->Formatiere(item, bearbeitung.EditPuffer(), Format(), Kultur::Aktuell());
    while (laenge == bearbeitung.EditPuffer().size() && bearbeitung.WachsePuffer());
    if (laenge > Zellbindung::MaxText) {
        Anwendung::MeldeAusnahme(std::make_exception_ptr(
            InvalidOperationException(u"Der Wert ist länger als " + ZahlText(Zellbindung::MaxText) +
                                      u" Zeichen und lässt sich nicht bearbeiten.")));
        return false;
    }
    // Holds the cell's own text even when eingabe goes into the box, so that Uebernimm can see
    // typed input as a change.
    anfangstext_.assign(bearbeitung.EditPuffer().data(), laenge);
    feld->SetTextAlignment(TextAlignment());
    feld->SetText(eingabe.value_or(anfangstext_));
    return true;
}

void DataGridTextColumn::FokussiereEditor(UIElement& editor, bool allesWaehlen) {
    auto* feld = Als<TextBox>(&editor);
    if (!feld)
        return DataGridBoundColumn::FokussiereEditor(editor, allesWaehlen);
    feld->Focus();
    // Otherwise the caret goes behind the last character, with nothing selected.
    if (allesWaehlen)
        feld->SelectAll();
    else
        feld->Select(int32_t(feld->Text().size()), 0);
}

bool DataGridTextColumn::Uebernimm(UIElement& editor, Objekt* item, std::u16string& fehler) {
    auto* bindung = Binding();
    auto* feld = Als<TextBox>(&editor);
    if (!feld || !bindung) {
        fehler = u"Die Zelle lässt sich nicht bearbeiten.";
        return false;
    }
    fehler.clear();
    // Written again, a number that is shown with two decimals would lose the others.
    if (feld->Text() != anfangstext_)
        fehler = bindung->SchreibeText(item, feld->Text(), Kultur::Aktuell(), Format());
    return fehler.empty();
}

bool DataGridTextColumn::SchreibeEingefuegt(Objekt* item, std::u16string_view text, std::u16string& fehler) {
    // Pasted text has no starting text to compare with and is written at once. Without a binding
    // the result is false with an empty fehler.
    auto* bindung = Binding();
    fehler = bindung ? bindung->SchreibeText(item, text, Kultur::Aktuell(), Format()) : std::u16string();
    return bindung && fehler.empty();
}

void DataGridTextColumn::GibEditorFrei(UIElement& editor) {
    anfangstext_.clear();
    if (auto* feld = Als<TextBox>(&editor))
        feld->SetText(u"");
}

} // namespace Tervan::UI::Controls
