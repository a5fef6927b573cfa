/*
 * Handles the mouse pointer: its form, who has captured it, and where it is. A window's cursor is
 * sent to the display only when it changes. Capturing is bookkeeping on this side, and the window
 * that loses it is told, including a leave message that was held back meanwhile. Whatever concerns
 * the whole screen, such as the hook and the colour of a pixel, is passed on to Bildschirm.
 */
#include "plattform/win32/Anzeige.h"

namespace Tervan::Win32 {

void Anzeige::ZeigeZeiger(HCURSOR zeiger) {
    Fenster* f = Finde(unterZeiger_);
    if (!f)
        return;
    // No cursor means an invisible one, so the empty form is used. The number 0 would make the
    // display show the parent window's cursor.
    if (!zeiger)
        zeiger = formen_->Leere();
    const xcb_cursor_t id = zeiger ? zeiger->Id : 0;
    if (std::exchange(f->Zeiger, id) == id)
        return;
    xcb_change_window_attributes(verbindung_, f->Id, XCB_CW_CURSOR, &id);
    Spuele();
}

// The display itself keeps the pointer with a window while a button is held on it, and only then does the
// host ask for it.
void Anzeige::Fange(HWND hwnd) {
    HWND alter = std::exchange(fang_, hwnd);
    if (!alter || alter == hwnd)
        return;
    Fenster* f = Finde(alter);
    // A leave was noted during the capture and is delivered now, if TrackMouseEvent asked for it.
    // Each request is good for one message; without a noted leave it stays in force.
    if (f && std::exchange(f->Verlassen, false) && std::exchange(f->MeldetVerlassen, false))
        Reihe(alter, WM_MOUSELEAVE, 0, 0, 0);
    Sende(alter, WM_CAPTURECHANGED);
}

/// For a window that gets no more input: it would wait for the release for ever.
void Anzeige::LasseLos(HWND hwnd) {
    if (fang_ == hwnd)
        Fange(nullptr);
}

void SetCapture(HWND hwnd) {
    if (Anzeige* anzeige = Anzeige::Hier())
        anzeige->Fange(hwnd);
}

void ReleaseCapture() { SetCapture(nullptr); }

bool TrackMouseEvent(HWND hwnd) {
    Anzeige* anzeige = Anzeige::Hier();
    Fenster* f = anzeige ? anzeige->Finde(hwnd) : nullptr;
    return f && (f->MeldetVerlassen = true);
}

bool GetCursorPos(POINT& punkt) {
    Anzeige* anzeige = Anzeige::Hier();
    const auto ort = anzeige ? anzeige->Bildschirm().Zeigerort() : std::nullopt;
    // If there is no answer, the caller's point keeps its value.
    punkt = ort.value_or(punkt);
    return bool(ort);
}

bool SetWindowsHookExW(HOOKPROC prozedur) {
    Anzeige* anzeige = Anzeige::Hier();
    return anzeige && anzeige->Bildschirm().Fange(std::move(prozedur), anzeige->Formen().Des(IDC_CROSS)->Id);
}

void UnhookWindowsHookEx() {
    if (Anzeige* anzeige = Anzeige::Hier())
        anzeige->Bildschirm().LasseLos();
}

uint32_t GetPixel(POINT ort) {
    Anzeige* anzeige = Anzeige::Hier();
    return anzeige ? anzeige->Bildschirm().Bildpunkt(ort) : CLR_INVALID;
}

HCURSOR LoadCursorW(int idc) {
    Anzeige* anzeige = Anzeige::Oeffne(); // cursors may come before the first window
    return anzeige ? anzeige->Formen().Des(idc) : nullptr;
}

void SetCursor(HCURSOR zeiger) {
    if (Anzeige* anzeige = Anzeige::Hier())
        anzeige->ZeigeZeiger(zeiger);
}

HBITMAP CreateDIBSection(const BITMAPINFOHEADER& kopf, uint32_t*& bits) {
    const int hoehe = std::abs(kopf.biHeight);
    // A negative height means rows from top to bottom, and the memory needed is the same. The bits
    // belong to the bitmap, so the pointer ends with DeleteObject.
    auto* bild = new Bitmap{kopf.biWidth, hoehe, std::vector<uint32_t>(size_t(kopf.biWidth) * size_t(hoehe))};
    bits = bild->Bits.data();
    return bild;
}

void DeleteObject(HBITMAP bild) { delete bild; }

HCURSOR CreateIconIndirect(const ICONINFO& info) {
    Anzeige* anzeige = Anzeige::Hier();
    return anzeige ? anzeige->Formen().Aus(*info.hbmColor, info.xHotspot, info.yHotspot) : nullptr;
}

void DestroyIcon(HCURSOR zeiger) { Anzeige::Hier()->Formen().Loesche(zeiger); }

} // namespace Tervan::Win32
