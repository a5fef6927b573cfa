#pragma once

#include "plattform/win32/Fenster.h"
#include "plattform/win32/Infobereich.h"

#include <array>

namespace Tervan::Win32 {

/// What the program and the desktop's window manager say to each other.
class Fenstersprache {
public:
    Fenstersprache(xcb_connection_t* verbindung, xcb_window_t wurzel);

    bool HatVerwalter() const;

    // What the manager reads ------------------------------------------------------------------

    /// A new window, with what it understands and whose it is.
    void StelleVor(Fenster& f, const Bitmap* symbol) const;
    void SetzeTitel(const Fenster& f, const char16_t* titel) const;
    void SetzeRahmen(const Fenster& f) const;
    /// `besitzer` may be null.
    void SetzeBesitzer(const Fenster& f, const Fenster* besitzer) const;
    /// Before it shows the window. `zeit` is that of the user's last key or click, 0 before the first one;
    /// nothing when the user is busy with another program.
    void SchreibeHinweise(const Fenster& f, uintptr_t art, std::optional<xcb_timestamp_t> zeit) const;
    /// The picture of the size that it waits for is there.
    void BeendeBild(Fenster& f) const;

    // What it is asked for: each answers with the number of the request -----------------------

    uint32_t Aktiviere(const Fenster& f, xcb_timestamp_t zeit) const;
    uint32_t Verkleinere(const Fenster& f) const;
    uint32_t Maximiere(const Fenster& f, bool an) const;
    uint32_t SetzeVollbild(const Fenster& f, bool an) const;
    uint32_t SetzeModal(const Fenster& f) const;
    /// How wide the frame of a window will be that isn't shown yet: it writes that down for Platz. False when
    /// it doesn't do that.
    bool ErfrageRahmen(const Fenster& f) const;
    /// It lets go of a window that was iconic, too, only when it is told so.
    void Verberge(const Fenster& f) const;
    void Zerstoere(const Fenster& f) const;

    // What it says ----------------------------------------------------------------------------

    struct Zustand {
        uintptr_t Art;
        bool Vollbild;
    };
    Zustand LiesZustand(const Fenster& f) const;
    bool IstZustand(xcb_atom_t eigenschaft) const;
    bool IstRahmen(xcb_atom_t eigenschaft) const { return eigenschaft == atome_._NET_FRAME_EXTENTS; }
    /// What a monitor has for the client area of a window: panels and the window's own frame take the rest.
    RECT Platz(const Fenster& f, const RECT& monitor) const;
    /// Answers a message to the window. True when the user wants to close it.
    bool Nimm(Fenster& f, const xcb_client_message_event_t& e) const;

private:
    uint32_t Bitte(const Fenster& f, xcb_atom_t was, const std::array<uint32_t, 5>& daten) const;
    uint32_t BitteUmZustand(const Fenster& f, bool an, xcb_atom_t erster, xcb_atom_t zweiter = 0) const;
    template <typename T>
    uint32_t SendeAnVerwalter(const T& ereignis) const;
    void Schreibe(const Fenster& f, xcb_atom_t name, xcb_atom_t art, uint8_t bits, size_t anzahl,
                  const void* daten) const;

    xcb_connection_t* const verbindung_;
    const xcb_window_t wurzel_;
    const bool zaehltBilder_;
    struct {
        xcb_atom_t WM_PROTOCOLS, WM_DELETE_WINDOW, WM_STATE, WM_CHANGE_STATE, UTF8_STRING, _MOTIF_WM_HINTS,
            _NET_WM_NAME, _NET_WM_STATE, _NET_WM_STATE_MAXIMIZED_VERT, _NET_WM_STATE_MAXIMIZED_HORZ,
            _NET_WM_STATE_FULLSCREEN, _NET_WM_STATE_MODAL, _NET_WM_SYNC_REQUEST, _NET_WM_SYNC_REQUEST_COUNTER,
            _NET_WM_STATE_SKIP_TASKBAR, _NET_ACTIVE_WINDOW, _NET_SUPPORTING_WM_CHECK, _NET_WM_PING,
            _NET_WM_PID, _NET_WM_USER_TIME, _NET_WM_ICON, _NET_WORKAREA, _NET_FRAME_EXTENTS,
            _NET_REQUEST_FRAME_EXTENTS, _NET_SUPPORTED;
    } atome_{};
};

} // namespace Tervan::Win32
