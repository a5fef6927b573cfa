#pragma once

#include "plattform/win32/Verbindung.h"

#include <array>
#include <deque>
#include <optional>
#include <string>
#include <vector>

namespace Tervan::Win32 {

/// The text that programs exchange by copy and paste. On X11 the program that
/// copied keeps it and hands it to whoever asks.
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
    /// A text too long for one message, on its way in pieces.
    struct Lieferung {
        xcb_window_t Empfaenger;
        xcb_atom_t Platz, Form;
        std::shared_ptr<const std::string> Text;
        size_t Ort = 0;
    };

    /// Of the display.
    xcb_timestamp_t Uhrzeit();
    void BeiFrage(const xcb_selection_request_event_t& frage);
    bool Antworte(xcb_window_t wem, xcb_atom_t worauf, xcb_atom_t platz);
    bool AntworteMehrfach(xcb_window_t wem, xcb_atom_t platz);
    bool Beginne(xcb_window_t wem, xcb_atom_t platz, xcb_atom_t form);
    bool Liefere(const xcb_property_notify_event_t& e);
    /// The next event that `passt`, or null at `ende`; other programs may hang.
    template <typename F>
    Antwort<xcb_generic_event_t> Warte(int64_t ende, F&& passt);
    Antwort<xcb_get_property_reply_t> Nimm();

    xcb_connection_t* const verbindung_;
    std::deque<Antwort<xcb_generic_event_t>>& vorrat_;
    const xcb_window_t fenster_; // speaks for the program; never shown
    struct {
        xcb_atom_t CLIPBOARD, UTF8_STRING, TEXT, PLAIN, TARGETS, INCR, PLATZ, CLIPBOARD_MANAGER, SAVE_TARGETS,
            MULTIPLE, ATOM_PAIR, TIMESTAMP;
    } atome_{};
    std::shared_ptr<const std::string> text_; // while it is ours
    xcb_timestamp_t seit_ = 0;
    std::vector<Lieferung> lieferungen_;
};

} // namespace Tervan::Win32
