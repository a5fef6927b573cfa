#include "ui/controls/textfelder/TextBox.h"

#include "basis/fehler/Solange.h"
#include "ui/controls/textfelder/TextBoxAutomationPeer.h"

namespace Tervan::UI::Controls {

TERVAN_DEFINIERE(TextBox, TextProperty, .Changed = &TextBox::TextGesetzt);

void TextBox::OnTextGeaendert() {
    constexpr int32_t lang = 0x10000; // each key would copy all of it several times
    if (Puffer().Laenge() < lang || !SpareAuf(TextProperty))
        FolgePuffer();
}

bool TextBox::TrageNach(const TervanProperty<>& eigenschaft) {
    if (&eigenschaft != &TextProperty)
        return false;
    FolgePuffer();
    return true;
}

void TextBox::FolgePuffer() {
    if (Text() == Wert())
        return;
    Solange(meldet_, [&] { SetText(std::u16string(Wert())); });
}

void TextBox::ZeigeText(const std::u16string& text) {
    if (Text() == text)
        return;
    SetText(text);
    if (IsFocused())
        Select(int32_t(text.size()), 0);
}

void TextBox::TextGesetzt() {
    constexpr int hoechstens = 16; // deeper, handlers only answer each other
    if (tiefe_ == hoechstens || Text() == Wert())
        return;
    const int32_t caret = Puffer().Caret();
    tiefe_++;
    Endlich(
        [&] {
            UebernimmText(std::u16string(Text()));
            if (meldet_) // a handler corrects what the user types
                Waehle(caret, caret);
        },
        [&] { tiefe_--; });
    if (tiefe_ == 0 && Text() != Wert())
        SetText(std::u16string(Wert())); // it was cut
}

Ref<Automation::Peers::AutomationPeer> TextBox::OnCreateAutomationPeer() {
    return Neu<Automation::Peers::TextBoxAutomationPeer>(*this);
}

} // namespace Tervan::UI::Controls
