// A language server for tests. It keeps the texts it is told of, and does what their names say.

#include "global/jsonrpc/RpcGegenstelle.h"
#include "global/lsp/LspLeser.h"
#include "global/lsp/LspPositionen.h"

#include <iostream>
#include <map>

#include <unistd.h>

using namespace Tervan;
using namespace Tervan::Global::Lsp;

struct Dokument {
    std::u16string Text;
    int32_t Version;
};

/// Offene documents by URI. What a client must not do ends the server with a line that says so.
class Texte {
public:
    void Oeffne(const TextDocumentItem& item) {
        if (!dokumente_.emplace(item.Uri, Dokument{item.Text, item.Version}).second)
            Beschwere("zweimal geöffnet");
        Geoeffnete.push_back(item.Text);
    }
    void Aendere(const DidChangeTextDocumentParams& p) {
        auto& dokument = Finde(p.TextDocument.Uri);
        if (p.TextDocument.Version <= dokument.Version)
            Beschwere("alte Version");
        dokument.Version = p.TextDocument.Version;
        for (auto& aenderung : p.ContentChanges) {
            if (!aenderung.Range) {
                dokument.Text = aenderung.Text;
                continue;
            }
            size_t start = LspPositionen::Index(dokument.Text, aenderung.Range->Start);
            size_t ende = LspPositionen::Index(dokument.Text, aenderung.Range->End);
            dokument.Text.replace(start, ende - start, aenderung.Text);
        }
    }
    void Schliesse(const std::u16string& uri) {
        Finde(uri);
        dokumente_.erase(uri);
    }
    Dokument& Finde(const std::u16string& uri) {
        auto dokument = dokumente_.find(uri);
        if (dokument == dokumente_.end())
            Beschwere("nicht geöffnet");
        return dokument->second;
    }

    Json::Liste Geoeffnete; // the texts of all, in their order

private:
    [[noreturn]] static void Beschwere(const char* grund) {
        std::cerr << grund << std::endl;
        _exit(9);
    }
    std::map<std::u16string, Dokument> dokumente_;
};

/// Arguments: "ganz" for whole texts on every change, "pull" for diagnostics only on request, "stumm" to
/// answer nothing and read nothing after the start.
int main(int argc, char** argv) {
    auto hat = [&](std::string_view wort) { return std::find(argv + 1, argv + argc, wort) != argv + argc; };
    auto studio = Neu<Global::RpcGegenstelle>(Neu<Strom>(Deskriptor(dup(0))), Neu<Strom>(Deskriptor(dup(1))));
    Warteereignis ende(Warteereignis::Bleibend);
    studio->Getrennt += [&] { ende.Setze(); };
    Texte texte;

    Json::Liste beginn; // the folder with which it starts, and what it hears of settings and folders then
    studio->Behandle<Json, Json>(u"initialize", [&](Json p, CancellationToken) -> Aufgabe<Json> {
        beginn.push_back(p[u"rootUri"]);
        co_return Json::Objekt{
            {u"capabilities",
             Json::Objekt{
                 {u"textDocumentSync", Json::Objekt{{u"openClose", true}, {u"change", hat("ganz") ? 1 : 2}}},
                 {u"hoverProvider", true},
                 {u"definitionProvider", true},
                 {u"renameProvider", true},
                 {u"documentFormattingProvider", true},
                 {u"completionProvider", Json::Objekt{{u"triggerCharacters", Json::Liste{u"."}}}},
                 {u"signatureHelpProvider", Json::Objekt()},
                 {u"semanticTokensProvider",
                  Json::Objekt{{u"full", true},
                               {u"legend", Json::Objekt{{u"tokenTypes", Json::Liste{u"keyword", u"variable"}},
                                                        {u"tokenModifiers", Json::Liste{u"readonly"}}}}}},
                 {u"diagnosticProvider", hat("pull")}}}};
    });
    studio->Behandle<Json, Json>(u"shutdown",
                                 [](Json, CancellationToken) -> Aufgabe<Json> { co_return nullptr; });
    studio->BeiMeldung<Json>(u"exit", [](Json) { _exit(0); });
    studio->BeiMeldung<DidOpenTextDocumentParams>(u"textDocument/didOpen", [&](DidOpenTextDocumentParams p) {
        texte.Oeffne(p.TextDocument);
        if (hat("stumm"))
            pause();
    });
    studio->BeiMeldung<DidCloseTextDocumentParams>(
        u"textDocument/didClose", [&](DidCloseTextDocumentParams p) { texte.Schliesse(p.TextDocument.Uri); });
    studio->BeiMeldung<DidChangeTextDocumentParams>(
        u"textDocument/didChange", [&](DidChangeTextDocumentParams p) {
            texte.Aendere(p);
            if (texte.Finde(p.TextDocument.Uri).Text.starts_with(u"stirb"))
                _exit(7);
        });
    // Comes in order with the changes, unlike requests: tells the text back.
    studio->BeiMeldung<Json>(u"probe/text", [&](Json p) {
        auto& dokument = texte.Finde(std::u16string(*p[u"uri"].AlsText()));
        studio->Melde(u"probe/text",
                      Json(Json::Objekt{{u"text", dokument.Text}, {u"version", dokument.Version}}));
    });
    studio->BeiMeldung<Json>(u"probe/geoeffnete",
                             [&](Json) { studio->Melde(u"probe/geoeffnete", Json(texte.Geoeffnete)); });
    for (const std::u16string methode :
         {u"workspace/didChangeConfiguration", u"workspace/didChangeWorkspaceFolders"})
        studio->BeiMeldung<Json>(methode, [&](const Json& p) { beginn.push_back(p); });
    studio->BeiMeldung<Json>(u"probe/beginn", [&](Json) { studio->Melde(u"probe/beginn", Json(beginn)); });
    // Sends on what the studio wants to be asked or told.
    studio->BeiMeldung<Json>(u"probe/melde",
                             [&](Json p) { studio->Melde(*p[u"methode"].AlsText(), p[u"wert"]); });
    studio->Behandle<Json, Json>(u"workspace/executeCommand", [&](Json p, CancellationToken) {
        return studio->FrageAsync(std::u16string(*p[u"methode"].AlsText()), p[u"wert"]);
    });
    // Questions get the answers that the test has given, null before that, and none as long as it is
    // "schweig".
    std::mutex sperre;
    std::map<std::u16string, Json> antworten;
    studio->BeiMeldung<Json>(u"probe/antwort", [&](Json p) {
        std::lock_guard halt(sperre);
        antworten[std::u16string(*p[u"methode"].AlsText())] = p[u"wert"];
    });
    for (const std::u16string methode :
         {u"textDocument/hover", u"textDocument/definition", u"textDocument/completion",
          u"textDocument/signatureHelp", u"textDocument/semanticTokens/full", u"textDocument/rename",
          u"textDocument/formatting"})
        studio->Behandle<Json, Json>(methode, [&, methode](Json, CancellationToken) -> Aufgabe<Json> {
            for (;; co_await Verzoegerung(5)) {
                std::lock_guard halt(sperre);
                if (antworten[methode].AlsText() != u"schweig")
                    co_return antworten[methode];
            }
        });
    studio->Behandle<Json, Json>(u"textDocument/diagnostic", [](Json, CancellationToken) -> Aufgabe<Json> {
        co_return Json::Lies(
            R"({"kind":"full","items":[{"message":"m","range":{"start":{"line":0,"character":0},
                                 "end":{"line":0,"character":1}}}]})");
    });
    studio->Starte();
    ende.Warte();
}
