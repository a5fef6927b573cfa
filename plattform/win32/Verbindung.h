#pragma once

#include "basis/aufgaben/Warteereignis.h"
#include "basis/zahlen/Uhr.h"

#include <cstdlib>
#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include <xcb/render.h>
#include <xcb/xcb.h>

/// What everything that talks to the display needs.
namespace Tervan::Win32 {

/// Replies and events of the display are freed by whoever got them.
template <typename T>
using Antwort = std::unique_ptr<T, decltype(&free)>;
template <typename T>
Antwort<T> Besitze(T* antwort) {
    return {antwort, &free};
}

/// An event as what its kind says it is.
template <typename T>
const T& Als(const xcb_generic_event_t& ereignis) {
    return reinterpret_cast<const T&>(ereignis);
}

/// The kind of an event, whether the display sent it or another program.
inline uint8_t ArtVon(const xcb_generic_event_t& ereignis) { return ereignis.response_type & 0x7F; }

/// The numbers by which the display knows names.
using Atomname = std::pair<std::string_view, xcb_atom_t*>;
void LiesAtome(xcb_connection_t* verbindung, std::initializer_list<Atomname> namen);

/// Whether the display has an extension. Asked for without, it ends the connection; remote displays and those
/// that don't trust the program lack some.
inline bool Kann(xcb_connection_t* verbindung, xcb_extension_t& erweiterung) {
    const auto* angaben = xcb_get_extension_data(verbindung, &erweiterung);
    return angaben && angaben->present;
}

/// Whose window stands for a selection, such as the clipboard or the desktop's settings; 0 when nobody's
/// does.
xcb_window_t BesitzerDer(xcb_connection_t* verbindung, xcb_atom_t auswahl);

/// Null when the window is gone.
Antwort<xcb_get_property_reply_t> LiesEigenschaft(xcb_connection_t* verbindung, xcb_window_t fenster,
                                                  xcb_atom_t name);
inline std::string_view Inhalt(const xcb_get_property_reply_t& eigenschaft) {
    return {static_cast<const char*>(xcb_get_property_value(&eigenschaft)),
            size_t(xcb_get_property_value_length(&eigenschaft))};
}

/// Has the display tell more of a window, whoever owns it, besides what it tells already. False when the
/// window is gone.
bool Beobachte(xcb_connection_t* verbindung, xcb_window_t fenster, uint32_t ereignisse);

/// The kinds of pictures that the display can blend; null when it can't.
const xcb_render_query_pict_formats_reply_t* Bildformate(xcb_connection_t* verbindung);
/// A picture that the display can show and use for cursors, as xcb_render_picture_t; whoever asks frees it.
/// The pixels have their colours multiplied by the alpha. 0 when the display knows no such pictures.
uint32_t ErzeugeBild(xcb_connection_t* verbindung, xcb_window_t wurzel, int breite, int hoehe,
                     const std::vector<uint32_t>& bits);

/// Asks `fertig` again whenever the display has sent something, for so many milliseconds. `fertig` has to
/// take all events that have come. False when the time is over or the display is gone.
template <typename F>
bool WarteAufAnzeige(xcb_connection_t* verbindung, int64_t hoechstens, F&& fertig) {
    const int quelle[] = {xcb_get_file_descriptor(verbindung)};
    for (const int64_t ende = JetztMs() + hoechstens;;) {
        if (fertig())
            return true;
        const int64_t rest = ende - JetztMs();
        if (rest <= 0 || xcb_connection_has_error(verbindung) || WarteAufEinen(quelle, rest) < 0)
            return false;
    }
}

} // namespace Tervan::Win32
