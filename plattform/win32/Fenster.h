#pragma once

#include "plattform/win32/Fernbild.h"
#include "plattform/win32/Umrechnung.h"

#include <optional>

namespace Tervan::Win32 {

/// A window as the layer knows it. Getters answer from here, without asking the
/// display.
struct Fenster {
    xcb_window_t Id;
    WNDPROC Prozedur;
    uint32_t Stil;
    uint32_t ErweiterterStil;
    intptr_t Nutzerdaten = 0;
    HWND Besitzer = nullptr;

    RECT Flaeche;                  // the client area in root pixels
    RECT Normal;                   // the same, as of when it was last neither minimized, maximized nor full
    RECT Gewuenscht{}, Gekuerzt{}; // what Normal would be with more room, and what it became
    int64_t GekuerztBis = 0;       // until then, the manager may have its say about that
    uintptr_t Groessenart = SIZE_RESTORED;
    uintptr_t VorVerkleinern = SIZE_RESTORED;
    bool Vollbild = false;
    bool VollbildErbeten = false; // the manager has not come to it yet
    std::optional<RECT> Vorher{}; // the area before that
    bool NormalNeu = false;       // the manager doesn't know that Normal has changed
    bool Sichtbar = false;
    bool Gesperrt = false;
    bool Platziert = false;       // somebody chose its place
    bool Verwaltet = false;       // by a window manager, which then decides on place, size and focus
    bool Gerahmt = true;          // the manager shall draw a frame …
    bool Eingerahmt = false;      // … and it stands in one
    bool ArtOffen = false;        // its state has changed, and the size that goes with it is on its way
    uint32_t LetzteAenderung = 0; // the request that last set place or size

    std::optional<RECT> Aufgeschoben; // the area on the display while it waits for a picture of the new one
    RECT Schaden{};
    bool BildAngefordert = false;
    uint32_t Takt = 0;                  // the tick of the display in which it was last painted
    uint32_t Bildzaehler = 0;           // tells the manager that a new size has been painted
    std::optional<uint64_t> Bildnummer; // that it waits for
    bool MeldetVerlassen = false;       // with the next leave
    bool Verlassen = false;             // by the pointer, while it had the capture
    xcb_cursor_t Zeiger = 0;
    std::unique_ptr<Fernbild> Fernes{}; // on a display that shares no memory

    bool IstZuSehen() const { return Sichtbar && Groessenart != SIZE_MINIMIZED; }
};

} // namespace Tervan::Win32
