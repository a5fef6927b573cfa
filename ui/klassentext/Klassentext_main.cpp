// klassentext SYSTEM FRAMEWORK TARGET: writes the framework's classes as C# declarations, for the language
// server, which links no UI. They follow the text FRAMEWORK, which has by hand what C# asks for in another
// form than C++ does: what is declared whole there or in SYSTEM is not written again, what is `partial` goes
// on here.
#include "basis/dateien/Datei.h"
#include "basis/objekte/Aufzaehlung.h"
#include "basis/text/Text.h"
#include "ui/larix/LarixLaufzeit.h"
#include "ui/themes/Fluent.h"
#include "ui/themes/Themenwert.h"

#include <iostream>
#include <map>
#include <regex>
#include <set>

using namespace Tervan;
using namespace Tervan::UI;

namespace {

/// Classes that are not for pages: where one is asked for, any object will do.
bool IstIntern(std::string_view raum) {
    // Compares beginnings, so what lies below one of these namespaces counts as well:
    // "Tervan.UI.Markup.Laufzeit" is internal like "Tervan.UI.Markup".
    for (std::string_view r : {"Tervan.UI.Hosts", "Tervan.UI.Automation", "Tervan.UI.Dienste",
                               "Tervan.UI.Markup", "Tervan.UI.Raster"})
        if (raum.starts_with(r))
            return true;
    // A class outside Tervan.UI, or one with no namespace, ends here as internal and shows up in
    // C# as object.
    return !raum.starts_with("Tervan.UI");
}

// Reduces a C++ type to its bare name, which is what the maps are keyed by: "const Tervan::UI::X&"
// gives "Tervan::UI::X". The result is a view into the caller's text and must not outlive it.
std::string_view OhneEnde(std::string_view text) {
    while (!text.empty() && (text.back() == ' ' || text.back() == '&' || text.back() == '*'))
        text.remove_suffix(1);
    while (text.starts_with(' '))
        text.remove_prefix(1);
    return text.starts_with("const ") ? text.substr(6) : text;
}

/// The arguments of a template.
std::vector<std::string_view> Argumente(std::string_view cpp) {
    std::vector<std::string_view> alle;
    // Without a '<', find gives npos and the sum wraps to 0. The loop's condition then fails at
    // once, and the empty result tells Form that this is no template.
    size_t anfang = cpp.find('<') + 1;
    int tiefe = 0;
    for (size_t i = anfang; anfang && i < cpp.size(); i++) {
        if (cpp[i] == '<' || cpp[i] == '(')
            tiefe++;
        // Looks at the depth before the '>' is counted below. In "A<int, B<x, y>>" the comma after
        // int is at depth 0 and ends an argument, the one after x is at depth 1 and doesn't. The
        // first '>' still sees 1, the last sees 0 and ends "B<x, y>". Parentheses count too, so a
        // function type stays whole.
        if ((cpp[i] == ',' && !tiefe) || (cpp[i] == '>' && !tiefe)) {
            if (i > anfang)
                alle.push_back(OhneEnde(cpp.substr(anfang, i - anfang)));
            anfang = i + 1;
        }
        if (cpp[i] == '>' || cpp[i] == ')')
            tiefe--;
    }
    return alle;
}

// Gathers what is known by hand and by registration, then collects the C# text for each namespace
// in raeume_. Schreibe is meant for one call on an object, as raeume_ is added to and not cleared.
// The entries of the class lists are held by pointer and view, so they have to outlive this.
class Klassentext {
public:
    explicit Klassentext(std::initializer_list<std::string> vonHand) {
        // The order of the texts counts: LiesVonHand keeps the first declaration of a name, so an
        // earlier text wins over a later one.
        for (const std::string& text : vonHand)
            LiesVonHand(text);
        for (auto* liste = Klassenliste::Erste; liste; liste = liste->Naechste) {
            for (const Klasseneintrag& k : liste->Klassen)
                klassen_[std::string(k.Cpp)] = &k;
            for (const Argumentklasse& a : liste->Argumente)
                argumente_[std::string(a.Cpp)] = a.Basis;
        }
    }

