#include "plattform/win32/Tastatur.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Uhr.h"
#include "plattform/win32/Verbindung.h"
#include "plattform/win32/Win32.h"

#include <algorithm>
#include <cstdlib>
#include <sstream>

#define explicit explicit_ // a field of that name in a C header
#include <xcb/xkb.h>
#undef explicit
#include <xkbcommon/xkbcommon-x11.h>
#include <xkbcommon/xkbcommon.h>

namespace Tervan::Win32 {

using namespace std::string_view_literals;

namespace {

struct Zuordnung {
    xkb_keysym_t Zeichen;
    uint8_t Taste;
};

// Keys with a name or a sign, by what they give without modifiers.
constexpr Zuordnung Tasten[] = {
    {XKB_KEY_BackSpace, 0x08},
    {XKB_KEY_Tab, 0x09},
    {XKB_KEY_ISO_Left_Tab, 0x09},
    {XKB_KEY_Return, 0x0D},
    {XKB_KEY_KP_Enter, 0x0D},
    {XKB_KEY_Shift_L, 0x10},
    {XKB_KEY_Shift_R, 0x10},
    {XKB_KEY_Control_L, 0x11},
    {XKB_KEY_Control_R, 0x11},
    {XKB_KEY_Alt_L, 0x12},
    {XKB_KEY_Alt_R, 0x12},
    {XKB_KEY_Meta_L, 0x12},
    {XKB_KEY_Meta_R, 0x12},
    {XKB_KEY_Pause, 0x13},
    {XKB_KEY_Caps_Lock, 0x14},
    {XKB_KEY_Escape, 0x1B},
    {XKB_KEY_space, 0x20},
    {XKB_KEY_Prior, 0x21},
    {XKB_KEY_Next, 0x22},
    {XKB_KEY_End, 0x23},
    {XKB_KEY_Home, 0x24},
    {XKB_KEY_Left, 0x25},
    {XKB_KEY_Up, 0x26},
    {XKB_KEY_Right, 0x27},
    {XKB_KEY_Down, 0x28},
    {XKB_KEY_Print, 0x2C},
    {XKB_KEY_Insert, 0x2D},
    {XKB_KEY_Delete, 0x2E},
    {XKB_KEY_Super_L, 0x5B},
    {XKB_KEY_Super_R, 0x5C},
    {XKB_KEY_Menu, 0x5D},
    {XKB_KEY_Num_Lock, 0x90},
    {XKB_KEY_Scroll_Lock, 0x91},
    // The number pad without NumLock, and its signs.
    {XKB_KEY_KP_Prior, 0x21},
    {XKB_KEY_KP_Next, 0x22},
    {XKB_KEY_KP_End, 0x23},
    {XKB_KEY_KP_Home, 0x24},
    {XKB_KEY_KP_Left, 0x25},
    {XKB_KEY_KP_Up, 0x26},
    {XKB_KEY_KP_Right, 0x27},
    {XKB_KEY_KP_Down, 0x28},
    {XKB_KEY_KP_Insert, 0x2D},
    {XKB_KEY_KP_Delete, 0x2E},
    {XKB_KEY_KP_Multiply, 0x6A},
    {XKB_KEY_KP_Add, 0x6B},
    {XKB_KEY_KP_Subtract, 0x6D},
    {XKB_KEY_KP_Decimal, 0x6E},
    {XKB_KEY_KP_Separator, 0x6E}, // the comma of a German pad, on the key of the point
    {XKB_KEY_KP_Divide, 0x6F},
    // Signs of the main block: those of American keyboards, then those that German ones have in their place.
    {XKB_KEY_semicolon, 0xBA},
    {XKB_KEY_equal, 0xBB},
    {XKB_KEY_plus, 0xBB},
    {XKB_KEY_comma, 0xBC},
    {XKB_KEY_minus, 0xBD},
    {XKB_KEY_period, 0xBE},
    {XKB_KEY_slash, 0xBF},
    {XKB_KEY_grave, 0xC0},
    {XKB_KEY_bracketleft, 0xDB},
    {XKB_KEY_backslash, 0xDC},
    {XKB_KEY_bracketright, 0xDD},
    {XKB_KEY_apostrophe, 0xDE},
    {XKB_KEY_less, 0xE2},
    {XKB_KEY_udiaeresis, 0xBA},
    {XKB_KEY_numbersign, 0xBF},
    {XKB_KEY_odiaeresis, 0xC0},
    {XKB_KEY_ssharp, 0xDB},
    {XKB_KEY_dead_circumflex, 0xDC},
    {XKB_KEY_asciicircum, 0xDC},
    {XKB_KEY_dead_acute, 0xDD},
    {XKB_KEY_acute, 0xDD},
    {XKB_KEY_adiaeresis, 0xDE},
};

uint8_t TasteFuer(xkb_keysym_t zeichen) {
    if (zeichen >= XKB_KEY_a && zeichen <= XKB_KEY_z)
        return uint8_t('A' + (zeichen - XKB_KEY_a));
    if (zeichen >= XKB_KEY_0 && zeichen <= XKB_KEY_9)
        return uint8_t(zeichen);
    if (zeichen >= XKB_KEY_F1 && zeichen <= XKB_KEY_F24)
        return uint8_t(0x70 + (zeichen - XKB_KEY_F1));
    if (zeichen >= XKB_KEY_KP_0 && zeichen <= XKB_KEY_KP_9)
        return uint8_t(0x60 + (zeichen - XKB_KEY_KP_0));
    for (const Zuordnung& z : Tasten)
        if (z.Zeichen == zeichen)
            return z.Taste;
    return 0;
}

constexpr int ErsterCode = 8; // X11 counts keys from here, their scan codes from 0

// Layouts of other scripts have the keys of an American keyboard: by scan code from 2 on.
uint8_t TasteAnStelle(int scancode) {
    constexpr std::string_view Stellen = "1234567890\xBD\xBB\0\0QWERTYUIOP\xDB\xDD\0\0ASDFGHJKL\xBA\xDE\xC0"
                                         "\0\xDCZXCVBNM\xBC\xBE\xBF"sv;
    if (scancode == 86)
        return 0xE2;
    size_t ort = size_t(scancode) - 2;
    return ort < Stellen.size() ? uint8_t(Stellen[ort]) : 0;
}

bool IstLateinisch(xkb_keymap& belegung, xkb_layout_index_t ebene) {
    constexpr int Genug = 20; // of the 26 letters
    int buchstaben = 0;
    for (xkb_keycode_t code = ErsterCode; code < 256; code++) {
        const xkb_keysym_t* zeichen = nullptr;
        buchstaben += xkb_keymap_key_get_syms_by_level(&belegung, code, ebene, 0, &zeichen) > 0 &&
                      zeichen[0] >= XKB_KEY_a && zeichen[0] <= XKB_KEY_z;
    }
    return buchstaben >= Genug;
}

uint8_t AlsUmschalter(uint8_t taste) {
    switch (taste) {
    case VK_SHIFT:
        return Tastatur::Shift;
    case VK_CONTROL:
        return Tastatur::Control;
    case VK_MENU:
        return Tastatur::Alt;
    case VK_LWIN:
    case VK_RWIN:
        return Tastatur::Windows;
    default:
        return 0;
    }
}

bool IstSteuerzeichen(std::u16string_view text) {
    return text.size() == 1 && (text[0] < 0x20 || text[0] == 0x7F);
}

// The plain C locale has no accents; everybody's table serves there.
std::string Gebietsschema() {
    for (const char* name : {"LC_ALL", "LC_CTYPE", "LANG"})
        if (const char* wert = std::getenv(name); wert && *wert) {
            std::string schema = wert;
            return schema == "C" || schema == "POSIX" || schema == "C.UTF-8" ? "en_US.UTF-8" : schema;
        }
    return "en_US.UTF-8";
}

/// The keyboard that the desktop has chosen; displays that don't describe it still have its names.
xkb_keymap* NachNamen(xkb_context* kontext, xcb_connection_t* verbindung) {
    xcb_atom_t gesucht = 0;
    LiesAtome(verbindung, {{"_XKB_RULES_NAMES", &gesucht}});
    const auto liste =
        LiesEigenschaft(verbindung, xcb_setup_roots_iterator(xcb_get_setup(verbindung)).data->root, gesucht);
    std::istringstream namen(std::string(liste ? Inhalt(*liste) : ""));
    std::array<std::string, 5> teile; // an empty one stands for the usual
    for (std::string& teil : teile)
        std::getline(namen, teil, '\0');
    const xkb_rule_names regeln{teile[0].c_str(), teile[1].c_str(), teile[2].c_str(), teile[3].c_str(),
                                teile[4].c_str()};
    xkb_keymap* belegung = xkb_keymap_new_from_names(kontext, &regeln, XKB_KEYMAP_COMPILE_NO_FLAGS);
    return belegung ? belegung : xkb_keymap_new_from_names(kontext, nullptr, XKB_KEYMAP_COMPILE_NO_FLAGS);
}

} // namespace

Tastatur::Tastatur(xcb_connection_t* verbindung) : verbindung_(verbindung) {
    kontext_.reset(xkb_context_new(XKB_CONTEXT_NO_FLAGS));
    if (!xkb_x11_setup_xkb_extension(verbindung, XKB_X11_MIN_MAJOR_XKB_VERSION, XKB_X11_MIN_MINOR_XKB_VERSION,
                                     XKB_X11_SETUP_XKB_EXTENSION_NO_FLAGS, nullptr, nullptr, &erstesEreignis_,
                                     nullptr))
        return;
    geraet_ = xkb_x11_get_core_keyboard_device_id(verbindung);

    constexpr uint16_t Ereignisse = XCB_XKB_EVENT_TYPE_NEW_KEYBOARD_NOTIFY | XCB_XKB_EVENT_TYPE_MAP_NOTIFY;
    constexpr uint16_t Teile = XCB_XKB_MAP_PART_KEY_TYPES | XCB_XKB_MAP_PART_KEY_SYMS |
                               XCB_XKB_MAP_PART_MODIFIER_MAP | XCB_XKB_MAP_PART_VIRTUAL_MODS;
    xcb_xkb_select_events(verbindung, XCB_XKB_ID_USE_CORE_KBD, Ereignisse, 0, Ereignisse, Teile, Teile,
                          nullptr);
    // A held key then repeats its presses alone, without a release before each.
    free(xcb_xkb_per_client_flags_reply(
        verbindung,
        xcb_xkb_per_client_flags(verbindung, XCB_XKB_ID_USE_CORE_KBD,
                                 XCB_XKB_PER_CLIENT_FLAG_DETECTABLE_AUTO_REPEAT,
                                 XCB_XKB_PER_CLIENT_FLAG_DETECTABLE_AUTO_REPEAT, 0, 0, 0),
        nullptr));
}

void Tastatur::LiesFolgen() {
    for (const std::string& schema : {Gebietsschema(), std::string("en_US.UTF-8")}) {
        tabelle_.reset(
            xkb_compose_table_new_from_locale(kontext_.get(), schema.c_str(), XKB_COMPOSE_COMPILE_NO_FLAGS));
        if (tabelle_)
            break;
    }
    if (tabelle_)
        folge_.reset(xkb_compose_state_new(tabelle_.get(), XKB_COMPOSE_STATE_NO_FLAGS));
}

void Tastatur::LiesBelegung() {
    belegungNeu_ = false;
    if (!tabelle_)
        LiesFolgen();
    if (geraet_ >= 0)
        belegung_.reset(xkb_x11_keymap_new_from_device(kontext_.get(), verbindung_, geraet_,
                                                       XKB_KEYMAP_COMPILE_NO_FLAGS));
    if (!belegung_) // a server without a usable keyboard description
        belegung_.reset(NachNamen(kontext_.get(), verbindung_));
    zustand_.reset(belegung_ ? xkb_state_new(belegung_.get()) : nullptr);
    lateinische_.reset();
    for (xkb_layout_index_t i = 0; belegung_ && i < xkb_keymap_num_layouts(belegung_.get()); i++)
        lateinische_[i] = IstLateinisch(*belegung_, i);
}

bool Tastatur::Verarbeite(const xcb_generic_event_t& ereignis) {
    if (!erstesEreignis_ || (ereignis.response_type & 0x7F) != erstesEreignis_)
        return false;
    belegungNeu_ = true; // such events come in groups
    const auto& neu = reinterpret_cast<const xcb_xkb_map_notify_event_t&>(ereignis);
    if (neu.xkbType == XCB_XKB_MAP_NOTIFY && neu.nKeySyms > 0 && neu.nKeySyms <= Tastenleihe::Hoechstens) {
        geliehene_ = leihe_.Hole(neu.time, neu.firstKeySym);
        geliehenSeit_ = JetztMs();
    }
    return true;
}

/// What the key means because somebody has lent it a sign just now. Longer than that, its place in the layout
/// counts.
std::optional<xkb_keysym_t> Tastatur::Geliehen(xcb_keycode_t code, bool mitShift) const {
    constexpr int64_t Laengstens = 500;
    const size_t anfang = size_t(code - geliehene_.Erste) * geliehene_.JeTaste;
    if (code < geliehene_.Erste || anfang >= geliehene_.Zeichen.size() ||
        JetztMs() - geliehenSeit_ > Laengstens)
        return {};
    const xkb_keysym_t oben = geliehene_.JeTaste > 1 ? geliehene_.Zeichen[anfang + 1] : XKB_KEY_NoSymbol;
    return mitShift && oben != XKB_KEY_NoSymbol ? oben : geliehene_.Zeichen[anfang];
}

uint8_t Tastatur::UmschalterAus(uint16_t zustand) {
    uint8_t umschalter = 0;
    if (zustand & XCB_MOD_MASK_SHIFT)
        umschalter |= Shift;
    if (zustand & XCB_MOD_MASK_CONTROL)
        umschalter |= Control;
    if (zustand & XCB_MOD_MASK_1)
        umschalter |= Alt;
    if (zustand & XCB_MOD_MASK_4)
        umschalter |= Windows;
    return umschalter;
}

void Tastatur::Vergiss() {
    gedrueckt_.reset();
    if (folge_)
        xkb_compose_state_reset(folge_.get());
}

void Tastatur::Uebernimm(std::span<const uint8_t, 31> gehaltene) {
    for (size_t code = ErsterCode; code < gedrueckt_.size(); code++)
        gedrueckt_[code] = gehaltene[code / 8 - 1] >> code % 8 & 1;
}

xkb_keysym_t Tastatur::Zeichen(xcb_keycode_t code, uint16_t zustand) {
    Deute(code, zustand);
    if (const auto geliehen = Geliehen(code, zustand & XCB_MOD_MASK_SHIFT))
        return *geliehen;
    return zustand_ ? xkb_state_key_get_one_sym(zustand_.get(), code) : XKB_KEY_NoSymbol;
}

xcb_keycode_t Tastatur::Code(xkb_keysym_t zeichen) const {
    for (int code = ErsterCode; zustand_ && code < 256; code++)
        if (xkb_state_key_get_one_sym(zustand_.get(), xkb_keycode_t(code)) == zeichen)
            return xcb_keycode_t(code);
    return 0;
}

Tastatur::Anschlag Tastatur::Druecke(xcb_keycode_t code, uint16_t zustand) {
    Anschlag anschlag = Deute(code, zustand);
    anschlag.Umschalter |= AlsUmschalter(anschlag.Taste);
    if (gedrueckt_[code])
        anschlag.Angaben |= 1u << 30;
    gedrueckt_.set(code);
    if (zustand_)
        anschlag.Text = Text(code, anschlag.Umschalter);
    return anschlag;
}

Tastatur::Anschlag Tastatur::Lasse(xcb_keycode_t code, uint16_t zustand) {
    Anschlag anschlag = Deute(code, zustand);
    anschlag.Angaben |= 3u << 30;
    gedrueckt_.reset(code);
    uint8_t umschalter = AlsUmschalter(anschlag.Taste);
    if (!umschalter)
        return anschlag;
    // The other of a pair may still be held.
    for (int anderer = 0; anderer < 256; anderer++)
        if (gedrueckt_[anderer] && AlsUmschalter(VirtuelleTaste(xcb_keycode_t(anderer))) == umschalter)
            return anschlag;
    // A sticky one goes on counting, for the next key.
    auto jetzt = Besitze<xcb_xkb_get_state_reply_t>(nullptr);
    if (Kann(verbindung_, xcb_xkb_id))
        jetzt = Besitze(xcb_xkb_get_state_reply(
            verbindung_, xcb_xkb_get_state(verbindung_, XCB_XKB_ID_USE_CORE_KBD), nullptr));
    if (!jetzt || !(UmschalterAus(jetzt->latchedMods | jetzt->lockedMods) & umschalter))
        anschlag.Umschalter &= ~umschalter;
    return anschlag;
}

Tastatur::Anschlag Tastatur::Deute(xcb_keycode_t code, uint16_t zustand) {
    if (belegungNeu_)
        LiesBelegung();
    if (zustand_)
        xkb_state_update_mask(zustand_.get(), zustand & 0xFF, 0, 0, 0, 0, (zustand >> 13) & 3);
    uint8_t taste = VirtuelleTaste(code);
    uint32_t angaben = 1u | uint32_t(code - ErsterCode) << 16;
    constexpr int ControlRechts = 105, AltRechts = 108;
    if (code == ControlRechts || code == AltRechts)
        angaben |= 1u << 24;
    return {taste, angaben, UmschalterAus(zustand), {}};
}

uint8_t Tastatur::VirtuelleTaste(xcb_keycode_t code) const {
    if (const auto geliehen = Geliehen(code, false))
        return TasteFuer(*geliehen);
    if (!zustand_)
        return TasteAnStelle(code - ErsterCode);
    const xkb_keysym_t gemeint = xkb_state_key_get_one_sym(zustand_.get(), code);
    if (gemeint == XKB_KEY_ISO_Level3_Shift || gemeint == XKB_KEY_ISO_Level5_Shift)
        return 0; // AltGr and its like choose signs and are no keys of their own
    // Neo has arrows and Return on a layer of letters; NumLock decides what the number pad has.
    constexpr xkb_keysym_t ErsteOhneZeichen = 0xFF00, LetzteOhneZeichen = 0xFFFF;
    if (gemeint >= ErsteOhneZeichen && gemeint <= LetzteOhneZeichen)
        if (const uint8_t taste = TasteFuer(gemeint))
            return taste;

    const auto ebene = Lateinische(code);
    if (!ebene)
        return TasteAnStelle(code - ErsterCode);
    const auto zeichen = [&](xkb_level_index_t stufe) {
        const xkb_keysym_t* alle = nullptr;
        const int anzahl = xkb_keymap_key_get_syms_by_level(belegung_.get(), code, *ebene, stufe, &alle);
        return anzahl > 0 ? alle[0] : XKB_KEY_NoSymbol;
    };
    if (const xkb_keysym_t mitShift = zeichen(1); mitShift >= XKB_KEY_0 && mitShift <= XKB_KEY_9)
        return TasteFuer(mitShift); // French and Czech digits
    const uint8_t taste = TasteFuer(zeichen(0));
    return taste ? taste : TasteAnStelle(code - ErsterCode);
}

/// The layout that decides what a key is called: the one in use, or the first with Latin letters where that
/// writes others. Nothing when there is none.
std::optional<xkb_layout_index_t> Tastatur::Lateinische(xcb_keycode_t code) const {
    const xkb_layout_index_t aktive = xkb_state_key_get_layout(zustand_.get(), code);
    if (aktive == XKB_LAYOUT_INVALID || lateinische_[aktive])
        return aktive;
    for (xkb_layout_index_t i = 0; i < xkb_keymap_num_layouts_for_key(belegung_.get(), code); i++)
        if (lateinische_[i])
            return i;
    return {};
}

std::u16string Tastatur::Text(xcb_keycode_t code, uint8_t umschalter) {
    if (umschalter & Windows)
        return {};
    auto lies = [](auto&& schreibe) {
        char puffer[64];
        int laenge = schreibe(puffer, sizeof puffer);
        return VonUtf8({puffer, size_t(std::clamp<int>(laenge, 0, sizeof puffer - 1))});
    };
    const auto geliehen = Geliehen(code, umschalter & Shift);
    std::u16string eigener = lies([&](char* p, size_t n) {
        // which counts the end, too
        return geliehen ? xkb_keysym_to_utf8(*geliehen, p, n) - 1
                        : xkb_state_key_get_utf8(zustand_.get(), code, p, n);
    });
    // Text fields type every character that they get: Ctrl+C must not arrive as a "c".
    if (umschalter & Control)
        return IstSteuerzeichen(eigener) ? eigener : u"";
    // With Alt, Latin letters are known by their keys; others can open menus only as text.
    if (umschalter & Alt)
        return !eigener.empty() && eigener[0] >= 0x80 ? eigener : u"";
    if (!folge_)
        return eigener;

    xkb_keysym_t zeichen = geliehen.value_or(xkb_state_key_get_one_sym(zustand_.get(), code));
    if (xkb_compose_state_feed(folge_.get(), zeichen) == XKB_COMPOSE_FEED_IGNORED)
        return eigener; // Shift between an accent and its letter
    switch (xkb_compose_state_get_status(folge_.get())) {
    case XKB_COMPOSE_COMPOSING:
        return {};
    case XKB_COMPOSE_COMPOSED:
        return lies([&](char* p, size_t n) { return xkb_compose_state_get_utf8(folge_.get(), p, n); });
    default:
        return eigener; // a letter that takes no accent comes alone
    }
}

} // namespace Tervan::Win32
