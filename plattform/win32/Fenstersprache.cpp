/*
 * Talks to the window manager by the ICCCM and EWMH conventions: it writes properties on a window,
 * sends client messages to the root, and reads back the properties that the manager sets.
 * StelleVor comes first for a window, as it creates the counter that resizing needs, and
 * SchreibeHinweise comes before showing it. Requests are only wishes; what came of them is learned
 * through LiesZustand. When a size is to change, Nimm notes the number the manager waits for in
 * the Fenster, and BeendeBild reports it once the picture is painted.
 */
#include "plattform/win32/Fenstersprache.h"

#include "basis/text/Text.h"

#include <algorithm>
#include <cstring>

#include <errno.h>
#include <unistd.h>
#include <xcb/sync.h>

namespace Tervan::Win32 {

namespace {

/// Whether a property lists all of these.
bool Enthaelt(const Antwort<xcb_get_property_reply_t>& liste, std::initializer_list<xcb_atom_t> atome) {
    // A property that is missing or not made of 32-bit values counts as a list without entries.
    if (!liste || liste->format != 32)
        return false;
    const auto* anfang = static_cast<xcb_atom_t*>(xcb_get_property_value(liste.get()));
    // The length comes in bytes: 12 bytes are 3 atoms.
    const auto* ende = anfang + xcb_get_property_value_length(liste.get()) / int(sizeof(xcb_atom_t));
    return std::ranges::all_of(atome, [&](xcb_atom_t atom) { return std::find(anfang, ende, atom) != ende; });
}

} // namespace

Fenstersprache::Fenstersprache(xcb_connection_t* verbindung, xcb_window_t wurzel)
    : verbindung_(verbindung), wurzel_(wurzel), zaehltBilder_(Kann(verbindung, xcb_sync_id)) {
    // Atoms are numbers that the server hands out, so they have to be asked for by name. A new one
    // needs both a field in atome_ and a pair here; without the pair the field stays 0.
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
                            {"_NET_REQUEST_FRAME_EXTENTS", &atome_._NET_REQUEST_FRAME_EXTENTS},
                            {"_NET_SUPPORTED", &atome_._NET_SUPPORTED}});
    // The extension wants to hear the client's version before its other requests. Nothing depends
    // on the answer, so it is discarded and not waited for.
    if (zaehltBilder_)
        xcb_discard_reply(verbindung_, xcb_sync_initialize(verbindung_, 3, 1).sequence);
}

// It announces itself with a window that names itself; after a crash only the announcement is left.
bool Fenstersprache::HatVerwalter() const {
    // Gives 0 unless the property holds exactly one window.
    auto lies = [&](xcb_window_t fenster) -> xcb_window_t {
        auto antwort = LiesEigenschaft(verbindung_, fenster, atome_._NET_SUPPORTING_WM_CHECK);
        if (!antwort || xcb_get_property_value_length(antwort.get()) != sizeof(xcb_window_t))
            return 0;
        return *static_cast<xcb_window_t*>(xcb_get_property_value(antwort.get()));
    };
    // If the root names window 70, then 70 must name 70 as well. When the root names none, the
    // second read is skipped.
    const xcb_window_t fenster = lies(wurzel_);
    return fenster && lies(fenster) == fenster;
}

// What the manager reads ----------------------------------------------------------------

void Fenstersprache::Schreibe(const Fenster& f, xcb_atom_t name, xcb_atom_t art, uint8_t bits, size_t anzahl,
                              const void* daten) const {
    // `anzahl` counts elements of `bits` bits, not bytes: 1 with 32 bits is four bytes. Whatever
    // the property held before is replaced.
    xcb_change_property(verbindung_, XCB_PROP_MODE_REPLACE, f.Id, name, art, bits, uint32_t(anzahl), daten);
}