    std::string Schreibe() {
        // Classes go first, since writing them is what fills werte_ with the values their members
        // name. The loop below would otherwise find nothing to do.
        for (const auto& [cpp, klasse] : klassen_)
            if (!IstIntern(Raum(klasse->Klasse())) && !IstFertig(Name(klasse->Klasse())))
                SchreibeKlasse(*klasse);
        // Their bases may be new again.
        for (std::set<std::string> erledigt; !werte_.empty();) {
            // A copy, not a reference: the next line erases the element that both parts come from.
            const auto [cpp, typ] = *werte_.begin();
            werte_.erase(werte_.begin());
            // Benannter may enter a name again after it was taken out, as when two kinds of event
            // arguments share a base. Without this set the base would be declared twice.
            if (erledigt.insert(cpp).second)
                SchreibeWert(cpp, typ);
        }
        SchreibeThema();
        std::string text;
        // Each namespace gets one block, and the map sorts them, so the order of the blocks
        // doesn't depend on the order of registration.
        for (const auto& [raum, klassen] : raeume_)
            text += "namespace " + raum + " {\n" + klassen + "}\n";
        return text;
    }

private:
    // Ganz means that the declaration isn't partial, so nothing may be added to it. Voll is the
    // name to use from anywhere, with its namespace.
    struct Vonhand {
        std::string Voll;
        bool Ganz = false, Intern = false, HatKonstruktor = false;
    };

    void LiesVonHand(const std::string& text) {
        // Groups: 2 is a namespace at the beginning of a line, 3 and 4 the words internal and
        // partial, 5 the type's name, 6 its one type parameter, 7 the name of a delegate. A
        // delegate never matches group 4 and so counts as whole.
        static const std::regex muster(
            R"((^|\n)namespace ([\w.]+)|(internal )?(partial )?(?:class|struct|interface|enum) (\w+)(<\w+>)?|delegate [\w.<>]+ (\w+))");
        std::string raum;
        // A namespace holds for the names after it until the next one comes. A generic type is
        // entered with object as its argument: "class Foo<T>" in namespace A becomes
        // "A.Foo<object>", a name that can stand in any declaration.
        for (std::sregex_iterator i(text.begin(), text.end(), muster), ende; i != ende; ++i)
            if ((*i)[2].matched)
                raum = (*i)[2];
            else if (std::string name = (*i)[5].matched ? (*i)[5] : (*i)[7]; !vonHand_.contains(name))
                vonHand_[name] = {.Voll = raum + "." + name + ((*i)[6].matched ? "<object>" : ""),
                                  .Ganz = !(*i)[4].matched,
                                  .Intern = (*i)[3].matched,
                                  .HatKonstruktor = text.find("public " + name + "(") != text.npos};
    }
    // False for a partial declaration as well as for an unknown name: in both cases the class
    // still has to be written.
    bool IstFertig(const std::string& name) const {
        auto v = vonHand_.find(name);
        return v != vonHand_.end() && v->second.Ganz;
    }

    static std::string Name(const Typ& typ) { return NachUtf8(typ.Name()); }
    static std::string Raum(const Typ& typ) { return NachUtf8(typ.Namensraum()); }

    /// A class or value by its C++ name, as C# names it.
    std::string Benannter(std::string_view cpp, const Typ* typ) {
        // The keys have to match the registered spelling letter for letter, hence "short unsigned
        // int" and not "unsigned short". C# long has 64 bits, so the "long int" entries fit where
        // C++ long has 64 too.
        static const std::map<std::string_view, std::string_view> worte = {{"bool", "bool"},
                                                                           {"char16_t", "char"},
                                                                           {"float", "float"},
                                                                           {"double", "double"},
                                                                           {"signed char", "sbyte"},
                                                                           {"unsigned char", "byte"},
                                                                           {"short int", "short"},
                                                                           {"short unsigned int", "ushort"},
                                                                           {"int", "int"},
                                                                           {"unsigned int", "uint"},
                                                                           {"long int", "long"},
                                                                           {"long unsigned int", "ulong"},
                                                                           {"Tervan::Objekt", "object"}};
        // The order of the lookups matters: C# words, then what is written by hand, then
        // registered classes. What is left is taken for a value and noted for SchreibeWert.
        if (auto wort = worte.find(cpp); wort != worte.end())
            return std::string(wort->second);
        // Without a ':' the sum wraps to 0 and the whole text is the name.
        const std::string name(cpp.substr(cpp.rfind(':') + 1));
        if (auto v = vonHand_.find(name); v != vonHand_.end())
            return "global::" + v->second.Voll;
        auto klasse = klassen_.find(std::string(cpp));
        if (klasse != klassen_.end()) {
            const std::string raum = Raum(klasse->second->Klasse());
            return IstIntern(raum) ? "object" : "global::" + raum + "." + name;
        }
        // Keeps the first type that isn't null. An event may name a value first, with null, and a
        // property may bring its type later; SchreibeWert needs that type to list an enumeration's
        // members.
        if (const Typ*& platz = werte_[std::string(cpp)]; !platz)
            platz = typ;
        return "global::" + RaumVon(cpp) + "." + name;
    }
    // Used both where a value is named and where it is declared, so the two agree on the
    // namespace. "Tervan::UI::Media::X" gives "Tervan.UI.Media".
    static std::string RaumVon(std::string_view cpp) {
        std::string raum(cpp.substr(0, cpp.rfind("::")));
        for (size_t i; (i = raum.find("::")) != raum.npos;)
            raum.replace(i, 2, ".");
        return raum == "Tervan.Global.Grafik" ? "Tervan.UI.Media"
                                              : raum; // points and the like: pages know them there
    }

