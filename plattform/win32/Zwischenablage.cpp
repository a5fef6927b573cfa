#include "plattform/win32/Zwischenablage.h"

#include "basis/Text.h"

#include <algorithm>

namespace Tervan::Win32 {

namespace {

constexpr size_t Stueck = 256 * 1024;           // what goes in one message
constexpr size_t Hoechstens = 64 * 1024 * 1024; // of a foreign text, in bytes
constexpr int64_t Geduld = 2000;                // for all that an exchange takes; the window stands still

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
                            {"SAVE_TARGETS", &atome_.SAVE_TARGETS},
                            {"MULTIPLE", &atome_.MULTIPLE},
                            {"ATOM_PAIR", &atome_.ATOM_PAIR},
                            {"TIMESTAMP", &atome_.TIMESTAMP}});
}

// Giving ------------------------------------------------------------------------------

bool Zwischenablage::Schreibe(std::u16string_view text) {
    seit_ = Uhrzeit();
    xcb_set_selection_owner(verbindung_, fenster_, atome_.CLIPBOARD, seit_);
    if (BesitzerDer(verbindung_, atome_.CLIPBOARD) != fenster_)
        return false;
    text_ = std::make_shared<const std::string>(NachUtf8(text));
    return true;
}

// It tells it with every change of a property, also one that changes nothing.
xcb_timestamp_t Zwischenablage::Uhrzeit() {
    xcb_change_property(verbindung_, XCB_PROP_MODE_APPEND, fenster_, atome_.TIMESTAMP, XCB_ATOM_INTEGER, 32,
                        0, nullptr);
    const auto ereignis = Warte(JetztMs() + Geduld, [&](const xcb_generic_event_t& e) {
        return ArtVon(e) == XCB_PROPERTY_NOTIFY && Als<xcb_property_notify_event_t>(e).window == fenster_ &&
               Als<xcb_property_notify_event_t>(e).atom == atome_.TIMESTAMP;
    });
    return ereignis ? Als<xcb_property_notify_event_t>(*ereignis).time : XCB_CURRENT_TIME;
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
    case XCB_DESTROY_NOTIFY:
        return std::erase_if(lieferungen_, [&](const Lieferung& l) {
                   return l.Empfaenger == Als<xcb_destroy_notify_event_t>(ereignis).window;
               }) > 0;
    default:
        return false;
    }
}

void Zwischenablage::BeiFrage(const xcb_selection_request_event_t& frage) {
    const xcb_atom_t platz = frage.property ? frage.property : frage.target; // old programs name none
    const bool hat =
        text_ && frage.selection == atome_.CLIPBOARD && Antworte(frage.requestor, frage.target, platz);
    xcb_selection_notify_event_t antwort{.response_type = XCB_SELECTION_NOTIFY,
                                         .time = frage.time,
                                         .requestor = frage.requestor,
                                         .selection = frage.selection,
                                         .target = frage.target,
                                         .property = hat ? platz : xcb_atom_t(XCB_ATOM_NONE)};
    xcb_send_event(verbindung_, false, frage.requestor, 0, reinterpret_cast<const char*>(&antwort));
    xcb_flush(verbindung_);
}

bool Zwischenablage::Antworte(xcb_window_t wem, xcb_atom_t worauf, xcb_atom_t platz) {
    const std::array formen{atome_.UTF8_STRING, atome_.PLAIN, atome_.TEXT};
    auto schreibe = [&](xcb_atom_t form, uint8_t bits, size_t anzahl, const void* daten) {
        xcb_change_property(verbindung_, XCB_PROP_MODE_REPLACE, wem, platz, form, bits, uint32_t(anzahl),
                            daten);
        return true;
    };
    if (worauf == atome_.TARGETS) {
        const std::array alle{atome_.TARGETS, atome_.MULTIPLE, atome_.TIMESTAMP,
                              formen[0],      formen[1],       formen[2]};
        return schreibe(XCB_ATOM_ATOM, 32, alle.size(), alle.data());
    }
    if (worauf == atome_.TIMESTAMP)
        return schreibe(XCB_ATOM_INTEGER, 32, 1, &seit_);
    if (worauf == atome_.MULTIPLE)
        return AntworteMehrfach(wem, platz);
    if (std::ranges::find(formen, worauf) == formen.end())
        return false;
    const xcb_atom_t form = worauf == atome_.TEXT ? atome_.UTF8_STRING : worauf;
    return text_->size() <= Stueck ? schreibe(form, 8, text_->size(), text_->data())
                                   : Beginne(wem, platz, form);
}

/// Several questions at once, each with its place; the answer tells with a 0 in place of which it can't.
bool Zwischenablage::AntworteMehrfach(xcb_window_t wem, xcb_atom_t platz) {
    const auto liste = LiesEigenschaft(verbindung_, wem, platz);
    if (!liste || liste->format != 32)
        return false;
    auto* paare = static_cast<xcb_atom_t*>(xcb_get_property_value(liste.get()));
    const size_t anzahl = size_t(xcb_get_property_value_length(liste.get())) / 4;
    for (size_t i = 0; i + 1 < anzahl; i += 2)
        if (paare[i] == atome_.MULTIPLE || !paare[i + 1] || !Antworte(wem, paare[i], paare[i + 1]))
            paare[i + 1] = 0;
    xcb_change_property(verbindung_, XCB_PROP_MODE_REPLACE, wem, platz, atome_.ATOM_PAIR, 32,
                        uint32_t(anzahl), paare);
    return true;
}

bool Zwischenablage::Beginne(xcb_window_t wem, xcb_atom_t platz, xcb_atom_t form) {
    // Tell when a piece has been taken, and when nobody is there to take another.
    const uint32_t ereignisse = XCB_EVENT_MASK_PROPERTY_CHANGE | XCB_EVENT_MASK_STRUCTURE_NOTIFY;
    const auto frage = xcb_change_window_attributes_checked(verbindung_, wem, XCB_CW_EVENT_MASK, &ereignisse);
    if (Besitze(xcb_request_check(verbindung_, frage)))
        return false;
    const auto groesse = uint32_t(text_->size());
    xcb_change_property(verbindung_, XCB_PROP_MODE_REPLACE, wem, platz, atome_.INCR, 32, 1, &groesse);
    lieferungen_.push_back({wem, platz, form, text_});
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
    const int64_t ende = JetztMs() + Geduld;
    while (auto ereignis = Warte(ende, [](const xcb_generic_event_t& e) {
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
    const int64_t ende = JetztMs() + Geduld;
    xcb_convert_selection(verbindung_, fenster_, atome_.CLIPBOARD, atome_.UTF8_STRING, atome_.PLATZ,
                          XCB_CURRENT_TIME);
    auto antwort = Warte(ende, [&](const xcb_generic_event_t& e) {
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
        auto neues = Warte(ende, [&](const xcb_generic_event_t& e) {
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
Antwort<xcb_generic_event_t> Zwischenablage::Warte(int64_t ende, F&& passt) {
    xcb_flush(verbindung_);
    auto ereignis = Besitze<xcb_generic_event_t>(nullptr);
    WarteAufAnzeige(verbindung_, ende - JetztMs(), [&] {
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
