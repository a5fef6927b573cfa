#pragma once

#include "plattform/win32/Frist.h"
#include "plattform/win32/Verbindung.h"

#include <string>
#include <vector>

namespace Tervan::Win32 {

struct Bitmap {
    int Breite = 0, Hoehe = 0;
    std::vector<uint32_t> Bits; // 0xAARRGGBB, straight alpha
};

/// The program's icons beside the desktop's clock. The panel there takes a small
/// window in for each of them. Where there is no panel, they wait for one.
class Infobereich {
public:
    Infobereich(xcb_connection_t* verbindung, const xcb_screen_t& schirm, int schirmnummer);

    void Zeige(const NOTIFYICONDATAW& daten);
    void Entferne(HWND hwnd, uint32_t id);
    /// Looks at an event of the display. Answers with what the program is to hear when the user has chosen an
    /// icon.
    std::optional<MSG> Verarbeite(const xcb_generic_event_t& ereignis);

private:
    struct Symbol {
        HWND Besitzer;
        uint32_t Id, Nachricht;
        Bitmap Bild;
        std::string Hinweis;
        xcb_window_t Fenster = 0; // while a panel has it
        int Breite = 0, Hoehe = 0;
    };
    Symbol* Finde(HWND hwnd, uint32_t id);
    void SuchePanel();
    void Docke(Symbol& symbol);
    void Loese(Symbol& symbol);
    void WuenscheGroesse(const Symbol& symbol, int seite);
    void SchreibeHinweis(const Symbol& symbol);
    void Male(const Symbol& symbol);

    xcb_connection_t* const verbindung_;
    const xcb_screen_t& schirm_;
    struct {
        xcb_atom_t MANAGER, Auswahl, _NET_SYSTEM_TRAY_OPCODE, _NET_WM_NAME, UTF8_STRING, _XEMBED_INFO;
    } atome_{};
    xcb_window_t panel_ = 0;
    std::vector<Symbol> symbole_;
    MSG rast_{}; // tells of the pointer that has come to an icon, if it stays there
    Frist rastzeit_{[this] { PostMessageW(rast_.hwnd, rast_.message, rast_.wParam, rast_.lParam); }};
};

} // namespace Tervan::Win32