    /// Any type, as C# names it.
    std::string Form(std::string_view cpp, const Typ* typ = nullptr) {
        cpp = OhneEnde(cpp);
        // Strings have to be caught before the arguments are looked at, as they are templates too
        // and would end up as object.
        if (cpp.starts_with("std::__cxx11::basic_string<char16_t") ||
            cpp.starts_with("std::basic_string_view"))
            return "string";
        const auto argumente = Argumente(cpp);
        if (argumente.empty())
            return Benannter(cpp, typ);
        // The wrapper vanishes, as a C# class type is a reference anyway. Whether null is allowed
        // isn't said here: the callers add the "?" with the help of IstVerweis.
        if (cpp.starts_with("Tervan::Ref<") || cpp.starts_with("Tervan::Schwach<"))
            return Form(argumente[0], typ);
        // "std::optional<int>" becomes "int?". IstVerweis is false for an optional, so no caller
        // adds a second "?".
        if (cpp.starts_with("std::optional<"))
            return Form(argumente[0], typ) + "?";
        if (cpp.starts_with("std::vector<") || cpp.starts_with("std::span<"))
            return "global::System.Collections.Generic.IReadOnlyList<" + Form(argumente[0], typ) + ">";
        return "object";
    }
    static bool IstVerweis(std::string_view cpp) {
        return cpp.starts_with("Tervan::Ref<") || cpp.starts_with("Tervan::Schwach<");
    }

