/*
 * Takes a window through one picture and keeps the pictures in step with the display. BeginPaint
 * hands out the damage and clears the request, SetDIBitsToDevice draws, and EndPaint completes the
 * picture before a postponed size is sent. RedrawWindow merely marks a window; the message loop
 * turns the mark into WM_PAINT.
 */
#include "plattform/win32/Anzeige.h"

#include <algorithm>

namespace Tervan::Win32 {

RECT Anzeige::BeginneMalen(Fenster& f) {
    f.BildAngefordert = false;
    f.Takt = takt_->Nummer();
    letztesBild_ = JetztMs();
    eingabeSeither_ = false;
    // Emptied before the painting starts, so that damage arriving meanwhile counts for the next
    // picture.
    return std::exchange(f.Schaden, RECT{});
}

void Anzeige::BeendeMalen(HWND hwnd) {
    Fenster* f = Finde(hwnd);
    if (f)
        verwalter_->BeendeBild(*f);
    // The old area is taken out first, because Konfiguriere does nothing while one is set.
    if (f && f->Aufgeschoben)
        Konfiguriere(*f, *std::exchange(f->Aufgeschoben, std::nullopt), f->Flaeche);
    Spuele();
}

void Anzeige::WarteAufTakt() {
    // All windows share a tick: who is painted last in it waits for the next.
    const auto fehlt = [&](const auto& eintrag) {
        const Fenster& f = *eintrag.second;
        return f.BildAngefordert && f.Takt != takt_->Nummer() && f.IstZuSehen();
    };
    // With two windows waiting and one painted in this tick, there is no wait until the other has
    // had its turn.
    if (std::any_of(fenster_.begin(), fenster_.end(), fehlt))
        return;
    const Fenster* f = Finde(zuletztGemalt_);
    takt_->Warte(f ? f->Id : 0, vorrat_);
}

void RedrawWindow(HWND hwnd) {
    if (Anzeige* anzeige = Anzeige::Hier())
        if (Fenster* f = anzeige->Finde(hwnd))
            f->BildAngefordert = true;
}

// A device context is the window itself.
HDC GetDC(HWND hwnd) { return reinterpret_cast<HDC>(hwnd); }

void ReleaseDC(HDC) { Anzeige::Hier()->Spuele(); }

HDC BeginPaint(HWND hwnd, PAINTSTRUCT& paint) {
    Anzeige* anzeige = Anzeige::Hier();
    Fenster* f = anzeige ? anzeige->Finde(hwnd) : nullptr;
    if (!f)
        return nullptr;
    paint.rcPaint = anzeige->BeginneMalen(*f);
    return GetDC(hwnd);
}

void EndPaint(HWND hwnd) { Anzeige::Hier()->BeendeMalen(hwnd); }

void SetDIBitsToDevice(HDC dc, int x, int y, int breite, int hoehe, int quelleX, const void* bits,
                       const BITMAPINFOHEADER& kopf) {
    Anzeige* anzeige = Anzeige::Hier();
    Fenster* f = anzeige ? anzeige->Finde(reinterpret_cast<HWND>(dc)) : nullptr;
    if (f && breite > 0 && hoehe > 0)
        anzeige->Leinwand().Male(f->Id, f->Fernes, {x, y, x + breite, y + hoehe},
                                 static_cast<const uint32_t*>(bits) + quelleX, kopf.biWidth);
}

void DwmFlush() {
    if (Anzeige* anzeige = Anzeige::Hier())
        anzeige->WarteAufTakt();
}

} // namespace Tervan::Win32
