/*
 * Works out the edits that bring an element into a page's markup, and where its name stands
 * afterwards. Werkzeuge lists the classes on offer, Lege writes a new element of such a type, and
 * FuegeEin inserts a copied one. Both rely on Platz, which finds the element's text with Finde and
 * asks Nimmt whether its content takes the child. Einfuegen or Dahinter then forms the change. The
 * edits refer to the old text, whereas the range to select is measured in a second Schnappschuss
 * with the changes applied.
 */
#include "larix/server/vorschau/Ablage.h"

#include "basis/fehler/Meldung.h"
#include "basis/text/Text.h"
#include "basis/text/Unicode.h"
#include "larix/dokument/Namensraeume.h"
#include "larix/server/Symbole.h"
#include "larix/uebersetzer/Typkunde.h"

#include <cmath>

namespace Tervan::UI::Larix::Sprachserver {

using namespace CSharp;

namespace {

constexpr size_t MaxWerkzeuge = 1'000, MaxProjekttypen = 20'000, MaxTypname = 1'024, MaxVorgabe = 1'024;
constexpr double MaxLage = 1'000'000;

// A type counts as its own base here, so Window itself is excluded along with what derives from
// it. A null type gives false.
bool Erbt(ITypeSymbol typ, const ITypeSymbol& basis) {
    for (; typ; typ = typ.BaseType())
        if (typ == basis)
            return true;
    return false;
}

/// Types without a namespace can't be named in markup.
bool HatNamensraum(const INamedTypeSymbol& typ) {
    return typ.ContainingNamespace() && !typ.ContainingNamespace().IsGlobalNamespace();
}

// The form that GetTypeByMetadataName takes. InWerkzeugkiste compares it with the name it was
// given, so the list and the lookup must agree on it.
std::u16string Metadatenname(const INamedTypeSymbol& typ) {
    return HatNamensraum(typ) ? typ.ContainingNamespace().ToDisplayString() + u'.' + typ.MetadataName()
                              : typ.MetadataName();
}

bool HatAttribut(const INamedTypeSymbol& typ, std::u16string_view name) {
    return std::ranges::any_of(typ.GetAttributes(), [&](const AttributeData& a) {
        return a.AttributeClass.ToDisplayString() == name;
    });
}

/// Which classes can be dropped.
struct Grundtypen {
    explicit Grundtypen(const Compilation& k)
        : UIElement(k.GetTypeByMetadataName(u"Tervan.UI.UIElement")),
          Window(k.GetTypeByMetadataName(u"Tervan.UI.Controls.Window")) {}
    // Null if the compilation doesn't have the type. Without UIElement nothing can be dropped;
    // without Window only that exclusion falls away.
    const INamedTypeSymbol UIElement, Window;

