#include "plattform/win32/Anzeige.h"

#include "basis/text/Text.h"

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
    verbindung_ = xcb_connect(nullptr, &schirmnummer_);
    if (xcb_connection_has_error(verbindung_) || !WaehleDarstellung(schirmnummer_))
        return false;
    for (xcb_extension_t* erweiterung :
         {&xcb_shm_id, &xcb_present_id, &xcb_randr_id, &xcb_render_id, &xcb_sync_id, &xcb_input_id})
        xcb_prefetch_extension_data(verbindung_, erweiterung);
    LiesAtome(verbindung_, {{"WM_PROTOCOLS", &atome_.WM_PROTOCOLS},
                            {"WM_DELETE_WINDOW", &atome_.WM_DELETE_WINDOW},
                            {"WM_STATE", &atome_.WM_STATE},
                            {"WM_CHANGE_STATE", &atome_.WM_CHANGE_STATE},
                            {"UTF8_STRING", &atome_.UTF8_STRING},
                            {"_MOTIF_WM_HINTS", &atome_._MOTIF_WM_HINTS},
                            {"_NET_WM_NAME", &atome_._NET_WM_NAME},
                            {"_NET_WM_STATE", &atome_._NET_WM_STATE},
                            {"_NET_WM_STATE_MAXIMIZED_VERT", &atome_._NET_WM_STATE_MAXIMIZED_VERT},
                            {"_NET_WM_STATE_MAXIMIZED_HORZ", &atome_._NET_WM_STATE_MAXIMIZED_HORZ},
                            {"_NET_WM_STATE_FULLSCREEN", &atome_._NET_WM_STATE_FULLSCREEN},
                            {"_NET_WM_STATE_MODAL", &atome_._NET_WM_STATE_MODAL},
                            {"_NET_WM_STATE_SKIP_TASKBAR", &atome_._NET_WM_STATE_SKIP_TASKBAR},
                            {"_NET_WM_SYNC_REQUEST", &atome_._NET_WM_SYNC_REQUEST},
                            {"_NET_WM_SYNC_REQUEST_COUNTER", &atome_._NET_WM_SYNC_REQUEST_COUNTER},
                            {"_NET_ACTIVE_WINDOW", &atome_._NET_ACTIVE_WINDOW},
                            {"_NET_SUPPORTING_WM_CHECK", &atome_._NET_SUPPORTING_WM_CHECK},
                            {"_NET_WM_PING", &atome_._NET_WM_PING},
                            {"_NET_WM_PID", &atome_._NET_WM_PID},
                            {"_NET_WM_USER_TIME", &atome_._NET_WM_USER_TIME},
                            {"_NET_WM_ICON", &atome_._NET_WM_ICON},
                            {"_NET_WORKAREA", &atome_._NET_WORKAREA},
                            {"_NET_FRAME_EXTENTS", &atome_._NET_FRAME_EXTENTS},
                            {"Abs Pressure", &atome_.AbsPressure}});
    vorgaben_ = std::make_unique<Vorgaben>(verbindung_, *schirm_, schirmnummer_);
    erscheinung_ = std::make_unique<Erscheinung>([this] { BeiVorgaben(Einstellungen().Dpi); });
    ablage_.Moeglich = Kann(verbindung_, xcb_shm_id);
    takt_.Moeglich = Kann(verbindung_, xcb_present_id);
    if (takt_.Moeglich) // it wants to know the version before anything else
        xcb_discard_reply(verbindung_, xcb_present_query_version(verbindung_, 1, 0).sequence);
    zaehltBilder_ = Kann(verbindung_, xcb_sync_id);
    if (zaehltBilder_)
        xcb_discard_reply(verbindung_, xcb_sync_initialize(verbindung_, 3, 1).sequence);
    BereiteGeraeteVor();
    tastatur_ = std::make_unique<Tastatur>(verbindung_);
    zwischenablage_ = std::make_unique<Zwischenablage>(verbindung_, *schirm_, vorrat_);
    ziehsprache_.emplace(verbindung_);
    ablageziel_.emplace(*ziehsprache_, schirm_->root, [this](xcb_window_t quelle) {
        return ziehquelle_ && ziehquelle_->Fenster() == quelle ? &ziehquelle_->Gut() : nullptr;
    });
    xcb_cursor_context_new(verbindung_, schirm_, &zeigerthema_);
    return true;
}

Anzeige::~Anzeige() {
    if (zeigerthema_)
        xcb_cursor_context_free(zeigerthema_);
    GibAblageFrei();
    ziehquelle_.reset();
    ablageziel_.reset();
    tastatur_.reset();
    xcb_disconnect(verbindung_);
}

// One that takes the framework's pixels as they are, else that of the desktop.
bool Anzeige::WaehleDarstellung(int nummer) {
    const xcb_setup_t* aufbau = xcb_get_setup(verbindung_);
    auto schirme = xcb_setup_roots_iterator(aufbau);
    for (; nummer > 0 && schirme.rem > 1; nummer--)
        xcb_screen_next(&schirme);
    schirm_ = schirme.data;
    int besteNote = 0;
    for (auto tiefen = xcb_screen_allowed_depths_iterator(schirm_); tiefen.rem; xcb_depth_next(&tiefen))
        for (auto d = xcb_depth_visuals_iterator(tiefen.data); d.rem; xcb_visualtype_next(&d)) {
            const Pixelformat format(*aufbau, tiefen.data->depth, *d.data);
            const int note = 1 + 4 * format.IstUnseres() + 2 * (d.data->visual_id == schirm_->root_visual);
            if (!format.IstMoeglich() || note <= besteNote)
                continue;
            besteNote = note;
            format_ = format;
            darstellung_ = d.data->visual_id;
            tiefe_ = tiefen.data->depth;
        }
    if (!darstellung_)
        return false;
    farben_ = xcb_generate_id(verbindung_);
    xcb_create_colormap(verbindung_, XCB_COLORMAP_ALLOC_NONE, farben_, schirm_->root, darstellung_);
    return true;
}

// The manager announces itself with a window that names itself; after a crash only the announcement is left.
bool Anzeige::HatFensterverwalter() const {
    auto lies = [&](xcb_window_t fenster) -> xcb_window_t {
        auto antwort = LiesEigenschaft(verbindung_, fenster, atome_._NET_SUPPORTING_WM_CHECK);
        if (!antwort || xcb_get_property_value_length(antwort.get()) != sizeof(xcb_window_t))
            return 0;
        return *static_cast<xcb_window_t*>(xcb_get_property_value(antwort.get()));
    };
    xcb_window_t fenster = lies(schirm_->root);
    return fenster && lies(fenster) == fenster;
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
