/*
 * Holds the namespaces, assemblies and types that names are looked up in, and reads the parts of a
 * type when they are first asked for. A lower world is built from references; an upper one holds
 * source and rests on it through unten_, so a Raumpaar carries a namespace of each. Lookups lead
 * to definitions, from which Wende, Feld, Zeiger and MitFrage make further types. Merke keeps
 * equal ones single within a world, which lets other code compare pointers. Innere, LiesBasen and
 * Glieder get their content from the assembly for definitions, and through Wende or Ersetze for
 * constructed types.
 */
#include "plattform/csharp/Welt.h"

#include "basis/zahlen/Zahl.h"
#include "plattform/csharp/Quellgruppe.h"

#include <algorithm>

namespace Tervan::CSharp {

namespace {

// The position is the value of SpecialType: Nimm turns an index into the enum and Spezial goes the
// other way. An entry added or moved here has to be added or moved there too.
constexpr std::u16string_view Spezialnamen[] = {u"",
                                                u"Object",
                                                u"Void",
                                                u"Boolean",
                                                u"Char",
                                                u"SByte",
                                                u"Byte",
                                                u"Int16",
                                                u"UInt16",
                                                u"Int32",
                                                u"UInt32",
                                                u"Int64",
                                                u"UInt64",
                                                u"Decimal",
                                                u"Single",
                                                u"Double",
                                                u"String",
                                                u"IntPtr",
                                                u"UIntPtr",
                                                u"ValueType",
                                                u"Enum",
                                                u"Delegate",
                                                u"MulticastDelegate",
                                                u"Array",
                                                u"Nullable"};

constexpr int MaxTiefe = 300;  // of types that must be read to read others
constexpr int MaxBasen = 1000; // of one type
constexpr size_t MaxSchnittstellen = 2000;
// Merke, for instance, charges 32 + 8 for each argument, so a type with two arguments counts 48.
constexpr size_t JeSuche = 32, JeSchritt = 8; // bytes of Aufwand

size_t Misch(size_t hash, const void* p) {
    return (hash ^ reinterpret_cast<size_t>(p)) * 0x9E37'79B9'7F4A'7C15 + (hash >> 31);
}

struct Metaname {
    std::u16string_view Name;
    size_t Stellen;
};
/// Splits "List`1".
Metaname Stelligkeit(std::u16string_view name) {
    size_t strich = name.rfind(u'`');
    if (strich == name.npos)
        return {name, 0};
    // "List`1" gives "List" and 1. A count that cannot be read as a uint16_t becomes 0.
    return {name.substr(0, strich), LiesGanzzahl<uint16_t>(name.substr(strich + 1)).value_or(0)};
}

} // namespace

bool IstWerttyp(const Typ& typ) {
    if (typ.Form == TypeKind::TypeParameter)
        return typ.GrenzeWert;
    return typ.Form == TypeKind::Struct || typ.Form == TypeKind::Enum;
}

// A ValueTuple with no or one argument is left out, as the language has no tuple syntax for it.
bool IstTupel(const Typ& typ) {
    return typ.Name == u"ValueTuple" && typ.Argumente.size() > 1 && typ.Raum && typ.Raum->Voll == u"System";
}
bool IstVerweistyp(const Typ& typ) {
    switch (typ.Form) {
    case TypeKind::Class:
    case TypeKind::Interface:
    case TypeKind::Delegate:
    case TypeKind::Array:
        return true;
    case TypeKind::TypeParameter:
        // "where T : Stream" makes T a reference type, "where T : IDisposable" does not, since
        // structs can implement interfaces too. A parameter bounded by another parameter is
        // decided by that one.
        return typ.GrenzeKlasse || std::ranges::any_of(Welt::Schnittstellen(typ), [](const Typ* t) {
                   return t->Form != TypeKind::Interface && IstVerweistyp(*t);
               });
    default:
        return false;
    }
}

Baugruppe::Baugruppe(CSharp::Welt& welt, std::u16string_view name) : welt_(welt) {
    Halter = &welt;
    Kern = this;
    Art = SymbolKind::Assembly;
    // The text is copied into the world's memory, so the caller's string may go away afterwards.
    Name = welt.Speicher().Text(name);
}

Welt::Welt(std::vector<Ref<MetadataReference>> verweise) : verweise_(std::move(verweise)) {
    // Laid even when there are no references, so that Wurzel finds a root in each world.
    LegeRaumAn(u"");
    for (const auto& verweis : verweise_) {
        gruppen_.push_back(verweis->Baue(*this));
        gruppen_.back()->Melde();
    }
}

Welt::Welt(Ref<Welt> unten, std::u16string name, std::vector<Ref<SyntaxTree>> baeume)
    : unten_(std::move(unten)), baeume_(std::move(baeume)) {
    LegeRaumAn(u"");
    // These are bare pointers. The trees stay alive because baeume_ holds them as long as this
    // world exists, just as unten_ holds the lower world whose types are pointed to from here.
    std::vector<const SyntaxTree*> quellen(baeume_.size());
    std::ranges::transform(baeume_, quellen.begin(), [](const auto& baum) { return baum.get(); });
    gruppen_.push_back(std::make_unique<Quellgruppe>(*this, name, std::move(quellen), nullptr));
    gruppen_.back()->Melde();
}

Welt::~Welt() = default;

// Namespaces --------------------------------------------------------------------

Namensraum& Welt::LegeRaumAn(std::u16string_view voll) {
    const auto bekannt = nachNamen_.find(voll);
    // NeuerRaum keeps the view it is given, so the text must first move into vorrat_. That happens
    // only for a new name; a known one costs no memory.
    return bekannt != nachNamen_.end() ? *bekannt->second : NeuerRaum(vorrat_.Text(voll));
}

/// The names of the outer ones are parts of the same text.
Namensraum& Welt::NeuerRaum(std::u16string_view voll) {
    if (const auto bekannt = nachNamen_.find(voll); bekannt != nachNamen_.end())
        return *bekannt->second;
    // This reference is used again after the recursive call below, which adds further elements.
    // raeume_ must therefore be a container that does not move its elements when it grows.
    Namensraum& raum = raeume_.emplace_back();
    raum.Voll = voll;
    size_t punkt = raum.Voll.rfind(u'.');
    raum.Name = punkt == raum.Voll.npos ? raum.Voll : raum.Voll.substr(punkt + 1);
    nachNamen_.emplace(raum.Voll, &raum);
    if (!voll.empty()) {
        // For "A.B.C" the name is "C" and the call goes on with "A.B", then "A", then the empty
        // root, which ends the recursion. Outer namespaces that already exist are found and merely
        // gain a child.
        Namensraum& in = NeuerRaum(punkt == raum.Voll.npos ? u"" : raum.Voll.substr(0, punkt));
        raum.In = &in;
        in.Kinder.emplace(raum.Name, &raum);
        in.Kinderreihe.push_back(&raum);
    }
    return raum;
}

Raumpaar Welt::Raum(std::u16string_view voll) const {
    auto suche = [&](const Welt& welt) {
        auto raum = welt.nachNamen_.find(voll);
        return raum == welt.nachNamen_.end() ? nullptr : raum->second;
    };
    // A world without unten_ is itself the lower one, so its namespace belongs in the second place
    // and the first stays null.
    return unten_ ? Raumpaar{suche(*this), suche(*unten_)} : Raumpaar{nullptr, suche(*this)};
}

Raumpaar Welt::Wurzel() const { return Raum(u""); }

Raumpaar Welt::Kind(Raumpaar raum, std::u16string_view name) const {
    auto suche = [&](const Namensraum* in) -> const Namensraum* {
        if (!in)
            return nullptr;
        auto kind = in->Kinder.find(name);
        return kind == in->Kinder.end() ? nullptr : kind->second;
    };
    // Either half may be null and is followed on its own; a child may exist in both worlds, in one
    // or in neither.
    return {suche(raum.Oben), suche(raum.Unten)};
}

const Raumsicht* Welt::Sicht(Raumpaar raum, const Baugruppe* nur) const {
    // A namespace that exists only below gets its view there, so that all upper worlds on the same
    // lower one share a single symbol.
    if (!raum.Oben && unten_)
        return unten_->Sicht(raum, nur);
    for (const Raumsicht* sicht : sichten_)
        if (sicht->Raum == raum && sicht->Nur == nur)
            return sicht;
    auto* sicht = Neu<Raumsicht>(SymbolKind::Namespace);
    sicht->Raum = raum;
    sicht->Nur = nur;
    // At least one half must be set; a pair of two nulls has no view.
    sicht->Name = (raum.Oben ? raum.Oben : raum.Unten)->Name;
    sichten_.push_back(sicht);
    return sicht;
}

const std::vector<Typ*>& Welt::Typen(const Namensraum& raum) {
    while (!raum.Offen.empty()) {
        // The list is taken out before reading, so that entries added to Offen meanwhile are
        // neither lost nor disturb the loop over this one. The outer loop goes on until nothing
        // new has come.
        std::vector<Namensraum::Teil> offen = std::move(raum.Offen);
        raum.Offen.clear();
        for (size_t von = 0; von < offen.size();) {
            std::vector<uint32_t> nummern;
            size_t i = von;
            // Neighbours of one assembly are read in a single call: A1, A2, B5 become one call for
            // A with 1 and 2, and one for B with 5.
            for (; i < offen.size() && offen[i].Gruppe == offen[von].Gruppe; i++)
                nummern.push_back(offen[i].Nummer);
            offen[von].Gruppe->LiesTypen(raum, nummern);
            von = i;
        }
    }
    return raum.Reihe;
}

void Welt::Nimm(const Namensraum& raum, Typ& typ) {
    typ.Raum = &raum;
    raum.Reihe.push_back(&typ);
    // Types of the same name, differing for example in their number of parameters, hang together
    // through Naechster in the order they came. Erster gives the head of this chain.
    Typ*& erster = raum.Typen[typ.Name];
    if (!erster) {
        erster = &typ;
    } else {
        Typ* letzter = erster;
        while (letzter->Naechster)
            letzter = letzter->Naechster;
        letzter->Naechster = &typ;
    }
    // Only the lower world's System holds the special types; a System.String declared in an upper
    // world stays an ordinary type.
    if (raum.Voll != u"System" || WeltVon(typ).unten_)
        return;
    auto name = std::ranges::find(Spezialnamen, typ.Name);
    auto spezial = static_cast<SpecialType>(name - std::begin(Spezialnamen));
    // The number of arguments tells Nullable<T> from the static class Nullable, which has none.
    // Argumente must therefore be filled before a type is handed in here.
    if (name != std::end(Spezialnamen) && typ.Argumente.size() == (spezial == SpecialType::NullableT ? 1 : 0))
        typ.Spezial = spezial;
}

// Finding -----------------------------------------------------------------------------

const Typ* Welt::Erster(const Namensraum* raum, std::u16string_view name) {
    if (!raum)
        return nullptr;
    // Types still waiting in Offen are entered first, otherwise the lookup would miss them.
    Typen(*raum);
    auto typ = raum->Typen.find(name);
    return typ == raum->Typen.end() ? nullptr : typ->second;
}

const Typ* Welt::Suche(Raumpaar raum, std::u16string_view name, size_t stelligkeit,
                       const Baugruppe* von) const {
    Aufwand::Zaehle(JeSuche);
    const Typ* bester = nullptr;
    for (const Namensraum* r : {raum.Oben, raum.Unten})
        for (const Typ* typ = Erster(r, name); typ; typ = typ->Naechster) {
            // Types confined to one source file are never found from here.
            if (typ->Argumente.size() != stelligkeit || typ->NurDatei)
                continue;
            // A type of the asking assembly wins at once, even if another was already noted.
            // Otherwise it is the first one accessible from there, the upper world coming before
            // the lower.
            if (typ->Gruppe == von)
                return typ;
            if (!bester && IstZugreifbar(*typ, nullptr, von))
                bester = typ;
        }
    return bester;
}

const Typ* Welt::SucheMetaname(std::u16string_view name) const {
    // Takes names as "System.Collections.Generic.Dictionary`2+Enumerator": up to the first plus
    // stands the outermost type, whose last dot ends the namespace, and each further plus leads
    // one type deeper.
    size_t plus = name.find(u'+');
    std::u16string_view oben = name.substr(0, plus);
    size_t punkt = oben.rfind(u'.');
    Metaname kurz = Stelligkeit(punkt == oben.npos ? oben : oben.substr(punkt + 1));
    Raumpaar raum = Raum(punkt == oben.npos ? u"" : oben.substr(0, punkt));

    auto passend = [&](const Namensraum* in) {
        std::vector<const Typ*> alle;
        for (const Typ* typ = Erster(in, kurz.Name); typ; typ = typ->Naechster)
            if (typ->Argumente.size() == kurz.Stellen && !typ->NurDatei)
                alle.push_back(typ);
        return alle;
    };
    const Typ* gefunden = nullptr;
    if (auto eigene = passend(raum.Oben); !eigene.empty()) {
        gefunden = eigene[0];
    } else {
        // Among the lower types, the one in the assembly that defines Object is preferred.
        // Otherwise the answer must be clear: a single candidate is taken whatever its visibility,
        // while of several only the public ones remain and exactly one must be left.
        auto alle = passend(raum.Unten);
        const Baugruppe* grund = Spezial(SpecialType::Object)->Gruppe;
        auto imGrund = std::ranges::find(alle, grund, &Typ::Gruppe);
        if (imGrund != alle.end())
            gefunden = *imGrund;
        else if (alle.size() == 1 ||
                 std::erase_if(alle, [](const Typ* t) { return t->Sicht != Accessibility::Public; }))
            gefunden = alle.size() == 1 ? alle[0] : nullptr;
    }
    while (gefunden && plus != name.npos) {
        // Each round cuts off the part already found. The count after the backtick covers the
        // nested type's own parameters alone, so "Enumerator" inside "Dictionary`2" is looked for
        // with 0.
        name.remove_prefix(plus + 1);
        plus = name.find(u'+');
        Metaname innen = Stelligkeit(name.substr(0, plus));
        auto inneren = Innere(*gefunden, innen.Name);
        auto treffer =
            std::ranges::find_if(inneren, [&](const Typ* t) { return t->Argumente.size() == innen.Stellen; });
        gefunden = treffer == inneren.end() ? nullptr : *treffer;
    }
    return gefunden;
}

const Typ* Welt::Spezial(SpecialType typ) const {
    // Special types live in the lower world and are remembered there, so all worlds above get the
    // same pointer.
    if (unten_)
        return unten_->Spezial(typ);
    const Typ*& platz = spezielle_[static_cast<size_t>(typ)];
    if (!platz) {
        const Typ* t = Erster(Raum(u"System").Unten, Spezialnamen[static_cast<size_t>(typ)]);
        // The name alone does not settle it, as the chain may also hold the Nullable without
        // parameters; the mark set by Nimm decides.
        while (t && t->Spezial != typ)
            t = t->Naechster;
        platz = t ? t : Ersatztyp(typ);
    }
    return platz;
}

/// Where no base library is referred to, the words of the language still mean something.
const Typ* Welt::Ersatztyp(SpecialType spezial) const {
    auto& selbst = const_cast<Welt&>(*this);
    Namensraum& system = selbst.LegeRaumAn(u"System");
    // The substitutes need an owner, so a nameless assembly is put at the end of gruppen_ with the
    // first of them and used again as long as it is the last.
    if (gruppen_.empty() || gruppen_.back()->Name != u"")
        selbst.gruppen_.push_back(
            std::make_unique<Quellgruppe>(selbst, u"", std::vector<const SyntaxTree*>(), nullptr));
    Typ* typ = Neu<Typ>(SymbolKind::NamedType);
    typ->Name = Spezialnamen[static_cast<size_t>(spezial)];
    typ->Definition = typ;
    typ->Gruppe = gruppen_.back().get();
    bool klasse = spezial == SpecialType::Object || spezial == SpecialType::String ||
                  (spezial >= SpecialType::ValueType && spezial <= SpecialType::Array);
    typ->Form = klasse ? TypeKind::Class : TypeKind::Struct;
    typ->Versiegelt = !klasse || spezial == SpecialType::String;
    if (spezial == SpecialType::NullableT) {
        Typ* t = Neu<Typ>(SymbolKind::TypeParameter);
        t->Name = u"T";
        t->Form = TypeKind::TypeParameter;
        // As in the real Nullable<T>, the parameter admits value types only, and IstWerttyp reads
        // this flag.
        t->GrenzeWert = true;
        t->Definition = t;
        t->In = typ;
        t->Gruppe = typ->Gruppe;
        t->Innerestand = t->Basenstand = t->Gliederstand = Typ::Stand::Fertig;
        typ->Argumente = vorrat_.Kopie(std::vector<const Typ*>{t});
    }
    // Nimm sets Spezial, and for Nullable it does so only when the one argument is already in
    // place, hence not earlier.
    Nimm(system, *typ);
    // There is nothing to read for a substitute, so all three states are closed and its assembly
    // is not asked for them.
    typ->Innerestand = typ->Basenstand = typ->Gliederstand = Typ::Stand::Fertig;
    // Int32 leads to ValueType and that to Object, where the recursion ends.
    if (spezial != SpecialType::Object)
        typ->Basis = Spezial(klasse ? SpecialType::Object : SpecialType::ValueType);
    return typ;
}

const Typ* Welt::Fehlend(std::u16string_view name) const {
    Typ neu;
    neu.Art = SymbolKind::NamedType;
    neu.Name = name;
    neu.Form = TypeKind::Error;
    // Error types are equal when their names are, so asking twice for the same missing name gives
    // the same pointer. Merke copies the name, which may be a passing text.
    return Merke(neu);
}

// Notes in schuld_ where the given symbol comes from. A member's own tree is preferred, then the
// first part of the type around it, and where there is no path the name of the assembly.
void Welt::Beschuldige(const Daten& was) const {
    const Daten* in = &was;
    while (in && in->Art != SymbolKind::NamedType)
        in = in->In;
    const Typ* typ = in ? static_cast<const Typ*>(in)->Definition : nullptr;
    if (!typ)
        return;
    // The cast relies on the order of SymbolKind: whatever stands at Field or later must be a
    // Glied.
    const SyntaxTree* baum = was.Art >= SymbolKind::Field ? static_cast<const Glied&>(was).Baum : nullptr;
    if (!baum && !typ->Teile.empty())
        baum = typ->Teile[0].Baum;
    schuld_ = baum && !baum->FilePath().empty() ? baum->FilePath() : std::u16string(typ->Gruppe->Name);
}

// What types consist of ------------------------------------------------------------------

std::span<const Typ* const> Welt::Innere(const Typ& typ) {
    if (typ.MitFrage)
        return Innere(*typ.OhneFrage);
    if (typ.Art != SymbolKind::NamedType || typ.Innerestand != Typ::Stand::Offen)
        return typ.Innere;
    const Aufwand::Stelle hier(typ);
    // Set before reading, so that a question about the same type during the reading gets what is
    // there so far instead of starting over without end.
    typ.Innerestand = Typ::Stand::Laeuft;
    if (typ.IstDefinition()) {
        const_cast<Baugruppe*>(typ.Gruppe)->LiesInnere(typ);
    } else if (typ.Definition) {
        std::vector<const Typ*> innere;
        // The nested types keep their own parameters and only get this type as their outer one: in
        // Dictionary<int, string> one finds Dictionary<int, string>.Enumerator.
        for (const Typ* innen : Innere(*typ.Definition))
            innere.push_back(Wende(*innen, &typ, {innen->Argumente.begin(), innen->Argumente.end()}));
        typ.Innere = WeltVon(typ).vorrat_.Kopie(innere);
    }
    typ.Innerestand = Typ::Stand::Fertig;
    return typ.Innere;
}

namespace {
/// Those with this name; all are sorted once somebody asks.
template <typename T>
std::span<const T* const> MitNamen(std::span<const T* const> alle, std::u16string_view name,
                                   std::span<const T* const>& sortierte, Vorrat& speicher) {
    // The sorted copy counts as current while it is as long as the full list, so one made too
    // early is replaced once more has been read. The stable sort keeps overloads in their declared
    // order.
    if (sortierte.size() != alle.size()) {
        std::vector<const T*> neue(alle.begin(), alle.end());
        std::ranges::stable_sort(neue, {}, &T::Name);
        sortierte = speicher.Kopie(neue);
    }
    return {std::ranges::lower_bound(sortierte, name, {}, &T::Name),
            std::ranges::upper_bound(sortierte, name, {}, &T::Name)};
}
} // namespace

std::span<const Typ* const> Welt::Innere(const Typ& typ, std::u16string_view name) {
    const Typ& t = typ.MitFrage ? *typ.OhneFrage : typ;
    return MitNamen(Innere(t), name, t.InnereNachName, WeltVon(t).vorrat_);
}

void Welt::LiesBasen(const Typ& typ) {
    const Welt& welt = WeltVon(typ);
    // Beyond the depth limit the type stays open and merely seems to have no bases for now; a
    // later question from less deep reads it properly.
    if (typ.Basenstand != Typ::Stand::Offen || welt.tiefe_ > MaxTiefe)
        return;
    const Aufwand::Stelle hier(typ);
    typ.Basenstand = Typ::Stand::Laeuft;
    welt.tiefe_++;
    if (typ.Form == TypeKind::Array) {
        typ.Basis = welt.Spezial(SpecialType::Array);
        std::vector<const Typ*> schnittstellen;
        // Only arrays of rank one get these interfaces. Where the base library lacks one of them,
        // it is left out.
        for (const char16_t* name :
             {u"System.Collections.Generic.IList`1", u"System.Collections.Generic.IReadOnlyList`1"})
            if (const Typ* liste = typ.Rang == 1 ? welt.SucheMetaname(name) : nullptr)
                schnittstellen.push_back(Wende(*liste, nullptr, {typ.Element}));
        typ.Schnittstellen = welt.vorrat_.Kopie(schnittstellen);
    } else if (typ.IstDefinition()) {
        const_cast<Baugruppe*>(typ.Gruppe)->LiesBasen(typ);
        // Whoever derives from himself has no base.
        const Typ* b = typ.Basis;
        // With A : B and B : A, the walk of one of the two comes back to itself. It then gets
        // Object as its base, which opens the ring for the other as well. A chain of more than
        // MaxBasen steps is treated the same way.
        for (int n = 0; b && b->Definition; b = Basis(*b->Definition))
            if (b->Definition == &typ || ++n > MaxBasen) {
                typ.Basis = typ.Form == TypeKind::Class ? welt.Spezial(SpecialType::Object) : nullptr;
                break;
            }
    } else if (typ.Definition) {
        LiesBasen(*typ.Definition);
        if (typ.Definition->Basenstand != Typ::Stand::Fertig) {
            // Who looks for the bases of that one asks. If it is among them, it has none in the end.
            typ.Basenstand = Typ::Stand::Offen;
            // tiefe_ must be lowered on this early way out too, or the limit would be reached
            // sooner each time.
            welt.tiefe_--;
            return;
        }
        // The definition speaks in its own parameters. If List<T> implements IEnumerable<T>,
        // List<int> gets IEnumerable<int> here.
        typ.Basis = Ersetze(Basis(*typ.Definition), typ);
        std::vector<const Typ*> schnittstellen;
        for (const Typ* s : Schnittstellen(*typ.Definition))
            schnittstellen.push_back(Ersetze(s, typ));
        typ.Schnittstellen = welt.vorrat_.Kopie(schnittstellen);
    }
    welt.tiefe_--;
    typ.Basenstand = Typ::Stand::Fertig;
}

const Typ* Welt::Basis(const Typ& typ) {
    const Typ& t = typ.MitFrage ? *typ.OhneFrage : typ;
    LiesBasen(t);
    return t.Basis;
}

std::span<const Typ* const> Welt::Schnittstellen(const Typ& typ) {
    const Typ& t = typ.MitFrage ? *typ.OhneFrage : typ;
    LiesBasen(t);
    return t.Schnittstellen;
}

std::vector<const Typ*> Welt::AlleSchnittstellen(const Typ& typ) {
    // Goes up the base types and, at each, through its interfaces and theirs, so nearer ones stand
    // before those that came in through them.
    std::vector<const Typ*> alle;
    std::unordered_set<const Symboldaten*> bekannt;
    auto nimm = [&](const Typ& von) {
        Aufwand::Zaehle(JeSchritt * (1 + Schnittstellen(von).size()));
        for (const Typ* s : Schnittstellen(von))
            if (s->Form == TypeKind::Interface && alle.size() < MaxSchnittstellen &&
                bekannt.insert(s->Kern).second)
                alle.push_back(s);
    };
    for (const Typ* t = &typ; t; t = Basis(*t)) {
        size_t i = alle.size();
        nimm(*t);
        // Runs by index because nimm appends to the same vector. It starts behind what earlier
        // base types brought, as that has been followed already.
        for (; i < alle.size(); i++)
            nimm(*alle[i]);
    }
    if (typ.Form == TypeKind::TypeParameter)
        for (const Typ* grenze : Schnittstellen(typ))
            if (grenze->Form != TypeKind::Interface && grenze != &typ)
                for (const Typ* s : AlleSchnittstellen(*grenze))
                    if (bekannt.insert(s->Kern).second)
                        alle.push_back(s);
    return alle;
}

std::span<const Daten* const> Welt::Glieder(const Typ& typ) {
    // A question mark changes nothing about the members, so they are read and kept once, at the
    // type without it.
    if (typ.MitFrage)
        return Glieder(*typ.OhneFrage);
    if (typ.Art != SymbolKind::NamedType || typ.Gliederstand != Typ::Stand::Offen)
        return typ.Glieder;
    const Aufwand::Stelle hier(typ);
    typ.Gliederstand = Typ::Stand::Laeuft;
    if (typ.IstDefinition()) {
        const_cast<Baugruppe*>(typ.Gruppe)->LiesGlieder(typ);
    } else if (typ.Definition) {
        const Welt& welt = WeltVon(typ);
        auto ersetze = [&](auto& selbst, const Glied* g, const Daten* in) -> const Glied* {
            if (!g)
                return nullptr;
            Glied* neu = welt.vorrat_.Neu<Glied>(*g);
            neu->Halter = &welt;
            // The copy is a symbol of its own: List<int>.Add is not the same as List<T>.Add, and
            // its Kern must not lead back there.
            neu->Kern = neu;
            neu->In = in;
            neu->Typ = Ersetze(g->Typ, typ);
            neu->Schnittstelle = Ersetze(g->Schnittstelle, typ);
            std::vector<const Glied*> parameter;
            for (const Glied* p : g->Parameter)
                parameter.push_back(selbst(selbst, p, neu));
            neu->Parameter = welt.vorrat_.Kopie(parameter);
            neu->Get = selbst(selbst, g->Get, in);
            neu->Set = selbst(selbst, g->Set, in);
            return neu;
        };
        std::vector<const Daten*> glieder;
        // Runs alongside the loop without any check. The nested types among the members must
        // therefore be as many and in the same order as in Innere.
        auto innen = Innere(typ).begin();
        for (const Daten* g : Glieder(*typ.Definition))
            glieder.push_back(g->Art == SymbolKind::NamedType
                                  ? static_cast<const Daten*>(*innen++)
                                  : ersetze(ersetze, static_cast<const Glied*>(g), &typ));
        typ.Glieder = welt.vorrat_.Kopie(glieder);
    }
    typ.Gliederstand = Typ::Stand::Fertig;
    return typ.Glieder;
}

std::span<const Daten* const> Welt::Glieder(const Typ& typ, std::u16string_view name) {
    const Typ& t = typ.MitFrage ? *typ.OhneFrage : typ;
    return MitNamen(Glieder(t), name, t.NachName, WeltVon(t).vorrat_);
}

// Types made of others --------------------------------------------------------------------------

size_t Welt::Typhash::operator()(const Typ* t) const {
    // Parts are mixed in by address, which suffices because they are themselves single. What
    // Typgleich holds to be equal must give the same hash, so a field newly compared there may be
    // added here, but one hashed here must be compared there.
    size_t hash = Misch(static_cast<size_t>(t->Form) * 64 + t->Rang * 2u + t->MitFrage, t->Definition) +
                  t->IstDynamisch;
    hash = Misch(Misch(hash, t->Aussen), t->Element);
    for (const Typ* a : t->Argumente)
        hash = Misch(hash, a);
    return t->Form == TypeKind::Error ? Misch(hash, nullptr) + std::hash<std::u16string_view>{}(t->Name)
                                      : hash;
}

bool Welt::Typgleich::operator()(const Typ* a, const Typ* b) const {
    return a->Form == b->Form && a->Definition == b->Definition && a->Aussen == b->Aussen &&
           a->Element == b->Element && a->Rang == b->Rang && a->MitFrage == b->MitFrage &&
           a->IstDynamisch == b->IstDynamisch && std::ranges::equal(a->Argumente, b->Argumente) &&
           (a->Form != TypeKind::Error || a->Name == b->Name);
}

const Typ* Welt::Merke(Typ& neu) const {
    Aufwand::Zaehle(JeSuche + JeSchritt * neu.Argumente.size());
    // The candidate may live on the caller's stack; memory is taken only when no equal type
    // exists.
    if (auto bekannt = gebaute_.find(&neu); bekannt != gebaute_.end())
        return *bekannt;
    Typ* typ = vorrat_.Neu<Typ>(neu);
    typ->Halter = this;
    // By default a type is its own Kern. Callers may change that afterwards, as Kern is neither
    // hashed nor compared; the hashed fields must stay as they are once the type is in gebaute_.
    typ->Kern = typ;
    if (typ->Form == TypeKind::Error)
        typ->Name = vorrat_.Text(neu.Name);
    // The candidate's arguments may point into a vector that dies with the caller, so they are
    // copied before the type is kept.
    typ->Argumente = vorrat_.Kopie(std::vector<const Typ*>(neu.Argumente.begin(), neu.Argumente.end()));
    gebaute_.insert(typ);
    return typ;
}

namespace {
/// A copy that has still to find out what it consists of.
Typ Abdruck(const Typ& typ) {
    Typ neu = typ;
    neu.Innerestand = neu.Basenstand = neu.Gliederstand = Typ::Stand::Offen;
    neu.Innere = neu.InnereNachName = neu.Schnittstellen = {};
    neu.Glieder = neu.NachName = {};
    neu.Basis = nullptr;
    // The chain belongs to the definitions in a namespace; a type built from one of them is not in
    // it.
    neu.Naechster = nullptr;
    return neu;
}
// Kern leads to the same type with its question marks gone and dynamic turned into object. A type
// that is its own Kern has neither to lose.
bool HatFragen(const Typ* typ) { return typ && typ->Kern != typ; }
const Typ* OhneFragen(const Typ* typ) { return typ ? typ->Kerntyp() : nullptr; }
} // namespace

const Typ* Welt::Feld(const Typ& element, uint8_t rang) {
    Typ neu;
    neu.Art = SymbolKind::ArrayType;
    neu.Form = TypeKind::Array;
    neu.Element = &element;
    neu.Rang = rang;
    const Typ* feld = WeltVon(element).Merke(neu);
    if (HatFragen(&element))
        const_cast<Typ*>(feld)->Kern = Feld(*element.Kerntyp(), rang);
    return feld;
}

const Typ* Welt::Zeiger(const Typ& element) {
    Typ neu;
    neu.Art = SymbolKind::PointerType;
    neu.Form = TypeKind::Pointer;
    neu.Element = &element;
    return WeltVon(element).Merke(neu);
}

const Typ* Welt::Nullbar(const Typ& wert) const {
    return Wende(*Spezial(SpecialType::NullableT), nullptr, {&wert});
}

const Typ* Welt::Tupel(const std::vector<const Typ*>& teile) const {
    // Beyond seven parts, the eighth holds the rest.
    constexpr size_t Meiste = 7;
    const Typ* rest = nullptr;
    // Works from the back, since the rest must exist before the group that contains it. Nine parts
    // start at (9 - 1) / 7 * 7 = 7: parts 7 and 8 form a ValueTuple`2, which becomes the eighth
    // argument of the group at 0. Seven parts start at 0 and need no rest.
    for (size_t ab = (std::max<size_t>(teile.size(), 1) - 1) / Meiste * Meiste;; ab -= Meiste) {
        std::vector<const Typ*> argumente(teile.begin() + ab,
                                          teile.begin() + std::min(ab + Meiste, teile.size()));
        if (rest)
            argumente.push_back(rest);
        const Typ* definition = SucheMetaname(u"System.ValueTuple`" + ZahlText(argumente.size()));
        rest = definition ? Wende(*definition, nullptr, argumente) : Fehlend(u"ValueTuple");
        if (ab == 0)
            return rest;
    }
}

const Typ* Welt::Dynamisch() const {
    const Typ& objekt = *Spezial(SpecialType::Object);
    Typ neu = Abdruck(objekt);
    // dynamic is object with a mark. As it shares the Kern of object, comparisons by Kern take the
    // two for the same.
    neu.IstDynamisch = true;
    const Typ* typ = WeltVon(objekt).Merke(neu);
    const_cast<Typ*>(typ)->Kern = objekt.Kern;
    return typ;
}

const Typ* Welt::MitFrage(const Typ& typ, bool frage) {
    // Value types come back unchanged, because int? is a type of its own that Nullbar makes.
    if (typ.MitFrage == frage || (frage && !IstVerweistyp(typ) && typ.Form != TypeKind::TypeParameter))
        return &typ;
    if (!frage)
        return typ.OhneFrage;
    Typ neu = Abdruck(typ);
    neu.MitFrage = true;
    neu.OhneFrage = &typ;
    const Typ* mit = WeltVon(typ).Merke(neu);
    const_cast<Typ*>(mit)->Kern = typ.Kern;
    return mit;
}

const Typ* Welt::Wende(const Typ& definition, const Typ* aussen, const std::vector<const Typ*>& argumente) {
    // List<T> with its own T is the definition itself; building a second one would break
    // comparison by pointer.
    if ((!aussen || aussen == definition.Aussen) && std::ranges::equal(argumente, definition.Argumente))
        return &definition;
    if (!aussen)
        aussen = definition.Aussen;
    const Welt* welt = &WeltVon(definition);
    bool fragen = HatFragen(aussen);
    auto sieh = [&](const Typ* t) {
        // The result must live at least as long as its parts. List<int> can stay in the lower
        // world and be shared, but a List of a source type goes to the upper one, as the lower may
        // outlive it.
        if (t && WeltVon(*t).unten_)
            welt = &WeltVon(*t);
        fragen |= HatFragen(t);
    };
    sieh(aussen);
    std::ranges::for_each(argumente, sieh);
    Typ neu = Abdruck(definition);
    neu.Aussen = aussen;
    if (aussen)
        neu.In = aussen;
    neu.Argumente = argumente;
    const Typ* typ = welt->Merke(neu);
    // Only a type whose Kern has not been set yet needs this. For List<string?> the same
    // definition is built with string, and without marks there is no further round.
    if (fragen && typ->Kern == typ) {
        std::vector<const Typ*> ohne(argumente.size());
        std::ranges::transform(argumente, ohne.begin(), OhneFragen);
        const_cast<Typ*>(typ)->Kern = Wende(definition, OhneFragen(aussen), ohne)->Kern;
    }
    return typ;
}

const Typ* Welt::Ersetze(const Typ* typ, const Typ& kontext) {
    Aufwand::Zaehle(JeSchritt);
    if (!typ)
        return nullptr;
    if (typ->Form == TypeKind::TypeParameter) {
        // Looks from the inside out: in Outer<int>.Inner<string> the parameter of Outer is met at
        // the second step. A parameter that no level declares, such as that of a method, stays as
        // it is.
        for (const Typ* k = &kontext; k; k = k->Aussen)
            if (k->Definition == typ->In && typ->Stelle < k->Argumente.size()) {
                const Typ* wert = k->Argumente[typ->Stelle];
                // T? becomes string? for string but remains int for int, since MitFrage leaves
                // value types alone.
                return typ->MitFrage ? MitFrage(*wert, true) : wert;
            }
        return typ;
    }
    if (typ->Form == TypeKind::Array || typ->Form == TypeKind::Pointer) {
        const Typ* element = Ersetze(typ->Element, kontext);
        // If nothing was replaced, the same pointer goes back and no new type is looked up.
        if (element == typ->Element)
            return typ;
        const Typ* neu = typ->Form == TypeKind::Array ? Feld(*element, typ->Rang) : Zeiger(*element);
        // Feld and Zeiger build without a question mark, so the one on the array itself is put
        // back here.
        return MitFrage(*neu, typ->MitFrage);
    }
    if (!typ->IstGenerisch())
        return typ;
    std::vector<const Typ*> argumente(typ->Argumente.size());
    std::ranges::transform(typ->Argumente, argumente.begin(),
                           [&](const Typ* a) { return Ersetze(a, kontext); });
    return MitFrage(*Wende(*typ->Definition, Ersetze(typ->Aussen, kontext), argumente), typ->MitFrage);
}

// What it takes to use something -----------------------------------------------------------------

bool IstAbgeleitet(const Typ& typ, const Typ& basis) {
    // Starts with the type itself, so each type with a definition counts as derived from itself.
    // Definitions are compared, so a class based on List<int> is derived from List<T> whatever the
    // argument.
    for (const Typ* t = &typ; t; t = Welt::Basis(*t))
        if (t->Definition && t->Definition == basis.Definition)
            return true;
    return false;
}

bool IstZugreifbar(const Daten& glied, const Typ* von, const Baugruppe* vonGruppe) {
    if (glied.Art == SymbolKind::ArrayType || glied.Art == SymbolKind::PointerType)
        return IstZugreifbar(*static_cast<const Typ&>(glied).Element, von, vonGruppe);
    if (glied.Art == SymbolKind::TypeParameter || glied.Art == SymbolKind::Parameter)
        return true;
    const Typ* in =
        glied.In && glied.In->Art == SymbolKind::NamedType ? static_cast<const Typ*>(glied.In) : nullptr;
    // A public member of a hidden type is hidden as well, so the types around it are asked first,
    // up to the outermost.
    if (in && !IstZugreifbar(*in, von, vonGruppe))
        return false;
    if (glied.Sicht == Accessibility::Public)
        return true;
    // Whatever is neither a type nor public must lie in a type here, as its assembly is taken from
    // there.
    const Baugruppe* gruppe =
        glied.Art == SymbolKind::NamedType ? static_cast<const Typ&>(glied).Gruppe : in->Gruppe;
    // Another assembly counts as one's own if the declaring one opens itself to its name.
    bool eigene = gruppe == vonGruppe ||
                  (gruppe && vonGruppe && const_cast<Baugruppe*>(gruppe)->OeffnetSichFuer(vonGruppe->Name));
    bool geerbt = false, innen = false;
    // The types around the asking one count too: nested code may use the private members of its
    // outer types and what those inherit. Without an asking type both stay false, and only the
    // assembly can help.
    for (const Typ* t = von; t && in; t = t->Aussen) {
        innen |= t->Definition == in->Definition;
        geerbt |= IstAbgeleitet(*t, *in);
    }
    switch (glied.Sicht) {
    case Accessibility::Internal:
        return eigene;
    case Accessibility::Protected:
        return geerbt;
    case Accessibility::ProtectedOrInternal:
        return eigene || geerbt;
    case Accessibility::ProtectedAndInternal:
        return eigene && geerbt;
    default:
        return innen;
    }
}

} // namespace Tervan::CSharp
