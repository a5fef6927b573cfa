#pragma once

#include "plattform/win32/Verbindung.h"

#include <optional>
#include <string>

namespace Tervan::Win32 {

/// Fetches one form of what another program offers, piece by piece as it comes.
/// Nobody waits for it; whoever began it ends it when it takes too long.
class Abholung {
public:
    /// Of longer data it takes the first `hoechstens` bytes.
    Abholung(xcb_connection_t* verbindung, xcb_window_t wurzel, xcb_atom_t auswahl, xcb_atom_t form,
             xcb_timestamp_t zeit, size_t hoechstens);
    Abholung(const Abholung&) = delete;
    ~Abholung();

    /// Takes an event of the display; false when it is about something else.
    bool Verarbeite(const xcb_generic_event_t& ereignis);
    bool IstFertig() const { return fertig_; }
    /// Nothing when the other program didn't have it.
    const std::optional<std::string>& Daten() const { return daten_; }

private:
    void NimmStueck();
    bool IstAnfang(xcb_atom_t art);

    xcb_connection_t* const verbindung_;
    const xcb_atom_t form_;      // also names the place for the data
    const xcb_window_t fenster_; // one for each: what comes too late finds nobody
    const size_t hoechstens_;
    std::optional<xcb_intern_atom_cookie_t> frageNachIncr_; // displays may be far away: nobody waits for that
    bool stueckweise_ = false, fertig_ = false;
    std::optional<std::string> daten_;
};

} // namespace Tervan::Win32
