#pragma once

#include <cstddef>
#include <cstdint>

#include <xcb/xcb.h>

namespace Tervan::Win32 {

/// How a display wants the pixels of its windows. The framework's are 0x..RRGGBB in
/// 32 bits, which most take as they are.
class Pixelformat {
public:
    Pixelformat() = default;
    Pixelformat(const xcb_setup_t& aufbau, uint8_t tiefe, const xcb_visualtype_t& art);

    /// False for displays with a palette and other rarities.
    bool IstMoeglich() const { return bytes_ > 0; }
    bool IstUnseres() const { return unseres_; }
    /// Of a row, in bytes.
    size_t Laenge(int breite) const { return (size_t(breite) * size_t(bytes_) + 3) / 4 * 4; }
    void Schreibe(uint8_t* ziel, const uint32_t* pixel, int anzahl) const;

private:
    struct Kanal {
        int Stelle = 0, Bits = 0;
        explicit Kanal(uint32_t maske = 0);
        uint32_t Lege(uint32_t pixel, int quelle) const;
    };
    template <typename T>
    void SchreibeAls(uint8_t* ziel, const uint32_t* pixel, int anzahl) const;

    int bytes_ = 0; // of a pixel
    bool unseres_ = false, grossesZuerst_ = false;
    Kanal rot_, gruen_, blau_;
    uint32_t deckend_ = 0; // bits that are no colour: where there is transparency, these
};

} // namespace Tervan::Win32
