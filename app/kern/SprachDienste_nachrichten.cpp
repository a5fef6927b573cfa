/*
 * Connects a language server's RPC channel to the service and the service to the extension host.
 * MeldeAn registers handlers that pass server messages to the methods below: diagnostics go into
 * the collection, texts to the throttled writer, progress to the status line, edits to the
 * BearbeitungenAnwenden callback. Verbinde sets up the other side: the host's requests come in and
 * are checked with Gehoert, while state changes and other server messages go out through
 * ZustandGeaendert and Gemeldet. The handlers hold the service, the server's entry and the host
 * weakly, so a registration keeps none of them alive.
 */
#include "app/kern/HostAnschluss.h"
#include "app/kern/SprachDienste.h"

#include "basis/aufgaben/ImKontext.h"
#include "basis/text/Text.h"
#include "larix/vorschau/Vorschaunachrichten.h"

/// What the studio does with the messages of language servers, and what extensions may do with the servers.
namespace Tervan::Studio {

using namespace Global::Lsp;

namespace {

// Bounds one publishDiagnostics message: of 10,002 entries 10,000 are kept, and a note tells of
// the 2 that were dropped.
constexpr size_t HoechstensDiagnosen = 10'000;
// Bounds the answer to one workspace/configuration request: 300 items get 256 values, the rest
// none.
constexpr size_t HoechstensEinstellungen = 256;

/// Servers only watch what holds them. When it is gone, nobody is interested in them any more.
template <typename T>
Ref<T> Lebendes(const Schwach<T>& objekt) {
    if (auto ref = objekt.Hole())
        return ref;
    // Throwing ends the handler before it touches a dead object, so callers may use the result
    // without a check.
    throw OperationCanceledException();
}

} // namespace

void SprachDienste::MeldeAn(Global::RpcGegenstelle& rpc, const Ref<Eintrag>& ref) {
    using Abbruch = CancellationToken;
    // The handlers are stored in the connection. Strong references there would keep the service
    // and the entry alive for as long as the connection exists.
    const Schwach<SprachDienste> ich(this);
    const Schwach<Eintrag> eintrag(ref);
    // A copy, because the handler for other messages needs only the name and so works without the
    // entry.
    const std::u16string sprache = ref->Sprache;

    rpc.BeiMeldung<Json>(u"textDocument/publishDiagnostics", [ich, eintrag](const Json& parameter) {
        Lebendes(ich)->BeiDiagnosen(*Lebendes(eintrag), parameter);
    });
    rpc.BeiMeldung<LogMessageParams>(u"window/logMessage", [ich, eintrag](const LogMessageParams& meldung) {
        Lebendes(ich)->SchreibeGedrosselt(*Lebendes(eintrag), meldung.Message);
    });
    rpc.BeiMeldung<ShowMessageParams>(u"window/showMessage",
                                      [ich, eintrag](const ShowMessageParams& meldung) {
                                          Lebendes(ich)->BeiMeldung(*Lebendes(eintrag), meldung);
                                      });
    rpc.BeiMeldung<Json>(u"$/progress", [ich, eintrag](const Json& parameter) {
        Lebendes(ich)->BeiFortschritt(*Lebendes(eintrag), parameter);
    });
    using UI::Larix::VorschauBild;
    rpc.BeiMeldung<VorschauBild>(
        VorschauBild::Methode, [ich](const VorschauBild& bild) { Lebendes(ich)->VorschauGezeichnet(bild); });
    // Messages without a handler of their own go on to the subscribers of Gemeldet. Names with
    // "$/" are left out, since the protocol lets a receiver ignore them.
    rpc.BeiSonstigerMeldung = [ich, sprache](const std::u16string& methode, const Json& parameter) {
        if (!methode.starts_with(u"$/"))
            Lebendes(ich)->Gemeldet(sprache, methode, parameter);
    };

    rpc.Behandle<ConfigurationParams, Json>(
        u"workspace/configuration", [ich](const ConfigurationParams& parameter, Abbruch) -> Aufgabe<Json> {
            co_return Lebendes(ich)->Konfiguration(parameter);
        });
    // The null only acknowledges the request. The diagnostics come from the separate questions
    // that ZieheAlle asks.
    rpc.Behandle<Json, Json>(u"workspace/diagnostic/refresh", [ich, eintrag](Json, Abbruch) -> Aufgabe<Json> {
        Lebendes(ich)->ZieheAlle(*Lebendes(eintrag));
        co_return nullptr;
    });
    // Not a coroutine itself: it hands back the task of WendeAn, which holds the service until the
    // edit is answered.
    rpc.Behandle<ApplyWorkspaceEditParams, ApplyWorkspaceEditResult>(
        u"workspace/applyEdit", [ich](const ApplyWorkspaceEditParams& parameter, Abbruch) {
            return Lebendes(ich)->WendeAn(parameter.Edit);
        });
    // These are requests, so the server expects an answer. Null gives it one, but nothing is
    // registered and no choice is shown to the user.
    for (auto methode : {u"client/registerCapability", u"client/unregisterCapability",
                         u"window/workDoneProgress/create", u"window/showMessageRequest"})
        rpc.Behandle<Json, Json>(methode, [](Json, Abbruch) -> Aufgabe<Json> { co_return nullptr; });
}

void SprachDienste::BeiDiagnosen(Eintrag& eintrag, const Json& parameter) {
    // The reader applies the limit for one message. Setze stores the result under the language and
    // returns how many entries were dropped.
    int32_t verworfen =
        diagnosen_->Setze(eintrag.Sprache, LspLeser::Diagnosen(parameter, HoechstensDiagnosen));
    if (verworfen > 0)
        SchreibeGedrosselt(
            eintrag, Tervan::Verbinde(u"Diagnosen gekürzt: ", verworfen, u" über den Grenzen verworfen."));
}

void SprachDienste::BeiMeldung(Eintrag& eintrag, const ShowMessageParams& meldung) {
    SchreibeGedrosselt(eintrag, meldung.Message, &Eintrag::Meldungen);
    // Type 1 is an error in the protocol. Only errors also reach the status line, under a key such
    // as "sprache.p".
    if (meldung.Type == 1)
        ui_->SetzeStatus(u"sprache." + eintrag.Sprache,
                         Tervan::Verbinde(sprachen_->Anzeigename(eintrag.Sprache), u": ", meldung.Message));
}

/// Servers tell of all kinds of work; only reading the folder makes their answers incomplete.
void SprachDienste::BeiFortschritt(Eintrag& eintrag, const Json& parameter) {
    const Json &vorgang = parameter[u"token"], &stand = parameter[u"value"];
    const auto art = stand[u"kind"].AlsText();
    // Only a begin can match, and only by the start of its title: "indexing" does, "lint" doesn't,
    // and a missing title counts as empty text.
    const bool beginnt =
        art == u"begin" && Beginnt(stand[u"title"].AlsText().value_or(u""), u"index", GrossKlein::EgalAscii);
    {
        std::lock_guard halt(sperre_);
        // Reports and ends count only for the token stored at the beginning, so the end of a lint
        // run can't finish the reading. A missing token is turned away first, as it could
        // otherwise equal the empty Json that stands for "nothing is being read".
        if (!vorgang.IstDa() || (!beginnt && eintrag.Lesevorgang != vorgang))
            return;
        eintrag.Lesevorgang = art == u"end" ? Json() : vorgang;
    }
    const auto prozent = stand[u"percentage"].AlsGanzzahl<int32_t>();
    // A begin or report without a percentage shows 0 %. After an end no value is passed, which
    // empties the text.
    SetzeLesestand(eintrag, art == u"end" ? Wahltext() : Tervan::Verbinde(prozent.value_or(0), u" %"));
}

void SprachDienste::SetzeLesestand(const Eintrag& eintrag, const Wahltext& stand) {
    // The suffix keeps this apart from the key that BeiMeldung uses, so progress doesn't overwrite
    // an error message.
    ui_->SetzeStatus(Tervan::Verbinde(u"sprache.", eintrag.Sprache, u".ordner"),
                     stand ? u"Ordner wird gelesen: " + *stand : std::u16string());
}

Json SprachDienste::Konfiguration(const ConfigurationParams& parameter) const {
    // A request without items is answered with an error, not with an empty list.
    if (!parameter.Items)
        throw ArgumentNullException(u"items");
    Json::Liste werte;
    // The server matches values to its items by position, so an item without a section, or asked
    // while no Einstellung is set, still gets an empty value. Items "a", none, "b" give
    // [1.50,null,null] when only "a" is known.
    for (auto& frage :
         std::span(*parameter.Items).first(std::min(parameter.Items->size(), HoechstensEinstellungen)))
        werte.push_back(frage.Section && Einstellung ? Einstellung(*frage.Section) : Json());
    return werte;
}

void SprachDienste::ZieheAlle(const Eintrag& eintrag) {
    auto kunde = Kunde(eintrag.Sprache);
    std::vector<Ref<LspDokument>> dokumente;
    {
        // The list is copied under the lock and asked about after it, so the lock isn't held
        // during the questions and the list may change meanwhile.
        std::lock_guard halt(sperre_);
        dokumente = eintrag.Dokumente;
    }
    for (auto& dokument : dokumente)
        if (kunde)
            Ziehe(kunde, dokument);
}

Aufgabe<ApplyWorkspaceEditResult> SprachDienste::WendeAn(Json edit) {
    // The coroutine goes on after its caller has returned. This reference keeps the service alive
    // across the wait for the UI thread.
    const Ref ich(this);
    auto bearbeitung = LspLeser::Bearbeitung(edit);
    // The first reason found stands and the later checks are skipped, so an edit that can't be
    // read is never called a missing acceptor.
    ApplyWorkspaceEditResult ergebnis{false, bearbeitung.Fehler};
    if (!ergebnis.FailureReason && bearbeitung.HatDateiOperationen)
        ergebnis.FailureReason = u"Dateien anlegen, umbenennen oder löschen geht nicht.";
    if (!ergebnis.FailureReason && !BearbeitungenAnwenden)
        ergebnis.FailureReason = u"Niemand nimmt Bearbeitungen an.";
    if (ergebnis.FailureReason)
        co_return ergebnis;
    // Documents belong to the UI thread.
    auto angewendet =
        ImKontext(heimat_, [ich, bearbeitung] { return ich->BearbeitungenAnwenden(bearbeitung); });
    // The callback returns a reason for refusing, or nothing when the edit was applied. Applied
    // follows from that alone.
    ergebnis.FailureReason = co_await angewendet;
    ergebnis.Applied = !ergebnis.FailureReason;
    co_return ergebnis;
}

// For extensions ------------------------------------------------------------------------

/// Only the extension that declared a language may use its server.
bool SprachDienste::Gehoert(const std::u16string& sprache, const std::u16string& erweiterung) const {
    // A language that nobody declared has no owner and so belongs to no extension.
    auto* besitzer = sprachen_->Erweiterung(sprache);
    return besitzer && *besitzer == erweiterung;
}

void SprachDienste::Verbinde(HostAnschluss& host, Ref<SprachRegister> sprachen) {
    sprachen_ = std::move(sprachen);
    const Schwach<SprachDienste> ich(this);
    host.SprachStarten = [ich](SprachStartParameter start) {
        return Lebendes(ich)->BeiStarten(std::move(start));
    };
    host.SprachFragen = [ich](SprachFrageParameter frage, CancellationToken abbruch) {
        return Lebendes(ich)->BeiFragen(std::move(frage), std::move(abbruch));
    };
    host.SprachMelden = [ich](const SprachMeldungParameter& meldung) { Lebendes(ich)->BeiMelden(meldung); };

    // These two subscriptions live in the service, which may outlast the host. Once the host is
    // gone, they do nothing.
    const Schwach<HostAnschluss> schwacherHost(&host);
    ZustandGeaendert +=
        [schwacherHost](const std::u16string& sprache, const std::u16string& zustand, const Wahltext& grund) {
            if (auto h = schwacherHost.Hole())
                h->MeldeSprachZustand({sprache, zustand, grund});
        };
    // The register is captured by itself, so the owner can be looked up without reaching back into
    // the service.
    Gemeldet += [schwacherHost, sprachen = sprachen_](const std::u16string& sprache,
                                                      const std::u16string& methode, const Json& wert) {
        auto* besitzer = sprachen->Erweiterung(sprache);
        if (auto h = schwacherHost.Hole())
            h->MeldeSprachMeldung({besitzer ? *besitzer : u"", sprache, methode, wert});
    };
}

Aufgabe<SprachDienste::Wahltext> SprachDienste::BeiStarten(SprachStartParameter start) {
    // The returned text is the reason for a failure; no value means success.
    if (!Gehoert(start.Sprache, start.Erweiterung))
        co_return Tervan::Verbinde(u"Die Sprache „", start.Sprache, u"“ gehört nicht zur Erweiterung „",
                                   start.Erweiterung, u"“.");
    // Comes before the start, so it is passed on even if the start fails afterwards.
    if (start.Ausgelassen)
        EinstellungenAusgelassen(*start.Ausgelassen);
    co_return co_await StarteAsync(std::move(start));
}

Aufgabe<Json> SprachDienste::BeiFragen(SprachFrageParameter frage, CancellationToken abbruch) {
    auto kunde = Gehoert(frage.Sprache, frage.Erweiterung) ? Kunde(frage.Sprache) : nullptr;
    // A foreign extension, a server that isn't running and any other method all get the same empty
    // value, without an error.
    if (!kunde || frage.Methode != u"workspace/executeCommand") // no other question is for extensions
        co_return Json();
    co_return co_await kunde->FrageRohAsync(std::move(frage.Methode), std::move(frage.Wert),
                                            std::move(abbruch));
}

void SprachDienste::BeiMelden(const SprachMeldungParameter& meldung) {
    // A notification has no answer that could carry a refusal, so what isn't permitted is dropped
    // silently.
    if (!Gehoert(meldung.Sprache, meldung.Erweiterung) || !SprachGrenzen::IstErlaubteMeldung(meldung.Methode))
        return;
    if (auto kunde = Kunde(meldung.Sprache))
        kunde->Melde(meldung.Methode, meldung.Wert);
}

} // namespace Tervan::Studio
