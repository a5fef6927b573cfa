/*
 * Works out what source declarations carry beyond their types: constant values, attributes with
 * their arguments, and documentation. Values come from a Rechner started at the offset of an
 * expression; werte_ keeps the results and also breaks circles between constants. Attribute
 * classes are bound at the place of the declaration, then the arguments are computed and the best
 * ranked constructor decides the order and types of the values. What can't be worked out becomes
 * an empty value and doesn't stop the rest.
 */
#include "basis/text/Text.h"
#include "plattform/csharp/Dokumentation.h"
#include "plattform/csharp/Rechner.h"
#include "plattform/csharp/Umwandlung.h"

#include <algorithm>

/// Constants, attributes and comments of sources.
namespace Tervan::CSharp {

namespace {
constexpr int MaxTiefe = 200; // of constants that name others
}

// A kept result may also be "no value", which is why presence in werte_ is asked and not the value
// itself.
std::optional<Festwert> Quellgruppe::Wert(const Glied& g) {
    if (auto bekannt = werte_.find(&g); bekannt != werte_.end())
        return bekannt->second;
    const auto* in = g.In && g.In->Art == SymbolKind::NamedType ? static_cast<const Typ*>(g.In) : nullptr;
    // An enum is read whole and from its first member on, so that Nachfolger finds the member
    // before already done. Starting at the last of 1,000 members without values would recurse
    // through all the others and hit MaxTiefe. Once the first member is in werte_, even
    // unfinished, this step is skipped and can't start again within itself.
    if (in && in->Form == TypeKind::Enum &&
        !werte_.contains(static_cast<const Glied*>(Welt::Glieder(*in)[0]))) {
        for (const Daten* d : Welt::Glieder(*in))
            LiesWert(*static_cast<const Glied*>(d));
        return werte_[&g];
    }
    return LiesWert(g);
}

// The empty entry made first breaks circles: with A = B and B = A, A asks for B, and B asks for A
// and gets nothing.
std::optional<Festwert> Quellgruppe::LiesWert(const Glied& g) {
    auto [platz, neu] = werte_.try_emplace(&g); // whoever asks for it meanwhile gets nothing
    // The limit keeps a long chain of constants from using up the stack; whatever lies beyond it
    // is left without a value.
    if (!neu || tiefe_ > MaxTiefe)
        return platz->second;
    const Aufwand::Stelle hier(g);
    tiefe_++;
    // Offsets into the source; a negative one means that no expression is written.
    int32_t ab = g.Parametersyntax ? g.Parametersyntax->Vorgabe : g.Syntax ? g.Syntax->Wert : -1;
    std::optional<Festwert> wert;
    if (ab >= 0)
        wert = Rechner(*this, OrtVon(g), ab).Wert();
    else if (g.Syntax && g.Syntax->Art == MemberDeclaration::Art::EnumMember)
        wert = Nachfolger(g);
    if (wert)
        wert = WandleWert(std::move(*wert), *g.Typ);
    tiefe_--;
    // Looked up anew, because working out the value may have added other entries, and a rehash
    // makes the iterator platz invalid.
    return werte_[&g] = std::move(wert);
}

/// One more than the member before it.
Festwert Quellgruppe::Nachfolger(const Glied& g) {
    auto alle = Welt::Glieder(static_cast<const Typ&>(*g.In));
    // When members are read in order, letzterWert_ already points at this one and the linear
    // search falls away. It is merely a hint, checked before use, so a position left over from
    // another enum does no harm.
    size_t i = letzterWert_ < alle.size() && alle[letzterWert_] == &g
                   ? letzterWert_
                   : static_cast<size_t>(std::ranges::find(alle, &g) - alle.begin());
    letzterWert_ = i + 1;
    std::optional<Festwert> voriger = i ? LiesWert(*static_cast<const Glied*>(alle[i - 1])) : std::nullopt;
    // Holds for the first member as well as for one whose predecessor has no value. LiesWert still
    // converts the empty result to the type of the member.
    if (!voriger)
        return {};
    // Added without a sign, because signed overflow is undefined: 9223372036854775807 becomes
    // -9223372036854775808. LiesWert then converts the sum to the type of the member.
    if (auto* zahl = std::get_if<int64_t>(&voriger->Wert))
        *zahl = static_cast<int64_t>(static_cast<uint64_t>(*zahl) + 1);
    else if (auto* grosse = std::get_if<uint64_t>(&voriger->Wert))
        ++*grosse;
    return *voriger;
}

// Attributes ------------------------------------------------------------------------------

std::vector<AttributeData> Quellgruppe::Attribute(const Daten& von) {
    std::vector<AttributeData> alle;
    if (von.Art == SymbolKind::Assembly) {
        for (const SyntaxTree* baum : baeume_)
            LiesAttribute(baum->Datei().Attribute, {.Baum = baum, .Raum = baum->Datei().Raeume[0]},
                          u"assembly", alle);
    } else if (von.Art == SymbolKind::NamedType) {
        // The attributes of all parts add up, each bound with the usings of its own file.
        const Typ& typ = *static_cast<const Typ&>(von).Definition;
        for (const Typteil& teil : typ.Teile)
            LiesAttribute(teil.Syntax->Attribute, OrtVon(typ, teil), u"type", alle);
    } else if (von.Art != SymbolKind::TypeParameter) {
        const Glied& g = *static_cast<const Glied&>(von).Ursprung;
        // The target this symbol answers to. In a record's parameter list, [property: Marke] goes
        // to the property and is passed over for the parameter, while plain [Marke] goes to the
        // parameter alone.
        std::u16string_view ziel = g.Art == SymbolKind::Field      ? u"field"
                                   : g.Art == SymbolKind::Property ? u"property"
                                   : g.Art == SymbolKind::Event    ? u"event"
                                   : g.Art == SymbolKind::Method   ? u"method"
                                                                   : u"param";
        // An accessor must not take the attributes of the declaration in its Syntax for its own.
        if (g.Syntax && g.Methodenart != MethodKind::Accessor)
            LiesAttribute(g.Syntax->Attribute, OrtVon(g), ziel, alle);
        else if (g.Parametersyntax && g.Art == SymbolKind::Parameter)
            LiesAttribute(g.Parametersyntax->Attribute, OrtVon(g), ziel, alle);
        else if (g.Parametersyntax) // a record's property has only what names it
            for (const Attributausdruck& a : g.Parametersyntax->Attribute)
                if (a.Ziel == ziel)
                    LiesAttribute({&a, 1}, OrtVon(g), ziel, alle);
    }
    return alle;
}

// An attribute counts if it names no target or exactly this one. One whose class can't be found is
// dropped, and the others keep their order.
void Quellgruppe::LiesAttribute(std::span<const Attributausdruck> syntax, const Bindungsort& ort,
                                std::u16string_view ziel, std::vector<AttributeData>& alle) {
    for (const Attributausdruck& a : syntax) {
        const Typ* klasse = a.Ziel.empty() || a.Ziel == ziel ? Attributklasse(*a.Typ, ort) : nullptr;
        if (!klasse)
            continue;
        std::vector<Attributargument> argumente;
        // A negative offset means there is no argument list, which leaves the arguments empty.
        if (a.Argumente >= 0)
            argumente = Rechner(*this, ort, a.Argumente).Argumente();
        AttributeData daten{.AttributeClass = INamedTypeSymbol(klasse)};
        WaehleKonstruktor(*klasse, argumente, daten);
        for (const Attributargument& arg : argumente)
            if (arg.Zuweisung)
                daten.NamedArguments.emplace_back(arg.Name, AlsKonstante(Benannter(*klasse, arg)));
        alle.push_back(std::move(daten));
    }
}

/// [Marke] means MarkeAttribute, or Marke itself, or with "@" nothing else.
const Typ* Quellgruppe::Attributklasse(const Typausdruck& ausdruck, const Bindungsort& ort) {
    if (ausdruck.Art != Typausdruck::Form::Name)
        return nullptr;
    // If System.Attribute itself can't be found, there is nothing to compare with and any type
    // found will do.
    const Typ* basis = welt_.SucheMetaname(u"System.Attribute");
    auto istAttribut = [&](const Typ* typ) { return typ && (!basis || IstAbgeleitet(*typ, *basis)); };
    // The name as written goes first. If it means a type that is no attribute, say a class Marke
    // beside MarkeAttribute, the search goes on with the longer name.
    const Typ* genau = Deute(ausdruck, ort).Typ;
    if (istAttribut(genau))
        return genau;
    Typausdruck lang = ausdruck;
    // The expression holds a mere view of its name, so this string has to live until Deute is
    // done.
    std::u16string name = std::u16string(ausdruck.Name) + u"Attribute";
    lang.Name = name;
    const Typ* typ = Deute(lang, ort).Typ;
    return istAttribut(typ) ? typ : nullptr;
}

// Looks from the class up through its bases for the field or property of that name, whose type the
// value takes on. Without such a member the value stays as it was written.
Festwert Quellgruppe::Benannter(const Typ& klasse, const Attributargument& arg) {
    Festwert wert = arg.Wert.value_or(Festwert{});
    for (const Typ* t = &klasse; t; t = Welt::Basis(*t))
        for (const Daten* d : Welt::Glieder(*t, arg.Name))
            if (d->Art == SymbolKind::Field || d->Art == SymbolKind::Property)
                return WandleWert(std::move(wert), *static_cast<const Glied*>(d)->Typ);
    return wert;
}

namespace {

/// How well a value fits a parameter: 0 not at all, 2 exactly.
int Passt(const std::optional<Festwert>& wert, const Typ& ziel) {
    if (!wert)
        return 1; // it could not be worked out
    // A value without a type, such as null, fits anything but a value type that isn't nullable.
    if (!wert->Typ)
        return IstWerttyp(ziel) && ziel.Spezial != SpecialType::NullableT ? 0 : 1;
    if (Gleich(wert->Typ, &ziel))
        return 2;
    if (Wandle(*wert->Typ, ziel).IsImplicit())
        return 1;
    // A constant int also turns into smaller types that hold it, and 0 into every enum.
    const auto* zahl = std::get_if<int64_t>(&wert->Wert);
    // Beyond the implicit conversions just an int constant has a further chance, so a long 5
    // doesn't fit a byte.
    if (wert->Typ->Spezial != SpecialType::Int32 || !zahl)
        return 0;
    if (ziel.Form == TypeKind::Enum)
        return *zahl == 0;
    // Converts and compares: 200 survives the way into a byte and fits, 300 can't and doesn't. If
    // the type is still the old one, no conversion took place.
    Festwert klein = WandleWert(*wert, ziel);
    if (const auto* k = std::get_if<int64_t>(&klein.Wert))
        return klein.Typ != wert->Typ && *k == *zahl;
    const auto* u = std::get_if<uint64_t>(&klein.Wert);
    // The sign is tested first, since -1 cast to uint64_t would equal 18446744073709551615.
    return u && *zahl >= 0 && *u == static_cast<uint64_t>(*zahl);
}

} // namespace

// Tries the constructors in both forms and keeps the highest rank; on a tie the earlier one stays.
// For "x", a constructor taking string gets 1,020, one taking string and an optional int 1,019,
// and one taking object 1,010.
void Quellgruppe::WaehleKonstruktor(const Typ& klasse, const std::vector<Attributargument>& argumente,
                                    AttributeData& daten) {
    std::vector<const Attributargument*> gegebene;
    for (const Attributargument& a : argumente)
        if (!a.Zuweisung)
            gegebene.push_back(&a);
    int besterRang = 0;
    std::vector<Festwert> beste;
    for (const Daten* d : Welt::Glieder(klasse, u".ctor")) {
        const auto& k = static_cast<const Glied&>(*d);
        if (k.Methodenart != MethodKind::Constructor)
            continue;
        for (bool lose : {false, true}) { // with the last arguments as parts of an array
            if (lose && (k.Parameter.empty() || !k.Parameter.back()->Params))
                continue;
            // The plain form starts far ahead of the expanded one. For the argument 1, a
            // constructor with params int[] ends at 1, one taking object at 1,010. Both variables
            // are made afresh here, because Verteile leaves them half changed when it fails.
            int rang = lose ? 1 : 1'000;
            std::vector<Festwert> werte;
            if (Verteile(k, gegebene, lose, rang, werte) && rang > besterRang) {
                besterRang = rang;
                beste = std::move(werte);
            }
        }
    }
    if (!besterRang) // no constructor takes them; what is written still says something
        for (const Attributargument* a : gegebene)
            beste.push_back(a->Wert.value_or(Festwert{}));
    for (const Festwert& wert : beste)
        daten.ConstructorArguments.push_back(AlsKonstante(wert));
}

// Gives each parameter its value, in the order of the parameters and not of the arguments, and
// adds to rang as it goes. False means that the constructor can't take these arguments.
bool Quellgruppe::Verteile(const Glied& konstruktor, const std::vector<const Attributargument*>& gegebene,
                           bool lose, int& rang, std::vector<Festwert>& werte) {
    size_t verbraucht = 0;
    for (const Glied* p : konstruktor.Parameter) {
        // In the expanded form the last parameter takes all that is left. If that is nothing, it
        // becomes an empty array. The parts must fit the element type but add nothing to rang.
        if (lose && p == konstruktor.Parameter.back()) {
            std::vector<Festwert> rest;
            for (; verbraucht < gegebene.size(); verbraucht++) {
                int passt = Passt(gegebene[verbraucht]->Wert, *p->Typ->Element);
                if (!passt)
                    return false;
                rest.push_back(WandleWert(gegebene[verbraucht]->Wert.value_or(Festwert{}), *p->Typ->Element));
            }
            werte.push_back({p->Typ, std::move(rest)});
            return true;
        }
        const Attributargument* a = nullptr;
        // Arguments without a name are used up in order. From the first named one on, verbraucht
        // stands still and parameters find theirs by name, so (b: 5, a: 1) still fills a before b.
        if (verbraucht < gegebene.size() && gegebene[verbraucht]->Name.empty())
            a = gegebene[verbraucht++];
        else if (auto benannt = std::ranges::find(gegebene, p->Name, &Attributargument::Name);
                 benannt != gegebene.end())
            a = *benannt;
        if (!a) {
            if (!p->Vorgabe)
                return false;
            // The constructor may belong to another assembly than the attribute, so the group of
            // its own class has to read the default.
            auto vorgabe = const_cast<Baugruppe*>(static_cast<const Typ*>(konstruktor.In)->Gruppe)->Wert(*p);
            werte.push_back(vorgabe.value_or(Festwert{p->Typ, {}}));
            // Costs one point, so that a constructor which needs no defaults wins over an
            // otherwise equal one.
            rang--;
            continue;
        }
        int passt = Passt(a->Wert, *p->Typ);
        if (!passt)
            return false;
        rang += passt * 10;
        werte.push_back(WandleWert(a->Wert.value_or(Festwert{}), *p->Typ));
    }
    // Whatever was not used up in order must name a parameter. This turns away surplus arguments
    // without a name as well as names the constructor doesn't know.
    return std::ranges::all_of(
        gegebene.begin() + static_cast<ptrdiff_t>(verbraucht), gegebene.end(), [&](const auto* a) {
            return !a->Name.empty() && std::ranges::find(konstruktor.Parameter, a->Name, &Daten::Name) !=
                                           konstruktor.Parameter.end();
        });
}

// Comments in the source come first, those of all parts of a type joined together, and get wrapped
// in a member element with the id. Without any, the provider is asked by id and its answer is
// passed on unwrapped. A symbol without an id has no documentation.
std::u16string Quellgruppe::Dokumentation(const Daten& von) {
    std::u16string id = DokuId(von), text;
    if (id.empty())
        return {};
    if (von.Art == SymbolKind::NamedType) {
        for (const Typteil& teil : static_cast<const Typ&>(von).Definition->Teile)
            text += DokuText(teil.Baum->Text(), teil.Syntax->Ganz.Start);
    } else if (const Glied& g = *static_cast<const Glied&>(von).Ursprung; g.Syntax) {
        text = DokuText(g.Baum->Text(), g.Syntax->Ganz.Start);
    }
    if (text.empty())
        return dokumentation_ ? dokumentation_->GetDocumentation(id) : text;
    return u"<member name=\"" + id + u"\">\n" + text + u"</member>";
}

bool Quellgruppe::OeffnetSichFuer(std::u16string_view name) {
    if (!freunde_) {
        // The list exists before the attributes are read, so a call that comes back here meanwhile
        // finds it empty instead of reading them again without end.
        freunde_.emplace();
        // The name ends at the first comma: "Tests, PublicKey=…" lets in Tests, and what follows
        // plays no part in the comparison. Without a comma, find gives npos and the whole text is
        // taken.
        for (const AttributeData& a : Attribute(*this))
            if (a.AttributeClass.Name() == u"InternalsVisibleToAttribute" &&
                a.ConstructorArguments.size() == 1)
                if (const std::u16string* text = a.ConstructorArguments[0].Text())
                    freunde_->emplace_back(Trimme(std::u16string_view(*text).substr(0, text->find(u','))));
    }
    return std::ranges::any_of(*freunde_,
                               [&](const auto& f) { return Gleich(f, name, GrossKlein::EgalAscii); });
}

} // namespace Tervan::CSharp