/// The desktop ends programs by their number when they answer no more.
void Fenstersprache::StelleVor(Fenster& f, const Bitmap* symbol) const {
    // The sync request must stay last: without the extension only the first two entries are
    // written, and the manager isn't promised a counter that doesn't exist.
    const xcb_atom_t bitten[] = {atome_.WM_DELETE_WINDOW, atome_._NET_WM_PING, atome_._NET_WM_SYNC_REQUEST};
    if (zaehltBilder_) {
        // The counter starts at 0. Its id in Bildzaehler also tells Zerstoere later that there is
        // something to remove.
        f.Bildzaehler = xcb_generate_id(verbindung_);
        xcb_sync_create_counter(verbindung_, f.Bildzaehler, {});
        Schreibe(f, atome_._NET_WM_SYNC_REQUEST_COUNTER, XCB_ATOM_CARDINAL, 32, 1, &f.Bildzaehler);
    }
    Schreibe(f, atome_.WM_PROTOCOLS, XCB_ATOM_ATOM, 32, zaehltBilder_ ? 3 : 2, bitten);
    // By this name taskbars group the windows of a program: instance and class, each with its end.
    std::string name = program_invocation_short_name;
    // A program called abc yields the eight bytes abc, zero, abc, zero; size() counts both zeros,
    // which have to go along.
    name = name + '\0' + name + '\0';
    Schreibe(f, XCB_ATOM_WM_CLASS, XCB_ATOM_STRING, 8, name.size(), name.data());
    // One byte is held back and stays 0, because gethostname need not terminate a name that it
    // cuts short.
    char rechner[256]{};
    gethostname(rechner, sizeof rechner - 1);
    Schreibe(f, XCB_ATOM_WM_CLIENT_MACHINE, XCB_ATOM_STRING, 8, strlen(rechner), rechner);
    const auto nummer = uint32_t(getpid());
    // A process number means something only together with the machine it runs on, hence the
    // property before this one.
    Schreibe(f, atome_._NET_WM_PID, XCB_ATOM_CARDINAL, 32, 1, &nummer);
    if (!symbol)
        return;
    // Width and height lead, and the pixels follow row by row: an icon of 16 by 16 makes 2 + 256 =
    // 258 values.
    std::vector<uint32_t> bild{uint32_t(symbol->Breite), uint32_t(symbol->Hoehe)};
    bild.insert(bild.end(), symbol->Bits.begin(), symbol->Bits.end());
    Schreibe(f, atome_._NET_WM_ICON, XCB_ATOM_CARDINAL, 32, bild.size(), bild.data());
}

void Fenstersprache::SetzeTitel(const Fenster& f, const char16_t* titel) const {
    // A null title is written as an empty one.
    const std::string text = NachUtf8(titel ? titel : u"");
    // The older property is for managers that don't read the newer one.
    for (xcb_atom_t name : {atome_._NET_WM_NAME, xcb_atom_t(XCB_ATOM_WM_NAME)})
        Schreibe(f, name, atome_.UTF8_STRING, 8, text.size(), text.data());
}

void Fenstersprache::SetzeRahmen(const Fenster& f) const {
    // This flag says that only the third value, the decorations, counts; the zeros around it are
    // ignored. There, 1 asks for the full frame and 0 for none.
    constexpr uint32_t Rahmenangabe = 2;
    const uint32_t angaben[5] = {Rahmenangabe, 0, f.Gerahmt, 0, 0};
    Schreibe(f, atome_._MOTIF_WM_HINTS, atome_._MOTIF_WM_HINTS, 32, 5, angaben);
}

void Fenstersprache::SetzeBesitzer(const Fenster& f, const Fenster* besitzer) const {
    if (besitzer)
        Schreibe(f, XCB_ATOM_WM_TRANSIENT_FOR, XCB_ATOM_WINDOW, 32, 1, &besitzer->Id);
    else
        xcb_delete_property(verbindung_, f.Id, XCB_ATOM_WM_TRANSIENT_FOR);
}

