#include "ui/editor/CodeEditorAutomationPeer.h"

#include "ui/editor/CodeEditor.h"

namespace Tervan::UI::Automation::Peers {

Controls::CodeEditor& CodeEditorAutomationPeer::Editor() const {
    return static_cast<Controls::CodeEditor&>(Owner());
}

std::u16string CodeEditorAutomationPeer::GetHelpText() const {
    std::u16string hilfe = TextfeldAutomationPeer::GetHelpText();
    for (auto& d : Editor().GetDiagnosticsAt(CaretIndex()))
        hilfe += (hilfe.empty() ? u"" : u"\n") + d.Meldung;
    return hilfe;
}

std::u16string CodeEditorAutomationPeer::ValueText() const { return Editor().Text(); }
void CodeEditorAutomationPeer::Select(int32_t start, int32_t laenge) { Editor().Select(start, laenge); }

Media::Rect CodeEditorAutomationPeer::GetCharacterBounds(int32_t index) const {
    return Editor().ZeichenRechteck(index);
}

const Controls::TextPuffer& CodeEditorAutomationPeer::Puffer() const { return Editor().Document().Puffer(); }
bool CodeEditorAutomationPeer::IstSchreibgeschuetzt() const { return Editor().IsReadOnly(); }

void CodeEditorAutomationPeer::SetValueText(std::u16string_view text) {
    if (Editor().IsEnabled() && Editor().IsReadOnly())
        throw InvalidOperationException(u"Wert setzen ist nicht möglich: Der Editor ist schreibgeschützt.");
    TextfeldAutomationPeer::SetValueText(text);
}

void CodeEditorAutomationPeer::Schreibe(std::u16string_view text) {
    Editor().Select(0, TextLength());
    Editor().ReplaceSelection(text);
}

} // namespace Tervan::UI::Automation::Peers
