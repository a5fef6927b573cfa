/*
 * Receives XDND drags from the X server and passes them on to the IDropTarget of the window below.
 * Enter notes the source and its forms, the first position starts fetching the data one kind after
 * the other, and Antworte lets the window decide once all are there or the deadline has passed. A
 * drop that comes earlier is remembered and carried out after that answer. The drag's state lives
 * in zug_, which is null between drags; calls into a window may change it, so Antworte and Lege
 * hold their own reference.
 */
#include "plattform/win32/Ablageziel.h"

#include "basis/text/Text.h"
#include "plattform/win32/Anzeige.h"
#include "plattform/win32/Uriliste.h"

namespace Tervan::Win32 {

namespace {

constexpr int64_t Geduld = 2000;                // for all the data of a drag
constexpr size_t Hoechstens = 16 * 1024 * 1024; // bytes of each kind

// Ends at the first zero byte, if there is one; without one the whole data is taken.
std::u16string Text(std::string_view daten) { return VonUtf8(daten.substr(0, daten.find('\0'))); }

} // namespace

Ablageziel::Ablageziel(const Ziehsprache& sprache, xcb_window_t wurzel, Eigenes eigenes)
    : sprache_(sprache), wurzel_(wurzel), eigenes_(std::move(eigenes)) {}

// Makes the window known to other programs as one that takes drops. Only a pointer to the target
// is kept, so it must live until Vergiss.
void Ablageziel::Melde(HWND hwnd, IDropTarget& ziel) {
    ziele_[hwnd] = &ziel;
    xcb_change_property(sprache_.Verbindung, XCB_PROP_MODE_REPLACE, AlsFenster(hwnd), sprache_.XdndAware,
                        XCB_ATOM_ATOM, 32, 1, &Ziehsprache::Fassung);
}

void Ablageziel::Vergiss(HWND hwnd) {
    // The target is removed before the drag is left, so Verlasse no longer finds it and doesn't
    // call DragLeave on it.
    if (!ziele_.erase(hwnd))
        return;
    xcb_delete_property(sprache_.Verbindung, AlsFenster(hwnd), sprache_.XdndAware);
    if (zug_ && zug_->Fenster == hwnd)
        Verlasse();
}

bool Ablageziel::Verarbeite(const xcb_generic_event_t& ereignis) {
    // The running fetch sees events first, as its answers go to a window of its own that isn't
    // among the targets.
    if (abholung_ && abholung_->Verarbeite(ereignis)) {
        if (abholung_->IstFertig())
            BeiDaten();
        return true;
    }
    // The event isn't claimed here: others may be interested in the end of the same window.
    if (ArtVon(ereignis) == XCB_DESTROY_NOTIFY && zug_ &&
        zug_->Quelle == Als<xcb_destroy_notify_event_t>(ereignis).window)
        Verlasse();
    if (ArtVon(ereignis) != XCB_CLIENT_MESSAGE)
        return false;
    const auto& e = Als<xcb_client_message_event_t>(ereignis);
    const uint32_t* daten = e.data.data32;
    if (e.format != 32 || !ziele_.contains(AlsHwnd(e.window)))
        return false;
    if (e.type == sprache_.XdndEnter)
        return BeiBeginn(e), true;
    // Messages of a drag that is already over, or from another source, no longer match and are
    // left alone.
    const bool davon = zug_ && zug_->Quelle == daten[0] && zug_->Fenster == AlsHwnd(e.window);
    if (davon && e.type == sprache_.XdndPosition)
        BeiOrt(daten);
    else if (davon && e.type == sprache_.XdndLeave)
        Verlasse();
    else if (davon && e.type == sprache_.XdndDrop)
        BeiAblage();
    return davon;
}

// What the source says --------------------------------------------------------------

void Ablageziel::BeiBeginn(const xcb_client_message_event_t& e) {
    // A new drag replaces one whose end was never reported.
    Verlasse();
    const uint32_t* daten = e.data.data32;
    // The top byte holds the protocol version of the source. Without a drag in zug_, its later
    // messages go unheeded.
    if (daten[1] >> 24 < Ziehsprache::AeltesteFassung)
        return;
    zug_ = std::make_shared<Zug>(Zug{AlsHwnd(e.window), daten[0]});
    // The program's own drags have their data at hand, so nothing is fetched for them.
    if (const Ziehgut* gut = eigenes_(zug_->Quelle)) {
        zug_->Gut = *gut;
        zug_->Gelesen = true;
        return;
    }
    Beobachte(sprache_.Verbindung, zug_->Quelle,
              XCB_EVENT_MASK_STRUCTURE_NOTIFY); // it may end without a word
    // Up to three forms stand in the message itself; unused places are 0 and are skipped when
    // choosing.
    zug_->Formen.assign(daten + 2, daten + 5);
    if (daten[1] & 1) // there are more than three
        if (const auto liste = LiesEigenschaft(sprache_.Verbindung, zug_->Quelle, sprache_.XdndTypeList)) {
            const auto* formen = static_cast<const xcb_atom_t*>(xcb_get_property_value(liste.get()));
            zug_->Formen.assign(formen, formen + Inhalt(*liste).size() / sizeof *formen);
        }
}

void Ablageziel::BeiOrt(const uint32_t* daten) {
    // Both coordinates share one word, x in the upper half: 0x00640032 is x 100, y 50.
    zug_->Ort = {int32_t(daten[2] >> 16), int32_t(daten[2] & 0xFFFF)};
    zug_->Zeit = daten[3];
    zug_->Vorschlag = sprache_.Wirkung(daten[4]);
    zug_->Gefragt = true;
    // Fetching waits for the first position because only that message brings the time which the
    // request for the data needs.
    if (std::exchange(zug_->Beginnt, false)) {
        zug_->Erlaubt = Erlaubte(zug_->Quelle, daten[4]);
        if (!zug_->Gelesen) {
            // When time runs out, the window is asked with whatever has arrived by then. Gefragt
            // is still set, so the source gets its answer as well.
            frist_ = std::make_unique<Frist>([this] {
                zug_->Gelesen = true;
                abholung_.reset();
                Antworte();
            });
            frist_->Stelle(Geduld);
            return HoleNaechstes();
        }
    }
    if (zug_->Gelesen)
        Antworte();
}

uint32_t Ablageziel::Erlaubte(xcb_window_t quelle, xcb_atom_t vorschlag) const {
    // The proposed action counts as allowed even if the source's list doesn't name it.
    uint32_t erlaubt = sprache_.Wirkung(vorschlag);
    if (const auto liste = LiesEigenschaft(sprache_.Verbindung, quelle, sprache_.XdndActionList)) {
        const auto* namen = static_cast<const xcb_atom_t*>(xcb_get_property_value(liste.get()));
        for (size_t i = 0; i < Inhalt(*liste).size() / sizeof *namen; i++)
            erlaubt |= sprache_.Wirkung(namen[i]);
    }
    return erlaubt ? erlaubt : DROPEFFECT_COPY; // nothing but what only some know: a copy harms nobody
}

void Ablageziel::BeiAblage() {
    // A drop before any position goes straight to Lege, which refuses it, as the window has never
    // heard of the drag. During the fetch the drop has to wait for Antworte.
    if (zug_->Gelesen || zug_->Beginnt)
        Lege();
    else
        zug_->Abgelegt = true;
}

// Data --------------------------------------------------------------------------------

void Ablageziel::HoleNaechstes() {
    // One row for each kind, the preferred form first; only the first one that the source offers
    // is fetched.
    const std::array<std::array<xcb_atom_t, 3>, 3> arten{{{sprache_.Utf8, sprache_.PlainUtf8, sprache_.Plain},
                                                          {sprache_.Uris, sprache_.Netscape},
                                                          {sprache_.Html}}};
    // Geholt keeps its place between calls. With plain text and HTML on offer, 0 fetches the text,
    // 1 is passed over, 2 fetches the HTML, and 3 ends the search.
    for (; zug_->Geholt < arten.size(); zug_->Geholt++)
        for (xcb_atom_t form : arten[zug_->Geholt])
            if (form && std::ranges::find(zug_->Formen, form) != zug_->Formen.end()) {
                abholung_ = std::make_unique<Abholung>(sprache_.Verbindung, wurzel_, sprache_.XdndSelection,
                                                       form, zug_->Zeit, Hoechstens);
                return;
            }
    frist_.reset();
    zug_->Gelesen = true;
    Antworte();
}

void Ablageziel::BeiDaten() {
    // Taken out of the member first, because HoleNaechstes may put the next fetch there.
    const std::unique_ptr<Abholung> abholung = std::move(abholung_);
    enum { Worte, Uris, Html };
    // Counts on even when nothing came; otherwise the same kind would be requested again and
    // again.
    const auto art = zug_->Geholt++;
    if (const std::optional<std::string>& daten = abholung->Daten()) {
        if (art == Worte)
            zug_->Gut.Text = Text(*daten);
        else if (art == Uris)
            Uriliste::Lies(*daten, zug_->Gut);
        else
            zug_->Gut.Html = Text(*daten);
    }
    HoleNaechstes();
}

// What the window says ------------------------------------------------------------------

/// Null when the window is gone.
IDropTarget* Ablageziel::Hoerer(const Zug& zug) const {
    const auto ziel = ziele_.find(zug.Fenster);
    return ziel == ziele_.end() ? nullptr : ziel->second;
}

/// By a dialog, which may have come while something was over the window.
bool Ablageziel::IstGesperrt(const Zug& zug) const {
    // A window that the display doesn't know counts as blocked.
    const Fenster* f = Anzeige::Hier()->Finde(zug.Fenster);
    return !f || f->Gesperrt;
}

/// What was over the window is no longer.
void Ablageziel::SageAb(Zug& zug) const {
    // Clearing Drin here makes sure that a DragEnter is followed by no more than one DragLeave.
    if (IDropTarget* hoerer = std::exchange(zug.Drin, false) ? Hoerer(zug) : nullptr)
        hoerer->DragLeave();
}

// The window may go while it answers, and the drag with it.
void Ablageziel::Antworte() {
    const std::shared_ptr<Zug> zug = zug_;
    uint32_t wirkung = DROPEFFECT_NONE;
    // A blocked window is told that the drag has left. Once it is free again, the next position
    // starts over with DragEnter.
    if (IstGesperrt(*zug))
        SageAb(*zug);
    else if (IDropTarget* hoerer = Hoerer(*zug))
        wirkung = std::exchange(zug->Drin, true)
                      ? hoerer->DragOver(Tasten(*zug), zug->Ort, zug->Erlaubt)
                      : hoerer->DragEnter(zug->Gut, Tasten(*zug), zug->Ort, zug->Erlaubt);
    zug->Wirkung = wirkung & zug->Erlaubt;
    constexpr uint32_t Nimmt = 1, WillJedenOrt = 2;
    // One status for each position received; without this the source would also get answers it
    // hasn't asked for.
    if (std::exchange(zug->Gefragt, false))
        sprache_.Sende(zug->Quelle, sprache_.XdndStatus,
                       {AlsFenster(zug->Fenster), WillJedenOrt | (zug->Wirkung ? Nimmt : 0), 0, 0,
                        sprache_.Name(zug->Wirkung)});
    // A drop that had to wait is carried out now, unless the window's answer has ended the drag.
    if (zug == zug_ && zug->Abgelegt)
        Lege();
}

void Ablageziel::Lege() {
    // Taken out before the window is called, so events handled during Drop find no drag to act on.
    const std::shared_ptr<Zug> zug = std::exchange(zug_, nullptr);
    uint32_t ergebnis = DROPEFFECT_NONE;
    // Only a window that has heard of the drag, last accepted it and isn't blocked gets the drop;
    // otherwise it is told that the drag has left.
    IDropTarget* hoerer = zug->Drin && zug->Wirkung && !IstGesperrt(*zug) ? Hoerer(*zug) : nullptr;
    if (hoerer)
        ergebnis = hoerer->Drop(Tasten(*zug), zug->Ort, zug->Erlaubt) & zug->Erlaubt;
    else
        SageAb(*zug);
    // For a move, the source is asked to delete its data by a request for the form DELETE.
    if (ergebnis == DROPEFFECT_MOVE)
        xcb_convert_selection(sprache_.Verbindung, AlsFenster(zug->Fenster), sprache_.XdndSelection,
                              sprache_.DELETE, sprache_.DELETE, zug->Zeit);
    // Sent after a refusal too, as the source waits for this message to end its drag.
    sprache_.Sende(zug->Quelle, sprache_.XdndFinished,
                   {AlsFenster(zug->Fenster), ergebnis != DROPEFFECT_NONE, sprache_.Name(ergebnis), 0, 0});
}

void Ablageziel::Verlasse() {
    // The deadline's callback uses zug_ without a check, so it has to go before zug_ becomes null.
    abholung_.reset();
    frist_.reset();
    if (const std::shared_ptr<Zug> zug = std::exchange(zug_, nullptr))
        SageAb(*zug);
}

/// Other programs read the keys in their own way: what they propose is said in the keys that mean it here.
uintptr_t Ablageziel::Tasten(const Zug& zug) const {
    if (!eigenes_(zug.Quelle))
        return zug.Vorschlag == DROPEFFECT_MOVE   ? 0
               : zug.Vorschlag == DROPEFFECT_LINK ? MK_CONTROL | MK_SHIFT
                                                  : MK_CONTROL;
    // The program's own drags go by the keys really held down; if the server doesn't answer, none
    // count as held.
    const auto frage = xcb_query_pointer(sprache_.Verbindung, wurzel_);
    const auto antwort = Besitze(xcb_query_pointer_reply(sprache_.Verbindung, frage, nullptr));
    const uint8_t gehalten = antwort ? Tastatur::UmschalterAus(antwort->mask) : uint8_t(0);
    return (gehalten & Tastatur::Shift ? MK_SHIFT : 0) | (gehalten & Tastatur::Control ? MK_CONTROL : 0) |
           (gehalten & Tastatur::Alt ? MK_ALT : 0);
}

} // namespace Tervan::Win32
