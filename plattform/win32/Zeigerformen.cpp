/*
 * Makes and keeps the shapes of the mouse pointer on a connection that it borrows. Des gives
 * shapes of the desktop's theme and Leere an invisible one; both are made at the first request,
 * cached and owned by this class. Aus turns a picture into a cursor that belongs to the caller
 * until Loesche.
 */
#include "plattform/win32/Zeigerformen.h"

#include <span>

#include <xcb/render.h>

namespace Tervan::Win32 {

namespace {

// The names that cursor themes use, those of the desktop's common set first.
std::span<const char* const> Namen(int idc) {
    // The spans that are returned point here, so the arrays must outlive the call. Des takes the
    // first name that the theme knows.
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
    // Any other number falls back to the arrow.
    default:
        return Pfeil;
    }
}

} // namespace

Zeigerformen::Zeigerformen(xcb_connection_t* verbindung, xcb_screen_t& schirm)
    : verbindung_(verbindung), wurzel_(schirm.root) {
    // If there is no theme, thema_ stays null as set in the header; Des and the destructor both
    // test for that.
    xcb_cursor_context_new(verbindung_, &schirm, &thema_);
}

Zeigerformen::~Zeigerformen() {
    if (thema_)
        xcb_cursor_context_free(thema_);
}

// The map holds pointers, so a handle stays valid while further shapes are added. A shape that
// isn't found is cached too, with Id 0, and isn't searched for again.
HCURSOR Zeigerformen::Des(int idc) {
    std::unique_ptr<Zeigerform>& platz = formen_[idc];
    if (!platz) {
        platz = std::make_unique<Zeigerform>(Zeigerform{0});
        for (const char* name : Namen(idc))
            if (thema_ && !platz->Id)
                platz->Id = xcb_cursor_load_cursor(thema_, name);
    }
    return platz.get();
}

HCURSOR Zeigerformen::Aus(const Bitmap& bild, uint32_t x, uint32_t y) {
    std::vector<uint32_t> bits = bild.Bits;
    for (uint32_t& p : bits) {
        // Multiplies each colour by its alpha, as Render wants it, rounding to the nearest value:
        // 0x80FF0000 becomes 0x80800000.
        const uint32_t a = p >> 24;
        auto mal = [&](int stelle) { return ((p >> stelle & 0xFF) * a + 127) / 255 << stelle; };
        p = a << 24 | mal(16) | mal(8) | mal(0);
    }
    const xcb_render_picture_t gemalt = ErzeugeBild(verbindung_, wurzel_, bild.Breite, bild.Hoehe, bits);
    if (!gemalt)
        return nullptr;
    auto zeiger = std::make_unique<Zeigerform>(Zeigerform{xcb_generate_id(verbindung_)});
    xcb_render_create_cursor(verbindung_, zeiger->Id, gemalt, uint16_t(x), uint16_t(y));
    // The cursor has been made from the picture by the time the server gets to this request.
    xcb_render_free_picture(verbindung_, gemalt);
    return zeiger.release();
}

// Takes only what Aus has returned. Shapes from Des and Leere have an owner already and would be
// deleted twice.
void Zeigerformen::Loesche(HCURSOR zeiger) {
    if (zeiger->Id)
        xcb_free_cursor(verbindung_, zeiger->Id);
    delete zeiger;
}

// One transparent pixel. Where Aus fails the result is null, and the next call tries again.
HCURSOR Zeigerformen::Leere() {
    if (!leere_)
        leere_.reset(Aus({1, 1, {0}}, 0, 0));
    return leere_.get();
}

} // namespace Tervan::Win32
