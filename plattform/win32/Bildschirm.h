#pragma once

#include "plattform/win32/Verbindung.h"
#include "plattform/win32/Win32.h"

namespace Tervan::Win32 {

/// The whole screen, beyond the program's windows.
class Bildschirm {
public:
    Bildschirm(xcb_connection_t* verbindung, const xcb_screen_t& schirm)
        : verbindung_(verbindung), schirm_(schirm) {}

    /// One at least.
    std::vector<RECT> Monitore() const;
    /// The monitor that shows most of the area, else the nearest.
    RECT MonitorVon(const RECT& flaeche) const;
    static size_t WaehleMonitor(const std::vector<RECT>& monitore, const RECT& flaeche);

    std::optional<POINT> Zeigerort() const;
    /// 0x00BBGGRR; CLR_INVALID where it can't be seen.
    uint32_t Bildpunkt(POINT ort) const;

    /// Takes the mouse away from all programs. False while it belongs to somebody else.
    bool Fange(HOOKPROC prozedur, xcb_cursor_t zeiger);
    void LasseLos();
    /// Takes an event of the display; false when it belongs to a window.
    bool Verarbeite(const xcb_generic_event_t& ereignis);

private:
    xcb_connection_t* const verbindung_;
    const xcb_screen_t& schirm_;
    HOOKPROC haken_;
};

} // namespace Tervan::Win32
