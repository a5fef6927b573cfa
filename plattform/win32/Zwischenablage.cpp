#include "plattform/win32/Zwischenablage.h"

#include "basis/Text.h"

#include <algorithm>

namespace Tervan::Win32 {

namespace {

constexpr size_t Stueck = 256 * 1024;           // what goes in one message
constexpr size_t Hoechstens = 64 * 1024 * 1024; // of a foreign text, in bytes
constexpr int64_t Geduld = 1000;

} // namespace

Zwischenablage::Zwischenablage(xcb_connection_t* verbindung, const xcb_screen_t& schirm,
                               std::deque<Antwort<xcb_generic_event_t>>& vorrat)
    : verbindung_(verbindung), vorrat_(vorrat), fenster_(xcb_generate_id(verbindung)) {
    const uint32_t ereignisse = XCB_EVENT_MASK_PROPERTY_CHANGE;
    xcb_create_window(verbindung_, 0, fenster_, schirm.root, 0, 0, 1, 1, 0, XCB_WINDOW_CLASS_INPUT_ONLY,
                      XCB_COPY_FROM_PARENT, XCB_CW_EVENT_MASK, &ereignisse);
    LiesAtome(verbindung_, {{"CLIPBOARD", &atome_.CLIPBOARD},
                            {"UTF8_STRING", &atome_.UTF8_STRING},
                            {"TEXT", &atome_.TEXT},
                            {"text/plain;charset=utf-8", &atome_.PLAIN},
                            {"TARGETS", &atome_.TARGETS},
                            {"INCR", &atome_.INCR},
                            {"_TERVAN_TEXT", &atome_.PLATZ},
                            {"CLIPBOARD_MANAGER", &atome_.CLIPBOARD_MANAGER},
                            {"SAVE_TARGETS", &atome_.SAVE_TARGETS}});
}

// Giving ------------------------------------------------------------------------------

bool Zwischenablage::Schreibe(std::u16string_view text) {
    xcb_set_selection_owner(verbindung_, fenster_, atome_.CLIPBOARD, XCB_CURRENT_TIME);
    if (BesitzerDer(verbindung_, atome_.CLIPBOARD) != fenster_)
        return false;
    text_ = std::make_shared<const std::string>(NachUtf8(text));
    return true;
}

bool Zwischenablage::Verarbeite(const xcb_generic_event_t& ereignis) {
    switch (ArtVon(ereignis)) {
    case XCB_SELECTION_REQUEST:
        BeiFrage(Als<xcb_selection_request_event_t>(ereignis));
        return true;
    case XCB_SELECTION_CLEAR:
        text_ = nullptr;
        return true;
    case XCB_PROPERTY_NOTIFY:
        return Liefere(Als<xcb_property_notify_event_t>(ereignis));
    default:
        return false;
    }
}

void Zwischenablage::BeiFrage(const xcb_selection_request_event_t& frage) {
    const xcb_atom_t platz = frage.property ? frage.property : frage.target; // old programs name none
    const bool hat = text_ && frage.selection == atome_.CLIPBOARD && Antworte(frage, platz);
    xcb_selection_notify_event_t antwort{.response_type = XCB_SELECTION_NOTIFY,
                                         .time = frage.time,
                                         .requestor = frage.requestor,
                                         .selection = frage.selection,
                                         .target = frage.target,
                                         .property = hat ? platz : xcb_atom_t(XCB_ATOM_NONE)};
    xcb_send_event(verbindung_, false, frage.requestor, 0, reinterpret_cast<const char*>(&antwort));
    xcb_flush(verbindung_);
}

bool Zwischenablage::Antworte(const xcb_selection_request_event_t& frage, xcb_atom_t platz) {
    const std::array formen{atome_.UTF8_STRING, atome_.PLAIN, atome_.TEXT};
    if (frage.target == atome_.TARGETS) {
        const std::array alle{atome_.TARGETS, formen[0], formen[1], formen[2]};
        xcb_change_property(verbindung_, XCB_PROP_MODE_REPLACE, frage.requestor, platz, XCB_ATOM_ATOM, 32,
                            uint32_t(alle.size()), alle.data());
        return true;
    }
    if (std::ranges::find(formen, frage.target) == formen.end())
        return false;
    const xcb_atom_t form = frage.target == atome_.TEXT ? atome_.UTF8_STRING : frage.target;
    if (text_->size() <= Stueck) {
        xcb_change_property(verbindung_, XCB_PROP_MODE_REPLACE, frage.requestor, platz, form, 8,
                            uint32_t(text_->size()), text_->data());
        return true;
    }
    const uint32_t ereignisse = XCB_EVENT_MASK_PROPERTY_CHANGE; // tell when a piece has been taken
    xcb_change_window_attributes(verbindung_, frage.requestor, XCB_CW_EVENT_MASK, &ereignisse);
    const auto groesse = uint32_t(text_->size());
    xcb_change_property(verbindung_, XCB_PROP_MODE_REPLACE, frage.requestor, platz, atome_.INCR, 32, 1,
                        &groesse);
    lieferungen_.push_back({frage.requestor, platz, form, text_});
    return true;
}

bool Zwischenablage::Liefere(const xcb_property_notify_event_t& e) {
    auto l = std::ranges::find_if(lieferungen_, [&](const Lieferung& lieferung) {
        return lieferung.Empfaenger == e.window && lieferung.Platz == e.atom;
    });
    if (l == lieferungen_.end())
        return false;
    if (e.state != XCB_PROPERTY_DELETE)
        return true;
    const size_t laenge = std::min(Stueck, l->Text->size() - l->Ort);
    xcb_change_property(verbindung_, XCB_PROP_MODE_REPLACE, l->Empfaenger, l->Platz, l->Form, 8,
                        uint32_t(laenge), l->Text->data() + l->Ort);
    xcb_flush(verbindung_);
    l->Ort += laenge;
    if (laenge == 0) // the empty piece was the sign of the end
        lieferungen_.erase(l);
    return true;
}

void Zwischenablage::Uebergib() {
    if (!text_ || !BesitzerDer(verbindung_, atome_.CLIPBOARD_MANAGER))
        return;
    xcb_convert_selection(verbindung_, fenster_, atome_.CLIPBOARD_MANAGER, atome_.SAVE_TARGETS, atome_.PLATZ,
                          XCB_CURRENT_TIME);
    // The manager fetches the text before it says that it is done.
    while (auto ereignis = Warte([](const xcb_generic_event_t& e) {
               return ArtVon(e) == XCB_SELECTION_NOTIFY || ArtVon(e) == XCB_SELECTION_REQUEST ||
                      ArtVon(e) == XCB_PROPERTY_NOTIFY;
           })) {
        if (ArtVon(*ereignis) == XCB_SELECTION_NOTIFY)
            return;
        Verarbeite(*ereignis);
    }
}

// Taking ------------------------------------------------------------------------------

std::optional<std::u16string> Zwischenablage::Lies() {
    if (text_)
        return VonUtf8(*text_);
    xcb_convert_selection(verbindung_, fenster_, atome_.CLIPBOARD, atome_.UTF8_STRING, atome_.PLATZ,
                          XCB_CURRENT_TIME);
    auto antwort = Warte([&](const xcb_generic_event_t& e) {
        return ArtVon(e) == XCB_SELECTION_NOTIFY &&
               Als<xcb_selection_notify_event_t>(e).requestor == fenster_;
    });
    if (!antwort || !Als<xcb_selection_notify_event_t>(*antwort).property)
        return {};
    auto inhalt = Nimm();
    if (!inhalt)
        return {};
    if (inhalt->type != atome_.INCR)
        return VonUtf8(Inhalt(*inhalt));

    std::string text;
    while (text.size() < Hoechstens) {
        auto neues = Warte([&](const xcb_generic_event_t& e) {
            const auto& p = Als<xcb_property_notify_event_t>(e);
            return ArtVon(e) == XCB_PROPERTY_NOTIFY && p.window == fenster_ && p.atom == atome_.PLATZ &&
                   p.state == XCB_PROPERTY_NEW_VALUE;
        });
        auto stueck = neues ? Nimm() : Besitze<xcb_get_property_reply_t>(nullptr);
        if (!stueck)
            return {};
        if (Inhalt(*stueck).empty())
            break;
        text += Inhalt(*stueck);
    }
    return VonUtf8(text);
}

// Reads and deletes; the deletion asks for the next piece.
Antwort<xcb_get_property_reply_t> Zwischenablage::Nimm() {
    auto frage = xcb_get_property(verbindung_, true, fenster_, atome_.PLATZ, XCB_GET_PROPERTY_TYPE_ANY, 0,
                                  uint32_t(Hoechstens / 4));
    return Besitze(xcb_get_property_reply(verbindung_, frage, nullptr));
}

template <typename F>
Antwort<xcb_generic_event_t> Zwischenablage::Warte(F&& passt) {
    xcb_flush(verbindung_);
    auto ereignis = Besitze<xcb_generic_event_t>(nullptr);
    WarteAufAnzeige(verbindung_, Geduld, [&] {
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
