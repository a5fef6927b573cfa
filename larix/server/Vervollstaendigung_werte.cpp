/*
 * Collects the completion proposals for an attribute's value. Werte looks first whether the cursor
 * stands in an open markup extension. If not, it offers whole extensions for an empty value, then
 * lets Sonderwerte take the cases that depend on the element, and asks AttributTyp for the rest. A
 * type goes on to WerteFuer, an event to Handler. They share kontext_, which holds the tag, the
 * open elements and the text typed so far, and sammler_, whose rank or start Werte sets before
 * anything is added.
 */
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "basis/zahlen/Zahl.h"
#include "global/grafik/Farbnamen.h"
#include "larix/dokument/ErweiterungsLeser.h"
#include "larix/dokument/Namensraeume.h"
#include "larix/server/Vervollstaendigung.h"
#include "larix/uebersetzer/Wertetexte.h"

/// What can stand in the value of an attribute.
namespace Tervan::UI::Larix::Sprachserver {

using namespace CSharp;

namespace {

constexpr std::u16string_view Erweiterungen[] = {u"Binding", u"StaticResource", u"DynamicResource",
                                                 u"TemplateBinding", u"RelativeSource"};
// These need the prefix in x_ and are left out without one. Erweiterungsanfaenge names its own two
// by hand, because Null takes no argument.
constexpr std::u16string_view XErweiterungen[] = {u"Null", u"Static", u"Reference"};
constexpr const char16_t* IstErweiterung = u"Markup-Erweiterung";

// The colon lets a prefixed name such as "x:Sta" through. A space or "=" fails, which tells Werte
// that the name is finished and the arguments have begun.
bool IstName(std::u16string_view text) {
    return std::ranges::all_of(
        text, [](char16_t c) { return c == u':' || c == u'_' || IstBuchstabe(c) || IstZiffer(c); });
}

} // namespace

void Vervollstaendigung::Werte() {
    const std::optional<size_t> klammer = OffeneErweiterung();
    if (!klammer) {
        sammler_.SetzeRang(u"1"); // before the extensions
        // A whole extension brings its own opening brace, so it only fits while nothing is typed.
        if (kontext_.Getippt.empty())
            Erweiterungsanfaenge();
        // Sonderwerte returns true once the attribute is one of its own, even if it found nothing
        // to propose; the general search must not add to that. It uses the compilation, so the
        // test for that has to come first.
        if (!kompilation_ || Sonderwerte() || !kontext_.Attribut)
            return;
        const Attributziel ziel = AttributTyp();
        if (ziel.IstEreignis)
            Handler();
        else if (ziel.Typ)
            WerteFuer(ziel.Typ, kontext_.Attribut->Name);
        return;
    }
    // For "{Bin" the rest is "Bin" and names are proposed; for "{Binding Pa" the space makes it
    // the business of InErweiterung.
    const std::u16string_view rest = kontext_.Getippt.substr(*klammer + 1);
    if (!IstLeer(rest) && !IstName(rest))
        return InErweiterung(*klammer);
    // The collector starts anew behind the brace, so that a proposal replaces the name and leaves
    // the brace.
    sammler_ = Ab(kontext_.Anfang + *klammer + 1);
    Erweiterungsnamen(sammler_);
}

/// Where the innermost one begins that the cursor is in.
std::optional<size_t> Vervollstaendigung::OffeneErweiterung() const {
    const std::u16string_view wert = kontext_.Getippt;
    // A stack of the open braces. "{Binding Converter={StaticResource " leaves 0 and 19 on it and
    // the answer is 19; with the inner one closed it is 0 again.
    std::vector<size_t> offene;
    char16_t zitat = 0;
    // The test for an extension stands in the loop's condition: a plain value never enters the
    // loop, and the stack stays empty.
    for (size_t i = 0; ErweiterungsLeser::IstErweiterung(wert) && i < wert.size(); i++) {
        const char16_t c = wert[i];
        // The escaped character is skipped before quotes and braces are looked at, so that an
        // escaped quote doesn't end the quoted text.
        if (c == u'\\')
            i++;
        else if (zitat)
            zitat = c == zitat ? u'\0' : zitat;
        else if (c == u'{')
            offene.push_back(i);
        else if (c == u'}' && !offene.empty())
            offene.pop_back();
        else if ((c == u'"' || c == u'\'') && !offene.empty())
            zitat = c;
    }
    return offene.empty() ? std::nullopt : std::optional(offene.back());
}

// Names without braces, since the opening one is already in the text.
void Vervollstaendigung::Erweiterungsnamen(Sammler& sammler) const {
    for (const std::u16string_view wort : Erweiterungen)
        sammler.Neu(std::u16string(wort), VorschlagWort, IstErweiterung);
    if (x_ && !x_->empty())
        for (const std::u16string_view wort : XErweiterungen)
            sammler.Neu(Symbole::Mit(*x_, wort), VorschlagWort, IstErweiterung);
}

void Vervollstaendigung::Erweiterungsanfaenge() {
    // The label for "Binding" is "{Binding}", the inserted text "{Binding $1}$0" with stops for
    // the cursor before and behind the closing brace. The rank "9Binding" sorts it behind the
    // values, which begin with "1".
    const auto neu = [&](const std::u16string& name, const char16_t* einsetzen, std::u16string_view rang) {
        sammler_.Neu(u"{" + name + u"}", VorschlagWort, IstErweiterung, u"{" + name + einsetzen,
                     std::u16string(u"9").append(rang));
    };
    for (const std::u16string_view wort : Erweiterungen)
        neu(std::u16string(wort), u" $1}$0", wort);
    if (x_ && !x_->empty()) {
        neu(Symbole::Mit(*x_, u"Null"), u"}", u"Null");
        neu(Symbole::Mit(*x_, u"Static"), u" $1}$0", u"Static");
    }
}

// Values that depend on the element ---------------------------------------------------------------

/// Whether it is one of those.
bool Vervollstaendigung::Sonderwerte() {
    const std::u16string_view element = kontext_.Tag->LokalerName();
    const std::u16string_view attribut = kontext_.Attribut ? kontext_.Attribut->Name : u"";
    // The prefix is looked up and not compared with "x", because a document can bind another one
    // to that namespace.
    if (const size_t punkte = attribut.find(u':');
        punkte != attribut.npos && attribut.substr(punkte + 1) == u"DataType" &&
        kontext_.Namensraum(attribut.substr(0, punkte)) == XNamensraum) {
        Typen(sammler_, [](const INamedTypeSymbol& typ) { return typ.TypeKind() == TypeKind::Class; });
        return true;
    }
    if (attribut == u"TargetType" && (element == u"Style" || element == u"ControlTemplate")) {
        // A style can be for any FrameworkElement, a template only for a Control.
        Zieltypen(element == u"Style" ? u"Tervan.UI.FrameworkElement" : u"Tervan.UI.Controls.Control");
        return true;
    }
    if (!IstSetzend() || (attribut != u"Property" && attribut != u"Value"))
        return false;
    Setterwerte(attribut == u"Value");
    return true;
}

void Vervollstaendigung::Zieltypen(Text basis) {
    const INamedTypeSymbol ziel = kompilation_->GetTypeByMetadataName(basis);
    // If the compilation doesn't know the base type, the filter lets through whatever it is asked
    // about, instead of leaving the list empty.
    Typen(sammler_, [&](const INamedTypeSymbol& typ) { return !ziel || Passt(typ, ziel); });
}

void Vervollstaendigung::Setterwerte(bool istWert) {
    const Typ ziel = ZielVonSetter();
    if (!ziel)
        return;
    if (!istWert) {
        // A trigger or condition only compares, so it may name a read-only property; a Setter has
        // to write it.
        for (const LxEigenschaft& p : Symbole::Eigenschaften(ziel))
            if (p.Abhaengig && !(p.NurLesbar && kontext_.Tag->LokalerName() == u"Setter"))
                sammler_.Neu(std::u16string(p.Name), VorschlagEigenschaft, p.Typ.ToDisplayString());
        // The rank "4" puts attached properties behind the type's own and before the extensions.
        FuerAngehaengte(ziel, [&](const LxAngehaengt& a, const std::u16string& label) {
            if (Symbole::Feld(a.Besitzer, a.Name))
                sammler_.Neu(label, VorschlagEigenschaft, a.Typ.ToDisplayString(), {}, u"4" + label);
        });
        return;
    }
    // What fits in Value depends on the Property attribute of the same tag; without a name there,
    // nothing is proposed.
    const TagAttribut* eigenschaft = kontext_.Tag->Attribut(u"Property");
    const std::u16string_view name = eigenschaft ? Trimme(eigenschaft->Wert) : u"";
    if (name.empty())
        return;
    if (const Typ typ = GliedTyp(ziel, name))
        WerteFuer(typ, name);
}

/// Whether the tag names a property and its value.
bool Vervollstaendigung::IstSetzend() const {
    const std::u16string_view element = kontext_.Tag->LokalerName();
    return element == u"Setter" || element == u"Trigger" || element == u"Condition";
}

// An element named by TargetName takes precedence over the type of the surrounding style or
// template.
ITypeSymbol Vervollstaendigung::ZielVonSetter() const {
    if (const TagAttribut* name = kontext_.Tag->Attribut(u"TargetName"); name && !name->Wert.empty())
        return BenannterTyp(name->Wert);
    // From the innermost open element outwards. One without a TargetType is passed over, so that
    // an outer one can still answer. The test comes before the decrement, which keeps the unsigned
    // index right for an empty list.
    for (size_t i = kontext_.Offen.size(); i-- > 0;) {
        const Tag& tag = kontext_.Offen[i];
        const std::u16string_view name = tag.LokalerName();
        const TagAttribut* typ = tag.Attribut(u"TargetType");
        if (typ && (name == u"Style" || name == u"ControlTemplate"))
            return Symbole::LoeseTyp(*kompilation_, kontext_, typ->Wert);
    }
    return {};
}

Vervollstaendigung::Attributziel Vervollstaendigung::AttributTyp() const {
    const std::u16string_view name = kontext_.Attribut->Name;
    if (name == u"Value" && IstSetzend()) {
        const TagAttribut* eigenschaft = kontext_.Tag->Attribut(u"Property");
        const Typ ziel = ZielVonSetter();
        return {ziel && eigenschaft ? GliedTyp(ziel, Trimme(eigenschaft->Wert)) : Typ()};
    }
    if (name == u"BasedOn" && kontext_.Tag->LokalerName() == u"Style")
        return {kompilation_->GetTypeByMetadataName(u"Tervan.UI.Style")};
    Typ typ = Elementtyp();
    // "x:Name" has a prefix but no owner and so is no property of the element. With a dot, as in
    // "local:Dock.Side", the prefix belongs to the owner and the search goes on.
    if (!typ || (name.find(u':') != name.npos && name.find(u'.') == name.npos))
        return {};
    // A dotted name ends here even without a type, so it is never sought among the events.
    if (const Typ eigene = GliedTyp(typ, name); eigene || name.find(u'.') != name.npos)
        return {eigene};
    const auto ereignisse = Symbole::Ereignisse(typ);
    return {{}, std::ranges::find(ereignisse, name, Symbole::Ereignisname) != ereignisse.end()};
}

/// Of a property of the type, or of an attached one with its owner in front.
ITypeSymbol Vervollstaendigung::GliedTyp(const Typ& typ, Text name) const {
    const size_t punkt = name.find(u'.');
    const Typ besitzer =
        punkt == name.npos ? typ : Symbole::LoeseTyp(*kompilation_, kontext_, name.substr(0, punkt));
    // Without a dot, npos + 1 wraps to 0 and the whole name is the member.
    const std::u16string_view glied = name.substr(punkt + 1);
    if (!besitzer)
        return {};
    if (const auto p = Symbole::Eigenschaft(besitzer, glied))
        return p->Typ;
    // An attached property shows by its static setter with two parameters, the target and the
    // value. For "Grid.Row" that is SetRow, and the second parameter gives the type. Without an
    // owner in front such a method doesn't count.
    for (const ISymbol& s : besitzer.GetMembers(std::u16string(u"Set").append(glied)))
        if (const auto setzer = s.As<IMethodSymbol>();
            setzer && setzer.IsStatic() && setzer.Parameters().size() == 2 && punkt != name.npos)
            return setzer.Parameters()[1].Type();
    return {};
}

// Values of a type ----------------------------------------------------------------------------------

void Vervollstaendigung::WerteFuer(const Typ& nullbar, Text attribut) {
    // Without the nullable part, a "bool?" gets the same proposals as a "bool".
    const Typ typ = nullbar.OhneNullable().WithNullableAnnotation(NullableAnnotation::NotAnnotated);
    const std::u16string anzeige = typ.ToDisplayString();
    const auto werte = [&](std::initializer_list<const char16_t*> worte) {
        for (const char16_t* wort : worte)
            sammler_.Neu(wort, VorschlagWert, anzeige);
    };
    const auto istPinsel = [&] {
        const INamedTypeSymbol pinsel = kompilation_->GetTypeByMetadataName(u"Tervan.UI.Media.Brush");
        return anzeige.starts_with(u"Tervan.UI.Media.") && anzeige.ends_with(u"Brush") && pinsel &&
               Passt(typ, pinsel);
    };
    // In the order in which the type has them, before the extensions.
    auto rang = [n = 1000]() mutable { return u'1' + ZahlText(n++); };
    // The ranks are compared as text, so they need the same number of digits. Counting from 1000
    // gives "11000", "11001" and so on; from 0, the eleventh, "110", would come before the third,
    // "12".
    if (typ.TypeKind() == TypeKind::Enum) {
        // Only fields with a constant are values; what else the enum type holds is passed over.
        for (const ISymbol& glied : typ.GetMembers())
            if (const auto feld = glied.As<IFieldSymbol>(); feld && feld.HasConstantValue())
                sammler_.Neu(std::u16string(feld.Name()), VorschlagAufzaehlungswert, anzeige, {}, rang());
    } else if (typ.SpecialType() == SpecialType::Boolean) {
        werte({u"True", u"False"});
    } else if (typ.SpecialType() == SpecialType::Int32 && attribut.ends_with(u"FontWeight")) {
        // An integer property can't be told from others by its type, so the name decides; the
        // ending also fits an attached "TextElement.FontWeight".
        for (const auto& [name, gewicht] : Wertetexte::Schriftgewichte)
            sammler_.Neu(std::u16string(name), VorschlagWert, std::u16string(gewicht), {}, rang());
    } else if (typ.SpecialType() == SpecialType::Single || typ.SpecialType() == SpecialType::Double) {
        werte({u"Auto"});
    } else if (anzeige == u"Tervan.UI.Layout.GridLength") {
        werte({u"Auto", u"*"});
    } else if (anzeige == u"Tervan.UI.Media.Color" || istPinsel()) {
        Farben();
    }
}

void Vervollstaendigung::Farben() {
    for (const std::u16string_view name : Global::Farbnamen::Alle()) {
        // Checked for each colour, so that a cancelled request needn't go through the whole list.
        abbruch_.Pruefe();
        // The result is dereferenced unchecked, so Versuche has to know each name that Alle gives.
        sammler_.Neu(std::u16string(name), VorschlagFarbe,
                     u"#" + HexText(*Global::Farbnamen::Versuche(name), 8));
    }
}

void Vervollstaendigung::Handler() {
    INamedTypeSymbol klasse;
    // If several finds are classes, the last one counts.
    for (const Fund& fund : sicht_.Funde->Funde())
        if (fund.Art == FundArt::Klasse)
            klasse = fund.Symbol.As<INamedTypeSymbol>();
    // Without such a find, the class is read from the root's own attribute. The root is the
    // outermost open element, or the tag itself if none is open.
    if (!klasse)
        for (const TagAttribut& a : (kontext_.Offen.empty() ? *kontext_.Tag : kontext_.Offen[0]).Attribute)
            if (a.Name.ends_with(u":Class"))
                klasse = kompilation_->GetTypeByMetadataName(Trimme(a.Wert));
    if (!klasse)
        return;
    // Constructors and accessors aren't of the ordinary kind and drop out. The parameters aren't
    // compared with those of the event.
    for (const ISymbol& glied : klasse.GetMembers())
        if (const auto methode = glied.As<IMethodSymbol>();
            methode && methode.MethodKind() == MethodKind::Ordinary && !methode.IsStatic() &&
            !methode.IsImplicitlyDeclared())
            sammler_.Neu(std::u16string(methode.Name()), VorschlagMethode, methode.ToDisplayString());
}

} // namespace Tervan::UI::Larix::Sprachserver
