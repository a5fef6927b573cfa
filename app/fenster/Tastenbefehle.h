#pragma once

#include "app/fenster/IStudio.h"
#include "ui/core/eingabe/IAkkordziel.h"

namespace Tervan::UI::Eingabe {
class KeyEventArgs;
}

namespace Tervan::Studio::App {

/// Runs the commands of keys, wherever in the window the keyboard is.
class Tastenbefehle {
public:
    explicit Tastenbefehle(IStudio& studio) : studio_(studio) {}

    /// Before anybody else hears of a key. True when it was a command, or begins one.
    bool Verarbeite(const UI::Eingabe::KeyEventArgs& e);
    /// The second stroke, when the controls don't know it.
    bool Vollende(const UI::Eingabe::KeyGesture& erste, const UI::Eingabe::KeyGesture& zweite);
    void AkkordWartet(const UI::Eingabe::KeyGesture* erste);

private:
    void FuehreAus(const std::u16string& befehl);
    std::u16string Hindernis(const std::u16string& befehl) const;

    IStudio& studio_; // owns this
};

} // namespace Tervan::Studio::App
