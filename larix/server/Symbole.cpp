/*
 * Answers which C# types, members and theme keys markup can use, by querying the symbols of a
 * compilation. Lists per namespace are built on first request and kept in a Speicher attached to
 * the compilation. Angehaengte and ThemeSchluessel walk the lists of Typen, so its choice of types
 * holds for them too. LoeseTyp turns a written name into a type and Schreibweise goes the other
 * way, both by the prefixes of the document. Properties and events are collected from the type up
 * through its bases, so the nearest declaration of a name wins.
 */
#include "larix/server/Symbole.h"

#include "basis/text/Text.h"
#include "larix/dokument/Namensraeume.h"
#include "larix/uebersetzer/Typkunde.h"

#include <map>
#include <unordered_set>

namespace Tervan::UI::Larix::Sprachserver {

using namespace CSharp;

namespace {

// Limit for each map. Whatever follows "using:" can be asked for, half-typed names too, so the
// maps would otherwise grow with every name.
constexpr size_t MaxGemerkte = 256;

/// What has been listed of a compilation; it dies with that.
struct Speicher {
    std::map<std::u16string, Symbole::Liste<INamedTypeSymbol>, std::less<>> Typen;
    std::map<std::u16string, Symbole::Liste<LxAngehaengt>, std::less<>> Angehaengte;
    // No value means not collected yet; an empty vector is a result and isn't collected again.
    std::optional<std::vector<LxThemeSchluessel>> ThemeSchluessel;
};

// Returns the remembered list of a name or builds it with `baue`. Once the map is full, new lists
// are still built and returned but not kept, so such a name costs the whole work each time.
template <typename T, typename F>
Symbole::Liste<T> Hole(std::map<std::u16string, Symbole::Liste<T>, std::less<>>& gemerkte,
                       std::u16string_view name, F baue) {
    if (auto bekannt = gemerkte.find(name); bekannt != gemerkte.end())
        return bekannt->second;
    auto liste = std::make_shared<const std::vector<T>>(baue());
    if (gemerkte.size() < MaxGemerkte)
        gemerkte.emplace(name, liste);
    return liste;
}

// A null symbol counts as not public, so the result of a failed As or a missing setter can be
// passed directly.
bool IstOeffentlich(const ISymbol& symbol) {
    return symbol && symbol.DeclaredAccessibility() == Accessibility::Public;
}

/// Calls `nimm` for all members of the type and its bases, until it answers true.
template <typename F>
void FuerGlieder(ITypeSymbol typ, F nimm) {
    for (; typ; typ = typ.BaseType())
        for (const ISymbol& glied : typ.GetMembers())
            if (nimm(glied))
                return;
}

// Adds the keys of a type and of its nested types under their full path: the field Akzent of Text
// inside Farben becomes "Farben.Text.Akzent".
void SammleThemeSchluessel(const INamedTypeSymbol& typ, const std::u16string& pfad, int tiefe,
                           std::vector<LxThemeSchluessel>& schluessel) {
    // ThemeSchluessel starts at depth 0, so five levels are read. A type that isn't public ends
    // its branch, public nested types included.
    if (!IstOeffentlich(typ) || tiefe > 4)
        return;
    for (const ISymbol& glied : typ.GetMembers()) {
        const auto feld = glied.As<IFieldSymbol>();
        const auto art = feld && feld.IsStatic() && IstOeffentlich(feld) ? feld.Type().As<INamedTypeSymbol>()
                                                                         : INamedTypeSymbol();
        if (art && art.Name() == u"RessourcenSchluessel" && art.TypeArguments().size() == 1)
            schluessel.push_back({(pfad + u'.').append(feld.Name()), feld, art.TypeArguments()[0]});
    }
    for (const INamedTypeSymbol& innerer : typ.GetTypeMembers())
        SammleThemeSchluessel(innerer, (pfad + u'.').append(innerer.Name()), tiefe + 1, schluessel);
}

std::vector<LxAngehaengt> SammleAngehaengte(const std::vector<INamedTypeSymbol>& typen) {
    std::vector<LxAngehaengt> angehaengte;
    for (const INamedTypeSymbol& typ : typen)
        for (const ISymbol& glied : typ.GetMembers()) {
            const auto methode = glied.As<IMethodSymbol>();
            // Four letters at least, so that something remains after "Set": SetDock(element,
            // value) gives the name Dock, the element type from the first parameter and the value
            // type from the second.
            if (!methode || !methode.IsStatic() || !IstOeffentlich(methode) || methode.Name().size() < 4 ||
                !methode.Name().starts_with(u"Set"))
                continue;
            if (const auto parameter = methode.Parameters(); parameter.size() == 2)
                angehaengte.push_back(
                    {typ, methode.Name().substr(3), parameter[1].Type(), parameter[0].Type(), methode});
        }
    return angehaengte;
}

} // namespace

// Types and their names -------------------------------------------------------------------------

std::vector<std::u16string_view> Symbole::Namensraeume(std::u16string_view uri) {
    if (uri == MarkupNamensraum)
        return {std::begin(HauptNamensraeume), std::end(HauptNamensraeume)};
    // The result is a view into `uri` and lives no longer than its text: "using:App.Views" gives
    // "App.Views".
    if (uri.starts_with(u"using:"))
        return {uri.substr(6)};
    return {};
}

Symbole::Liste<INamedTypeSymbol> Symbole::Typen(const Compilation& kompilation,
                                                std::u16string_view namensraum) {
    return Hole(kompilation.Beiwerk<Speicher>().Typen, namensraum, [&] {
        std::vector<INamedTypeSymbol> typen;
        const INamespaceSymbol ort = kompilation.GetNamespace(namensraum);
        if (!ort)
            return typen;
        for (const INamedTypeSymbol& typ : ort.GetTypeMembers())
            if (IstOeffentlich(typ) || typ.ContainingAssembly() == kompilation.Assembly())
                typen.push_back(typ);
        std::ranges::stable_sort(typen, {}, &ISymbol::Name);
        return typen;
    });
}

/// By an element. What stands in that of a string is its value.
bool Symbole::Erzeugbar(const INamedTypeSymbol& typ) {
    if (typ.IsGenericType())
        return false;
    // Both are let through before constructors are looked at: a struct has a default value anyway,
    // and string has no public constructor without parameters.
    if (typ.TypeKind() == TypeKind::Struct || typ.SpecialType() == SpecialType::String)
        return true;
    if (typ.TypeKind() != TypeKind::Class || typ.IsAbstract() || typ.IsStatic())
        return false;
    const auto konstruktoren = typ.InstanceConstructors();
    return std::ranges::any_of(
        konstruktoren, [](const IMethodSymbol& k) { return IstOeffentlich(k) && k.Parameters().empty(); });
}

INamedTypeSymbol Symbole::LoeseTyp(const Compilation& kompilation, const Kontext& kontext,
                                   std::u16string_view name) {
    // With l standing for "using:App", "l:Aussen.Innen" is split into l, Aussen and Innen;
    // App.Aussen is looked up by its full name and Innen is then searched inside it.
    name = Trimme(name);
    const size_t punkte = name.find(u':');
    const std::u16string_view praefix = punkte == name.npos ? u"" : name.substr(0, punkte);
    const auto uri = kontext.Namensraum(praefix);
    // Only the empty prefix may be undeclared; it then means MarkupNamensraum, which Praefix takes
    // into account too.
    if (!uri && !praefix.empty())
        return {};
    const auto teile = Teile(name.substr(punkte + 1), u'.'); // npos + 1 is 0
    // The first namespace that holds the whole path wins. If an inner part is missing, the next
    // namespace is tried.
    for (const std::u16string_view namensraum : Namensraeume(uri.value_or(MarkupNamensraum))) {
        INamedTypeSymbol typ =
            kompilation.GetTypeByMetadataName((std::u16string(namensraum) + u'.').append(teile[0]));
        for (size_t i = 1; typ && i < teile.size(); i++) {
            const auto innere = typ.GetTypeMembers(teile[i]);
            typ = innere.empty() ? INamedTypeSymbol() : innere[0];
        }
        if (typ)
            return typ;
    }
    return {};
}

std::optional<std::u16string_view> Symbole::Praefix(const Kontext& kontext, std::u16string_view uri) {
    const auto bekannte = kontext.Namensraeume();
    for (const auto& [praefix, bekannte_uri] : bekannte)
        if (bekannte_uri == uri)
            return praefix;
    // LoeseTyp reads an undeclared empty prefix as this namespace. If the document binds the empty
    // prefix to another one, a bare name would mean something else, so nothing is returned.
    if (uri == MarkupNamensraum &&
        std::ranges::find(bekannte, u"", &Kontext::Praefix::first) == bekannte.end())
        return u"";
    return std::nullopt;
}

// Spells a type the way LoeseTyp reads it: Innen inside Aussen, under the prefix l, becomes
// "l:Aussen.Innen". There is no spelling if the document has no prefix for the namespace.
std::optional<std::u16string> Symbole::Schreibweise(const Kontext& kontext, const INamedTypeSymbol& typ) {
    std::u16string name(typ.Name());
    for (INamedTypeSymbol aussen = typ.ContainingType(); aussen; aussen = aussen.ContainingType())
        name = (std::u16string(aussen.Name()) + u'.').append(name);
    const std::u16string namensraum = typ.ContainingNamespace().ToDisplayString();
    std::optional<std::u16string_view> praefix;
    if (std::ranges::find(HauptNamensraeume, namensraum) != std::end(HauptNamensraeume))
        praefix = Praefix(kontext, MarkupNamensraum);
    if (!praefix)
        praefix = Praefix(kontext, u"using:" + namensraum);
    return praefix ? std::optional(Mit(*praefix, name)) : std::nullopt;
}

// Members ---------------------------------------------------------------------------------------

bool Symbole::HatAdd(const ITypeSymbol& typ) {
    if (typ.SpecialType() == SpecialType::String || !typ.As<INamedTypeSymbol>())
        return false;
    for (ITypeSymbol t = typ; t; t = t.BaseType())
        for (const ISymbol& glied : t.GetMembers(u"Add"))
            if (const auto methode = glied.As<IMethodSymbol>();
                methode && !methode.IsStatic() && IstOeffentlich(methode) && methode.Parameters().size() == 1)
                return true;
    return false;
}

IFieldSymbol Symbole::Feld(const ITypeSymbol& typ, std::u16string_view name) {
    const std::u16string feldname = std::u16string(name) + u"Property";
    for (ITypeSymbol t = typ; t; t = t.BaseType())
        for (const ISymbol& glied : t.GetMembers(feldname))
            if (const auto feld = glied.As<IFieldSymbol>();
                feld && feld.IsStatic() && IstOeffentlich(feld) && Typkunde::TervanPropertyTyp(feld.Type()))
                return feld;
    return {};
}

std::vector<LxEigenschaft> Symbole::Eigenschaften(const ITypeSymbol& typ) {
    std::vector<LxEigenschaft> eigenschaften;
    std::unordered_set<std::u16string_view> gesehen;
    FuerGlieder(typ, [&](const ISymbol& glied) {
        const auto p = glied.As<IPropertySymbol>();
        // The name is noted last, so a private or static member doesn't block the public one of a
        // base. It is noted before the tests below, so a property that isn't listed still hides
        // its namesakes further up.
        if (!p || p.IsStatic() || p.IsIndexer() || !IstOeffentlich(p) || !gesehen.insert(p.Name()).second)
            return false;
        const bool hatSetter = IstOeffentlich(p.SetMethod());
        // Being filled counts only without a public setter; with one, the value is assigned even
        // if its type has an Add.
        const bool sammlung =
            !hatSetter && (HatAdd(p.Type()) || p.Type().ToDisplayString() == u"Tervan.UI.ResourceDictionary");
        // A property with a public init-only setter appears only if it is registered, and then as
        // read-only.
        const bool abhaengig = static_cast<bool>(Feld(typ, p.Name())), setzbar = hatSetter && !p.IsInitOnly();
        if (setzbar || sammlung || abhaengig)
            eigenschaften.push_back({p.Name(), p.Type(), p, abhaengig, sammlung, !setzbar && !sammlung});
        return false;
    });
    return eigenschaften;
}

std::optional<LxEigenschaft> Symbole::Eigenschaft(const ITypeSymbol& typ, std::u16string_view name) {
    const auto alle = Eigenschaften(typ);
    if (auto p = std::ranges::find(alle, name, &LxEigenschaft::Name); p != alle.end())
        return *p;
    const IFieldSymbol feld = Feld(typ, name);
    if (!feld)
        return std::nullopt;
    // The name is cut from the field's own, because the result holds a view and the caller's
    // `name` may not live as long: WidthProperty, cut to the 5 letters of Width.
    return LxEigenschaft{feld.Name().substr(0, name.size()), Typkunde::TervanPropertyTyp(feld.Type()), feld,
                         true};
}

std::vector<ISymbol> Symbole::Ereignisse(const ITypeSymbol& typ) {
    std::vector<ISymbol> ereignisse;
    std::unordered_set<std::u16string_view> gesehen;
    FuerGlieder(typ, [&](const ISymbol& glied) {
        if (!IstOeffentlich(glied))
            return false;
        const auto feld = glied.As<IFieldSymbol>();
        const bool geroutet = feld && feld.IsStatic() && feld.Name().size() >= 5 &&
                              feld.Name().ends_with(u"Event") && Typkunde::RoutedArgs(feld.Type());
        const bool einfach = glied.Kind() == SymbolKind::Event && !glied.IsStatic();
        // The event Click and the field ClickEvent share the name Click, so only the one met first
        // is listed.
        if ((geroutet || einfach) && gesehen.insert(Ereignisname(glied)).second)
            ereignisse.push_back(glied);
        return false;
    });
    return ereignisse;
}

// A symbol that isn't an event must come from Ereignisse, which has checked the ending "Event";
// its 5 letters are cut off here without another look.
std::u16string_view Symbole::Ereignisname(const ISymbol& ereignis) {
    const std::u16string_view name = ereignis.Name();
    return ereignis.Kind() == SymbolKind::Event ? name : name.substr(0, name.size() - 5);
}

std::vector<LxAngehaengt> Symbole::Angehaengte(const Compilation& kompilation,
                                               const std::vector<std::u16string_view>& namensraeume) {
    std::vector<LxAngehaengt> alle;
    for (const std::u16string_view name : namensraeume) {
        // Building calls Typen, which fills another map of the same Speicher, so the nested Hole
        // doesn't touch the map in use here.
        const auto liste = Hole(kompilation.Beiwerk<Speicher>().Angehaengte, name,
                                [&] { return SammleAngehaengte(*Typen(kompilation, name)); });
        alle.insert(alle.end(), liste->begin(), liste->end());
    }
    return alle;
}

const std::vector<LxThemeSchluessel>& Symbole::ThemeSchluessel(const Compilation& kompilation) {
    auto& gemerkte = kompilation.Beiwerk<Speicher>().ThemeSchluessel;
    if (!gemerkte) {
        std::vector<LxThemeSchluessel> schluessel;
        for (const std::u16string_view name : HauptNamensraeume) {
            const auto typen = Typen(kompilation, name);
            for (const INamedTypeSymbol& typ : *typen)
                SammleThemeSchluessel(typ, std::u16string(typ.Name()), 0, schluessel);
        }
        gemerkte = std::move(schluessel);
    }
    return *gemerkte;
}

} // namespace Tervan::UI::Larix::Sprachserver
