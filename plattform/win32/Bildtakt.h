#pragma once

#include "plattform/win32/Verbindung.h"

#include <deque>

namespace Tervan::Win32 {

/// The display's clock for frames. All windows share its ticks.
class Bildtakt {
public:
    explicit Bildtakt(xcb_connection_t* verbindung);

    /// Counts the ticks that were waited for.
    uint32_t Nummer() const { return nummer_; }
    /// Waits for the next tick of the window, or until the user presses something. Without a window, or where
    /// the display doesn't tell, it takes as long as a frame. Events that come meanwhile go to `vorrat`.
    void Warte(xcb_window_t fenster, std::deque<Antwort<xcb_generic_event_t>>& vorrat);
    /// The window goes.
    void Vergiss(xcb_window_t fenster);

private:
    bool Hoere(xcb_window_t fenster);

    xcb_connection_t* const verbindung_;
    const bool moeglich_;
    xcb_window_t fenster_ = 0; // whose ticks are told
    uint32_t id_ = 0, nummer_ = 0;
    xcb_special_event_t* meldungen_ = nullptr;
};

} // namespace Tervan::Win32
