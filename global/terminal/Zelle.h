#pragma once

#include "basis/objekte/Aufzaehlung.h"

#include <cstdint>

namespace Tervan::Global::Terminal {

/// Attributes of a character, one bit each.
enum class Merkmal : uint16_t {
    Keine = 0,
    Fett = 1,
    Schwach = 2,
    Kursiv = 4,
    Unterstrichen = 8,
    Blinkend = 16,
    Umgekehrt = 32,
    Verborgen = 64,
    Durchgestrichen = 128,
    DoppeltUnterstrichen = 256,
    Ueberstrichen = 512,
    Geschuetzt = 1024, ///< selective erasing leaves the cell alone; nothing that one sees
};
TERVAN_FLAGGEN(Merkmal, Keine, Fett, Schwach, Kursiv, Unterstrichen, Blinkend, Umgekehrt, Verborgen,
               Durchgestrichen, DoppeltUnterstrichen, Ueberstrichen, Geschuetzt)

/// The default colour of its place, one of 256 palette colours, or a direct one.
struct Farbe {
    uint32_t Wert = 0; // the kind in the top byte

    static constexpr Farbe Palette(int index) { return {0x0100'0000u | uint8_t(index)}; }
    static constexpr Farbe Direkt(int r, int g, int b) {
        return {0x0200'0000u | uint32_t{uint8_t(r)} << 16 | uint32_t{uint8_t(g)} << 8 | uint8_t(b)};
    }

    constexpr bool IstVorgabe() const { return Wert <= 0xFF'FFFF; }
    constexpr bool IstPalette() const { return Wert >> 24 == 1; }
    constexpr bool IstRgb() const { return Wert >> 24 == 2; }
    constexpr int Index() const { return Wert & 0xFF; }
    constexpr uint32_t Rgb() const { return Wert & 0xFF'FFFF; }

    friend constexpr bool operator==(Farbe, Farbe) = default;
};

/// One cell of the screen, in 16 bytes without gaps: lines are compared and copied as memory.
struct Zelle {
    int32_t Zeichen = 0; ///< a scalar value; 0 where nothing stands
    Farbe Vordergrund;
    Farbe Hintergrund;
    Merkmal Merkmale = Merkmal::Keine;
    uint16_t Verweis = 0; ///< 1-based number of the hyperlink that the cell belongs to

    /// The right half of the double-width character in the cell before.
    constexpr bool IstFortsetzung() const { return Zeichen == -1; }

    friend constexpr bool operator==(const Zelle&, const Zelle&) = default;
};
static_assert(sizeof(Zelle) == 16);

} // namespace Tervan::Global::Terminal
