#include "global/dap/DapGegenstelle.h"

#include "basis/aufgaben/Hintergrund.h"
#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"

namespace Tervan::Global::Dap {

namespace {

constexpr size_t Textlaenge = 65'536;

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
    : Nachrichtenverbindung("dap", std::move(ein), std::move(aus), std::move(protokoll)) {}

DapFehler DapGegenstelle::Getrenntfehler(std::u16string befehl) {
    return {std::move(befehl), u"Der Debug-Adapter ist getrennt.", true};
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

void DapGegenstelle::BeiKeinemJson() { Protokolliere({u"Kein gültiges JSON."}); }

void DapGegenstelle::Verarbeite(Json nachricht) {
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
            DapFehler(std::move(offene->Name), DapGrenzen::Kuerze(Fehlertext(nachricht)))));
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
    Schreibe(NaechsteNummer(), {{u"type", u"response"},
                                {u"request_seq", nummer},
                                {u"success", !fehler},
                                {u"command", befehl},
                                {u"message", fehler},
                                {u"body", std::move(inhalt)}});
}

// Writing ---------------------------------------------------------------------

void DapGegenstelle::SendeFrage(int64_t nummer, const std::u16string& befehl, const Json& argumente) {
    Schreibe(nummer, {{u"type", u"request"}, {u"command", befehl}, {u"arguments", argumente}});
}

void DapGegenstelle::Schreibe(int64_t nummer, Json::Objekt nachricht) {
    nachricht.insert(nachricht.begin(), {u"seq", nummer});
    Sende(Json(std::move(nachricht)).Schreibe());
}

std::exception_ptr DapGegenstelle::Trennfehler(std::u16string befehl) {
    return std::make_exception_ptr(Getrenntfehler(std::move(befehl)));
}

void DapGegenstelle::BeiTrennung() {
    // What the handlers hold may hold this.
    std::unordered_map<std::u16string, Anfragebehandler> anfragebehandler;
    std::unordered_map<std::u16string, Ereignisbehandler> ereignisbehandler;
    {
        std::lock_guard halt(sperre_);
        anfragebehandler.swap(anfragebehandler_);
        ereignisbehandler.swap(ereignisbehandler_);
    }
    try {
        abbruch_.BrichAb();
    } catch (...) { // whoever was told has failed, not this
    }
}

} // namespace Tervan::Global::Dap
