// Fingers on a touch screen. Without this, the display would show each of them as a mouse.

#include "plattform/win32/Anzeige.h"

namespace Tervan::Win32 {

namespace {

constexpr uint32_t ErsteNummer = 3; // behind the mouse and the pen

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

void Anzeige::BeiBeruehrung(const xcb_input_touch_begin_event_t& e) {
    const uint32_t nachricht = NachrichtFuer(e.event_type);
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
    if (beginnt) // the display has moved the mouse there
        MeldeVerlassen(hwnd, uint16_t(e.mods.effective));

    const POINT ort{e.root_x >> 16, e.root_y >> 16}; // in parts of a pixel
    const uint32_t kontakt = endet ? 0 : POINTER_FLAG_INCONTACT | POINTER_FLAG_FIRSTBUTTON;
    Reihe(hwnd, nachricht, nummer, Packe(ort.x, ort.y), uint16_t(e.mods.effective));
    eingaben_.back().Zeiger = {{PT_TOUCH, nummer, kontakt, ort}};
}

} // namespace Tervan::Win32
