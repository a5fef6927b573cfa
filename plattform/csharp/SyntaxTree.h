#pragma once

#include "basis/objekte/Objekt.h"

#include <memory>
#include <optional>
#include <vector>

namespace Tervan::CSharp {

struct Quelldatei;

/// Offsets into a text, in UTF-16 units.
struct TextSpan {
    int32_t Start = 0;
    int32_t End = 0;
    int32_t Length() const { return End - Start; }
    bool operator==(const TextSpan&) const = default;
};

/// Lines and columns from 0.
struct LinePositionSpan {
    int32_t StartLine = 0, StartColumn = 0, EndLine = 0, EndColumn = 0;
    bool operator==(const LinePositionSpan&) const = default;
};

struct FileLinePositionSpan {
    std::u16string Path;
    LinePositionSpan Span;
    bool operator==(const FileLinePositionSpan&) const = default;
};

struct ParseOptions {
    /// Ten times the number: 73 is C# 7.3.
    int32_t LanguageVersion = Neueste;
    std::vector<std::u16string> PreprocessorSymbols;

    static constexpr int32_t Neueste = 120;
    /// "7.3", "12", "latest" …; empty and unknown names give the default.
    static int32_t LiesLanguageVersion(std::u16string_view name);
    bool operator==(const ParseOptions&) const = default;
};

enum class DiagnosticSeverity : uint8_t { Info, Warning, Error };

struct Diagnostic {
    DiagnosticSeverity Severity = DiagnosticSeverity::Error;
    std::u16string Id; // "CS1513"
    std::u16string Message;
    FileLinePositionSpan Place; // as #line directives say
};

/// A member as it stands in a source. Each variable of a field is one of its own.
struct MemberDeclaration {
    enum class Art : uint8_t {
        Field,
        Property,
        Indexer,
        Event,
        Method,
        Constructor,
        Operator,
        Finalizer,
        EnumMember,
        Type
    };
    Art Kind = Art::Field;
    std::u16string_view Name; // lives as long as the tree
    TextSpan Identifier;
    TextSpan Span; // from its attributes to its end
};

/// One declaration of a type; a partial type has several.
struct TypeDeclaration {
    std::u16string_view Name;
    TextSpan Identifier;
    TextSpan Span;                                // from its attributes to its end
    std::optional<int32_t> OpenBrace, CloseBrace; // offsets
    std::vector<MemberDeclaration> Members;       // its direct ones, in order
};

/// One source text with its declarations. It never changes, may be used by all threads, and is the same tree
/// in every compilation that it is given to. Every text gives a tree, however broken it is.
class SyntaxTree final : public Objekt {
    TERVAN_KLASSE(SyntaxTree, Objekt, u"Tervan.CSharp")
public:
    static Ref<SyntaxTree> ParseText(std::u16string text, ParseOptions options = {},
                                     std::u16string path = {});

    const std::u16string& Text() const { return text_; }
    const std::u16string& FilePath() const { return path_; }
    const ParseOptions& Options() const { return options_; }
    /// What reading the text has cost, about as many bytes as it needs; nothing when that would have been too
    /// much. Then it counts as empty.
    std::optional<size_t> Aufwand() const { return aufwand_; }

    /// All types, also nested ones, in the order of their names in the text.
    std::vector<TypeDeclaration> Types() const;
    /// What can be said of the text alone.
    std::vector<Diagnostic> GetDiagnostics() const;

    LinePositionSpan GetLineSpan(TextSpan span) const;
    /// As #line directives say.
    FileLinePositionSpan GetMappedLineSpan(TextSpan span) const;

    SyntaxTree(std::u16string text, ParseOptions options, std::u16string path);
    ~SyntaxTree() override;
    const Quelldatei& Datei() const { return *datei_; } // for this library

private:
    std::u16string text_;
    std::u16string path_;
    ParseOptions options_;
    std::optional<size_t> aufwand_;
    std::unique_ptr<const Quelldatei> datei_;
};

} // namespace Tervan::CSharp
