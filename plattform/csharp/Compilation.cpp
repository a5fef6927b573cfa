/*
 * Answers questions about sources and libraries by passing them to a Welt and wrapping what comes
 * back in symbols. There are two layers: the lower Welt holds the references, the upper one the
 * trees and the assembly name. A change of trees edits a copy of the list and builds a new upper
 * Welt over the same lower one, so the libraries are not set up again.
 */
#include "plattform/csharp/Compilation.h"

#include "plattform/csharp/Umwandlung.h"
#include "plattform/csharp/Welt.h"

#include <algorithm>

namespace Tervan::CSharp {

namespace {
// The cast checks nothing: the symbol must stand for a type and must not be empty.
const Typ& T(const ISymbol& s) { return *static_cast<const Typ*>(s.Daten()); }
} // namespace

Compilation::Compilation(Ref<Welt> welt, CompilationOptions options)
    : welt_(std::move(welt)), options_(options) {}
Compilation::~Compilation() = default;

Ref<Compilation> Compilation::Create(std::u16string assemblyName, std::vector<Ref<SyntaxTree>> trees,
                                     std::vector<Ref<MetadataReference>> references,
                                     CompilationOptions options) {
    const Aufwand ohneGrenze(size_t(-1)); // so far only namespaces are read
    // Null references are allowed in the argument and dropped here, before the Welt gets the list.
    std::erase(references, nullptr);
    Ref<Welt> unten = Neu<Welt>(std::move(references));
    return Neu<Compilation>(Neu<Welt>(std::move(unten), std::move(assemblyName), std::move(trees)), options);
}

Ref<Compilation> Compilation::Mit(std::vector<Ref<SyntaxTree>> trees) const {
    const Aufwand ohneGrenze(size_t(-1));
    // Name and options carry over, but the tables of Beiwerk start empty in the new object.
    return Neu<Compilation>(
        Neu<Welt>(welt_->Unten(), std::u16string(welt_->Quellen()->Name), std::move(trees)), options_);
}

Ref<Compilation> Compilation::AddSyntaxTrees(const std::vector<Ref<SyntaxTree>>& trees) const {
    std::vector<Ref<SyntaxTree>> alle = SyntaxTrees();
    alle.insert(alle.end(), trees.begin(), trees.end());
    return Mit(std::move(alle));
}

Ref<Compilation> Compilation::RemoveSyntaxTree(const Ref<SyntaxTree>& tree) const {
    std::vector<Ref<SyntaxTree>> alle = SyntaxTrees();
    std::erase(alle, tree);
    return Mit(std::move(alle));
}

Ref<Compilation> Compilation::ReplaceSyntaxTree(const Ref<SyntaxTree>& old,
                                                const Ref<SyntaxTree>& tree) const {
    std::vector<Ref<SyntaxTree>> alle = SyntaxTrees();
    // The new tree takes the place of the old one, so the order of the sources stays. If the old
    // one is not in the list, the result has the same trees as before.
    std::ranges::replace(alle, old, tree);
    return Mit(std::move(alle));
}

const std::vector<Ref<SyntaxTree>>& Compilation::SyntaxTrees() const { return welt_->Baeume(); }
const std::vector<Ref<MetadataReference>>& Compilation::References() const {
    return welt_->Unten()->Verweise();
}
const std::u16string& Compilation::ZuAufwendiges() const {
    // What the sources report goes first; the references are asked only when that is empty.
    return welt_->Schuld().empty() ? welt_->Unten()->Schuld() : welt_->Schuld();
}

IAssemblySymbol Compilation::Assembly() const { return IAssemblySymbol(welt_->Quellen()); }
INamespaceSymbol Compilation::GlobalNamespace() const {
    return INamespaceSymbol(welt_->Sicht(welt_->Wurzel()));
}
INamespaceSymbol Compilation::GetNamespace(std::u16string_view name) const {
    const Raumpaar raum = name.empty() ? Raumpaar() : welt_->Raum(name);
    return INamespaceSymbol(raum ? welt_->Sicht(raum) : nullptr);
}

INamedTypeSymbol Compilation::GetTypeByMetadataName(std::u16string_view name) const {
    return INamedTypeSymbol(welt_->SucheMetaname(name));
}

INamedTypeSymbol Compilation::GetSpecialType(SpecialType type) const {
    return INamedTypeSymbol(welt_->Spezial(type));
}

bool Compilation::IsSymbolAccessibleWithin(const ISymbol& symbol, const INamedTypeSymbol& within) const {
    // Access is judged from the declaration, so List<int> counts as List<T>. Without a definition
    // the group is null as well.
    const Typ* von = T(within).Definition; // none of a type that nobody declares
    return IstZugreifbar(*static_cast<const Daten*>(symbol.Daten()), von, von ? von->Gruppe : nullptr);
}

Conversion Compilation::ClassifyConversion(const ITypeSymbol& source, const ITypeSymbol& destination) const {
    return Wandle(T(source), T(destination));
}

} // namespace Tervan::CSharp
