// csharp_auszug FILE.cs | LIST: prints what C# sources declare, one fact a line, to compare it with what a
// compiler makes of them. LIST holds references ("-r:NAME"), symbols ("-d:NAME") and files, one a line.

#include "basis/dateien/Datei.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "plattform/csharp/Anzeige.h"
#include "plattform/csharp/Operatoren.h"
#include "plattform/csharp/Quellgruppe.h"

#include <algorithm>
#include <charconv>
#include <set>

namespace Tervan::CSharp {

namespace {

// Type names in the lines are spelled through this writer, whether bases, constraints, parameters,
// results or attribute classes, so one changed setting shifts them together and no longer fits
// lines made elsewhere.
class Schreiber final : public Typschreiber {
public:
    using Typschreiber::Typschreiber;

protected:
    bool ZeigtFragen() const override { return false; }
};

// The text doubles as the sort key and the measure of equality for types in Grenze and Basen, so
// two types that read alike count as one there.
std::u16string Text(const Typ& typ) {
    std::u16string aus;
    Schreiber(aus).Schreibe(typ);
    return aus;
}

// The comma depends on whether something has been written yet: {"a", "b"} gives "a, b", an empty
// list gives "", and an empty first part leaves no comma behind.
std::u16string Verbinde(const std::vector<std::u16string>& teile) {
    std::u16string aus;
    for (const auto& teil : teile)
        (aus += aus.empty() ? u"" : u", ") += teil;
    return aus;
}

// Values ----------------------------------------------------------------------

std::u16string Maskiert(std::u16string_view text) {
    std::u16string aus;
    for (char16_t c : text)
        if (c == u'"' || c == u'\\' || c == u'\'')
            aus.append({u'\\', c});
        else if (c < u' ' || c > u'~')
            aus.append(u"\\u").append(HexText(c, 4));
        else
            aus += c;
    return aus;
}

template <typename F>
std::u16string Kommazahl(F x) {
    // NaN is the one value that differs from itself. It must be caught here, since its text has no
    // exponent either and would be taken for an infinity below.
    if (x != x)
        return u"NaN";
    char puffer[64];
    // Without a precision, to_chars writes the shortest digits that read back as the same value.
    // That is why F stays float or double: 0.1f gives "1e-01", not the long digits it would have
    // as a double.
    auto [ende, fehler] = std::to_chars(puffer, std::end(puffer), x, std::chars_format::scientific);
    std::string_view text(puffer, static_cast<size_t>(ende - puffer));
    // Finite numbers have an "e" in scientific form, so a text without one can only be an infinity
    // here.
    size_t e = text.find('e');
    if (e == text.npos)
        return x > 0 ? u"Infinity" : u"-Infinity";
    // Going through stoi drops the plus sign and the leading zeros of the exponent: "1.5e+00"
    // becomes "1.5E0" and "1e-05" becomes "1E-5".
    return VonUtf8(text.substr(0, e)) + u"E" +
           VonUtf8(std::to_string(std::stoi(std::string(text.substr(e + 1)))));
}

// Declared ahead because arrays and their elements call each other: Inhalt of a vector needs this
// function, which in turn visits Inhalt.
std::u16string Text(const TypedConstant& wert);

// The visitor in Text picks one of these overloads by the alternative that the constant holds.
// They must stand above it, because for built-in types such as bool the lookup inside the lambda
// sees only what was declared before.
std::u16string Inhalt(const std::monostate&) { return u"null"; }
std::u16string Inhalt(bool wert) { return wert ? u"true" : u"false"; }
std::u16string Inhalt(char16_t wert) { return u"'" + Maskiert({&wert, 1}) + u"'"; }
std::u16string Inhalt(int64_t wert) { return ZahlText(wert); }
std::u16string Inhalt(uint64_t wert) { return ZahlText(wert); }
std::u16string Inhalt(float wert) { return Kommazahl(wert); }
std::u16string Inhalt(double wert) { return Kommazahl(wert); }
std::u16string Inhalt(const Dezimalwert& wert) { return wert.ToString(); }
std::u16string Inhalt(const std::u16string& wert) { return u"\"" + Maskiert(wert) + u"\""; }
std::u16string Inhalt(const ITypeSymbol& wert) {
    const auto& typ = *static_cast<const Typ*>(wert.Daten());
    std::u16string text = Text(typ);
    // An open generic type is written without its parameter names: the text is cut behind the
    // first "<" and gets one comma fewer than there are parameters, so two parameters end as "<,>"
    // and one as "<>".
    if (typ.IstDefinition() && !typ.Argumente.empty())
        text = text.substr(0, text.find(u'<') + 1) + std::u16string(typ.Argumente.size() - 1, u',') + u">";
    return u"typeof(" + text + u")";
}
// Elements keep their order and may be arrays themselves; an empty array gives "{}", which stays
// distinct from "null".
std::u16string Inhalt(const std::vector<TypedConstant>& werte) {
    std::vector<std::u16string> teile;
    for (const TypedConstant& wert : werte)
        teile.push_back(Text(wert));
    return u"{" + Verbinde(teile) + u"}";
}
std::u16string Text(const TypedConstant& wert) {
    return std::visit([](const auto& w) { return Inhalt(w); }, wert.Value);
}

// Parts of a line -----------------------------------------------------------------

std::u16string_view Sicht(Accessibility sicht) {
    // The number of the enum value is the index, so the words must keep the order of
    // Accessibility. A changed order would still compile and print the wrong word.
    constexpr std::u16string_view woerter[] = {u"private",  u"private protected",  u"protected",
                                               u"internal", u"protected internal", u"public"};
    return woerter[static_cast<size_t>(sicht)];
}

// Gives the whole " where T : …" part for one type parameter, with its leading space, or nothing
// when it has no constraint, so callers can append it unconditionally.
std::u16string Grenze(const Typ& p) {
    std::vector<std::u16string> teile;
    if (p.GrenzeWert)
        teile.push_back(u"struct");
    if (p.GrenzeKlasse)
        teile.push_back(u"class");
    // The set puts constraint types in the order of their text, so the order in the source does
    // not matter: "where T : class, B, A, new()" gives "class, A, B, new()".
    std::set<std::u16string> typen;
    for (const Typ* t : Welt::Schnittstellen(p))
        typen.insert(Text(*t));
    teile.insert(teile.end(), typen.begin(), typen.end());
    if (p.GrenzeKonstruktor)
        teile.push_back(u"new()");
    return teile.empty() ? u"" : u" where " + std::u16string(p.Name) + u" : " + Verbinde(teile);
}

std::u16string Parameter(std::span<const Glied* const> alle, bool mitParams = true, char16_t auf = u'(',
                         char16_t zu = u')') {
    std::vector<std::u16string> teile;
    for (const Glied* p : alle) {
        // The first match wins, so a parameter gets one of these words at most.
        std::u16string vor = p->This                     ? u"this "
                             : p->Params && mitParams    ? u"params "
                             : p->Verweis == RefKind::In ? u"in "
                                                         : u"";
        // Added separately from the choice above so that both words survive on an extension
        // method's "this ref T x".
        if (p->Verweis == RefKind::Ref || p->Verweis == RefKind::Out)
            vor += p->Verweis == RefKind::Ref ? u"ref " : u"out ";
        teile.push_back(vor + Text(*p->Typ) + u" " + std::u16string(p->Name));
    }
    return auf + Verbinde(teile) + zu;
}

// Serves fields and properties as well as methods; the type alone is written unless it is returned
// by reference.
std::u16string Ergebnis(const Glied& g) { return (g.Verweis == RefKind::Ref ? u"ref " : u"") + Text(*g.Typ); }

/// "override ", "static "
std::u16string Art(const Glied& g) {
    // The order of the tests matters. Static comes first so that static members of interfaces keep
    // their word; explicit implementations and other interface members then get none, although
    // they may be marked abstract or virtual.
    if (g.Statisch)
        return u"static ";
    if (g.Schnittstelle || static_cast<const Typ*>(g.In)->Form == TypeKind::Interface)
        return u"";
    // Asked before the plain override, because a member can be both and then needs both words.
    if (g.Abstrakt)
        return g.Ueberschreibt ? u"abstract override " : u"abstract ";
    if (g.Ueberschreibt)
        return g.Versiegelt ? u"sealed override " : u"override ";
    return g.Virtuell ? u"virtual " : u"";
}

// Lines --------------------------------------------------------------------------------

class Auszugschreiber {
public:
    // Of the attributes on the assembly itself only this one gives a line, and it skips the filter
    // that Attribute applies to types and members.
    void Alles(const IAssemblySymbol& gruppe) {
        for (const AttributeData& a : gruppe.GetAttributes())
            if (a.AttributeClass.Name() == u"InternalsVisibleToAttribute")
                Zeile(u"[assembly] attribute " + Attribut(a));
        Raum(gruppe.GlobalNamespace());
    }
    // Moves the lines out instead of copying them, so call it once, after Alles.
    std::set<std::u16string> Zeilen() { return std::move(zeilen_); }

private:
    void Zeile(std::u16string zeile) { zeilen_.insert(std::move(zeile)); }

