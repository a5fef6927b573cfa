#pragma once

#include "plattform/win32/Verbindung.h"

#include <string>

namespace Tervan::Win32 {

/// What the user has set for all programs. The desktop keeps it with the display:
/// all of it with a program that manages settings, the resolution also in a text at
/// the root window.
class Vorgaben {
public:
    struct Stand {
        uint32_t Dpi = 96;
        std::string Thema;   // for example "Adwaita-dark"
        std::string Schrift; // for example "Noto Sans Bold 10"
        bool Bewegung = true;
        bool operator==(const Stand&) const = default;

        // By the name of the theme, which is all that desktops tell.
        bool IstDunkel() const;
        bool HatHohenKontrast() const;
        /// Without style and size; empty for one that only stands for another.
        std::string Schriftfamilie() const;
    };

    Vorgaben(xcb_connection_t* verbindung, const xcb_screen_t& schirm, int schirmnummer);

    const Stand& Aktuelle() const { return stand_; }
    /// Looks at an event of the display. True when something is set in another way now.
    bool Verarbeite(const xcb_generic_event_t& ereignis);

    /// Reads what the manager of settings says; what is broken keeps its value.
    static void Lies(std::string_view daten, Stand& stand);

private:
    bool BetrifftUns(const xcb_generic_event_t& ereignis) const;
    void SucheVerwalter();
    Stand LiesAlles() const;

    xcb_connection_t* const verbindung_;
    const xcb_window_t wurzel_;
    struct {
        xcb_atom_t MANAGER, _XSETTINGS_SETTINGS, Auswahl;
    } atome_{};
    xcb_window_t verwalter_ = 0;
    Stand stand_;
};

} // namespace Tervan::Win32
