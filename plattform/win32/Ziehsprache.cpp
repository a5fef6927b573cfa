/*
 * Puts the XDND protocol of X11 behind the drop effects of Windows: it turns action atoms into
 * DROPEFFECT_* values and back, and sends the protocol's client messages. The constructor fills
 * the atoms first; Wirkung and Name compare with them or return them, and callers of Sende pass
 * them as message types. The two translations aren't exact inverses, because an effect can hold
 * several bits and an atom stands for one action.
 */
#include "plattform/win32/Ziehsprache.h"

#include "plattform/win32/Win32.h"

namespace Tervan::Win32 {

Ziehsprache::Ziehsprache(xcb_connection_t* verbindung) : Verbindung(verbindung) {
    LiesAtome(verbindung, {{"XdndAware", &XdndAware},
                           {"XdndSelection", &XdndSelection},
                           {"XdndEnter", &XdndEnter},
                           {"XdndPosition", &XdndPosition},
                           {"XdndStatus", &XdndStatus},
                           {"XdndLeave", &XdndLeave},
                           {"XdndDrop", &XdndDrop},
                           {"XdndFinished", &XdndFinished},
                           {"XdndTypeList", &XdndTypeList},
                           {"XdndActionList", &XdndActionList},
                           {"XdndActionCopy", &XdndActionCopy},
                           {"XdndActionMove", &XdndActionMove},
                           {"XdndActionLink", &XdndActionLink},
                           {"UTF8_STRING", &Utf8},
                           {"text/plain;charset=utf-8", &PlainUtf8},
                           {"text/plain", &Plain},
                           {"text/uri-list", &Uris},
                           {"_NETSCAPE_URL", &Netscape},
                           {"text/html", &Html},
                           {"XdndDirectSave0", &XdndDirectSave0},
                           {"DELETE", &DELETE}});
}

uint32_t Ziehsprache::Wirkung(xcb_atom_t name) const {
    return name == XdndActionCopy   ? DROPEFFECT_COPY
           : name == XdndActionMove ? DROPEFFECT_MOVE
           : name == XdndActionLink ? DROPEFFECT_LINK
                                    : DROPEFFECT_NONE;
}

// With several bits set the first match wins, in the order copy, move, link: DROPEFFECT_COPY |
// DROPEFFECT_MOVE gives XdndActionCopy, which Wirkung turns back into copy alone.
xcb_atom_t Ziehsprache::Name(uint32_t wirkung) const {
    return wirkung & DROPEFFECT_COPY   ? XdndActionCopy
           : wirkung & DROPEFFECT_MOVE ? XdndActionMove
           : wirkung & DROPEFFECT_LINK ? XdndActionLink
                                       : xcb_atom_t(XCB_ATOM_NONE);
}

void Ziehsprache::Sende(xcb_window_t wem, xcb_atom_t was, const std::array<uint32_t, 5>& daten) const {
    xcb_client_message_event_t e{.response_type = XCB_CLIENT_MESSAGE,
                                 .format = 32,
                                 .sequence = 0,
                                 .window = wem,
                                 .type = was,
                                 .data = {}};
    // Five values of 32 bits fill the 20 bytes of data in a client message exactly.
    std::ranges::copy(daten, e.data.data32);
    // With an event mask of 0 the server delivers the event to the client that created the window,
    // whatever that client has selected.
    xcb_send_event(Verbindung, false, wem, 0, reinterpret_cast<const char*>(&e));
    // Without the flush the message could stay in xcb's output buffer while the other program
    // waits for it.
    xcb_flush(Verbindung);
}

} // namespace Tervan::Win32
