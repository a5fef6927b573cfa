#pragma once

#include "plattform/win32/Tastenleihe.h"

#include <bitset>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>

#include <xcb/xcb.h>
#include <xkbcommon/xkbcommon-compose.h>

namespace Tervan::Win32 {

/// The keyboard of a display: what its keys mean in the layout in use, with dead
/// keys and Compose.
class Tastatur {
public:
    explicit Tastatur(xcb_connection_t* verbindung);

    enum Umschalter : uint8_t { Shift = 1, Control = 2, Alt = 4, Windows = 8 };
    struct Anschlag {
        uint8_t Taste;       ///< virtual key; 0 for AltGr and keys that have none
        uint32_t Angaben;    ///< lParam of the message
        uint8_t Umschalter;  ///< what is held after it
        std::u16string Text; ///< what it types
    };
    Anschlag Druecke(xcb_keycode_t code, uint16_t zustand);
    Anschlag Lasse(xcb_keycode_t code, uint16_t zustand);
    /// What the key means in the layout in use, for input methods.
    xkb_keysym_t Zeichen(xcb_keycode_t code, uint16_t zustand);
    /// The key that means this, or 0.
    xcb_keycode_t Code(xkb_keysym_t zeichen) const;
    /// The keys held now, one bit each from the 8th on. Their further presses are repeats.
    void Uebernimm(std::span<const uint8_t, 31> gehaltene);
    /// Forgets the keys held and a dead key that waits: their window has lost the focus.
    void Vergiss();

    /// Takes an event of the display; false when it isn't one of the keyboard's.
    bool Verarbeite(const xcb_generic_event_t& ereignis);

    static uint8_t UmschalterAus(uint16_t zustand);

private:
    /// With the first key: before, it would only delay the first window.
    void LiesBelegung();
    void LiesFolgen();
    std::optional<xkb_keysym_t> Geliehen(xcb_keycode_t code, bool mitShift) const;
    Anschlag Deute(xcb_keycode_t code, uint16_t zustand);
    uint8_t VirtuelleTaste(xcb_keycode_t code) const;
    std::optional<xkb_layout_index_t> Lateinische(xcb_keycode_t code) const;
    std::u16string Text(xcb_keycode_t code, uint8_t umschalter);

    template <typename T, void (*loesche)(T*)>
    struct Loescher {
        void operator()(T* t) const { loesche(t); }
    };
    template <typename T, void (*loesche)(T*)>
    using Zeiger = std::unique_ptr<T, Loescher<T, loesche>>;

    xcb_connection_t* const verbindung_;
    uint8_t erstesEreignis_ = 0;
    int32_t geraet_ = -1;
    bool belegungNeu_ = true; // to be read with the next key at the latest
    Zeiger<xkb_context, xkb_context_unref> kontext_;
    Zeiger<xkb_keymap, xkb_keymap_unref> belegung_;
    Zeiger<xkb_state, xkb_state_unref> zustand_;
    Zeiger<xkb_compose_table, xkb_compose_table_unref> tabelle_;
    Zeiger<xkb_compose_state, xkb_compose_state_unref> folge_; // of dead and Compose keys
    Tastenleihe leihe_;
    Tastenleihe::Stand geliehene_; // what some keys mean for the moment …
    int64_t geliehenSeit_ = 0;     // … in milliseconds of the clock
    std::bitset<32> lateinische_;  // layouts, as many as there can be
    std::bitset<256> gedrueckt_;
};

} // namespace Tervan::Win32
