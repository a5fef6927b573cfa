/*
 * Answers questions about the whole screen: its monitors, the pointer's place, the colour of a
 * pixel, and clicks anywhere while a hook is set. Each answer is fetched afresh from the display,
 * which costs a round trip but can't be out of date. Fange grabs the mouse for a hook, Verarbeite
 * hands it the button events, and LasseLos ends both.
 */
#include "plattform/win32/Bildschirm.h"

#include "plattform/win32/Mausknopf.h"
#include "plattform/win32/Umrechnung.h"

#include <algorithm>

#include <xcb/randr.h>

namespace Tervan::Win32 {

std::vector<RECT> Bildschirm::Monitore() const {
    std::vector<RECT> monitore;
    auto antwort = Besitze<xcb_randr_get_monitors_reply_t>(nullptr);
    if (Kann(verbindung_, xcb_randr_id)) {
        auto frage = xcb_randr_get_monitors(verbindung_, schirm_.root, true);
        antwort = Besitze(xcb_randr_get_monitors_reply(verbindung_, frage, nullptr));
    }
    if (antwort)
        for (auto m = xcb_randr_get_monitors_monitors_iterator(antwort.get()); m.rem;
             xcb_randr_monitor_info_next(&m))
            monitore.push_back({m.data->x, m.data->y, m.data->x + m.data->width, m.data->y + m.data->height});
    // Without the extension or an answer, the whole screen counts as one monitor. So the list is
    // never empty, which MonitorVon relies on.
    if (monitore.empty())
        monitore.push_back({0, 0, schirm_.width_in_pixels, schirm_.height_in_pixels});
    return monitore;
}

size_t Bildschirm::WaehleMonitor(const std::vector<RECT>& monitore, const RECT& flaeche) {
    auto ueberdeckung = [&](const RECT& m) {
        int64_t b = std::min(m.right, flaeche.right) - std::max(m.left, flaeche.left);
        int64_t h = std::min(m.bottom, flaeche.bottom) - std::max(m.top, flaeche.top);
        // Monitors that overlap the area score by the shared pixels, the others by their distance
        // as a negative number. A window 100 pixels beside one monitor and 300 beside another
        // scores -100 and -300, so the nearer one wins; among equals it is the first.
        return b > 0 && h > 0 ? b * h : std::min<int64_t>(b, 0) + std::min<int64_t>(h, 0);
    };
    return size_t(std::ranges::max_element(monitore, {}, ueberdeckung) - monitore.begin());
}

RECT Bildschirm::MonitorVon(const RECT& flaeche) const {
    const std::vector<RECT> monitore = Monitore();
    return monitore[WaehleMonitor(monitore, flaeche)];
}

std::optional<POINT> Bildschirm::Zeigerort() const {
    const auto antwort =
        Besitze(xcb_query_pointer_reply(verbindung_, xcb_query_pointer(verbindung_, schirm_.root), nullptr));
    return antwort ? std::optional(POINT{antwort->root_x, antwort->root_y}) : std::nullopt;
}

uint32_t Bildschirm::Bildpunkt(POINT ort) const {
    const auto frage = xcb_get_image(verbindung_, XCB_IMAGE_FORMAT_Z_PIXMAP, schirm_.root, int16_t(ort.x),
                                     int16_t(ort.y), 1, 1, ~0u);
    const auto bild = Besitze(xcb_get_image_reply(verbindung_, frage, nullptr));
    if (!bild || xcb_get_image_data_length(bild.get()) < int(sizeof(uint32_t)))
        return CLR_INVALID;
    const uint8_t* daten = xcb_get_image_data(bild.get());
    const bool grossesZuerst = xcb_get_setup(verbindung_)->image_byte_order == XCB_IMAGE_ORDER_MSB_FIRST;
    const int bytes = bild->depth > 16 ? 4 : bild->depth > 8 ? 2 : 1;
    uint32_t pixel = 0;
    // The bytes are put together in the display's order. The bytes 11 22 33 00 (hex) give
    // 0x00332211 if the lowest comes first, and 0x11223300 otherwise.
    for (int i = 0; i < bytes; i++)
        pixel |= uint32_t(daten[i]) << 8 * (grossesZuerst ? bytes - 1 - i : i);
    // Bits beyond the depth are padding and would spoil the lookup. At depth 24 the mask is
    // 0x00FFFFFF.
    pixel &= ~0u >> (32 - bild->depth);
    // Whatever the screen's pixels are made of, its colour table knows what they look like.
    const auto tafel = xcb_query_colors(verbindung_, schirm_.default_colormap, 1, &pixel);
    const auto farben = Besitze(xcb_query_colors_reply(verbindung_, tafel, nullptr));
    if (!farben || !farben->colors_len)
        return CLR_INVALID;
    const xcb_rgb_t& farbe = *xcb_query_colors_colors(farben.get());
    // The table has 16 bits for each colour, of which the upper 8 are kept. Red goes to the lowest
    // byte, so pure red gives 0x0000FF.
    return uint32_t(farbe.red >> 8 | farbe.green >> 8 << 8 | farbe.blue >> 8 << 16);
}

// The mouse ---------------------------------------------------------------------------

bool Bildschirm::Fange(HOOKPROC prozedur, xcb_cursor_t zeiger) {
    constexpr uint8_t Laufend = XCB_GRAB_MODE_ASYNC;
    const auto frage = xcb_grab_pointer(verbindung_, false, schirm_.root,
                                        XCB_EVENT_MASK_BUTTON_PRESS | XCB_EVENT_MASK_BUTTON_RELEASE, Laufend,
                                        Laufend, XCB_NONE, zeiger, XCB_CURRENT_TIME);
    const auto antwort = Besitze(xcb_grab_pointer_reply(verbindung_, frage, nullptr));
    // Another program may hold the mouse already. The hook is stored only after success, so a
    // failed attempt leaves nothing to undo.
    if (!antwort || antwort->status != XCB_GRAB_STATUS_SUCCESS)
        return SetLastError(ERROR_BUSY), false;
    haken_ = std::move(prozedur);
    return true;
}

void Bildschirm::LasseLos() {
    // Without a hook the grab isn't this class's to end: FangeAlles may hold one for a popup.
    if (!std::exchange(haken_, nullptr))
        return;
    xcb_ungrab_pointer(verbindung_, XCB_CURRENT_TIME);
    xcb_flush(verbindung_);
}

bool Bildschirm::Verarbeite(const xcb_generic_event_t& ereignis) {
    const bool gedrueckt = ArtVon(ereignis) == XCB_BUTTON_PRESS;
    if (!haken_ || (!gedrueckt && ArtVon(ereignis) != XCB_BUTTON_RELEASE))
        return false;
    const auto& e = Als<xcb_button_press_event_t>(ereignis);
    if (e.event != schirm_.root)
        return false;
    const HOOKPROC haken = haken_; // it may take itself off
    // A button that Mausknopf doesn't know isn't reported to the hook, but the event still counts
    // as dealt with and goes no further.
    if (const Mausknopf* knopf = Mausknopf::Finde(e.detail))
        haken(knopf->Nachricht(gedrueckt), {e.root_x, e.root_y});
    return true;
}

} // namespace Tervan::Win32
