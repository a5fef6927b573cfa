#pragma once

#include "ui/core/RoutedEvent.h"
#include "ui/core/eingabe/Tasten.h"

namespace Tervan::UI::Eingabe {

class KeyEventArgs : public RoutedEventArgs {
public:
    explicit KeyEventArgs(const UI::RoutedEvent<KeyEventArgs>& ereignis)
        : RoutedEventArgs(ereignis, Abgeleitet()) {}

    Eingabe::Key Key = Eingabe::Key::None;
    ModifierKeys Modifikatoren = ModifierKeys::None;
    /// The key is held down and repeats.
    bool Wiederholung = false;
    /// Comes with a release that nobody saw: the window has lost the keyboard. It completes nothing.
    bool Abgebrochen = false;
    /// Handled by somebody who has no use for the key and only keeps it from those around him: it types.
    bool NurAbgeschirmt = false;
    void SchirmeAb() { Handled = NurAbgeschirmt = true; }
    /// In milliseconds of the host's clock.
    int64_t Zeit = 0;
};

} // namespace Tervan::UI::Eingabe
