#pragma once

#include "larix/server/Kontextleser.h"
#include "plattform/csharp/Compilation.h"

#include <memory>
#include <string>

/// What the types of the project offer to markup, as lists.
namespace Tervan::UI::Larix::Sprachserver {

/// What an element can be given.
struct LxEigenschaft {
    std::u16string_view Name;
    CSharp::ITypeSymbol Typ;
    CSharp::ISymbol Symbol;
    bool Abhaengig = false; // registered with the framework
    bool Sammlung = false;  // filled with children, never assigned
    bool NurLesbar = false; // registered, but only its owner sets it
    bool operator==(const LxEigenschaft&) const = default;
};

struct LxAngehaengt {
    CSharp::INamedTypeSymbol Besitzer;
    std::u16string_view Name;
    CSharp::ITypeSymbol Typ;     // of the value
    CSharp::ITypeSymbol Element; // on which it can be set
    CSharp::IMethodSymbol Symbol;
    bool operator==(const LxAngehaengt&) const = default;
};

struct LxThemeSchluessel {
    std::u16string Name;
    CSharp::IFieldSymbol Feld;
    CSharp::ITypeSymbol Typ;
};

class Symbole {
public:
    template <typename T>
    using Liste = std::shared_ptr<const std::vector<T>>; // shared by all who ask for the same

    /// The C# namespaces that a namespace of the markup stands for.
    static std::vector<std::u16string_view> Namensraeume(std::u16string_view uri);
    /// By their names. Internal types of the project count, those of others don't.
    static Liste<CSharp::INamedTypeSymbol> Typen(const CSharp::Compilation& kompilation,
                                                 std::u16string_view namensraum);
    static bool Erzeugbar(const CSharp::INamedTypeSymbol& typ);
    static CSharp::INamedTypeSymbol LoeseTyp(const CSharp::Compilation& kompilation, const Kontext& kontext,
                                             std::u16string_view name);

    /// Under which prefix the document knows a namespace; nothing if it doesn't.
    static std::optional<std::u16string_view> Praefix(const Kontext& kontext, std::u16string_view uri);
    static std::optional<std::u16string> Schreibweise(const Kontext& kontext,
                                                      const CSharp::INamedTypeSymbol& typ);

    static std::vector<LxEigenschaft> Eigenschaften(const CSharp::ITypeSymbol& typ);
    static std::optional<LxEigenschaft> Eigenschaft(const CSharp::ITypeSymbol& typ, std::u16string_view name);
    /// The field of a registered property.
    static CSharp::IFieldSymbol Feld(const CSharp::ITypeSymbol& typ, std::u16string_view name);
    /// C# events, and the fields of routed ones: "ClickEvent".
    static std::vector<CSharp::ISymbol> Ereignisse(const CSharp::ITypeSymbol& typ);
    static std::u16string_view Ereignisname(const CSharp::ISymbol& ereignis);
    static std::vector<LxAngehaengt> Angehaengte(const CSharp::Compilation& kompilation,
                                                 const std::vector<std::u16string_view>& namensraeume);
    static const std::vector<LxThemeSchluessel>& ThemeSchluessel(const CSharp::Compilation& kompilation);

    static bool Passt(const CSharp::Compilation& kompilation, const CSharp::ITypeSymbol& von,
                      const CSharp::ITypeSymbol& nach) {
        return kompilation.ClassifyConversion(von, nach).IsImplicit();
    }
    static bool HatAdd(const CSharp::ITypeSymbol& typ);

    static std::u16string Mit(std::u16string_view praefix, std::u16string_view name) {
        return praefix.empty() ? std::u16string(name) : (std::u16string(praefix) + u':').append(name);
    }
};

} // namespace Tervan::UI::Larix::Sprachserver
