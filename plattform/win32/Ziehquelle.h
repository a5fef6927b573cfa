#pragma once

#include "plattform/win32/Angebot.h"
#include "plattform/win32/Frist.h"
#include "plattform/win32/Tastatur.h"
#include "plattform/win32/Ziehsprache.h"

#include <functional>

namespace Tervan::Win32 {

/// A drag that goes from one of the program's windows to wherever the user wants.
/// It has the pointer and the keyboard for itself until the buttons are up; nobody
/// waits for the windows that it passes.
class Ziehquelle {
public:
    struct Auftrag {
        HWND Besitzer;
        Ziehgut Gut;
        uint32_t Erlaubt;
        std::function<xcb_cursor_t(uint32_t wirkung)> Zeiger;
        /// Called once, as the last thing that happens here; may end this object.
        std::function<void(uint32_t wirkung)> Ende;
    };
    Ziehquelle(const Ziehsprache& sprache, xcb_window_t wurzel, Tastatur& tastatur, Auftrag auftrag);
    ~Ziehquelle();

    void Beginne();
    void BrichAb();
    HWND Besitzer() const { return auftrag_.Besitzer; }
    const Ziehgut& Gut() const { return auftrag_.Gut; }
    /// What speaks for the drag; never to be seen.
    xcb_window_t Fenster() const { return fenster_; }

    /// Takes an event of the display; false when it is about something else.
    bool Verarbeite(const xcb_generic_event_t& ereignis);

private:
    struct Ziel {
        xcb_window_t Fenster = 0;
        uint32_t Fassung = 0;
        bool operator==(const Ziel&) const = default;
    };

    struct Frage {
        uint32_t Ort = 0;
        xcb_atom_t Vorschlag = 0;
        bool operator==(const Frage&) const = default;
    };

    bool Biete();
    void BieteSpaeteres(std::vector<Angebot::Form>& formen);
    void LiesZielordner();
    bool Greife();
    void GibFrei();
    void LiesZeiger();
    Ziel Finde() const;
    void Fuehre();
    void Betrete(Ziel ziel);
    void Verlasse();
    void BeiAntwort(const uint32_t* daten);
    void BeiSchluss(const uint32_t* daten);
    void Lasse();
    void LegeAb();
    void ZeigeWirkung(uint32_t wirkung);
    uint32_t Vorschlag() const;
    void Sende(xcb_atom_t was, std::array<uint32_t, 4> daten = {}) const;
    void Ende(uint32_t wirkung);

    const Ziehsprache& sprache_;
    const xcb_window_t wurzel_;
    Tastatur& tastatur_;
    Auftrag auftrag_;
    const xcb_window_t fenster_;
    Angebot angebot_;
    std::vector<xcb_atom_t> formen_;
    const std::shared_ptr<std::string> zusage_ = std::make_shared<std::string>(); // of files to come
    Frist frist_{[this] { BrichAb(); }};

    POINT ort_{};
    uint16_t zustand_ = 0; // of buttons and modifiers
    xcb_timestamp_t zeit_ = XCB_CURRENT_TIME;
    Ziel ziel_;
    Frage frage_;          // the last one to it
    bool gefragt_ = false; // and it hasn't answered
    bool neues_ = false;   // since then
    bool losgelassen_ = false, abgelegt_ = false;
    uint32_t wirkung_ = 0; // that the target promises
};

} // namespace Tervan::Win32
