#pragma once

#include "plattform/win32/Verbindung.h"
#include "plattform/win32/Win32.h"

#include <map>
#include <string>
#include <unordered_map>

namespace Tervan::Win32 {

/// Letters and other small pieces that a remote display has seen already, and keeps for the next time.
class Stueckvorrat {
public:
    static constexpr int Seite = 32; // of the largest piece

    Stueckvorrat(xcb_connection_t* verbindung, xcb_drawable_t wie, uint8_t tiefe, xcb_gcontext_t stift);
    /// Puts the piece there, and sends it only when it is new.
    void Lege(xcb_drawable_t ziel, int x, int y, int breite, int hoehe, const std::string& pixel);

private:
    struct Ort {
        int16_t X, Y;
    };
    Ort FindePlatz(int breite, int hoehe);

    xcb_connection_t* const verbindung_;
    const uint8_t tiefe_;
    const xcb_gcontext_t stift_;
    const xcb_pixmap_t flaeche_;
    std::unordered_map<std::string, Ort> orte_; // by the pixels, with the width behind them
    int x_ = 0, y_ = 0, zeile_ = 0;             // where the next one goes, and how high its row is
};

/// The picture of a window on a display that shares no memory with this program. It stands there as a whole,
/// and only what is new goes over the wire, cut into pieces that come again, such as letters.
class Fernbild {
public:
    Fernbild(xcb_connection_t* verbindung, xcb_window_t fenster, uint8_t tiefe, xcb_gcontext_t stift,
             Stueckvorrat& vorrat)
        : verbindung_(verbindung), fenster_(fenster), tiefe_(tiefe), stift_(stift), vorrat_(vorrat) {}
    ~Fernbild();
    Fernbild(const Fernbild&) = delete;

    /// `bits` begin with the left top corner of the place; from row to row there are `zeile` pixels.
    void Male(const RECT& ort, const uint32_t* bits, int zeile);

private:
    enum Richtung : bool { Zeilen, Spalten };
    void Vergroessere(int breite, int hoehe);
    const uint32_t* Neu(int x, int y) const {
        return bits_ + ptrdiff_t(y - ort_.top) * zeile_ + (x - ort_.left);
    }
    uint32_t* Alt(int x, int y) { return &kopie_[size_t(y) * size_t(breite_) + size_t(x)]; }
    bool IstDa(const RECT& r);
    void Teile(const RECT& r, Richtung richtung, bool geteilt, bool halbiert);
    std::vector<char> EinfarbigeLinien(const RECT& r, Richtung richtung) const;
    void Fuelle(const RECT& r, uint32_t farbe);
    void Sende(const RECT& r, bool halbiert);
    void Uebernimm(const RECT& r);
    void SendeFlaechen();

    xcb_connection_t* const verbindung_;
    const xcb_window_t fenster_;
    const uint8_t tiefe_;
    const xcb_gcontext_t stift_;
    Stueckvorrat& vorrat_;

    xcb_pixmap_t flaeche_ = 0;
    int breite_ = 0, hoehe_ = 0;
    std::vector<uint32_t> kopie_; // of what stands there

    // While it paints.
    RECT ort_{};
    const uint32_t* bits_ = nullptr;
    int zeile_ = 0;
    std::map<uint32_t, std::vector<xcb_rectangle_t>> flaechen_; // of one colour
};

} // namespace Tervan::Win32