    void SchreibeKlasse(const Klasseneintrag& k) {
        const Typ& typ = k.Klasse();
        zeilen_.clear();
        // The class's own name counts as taken from the start, because C# allows no member that is
        // named like its enclosing type.
        schon_ = {Name(typ)};
        for (auto* glied = typ.ErstesGlied(); glied; glied = glied->Naechstes())
            if (auto* e = dynamic_cast<const TervanProperty<>*>(glied))
                SchreibeEigenschaft(k, *e);
            else if (auto* ereignis = dynamic_cast<const RoutedEvent<>*>(glied))
                SchreibeEreignis(k, NachUtf8(ereignis->Name()));
        // Comes after the registered members, so a property written from its registration isn't
        // declared again. SchreibeEreignis enters no name in schon_: the C# event itself is
        // written here, beside the field of the routed one.
        for (const EinfachesGlied& glied : k.Glieder)
            if (schon_.insert(NachUtf8(glied.Name)).second)
                SchreibeGlied(glied);
        const auto v = vonHand_.find(Name(typ));
        const bool istVonHand = v != vonHand_.end();
        // A C# class without a constructor gets a public one by itself, and pages could then
        // create what can't be created. Protected keeps it open to derived classes. A public
        // constructor written by hand makes this needless.
        if (!k.Erzeuge && !(istVonHand && v->second.HatKonstruktor))
            Zeile("protected " + Name(typ) + "() { }");

        std::string kopf;
        auto merkmal = [&](const char* name, std::u16string_view text) {
            if (text.empty())
                return;
            // Quotes and backslashes would end or change the C# literal: a"b becomes a\"b. Going
            // byte by byte is fine, as neither byte occurs inside a longer UTF-8 sequence.
            std::string maskiert;
            for (char c : NachUtf8(text))
                maskiert += c == '"' || c == '\\' ? std::string{'\\', c} : std::string{c};
            kopf += std::string("    [global::") + name + "(\"" + maskiert + "\")]\n";
        };
        merkmal("Tervan.UI.Markup.ContentProperty", k.Inhalt);
        merkmal("Tervan.UI.Markup.AblageVorgabe", k.Ablage);
        merkmal("System.ComponentModel.DefaultEvent", k.Standardereignis);
        // A default event that doesn't exist ends the run here. The text is complete before main
        // replaces the target, so the old target stays.
        if (!k.Standardereignis.empty() && !HatEreignis(typ, NachUtf8(k.Standardereignis)))
            throw InvalidOperationException(typ.VollerName() + u" hat kein Ereignis " +
                                            std::u16string(k.Standardereignis) + u".");
        std::string basis;
        if (typ.Basis() && *typ.Basis() != Objekt::Klasse())
            basis = Benannter(BasisVon(typ), nullptr);
        // Parts of a partial class must not differ in their access, so internal is taken over from
        // the part by hand. A base that comes out as object is left out, since C# implies it.
        raeume_[Raum(typ)] += kopf + (istVonHand && v->second.Intern ? "    internal" : "    public") +
                              " partial class " + Name(typ) +
                              (basis.empty() || basis == "object" ? "" : " : " + basis) + " {\n" + zeilen_ +
                              "    }\n";
    }
    // A type knows its base only as a Typ, while the map goes by C++ names, hence the search. The
    // type must have a base. One that isn't registered is given as Tervan::Objekt, which leads to
    // no base in the C# text.
    std::string_view BasisVon(const Typ& typ) const {
        for (const auto& [cpp, klasse] : klassen_)
            if (klasse->Klasse() == *typ.Basis())
                return cpp;
        return "Tervan::Objekt";
    }
    // Inherited events count, too: every registered class that the type is one of is searched, for
    // a simple member that can be subscribed to and for a field such as "ClickEvent" for "Click".
    bool HatEreignis(const Typ& typ, const std::string& name) const {
        for (const auto& [cpp, k] : klassen_)
            if (typ.IstEin(k->Klasse())) {
                for (const EinfachesGlied& glied : k->Glieder)
                    if (glied.Abonniere && NachUtf8(glied.Name) == name)
                        return true;
                if (!Feldwert(*k, name + "Event").empty())
                    return true;
            }
        return false;
    }
    void Zeile(const std::string& text) { zeilen_ += "        " + text + "\n"; }

    /// What a registered property or event holds, in its C++ form.
    static std::string_view Feldwert(const Klasseneintrag& k, const std::string& feld) {
        // For a field of the form "TervanProperty<float>" this gives "float". The callers take an
        // empty result as a sign to write nothing. A form without template arguments makes at(0)
        // throw.
        for (const Feldform& f : k.Felder)
            if (NachUtf8(f.Name) == feld)
                return Argumente(f.Cpp).at(0);
        return {};
    }

    void SchreibeEigenschaft(const Klasseneintrag& k, const TervanProperty<>& e) {
        const std::string name = NachUtf8(e.Name());
        const std::string_view cpp = Feldwert(k, name + "Property");
        if (cpp.empty()) // not for others
            return;
        // The value's type goes along so that Benannter can note it: an enumeration first met here
        // gets its members later.
        std::string t = Form(cpp, &e.Werttyp());
        if (IstVerweis(cpp) && Markup::Laufzeit::LarixEigenschaft{.Feld = &e}.NimmtNull())
            t += "?";
        Zeile("public static readonly global::Tervan.UI.TervanProperty<" + t + "> " + name + "Property;");
        if (e.ReadOnly())
            Zeile("internal static readonly global::Tervan.UI.TervanPropertyKey " + name + "PropertyKey;");
        // An attached property has no C# property of its own but a pair of static methods, GetX
        // and SetX. Its name isn't entered in schon_, so a simple member of that name can still be
        // written.
        if (e.Attached()) {
            const std::string element = "(global::Tervan.UI.TervanObject element";
            // Throwing null is a body that compiles for any return type, so no value has to be
            // made up.
            Zeile("public static " + t + " Get" + name + element + ") { throw null; }");
            if (!e.ReadOnly())
                Zeile("public static void Set" + name + element + ", " + t + " wert) { }");
        } else if (schon_.insert(name).second) {
            Zeile("public " + t + " " + name + " { get { throw null; } " +
                  (e.ReadOnly() ? "}" : "set { } }"));
        }
    }

