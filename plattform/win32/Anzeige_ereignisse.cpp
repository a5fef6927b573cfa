// What the display reports, turned into messages: input is queued, everything else goes to the window at
// once.

#include "plattform/win32/Anzeige.h"
#include "plattform/win32/Mausknopf.h"

namespace Tervan::Win32 {

namespace {

constexpr uint8_t VonAnderen = 0x80; // marks events that a program sent, here the window manager

RECT Vereinige(const RECT& a, const RECT& b) {
    if (Breite(a) <= 0)
        return b;
    return {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right),
            std::max(a.bottom, b.bottom)};
}

} // namespace

Anzeige::Ereignis Anzeige::NimmEreignis() {
    if (!LiegtEreignisVor())
        return Besitze<xcb_generic_event_t>(nullptr);
    Ereignis erstes = std::move(vorrat_.front());
    vorrat_.pop_front();
    return erstes;
}

bool Anzeige::LiegtEreignisVor() {
    if (vorrat_.empty())
        if (auto ereignis = Besitze(xcb_poll_for_event(verbindung_)))
            vorrat_.push_back(std::move(ereignis));
    return !vorrat_.empty();
}

/// Of a movement only the last place counts.
bool Anzeige::IstUeberholt(const xcb_generic_event_t& e) {
    return e.response_type == XCB_MOTION_NOTIFY && LiegtEreignisVor() &&
           vorrat_.front()->response_type == XCB_MOTION_NOTIFY &&
           Als<xcb_motion_notify_event_t>(*vorrat_.front()).event == Als<xcb_motion_notify_event_t>(e).event;
}

void Anzeige::Verarbeite(const xcb_generic_event_t& e) {
    if (IstUeberholt(e))
        return;
    if (const uint8_t art = ArtVon(e); art >= XCB_KEY_PRESS && art <= XCB_BUTTON_RELEASE)
        MerkeBenutzer(Als<xcb_key_press_event_t>(e).time); // whatever it is for; these are all built alike
    if (tastatur_->Verarbeite(e) || zwischenablage_->Verarbeite(e) || ablageziel_->Verarbeite(e) ||
        (ziehquelle_ && ziehquelle_->Verarbeite(e)) || bildschirm_->Verarbeite(e))
        return;
    if (const uint32_t dpi = Einstellungen().Dpi; vorgaben_->Verarbeite(e))
        return BeiVorgaben(dpi);
    if (infobereich_)
        if (auto klick = infobereich_->Verarbeite(e))
            Stelle(*klick);
    switch (e.response_type & ~VonAnderen) {
    case XCB_KEY_PRESS:
        return schleuse_->Nimm(Als<xcb_key_press_event_t>(e), true);
    case XCB_KEY_RELEASE:
        return schleuse_->Nimm(Als<xcb_key_press_event_t>(e), false);
    case XCB_BUTTON_PRESS:
        return BeiKnopf(Als<xcb_button_press_event_t>(e), true);
    case XCB_BUTTON_RELEASE:
        return BeiKnopf(Als<xcb_button_press_event_t>(e), false);
    case XCB_MOTION_NOTIFY: {
        const auto& bewegung = Als<xcb_motion_notify_event_t>(e);
        return Bewege(bewegung.event, bewegung.event_x, bewegung.event_y, bewegung.state);
    }
    case XCB_ENTER_NOTIFY:
        return BeiBetreten(Als<xcb_enter_notify_event_t>(e));
    case XCB_LEAVE_NOTIFY:
        return BeiVerlassen(Als<xcb_leave_notify_event_t>(e));
    case XCB_KEYMAP_NOTIFY: // after the focus
        return tastatur_->Uebernimm(Als<xcb_keymap_notify_event_t>(e).keys);
    case XCB_FOCUS_IN:
        return BeiFokus(Als<xcb_focus_in_event_t>(e), true);
    case XCB_FOCUS_OUT:
        return BeiFokus(Als<xcb_focus_in_event_t>(e), false);
    case XCB_EXPOSE:
        return BeiSchaden(Als<xcb_expose_event_t>(e));
    case XCB_DESTROY_NOTIFY: // by another program
        if (HWND hwnd = AlsHwnd(Als<xcb_destroy_notify_event_t>(e).window); Finde(hwnd))
            Zerstoere(hwnd);
        return;
    case XCB_REPARENT_NOTIFY:
        if (Fenster* f = Finde(AlsHwnd(Als<xcb_reparent_notify_event_t>(e).window)))
            f->Eingerahmt = Als<xcb_reparent_notify_event_t>(e).parent != schirm_->root;
        return;
    case XCB_CONFIGURE_NOTIFY:
        return BeiLage(Als<xcb_configure_notify_event_t>(e), e.full_sequence);
    case XCB_PROPERTY_NOTIFY:
        return BeiEigenschaft(Als<xcb_property_notify_event_t>(e));
    case XCB_GE_GENERIC:
        return BeiGeraet(Als<xcb_ge_generic_event_t>(e));
    case XCB_CLIENT_MESSAGE:
        return BeiBitte(Als<xcb_client_message_event_t>(e));
    }
}