// `zeit` has three cases. Without a value, 0 is written and the window opens without the keyboard;
// with 0 the property is removed, which leaves the decision to the manager; 5000 is written as it
// is.
void Fenstersprache::SchreibeHinweise(const Fenster& f, uintptr_t art,
                                      std::optional<xcb_timestamp_t> zeit) const {
    std::vector<xcb_atom_t> zustand;
    if (art == SIZE_MAXIMIZED)
        zustand = {atome_._NET_WM_STATE_MAXIMIZED_VERT, atome_._NET_WM_STATE_MAXIMIZED_HORZ};
    if (f.Vollbild)
        zustand.push_back(atome_._NET_WM_STATE_FULLSCREEN);
    if (f.ErweiterterStil & WS_EX_TOOLWINDOW)
        zustand.push_back(atome_._NET_WM_STATE_SKIP_TASKBAR);
    // Written even when empty, which clears what an earlier showing left behind. Once the window
    // is mapped the manager keeps this list, and changes have to go through BitteUmZustand.
    Schreibe(f, atome_._NET_WM_STATE, XCB_ATOM_ATOM, 32, zustand.size(), zustand.data());

    // Flags that tell which fields count. A placed window has 1 + 4 + 8 + 512 = 525; one that
    // nobody placed has 520, and the manager picks the spot.
    constexpr uint32_t Ort = 1 | 4, Groesse = 8, Schwerkraft = 512;
    constexpr size_t Schwerkraftfeld = 17;
    // With static gravity, places mean the client area, whatever the frame.
    uint32_t lage[18] = {(f.Platziert ? Ort : 0) | Groesse | Schwerkraft, uint32_t(f.Flaeche.left),
                         uint32_t(f.Flaeche.top), uint32_t(Breite(f.Flaeche)), uint32_t(Hoehe(f.Flaeche))};
    // The fields between size and gravity remain 0 and are ignored, as their flags aren't set.
    lage[Schwerkraftfeld] = XCB_GRAVITY_STATIC;
    Schreibe(f, XCB_ATOM_WM_NORMAL_HINTS, XCB_ATOM_WM_SIZE_HINTS, 32, 18, lage);

    // By this the manager knows whether the window shall get the keyboard: with 0 it doesn't.
    if (const uint32_t seit = zeit.value_or(0); seit || !zeit)
        Schreibe(f, atome_._NET_WM_USER_TIME, XCB_ATOM_CARDINAL, 32, 1, &seit);
    else
        xcb_delete_property(verbindung_, f.Id, atome_._NET_WM_USER_TIME);

    // The first two are flags that make the next two fields count: whether the window takes the
    // keyboard from the manager, and whether it starts as an icon or normally.
    constexpr uint32_t NimmtTasten = 1, Anfangszustand = 2, Normal = 1, Symbol = 3;
    const uint32_t hinweise[9] = {NimmtTasten | Anfangszustand, 1, art == SIZE_MINIMIZED ? Symbol : Normal};
    Schreibe(f, XCB_ATOM_WM_HINTS, XCB_ATOM_WM_HINTS, 32, 9, hinweise);
}

void Fenstersprache::BeendeBild(Fenster& f) const {
    // Taking the number out makes sure that it is reported once; with none pending nothing
    // happens. The counter is set in two halves, so 4294967303 goes out as 1 and 7.
    if (const auto nummer = std::exchange(f.Bildnummer, std::nullopt))
        xcb_sync_set_counter(verbindung_, f.Bildzaehler, {int32_t(*nummer >> 32), uint32_t(*nummer)});
}

// What it is asked for ------------------------------------------------------------------

template <typename T>
uint32_t Fenstersprache::SendeAnVerwalter(const T& ereignis) const {
    // An X event is 32 bytes long, and xcb reads that many whatever it is given. The unmap event
    // is shorter, so it needs the zeros behind it.
    char daten[32]{}; // that long they all are on their way
    std::memcpy(daten, &ereignis, sizeof ereignis);
    return xcb_send_event(verbindung_, false, wurzel_,
                          XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY, daten)
        .sequence;
}

