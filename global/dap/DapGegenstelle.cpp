#include "global/dap/DapGegenstelle.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"

namespace Tervan::Global::Dap {

namespace {

constexpr int32_t Hoechsttiefe = 64;
constexpr int32_t HoechstensLaufende = 64;
constexpr size_t Textlaenge = 65'536;

/// "Typename: message", as logs and answers say it.
std::u16string Angaben(const std::exception_ptr& fehler) {
    auto [typ, nachricht] = Beschreibe(fehler);
    return typ + u": " + nachricht;
}

/// Values may be long and stand there often: what comes behind the longest text isn't worth the room.
void Ersetze(std::u16string& text, const std::u16string& gesucht, std::u16string_view wert) {
    for (size_t ort = 0; (ort = text.find(gesucht, ort)) <= Textlaenge; ort += wert.size())
        text.replace(ort, gesucht.size(), wert);
}

/// What the adapter has to say for its refusal, in the best of the forms that there are for it.
std::u16string Fehlertext(const Json& antwort) {
    const Json& fehler = antwort[u"body"][u"error"];
    std::u16string text(fehler[u"format"].AlsText().value_or(u"").substr(0, Textlaenge + 1));
    if (text.empty()) {
        text = antwort[u"message"].AlsText().value_or(u"");
        return text.empty() ? u"Der Adapter lehnt ab (ohne Text)." : text;
    }
    for (const auto& [name, wert] : fehler[u"variables"].AlsObjekt())
        if (const auto ersatz = wert.AlsText())
            Ersetze(text, Verbinde(u"{", name, u"}"), *ersatz);
    return text;
}

} // namespace

std::u16string DapGrenzen::Kuerze(std::u16string_view text) {
    return text.size() <= Textlaenge ? std::u16string(text)
                                     : std::u16string(text.substr(0, Textlaenge)) + u"…";
}

DapGegenstelle::DapGegenstelle(Ref<Strom> ein, Ref<Strom> aus, Protokoll protokoll)
    : ein_(std::move(ein)), aus_(std::move(aus)), leser_(ein_), schreiber_(aus_),
      protokoll_(std::move(protokoll)) {}

DapFehler DapGegenstelle::Getrenntfehler(std::u16string befehl) {
    return {std::move(befehl), u"Der Debug-Adapter ist getrennt.", true};
}

void DapGegenstelle::Starte() {
    if (!gestartet_.exchange(true))
        StarteFaden("Dap", [ich = Ref(this)] { ich->Lesen(); });
}

void DapGegenstelle::Dispose() {
    Trenne();
    ein_->Schliesse();
    aus_->Schliesse();
}

void DapGegenstelle::Behandle(std::u16string befehl, Anfragebehandler behandler) {
    std::lock_guard halt(sperre_);
    anfragebehandler_.insert_or_assign(std::move(befehl), std::move(behandler));
}

void DapGegenstelle::BeiEreignis(std::u16string ereignis, Ereignisbehandler behandler) {
    std::lock_guard halt(sperre_);
    ereignisbehandler_.insert_or_assign(std::move(ereignis), std::move(behandler));
}

// Reading ---------------------------------------------------------------------

void DapGegenstelle::Lesen() {
    while (!getrennt_) {
        auto [art, inhalt, fehler] = leser_.Lies();
        if (art == LeseArt::Ende)
            break;
        gehoert_ = JetztMs();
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

void DapGegenstelle::Verarbeite(std::string_view inhalt) {
    Json nachricht;
    try {
        nachricht = Json::Lies(inhalt, {.Tiefe = Hoechsttiefe});
    } catch (const JsonException&) {
        return Protokolliere({u"Kein gültiges JSON."});
    }
    const auto art = nachricht[u"type"].AlsText();
    if (!art)
        return Protokolliere({u"Keine Nachricht nach DAP."});
    if (*art == u"response")
        return Antwort(nachricht);
    if (const auto name = nachricht[u"event"].AlsText(); name && *art == u"event")
        return MeldeEreignis(std::u16string(*name), nachricht[u"body"]);
    const auto befehl = nachricht[u"command"].AlsText();
    const auto nummer = nachricht[u"seq"].AlsGanzzahl();
    if (*art == u"request" && befehl && nummer)
        return Anfrage(*nummer, std::u16string(*befehl), nachricht.Nimm(u"arguments"));
    Protokolliere({u"Unbekannte oder unvollständige Nachricht."});
}

void DapGegenstelle::Antwort(Json& nachricht) {
    const auto nummer = nachricht[u"request_seq"].AlsGanzzahl();
    auto offene = nummer ? NimmOffene(*nummer) : std::nullopt;
    if (!offene)
        return;
    if (nachricht[u"success"].AlsWahrheitswert().value_or(false))
        offene->Quelle.Setze(nachricht.Nimm(u"body"));
    else
        offene->Quelle.SetzeFehler(std::make_exception_ptr(
            DapFehler(std::move(offene->Befehl), DapGrenzen::Kuerze(Fehlertext(nachricht)))));
}

void DapGegenstelle::MeldeEreignis(const std::u16string& name, const Json& inhalt) {
    Ereignisbehandler behandler;
    {
        std::lock_guard halt(sperre_);
        if (auto gefunden = ereignisbehandler_.find(name); gefunden != ereignisbehandler_.end())
            behandler = gefunden->second;
    }
    try {
        if (behandler)
            behandler(inhalt);
    } catch (...) {
        Protokolliere({u"Ereignis ", name, u": ", Angaben(std::current_exception())});
    }
}

void DapGegenstelle::Anfrage(int64_t nummer, std::u16string befehl, Json argumente) {
    Anfragebehandler behandler;
    {
        std::lock_guard halt(sperre_);
        if (auto gefunden = anfragebehandler_.find(befehl); gefunden != anfragebehandler_.end())
            behandler = gefunden->second;
    }
    if (!behandler)
        return Antworte(nummer, befehl, Verbinde(u"Unbekannter Befehl „", befehl, u"“."));
    if (++laufende_ > HoechstensLaufende) {
        laufende_--;
        return Antworte(nummer, befehl, u"Zu viele offene Anfragen.");
    }
    ImHintergrund([ich = Ref(this), behandler = std::move(behandler), nummer, befehl = std::move(befehl),
                   argumente = std::move(argumente)]() mutable {
        (void)ich->Bearbeite(std::move(behandler), nummer, std::move(befehl), std::move(argumente));
    });
}

Aufgabe<> DapGegenstelle::Bearbeite(Anfragebehandler behandler, int64_t nummer, std::u16string befehl,
                                    Json argumente) {
    const Ref ich(this);
    Json inhalt;
    std::optional<std::u16string> fehler;
    try {
        inhalt = co_await behandler(std::move(argumente), abbruch_.Token());
    } catch (const DapFehler& e) {
        fehler = e.Nachricht();
    } catch (const OperationCanceledException& e) {
        fehler = e.Nachricht();
    } catch (...) {
        fehler = Angaben(std::current_exception());
    }
    laufende_--;
    Antworte(nummer, befehl, fehler, std::move(inhalt));
}

void DapGegenstelle::Antworte(int64_t nummer, std::u16string_view befehl,
                              const std::optional<std::u16string>& fehler, Json inhalt) {
    Schreibe(++letzteNummer_, {{u"type", u"response"},
                               {u"request_seq", nummer},
                               {u"success", !fehler},
                               {u"command", befehl},
                               {u"message", fehler},
                               {u"body", std::move(inhalt)}});
}

// Writing ---------------------------------------------------------------------

Aufgabe<Json> DapGegenstelle::Frage(std::u16string befehl, Json argumente, CancellationToken abbruch) {
    const Ref ich(this);
    abbruch.Pruefe();
    Aufgabenquelle<Json> quelle;
    const int64_t nummer = ++letzteNummer_;
    {
        // Whoever disconnects sets the mark first and then takes the lock: no request is left behind.
        std::lock_guard halt(sperre_);
        if (getrennt_)
            throw Getrenntfehler(std::move(befehl));
        offene_.emplace(nummer, Offene{befehl, quelle});
    }
    Schreibe(nummer,
             {{u"type", u"request"}, {u"command", std::move(befehl)}, {u"arguments", std::move(argumente)}});
    auto anmeldung = abbruch.BeiAbbruch([this, ich, nummer] {
        if (auto offene = NimmOffene(nummer))
            offene->Quelle.BrichAb();
    });
    co_return co_await quelle.HoleAufgabe();
}

std::optional<DapGegenstelle::Offene> DapGegenstelle::NimmOffene(int64_t nummer) {
    std::lock_guard halt(sperre_);
    auto knoten = offene_.extract(nummer);
    return knoten ? std::optional(std::move(knoten.mapped())) : std::nullopt;
}

void DapGegenstelle::Schreibe(int64_t nummer, Json::Objekt nachricht) {
    if (getrennt_)
        return;
    nachricht.insert(nachricht.begin(), {u"seq", nummer});
    schreiber_.Schreibe(Json(std::move(nachricht)).Schreibe());
    if (schreiber_.Getrennt())
        Trenne();
}

void DapGegenstelle::Trenne() {
    if (getrennt_.exchange(true))
        return;
    std::unordered_map<int64_t, Offene> offene;
    // What the handlers hold may hold this.
    std::unordered_map<std::u16string, Anfragebehandler> anfragebehandler;
    std::unordered_map<std::u16string, Ereignisbehandler> ereignisbehandler;
    {
        std::lock_guard halt(sperre_);
        offene.swap(offene_);
        anfragebehandler.swap(anfragebehandler_);
        ereignisbehandler.swap(ereignisbehandler_);
    }
    for (auto& [nummer, offen] : offene)
        offen.Quelle.SetzeFehler(std::make_exception_ptr(Getrenntfehler(offen.Befehl)));
    try {
        abbruch_.BrichAb();
    } catch (...) { // whoever was told has failed, not this
    }
    try {
        Getrennt();
    } catch (...) {
        Protokolliere({u"Getrennt: ", Beschreibe(std::current_exception()).Nachricht});
    }
}

void DapGegenstelle::Protokolliere(std::initializer_list<std::u16string_view> teile) noexcept {
    if (!protokoll_)
        return;
    std::u16string zeile = u"[dap] ";
    for (auto teil : teile)
        zeile += teil;
    try {
        protokoll_(zeile);
    } catch (...) { // there is nobody left to tell
    }
}

} // namespace Tervan::Global::Dap