    void Raum(const INamespaceSymbol& raum) {
        // The global namespace has no name and must not leave a dot in front: a type C there is
        // "C", while in A.B it is "A.B.C".
        for (const INamedTypeSymbol& typ : raum.GetTypeMembers())
            Schreibe(*static_cast<const Typ*>(typ.Daten()),
                     raum.Name().empty() ? u"" : raum.ToDisplayString() + u".");
        for (const INamespaceSymbol& innen : raum.GetNamespaceMembers())
            Raum(innen);
    }

    void Schreibe(const Typ& typ, const std::u16string& vor) {
        // Leaves before anything is written, so the attributes, members and nested types of such a
        // type are missing as well.
        if (typ.NurDatei)
            return;
        // This path starts the lines of the type and of its members. Nested types extend it with
        // "+", as in "N.A+B".
        std::u16string wo = vor + ISymbol(&typ).MetadataName();
        std::u16string kopf = wo + u" type " + std::u16string(Sicht(typ.Sicht)) + u" ";
        Attribute(typ, wo + u" attribute ");
        std::u16string liste, grenzen;
        // Collects two texts in one pass, because the constraints have to come after the parameter
        // list and the bases: "<in T, out R>" goes to liste, the "where" parts to grenzen.
        for (const Typ* p : typ.Argumente) {
            liste += liste.empty() ? u"<" : u", ";
            liste += p->Richtung == Typparametererklaerung::Varianz::In    ? u"in "
                     : p->Richtung == Typparametererklaerung::Varianz::Out ? u"out "
                                                                           : u"";
            liste += p->Name;
            grenzen += Grenze(*p);
        }
        liste += liste.empty() ? u"" : u">";
        if (typ.Form == TypeKind::Delegate) {
            // A delegate is told completely by the signature of its Invoke, so its other members
            // are never visited. Glieder has to find an Invoke, as the first hit is used directly.
            const auto& invoke = *static_cast<const Glied*>(Welt::Glieder(typ, u"Invoke")[0]);
            return Zeile(kopf + u"delegate" + liste + Parameter(invoke.Parameter) + u" : " +
                         Ergebnis(invoke) + grenzen);
        }
        if (typ.Form == TypeKind::Enum) {
            Zeile(kopf + u"enum : " +
                  Text(*static_cast<const Typ*>(INamedTypeSymbol(&typ).EnumUnderlyingType().Daten())));
        } else {
            std::u16string basen = Verbinde(Basen(typ));
            // The first match wins: a class marked both static and abstract or sealed is just a
            // "static class", and a struct is never called sealed.
            Zeile(kopf +
                  (typ.Form == TypeKind::Interface ? u"interface"
                   : typ.Form == TypeKind::Struct  ? u"struct"
                   : typ.Statisch                  ? u"static class"
                   : typ.Abstrakt                  ? u"abstract class"
                   : typ.Versiegelt                ? u"sealed class"
                                                   : u"class") +
                  liste + (basen.empty() ? u"" : u" : ") + basen + grenzen);
        }
        // Nested types pass through the same function with a longer path, so depth needs no
        // handling of its own.
        for (const Daten* d : Welt::Glieder(typ))
            if (d->Art == SymbolKind::NamedType)
                Schreibe(*static_cast<const Typ*>(d), wo + u"+");
            else
                Schreibe(*static_cast<const Glied*>(d), wo);
    }

