/*
 * Follows a chain such as "a.b(c).d" from left to right and notes with Merke what its names mean.
 * A Stand carries what is known so far: the type of a value, a type itself, a namespace, or the
 * result that a call would give. The first name is looked up by scope, each later one in what
 * stands before it, and Nach goes on until no further link follows. When something is unknown the
 * Stand is empty, but reading continues, so the rest of the chain is still consumed.
 */
#include "plattform/csharp/Codeleser.h"

namespace Tervan::CSharp {

/// "a.b<C>(d)[e].f"
const Typ* Codeleser::Kette() {
    Token t = t_;
    if (t.Art == Tokenart::Name && Danach(t) == Token::Pfeil) {
        size_t davor = lokale_.size();
        // The parameter has no written type, hence null; davor tells Lambda where its parameters
        // begin in lokale_.
        lokale_.push_back({Name(t), nullptr});
        Weiter();
        Lambda(davor);
        return nullptr;
    }
    if (t.Art == Tokenart::Wort) // int.Parse
        return Nach({.Typ = gruppe_.Binde(LiesTyp(), ort_), .IstKlasse = true});
    if (Name(t) == u"global" && Danach(t) == Token::Doppelpunkte) {
        Weiter();
        Weiter();
        return Nach(Weiterer({.Raum = gruppe_.Welt().Wurzel()}));
    }
    return Nach(Erster());
}

/// What the name means that begins a chain: the nearest local, member, type or namespace.
Codeleser::Stand Codeleser::Erster() {
    const Token t = t_;
    const std::u16string_view name = Name(t);
    Weiter();
    // Searched from the back, so that an inner local is found before an outer one of the same
    // name.
    auto lokal = std::ranges::find(lokale_.rbegin(), lokale_.rend(), name, &Lokal::Name);
    if (lokal != lokale_.rend()) {
        Merke(t, nullptr);
        return {.Typ = lokal->Typ};
    }
    for (const Typ* typ = ort_.In; typ; typ = typ->Aussen)
        if (const Daten* d = SucheGlied(typ, name)) {
            // A member may be called like its type; before a "." either may be meant.
            const Typ* gleichnamig =
                t_ == u'.' && Bindbar(t) ? gruppe_.SucheNamen(name, 0, ort_).Typ : nullptr;
            Merke(t, gleichnamig ? gleichnamig : d);
            return gleichnamig ? Stand{.Typ = gleichnamig, .IstKlasse = true} : NachGlied(d);
        }
    for (const Typ* typ : gruppe_.StatischeTypen(ort_))
        if (const Daten* d = SucheGlied(typ, name)) {
            Merke(t, d);
            return NachGlied(d);
        }
    // Read before the search because their number helps to pick the type: "List<int>" asks for a
    // List with one type parameter.
    std::vector<const Typ*> argumente = Argumente();
    Bedeutung b = gruppe_.SucheNamen(name, argumente.size(), ort_);
    if (b.Typ && !argumente.empty())
        b.Typ = Welt::Wende(*b.Typ->Definition, b.Typ->Aussen, argumente);
    Merke(t, b.Typ);
    return {.Typ = b.Typ, .IstKlasse = b.Typ != nullptr, .Raum = b.Raum};
}

/// "Farbe.Rot" where a property Farbe has the type Farbe: whether the type has what stands behind the
/// ".".
bool Codeleser::Bindbar(const Token& t) {
    const Typ* typ = gruppe_.SucheNamen(Name(t), 0, ort_).Typ;
    // t is the first name, so two steps lead over the "." to the second. If that is an instance
    // member, the answer is false and Erster takes the property instead of the type.
    const Daten* d = typ ? SucheGlied(typ, Name(Danach(Danach(t)))) : nullptr;
    return d && (d->Statisch || d->Art == SymbolKind::NamedType);
}

std::vector<const Typ*> Codeleser::Argumente() {
    std::vector<const Typ*> argumente;
    // A "<" may also be a comparison, as in "a < b"; then the list stays empty.
    if (!(t_ == u'<') || !Typargumentende())
        return argumente;
    Typausdruck typ;
    Typargumente(typ);
    for (const Typausdruck* a : typ.Argumente) {
        Typnamen(a);
        argumente.push_back(a ? gruppe_.Binde(a, ort_) : gruppe_.Welt().Fehlend(u"?"));
    }
    return argumente;
}

/// What the name behind a "." means.
Codeleser::Stand Codeleser::Weiterer(const Stand& von) {
    const Token t = t_;
    std::u16string_view name = t.Art == Tokenart::Name ? Name(t) : u"";
    if (von.Raum) {
        Weiter();
        std::vector<const Typ*> argumente = Argumente();
        const Typ* typ = gruppe_.Welt().Suche(von.Raum, name, argumente.size(), &gruppe_);
        if (typ && !argumente.empty())
            typ = Welt::Wende(*typ, nullptr, argumente);
        Merke(t, typ);
        // A type wins over a namespace of the same name: Kind is asked only when no type was
        // found.
        return {.Typ = typ,
                .IstKlasse = typ != nullptr,
                .Raum = typ ? Raumpaar() : gruppe_.Welt().Kind(von.Raum, name)};
    }
    // For a value of type int? the name is sought in int first, and only then in Nullable<int>,
    // where Value is found.
    const Typ* in = von.Typ && von.Typ->Spezial == SpecialType::NullableT && !von.IstKlasse
                        ? von.Typ->Argumente[0]
                        : von.Typ;
    const Daten* d = in ? SucheGlied(in, name) : nullptr;
    if (!d && in) // behind "?." stands what Nullable<T> holds, else it is its own member
        d = SucheGlied(von.Typ, name);
    Merke(t, d, true);
    Weiter();
    // The type arguments of a method are read to get past them to the "("; what the member gives
    // does not depend on them.
    Argumente();
    return d ? NachGlied(d) : Stand();
}

const Typ* Codeleser::Nach(Stand stand) {
    for (;;) {
        // Operators arrive as single characters, so "->", "++" and "!=" are told by two tokens
        // that touch. Thus "a!" continues the chain, while "a != b" ends it.
        Token danach = Danach(t_);
        if (t_ == u'.' || (t_ == u'?' && danach == u'.')) {
            if (t_ == u'?')
                Weiter();
            Weiter();
            stand = Weiterer(stand);
        } else if (t_ == u'-' && danach == u'>' && danach.Start == t_.End) {
            Weiter();
            Weiter();
            stand = Weiterer(
                {.Typ = stand.Typ && stand.Typ->Form == TypeKind::Pointer ? stand.Typ->Element : nullptr});
        } else if (t_ == u'(') {
            // A method brings its Ergebnis along from NachGlied; a value of a delegate type has
            // none yet and takes that of its Invoke.
            if (!stand.Ergebnis && stand.Typ && stand.Typ->Form == TypeKind::Delegate)
                if (auto invoke = Welt::Glieder(*stand.Typ, u"Invoke"); !invoke.empty())
                    stand.Ergebnis = static_cast<const CSharp::Glied*>(invoke[0])->Typ;
            Klammerliste(u')');
            stand = {.Typ = stand.Ergebnis};
        } else if (t_ == u'[' || (t_ == u'?' && danach == u'[')) {
            if (t_ == u'?')
                Weiter();
            Klammerliste(u']');
            stand = {.Typ = Elementtyp(stand.Typ)};
        } else if (t_ == u'!' && !(danach == u'=' && danach.Start == t_.End)) {
            Weiter();
        } else if ((t_ == u'+' || t_ == u'-') && danach == t_.Satz && danach.Start == t_.End) {
            Weiter();
            Weiter();
        } else {
            // A type name is no value, so a chain that ends on one gives null, just like an
            // unknown one.
            return stand.IstKlasse ? nullptr : stand.Typ;
        }
    }
}

const Daten* Codeleser::SucheGlied(const Typ* typ, std::u16string_view name) {
    // Members that can't be accessed from ort_.In are passed over, so the search goes on to the
    // base types instead of stopping at a hidden one.
    auto in = [&](const Typ& t) -> const Daten* {
        for (const Daten* d : Welt::Glieder(t, name))
            if (t.Definition == ort_.In || IstZugreifbar(*d, ort_.In, &gruppe_))
                return d;
        return nullptr;
    };
    for (const Typ* t = typ; t; t = Welt::Basis(*t))
        if (const Daten* d = in(*t))
            return d;
    if (typ && typ->Form == TypeKind::Interface)
        for (const Typ* s : Welt::AlleSchnittstellen(*typ))
            if (const Daten* d = in(*s))
                return d;
    return nullptr;
}

Codeleser::Stand Codeleser::NachGlied(const Daten* d) {
    if (d->Art == SymbolKind::NamedType)
        return {.Typ = static_cast<const Typ*>(d), .IstKlasse = true};
    const auto& g = static_cast<const CSharp::Glied&>(*d);
    if (g.Art != SymbolKind::Method)
        return {.Typ = g.Typ};
    // Of several methods, only what all of them give is known.
    for (const Daten* andere : Welt::Glieder(*static_cast<const Typ*>(g.In), g.Name))
        if (andere->Art != SymbolKind::Method ||
            !Gleich(static_cast<const CSharp::Glied*>(andere)->Typ, g.Typ))
            return {};
    // Kept as Ergebnis, not Typ, because "M" alone has no type, only "M()" has. For "int M(int)"
    // beside "string M(string)" the loop has already returned an empty Stand.
    return {.Ergebnis = g.Typ};
}

/// Of an array, by its indexer, or what "foreach" gives.
const Typ* Codeleser::Elementtyp(const Typ* typ) {
    if (!typ)
        return nullptr;
    if (typ->Form == TypeKind::Array)
        return typ->Element;
    if (const Daten* indexer = SucheGlied(typ, u"this[]"))
        return static_cast<const CSharp::Glied*>(indexer)->Typ;
    std::vector<const Typ*> alle = Welt::AlleSchnittstellen(*typ);
    // The type itself is added, so that a value declared as IEnumerable<T> is matched as well.
    alle.push_back(typ);
    for (const Typ* s : alle)
        if (s->Name == u"IEnumerable" && s->Argumente.size() == 1)
            return s->Argumente[0];
    return nullptr;
}

} // namespace Tervan::CSharp
