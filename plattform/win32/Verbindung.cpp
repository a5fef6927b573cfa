#include "plattform/win32/Verbindung.h"

#include <vector>

namespace Tervan::Win32 {

void LiesAtome(xcb_connection_t* verbindung, std::initializer_list<Atomname> namen) {
    std::vector<xcb_intern_atom_cookie_t> fragen; // all of them first: that is one round trip
    for (const auto& [name, _] : namen)
        fragen.push_back(xcb_intern_atom(verbindung, false, uint16_t(name.size()), name.data()));
    auto frage = fragen.begin();
    for (const auto& [_, atom] : namen)
        if (auto antwort = Besitze(xcb_intern_atom_reply(verbindung, *frage++, nullptr)))
            *atom = antwort->atom;
}

Antwort<xcb_get_property_reply_t> LiesEigenschaft(xcb_connection_t* verbindung, xcb_window_t fenster,
                                                  xcb_atom_t name) {
    constexpr uint32_t Hoechstens = 1 << 16; // in units of four bytes
    auto frage = xcb_get_property(verbindung, false, fenster, name, XCB_GET_PROPERTY_TYPE_ANY, 0, Hoechstens);
    return Besitze(xcb_get_property_reply(verbindung, frage, nullptr));
}

} // namespace Tervan::Win32
