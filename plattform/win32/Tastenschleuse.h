#pragma once

#include "plattform/win32/Tastatur.h"
#include "plattform/win32/Win32.h"

#include <deque>
#include <functional>

namespace Tervan::Win32 {

/// Holds keys back until assistive programs have decided whether they are theirs: they have commands of their
/// own, and know by the key why a caret has moved.
class Tastenschleuse {
public:
    /// Whoever gets the keys that nobody else wants, in their order.
    using Verteiler = std::function<void(const xcb_key_press_event_t& e, bool gedrueckt)>;
    Tastenschleuse(Tastatur& tastatur, Verteiler verteile)
        : tastatur_(tastatur), verteile_(std::move(verteile)) {}

    void Nimm(const xcb_key_press_event_t& e, bool gedrueckt);
    void Entscheide(uint32_t nummer, bool vergeben);
    /// All that wait, without a decision.
    void GibFrei();

    static void Setze(Begleiter* neuer) { begleiter_ = neuer; }
    /// What happens to a window.
    static void Melde(HWND hwnd, Begleiter::Vorgang was);

private:
    void Oeffne();

    static inline Begleiter* begleiter_ = nullptr; // may come before the display
    Tastatur& tastatur_;
    const Verteiler verteile_;
    struct Tastendruck {
        xcb_key_press_event_t Ereignis;
        bool Gedrueckt;
    };
    std::deque<Tastendruck> wartende_; // for the decision about the first of them
    uint32_t nummer_ = 0;
};

} // namespace Tervan::Win32
