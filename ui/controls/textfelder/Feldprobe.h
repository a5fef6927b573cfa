#pragma once

#include "basis/text/Text.h"
#include "ui/controls/textfelder/TextBoxBase.h"
#include "ui/hosts/Probefenster.h"
#include "ui/text/TextElement.h"

namespace Tervan::UI::Controls {

/// For tests: a field alone in a window, with the focus. Each letter is 10 wide, and the first stands at 0.
template <typename T>
class Feldprobe {
public:
    explicit Feldprobe(double breite = 300, double hoehe = 30) : Fenster(Feld, breite, hoehe) {
        TextElement::SetFontFamily(*Feld, u"DejaVu Sans Mono");
        TextElement::SetFontSize(*Feld, 2048 * 10 / 1233.0);
        Feld->SetPadding({});
        Fenster->Bilder(1);
        Feld->Focus();
        Fenster->Bilder(1);
    }

    /// The text with "|" for the caret and "^" for the other end of a selection: u"Gu^ten |Tag".
    std::u16string Stand() const {
        const TextPuffer& puffer = Feld->Puffer();
        std::u16string text = puffer.ToString();
        const bool vorn = puffer.Anker() < puffer.Caret();
        text.insert(size_t(puffer.AuswahlEnde()), vorn ? u"|" : u"^");
        text.insert(size_t(puffer.AuswahlAnfang()), vorn ? u"^" : u"|");
        return puffer.HatAuswahl() ? text : text.erase(text.find(u'^'), 1);
    }
    /// The other way round, by what the user could do.
    void Setze(std::u16string_view stand) {
        std::u16string text(stand);
        size_t caret = text.find(u'|'), anker = text.find(u'^');
        if (anker == text.npos)
            anker = caret;
        else
            (anker < caret ? caret : anker)--;
        std::erase_if(text, [](char16_t c) { return c == u'|' || c == u'^'; });
        Feld->SelectAll();
        Fenster->Taste(Eingabe::Key::Delete);
        Fenster->Tippe(text);
        Feld->Select(int32_t(anker), 0);
        const auto taste = caret < anker ? Eingabe::Key::Left : Eingabe::Key::Right;
        while (Feld->Puffer().Caret() != int32_t(caret))
            Fenster->Taste(taste, Eingabe::ModifierKeys::Shift);
    }

    const Ref<T> Feld = Neu<T>();
    Hosts::Probefenster Fenster;
};

} // namespace Tervan::UI::Controls
