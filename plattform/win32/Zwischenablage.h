#pragma once

#include "plattform/win32/Abholung.h"
#include "plattform/win32/Angebot.h"

#include <deque>
#include <optional>

namespace Tervan::Win32 {

/// The text that programs exchange by copy and paste.
class Zwischenablage {
public:
    /// Events that come while it waits for another program go to `vorrat`.
    Zwischenablage(xcb_connection_t* verbindung, const xcb_screen_t& schirm,
                   std::deque<Antwort<xcb_generic_event_t>>& vorrat);

    bool Schreibe(std::u16string_view text);
    /// Nothing when there is no text, or its owner doesn't answer.
    std::optional<std::u16string> Lies();
    /// Gives the text to the desktop's clipboard manager, if there is one: the program ends.
    void Uebergib();

    /// Takes an event of the display; false when it has nothing to do with the clipboard.
    bool Verarbeite(const xcb_generic_event_t& ereignis);

private:
    std::optional<std::u16string> LiesFremden(int64_t geduld);
    std::optional<std::string> Hole(xcb_atom_t form, int64_t ende);
    /// Of the display.
    xcb_timestamp_t Uhrzeit();
    /// The next event that `passt`, or null at `ende`; other programs may hang.
    template <typename F>
    Antwort<xcb_generic_event_t> Warte(int64_t ende, F&& passt);

    xcb_connection_t* const verbindung_;
    const xcb_window_t wurzel_;
    std::deque<Antwort<xcb_generic_event_t>>& vorrat_;
    const xcb_window_t fenster_; // speaks for the program; never shown
    struct {
        xcb_atom_t CLIPBOARD, UTF8_STRING, TEXT, PLAIN, PLATZ, CLIPBOARD_MANAGER, SAVE_TARGETS, TIMESTAMP;
    } atome_{};
    std::optional<Angebot> angebot_;
    std::unique_ptr<Abholung> unbeantwortete_; // as long as its owner hangs
    xcb_window_t stummer_ = 0;                 // that owner
};

} // namespace Tervan::Win32