    void SchreibeEreignis(const Klasseneintrag& k, const std::string& name) {
        const std::string_view cpp = Feldwert(k, name + "Event");
        if (cpp.empty())
            return;
        std::string argumente = Form(cpp);
        // Internal classes come out of Form as object, too, and get the same general arguments.
        if (argumente == "object") // of a template, which has no name in C#
            argumente = "global::Tervan.UI.Ereignisse.RoutedEventArgs";
        Zeile("public static readonly global::Tervan.UI.Ereignisse.RoutedEvent<" + argumente + "> " + name +
              "Event;");
    }

    void SchreibeGlied(const EinfachesGlied& glied) {
        const std::string name = NachUtf8(glied.Name);
        if (glied.Abonniere)
            return Zeile("public event " + Handler(Argumente(glied.Cpp)) + " " + name +
                         " { add { } remove { } }");
        std::string t = Form(glied.Cpp, &glied.Werttyp());
        // Here Form has named the type of one item. The property has no setter: the collection is
        // filled, not replaced.
        if (glied.Fuege)
            return Zeile("public global::System.Collections.ObjectModel.ObservableCollection<" + t + "> " +
                         name + " { get { throw null; } }");
        // A reference is always nullable here, unlike a registered property, which is asked
        // whether it takes null.
        Zeile("public " + t + (IstVerweis(glied.Cpp) ? "? " : " ") + name +
              " { get { throw null; } set { } }");
    }
    /// The sender comes first; several things that an event tells travel together.
    std::string Handler(const std::vector<std::string_view>& argumente) {
        std::string handler = "global::System.EventHandler", mehr;
        // The first argument is the sender only if it is a registered class; otherwise it is
        // something the event tells. With a registered X, (X) gives EventHandler, (X, int) gives
        // EventHandler<int>, and (X, int, float) gives EventHandler<(int, float)>.
        const bool sender = !argumente.empty() && klassen_.contains(std::string(argumente[0]));
        for (size_t i = sender ? 1 : 0; i < argumente.size(); i++)
            mehr += (mehr.empty() ? "" : ", ") + Form(argumente[i]);
        if (mehr.empty())
            return handler;
        // No single name from Form contains ", ", so finding one means that several were joined
        // and need the parentheses of a tuple.
        return handler + "<" + (mehr.find(", ") == mehr.npos ? mehr : "(" + mehr + ")") + ">";
    }

    /// An enumeration, a structure, or the arguments of an event.
    void SchreibeWert(const std::string& cpp, const Typ* typ) {
        const std::string name = cpp.substr(cpp.rfind(':') + 1);
        std::string& raum = raeume_[RaumVon(cpp)];
        // Asked first, as event arguments come with a null type and would otherwise be written as
        // a structure. Naming their base may add it to werte_, which the loop in Schreibe then
        // works off.
        if (auto args = argumente_.find(cpp); args != argumente_.end()) {
            raum += "    public partial class " + name + " : " +
                    (args->second.empty() ? "global::System.EventArgs" : Benannter(args->second, nullptr)) +
                    " { internal " + name + "() { } }\n"; // only its event makes them
        } else if (const Aufzaehlung* a = typ ? typ->Mitglieder() : nullptr) {
            raum += std::string(a->Flaggen ? "    [global::System.Flags]\n" : "") + "    public enum " +
                    name + " {";
            // Names and values go together by position, so there must be at least as many values
            // as names. "OneWay, TwoWay" with 0 and 1 gives "{ OneWay = 0, TwoWay = 1 }"; Trimme
            // removes the space after the comma.
            auto namen = Teile(a->Namen, u',');
            for (size_t i = 0; i < namen.size(); i++)
                raum += std::string(i ? ", " : " ") + NachUtf8(Trimme(namen[i])) + " = " +
                        std::to_string(a->Werte[i]);
            raum += " }\n";
        } else {
            raum += "    public partial struct " + name + " { }\n";
        }
    }

