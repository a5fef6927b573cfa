#pragma once

#include "ui/controls/tabelle/spalten/DataGridColumn.h"
#include "ui/controls/tabellendaten/Zelltext.h"

namespace Tervan::UI::Controls {

/// A column of texts and numbers, edited as text.
class DataGridTextColumn : public DataGridBoundColumn {
    TERVAN_KLASSE(DataGridTextColumn, DataGridBoundColumn, u"Tervan.UI.Controls")

public:
    /// For numbers, such as "N2", and dates, such as "dd.MM.yyyy".
    TERVAN_EIGENSCHAFT(std::u16string, Format)
    TERVAN_EIGENSCHAFT(Media::TextAusrichtung, TextAlignment)

    Ref<UIElement> ErzeugeElement() override;
    void ZeigeWert(UIElement& element, Objekt* item, ZeilenZustand zustand) override;
    size_t FormatiereKopie(Objekt* item, std::span<char16_t> ziel, const Kultur& kultur) override;

    Ref<UIElement> ErzeugeEditor() override;
    bool ZeigeImEditor(UIElement& editor, Objekt* item,
                       const std::optional<std::u16string>& eingabe) override;
    void FokussiereEditor(UIElement& editor, bool allesWaehlen) override;
    bool Uebernimm(UIElement& editor, Objekt* item, std::u16string& fehler) override;
    void GibEditorFrei(UIElement& editor) override;
    bool SchreibeEingefuegt(Objekt* item, std::u16string_view text, std::u16string& fehler) override;

protected:
    /// The text of a value, or what stands there without one.
    void ZeigeText(Zelltext& ziel, const Zellbindung* bindung, std::u16string_view format, Objekt* item,
                   ZeilenZustand zustand) const;

private:
    std::u16string anfangstext_; // of the open editor
};

} // namespace Tervan::UI::Controls