    static std::vector<std::u16string> Basen(const Typ& typ) {
        std::vector<std::u16string> basen;
        // Structs and interfaces get no base class here, and neither does a class that derives
        // directly from object, since that goes without saying.
        if (const Typ* b = Welt::Basis(typ);
            b && typ.Form == TypeKind::Class && b->Spezial != SpecialType::Object)
            basen.push_back(Text(*b));
        // An interface that another listed one already brings along is left out, so it makes no
        // difference whether the source repeats it. With IB : IA, both "C : IA, IB" and "C : IB"
        // give just IB. What the base class implements does not count here.
        std::set<std::u16string> geerbt, eigene;
        for (const Typ* s : Welt::Schnittstellen(typ)) {
            eigene.insert(Text(*s));
            for (const Typ* oben : Welt::AlleSchnittstellen(*s))
                geerbt.insert(Text(*oben));
        }
        // set_difference needs both ranges sorted the same way, which the two sets guarantee.
        std::ranges::set_difference(eigene, geerbt, std::back_inserter(basen));
        return basen;
    }

    void Schreibe(const Glied& g, const std::u16string& wo) {
        const auto& in = *static_cast<const Typ*>(g.In);
        std::u16string name(g.Name);
        // An explicit implementation is named after its interface, with the plain name taken from
        // the syntax; this needs g.Syntax to be set.
        if (g.Schnittstelle)
            name = Text(*g.Schnittstelle) + u"." + std::u16string(g.Syntax->Name);
        // `merke` is the name the attributes are filed under at the end. It differs from `name`
        // where a member has no usable name of its own: indexers, constructors and operators.
        std::u16string sicht = g.Schnittstelle ? u"explicit " : std::u16string(Sicht(g.Sicht)) + u" ",
                       merke = name;
        if (g.Art == SymbolKind::Field && in.Form == TypeKind::Enum) {
            Zeile(wo + u" value " + name + u" = " + Text(IFieldSymbol(&g).ConstantValue()));
        } else if (g.Art == SymbolKind::Field) {
            // "const" stands alone: a constant is implicitly static, so neither "static" nor
            // "readonly" is added.
            std::u16string wert = g.Konstant ? u" = " + Text(IFieldSymbol(&g).ConstantValue()) : u"";
            std::u16string art = g.Konstant ? u"const "
                                            : std::u16string(g.Statisch ? u"static " : u"") +
                                                  (g.NurLesbar ? u"readonly " : u"");
            Zeile(wo + u" field " + sicht + art + name + u" : " + Ergebnis(g) + wert);
        } else if (g.Art == SymbolKind::Event) {
            Zeile(wo + u" event " + sicht + Art(g) + name + u" : " + Text(*g.Typ));
        } else if (g.Art == SymbolKind::Property) {
            Eigenschaft(g, wo, sicht, name);
            merke = g.Indexer ? u"this" : name;
        } else if (g.Methodenart == MethodKind::StaticConstructor) {
            // Returning here also skips the attributes at the end, as do the two other early
            // returns below.
            return;
        } else if (g.Methodenart == MethodKind::Constructor) {
            // C# gives a struct no constructor of its own in metadata when none is declared, so
            // the made one gets no line. In a class it does get one.
            if (g.Gemacht && in.Form == TypeKind::Struct)
                return;
            Zeile(wo + u" constructor " + sicht + Parameter(g.Parameter));
            merke = u"constructor";
        } else if (g.Methodenart == MethodKind::Operator || g.Methodenart == MethodKind::Conversion) {
            merke = Operatorzeichen(g.Name);
            Zeile(wo + u" operator " + sicht + merke + Parameter(g.Parameter) + u" : " + Ergebnis(g));
        } else {
            // A partial declaration without a body contributes nothing, neither a method line nor
            // attributes.
            if (g.Syntax && (g.Syntax->Modifikatoren & ModPartial) && !g.Syntax->MitRumpf)
                return;
            Methode(g, wo, sicht, name);
        }
        // Overloads share this label, since no parameters are part of it: the same attribute on
        // M(int) and M(string) ends up as one line.
        Attribute(g, wo + u" attribute " + merke + u" ");
    }

