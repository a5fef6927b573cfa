/*
 * Turns type names written in C# source into types or namespaces, as seen from the place where
 * they stand. A Bindungsort, taken from a member, a type or a text offset, holds what surrounds
 * the name. Binde takes whole type expressions apart and hands names to Deute, which sends simple
 * ones through SucheNamen and interprets the left side of qualified ones first; Wende then puts in
 * the type arguments. The search runs from the inside out, and the usings of a namespace
 * declaration are gathered on first need and kept in usings_.
 */
#include "plattform/csharp/Quellgruppe.h"

#include <algorithm>

namespace Tervan::CSharp {

namespace {

// Keywords outside the list, void among them, come out as Void.
SpecialType SpezialVon(Schluesselwort wort) {
    switch (wort) {
    case Schluesselwort::Object:
        return SpecialType::Object;
    case Schluesselwort::String:
        return SpecialType::String;
    case Schluesselwort::Bool:
        return SpecialType::Boolean;
    case Schluesselwort::Char:
        return SpecialType::Char;
    case Schluesselwort::Sbyte:
        return SpecialType::SByte;
    case Schluesselwort::Byte:
        return SpecialType::Byte;
    case Schluesselwort::Short:
        return SpecialType::Int16;
    case Schluesselwort::Ushort:
        return SpecialType::UInt16;
    case Schluesselwort::Int:
        return SpecialType::Int32;
    case Schluesselwort::Uint:
        return SpecialType::UInt32;
    case Schluesselwort::Long:
        return SpecialType::Int64;
    case Schluesselwort::Ulong:
        return SpecialType::UInt64;
    case Schluesselwort::Float:
        return SpecialType::Single;
    case Schluesselwort::Double:
        return SpecialType::Double;
    case Schluesselwort::Decimal:
        return SpecialType::Decimal;
    default:
        return SpecialType::Void;
    }
}

// Cuts off the last part: "A.B.C" gives "A.B", while a name without a dot gives an empty one.
std::u16string_view Vorsilben(std::u16string_view voll) {
    size_t punkt = voll.rfind(u'.');
    return punkt == voll.npos ? std::u16string_view() : voll.substr(0, punkt);
}

} // namespace

// Climbs through In to the type around a member and picks up the type parameters of a method on
// the way, so that a parameter of a generic method still sees them. A type is its own place.
Bindungsort Quellgruppe::OrtVon(const Daten& glied) {
    const Daten* d = &glied;
    std::span<const Typ* const> methode;
    while (d->Art != SymbolKind::NamedType) {
        if (d->Art == SymbolKind::Method)
            methode = static_cast<const Glied*>(d)->Typparameter;
        d = d->In;
    }
    // In must be a definition, because SucheInneren compares it with Definition to tell whether it
    // looks from within.
    const auto* typ = static_cast<const Typ*>(d)->Definition;
    const SyntaxTree* baum = glied.Art == SymbolKind::NamedType || glied.Art == SymbolKind::TypeParameter
                                 ? typ->Teile[0].Baum
                                 : static_cast<const Glied&>(glied).Baum;
    // The parts of a type may lie in files with different usings, so the part in the member's own
    // file decides the namespace. The first part stands in when none matches.
    for (const Typteil& teil : typ->Teile)
        if (teil.Baum == baum)
            return {teil.Baum, teil.Syntax->Raum, typ, methode};
    return {typ->Teile[0].Baum, typ->Teile[0].Syntax->Raum, typ, methode};
}

// The lookups in Welt are made for their effect on typen_, not for their result. Outer types come
// first by recursion, since nested ones are read through them. The answer is null if the
// declaration still isn't in typen_ afterwards.
const Typ* Quellgruppe::TypVon(const Typerklaerung& syntax) const {
    if (!syntax.Aussen)
        Welt::Erster(welt_.Raum(syntax.Raum->Voll).Oben, syntax.Name); // reads them
    else if (const Typ* aussen = TypVon(*syntax.Aussen))
        Welt::Innere(*aussen);
    const auto typ = typen_.find(&syntax);
    return typ == typen_.end() ? nullptr : typ->second;
}

// Knows namespaces and types but not methods, so Methodenparameter stays empty.
Bindungsort Quellgruppe::OrtBei(const SyntaxTree& baum, int32_t stelle) const {
    const Quelldatei& datei = baum.Datei();
    Bindungsort ort{.Baum = &baum, .Raum = datei.Raeume[0]};
    // Both stand in the order of the text, so the last one around a place is the innermost.
    for (const Namensraumerklaerung* raum : datei.Raeume)
        if (raum->Ganz.Start <= stelle && stelle <= raum->Ganz.End)
            ort.Raum = raum;
    const Typerklaerung* innen = nullptr;
    // The end of a type already counts as outside, while that of a namespace above still counts as
    // inside.
    for (const Typerklaerung* typ : datei.Typen)
        if (typ->Ganz.Start <= stelle && stelle < typ->Ganz.End)
            innen = typ;
    if (innen) {
        ort.Raum = innen->Raum;
        ort.In = TypVon(*innen);
    }
    return ort;
}

// Goes down to the innermost expression and builds on the way back: for int[]? it binds int, then
// the array, then the question mark. The expression must not be null.
const Typ* Quellgruppe::Binde(const Typausdruck* a, const Bindungsort& ort) {
    switch (a->Art) {
    case Typausdruck::Form::Wort:
        return welt_.Spezial(SpezialVon(a->Wort));
    case Typausdruck::Form::Feld:
        return Welt::Feld(*Binde(a->Links, ort), a->Rang);
    case Typausdruck::Form::Zeiger:
        return Welt::Zeiger(*Binde(a->Links, ort));
    case Typausdruck::Form::Verweis:
        return Binde(a->Links, ort);
    // The question mark has two meanings: int? becomes a type of its own around int, while string?
    // stays string with a mark on it.
    case Typausdruck::Form::Nullbar: {
        const Typ* typ = Binde(a->Links, ort);
        return IstWerttyp(*typ) ? welt_.Nullbar(*typ) : Welt::MitFrage(*typ, true);
    }
    case Typausdruck::Form::Tupel: {
        std::vector<const Typ*> teile;
        for (const Typausdruck* teil : a->Argumente)
            teile.push_back(Binde(teil, ort));
        return welt_.Tupel(teile);
    }
    case Typausdruck::Form::Name:
        if (const Typ* typ = Deute(*a, ort).Typ)
            return typ;
        // These words are ordinary identifiers in C#, so a declared type of that name has been
        // looked for first. With a qualifier or type arguments they have no special meaning.
        if (!a->Links && a->Argumente.empty()) {
            if (a->Name == u"dynamic")
                return welt_.Dynamisch();
            if (a->Name == u"nint" || a->Name == u"nuint")
                return welt_.Spezial(a->Name == u"nint" ? SpecialType::IntPtr : SpecialType::UIntPtr);
        }
        return welt_.Fehlend(a->Name);
    default:
        return welt_.Fehlend(u"?");
    }
}

Bedeutung Quellgruppe::Deute(const Typausdruck& a, const Bindungsort& ort) {
    // Binde comes back here for names alone, so the two can't pass the same expression back and
    // forth forever.
    if (a.Art != Typausdruck::Form::Name)
        return {Binde(&a, ort), {}};
    size_t stellen = a.Argumente.size();
    if (!a.Links)
        return Wende(SucheNamen(a.Name, stellen, ort), a, ort);
    Bedeutung links;
    if (a.Links->Alias && a.Links->Name == u"global")
        links.Raum = welt_.Wurzel();
    else
        links = Deute(*a.Links, ort);
    if (links.Typ)
        return Wende({SucheInneren(*links.Typ, a.Name, stellen, ort), {}}, a, ort);
    if (const Typ* typ = welt_.Suche(links.Raum, a.Name, stellen, this))
        return Wende({typ, {}}, a, ort);
    // A namespace takes no type arguments, so a name written with some can't mean one.
    return {nullptr, stellen ? Raumpaar() : welt_.Kind(links.Raum, a.Name)};
}

Bedeutung Quellgruppe::Wende(Bedeutung was, const Typausdruck& a, const Bindungsort& ort) {
    if (!was.Typ || a.Argumente.empty() || !a.Argumente[0]) // of List<> the definition
        return was;
    std::vector<const Typ*> argumente;
    // The arguments are bound where the name is written, not where the generic type is declared. A
    // gap after the first one becomes a missing type.
    for (const Typausdruck* argument : a.Argumente)
        argumente.push_back(argument ? Binde(argument, ort) : welt_.Fehlend(u"?"));
    return {Welt::Wende(*was.Typ->Definition, was.Typ->Aussen, argumente), {}};
}

// The order makes inner names hide outer ones: type parameters of the method, then from the
// innermost type outwards its type parameters and nested types, then the namespace declarations.
Bedeutung Quellgruppe::SucheNamen(std::u16string_view name, size_t stellen, const Bindungsort& ort) {
    // A type parameter takes no arguments itself, so one of the same name is passed over when
    // stellen is above 0.
    auto parameter = [&](std::span<const Typ* const> alle) {
        auto p = std::ranges::find(alle, name, &Typ::Name);
        return p == alle.end() || stellen ? nullptr : *p;
    };
    if (const Typ* p = parameter(ort.Methodenparameter))
        return {p, {}};
    for (const Typ* typ = ort.In; typ; typ = typ->Aussen) {
        if (const Typ* p = parameter(typ->Argumente))
            return {p, {}};
        // While the bases of ort.In are being bound, its nested types are skipped, because the
        // search for them goes through Welt::Basis, which is just being worked out. Its type
        // parameters and the outer types stay visible.
        if (typ != ort.In || !ort.OhneBasen)
            if (const Typ* innen = SucheInneren(*typ, name, stellen, ort))
                return {innen, {}};
    }
    for (const Namensraumerklaerung* raum = ort.Raum; raum; raum = raum->Aussen)
        if (Bedeutung b = SucheImRaum(*raum, name, stellen, ort))
            return b;
    return {};
}

// Walks from the type towards its bases and takes the first match. A nested type with another
// number of parameters, or one that ort.In may not use, doesn't end the search, so a usable one
// further up is still found.
const Typ* Quellgruppe::SucheInneren(const Typ& typ, std::u16string_view name, size_t stellen,
                                     const Bindungsort& ort) {
    auto in = [&](const Typ& t) -> const Typ* {
        for (const Typ* innen : Welt::Innere(t, name))
            if (innen->Argumente.size() == stellen &&
                (t.Definition == ort.In || IstZugreifbar(*innen, ort.In, this)))
                return innen;
        return nullptr;
    };
    for (const Typ* t = &typ; t; t = Welt::Basis(*t))
        if (const Typ* innen = in(*t))
            return innen;
    // An interface can extend several others, which the single chain of Basis doesn't cover. For a
    // class, the interfaces it implements are not searched.
    if (typ.Form == TypeKind::Interface)
        for (const Typ* s : Welt::AlleSchnittstellen(typ))
            if (const Typ* innen = in(*s))
                return innen;
    return nullptr;
}

// Namespace A.B.C declared inside A searches A.B.C and then A.B. A itself is left to the outer
// declaration, whose usings have to be asked in their turn. At either step types come before
// namespaces.
Bedeutung Quellgruppe::SucheImRaum(const Namensraumerklaerung& raum, std::u16string_view name, size_t stellen,
                                   const Bindungsort& ort) {
    size_t grenze = raum.Aussen ? raum.Aussen->Voll.size() : 0;
    for (std::u16string_view voll = raum.Voll;; voll = Vorsilben(voll)) {
        Raumpaar hier = welt_.Raum(voll);
        if (const Typ* typ = welt_.Suche(hier, name, stellen, this))
            return {typ, {}};
        if (Raumpaar kind = stellen ? Raumpaar() : welt_.Kind(hier, name))
            return {nullptr, kind};
        // Usings belong to the declaration as a whole, so they are asked once, after its full name
        // and before the shorter ones. A name inside one of these usings skips them, but still
        // sees those of outer declarations.
        if (voll.size() == raum.Voll.size() && !(ort.OhneUsings && ort.Raum == &raum)) {
            Usings& usings = UsingsVon(ort.Baum, raum);
            if (auto alias = usings.aliase.find(name); alias != usings.aliase.end() && !stellen) {
                Alias& a = alias->second;
                // An alias is interpreted on first use, at the place of its own using, and then
                // kept. One that isn't found stays empty and is tried again next time.
                return a.Ziel ? a.Ziel : a.Ziel = Deute(*a.Syntax->Ziel, a.Ort);
            }
            for (Raumpaar r : usings.raeume)
                if (const Typ* typ = welt_.Suche(r, name, stellen, this))
                    return {typ, {}};
            for (const Typ* typ : usings.statische)
                if (const Typ* innen = SucheInneren(*typ, name, stellen, ort))
                    return {innen, {}};
        }
        // With A.B.C inside A, grenze is 1: after A.B.C the prefix A.B has 3 characters and the
        // loop goes on, after A.B the prefix A has 1 and it stops.
        if (voll.size() <= grenze || (raum.Aussen && Vorsilben(voll).size() <= grenze))
            break;
    }
    // Several files may each have such a type under the same name, hence the walk along Naechster
    // until one comes from this file.
    if (!raum.Aussen && !stellen) // a type of "file"
        for (const Typ* typ = Welt::Erster(welt_.Raum(ort.Raum ? ort.Raum->Voll : u"").Oben, name); typ;
             typ = typ->Naechster)
            if (typ->NurDatei && typ->Teile[0].Baum == ort.Baum)
                return {typ, {}};
    return {};
}

// The entry exists before it is filled, so a lookup that comes back for the same raum meanwhile
// gets what is gathered so far instead of starting over. The reference stays valid while usings_
// grows, since an unordered_map doesn't move its elements.
Quellgruppe::Usings& Quellgruppe::UsingsVon(const SyntaxTree* baum, const Namensraumerklaerung& raum) {
    auto [platz, neu] = usings_.try_emplace(&raum);
    Usings& usings = platz->second;
    if (!neu)
        return usings;
    for (const Usingerklaerung& u : raum.Usings)
        NimmUsing(usings, u, {.Baum = baum, .Raum = &raum, .OhneUsings = true});
    // Global usings count in the other files too, so the outermost declaration takes them in,
    // bound at the place where they are written.
    if (!raum.Aussen)
        for (const auto& [u, anderer] : globale_)
            if (anderer != baum)
                NimmUsing(usings, *u,
                          {.Baum = anderer, .Raum = anderer->Datei().Raeume[0], .OhneUsings = true});
    return usings;
}

// An alias is just noted down, other targets are bound at once. The first alias of a name stays,
// so one of the file itself wins over a global one, which UsingsVon adds later. A type without
// "static" adds nothing.
void Quellgruppe::NimmUsing(Usings& usings, const Usingerklaerung& syntax, const Bindungsort& ort) {
    if (!syntax.Alias.empty()) {
        usings.aliase.try_emplace(syntax.Alias, Alias{&syntax, ort, {}});
        return;
    }
    Bedeutung ziel = Deute(*syntax.Ziel, ort);
    if (ziel.Typ && syntax.Statisch)
        usings.statische.push_back(ziel.Typ);
    else if (ziel.Raum)
        usings.raeume.push_back(ziel.Raum);
}

// The tree in ort must be the one that holds ort.Raum, since UsingsVon uses it to bind the usings
// and to tell its own global ones from the others.
std::vector<const Typ*> Quellgruppe::StatischeTypen(const Bindungsort& ort) {
    std::vector<const Typ*> typen;
    for (const Namensraumerklaerung* raum = ort.Raum; raum; raum = raum->Aussen) {
        const Usings& usings = UsingsVon(ort.Baum, *raum);
        typen.insert(typen.end(), usings.statische.begin(), usings.statische.end());
    }
    return typen;
}

} // namespace Tervan::CSharp
