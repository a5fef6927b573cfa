#pragma once

#include "global/terminal/Bildschirm.h"
#include "ui/core/eingabe/Tasten.h"

#include <optional>

/// What a terminal sends to its program for keys and for the mouse, as xterm does.
namespace Tervan::UI::Controls::TerminalTasten {

/// Nothing for keys that only type a text.
std::optional<std::string> Folge(Eingabe::Key taste, Eingabe::ModifierKeys modifikatoren,
                                 const Global::Terminal::Betriebsarten& modi, bool ruecktasteAlsSteuerH);

struct Mausmeldung {
    enum Art { Druck, Bewegung, Loslassen };
    Art Was = Druck;
    int Taste = 0; ///< 0 to 2 from the left, 3 for none, 64 and 65 for the wheel
    int Spalte = 0, Zeile = 0;
    Eingabe::ModifierKeys Modifikatoren = Eingabe::ModifierKeys::None;

    std::string Folge(const Global::Terminal::Betriebsarten& modi) const;
};

} // namespace Tervan::UI::Controls::TerminalTasten
