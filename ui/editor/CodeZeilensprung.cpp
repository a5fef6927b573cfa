#include "ui/editor/CodeZeilensprung.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "ui/core/automation/AutomationDaten.h"
#include "ui/core/eingabe/Cursor.h"
#include "ui/core/eingabe/KeyEventArgs.h"
#include "ui/editor/CodeEditor.h"
#include "ui/editor/Schwebeleiste.h"
#include "ui/text/Standardtexte.h"

namespace Tervan::UI::Controls {

using Eingabe::Key;

void CodeZeilensprung::Aufbau() {
    Control::Aufbau();
    const auto name = Standardtexte::Text(Standardtext::GeheZuZeile);
    frage_ = Neu<TextBlock>();
    frage_->SetVerticalAlignment(UI::VerticalAlignment::Center);
    frage_->SetMargin({0, 0, 6, 0});
    feld_ = Neu<TextBox>();
    feld_->SetWidth(80);
    feld_->Automation().SetName(name);
    zeile_ = Neu<Layout::StackPanel>();
    zeile_->SetOrientation(Layout::Orientation::Horizontal);
    zeile_->FuegeHinzu(frage_);
    zeile_->FuegeHinzu(feld_);
    AddHandler(PreviewKeyDownEvent, [this](UIElement&, Eingabe::KeyEventArgs& e) { BeiTaste(e); });

    SetIsTabStop(false);
    AddHandler(GotFocusEvent, [this](UIElement&, RoutedEventArgs& e) {
        if (e.Source == this) // by a press beside the field, which isn't meant for the text below
            feld_->Focus();
    });
    SetHorizontalAlignment(UI::HorizontalAlignment::Center);
    SetVerticalAlignment(UI::VerticalAlignment::Top);
    SetMargin({0, 4, 0, 0});
    SetCursor(&Eingabe::Cursor::Von(Eingabe::CursorArt::Arrow));
    Automation().SetName(name);
}

ControlTemplate* CodeZeilensprung::StandardVorlage() const { return Schwebeleiste::Vorlage(); }
void CodeZeilensprung::OnApplyTemplate() { Schwebeleiste::SetzeInhalt(*this, zeile_); }

void CodeZeilensprung::Oeffne() {
    auto* editor = Naechstes<CodeEditor>();
    if (!editor)
        return;
    const auto& dokument = editor->Document();
    frage_->SetText(Formatiere(Standardtexte::Text(Standardtext::ZeileBis), dokument.Zeilenzahl()));
    ApplyTemplate();
    feld_->SetText(Verbinde(dokument.ZeileVon(editor->CaretIndex()) + 1));
    feld_->Focus();
    feld_->SelectAll();
}

void CodeZeilensprung::BeiTaste(Eingabe::KeyEventArgs& e) {
    auto* editor = Naechstes<CodeEditor>();
    if (!editor || e.Modifikatoren != Eingabe::ModifierKeys::None ||
        (e.Key != Key::Escape && e.Key != Key::Enter))
        return;
    e.Handled = true;
    if (e.Key == Key::Escape)
        return editor->CloseGoToLine(true);
    const auto zeile = LiesGanzzahl<int32_t>(Trimme(feld_->Text()));
    if (!zeile)
        return;
    editor->CloseGoToLine(true);
    editor->GoToLine(*zeile > std::numeric_limits<int32_t>::min() ? *zeile - 1 : *zeile);
}

} // namespace Tervan::UI::Controls
