/*
 * Holds what a language server sends, from the capabilities it states at the start to edits of
 * several documents, and the news about watched files that it gets. The plain records name their
 * fields a second time in TERVAN_VERBUND, and the two lists have to stay in step. WorkspaceEdit is
 * the exception: it gathers edits through Neu and builds its JSON by hand in AlsJson.
 */
#pragma once

#include "global/lsp/Lsp.h"

/// Records that only a server writes, and what it reads besides.
namespace Tervan::Global::Lsp {

// Capabilities ------------------------------------------------------------------

struct SaveOptions {
    bool IncludeText = false;
    TERVAN_VERBUND(SaveOptions, IncludeText)
};

struct TextDocumentSyncOptions {
    bool OpenClose = false;
    int32_t Change = 0; ///< 0 nothing, 1 whole documents, 2 changes
    std::optional<SaveOptions> Save;
    TERVAN_VERBUND(TextDocumentSyncOptions, OpenClose, Change, Save)
};

struct CompletionOptions {
    std::vector<std::u16string> TriggerCharacters;
    bool ResolveProvider = false;
    TERVAN_VERBUND(CompletionOptions, TriggerCharacters, ResolveProvider)
};

struct RenameOptions {
    bool PrepareProvider = false;
    TERVAN_VERBUND(RenameOptions, PrepareProvider)
};

struct SemanticTokensOptions {
    // The token types in SemanticTokens are places in this legend, so its order must stay the same
    // once the client has it.
    SemanticTokensLegend Legend;
    bool Full = false;
    TERVAN_VERBUND(SemanticTokensOptions, Legend, Full)
};

struct ServerCapabilities {
    // LspPositionen counts characters in char16_t units, which the protocol calls utf-16.
    std::u16string PositionEncoding;
    TextDocumentSyncOptions TextDocumentSync;
    CompletionOptions CompletionProvider;
    bool HoverProvider = false, DefinitionProvider = false;
    RenameOptions RenameProvider;
    bool DocumentFormattingProvider = false;
    SemanticTokensOptions SemanticTokensProvider;
    TERVAN_VERBUND(ServerCapabilities, PositionEncoding, TextDocumentSync, CompletionProvider, HoverProvider,
                   DefinitionProvider, RenameProvider, DocumentFormattingProvider, SemanticTokensProvider)
};

struct ServerInfo {
    std::u16string Name, Version;
    TERVAN_VERBUND(ServerInfo, Name, Version)
};

struct InitializeResult {
    ServerCapabilities Capabilities;
    // Qualified because the field bears the name of its type; inside the struct the bare name
    // would come to mean the field.
    Lsp::ServerInfo ServerInfo;
    TERVAN_VERBUND(InitializeResult, Capabilities, ServerInfo)
};

// Results -------------------------------------------------------------------------

struct PublishDiagnosticsParams {
    std::u16string Uri;
    std::optional<int32_t> Version;
    // Replaces what was sent for this Uri before, so an empty list clears the old marks.
    std::vector<Diagnostic> Diagnostics;
    TERVAN_VERBUND(PublishDiagnosticsParams, Uri, Version, Diagnostics)
};

struct MarkupContent {
    std::u16string Kind, Value;
    TERVAN_VERBUND(MarkupContent, Kind, Value)
};

struct Hover {
    MarkupContent Contents;
    Lsp::Range Range;
    TERVAN_VERBUND(Hover, Contents, Range)
};

struct CompletionList {
    // If true, the client asks again as the user types on, instead of filtering these items.
    bool IsIncomplete = false;
    std::vector<CompletionItem> Items;
    TERVAN_VERBUND(CompletionList, IsIncomplete, Items)
};

struct PrepareRenameResult {
    Lsp::Range Range;
    std::u16string Placeholder;
    TERVAN_VERBUND(PrepareRenameResult, Range, Placeholder)
};

struct SemanticTokens {
    std::vector<int32_t> Data; ///< five numbers for each token
    TERVAN_VERBUND(SemanticTokens, Data)
};

/// Edits of several documents, in the order in which they were first named.
struct WorkspaceEdit {
    struct Dokument {
        std::u16string Uri;
        std::vector<TextEdit> Edits;
    };
    std::vector<Dokument> Changes;

    // Edits for a, b and a again give two entries, a with two edits and b with one. The search is
    // linear, which keeps the order without a second index.
    void Neu(const std::u16string& uri, TextEdit edit) {
        auto dokument =
            std::find_if(Changes.begin(), Changes.end(), [&](const Dokument& d) { return d.Uri == uri; });
        // The iterator is taken anew from insert, because a vector that grows may move its
        // elements and leave the old one invalid.
        if (dokument == Changes.end())
            dokument = Changes.insert(dokument, {uri, {}});
        dokument->Edits.push_back(std::move(edit));
    }
    Json AlsJson() const {
        // The keys are the URIs themselves, which a fixed list of fields could not express.
        Json::Objekt changes;
        for (const Dokument& dokument : Changes)
            changes.push_back({dokument.Uri, NachJson(dokument.Edits)});
        return Json::Objekt{{u"changes", std::move(changes)}};
    }
};

// From the client -------------------------------------------------------------------

struct FileEvent {
    std::u16string Uri;
    int32_t Type = 0; ///< 1 created, 2 changed, 3 deleted
    TERVAN_VERBUND(FileEvent, Uri, Type)
};

struct DidChangeWatchedFilesParams {
    std::vector<FileEvent> Changes;
    TERVAN_VERBUND(DidChangeWatchedFilesParams, Changes)
};

} // namespace Tervan::Global::Lsp
