/*
 * Loads the C# source texts of the framework and the base library as references of a compilation
 * that has no sources of its own, and checks what the symbols read from them say. One test walks
 * every namespace from the global one down and collects, in one string, each signature that names
 * a type nobody declares, so a failure lists them all together. The other compares base types,
 * conversions, displayed members and attributes of chosen classes with fixed expectations. Both
 * need the text that a build of bibliothekstexte leaves behind and are skipped without it.
 */
#include "basis/dateien/Pfad.h"
#include "basis/prozesse/Umgebung.h"
#include "basis/text/Text.h"
#include "plattform/csharp/Compilation.h"

#include <gtest/gtest.h>

using namespace Tervan;
using namespace Tervan::CSharp;

namespace {

/// The framework and the base library as projects see them where nothing is installed.
class Bibliothekstexte : public testing::Test {
protected:
    // GoogleTest constructs the fixture, and with it `alles`, before it calls SetUp. The skip
    // therefore keeps the test body from running, not the compilation from being created.
    void SetUp() override {
        if (!Hole(u"Tervan.UI.cs"))
            GTEST_SKIP() << "only after a build of bibliothekstexte";
    }
    // The texts lie relative to the running program, not to the working folder: from /b/x/y,
    // System.cs is /b/plattform/dotnet/System.cs.
    static Ref<MetadataReference> Hole(std::u16string_view name) {
        return MetadataReference::CreateFromFile(
            Pfad::Verbinde(Pfad::Verbinde(Programmordner(), u"../../plattform/dotnet"), name));
    }
    const Ref<Compilation> alles =
        Compilation::Create(u"A", {}, {Hole(u"System.cs"), Hole(u"System.Mehr.cs"), Hole(u"Tervan.UI.cs")});
};

/// What nobody declares, in a type with its arguments.
void SucheUnbekanntes(const ITypeSymbol& typ, const ISymbol& wo, std::string& unbekannt) {
    // There is no return here: a type that is itself unknown still goes through the checks below.
    if (typ.TypeKind() == TypeKind::Error)
        unbekannt += NachUtf8(wo.ToDisplayString() + u": " + typ.ToDisplayString() + u"\n");
    // An array counts as its element type, so X[][] comes down to X in two steps.
    if (typ.TypeKind() == TypeKind::Array)
        return SucheUnbekanntes(typ.ElementType(), wo, unbekannt);
    // Dictionary<string, List<X>> leads to string, to List<X> and from there to X. Type parameters
    // stand for no declared type and are left out; an argument equal to the type itself would
    // recurse without end.
    if (auto benannt = typ.As<INamedTypeSymbol>())
        for (const ITypeSymbol& argument : benannt.TypeArguments())
            if (argument != typ && argument.TypeKind() != TypeKind::TypeParameter)
                SucheUnbekanntes(argument, wo, unbekannt);
}

void SucheUnbekanntes(const INamespaceSymbol& raum, std::string& unbekannt, int& typen) {
    for (const INamedTypeSymbol& typ : raum.GetTypeMembers()) {
        typen++;
        // Interfaces and System.Object have no base type.
        if (typ.BaseType())
            SucheUnbekanntes(typ.BaseType(), typ, unbekannt);
        for (const INamedTypeSymbol& s : typ.Interfaces())
            SucheUnbekanntes(s, typ, unbekannt);
        for (const ISymbol& glied : typ.GetMembers())
            if (auto feld = glied.As<IFieldSymbol>())
                SucheUnbekanntes(feld.Type(), feld, unbekannt);
            else if (auto eigenschaft = glied.As<IPropertySymbol>())
                SucheUnbekanntes(eigenschaft.Type(), eigenschaft, unbekannt);
            else if (auto ereignis = glied.As<IEventSymbol>())
                SucheUnbekanntes(ereignis.Type(), ereignis, unbekannt);
            else if (auto methode = glied.As<IMethodSymbol>()) {
                SucheUnbekanntes(methode.ReturnType(), methode, unbekannt);
                // The method is given as the place, not the parameter, so that the reported line
                // shows the whole signature.
                for (const IParameterSymbol& p : methode.Parameters())
                    SucheUnbekanntes(p.Type(), methode, unbekannt);
            }
    }
    for (const INamespaceSymbol& innerer : raum.GetNamespaceMembers())
        SucheUnbekanntes(innerer, unbekannt, typen);
}

TEST_F(Bibliothekstexte, NennenNurWasSieErklaeren) {
    std::string unbekannt;
    int typen = 0;
    SucheUnbekanntes(alles->GlobalNamespace(), unbekannt, typen);
    EXPECT_EQ(unbekannt, "");
    // An empty list of unknown names would also come from a compilation that loaded nothing; the
    // count shows that the walk really saw the libraries.
    EXPECT_GT(typen, 400);
}

TEST_F(Bibliothekstexte, SagenAllesWasKlassenVonSichSagen) {
    const INamedTypeSymbol slider = alles->GetTypeByMetadataName(u"Tervan.UI.Controls.Slider");
    const INamedTypeSymbol range = alles->GetTypeByMetadataName(u"Tervan.UI.Controls.RangeBase");
    // Stops here when a name isn't found, because everything below asks these two symbols.
    ASSERT_TRUE(slider && range);
    EXPECT_EQ(slider.BaseType(), range);
    // Slider reaches UIElement only over several base types, so this needs the whole chain and not
    // just the direct base checked above.
    EXPECT_TRUE(
        alles->ClassifyConversion(slider, alles->GetTypeByMetadataName(u"Tervan.UI.UIElement")).IsImplicit());
    // Shows the first member of that name as a hover would; a missing member gives an empty text
    // and so a readable mismatch.
    auto anzeige = [&](const char16_t* typ, const char16_t* glied) {
        const auto glieder = alles->GetTypeByMetadataName(typ).GetMembers(glied);
        return glieder.empty() ? "" : NachUtf8(glieder[0].ToDisplayString(SymbolDisplayFormat::Hover));
    };
    for (const IMethodSymbol& k : alles->GetSpecialType(SpecialType::String).InstanceConstructors())
        EXPECT_FALSE(k.Parameters().empty()); // an element can't make one
    // The property has the same name as its type; the full names show that the type was found in
    // Tervan.UI.Hosts.
    EXPECT_EQ(anzeige(u"Tervan.UI.Controls.Window", u"WindowState"),
              "public Tervan.UI.Hosts.WindowState Tervan.UI.Controls.Window.WindowState { get; set; }");
    EXPECT_EQ(anzeige(u"Tervan.UI.Controls.Window", u"Closing"),
              "public event System.EventHandler<System.ComponentModel.CancelEventArgs> "
              "Tervan.UI.Controls.Window.Closing");
    EXPECT_EQ(anzeige(u"Tervan.UI.UIElement", u"KeyDownEvent"),
              "public Tervan.UI.Ereignisse.RoutedEvent<Tervan.UI.Eingabe.KeyEventArgs> "
              "Tervan.UI.UIElement.KeyDownEvent");
    // All attributes go into one text, so an additional one fails the comparison just as a missing
    // one does.
    std::string merkmale;
    for (const AttributeData& a : range.GetAttributes())
        merkmale += NachUtf8(a.AttributeClass.ToDisplayString()) + " " +
                    NachUtf8(*a.ConstructorArguments[0].Text()) + "\n";
    EXPECT_EQ(merkmale, "System.ComponentModel.DefaultEventAttribute ValueChanged\n");
}

} // namespace
