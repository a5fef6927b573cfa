/*
 * Turns XInput 2 events into what Windows programs know as wheel steps, pen data and numbered
 * touches. The constructor finds the device that moves the pointer, Wuensche selects the events
 * for a window, and LiesWechsel with Wechsle replaces the device when it changes. Nimm passes
 * motion on to Rolle or MerkeDruck, depending on whether the device is a pen. stift_ carries the
 * pen's state from one event to the next, and finger_ holds the touches that are down.
 */
#include "plattform/win32/Zeigergeraete.h"

#include "basis/zahlen/Arithmetik.h"
#include "plattform/win32/Anzeige.h"

#include <algorithm>
#include <bit>

namespace Tervan::Win32 {

namespace {

// Fixed point with 32 bits behind the point; the fraction always counts upwards. An integral part
// of -2 with half of the fraction's range is -1.5.
double Zahl(const xcb_input_fp3232_t& wert) { return wert.integral + wert.frac / 4294967296.0; }

/// What an event says of an axis. Only those that have changed have a value in it.
std::optional<double> Achswert(const xcb_input_motion_event_t& e, uint16_t achse) {
    // A motion event has the layout of a button press in XInput 2, so its accessors serve here as
    // well.
    const uint32_t* maske = xcb_input_button_press_valuator_mask(&e);
    // valuators_len counts words of 32 bits, so an axis beyond the mask counts as unchanged.
    auto hat = [&](int i) { return i < e.valuators_len * 32 && maske[i / 32] >> i % 32 & 1; };
    if (!hat(achse))
        return {};
    // The values are packed without gaps, so the place of one is the number of set bits before it.
    // With axes 0, 2 and 3 in the mask, axis 3 has its value at place 2.
    int stelle = 0;
    for (int i = 0; i < achse; i++)
        stelle += hat(i);
    return Zahl(xcb_input_button_press_axisvalues(&e)[stelle]);
}

uint32_t Beruehrungsnachricht(uint16_t art) {
    switch (art) {
    case XCB_INPUT_TOUCH_BEGIN:
        return WM_POINTERDOWN;
    case XCB_INPUT_TOUCH_UPDATE:
        return WM_POINTERUPDATE;
    case XCB_INPUT_TOUCH_END:
        return WM_POINTERUP;
    default:
        return 0;
    }
}

} // namespace

// nummer_ is set only when the extension is there and new enough. Until then it stays unset, and
// Wuensche selects nothing.
Zeigergeraete::Zeigergeraete(xcb_connection_t* verbindung) : verbindung_(verbindung) {
    LiesAtome(verbindung_, {{"Abs Pressure", &druck_}});
    const auto* erweiterung = xcb_get_extension_data(verbindung_, &xcb_input_id);
    if (!erweiterung->present)
        return;
    const auto version = xcb_input_xi_query_version(verbindung_, 2, 2); // which brought touches
    // Both questions go out before the first answer is awaited, which saves a round trip.
    const auto frage = xcb_input_xi_query_device(verbindung_, XCB_INPUT_DEVICE_ALL_MASTER);
    const auto antwort = Besitze(xcb_input_xi_query_version_reply(verbindung_, version, nullptr));
    const auto geraete = Besitze(xcb_input_xi_query_device_reply(verbindung_, frage, nullptr));
    if (!antwort || !geraete || (antwort->major_version == 2 && antwort->minor_version < 2))
        return;
    nummer_ = erweiterung->major_opcode;
    for (auto g = xcb_input_xi_query_device_infos_iterator(geraete.get()); g.rem;
         xcb_input_xi_device_info_next(&g))
        if (auto zeiger = Deute(xcb_input_xi_device_info_classes_iterator(g.data)))
            zeiger_ = *zeiger;
}

// Reads the device of the moment: after Wechsle, a window gets the new device's motion only when
// this is called for it again.
void Zeigergeraete::Wuensche(xcb_window_t fenster) const {
    if (!nummer_)
        return;
    // The server expects each head to be followed directly by its mask words. Every head announces
    // one word, which is Arten.
    const struct {
        xcb_input_event_mask_t Kopf;
        uint32_t Arten;
    } wuensche[] = {{{XCB_INPUT_DEVICE_ALL_MASTER, 1},
                     XCB_INPUT_XI_EVENT_MASK_DEVICE_CHANGED | XCB_INPUT_XI_EVENT_MASK_TOUCH_BEGIN |
                         XCB_INPUT_XI_EVENT_MASK_TOUCH_UPDATE | XCB_INPUT_XI_EVENT_MASK_TOUCH_END},
                    {{zeiger_.Nummer, 1},
                     XCB_INPUT_XI_EVENT_MASK_MOTION | XCB_INPUT_XI_EVENT_MASK_BUTTON_PRESS |
                         XCB_INPUT_XI_EVENT_MASK_BUTTON_RELEASE}};
    // The second entry counts only with a known device, since device number 0 would stand for all
    // devices.
    xcb_input_xi_select_events(verbindung_, fenster, zeiger_.Nummer ? 2 : 1, &wuensche[0].Kopf);
}

/// The device that the pointer has its axes from.
auto Zeigergeraete::Deute(xcb_input_device_class_iterator_t teile) const -> std::optional<Geraet> {
    // Stays empty for a device without axes, such as a keyboard. Scroll axes are gathered apart,
    // because only the end of the list shows whether a pressure axis makes it a pen.
    std::optional<Geraet> geraet;
    std::vector<Geraet::Rollachse> rollachsen;
    uint16_t rollt = 0;
    for (; teile.rem; xcb_input_device_class_next(&teile)) {
        if (teile.data->type == XCB_INPUT_DEVICE_CLASS_TYPE_SCROLL) {
            const auto& achse = *reinterpret_cast<const xcb_input_scroll_class_t*>(teile.data);
            const bool hoch = achse.scroll_type == XCB_INPUT_SCROLL_TYPE_VERTICAL;
            rollt = achse.sourceid;
            // An axis without an increment is left out, as Rolle divides by it. Vertical axes grow
            // downwards while WM_MOUSEWHEEL counts upwards, hence the changed sign.
            if (const double raste = Zahl(achse.increment))
                rollachsen.push_back(
                    {hoch ? WM_MOUSEWHEEL : WM_MOUSEHWHEEL, achse.number, hoch ? -raste : raste});
        }
        if (teile.data->type != XCB_INPUT_DEVICE_CLASS_TYPE_VALUATOR)
            continue;
        if (!geraet)
            geraet.emplace();
        const auto& achse = *reinterpret_cast<const xcb_input_valuator_class_t*>(teile.data);
        // The range must not be empty, since MerkeDruck divides by it.
        if (achse.label == druck_ && Zahl(achse.min) < Zahl(achse.max))
            geraet = {true, achse.sourceid, achse.number, Zahl(achse.min), Zahl(achse.max)};
    }
    if (geraet && !geraet->IstStift && !rollachsen.empty()) {
        // The number of the source behind the master device: Wuensche selects its events, and Nimm
        // compares with it.
        geraet->Nummer = rollt;
        geraet->Rollachsen = std::move(rollachsen);
    }
    return geraet;
}

auto Zeigergeraete::LiesWechsel(const xcb_input_device_changed_event_t& e) const -> std::optional<Geraet> {
    return Deute(xcb_input_device_changed_classes_iterator(&e));
}

// Pressure and scrolling of the old device say nothing about the new one.
void Zeigergeraete::Wechsle(Geraet neues) {
    zeiger_ = std::move(neues);
    stift_.penMask = 0;
    gerollt_ = false;
}

// Forgets where the axes stood, so that the next event only sets the starting point and scrolling
// done elsewhere isn't counted here.
void Zeigergeraete::Betrete() {
    for (Geraet::Rollachse& achse : zeiger_.Rollachsen)
        achse.Ort.reset();
}

auto Zeigergeraete::Nimm(const xcb_input_motion_event_t& e) -> std::vector<Rollweg> {
    if (e.deviceid != zeiger_.Nummer)
        return {};
    if (!zeiger_.IstStift)
        return Rolle(e);
    MerkeDruck(e);
    return {};
}

/// Comes before the button that stands for a whole notch. What was scrolled over other windows counts there:
/// after the pointer has come, the first event only tells where the axis stands, and the button counts.
auto Zeigergeraete::Rolle(const xcb_input_motion_event_t& e) -> std::vector<Rollweg> {
    std::vector<Rollweg> wege;
    for (Geraet::Rollachse& achse : zeiger_.Rollachsen) {
        const auto ort = Achswert(e, achse.Nummer);
        if (!ort)
            continue;
        gerollt_ = achse.Ort.has_value();
        constexpr double Raste = 120;
        // One notch is 120. With a Raste of 15, a move by 5 gives 40; without a known place the
        // difference is 0. The limits keep the result within int16_t.
        const auto weg =
            int16_t(Begrenze((*ort - achse.Ort.value_or(*ort)) / achse.Raste * Raste, -32'000.0, 32'000.0));
        // The place moves only by what was reported. With a Raste of 15, a move by 0.1 is 0.8 and
        // reports nothing; after another 0.1 it is 1.6, which reports 1 and leaves the rest for
        // later.
        achse.Ort = gerollt_ ? *achse.Ort + weg * achse.Raste / Raste : *ort; // parts that are too small wait
        if (weg)
            wege.push_back({achse.Nachricht, weg});
    }
    return wege;
}

// Pens ------------------------------------------------------------------------------

void Zeigergeraete::MerkeDruck(const xcb_input_motion_event_t& e) {
    // An event without this axis leaves the last pressure in force.
    const auto druck = Achswert(e, zeiger_.Druckachse);
    if (!druck)
        return;
    constexpr double Fest = 1024;
    // Scales to 0 to 1024: a quarter of the device's range gives 256. Values outside the range are
    // clamped.
    const double anteil = (*druck - zeiger_.Leicht) / (zeiger_.Fest - zeiger_.Leicht);
    stift_.penMask = PEN_MASK_PRESSURE;
    stift_.pressure = uint32_t(Begrenze(anteil, 0.0, 1.0) * Fest);
}

// Returns the message to send: down or up when the first button has changed, otherwise sonst. The
// old flags are needed to find the change, so anderer is computed before they are overwritten.
uint32_t Zeigergeraete::BewegeStift(POINT ort, uint16_t tasten, uint32_t sonst) {
    // The buttons as flags, and the one that has changed since the last message.
    const uint32_t knoepfe =
        (tasten & (MK_LBUTTON | MK_RBUTTON)) << 4 | (tasten & (MK_MBUTTON | MK_XBUTTON1 | MK_XBUTTON2)) << 2;
    const bool kontakt = knoepfe & POINTER_FLAG_FIRSTBUTTON;
    POINTER_INFO& stift = stift_.pointerInfo;
    const uint32_t anderer = knoepfe ^ (stift.pointerFlags & ~POINTER_FLAG_INCONTACT);
    // The lowest changed button, counted from 0. Without a change this gives 32, which the next
    // use leaves aside.
    const uint32_t nummer = uint32_t(std::countr_zero(anderer / POINTER_FLAG_FIRSTBUTTON));

    stift.pointerFlags = knoepfe | (kontakt ? POINTER_FLAG_INCONTACT : 0);
    // Each button has two values, down before up: pressing the second one gives 2 * 1 + 1 = 3,
    // releasing it 4.
    stift.ButtonChangeType = !anderer ? 0 : 2 * nummer + (knoepfe & anderer ? 1 : 2);
    stift.ptPixelLocation = ort;
    return !(anderer & POINTER_FLAG_FIRSTBUTTON) ? sonst : kontakt ? WM_POINTERDOWN : WM_POINTERUP;
}

// Fingers ---------------------------------------------------------------------------

namespace {
constexpr uint32_t ErsteNummer = 3; // behind the mouse and the pen
}

/// The number of a finger in messages, which is used again after it; 0 for one that isn't on the screen.
uint32_t Zeigergeraete::Fingernummer(uint32_t finger, bool neu) {
    // A new finger takes the first free slot, so numbers stay small and don't shift while others
    // are down. If the middle one of three slots is free, the new finger gets number 4.
    auto platz = std::find(finger_.begin(), finger_.end(), finger);
    if (neu && platz == finger_.end()) {
        platz = std::find(finger_.begin(), finger_.end(), std::nullopt);
        if (platz == finger_.end())
            platz = finger_.emplace(platz);
        *platz = finger;
    }
    return platz == finger_.end() ? 0 : ErsteNummer + uint32_t(platz - finger_.begin());
}

// Gives an empty result for other kinds of event and for a finger whose beginning wasn't seen.
auto Zeigergeraete::LiesBeruehrung(const xcb_input_touch_begin_event_t& e) -> Beruehrung {
    const uint32_t nachricht = Beruehrungsnachricht(e.event_type);
    const bool endet = nachricht == WM_POINTERUP;
    const uint32_t nummer = nachricht ? Fingernummer(e.detail, nachricht == WM_POINTERDOWN) : 0;
    if (!nummer)
        return {};
    // The slot is freed only after the number has been read, so the last message still carries it
    // and the next finger can have it.
    if (endet)
        finger_[nummer - ErsteNummer].reset();
    const uint32_t kontakt = endet ? 0 : POINTER_FLAG_INCONTACT | POINTER_FLAG_FIRSTBUTTON;
    return {nachricht, {PT_TOUCH, nummer, kontakt, {e.root_x >> 16, e.root_y >> 16}}}; // in parts of a pixel
}

// The calls -------------------------------------------------------------------------

bool GetPointerInfo(uint32_t id, POINTER_INFO& info) {
    Anzeige* anzeige = Anzeige::Hier();
    if (!anzeige || anzeige->Eingaben().Zeiger().pointerInfo.pointerId != id)
        return false;
    info = anzeige->Eingaben().Zeiger().pointerInfo;
    return true;
}

bool GetPointerPenInfo(uint32_t id, POINTER_PEN_INFO& info) {
    if (!GetPointerInfo(id, info.pointerInfo) || info.pointerInfo.pointerType != PT_PEN)
        return false;
    // Hier can't be null here, since GetPointerInfo has just succeeded with it.
    info = Anzeige::Hier()->Eingaben().Zeiger();
    return true;
}

} // namespace Tervan::Win32
