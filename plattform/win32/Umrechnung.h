/*
 * Converts between window handles and X11 window ids, which are one number in two types, and packs
 * points and measures rectangles.
 */
#pragma once

#include "plattform/win32/Win32.h"

#include <xcb/xcb.h>

/// What the layer and the display call differently.
namespace Tervan::Win32 {

inline HWND AlsHwnd(xcb_window_t id) { return reinterpret_cast<HWND>(uintptr_t(id)); }
inline xcb_window_t AlsFenster(HWND hwnd) { return xcb_window_t(reinterpret_cast<uintptr_t>(hwnd)); }
// Each half is cut to 16 bits, so a negative x can't spill into y: (-1, 2) gives 0x0002FFFF.
inline intptr_t Packe(int x, int y) { return intptr_t(uint32_t(uint16_t(x)) | uint32_t(uint16_t(y)) << 16); }
inline int Breite(const RECT& r) { return r.right - r.left; }
inline int Hoehe(const RECT& r) { return r.bottom - r.top; }

} // namespace Tervan::Win32