    void Eigenschaft(const Glied& g, const std::u16string& wo, const std::u16string& sicht,
                     std::u16string name) {
        // An indexer is written with its parameters in place of a name, "this[int i]", and behind
        // the interface if it is an explicit implementation.
        if (g.Indexer)
            name = (g.Schnittstelle ? Text(*g.Schnittstelle) + u"." : u"") + u"this" +
                   Parameter(g.Parameter, true, u'[', u']');
        std::u16string zugriffe;
        // The getter always comes first, whatever the order in the source, and a missing accessor
        // is skipped. Its access is written only where it differs from the property's: "{ get;
        // private set; }".
        for (const Glied* z : {g.Get, g.Set})
            if (z) {
                zugriffe += u" ";
                if (z->Sicht != g.Sicht)
                    (zugriffe += Sicht(z->Sicht)) += u" ";
                zugriffe += z == g.Get ? u"get;" : g.Init ? u"init;" : u"set;";
            }
        Zeile(wo + (g.Indexer ? u" indexer " : u" property ") + sicht + Art(g) + name + u" : " + Ergebnis(g) +
              u" {" + zugriffe + u" }");
    }

    void Methode(const Glied& g, const std::u16string& wo, const std::u16string& sicht,
                 const std::u16string& name) {
        std::u16string liste, grenzen;
        for (const Typ* p : g.Typparameter) {
            (liste += liste.empty() ? u"<" : u", ") += p->Name;
            grenzen += Grenze(*p);
        }
        liste += liste.empty() ? u"" : u">";
        // Whether an override repeats "params" makes no difference to the line. Constraints are
        // dropped for overrides and explicit implementations, because C# takes them from the
        // method being overridden or implemented.
        Zeile(wo + u" method " + sicht + Art(g) + name + liste + Parameter(g.Parameter, !g.Ueberschreibt) +
              u" : " + Ergebnis(g) + (g.Ueberschreibt || g.Schnittstelle ? u"" : grenzen));
    }