void Anzeige::Reihe(HWND hwnd, uint32_t message, uintptr_t wParam, intptr_t lParam, uint16_t zustand,
                    const POINTER_PEN_INFO& zeiger) {
    eingaben_.Reihe({{hwnd, message, wParam, lParam}, Tastatur::UmschalterAus(zustand), {}, zeiger});
}

// Keys ------------------------------------------------------------------------------

void Anzeige::VerteileTaste(const xcb_key_press_event_t& e, bool gedrueckt) {
    if (!komposition_->Nimm(e, gedrueckt))
        ReiheTaste(AlsHwnd(e.event), e.detail, e.state, gedrueckt);
}

void Anzeige::ReiheTaste(HWND hwnd, uint32_t code, uint16_t zustand, bool gedrueckt) {
    const auto taste = xcb_keycode_t(code);
    auto anschlag = gedrueckt ? tastatur_->Druecke(taste, zustand) : tastatur_->Lasse(taste, zustand);
    Fenster* f = Finde(hwnd);
    if (!f || f->Gesperrt || (!anschlag.Taste && anschlag.Text.empty()))
        return;
    eingaben_.Reihe(
        {{hwnd, uint32_t(gedrueckt ? WM_KEYDOWN : WM_KEYUP), anschlag.Taste, intptr_t(anschlag.Angaben)},
         anschlag.Umschalter,
         std::move(anschlag.Text)});
}

// Pointer ---------------------------------------------------------------------------

uintptr_t Anzeige::Maustasten(uint16_t zustand) const {
    return uintptr_t(tasten_) | (zustand & XCB_MOD_MASK_SHIFT ? MK_SHIFT : 0) |
           (zustand & XCB_MOD_MASK_CONTROL ? MK_CONTROL : 0);
}

// The display reports the first three buttons with every event, the X buttons never.
void Anzeige::GleicheTastenAb(uint16_t zustand) {
    tasten_ &= MK_XBUTTON1 | MK_XBUTTON2;
    tasten_ |= (zustand & XCB_BUTTON_MASK_1 ? MK_LBUTTON : 0) |
               (zustand & XCB_BUTTON_MASK_2 ? MK_MBUTTON : 0) |
               (zustand & XCB_BUTTON_MASK_3 ? MK_RBUTTON : 0);
}

void Anzeige::BeiKnopf(const xcb_button_press_event_t& e, bool gedrueckt) {
    HWND hwnd = AlsHwnd(e.event);
    Fenster* f = Finde(hwnd);
    if (!f)
        return;
    schleuse_->GibFrei();
    GleicheTastenAb(e.state);
    const Mausknopf* knopf = Mausknopf::Finde(e.detail);
    if (knopf)
        tasten_ = uint16_t(gedrueckt ? tasten_ | knopf->Taste : tasten_ & ~knopf->Taste);
    if (f->Gesperrt)
        return;
    if (gedrueckt && !f->Verwaltet && fokus_ != hwnd)
        Aktiviere(hwnd);

    if (knopf && geraete_->IstStift())
        return ReiheStift(*f, WM_POINTERUPDATE, {e.root_x, e.root_y}, e.state);
    if (knopf) {
        return Reihe(hwnd, knopf->Nachricht(gedrueckt), Maustasten(e.state) | uintptr_t(knopf->Nummer) << 16,
                     Packe(e.event_x, e.event_y), e.state);
    }
    enum { RadHoch = 4, RadRunter, RadLinks, RadRechts };
    if (!gedrueckt || geraete_->HatGerollt() || e.detail < RadHoch || e.detail > RadRechts)
        return;
    const int weg = e.detail == RadHoch || e.detail == RadRechts ? 120 : -120;
    Reihe(hwnd, e.detail <= RadRunter ? WM_MOUSEWHEEL : WM_MOUSEHWHEEL,
          Maustasten(e.state) | uintptr_t(uint16_t(weg)) << 16, Packe(e.root_x, e.root_y), e.state);
}

