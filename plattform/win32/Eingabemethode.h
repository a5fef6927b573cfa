#pragma once

#include "plattform/win32/Win32.h"

#include <memory>
#include <vector>

namespace Tervan::Win32 {

/// The desktop's input method, IBus or Fcitx, whichever runs. It gets the keys
/// first and puts texts together from them, such as Japanese ones.
class Eingabemethode {
public:
    /// Null when none runs. Takes as long as the services that it asks.
    static std::unique_ptr<Eingabemethode> Suche();
    virtual ~Eingabemethode() = default;

    /// False once the desktop has ended it.
    virtual bool Laeuft() const = 0;
    /// Whether the user writes where compositions are welcome. What was under composition is forgotten.
    virtual void Schalte(bool an) = 0;
    /// Where the caret stands on the screen; the candidates appear beside it.
    virtual void SetzeCaret(const RECT& ort) = 0;

    struct Taste {
        uint32_t Zeichen; // an xkb_keysym_t
        uint32_t Code;    // as the display counts keys
        uint32_t Zustand; // of the modifiers before it, as the display tells them
        bool Gedrueckt;
        uint32_t Zeit;
    };
    /// True when the key is the input method's.
    virtual bool Nimm(const Taste& taste) = 0;

    struct Meldung {
        enum { Entwurf, Text, Taste } Art;
        std::u16string Inhalt;
        int32_t Cursor = 0;                  // in a draft
        Eingabemethode::Taste Anschlag = {}; // which the program shall have after all
    };
    /// What it has to say since the last call.
    virtual std::vector<Meldung> NimmMeldungen() = 0;
    /// Readable when there may be something.
    virtual int Deskriptor() const = 0;
};

} // namespace Tervan::Win32
