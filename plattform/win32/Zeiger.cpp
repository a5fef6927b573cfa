/*
 * Handles the mouse pointer for the host's windows: its shapes, its place, who holds it, and the
 * colour of a screen pixel. The methods of Anzeige do the work on the X connection, and the free
 * functions at the end lead to them by way of Anzeige::Hier. Theme shapes are cached and shared,
 * while those made from pictures belong to the caller until Loesche. ZeigeZeiger, Fange and the
 * hook each remember their last state, so that repeated calls send nothing new.
 */
#include "plattform/win32/Anzeige.h"

#include <xcb/render.h>

namespace Tervan::Win32 {

namespace {

// The names that cursor themes use, those of the desktop's common set first.
std::span<const char* const> Namen(int idc) {
    // Static, because the returned spans point into these arrays. Within each array the order is
    // the order of preference, with older names as a fallback.
    static constexpr const char *Pfeil[] = {"default", "left_ptr"}, *Text[] = {"text", "xterm"},
                                *Warte[] = {"wait", "watch"}, *Kreuz[] = {"crosshair", "cross"},
                                *Nwse[] = {"nwse-resize", "size_fdiag", "bottom_right_corner"},
                                *Nesw[] = {"nesw-resize", "size_bdiag", "bottom_left_corner"},
                                *We[] = {"ew-resize", "sb_h_double_arrow"},
                                *Ns[] = {"ns-resize", "sb_v_double_arrow"}, *Alle[] = {"all-scroll", "fleur"},
                                *Nein[] = {"not-allowed", "crossed_circle", "X_cursor"},
                                *Hand[] = {"pointer", "hand2"},
                                *Start[] = {"progress", "left_ptr_watch", "watch"},
                                *Hilfe[] = {"help", "question_arrow"},
                                *Kopieren[] = {"copy", "dnd-copy", "left_ptr"},
                                *Verschieben[] = {"dnd-move", "move", "fleur"},
                                *Verknuepfen[] = {"alias", "dnd-link", "left_ptr"};
    switch (idc) {
    case IDC_IBEAM:
        return Text;
    case IDC_WAIT:
        return Warte;
    case IDC_CROSS:
        return Kreuz;
    case IDC_SIZENWSE:
        return Nwse;
    case IDC_SIZENESW:
        return Nesw;
    case IDC_SIZEWE:
        return We;
    case IDC_SIZENS:
        return Ns;
    case IDC_SIZEALL:
        return Alle;
    case IDC_NO:
        return Nein;
    case IDC_HAND:
        return Hand;
    case IDC_APPSTARTING:
        return Start;
    case IDC_HELP:
        return Hilfe;
    case ZeigerKopieren:
        return Kopieren;
    case ZeigerVerschieben:
        return Verschieben;
    case ZeigerVerknuepfen:
        return Verknuepfen;
    // Numbers without a shape of their own also get the arrow.
    default:
        return Pfeil;
    }
}

} // namespace

// Each number is looked up once. A shape that the theme lacks is kept with Id 0, so the search
// isn't repeated, and the caller still gets a handle that isn't null. The handle belongs to
// systemzeiger_ and must not go to Loesche.
HCURSOR Anzeige::Systemzeiger(int idc) {
    std::unique_ptr<Zeigerform>& platz = systemzeiger_[idc];
    if (!platz) {
        platz = std::make_unique<Zeigerform>(Zeigerform{0});
        for (const char* name : Namen(idc))
            if (zeigerthema_ && !platz->Id)
                platz->Id = xcb_cursor_load_cursor(zeigerthema_, name);
    }
    return platz.get();
}

// The caller owns the result and gives it back through Loesche. The picture's pixels are copied,
// so the bitmap itself isn't changed.
HCURSOR Anzeige::Bildzeiger(const Bitmap& bild, uint32_t x, uint32_t y) {
    std::vector<uint32_t> bits = bild.Bits;
    for (uint32_t& p : bits) {
        // Render expects colours multiplied by their alpha. Adding 127 rounds to the nearest
        // value: a channel of 200 at alpha 128 gives (25600 + 127) / 255 = 100.
        const uint32_t a = p >> 24;
        auto mal = [&](int stelle) { return ((p >> stelle & 0xFF) * a + 127) / 255 << stelle; };
        p = a << 24 | mal(16) | mal(8) | mal(0);
    }
    const xcb_render_picture_t gemalt =
        ErzeugeBild(verbindung_, schirm_->root, bild.Breite, bild.Hoehe, bits);
    if (!gemalt)
        return nullptr;
    auto zeiger = std::make_unique<Zeigerform>(Zeigerform{xcb_generate_id(verbindung_)});
    xcb_render_create_cursor(verbindung_, zeiger->Id, gemalt, uint16_t(x), uint16_t(y));
    // The server handles requests in order and the cursor no longer needs the picture, so it can
    // go at once.
    xcb_render_free_picture(verbindung_, gemalt);
    return zeiger.release();
}

// Only for shapes from Bildzeiger, and not for null. An Id of 0 has no cursor in the server to be
// freed.
void Anzeige::Loesche(HCURSOR zeiger) {
    if (zeiger->Id)
        xcb_free_cursor(verbindung_, zeiger->Id);
    delete zeiger;
}

void Anzeige::ZeigeZeiger(HCURSOR zeiger) {
    Fenster* f = Finde(unterZeiger_);
    if (!f)
        return;
    // Null hides the pointer. X has no such state, so a single transparent pixel stands in, made
    // at the first need. If it can't be made, id stays 0, and the window shows its parent's
    // cursor.
    if (!zeiger) {
        if (!leererZeiger_)
            leererZeiger_.reset(Bildzeiger({1, 1, {0}}, 0, 0));
        zeiger = leererZeiger_.get();
    }
    const xcb_cursor_t id = zeiger ? zeiger->Id : 0;
    // The window remembers its cursor, so setting the same shape again costs no request.
    if (std::exchange(f->Zeiger, id) == id)
        return;
    xcb_change_window_attributes(verbindung_, f->Id, XCB_CW_CURSOR, &id);
    Spuele();
}

// The display itself keeps the pointer with a window while a button is held on it, and only then does the
// host ask for it.
void Anzeige::Fange(HWND hwnd) {
    // The new holder is stored before any message goes out, so a handler that sets the capture
    // itself works on the current state.
    HWND alter = std::exchange(fang_, hwnd);
    if (!alter || alter == hwnd)
        return;
    Fenster* f = Finde(alter);
    // Clears Verlassen in any case, but reports the leaving only if TrackMouseEvent had asked for
    // it. That request is used up with the message, so the window must ask again for the next one.
    if (f && std::exchange(f->Verlassen, false) && std::exchange(f->MeldetVerlassen, false))
        Reihe(alter, WM_MOUSELEAVE, 0, 0, 0);
    Sende(alter, WM_CAPTURECHANGED);
}

/// For a window that gets no more input: it would wait for the release for ever.
void Anzeige::LasseLos(HWND hwnd) {
    if (fang_ == hwnd)
        Fange(nullptr);
}

// Waits for the server's answer. Without one, punkt keeps its old value.
bool Anzeige::Zeigerort(POINT& punkt) const {
    auto antwort =
        Besitze(xcb_query_pointer_reply(verbindung_, xcb_query_pointer(verbindung_, schirm_->root), nullptr));
    if (antwort)
        punkt = {antwort->root_x, antwort->root_y};
    return bool(antwort);
}

// Grabs the pointer on the root window, so that button events arrive here wherever they happen.
// The hook is stored only after the grab has succeeded; haken_ therefore also tells HakeAus
// whether there is a grab to end.
bool Anzeige::HakeEin(HOOKPROC prozedur) {
    constexpr uint8_t Laufend = XCB_GRAB_MODE_ASYNC;
    const auto frage = xcb_grab_pointer(verbindung_, false, schirm_->root,
                                        XCB_EVENT_MASK_BUTTON_PRESS | XCB_EVENT_MASK_BUTTON_RELEASE, Laufend,
                                        Laufend, XCB_NONE, Systemzeiger(IDC_CROSS)->Id, XCB_CURRENT_TIME);
    const auto antwort = Besitze(xcb_grab_pointer_reply(verbindung_, frage, nullptr));
    // The server refuses, for instance, while another client holds the pointer.
    if (!antwort || antwort->status != XCB_GRAB_STATUS_SUCCESS)
        return SetLastError(ERROR_BUSY), false;
    haken_ = std::move(prozedur);
    return true;
}

void Anzeige::HakeAus() {
    if (!std::exchange(haken_, nullptr))
        return;
    xcb_ungrab_pointer(verbindung_, XCB_CURRENT_TIME);
    // Without the flush the grab could last until something else is sent, and other programs would
    // get no clicks.
    Spuele();
}

// Gives the colour as red, green and blue from the lowest byte up, or CLR_INVALID if the server
// doesn't answer, as for a place off the screen.
uint32_t Anzeige::Bildpunkt(POINT ort) const {
    const auto frage = xcb_get_image(verbindung_, XCB_IMAGE_FORMAT_Z_PIXMAP, schirm_->root, int16_t(ort.x),
                                     int16_t(ort.y), 1, 1, ~0u);
    const auto bild = Besitze(xcb_get_image_reply(verbindung_, frage, nullptr));
    // The loop below reads up to four bytes, so that many must be there.
    if (!bild || xcb_get_image_data_length(bild.get()) < int(sizeof(uint32_t)))
        return CLR_INVALID;
    const uint8_t* daten = xcb_get_image_data(bild.get());
    const bool grossesZuerst = xcb_get_setup(verbindung_)->image_byte_order == XCB_IMAGE_ORDER_MSB_FIRST;
    const int bytes = bild->depth > 16 ? 4 : bild->depth > 8 ? 2 : 1;
    uint32_t pixel = 0;
    // Puts the bytes together in the server's order: with the lowest first, 33 22 11 00 becomes
    // 0x00112233.
    for (int i = 0; i < bytes; i++)
        pixel |= uint32_t(daten[i]) << 8 * (grossesZuerst ? bytes - 1 - i : i);
    // Bits above the depth carry no colour and would spoil the lookup. A depth of 24 keeps
    // 0xFFFFFF.
    pixel &= ~0u >> (32 - bild->depth);
    // Whatever the screen's pixels are made of, its colour table knows what they look like.
    const auto tafel = xcb_query_colors(verbindung_, schirm_->default_colormap, 1, &pixel);
    const auto farben = Besitze(xcb_query_colors_reply(verbindung_, tafel, nullptr));
    if (!farben || !farben->colors_len)
        return CLR_INVALID;
    const xcb_rgb_t& farbe = *xcb_query_colors_colors(farben.get());
    // The colour table has 16 bits per channel, of which the upper 8 are kept: red 0xFFFF, green
    // 0x8080 and blue 0 give 0x0080FF.
    return uint32_t(farbe.red >> 8 | farbe.green >> 8 << 8 | farbe.blue >> 8 << 16);
}

void SetCapture(HWND hwnd) {
    if (Anzeige* anzeige = Anzeige::Hier())
        anzeige->Fange(hwnd);
}

void ReleaseCapture() { SetCapture(nullptr); }

// Asks for one WM_MOUSELEAVE. False for a window that isn't known.
bool TrackMouseEvent(HWND hwnd) {
    Anzeige* anzeige = Anzeige::Hier();
    Fenster* f = anzeige ? anzeige->Finde(hwnd) : nullptr;
    return f && (f->MeldetVerlassen = true);
}

bool GetCursorPos(POINT& punkt) {
    Anzeige* anzeige = Anzeige::Hier();
    return anzeige && anzeige->Zeigerort(punkt);
}

bool SetWindowsHookExW(HOOKPROC prozedur) {
    Anzeige* anzeige = Anzeige::Hier();
    return anzeige && anzeige->HakeEin(std::move(prozedur));
}

void UnhookWindowsHookEx() {
    if (Anzeige* anzeige = Anzeige::Hier())
        anzeige->HakeAus();
}

uint32_t GetPixel(POINT ort) {
    Anzeige* anzeige = Anzeige::Hier();
    return anzeige ? anzeige->Bildpunkt(ort) : CLR_INVALID;
}

// Shared shapes: the result must not be given to DestroyIcon.
HCURSOR LoadCursorW(int idc) {
    Anzeige* anzeige = Anzeige::Oeffne(); // cursors may come before the first window
    return anzeige ? anzeige->Systemzeiger(idc) : nullptr;
}

void SetCursor(HCURSOR zeiger) {
    if (Anzeige* anzeige = Anzeige::Hier())
        anzeige->ZeigeZeiger(zeiger);
}

// The pixels start as zero, fully transparent. bits points into the bitmap's own storage and is
// valid until DeleteObject.
HBITMAP CreateDIBSection(const BITMAPINFOHEADER& kopf, uint32_t*& bits) {
    const int hoehe = std::abs(kopf.biHeight);
    auto* bild = new Bitmap{kopf.biWidth, hoehe, std::vector<uint32_t>(size_t(kopf.biWidth) * size_t(hoehe))};
    bits = bild->Bits.data();
    return bild;
}

void DeleteObject(HBITMAP bild) { delete bild; }

// The alpha of the colour picture gives the shape. Its pixels are copied, so the bitmap may be
// deleted straight afterwards.
HCURSOR CreateIconIndirect(const ICONINFO& info) {
    Anzeige* anzeige = Anzeige::Hier();
    return anzeige ? anzeige->Bildzeiger(*info.hbmColor, info.xHotspot, info.yHotspot) : nullptr;
}

void DestroyIcon(HCURSOR zeiger) { Anzeige::Hier()->Loesche(zeiger); }

} // namespace Tervan::Win32
