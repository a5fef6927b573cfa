/*
 * Runs arbitrary bytes as one C# source through parsing, symbols, diagnostics and conversions.
 * Only the spans of declarations are held against a rule; the other calls merely have to return,
 * and their results are dropped. A broken rule aborts the process, which libFuzzer reports as a
 * crash of that input.
 */
#include "basis/text/Text.h"
#include "plattform/csharp/Auszug.h"

#include <cstdlib>
#include <unordered_set>

// Any text gives declarations whose places lie in it, and all that can be asked of them has an answer.

using namespace Tervan;
using namespace Tervan::CSharp;

namespace {

void Verlange(bool bedingung) {
    // Unlike assert, this also works in builds with NDEBUG.
    if (!bedingung)
        std::abort();
}

const std::vector<Ref<MetadataReference>>& Verweise() {
    // Made for the first input and shared by all later ones, so nothing may change it between
    // runs.
    static const auto& verweise = *new std::vector{MetadataReference::CreateFromSource(
        u"System",
        u"namespace System { public class Object { } public class Attribute { } public class String { } "
        u"public class Type { }"
        u"public struct Int32 { public const int MaxValue = 5; } public struct Nullable<T> { } public struct "
        u"ValueTuple<A, B> { }"
        u"public class ObsoleteAttribute : Attribute { public ObsoleteAttribute(string a = null, params "
        u"object[] b) { } } }"
        u"namespace System.Collections.Generic { public interface IEnumerable<out T> { } public interface "
        u"IList<T> :"
        u"IEnumerable<T> { } public class List<T> : IList<T> { public T this[int i] => default; } }")};
    return verweise;
}

void Pruefe(const SyntaxTree& baum) {
    auto liegtIn = [](TextSpan innen, TextSpan aussen) {
        // Ends may touch and spans may be empty: within 0..10 both 3..10 and 10..10 pass, but
        // 10..11 aborts.
        Verlange(aussen.Start <= innen.Start && innen.Start <= innen.End && innen.End <= aussen.End);
    };
    // Places count UTF-16 units of the text, not bytes of the input.
    TextSpan ganz{0, static_cast<int32_t>(baum.Text().size())};
    for (const TypeDeclaration& typ : baum.Types()) {
        liegtIn(typ.Span, ganz);
        liegtIn(typ.Identifier, typ.Span);
        for (const MemberDeclaration& glied : typ.Members) {
            liegtIn(glied.Span, typ.Span);
            liegtIn(glied.Identifier, glied.Span);
            baum.GetMappedLineSpan(glied.Identifier);
        }
    }
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* daten, size_t laenge) {
    std::u16string text = VonUtf8({reinterpret_cast<const char*>(daten), laenge});
    Ref<SyntaxTree> baum = SyntaxTree::ParseText(text);
    Pruefe(*baum);
    Ref<Compilation> kompilation = Compilation::Create(u"Probe", {baum}, Verweise());
    Auszug(kompilation->Assembly());
    kompilation->GetDiagnostics();
    std::vector<TypeDeclaration> typen = baum->Types();
    // Many uses can mean the same symbol; insert tells whether it is new, so each is described
    // once for an input.
    std::unordered_set<ISymbol> gefragte;
    // At most 3 types with 5 members each, so no more than 15 names are looked up, however long
    // the input is.
    for (size_t i = 0; i < typen.size() && i < 3; i++)
        for (size_t g = 0; g < typen[i].Members.size() && g < 5; g++) {
            for (const Compilation::Verweis& v : kompilation->Verweise(*baum, typen[i].Members[g].Name))
                if (v.Symbol && gefragte.insert(v.Symbol).second)
                    v.Symbol.ToDisplayString(SymbolDisplayFormat::Hover)
                        .append(v.Symbol.GetDocumentationCommentXml());
        }
    INamedTypeSymbol objekt = kompilation->GetSpecialType(SpecialType::Object);
    for (const INamedTypeSymbol& typ : kompilation->Assembly().GlobalNamespace().GetTypeMembers()) {
        kompilation->ClassifyConversion(typ, objekt);
        for (const INamedTypeSymbol& basis : typ.AllInterfaces())
            kompilation->ClassifyConversion(typ, basis);
        // Half the length is a place inside the text for every input; an empty one gives 0.
        typ.ToMinimalDisplayString(*kompilation, *baum, static_cast<int32_t>(text.size() / 2));
    }
    return 0;
}
