#include "ui/editor/CodeEditorAutomationPeer.h"

#include "ui/editor/CodeEditor.h"

namespace Tervan::UI::Automation::Peers {

Controls::CodeEditor& CodeEditorAutomationPeer::Editor() const {
    return static_cast<Controls::CodeEditor&>(Owner());
}

std::u16string CodeEditorAutomationPeer::GetHelpText() const {
    std::u16string hilfe = UIElementAutomationPeer::GetHelpText();
    for (auto& d : Editor().GetDiagnosticsAt(CaretIndex()))
        hilfe += (hilfe.empty() ? u"" : u"\n") + d.Meldung;
    return hilfe;
}

AutomationZustand CodeEditorAutomationPeer::GetZustand() const {
    return UIElementAutomationPeer::GetZustand() | AutomationZustand::Mehrzeilig |
           (IsTextReadOnly() ? AutomationZustand::Schreibgeschuetzt : AutomationZustand::Editierbar);
}

Objekt* CodeEditorAutomationPeer::GetPattern(PatternInterface muster) {
    const bool eigenes = muster == PatternInterface::Value || muster == PatternInterface::Text;
    return eigenes ? this : UIElementAutomationPeer::GetPattern(muster);
}

std::u16string CodeEditorAutomationPeer::ValueText() const { return Editor().Text(); }

bool CodeEditorAutomationPeer::IsTextReadOnly() const {
    return Editor().IsReadOnly() || !Editor().IsEnabled();
}

void CodeEditorAutomationPeer::SetValueText(std::u16string_view text) {
    ElementNotEnabledException::WennInaktiv(Editor(), u"Wert setzen");
    if (Editor().IsReadOnly())
        throw InvalidOperationException(u"Wert setzen ist nicht möglich: Das Feld ist schreibgeschützt.");
    Editor().Select(0, TextLength());
    Editor().ReplaceSelection(text);
}

int32_t CodeEditorAutomationPeer::TextLength() const { return Editor().Document().Laenge(); }
int32_t CodeEditorAutomationPeer::SelectionStart() const {
    return Editor().Document().Puffer().AuswahlAnfang();
}
int32_t CodeEditorAutomationPeer::SelectionLength() const { return Editor().SelectionLength(); }
int32_t CodeEditorAutomationPeer::CaretIndex() const { return Editor().CaretIndex(); }
void CodeEditorAutomationPeer::Select(int32_t start, int32_t laenge) { Editor().Select(start, laenge); }

Media::Rect CodeEditorAutomationPeer::GetCharacterBounds(int32_t index) const {
    return Editor().ZeichenRechteck(index);
}

} // namespace Tervan::UI::Automation::Peers
