#pragma once

#include "plattform/win32/Infobereich.h"

#include <map>

#include <xcb/xcb_cursor.h>

namespace Tervan::Win32 {

struct Zeigerform {
    xcb_cursor_t Id;
};
/// Further shapes of the desktop's theme, for drags.
enum { ZeigerKopieren = 1, ZeigerVerschieben, ZeigerVerknuepfen };

/// What the mouse pointer can look like.
class Zeigerformen {
public:
    Zeigerformen(xcb_connection_t* verbindung, xcb_screen_t& schirm);
    Zeigerformen(const Zeigerformen&) = delete;
    ~Zeigerformen();

    /// A shape of the desktop's theme, by its IDC_* or as above. It is shared and never destroyed.
    HCURSOR Des(int idc);
    /// Null where the display can't blend pictures.
    HCURSOR Aus(const Bitmap& bild, uint32_t x, uint32_t y);
    void Loesche(HCURSOR zeiger);
    HCURSOR Leere();

private:
    xcb_connection_t* const verbindung_;
    const xcb_window_t wurzel_;
    xcb_cursor_context_t* thema_ = nullptr;
    std::map<int, std::unique_ptr<Zeigerform>> formen_;
    std::unique_ptr<Zeigerform> leere_;
};

} // namespace Tervan::Win32
