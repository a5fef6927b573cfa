#pragma once

#include "ui/media/Rect.h"

namespace Tervan::UI::Eingabe {

/// The keyboard on the screen that suits an editor.
enum class Tastaturart : uint8_t { Text, Keine, Ziffern, Zahl, Dezimalzahl, Telefon, EMail, Url, Suche };
TERVAN_AUFZAEHLUNG(Tastaturart, Text, Keine, Ziffern, Zahl, Dezimalzahl, Telefon, EMail, Url, Suche)

/// What its enter key does.
enum class Eingabeaktion : uint8_t { Standard, Fertig, Weiter, Los, Suchen, Senden };
TERVAN_AUFZAEHLUNG(Eingabeaktion, Standard, Fertig, Weiter, Los, Suchen, Senden)

/// What the focused editor tells the host about itself; by default that there is none.
struct TexteingabeZustand {
    bool Aktiv = false;
    bool ImeErlaubt = false;
    Media::Rect Caret; // in the coordinates of the window
    Tastaturart Tastatur = Tastaturart::Text;
    Eingabeaktion Aktion = Eingabeaktion::Standard;
    bool Mehrzeilig = false;
    bool Kennwort = false;
    TERVAN_VERBUND(TexteingabeZustand, Aktiv, ImeErlaubt, Caret, Tastatur, Aktion, Mehrzeilig, Kennwort)
};

} // namespace Tervan::UI::Eingabe
