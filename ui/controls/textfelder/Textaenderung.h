#pragma once

#include "ui/text/Wortgrenzen.h"

namespace Tervan::UI::Controls {

enum class Textaenderungsart : uint8_t {
    Eingabe, // also a tab or a line break
    LoeschenRueckwaerts,
    LoeschenVorwaerts,
    Ausschneiden,
    Einfuegen,
    Komposition,
    Rueckgaengig,
    Wiederholen,
    Wert, // set by an assistive program
};

/// What the user wants to do to a text.
struct Textaenderung {
    Textaenderungsart Art;
    Textbereich Bereich; // that would be replaced
    std::u16string_view Text;
    bool Wort = false; // a word is deleted, not a character
};

} // namespace Tervan::UI::Controls