void Anzeige::Bewege(xcb_window_t id, int x, int y, uint16_t zustand) {
    HWND hwnd = AlsHwnd(id);
    Fenster* f = Finde(hwnd);
    if (!f)
        return;
    unterZeiger_ = hwnd;
    GleicheTastenAb(zustand);
    if (f->Gesperrt)
        return;
    if (geraete_->IstStift())
        return ReiheStift(*f, WM_POINTERUPDATE, {f->Flaeche.left + x, f->Flaeche.top + y}, zustand);
    Reihe(hwnd, WM_MOUSEMOVE, Maustasten(zustand), Packe(x, y), zustand);
}

void Anzeige::BeiBetreten(const xcb_enter_notify_event_t& e) {
    if (e.mode == XCB_NOTIFY_MODE_GRAB)
        return;
    if (Fenster* f = Finde(AlsHwnd(e.event)))
        f->Verlassen = false;
    geraete_->Betrete();
    Bewege(e.event, e.event_x, e.event_y, e.state);
}

void Anzeige::BeiVerlassen(const xcb_leave_notify_event_t& e) {
    if (e.mode != XCB_NOTIFY_MODE_GRAB)
        MeldeVerlassen(AlsHwnd(e.event), e.state);
    else
        BeiGriff(AlsHwnd(e.event));
}

/// The window manager takes keys or the pointer for a while. With Alt that was for him, as when he moves a
/// window: here it has been pressed with another key, which has no name.
void Anzeige::BeiGriff(HWND hwnd) {
    constexpr uint8_t Namenlos = 0xFF;
    if (const Fenster* f = Finde(hwnd); !f || f->Gesperrt || !(eingaben_.Kommende() & Tastatur::Alt))
        return;
    for (const uint32_t nachricht : {WM_KEYDOWN, WM_KEYUP})
        eingaben_.Reihe({{hwnd, nachricht, Namenlos, 0}, eingaben_.Kommende()});
}

// While a window has the capture, it keeps the pointer; the leave is reported afterwards. So it is with a pen
// that touches it.
void Anzeige::MeldeVerlassen(HWND hwnd, uint16_t zustand) {
    Fenster* f = Finde(hwnd);
    if (!f)
        return;
    if (geraete_->IstStift()) {
        const POINTER_INFO& stift = geraete_->Stift().pointerInfo;
        if (f->MeldetVerlassen && !stift.pointerFlags)
            ReiheStift(*f, WM_POINTERLEAVE, stift.ptPixelLocation, zustand);
    } else if (fang_ == hwnd) {
        f->Verlassen = true;
    } else if (std::exchange(f->MeldetVerlassen, false)) {
        Reihe(hwnd, WM_MOUSELEAVE, 0, 0, zustand);
    }
}

// Devices ---------------------------------------------------------------------------

void Anzeige::BeiGeraet(const xcb_ge_generic_event_t& e) {
    if (!geraete_->Kennt(e))
        return;
    switch (e.event_type) {
    case XCB_INPUT_DEVICE_CHANGED:
        return BeiGeraetewechsel(reinterpret_cast<const xcb_input_device_changed_event_t&>(e));
    case XCB_INPUT_BUTTON_PRESS:
    case XCB_INPUT_BUTTON_RELEASE:
    case XCB_INPUT_MOTION: {
        const auto& bewegung = reinterpret_cast<const xcb_input_motion_event_t&>(e);
        HWND hwnd = AlsHwnd(bewegung.event);
        const Fenster* f = Finde(hwnd);
        const auto zustand = uint16_t(bewegung.mods.effective);
        for (const auto& [nachricht, weg] : geraete_->Nimm(bewegung))
            if (f && !f->Gesperrt)
                Reihe(hwnd, nachricht, Maustasten(zustand) | uintptr_t(uint16_t(weg)) << 16,
                      Packe(bewegung.root_x >> 16, bewegung.root_y >> 16), zustand);
        return;
    }
    default:
        return BeiBeruehrung(reinterpret_cast<const xcb_input_touch_begin_event_t&>(e));
    }
}

