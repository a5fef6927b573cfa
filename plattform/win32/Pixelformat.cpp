/*
 * Turns the framework's pixels into those of a display. The constructor derives the place and
 * width of each colour from the visual's masks and the size of a pixel from the list of formats;
 * Schreibe then copies a row unchanged or has SchreibeAls put each pixel together.
 */
#include "plattform/win32/Pixelformat.h"

#include "basis/speicher/Bytes.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace Tervan::Win32 {

// 0xFF00 gives Stelle 8 and Bits 8. An empty mask needs its own case, since countr_zero would give
// 32, too far to shift.
Pixelformat::Kanal::Kanal(uint32_t maske)
    : Stelle(maske ? std::countr_zero(maske) : 0), Bits(std::popcount(maske)) {}

/// The eight bits at `quelle`, with as many as the display has.
uint32_t Pixelformat::Kanal::Lege(uint32_t pixel, int quelle) const {
    // 0xFF becomes 0xFFFF, and ten bits of it are 0x3FF. The shift below needs Bits of at most 16,
    // which the constructor ensures.
    const uint32_t wert = (pixel >> quelle & 0xFF) * 0x0101; // repeated: white stays white in ten bits, too
    return wert >> (16 - Bits) << Stelle;
}

Pixelformat::Pixelformat(const xcb_setup_t& aufbau, uint8_t tiefe, const xcb_visualtype_t& art)
    : rot_(art.red_mask), gruen_(art.green_mask), blau_(art.blue_mask) {
    // Leaves bytes_ at 0, which IstMoeglich reports.
    if (art._class != XCB_VISUAL_CLASS_TRUE_COLOR || std::max({rot_.Bits, gruen_.Bits, blau_.Bits}) > 16)
        return;
    const auto* formate = xcb_setup_pixmap_formats(&aufbau);
    for (int i = 0; i < xcb_setup_pixmap_formats_length(&aufbau); i++)
        if (formate[i].depth == tiefe && (formate[i].bits_per_pixel == 16 || formate[i].bits_per_pixel == 32))
            bytes_ = formate[i].bits_per_pixel / 8;
    grossesZuerst_ = aufbau.image_byte_order == XCB_IMAGE_ORDER_MSB_FIRST;
    // At depth 32 the bits outside the colours are set in each pixel, which makes it opaque.
    deckend_ = tiefe == 32 ? ~(art.red_mask | art.green_mask | art.blue_mask) : 0;
    unseres_ = bytes_ == 4 && !grossesZuerst_ && !deckend_ && art.red_mask == 0xFF0000 &&
               art.green_mask == 0xFF00 && art.blue_mask == 0xFF;
}

template <typename T>
void Pixelformat::SchreibeAls(uint8_t* ziel, const uint32_t* pixel, int anzahl) const {
    for (int i = 0; i < anzahl; i++) {
        const auto wert =
            T(rot_.Lege(pixel[i], 16) | gruen_.Lege(pixel[i], 8) | blau_.Lege(pixel[i], 0) | deckend_);
        uint8_t* ort = ziel + size_t(i) * sizeof(T);
        if (grossesZuerst_)
            BigEndian::Speichere<T>(ort, wert);
        else
            memcpy(ort, &wert, sizeof(T));
    }
}

void Pixelformat::Schreibe(uint8_t* ziel, const uint32_t* pixel, int anzahl) const {
    if (unseres_)
        memcpy(ziel, pixel, size_t(anzahl) * 4);
    else if (bytes_ == 2)
        SchreibeAls<uint16_t>(ziel, pixel, anzahl);
    else
        SchreibeAls<uint32_t>(ziel, pixel, anzahl);
}

} // namespace Tervan::Win32
