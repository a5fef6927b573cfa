/*
 * Reads Fragen.dll from the test data as metadata next to the core library, and writes out the
 * types of one generic type's fields and its method, so that the question marks decoded from the
 * assembly can be compared as plain text.
 */
#include "basis/proben/Testdaten.h"
#include "basis/text/Text.h"
#include "plattform/csharp/Compilation.h"

#include <gtest/gtest.h>

namespace Tervan::CSharp {

/// Each reference has its byte, in an order of its own; most values have none.
TEST(Metagruppe, VerweiseDieFehlenDuerfen) {
    const auto k = Compilation::Create(
        u"Probe", {},
        {MetadataReference::CreateFromFile(u"/usr/lib/mono/4.5/mscorlib.dll"),
         MetadataReference::CreateFromFile(VonUtf8(std::string(Testdaten) + "Fragen.dll"))});
    std::string typen;
    for (const ISymbol& glied : k->GetTypeByMetadataName(u"Faelle.Fragen`1").GetMembers())
        if (const auto feld = glied.As<IFieldSymbol>())
            typen += NachUtf8(feld.Type().ToDisplayString(SymbolDisplayFormat::FullyQualified)) + '\n';
        else if (const auto methode = glied.As<IMethodSymbol>(); methode.Name() == u"Methode")
            typen += NachUtf8(methode.ToDisplayString(SymbolDisplayFormat::Hover));
    // The order counts, as the lines follow GetMembers. The KeyValuePair line needs four bytes:
    // Action, the generic struct itself, its string and the last string; int takes none.
    EXPECT_EQ(typen, R"(string
string?
global::System.Collections.Generic.Dictionary<string, string?>?
global::System.Action<int, string?>
global::System.Action<int?, string?>
global::System.Action<global::System.Collections.Generic.KeyValuePair<string?, int>, string?>
global::System.Action<global::System.Collections.Generic.Dictionary<string, string?>.Enumerator, string?>
string[]?
T?[]
public string? Faelle.Fragen<T>.Methode(string? a, string b))");
}

} // namespace Tervan::CSharp