    void Attribute(const Daten& von, const std::u16string& vor) {
        for (const AttributeData& a : ISymbol(&von).GetAttributes())
            if (!WirdAnderes(a.AttributeClass))
                Zeile(vor + Attribut(a));
    }

    static std::u16string Attribut(const AttributeData& a) {
        std::vector<std::u16string> teile;
        // Positional arguments keep their order because it carries meaning, while named ones are
        // sorted by text since the source may order them freely: X(1, B = 3, A = 2) gives "X(1, A
        // = 2, B = 3)".
        for (const TypedConstant& wert : a.ConstructorArguments)
            teile.push_back(Text(wert));
        std::set<std::u16string> benannte;
        for (const auto& [name, wert] : a.NamedArguments)
            benannte.insert(name + u" = " + Text(wert));
        teile.insert(teile.end(), benannte.begin(), benannte.end());
        return Text(*static_cast<const Typ*>(a.AttributeClass.Daten())) + u"(" + Verbinde(teile) + u")";
    }

    /// Some attributes are not there in what a compiler makes: they turn into something else, or only count
    /// under a symbol.
    static bool WirdAnderes(const INamedTypeSymbol& klasse) {
        // Compared by bare name, so an attribute class of the same name in another namespace is
        // dropped, too.
        static const std::set<std::u16string_view> andere = {
            u"SerializableAttribute",  u"NonSerializedAttribute",     u"StructLayoutAttribute",
            u"FieldOffsetAttribute",   u"DllImportAttribute",         u"MarshalAsAttribute",
            u"MethodImplAttribute",    u"ComImportAttribute",         u"PreserveSigAttribute",
            u"SpecialNameAttribute",   u"IndexerNameAttribute",       u"InAttribute",
            u"OutAttribute",           u"OptionalAttribute",          u"ExtensionAttribute",
            u"DefaultMemberAttribute", u"CompilerGeneratedAttribute", u"DebuggerHiddenAttribute"};
        if (andere.contains(klasse.Name()))
            return true;
        // The walk starts with the class itself and ends when there is no further base type.
        for (INamedTypeSymbol t = klasse; t; t = t.BaseType())
            if (t.ToDisplayString() == u"System.Security.Permissions.SecurityAttribute")
                return true;
        // Dropped regardless of which symbols are defined for the parse.
        for (const AttributeData& a : klasse.GetAttributes())
            if (a.AttributeClass.Name() == u"ConditionalAttribute")
                return true;
        return false;
    }

    // Sorted and free of duplicates, so the output does not depend on the order in which types and
    // members were visited.
    std::set<std::u16string> zeilen_;
};

} // namespace

std::set<std::u16string> Auszug(const IAssemblySymbol& gruppe) {
    Auszugschreiber schreiber;
    schreiber.Alles(gruppe);
    return schreiber.Zeilen();
}

} // namespace Tervan::CSharp
