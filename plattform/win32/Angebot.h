#pragma once

#include "plattform/win32/Verbindung.h"

#include <string>
#include <vector>

namespace Tervan::Win32 {

/// What the program has copied or drags. On X11 it keeps the data and hands them
/// to whoever asks.
class Angebot {
public:
    /// One of the forms in which others can have it, under the display's name for it.
    struct Form {
        xcb_atom_t Name;
        std::shared_ptr<const std::string> Daten;
    };

    /// `fenster` speaks for the program, `auswahl` tells what the data are there for.
    Angebot(xcb_connection_t* verbindung, xcb_window_t fenster, xcb_atom_t auswahl);

    /// False when another program was faster.
    bool Biete(std::vector<Form> formen, xcb_timestamp_t seit);
    const std::vector<Form>& Formen() const { return formen_; }

    /// Takes an event of the display; false when it is about something else.
    bool Verarbeite(const xcb_generic_event_t& ereignis);

private:
    /// Data too long for one message, on their way in pieces.
    struct Lieferung {
        xcb_window_t Empfaenger;
        xcb_atom_t Platz, Form;
        std::shared_ptr<const std::string> Daten;
        int64_t Zuletzt; // taken a piece
        size_t Ort = 0;
    };

    void BeiFrage(const xcb_selection_request_event_t& frage);
    bool Antworte(xcb_window_t wem, xcb_atom_t worauf, xcb_atom_t platz);
    bool AntworteMehrfach(xcb_window_t wem, xcb_atom_t platz);
    bool Beginne(xcb_window_t wem, xcb_atom_t platz, const Form& form);
    bool Liefere(const xcb_property_notify_event_t& e);

    xcb_connection_t* const verbindung_;
    const xcb_window_t fenster_;
    const xcb_atom_t auswahl_;
    struct {
        xcb_atom_t TARGETS, MULTIPLE, ATOM_PAIR, TIMESTAMP, INCR, DELETE, TEXT, UTF8_STRING;
    } atome_{};
    std::vector<Form> formen_; // while it is ours
    xcb_timestamp_t seit_ = 0;
    std::vector<Lieferung> lieferungen_;
};

} // namespace Tervan::Win32
