/*
 * Runs the server's side of a JSON-RPC connection on two threads. Lauf starts the one that reads:
 * it refuses malformed or excess messages itself and queues the rest, which the thread of Lauf
 * takes out one by one and hands to the registered handlers. A cancellation skips the queue, so it
 * reaches requests that wait or run. The queue, the open requests and the state are shared under
 * one lock, which is released while handlers run and answers are written. Handlers must be
 * registered before Lauf, as registering takes no lock.
 */
#include "larix/server/Verbindung.h"

#include "basis/fehler/Meldung.h"

#include <iostream>

namespace Tervan::UI::Larix::Sprachserver {

namespace {

constexpr int32_t Tiefe = 64;
constexpr size_t MaxId = 256, MaxMethode = 128;
// A message of 1,000 bytes counts as 1,512, so a great many tiny messages fill the queue too.
constexpr int64_t JeEintrag = 512; // bytes that an entry of the queue takes besides its text

/// The id as written: numbers and texts never collide.
std::optional<std::string> IdText(const Json& id) {
    const auto text = id.AlsText();
    // A whole number or a text of at most 256 units passes, 1.5 does not. Schreibe keeps the
    // quotes, so even an empty text gives a non-empty id and is not mistaken for a notification.
    if (text ? text->size() <= MaxId : id.AlsGanzzahl().has_value())
        return id.Schreibe();
    return std::nullopt;
}

} // namespace

// The order of the members matters: ein_ copies the stream before leser_ takes it over, and
// optionen_ must stand before marken_ and gefuellt_ use it. The bucket starts full.
Verbindung::Verbindung(Ref<Strom> ein, Ref<Strom> aus, RpcOptionen optionen)
    : ein_(ein), leser_(std::move(ein)), schreiber_(std::move(aus)), optionen_(std::move(optionen)),
      marken_(optionen_.EimerGroesse), gefuellt_(Jetzt()) {}

Verbindung::~Verbindung() {
    // Closing comes before the join, since the thread leaves its loop when the input ends. The
    // join can't be left out, because the thread uses the members.
    ein_->Schliesse();
    if (faden_.joinable())
        faden_.join();
}

int64_t Verbindung::Jetzt() const {
    return optionen_.Uhr ? optionen_.Uhr() : std::chrono::steady_clock::now().time_since_epoch().count();
}

// What comes in -------------------------------------------------------------------------------

void Verbindung::LiesAlles() {
    try {
        for (auto gelesen = leser_.Lies(); gelesen.Art != Global::LeseArt::Ende; gelesen = leser_.Lies()) {
            zaehler_.Gelesene++;
            if (gelesen.Art == Global::LeseArt::Uebersprungen) {
                SendeFehler({}, JsonRpcFehler::KeinJson, u"Nachricht übersprungen: " + gelesen.Fehler);
                continue;
            }
            // A failure in one message is logged and reading goes on. A failure of leser_ itself
            // lands in the outer catch and counts as the end of the input.
            try {
                Nimm(gelesen.Inhalt);
            } catch (...) {
                Protokolliere(u"Nachricht", std::current_exception());
            }
        }
    } catch (...) {
        Protokolliere(u"Lesen", std::current_exception());
    }
    std::unique_lock halt(sperre_);
    zuEnde_ = true;
    wecker_.notify_all();
    // The wait gives up the lock, so Lauf can finish and set gelaufen_. If it has not done so
    // within Geduld, a handler is probably still busy, and Verwaist is called without the lock.
    if (!optionen_.Verwaist || wecker_.wait_for(halt, optionen_.Geduld, [&] { return gelaufen_; }))
        return;
    halt.unlock();
    optionen_.Verwaist();
}

void Verbindung::Nimm(std::string_view text) {
    Json nachricht;
    try {
        nachricht = Json::Lies(text, {.Tiefe = Tiefe});
    } catch (const JsonException&) {
        return SendeFehler({}, JsonRpcFehler::KeinJson,
                           Verbinde(u"Kein gültiges JSON (oder tiefer als ", Tiefe, u" Stufen)."));
    }
    Eingang eingang{.Groesse = static_cast<int64_t>(text.size()) + JeEintrag};
    const auto weiseAb = [&](std::u16string grund) {
        SendeFehler(eingang.Id, JsonRpcFehler::KeineNachricht, std::move(grund));
    };
    if (!nachricht.IstObjekt())
        return weiseAb(u"Eine Nachricht ist ein JSON-Objekt (Stapel gibt es nicht).");
    // The id is taken before the other checks so that their errors can carry it. If the id itself
    // is refused, eingang.Id stays empty and the error goes out with null.
    if (const Json& id = nachricht[u"id"]; id.IstDa()) {
        auto idText = IdText(id);
        if (!idText)
            return weiseAb(u"Die Id ist eine ganze Zahl oder eine Zeichenkette mit höchstens 256 Zeichen.");
        eingang.Id = std::move(*idText);
    }
    if (nachricht[u"jsonrpc"].AlsText() != u"2.0")
        return weiseAb(u"Das Feld jsonrpc fehlt oder ist nicht \"2.0\".");
    if (!nachricht[u"method"].IstDa()) {
        if (eingang.Id.empty()) // else it answers something
            weiseAb(u"Die Nachricht hat keine Methode.");
        return;
    }
    const auto methode = nachricht[u"method"].AlsText();
    if (!methode || methode->empty() || methode->size() > MaxMethode)
        return weiseAb(u"Die Methode ist eine Zeichenkette mit 1 bis 128 Zeichen.");
    eingang.Methode = *methode;
    // Handled at once on the reading thread: in the queue it would wait behind the very request
    // that it is to stop.
    if (eingang.Methode == u"$/cancelRequest") {
        if (!eingang.Id.empty())
            return weiseAb(u"$/cancelRequest ist eine Benachrichtigung, keine Anfrage.");
        return BrichAb(nachricht[u"params"]);
    }
    // Both calls settle what they refuse: a notification is counted and dropped, a request gets
    // its error.
    if (eingang.Id.empty() ? !NimmMeldungAn(eingang.Methode) : !OeffneAnfrage(eingang))
        return;
    eingang.Parameter = nachricht.Nimm(u"params");
    ReiheEin(std::move(eingang));
}

// The copied source still cancels the request in the queue or at work. It is used after the lock
// is released, so whatever the cancellation sets off runs without it. An id that is not open is
// ignored.
void Verbindung::BrichAb(const Json& parameter) {
    const auto id = IdText(parameter[u"id"]);
    std::optional<CancellationTokenSource> quelle;
    if (id) {
        std::lock_guard halt(sperre_);
        if (auto offen = offene_.find(*id); offen != offene_.end())
            quelle = offen->second;
    }
    if (!quelle)
        return;
    try {
        quelle->BrichAb();
    } catch (...) {
        Protokolliere(u"Abbruch", std::current_exception());
    }
}

bool Verbindung::NimmMeldungAn(std::u16string_view methode) {
    std::lock_guard halt(sperre_);
    // Some clients take their leave without asking for an answer.
    const bool bekannt =
        methode == u"exit" || methode == u"shutdown" || meldungen_.contains(std::u16string(methode));
    if (exitGesehen_ || !bekannt) {
        zaehler_.Verworfene++;
        return false;
    }
    exitGesehen_ = methode == u"exit";
    return true;
}

/// Lets short bursts pass, but in the long run only so many requests a second.
bool Verbindung::NimmAusEimer() {
    const int64_t jetzt = Jetzt();
    // With the default options, 50 ms are 50,000,000 ticks and bring 50,000,000 * 100 /
    // 1,000,000,000 = 5 marks, up to 200 in all. Fractions are kept, and a clock that goes back
    // takes no marks away.
    const double neue = static_cast<double>(jetzt - gefuellt_) * optionen_.EimerProSekunde /
                        static_cast<double>(optionen_.TakteProSekunde);
    if (neue > 0)
        marken_ = std::min<double>(optionen_.EimerGroesse, marken_ + neue);
    gefuellt_ = jetzt;
    if (marken_ < 1)
        return false;
    marken_--;
    return true;
}

bool Verbindung::OeffneAnfrage(const Eingang& eingang) {
    const char16_t* grund = nullptr;
    {
        std::lock_guard halt(sperre_);
        // The mark is taken first, so a request refused for its id or for the number of open ones
        // uses up a mark as well.
        if (!NimmAusEimer())
            grund = u"Zu viele Anfragen in kurzer Zeit; bitte später erneut.";
        else if (offene_.contains(eingang.Id))
            grund = u"Diese Id ist schon offen.";
        else if (std::ssize(offene_) >= optionen_.MaxOffen)
            grund = u"Zu viele offene Anfragen.";
        else
            offene_.emplace(eingang.Id, eingang.Abbruch);
    }
    if (grund)
        SendeFehler(eingang.Id, GrenzeErreicht, grund);
    return !grund;
}

/// Waits for room, and so makes the client wait.
void Verbindung::ReiheEin(Eingang eingang) {
    std::unique_lock halt(sperre_);
    // An empty queue takes a message of any size; otherwise one larger than MaxWarteschlange would
    // wait for ever. While this waits nothing more is read, cancellations included. Beendet ends
    // the wait, as nobody empties the queue after that.
    while (!schlange_.empty() && wartend_ + eingang.Groesse > optionen_.MaxWarteschlange &&
           zustand_ != Zustand::Beendet) {
        zaehler_.Rueckstaus++;
        wecker_.wait(halt);
    }
    wartend_ += eingang.Groesse;
    schlange_.push_back(std::move(eingang));
    wecker_.notify_all();
    const auto leerlauf = leerlauf_;
    halt.unlock();
    if (leerlauf)
        leerlauf->BrichAb();
}

// The main loop -------------------------------------------------------------------------------

int32_t Verbindung::Lauf() {
    faden_ = std::thread([this] { LiesAlles(); });
    std::unique_lock halt(sperre_);
    // gearbeitet allows one idle run after each stretch of messages. Without it the loop would
    // start Leerlauf again and again while no message comes.
    for (bool gearbeitet = false; zustand_ != Zustand::Beendet;) {
        const auto zuTun = [&] { return gearbeitet && zustand_ == Zustand::Initialisiert; };
        wecker_.wait(halt, [&] { return !schlange_.empty() || zuEnde_ || zuTun(); });
        if (!schlange_.empty()) {
            Eingang eingang = std::move(schlange_.front());
            schlange_.pop_front();
            wartend_ -= eingang.Groesse;
            // Wakes ReiheEin, which may be waiting for the room just freed.
            wecker_.notify_all();
            halt.unlock();
            eingang.Id.empty() ? BearbeiteMeldung(eingang) : BearbeiteAnfrage(eingang);
            halt.lock();
            gearbeitet = true;
        } else if (zuTun()) {
            LaufeLeer(halt);
            gearbeitet = false;
        } else {
            // Reached when the queue is empty and the input has ended, so what came in before the
            // client left is still handled.
            break;
        }
    }
    schlange_.clear();
    gelaufen_ = true;
    wecker_.notify_all();
    return sauber_ ? 0 : 1;
}

// Expects the lock held and returns with it held. leerlauf_ is set before the lock is given up, so
// a message that arrives right after the queue was found empty still finds it and cancels the run.
void Verbindung::LaufeLeer(std::unique_lock<std::mutex>& halt) {
    const CancellationToken abbruch = leerlauf_.emplace().Token();
    halt.unlock();
    zaehler_.Leerlaeufe++;
    try {
        if (Leerlauf)
            Leerlauf(abbruch);
    } catch (...) {
        // A run that fails after its cancellation has just been interrupted, which is not worth a
        // log line.
        if (!abbruch.IstAbgebrochen())
            Protokolliere(u"Leerlauf", std::current_exception());
    }
    halt.lock();
    leerlauf_.reset();
}

void Verbindung::BearbeiteMeldung(Eingang& eingang) {
    if (eingang.Methode == u"exit" || eingang.Methode == u"shutdown") {
        std::lock_guard halt(sperre_);
        sauber_ = zustand_ == Zustand::Heruntergefahren;
        zustand_ = eingang.Methode == u"exit" ? Zustand::Beendet : Zustand::Heruntergefahren;
        wecker_.notify_all();
        return;
    }
    // Notifications before initialize or after shutdown are dropped without a word, since no id
    // exists to answer.
    if (zustand_ != Zustand::Initialisiert)
        return;
    try {
        // at finds the handler, because NimmMeldungAn lets in registered names, exit and shutdown,
        // and the last two returned above.
        meldungen_.at(eingang.Methode)(std::move(eingang.Parameter));
    } catch (const JsonRpcFehler&) {
        Protokolliere(eingang.Methode, std::current_exception());
    } catch (...) {
        zaehler_.Ausnahmen++;
        Protokolliere(eingang.Methode, std::current_exception());
    }
}

void Verbindung::BearbeiteAnfrage(Eingang& eingang) {
    // With the answer the client may use the id again.
    const auto schliesse = [&] {
        std::lock_guard halt(sperre_);
        offene_.erase(eingang.Id);
    };
    try {
        const Json ergebnis = Beantworte(eingang);
        schliesse();
        SendeErgebnis(eingang.Id, ergebnis);
    } catch (const JsonRpcFehler& e) {
        schliesse();
        SendeFehler(eingang.Id, e.Code(), e.Nachricht());
    } catch (...) {
        schliesse();
        // Once the request is cancelled, any other exception counts as its result. A handler that
        // ignores the cancellation and returns normally still has its answer sent.
        if (eingang.Abbruch.Token().IstAbgebrochen())
            return SendeFehler(eingang.Id, JsonRpcFehler::Abgebrochen, u"Abgebrochen.");
        zaehler_.Ausnahmen++;
        Protokolliere(eingang.Methode, std::current_exception());
        // The client learns just the type of the exception; its message goes to the log.
        SendeFehler(eingang.Id, JsonRpcFehler::Intern,
                    Verbinde(u"Interner Fehler des Sprachservers bei ", eingang.Methode, u" (",
                             Beschreibe(std::current_exception()).Typname, u")."));
    }
}

Json Verbindung::Beantworte(Eingang& eingang) {
    const bool beginnt = eingang.Methode == u"initialize";
    if (zustand_ == Zustand::Neu && !beginnt)
        throw JsonRpcFehler(NichtInitialisiert, u"Der Server ist noch nicht initialisiert.");
    if (zustand_ != Zustand::Neu && beginnt)
        throw JsonRpcFehler(JsonRpcFehler::KeineNachricht, u"initialize kommt nur einmal.");
    if (zustand_ == Zustand::Heruntergefahren)
        throw JsonRpcFehler(JsonRpcFehler::KeineNachricht,
                            u"Der Server ist heruntergefahren; erlaubt ist nur noch exit.");
    // Catches requests cancelled while they were still in the queue. Abgebrochene counts these,
    // not the ones stopped in their handler.
    if (eingang.Abbruch.Token().IstAbgebrochen()) {
        zaehler_.Abgebrochene++;
        throw JsonRpcFehler(JsonRpcFehler::Abgebrochen, u"Abgebrochen.");
    }
    Json ergebnis;
    if (eingang.Methode != u"shutdown") {
        const auto behandler = anfragen_.find(eingang.Methode);
        if (behandler == anfragen_.end())
            throw JsonRpcFehler(JsonRpcFehler::UnbekannteMethode,
                                u"Unbekannte Methode „" + eingang.Methode + u"“.");
        ergebnis = behandler->second(std::move(eingang.Parameter), eingang.Abbruch.Token());
        if (!beginnt)
            return ergebnis;
    }
    // Reached by initialize and shutdown after success. If the handler of initialize throws, the
    // state stays Neu and the client may try again. The state changes before the answer is sent,
    // so the next request meets the new one.
    std::lock_guard halt(sperre_);
    zustand_ = beginnt ? Zustand::Initialisiert : Zustand::Heruntergefahren;
    return ergebnis;
}

// What goes out -------------------------------------------------------------------------------

void Verbindung::SendeErgebnis(const std::string& id, const Json& ergebnis) {
    try {
        // The id is already JSON text and goes in as it is: 1 stays a number and "1" keeps its
        // quotes.
        schreiber_.Schreibe(R"({"jsonrpc":"2.0","id":)" + id + R"(,"result":)" + ergebnis.Schreibe() + '}');
    } catch (...) {
        Protokolliere(u"Antwort", std::current_exception());
    }
}

void Verbindung::SendeFehler(const std::string& id, int32_t code, std::u16string text) {
    try {
        const Json fehler = Json::Objekt{{u"code", code}, {u"message", std::move(text)}};
        schreiber_.Schreibe(R"({"jsonrpc":"2.0","id":)" + (id.empty() ? "null" : id) + R"(,"error":)" +
                            fehler.Schreibe() + '}');
    } catch (...) {
        Protokolliere(u"Fehlerantwort", std::current_exception());
    }
}

// The ids count up from 1 and are not entered in offene_. The answer has an id but no method, and
// Nimm drops it for that.
void Verbindung::Bitte(std::u16string_view methode, Json parameter) {
    Schreibe(Json::Objekt{{u"jsonrpc", u"2.0"},
                          {u"id", ++letzteBitte_},
                          {u"method", methode},
                          {u"params", std::move(parameter)}});
}

// Unlike SendeErgebnis and SendeFehler, this lets a failed write through to the caller of Sende or
// Bitte.
void Verbindung::Schreibe(const Json& nachricht) { schreiber_.Schreibe(nachricht.Schreibe()); }

// Called from both threads, so optionen_.Protokoll must cope with that. It is used inside catch
// blocks, where another exception would end the reading or the main loop; hence nothing gets out.
void Verbindung::Protokolliere(std::u16string_view zusammenhang, const std::exception_ptr& fehler) noexcept {
    try {
        const Fehlerangaben angaben = Beschreibe(fehler);
        const std::u16string zeile =
            Verbinde(u"[larix] Fehler in ", zusammenhang, u": ", angaben.Typname, u": ", angaben.Nachricht);
        if (optionen_.Protokoll)
            optionen_.Protokoll(zeile);
        else
            std::cerr << NachUtf8(zeile) + '\n';
    } catch (...) {
        // Nobody is left to tell.
    }
}

} // namespace Tervan::UI::Larix::Sprachserver
