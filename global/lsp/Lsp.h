#pragma once

#include "basis/json/JsonForm.h"

/// The records of the Language Server Protocol that both sides use. Lines and characters count from 0,
/// characters in UTF-16 units. A member has the name of its field with a lower-case first letter; what is
/// optional and absent isn't written.
namespace Tervan::Global::Lsp {

// Places and edits ------------------------------------------------------------

struct Position {
    int32_t Line = 0, Character = 0;
    TERVAN_VERBUND(Position, Line, Character)
};

struct Range {
    Position Start, End;
    TERVAN_VERBUND(Range, Start, End)
};

struct Location {
    std::u16string Uri;
    Lsp::Range Range;
    TERVAN_VERBUND(Location, Uri, Range)
};

struct TextEdit {
    Lsp::Range Range;
    std::u16string NewText;
    TERVAN_VERBUND(TextEdit, Range, NewText)
};

struct Diagnostic {
    Lsp::Range Range;
    int32_t Severity = 0; ///< 1 error, 2 warning, 3 information, 4 hint
    std::optional<std::u16string> Code;
    std::optional<std::u16string> Source; ///< who found it
    std::u16string Message;
    TERVAN_VERBUND(Diagnostic, Range, Severity, Code, Source, Message)
};

// Documents -------------------------------------------------------------------

struct TextDocumentIdentifier {
    std::u16string Uri;
    TERVAN_VERBUND(TextDocumentIdentifier, Uri)
};

struct VersionedTextDocumentIdentifier {
    std::u16string Uri;
    int32_t Version = 0; ///< after the change
    TERVAN_VERBUND(VersionedTextDocumentIdentifier, Uri, Version)
};

struct TextDocumentItem {
    std::u16string Uri, LanguageId;
    int32_t Version = 0;
    std::u16string Text;
    TERVAN_VERBUND(TextDocumentItem, Uri, LanguageId, Version, Text)
};

struct TextDocumentContentChangeEvent {
    std::optional<Lsp::Range> Range; ///< without one, the whole document is replaced
    std::u16string Text;
    TERVAN_VERBUND(TextDocumentContentChangeEvent, Range, Text)
};

struct DidOpenTextDocumentParams {
    TextDocumentItem TextDocument;
    TERVAN_VERBUND(DidOpenTextDocumentParams, TextDocument)
};

struct DidChangeTextDocumentParams {
    VersionedTextDocumentIdentifier TextDocument;
    std::vector<TextDocumentContentChangeEvent> ContentChanges; ///< each applies to what the one before left
    TERVAN_VERBUND(DidChangeTextDocumentParams, TextDocument, ContentChanges)
};

struct DidCloseTextDocumentParams {
    TextDocumentIdentifier TextDocument;
    TERVAN_VERBUND(DidCloseTextDocumentParams, TextDocument)
};

struct DidSaveTextDocumentParams {
    TextDocumentIdentifier TextDocument;
    TERVAN_VERBUND(DidSaveTextDocumentParams, TextDocument)
};

/// For servers that want the text on saving.
struct DidSaveMitText {
    TextDocumentIdentifier TextDocument;
    std::optional<std::u16string> Text;
    TERVAN_VERBUND(DidSaveMitText, TextDocument, Text)
};

// Requests ----------------------------------------------------------------------

struct TextDocumentPositionParams {
    TextDocumentIdentifier TextDocument;
    Lsp::Position Position;
    TERVAN_VERBUND(TextDocumentPositionParams, TextDocument, Position)
};

struct CompletionContext {
    int32_t TriggerKind = 1; ///< 1 asked for, 2 a trigger character was typed, 3 an incomplete list goes on
    std::optional<std::u16string> TriggerCharacter;
    TERVAN_VERBUND(CompletionContext, TriggerKind, TriggerCharacter)
};

struct CompletionParams {
    TextDocumentIdentifier TextDocument;
    Lsp::Position Position;
    std::optional<CompletionContext> Context;
    TERVAN_VERBUND(CompletionParams, TextDocument, Position, Context)
};

struct RenameParams {
    TextDocumentIdentifier TextDocument;
    Lsp::Position Position;
    std::u16string NewName;
    TERVAN_VERBUND(RenameParams, TextDocument, Position, NewName)
};

struct FormattingOptions {
    int32_t TabSize = 0;
    bool InsertSpaces = false;
    TERVAN_VERBUND(FormattingOptions, TabSize, InsertSpaces)
};

struct DocumentFormattingParams {
    TextDocumentIdentifier TextDocument;
    FormattingOptions Options;
    TERVAN_VERBUND(DocumentFormattingParams, TextDocument, Options)
};

struct SemanticTokensParams {
    TextDocumentIdentifier TextDocument;
    TERVAN_VERBUND(SemanticTokensParams, TextDocument)
};

struct DocumentDiagnosticParams {
    TextDocumentIdentifier TextDocument;
    TERVAN_VERBUND(DocumentDiagnosticParams, TextDocument)
};

// Results -----------------------------------------------------------------------

struct CompletionItem {
    std::u16string Label;
    int32_t Kind = 0;
    std::optional<std::u16string> Detail, SortText, FilterText;
    int32_t InsertTextFormat = 1; ///< 1 plain text, 2 snippet
    std::optional<Lsp::TextEdit> TextEdit;
    std::optional<std::u16string> InsertText; ///< where there is no edit
    std::vector<Lsp::TextEdit> AdditionalTextEdits;
    TERVAN_VERBUND(CompletionItem, Label, Kind, Detail, SortText, FilterText, InsertTextFormat, TextEdit,
                   InsertText, AdditionalTextEdits)
};

struct SemanticTokensLegend {
    std::vector<std::u16string> TokenTypes;     ///< a token's type counts in this list
    std::vector<std::u16string> TokenModifiers; ///< bit n stands for entry n
    TERVAN_VERBUND(SemanticTokensLegend, TokenTypes, TokenModifiers)
};

// Start -------------------------------------------------------------------------

struct ClientInfo {
    std::u16string Name;
    std::optional<std::u16string> Version;
    TERVAN_VERBUND(ClientInfo, Name, Version)
};

struct WorkspaceFolder {
    std::u16string Uri, Name;
    TERVAN_VERBUND(WorkspaceFolder, Uri, Name)
};

struct InitialisierungsParameter {
    std::optional<int32_t> ProcessId;
    std::optional<std::u16string> RootUri;
    std::optional<std::vector<WorkspaceFolder>> WorkspaceFolders;
    Json InitializationOptions;
    Json Capabilities;
    std::optional<Lsp::ClientInfo> ClientInfo;
    TERVAN_VERBUND(InitialisierungsParameter, ProcessId, RootUri, WorkspaceFolders, InitializationOptions,
                   Capabilities, ClientInfo)
};

/// What the studio can do, as every server is told.
const Json& KundenFaehigkeiten();

// From the server -----------------------------------------------------------------

struct ShowMessageParams {
    int32_t Type = 0; ///< 1 error, 2 warning, 3 information, 4 log
    std::u16string Message;
    TERVAN_VERBUND(ShowMessageParams, Type, Message)
};

struct LogMessageParams {
    int32_t Type = 0; ///< the same
    std::u16string Message;
    TERVAN_VERBUND(LogMessageParams, Type, Message)
};

struct ConfigurationItem {
    std::optional<std::u16string> ScopeUri, Section;
    TERVAN_VERBUND(ConfigurationItem, ScopeUri, Section)
};

struct ConfigurationParams {
    std::optional<std::vector<ConfigurationItem>> Items;
    TERVAN_VERBUND(ConfigurationParams, Items)
};

struct ApplyWorkspaceEditParams {
    std::optional<std::u16string> Label;
    Json Edit; ///< for LspLeser::Bearbeitung
    TERVAN_VERBUND(ApplyWorkspaceEditParams, Label, Edit)
};

struct ApplyWorkspaceEditResult {
    bool Applied = false;
    std::optional<std::u16string> FailureReason;
    TERVAN_VERBUND(ApplyWorkspaceEditResult, Applied, FailureReason)
};

} // namespace Tervan::Global::Lsp
