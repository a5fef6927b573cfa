/*
 * Wraps requests to the X server that send, wait for the reply and turn a missing one into a plain
 * value such as 0, null or false. Replies go through Besitze, so they are freed on every way out.
 * ErzeugeBild builds on Bildformate and gives up before it has made anything on the server.
 */
#include "plattform/win32/Verbindung.h"

#include <xcb/xcb_renderutil.h>

namespace Tervan::Win32 {

void LiesAtome(xcb_connection_t* verbindung, std::initializer_list<Atomname> namen) {
    std::vector<xcb_intern_atom_cookie_t> fragen; // all of them first: that is one round trip
    for (const auto& [name, _] : namen)
        fragen.push_back(xcb_intern_atom(verbindung, false, uint16_t(name.size()), name.data()));
    // The replies are taken in the order of the questions. The iterator moves on even when a reply
    // is missing; that atom then keeps the value it had.
    auto frage = fragen.begin();
    for (const auto& [_, atom] : namen)
        if (auto antwort = Besitze(xcb_intern_atom_reply(verbindung, *frage++, nullptr)))
            *atom = antwort->atom;
}

xcb_window_t BesitzerDer(xcb_connection_t* verbindung, xcb_atom_t auswahl) {
    auto frage = xcb_get_selection_owner(verbindung, auswahl);
    auto antwort = Besitze(xcb_get_selection_owner_reply(verbindung, frage, nullptr));
    return antwort ? antwort->owner : 0;
}

Antwort<xcb_get_property_reply_t> LiesEigenschaft(xcb_connection_t* verbindung, xcb_window_t fenster,
                                                  xcb_atom_t name) {
    // That makes 65536 * 4 = 262144 bytes; what a longer property has beyond them is not returned.
    constexpr uint32_t Hoechstens = 1 << 16; // in units of four bytes
    auto frage = xcb_get_property(verbindung, false, fenster, name, XCB_GET_PROPERTY_TYPE_ANY, 0, Hoechstens);
    return Besitze(xcb_get_property_reply(verbindung, frage, nullptr));
}

bool Beobachte(xcb_connection_t* verbindung, xcb_window_t fenster, uint32_t ereignisse) {
    auto frage = xcb_get_window_attributes(verbindung, fenster);
    auto bisher = Besitze(xcb_get_window_attributes_reply(verbindung, frage, nullptr));
    if (!bisher)
        return false;
    // Setting a mask replaces the one this connection had on the window, so the old bits have to
    // be sent along.
    ereignisse |= bisher->your_event_mask;
    xcb_change_window_attributes(verbindung, fenster, XCB_CW_EVENT_MASK, &ereignisse);
    return true;
}

const xcb_render_query_pict_formats_reply_t* Bildformate(xcb_connection_t* verbindung) {
    // The library keeps this reply for the connection, so callers must not free it.
    return Kann(verbindung, xcb_render_id) ? xcb_render_util_query_formats(verbindung) : nullptr;
}

uint32_t ErzeugeBild(xcb_connection_t* verbindung, xcb_window_t wurzel, int breite, int hoehe,
                     const std::vector<uint32_t>& bits) {
    const auto* formate = Bildformate(verbindung);
    const auto* format =
        formate ? xcb_render_util_find_standard_format(formate, XCB_PICT_STANDARD_ARGB_32) : nullptr;
    if (!format)
        return 0;
    constexpr uint8_t Tiefe = 32;
    const xcb_pixmap_t flaeche = xcb_generate_id(verbindung);
    const xcb_gcontext_t stift = xcb_generate_id(verbindung);
    const xcb_render_picture_t bild = xcb_generate_id(verbindung);
    xcb_create_pixmap(verbindung, Tiefe, flaeche, wurzel, uint16_t(breite), uint16_t(hoehe));
    xcb_create_gc(verbindung, stift, flaeche, 0, nullptr);
    // All pixels go in one request, which needs exactly breite * hoehe of them: 32 by 32 are 4096
    // bytes.
    xcb_put_image(verbindung, XCB_IMAGE_FORMAT_Z_PIXMAP, flaeche, stift, uint16_t(breite), uint16_t(hoehe), 0,
                  0, 0, Tiefe, uint32_t(bits.size() * 4), reinterpret_cast<const uint8_t*>(bits.data()));
    xcb_render_create_picture(verbindung, bild, flaeche, format->id, 0, nullptr);
    // The server keeps the pixmap's memory for as long as the picture refers to it, so both
    // helpers can go now.
    xcb_free_gc(verbindung, stift);
    xcb_free_pixmap(verbindung, flaeche);
    return bild;
}

} // namespace Tervan::Win32
