/*
 * Binds the protocol's method names to the objects that do the work. Notifications change the
 * document stores or the workspace, and requests read what the analyser makes of them. A request
 * about a place first gets a view from analysator_ and answers null, or an empty list, where there
 * is none. The preview's requests go to vorschauen_, and a change to a page or to the workspace
 * marks its previews. The handlers keep `this`, so the server must stay at its address while the
 * connection runs.
 */
#include "basis/dateien/Pfad.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"
#include "global/lsp/LspLeser.h"
#include "larix/projekt/MsBuildProjektQuelle.h"
#include "larix/server/Definition.h"
#include "larix/server/Faerbung.h"
#include "larix/server/Formatierer.h"
#include "larix/server/Fundstellen.h"
#include "larix/server/Hover.h"
#include "larix/server/Sprachserver.h"
#include "larix/server/Umbenennen.h"
#include "larix/server/Vervollstaendigung.h"

namespace Tervan::UI::Larix::Sprachserver {

namespace {

// Options may be missing, since formatting has its own default for them.
struct FormatierParameter {
    Lsp::TextDocumentIdentifier TextDocument;
    std::optional<Lsp::FormattingOptions> Options;
    TERVAN_VERBUND(FormatierParameter, TextDocument, Options)
};

} // namespace

// Ablage picks the store by the address, so pages and C# sources take the same way in and out.
void Sprachserver::MeldeDokumenteAn() {
    verbindung_.Meldung<Json>(u"initialized", [this](const Json&) { BeobachteDateien(); });
    verbindung_.Meldung<Lsp::DidOpenTextDocumentParams>(u"textDocument/didOpen", [this](const auto& p) {
        Ablage(p.TextDocument.Uri).Oeffne(p.TextDocument);
    });
    verbindung_.Meldung<Json>(u"textDocument/didChange", [this](Json p) { Geaendert(std::move(p)); });
    verbindung_.Meldung<Lsp::DidCloseTextDocumentParams>(u"textDocument/didClose", [this](const auto& p) {
        // The preview is closed while the page is still in its store.
        vorschauen_.Schliesse(p.TextDocument.Uri);
        Ablage(p.TextDocument.Uri).Schliesse(p.TextDocument.Uri);
    });
    // Saving needs no work here, for the text is already known from didOpen and didChange.
    verbindung_.Meldung<Json>(u"textDocument/didSave", [](const Json&) {});
    verbindung_.Meldung<Lsp::DidChangeWatchedFilesParams>(u"workspace/didChangeWatchedFiles",
                                                          [this](const auto& p) { DateienGeaendert(p); });
}

void Sprachserver::Stelle(std::u16string methode, std::function<Json(const Sicht&, Abbruch)> behandler) {
    verbindung_.Anfrage<Lsp::TextDocumentPositionParams>(
        std::move(methode), [this, behandler = std::move(behandler)](const auto& p, Abbruch abbruch) {
            // Not const, because the findings may be exchanged below before the handler sees the
            // view.
            auto sicht = analysator_.SichtAuf(p.TextDocument.Uri, p.Position, abbruch);
            if (!sicht)
                return Json();
            // What is offered at the cursor needs its tag mended; what stands there keeps its place.
            if (const auto alle = analysator_.AlleFunde(sicht->Analyse, abbruch);
                Fundstellen::An(*sicht->Analyse->Stand, *alle, sicht->Offset))
                sicht->Funde = alle;
            return behandler(*sicht, abbruch);
        });
}

void Sprachserver::MeldeAnfragenAn() {
    Stelle(u"textDocument/hover", [](const Sicht& sicht, Abbruch) { return NachJson(Hover::An(sicht)); });
    Stelle(u"textDocument/definition",
           [this](const Sicht& sicht, Abbruch) { return NachJson(Definition::Suche(sicht, dokumente_)); });
    Stelle(u"textDocument/prepareRename",
           [](const Sicht& sicht, Abbruch) { return NachJson(Umbenennen::Vorbereiten(sicht)); });
    // Doesn't go through Stelle, which would drop the new name and exchange the findings. quellen_
    // goes along so that edits fit C# text that is open but not saved.
    verbindung_.Anfrage<Lsp::RenameParams>(u"textDocument/rename", [this](const auto& p, Abbruch abbruch) {
        const auto sicht = analysator_.SichtAuf(p.TextDocument.Uri, p.Position, abbruch);
        return sicht ? Umbenennen::Ausfuehren(*sicht, p.NewName, analysator_, quellen_, abbruch).AlsJson()
                     : Json();
    });
    verbindung_.Anfrage<Lsp::TextDocumentPositionParams>(
        u"textDocument/completion", [this](const auto& p, Abbruch abbruch) {
            // Stays empty where there is no view, so the client gets a list in any case.
            Lsp::CompletionList liste;
            if (const auto sicht = analysator_.SichtAuf(p.TextDocument.Uri, p.Position, abbruch))
                liste = Vervollstaendigung::Liste(*sicht, abbruch);
            for (Lsp::CompletionItem& item : liste.Items)
                if (!mitSchnipseln_ && item.InsertTextFormat == 2) {
                    // Text without "$1" stays whole, because find then gives npos. `Content="$1"`
                    // becomes `Content="`, and format 1 tells the client to take it as plain text.
                    // A proposal in snippet format must bring a TextEdit.
                    std::u16string& neu = item.TextEdit->NewText; // up to where the user goes on
                    neu = Lsp::LspLeser::OhneSchnipsel(neu.substr(0, neu.find(u"$1")));
                    item.InsertTextFormat = 1;
                }
            return NachJson(liste);
        });
    // Works on the text alone, without the analyser. A page that isn't open or is marked
    // Unbrauchbar gets null, so nothing in it is changed.
    verbindung_.Anfrage<FormatierParameter>(u"textDocument/formatting", [this](const auto& p,
                                                                               Abbruch abbruch) {
        const OffenesDokument* dokument = dokumente_.Hole(p.TextDocument.Uri);
        if (!dokument || !dokument->Unbrauchbar.empty())
            return Json();
        const Lsp::FormattingOptions vorgabe{.TabSize = 2, .InsertSpaces = true};
        return NachJson(Formatierer::Formatiere(*dokument->Stand(), p.Options.value_or(vorgabe), abbruch));
    });
    // Colours come from the findings of the whole page, not from a view at a cursor. Without an
    // analysis the data stays empty.
    verbindung_.Anfrage<Lsp::SemanticTokensParams>(
        u"textDocument/semanticTokens/full", [this](const auto& p, Abbruch abbruch) {
            Lsp::SemanticTokens farben;
            if (const auto analyse = analysator_.Analyse(p.TextDocument.Uri, abbruch))
                farben.Data = Faerbung::Kodiere(*analyse->Stand, *analysator_.AlleFunde(analyse, abbruch));
            return NachJson(farben);
        });
}

// The designer's preview ------------------------------------------------------------------------

/// The one beside this server, unless the client names another.
Designer::ProzessKanal::Antwort Sprachserver::StarteVorschau() const {
    // The default lies in a folder next to the program's own, hence the step up, which Voll
    // resolves.
    const std::u16string pfad =
        vorschau_.Pfad.empty()
            ? Pfad::Voll(Pfad::Verbinde(Programmordner(), u"../vorschau/Tervan.UI.Designer.Vorschau"))
            : vorschau_.Pfad;
    // Stays empty for a host that runs by itself. A path ending in .dll, in whatever case, needs
    // dotnet: the client's launcher if it named one, else the one that projects are evaluated
    // with.
    std::u16string starter;
    if (Endet(pfad, u".dll", GrossKlein::Egal))
        starter = vorschau_.Dotnet.empty() ? MsBuildProjektQuelle::DotnetHost() : vorschau_.Dotnet;
    return Designer::ProzessKanal::Starte(starter, pfad);
}

void Sprachserver::MeldeVorschauAn() {
    // P is deduced from the member pointer, and brings both the method's name and the type of its
    // answer. A new request of this shape needs just one more line below. `methode` is captured by
    // value because the handler outlives this call.
    const auto anfrage = [this]<typename P>(typename P::Antwort (Vorschauen::*methode)(const P&, Abbruch)) {
        verbindung_.Anfrage<P>(P::Methode, [this, methode](const P& p, Abbruch abbruch) {
            return NachJson((vorschauen_.*methode)(p, abbruch));
        });
    };
    // Passes the user's consent on to the workspace, under the path of the page. Does nothing
    // where the request names no page or the page isn't open.
    const auto erlaube = [this](const auto& p) {
        if (const OffenesDokument* seite = p.TextDocument ? dokumente_.Hole(p.TextDocument->Uri) : nullptr)
            bereich_.Erlaube(seite->Pfad, p.Zugestimmt);
    };
    // The consent has to be recorded before Oeffne, which may already depend on it.
    verbindung_.Anfrage<VorschauOeffnenParams>(VorschauOeffnenParams::Methode,
                                               [this, erlaube](const auto& p, Abbruch abbruch) {
                                                   erlaube(p);
                                                   return NachJson(vorschauen_.Oeffne(p, abbruch));
                                               });
    anfrage(&Vorschauen::Groesse);
    anfrage(&Vorschauen::Bild);
    // Closing can take consent back but never gives it: with Zugestimmt set, the workspace keeps
    // what it has.
    verbindung_.Anfrage<VorschauSchliessenParams>(VorschauSchliessenParams::Methode,
                                                  [this, erlaube](const auto& p, Abbruch) {
                                                      if (!p.Zugestimmt)
                                                          erlaube(p);
                                                      if (p.TextDocument)
                                                          vorschauen_.Schliesse(p.TextDocument->Uri);
                                                      return Json();
                                                  });
    anfrage(&Vorschauen::Treffer);
    anfrage(&Vorschauen::Werkzeugkiste);
    anfrage(&Vorschauen::Ablegen);
    anfrage(&Vorschauen::Eigenschaften);
    anfrage(&Vorschauen::Setze);
    anfrage(&Vorschauen::Ziehe);
    anfrage(&Vorschauen::Ereignis);
    // Eingabe takes no cancellation token, so it doesn't fit the helper above.
    verbindung_.Anfrage<VorschauEingabeParams>(
        VorschauEingabeParams::Methode,
        [this](const auto& p, Abbruch) { return NachJson(vorschauen_.Eingabe(p)); });
    // A page can draw on other pages and on the project's sources, so a change marks all previews
    // and not just the one it came from.
    dokumente_.Geaendert += [this](const std::u16string&) { vorschauen_.MarkiereAlle(); };
    bereich_.Geaendert += [this](Projektstand&) { vorschauen_.MarkiereAlle(); };
    bereich_.ProjektGeaendert += [this] { vorschauen_.MarkiereAlle(); };
}

} // namespace Tervan::UI::Larix::Sprachserver
