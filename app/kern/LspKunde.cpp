/*
 * Carries one language server through its start, its documents and its end, over a single JSON-RPC
 * connection. The answer to initialize fills faehigkeiten_, which the document notices and the
 * questions about documents consult before they send anything. Unsent changes and the note of who
 * has a document open lie in the document, under its own lock; sperre_ guards only what the client
 * knows itself. Most questions run through FrageAsync, which turns failures into nothing, and
 * Lies, which reads the answer; renaming takes FrageRohAsync instead, so that the server's error
 * reaches the caller.
 */
#include "app/kern/LspKunde.h"

#include "basis/dateien/Dateiuri.h"
#include "basis/dateien/Pfad.h"
#include "basis/prozesse/Umgebung.h"

#include <unistd.h>

namespace Tervan::Studio {

using namespace Global::Lsp;

namespace {

constexpr size_t HoechstensVorschlaege = 5'000;
constexpr size_t HoechstensDiagnosen = 10'000;
constexpr size_t HoechstensFarben = 500'000;
const Json& Leer = *new Json(Json::Objekt()); // threads may still send when the process ends

/// Parameters have to be an object or a list.
const Json& AlsParameter(const Json& wert) { return wert.IstObjekt() || wert.IstListe() ? wert : Leer; }

// Puts a reader behind a question: no answer stays no answer, and only a real one reaches the
// reader, which may still return nothing itself. The task and the reader are taken by value
// because they have to live in the coroutine's frame until the answer comes.
template <typename T, typename F>
Aufgabe<std::optional<T>> Lies(Aufgabe<std::optional<Json>> antwort, F lies) {
    std::optional<Json> json = co_await antwort;
    if (!json)
        co_return std::nullopt;
    co_return lies(*json);
}

std::vector<WorkspaceFolder> Arbeitsordner(std::u16string_view ordner) {
    return {{Dateiuri::Von(ordner), std::u16string(Pfad::Name(Pfad::OhneEndtrenner(ordner)))}};
}

// Moves the options out of start, so whatever else is needed of them has to be read before the
// call. With an empty folder both WorkspaceFolders and RootUri stay unset.
InitialisierungsParameter Startparameter(SprachStartParameter& start, std::u16string_view ordner) {
    InitialisierungsParameter p{.ProcessId = getpid(),
                                .InitializationOptions = std::move(start.Optionen),
                                .Capabilities = KundenFaehigkeiten(),
                                .ClientInfo = ClientInfo{u"Tervan.Studio", u"1.0.0.0"}};
    if (!ordner.empty()) {
        p.WorkspaceFolders = Arbeitsordner(ordner);
        p.RootUri = p.WorkspaceFolders->front().Uri;
    }
    return p;
}

} // namespace

ServerFaehigkeiten LspKunde::Faehigkeiten() const {
    std::lock_guard halt(sperre_);
    return faehigkeiten_;
}

// Life ------------------------------------------------------------------------

Aufgabe<> LspKunde::InitialisiereAsync(SprachStartParameter start, std::u16string arbeitsordner,
                                       CancellationToken abbruch) {
    // Keeps the client alive while it waits, as its members are used again after the server's
    // answer.
    const Ref ich(this);
    const bool hatEinstellungen = start.Einstellungen.IstObjekt();
    {
        std::lock_guard halt(sperre_);
        einstellungen_ = start.Einstellungen;
        arbeitsordner_ = arbeitsordner;
        liestEinstellungen_ = std::ranges::count(start.Argumente, u"--enable-config=true") > 0;
        // Has to be read before Startparameter moves the options away. An explicit path here means
        // that the server needn't search for the build data itself.
        suchtBaudaten_ = !start.Optionen[u"compilationDatabasePath"].AlsText();
    }
    // Settings come too late for what a server loads from the folder while it starts: until it has them, it
    // knows only the user's own.
    const std::u16string heim = Heimordner();
    const bool wartet = hatEinstellungen && !arbeitsordner.empty();
    // With settings and the folder /a/b, the server starts in the user's home, or in / if there is
    // none, and gets /a/b only at the end. Without settings it starts in /a/b at once; without a
    // folder it is told of none.
    const auto parameter = Startparameter(start, !wartet ? arbeitsordner : heim.empty() ? u"/" : heim);
    Json antwort = co_await rpc_->FrageAsync(u"initialize", parameter, abbruch);
    {
        std::lock_guard halt(sperre_);
        // Noted before "initialized" goes out. Until this line the capabilities are the default
        // ones, and questions that depend on them are answered with nothing.
        faehigkeiten_ = LspLeser::Faehigkeiten(antwort[u"capabilities"]);
    }
    rpc_->Melde(u"initialized", Leer);
    // Must come before the change of folders below, or the server would load the real folder
    // without its settings.
    if (hatEinstellungen) // others ask, or need none
        MeldeEinstellungen();
    if (wartet) {
        // Takes away exactly the folder named at the start, which is why the parameters are kept
        // until now. They do have one here: whoever waits starts with the home folder or /,
        // neither of them empty.
        const Json wechsel = Json::Objekt{{u"removed", NachJson(parameter.WorkspaceFolders)},
                                          {u"added", NachJson(Arbeitsordner(arbeitsordner))}};
        rpc_->Melde(u"workspace/didChangeWorkspaceFolders", Json(Json::Objekt{{u"event", wechsel}}));
    }
}

void LspKunde::MeldeEinstellungen() {
    // Copies the settings under the lock and lets it go before sending. If the start brought no
    // object, the server is told null.
    std::unique_lock halt(sperre_);
    const Json gesetzte = einstellungen_.IstObjekt() ? einstellungen_ : Json(nullptr);
    halt.unlock();
    rpc_->Melde(u"workspace/didChangeConfiguration", Json(Json::Objekt{{u"settings", gesetzte}}));
}

Aufgabe<> LspKunde::StoppeAsync(CancellationToken abbruch) {
    // rpc_ is needed again after the wait. FrageAsync swallows an error or a cancellation of
    // "shutdown", so "exit" is sent even then.
    const Ref ich(this);
    (void)co_await FrageAsync(rpc_, true, u"shutdown", Leer, std::move(abbruch));
    rpc_->Melde(u"exit", Leer);
}

// Documents ---------------------------------------------------------------------
//
// What is sent and what is noted of it go together under the document's lock. Sending never waits.

/// Some only want to hear of saving.
static bool WillDokumente(const ServerFaehigkeiten& f) { return f.Oeffnen || f.Abgleich > 0; }

// Compares whole folder names, not just beginnings: /a/b/c lies in /a/b, but /a/bc doesn't,
// because a c stands where the separator should be. A folder lies in itself. The index stays in
// range, since a path that starts with the folder and differs in size is longer.
static bool LiegtIn(std::u16string_view pfad, std::u16string_view ordner) {
    return pfad.starts_with(ordner) &&
           (pfad.size() == ordner.size() || ordner.ends_with(u'/') || pfad[ordner.size()] == u'/');
}

std::u16string LspKunde::LiestFremdes(const LspDokument& dokument) const {
    // Takes both locks in one step, so that two threads can't block each other by taking them in
    // opposite order. Whoever calls this must hold neither of them.
    const std::scoped_lock halt(sperre_, dokument.sperre_);
    // What lies above the open folder is read for that, too.
    const auto istFremd = [&](const std::u16string& ordner) {
        return !ordner.empty() && !LiegtIn(ordner, arbeitsordner_) && !LiegtIn(arbeitsordner_, ordner);
    };
    // The settings' folder is named first if both are foreign. The one with the build data counts
    // only while both flags are set.
    if (liestEinstellungen_ && istFremd(dokument.umfeld_.Einstellungen))
        return dokument.umfeld_.Einstellungen;
    if (liestEinstellungen_ && suchtBaudaten_ && istFremd(dokument.umfeld_.Bau))
        return dokument.umfeld_.Bau;
    return {};
}

/// Whoever lets the open folder's settings count trusts them also when he has another one open.
void LspKunde::VertraueEigenem(LspDokument& dokument) const {
    const std::scoped_lock halt(sperre_, dokument.sperre_);
    // Clearing an entry stays with the document, so a later client with another folder open finds
    // nothing foreign in it, until SetzeUmfeld brings a new value.
    for (std::u16string* ordner : {&dokument.umfeld_.Einstellungen, &dokument.umfeld_.Bau})
        if (liestEinstellungen_ && LiegtIn(*ordner, arbeitsordner_))
            ordner->clear();
}

void LspKunde::Geoeffnet(LspDokument& dokument) {
    // Comes first, as the surroundings may have changed since the document was opened. Geschlossen
    // then sends didClose if this server has it, and does nothing otherwise.
    if (!LiestFremdes(dokument).empty())
        return Geschlossen(dokument);
    VertraueEigenem(dokument);
    // Asked before the document is locked, here and in the methods below: Faehigkeiten takes
    // sperre_, and holding one lock while waiting for the other is left to the scoped_lock above.
    const bool meldet = WillDokumente(Faehigkeiten());
    std::lock_guard halt(dokument.sperre_);
    // A second call for the same client ends here, so the server doesn't get didOpen twice. A
    // document whose editor is gone isn't opened again.
    if (dokument.geschlossen_ || dokument.empfaenger_ == this)
        return;
    dokument.empfaenger_ = this;
    // didOpen carries the whole current text, so changes noted earlier are already in it; sent
    // afterwards, they would be applied twice. The receiver is noted even if the server doesn't
    // want to hear of documents.
    dokument.ungesendete_.clear();
    if (meldet)
        rpc_->Melde(u"textDocument/didOpen", DidOpenTextDocumentParams{dokument.Stand()});
}

bool LspKunde::Geaendert(LspDokument& dokument) {
    int32_t abgleich = Faehigkeiten().Abgleich;
    std::lock_guard halt(dokument.sperre_);
    return SendeAenderungen(dokument, abgleich);
}

// The caller must hold the document's lock, so that the changes, the text and the version sent
// belong together.
bool LspKunde::SendeAenderungen(LspDokument& dokument, int32_t abgleich) {
    if (dokument.empfaenger_ != this || dokument.ungesendete_.empty())
        return false;
    // Empties the list in the same step, even if nothing is sent below, so it can't grow without
    // end for a server that wants no changes.
    auto aenderungen = std::exchange(dokument.ungesendete_, {});
    if (abgleich == 0)
        return true;
    // The server wants whole texts: three noted edits become one change without a range, holding
    // the text as it is now. Otherwise the edits go out one after the other, in their order, under
    // the newest version.
    if (abgleich == 1)
        aenderungen = {{std::nullopt, dokument.text_}};
    rpc_->Melde(u"textDocument/didChange",
                DidChangeTextDocumentParams{{dokument.Uri, dokument.version_}, std::move(aenderungen)});
    return true;
}

void LspKunde::Gespeichert(LspDokument& dokument) {
    auto faehigkeiten = Faehigkeiten();
    std::lock_guard halt(dokument.sperre_);
    // What is still unsent goes first, under the same lock, so the server knows the saved text
    // before it hears of the saving.
    SendeAenderungen(dokument, faehigkeiten.Abgleich);
    if (!faehigkeiten.Speichern || dokument.empfaenger_ != this)
        return;
    DidSaveMitText parameter{{dokument.Uri}, {}};
    if (faehigkeiten.SpeichernMitText)
        parameter.Text = dokument.text_;
    rpc_->Melde(u"textDocument/didSave", parameter);
}

void LspKunde::Geschlossen(LspDokument& dokument) {
    const bool meldet = WillDokumente(Faehigkeiten());
    std::lock_guard halt(dokument.sperre_);
    // Only the client that has the document open may close it; if another has taken it over, its
    // note and its unsent changes stay untouched.
    if (dokument.empfaenger_ != this)
        return;
    dokument.empfaenger_ = {};
    dokument.ungesendete_.clear();
    if (meldet)
        rpc_->Melde(u"textDocument/didClose", DidCloseTextDocumentParams{{dokument.Uri}});
}

// Questions -----------------------------------------------------------------------

Aufgabe<std::optional<Json>> LspKunde::FrageAsync(Ref<Global::RpcGegenstelle> rpc, bool erlaubt,
                                                  std::u16string methode, Json parameter,
                                                  CancellationToken abbruch) {
    // Static, with its own reference to the connection, so a question can outlive the client that
    // asked it. A missing capability or a lost connection ends it before anything is sent.
    if (!erlaubt || rpc->IstGetrennt())
        co_return std::nullopt;
    try {
        co_return co_await rpc->FrageAsync(std::move(methode), parameter, std::move(abbruch));
    } catch (const Global::JsonRpcFehler&) {
    } catch (const OperationCanceledException&) {
    }
    // Reached after an error from the server or a cancellation. Other exceptions go on to the
    // caller.
    co_return std::nullopt;
}

Aufgabe<std::optional<Vorschlagsliste>> LspKunde::VorschlaegeAsync(std::u16string uri, Position stelle,
                                                                   CompletionContext anlass,
                                                                   CancellationToken abbruch) {
    return Lies<Vorschlagsliste>(
        FrageAsync(rpc_, Faehigkeiten().Vorschlaege, u"textDocument/completion",
                   NachJson(CompletionParams{{std::move(uri)}, stelle, std::move(anlass)}),
                   std::move(abbruch)),
        [](const Json& json) { return LspLeser::Vorschlaege(json, HoechstensVorschlaege); });
}

Aufgabe<std::optional<Diagnosenliste>> LspKunde::DiagnosenAbrufenAsync(std::u16string uri,
                                                                       CancellationToken abbruch) {
    return Lies<Diagnosenliste>(
        FrageAsync(rpc_, Faehigkeiten().DiagnosenAbruf, u"textDocument/diagnostic",
                   NachJson(DocumentDiagnosticParams{{uri}}), std::move(abbruch)),
        [uri](const Json& json) { return LspLeser::DiagnosenAbruf(json, uri, HoechstensDiagnosen); });
}

Aufgabe<std::optional<LspSignaturHilfe>> LspKunde::SignaturenAsync(std::u16string uri, Position stelle,
                                                                   CancellationToken abbruch) {
    return Lies<LspSignaturHilfe>(FrageAsync(rpc_, Faehigkeiten().Signaturen, u"textDocument/signatureHelp",
                                             NachJson(TextDocumentPositionParams{{std::move(uri)}, stelle}),
                                             std::move(abbruch)),
                                  LspLeser::Signaturen);
}

Aufgabe<std::optional<std::u16string>> LspKunde::HoverAsync(std::u16string uri, Position stelle,
                                                            CancellationToken abbruch) {
    return Lies<std::u16string>(FrageAsync(rpc_, Faehigkeiten().Hover, u"textDocument/hover",
                                           NachJson(TextDocumentPositionParams{{std::move(uri)}, stelle}),
                                           std::move(abbruch)),
                                LspLeser::HoverText);
}

Aufgabe<std::optional<std::vector<Location>>> LspKunde::DefinitionAsync(std::u16string uri, Position stelle,
                                                                        CancellationToken abbruch) {
    return Lies<std::vector<Location>>(
        FrageAsync(rpc_, Faehigkeiten().Definition, u"textDocument/definition",
                   NachJson(TextDocumentPositionParams{{std::move(uri)}, stelle}), std::move(abbruch)),
        LspLeser::Orte);
}

Aufgabe<std::optional<LspBearbeitung>> LspKunde::UmbenennenAsync(std::u16string uri, Position stelle,
                                                                 std::u16string neuerName,
                                                                 CancellationToken abbruch) {
    const Ref ich(this);
    if (!Faehigkeiten().Umbenennen)
        co_return std::nullopt;
    Json frage = NachJson(RenameParams{{std::move(uri)}, stelle, std::move(neuerName)});
    // Asks without the net of FrageAsync, so a refusal such as an invalid name reaches the user.
    // An answer of null means no edit.
    const Json antwort = co_await FrageRohAsync(u"textDocument/rename", std::move(frage), std::move(abbruch));
    if (!antwort.IstObjekt())
        co_return std::nullopt;
    co_return LspLeser::Bearbeitung(antwort);
}

Aufgabe<bool> LspKunde::LaesstUmbenennenAsync(std::u16string uri, Position stelle,
                                              CancellationToken abbruch) {
    const Ref ich(this);
    // A server that can't check beforehand gets the benefit of the doubt; its refusal then comes
    // with the renaming itself.
    if (!Faehigkeiten().UmbenennenVorher)
        co_return true;
    Json frage = NachJson(TextDocumentPositionParams{{std::move(uri)}, stelle});
    const Json antwort =
        co_await FrageRohAsync(u"textDocument/prepareRename", std::move(frage), std::move(abbruch));
    // The protocol answers null where nothing can be renamed, and an object in the other cases.
    co_return antwort.IstObjekt();
}

Aufgabe<std::optional<std::vector<TextEdit>>> LspKunde::FormatierenAsync(std::u16string uri,
                                                                         int32_t tabBreite, bool leerzeichen,
                                                                         CancellationToken abbruch) {
    return Lies<std::vector<TextEdit>>(
        FrageAsync(rpc_, Faehigkeiten().Formatieren, u"textDocument/formatting",
                   NachJson(DocumentFormattingParams{{std::move(uri)}, {tabBreite, leerzeichen}}),
                   std::move(abbruch)),
        [](const Json& json) {
            // An empty list means that the text is already in shape and yields no edits; null
            // yields nothing at all.
            return json.IstListe() ? std::optional(LspLeser::TextEdits(json)) : std::nullopt;
        });
}

Aufgabe<std::optional<std::vector<int32_t>>> LspKunde::FarbenAsync(std::u16string uri,
                                                                   CancellationToken abbruch) {
    const Ref ich(this);
    // The place is held until the function returns, so at most eight of these questions are under
    // way for one client. The reference above is declared earlier and so released later, which
    // keeps farbplaetze_ alive until the place is given back.
    const auto halt = co_await farbplaetze_.Nimm();
    // The wait for a place doesn't know the token, so what was cancelled meanwhile is dropped here
    // without bothering the server.
    if (abbruch.IstAbgebrochen())
        co_return std::nullopt;
    Json frage = NachJson(SemanticTokensParams{{std::move(uri)}});
    // Without a legend nobody could tell what the numbers stand for, so the server isn't asked.
    auto antwort = FrageAsync(rpc_, Faehigkeiten().Farblegende.has_value(),
                              u"textDocument/semanticTokens/full", std::move(frage), std::move(abbruch));
    auto farben = Lies<std::vector<int32_t>>(
        std::move(antwort), [](const Json& json) { return LspLeser::Farben(json, HoechstensFarben); });
    // Waits here instead of passing the task on, or the place would be free before the answer is
    // there.
    co_return co_await farben;
}

// For extensions --------------------------------------------------------------------

void LspKunde::Melde(std::u16string_view methode, const Json& wert) {
    rpc_->Melde(methode, AlsParameter(wert));
}

Aufgabe<Json> LspKunde::FrageRohAsync(std::u16string methode, Json wert, CancellationToken abbruch) {
    // AlsParameter hands back a reference, to wert or to Leer. As wert was taken by value, it
    // lives in this frame until the answer comes.
    co_return co_await rpc_->FrageAsync(std::move(methode), AlsParameter(wert), std::move(abbruch));
}

} // namespace Tervan::Studio