void Anzeige::BeiGeraetewechsel(const xcb_input_device_changed_event_t& e) {
    auto neues = geraete_->LiesWechsel(e);
    if (!neues)
        return;
    if (neues->IstStift != geraete_->IstStift())
        MeldeVerlassen(unterZeiger_, 0);
    const bool erzaehlt = neues->Nummer != 0;
    geraete_->Wechsle(std::move(*neues));
    if (!erzaehlt)
        return;
    for (const auto& [_, f] : fenster_)
        geraete_->Wuensche(f->Id);
    Spuele();
}

void Anzeige::ReiheStift(Fenster& f, uint32_t message, POINT ort, uint16_t zustand) {
    message = geraete_->BewegeStift(ort, tasten_, message);
    f.MeldetVerlassen = message != WM_POINTERLEAVE;
    Reihe(AlsHwnd(f.Id), message, geraete_->Stift().pointerInfo.pointerId, Packe(ort.x, ort.y), zustand,
          geraete_->Stift());
}

void Anzeige::BeiBeruehrung(const xcb_input_touch_begin_event_t& e) {
    HWND hwnd = AlsHwnd(e.event);
    const Fenster* f = Finde(hwnd);
    if (!f)
        return;
    const auto [nachricht, finger] = geraete_->LiesBeruehrung(e);
    if (!nachricht || f->Gesperrt)
        return;
    MerkeBenutzer(e.time);
    const bool beginnt = nachricht == WM_POINTERDOWN;
    if (beginnt && !f->Verwaltet && fokus_ != hwnd)
        Aktiviere(hwnd);
    if (beginnt) // the display has moved the mouse there
        MeldeVerlassen(hwnd, uint16_t(e.mods.effective));
    const POINT ort = finger.ptPixelLocation;
    Reihe(hwnd, nachricht, finger.pointerId, Packe(ort.x, ort.y), uint16_t(e.mods.effective), {finger});
}

// Windows ---------------------------------------------------------------------------

// Grabs, the window manager's among them, take the keyboard for a moment without another window getting it.
void Anzeige::BeiFokus(const xcb_focus_in_event_t& e, bool erhalten) {
    if (e.mode == XCB_NOTIFY_MODE_GRAB)
        return BeiGriff(AlsHwnd(e.event));
    if (e.mode == XCB_NOTIFY_MODE_UNGRAB || e.detail == XCB_NOTIFY_DETAIL_POINTER)
        return;
    HWND hwnd = AlsHwnd(e.event);
    if (erhalten == (fokus_ == hwnd) || !Finde(hwnd))
        return;
    fokus_ = erhalten ? hwnd : nullptr;
    woanders_ = !erhalten;
    tastatur_->Vergiss();
    Sende(hwnd, erhalten ? WM_SETFOCUS : WM_KILLFOCUS);
    Tastenschleuse::Melde(hwnd, erhalten ? Begleiter::Fokussiert : Begleiter::Verlassen);
    if (const Fenster* f = Finde(hwnd); erhalten && f && f->Gesperrt)
        Aktiviere(DialogVor(hwnd));
}

HWND Anzeige::DialogVor(HWND hwnd) const {
    for (auto ort = fenster_.rbegin(); ort != fenster_.rend(); ++ort) { // the newest stands in front
        const auto& [dialog, d] = *ort;
        if (d->Besitzer != hwnd || !d->Sichtbar)
            continue;
        if (HWND vorderster = d->Gesperrt ? DialogVor(dialog) : dialog)
            return vorderster;
    }
    return nullptr;
}

void Anzeige::BeiSchaden(const xcb_expose_event_t& e) {
    if (Fenster* f = Finde(AlsHwnd(e.window)))
        f->Schaden = Vereinige(f->Schaden, {e.x, e.y, e.x + e.width, e.y + e.height});
}

void Anzeige::BeiVorgaben(uint32_t vorherigeDpi) {
    std::vector<HWND> alle; // as they are now: each may close others
    for (const auto& [hwnd, _] : fenster_)
        alle.push_back(hwnd);
    for (HWND hwnd : alle) {
        if (Einstellungen().Dpi != vorherigeDpi)
            WechsleAufloesung(hwnd, vorherigeDpi);
        Sende(hwnd, WM_SETTINGCHANGE);
    }
}

