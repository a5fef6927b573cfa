/*
 * A background thread with its own X connection listens for changes to a few keys, asks at once
 * what those keys mean now and queues the answer under the time of the event. Hole, called from
 * another thread, searches that queue by time and first key and drops older entries on its way.
 * Both sides share one Lauf, whose mutex guards the queue, the connection pointer and the end
 * flag, and whose shared ownership lets the thread outlast the Tastenleihe.
 */
#include "plattform/win32/Tastenleihe.h"

#include "basis/aufgaben/Hintergrund.h"
#include "plattform/win32/Verbindung.h"

#include <condition_variable>
#include <deque>
#include <mutex>

#include <sys/socket.h>

#define explicit explicit_ // a field of that name in a C header
#include <xcb/xkb.h>
#undef explicit

namespace Tervan::Win32 {

struct Tastenleihe::Lauf {
    std::mutex schloss;
    std::condition_variable neues;
    std::deque<Stand> staende;
    xcb_connection_t* verbindung = nullptr; // while it listens
    bool beendet = false;

    void Laufe() {
        xcb_connection_t* eigene = xcb_connect(nullptr, nullptr);
        if (Beginne(eigene)) {
            while (auto ereignis = Besitze(xcb_wait_for_event(eigene)))
                Lies(eigene, Als<xcb_xkb_map_notify_event_t>(*ereignis));
            // The pointer goes before the connection is closed, under the lock, so the destructor
            // can't shut down a descriptor that is already closed and perhaps in use again.
            std::lock_guard sperre(schloss);
            verbindung = nullptr;
        }
        xcb_disconnect(eigene);
    }

private:
    bool Beginne(xcb_connection_t* eigene) {
        if (xcb_connection_has_error(eigene) || !Kann(eigene, xcb_xkb_id))
            return false;
        Besitze(xcb_xkb_use_extension_reply(eigene, xcb_xkb_use_extension(eigene, 1, 0), nullptr));
        constexpr uint16_t Ereignis = XCB_XKB_EVENT_TYPE_MAP_NOTIFY, Teil = XCB_XKB_MAP_PART_KEY_SYMS;
        xcb_xkb_select_events(eigene, XCB_XKB_ID_USE_CORE_KBD, Ereignis, 0, Ereignis, Teil, Teil, nullptr);
        xcb_flush(eigene);
        std::lock_guard sperre(schloss);
        // If the owner went during the setup, its destructor found no connection to shut down, so
        // the thread has to end here by itself.
        verbindung = beendet ? nullptr : eigene;
        return verbindung;
    }
    void Lies(xcb_connection_t* eigene, const xcb_xkb_map_notify_event_t& e) {
        if (e.xkbType != XCB_XKB_MAP_NOTIFY || e.nKeySyms == 0 || e.nKeySyms > Hoechstens)
            return;
        const auto frage = xcb_get_keyboard_mapping(eigene, e.firstKeySym, e.nKeySyms);
        const auto antwort = Besitze(xcb_get_keyboard_mapping_reply(eigene, frage, nullptr));
        if (!antwort)
            return;
        const xcb_keysym_t* zeichen = xcb_get_keyboard_mapping_keysyms(antwort.get());
        std::lock_guard sperre(schloss);
        constexpr size_t Vorrat = 1000; // nobody may ask
        if (staende.size() == Vorrat)
            staende.pop_front();
        staende.push_back({e.time,
                           e.firstKeySym,
                           antwort->keysyms_per_keycode,
                           {zeichen, zeichen + xcb_get_keyboard_mapping_keysyms_length(antwort.get())}});
        neues.notify_all();
    }
};

Tastenleihe::Tastenleihe() : lauf_(std::make_shared<Lauf>()) {
    StarteFaden("Tastenleihe", [lauf = lauf_] { lauf->Laufe(); });
}

Tastenleihe::~Tastenleihe() {
    std::lock_guard sperre(lauf_->schloss);
    lauf_->beendet = true;
    if (lauf_->verbindung) // the thread wakes, and ends
        shutdown(xcb_get_file_descriptor(lauf_->verbindung), SHUT_RDWR);
}

Tastenleihe::Stand Tastenleihe::Hole(xcb_timestamp_t zeit, xcb_keycode_t erste) {
    constexpr std::chrono::milliseconds Geduld(200);
    std::unique_lock sperre(lauf_->schloss);
    Stand stand;
    auto finde = [&] {
        // The signed difference keeps the order when the 32-bit time wraps: 5 minus 0xFFFFFFFB is
        // 10, so 5 counts as later. Entries up to the time asked for are used up, so callers must
        // ask in the order of the events.
        while (!lauf_->staende.empty() && int32_t(lauf_->staende.front().Zeit - zeit) <= 0) {
            stand = std::move(lauf_->staende.front());
            lauf_->staende.pop_front();
            if (stand.Zeit == zeit && stand.Erste == erste)
                return true;
        }
        return !lauf_->staende.empty(); // it was before the thread listened
    };
    // The wait releases the lock, so the thread can add entries meanwhile; after 200 ms without a
    // match the result is empty.
    if (!lauf_->verbindung || !lauf_->neues.wait_for(sperre, Geduld, finde) || stand.Zeit != zeit)
        return {};
    return stand;
}

} // namespace Tervan::Win32
