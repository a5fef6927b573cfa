#include "plattform/win32/Anzeige.h"

#include <xcb/present.h>
#include <xcb/randr.h>
#include <xcb/render.h>
#include <xcb/shm.h>
#include <xcb/sync.h>

namespace Tervan::Win32 {

namespace {
std::unique_ptr<Anzeige> offene;
}

Anzeige* Anzeige::Hier() { return offene.get(); }

Anzeige* Anzeige::Oeffne() {
    if (offene)
        return offene.get();
    std::unique_ptr<Anzeige> neue(new Anzeige);
    if (neue->Verbinde())
        offene = std::move(neue);
    return offene.get();
}

bool Anzeige::Verbinde() {
    leitung_.reset(verbindung_ = xcb_connect(nullptr, &schirmnummer_));
    if (xcb_connection_has_error(verbindung_))
        return false;
    auto schirme = xcb_setup_roots_iterator(xcb_get_setup(verbindung_));
    for (int i = 0; i < schirmnummer_ && schirme.rem > 1; i++)
        xcb_screen_next(&schirme);
    schirm_ = schirme.data;
    for (xcb_extension_t* erweiterung :
         {&xcb_shm_id, &xcb_present_id, &xcb_randr_id, &xcb_render_id, &xcb_sync_id, &xcb_input_id})
        xcb_prefetch_extension_data(verbindung_, erweiterung);
    if (!leinwand_.emplace(verbindung_, *schirm_).IstMoeglich())
        return false;
    verwalter_.emplace(verbindung_, schirm_->root);
    vorgaben_.emplace(verbindung_, *schirm_, schirmnummer_);
    erscheinung_.emplace([this] { BeiVorgaben(Einstellungen().Dpi); });
    bildschirm_.emplace(verbindung_, *schirm_);
    takt_.emplace(verbindung_);
    formen_.emplace(verbindung_, *schirm_);
    geraete_.emplace(verbindung_);
    tastatur_.emplace(verbindung_);
    schleuse_.emplace(*tastatur_, [this](const auto& e, bool gedrueckt) { VerteileTaste(e, gedrueckt); });
    komposition_.emplace(*tastatur_, Win32::Komposition::Abnehmer{
                                         [this](const MSG& msg, std::u16string text) {
                                             eingaben_.Reihe({msg, eingaben_.Umschalter(), std::move(text)});
                                         },
                                         [this](HWND hwnd, const Eingabemethode::Taste& taste) {
                                             ReiheTaste(hwnd, taste.Code, uint16_t(taste.Zustand),
                                                        taste.Gedrueckt);
                                         }});
    zwischenablage_.emplace(verbindung_, *schirm_, vorrat_);
    ziehsprache_.emplace(verbindung_);
    ablageziel_.emplace(*ziehsprache_, schirm_->root, [this](xcb_window_t quelle) {
        return ziehquelle_ && ziehquelle_->Fenster() == quelle ? &ziehquelle_->Gut() : nullptr;
    });
    return true;
}

Infobereich& Anzeige::Infobereich() {
    if (!infobereich_)
        infobereich_ = std::make_unique<Win32::Infobereich>(verbindung_, *schirm_, schirmnummer_);
    return *infobereich_;
}

Fenster* Anzeige::Finde(HWND hwnd) {
    auto ort = fenster_.find(hwnd);
    return ort == fenster_.end() ? nullptr : ort->second.get();
}

intptr_t Anzeige::Sende(HWND hwnd, uint32_t message, uintptr_t wParam, intptr_t lParam) {
    Fenster* f = Finde(hwnd);
    return f ? f->Prozedur(hwnd, message, wParam, lParam) : 0;
}

} // namespace Tervan::Win32
