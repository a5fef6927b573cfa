#pragma once

#include "plattform/win32/Fernbild.h"
#include "plattform/win32/Pixelformat.h"

#include <optional>

namespace Tervan::Win32 {

/// Brings pixels into windows: through memory that it shares with the display, or through the socket.
class Leinwand {
public:
    /// Chooses what the pixels of all windows are made of.
    Leinwand(xcb_connection_t* verbindung, const xcb_screen_t& schirm);
    Leinwand(const Leinwand&) = delete;
    ~Leinwand() { GibAblageFrei(); }

    /// False on displays with pixels that nobody here can make.
    bool IstMoeglich() const { return darstellung_ != 0; }
    // What windows are made with.
    xcb_visualid_t Darstellung() const { return darstellung_; }
    uint8_t Tiefe() const { return tiefe_; }
    xcb_colormap_t Farben() const { return farben_; }

    /// `bits` begin with the left top corner of the place; from row to row there are `zeile` pixels. `fernes`
    /// belongs to the window, and comes into being on a display that shares no memory.
    void Male(xcb_window_t fenster, std::unique_ptr<Fernbild>& fernes, const RECT& ort, const uint32_t* bits,
              int zeile);

private:
    void BereiteStiftVor(xcb_window_t fenster);
    bool TeiltSpeicher(size_t bytes);
    uint8_t* Ablage(size_t bytes);
    bool VergroessereAblage(size_t bytes);
    void GibAblageFrei();

    xcb_connection_t* const verbindung_;
    xcb_visualid_t darstellung_ = 0;
    uint8_t tiefe_ = 0;
    Pixelformat format_;
    xcb_colormap_t farben_ = 0;
    xcb_gcontext_t stift_ = 0; // from the first picture on
    struct {
        bool Moeglich = false;
        uint32_t Id = 0;
        uint8_t* Bytes = nullptr;
        size_t Groesse = 0, Belegt = 0;
    } ablage_;                            // memory shared with the display
    std::optional<Stueckvorrat> stuecke_; // for one that shares none
};

} // namespace Tervan::Win32
