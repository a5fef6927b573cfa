/*
 * Fetches one form of an X selection through an invisible window made for this one request. The
 * constructor sends the request without waiting; after that the owner passes each event to
 * Verarbeite until IstFertig. The answer comes whole, or as an INCR notice followed by pieces,
 * each of which NimmStueck reads and deletes. A refusal ends the fetch with no data.
 */
#include "plattform/win32/Abholung.h"

namespace Tervan::Win32 {

Abholung::Abholung(xcb_connection_t* verbindung, xcb_window_t wurzel, xcb_atom_t auswahl, xcb_atom_t form,
                   xcb_timestamp_t zeit, size_t hoechstens)
    : verbindung_(verbindung), form_(form), fenster_(xcb_generate_id(verbindung)), hoechstens_(hoechstens),
      frageNachIncr_(xcb_intern_atom(verbindung, false, 4, "INCR")) {
    // Chosen when the window is created, before the request goes out, so that no piece can arrive
    // unnoticed.
    const uint32_t ereignisse = XCB_EVENT_MASK_PROPERTY_CHANGE;
    xcb_create_window(verbindung_, 0, fenster_, wurzel, 0, 0, 1, 1, 0, XCB_WINDOW_CLASS_INPUT_ONLY,
                      XCB_COPY_FROM_PARENT, XCB_CW_EVENT_MASK, &ereignisse);
    xcb_convert_selection(verbindung_, fenster_, auswahl, form, form, zeit);
    xcb_flush(verbindung_);
}

Abholung::~Abholung() {
    // A reply that was never collected would otherwise stay with the connection.
    if (frageNachIncr_)
        xcb_discard_reply(verbindung_, frageNachIncr_->sequence);
    xcb_destroy_window(verbindung_, fenster_);
    xcb_flush(verbindung_);
}

bool Abholung::Verarbeite(const xcb_generic_event_t& ereignis) {
    if (ArtVon(ereignis) == XCB_SELECTION_NOTIFY) {
        const auto& antwort = Als<xcb_selection_notify_event_t>(ereignis);
        if (antwort.requestor != fenster_)
            return false;
        if (!antwort.property)
            fertig_ = true;
        else if (!fertig_ && !stueckweise_)
            NimmStueck();
        return true;
    }
    if (ArtVon(ereignis) != XCB_PROPERTY_NOTIFY ||
        Als<xcb_property_notify_event_t>(ereignis).window != fenster_)
        return false;
    if (stueckweise_ && !fertig_ &&
        Als<xcb_property_notify_event_t>(ereignis).state == XCB_PROPERTY_NEW_VALUE)
        NimmStueck();
    return true;
}

/// Of data that comes in pieces.
bool Abholung::IstAnfang(xcb_atom_t art) {
    // The question can be collected only once. The first piece either begins the piecewise
    // transfer or finishes the fetch, so NimmStueck doesn't ask again.
    const auto incr = Besitze(xcb_intern_atom_reply(verbindung_, *frageNachIncr_, nullptr));
    frageNachIncr_.reset();
    return incr && incr->atom == art;
}

void Abholung::NimmStueck() {
    // The server counts in units of four bytes, so the length is rounded up: with 5 bytes left it
    // asks for 2 units, and of the 8 bytes that may come the last 3 are cut off below.
    const size_t platz = hoechstens_ - (daten_ ? daten_->size() : 0);
    // Reads and deletes; the deletion asks for the next piece.
    const auto frage = xcb_get_property(verbindung_, true, fenster_, form_, XCB_GET_PROPERTY_TYPE_ANY, 0,
                                        uint32_t((platz + 3) / 4));
    const auto stueck = Besitze(xcb_get_property_reply(verbindung_, frage, nullptr));
    if (stueck && !stueckweise_ && IstAnfang(stueck->type)) {
        stueckweise_ = true;
        daten_.emplace();
        return;
    }
    // A whole answer is finished at once. Pieces go on until an empty one, a bad one, or one that
    // fills the remaining space.
    fertig_ = !stueckweise_ || !stueck || stueck->format != 8 || Inhalt(*stueck).empty() ||
              Inhalt(*stueck).size() >= platz;
    if (!stueck || stueck->format != 8)
        return daten_.reset(); // that is no data, or only a part of it
    daten_ = std::move(daten_).value_or("");
    *daten_ += Inhalt(*stueck).substr(0, platz);
}

} // namespace Tervan::Win32
