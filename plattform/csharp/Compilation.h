#pragma once

#include "plattform/csharp/MetadataReference.h"
#include "plattform/csharp/Symbole.h"

#include <typeindex>
#include <unordered_map>

namespace Tervan::CSharp {

class Welt;

/// How one type turns into another.
struct Conversion {
    enum class Art : uint8_t {
        None,
        Identity,
        Numeric,
        Nullable,
        Reference,
        Boxing,
        Tuple,
        Dynamic,
        UserDefined,
        Explicit
    };
    Art Kind = Art::None;

    bool Exists() const { return Kind != Art::None; }
    bool IsImplicit() const { return Kind != Art::None && Kind != Art::Explicit; }
    bool IsIdentity() const { return Kind == Art::Identity; }
    bool IsReference() const { return Kind == Art::Reference; } // implicit
    bool IsBoxing() const { return Kind == Art::Boxing; }
};

struct CompilationOptions {
    bool Nullable = false; // where sources don't say it with #nullable
    /// References are missing, or known in part only: a type that nobody declares here may exist all the
    /// same.
    bool Lueckenhaft = false;
    bool VerweiseFehlen = false; // so does a namespace then
};

/// Sources and references together. It never changes: adding a tree gives a new one that shares all the rest.
/// Work is done when somebody asks for its result. One thread at a time.
class Compilation final : public Objekt {
    TERVAN_KLASSE(Compilation, Objekt, u"Tervan.CSharp")
public:
    static Ref<Compilation> Create(std::u16string assemblyName, std::vector<Ref<SyntaxTree>> trees,
                                   std::vector<Ref<MetadataReference>> references,
                                   CompilationOptions options = {});

    Ref<Compilation> AddSyntaxTrees(const std::vector<Ref<SyntaxTree>>& trees) const;
    Ref<Compilation> RemoveSyntaxTree(const Ref<SyntaxTree>& tree) const;
    Ref<Compilation> ReplaceSyntaxTree(const Ref<SyntaxTree>& old, const Ref<SyntaxTree>& tree) const;
    const std::vector<Ref<SyntaxTree>>& SyntaxTrees() const;
    const std::vector<Ref<MetadataReference>>& References() const;
    const CompilationOptions& Options() const { return options_; }
    /// The path of the source, or the name of the library, that ended some work here with ZuAufwendig; else
    /// empty.
    const std::u16string& ZuAufwendiges() const;

    IAssemblySymbol Assembly() const; // that of the sources
    /// With the namespaces of all references.
    INamespaceSymbol GlobalNamespace() const;
    /// By its full name; none for an empty one.
    INamespaceSymbol GetNamespace(std::u16string_view name) const;

    /// "N.Outer`1+Inner". Looks into the sources, then into the base library, then into all other references,
    /// where exactly one may have it.
    INamedTypeSymbol GetTypeByMetadataName(std::u16string_view name) const;
    INamedTypeSymbol GetSpecialType(SpecialType type) const;

    bool IsSymbolAccessibleWithin(const ISymbol& symbol, const INamedTypeSymbol& within) const;
    Conversion ClassifyConversion(const ITypeSymbol& source, const ITypeSymbol& destination) const;

    struct Verweis {
        TextSpan Span;
        ISymbol Symbol;        // none of local names
        bool Unklar = false;   // what it means can't be told without compiling all of the code
        bool Verdeckt = false; // with the other name it would mean a local
    };
    /// Every identifier with this text in one of the sources, and the type or member that it means.
    std::vector<Verweis> Verweise(const SyntaxTree& tree, std::u16string_view name,
                                  std::u16string_view anderer = {}) const;

    /// Of all sources, in their order: those of the texts, and types that declarations name but nobody
    /// declares.
    std::vector<Diagnostic> GetDiagnostics() const;

    /// A place for tables that others keep about this compilation, one for each type T. They die with the
    /// compilation; symbols in them don't keep it alive.
    template <typename T>
    T& Beiwerk() const {
        std::shared_ptr<void>& platz = beiwerk_[typeid(T)];
        if (!platz)
            platz = std::make_shared<T>();
        return *static_cast<T*>(platz.get());
    }

    Compilation(Ref<Welt> welt, CompilationOptions options);
    ~Compilation() override;

private:
    Ref<Compilation> Mit(std::vector<Ref<SyntaxTree>> trees) const;

    Ref<Welt> welt_;
    CompilationOptions options_;
    mutable std::unordered_map<std::type_index, std::shared_ptr<void>> beiwerk_;
};

} // namespace Tervan::CSharp
