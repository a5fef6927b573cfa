/*
 * Offers data as the owner of an X selection and answers those who ask for it. Biete takes
 * ownership and stores the forms, and Verarbeite then turns each request into a property on the
 * asker's window and a notice that it is there. Data larger than one piece goes by INCR: Beginne
 * announces it and records a delivery, and Liefere sends a piece whenever the receiver has deleted
 * the one before. Deliveries hold their data themselves, so they continue when something else is
 * offered meanwhile.
 */
#include "plattform/win32/Angebot.h"

#include "basis/text/Text.h"

#include <algorithm>

namespace Tervan::Win32 {

namespace {

constexpr size_t Stueck = 256 * 1024; // what goes in one message
constexpr size_t MaxFragen = 64;      // at once
constexpr int64_t Geduld = 10'000;    // with somebody who takes no further piece

/// What old programs call a text has 256 characters to choose from.
std::string NachLatin1(std::string_view utf8) {
    const std::u16string text = VonUtf8(utf8);
    std::string aus;
    // NimmSkalar moves i on by a whole character, so one made of two units gives a single question
    // mark. "é" becomes the byte E9, "€" becomes "?".
    for (size_t i = 0; i < text.size();) {
        const char32_t c = NimmSkalar(text, i);
        aus += c < 256 ? char(c) : '?';
    }
    return aus;
}

} // namespace

Angebot::Angebot(xcb_connection_t* verbindung, xcb_window_t fenster, xcb_atom_t auswahl)
    : verbindung_(verbindung), fenster_(fenster), auswahl_(auswahl) {
    LiesAtome(verbindung_, {{"TARGETS", &atome_.TARGETS},
                            {"MULTIPLE", &atome_.MULTIPLE},
                            {"ATOM_PAIR", &atome_.ATOM_PAIR},
                            {"TIMESTAMP", &atome_.TIMESTAMP},
                            {"INCR", &atome_.INCR},
                            {"DELETE", &atome_.DELETE},
                            {"TEXT", &atome_.TEXT},
                            {"UTF8_STRING", &atome_.UTF8_STRING}});
}

bool Angebot::Biete(std::vector<Form> formen, xcb_timestamp_t seit) {
    // The server ignores a claim with an outdated time and reports nothing, hence the question who
    // owns it now. If the claim fails, the forms offered before stay as they were.
    xcb_set_selection_owner(verbindung_, fenster_, auswahl_, seit);
    if (BesitzerDer(verbindung_, auswahl_) != fenster_)
        return false;
    formen_ = std::move(formen);
    seit_ = seit;
    return true;
}

bool Angebot::Verarbeite(const xcb_generic_event_t& ereignis) {
    switch (ArtVon(ereignis)) {
    case XCB_SELECTION_REQUEST:
        if (Als<xcb_selection_request_event_t>(ereignis).owner != fenster_)
            return false;
        BeiFrage(Als<xcb_selection_request_event_t>(ereignis));
        return true;
    case XCB_SELECTION_CLEAR:
        if (Als<xcb_selection_clear_event_t>(ereignis).owner != fenster_)
            return false;
        if (BesitzerDer(verbindung_, auswahl_) != fenster_) // else it was before the program copied again
            formen_.clear();
        return true;
    case XCB_PROPERTY_NOTIFY:
        return Liefere(Als<xcb_property_notify_event_t>(ereignis));
    case XCB_DESTROY_NOTIFY:
        // A receiver whose window is gone will delete no further piece, so its deliveries end
        // here.
        std::erase_if(lieferungen_, [&](const Lieferung& l) {
            return l.Empfaenger == Als<xcb_destroy_notify_event_t>(ereignis).window;
        });
        return false; // others may wait for its end, too
    default:
        return false;
    }
}

void Angebot::BeiFrage(const xcb_selection_request_event_t& frage) {
    const xcb_atom_t platz = frage.property ? frage.property : frage.target; // old programs name none
    const bool hat =
        !formen_.empty() && frage.selection == auswahl_ && Antworte(frage.requestor, frage.target, platz);
    // Goes out only after Antworte has written the property, since the asker reads it as soon as
    // this arrives. A property of 0 says that the request was refused.
    xcb_selection_notify_event_t antwort{.response_type = XCB_SELECTION_NOTIFY,
                                         .time = frage.time,
                                         .requestor = frage.requestor,
                                         .selection = frage.selection,
                                         .target = frage.target,
                                         .property = hat ? platz : xcb_atom_t(XCB_ATOM_NONE)};
    xcb_send_event(verbindung_, false, frage.requestor, 0, reinterpret_cast<const char*>(&antwort));
    xcb_flush(verbindung_);
}

bool Angebot::Antworte(xcb_window_t wem, xcb_atom_t worauf, xcb_atom_t platz) {
    auto schreibe = [&](xcb_atom_t art, uint8_t bits, size_t anzahl, const void* daten) {
        xcb_change_property(verbindung_, XCB_PROP_MODE_REPLACE, wem, platz, art, bits, uint32_t(anzahl),
                            daten);
        return true;
    };
    if (worauf == atome_.TARGETS) {
        // The forms that every owner answers about itself come first, then those of the data on
        // offer.
        std::vector<xcb_atom_t> alle{atome_.TARGETS, atome_.MULTIPLE, atome_.TIMESTAMP};
        for (const Form& form : formen_)
            alle.push_back(form.Name);
        return schreibe(XCB_ATOM_ATOM, 32, alle.size(), alle.data());
    }
    if (worauf == atome_.TIMESTAMP)
        return schreibe(XCB_ATOM_INTEGER, 32, 1, &seit_);
    if (worauf == atome_.DELETE) // what was moved; whoever dragged it hears of it with the end of the drag
        return schreibe(XCB_ATOM_NONE, 32, 0, nullptr);
    if (worauf == atome_.MULTIPLE)
        return AntworteMehrfach(wem, platz);
    const auto form = std::ranges::find(formen_, worauf, &Form::Name);
    if (form == formen_.end())
        return false;
    // TEXT leaves the encoding to the owner, so the answer names UTF8_STRING as its type. STRING
    // means Latin-1 and is converted; other forms share the stored data without a copy.
    const Form antwort{worauf == atome_.TEXT ? atome_.UTF8_STRING : worauf,
                       worauf == XCB_ATOM_STRING
                           ? std::make_shared<const std::string>(NachLatin1(*form->Daten))
                           : form->Daten};
    // Exactly 256 KiB still goes in one message; one byte more and it is sent in pieces.
    return antwort.Daten->size() <= Stueck
               ? schreibe(antwort.Name, 8, antwort.Daten->size(), antwort.Daten->data())
               : Beginne(wem, platz, antwort);
}

/// Several questions at once, each with its place; the answer tells with a 0 in place of which it can't.
bool Angebot::AntworteMehrfach(xcb_window_t wem, xcb_atom_t platz) {
    const auto liste = LiesEigenschaft(verbindung_, wem, platz);
    if (!liste || liste->format != 32)
        return false;
    auto* paare = static_cast<xcb_atom_t*>(xcb_get_property_value(liste.get()));
    // The length is in bytes, and an atom takes four. Of 5 atoms the loop answers two pairs and
    // leaves the last one as it is.
    const size_t anzahl = size_t(xcb_get_property_value_length(liste.get())) / 4;
    // Pairs after the 64th are refused, and so is a MULTIPLE within a MULTIPLE, which could
    // otherwise call itself without end. The zeros go straight into the reply's memory, which is
    // then written back as the answer.
    for (size_t i = 0; i + 1 < anzahl; i += 2)
        if (i >= 2 * MaxFragen || paare[i] == atome_.MULTIPLE || !paare[i + 1] ||
            !Antworte(wem, paare[i], paare[i + 1]))
            paare[i + 1] = 0;
    xcb_change_property(verbindung_, XCB_PROP_MODE_REPLACE, wem, platz, atome_.ATOM_PAIR, 32,
                        uint32_t(anzahl), paare);
    return true;
}

bool Angebot::Beginne(xcb_window_t wem, xcb_atom_t platz, const Form& form) {
    // Tell when a piece has been taken, and when nobody is there to take another.
    if (!Beobachte(verbindung_, wem, XCB_EVENT_MASK_PROPERTY_CHANGE | XCB_EVENT_MASK_STRUCTURE_NOTIFY))
        return false;
    // Only the size goes ahead, as the value of the INCR property. The first piece follows when
    // the receiver deletes that property.
    const auto groesse = uint32_t(form.Daten->size());
    xcb_change_property(verbindung_, XCB_PROP_MODE_REPLACE, wem, platz, atome_.INCR, 32, 1, &groesse);
    const int64_t jetzt = JetztMs();
    // An older delivery to the same place has to go, or Liefere would find it first and send its
    // data. Those that have taken nothing for ten seconds are cleared away here as well.
    std::erase_if(lieferungen_, [&](const Lieferung& l) {
        return (l.Empfaenger == wem && l.Platz == platz) || l.Zuletzt + Geduld < jetzt;
    });
    lieferungen_.push_back({wem, platz, form.Name, form.Daten, jetzt});
    return true;
}

bool Angebot::Liefere(const xcb_property_notify_event_t& e) {
    auto l = std::ranges::find_if(lieferungen_, [&](const Lieferung& lieferung) {
        return lieferung.Empfaenger == e.window && lieferung.Platz == e.atom;
    });
    if (l == lieferungen_.end())
        return false;
    // Writing a piece also causes an event for this property; only a deletion shows that the
    // receiver has taken it.
    if (e.state != XCB_PROPERTY_DELETE)
        return true;
    // For 600 KiB the pieces are 256, 256 and 88 KiB, then one of length 0 once Ort has reached
    // the end.
    const size_t laenge = std::min(Stueck, l->Daten->size() - l->Ort);
    xcb_change_property(verbindung_, XCB_PROP_MODE_REPLACE, l->Empfaenger, l->Platz, l->Form, 8,
                        uint32_t(laenge), l->Daten->data() + l->Ort);
    xcb_flush(verbindung_);
    l->Ort += laenge;
    // Each piece taken starts the ten seconds anew, so a slow receiver isn't dropped as long as it
    // goes on.
    l->Zuletzt = JetztMs();
    if (laenge == 0) // the empty piece was the sign of the end
        lieferungen_.erase(l);
    return true;
}

} // namespace Tervan::Win32
