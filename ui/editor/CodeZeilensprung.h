#pragma once

#include "ui/controls/textfelder/TextBox.h"
#include "ui/layout/StackPanel.h"

namespace Tervan::UI::Controls {

/// The small box in a code editor that asks for the number of a line. It stands in the editor's template.
class CodeZeilensprung final : public Control {
    TERVAN_KLASSE(CodeZeilensprung, Control, u"Tervan.UI.Controls")

public:
    void Oeffne();

protected:
    void Aufbau() override;
    ControlTemplate* StandardVorlage() const override;
    void OnApplyTemplate() override;

private:
    void BeiTaste(Eingabe::KeyEventArgs& e);

    Ref<TextBox> feld_;
    Ref<TextBlock> frage_;
    Ref<Layout::StackPanel> zeile_;
};

} // namespace Tervan::UI::Controls
