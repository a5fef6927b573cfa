#include "plattform/win32/Bildtakt.h"

#include <thread>

#include <xcb/present.h>

namespace Tervan::Win32 {

Bildtakt::Bildtakt(xcb_connection_t* verbindung)
    : verbindung_(verbindung), moeglich_(Kann(verbindung, xcb_present_id)) {
    if (moeglich_) // it wants to know the version before anything else
        xcb_discard_reply(verbindung_, xcb_present_query_version(verbindung_, 1, 0).sequence);
}

bool Bildtakt::Hoere(xcb_window_t fenster) {
    if (!moeglich_ || !fenster)
        return false;
    if (fenster_ == fenster)
        return true;
    Vergiss(fenster_);
    fenster_ = fenster;
    id_ = xcb_generate_id(verbindung_);
    meldungen_ = xcb_register_for_special_xge(verbindung_, &xcb_present_id, id_, nullptr);
    xcb_present_select_input(verbindung_, id_, fenster_, XCB_PRESENT_EVENT_MASK_COMPLETE_NOTIFY);
    return true;
}

void Bildtakt::Vergiss(xcb_window_t fenster) {
    if (fenster != fenster_)
        return;
    if (meldungen_)
        xcb_unregister_for_special_event(verbindung_, std::exchange(meldungen_, nullptr));
    fenster_ = 0;
}

void Bildtakt::Warte(xcb_window_t fenster, std::deque<Antwort<xcb_generic_event_t>>& vorrat) {
    nummer_++;
    if (!Hoere(fenster)) {
        constexpr auto Bild = std::chrono::microseconds(16'667);
        xcb_flush(verbindung_);
        std::this_thread::sleep_for(Bild);
        return;
    }
    xcb_present_notify_msc(verbindung_, fenster_, nummer_, 0, 1, 0);
    xcb_flush(verbindung_);
    // Displays slow the ticks of hidden windows down or stop them: then this is the pace.
    constexpr int64_t Laengstens = 100;
    WarteAufAnzeige(verbindung_, Laengstens, [&] {
        // First these: looking for them also brings in the ticks. Who presses something sees its effect at
        // once, even while a caret blinks.
        bool gedrueckt = false;
        while (auto ereignis = Besitze(xcb_poll_for_event(verbindung_))) {
            gedrueckt |=
                ereignis->response_type == XCB_KEY_PRESS || ereignis->response_type == XCB_BUTTON_PRESS;
            vorrat.push_back(std::move(ereignis));
        }
        if (gedrueckt)
            return true;
        while (auto meldung = Besitze(xcb_poll_for_special_event(verbindung_, meldungen_)))
            if (Als<xcb_present_complete_notify_event_t>(*meldung).serial == nummer_)
                return true;
        return false;
    });
}

} // namespace Tervan::Win32
