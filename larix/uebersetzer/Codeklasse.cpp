/*
 * Answers what a page's class already has, from the part that the user wrote and from the base
 * class. Nenne and SetzeBasis have to come first, since FindeMethode and HatMitglied read basis_,
 * while eigene_ may be empty. Both accept the user's own members whatever their accessibility and
 * filter those of the base with IstVonBasisSichtbar.
 */
#include "larix/uebersetzer/Codeklasse.h"

#include "plattform/csharp/Syntaxregeln.h"

using namespace Tervan::CSharp;

namespace Tervan::UI::Larix {

void Codeklasse::Nenne(std::u16string_view voll) {
    // Without a dot punkt is npos and punkt + 1 wraps to 0, so name_ is the whole text and the
    // namespace empty. "N.Seite" gives "N" and "Seite".
    const size_t punkt = voll.rfind(u'.');
    namensraum_ = voll.substr(0, punkt == voll.npos ? 0 : punkt);
    name_ = voll.substr(punkt + 1);
    eigene_ = compilation_.GetTypeByMetadataName(voll);
}

IMethodSymbol Codeklasse::FindeMethode(std::u16string_view name, bool statisch) const {
    if (!SyntaxFacts::IsValidIdentifier(name))
        return {};
    // The user's part needn't name its base class, so the chain of basis_ is searched separately,
    // after that of eigene_. The first match wins, also among overloads.
    for (const ITypeSymbol& anfang : {ITypeSymbol(eigene_), basis_->Typ})
        for (ITypeSymbol t = anfang; t; t = t.BaseType())
            for (const ISymbol& s : t.GetMembers(name))
                if (auto methode = s.As<IMethodSymbol>();
                    methode && methode.MethodKind() == MethodKind::Ordinary &&
                    methode.IsStatic() == statisch && (t == eigene_ || IstVonBasisSichtbar(methode)))
                    return methode;
    return {};
}

/// Whether a class that derives from the symbol's can use it.
bool Codeklasse::IstVonBasisSichtbar(const ISymbol& symbol) const {
    switch (symbol.DeclaredAccessibility()) {
    case Accessibility::Public:
    case Accessibility::Protected:
    case Accessibility::ProtectedOrInternal:
        return true;
    case Accessibility::Internal:
    case Accessibility::ProtectedAndInternal:
        // Deriving isn't enough for these two: the symbol's assembly has to open itself to this
        // one.
        return symbol.ContainingAssembly() &&
               symbol.ContainingAssembly().GivesAccessTo(compilation_.Assembly());
    case Accessibility::Private:
        break;
    }
    return false;
}

bool Codeklasse::HatMitglied(std::u16string_view name) const {
    // The first two names are taken even where the user has written nothing; C# allows no member
    // named like its class.
    if (name == u"InitializeComponent" || name == name_ || (eigene_ && !eigene_.GetMembers(name).empty()))
        return true;
    for (ITypeSymbol t = basis_->Typ; t; t = t.BaseType())
        if (std::ranges::any_of(t.GetMembers(name), [&](const ISymbol& s) { return IstVonBasisSichtbar(s); }))
            return true;
    return false;
}

bool Codeklasse::HatSchluesselmitglied(std::u16string_view name) const {
    // Members of object count as well, so ToString is taken.
    return name == u"Schluessel" ||
           !compilation_.GetSpecialType(SpecialType::Object).GetMembers(name).empty();
}

bool Codeklasse::HatKonstruktor() const {
    // C# gives a class without constructors an implicit one, which must not pass for the user's.
    return eigene_ && std::ranges::any_of(eigene_.InstanceConstructors(), [](const IMethodSymbol& k) {
               return k.Parameters().empty() && !k.IsImplicitlyDeclared();
           });
}

bool Codeklasse::KannNutzen(const Steckbrief& typ) const {
    // Without a class of the user's there is nowhere to check access from, so only IstOffen
    // decides.
    return typ.IstOffen() || (eigene_ && compilation_.IsSymbolAccessibleWithin(typ.Typ, eigene_));
}

} // namespace Tervan::UI::Larix
