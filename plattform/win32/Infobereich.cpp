/*
 * Keeps a list of icons and gives each a small window that the panel of the system tray takes in.
 * Zeige and Entferne change the list; Verarbeite gets the display's events, follows what becomes
 * of panel and windows, paints, and turns clicks and hovering into messages for the icon's owner.
 * An icon outlives its window: when the window is gone its id is 0, and SuchePanel docks it again
 * as soon as a panel announces itself.
 */
#include "plattform/win32/Infobereich.h"

#include "basis/text/Text.h"
#include "plattform/win32/Anzeige.h"

#include <xcb/render.h>
#include <xcb/xcb_renderutil.h>

namespace Tervan::Win32 {

namespace {

/// The mean of some pixels, with the colours multiplied by the alpha.
uint32_t Mittel(const Bitmap& bild, const RECT& r) {
    // An opaque white pixel adds 255 * 255 = 65025, so 32 bits would overflow beyond 66051 such
    // pixels.
    uint64_t summen[4] = {}; // blue, green, red, alpha
    for (int y = r.top; y < r.bottom; y++)
        for (int x = r.left; x < r.right; x++) {
            const uint32_t p = bild.Bits[size_t(y) * size_t(bild.Breite) + size_t(x)], a = p >> 24;
            for (int k = 0; k < 3; k++)
                summen[k] += (p >> 8 * k & 0xFF) * a;
            // Brings the alpha to the scale of the colours, so that one divisor serves all four
            // sums.
            summen[3] += a * 255;
        }
    // One opaque red pixel beside a transparent one: red and alpha each sum to 65025, the divisor
    // is 510, and the rounded result is 0x80800000. The rectangle must not be empty, or this is
    // zero.
    const uint64_t teiler = 255 * uint64_t(Breite(r)) * uint64_t(Hoehe(r));
    uint32_t mittel = 0;
    for (int k = 0; k < 4; k++)
        mittel |= uint32_t((summen[k] + teiler / 2) / teiler) << 8 * k;
    return mittel;
}

/// The picture as large as the panel wants it.
std::vector<uint32_t> Skaliere(const Bitmap& bild, int breite, int hoehe) {
    std::vector<uint32_t> ziel;
    for (int y = 0; y < hoehe; y++)
        for (int x = 0; x < breite; x++) {
            // From 32 to 22 pixels, target 2 takes the source pixels 2 and 3. From 16 to 22,
            // targets 0 and 1 both take source pixel 0; the max keeps such a rectangle one pixel
            // wide, which Mittel needs.
            const int links = x * bild.Breite / breite, oben = y * bild.Hoehe / hoehe;
            ziel.push_back(Mittel(bild, {links, oben, std::max(links + 1, (x + 1) * bild.Breite / breite),
                                         std::max(oben + 1, (y + 1) * bild.Hoehe / hoehe)}));
        }
    return ziel;
}

} // namespace

Infobereich::Infobereich(xcb_connection_t* verbindung, const xcb_screen_t& schirm, int schirmnummer)
    : verbindung_(verbindung), schirm_(schirm) {
    // Each screen has a selection of its own, such as _NET_SYSTEM_TRAY_S0, and its owner is the
    // panel. The atoms must be there before SuchePanel asks for it.
    const std::string auswahl = "_NET_SYSTEM_TRAY_S" + std::to_string(schirmnummer);
    LiesAtome(verbindung_, {{"MANAGER", &atome_.MANAGER},
                            {auswahl, &atome_.Auswahl},
                            {"_NET_SYSTEM_TRAY_OPCODE", &atome_._NET_SYSTEM_TRAY_OPCODE},
                            {"_NET_WM_NAME", &atome_._NET_WM_NAME},
                            {"UTF8_STRING", &atome_.UTF8_STRING},
                            {"_XEMBED_INFO", &atome_._XEMBED_INFO}});
    SuchePanel();
}

void Infobereich::SuchePanel() {
    panel_ = BesitzerDer(verbindung_, atome_.Auswahl);
    if (!panel_)
        return;
    const uint32_t ereignisse = XCB_EVENT_MASK_STRUCTURE_NOTIFY; // tells when it goes
    xcb_change_window_attributes(verbindung_, panel_, XCB_CW_EVENT_MASK, &ereignisse);
    // Windows that went to an earlier panel are of no use to this one, so each icon gets a new
    // one.
    for (Symbol& symbol : symbole_) {
        Loese(symbol);
        Docke(symbol);
    }
}

void Infobereich::Docke(Symbol& symbol) {
    // Without a panel the icon just stays in the list, and SuchePanel comes back to it. One that
    // has a window is not docked twice.
    if (!panel_ || symbol.Fenster)
        return;
    symbol.Fenster = xcb_generate_id(verbindung_);
    constexpr int Seite = 22;
    constexpr uint32_t Ereignisse = XCB_EVENT_MASK_EXPOSURE | XCB_EVENT_MASK_STRUCTURE_NOTIFY |
                                    XCB_EVENT_MASK_BUTTON_RELEASE | XCB_EVENT_MASK_ENTER_WINDOW |
                                    XCB_EVENT_MASK_LEAVE_WINDOW;
    // The values must stand in the order of the mask's bits, the background before the events.
    const uint32_t werte[] = {XCB_BACK_PIXMAP_PARENT_RELATIVE, Ereignisse}; // the panel shines through
    xcb_create_window(verbindung_, XCB_COPY_FROM_PARENT, symbol.Fenster, schirm_.root, 0, 0, Seite, Seite, 0,
                      XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT,
                      XCB_CW_BACK_PIXMAP | XCB_CW_EVENT_MASK, werte);
    constexpr uint32_t Info[] = {0, 1}; // the version; wants to be seen
    // The window is not mapped here; the second number asks the panel to do that. This and the
    // other properties are written before the request, so that the panel finds them when it takes
    // the window in.
    xcb_change_property(verbindung_, XCB_PROP_MODE_REPLACE, symbol.Fenster, atome_._XEMBED_INFO,
                        atome_._XEMBED_INFO, 32, 2, Info);
    WuenscheGroesse(symbol, Seite);
    SchreibeHinweis(symbol);
    constexpr uint32_t NimmAuf = 0;
    xcb_client_message_event_t bitte{.response_type = XCB_CLIENT_MESSAGE,
                                     .format = 32,
                                     .window = panel_,
                                     .type = atome_._NET_SYSTEM_TRAY_OPCODE,
                                     .data = {.data32 = {XCB_CURRENT_TIME, NimmAuf, symbol.Fenster}}};
    // With an empty event mask the message goes to the client that created the panel's window.
    xcb_send_event(verbindung_, false, panel_, 0, reinterpret_cast<const char*>(&bitte));
    xcb_flush(verbindung_);
}

void Infobereich::Loese(Symbol& symbol) {
    // The id is forgotten at once, so the destroy notice that follows no longer matches an icon in
    // Verarbeite.
    if (symbol.Fenster)
        xcb_destroy_window(verbindung_, std::exchange(symbol.Fenster, 0));
    xcb_flush(verbindung_);
}

/// Panels set one side of an icon and ask it for the other.
void Infobereich::WuenscheGroesse(const Symbol& symbol, int seite) {
    constexpr uint32_t Mindestens = 1 << 4;
    // The first number says which fields count; the sixth and seventh are the least width and
    // height.
    const uint32_t hinweise[18] = {Mindestens, 0, 0, 0, 0, uint32_t(seite), uint32_t(seite)};
    xcb_change_property(verbindung_, XCB_PROP_MODE_REPLACE, symbol.Fenster, XCB_ATOM_WM_NORMAL_HINTS,
                        XCB_ATOM_WM_SIZE_HINTS, 32, 18, hinweise);
}

void Infobereich::SchreibeHinweis(const Symbol& symbol) { // some panels show it
    xcb_change_property(verbindung_, XCB_PROP_MODE_REPLACE, symbol.Fenster, atome_._NET_WM_NAME,
                        atome_.UTF8_STRING, 8, uint32_t(symbol.Hinweis.size()), symbol.Hinweis.data());
}

Infobereich::Symbol* Infobereich::Finde(HWND hwnd, uint32_t id) {
    // Window and number together name an icon. The pointer leads into the vector and holds only
    // until an icon is added or removed.
    auto ort =
        std::ranges::find_if(symbole_, [&](const Symbol& s) { return s.Besitzer == hwnd && s.Id == id; });
    return ort == symbole_.end() ? nullptr : &*ort;
}

void Infobereich::Zeige(const NOTIFYICONDATAW& daten) {
    Symbol* symbol = Finde(daten.hWnd, daten.uID);
    if (!symbol)
        symbol = &symbole_.emplace_back(Symbol{.Besitzer = daten.hWnd, .Id = daten.uID});
    symbol->Nachricht = daten.uCallbackMessage;
    symbol->Bild = daten.hIcon ? *daten.hIcon : Bitmap{};
    symbol->Hinweis = NachUtf8(daten.szTip);
    // Docke writes the hint itself, and the picture follows with the first expose event.
    if (!symbol->Fenster)
        return Docke(*symbol);
    SchreibeHinweis(*symbol);
    Male(*symbol);
}

void Infobereich::Entferne(HWND hwnd, uint32_t id) {
    if (Symbol* symbol = Finde(hwnd, id)) {
        // The window has to go first, since its id is lost with the entry.
        Loese(*symbol);
        symbole_.erase(symbole_.begin() + (symbol - symbole_.data()));
    }
}

void Infobereich::Male(const Symbol& symbol) {
    const auto breite = uint16_t(symbol.Breite), hoehe = uint16_t(symbol.Hoehe);
    const auto* formate = Bildformate(verbindung_);
    const auto* format = formate ? xcb_render_util_find_visual_format(formate, schirm_.root_visual) : nullptr;
    // The size is 0 until the first configure notice, so nothing is painted before it.
    if (symbol.Bild.Bits.empty() || !breite || !hoehe || !format)
        return;
    // Over blends with what is there, so the old picture must go or translucent edges would grow
    // denser each time. Zero for width and height means the whole window.
    xcb_clear_area(verbindung_, false, symbol.Fenster, 0, 0, 0, 0);
    // Over expects colours multiplied by the alpha, which is how Mittel delivers them.
    const xcb_render_picture_t bild =
        ErzeugeBild(verbindung_, schirm_.root, breite, hoehe, Skaliere(symbol.Bild, breite, hoehe));
    const xcb_render_picture_t ziel = xcb_generate_id(verbindung_);
    xcb_render_create_picture(verbindung_, ziel, symbol.Fenster, format->format, 0, nullptr);
    xcb_render_composite(verbindung_, XCB_RENDER_PICT_OP_OVER, bild, 0, ziel, 0, 0, 0, 0, 0, 0, breite,
                         hoehe);
    xcb_render_free_picture(verbindung_, ziel);
    xcb_render_free_picture(verbindung_, bild);
    xcb_flush(verbindung_);
}

// What the panel and the user do --------------------------------------------------------

std::optional<MSG> Infobereich::Verarbeite(const xcb_generic_event_t& ereignis) {
    auto im = [&](xcb_window_t fenster) -> Symbol* {
        auto ort = std::ranges::find(symbole_, fenster, &Symbol::Fenster);
        // Waiting icons have the window 0, so without this test an event for window 0 would find
        // one of them.
        return fenster && ort != symbole_.end() ? &*ort : nullptr;
    };
    // The position on the screen goes into wParam; lParam has the event in its lower 16 bits and
    // the icon's number above them, so number 2 adds 0x20000. Nothing is reported for foreign
    // windows or when `was` is 0.
    auto melde = [&](const auto& e, uint32_t was) -> std::optional<MSG> {
        const Symbol* symbol = im(e.event);
        return symbol && was ? std::optional(MSG{symbol->Besitzer, symbol->Nachricht,
                                                 uintptr_t(Packe(e.root_x, e.root_y)),
                                                 intptr_t(was | symbol->Id << 16)})
                             : std::nullopt;
    };
    switch (ArtVon(ereignis)) {
    case XCB_CLIENT_MESSAGE: {
        const auto& e = Als<xcb_client_message_event_t>(ereignis);
        // Other selections are announced this way too, such as the tray of another screen.
        if (e.type == atome_.MANAGER && e.data.data32[1] == atome_.Auswahl)
            SuchePanel();
        break;
    }
    case XCB_DESTROY_NOTIFY: {
        const xcb_window_t fenster = Als<xcb_destroy_notify_event_t>(ereignis).window;
        if (fenster == panel_)
            panel_ = 0;
        // The display has destroyed the window already, so there is only the id to forget.
        if (Symbol* symbol = im(fenster))
            symbol->Fenster = 0;
        break;
    }
    case XCB_REPARENT_NOTIFY: {
        const auto& e = Als<xcb_reparent_notify_event_t>(ereignis);
        // A window that outlives its panel falls back to the root. It is destroyed, and the icon
        // waits for the next panel. Creating it under the root causes no such event.
        if (Symbol* symbol = im(e.window); symbol && e.parent == schirm_.root) // the panel has ended
            Loese(*symbol);
        break;
    }
    case XCB_CONFIGURE_NOTIFY: {
        const auto& e = Als<xcb_configure_notify_event_t>(ereignis);
        // Mere moves come here too and change nothing. After a new size the display sends an
        // expose event, which does the painting.
        if (Symbol* symbol = im(e.window);
            symbol && (symbol->Breite != e.width || symbol->Hoehe != e.height)) {
            symbol->Breite = e.width;
            symbol->Hoehe = e.height;
            // A window of 24 by 22 asks for 24 on both sides.
            if (e.width != e.height)
                WuenscheGroesse(*symbol, std::max(e.width, e.height));
        }
        break;
    }
    case XCB_EXPOSE: {
        const auto& e = Als<xcb_expose_event_t>(ereignis);
        // The count tells how many more expose events follow; Male paints the whole window, so
        // once after the last is enough.
        if (Symbol* symbol = im(e.window); symbol && e.count == 0)
            Male(*symbol);
        break;
    }
    case XCB_BUTTON_RELEASE: {
        const auto& e = Als<xcb_button_release_event_t>(ereignis);
        // Otherwise the popup could still be opened after the click.
        rastzeit_.Halte();
        return melde(e, e.detail == XCB_BUTTON_INDEX_1   ? NIN_SELECT
                        : e.detail == XCB_BUTTON_INDEX_3 ? uint32_t(WM_CONTEXTMENU)
                                                         : 0);
    }
    case XCB_ENTER_NOTIFY:
        if (const auto rast = melde(Als<xcb_enter_notify_event_t>(ereignis), NIN_POPUPOPEN)) {
            constexpr int64_t Rastzeit = 400;
            // The message is complete here, so the timer can post it later without looking for the
            // icon again.
            rast_ = *rast;
            rastzeit_.Stelle(Rastzeit);
        }
        break;
    case XCB_LEAVE_NOTIFY:
        rastzeit_.Halte();
        return melde(Als<xcb_leave_notify_event_t>(ereignis), NIN_POPUPCLOSE);
    }
    return {};
}

bool Shell_NotifyIconW(int was, const NOTIFYICONDATAW& daten) {
    Anzeige* anzeige = Anzeige::Hier();
    if (!anzeige)
        return false;
    Infobereich& bereich = anzeige->Infobereich();
    // Anything but a deletion is treated alike, as Zeige adds an icon that it does not find.
    was == NIM_DELETE ? bereich.Entferne(daten.hWnd, daten.uID) : bereich.Zeige(daten);
    return true;
}

} // namespace Tervan::Win32