uint32_t Fenstersprache::Bitte(const Fenster& f, xcb_atom_t was, const std::array<uint32_t, 5>& daten) const {
    // The message names the window it is about, yet goes to the root, where the manager listens.
    xcb_client_message_event_t bitte{
        .response_type = XCB_CLIENT_MESSAGE, .format = 32, .window = f.Id, .type = was};
    std::ranges::copy(daten, bitte.data.data32);
    return SendeAnVerwalter(bitte);
}

uint32_t Fenstersprache::BitteUmZustand(const Fenster& f, bool an, xcb_atom_t erster,
                                        xcb_atom_t zweiter) const {
    constexpr uint32_t Programm = 1;
    // `an` turns into the protocol's 1 for add or 0 for remove. Two states fit into one message,
    // so both directions of maximizing change together; 0 stands for no second one.
    return Bitte(f, atome_._NET_WM_STATE, {an, erster, zweiter, Programm});
}

uint32_t Fenstersprache::Aktiviere(const Fenster& f, xcb_timestamp_t zeit) const {
    constexpr uint32_t Programm = 1;
    // The time lets the manager turn down a request that is older than the user's latest action
    // elsewhere.
    return Bitte(f, atome_._NET_ACTIVE_WINDOW, {Programm, zeit});
}
uint32_t Fenstersprache::Verkleinere(const Fenster& f) const {
    constexpr uint32_t Symbol = 3;
    return Bitte(f, atome_.WM_CHANGE_STATE, {Symbol});
}
uint32_t Fenstersprache::Maximiere(const Fenster& f, bool an) const {
    return BitteUmZustand(f, an, atome_._NET_WM_STATE_MAXIMIZED_VERT, atome_._NET_WM_STATE_MAXIMIZED_HORZ);
}
uint32_t Fenstersprache::SetzeVollbild(const Fenster& f, bool an) const {
    return BitteUmZustand(f, an, atome_._NET_WM_STATE_FULLSCREEN);
}
uint32_t Fenstersprache::SetzeModal(const Fenster& f) const {
    return BitteUmZustand(f, true, atome_._NET_WM_STATE_MODAL);
}
bool Fenstersprache::ErfrageRahmen(const Fenster& f) const {
    // Asked only when the manager lists this request, since otherwise a caller would wait for an
    // answer that doesn't come. The answer is a change of the property that IstRahmen recognizes.
    const bool kann = Enthaelt(LiesEigenschaft(verbindung_, wurzel_, atome_._NET_SUPPORTED),
                               {atome_._NET_REQUEST_FRAME_EXTENTS});
    if (kann)
        Bitte(f, atome_._NET_REQUEST_FRAME_EXTENTS, {});
    return kann;
}

void Fenstersprache::Verberge(const Fenster& f) const {
    xcb_unmap_window(verbindung_, f.Id);
    // An iconic window is already unmapped, so the server reports nothing for the call above. This
    // event, made by hand, tells the manager regardless.
    SendeAnVerwalter(
        xcb_unmap_notify_event_t{.response_type = XCB_UNMAP_NOTIFY, .event = wurzel_, .window = f.Id});
}

void Fenstersprache::Zerstoere(const Fenster& f) const {
    xcb_destroy_window(verbindung_, f.Id);
    // The counter doesn't belong to the window and would otherwise last as long as the connection.
    if (f.Bildzaehler)
        xcb_sync_destroy_counter(verbindung_, f.Bildzaehler);
}

// What it says --------------------------------------------------------------------------

