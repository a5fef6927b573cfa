/*
 * Exchanges text through the X11 selection CLIPBOARD, both as its owner and as its reader, with
 * one unseen window. Schreibe puts the text into angebot_; Lies takes it straight from there while
 * forms are on offer, and otherwise asks the foreign owner through an Abholung. Waiting happens in
 * Warte, which puts events that don't match into vorrat_ so that they aren't lost. A fetch that
 * runs out of time stays in unbeantwortete_, where Verarbeite goes on feeding it events and Lies
 * sees that the owner was mute.
 */
#include "plattform/win32/Zwischenablage.h"

#include "basis/text/Text.h"

namespace Tervan::Win32 {

namespace {

constexpr size_t Hoechstens = 64 * 1024 * 1024; // of a foreign text, in bytes
constexpr int64_t Geduld = 2000;                // for all that an exchange takes; the window stands still
constexpr int64_t Ungeduld = 50;                // with a program that has let one wait in vain

std::u16string VonLatin1(std::string_view text) {
    std::u16string aus;
    // Latin-1 is the first 256 code points of Unicode, so each byte becomes one unit. The step
    // through uint8_t matters where char is signed: 0xE4 would otherwise become 0xFFE4 instead of
    // 0x00E4.
    for (const char c : text)
        aus += char16_t(uint8_t(c));
    return aus;
}

} // namespace

Zwischenablage::Zwischenablage(xcb_connection_t* verbindung, const xcb_screen_t& schirm,
                               std::deque<Antwort<xcb_generic_event_t>>& vorrat)
    : verbindung_(verbindung), wurzel_(schirm.root), vorrat_(vorrat), fenster_(xcb_generate_id(verbindung)) {
    // Uhrzeit waits for a PropertyNotify of this window, and the server sends that only to clients
    // that have selected it.
    const uint32_t ereignisse = XCB_EVENT_MASK_PROPERTY_CHANGE;
    xcb_create_window(verbindung_, 0, fenster_, wurzel_, 0, 0, 1, 1, 0, XCB_WINDOW_CLASS_INPUT_ONLY,
                      XCB_COPY_FROM_PARENT, XCB_CW_EVENT_MASK, &ereignisse);
    LiesAtome(verbindung_, {{"CLIPBOARD", &atome_.CLIPBOARD},
                            {"UTF8_STRING", &atome_.UTF8_STRING},
                            {"TEXT", &atome_.TEXT},
                            {"text/plain;charset=utf-8", &atome_.PLAIN},
                            {"_TERVAN_TEXT", &atome_.PLATZ},
                            {"CLIPBOARD_MANAGER", &atome_.CLIPBOARD_MANAGER},
                            {"SAVE_TARGETS", &atome_.SAVE_TARGETS},
                            {"TIMESTAMP", &atome_.TIMESTAMP}});
    // Made only now, because it needs the CLIPBOARD atom that LiesAtome has just filled in.
    angebot_.emplace(verbindung_, fenster_, atome_.CLIPBOARD);
}

bool Zwischenablage::Schreibe(std::u16string_view text) {
    const auto daten = std::make_shared<const std::string>(NachUtf8(text));
    return angebot_->Biete(
        {{atome_.UTF8_STRING, daten}, {atome_.PLAIN, daten}, {atome_.TEXT, daten}, {XCB_ATOM_STRING, daten}},
        Uhrzeit());
}

// It tells it with every change of a property, also one that changes nothing.
xcb_timestamp_t Zwischenablage::Uhrzeit() {
    xcb_change_property(verbindung_, XCB_PROP_MODE_APPEND, fenster_, atome_.TIMESTAMP, XCB_ATOM_INTEGER, 32,
                        0, nullptr);
    const auto ereignis = Warte(JetztMs() + Geduld, [&](const xcb_generic_event_t& e) {
        return ArtVon(e) == XCB_PROPERTY_NOTIFY && Als<xcb_property_notify_event_t>(e).window == fenster_ &&
               Als<xcb_property_notify_event_t>(e).atom == atome_.TIMESTAMP;
    });
    // If the server stays silent for the 2 seconds, the offer is still made, with
    // XCB_CURRENT_TIME.
    return ereignis ? Als<xcb_property_notify_event_t>(*ereignis).time : XCB_CURRENT_TIME;
}

void Zwischenablage::Uebergib() {
    if (angebot_->Formen().empty() || !BesitzerDer(verbindung_, atome_.CLIPBOARD_MANAGER))
        return;
    xcb_convert_selection(verbindung_, fenster_, atome_.CLIPBOARD_MANAGER, atome_.SAVE_TARGETS, atome_.PLATZ,
                          XCB_CURRENT_TIME);
    // The manager fetches the text before it says that it is done.
    const int64_t ende = JetztMs() + Geduld;
    // Requests and property changes must reach Verarbeite during this very wait, since the manager
    // reads the text from this program; otherwise it would get nothing. The deadline is fixed
    // beforehand, so a stream of events can't prolong it.
    while (auto ereignis = Warte(ende, [](const xcb_generic_event_t& e) {
               return ArtVon(e) == XCB_SELECTION_NOTIFY || ArtVon(e) == XCB_SELECTION_REQUEST ||
                      ArtVon(e) == XCB_PROPERTY_NOTIFY;
           })) {
        if (ArtVon(*ereignis) == XCB_SELECTION_NOTIFY)
            return;
        Verarbeite(*ereignis);
    }
}

std::optional<std::u16string> Zwischenablage::Lies() {
    if (!angebot_->Formen().empty())
        return VonUtf8(*angebot_->Formen().front().Daten);
    // The display may be far away: it is waited for that answer only where it matters.
    const auto frage = xcb_get_selection_owner(verbindung_, atome_.CLIPBOARD);
    // Blocks until the server answers, and gives 0 when nobody owns the clipboard. The reply to
    // `frage` can be fetched once, so each path through Lies either calls this once or discards
    // the reply.
    const auto besitzer = [&] {
        const auto antwort = Besitze(xcb_get_selection_owner_reply(verbindung_, frage, nullptr));
        return antwort ? antwort->owner : 0;
    };
    // An earlier fetch is still open. If the same window still owns the clipboard, it gets only 50
    // ms; if another has taken over, the old fetch is dropped and the new owner gets the full 2000
    // ms.
    if (unbeantwortete_) {
        const xcb_window_t jetziger = besitzer();
        if (std::exchange(stummer_, jetziger) != jetziger)
            unbeantwortete_.reset();
        return LiesFremden(unbeantwortete_ ? Ungeduld : Geduld);
    }
    auto text = LiesFremden(Geduld);
    // The fetch has just failed, so its owner is remembered for the next call. After a success the
    // reply is discarded unread, which saves waiting for it.
    if (unbeantwortete_)
        stummer_ = besitzer();
    else
        xcb_discard_reply(verbindung_, frage.sequence);
    return text;
}

std::optional<std::u16string> Zwischenablage::LiesFremden(int64_t geduld) {
    // Both forms share one deadline, so the second attempt gets only what the first has left over.
    const int64_t ende = JetztMs() + geduld;
    if (const auto daten = Hole(atome_.UTF8_STRING, ende))
        return VonUtf8(*daten);
    const auto daten = Hole(XCB_ATOM_STRING, ende); // old programs know nothing else
    if (!daten && JetztMs() >= ende) {              // who has pasted hears that nothing comes
        xcb_bell(verbindung_, 0);
        xcb_flush(verbindung_);
    }
    return daten ? std::optional(VonLatin1(*daten)) : std::nullopt;
}

std::optional<std::string> Zwischenablage::Hole(xcb_atom_t form, int64_t ende) {
    auto abholung = std::make_unique<Abholung>(verbindung_, wurzel_, atome_.CLIPBOARD, form, XCB_CURRENT_TIME,
                                               Hoechstens);
    while (!abholung->IstFertig())
        if (!Warte(ende, [&](const xcb_generic_event_t& e) { return abholung->Verarbeite(e); })) {
            // The fetch lives on, so that a late answer still finds its taker in Verarbeite. If an
            // older one is already waiting, that one keeps its place and this one is dropped.
            if (!unbeantwortete_)
                unbeantwortete_ = std::move(abholung);
            return {};
        }
    return abholung->Daten();
}

// The open fetch sees an event first, and what it doesn't claim goes to the offer. Once it is
// finished it is released together with its data, since the paste that wanted them has long
// returned.
bool Zwischenablage::Verarbeite(const xcb_generic_event_t& ereignis) {
    if (!unbeantwortete_ || !unbeantwortete_->Verarbeite(ereignis))
        return angebot_->Verarbeite(ereignis);
    if (unbeantwortete_->IstFertig())
        unbeantwortete_.reset();
    return true;
}

template <typename F>
Antwort<xcb_generic_event_t> Zwischenablage::Warte(int64_t ende, F&& passt) {
    // Requests still in the output buffer have to leave first, or the wait would be for an answer
    // to a question never sent.
    xcb_flush(verbindung_);
    auto ereignis = Besitze<xcb_generic_event_t>(nullptr);
    WarteAufAnzeige(verbindung_, ende - JetztMs(), [&] {
        // Empties the queue before it waits again. Events that don't match keep their order in
        // vorrat_, and those behind the match stay with xcb.
        while ((ereignis = Besitze(xcb_poll_for_event(verbindung_)))) {
            if (passt(*ereignis))
                return true;
            vorrat_.push_back(std::move(ereignis));
        }
        return false;
    });
    return ereignis;
}

} // namespace Tervan::Win32
