/*
 * Builds the symbols of an assembly from the declarations of its syntax trees, step by step. Melde
 * registers the namespaces; LiesTypen makes bare types from them, joining the parts of partial
 * ones; bases, nested types and members are filled in by separate calls. The order keeps names
 * resolvable: a type and its parameters exist before an expression that mentions them is bound.
 * Symbols are made through welt_, finished lists are copied into its Speicher, and typen_ leads
 * from the parts of a type to its symbol.
 */
#include "plattform/csharp/Quellgruppe.h"

#include "plattform/csharp/Anzeige.h"
#include "plattform/csharp/Operatoren.h"

#include <algorithm>

namespace Tervan::CSharp {

namespace {

using Gliedart = MemberDeclaration::Art;

// Protected is tested before the other two because it combines with them: protected internal is 4
// | 8 and gives ProtectedOrInternal, private protected is 2 | 4 and gives ProtectedAndInternal.
// sonst applies when no word of access was written.
Accessibility SichtVon(uint32_t m, Accessibility sonst) {
    if (m & ModPublic)
        return Accessibility::Public;
    if (m & ModProtected)
        return m & ModInternal  ? Accessibility::ProtectedOrInternal
               : m & ModPrivate ? Accessibility::ProtectedAndInternal
                                : Accessibility::Protected;
    if (m & ModInternal)
        return Accessibility::Internal;
    return m & ModPrivate ? Accessibility::Private : sonst;
}

void SetzeModifikatoren(Daten& d, uint32_t m, Accessibility sonst) {
    d.Sicht = SichtVon(m, sonst);
    d.Statisch = m & (ModStatic | ModConst);
    d.Abstrakt = m & ModAbstract;
    d.Versiegelt = m & ModSealed;
    d.Virtuell = m & ModVirtual;
    d.Ueberschreibt = m & ModOverride;
    d.Verdeckt = m & ModNew;
}

} // namespace

Quellgruppe::Quellgruppe(CSharp::Welt& welt, std::u16string_view name, std::vector<const SyntaxTree*> baeume,
                         Ref<DocumentationProvider> dokumentation)
    : Baugruppe(welt, name), baeume_(std::move(baeume)), dokumentation_(std::move(dokumentation)) {}

// Must run before LiesTypen, whose numbers are places in raeume_; so size() is taken before the
// entry is appended. A named namespace without types is still made known, but has nothing to open.
// Global usings are taken from the first entry, the file itself.
void Quellgruppe::Melde() {
    for (const SyntaxTree* baum : baeume_) {
        for (const Namensraumerklaerung* raum : baum->Datei().Raeume) {
            if (raum->Typen.empty() && raum->Voll.empty())
                continue;
            Namensraum& ziel = welt_.LegeRaumAn(raum->Voll);
            if (!raum->Typen.empty())
                ziel.Offen.push_back({this, static_cast<uint32_t>(raeume_.size())});
            raeume_.emplace_back(baum, raum);
        }
        for (const Usingerklaerung& u : baum->Datei().Raeume[0]->Usings)
            if (u.Global)
                globale_.emplace_back(&u, baum);
    }
}

// Types ------------------------------------------------------------------------------

void Quellgruppe::LiesTypen(const Namensraum& raum, std::span<const uint32_t> nummern) {
    // The declarations from all given places go to NeueTypen in one list, since parts of a partial
    // type may stand in different files.
    std::vector<Typteil> teile;
    for (uint32_t nummer : nummern)
        for (const Typerklaerung* typ : raeume_[nummer].second->Typen)
            teile.push_back({raeume_[nummer].first, typ});
    for (Typ* typ : NeueTypen(teile, nullptr))
        Welt::Nimm(raum, *typ);
}

/// Parts of one type come together, also when "partial" was forgotten.
std::vector<Typ*> Quellgruppe::NeueTypen(const std::vector<Typteil>& teile, const Typ* aussen) {
    std::vector<std::vector<Typteil>> gruppen;
    std::unordered_map<std::u16string_view, std::vector<size_t>> bekannt;
    for (const Typteil& teil : teile) {
        auto& gleichnamige = bekannt[teil.Syntax->Name];
        auto gleiche = std::ranges::find_if(gleichnamige, [&](size_t i) {
            const Typteil& erster = gruppen[i][0];
            // Foo and Foo<T> stay apart, as do a class and a struct of one name. A type marked
            // file joins just with parts in its own tree, so two files may have one each.
            return erster.Syntax->Art == teil.Syntax->Art &&
                   erster.Syntax->Typparameter.size() == teil.Syntax->Typparameter.size() &&
                   (erster.Baum == teil.Baum ||
                    !((erster.Syntax->Modifikatoren | teil.Syntax->Modifikatoren) & ModFile));
        });
        if (gleiche != gleichnamige.end()) {
            gruppen[*gleiche].push_back(teil);
        } else {
            gleichnamige.push_back(gruppen.size());
            gruppen.push_back({teil});
        }
    }
    std::vector<Typ*> typen;
    for (const auto& gruppe : gruppen)
        typen.push_back(NeuerTyp(gruppe, aussen));
    return typen;
}

Typ* Quellgruppe::NeuerTyp(const std::vector<Typteil>& teile, const Typ* aussen) {
    Typ* typ = welt_.Neu<Typ>(SymbolKind::NamedType);
    const Typerklaerung& erster = *teile[0].Syntax;
    // Modifiers of the parts add up: public partial and partial make a public type.
    uint32_t m = 0;
    for (const Typteil& teil : teile)
        m |= teil.Syntax->Modifikatoren;
    typ->Name = erster.Name;
    typ->Form = erster.Art;
    typ->IstRecord = erster.Record;
    typ->Definition = typ;
    typ->In = typ->Aussen = aussen;
    typ->Gruppe = this;
    typ->Teile = welt_.Speicher().Kopie(teile);
    for (const Typteil& teil : teile)
        typen_[teil.Syntax] = typ;
    SetzeModifikatoren(*typ, m,
                       !aussen                               ? Accessibility::Internal
                       : aussen->Form == TypeKind::Interface ? Accessibility::Public
                                                             : Accessibility::Private);
    typ->Versiegelt |= IstWerttyp(*typ) || typ->Form == TypeKind::Delegate;
    typ->Abstrakt |= typ->Form == TypeKind::Interface;
    typ->NurDatei = m & ModFile;
    // Parts may repeat the bounds or leave them out, so the flags come from the first part that
    // has some. LiesGrenzen reads the types in the bounds from all parts.
    auto mitGrenzen =
        std::ranges::find_if(teile, [](const Typteil& t) { return !t.Syntax->Bedingungen.empty(); });
    typ->Argumente = Typparameter(
        erster.Typparameter, (mitGrenzen == teile.end() ? teile[0] : *mitGrenzen).Syntax->Bedingungen, *typ);
    return typ;
}

// Sets just what needs no lookup: names, places and flags. In where T : IComparable<T> the bound
// mentions T itself, so it is bound later in LiesGrenzen, when the symbol exists.
std::span<const Typ* const> Quellgruppe::Typparameter(std::span<const Typparametererklaerung> syntax,
                                                      std::span<const Grenzerklaerung> grenzen,
                                                      const Daten& in) {
    std::vector<const Typ*> parameter;
    for (const Typparametererklaerung& p : syntax) {
        Typ* typ = welt_.Neu<Typ>(SymbolKind::TypeParameter);
        typ->Name = p.Name;
        typ->Form = TypeKind::TypeParameter;
        typ->Definition = typ;
        typ->In = &in;
        typ->Gruppe = this;
        typ->Stelle = static_cast<uint16_t>(parameter.size());
        typ->Richtung = p.Richtung;
        for (const Grenzerklaerung& g : grenzen)
            if (g.Name == p.Name) {
                typ->GrenzeKlasse |= g.Klasse;
                typ->GrenzeWert |= g.Wert;
                typ->GrenzeKonstruktor |= g.Konstruktor;
            }
        parameter.push_back(typ);
    }
    return welt_.Speicher().Kopie(parameter);
}

// Nested declarations of all parts are joined by the same rules as outer ones, so a nested partial
// type may be spread over the parts of its outer type.
void Quellgruppe::LiesInnere(const Typ& typ) {
    std::vector<Typteil> teile;
    for (const Typteil& teil : typ.Teile)
        for (const Gliederklaerung* g : teil.Syntax->Glieder)
            if (g->Innen)
                teile.push_back({teil.Baum, g->Innen});
    auto innere = NeueTypen(teile, &typ);
    typ.Innere = welt_.Speicher().Kopie(std::vector<const Typ*>(innere.begin(), innere.end()));
}

void Quellgruppe::LiesGrenzen(const Typ& parameter) {
    std::vector<const Typ*> typen;
    auto lies = [&](std::span<const Grenzerklaerung> grenzen, const Bindungsort& ort) {
        for (const Grenzerklaerung& g : grenzen)
            if (g.Name == parameter.Name)
                for (const Typausdruck* t : g.Typen)
                    typen.push_back(Binde(t, ort));
    };
    if (parameter.In->Art == SymbolKind::NamedType) {
        const auto& typ = static_cast<const Typ&>(*parameter.In);
        for (const Typteil& teil : typ.Teile) {
            Bindungsort ort = OrtVon(typ, teil);
            ort.OhneBasen = true;
            lies(teil.Syntax->Bedingungen, ort);
        }
    } else if (const auto& methode = static_cast<const Glied&>(*parameter.In); methode.Syntax) {
        lies(methode.Syntax->Bedingungen, OrtVon(methode));
    }
    // where T : T would make the parameter its own bound, and a walk up the bounds would not end.
    std::erase(typen, &parameter);
    // Schnittstellen takes all remaining bounds, a class too; Basis is the class if there is one.
    // where T : Stream, IDisposable gives both in the first and Stream as Basis.
    parameter.Schnittstellen = welt_.Speicher().Kopie(typen);
    parameter.Basis = welt_.Spezial(parameter.GrenzeWert ? SpecialType::ValueType : SpecialType::Object);
    for (const Typ* t : typen)
        if (t->Form == TypeKind::Class)
            parameter.Basis = t;
}

void Quellgruppe::LiesBasen(const Typ& typ) {
    if (typ.Form == TypeKind::TypeParameter)
        return LiesGrenzen(typ);
    std::vector<const Typ*> schnittstellen;
    for (const Typteil& teil : typ.Teile) {
        Bindungsort ort = OrtVon(typ, teil);
        // The bases are just being read here, so looking names up through them would lead back to
        // this method.
        ort.OhneBasen = true;
        // In an enum the entry is the type of its numbers. In a class the first entry of a part
        // becomes the base class, unless it is an interface or an earlier part gave one. An
        // unresolved type in another position is kept among the interfaces; other entries are
        // dropped.
        for (const Typausdruck* a : teil.Syntax->Basen) {
            const Typ* basis = Binde(a, ort);
            if (typ.Form == TypeKind::Enum)
                const_cast<Typ&>(typ).Element = basis;
            else if (basis->Form == TypeKind::Interface) {
                if (std::ranges::find(schnittstellen, basis->Kern, &Typ::Kern) == schnittstellen.end())
                    schnittstellen.push_back(basis);
            } else if (typ.Form == TypeKind::Class && !typ.Basis && a == teil.Syntax->Basen[0] &&
                       basis->Art == SymbolKind::NamedType)
                typ.Basis = basis;
            else if (basis->Form == TypeKind::Error)
                schnittstellen.push_back(basis);
        }
    }
    // An interface that comes back to itself is left out.
    if (typ.Form == TypeKind::Interface)
        std::erase_if(schnittstellen, [&](const Typ* s) {
            auto alle = Welt::AlleSchnittstellen(*s);
            return s->Definition == &typ || std::ranges::find(alle, &typ, &Typ::Definition) != alle.end();
        });
    typ.Schnittstellen = welt_.Speicher().Kopie(schnittstellen);
    if (typ.Form == TypeKind::Enum && !typ.Element)
        const_cast<Typ&>(typ).Element = welt_.Spezial(SpecialType::Int32);
    switch (typ.Form) {
    case TypeKind::Class:
        if (!typ.Basis && typ.Spezial != SpecialType::Object)
            typ.Basis = welt_.Spezial(SpecialType::Object);
        break;
    case TypeKind::Struct:
        typ.Basis = welt_.Spezial(SpecialType::ValueType);
        break;
    case TypeKind::Enum:
        typ.Basis = welt_.Spezial(SpecialType::Enum);
        break;
    case TypeKind::Delegate:
        typ.Basis = welt_.Spezial(SpecialType::MulticastDelegate);
        break;
    default:
        break;
    }
}

// Members -------------------------------------------------------------------------------

void Quellgruppe::LiesGlieder(const Typ& typ) {
    std::vector<const Daten*> glieder;
    Namen eigene; // that stand in the body of a record
    // Names are gathered from all parts before one is read: the parameters of a record may stand
    // in one part and a property that replaces theirs in another. Explicit implementations do not
    // replace it.
    for (const Typteil& teil : typ.Teile)
        for (const Gliederklaerung* s : teil.Syntax->Glieder)
            if (typ.IstRecord && !s->Schnittstelle)
                eigene.insert(s->Name);
    for (const Typteil& teil : typ.Teile)
        LiesTeil(typ, teil, eigene, glieder);
    Gemachtes(typ, glieder);
    typ.Glieder = welt_.Speicher().Kopie(glieder);
}

// Without syntax the name and access stay unset, and the caller has to give them.
Glied* Quellgruppe::NeuesGlied(SymbolKind art, const Typ& typ, const Typteil& teil,
                               const Gliederklaerung* syntax) {
    Glied* g = welt_.Neu<Glied>(art);
    g->In = &typ;
    g->Ursprung = g;
    g->Baum = teil.Baum;
    g->Syntax = syntax;
    if (syntax) {
        g->Name = syntax->Name;
        SetzeModifikatoren(*g, syntax->Modifikatoren,
                           typ.Form == TypeKind::Interface ? Accessibility::Public : Accessibility::Private);
    }
    return g;
}

void Quellgruppe::LiesTeil(const Typ& typ, const Typteil& teil, const Namen& eigene,
                           std::vector<const Daten*>& glieder) {
    const Typerklaerung& syntax = *teil.Syntax;
    Bindungsort ort = OrtVon(typ, teil);
    if (typ.Form == TypeKind::Delegate) {
        // A delegate has just its Invoke, made from the return type and parameters of the
        // declaration.
        Glied* g = NeuesGlied(SymbolKind::Method, typ, teil, nullptr);
        g->Name = u"Invoke";
        g->Methodenart = MethodKind::DelegateInvoke;
        g->Virtuell = g->Gemacht = true;
        g->Typ = Binde(syntax.Rueckgabe, ort);
        g->Verweis = syntax.Rueckgabe->Art == Typausdruck::Form::Verweis ? RefKind::Ref : RefKind::None;
        Parameter(*g, syntax.Parameter, ort);
        glieder.push_back(g);
        return;
    }
    if (syntax.MitParametern)
        Hauptkonstruktor(typ, teil, eigene, glieder);
    for (const Gliederklaerung* s : syntax.Glieder) {
        if (s->Innen) {
            // Of a partial type only the first part counts.
            Welt::Innere(typ);
            // The call before this has the nested types entered in typen_; without it the search
            // could come up empty.
            if (const auto innen = typen_.find(s->Innen);
                innen != typen_.end() && innen->second->Teile[0].Syntax == s->Innen)
                glieder.push_back(innen->second);
            continue;
        }
        SymbolKind art = s->Art == Gliedart::Field || s->Art == Gliedart::EnumMember   ? SymbolKind::Field
                         : s->Art == Gliedart::Event                                   ? SymbolKind::Event
                         : s->Art == Gliedart::Property || s->Art == Gliedart::Indexer ? SymbolKind::Property
                                                                                       : SymbolKind::Method;
        Glied* g = NeuesGlied(art, typ, teil, s);
        // Comes before the rest because it changes name and access: LiesMethode keeps an operator
        // name built here, and Zugreifer copies both.
        LiesSchnittstelle(*g, ort);
        if (art == SymbolKind::Method) {
            LiesMethode(*g, ort);
            glieder.push_back(g);
            continue;
        }
        if (s->Art == Gliedart::EnumMember) {
            g->Typ = &typ;
            g->Konstant = g->Statisch = true;
            g->Sicht = Accessibility::Public;
        } else {
            g->Typ = Binde(s->Typ, ort);
            g->Verweis = s->Typ->Art == Typausdruck::Form::Verweis ? RefKind::Ref : RefKind::None;
        }
        // For fixed int a[3] the declared int becomes int*, the type the field has in expressions.
        if (s->Fest) {
            g->Fest = true;
            g->Typ = Welt::Zeiger(*g->Typ);
        }
        g->Konstant |= static_cast<bool>(s->Modifikatoren & ModConst);
        g->NurLesbar = s->Modifikatoren & ModReadonly;
        if (art == SymbolKind::Property) {
            g->Indexer = s->Art == Gliedart::Indexer;
            if (g->Indexer && !g->Schnittstelle)
                g->Name = u"this[]";
            // Parameters come before the accessors, which begin as copies of the property and
            // share them.
            Parameter(*g, s->Parameter, ort);
            g->Init = s->Set.Init;
            g->Get = Zugreifer(*g, s->Get, false);
            g->Set = Zugreifer(*g, s->Set, true);
        }
        // A member of an interface without a body is abstract though no word says so; static ones
        // keep what their modifiers say.
        if (typ.Form == TypeKind::Interface && art != SymbolKind::Field && !g->Statisch)
            g->Abstrakt = !s->MitRumpf;
        glieder.push_back(g);
    }
}

void Quellgruppe::LiesSchnittstelle(Glied& g, const Bindungsort& ort) {
    if (!g.Syntax->Schnittstelle)
        return;
    // An explicit implementation is private and carries the interface in its name, as in I.M for
    // the member M of I, so it does not collide with an ordinary M.
    g.Schnittstelle = Binde(g.Syntax->Schnittstelle, ort);
    g.Sicht = Accessibility::Private;
    std::u16string name = ToDisplay(*g.Schnittstelle);
    g.Name = welt_.Speicher().Text(name + u"." + std::u16string(g.Syntax->Name));
}

void Quellgruppe::LiesMethode(Glied& g, const Bindungsort& aussen) {
    const Gliederklaerung& s = *g.Syntax;
    const auto& typ = static_cast<const Typ&>(*g.In);
    // In T M<T>(T a) both the return type and the parameter mention T, so the type parameters are
    // made first and put into the place of lookup.
    g.Typparameter = Typparameter(s.Typparameter, s.Bedingungen, g);
    Bindungsort ort = aussen;
    ort.Methodenparameter = g.Typparameter;
    g.Typ = s.Typ ? Binde(s.Typ, ort) : welt_.Spezial(SpecialType::Void);
    g.Verweis = s.Typ && s.Typ->Art == Typausdruck::Form::Verweis ? RefKind::Ref : RefKind::None;
    Parameter(g, s.Parameter, ort);
    if (s.Art == Gliedart::Constructor) {
        g.Methodenart = g.Statisch ? MethodKind::StaticConstructor : MethodKind::Constructor;
        g.Name = g.Statisch ? u".cctor" : u".ctor";
    } else if (s.Art == Gliedart::Finalizer) {
        g.Methodenart = MethodKind::Finalizer;
        g.Name = u"Finalize";
        g.Sicht = Accessibility::Protected;
        g.Ueberschreibt = true;
    } else if (s.Art == Gliedart::Operator) {
        g.Methodenart = s.Umwandlung ? MethodKind::Conversion : MethodKind::Operator;
        // The count of parameters tells apart the two uses of one sign: - with one becomes
        // op_UnaryNegation, with two op_Subtraction. An explicit one keeps the name with its
        // interface.
        if (!g.Schnittstelle)
            g.Name = Operatorname(s.Name, s.Parameter.size());
    }
    if (typ.Form == TypeKind::Interface && !g.Statisch)
        g.Abstrakt = !s.MitRumpf;
}

void Quellgruppe::Parameter(Glied& g, std::span<const Parametererklaerung> syntax, const Bindungsort& ort) {
    std::vector<const Glied*> parameter;
    for (const Parametererklaerung& p : syntax) {
        Glied* neu = welt_.Neu<Glied>(SymbolKind::Parameter);
        neu->Name = p.Name;
        neu->In = &g;
        neu->Ursprung = neu;
        neu->Typ = Binde(p.Typ, ort);
        neu->Verweis = p.Art;
        neu->Params = p.Params;
        neu->This = p.This;
        // Just whether there is a default is noted; its place in the text stays in the syntax.
        neu->Vorgabe = p.Vorgabe >= 0;
        neu->Baum = g.Baum;
        neu->Parametersyntax = &p;
        parameter.push_back(neu);
    }
    g.Parameter = welt_.Speicher().Kopie(parameter);
}

const Glied* Quellgruppe::Zugreifer(const Glied& e, const Zugriff& zugriff, bool setzt) {
    if (!zugriff.Da)
        return nullptr;
    // The accessor begins as a copy of the property and keeps its parameters and flags. Kern and
    // Ursprung have to be turned to the copy, or it would still pass for the property; Get and Set
    // are cleared because the setter is copied when Get is already set.
    Glied* g = welt_.Speicher().Neu<Glied>(e);
    g->Art = SymbolKind::Method;
    g->Kern = g->Ursprung = g;
    g->Methodenart = MethodKind::Accessor;
    g->Name =
        welt_.Speicher().Text((setzt ? u"set_" : u"get_") + std::u16string(e.Indexer ? u"Item" : e.Name));
    // In public int X { get; private set; } the setter is private and the getter takes public from
    // the property.
    g->Sicht = SichtVon(zugriff.Modifikatoren, e.Sicht);
    g->Get = g->Set = nullptr;
    if (setzt)
        g->Typ = welt_.Spezial(SpecialType::Void);
    return g;
}

/// The parameters behind a type's name are a constructor; those of a record are properties, too.
void Quellgruppe::Hauptkonstruktor(const Typ& typ, const Typteil& teil, const Namen& eigene,
                                   std::vector<const Daten*>& glieder) {
    Glied* g = NeuesGlied(SymbolKind::Method, typ, teil, nullptr);
    g->Name = u".ctor";
    g->Methodenart = MethodKind::Constructor;
    g->Typ = welt_.Spezial(SpecialType::Void);
    g->Sicht = Accessibility::Public;
    Parameter(*g, teil.Syntax->Parameter, OrtVon(typ, teil));
    glieder.push_back(g);
    if (!typ.IstRecord)
        return;
    for (const Glied* p : g->Parameter) {
        // A property written in the body takes the place of the made one.
        if (eigene.contains(p->Name))
            continue;
        Glied* e = NeuesGlied(SymbolKind::Property, typ, teil, nullptr);
        e->Name = p->Name;
        e->Typ = p->Typ;
        e->Parametersyntax = p->Parametersyntax;
        e->Sicht = Accessibility::Public;
        e->Gemacht = true;
        // The setter is init for a record class and a readonly record struct; a plain record
        // struct has an ordinary set.
        e->Init = typ.Form == TypeKind::Class || (teil.Syntax->Modifikatoren & ModReadonly);
        e->Get = Zugreifer(*e, {.Da = true}, false);
        e->Set = Zugreifer(*e, {.Da = true}, true);
        glieder.push_back(e);
    }
}

/// The constructor that nobody wrote; and halves of partial members, which are one.
void Quellgruppe::Gemachtes(const Typ& typ, std::vector<const Daten*>& glieder) {
    // Nested types do not count as halves, as their parts were joined in NeueTypen; they also are
    // no Glied, so the cast must not reach them.
    auto istTeil = [](const Daten* d) {
        const Gliederklaerung* s =
            d->Art == SymbolKind::NamedType ? nullptr : static_cast<const Glied*>(d)->Syntax;
        return s && (s->Modifikatoren & ModPartial);
    };
    if (std::ranges::any_of(glieder, istTeil)) {
        std::vector<const Daten*> mitRumpf;
        for (const Daten* d : glieder)
            if (istTeil(d) && static_cast<const Glied*>(d)->Syntax->MitRumpf)
                mitRumpf.push_back(d);
        // Of partial void M(int a); and its twin with a body, the second stays. A half with no
        // matching twin stays as well.
        std::erase_if(glieder, [&](const Daten* d) {
            if (!istTeil(d) || static_cast<const Glied*>(d)->Syntax->MitRumpf)
                return false;
            const auto& halb = static_cast<const Glied&>(*d);
            return std::ranges::any_of(mitRumpf, [&](const Daten* m) {
                const auto& ganz = static_cast<const Glied&>(*m);
                return ganz.Name == halb.Name && ganz.Typparameter.size() == halb.Typparameter.size() &&
                       std::ranges::equal(ganz.Parameter, halb.Parameter, [](const Glied* a, const Glied* b) {
                           // Types are compared by their text because the halves of a generic
                           // method have each made their own T, so those symbols differ.
                           return ToDisplay(*a->Typ) == ToDisplay(*b->Typ);
                       });
            });
        });
    }
    // A struct can be made without arguments whatever else it declares, so P(int) still gets a P()
    // beside it; a class with C(int) gets none. Static constructors are named .cctor and do not
    // count.
    bool wert = typ.Form == TypeKind::Struct;
    if (!wert && (typ.Form != TypeKind::Class || typ.Statisch))
        return;
    for (const Daten* d : glieder)
        if (d->Name == u".ctor" && (!wert || static_cast<const Glied*>(d)->Parameter.empty()))
            return;
    Glied* g = NeuesGlied(SymbolKind::Method, typ, typ.Teile[0], nullptr);
    g->Name = u".ctor";
    g->Methodenart = MethodKind::Constructor;
    g->Typ = welt_.Spezial(SpecialType::Void);
    g->Sicht = typ.Abstrakt ? Accessibility::Protected : Accessibility::Public;
    g->Gemacht = true;
    glieder.push_back(g);
}

} // namespace Tervan::CSharp
