/*
 * Leads a drag out of the program by the Xdnd protocol, driven by the display's events and one
 * timer. Beginne offers the data, grabs the pointer and asks where it is; from then on Verarbeite
 * keeps place, keys and buttons up to date, and Fuehre tells the window below. A target has one
 * unanswered question at most, and what changes meanwhile is asked after its answer. Letting go
 * leads to Lasse, LegeAb and, with the target's word, BeiSchluss. Ende reports the result and may
 * destroy the object, so nothing may touch a member after it.
 */
#include "plattform/win32/Ziehquelle.h"

#include "basis/dateien/Pfad.h"
#include "basis/text/Text.h"
#include "plattform/win32/Anzeige.h"
#include "plattform/win32/Uriliste.h"

#include <xkbcommon/xkbcommon-keysyms.h>

namespace Tervan::Win32 {

namespace {

// Both limits use frist_, one after the other, and whichever runs out ends the drag through
// BrichAb.
constexpr int64_t Bedenkzeit = 2000;   // for the answer to the last place
constexpr int64_t Ablagezeit = 10'000; // for a target to take what was dropped
constexpr uint16_t Tasten = XCB_BUTTON_MASK_1 | XCB_BUTTON_MASK_2 | XCB_BUTTON_MASK_3;

} // namespace

Ziehquelle::Ziehquelle(const Ziehsprache& sprache, xcb_window_t wurzel, Tastatur& tastatur, Auftrag auftrag)
    : sprache_(sprache), wurzel_(wurzel), tastatur_(tastatur), auftrag_(std::move(auftrag)),
      fenster_(xcb_generate_id(sprache.Verbindung)),
      angebot_(sprache.Verbindung, fenster_, sprache.XdndSelection) {
    // Only what is mapped can have the pointer.
    const uint32_t ohneVerwalter = 1;
    // One pixel at -1, -1 lies just outside the screen, and override-redirect keeps window
    // managers away from it.
    xcb_create_window(sprache_.Verbindung, 0, fenster_, wurzel_, -1, -1, 1, 1, 0, XCB_WINDOW_CLASS_INPUT_ONLY,
                      XCB_COPY_FROM_PARENT, XCB_CW_OVERRIDE_REDIRECT, &ohneVerwalter);
    xcb_map_window(sprache_.Verbindung, fenster_);
}

Ziehquelle::~Ziehquelle() {
    GibFrei();
    xcb_destroy_window(sprache_.Verbindung, fenster_);
    xcb_flush(sprache_.Verbindung);
}

void Ziehquelle::Beginne() {
    if (!Biete() || !Greife())
        return Ende(DROPEFFECT_NONE);
    // Asked only once the grab stands: a button that went up before it sends no event here, and
    // the drag would go on waiting for it.
    LiesZeiger();
    losgelassen_ = !(zustand_ & Tasten); // the user was faster
    Fuehre();
    if (losgelassen_)
        Lasse();
}

bool Ziehquelle::Biete() {
    const Ziehgut& gut = auftrag_.Gut;
    std::vector<Angebot::Form> formen;
    auto biete = [&](std::string daten, std::initializer_list<xcb_atom_t> namen) {
        const auto geteilt = std::make_shared<const std::string>(std::move(daten));
        for (xcb_atom_t name : namen)
            formen.push_back({name, geteilt});
    };
    if (std::string uris = Uriliste::Von(gut); !uris.empty())
        biete(std::move(uris), {sprache_.Uris});
    if (gut.Text)
        biete(NachUtf8(*gut.Text), {sprache_.Utf8, sprache_.PlainUtf8, sprache_.Plain});
    if (gut.Zielordner)
        BieteSpaeteres(formen);
    for (const Angebot::Form& form : formen)
        formen_.push_back(form.Name);

    std::vector<xcb_atom_t> wirkungen;
    for (uint32_t w : {DROPEFFECT_COPY, DROPEFFECT_MOVE, DROPEFFECT_LINK})
        if (auftrag_.Erlaubt & w)
            wirkungen.push_back(sprache_.Name(w));
    for (const auto& [name, liste] :
         {std::pair(sprache_.XdndTypeList, &formen_), {sprache_.XdndActionList, &wirkungen}})
        xcb_change_property(sprache_.Verbindung, XCB_PROP_MODE_REPLACE, fenster_, name, XCB_ATOM_ATOM, 32,
                            uint32_t(liste->size()), liste->data());
    return angebot_.Biete(std::move(formen), XCB_CURRENT_TIME);
}

/// Whoever takes it says first where the file is to be, and then asks whether it is there.
void Ziehquelle::BieteSpaeteres(std::vector<Angebot::Form>& formen) {
    constexpr std::string_view Name = "Tervan.UI.Ziehen"; // nobody gets to see it
    xcb_change_property(sprache_.Verbindung, XCB_PROP_MODE_REPLACE, fenster_, sprache_.XdndDirectSave0,
                        sprache_.Plain, 8, Name.size(), Name.data());
    // The form shares the string with zusage_, so what LiesZielordner writes there later is what
    // the target gets.
    formen.push_back({sprache_.XdndDirectSave0, zusage_});
}

void Ziehquelle::LiesZielordner() {
    Ziehgut ziel;
    if (const auto uri = LiesEigenschaft(sprache_.Verbindung, fenster_, sprache_.XdndDirectSave0))
        Uriliste::Lies(Inhalt(*uri), ziel);
    *zusage_ = ziel.Dateien.empty() ? "E" : "S";
    if (!ziel.Dateien.empty())
        auftrag_.Gut.Zielordner(Pfad::Ordner(ziel.Dateien.front()));
}

// Pointer and keyboard ------------------------------------------------------------------

bool Ziehquelle::Greife() {
    // Without owner events, everything the pointer does goes to fenster_, even over foreign
    // windows. Both grabs are sent before the first answer is awaited.
    const auto zeiger = xcb_grab_pointer(
        sprache_.Verbindung, false, fenster_, XCB_EVENT_MASK_BUTTON_RELEASE | XCB_EVENT_MASK_POINTER_MOTION,
        XCB_GRAB_MODE_ASYNC, XCB_GRAB_MODE_ASYNC, 0, auftrag_.Zeiger(DROPEFFECT_NONE), XCB_CURRENT_TIME);
    const auto tasten = xcb_grab_keyboard(sprache_.Verbindung, false, fenster_, XCB_CURRENT_TIME,
                                          XCB_GRAB_MODE_ASYNC, XCB_GRAB_MODE_ASYNC);
    xcb_discard_reply(sprache_.Verbindung, tasten.sequence); // without it, only Escape is missing
    const auto antwort = Besitze(xcb_grab_pointer_reply(sprache_.Verbindung, zeiger, nullptr));
    return antwort && antwort->status == XCB_GRAB_STATUS_SUCCESS;
}

void Ziehquelle::GibFrei() {
    xcb_ungrab_pointer(sprache_.Verbindung, XCB_CURRENT_TIME);
    xcb_ungrab_keyboard(sprache_.Verbindung, XCB_CURRENT_TIME);
    xcb_flush(sprache_.Verbindung);
}

void Ziehquelle::LiesZeiger() {
    const auto frage = xcb_query_pointer(sprache_.Verbindung, wurzel_);
    if (const auto antwort = Besitze(xcb_query_pointer_reply(sprache_.Verbindung, frage, nullptr))) {
        ort_ = {antwort->root_x, antwort->root_y};
        zustand_ = antwort->mask;
    }
}

bool Ziehquelle::Verarbeite(const xcb_generic_event_t& ereignis) {
    // Has to come before the Angebot, which answers with whatever the shared string holds at that
    // moment.
    if (ArtVon(ereignis) == XCB_SELECTION_REQUEST && auftrag_.Gut.Zielordner &&
        Als<xcb_selection_request_event_t>(ereignis).owner == fenster_ &&
        Als<xcb_selection_request_event_t>(ereignis).target == sprache_.XdndDirectSave0)
        LiesZielordner();
    if (angebot_.Verarbeite(ereignis))
        return true;
    switch (ArtVon(ereignis)) {
    case XCB_MOTION_NOTIFY:
    case XCB_BUTTON_RELEASE: {
        const auto& e = Als<xcb_button_release_event_t>(ereignis); // both are built alike
        if (e.event != fenster_)
            return false;
        ort_ = {e.root_x, e.root_y};
        zeit_ = e.time;
        zustand_ = e.state;
        // The event gives the state from before it, so the button that went up is still in there.
        // For button 3 the mask is shifted by 2 and taken out.
        if (ArtVon(ereignis) == XCB_BUTTON_RELEASE)
            zustand_ = uint16_t(zustand_ & ~(XCB_BUTTON_MASK_1 << (e.detail - 1)));
        if (losgelassen_)
            return true;
        losgelassen_ = !(zustand_ & Tasten);
        Fuehre();
        if (losgelassen_)
            Lasse();
        return true;
    }
    case XCB_KEY_PRESS:
    case XCB_KEY_RELEASE: {
        const auto& e = Als<xcb_key_press_event_t>(ereignis);
        if (e.event != fenster_)
            return false;
        zeit_ = e.time;
        if (ArtVon(ereignis) == XCB_KEY_PRESS && tastatur_.Zeichen(e.detail, e.state) == XKB_KEY_Escape) {
            BrichAb();
        } else if (!losgelassen_) { // it may be one that changes what a drop does
            // A key event, too, has the state from before it: on pressing Ctrl its bit is still
            // missing, so the display is asked.
            LiesZeiger();
            Fuehre();
        }
        return true;
    }
    case XCB_CLIENT_MESSAGE: {
        const auto& e = Als<xcb_client_message_event_t>(ereignis);
        if (e.window != fenster_ || e.format != 32)
            return false;
        // Without a target, a message with 0 as its window would match, hence the second test.
        if (e.data.data32[0] != ziel_.Fenster || !ziel_.Fenster)
            return true; // from a window that the drag has left
        if (e.type == sprache_.XdndStatus)
            BeiAntwort(e.data.data32);
        else if (e.type == sprache_.XdndFinished)
            BeiSchluss(e.data.data32);
        return true;
    }
    default:
        return false;
    }
}

// Targets -------------------------------------------------------------------------------

/// The window under the pointer that understands drags; it may stand in the frame of a window manager.
Ziehquelle::Ziel Ziehquelle::Finde() const {
    xcb_window_t fenster = wurzel_;
    // Each round goes one window down, to the child below the pointer, for example from the root
    // to the frame and then to the program's window. The first with a readable XdndAware decides,
    // even when its version is too old.
    for (int tiefe = 0; tiefe < 32; tiefe++) {
        const auto frage = xcb_translate_coordinates(sprache_.Verbindung, wurzel_, fenster, int16_t(ort_.x),
                                                     int16_t(ort_.y));
        const auto antwort = Besitze(xcb_translate_coordinates_reply(sprache_.Verbindung, frage, nullptr));
        if (!antwort || !antwort->child)
            return {};
        fenster = antwort->child;
        const auto eigenschaft = LiesEigenschaft(sprache_.Verbindung, fenster, sprache_.XdndAware);
        if (!eigenschaft || eigenschaft->format != 32 || Inhalt(*eigenschaft).size() < sizeof(uint32_t))
            continue;
        const uint32_t fassung = *static_cast<uint32_t*>(xcb_get_property_value(eigenschaft.get()));
        return fassung < Ziehsprache::AeltesteFassung
                   ? Ziel{}
                   : Ziel{fenster, std::min(fassung, Ziehsprache::Fassung)};
    }
    return {};
}

void Ziehquelle::Fuehre() {
    if (const Ziel ziel = Finde(); ziel != ziel_) {
        Verlasse();
        Betrete(ziel);
    }
    if (!ziel_.Fenster)
        return;
    // x goes into the upper half and y into the lower: 620, 420 becomes 0x026C01A4.
    const Frage frage{uint32_t(ort_.x) << 16 | uint32_t(ort_.y), sprache_.Name(Vorschlag())};
    // While an answer is due, only the fact that something changed is kept. If the pointer goes
    // from A over B to C, C is asked after the answer to A, and B never; back at A, nothing is
    // left to ask.
    neues_ = gefragt_ && frage != frage_;
    if (gefragt_ || frage == frage_)
        return; // the answer is on its way, or known
    frage_ = frage;
    gefragt_ = true;
    Sende(sprache_.XdndPosition, {0, frage.Ort, zeit_, frage.Vorschlag});
}

void Ziehquelle::Betrete(Ziel ziel) {
    ziel_ = ziel;
    if (!ziel.Fenster)
        return;
    const bool mehr = formen_.size() > 3;
    // Version 5 with four forms gives 0x05000001; the first three follow, and places without a
    // form stay 0.
    std::array<uint32_t, 4> daten{ziel.Fassung << 24 | mehr};
    std::copy_n(formen_.begin(), std::min<size_t>(formen_.size(), 3), daten.begin() + 1);
    Sende(sprache_.XdndEnter, daten);
}

void Ziehquelle::Verlasse() {
    if (ziel_.Fenster)
        Sende(sprache_.XdndLeave);
    ziel_ = {};
    // With an empty question here, Fuehre asks the next target even when the pointer hasn't moved.
    frage_ = {};
    gefragt_ = neues_ = false;
    ZeigeWirkung(DROPEFFECT_NONE);
}

void Ziehquelle::BeiAntwort(const uint32_t* daten) {
    constexpr uint32_t Nimmt = 1;
    if (abgelegt_ || !std::exchange(gefragt_, false))
        return;
    ZeigeWirkung(daten[1] & Nimmt ? sprache_.Wirkung(daten[4]) & auftrag_.Erlaubt : DROPEFFECT_NONE);
    // A newer place goes first even when the buttons are up, so a drop rests on the answer to the
    // last one.
    if (std::exchange(neues_, false))
        Fuehre();
    else if (losgelassen_)
        LegeAb();
}

void Ziehquelle::ZeigeWirkung(uint32_t wirkung) {
    if (std::exchange(wirkung_, wirkung) != wirkung && !losgelassen_)
        xcb_change_active_pointer_grab(sprache_.Verbindung, auftrag_.Zeiger(wirkung), XCB_CURRENT_TIME,
                                       XCB_EVENT_MASK_BUTTON_RELEASE | XCB_EVENT_MASK_POINTER_MOTION);
    xcb_flush(sprache_.Verbindung);
}

// As most programs here do it: without a key, what is dragged stays where it is.
uint32_t Ziehquelle::Vorschlag() const {
    const bool strg = zustand_ & XCB_MOD_MASK_CONTROL, shift = zustand_ & XCB_MOD_MASK_SHIFT;
    // Shift moves, Ctrl and Shift together link, anything else copies. If only a move is allowed,
    // it is proposed without a key, too.
    const uint32_t gewollt = shift ? strg ? DROPEFFECT_LINK : DROPEFFECT_MOVE : DROPEFFECT_COPY;
    return auftrag_.Erlaubt & gewollt ? gewollt : auftrag_.Erlaubt;
}

// The end ---------------------------------------------------------------------------------

void Ziehquelle::Lasse() {
    // The user gets the pointer back at once, even if the target still owes its answer. In that
    // case BeiAntwort goes on to the drop, or the time runs out.
    GibFrei();
    if (ziel_.Fenster && gefragt_)
        frist_.Stelle(Bedenkzeit);
    else
        LegeAb();
}

void Ziehquelle::LegeAb() {
    if (!wirkung_)
        return BrichAb();
    abgelegt_ = true;
    Sende(sprache_.XdndDrop, {0, zeit_});
    frist_.Stelle(Ablagezeit);
}

void Ziehquelle::BeiSchluss(const uint32_t* daten) {
    constexpr uint32_t Genommen = 1;
    if (!abgelegt_)
        return;
    if (ziel_.Fassung < 5) // older ones don't tell
        return Ende(wirkung_);
    Ende(daten[1] & Genommen ? sprache_.Wirkung(daten[2]) & auftrag_.Erlaubt : DROPEFFECT_NONE);
}

void Ziehquelle::BrichAb() {
    if (!abgelegt_)
        Verlasse();
    Ende(DROPEFFECT_NONE);
}

void Ziehquelle::Sende(xcb_atom_t was, std::array<uint32_t, 4> daten) const {
    sprache_.Sende(ziel_.Fenster, was, {fenster_, daten[0], daten[1], daten[2], daten[3]});
}

// Takes the callback out first: it may destroy this object, and the function has to outlive its
// own call.
void Ziehquelle::Ende(uint32_t wirkung) { std::exchange(auftrag_.Ende, nullptr)(wirkung); }

// The calls -------------------------------------------------------------------------------

void Anzeige::Ziehe(HWND hwnd, Ziehgut gut, uint32_t erlaubt, std::function<void(uint32_t)> ende) {
    if (ziehquelle_)
        ziehquelle_->BrichAb();
    if (eingaben_.Zeiger().pointerInfo.pointerType == PT_TOUCH) // fingers leave the pointer where it is
        return ende(DROPEFFECT_NONE);
    auto zeiger = [this](uint32_t wirkung) {
        // Indexed by a single effect: 0 none, 1 copy, 2 move, 4 link; 3 is no effect of its own
        // and gets the same shape as none.
        constexpr std::array<int, 5> Formen{IDC_NO, ZeigerKopieren, ZeigerVerschieben, IDC_NO,
                                            ZeigerVerknuepfen};
        return formen_->Des(Formen[wirkung])->Id;
    };
    auto fertig = [this, ende = std::move(ende)](uint32_t wirkung) {
        // With the member empty, ende can start another drag; the old one lives until this
        // returns.
        const std::unique_ptr<Ziehquelle> alte = std::move(ziehquelle_); // dies when everybody has heard
        const auto frage = xcb_query_pointer(verbindung_, schirm_->root);
        // Changes of Ctrl and Shift during the grab went to the drag's window, so the state kept
        // for the program's own windows is read anew.
        if (const auto antwort = Besitze(xcb_query_pointer_reply(verbindung_, frage, nullptr)))
            eingaben_.SetzeUmschalter(Tastatur::UmschalterAus(antwort->mask));
        ende(wirkung);
    };
    ziehquelle_ = std::make_unique<Ziehquelle>(
        *ziehsprache_, schirm_->root, *tastatur_,
        Ziehquelle::Auftrag{hwnd, std::move(gut), erlaubt, std::move(zeiger), std::move(fertig)});
    // Only once the member is set, because Beginne can end the drag at once, and the end takes the
    // object from there.
    ziehquelle_->Beginne();
}

bool RegisterDragDrop(HWND hwnd, IDropTarget& ziel) {
    Anzeige* anzeige = Anzeige::Hier();
    // Registers only windows that the display knows; the comma turns the call into true.
    return anzeige && anzeige->Finde(hwnd) && (anzeige->Ablageziel().Melde(hwnd, ziel), true);
}

void RevokeDragDrop(HWND hwnd) {
    if (Anzeige* anzeige = Anzeige::Hier())
        anzeige->Ablageziel().Vergiss(hwnd);
}

void DoDragDrop(HWND hwnd, Ziehgut gut, uint32_t erlaubt, std::function<void(uint32_t)> ende) {
    // Returns while the drag goes on; when it can't start, ende is called before that.
    if (Anzeige* anzeige = Anzeige::Hier())
        anzeige->Ziehe(hwnd, std::move(gut), erlaubt, std::move(ende));
}

} // namespace Tervan::Win32