    bool Ablegbar(const INamedTypeSymbol& typ) const {
        return UIElement && typ.TypeKind() == TypeKind::Class && Symbole::Erzeugbar(typ) &&
               !typ.ContainingType() && HatNamensraum(typ) && Erbt(typ, UIElement) &&
               !(Window && Erbt(typ, Window)) && !HatAttribut(typ, u"System.ObsoleteAttribute");
    }
};

// Each group is sorted by itself, so the groups keep their order. The limit is for the whole list,
// and a later group gets the room that is left. Types of the same name stay in the order in which
// they were found.
void Nimm(std::vector<VorschauWerkzeug>& alle, std::vector<VorschauWerkzeug> gruppe) {
    std::ranges::stable_sort(gruppe, {}, &VorschauWerkzeug::Name);
    for (VorschauWerkzeug& werkzeug : gruppe)
        if (alle.size() < MaxWerkzeuge)
            alle.push_back(std::move(werkzeug));
}

bool IstZifferIn(char16_t c, bool hex) {
    // Setting bit 32 turns an ASCII capital into its small letter: "F" is 0x46 and becomes 0x66.
    return (c >= u'0' && c <= u'9') || (hex && ((c | 32) >= u'a' && (c | 32) <= u'f'));
}

/// The offset behind an entity that begins at `index`.
std::optional<size_t> Entitaet(std::u16string_view text, size_t index) {
    const size_t ende = text.find(u';', index);
    // The longest code points still fit: in "&#x10FFFF;" the semicolon is 9 behind the "&". The
    // bound also keeps a lone "&" from matching a semicolon much later.
    if (ende == text.npos || ende - index > 10)
        return std::nullopt;
    std::u16string_view name = text.substr(index + 1, ende - index - 1);
    bool gut = name == u"amp" || name == u"lt" || name == u"gt" || name == u"quot" || name == u"apos";
    // For a number the digits decide, and the name found above no longer matters. "&#;" and "&#x;"
    // have no digits and fail.
    if (name.starts_with(u'#')) {
        const bool hex = name.starts_with(u"#x");
        name.remove_prefix(hex ? 2 : 1);
        gut = !name.empty() && std::ranges::all_of(name, [&](char16_t c) { return IstZifferIn(c, hex); });
    }
    return gut ? std::optional(ende + 1) : std::nullopt;
}

// Takes the value without its quotes. Each "&" must begin a complete entity, and the index then
// jumps behind it.
bool GueltigerWert(std::u16string_view wert) {
    for (size_t i = 0; i < wert.size();)
        if (wert[i] == u'<' || wert[i] == u'>')
            return false;
        else if (wert[i] != u'&')
            i++;
        else if (const auto weiter = Entitaet(wert, i))
            i = *weiter;
        else
            return false;
    return true;
}

} // namespace

// The toolbox -------------------------------------------------------------------------------

std::vector<INamedTypeSymbol> Ablage::Projekttypen(const Compilation& kompilation) {
    std::vector<INamedTypeSymbol> typen;
    // A list of namespaces still to visit takes the place of recursion, so deep nesting doesn't
    // use up the call stack.
    std::vector<INamespaceSymbol> offen{kompilation.Assembly().GlobalNamespace()};
    // The limit is only looked at between namespaces, so a large one can exceed it; the list is
    // cut to size at the end.
    while (!offen.empty() && typen.size() < MaxProjekttypen) {
        const INamespaceSymbol raum = std::move(offen.back());
        offen.pop_back();
        for (INamespaceSymbol& innerer : raum.GetNamespaceMembers())
            offen.push_back(std::move(innerer));
        for (INamedTypeSymbol& typ : raum.GetTypeMembers())
            typen.push_back(std::move(typ));
    }
    typen.resize(std::min(typen.size(), MaxProjekttypen));
    return typen;
}

std::vector<VorschauWerkzeug> Ablage::Werkzeuge(const Compilation& kompilation, std::u16string_view klasse) {
    const Grundtypen grund(kompilation);
    std::vector<VorschauWerkzeug> alle, rahmenwerk, projekt;
    for (const std::u16string_view raum : HauptNamensraeume) {
        const auto typen = Symbole::Typen(kompilation, raum);
        for (const INamedTypeSymbol& typ : *typen)
            if (rahmenwerk.size() < MaxWerkzeuge && grund.Ablegbar(typ))
                rahmenwerk.push_back({std::u16string(typ.Name()), Metadatenname(typ), u"Tervan.UI"});
    }
    for (const INamedTypeSymbol& typ : Projekttypen(kompilation)) {
        const Accessibility zugriff = typ.DeclaredAccessibility();
        // Internal types count as well, because they come from the project's own assembly. The
        // class of the page is left out, since it would otherwise contain itself.
        if ((zugriff == Accessibility::Public || zugriff == Accessibility::Internal) &&
            Metadatenname(typ) != klasse && grund.Ablegbar(typ))
            projekt.push_back({std::u16string(typ.Name()), Metadatenname(typ), u"Projekt"});
    }
    Nimm(alle, std::move(rahmenwerk));
    Nimm(alle, std::move(projekt));
    return alle;
}

INamedTypeSymbol Ablage::InWerkzeugkiste(const Compilation& kompilation, std::u16string_view name,
                                         std::u16string_view klasse) {
    // An overlong name is turned away before the lookup.
    const auto typ = name.empty() || name.size() > MaxTypname ? INamedTypeSymbol()
                                                              : kompilation.GetTypeByMetadataName(name);
    // The type must be in the list as Werkzeuge builds it for this page, so the same rules and
    // limits hold for dropping as for showing.
    const bool da = typ && std::ranges::any_of(Werkzeuge(kompilation, klasse),
                                               [&](const VorschauWerkzeug& w) { return w.Typ == name; });
    return da ? typ : INamedTypeSymbol();
}

// Where it goes -----------------------------------------------------------------------------

/// A page brings its own content, which one from outside would replace.
static bool HatEigenes(const ITypeSymbol& typ) {
    // The search begins at the base type: a plain UserControl has no content of its own, one
    // derived from it does.
    for (ITypeSymbol t = typ.BaseType(); t; t = t.BaseType())
        if (t.ToDisplayString() == u"Tervan.UI.Controls.UserControl")
            return true;
    return false;
}

bool Ablage::Nimmt(const Compilation& kompilation, const ITypeSymbol& eltern, const Typ& kind,
                   bool ohneInhalt) {
    const std::u16string inhalt = Typkunde::Inhaltseigenschaft(eltern);
    const auto eigenschaft = inhalt.empty() ? std::nullopt : Symbole::Eigenschaft(eltern, inhalt);
    if (!eigenschaft)
        return false;
    // A property for a single value takes a child only while it is empty. For a collection it
    // doesn't matter what is already in it.
    if (!eigenschaft->Sammlung)
        return ohneInhalt && Symbole::Passt(kompilation, kind, eigenschaft->Typ);
    // The collection type decides by its Add methods with one parameter. The base types are
    // searched too, since Add is often declared there.
    for (ITypeSymbol t = eigenschaft->Typ; t; t = t.BaseType())
        for (const ISymbol& glied : t.GetMembers(u"Add"))
            if (const auto add = glied.As<IMethodSymbol>(); add && !add.IsStatic())
                if (const auto parameter = add.Parameters();
                    parameter.size() == 1 && Symbole::Passt(kompilation, kind, parameter[0].Type()))
                    return true;
    return false;
}

/// Behind the last character of an element.
static size_t Ende(std::u16string_view text, const ElementText& element) {
    // TagEnde is at the "/>" of an empty element, hence the 2. If the end tag lacks its ">", the
    // element reaches to the end of the text.
    return element.Leer ? element.TagEnde + 2
                        : std::min(text.find(u'>', element.EndTag), text.size() - 1) + 1;
}

// Measures the element whose name begins at nameOffset. It reports where its tags stand, whether
// it has content, and where the property element for `inhalt` begins. There is no result if the
// start tag or the end tag is incomplete or missing in the sense of the checks below.
std::optional<ElementText> Ablage::Finde(const Markuptext& markup, size_t nameOffset,
                                         std::u16string_view inhalt) {
    const auto element = markup.Element(nameOffset);
    if (!element)
        return std::nullopt;
    const auto& s = markup.Stuecke;
    // Skips names, values and other pieces up to the next one that opens or closes a tag.
    const auto tagende = [&](size_t i) {
        while (i < s.size() && s[i].Art != StueckArt::TagAuf && s[i].Art != StueckArt::EndTagAuf &&
               s[i].Art != StueckArt::TagZu && s[i].Art != StueckArt::LeerTagZu)
            i++;
        return i;
    };
    size_t i = tagende(*element + 1);
    // If another tag begins before this one is closed, its extent is unknown.
    if (i == s.size() || s[i].Offen || s[i].Art == StueckArt::TagAuf || s[i].Art == StueckArt::EndTagAuf)
        return std::nullopt;
    // The piece before the name is the "<".
    ElementText gefunden{.TagAnfang = s[*element - 1].Anfang,
                         .TagEnde = s[i].Anfang,
                         .Leer = s[i].Art == StueckArt::LeerTagZu};
    if (gefunden.Leer)
        return gefunden;
    // Counts the open elements, with this one as the first. At 1, a piece stands directly in it.
    size_t tiefe = 1;
    for (i++; i < s.size(); i++) {
        const std::u16string_view text = markup.An(s[i]);
        // Blank text between the tags is no content, but a CDATA section is one even when blank.
        if (tiefe == 1 &&
            (s[i].Art == StueckArt::CData ||
             (s[i].Art == StueckArt::Text && !std::ranges::all_of(text, Markuptext::IstLuecke))))
            gefunden.OhneInhalt = false;
        if (s[i].Art == StueckArt::EndTagAuf) {
            // End tags are matched by count; their names aren't compared.
            if (--tiefe == 0) {
                gefunden.EndTag = s[i].Anfang;
                return gefunden;
            }
        } else if (s[i].Art == StueckArt::ElementName && s[i - 1].Art == StueckArt::TagAuf) {
            const size_t punkt = text.rfind(u'.');
            // With `inhalt` as "Content", "Button.Content" is the content written as an element,
            // but "Grid.RowDefinitions" is another property and leaves the element without
            // content.
            const bool istInhalt = punkt != text.npos && !inhalt.empty() &&
                                   (text.substr(punkt + 1) == inhalt || text == inhalt); // Canvas.Left
            if (tiefe == 1 && (punkt == text.npos || istInhalt))
                gefunden.OhneInhalt = false;
            // If the property element stands there twice, the first one counts.
            if (tiefe == 1 && istInhalt && !gefunden.InhaltsElement)
                gefunden.InhaltsElement = s[i].Anfang;
            const size_t ende = tagende(i + 1);
            // Only a tag closed by ">" has an end tag to wait for; "/>" leaves the depth alone.
            if (ende < s.size() && s[ende].Art == StueckArt::TagZu)
                tiefe++;
        }
    }
    return std::nullopt;
}

// Finds a property's value that is written between tags. A property element of its own comes
// first, and then the outer range covers it with its tags. Otherwise only the content property can
// stand directly in the element, and both ranges are the same.
std::optional<Ablage::Kindtext> Ablage::Kindwert(const Markuptext& markup, size_t nameOffset,
                                                 std::u16string_view name, std::u16string_view inhalt) {
    auto ort = Finde(markup, nameOffset, name);
    const bool eigenes = ort && ort->InhaltsElement;
    if (eigenes)
        ort = Finde(markup, *ort->InhaltsElement, {});
    else if (!ort || name != inhalt || ort->OhneInhalt)
        return std::nullopt;
    if (!ort || ort->Leer)
        return std::nullopt;
    // From behind the ">" of the start tag up to the "<" of the end tag.
    const size_t von = ort->TagEnde + 1, bis = ort->EndTag;
    const bool elemente = markup.Text.substr(von, bis - von).find(u'<') != std::u16string_view::npos;
    return eigenes ? Kindtext{von, bis, ort->TagAnfang, Ende(markup.Text, *ort), elemente}
                   : Kindtext{von, bis, von, bis, elemente};
}

// The new text ------------------------------------------------------------------------------

static std::u16string_view Umbruch(std::u16string_view text) {
    // A single "\r\n" anywhere decides for the whole text.
    return text.find(u"\r\n") != text.npos ? u"\r\n" : u"\n";
}

size_t Ablage::ZeilenAnfang(std::u16string_view text, size_t offset) {
    offset = std::min(offset, text.size());
    while (offset > 0 && text[offset - 1] != u'\n' && text[offset - 1] != u'\r')
        offset--;
    return offset;
}

// The indent of the line in which the offset lies, even if other text stands between the two.
std::u16string_view Ablage::Einzug(std::u16string_view text, size_t offset) {
    text.remove_prefix(ZeilenAnfang(text, offset));
    return text.substr(0, std::min(text.find_first_not_of(u" \t"), text.size()));
}

std::u16string Ablage::Einheit(int32_t tabSize, bool insertSpaces) {
    return insertSpaces ? std::u16string(size_t(std::clamp(tabSize, 1, 16)), u' ') : u"\t";
}

// Accepts a list such as `Width="80" Height="24"`: at least one attribute, double quotes, spaces
// in between, and no name twice. The text goes into the markup as it stands, so anything else is
// refused as a whole.
bool Ablage::GueltigeVorgabe(std::u16string_view text, std::u16string_view left, std::u16string_view top) {
    const auto steuert = [](char16_t c) { return c < 0x20 || (c >= 0x7F && c < 0xA0); };
    if (text.size() > MaxVorgabe || std::ranges::any_of(text, steuert))
        return false;
    // The two names for the position count as used from the start, so a default can't set them a
    // second time. That is also why more than two names means that at least one attribute was
    // read.
    std::vector<std::u16string_view> namen{left, top};
    while (true) {
        text.remove_prefix(std::min(text.find_first_not_of(u' '), text.size()));
        if (text.empty())
            return namen.size() > 2;
        const size_t ende = std::min(text.find(u'='), text.size());
        const std::u16string_view name = text.substr(0, ende);
        const bool gut = !name.empty() && std::ranges::all_of(name, [](char16_t c) {
            return IstBuchstabe(c) || IstZiffer(c) ||
                   std::u16string_view(u"-.:_").find(c) != std::u16string_view::npos;
        });
        // Namespace declarations and names that begin with "x:" are refused in upper and lower
        // case alike.
        if (!gut || Beginnt(name, u"xmlns", GrossKlein::EgalAscii) ||
            Beginnt(name, u"x:", GrossKlein::EgalAscii) || std::ranges::find(namen, name) != namen.end())
            return false;
        namen.push_back(name);
        text.remove_prefix(ende);
        // After the name, `="80"` remains. The closing quote is found at 4, the value is the 2
        // characters from 2, and 5 characters are removed.
        const size_t schluss = text.starts_with(u"=\"") ? text.find(u'"', 2) : text.npos;
        if (schluss == text.npos || !GueltigerWert(text.substr(2, schluss - 2)))
            return false;
        text.remove_prefix(schluss + 1);
        // Two attributes need a space between them; a text that ends here is complete.
        if (!text.empty() && text[0] != u' ')
            return false;
    }
}

std::u16string Ablage::Vorgabe(const Typ& typ, const std::optional<Position>& position) {
    for (const AttributeData& a : typ.GetAttributes()) {
        if (a.AttributeClass.ToDisplayString() != u"Tervan.UI.Markup.AblageVorgabeAttribute" ||
            a.ConstructorArguments.size() != 1)
            continue;
        const std::u16string* text = a.ConstructorArguments[0].Text();
        // An attribute whose text isn't valid is passed over, and a later one can still supply the
        // default.
        if (text && GueltigeVorgabe(*text, position ? position->Left : u"", position ? position->Top : u""))
            return std::u16string(Trimme(*text));
    }
    return {};
}

std::u16string Ablage::Kind(std::u16string_view name, const Typ& typ,
                            const std::optional<Position>& position) {
    std::u16string text = Verbinde(u"<", name);
    if (position)
        text += Verbinde(u" ", position->Left, u"=\"", position->X, u"\" ", position->Top, u"=\"",
                         position->Y, u"\"");
    const auto textfeld = Symbole::Eigenschaft(typ, u"Text");
    // The first that applies wins: the default of the type, then Content, then Text. A Button at
    // 10, 20 on a canvas becomes `<Button Canvas.Left="10" Canvas.Top="20" Content="Button" />` if
    // it has no default and its Content is an object.
    if (const std::u16string vorgabe = Vorgabe(typ, position); !vorgabe.empty())
        text += u' ' + vorgabe;
    else if (const auto inhalt = Symbole::Eigenschaft(typ, u"Content");
             !HatEigenes(typ) && inhalt && inhalt->Typ.SpecialType() == SpecialType::Object)
        text += Verbinde(u" Content=\"", typ.Name(), u"\"");
    else if (textfeld && textfeld->Typ.SpecialType() == SpecialType::String)
        text += Verbinde(u" Text=\"", typ.Name(), u"\"");
    return text + u" />";
}

// kindOffset receives the place of the child's "<" in the new text, as it is before any other edit
// is added.
Aenderung Ablage::Einfuegen(std::u16string_view text, const ElementText& ziel, const std::u16string& kind,
                            const std::u16string& einheit, size_t& kindOffset) {
    const std::u16string_view nl = Umbruch(text);
    const std::u16string einzug(Einzug(text, ziel.TagAnfang)), innen = einzug + einheit;
    // Goes back over blanks and tabs, but not beyond `grenze`, so that no blanks are left at the
    // end of a line.
    const auto vorLuecke = [&](size_t ende, size_t grenze) {
        while (ende > grenze && (text[ende - 1] == u' ' || text[ende - 1] == u'\t'))
            ende--;
        return ende;
    };
    // An empty element is opened up. For "<Grid />" the range 5 to 8 is replaced; with "\n" and an
    // indent of 4 the child begins at 5 + 1 + 1 + 4 = 11.
    if (ziel.Leer) {
        std::u16string_view name = text.substr(ziel.TagAnfang + 1);
        // The end tag repeats the name as it is written, with its prefix, since the colon is a
        // name character.
        name = name.substr(
            0, size_t(std::ranges::find_if_not(name, XmlZerleger::IstNamenszeichen) - name.begin()));
        const size_t von = vorLuecke(ziel.TagEnde, 0);
        kindOffset = von + 1 + nl.size() + innen.size();
        return {von, ziel.TagEnde + 2, Verbinde(u">", nl, innen, kind, nl, einzug, u"</", name, u">")};
    }
    const size_t zeile = ZeilenAnfang(text, ziel.EndTag);
    // If the end tag has a line to itself, the child gets a whole line before it and nothing else
    // changes. The start tag must be on an earlier line, or the new line would land before or
    // inside it.
    if (vorLuecke(ziel.EndTag, zeile) == zeile && ziel.TagEnde < zeile) {
        kindOffset = zeile + innen.size();
        return {zeile, zeile, Verbinde(innen, kind, nl)};
    }
    // Otherwise the end tag shares its line and moves to a new one with the element's indent.
    const size_t von = vorLuecke(ziel.EndTag, ziel.TagEnde + 1);
    kindOffset = von + nl.size() + innen.size();
    return {von, ziel.EndTag, Verbinde(nl, innen, kind, nl, einzug)};
}

/// Where the element takes the child; nothing if it doesn't.
std::optional<ElementText> Ablage::Platz(const Compilation& kompilation, const Markuptext& markup,
                                         size_t nameOffset, const ITypeSymbol& eltern, const Typ& kind) {
    const std::u16string inhalt = Typkunde::Inhaltseigenschaft(eltern);
    auto ort = Finde(markup, nameOffset, inhalt);
    // If the content is written as a property element, the child belongs inside that and not
    // beside it.
    if (ort && ort->InhaltsElement)
        ort = Finde(markup, *ort->InhaltsElement, u"");
    // A list shows what it is bound to, or else what is in it.
    const std::u16string_view quelle = inhalt == u"Items" ? u"ItemsSource" : std::u16string_view(inhalt);
    // Content set by an attribute leaves no room for a child.
    if (Attributsetzer::Lies(markup, nameOffset, quelle))
        return std::nullopt;
    // The source can also be written as a property element, which rules out items just the same.
    if (quelle != inhalt)
        if (const auto gebunden = Finde(markup, nameOffset, quelle); gebunden && gebunden->InhaltsElement)
            return std::nullopt;
    const auto wurzel = std::ranges::find(markup.Stuecke, StueckArt::ElementName, &Stueck::Art);
    const bool istWurzel = wurzel != markup.Stuecke.end() && wurzel->Anfang == nameOffset;
    // In the root the page's own content is being written, so a child is welcome there; anywhere
    // else it would replace what that page brings.
    if (!istWurzel && inhalt == u"Content" && HatEigenes(eltern))
        return std::nullopt;
    // If the content is a property element, OhneInhalt tells about the inside of that one.
    if (!ort || !Nimmt(kompilation, eltern, kind, ort->OhneInhalt))
        return std::nullopt;
    return ort;
}

/// On a line of its own if the element begins one.
Aenderung Ablage::Dahinter(std::u16string_view text, const ElementText& element, const std::u16string& kind,
                           size_t& kindOffset) {
    const size_t ort = Ende(text, element);
    const std::u16string_view einzug = Einzug(text, element.TagAnfang);
    // True if nothing but the indent stands before the element. The copy then gets a new line with
    // the same indent; within a line it follows directly.
    const bool eigeneZeile = ZeilenAnfang(text, element.TagAnfang) + einzug.size() == element.TagAnfang;
    const std::u16string luecke = eigeneZeile ? Verbinde(Umbruch(text), einzug) : std::u16string();
    kindOffset = ort + luecke.size();
    return {ort, ort, luecke + kind};
}

// Gives the name, with its prefix, only if the text is exactly one element: its name begins at 1,
// right after the "<", and its end is the end of the text.
std::optional<std::u16string_view> Ablage::Elementname(std::u16string_view text) {
    const auto stuecke = XmlZerleger::Zerlege(text);
    const auto element = Finde({text, stuecke}, 1, u"");
    return element && Ende(text, *element) == text.size()
               ? std::optional(text.substr(stuecke[1].Anfang, stuecke[1].Laenge))
               : std::nullopt;
}

/// The elements that have a name, each with that.
static std::vector<std::pair<size_t, std::u16string_view>> Benannte(const Markuptext& markup) {
    std::vector<std::pair<size_t, std::u16string_view>> benannte;
    // Attributes follow the name of their element, so the last name seen is the owner.
    size_t element = 0;
    for (const Stueck& s : markup.Stuecke)
        if (s.Art == StueckArt::ElementName)
            element = s.Anfang;
        else if (s.Art == StueckArt::AttributName && markup.An(s) == u"x:Name")
            if (const auto wert = Attributsetzer::Lies(markup, element, u"x:Name"))
                benannte.emplace_back(element, wert->substr(1, wert->size() - 2));
    return benannte;
}

/// A page has each name once: what is named as something there goes without. So does a copied page without
/// its class.
static std::u16string OhneVergebeneNamen(const Markuptext& seite, const std::u16string& kopie) {
    const auto stuecke = XmlZerleger::Zerlege(kopie);
    const Markuptext markup{kopie, stuecke};
    const auto vergebene = Benannte(seite);
    std::vector<Aenderung> weg;
    const auto entferne = [&](size_t element, std::u16string_view attribut) {
        if (const auto aenderung = Attributsetzer::Setze(markup, element, attribut, std::nullopt))
            weg.push_back(*aenderung);
    };
    // The root's name in a copy is at 1, behind the "<".
    entferne(1, u"x:Class");
    for (const auto& [element, name] : Benannte(markup))
        if (std::ranges::count(vergebene, name, &std::pair<size_t, std::u16string_view>::second) > 0)
            entferne(element, u"x:Name");
    // From the back to the front, so that an erasure doesn't shift the offsets of those still to
    // come.
    std::ranges::sort(weg, std::greater(), &Aenderung::Von);
    std::u16string neu = kopie;
    for (const Aenderung& a : weg)
        neu.erase(a.Von, a.Bis - a.Von);
    return neu;
}

// Looks for the nearest place that takes the copy. It starts in the selected element, or behind it
// if that is what was copied, and climbs through the open elements until one accepts. The prefixes
// in the copy are resolved as the page declares them.
std::optional<Ablage::Ergebnis> Ablage::FuegeEin(const Compilation& kompilation, const Schnappschuss& stand,
                                                 size_t nameOffset, const std::u16string& kopie,
                                                 const std::u16string& einheit) {
    const std::u16string_view text = stand.Text, name = Elementname(kopie).value_or(u"");
    const Markuptext markup{text, stand.Stuecke()};
    const Kontext kontext = Kontextleser::Lies(text, stand.Stuecke(), nameOffset);
    const auto typ = Symbole::LoeseTyp(kompilation, kontext, name);
    const auto gewaehlt = Finde(markup, nameOffset, u"");
    const INamedTypeSymbol window = Grundtypen(kompilation).Window;
    if (!typ || !gewaehlt || (window && Erbt(typ, window)))
        return std::nullopt;
    // From the root to the selected element, so the innermost one is at the back.
    std::vector<Tag> kette = kontext.Offen;
    kette.push_back(*kontext.Tag);
    std::optional<ElementText> davor; // the element in `tag` behind which the copy would stand
    // Who copies what is selected wants it twice, not one in the other.
    if (text.substr(gewaehlt->TagAnfang).starts_with(kopie)) {
        davor = gewaehlt;
        kette.pop_back();
    }
    for (; !kette.empty(); kette.pop_back()) {
        const Tag& tag = kette.back();
        const auto eltern = Symbole::LoeseTyp(kompilation, kontext, tag.Name);
        // The element in `davor` stays the same here: the place behind it is still within that
        // property element.
        if (!eltern) // such as Grid.Children
            continue;
        if (const auto platz = Platz(kompilation, markup, tag.NameAnfang, eltern, typ)) {
            size_t kindOffset = 0;
            const std::u16string kind = OhneVergebeneNamen(markup, kopie);
            const Aenderung neu = davor ? Dahinter(text, *davor, kind, kindOffset)
                                        : Einfuegen(text, *platz, kind, einheit, kindOffset);
            std::u16string danach = stand.Text;
            danach.replace(neu.Von, neu.Bis - neu.Von, neu.Neu);
            const Schnappschuss spaeter(std::move(danach), 0, 0);
            // The name begins one behind the "<".
            return Ergebnis{{{stand.Bereich(neu.Von, neu.Bis), neu.Neu}},
                            spaeter.Bereich(kindOffset + 1, kindOffset + 1 + name.size())};
        }
        // This element doesn't take the copy, so in its parent the copy would stand right behind
        // it.
        davor = Finde(markup, tag.NameAnfang, u"");
    }
    return std::nullopt;
}

std::optional<Ablage::Ergebnis> Ablage::Lege(const Compilation& kompilation, const Schnappschuss& stand,
                                             std::span<const Stueck> stuecke, const Ziel& ziel,
                                             const Typ& typ, int32_t tabSize, bool insertSpaces) {
    const Markuptext markup{stand.Text, stuecke};
    const auto ort = Platz(kompilation, markup, ziel.NameOffset, ziel.Typ, typ);
    if (!ort)
        return std::nullopt;

    // Read at the place of insertion, because a prefix can also be declared on an element in
    // between.
    const Kontext kontext = Kontextleser::Lies(stand.Text, stuecke, ort->Leer ? ort->TagEnde : ort->EndTag);
    Ergebnis ergebnis;
    auto name = Symbole::Schreibweise(kontext, typ);
    size_t verschiebung = 0;
    if (!name) { // its namespace has no prefix yet
        const auto wurzel = std::ranges::find(stuecke, StueckArt::ElementName, &Stueck::Art);
        const auto wurzeltag = wurzel == stuecke.end() ? std::nullopt : Finde(markup, wurzel->Anfang, u"");
        if (!wurzeltag)
            return std::nullopt;
        std::u16string praefix = u"local";
        // Tries "local", then "local2", "local3" and so on until one is free.
        for (int i = 2; i < 100 && kontext.Namensraum(praefix); i++)
            praefix = Verbinde(u"local", i);
        const size_t stelle = markup.NachLetztem(wurzeltag->TagEnde);
        const std::u16string erklaerung =
            Verbinde(u" xmlns:", praefix, u"=\"using:", typ.ContainingNamespace().ToDisplayString(), u"\"");
        // This edit has to be the first, since it is looked up by index 0 below. Its place is in
        // the old text, like that of the second one.
        ergebnis.Edits.push_back({stand.Bereich(stelle, stelle), erklaerung});
        verschiebung = erklaerung.size();
        name = Verbinde(praefix, u":", typ.Name());
    }

    std::optional<Position> position;
    const auto canvas = kompilation.GetTypeByMetadataName(u"Tervan.UI.Layout.Canvas");
    // Only a canvas has positions, and only if its name can be written here; otherwise the child
    // goes in without one.
    const auto schreibweise =
        canvas && Erbt(ziel.Typ, canvas) ? Symbole::Schreibweise(kontext, canvas) : std::nullopt;
    if (schreibweise) {
        const auto ganz = [](double x) {
            // NaN is caught first, because clamping wouldn't remove it. The limit keeps the number
            // within int32_t: 12.6 becomes 13, and 5,000,000 becomes 1,000,000.
            return std::isnan(x) ? 0 : int32_t(std::nearbyint(std::clamp(x, -MaxLage, MaxLage)));
        };
        position = Position{*schreibweise + u".Left", *schreibweise + u".Top", ganz(ziel.X), ganz(ziel.Y)};
    }
    size_t kindOffset = 0;
    Aenderung neu =
        Einfuegen(stand.Text, *ort, Kind(*name, typ, position), Einheit(tabSize, insertSpaces), kindOffset);
    ergebnis.Edits.push_back({stand.Bereich(neu.Von, neu.Bis), neu.Neu});

    std::u16string danach = stand.Text;
    // The child goes in first. The declaration stands further ahead, and inserting it earlier
    // would have made neu.Von point to the wrong place.
    danach.replace(neu.Von, neu.Bis - neu.Von, neu.Neu);
    if (verschiebung) // the declaration stands before, in the root's tag
        danach.insert(stand.Offset(ergebnis.Edits[0].Range.Start), ergebnis.Edits[0].NewText);
    const Schnappschuss spaeter(std::move(danach), 0, 0);
    // The declaration moves the child back by its length, and 1 more skips the "<".
    const size_t anfang = kindOffset + verschiebung + 1;
    ergebnis.Auswahl = spaeter.Bereich(anfang, anfang + name->size());
    return ergebnis;
}

} // namespace Tervan::UI::Larix::Sprachserver
