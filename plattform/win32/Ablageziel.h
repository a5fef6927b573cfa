#pragma once

#include "plattform/win32/Abholung.h"
#include "plattform/win32/Frist.h"
#include "plattform/win32/Ziehsprache.h"

#include <map>

namespace Tervan::Win32 {

/// Drags over the program's windows. Their data are fetched while the program goes
/// on; a window hears of a drag when they are there, or have taken too long.
class Ablageziel {
public:
    /// What the program itself drags from there, or null for the drags of others.
    using Eigenes = std::function<const Ziehgut*(xcb_window_t quelle)>;
    Ablageziel(const Ziehsprache& sprache, xcb_window_t wurzel, Eigenes eigenes);

    void Melde(HWND hwnd, IDropTarget& ziel);
    void Vergiss(HWND hwnd);
    /// Takes an event of the display; false when it is about something else.
    bool Verarbeite(const xcb_generic_event_t& ereignis);

private:
    struct Zug {
        HWND Fenster;
        xcb_window_t Quelle;
        std::vector<xcb_atom_t> Formen{};
        Ziehgut Gut{};
        size_t Geholt = 0; // of the kinds of data
        bool Beginnt = true, Gelesen = false;
        bool Drin = false;     // the window knows of it
        bool Gefragt = false;  // the source waits for an answer
        bool Abgelegt = false; // before the data had come
        uint32_t Vorschlag = 0, Erlaubt = 0, Wirkung = 0;
        POINT Ort{};
        xcb_timestamp_t Zeit = 0;
    };

    void BeiBeginn(const xcb_client_message_event_t& e);
    void BeiOrt(const uint32_t* daten);
    void BeiAblage();
    void HoleNaechstes();
    void BeiDaten();
    void Antworte();
    void Lege();
    void Verlasse();

    IDropTarget* Hoerer(const Zug& zug) const;
    bool IstGesperrt(const Zug& zug) const;
    void SageAb(Zug& zug) const;
    uint32_t Erlaubte(xcb_window_t quelle, xcb_atom_t vorschlag) const;
    uintptr_t Tasten(const Zug& zug) const;

    const Ziehsprache& sprache_;
    const xcb_window_t wurzel_;
    const Eigenes eigenes_;
    std::map<HWND, IDropTarget*> ziele_;
    std::shared_ptr<Zug> zug_; // the one over a window now
    std::unique_ptr<Abholung> abholung_;
    std::unique_ptr<Frist> frist_; // for all of its data
};

} // namespace Tervan::Win32
