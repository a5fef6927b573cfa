#pragma once

#include "global/sprachen/CodeSuche.h"
#include "ui/controls/knoepfe/ToggleButton.h"
#include "ui/controls/textfelder/TextBox.h"
#include "ui/layout/StackPanel.h"
#include "ui/layout/WrapPanel.h"
#include "ui/text/Standardtexte.h"

namespace Tervan::UI::Controls {

class CodeEditor;

/// The small bar in the corner of a code editor that searches and replaces. It stands in the editor's
/// template.
class CodeSuchleiste final : public Control {
    TERVAN_KLASSE(CodeSuchleiste, Control, u"Tervan.UI.Controls")

public:
    /// Without a term the last one stays. `inAuswahl` searches only what is selected now; else the range
    /// stays that the user has chosen.
    void Oeffne(bool ersetzen, const std::optional<std::u16string>& begriff, bool inAuswahl);
    void Geschlossen();
    /// Which hit is selected, and how many there are.
    void ZeigeStand();

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;

private:
    /// What was typed before, the latest first.
    struct Verlauf {
        std::vector<std::u16string> Texte;
        int Stelle = -1; // that is shown
        void Merke(const std::u16string& text);
    };

    CodeEditor* Editor() const;
    Ref<ToggleButton> Schalter(std::u16string_view zeichen, Standardtext name);
    Global::Sprachen::CodeSuchOptionen Optionen() const;
    void Suche();
    void Wandere(bool rueckwaerts);
    void ErsetzeNaechsten();
    void ErsetzeAlle();
    void BereichGeschaltet();
    void Aktualisiere();
    void SageTrefferAn(bool erneut);
    void BeiTaste(Eingabe::KeyEventArgs& e);
    bool Taste(const Eingabe::KeyEventArgs& e);
    void Blaettere(TextBox& feld, Verlauf& verlauf, bool aeltere);

    Ref<TextBox> suchfeld_, ersatzfeld_;
    Ref<TextBox> letztes_; // of these, which had the keyboard last
    Ref<TextBlock> stand_;
    Ref<ToggleButton> grossKlein_, ganzesWort_, regex_, inAuswahl_;
    Ref<Layout::StackPanel> zeilen_;
    Ref<Layout::WrapPanel> ersatzzeile_;
    Verlauf gesuchte_, ersetzte_;
    std::u16string angesagt_;
    std::u16string ersetzt_;   // says how many were replaced
    int64_t ersatzstand_ = -1; // the text for which that holds
};

} // namespace Tervan::UI::Controls
