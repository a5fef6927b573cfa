// The display has one pointer for all mice and pens, and reports a pen as the mouse. What makes it a pen, it
// tells apart from that: that another device has taken the pointer over, and how hard it presses. Touchpads
// report whole notches as buttons, and on axes of their own how far they have really scrolled.

#include "plattform/win32/Anzeige.h"

#include "basis/zahlen/Arithmetik.h"

namespace Tervan::Win32 {

namespace {

double Zahl(const xcb_input_fp3232_t& wert) { return wert.integral + wert.frac / 4294967296.0; }

/// What an event says of an axis. Only those that have changed have a value in it.
std::optional<double> Achswert(const xcb_input_motion_event_t& e, uint16_t achse) {
    const uint32_t* maske = xcb_input_button_press_valuator_mask(&e);
    auto hat = [&](int i) { return i < e.valuators_len * 32 && maske[i / 32] >> i % 32 & 1; };
    if (!hat(achse))
        return {};
    int stelle = 0;
    for (int i = 0; i < achse; i++)
        stelle += hat(i);
    return Zahl(xcb_input_button_press_axisvalues(&e)[stelle]);
}

} // namespace

void Anzeige::BereiteGeraeteVor() {
    const auto* erweiterung = xcb_get_extension_data(verbindung_, &xcb_input_id);
    if (!erweiterung->present)
        return;
    const auto version = xcb_input_xi_query_version(verbindung_, 2, 2); // which brought touches
    const auto frage = xcb_input_xi_query_device(verbindung_, XCB_INPUT_DEVICE_ALL_MASTER);
    const auto antwort = Besitze(xcb_input_xi_query_version_reply(verbindung_, version, nullptr));
    const auto geraete = Besitze(xcb_input_xi_query_device_reply(verbindung_, frage, nullptr));
    if (!antwort || !geraete || (antwort->major_version == 2 && antwort->minor_version < 2))
        return;
    geraete_ = erweiterung->major_opcode;
    for (auto g = xcb_input_xi_query_device_infos_iterator(geraete.get()); g.rem;
         xcb_input_xi_device_info_next(&g))
        if (auto zeiger = Deute(xcb_input_xi_device_info_classes_iterator(g.data)))
            zeigergeraet_ = *zeiger;
}

void Anzeige::WuenscheGeraete(xcb_window_t fenster) {
    if (!geraete_)
        return;
    const struct {
        xcb_input_event_mask_t Kopf;
        uint32_t Arten;
    } wuensche[] = {{{XCB_INPUT_DEVICE_ALL_MASTER, 1},
                     XCB_INPUT_XI_EVENT_MASK_DEVICE_CHANGED | XCB_INPUT_XI_EVENT_MASK_TOUCH_BEGIN |
                         XCB_INPUT_XI_EVENT_MASK_TOUCH_UPDATE | XCB_INPUT_XI_EVENT_MASK_TOUCH_END},
                    {{zeigergeraet_.Nummer, 1},
                     XCB_INPUT_XI_EVENT_MASK_MOTION | XCB_INPUT_XI_EVENT_MASK_BUTTON_PRESS |
                         XCB_INPUT_XI_EVENT_MASK_BUTTON_RELEASE}};
    xcb_input_xi_select_events(verbindung_, fenster, zeigergeraet_.Nummer ? 2 : 1, &wuensche[0].Kopf);
}

/// The device that the pointer has its axes from; nothing for keyboards.
std::optional<Anzeige::Zeigergeraet> Anzeige::Deute(xcb_input_device_class_iterator_t teile) const {
    std::optional<Zeigergeraet> geraet;
    std::vector<Rollachse> rollachsen;
    uint16_t rollt = 0;
    for (; teile.rem; xcb_input_device_class_next(&teile)) {
        if (teile.data->type == XCB_INPUT_DEVICE_CLASS_TYPE_SCROLL) {
            const auto& achse = *reinterpret_cast<const xcb_input_scroll_class_t*>(teile.data);
            const bool hoch = achse.scroll_type == XCB_INPUT_SCROLL_TYPE_VERTICAL;
            rollt = achse.sourceid;
            if (const double raste = Zahl(achse.increment))
                rollachsen.push_back(
                    {hoch ? WM_MOUSEWHEEL : WM_MOUSEHWHEEL, achse.number, hoch ? -raste : raste});
        }
        if (teile.data->type != XCB_INPUT_DEVICE_CLASS_TYPE_VALUATOR)
            continue;
        if (!geraet)
            geraet.emplace();
        const auto& achse = *reinterpret_cast<const xcb_input_valuator_class_t*>(teile.data);
        if (achse.label == atome_.AbsPressure && Zahl(achse.min) < Zahl(achse.max))
            geraet = {true, achse.sourceid, achse.number, Zahl(achse.min), Zahl(achse.max)};
    }
    if (geraet && !geraet->IstStift && !rollachsen.empty()) {
        geraet->Nummer = rollt;
        geraet->Rollachsen = std::move(rollachsen);
    }
    return geraet;
}

void Anzeige::BeiGeraet(const xcb_generic_event_t& e) {
    const auto& kopf = Als<xcb_ge_generic_event_t>(e);
    if (kopf.extension != geraete_)
        return;
    switch (kopf.event_type) {
    case XCB_INPUT_DEVICE_CHANGED:
        if (auto neues =
                Deute(xcb_input_device_changed_classes_iterator(&Als<xcb_input_device_changed_event_t>(e))))
            Wechsle(*neues);
        return;
    case XCB_INPUT_BUTTON_PRESS:
    case XCB_INPUT_BUTTON_RELEASE:
    case XCB_INPUT_MOTION:
        if (Als<xcb_input_motion_event_t>(e).deviceid != zeigergeraet_.Nummer)
            return;
        return zeigergeraet_.IstStift ? MerkeDruck(Als<xcb_input_motion_event_t>(e))
                                      : Rolle(Als<xcb_input_motion_event_t>(e));
    default:
        return BeiBeruehrung(Als<xcb_input_touch_begin_event_t>(e));
    }
}

void Anzeige::Wechsle(const Zeigergeraet& neues) {
    if (neues.IstStift != zeigergeraet_.IstStift)
        MeldeVerlassen(unterZeiger_, 0);
    zeigergeraet_ = neues;
    eingabestift_.penMask = 0;
    gerollt_ = false;
    if (!neues.Nummer)
        return;
    for (const auto& [_, f] : fenster_)
        WuenscheGeraete(f->Id);
    Spuele();
}

/// Comes before the button that stands for a whole notch. What was scrolled over other windows counts there:
/// after the pointer has come, the first event only tells where the axis stands, and the button counts.
void Anzeige::Rolle(const xcb_input_motion_event_t& e) {
    const Fenster* f = Finde(AlsHwnd(e.event));
    for (Rollachse& achse : zeigergeraet_.Rollachsen) {
        const auto ort = Achswert(e, achse.Nummer);
        if (!ort)
            continue;
        gerollt_ = achse.Ort.has_value();
        constexpr double Raste = 120;
        const auto weg =
            int16_t(Begrenze((*ort - achse.Ort.value_or(*ort)) / achse.Raste * Raste, -32'000.0, 32'000.0));
        achse.Ort = gerollt_ ? *achse.Ort + weg * achse.Raste / Raste : *ort; // parts that are too small wait
        const auto zustand = uint16_t(e.mods.effective);
        if (weg && f && !f->Gesperrt)
            Reihe(AlsHwnd(e.event), achse.Nachricht, Maustasten(zustand) | uintptr_t(uint16_t(weg)) << 16,
                  Packe(e.root_x >> 16, e.root_y >> 16), zustand);
    }
}

// Pens ------------------------------------------------------------------------------

/// Comes right before the event of the pointer that it belongs to.
void Anzeige::MerkeDruck(const xcb_input_motion_event_t& e) {
    const auto druck = Achswert(e, zeigergeraet_.Druckachse);
    if (!druck)
        return;
    constexpr double Fest = 1024;
    const double anteil = (*druck - zeigergeraet_.Leicht) / (zeigergeraet_.Fest - zeigergeraet_.Leicht);
    eingabestift_.penMask = PEN_MASK_PRESSURE;
    eingabestift_.pressure = uint32_t(Begrenze(anteil, 0.0, 1.0) * Fest);
}

void Anzeige::ReiheStift(Fenster& f, uint32_t message, POINT ort, uint16_t zustand) {
    // The buttons as flags, and the one that has changed since the last message.
    const uint32_t knoepfe = (tasten_ & (MK_LBUTTON | MK_RBUTTON)) << 4 |
                             (tasten_ & (MK_MBUTTON | MK_XBUTTON1 | MK_XBUTTON2)) << 2;
    const bool kontakt = knoepfe & POINTER_FLAG_FIRSTBUTTON;
    POINTER_INFO& stift = eingabestift_.pointerInfo;
    const uint32_t anderer = knoepfe ^ (stift.pointerFlags & ~POINTER_FLAG_INCONTACT);
    const uint32_t nummer = uint32_t(std::countr_zero(anderer / POINTER_FLAG_FIRSTBUTTON));

    if (anderer & POINTER_FLAG_FIRSTBUTTON)
        message = kontakt ? WM_POINTERDOWN : WM_POINTERUP;
    stift.pointerFlags = knoepfe | (kontakt ? POINTER_FLAG_INCONTACT : 0);
    stift.ButtonChangeType = !anderer ? 0 : 2 * nummer + (knoepfe & anderer ? 1 : 2);
    stift.ptPixelLocation = ort;
    f.MeldetVerlassen = message != WM_POINTERLEAVE;
    Reihe(AlsHwnd(f.Id), message, stift.pointerId, Packe(ort.x, ort.y), zustand);
    eingaben_.back().Zeiger = eingabestift_;
}

bool GetPointerInfo(uint32_t id, POINTER_INFO& info) {
    Anzeige* anzeige = Anzeige::Hier();
    if (!anzeige || anzeige->Zeigerangaben().pointerInfo.pointerId != id)
        return false;
    info = anzeige->Zeigerangaben().pointerInfo;
    return true;
}

bool GetPointerPenInfo(uint32_t id, POINTER_PEN_INFO& info) {
    if (!GetPointerInfo(id, info.pointerInfo) || info.pointerInfo.pointerType != PT_PEN)
        return false;
    info = Anzeige::Hier()->Zeigerangaben();
    return true;
}

} // namespace Tervan::Win32
