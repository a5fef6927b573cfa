/*
 * Hands arbitrary bytes to the metadata reader as an assembly image and, if a reference comes of
 * them, walks the global namespace down through types, members and base types. The answers are
 * thrown away; what counts is that asking for them ends without a crash.
 */
#include "plattform/csharp/Compilation.h"

// Whatever the bytes of an assembly claim, all its types and members can be read.

using namespace Tervan;
using namespace Tervan::CSharp;

namespace {

void Lies(const INamedTypeSymbol& typ, int tiefe) {
    typ.GetAttributes();
    typ.AllInterfaces();
    typ.ToDisplayString(SymbolDisplayFormat::FullyQualified);
    for (const ISymbol& glied : typ.GetMembers()) {
        // Nested types arrive as members. The count starts at 0, so types nested up to ten deep
        // are read and deeper ones are passed over.
        if (auto innen = glied.As<INamedTypeSymbol>()) {
            if (tiefe < 10)
                Lies(innen, tiefe + 1);
            continue;
        }
        glied.GetAttributes();
        glied.GetDocumentationCommentId().append(glied.ToDisplayString(SymbolDisplayFormat::Hover));
        if (auto feld = glied.As<IFieldSymbol>())
            feld.ConstantValue();
    }
    for (INamedTypeSymbol basis = typ.BaseType(); basis; basis = basis.BaseType())
        basis.GetMembers();
}

void Lies(const INamespaceSymbol& raum) {
    for (const INamedTypeSymbol& typ : raum.GetTypeMembers())
        Lies(typ, 0);
    for (const INamespaceSymbol& innen : raum.GetNamespaceMembers())
        Lies(innen);
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* daten, size_t laenge) {
    if (auto verweis = MetadataReference::CreateFromImage({daten, laenge}))
        Lies(Compilation::Create(u"Probe", {}, {verweis})->GlobalNamespace());
    return 0;
}