    /// The keys of the theme: "Fluent.Rand" is Fluent.Farben.Rand and ThemeFarben.Rand, "Theme.ZeileUeber" is
    /// ThemeFarben.ZeileUeber, a size belongs to ThemeMasse.
    void SchreibeThema() {
        std::string palette, farben, masse, allgemein;
        for (const auto* schluessel : Themes::Themenwert::Schluessel()) {
            const std::string ganz = NachUtf8(schluessel->Name());
            const bool istPalette = ganz.starts_with("Fluent."), istAllgemein = ganz.find('.') == ganz.npos;
            if (!istPalette && !istAllgemein && !ganz.starts_with("Theme."))
                continue; // a class has it for itself
            // A key says nothing of its value's type, so the light theme is asked for an example.
            // A key without a value there is declared as a brush.
            const Ref<Objekt>* wert = Themes::Fluent::Hell().Ressourcen->Suche(*schluessel);
            const bool istMass = wert && *wert && !Als<Media::Brush>(*wert);
            static const std::map<std::string, std::string> worte = {
                {"Boolean", "bool"}, {"Int32", "int"}, {"Double", "double"}, {"String", "string"}};
            std::string typ = "global::Tervan.UI.Media.Brush";
            if (istMass) {
                const Typ& t = (*wert)->GetType();
                const auto wort = worte.find(Name(t));
                typ = wort != worte.end()
                          ? wort->second
                          : "global::" + (Raum(t).empty() ? "Tervan.UI" : Raum(t)) + "." + Name(t);
            }
            // Cuts after the first dot: "Fluent.Rand" becomes "Rand". A name without a dot stays
            // whole, as npos + 1 is 0. The "null!" keeps C# from warning about a null in a field
            // that isn't nullable.
            const std::string feld = "public static readonly global::Tervan.UI.RessourcenSchluessel<" + typ +
                                     "> " + ganz.substr(ganz.find('.') + 1) + " = null!; ";
            if (istAllgemein)
                allgemein += feld;
            else
                (istMass ? masse : farben) += feld;
            // Added to what went into farben above, so such a colour is declared in both classes.
            // A size from the palette stands in ThemeMasse alone.
            if (istPalette && !istMass)
                palette += feld;
        }
        raeume_["Tervan.UI"] += "    public partial class Theme { " + allgemein + "}\n";
        raeume_["Tervan.UI.Themes"] +=
            "    public static class ThemeFarben { " + farben + "}\n    public static class ThemeMasse { " +
            masse + "}\n    public static class Fluent { public static class Farben { " + palette + "} }\n";
    }

    std::map<std::string, const Klasseneintrag*, std::less<>>
        klassen_; // by their C++ names, as all that follow
    std::map<std::string, std::string_view, std::less<>> argumente_;
    std::map<std::string, const Typ*> werte_; // still to be written; null where only an event names them

    std::map<std::string, Vonhand, std::less<>> vonHand_; // by their simple names
    // Finished declarations by C# namespace; classes, values and the theme all add to it.
    std::map<std::string, std::string> raeume_;
    // The members of the class being written, as is schon_ for their names; SchreibeKlasse resets
    // both.
    std::string zeilen_;
    std::set<std::string> schon_;
};

std::string Lies(const char* pfad) {
    const Bytes daten = LiesDatei(VonUtf8(pfad), 1 << 24);
    return {daten.begin(), daten.end()};
}

} // namespace

int main(int anzahl, char** argumente) {
    if (anzahl != 4) {
        std::cerr << "klassentext SYSTEM FRAMEWORK TARGET\n";
        return 2;
    }
    try {
        const std::string framework = Lies(argumente[2]);
        // SYSTEM comes first, so its declarations win, but it only serves to know the names: the
        // target gets FRAMEWORK's text and, after it, what was generated.
        const std::string text = framework + Klassentext({Lies(argumente[1]), framework}).Schreibe();
        ErsetzeDatei(VonUtf8(argumente[3]), AlsBytes(text));
    } catch (const Ausnahme& fehler) {
        std::cerr << fehler.what() << '\n';
        return 1;
    }
    return 0;
}
