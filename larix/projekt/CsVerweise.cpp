/*
 * Finds where a project's own C# sources use a field of a generated class. It lays the editors'
 * unsaved texts and the generated source over the project's compilation, looks the field up there
 * by class and name, and then keeps those uses of the name in each source that mean this very
 * field. A class or field that isn't found gives an empty list.
 */
#include "larix/projekt/CsVerweise.h"

namespace Tervan::UI::Larix {

using namespace CSharp;

std::vector<CsVerweise::Feldverweis>
CsVerweise::Felder(Projektstand& stand, std::u16string erzeugt, std::u16string_view klasse,
                   std::u16string_view verschachtelt, std::u16string_view name, std::u16string_view neu,
                   const std::map<std::u16string, std::u16string>& offene, const CancellationToken& ct) {
    Projektbau::LiesNach(stand);
    Ref<Compilation> eigene = stand.Kompilation;
    // Only texts that differ from the project's are parsed again. The loop runs over the old
    // compilation while `eigene` moves on to a new one with each replacement.
    for (const Ref<SyntaxTree>& baum : stand.Kompilation->SyntaxTrees())
        if (const auto offen = offene.find(baum->FilePath());
            offen != offene.end() && offen->second != baum->Text())
            eigene = eigene->ReplaceSyntaxTree(
                baum, SyntaxTree::ParseText(offen->second, baum->Options(), baum->FilePath()));
    // These are the trees without the generated one, so uses inside the generated source are not
    // reported.
    const auto& baeume = eigene->SyntaxTrees();
    // The generated source takes the options of the project's first tree, so that it is parsed by
    // the same language rules as the rest.
    const Ref<Compilation> mit = eigene->AddSyntaxTrees(
        {SyntaxTree::ParseText(std::move(erzeugt), baeume.empty() ? ParseOptions() : baeume[0]->Options(),
                               u"<larix-erzeugt>.g.cs")});
    INamedTypeSymbol typ = mit->GetTypeByMetadataName(klasse);
    if (typ && !verschachtelt.empty()) {
        const auto innere = typ.GetTypeMembers(verschachtelt);
        typ = innere.empty() ? INamedTypeSymbol() : innere[0];
    }
    IFieldSymbol feld;
    // Other kinds of members can bear the name too; the first field among them counts.
    for (const ISymbol& glied : typ ? typ.GetMembers(name) : std::vector<ISymbol>())
        if (!feld)
            feld = glied.As<IFieldSymbol>();
    if (!feld)
        return {};

    std::vector<Feldverweis> stellen;
    for (const Ref<SyntaxTree>& baum : baeume) {
        ct.Pruefe();
        // A plain text search spares files without the name the costlier look at their symbols.
        if (baum->Text().find(name) == std::u16string::npos)
            continue;
        // The same name can mean something else elsewhere, hence the comparison of symbols. `neu`
        // goes along so that each use can tell whether the new name would be hidden there.
        for (const Compilation::Verweis& verweis : mit->Verweise(*baum, name, neu))
            if (verweis.Symbol == feld) {
                // Lines and columns count in the editor's text where there is one, since `baum`
                // may be the replaced tree.
                const LinePositionSpan s = baum->GetLineSpan(verweis.Span);
                stellen.push_back({{baum->FilePath(), s.StartLine, s.StartColumn, s.EndLine, s.EndColumn},
                                   verweis.Verdeckt});
            }
    }
    return stellen;
}

} // namespace Tervan::UI::Larix
