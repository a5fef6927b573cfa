#pragma once

#include "basis/Uhr.h"
#include "basis/Warteereignis.h"

#include <array>
#include <cstdlib>
#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include <xcb/xcb.h>

namespace Tervan::Win32 {

/// Replies and events of the display are freed by whoever got them.
template <typename T>
using Antwort = std::unique_ptr<T, decltype(&free)>;
template <typename T>
Antwort<T> Besitze(T* antwort) {
    return {antwort, &free};
}

/// An event as what its kind says it is.
template <typename T>
const T& Als(const xcb_generic_event_t& ereignis) {
    return reinterpret_cast<const T&>(ereignis);
}

/// Asks `fertig` again whenever the display has sent something, for so many milliseconds. `fertig` has to
/// take all events that have come. False when the time is over or the display is gone.
template <typename F>
bool WarteAufAnzeige(xcb_connection_t* verbindung, int64_t hoechstens, F&& fertig) {
    const int quelle[] = {xcb_get_file_descriptor(verbindung)};
    for (const int64_t ende = JetztMs() + hoechstens;;) {
        if (fertig())
            return true;
        const int64_t rest = ende - JetztMs();
        if (rest <= 0 || xcb_connection_has_error(verbindung) || WarteAufEinen(quelle, rest) < 0)
            return false;
    }
}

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
    enum Atom {
        CLIPBOARD,
        UTF8_STRING,
        TEXT,
        PLAIN,
        TARGETS,
        INCR,
        PLATZ,
        CLIPBOARD_MANAGER,
        SAVE_TARGETS,
        Anzahl
    };

    void BeiFrage(const xcb_selection_request_event_t& frage);
    bool Antworte(const xcb_selection_request_event_t& frage, xcb_atom_t platz);
    bool Liefere(const xcb_property_notify_event_t& e);
    /// The next event that `passt`, or null after a while; other programs may hang.
    template <typename F>
    Antwort<xcb_generic_event_t> Warte(F&& passt);
    Antwort<xcb_get_property_reply_t> Nimm();

    xcb_connection_t* const verbindung_;
    std::deque<Antwort<xcb_generic_event_t>>& vorrat_;
    const xcb_window_t fenster_; // speaks for the program; never shown
    std::array<xcb_atom_t, Anzahl> atome_{};
    std::shared_ptr<const std::string> text_; // while it is ours
    std::vector<Lieferung> lieferungen_;
};

} // namespace Tervan::Win32
