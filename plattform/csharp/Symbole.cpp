/*
 * Answers the questions that the symbol handles offer, reading the record behind the handle's
 * pointer through the casts D, G, T and R. Plain facts come straight from that record. Bases,
 * members and constructed types are asked of Welt, while attributes, documentation and constant
 * values are asked of the Baugruppe that GruppeVon() finds. Records go back out wrapped in new
 * handles, and a null pointer becomes an empty handle. Namespaces are views of up to two trees,
 * Oben and Unten, which can be limited to one assembly by Nur.
 */
#include "basis/zahlen/Zahl.h"
#include "plattform/csharp/Anzeige.h"
#include "plattform/csharp/Dokumentation.h"
#include "plattform/csharp/Quellgruppe.h"

#include <algorithm>
#include <limits>

namespace Tervan::CSharp {

// Defined in SyntaxTree.cpp and declared here by hand, so the two signatures have to change
// together.
TypeDeclaration Syntax(const Typerklaerung& typ);

namespace {

// None of these casts checks anything. The handle must not be empty, and G and T need a symbol
// whose Kind() says that such a record stands behind it.
const Daten& D(const ISymbol& s) { return *static_cast<const Daten*>(s.Daten()); }
const Glied& G(const ISymbol& s) { return *static_cast<const Glied*>(s.Daten()); }
const Typ& T(const ISymbol& s) { return *static_cast<const Typ*>(s.Daten()); }

// Wraps each pointer of a sequence in a handle and keeps the order. Each new handle holds the
// owner of its record, so the result does not depend on the sequence living on.
template <typename S, typename Folge>
std::vector<S> Als(const Folge& folge) {
    std::vector<S> aus;
    aus.reserve(folge.size());
    for (const auto* d : folge)
        aus.emplace_back(d);
    return aus;
}

// Starts at the holder, not at the symbol, so a nested type gives the type around it and not
// itself. Null when no named type is further out.
const Typ* TypUm(const Daten& d) {
    const Daten* in = d.In;
    while (in && in->Art != SymbolKind::NamedType)
        in = in->In;
    return static_cast<const Typ*>(in);
}

// Null means that no single assembly can be named: for arrays and pointers, and for a namespace
// view whose Nur is null.
const Baugruppe* GruppeVon(const Daten& d) {
    switch (d.Art) {
    case SymbolKind::Assembly:
        return static_cast<const Baugruppe*>(&d);
    case SymbolKind::Namespace:
        return static_cast<const Raumsicht&>(d).Nur;
    case SymbolKind::NamedType:
    case SymbolKind::TypeParameter:
        return static_cast<const Typ&>(d).Gruppe;
    case SymbolKind::ArrayType:
    case SymbolKind::PointerType:
        return nullptr;
    // What is left are members and parameters, which take the assembly of the type around them.
    // They must stand in a type, since the result of TypUm() is used untested.
    default:
        return TypUm(d)->Gruppe;
    }
}

} // namespace

// All symbols -----------------------------------------------------------------------

std::u16string_view ISymbol::Name() const { return D(*this).Name; }

// Only the type's own arguments count, not those of types around it: one argument gives "List`1",
// none gives the bare name.
std::u16string ISymbol::MetadataName() const {
    std::u16string name(Name());
    if (Kind() == SymbolKind::NamedType && !T(*this).Argumente.empty())
        name += u'`' + ZahlText(T(*this).Argumente.size());
    return name;
}

INamedTypeSymbol ISymbol::ContainingType() const { return INamedTypeSymbol(TypUm(D(*this))); }

INamespaceSymbol ISymbol::ContainingNamespace() const {
    // Goes one step up in both trees at once and keeps Nur, so the parent is limited to the same
    // assembly. The root has no parent in either tree and gives an empty handle.
    if (Kind() == SymbolKind::Namespace) {
        const auto& sicht = static_cast<const Raumsicht&>(D(*this));
        Raumpaar in{sicht.Raum.Oben ? sicht.Raum.Oben->In : nullptr,
                    sicht.Raum.Unten ? sicht.Raum.Unten->In : nullptr};
        return INamespaceSymbol(in ? WeltVon(sicht).Sicht(in, sicht.Nur) : nullptr);
    }
    // A named type starts with itself because TypUm() would skip it; other symbols start with the
    // type around them.
    const Typ* typ = Kind() == SymbolKind::NamedType ? &T(*this) : TypUm(D(*this));
    // The namespace is read from the outermost type, so nested types first have to be followed
    // outwards.
    while (typ && typ->Aussen)
        typ = typ->Aussen;
    if (!typ || !typ->Raum)
        return {};
    const Welt& welt = WeltVon(*typ->Definition);
    // One slot of the pair is filled: the upper one when this Welt has another beneath it,
    // otherwise the lower one. GlobalNamespace() chooses by the same rule, so the two have to
    // agree.
    bool oben = welt.Unten() != nullptr;
    return INamespaceSymbol(
        welt.Sicht({oben ? typ->Raum : nullptr, oben ? nullptr : typ->Raum}, typ->Gruppe));
}

IAssemblySymbol ISymbol::ContainingAssembly() const { return IAssemblySymbol(GruppeVon(D(*this))); }

Accessibility ISymbol::DeclaredAccessibility() const { return D(*this).Sicht; }
bool ISymbol::IsStatic() const { return D(*this).Statisch; }
bool ISymbol::IsAbstract() const { return D(*this).Abstrakt; }
bool ISymbol::IsSealed() const { return D(*this).Versiegelt; }
bool ISymbol::IsImplicitlyDeclared() const { return D(*this).Gemacht; }

std::vector<AttributeData> ISymbol::GetAttributes() const {
    const Aufwand::Stelle hier(D(*this));
    const Baugruppe* gruppe = GruppeVon(D(*this));
    // A namespace view limited to one assembly does have a group, so it is ruled out by its kind;
    // arrays and pointers drop out through the null group.
    return gruppe && Kind() != SymbolKind::Namespace ? const_cast<Baugruppe*>(gruppe)->Attribute(D(*this))
                                                     : std::vector<AttributeData>();
}

std::vector<Location> ISymbol::Locations() const {
    std::vector<Location> orte;
    auto nimm = [&](const SyntaxTree* baum, TextSpan ort) {
        // The cast only serves Ref, which wants a non-const object; a tree does not change after
        // it is made.
        orte.push_back({Ref<SyntaxTree>(const_cast<SyntaxTree*>(baum)), ort});
    };
    const Baugruppe* gruppe = GruppeVon(D(*this));
    // Only the assembly built from sources has places. Symbols of references, and those without a
    // group, end here with an empty list.
    if (!gruppe || gruppe != WeltVon(*gruppe).Quellen())
        return orte;
    if (Kind() == SymbolKind::NamedType) {
        // A partial type has one place for each of its parts.
        for (const Typteil& teil : T(*this).Teile)
            nimm(teil.Baum, teil.Syntax->Bezeichner);
    } else if (Kind() >= SymbolKind::Field) {
        // Relies on the order of SymbolKind: Field and all that follow it have a Glied behind
        // them, so a new kind must be put on the right side of Field.
        const Glied& g = G(*this);
        // Tries the member's own declaration first, then that of a parameter. A method with
        // neither, such as a constructor that nobody wrote, is shown where its type stands; other
        // members without syntax get no place.
        if (g.Syntax)
            nimm(g.Baum, g.Syntax->Bezeichner);
        else if (g.Parametersyntax)
            nimm(g.Baum, g.Parametersyntax->Ort);
        else if (g.Art == SymbolKind::Method)
            return ContainingType().Locations();
    }
    return orte;
}

std::u16string ISymbol::ToDisplayString(SymbolDisplayFormat format) const {
    return ToDisplay(D(*this), format);
}

std::u16string ISymbol::GetDocumentationCommentId() const { return DokuId(D(*this)); }

std::u16string ISymbol::GetDocumentationCommentXml() const {
    const Baugruppe* gruppe = GruppeVon(D(*this));
    return gruppe ? const_cast<Baugruppe*>(gruppe)->Dokumentation(D(*this)) : std::u16string();
}

// Assemblies and namespaces -------------------------------------------------------------

INamespaceSymbol IAssemblySymbol::GlobalNamespace() const {
    // Starts at the root of both trees. If the Welt has another beneath it, the lower tree is
    // dropped, since this assembly's types are then looked for in the upper one alone.
    const auto& gruppe = static_cast<const Baugruppe&>(D(*this));
    const Welt& welt = WeltVon(gruppe);
    Raumpaar wurzel = welt.Wurzel();
    if (welt.Unten())
        wurzel.Unten = nullptr;
    return INamespaceSymbol(welt.Sicht(wurzel, &gruppe));
}

bool IAssemblySymbol::GivesAccessTo(const IAssemblySymbol& other) const {
    // The same assembly passes without being asked. For another one only its name takes part in
    // the test.
    return *this == other ||
           static_cast<Baugruppe*>(const_cast<CSharp::Daten*>(&D(*this)))->OeffnetSichFuer(other.Name());
}

namespace {

const Raumsicht& R(const ISymbol& s) { return static_cast<const Raumsicht&>(D(s)); }

/// Whether one assembly has anything in a namespace.
bool HatTeil(const Namensraum& raum, const Baugruppe& gruppe) {
    // A namespace without types of its own still counts when one further down has some: with types
    // only in A.B.C, both A and B count. Where nothing is found, the whole subtree has been
    // walked.
    return std::ranges::any_of(Welt::Typen(raum), [&](const Typ* t) { return t->Gruppe == &gruppe; }) ||
           std::ranges::any_of(raum.Kinderreihe,
                               [&](const Namensraum* kind) { return HatTeil(*kind, gruppe); });
}

} // namespace

bool INamespaceSymbol::IsGlobalNamespace() const { return Name().empty(); }

std::vector<INamespaceSymbol> INamespaceSymbol::GetNamespaceMembers() const {
    const Raumsicht& sicht = R(*this);
    const Welt& welt = WeltVon(sicht);
    std::vector<INamespaceSymbol> kinder;
    // Merges the children of both trees, those of the upper one first. Either tree may be missing.
    for (const Namensraum* raum : {sicht.Raum.Oben, sicht.Raum.Unten}) {
        if (!raum)
            continue;
        for (const Namensraum* kind : raum->Kinderreihe) {
            // The name is looked up in both trees, so a namespace that exists in both becomes one
            // pair. It is added in the round of the upper tree, and schonOben keeps the second
            // round from adding it again.
            Raumpaar paar = welt.Kind(sicht.Raum, kind->Name);
            bool schonOben = raum == sicht.Raum.Unten && paar.Oben;
            // Without Nur each child is taken. For the source assembly children are taken
            // untested, even those without a type; for any other assembly a type of it must lie
            // somewhere below.
            if (!schonOben &&
                (!sicht.Nur || sicht.Nur == WeltVon(*sicht.Nur).Quellen() || HatTeil(*kind, *sicht.Nur)))
                kinder.emplace_back(welt.Sicht(paar, sicht.Nur));
        }
    }
    return kinder;
}

std::vector<INamedTypeSymbol> INamespaceSymbol::GetTypeMembers() const {
    std::vector<INamedTypeSymbol> typen;
    for (const Namensraum* raum : {R(*this).Raum.Oben, R(*this).Raum.Unten})
        if (raum)
            for (const Typ* typ : Welt::Typen(*raum))
                if (!R(*this).Nur || typ->Gruppe == R(*this).Nur)
                    typen.emplace_back(typ);
    return typen;
}

std::vector<INamedTypeSymbol> INamespaceSymbol::GetTypeMembers(std::u16string_view name) const {
    std::vector<INamedTypeSymbol> typen;
    for (const Namensraum* raum : {R(*this).Raum.Oben, R(*this).Raum.Unten})
        for (const Typ* typ = Welt::Erster(raum, name); typ; typ = typ->Naechster)
            if (!R(*this).Nur || typ->Gruppe == R(*this).Nur)
                typen.emplace_back(typ);
    return typen;
}

// Types ----------------------------------------------------------------------------------

TypeKind ITypeSymbol::TypeKind() const { return T(*this).Form; }
SpecialType ITypeSymbol::SpecialType() const { return T(*this).Spezial; }
bool ITypeSymbol::IsReferenceType() const { return IstVerweistyp(T(*this)); }
bool ITypeSymbol::IsValueType() const { return IstWerttyp(T(*this)); }

NullableAnnotation ITypeSymbol::NullableAnnotation() const {
    return T(*this).MitFrage ? NullableAnnotation::Annotated : NullableAnnotation::NotAnnotated;
}

ITypeSymbol ITypeSymbol::WithNullableAnnotation(CSharp::NullableAnnotation annotation) const {
    return ITypeSymbol(Welt::MitFrage(T(*this), annotation == NullableAnnotation::Annotated));
}

// The definition Nullable<T> itself does not count, since its argument is only its own type
// parameter. For int? the answer is true, and OhneNullable() then gives Argumente[0], which is
// int.
bool ITypeSymbol::IstNullable() const {
    return T(*this).Spezial == SpecialType::NullableT && !T(*this).IstDefinition();
}
ITypeSymbol ITypeSymbol::OhneNullable() const {
    return IstNullable() ? ITypeSymbol(T(*this).Argumente[0]) : *this;
}

INamedTypeSymbol ITypeSymbol::BaseType() const { return INamedTypeSymbol(Welt::Basis(T(*this))); }

std::vector<INamedTypeSymbol> ITypeSymbol::Interfaces() const {
    std::vector<INamedTypeSymbol> alle;
    // Entries that are not interfaces are dropped here, whereas AllInterfaces() passes on what it
    // gets unfiltered.
    for (const Typ* s : Welt::Schnittstellen(T(*this)))
        if (s->Form == TypeKind::Interface)
            alle.emplace_back(s);
    return alle;
}

std::vector<INamedTypeSymbol> ITypeSymbol::AllInterfaces() const {
    return Als<INamedTypeSymbol>(Welt::AlleSchnittstellen(T(*this)));
}

std::vector<ISymbol> ITypeSymbol::GetMembers() const { return Als<ISymbol>(Welt::Glieder(T(*this))); }
std::vector<ISymbol> ITypeSymbol::GetMembers(std::u16string_view name) const {
    return Als<ISymbol>(Welt::Glieder(T(*this), name));
}
std::vector<INamedTypeSymbol> ITypeSymbol::GetTypeMembers() const {
    return Als<INamedTypeSymbol>(Welt::Innere(T(*this)));
}
std::vector<INamedTypeSymbol> ITypeSymbol::GetTypeMembers(std::u16string_view name) const {
    return Als<INamedTypeSymbol>(Welt::Innere(T(*this), name));
}

// For an enum, Element holds the underlying type, which belongs to EnumUnderlyingType(). It is
// hidden here so that an enum is not taken for an array or pointer.
ITypeSymbol ITypeSymbol::ElementType() const {
    return ITypeSymbol(T(*this).Form == TypeKind::Enum ? nullptr : T(*this).Element);
}

int32_t INamedTypeSymbol::Arity() const { return static_cast<int32_t>(T(*this).Argumente.size()); }
bool INamedTypeSymbol::IsGenericType() const { return T(*this).IstGenerisch(); }
std::vector<ITypeSymbol> INamedTypeSymbol::TypeArguments() const {
    return Als<ITypeSymbol>(T(*this).Argumente);
}

INamedTypeSymbol INamedTypeSymbol::OriginalDefinition() const {
    return T(*this).Definition ? INamedTypeSymbol(T(*this).Definition) : *this;
}

INamedTypeSymbol INamedTypeSymbol::Construct(const std::vector<ITypeSymbol>& arguments) const {
    // A type without a definition cannot be constructed and is returned as it is, whatever the
    // arguments.
    if (!T(*this).Definition)
        return *this;
    std::vector<const Typ*> argumente(arguments.size());
    // No argument may be an empty handle, because T() follows its pointer untested. The number of
    // arguments is not compared with Arity() here either.
    std::ranges::transform(arguments, argumente.begin(), [](const ITypeSymbol& a) { return &T(a); });
    // The containing type is passed on as it is, so its arguments survive: Inner<T> taken from
    // Outer<int> and given string becomes Outer<int>.Inner<string>.
    return INamedTypeSymbol(Welt::Wende(*T(*this).Definition, T(*this).Aussen, argumente));
}

std::vector<IMethodSymbol> INamedTypeSymbol::InstanceConstructors() const {
    return Als<IMethodSymbol>(Welt::Glieder(T(*this), u".ctor"));
}

IMethodSymbol INamedTypeSymbol::DelegateInvokeMethod() const {
    auto invoke = Welt::Glieder(T(*this), u"Invoke");
    // The form is tested as well as the name, since an ordinary class may also have a method
    // called Invoke.
    return IMethodSymbol(TypeKind() == TypeKind::Delegate && !invoke.empty() ? invoke[0] : nullptr);
}

INamedTypeSymbol INamedTypeSymbol::EnumUnderlyingType() const {
    // The result is dropped on purpose: the call has to come before Element is read below.
    Welt::Basis(T(*this)); // it stands where others name their base
    return INamedTypeSymbol(TypeKind() == TypeKind::Enum ? T(*this).Element : nullptr);
}

std::vector<INamedTypeSymbol::Declaration> INamedTypeSymbol::Declarations() const {
    std::vector<Declaration> alle;
    const Baugruppe* gruppe = T(*this).Gruppe;
    // The same test for the source assembly as in Locations(). A partial type gives one entry for
    // each part, and types of references give none.
    if (gruppe && gruppe == WeltVon(*gruppe).Quellen())
        for (const Typteil& teil : T(*this).Teile)
            alle.push_back({Ref<SyntaxTree>(const_cast<SyntaxTree*>(teil.Baum)), Syntax(*teil.Syntax)});
    return alle;
}

// Members ------------------------------------------------------------------------------------

ITypeSymbol IParameterSymbol::Type() const { return ITypeSymbol(G(*this).Typ); }

MethodKind IMethodSymbol::MethodKind() const { return G(*this).Methodenart; }
ITypeSymbol IMethodSymbol::ReturnType() const { return ITypeSymbol(G(*this).Typ); }
std::vector<IParameterSymbol> IMethodSymbol::Parameters() const {
    return Als<IParameterSymbol>(G(*this).Parameter);
}

ITypeSymbol IFieldSymbol::Type() const { return ITypeSymbol(G(*this).Typ); }
bool IFieldSymbol::IsConst() const { return G(*this).Konstant; }
bool IFieldSymbol::HasConstantValue() const {
    // IsConst() comes first, so no value is asked for fields that are not constant. The value is
    // looked up for Ursprung, not for this field's own record.
    return IsConst() && const_cast<Baugruppe*>(GruppeVon(D(*this)))->Wert(*G(*this).Ursprung);
}
TypedConstant IFieldSymbol::ConstantValue() const {
    auto wert = const_cast<Baugruppe*>(GruppeVon(D(*this)))->Wert(*G(*this).Ursprung);
    // Without a value the result has the field's type and an empty Value. That also stands for
    // null, so HasConstantValue() is needed to tell the two apart.
    return wert ? AlsKonstante(*wert) : TypedConstant{Type(), {}};
}

ITypeSymbol IPropertySymbol::Type() const { return ITypeSymbol(G(*this).Typ); }
bool IPropertySymbol::IsIndexer() const { return G(*this).Indexer; }
IMethodSymbol IPropertySymbol::GetMethod() const { return IMethodSymbol(G(*this).Get); }
IMethodSymbol IPropertySymbol::SetMethod() const { return IMethodSymbol(G(*this).Set); }
bool IPropertySymbol::IsInitOnly() const { return G(*this).Init; }

ITypeSymbol IEventSymbol::Type() const { return ITypeSymbol(G(*this).Typ); }

TypedConstant AlsKonstante(const Festwert& wert) {
    TypedConstant aus{ITypeSymbol(wert.Typ), {}};
    // Type pointers become handles and lists are converted element by element through this same
    // function, so nested lists work too. Everything else is copied over, which requires each
    // remaining alternative of Festwert to fit into TypedConstant::Wert.
    std::visit(
        [&]<typename T>(const T& w) {
            if constexpr (std::is_same_v<T, const Typ*>) {
                aus.Value = ITypeSymbol(w);
            } else if constexpr (std::is_same_v<T, std::vector<Festwert>>) {
                std::vector<TypedConstant> teile(w.size());
                std::ranges::transform(w, teile.begin(), AlsKonstante);
                aus.Value = std::move(teile);
            } else {
                aus.Value = w;
            }
        },
        wert.Wert);
    return aus;
}

// Only the two 64-bit alternatives count as numbers; a bool, a character or a text gives nothing.
// An unsigned 5 gives 5, but 9223372036854775808 is one more than int64_t can hold and gives
// nothing.
std::optional<int64_t> TypedConstant::Ganzzahl() const {
    if (const auto* zahl = std::get_if<int64_t>(&Value))
        return *zahl;
    const auto* zahl = std::get_if<uint64_t>(&Value);
    return zahl && *zahl <= static_cast<uint64_t>(std::numeric_limits<int64_t>::max())
               ? std::optional(static_cast<int64_t>(*zahl))
               : std::nullopt;
}

} // namespace Tervan::CSharp
