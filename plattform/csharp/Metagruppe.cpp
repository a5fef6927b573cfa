/*
 * Builds the symbols of an assembly from the rows and signature blobs of its metadata tables, step
 * by step as they are asked for. Melde sorts the outer types into namespaces, LiesTypen and
 * LiesInnere create bare types, and LiesBasen and LiesGlieder later fill in what lies behind them.
 * Signatures go through LiesTyp, which resolves rows by TypVon and type parameters by the Umfeld
 * it is given. typen_ and verweise_ keep one symbol per row, so that the steps agree on identity.
 * What cannot be resolved becomes a Fehlend type instead of an error.
 */
#include "plattform/csharp/Metagruppe.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "plattform/csharp/Dokumentation.h"
#include "plattform/csharp/Operatoren.h"

#include <algorithm>

namespace Tervan::CSharp {

using namespace Signatur;

namespace {

constexpr int MaxTiefe = 50; // of types in signatures

// Takes the low three bits of a field's or method's flags, so the index cannot leave the eight
// entries. Flags of 0x16 (static and public) give 6, Public.
Accessibility Sichtbarkeit(uint32_t maske) {
    constexpr Accessibility sichten[] = {
        Accessibility::Private,  Accessibility::Private,   Accessibility::ProtectedAndInternal,
        Accessibility::Internal, Accessibility::Protected, Accessibility::ProtectedOrInternal,
        Accessibility::Public,   Accessibility::Public};
    return sichten[maske & 7];
}

// Types number their visibility differently from members, so the two tables must not be swapped: 3
// is Private here but Internal in Sichtbarkeit.
Accessibility Typsichtbarkeit(uint32_t maske) {
    constexpr Accessibility sichten[] = {Accessibility::Internal,
                                         Accessibility::Public,
                                         Accessibility::Public,
                                         Accessibility::Private,
                                         Accessibility::Protected,
                                         Accessibility::Internal,
                                         Accessibility::ProtectedAndInternal,
                                         Accessibility::ProtectedOrInternal};
    return sichten[maske & 7];
}

// Counts the type parameters of a type together with those of the types around it: for Outer<A,
// B>.Inner<C> it is 1 + 2 = 3. Null ends the chain with 0.
size_t AlleArgumente(const Typ* typ) { return typ ? typ->Argumente.size() + AlleArgumente(typ->Aussen) : 0; }

} // namespace

// Metadata rows count from 1, hence the extra element in each vector; index 0 stands for no row.
// aussen_ takes its size from typen_, so typen_ has to stay declared before it.
Metagruppe::Metagruppe(CSharp::Welt& welt, const Metadaten& daten, std::u16string_view name,
                       Ref<DocumentationProvider> dokumentation)
    : Baugruppe(welt, name), m_(daten), dokumentation_(std::move(dokumentation)),
      typen_(daten.Zeilen(Tabelle::TypeDef) + 1), aussen_(typen_.size()),
      verweise_(daten.Zeilen(Tabelle::TypeRef) + 1) {
    for (uint32_t i = 1; i <= m_.Zeilen(Tabelle::NestedClass); i++) {
        uint32_t innen = m_.Zahl(Tabelle::NestedClass, i, 0), um = m_.Zahl(Tabelle::NestedClass, i, 1);
        // Outer rows must be smaller than inner ones, so each chain in aussen_ falls strictly and
        // the recursion in TypDefinition ends. With 3 around 5 accepted, 5 around 3 is dropped. If
        // a row is nested twice, the first entry counts.
        if (innen < aussen_.size() && um && um < innen && !aussen_[innen]) { // so that nothing lies in itself
            aussen_[innen] = um;
            innere_.emplace_back(um, innen);
        }
    }
    // LiesInnere searches this list by halves for the outer row, so it has to be in order before
    // the first lookup.
    std::ranges::sort(innere_);
}

std::u16string_view Metagruppe::Name(Tabelle tabelle, uint32_t zeile, int spalte) const {
    // The result is only a view, so the text is put into the storage of the Welt, where it
    // outlives this call.
    return welt_.Speicher().Text(m_.Text(tabelle, zeile, spalte));
}

void Metagruppe::Melde() {
    std::unordered_map<uint32_t, size_t> bekannt;
    for (uint32_t i = 1; i < typen_.size(); i++) {
        // Nested types are reached through the type around them. Names beginning with '<' cannot
        // be written in C#, so nobody can ask for such types.
        if (aussen_[i] || m_.Utf8(Tabelle::TypeDef, i, 1).starts_with('<'))
            continue;
        // Groups by the raw column value of the namespace, not by its text. A new value gets the
        // number its entry in raeume_ is about to have; for a known one try_emplace keeps the old
        // number.
        auto [platz, neu] = bekannt.try_emplace(m_.Zahl(Tabelle::TypeDef, i, 2), raeume_.size());
        if (neu) {
            Namensraum& raum = welt_.LegeRaumAn(m_.Text(Tabelle::TypeDef, i, 2));
            // This number is the index into raeume_ that LiesTypen expects, so entries there must
            // not be moved or removed afterwards.
            raum.Offen.push_back({this, static_cast<uint32_t>(raeume_.size())});
            raeume_.emplace_back(raum.Voll, std::vector<uint32_t>());
        }
        raeume_[platz->second].second.push_back(i);
    }
}

// Types ------------------------------------------------------------------------------

void Metagruppe::LiesTypen(const Namensraum& raum, std::span<const uint32_t> nummern) {
    // NeuerTyp does not look for an existing symbol, so a number should come here once only; a
    // second reading would replace the entries in typen_ while older symbols are still in use.
    for (uint32_t nummer : nummern)
        for (uint32_t zeile : raeume_[nummer].second)
            Welt::Nimm(raum, *NeuerTyp(zeile, nullptr));
}

// Creates a type with what its own row and its type parameters tell. Base types, members and
// nested types are left to LiesBasen, LiesGlieder and LiesInnere, so creating one type does not
// pull in others.
Typ* Metagruppe::NeuerTyp(uint32_t zeile, const Typ* aussen) {
    Typ* typ = welt_.Neu<Typ>(SymbolKind::NamedType);
    typen_[zeile] = typ;
    std::u16string_view name = Name(Tabelle::TypeDef, zeile, 1);
    // Cuts the number of parameters off the metadata name: "List`1" becomes "List". Without a
    // backtick, find gives npos and the whole name stays.
    typ->Name = name.substr(0, name.find(u'`'));
    typ->Definition = typ;
    typ->In = typ->Aussen = aussen;
    typ->Gruppe = this;
    typ->Token = zeile;
    uint32_t merkmale = m_.Zahl(Tabelle::TypeDef, zeile, 0);
    typ->Sicht = Typsichtbarkeit(merkmale);
    typ->Abstrakt = merkmale & 0x80;
    typ->Versiegelt = merkmale & 0x100;
    typ->Form = TypeKind::Class;
    // Interfaces have a flag of their own; the other kinds show only in the direct base type. It
    // is compared by the strings in its row, without resolving it. TypeRef and TypeDef both keep
    // the name in column 1 and the namespace in column 2, so one reading serves both.
    if (merkmale & 0x20) {
        typ->Form = TypeKind::Interface;
    } else if (Verweiszeile basis = m_.Ziel(Tabelle::TypeDef, zeile, 3);
               basis && (basis.Tabelle == Tabelle::TypeRef || basis.Tabelle == Tabelle::TypeDef) &&
               m_.Utf8(basis.Tabelle, basis.Zeile, 2) == "System") {
        std::string_view b = m_.Utf8(basis.Tabelle, basis.Zeile, 1);
        // System.Enum itself derives from ValueType but is a class, hence the test of the type's
        // own name.
        typ->Form = b == "Enum"                                ? TypeKind::Enum
                    : b == "ValueType" && typ->Name != u"Enum" ? TypeKind::Struct
                    : b == "MulticastDelegate"                 ? TypeKind::Delegate
                                                               : TypeKind::Class;
    }
    // Metadata has no flag for static classes; they are written as abstract and sealed at once,
    // and neither word applies to them in C#.
    if (typ->Form == TypeKind::Class && typ->Abstrakt && typ->Versiegelt) {
        typ->Statisch = true;
        typ->Abstrakt = typ->Versiegelt = false;
    }
    // The outer type must already have its Argumente, since their number decides which rows are
    // skipped. For Outer<T>.Inner<U> the rows are T and U; one is skipped and only U belongs to
    // Inner.
    typ->Argumente = Typparameter({Tabelle::TypeDef, zeile}, AlleArgumente(aussen), *typ);
    return typ;
}

/// Nested types repeat the parameters of the types around them first.
std::span<const Typ* const> Metagruppe::Typparameter(Verweiszeile von, size_t ohne, const Daten& in) {
    std::vector<const Typ*> parameter;
    auto [erste, ende] = m_.Suche(Tabelle::GenericParam, 2, von);
    for (uint32_t i = erste; i < ende; i++) {
        if (m_.Zahl(Tabelle::GenericParam, i, 0) < ohne)
            continue;
        Typ* p = welt_.Neu<Typ>(SymbolKind::TypeParameter);
        uint32_t merkmale = m_.Zahl(Tabelle::GenericParam, i, 1);
        p->Name = Name(Tabelle::GenericParam, i, 3);
        p->Form = TypeKind::TypeParameter;
        p->Definition = p;
        p->In = &in;
        p->Gruppe = this;
        // Counts only the parameters that are kept, so U in Outer<T>.Inner<U> has position 0
        // although its row says 1.
        p->Stelle = static_cast<uint16_t>(parameter.size());
        // The numbers cross over: metadata has 1 for covariant and 2 for contravariant, while the
        // enum here takes 2 and 1.
        p->Richtung = static_cast<Typparametererklaerung::Varianz>(merkmale & 1 ? 2 : merkmale & 2 ? 1 : 0);
        p->GrenzeKlasse = merkmale & 4;
        p->GrenzeWert = merkmale & 8;
        // A struct constraint comes with the constructor bit set as well; C# does not allow new()
        // beside struct, so only the latter is kept.
        p->GrenzeKonstruktor = (merkmale & 16) && !p->GrenzeWert;
        // LiesBasen finds the constraints by this row of GenericParam, whereas the Token of a
        // named type is a row of TypeDef.
        p->Token = i;
        parameter.push_back(p);
    }
    return welt_.Speicher().Kopie(parameter);
}

void Metagruppe::LiesInnere(const Typ& typ) {
    std::vector<const Typ*> innere;
    // Finds the first pair with this outer row; its nested types follow directly, because innere_
    // is sorted.
    auto eintrag = std::ranges::lower_bound(innere_, typ.Token, {}, &std::pair<uint32_t, uint32_t>::first);
    for (; eintrag != innere_.end() && eintrag->first == typ.Token; ++eintrag) {
        uint32_t zeile = eintrag->second;
        // Types left out here keep a null in typen_, and TypDefinition answers for them with a
        // Fehlend type of their name.
        if (!m_.Utf8(Tabelle::TypeDef, zeile, 1).starts_with('<') &&
            Typsichtbarkeit(m_.Zahl(Tabelle::TypeDef, zeile, 0)) != Accessibility::Private)
            innere.push_back(NeuerTyp(zeile, &typ));
    }
    typ.Innere = welt_.Speicher().Kopie(innere);
}

void Metagruppe::LiesBasen(const Typ& typ) {
    std::vector<const Typ*> schnittstellen;
    // For a type parameter the bases are its constraints. Those may mention parameters of the type
    // and, if a method owns it, of that method, so both go into the Umfeld.
    if (typ.Form == TypeKind::TypeParameter) {
        Umfeld um{typ.In->Art == SymbolKind::NamedType ? static_cast<const Typ*>(typ.In)
                                                       : static_cast<const Typ*>(typ.In->In),
                  {}};
        if (typ.In->Art != SymbolKind::NamedType)
            um.Methode = static_cast<const Glied*>(typ.In)->Typparameter;
        auto [von, bis] = m_.Suche(Tabelle::GenericParamConstraint, 0, {Tabelle::GenericParam, typ.Token});
        // ValueType is dropped because the struct flag already says it, and the parameter itself
        // because it would become its own constraint.
        for (uint32_t i = von; i < bis; i++)
            if (const Typ* t = TypVon(m_.Ziel(Tabelle::GenericParamConstraint, i, 1), um);
                t->Spezial != SpecialType::ValueType && t != &typ)
                schnittstellen.push_back(t);
        // Without a class among the constraints the base is ValueType or Object; otherwise the
        // last class wins. That class also stays in Schnittstellen, which for type parameters
        // holds the remaining constraints of every kind.
        typ.Basis = welt_.Spezial(typ.GrenzeWert ? SpecialType::ValueType : SpecialType::Object);
        for (const Typ* t : schnittstellen)
            if (t->Form == TypeKind::Class)
                typ.Basis = t;
        typ.Schnittstellen = welt_.Speicher().Kopie(schnittstellen);
        return;
    }
    Umfeld um{&typ, {}};
    // Interfaces and System.Object name no base type; Basis then stays as it was.
    if (Verweiszeile basis = m_.Ziel(Tabelle::TypeDef, typ.Token, 3))
        typ.Basis = TypVon(basis, um);
    auto [von, bis] = m_.Suche(Tabelle::InterfaceImpl, 0, {Tabelle::TypeDef, typ.Token});
    for (uint32_t i = von; i < bis; i++)
        schnittstellen.push_back(TypVon(m_.Ziel(Tabelle::InterfaceImpl, i, 1), um));
    typ.Schnittstellen = welt_.Speicher().Kopie(schnittstellen);
    if (typ.Form != TypeKind::Enum)
        return;
    auto felder = m_.Liste(Tabelle::TypeDef, typ.Token, 4, Tabelle::Field);
    // The underlying type of an enum is the type of its one instance field; the constants are
    // static (0x10) and are skipped.
    for (uint32_t i = felder.Von; i < felder.Bis; i++)
        if (!(m_.Zahl(Tabelle::Field, i, 0) & 0x10)) { // the one that holds the value
            // Reading starts at 1, after the byte that marks the blob as a field signature.
            Byteleser signatur(m_.Blob(Tabelle::Field, i, 2), 1);
            const_cast<Typ&>(typ).Element = LiesTyp(signatur, um);
        }
    // An enum without an instance field is treated as one over int, so Element is set for enums in
    // either case.
    if (!typ.Element)
        const_cast<Typ&>(typ).Element = welt_.Spezial(SpecialType::Int32);
}

// Signatures ----------------------------------------------------------------------------

const Typ* Metagruppe::TypVon(Verweiszeile ziel, const Umfeld& um) {
    switch (ziel.Tabelle) {
    case Tabelle::TypeDef:
        return TypDefinition(ziel.Zeile);
    case Tabelle::TypeRef:
        return TypVerweis(ziel.Zeile);
    case Tabelle::TypeSpec: {
        // This begins again at depth 0, so MaxTiefe does not count across a TypeSpec. LiesTyp must
        // therefore not lead from one TypeSpec to another.
        Byteleser signatur(m_.Blob(Tabelle::TypeSpec, ziel.Zeile, 0));
        return LiesTyp(signatur, um);
    }
    default:
        return welt_.Fehlend(u"?");
    }
}

const Typ* Metagruppe::TypDefinition(uint32_t zeile) {
    if (zeile >= typen_.size() || !zeile)
        return welt_.Fehlend(u"?");
    // The type may not have been asked for yet. Reading the inside of its outer type, or its whole
    // namespace, creates it through NeuerTyp, which enters it in typen_. The recursion goes to
    // ever smaller rows and ends at an outermost type.
    if (!typen_[zeile]) {
        if (aussen_[zeile])
            Welt::Innere(*TypDefinition(aussen_[zeile]));
        else if (const Namensraum* raum = welt_.Raum(m_.Text(Tabelle::TypeDef, zeile, 2)).Unten)
            Welt::Typen(*raum); // a compiler's own types may have none
    }
    return typen_[zeile] ? typen_[zeile] : welt_.Fehlend(Name(Tabelle::TypeDef, zeile, 1));
}

const Typ* Metagruppe::TypVerweis(uint32_t zeile) {
    if (zeile >= verweise_.size() || !zeile)
        return welt_.Fehlend(u"?");
    if (verweise_[zeile])
        return verweise_[zeile];
    std::u16string_view name = Name(Tabelle::TypeRef, zeile, 1);
    // If rows 3 and 4 name each other as their scope, the second visit to 3 finds this placeholder
    // and returns. It also stays as the answer when the search below finds nothing, so a failed
    // search is not repeated.
    verweise_[zeile] = welt_.Fehlend(name); // in case it leads back here
    Verweiszeile in = m_.Ziel(Tabelle::TypeRef, zeile, 0);
    std::u16string voll = m_.Text(Tabelle::TypeRef, zeile, 2);
    voll += (voll.empty() ? u"" : u".") + std::u16string(name);
    const Typ* typ = nullptr;
    if (in.Tabelle == Tabelle::TypeRef && in.Zeile) {
        const Typ* aussen = TypVerweis(in.Zeile);
        // Nested types are compared by their full metadata name, so "Node" and "Node`1" stay
        // apart.
        for (const Typ* t : Welt::Innere(*aussen))
            if (ISymbol(t).MetadataName() == name)
                typ = t;
    } else {
        // "Dictionary`2" in System.Collections.Generic is split at the last dot into the namespace
        // and the name, and at the backtick into "Dictionary" and 2. A missing or unreadable
        // number counts as 0.
        size_t punkt = voll.rfind(u'.'), strich = name.rfind(u'`');
        std::u16string gruppe = in.Tabelle == Tabelle::AssemblyRef
                                    ? m_.Text(Tabelle::AssemblyRef, in.Zeile, 6)
                                    : std::u16string();
        Raumpaar raum = welt_.Raum(punkt == voll.npos ? u"" : std::u16string_view(voll).substr(0, punkt));
        size_t stellen =
            strich == name.npos ? 0 : LiesGanzzahl<uint16_t>(name.substr(strich + 1)).value_or(0);
        // The first type with the right name and number of parameters is kept, but one from the
        // assembly the reference names replaces it. If that assembly has none, the type has been
        // forwarded, and the first one found is used.
        for (const Typ* t = Welt::Erster(raum.Unten, name.substr(0, strich)); t; t = t->Naechster)
            if (t->Argumente.size() == stellen && (!typ || t->Gruppe->Name == gruppe))
                typ = t; // others have passed it on
    }
    return typ ? verweise_[zeile] = typ : verweise_[zeile];
}

/// `argumente` are those of the types around it, too.
const Typ* Metagruppe::Angewandt(const Typ& definition, std::span<const Typ* const> argumente) const {
    // Arguments are shared out from the right: the last ones belong to this type, the rest to the
    // types around it. For Outer<T>.Inner<U> with int and string, Inner takes string and Outer
    // gets int.
    size_t eigene = std::min(definition.Argumente.size(), argumente.size());
    auto innen = argumente.last(eigene);
    const Typ* aussen = definition.Aussen
                            ? Angewandt(*definition.Aussen, argumente.first(argumente.size() - eigene))
                            : nullptr;
    // With too few arguments the type stays unapplied, since a partly filled one would break the
    // match between parameters and arguments.
    if (eigene != definition.Argumente.size())
        return &definition;
    return Welt::Wende(definition, aussen, {innen.begin(), innen.end()});
}

// Reads exactly one type and leaves the reader behind it, since the next parameter or argument
// follows at once. That is why even parts nobody needs are read.
const Typ* Metagruppe::LiesTyp(Byteleser& s, const Umfeld& um, int tiefe) {
    // The blob can nest pointers or arrays at will; beyond depth 50 the rest counts as missing, so
    // the stack stays bounded.
    if (tiefe > MaxTiefe || s.IstEnde())
        return welt_.Fehlend(u"?");
    auto ziel = [&] {
        // The low two bits choose the table, the others are the row: 13 is 1 and 3, row 3 of
        // TypeRef. The fourth entry only keeps the index in range; TypVon answers it with a
        // missing type.
        uint32_t wert = s.Gepackt();
        constexpr Tabelle tabellen[] = {Tabelle::TypeDef, Tabelle::TypeRef, Tabelle::TypeSpec,
                                        Tabelle::Module};
        return Verweiszeile{tabellen[wert & 3], wert >> 2};
    };
    auto klasse = [&]() -> const Typ* { // never one with a signature of its own, which could lead back here
        const Verweiszeile z = ziel();
        return z.Tabelle == Tabelle::TypeSpec ? welt_.Fehlend(u"?") : TypVon(z, um);
    };
    uint8_t art = s.U8();
    switch (art) {
    case Zeiger:
        return Welt::Zeiger(*LiesTyp(s, um, tiefe + 1));
    case Verweis:
    case Fest:
        return LiesTyp(s, um, tiefe + 1);
    case ModReq:
    case ModOpt:
        // The modifier's row has to be consumed although it is not used, or it would be read as
        // the type itself.
        ziel();
        return LiesTyp(s, um, tiefe + 1);
    case Wertklasse:
    case Klasse:
        return klasse();
    case IntPtr:
        return welt_.Spezial(SpecialType::IntPtr);
    case UIntPtr:
        return welt_.Spezial(SpecialType::UIntPtr);
    case Object:
        return welt_.Spezial(SpecialType::Object);
    case Reihe:
        return Welt::Feld(*LiesTyp(s, um, tiefe + 1), 1);
    case Feld: {
        const Typ* element = LiesTyp(s, um, tiefe + 1);
        uint32_t rang = s.Gepackt();
        // Sizes and lower bounds follow the rank, each as a count and its values. They are skipped
        // to reach the next type; the test for the end stops a count larger than the blob.
        for (int i = 0; i < 2; i++)
            for (uint32_t n = s.Gepackt(); n && !s.IstEnde(); n--)
                s.Gepackt();
        return Welt::Feld(*element, static_cast<uint8_t>(std::clamp(rang, 1u, 32u)));
    }
    // Type parameters are numbered from the outermost type inwards. In Outer<A, B>.Inner<C>,
    // number 2 has two before it in Inner and is C; number 1 is too small for Inner and is found
    // in Outer as B.
    case Var: {
        uint32_t nummer = s.Gepackt();
        for (const Typ* t = um.In; t; t = t->Aussen)
            if (size_t davor = AlleArgumente(t->Aussen);
                nummer >= davor && nummer - davor < t->Argumente.size())
                return t->Argumente[nummer - davor];
        return welt_.Fehlend(u"?");
    }
    case MVar: {
        uint32_t nummer = s.Gepackt();
        return nummer < um.Methode.size() ? um.Methode[nummer] : welt_.Fehlend(u"?");
    }
    case Generisch: {
        // Skips the byte that tells class from value type; the definition knows this itself.
        s.U8();
        const Typ* definition = klasse();
        std::vector<const Typ*> argumente;
        for (uint32_t n = s.Gepackt(); n && !s.IstEnde(); n--)
            argumente.push_back(LiesTyp(s, um, tiefe + 1));
        // Arguments are read before this test, so the reader stands right even if the definition
        // is missing and nothing can be applied.
        return definition->IstDefinition() ? Angewandt(*definition, argumente) : definition;
    }
    case Funktion: { // a pointer to one; its own types are gone over
        if (s.U8() & 0x10)
            s.Gepackt();
        // One more than the number of parameters, because the return type comes first.
        for (uint32_t n = s.Gepackt() + 1; n && !s.IstEnde(); n--)
            LiesTyp(s, um, tiefe + 1);
        return welt_.Fehlend(u"delegate*");
    }
    default:
        return art < std::size(Grundtypen) && art ? welt_.Spezial(Grundtypen[art]) : welt_.Fehlend(u"?");
    }
}

const Typ* Metagruppe::LiesWerttyp(Byteleser& s, const Umfeld& um, bool& verweis,
                                   std::u16string_view& modifikator) {
    // Looks ahead with a copy and moves the real reader only past prefixes, so that LiesTyp still
    // finds the first byte of the type. The last modifier wins. Both results are only ever set, so
    // callers must clear them beforehand.
    for (;;) {
        Byteleser vorn = s;
        uint8_t art = vorn.U8();
        if (art == ModReq || art == ModOpt) {
            uint32_t wert = vorn.Gepackt();
            modifikator = TypVon({wert & 1 ? Tabelle::TypeRef : Tabelle::TypeDef, wert >> 2}, um)->Name;
        } else if (art == Verweis) {
            verweis = true;
        } else if (art != Waechter) {
            return LiesTyp(s, um);
        }
        s = vorn;
    }
}

// Members --------------------------------------------------------------------------------

Glied* Metagruppe::NeuesGlied(SymbolKind art, const Typ& typ, Tabelle tabelle, uint32_t zeile,
                              int namensspalte) {
    Glied* g = welt_.Neu<Glied>(art);
    g->Name = Name(tabelle, zeile, namensspalte);
    g->In = &typ;
    g->Ursprung = g;
    g->Token = zeile;
    return g;
}

// Gathers fields, methods, properties, events and nested types in this order and stores them in
// one go. Private members are left out.
void Metagruppe::LiesGlieder(const Typ& typ) {
    std::vector<const Daten*> glieder;
    Verweiszeile selbst{Tabelle::TypeDef, typ.Token};
    auto felder = m_.Liste(Tabelle::TypeDef, typ.Token, 4, Tabelle::Field);
    for (uint32_t i = felder.Von; i < felder.Bis; i++) {
        uint32_t merkmale = m_.Zahl(Tabelle::Field, i, 0);
        if (Sichtbarkeit(merkmale) == Accessibility::Private ||
            (merkmale & 0x400)) // 0x400: value__ of an enum
            continue;
        Glied* g = NeuesGlied(SymbolKind::Field, typ, Tabelle::Field, i, 1);
        Byteleser signatur(m_.Blob(Tabelle::Field, i, 2), 1);
        bool verweis = false;
        std::u16string_view modifikator;
        g->Typ = MitFragen(LiesWerttyp(signatur, {&typ, {}}, verweis, modifikator), {Tabelle::Field, i}, typ);
        g->Sicht = Sichtbarkeit(merkmale);
        g->Statisch = merkmale & 0x10;
        g->NurLesbar = merkmale & 0x20;
        // Metadata cannot hold a decimal as a literal. C# writes such a constant as a readonly
        // field with an attribute, which is looked up only after the cheaper tests.
        g->Konstant = (merkmale & 0x40) || (g->NurLesbar && g->Typ->Spezial == SpecialType::Decimal &&
                                            HatAttribut({Tabelle::Field, i}, "DecimalConstantAttribute"));
        glieder.push_back(g);
    }
    auto methoden = m_.Liste(Tabelle::TypeDef, typ.Token, 5, Tabelle::MethodDef);
    for (uint32_t i = methoden.Von; i < methoden.Bis; i++) {
        uint32_t merkmale = m_.Zahl(Tabelle::MethodDef, i, 2);
        std::string_view name = m_.Utf8(Tabelle::MethodDef, i, 3);
        // Accessors are shown through their property or event. The special-name bit 0x800 is
        // required, so an ordinary method called get_X stays a method.
        bool zugriff = (merkmale & 0x800) && (name.starts_with("get_") || name.starts_with("set_") ||
                                              name.starts_with("add_") || name.starts_with("remove_"));
        // Of a delegate only Invoke is kept; its constructor, BeginInvoke and EndInvoke are
        // dropped.
        if (Sichtbarkeit(merkmale) == Accessibility::Private || zugriff ||
            (typ.Form == TypeKind::Delegate && name != "Invoke"))
            continue;
        glieder.push_back(LiesMethode(typ, i));
    }
    if (auto karte = m_.Suche(Tabelle::PropertyMap, 0, selbst); karte.Von < karte.Bis) {
        auto alle = m_.Liste(Tabelle::PropertyMap, karte.Von, 1, Tabelle::Property);
        for (uint32_t i = alle.Von; i < alle.Bis; i++)
            LiesEigenschaft(typ, i, glieder);
    }
    if (auto karte = m_.Suche(Tabelle::EventMap, 0, selbst); karte.Von < karte.Bis) {
        auto alle = m_.Liste(Tabelle::EventMap, karte.Von, 1, Tabelle::Event);
        for (uint32_t i = alle.Von; i < alle.Bis; i++)
            LiesEreignis(typ, i, glieder);
    }
    auto innere = Welt::Innere(typ);
    glieder.insert(glieder.end(), innere.begin(), innere.end());
    // In C# a struct can always be created without arguments, but metadata has no row for that
    // unless it is written out. The constructor is therefore made up here and marked Gemacht. A
    // static constructor is called ".cctor" and does not count.
    if (typ.Form == TypeKind::Struct && std::ranges::none_of(glieder, [](const Daten* d) {
            return d->Name == u".ctor" && static_cast<const Glied*>(d)->Parameter.empty();
        })) {
        Glied* g = welt_.Neu<Glied>(SymbolKind::Method);
        g->Name = u".ctor";
        g->In = &typ;
        g->Ursprung = g;
        g->Methodenart = MethodKind::Constructor;
        g->Typ = welt_.Spezial(SpecialType::Void);
        g->Gemacht = true;
        glieder.push_back(g);
    }
    typ.Glieder = welt_.Speicher().Kopie(glieder);
}

Glied* Metagruppe::LiesMethode(const Typ& typ, uint32_t zeile) {
    Glied* g = NeuesGlied(SymbolKind::Method, typ, Tabelle::MethodDef, zeile, 3);
    uint32_t merkmale = m_.Zahl(Tabelle::MethodDef, zeile, 2);
    g->Sicht = Sichtbarkeit(merkmale);
    g->Statisch = merkmale & 0x10;
    // A virtual method with a new slot is virtual, one without overrides. Flags of 0x1E6 are
    // virtual, new and final, as when a plain method implements an interface, and yield neither.
    bool neu = merkmale & 0x100, endgueltig = merkmale & 0x20, virtuell = merkmale & 0x40;
    g->Abstrakt = merkmale & 0x400;
    g->Virtuell = virtuell && neu && !endgueltig && !g->Abstrakt;
    g->Ueberschreibt = virtuell && !neu;
    g->Versiegelt = g->Ueberschreibt && endgueltig;
    // Special names are tested from the exact to the general; what is left counts as an accessor.
    if (merkmale & 0x800)
        g->Methodenart = g->Name == u".ctor"    ? MethodKind::Constructor
                         : g->Name == u".cctor" ? MethodKind::StaticConstructor
                         : g->Name == u"op_Implicit" || g->Name == u"op_Explicit" ? MethodKind::Conversion
                         : !Operatorzeichen(g->Name).empty()                      ? MethodKind::Operator
                                                                                  : MethodKind::Accessor;
    else if (g->Name == u"Finalize" && virtuell)
        g->Methodenart = MethodKind::Finalizer;
    else if (typ.Form == TypeKind::Delegate)
        g->Methodenart = MethodKind::DelegateInvoke;
    Byteleser signatur(m_.Blob(Tabelle::MethodDef, zeile, 4));
    // Bit 0x10 marks a generic method, whose parameter count follows. It is skipped because the
    // GenericParam rows give the parameters. They must be set before the signature is read on,
    // since its types refer to them by number.
    if (signatur.U8() & 0x10) {
        signatur.Gepackt();
        g->Typparameter = Typparameter({Tabelle::MethodDef, zeile}, 0, *g);
    }
    LiesParameter(*g, signatur, signatur.Gepackt(), {&typ, g->Typparameter});
    return g;
}

void Metagruppe::LiesParameter(Glied& g, Byteleser& signatur, uint32_t anzahl, const Umfeld& um) {
    bool verweis = false;
    std::u16string_view modifikator;
    g.Typ = LiesWerttyp(signatur, um, verweis, modifikator);
    g.Verweis = verweis ? RefKind::Ref : RefKind::None;
    // An init accessor differs from set only by this modifier on its return type.
    g.Init = modifikator == u"IsExternalInit";
    auto namen = m_.Liste(Tabelle::MethodDef, g.Token, 5, Tabelle::Param);
    // Param rows are matched by their number, not their place, since a parameter may have no row.
    // Number 0 is the return value; a result of 0 means that no row was found.
    auto zeileVon = [&](uint32_t stelle) {
        for (uint32_t i = namen.Von; i < namen.Bis; i++)
            if (m_.Zahl(Tabelle::Param, i, 1) == stelle)
                return i;
        return 0u;
    };
    g.Typ = MitFragen(g.Typ, {Tabelle::Param, zeileVon(0)}, *um.In, g.Token);
    bool erweitert = g.Statisch && HatAttribut({Tabelle::MethodDef, g.Token}, "ExtensionAttribute");
    std::vector<const Glied*> parameter;
    for (uint32_t n = 1; n <= anzahl && !signatur.IstEnde(); n++) {
        uint32_t zeile = zeileVon(n), merkmale = m_.Zahl(Tabelle::Param, zeile, 0);
        Glied* p = welt_.Neu<Glied>(SymbolKind::Parameter);
        // LiesWerttyp never clears these, so without this a "ref" would carry over to the
        // following parameters.
        verweis = false;
        modifikator = {};
        p->Typ = MitFragen(LiesWerttyp(signatur, um, verweis, modifikator), {Tabelle::Param, zeile}, *um.In,
                           g.Token);
        p->Name = Name(Tabelle::Param, zeile, 2);
        p->In = &g;
        p->Ursprung = p;
        p->Token = zeile;
        bool lesend = verweis && (modifikator == u"InAttribute" ||
                                  HatAttribut({Tabelle::Param, zeile}, "IsReadOnlyAttribute"));
        // The signature knows only "by reference"; attributes and flags decide the rest. Flag 2
        // alone gives Out, while 3, marked both in and out, stays Ref.
        p->Verweis = lesend                                         ? RefKind::In
                     : verweis && (merkmale & 2) && !(merkmale & 1) ? RefKind::Out
                     : verweis                                      ? RefKind::Ref
                                                                    : RefKind::None;
        p->Vorgabe = merkmale & 0x10;
        p->Params =
            p->Typ->Form == TypeKind::Array && HatAttribut({Tabelle::Param, zeile}, "ParamArrayAttribute");
        p->This = erweitert && n == 1;
        parameter.push_back(p);
    }
    g.Parameter = welt_.Speicher().Kopie(parameter);
}

/// The method that reads or writes a property, or adds to an event.
Glied* Metagruppe::Zugreifer(Verweiszeile von, uint16_t art, const Typ& typ) {
    // The bits in art are those of MethodSemantics: 1 sets, 2 gets, 8 adds. Each call creates a
    // fresh symbol, and a private accessor counts as none.
    auto [erste, ende] = m_.Suche(Tabelle::MethodSemantics, 2, von);
    for (uint32_t i = erste; i < ende; i++)
        if (m_.Zahl(Tabelle::MethodSemantics, i, 0) & art) {
            Glied* g = LiesMethode(typ, m_.Zahl(Tabelle::MethodSemantics, i, 1));
            g->Methodenart = MethodKind::Accessor;
            return g->Sicht == Accessibility::Private ? nullptr : g;
        }
    return nullptr;
}

namespace {
/// A property or event is as its methods are.
void UebernimmVon(Glied& g, const Glied& methode) {
    // Relies on wider access having the greater value, and on the caller starting at Private. A
    // public get with a protected set makes a public property.
    g.Sicht = std::max(g.Sicht, methode.Sicht);
    g.Statisch = methode.Statisch;
    g.Abstrakt = methode.Abstrakt;
    g.Virtuell = methode.Virtuell;
    g.Ueberschreibt = methode.Ueberschreibt;
    g.Versiegelt = methode.Versiegelt;
}
} // namespace

void Metagruppe::LiesEigenschaft(const Typ& typ, uint32_t zeile, std::vector<const Daten*>& glieder) {
    Verweiszeile selbst{Tabelle::Property, zeile};
    Glied *get = Zugreifer(selbst, 2, typ), *set = Zugreifer(selbst, 1, typ);
    if (!get && !set)
        return;
    Glied* g = NeuesGlied(SymbolKind::Property, typ, Tabelle::Property, zeile, 1);
    g->Sicht = Accessibility::Private;
    // The getter comes last, so its modifiers overwrite those of the setter when both exist.
    for (const Glied* methode : {set, get})
        if (methode)
            UebernimmVon(*g, *methode);
    g->Get = get;
    g->Set = set;
    g->Init = set && set->Init;
    if (get) {
        g->Typ = get->Typ;
        g->Verweis = get->Verweis;
        g->Parameter = get->Parameter;
    } else if (!set->Parameter.empty()) {
        // The last parameter of a setter is the value, those before it are the index: a setter
        // taking int and string makes a string property indexed by int.
        g->Typ = set->Parameter.back()->Typ;
        g->Parameter = set->Parameter.first(set->Parameter.size() - 1);
    } else {
        g->Typ = welt_.Fehlend(u"?");
    }
    g->Indexer = !g->Parameter.empty();
    // Indexers carry an ordinary name in metadata, usually "Item"; C# code knows them only as
    // this.
    if (g->Indexer)
        g->Name = u"this[]";
    glieder.push_back(g);
}

void Metagruppe::LiesEreignis(const Typ& typ, uint32_t zeile, std::vector<const Daten*>& glieder) {
    // Only the adding method is consulted, so an event without a visible one is left out.
    Glied* add = Zugreifer({Tabelle::Event, zeile}, 8, typ);
    if (!add)
        return;
    Glied* g = NeuesGlied(SymbolKind::Event, typ, Tabelle::Event, zeile, 1);
    g->Sicht = Accessibility::Private;
    UebernimmVon(*g, *add);
    g->Typ = TypVon(m_.Ziel(Tabelle::Event, zeile, 2), {&typ, {}});
    glieder.push_back(g);
}

} // namespace Tervan::CSharp