void Anzeige::BeiLage(const xcb_configure_notify_event_t& e, uint32_t folge) {
    HWND hwnd = AlsHwnd(e.window);
    Fenster* f = Finde(hwnd);
    // Older than the last change from here, which has its own report coming.
    if (!f || f->Aufgeschoben || int32_t(folge - f->LetzteAenderung) < 0)
        return;
    // Some managers take the frame off first, and report the old size once more.
    if (const auto vorher = std::exchange(f->Vorher, std::nullopt);
        vorher && e.width == Breite(*vorher) && e.height == Hoehe(*vorher) && KommtNeueLage(*f)) {
        f->Vorher = vorher;
        return;
    }
    POINT ort{e.x, e.y};
    if (f->Eingerahmt && !(e.response_type & VonAnderen)) { // then it counts from the frame's corner
        auto frage = xcb_translate_coordinates(verbindung_, f->Id, schirm_->root, 0, 0);
        auto antwort = Besitze(xcb_translate_coordinates_reply(verbindung_, frage, nullptr));
        ort = antwort ? POINT{antwort->dst_x, antwort->dst_y} : POINT{f->Flaeche.left, f->Flaeche.top};
    }
    bool neueGroesse = e.width != Breite(f->Flaeche) || e.height != Hoehe(f->Flaeche);
    // Some managers move first and size then.
    bool neueArt = f->ArtOffen && (neueGroesse || !KommtNeueLage(*f));
    f->ArtOffen = f->ArtOffen && !neueArt;
    uintptr_t art = f->Groessenart;
    if (f->Verwaltet && (neueGroesse || neueArt)) {
        const auto zustand = verwalter_->LiesZustand(*f);
        art = zustand.Art;
        neueArt |= FolgeVollbild(*f, zustand.Vollbild);
    }
    Uebernimm(hwnd, {ort.x, ort.y, ort.x + e.width, ort.y + e.height}, art, neueArt ? Immer : Unterschiede);
}

void Anzeige::BeiEigenschaft(const xcb_property_notify_event_t& e) {
    HWND hwnd = AlsHwnd(e.window);
    Fenster* f = Finde(hwnd);
    if (!f || !f->Verwaltet || !f->Sichtbar || !verwalter_->IstZustand(e.atom))
        return;
    const auto [art, vollbild] = verwalter_->LiesZustand(*f);
    const bool umgeschaltet = FolgeVollbild(*f, vollbild);
    bool groesseFolgt =
        (art != f->Groessenart || umgeschaltet) && art != SIZE_MINIMIZED && f->Groessenart != SIZE_MINIMIZED;
    f->ArtOffen = groesseFolgt && KommtNeueLage(*f);
    if (!f->ArtOffen)
        Uebernimm(hwnd, f->Flaeche, art, umgeschaltet ? Immer : Unterschiede);
}

// Managers maximize in two steps, state and size; for the window it shall be one.
bool Anzeige::KommtNeueLage(const Fenster& f, int64_t geduld) {
    return Kommt(
        [&](const xcb_generic_event_t& e) {
            return ArtVon(e) == XCB_CONFIGURE_NOTIFY && Als<xcb_configure_notify_event_t>(e).window == f.Id;
        },
        geduld);
}

bool Anzeige::Kommt(const std::function<bool(const xcb_generic_event_t&)>& passt, int64_t geduld) {
    return WarteAufAnzeige(verbindung_, geduld, [&] {
        while (auto ereignis = Besitze(xcb_poll_for_event(verbindung_)))
            vorrat_.push_back(std::move(ereignis));
        return std::ranges::any_of(vorrat_, [&](const Ereignis& e) { return passt(*e); });
    });
}

void Anzeige::BeiBitte(const xcb_client_message_event_t& e) {
    HWND hwnd = AlsHwnd(e.window);
    Fenster* f = Finde(hwnd);
    if (!f || !verwalter_->Nimm(*f, e))
        return;
    if (const xcb_timestamp_t zeit = e.data.data32[1]; zeit != XCB_CURRENT_TIME)
        MerkeBenutzer(zeit); // else a question that follows would be older than his click on the frame
    if (!f->Gesperrt)
        eingaben_.Reihe({{hwnd, WM_CLOSE, 0, 0}, eingaben_.Umschalter()});
}

} // namespace Tervan::Win32
