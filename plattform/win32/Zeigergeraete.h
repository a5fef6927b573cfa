#pragma once

#include "plattform/win32/Verbindung.h"
#include "plattform/win32/Win32.h"

#include <xcb/xinput.h>

namespace Tervan::Win32 {

/// Mice, pens and fingers. The display has one pointer for all mice and pens, and reports a pen as the mouse.
/// What makes it a pen, it tells apart from that: that another device has taken the pointer over, and how
/// hard it presses. Touchpads report whole notches as buttons, and on axes of their own how far they have
/// really scrolled. Fingers would be mice, too, if nobody asked for them.
class Zeigergeraete {
public:
    explicit Zeigergeraete(xcb_connection_t* verbindung);

    /// Has the display tell of them in a window.
    void Wuensche(xcb_window_t fenster) const;
    /// Whether an event comes from here.
    bool Kennt(const xcb_ge_generic_event_t& e) const { return nummer_ && e.extension == nummer_; }

    // The pointer -----------------------------------------------------------------------------

    /// What moves it: a pen, with the axis that tells how hard it presses, or a mouse or touchpad.
    struct Geraet {
        /// Tells how far a device has scrolled since it was plugged in.
        struct Rollachse {
            uint32_t Nachricht = 0;
            uint16_t Nummer = 0;
            double Raste = 0;            // what one notch of a wheel is; the sign tells the direction
            std::optional<double> Ort{}; // up to which the window knows of it
        };
        bool IstStift = false;
        uint16_t Nummer = 0, Druckachse = 0;
        double Leicht = 0, Fest = 0;
        std::vector<Rollachse> Rollachsen{};
    };
    /// The device that has taken the pointer over; nothing for keyboards.
    std::optional<Geraet> LiesWechsel(const xcb_input_device_changed_event_t& e) const;
    void Wechsle(Geraet neues);
    bool IstStift() const { return zeiger_.IstStift; }
    /// The window that it has come to hasn't heard of its axes.
    void Betrete();
    /// By the axes, so the buttons that stand for the same say nothing new.
    bool HatGerollt() const { return gerollt_; }

    struct Rollweg {
        uint32_t Nachricht;
        int16_t Weg;
    };
    /// Comes right before the event of the pointer that it belongs to.
    std::vector<Rollweg> Nimm(const xcb_input_motion_event_t& e);

    /// The pen as last seen.
    const POINTER_PEN_INFO& Stift() const { return stift_; }
    /// With the buttons as MK_*. Answers with the message that says it: `sonst`, unless it goes down or up.
    uint32_t BewegeStift(POINT ort, uint16_t tasten, uint32_t sonst);

    // Fingers ---------------------------------------------------------------------------------

    struct Beruehrung {
        uint32_t Nachricht; // 0 for a finger that isn't on the screen
        POINTER_INFO Zeiger;
    };
    Beruehrung LiesBeruehrung(const xcb_input_touch_begin_event_t& e);

private:
    std::optional<Geraet> Deute(xcb_input_device_class_iterator_t teile) const;
    uint32_t Fingernummer(uint32_t finger, bool neu);
    std::vector<Rollweg> Rolle(const xcb_input_motion_event_t& e);
    void MerkeDruck(const xcb_input_motion_event_t& e);

    xcb_connection_t* const verbindung_;
    xcb_atom_t druck_ = 0; // what the axis of a pen is called
    uint8_t nummer_ = 0;   // of the extension that tells devices apart; 0 without
    Geraet zeiger_;
    bool gerollt_ = false;
    POINTER_PEN_INFO stift_{{PT_PEN, 2}};         // the mouse is 1
    std::vector<std::optional<uint32_t>> finger_; // on the screen, by their numbers here
};

} // namespace Tervan::Win32
