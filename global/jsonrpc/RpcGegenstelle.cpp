/*
 * Sorts incoming JSON-RPC messages into requests, notifications and answers, and builds the
 * outgoing ones. A request is looked up and registered on the reading thread, runs in the
 * background in Bearbeite and is answered from there. Notifications run directly on the reading
 * thread, while answers settle what Frage of the base class left open. The lock of the base class
 * also guards the handlers, the running requests and their count; handlers are copied out and
 * called without it.
 */
#include "global/jsonrpc/RpcGegenstelle.h"

#include "basis/aufgaben/Hintergrund.h"

namespace Tervan::Global {

RpcGegenstelle::RpcGegenstelle(Ref<Strom> ein, Ref<Strom> aus, Protokoll protokoll)
    : Nachrichtenverbindung("jsonrpc", std::move(ein), std::move(aus), std::move(protokoll)) {}

void RpcGegenstelle::Trage(std::u16string methode, Anfragebehandler behandler) {
    std::lock_guard halt(sperre_);
    anfragebehandler_.insert_or_assign(std::move(methode), std::move(behandler));
}

void RpcGegenstelle::TrageMeldung(std::u16string methode, Meldungsbehandler behandler) {
    std::lock_guard halt(sperre_);
    meldungsbehandler_.insert_or_assign(std::move(methode), std::move(behandler));
}

// Reading ---------------------------------------------------------------------

void RpcGegenstelle::BeiKeinemJson() {
    // The id is null because none could be read from the message.
    SendeFehler(nullptr, JsonRpcFehler::KeinJson,
                Verbinde(u"Kein gültiges JSON (oder tiefer als ", Hoechsttiefe, u" Stufen)."));
}

/// Whoever waits for this answer hears that it is lost. All known programs write the id first.
void RpcGegenstelle::BeiZuLanger(std::string_view anfang) {
    constexpr std::string_view Id = "\"id\":";
    const size_t ort = anfang.find(Id);
    // A message with a method is no answer. Its id was given by the other side and could equal the
    // number of an own request.
    if (ort == anfang.npos || anfang.find("\"method\":") != anfang.npos)
        return;
    // From "id":7,"result" atoll reads 7 and stops at the comma. A text id gives 0, which matches
    // nothing, as own numbers begin with 1.
    if (auto offene = NimmOffene(std::atoll(std::string(anfang.substr(ort + Id.size())).c_str())))
        offene->Quelle.SetzeFehler(
            std::make_exception_ptr(JsonRpcFehler(JsonRpcFehler::Intern, u"Die Antwort ist zu lang.")));
}

void RpcGegenstelle::Verarbeite(Json nachricht) {
    auto methode = nachricht[u"method"].AlsText();
    const Json& id = nachricht[u"id"];
    // An id of null counts as none, so a method with such an id is taken for a notification.
    bool hatId = id.IstText() || id.IstZahl();
    if (methode && hatId)
        Anfrage(std::u16string(*methode), id, nachricht.Nimm(u"params"));
    else if (methode)
        Meldung(std::u16string(*methode), nachricht.Nimm(u"params"));
    else if (hatId)
        Beantworte(nachricht);
    else
        SendeFehler(nullptr, JsonRpcFehler::KeineNachricht, u"Keine Nachricht nach JSON-RPC 2.0.");
}

void RpcGegenstelle::Anfrage(const std::u16string& methode, Json id, Json parameter) {
    Anfragebehandler behandler;
    CancellationTokenSource quelle;
    {
        std::unique_lock halt(sperre_);
        auto gefunden = anfragebehandler_.find(methode);
        if (gefunden == anfragebehandler_.end()) {
            halt.unlock();
            return SendeFehler(id, JsonRpcFehler::UnbekannteMethode,
                               Verbinde(u"Unbekannte Methode „", methode, u"“."));
        }
        // The count is kept apart from the map, because two running requests with the same id
        // share one entry there but are still two. With 64 running, the next is refused.
        if (laufendeZahl_ == HoechstensLaufende) {
            halt.unlock();
            return SendeFehler(id, JsonRpcFehler::Intern, u"Zu viele offene Anfragen.");
        }
        laufendeZahl_++;
        behandler = gefunden->second;
        // The key is the id as JSON text, which keeps the number 5 and the text "5" apart. A
        // repeated id replaces the entry, so a cancellation then reaches the newer request.
        laufende_.insert_or_assign(id.Schreibe(), quelle);
    }
    ImHintergrund([ich = Ref(this), behandler = std::move(behandler), id = std::move(id),
                   parameter = std::move(parameter), quelle]() mutable {
        (void)ich->Bearbeite(std::move(behandler), std::move(id), std::move(parameter), quelle);
    });
}

Aufgabe<> RpcGegenstelle::Bearbeite(Anfragebehandler behandler, Json id, Json parameter,
                                    CancellationTokenSource quelle) {
    const Ref ich(this);
    Json antwort;
    std::optional<JsonRpcFehler> fehler;
    try {
        antwort = co_await behandler(std::move(parameter), quelle.Token());
    } catch (const JsonRpcFehler& e) {
        fehler = e;
    } catch (const OperationCanceledException&) {
        // The same exception can come from something the handler itself waited for. Only if this
        // request's own token was cancelled is it reported as such; otherwise it is an internal
        // error.
        fehler = quelle.Token().IstAbgebrochen()
                     ? JsonRpcFehler(JsonRpcFehler::Abgebrochen, u"Die Anfrage wurde abgebrochen.")
                     : JsonRpcFehler(JsonRpcFehler::Intern, Angaben(std::current_exception()));
    } catch (...) {
        fehler = JsonRpcFehler(JsonRpcFehler::Intern, Angaben(std::current_exception()));
    }
    {
        std::lock_guard halt(sperre_);
        // A newer request may have taken over the id.
        auto eintrag = laufende_.find(id.Schreibe());
        // Comparing the sources keeps an older request from removing the entry of a newer one with
        // its id. After a disconnection there may be no entry at all.
        if (eintrag != laufende_.end() && eintrag->second == quelle)
            laufende_.erase(eintrag);
        // Lowered before the answer goes out, so whoever has received it finds the place free
        // again.
        laufendeZahl_--;
    }
    if (fehler)
        SendeFehler(id, fehler->Code(), fehler->Nachricht());
    else
        Sende({{"id", id}, {"result", antwort.IstDa() ? std::move(antwort) : Json(nullptr)}});
}

void RpcGegenstelle::Meldung(const std::u16string& methode, Json parameter) {
    if (methode == u"$/cancelRequest") {
        std::optional<CancellationTokenSource> quelle;
        {
            std::lock_guard halt(sperre_);
            auto eintrag = laufende_.find(parameter[u"id"].Schreibe());
            // An id that isn't found is ignored, as the request may have finished meanwhile. One
            // that is found still gets its answer from Bearbeite.
            if (eintrag != laufende_.end())
                quelle = eintrag->second;
        }
        // Cancelled after the lock is released, because those who registered with the token may be
        // called right here and may need the lock.
        if (quelle)
            quelle->BrichAb();
        return;
    }
    Meldungsbehandler behandler;
    {
        std::lock_guard halt(sperre_);
        auto gefunden = meldungsbehandler_.find(methode);
        if (gefunden != meldungsbehandler_.end())
            behandler = gefunden->second;
    }
    // A notification has no answer that could carry the error, so it is only logged.
    try {
        if (behandler)
            behandler(std::move(parameter));
        else if (BeiSonstigerMeldung)
            BeiSonstigerMeldung(methode, std::move(parameter));
    } catch (...) {
        Protokolliere({u"Meldung ", methode, u": ", Angaben(std::current_exception())});
    }
}

void RpcGegenstelle::Beantworte(Json& nachricht) {
    // Own numbers are whole, so any other id can't belong to an open request. An answer to one
    // already given up finds nothing either and is dropped.
    auto id = nachricht[u"id"].AlsGanzzahl();
    auto offene = id ? NimmOffene(*id) : std::nullopt;
    if (!offene)
        return;
    const Json& fehler = nachricht[u"error"];
    // An error object takes precedence over a result. Without a code of its own it counts as
    // Intern.
    if (fehler.IstObjekt())
        offene->Quelle.SetzeFehler(std::make_exception_ptr(
            JsonRpcFehler(fehler[u"code"].AlsGanzzahl<int32_t>().value_or(JsonRpcFehler::Intern),
                          std::u16string(fehler[u"message"].AlsText().value_or(u"Fehler ohne Text.")))));
    else
        offene->Quelle.Setze(nachricht.Nimm(u"result"));
}

// Writing ---------------------------------------------------------------------

void RpcGegenstelle::SendeFrage(int64_t nummer, const std::u16string& methode, const Json& parameter) {
    Sende({{"id", nummer}, {"method", methode}, {"params", parameter}});
}

void RpcGegenstelle::BeiVerzicht(int64_t nummer) {
    Melde(u"$/cancelRequest", Json(Json::Objekt{{u"id", nummer}}));
}

void RpcGegenstelle::Sende(std::initializer_list<Teil> teile) {
    if (IstGetrennt())
        return;
    // Put together by hand, for example {"jsonrpc":"2.0","id":7,"result":null}. The names aren't
    // escaped and must therefore be plain.
    std::string nachricht = R"({"jsonrpc":"2.0")";
    for (auto& [name, wert] : teile)
        if (wert.IstDa())
            ((((nachricht += ",\"") += name) += "\":") += wert.Schreibe());
    Nachrichtenverbindung::Sende(nachricht += '}');
}

void RpcGegenstelle::SendeFehler(const Json& id, int32_t code, std::u16string text) {
    Sende({{"id", id}, {"error", Json::Objekt{{u"code", code}, {u"message", std::move(text)}}}});
}

std::exception_ptr RpcGegenstelle::Trennfehler(std::u16string) {
    return std::make_exception_ptr(JsonRpcFehler(JsonRpcFehler::Getrennt, u"Die Gegenstelle ist getrennt."));
}

void RpcGegenstelle::BeiTrennung() {
    std::unordered_map<std::string, CancellationTokenSource> laufende;
    {
        std::lock_guard halt(sperre_);
        // laufendeZahl_ stays as it is: the handlers are still running, and each lowers it when it
        // ends.
        laufende.swap(laufende_);
    }
    // The try is inside the loop, so one failure doesn't keep the remaining requests from being
    // cancelled.
    for (auto& [id, quelle] : laufende)
        try {
            quelle.BrichAb();
        } catch (...) { // whoever was told has failed, not this
        }
}

} // namespace Tervan::Global
