/*
 * Connects a client with the analysis of its documents. The constructor registers the handlers,
 * Initialisiere takes over what the client tells of itself, and later messages only store changes
 * and mark what is affected. The checking itself waits for Leerlauf, which publishes the due
 * documents first, then previews, then the closed pages of the same projects. veroeffentlichte_
 * remembers what the client shows, so that nothing is sent twice; geschlossene_ and durchgesehene_
 * remember what was checked against which state.
 */
#include "larix/server/Sprachserver.h"

#include "basis/dateien/Datei.h"
#include "basis/dateien/Dateiuri.h"
#include "basis/text/Text.h"
#include "larix/projekt/MsBuildProjektQuelle.h"
#include "larix/server/Faerbung.h"
#include "larix/server/Meldungen.h"

namespace Tervan::UI::Larix::Sprachserver {

namespace {

// Bounds for what a client sends: workspace folders, characters in a path, and file changes taken
// from one message.
constexpr size_t MaxOrdner = 64, MaxPfad = 4096, MaxAenderungen = 10'000;
constexpr const char16_t* Version = u"1.0.0";

} // namespace

Sprachserver::Sprachserver(Ref<Strom> ein, Ref<Strom> aus, RpcOptionen optionen, Ref<IProjektQuelle> projekte)
    : verbindung_(std::move(ein), std::move(aus), std::move(optionen)),
      bereich_(projekte ? std::move(projekte)
                        : Neu<MsBuildProjektQuelle>(MsBuildProjektQuelle::DotnetHost(),
                                                    MsBuildProjektQuelle::EigenerHost())) {
    // The handlers hold `this`, so the server must stay where it is as long as the connection may
    // call them.
    verbindung_.Leerlauf = [this](Abbruch abbruch) { Leerlauf(abbruch); };
    verbindung_.Anfrage<Json>(u"initialize", [this](const Json& p, Abbruch) { return Initialisiere(p); });
    MeldeDokumenteAn();
    MeldeAnfragenAn();
    MeldeVorschauAn();
}

// The start -------------------------------------------------------------------------------------

Lsp::ServerCapabilities Sprachserver::Faehigkeiten() {
    // Columns are counted in UTF-16 units, just as in the u16string of the documents, so they need
    // no conversion. Change = 2 asks for single edits instead of the whole text.
    return {.PositionEncoding = u"utf-16",
            .TextDocumentSync = {.OpenClose = true, .Change = 2, .Save = Lsp::SaveOptions{}},
            .CompletionProvider = {{u"<", u"/", u" ", u"\"", u"'", u"{", u".", u":", u"=", u","}, false},
            .HoverProvider = true,
            .DefinitionProvider = true,
            .RenameProvider = {.PrepareProvider = true},
            .DocumentFormattingProvider = true,
            .SemanticTokensProvider = {Faerbung::Legende(), true}};
}

Json Sprachserver::Initialisiere(const Json& parameter) {
    if (!parameter.IstObjekt())
        throw JsonRpcFehler(JsonRpcFehler::FalscheParameter,
                            u"initialize: Parameter fehlen oder sind kein Objekt.");
    // Clients send all kinds of things here. What is of another kind counts as absent, or they had no server.
    std::vector<std::u16string> ordner;
    // Skips what is no file URI, and all folders beyond MaxOrdner.
    const auto nimm = [&](const Json& uri) {
        if (auto pfad = Dateiuri::Pfad(uri.AlsText().value_or(u"")); pfad && ordner.size() < MaxOrdner)
            ordner.push_back(std::move(*pfad));
    };
    for (const Json& eintrag : parameter[u"workspaceFolders"].AlsListe())
        nimm(eintrag[u"uri"]);
    // The older rootUri counts only when the list of folders gave nothing usable.
    if (ordner.empty())
        nimm(parameter[u"rootUri"]);
    bereich_.SetzeGrenzen(std::move(ordner));

    const Json& vorschau = parameter[u"initializationOptions"][u"vorschau"];
    vorschau_ = {GueltigerPfad(vorschau[u"pfad"], {u".dll", u".exe"}),
                 GueltigerPfad(vorschau[u"dotnet"], {u"dotnet.exe", u"dotnet"})};
    const Json& faehigkeiten = parameter[u"capabilities"];
    mitSchnipseln_ = faehigkeiten[u"textDocument"][u"completion"][u"completionItem"][u"snippetSupport"]
                         .AlsWahrheitswert()
                         .value_or(false);
    beobachtet_ = faehigkeiten[u"workspace"][u"didChangeWatchedFiles"][u"dynamicRegistration"]
                      .AlsWahrheitswert()
                      .value_or(false);
    return NachJson(Lsp::InitializeResult{Faehigkeiten(), {u"tervan-larix", Version}});
}

/// Clients tell of files that others change only when they have been asked to.
void Sprachserver::BeobachteDateien() {
    if (!beobachtet_)
        return;
    Json::Liste muster;
    for (const char16_t* glob : {u"**/*.larix", u"**/*.cs", u"**/*.csproj", u"**/*.props", u"**/*.targets",
                                 u"**/project.assets.json"})
        muster.push_back(Json::Objekt{{u"globPattern", glob}});
    verbindung_.Bitte(
        u"client/registerCapability",
        Json::Objekt{
            {u"registrations", Json::Liste{Json::Objekt{
                                   {u"id", u"dateien"},
                                   {u"method", u"workspace/didChangeWatchedFiles"},
                                   {u"registerOptions", Json::Objekt{{u"watchers", std::move(muster)}}}}}}});
}

/// The full path of an existing file with one of the endings or names, else nothing.
std::u16string Sprachserver::GueltigerPfad(const Json& wert,
                                           std::initializer_list<std::u16string_view> erlaubt) {
    // What is no text becomes empty, and that is no full path.
    const std::u16string_view pfad = wert.AlsText().value_or(u"");
    // The system stops reading a path at a zero character: "a.exe", a zero and ".dll" would pass
    // as a .dll but mean a.exe.
    if (pfad.size() > MaxPfad || pfad.find(u'\0') != pfad.npos || !Pfad::IstVoll(pfad))
        return {};
    // An entry with a leading dot is compared with the ending, any other with the whole file name:
    // "dotnet" fits /usr/bin/dotnet but not /usr/bin/mydotnet.
    const bool passt = std::ranges::any_of(erlaubt, [&](std::u16string_view e) {
        return e.starts_with(u'.') ? Endet(pfad, e, GrossKlein::Egal)
                                   : Gleich(Pfad::Name(pfad), e, GrossKlein::Egal);
    });
    return passt && ArtVon(pfad) == Dateiart::Datei ? Pfad::Voll(pfad) : std::u16string();
}

// Changes -----------------------------------------------------------------------------------------

Dokumentablage& Sprachserver::Ablage(std::u16string_view uri) {
    return Endet(uri, u".cs", GrossKlein::Egal) ? quellen_ : dokumente_;
}

/// A change that can't be read would leave the text behind the client's for good.
void Sprachserver::Geaendert(Json parameter) {
    // A copy, since `parameter` is changed below and the handler for errors needs the URI too.
    const std::u16string uri(parameter[u"textDocument"][u"uri"].AlsText().value_or(u""));
    try {
        if (!parameter.IstObjekt())
            throw FormatException();
        Json teile = parameter.Nimm(u"contentChanges");
        // Null entries are dropped before conversion, so that they don't make the whole message
        // unreadable. The list is copied only if there are some.
        if (const auto liste = teile.AlsListe(); std::ranges::any_of(liste, &Json::IstNull)) {
            Json::Liste ohneLuecken;
            std::ranges::remove_copy_if(liste, std::back_inserter(ohneLuecken), &Json::IstNull);
            teile = std::move(ohneLuecken);
        }
        parameter.Setze(u"contentChanges", std::move(teile));
        Ablage(uri).Aendere(VonJson<Lsp::DidChangeTextDocumentParams>(parameter));
    } catch (const FormatException&) {
        // Edits build on each other: after a lost one the next would land in the wrong places. The
        // document is therefore marked before the error goes back to the client.
        Ablage(uri).MarkiereUnbrauchbar(uri, u"Eine Änderung liess sich nicht lesen.");
        throw JsonRpcFehler(JsonRpcFehler::FalscheParameter,
                            u"textDocument/didChange: Parameter passen nicht.");
    }
}

void Sprachserver::DateienGeaendert(const Lsp::DidChangeWatchedFilesParams& parameter) {
    // An empty message names no file, so the analyser is asked to look for itself.
    if (parameter.Changes.empty())
        analysator_.SiehNach();
    const size_t anzahl = std::min(parameter.Changes.size(), MaxAenderungen);
    for (const Lsp::FileEvent& aenderung : std::span(parameter.Changes).first(anzahl)) {
        const auto pfad = Dateiuri::Pfad(aenderung.Uri);
        // The protocol knows 1 for created, 2 for changed and 3 for deleted. The cast below relies
        // on DateiAenderung using the same numbers.
        if (!pfad || aenderung.Type < 1 || aenderung.Type > 3)
            continue;
        bereich_.DateiGeaendert(*pfad, static_cast<DateiAenderung>(aenderung.Type));
        // The workspace hears of each valid change, the analyser only of pages.
        if (Endet(*pfad, u".larix", GrossKlein::Egal))
            analysator_.DateiGeaendert(*pfad);
    }
    vorschauen_.MarkiereAlle();
}

// When there is time --------------------------------------------------------------------------------

void Sprachserver::Leerlauf(Abbruch abbruch) {
    while (!analysator_.Faellig.empty()) {
        abbruch.Pruefe();
        // A copy, as the entry is erased from the set below.
        const std::u16string uri = *analysator_.Faellig.begin();
        try {
            Veroeffentliche(uri, abbruch);
        } catch (...) {
            // Only an abort leaves the document in the set, for the next idle time. Any other
            // error is logged and the document erased, or the loop would try it forever.
            if (abbruch.IstAbgebrochen())
                throw; // the document stays due
            verbindung_.Protokolliere(u"Meldungen", std::current_exception());
        }
        analysator_.Faellig.erase(uri);
    }
    vorschauen_.Leerlauf([this](const VorschauBild& bild) { verbindung_.Sende(bild.Methode, bild); },
                         abbruch);
    PruefeGeschlossene(abbruch);
    if (!abbruch.IstAbgebrochen())
        analysator_.Raeume();
}

void Sprachserver::Veroeffentliche(const std::u16string& uri, Abbruch abbruch) {
    // No analysis means that the document is no longer open. Its messages are withdrawn, and its
    // path is forgotten so that PruefeGeschlossene checks it as a closed page.
    if (const Analysator::Ergebnis analyse = analysator_.Analyse(uri, abbruch))
        return Veroeffentliche(*analyse, analyse->Stand->Version);
    geschlossene_.erase(Dateiuri::Pfad(uri).value_or(u""));
    durchgesehene_
        .clear(); // closed as quickly as it was opened, nothing else may tell that it is to be checked
    Widerrufe(uri);
}

/// Of a page, under whatever URI it had them.
void Sprachserver::Widerrufe(const std::u16string& uri) {
    // Takes the entry out and sends an empty list, which clears the messages in the client. It
    // goes to the URI they were sent under, as the client may not see that another spelling means
    // the same page.
    if (const auto vorige = veroeffentlichte_.extract(Dateiuri::Schluessel(uri)))
        verbindung_.Sende(u"textDocument/publishDiagnostics",
                          Lsp::PublishDiagnosticsParams{vorige.mapped().Uri});
}

void Sprachserver::Veroeffentliche(const DokumentAnalyse& analyse, std::optional<int32_t> version) {
    std::vector<Lsp::Diagnostic> meldungen = Meldungen::Von(analyse);
    const std::u16string seite = Dateiuri::Schluessel(analyse.Uri);
    // Messages under the former spelling must go first, or the client would show both.
    if (const auto andere = veroeffentlichte_.find(seite);
        andere != veroeffentlichte_.end() && andere->second.Uri != analyse.Uri)
        Widerrufe(analyse.Uri); // clients write some characters in other ways
    // Looked up again, because Widerrufe may have removed the entry.
    const auto vorige = veroeffentlichte_.find(seite);
    // A page without an entry stays silent only if it is closed and has no messages; an open one
    // is reported even when it is clean, with its version. With an entry, a new version or other
    // messages are reason enough to send.
    if (vorige == veroeffentlichte_.end()
            ? !version && meldungen.empty()
            : vorige->second.Version == version && vorige->second.Meldungen == meldungen)
        return;
    verbindung_.Sende(u"textDocument/publishDiagnostics",
                      Lsp::PublishDiagnosticsParams{analyse.Uri, version, meldungen});
    veroeffentlichte_[seite] = {analyse.Uri, std::move(meldungen), version};
}

/// The other pages of the projects. What is changed in one place may break them.
void Sprachserver::PruefeGeschlossene(Abbruch abbruch) {
    std::map<std::u16string, Analysator::Ergebnis> projekte; // with one of their open pages
    // Only projects with an open page are looked through. Of several open pages the first stands
    // for the project.
    for (const auto& offen : dokumente_.Alle())
        if (const auto analyse = analysator_.Analyse(offen->Uri, abbruch); analyse && analyse->Projekt)
            projekte.emplace(analyse->Projekt->Info.ProjektDatei, analyse);
    for (const auto& [datei, analyse] : projekte) {
        const Ref<Projektstand>& projekt = analyse->Projekt;
        // All that the result for closed pages depends on. As long as it equals the state of the
        // last complete pass, the project is skipped.
        Durchgesehen stand{projekt->Kompilation, analyse->Tabellen, analysator_.Dateistand(),
                           analysator_.OffeneDateien()};
        if (durchgesehene_[datei] == stand)
            continue;
        for (const std::u16string& pfad : projekt->Info.LarixDateien) {
            abbruch.Pruefe();
            // Open pages get their messages through Faellig, and missing ones are handled below.
            if (dokumente_.HolePfad(pfad) || ArtVon(pfad) == Dateiart::Fehlt)
                continue;
            auto eingabe = analysator_.EingabeDatei(pfad, projekt, abbruch);
            Geprueft& seite = geschlossene_[pfad];
            // The same input and the same compilation would give the same messages, so the
            // analysis is spared.
            if (!eingabe || (seite.Kompilation == projekt->Kompilation && seite.Eingabe == *eingabe))
                continue;
            if (const auto geschlossene = analysator_.AnalyseDatei(pfad, projekt, abbruch))
                Veroeffentliche(*geschlossene, std::nullopt);
            // Noted only after publishing: if an abort throws before, the page is checked again
            // next time.
            seite = {*std::move(eingabe), projekt->Kompilation};
        }
        for (auto seite = geschlossene_.begin(); seite != geschlossene_.end();)
            if (const std::u16string pfad = seite++->first; ArtVon(pfad) == Dateiart::Fehlt)
                Veroeffentliche(Dateiuri::Von(pfad), abbruch); // which forgets it
        // Stored last. The loop above may clear durchgesehene_, and a pass that was aborted must
        // not count as complete.
        durchgesehene_[datei] = std::move(stand);
    }
}

} // namespace Tervan::UI::Larix::Sprachserver
