/*
 * Offers what can follow the name of a markup extension: resources, element names, static members,
 * template properties and the parts of a binding. InErweiterung splits the typed text into the
 * extension's name and its last argument, sets sammler_ to the place of that argument's value, and
 * hands over to the method for the extension. For a binding path, Bindungsquelle first finds the
 * type the path begins at, GehePfad follows the finished steps, and Lesbare lists the members of
 * the type reached. An empty type means unknown throughout, and then no members are offered.
 */
#include "basis/dateien/Pfad.h"
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "larix/dokument/ErweiterungsLeser.h"
#include "larix/dokument/Namensraeume.h"
#include "larix/server/Vervollstaendigung.h"

/// What can stand in a markup extension, behind its name.
namespace Tervan::UI::Larix::Sprachserver {

using namespace CSharp;

namespace {

// The order in here has no effect on the list, because Pfadglieder sorts them by name.
constexpr std::u16string_view Bindungsargumente[] = {
    u"Path",   u"Mode",        u"Converter",      u"FallbackValue", u"TargetNullValue",
    u"Source", u"ElementName", u"RelativeSource", u"Validierung",   u"ValidatesOnExceptions"};
constexpr std::u16string_view Bindungsarten[] = {u"OneWay", u"TwoWay", u"OneTime", u"OneWayToSource"};
// Each step of a path collects the members of a whole type hierarchy, so GehePfad gives up on
// longer paths.
constexpr size_t MaxStufen = 64;

// The colon belongs to it, so that the name is read together with its prefix.
bool IstErweiterungsname(char16_t c) { return c == u':' || c == u'_' || IstBuchstabe(c) || IstZiffer(c); }

/// Where the word behind the last dot begins.
size_t HinterPunkt(std::u16string_view wert) { return wert.rfind(u'.') + 1; } // npos + 1 is 0

} // namespace

// `klammer` is the index of the opening brace in the typed text. For "{Binding Path=Na" it is 0:
// the name is "Binding", and the last argument has the key "Path" and the value "Na".
void Vervollstaendigung::InErweiterung(size_t klammer) {
    const std::u16string_view rest = kontext_.Getippt.substr(klammer + 1);
    const std::u16string_view name =
        rest.substr(0, std::ranges::find_if_not(rest, IstErweiterungsname) - rest.begin());
    // Without a colon this is npos, and npos + 1 is 0, so the whole name is the local one.
    const size_t punkte = name.find(u':');
    const std::u16string_view lokal = name.substr(punkte + 1);
    // Decided by the namespace behind the prefix, so the markup may choose any prefix for it.
    const bool istX = punkte != name.npos && kontext_.Namensraum(name.substr(0, punkte)) == XNamensraum;
    Argument argument =
        LetztesArgument(rest.substr(name.size()), kontext_.Anfang + klammer + 1 + name.size());
    // A new collector, because just the value of this argument is to be replaced, not the whole
    // attribute value. Whatever the old one held is gone.
    sammler_ = Ab(argument.WertAnfang);
    // Comes before the test for a compilation, since the names are taken from the finds of the
    // translator.
    if (istX && lokal == u"Reference")
        return Namen(argument);
    if (!kompilation_)
        return;
    if (istX) {
        if (lokal == u"Static")
            Statisches(argument);
    } else if (lokal == u"StaticResource" || lokal == u"DynamicResource") {
        // `klammer` is the inner brace here. The outer brace is cut off and the last argument
        // read, which gives the key "Converter" in this example. Its place isn't used, hence the
        // 0. For an outermost extension the text in front is empty, and so is the key.
        const Text davor = kontext_.Getippt.substr(0, klammer); // of a binding: "{Binding Name, Converter="
        Ressourcen(argument, lokal == u"DynamicResource",
                   davor.empty() ? Text() : LetztesArgument(davor.substr(1), 0).Schluessel);
    } else if (lokal == u"TemplateBinding") {
        Vorlagenwerte(argument);
    } else if (lokal == u"RelativeSource") {
        RelativeQuelle(argument);
    } else if (lokal == u"Binding") {
        Bindung(argument);
    }
}

/// The one that the text ends in. `anfang` is the text's place in the document.
Vervollstaendigung::Argument Vervollstaendigung::LetztesArgument(Text text, size_t anfang) {
    // Start of the current argument. It moves behind a comma only if that is outside of quotes and
    // nested braces: in "A, B={C D, E" the second comma is at depth 1, so the argument is " B={C
    // D, E".
    size_t von = 0;
    int tiefe = 0;
    char16_t zitat = 0;
    for (size_t i = 0; i < text.size(); i++) {
        const char16_t c = text[i];
        // The character behind a backslash is skipped, so an escaped quote, brace or comma has no
        // effect.
        if (c == u'\\')
            i++;
        else if (zitat)
            zitat = c == zitat ? u'\0' : zitat;
        else if (c == u'"' || c == u'\'')
            zitat = c;
        else if (c == u'{' || c == u'}')
            tiefe += c == u'{' ? 1 : -1;
        else if (c == u',' && tiefe == 0)
            von = i + 1;
    }
    const std::u16string_view argument = text.substr(von);
    // Without "=" the argument is positional: the key is empty and the value begins at its start.
    const size_t gleich = argument.find(u'=');
    size_t wert = gleich == text.npos ? 0 : gleich + 1;
    // Spaces in front of the value are passed over, so that they remain when the word is replaced.
    while (wert < argument.size() && IstWhiteSpace(argument[wert]))
        wert++;
    // For "Name, Mode=Tw" at place 100 the argument starts at 5 and its value 6 further on, so
    // WertAnfang is 111. Erstes tells whether a comma came before, also for an argument with a
    // key.
    return {gleich == text.npos ? Text() : Trimme(argument.substr(0, gleich)), argument.substr(wert),
            anfang + von + wert, von == 0};
}

/// Of the innermost element around the cursor that the translator knows.
const ElementKontext* Vervollstaendigung::Umgebung() const {
    // Goes from the innermost open tag outwards and passes over tags without an entry, matching by
    // where the name begins. The result points into the finds and isn't the caller's to free; it
    // is null if no open tag is known.
    for (size_t i = kontext_.Offen.size(); i-- > 0;) {
        const Ort ort = sicht_.Analyse->Stand->Ort(kontext_.Offen[i].NameAnfang);
        const auto& elemente = sicht_.Funde->Elemente();
        if (const auto e = std::ranges::find(elemente, ort, &ElementKontext::Ort); e != elemente.end())
            return &*e;
    }
    return nullptr;
}

/// One that gets another name keeps its value.
void Vervollstaendigung::ArgumentNeu(Text name, std::u16string detail, std::u16string sortierung) {
    // Only a "=" right behind the cursor counts. Then just the name is inserted, otherwise "Mode="
    // with the cursor behind it. The label shows the "=" in both cases.
    const Text danach = Text(sicht_.Analyse->Stand->Text).substr(sicht_.Offset);
    const std::u16string label = std::u16string(name) + u'=';
    sammler_.Neu(label, VorschlagWort, std::move(detail),
                 danach.starts_with(u'=') ? std::u16string(name) : label + u"$0", std::move(sortierung));
}

// Names and members ---------------------------------------------------------------------------------

void Vervollstaendigung::Statisches(const Argument& argument) {
    // What stands before the last dot has to name the type. In "a:Farben.Ro" that is "a:Farben",
    // and only "Ro" gets replaced. With no dot, or one at the very start, there is no type yet.
    const size_t punkt = argument.Wert.rfind(u'.');
    const INamedTypeSymbol typ =
        punkt != Text::npos && punkt > 0
            ? Symbole::LoeseTyp(*kompilation_, kontext_, argument.Wert.substr(0, punkt))
            : INamedTypeSymbol();
    sammler_ = Ab(argument.WertAnfang + HinterPunkt(argument.Wert));
    // As long as no type is found, the types in scope are offered.
    if (!typ)
        return Typen(sammler_, [](const INamedTypeSymbol&) { return true; });
    const int32_t feldart = typ.TypeKind() == TypeKind::Enum ? VorschlagAufzaehlungswert : VorschlagFeld;
    // From the type up to its bases. The collector keeps the first of equal labels, so a member
    // that hides an inherited one wins.
    for (ITypeSymbol t = typ; t; t = t.BaseType())
        for (const ISymbol& glied : t.GetMembers()) {
            if (!glied.IsStatic() || glied.DeclaredAccessibility() != Accessibility::Public)
                continue;
            // A property also needs a public getter, as the extension reads its value.
            const auto p = glied.As<IPropertySymbol>();
            if (const auto feld = glied.As<IFieldSymbol>())
                sammler_.Neu(std::u16string(feld.Name()), feldart, feld.Type().ToDisplayString());
            else if (p && p.GetMethod() && p.GetMethod().DeclaredAccessibility() == Accessibility::Public)
                sammler_.Neu(std::u16string(p.Name()), VorschlagEigenschaft, p.Type().ToDisplayString());
        }
}

// Names belong to a scope, so just those from the scope of the nearest known element are offered.
// Without such an element there is nothing to compare with, and all of them are.
void Vervollstaendigung::Namen(const Argument&) {
    const ElementKontext* element = NaechsterKontext();
    for (const Fund& fund : sicht_.Funde->Funde())
        if (fund.Art == FundArt::Name && (!element || fund.Bereich == element->Bereich))
            sammler_.Neu(fund.Text, VorschlagVariable, fund.Symbol ? fund.Symbol.ToDisplayString() : u"");
}

/// `wofuer` is the argument of a binding that takes the resource, if one does.
void Vervollstaendigung::Ressourcen(const Argument&, bool dynamisch, Text wofuer) {
    const Typ ziel = kontext_.Attribut ? AttributTyp().Typ : Typ();
    // A converter has to have the converter interface, whatever the attribute's type is. A source
    // may be anything. Otherwise the type has to fit the attribute, and a resource of unknown type
    // passes only if the attribute's type is unknown too.
    const auto passt = [&](const Typ& typ) {
        if (wofuer == u"Converter")
            return typ && Uebersetzer::KonverterSchnittstelle(typ);
        return wofuer == u"Source" || !ziel || (typ && Passt(typ, ziel));
    };
    // The keys visible at the element get rank 1 and so stand before the theme's keys with rank 2.
    // A dynamic reference is tested by SchluesselTyp, a static one by Typ, but the detail shows
    // Typ for both.
    if (const ElementKontext* element = NaechsterKontext())
        for (const SchluesselInfo& s : element->Schluessel.Alle())
            if (passt(dynamisch ? s.SchluesselTyp : s.Typ)) {
                std::u16string detail = s.Typ ? s.Typ.ToDisplayString() : u"";
                if (!s.Datei.empty())
                    detail.append(u" – ").append(Pfad::Name(s.Datei));
                sammler_.Neu(s.Name, VorschlagKonstante, std::move(detail), {}, u"1" + s.Name);
            }
    // Theme keys are offered to dynamic references only, and they are written with the main
    // prefix. Their order leaves the prefix out.
    if (dynamisch && haupt_)
        for (const LxThemeSchluessel& s : Symbole::ThemeSchluessel(*kompilation_))
            if (passt(s.Typ))
                sammler_.Neu(Symbole::Mit(*haupt_, s.Name), VorschlagFeld, s.Typ.ToDisplayString(), {},
                             u"2" + s.Name);
}

// Offers nothing outside of a template with a known target. The property's type must be the very
// same as the attribute's; one that merely fits, as for resources, isn't enough.
void Vervollstaendigung::Vorlagenwerte(const Argument&) {
    const ElementKontext* element = NaechsterKontext();
    if (!element || !element->VorlagenZiel)
        return;
    const Typ ziel = kontext_.Attribut ? AttributTyp().Typ : Typ();
    for (const LxEigenschaft& p : Symbole::Eigenschaften(element->VorlagenZiel))
        if (p.Abhaengig && (!ziel || p.Typ == ziel))
            sammler_.Neu(std::u16string(p.Name), VorschlagEigenschaft, p.Typ.ToDisplayString());
}

void Vervollstaendigung::RelativeQuelle(const Argument& argument) {
    if (argument.Schluessel == u"AncestorType") {
        // If the compilation doesn't know this type, the filter lets nothing through.
        const INamedTypeSymbol visual = kompilation_->GetTypeByMetadataName(u"Tervan.UI.Visual");
        return Typen(sammler_, [&](const INamedTypeSymbol& typ) { return visual && Passt(typ, visual); });
    }
    if (!argument.Schluessel.empty())
        return;
    // The mode can be given without a key in the first place only. Behind "{RelativeSource
    // FindAncestor, " just the named arguments are left.
    if (argument.Erstes)
        for (const char16_t* wort : {u"Self", u"TemplatedParent", u"FindAncestor"})
            sammler_.Neu(wort, VorschlagAufzaehlungswert, u"RelativeSource");
    for (const char16_t* wort : {u"AncestorType", u"AncestorLevel"})
        ArgumentNeu(wort, {}, {});
}

// Bindings --------------------------------------------------------------------------------------------

void Vervollstaendigung::Bindung(const Argument& argument) {
    // An argument without a key is treated as the path. For keys not named here, such as
    // FallbackValue, nothing is offered.
    const std::u16string_view schluessel = argument.Schluessel;
    if (schluessel.empty() || schluessel == u"Path")
        Pfadglieder(argument);
    else if (schluessel == u"Mode")
        for (const std::u16string_view art : Bindungsarten)
            sammler_.Neu(std::u16string(art), VorschlagAufzaehlungswert, u"BindingMode");
    else if (schluessel == u"ElementName")
        Namen(argument);
    else if (schluessel == u"Source" || schluessel == u"Converter" || schluessel == u"RelativeSource")
        Quellen(argument);
}

void Vervollstaendigung::Pfadglieder(const Argument& argument) {
    // For "Kunde.Na" this is 6: the path to follow is the first 5 characters, "Kunde", and only
    // "Na" is replaced. Without a dot it is 0, and the members come from the source itself.
    const size_t letztes = HinterPunkt(argument.Wert);
    sammler_ = Ab(argument.WertAnfang + letztes);
    // Behind a comma an argument without a key can't be the path any more, so only argument names
    // follow there.
    if (!argument.Schluessel.empty() || argument.Erstes)
        if (const Typ typ = GehePfad(Bindungsquelle(), argument.Wert.substr(0, letztes ? letztes - 1 : 0)))
            for (const auto& [name, art] : Lesbare(typ))
                sammler_.Neu(std::u16string(name), VorschlagEigenschaft, art.ToDisplayString(), {},
                             std::u16string(u"1").append(name));
    // Behind a dot the text is surely a path, so the argument names are left out. Rank 2 puts them
    // below the members.
    if (argument.Schluessel.empty() && letztes == 0)
        for (const std::u16string_view wort : Bindungsargumente)
            ArgumentNeu(wort, u"Binding", std::u16string(u"2").append(wort));
}

void Vervollstaendigung::Quellen(const Argument& argument) {
    // The label shows the closed extension, while the inserted text has the first tab stop where
    // its argument goes and the last one behind the brace.
    const auto neu = [&](const std::u16string& text, const char16_t* einsetzen) {
        sammler_.Neu(u"{" + text + u"}", VorschlagWort, u"Markup-Erweiterung", u"{" + text + einsetzen);
    };
    if (argument.Schluessel == u"RelativeSource") {
        // The last one ends in "AncestorType=", so the cursor stands where the type has to be
        // written.
        for (const char16_t* art : {u"Self", u"TemplatedParent", u"FindAncestor, AncestorType="})
            neu(std::u16string(u"RelativeSource ") + art, u"$1}$0");
        return;
    }
    neu(u"StaticResource", u" $1}$0");
    if (!x_ || x_->empty())
        return;
    neu(Symbole::Mit(*x_, u"Static"), u" $1}$0");
    if (argument.Schluessel == u"Source")
        neu(Symbole::Mit(*x_, u"Reference"), u" $1}$0");
}

// The first find with this name in the scope decides. If its symbol isn't a named type, the result
// is empty, as it is for an unknown name.
ITypeSymbol Vervollstaendigung::BenannterTyp(Text name) const {
    const ElementKontext* element = NaechsterKontext();
    for (const Fund& fund : sicht_.Funde->Funde())
        if (fund.Art == FundArt::Name && fund.Text == name && (!element || fund.Bereich == element->Bereich))
            return fund.Symbol.As<INamedTypeSymbol>();
    return {};
}

/// What the path of the binding begins at, as the whole value says, also behind the cursor.
ITypeSymbol Vervollstaendigung::Bindungsquelle() const {
    const ElementKontext* element = NaechsterKontext();
    std::u16string wert(kontext_.Attribut ? kontext_.Attribut->Wert : Text());
    // Stands in for the word at the cursor, so that "{Binding Path=, ElementName=Liste}" is read
    // as "{Binding Path=_, ElementName=Liste}". The minimum keeps the place inside the text, also
    // when there is no attribute and the value is empty.
    wert.insert(std::min(kontext_.Getippt.size(), wert.size()), u"_"); // the path may still be empty
    Textfehler fehler;
    if (const auto bindung = ErweiterungsLeser::Lies(wert, fehler)) {
        // An explicit source goes before the data type. A given ElementName settles it even if the
        // name is unknown: the result is then empty, and the data type isn't tried.
        if (const ErwArgument* name = bindung->Hole(u"ElementName"))
            return BenannterTyp(Trimme(name->Text));
        if (const ErwArgument* relativ = bindung->Hole(u"RelativeSource"); relativ && relativ->Erweiterung)
            return RelativerTyp(*relativ->Erweiterung);
        const ErwArgument* quelle = bindung->Hole(u"Source");
        const Erweiterung* e = quelle ? quelle->Erweiterung.get() : nullptr;
        // Reference and StaticResource take their target as the one positional argument, so other
        // shapes aren't looked into.
        if (e && e->Positionen.size() == 1) {
            const std::u16string_view ziel = Trimme(e->Positionen[0].Text);
            if (e->Name == u"Reference" && kontext_.Namensraum(e->Praefix) == XNamensraum)
                return BenannterTyp(ziel);
            if (e->Name == u"StaticResource" && element)
                for (const SchluesselInfo& s : element->Schluessel.Alle())
                    if (s.Name == ziel)
                        return s.Typ;
        }
    } else {
        // While typing, the value often can't be parsed, for instance without its closing brace.
        // Then it is split at the commas, and just ElementName is searched for.
        for (std::u16string_view teil : Teile(wert, u',')) {
            const size_t gleich = teil.find(u'=');
            // The first part still has the name of the extension in front.
            if (gleich != teil.npos && Trimme(teil.substr(0, gleich)).ends_with(u"ElementName"))
                return BenannterTyp(Trimme(teil.substr(gleich + 1, teil.find(u'}') - gleich - 1)));
        }
    }
    return Datentyp();
}

ITypeSymbol Vervollstaendigung::RelativerTyp(const Erweiterung& quelle) const {
    // The mode may be written as the first positional argument or as "Mode=".
    const ErwArgument* modus = quelle.Positionen.empty() ? quelle.Hole(u"Mode") : &quelle.Positionen[0];
    const ElementKontext* element = NaechsterKontext();
    // A given ancestor type is enough, whatever the mode says. FindAncestor without one leaves the
    // type unknown.
    if (const ErwArgument* vorfahr = quelle.Hole(u"AncestorType"))
        return Symbole::LoeseTyp(*kompilation_, kontext_, Trimme(vorfahr->Text));
    if (modus && Gleich(modus->Text, u"Self", GrossKlein::Egal))
        return Elementtyp();
    return modus && element && Gleich(modus->Text, u"TemplatedParent", GrossKlein::Egal)
               ? element->VorlagenZiel
               : Typ();
}

ITypeSymbol Vervollstaendigung::Datentyp() const {
    // The two differ when the element at the cursor is known itself: `element` is then that one,
    // and `umgebung` the nearest known one among the open tags.
    const ElementKontext *element = NaechsterKontext(), *umgebung = Umgebung();
    const Typ typ = Elementtyp();
    // Some attributes bind to the data around the element instead of the element's own. This needs
    // the surrounding data type, the element's type and an attribute; otherwise the data type of
    // the nearest element is taken.
    const bool aussen = umgebung && umgebung->DatenTyp && typ && kontext_.Attribut &&
                        Typkunde::Zu(*kompilation_).Von(typ).BindetAussen(kontext_.Attribut->Name);
    return aussen ? umgebung->DatenTyp : element ? element->DatenTyp : Typ();
}

// For "Kunde.Adresse" the type of Kunde is looked up in the starting type, then that of Adresse in
// the result. An empty path gives back the starting type.
ITypeSymbol Vervollstaendigung::GehePfad(Typ typ, Text pfad) const {
    if (IstLeer(pfad))
        return typ;
    const auto stufen = Teile(pfad, u'.');
    if (stufen.size() > MaxStufen)
        return {};
    for (const std::u16string_view stufe : stufen) {
        abbruch_.Pruefe();
        if (!typ)
            return {};
        const auto lesbare = Lesbare(typ);
        // The step must equal a member's name exactly. If none does, the type becomes empty, and
        // that is the result, here or at the start of the next round.
        const auto glied =
            std::ranges::find(lesbare, Trimme(stufe), &std::pair<std::u16string_view, Typ>::first);
        typ = glied == lesbare.end() ? Typ() : glied->second;
    }
    return typ;
}

// The type must not be empty; Pfadglieder and GehePfad test it beforehand. The names in the result
// are views and don't own their text.
std::vector<std::pair<std::u16string_view, ITypeSymbol>> Vervollstaendigung::Lesbare(const Typ& typ) const {
    std::vector<std::pair<std::u16string_view, Typ>> glieder;
    std::unordered_set<std::u16string_view> gesehen;
    // Instance properties with a public getter, without indexers. The insertion into `gesehen`
    // stands last on purpose: a property that fails the other tests doesn't block one of the same
    // name further up.
    const auto nimm = [&](const ITypeSymbol& t) {
        for (const ISymbol& glied : t.GetMembers())
            if (const auto p = glied.As<IPropertySymbol>();
                p && !p.IsStatic() && !p.IsIndexer() && p.DeclaredAccessibility() == Accessibility::Public &&
                p.GetMethod() && p.GetMethod().DeclaredAccessibility() == Accessibility::Public &&
                gesehen.insert(p.Name()).second)
                glieder.emplace_back(p.Name(), p.Type());
    };
    // Derived types come first, so their properties win over inherited ones of the same name.
    for (ITypeSymbol t = typ; t; t = t.BaseType())
        nimm(t);
    // An interface has no base type, so what it inherits can be reached only this way.
    for (const INamedTypeSymbol& schnittstelle : typ.AllInterfaces())
        nimm(schnittstelle);
    // Such objects can have dependent properties beyond those found above; they are added last,
    // under names not yet seen.
    const INamedTypeSymbol objekt = kompilation_->GetTypeByMetadataName(u"Tervan.UI.TervanObject");
    if (objekt && Passt(typ, objekt))
        for (const LxEigenschaft& p : Symbole::Eigenschaften(typ))
            if (p.Abhaengig && gesehen.insert(p.Name).second)
                glieder.emplace_back(p.Name, p.Typ);
    return glieder;
}

} // namespace Tervan::UI::Larix::Sprachserver
