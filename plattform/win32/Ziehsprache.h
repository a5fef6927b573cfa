#pragma once

#include "plattform/win32/Verbindung.h"

#include <array>

namespace Tervan::Win32 {

/// The messages with which the desktop's programs tell each other of a drag
/// (XDND), and the names of what they drag and do.
struct Ziehsprache {
    explicit Ziehsprache(xcb_connection_t* verbindung);

    static constexpr uint32_t Fassung = 5, AeltesteFassung = 3;
    /// As DROPEFFECT_*; none for what only some programs know.
    uint32_t Wirkung(xcb_atom_t name) const;
    xcb_atom_t Name(uint32_t wirkung) const;
    void Sende(xcb_window_t wem, xcb_atom_t was, const std::array<uint32_t, 5>& daten) const;

    xcb_connection_t* const Verbindung;
    xcb_atom_t XdndAware, XdndSelection, XdndEnter, XdndPosition, XdndStatus, XdndLeave, XdndDrop,
        XdndFinished, XdndTypeList, XdndActionList, XdndActionCopy, XdndActionMove, XdndActionLink;
    xcb_atom_t Utf8, PlainUtf8, Plain, Uris, Netscape, Html, XdndDirectSave0, DELETE;
};

} // namespace Tervan::Win32