auto Fenstersprache::LiesZustand(const Fenster& f) const -> Zustand {
    constexpr uint32_t Symbol = 3;
    auto zustand = LiesEigenschaft(verbindung_, f.Id, atome_.WM_STATE);
    // Iconic goes before everything else. Whether the window is full then comes from the record,
    // not from the manager's list.
    if (zustand && xcb_get_property_value_length(zustand.get()) >= 4 &&
        *static_cast<uint32_t*>(xcb_get_property_value(zustand.get())) == Symbol)
        return {SIZE_MINIMIZED, f.Vollbild};
    const auto liste = LiesEigenschaft(verbindung_, f.Id, atome_._NET_WM_STATE);
    const bool gross =
        Enthaelt(liste, {atome_._NET_WM_STATE_MAXIMIZED_VERT, atome_._NET_WM_STATE_MAXIMIZED_HORZ});
    // Both directions must be listed: a window that is only as high as the screen counts as
    // restored.
    return {gross ? SIZE_MAXIMIZED : SIZE_RESTORED, Enthaelt(liste, {atome_._NET_WM_STATE_FULLSCREEN})};
}

bool Fenstersprache::IstZustand(xcb_atom_t eigenschaft) const {
    return eigenschaft == atome_._NET_WM_STATE || eigenschaft == atome_.WM_STATE;
}

RECT Fenstersprache::Platz(const Fenster& f, const RECT& monitor) const {
    RECT platz = monitor;
    auto zahlen = [&](xcb_window_t fenster, xcb_atom_t name) {
        const auto liste = LiesEigenschaft(verbindung_, fenster, name);
        // Four numbers take 16 bytes. A longer list, such as a work area for each desktop, is used
        // only for its first four.
        const bool ganz = liste && liste->format == 32 && Inhalt(*liste).size() >= 16;
        std::array<int32_t, 4> vier{};
        if (ganz)
            std::memcpy(vier.data(), Inhalt(*liste).data(), sizeof vier);
        return std::pair(ganz, vier);
    };
    // The work area comes as place and size. On a monitor of 1920 by 1080, an area of 0, 30, 1920,
    // 1050 leaves 0, 30 to 1920, 1080.
    if (const auto [da, frei] = zahlen(wurzel_, atome_._NET_WORKAREA); da)
        platz = {std::max(platz.left, frei[0]), std::max(platz.top, frei[1]),
                 std::min(platz.right, frei[0] + frei[2]), std::min(platz.bottom, frei[1] + frei[3])};
    // Zeros when the property is missing, so nothing is taken off. With 1, 1, 25, 1 the example
    // above shrinks to 1, 55 to 1919, 1079.
    const auto rahmen = zahlen(f.Id, atome_._NET_FRAME_EXTENTS).second; // left, right, top, bottom
    return {platz.left + rahmen[0], platz.top + rahmen[2], platz.right - rahmen[1], platz.bottom - rahmen[3]};
}

bool Fenstersprache::Nimm(Fenster& f, const xcb_client_message_event_t& e) const {
    if (e.type != atome_.WM_PROTOCOLS)
        return false;
    const uint32_t* daten = e.data.data32;
    if (daten[0] == atome_._NET_WM_PING) { // whether the program still answers
        // The answer is the same message with the root as its window; the data must stay
        // unchanged, as the manager matches it by them. The flush sends it off now, not with some
        // later request.
        xcb_client_message_event_t antwort = e;
        antwort.window = wurzel_;
        SendeAnVerwalter(antwort);
        xcb_flush(verbindung_);
    }
    // The lower half of the number comes first: 7 and 1 make 4294967303. BeendeBild answers with
    // it.
    if (daten[0] == atome_._NET_WM_SYNC_REQUEST) {
        // A new size follows. The manager draws its frame when the content is there, and only then goes on.
        f.Bildnummer = uint64_t(daten[3]) << 32 | daten[2];
        f.BildAngefordert = true;
    }
    return daten[0] == atome_.WM_DELETE_WINDOW;
}

} // namespace Tervan::Win32
