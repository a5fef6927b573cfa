#include "global/jsonrpc/RpcGegenstelle.h"

#include "basis/aufgaben/Hintergrund.h"

namespace Tervan::Global {

namespace {

constexpr int32_t Hoechsttiefe = 64;
constexpr int32_t HoechstensLaufende = 64;

JsonRpcFehler GetrenntFehler() { return {JsonRpcFehler::Getrennt, u"Die Gegenstelle ist getrennt."}; }

/// "Typename: message", as logs and error answers say it.
std::u16string Angaben(const std::exception_ptr& fehler) {
    auto [typ, nachricht] = Beschreibe(fehler);
    return typ + u": " + nachricht;
}

} // namespace

RpcGegenstelle::RpcGegenstelle(Ref<Strom> ein, Ref<Strom> aus, Protokoll protokoll)
    : ein_(std::move(ein)), aus_(std::move(aus)), leser_(ein_), schreiber_(aus_),
      protokoll_(std::move(protokoll)) {}

void RpcGegenstelle::Starte() {
    if (!gestartet_.exchange(true))
        StarteFaden("JsonRpc", [ich = Ref(this)] { ich->Lesen(); });
}

void RpcGegenstelle::Dispose() {
    Trenne();
    ein_->Schliesse();
    aus_->Schliesse();
}

void RpcGegenstelle::Trage(std::u16string methode, Anfragebehandler behandler) {
    std::lock_guard halt(sperre_);
    anfragebehandler_.insert_or_assign(std::move(methode), std::move(behandler));
}

void RpcGegenstelle::TrageMeldung(std::u16string methode, Meldungsbehandler behandler) {
    std::lock_guard halt(sperre_);
    meldungsbehandler_.insert_or_assign(std::move(methode), std::move(behandler));
}

// Reading ---------------------------------------------------------------------

void RpcGegenstelle::Lesen() {
    while (!getrennt_) {
        auto [art, inhalt, fehler] = leser_.Lies();
        if (art == LeseArt::Ende)
            break;
        if (art == LeseArt::Uebersprungen) {
            Protokolliere({u"Rahmen: ", fehler});
            continue;
        }
        try {
            Verarbeite(inhalt);
        } catch (...) {
            Protokolliere({u"Nachricht: ", Angaben(std::current_exception())});
        }
    }
    Trenne();
}

void RpcGegenstelle::Verarbeite(std::string_view inhalt) {
    Json nachricht;
    try {
        nachricht = Json::Lies(inhalt, {.Tiefe = Hoechsttiefe});
    } catch (const JsonException&) {
        return SendeFehler(nullptr, JsonRpcFehler::KeinJson,
                           Verbinde(u"Kein gültiges JSON (oder tiefer als ", Hoechsttiefe, u" Stufen)."));
    }
    auto methode = nachricht[u"method"].AlsText();
    const Json& id = nachricht[u"id"];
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
        if (laufendeZahl_ == HoechstensLaufende) {
            halt.unlock();
            return SendeFehler(id, JsonRpcFehler::Intern, u"Zu viele offene Anfragen.");
        }
        laufendeZahl_++;
        behandler = gefunden->second;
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
        if (eintrag != laufende_.end() && eintrag->second == quelle)
            laufende_.erase(eintrag);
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
            if (eintrag != laufende_.end())
                quelle = eintrag->second;
        }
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
    auto id = nachricht[u"id"].AlsGanzzahl();
    auto quelle = id ? NimmOffene(*id) : std::nullopt;
    if (!quelle)
        return;
    const Json& fehler = nachricht[u"error"];
    if (fehler.IstObjekt())
        quelle->SetzeFehler(std::make_exception_ptr(
            JsonRpcFehler(fehler[u"code"].AlsGanzzahl<int32_t>().value_or(JsonRpcFehler::Intern),
                          std::u16string(fehler[u"message"].AlsText().value_or(u"Fehler ohne Text.")))));
    else
        quelle->Setze(nachricht.Nimm(u"result"));
}

// Writing ---------------------------------------------------------------------

Aufgabe<Json> RpcGegenstelle::Frage(std::u16string methode, Json parameter, CancellationToken abbruch) {
    const Ref ich(this);
    abbruch.Pruefe();
    Aufgabenquelle<Json> quelle;
    int64_t id;
    {
        // Whoever disconnects sets the mark first and then takes the lock: no request is left behind.
        std::lock_guard halt(sperre_);
        if (getrennt_)
            throw GetrenntFehler();
        id = ++letzteId_;
        offene_.emplace(id, quelle);
    }
    Sende({{"id", id}, {"method", methode}, {"params", parameter}});
    auto anmeldung = abbruch.BeiAbbruch([this, ich, id] {
        if (auto offen = NimmOffene(id)) {
            offen->BrichAb();
            Melde(u"$/cancelRequest", Json(Json::Objekt{{u"id", id}}));
        }
    });
    co_return co_await quelle.HoleAufgabe();
}

std::optional<Aufgabenquelle<Json>> RpcGegenstelle::NimmOffene(int64_t id) {
    std::lock_guard halt(sperre_);
    auto knoten = offene_.extract(id);
    return knoten ? std::optional(std::move(knoten.mapped())) : std::nullopt;
}

void RpcGegenstelle::Sende(std::initializer_list<Teil> teile) {
    if (getrennt_)
        return;
    std::string nachricht = R"({"jsonrpc":"2.0")";
    for (auto& [name, wert] : teile)
        if (wert.IstDa())
            ((((nachricht += ",\"") += name) += "\":") += wert.Schreibe());
    schreiber_.Schreibe(nachricht += '}');
    if (schreiber_.Getrennt())
        Trenne();
}

void RpcGegenstelle::SendeFehler(const Json& id, int32_t code, std::u16string text) {
    Sende({{"id", id}, {"error", Json::Objekt{{u"code", code}, {u"message", std::move(text)}}}});
}

void RpcGegenstelle::Trenne() {
    if (getrennt_.exchange(true))
        return;
    std::unordered_map<int64_t, Aufgabenquelle<Json>> offene;
    std::unordered_map<std::string, CancellationTokenSource> laufende;
    {
        std::lock_guard halt(sperre_);
        offene.swap(offene_);
        laufende.swap(laufende_);
    }
    for (auto& [id, quelle] : offene)
        quelle.SetzeFehler(std::make_exception_ptr(GetrenntFehler()));
    for (auto& [id, quelle] : laufende)
        try {
            quelle.BrichAb();
        } catch (...) { // whoever was told has failed, not this
        }
    try {
        Getrennt();
    } catch (...) {
        Protokolliere({u"Getrennt: ", Beschreibe(std::current_exception()).Nachricht});
    }
}

void RpcGegenstelle::Protokolliere(std::initializer_list<std::u16string_view> teile) noexcept {
    if (!protokoll_)
        return;
    std::u16string zeile = u"[jsonrpc] ";
    for (auto teil : teile)
        zeile += teil;
    try {
        protokoll_(zeile);
    } catch (...) { // there is nobody left to tell
    }
}

} // namespace Tervan::Global
