/*
 * Holds the capabilities that a client of the Language Server Protocol announces to a server, as
 * one fixed JSON value. It is parsed at the first call, and later calls get the same object.
 */
#include "global/lsp/Lsp.h"

namespace Tervan::Global::Lsp {

// Safe to call from several threads, as a local static is set up once and the value is const; the
// reference stays valid until the process ends. Each entry is a promise to the server, so a change
// here needs matching code on the client's side: with linkSupport, definitions may arrive as
// links, and with configuration, the server may ask for settings and expects an answer.
const Json& KundenFaehigkeiten() {
    // Never destroyed: threads may still ask when the process ends.
    static const Json& faehigkeiten = *new Json(Json::Lies(R"({
        "general": {"positionEncodings": ["utf-16"]},
        "textDocument": {
            "synchronization": {"didSave": true, "dynamicRegistration": false},
            "completion": {
                "completionItem": {
                    "snippetSupport": false,
                    "insertReplaceSupport": true,
                    "documentationFormat": ["plaintext", "markdown"]
                },
                "contextSupport": true
            },
            "hover": {"contentFormat": ["plaintext", "markdown"]},
            "signatureHelp": {
                "signatureInformation": {
                    "documentationFormat": ["plaintext", "markdown"],
                    "parameterInformation": {"labelOffsetSupport": true}
                }
            },
            "definition": {"linkSupport": true},
            "rename": {"prepareSupport": false},
            "formatting": {},
            "publishDiagnostics": {"relatedInformation": false},
            "diagnostic": {"dynamicRegistration": false, "relatedDocumentSupport": false},
            "semanticTokens": {
                "requests": {"full": true},
                "tokenTypes": [],
                "tokenModifiers": [],
                "formats": ["relative"]
            }
        },
        "workspace": {
            "applyEdit": true,
            "configuration": true,
            "workspaceFolders": true,
            "workspaceEdit": {"documentChanges": true},
            "diagnostics": {"refreshSupport": true}
        },
        "window": {"workDoneProgress": true}
    })"));
    return faehigkeiten;
}

} // namespace Tervan::Global::Lsp
