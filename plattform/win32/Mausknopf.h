#pragma once

#include "plattform/win32/Win32.h"

#include <xcb/xcb.h>

namespace Tervan::Win32 {

/// A button of the mouse, as messages call it.
struct Mausknopf {
    uint32_t Gedrueckt;
    uint16_t Taste;  // as MK_*
    uint16_t Nummer; // of the X buttons
    uint32_t Nachricht(bool gedrueckt) const { return gedrueckt ? Gedrueckt : Gedrueckt + 1; }

    /// Null for those that stand for a wheel.
    static const Mausknopf* Finde(xcb_button_t nummer) {
        static constexpr Mausknopf Links{WM_LBUTTONDOWN, MK_LBUTTON, 0}, Mitte{WM_MBUTTONDOWN, MK_MBUTTON, 0},
            Rechts{WM_RBUTTONDOWN, MK_RBUTTON, 0}, X1{WM_XBUTTONDOWN, MK_XBUTTON1, 1},
            X2{WM_XBUTTONDOWN, MK_XBUTTON2, 2};
        switch (nummer) {
        case 1:
            return &Links;
        case 2:
            return &Mitte;
        case 3:
            return &Rechts;
        case 8:
            return &X1;
        case 9:
            return &X2;
        default:
            return nullptr;
        }
    }
};

} // namespace Tervan::Win32
