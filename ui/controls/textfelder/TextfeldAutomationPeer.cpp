/*
 * Answers assistive programs about an editable text. State, length, selection and caret are read
 * on request from what a derived peer supplies, mainly its buffer, and nothing is cached here. A
 * new value goes the other way: SetValueText checks that the field may be written and hands the
 * text to Schreibe.
 */
#include "ui/controls/textfelder/TextfeldAutomationPeer.h"

#include "ui/text/TextPuffer.h"

namespace Tervan::UI::Automation::Peers {

AutomationZustand TextfeldAutomationPeer::GetZustand() const {
    auto zustand = UIElementAutomationPeer::GetZustand();
    if (IstMehrzeilig())
        zustand = zustand | AutomationZustand::Mehrzeilig;
    return zustand |
           (IsTextReadOnly() ? AutomationZustand::Schreibgeschuetzt : AutomationZustand::Editierbar);
}

Objekt* TextfeldAutomationPeer::GetPattern(PatternInterface muster) {
    const bool eigenes = muster == PatternInterface::Value || muster == PatternInterface::Text;
    return eigenes ? this : UIElementAutomationPeer::GetPattern(muster);
}

void TextfeldAutomationPeer::SetValueText(std::u16string_view text) {
    // Comes before the read-only check, so a field that is both disabled and read-only is refused
    // as disabled.
    ElementNotEnabledException::WennInaktiv(Owner(), u"Wert setzen");
    if (IstSchreibgeschuetzt())
        throw InvalidOperationException(u"Wert setzen ist nicht möglich: Das Feld ist schreibgeschützt.");
    Schreibe(text);
}

int32_t TextfeldAutomationPeer::TextLength() const { return Puffer().Laenge(); }
int32_t TextfeldAutomationPeer::SelectionStart() const { return Puffer().AuswahlAnfang(); }
int32_t TextfeldAutomationPeer::SelectionLength() const {
    return Puffer().AuswahlEnde() - Puffer().AuswahlAnfang();
}
int32_t TextfeldAutomationPeer::CaretIndex() const { return Puffer().Caret(); }

} // namespace Tervan::UI::Automation::Peers
