// Fingers on a touch screen. Without this, the display would show each of them as a mouse.

#include "plattform/win32/Anzeige.h"

#include <xcb/xinput.h>

namespace Tervan::Win32 {

namespace {

constexpr uint32_t ErsteNummer = 2; // the mouse is 1

uint32_t NachrichtFuer(uint16_t art) {
    switch (art) {
    case XCB_INPUT_TOUCH_BEGIN:
        return WM_POINTERDOWN;
    case XCB_INPUT_TOUCH_UPDATE:
        return WM_POINTERUPDATE;
    case XCB_INPUT_TOUCH_END:
        return WM_POINTERUP;
    default:
        return 0;
    }
}

} // namespace

void Anzeige::BereiteBeruehrungenVor() {
    const auto* erweiterung = xcb_get_extension_data(verbindung_, &xcb_input_id);
    if (!erweiterung->present)
        return;
    auto frage = xcb_input_xi_query_version(verbindung_, 2, 2); // which brought touches
    auto antwort = Besitze(xcb_input_xi_query_version_reply(verbindung_, frage, nullptr));
    if (antwort && (antwort->major_version > 2 || antwort->minor_version >= 2))
        beruehrungen_ = erweiterung->major_opcode;
}

void Anzeige::WuenscheBeruehrungen(xcb_window_t fenster) {
    if (!beruehrungen_)
        return;
    const struct {
        xcb_input_event_mask_t Kopf;
        uint32_t Arten;
    } wunsch{{XCB_INPUT_DEVICE_ALL_MASTER, 1},
             XCB_INPUT_XI_EVENT_MASK_TOUCH_BEGIN | XCB_INPUT_XI_EVENT_MASK_TOUCH_UPDATE |
                 XCB_INPUT_XI_EVENT_MASK_TOUCH_END};
    xcb_input_xi_select_events(verbindung_, fenster, 1, &wunsch.Kopf);
}

/// The number of a finger in messages, which is used again after it; 0 for one that isn't on the screen.
uint32_t Anzeige::Fingernummer(uint32_t finger, bool neu) {
    auto platz = std::find(finger_.begin(), finger_.end(), finger);
    if (neu && platz == finger_.end()) {
        platz = std::find(finger_.begin(), finger_.end(), std::nullopt);
        if (platz == finger_.end())
            platz = finger_.emplace(platz);
        *platz = finger;
    }
    return platz == finger_.end() ? 0 : ErsteNummer + uint32_t(platz - finger_.begin());
}

void Anzeige::BeiBeruehrung(const xcb_generic_event_t& ereignis) {
    const auto& e = Als<xcb_input_touch_begin_event_t>(ereignis);
    const uint32_t nachricht = e.extension == beruehrungen_ ? NachrichtFuer(e.event_type) : 0;
    HWND hwnd = AlsHwnd(e.event);
    Fenster* f = Finde(hwnd);
    if (!nachricht || !f)
        return;
    const bool beginnt = nachricht == WM_POINTERDOWN, endet = nachricht == WM_POINTERUP;
    const uint32_t nummer = Fingernummer(e.detail, beginnt);
    if (!nummer)
        return;
    if (endet)
        finger_[nummer - ErsteNummer].reset();
    if (f->Gesperrt)
        return;
    zeit_ = e.time;
    if (beginnt && !f->Verwaltet && fokus_ != hwnd)
        Aktiviere(hwnd);

    const POINT ort{e.root_x >> 16, e.root_y >> 16}; // in parts of a pixel
    const uint32_t kontakt = endet ? 0 : POINTER_FLAG_INCONTACT | POINTER_FLAG_FIRSTBUTTON;
    // Only the last place counts.
    if (!eingaben_.empty() && nachricht == WM_POINTERUPDATE &&
        eingaben_.back().Nachricht.message == WM_POINTERUPDATE &&
        eingaben_.back().Beruehrung.pointerId == nummer)
        eingaben_.pop_back();
    Reihe(hwnd, nachricht, nummer, Packe(ort.x, ort.y), uint16_t(e.mods.effective));
    eingaben_.back().Beruehrung = {PT_TOUCH, nummer, kontakt, ort};
}

bool GetPointerInfo(uint32_t id, POINTER_INFO& info) {
    Anzeige* anzeige = Anzeige::Hier();
    if (!anzeige || anzeige->Beruehrung().pointerId != id)
        return false;
    info = anzeige->Beruehrung();
    return true;
}

} // namespace Tervan::Win32
