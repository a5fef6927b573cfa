/*
 * Works out which element, attribute and end tag names fit at the cursor and gathers them into one
 * completion list. Liste builds an object for the request, picks a branch by the kind of place,
 * and moves the list out of the shared sammler_ at the end. The branches take their candidates
 * from the namespaces in scope, the type of the element and two fixed tables. The collector drops
 * a label it already has, so the order of the calls decides whose detail and rank survive. Sort
 * texts begin with a digit that keeps the groups apart.
 */
#include "larix/server/Vervollstaendigung.h"

#include "basis/text/Text.h"
#include "larix/dokument/Namensraeume.h"

namespace Tervan::UI::Larix::Sprachserver {

using CSharp::INamedTypeSymbol;

namespace {

// Elemente offers these inside a parent, before the types in scope, so on an equal label the entry
// from here stays.
constexpr std::u16string_view BesondereElemente[] = {u"Style",
                                                     u"ControlTemplate",
                                                     u"DataTemplate",
                                                     u"ItemsPanelTemplate",
                                                     u"Setter",
                                                     u"Trigger",
                                                     u"MultiTrigger",
                                                     u"DataTrigger",
                                                     u"MultiDataTrigger",
                                                     u"Condition",
                                                     u"ResourceDictionary"};

/// They aren't built by their properties, so the language itself says which attributes they have.
constexpr struct {
    // Unused places in Namen are empty and get skipped. An empty Um means that the row holds
    // anywhere. An element may have several rows, and the names of all matching ones add up.
    std::u16string_view Element, Namen[3], Um; // some only inside another element
} Eigenattribute[] = {
    {u"Style", {u"TargetType", u"BasedOn"}},
    {u"ControlTemplate", {u"TargetType"}},
    {u"Setter", {u"Property", u"Value"}},
    {u"Setter", {u"TargetName"}, u"ControlTemplate.Triggers"},
    {u"Trigger", {u"Property", u"Value"}},
    {u"DataTrigger", {u"Binding", u"Value"}},
    {u"Condition", {u"Property", u"Binding", u"Value"}},
    {u"ResourceDictionary", {u"Source"}, u"ResourceDictionary.MergedDictionaries"},
};

// Turns an empty text into an absent one, so that the optional fields of an item stay unset
// instead of holding "".
std::optional<std::u16string> Wahltext(std::u16string text) {
    return text.empty() ? std::nullopt : std::optional(std::move(text));
}

} // namespace

// What is collected -----------------------------------------------------------------------------

void Sammler::Neu(std::u16string label, int32_t art, std::u16string detail, std::u16string einsetzen,
                  std::u16string sortierung) {
    // Length of the typed part that a label must begin with, up to and including the last dot or
    // colon. For "Grid.Ro" it is 5, so "Grid.Row" passes and "Button" doesn't. For "Ro" it is 0
    // and each label passes.
    const size_t vorsilbe = getippt_.find_last_of(u".:") + 1; // npos + 1 is 0
    if (gesehen_.contains(label) ||
        !Beginnt(label, std::u16string_view(getippt_).substr(0, vorsilbe), GrossKlein::Egal))
        return;
    // At the limit the list is marked incomplete and sieved down to labels that contain the typed
    // letters, which may make room again. If nothing has been typed, the sieve removes nothing and
    // the list stays as it is.
    if (liste_.Items.size() >= Hoechstens) {
        liste_.IsIncomplete = true;
        // One sieving is enough: from here on gesiebt_ is set, and the check below keeps
        // unsuitable labels from getting in.
        if (!std::exchange(gesiebt_, true))
            std::erase_if(liste_.Items, [&](const auto& item) { return !IstGemeint(item.Label); });
        if (liste_.Items.size() >= Hoechstens)
            return;
    }
    if (gesiebt_ && !IstGemeint(label))
        return;
    gesehen_.insert(label);
    // An order given by the caller wins over the rank. With neither, SortText stays absent.
    if (sortierung.empty() && !rang_.empty())
        sortierung = rang_ + label;
    // A "$" in the given text makes it a snippet, so callers must pass literal parts through
    // Maskiere first. A label that is inserted itself gets this done here: "a$b" goes out as the
    // snippet "a\$b" and arrives as "a$b".
    bool schnipsel = einsetzen.find(u'$') != einsetzen.npos;
    if (einsetzen.empty()) {
        schnipsel = label.find_first_of(u"$\\") != label.npos;
        einsetzen = schnipsel ? Maskiere(label) : label;
    }
    // The edit replaces the whole typed range, so the inserted text has to repeat a prefix such as
    // "Grid.". In the protocol, format 2 is a snippet and 1 is plain text.
    liste_.Items.push_back({.Label = label,
                            .Kind = art,
                            .Detail = Wahltext(std::move(detail)),
                            .SortText = Wahltext(std::move(sortierung)),
                            .InsertTextFormat = schnipsel ? 2 : 1,
                            .TextEdit = Lsp::TextEdit{bereich_, std::move(einsetzen)}});
}

/// Whether the label has the typed letters in their order. Where there is no room for all, only those count.
bool Sammler::IstGemeint(std::u16string_view label) const {
    // Counts the typed letters found so far; a letter of the label moves it on by one at most.
    // "gw" fits "GridView": g matches G, r, i, d, V, i and e are passed over, w matches w. Empty
    // input fits any label.
    size_t i = 0;
    for (const char16_t c : label)
        i += i < getippt_.size() && Gleich({&c, 1}, {&getippt_[i], 1}, GrossKlein::Egal);
    return i == getippt_.size();
}

// Backslash, dollar and closing brace have a meaning in snippets, so each gets a backslash in
// front.
std::u16string Sammler::Maskiere(std::u16string_view text) {
    std::u16string ergebnis;
    for (const char16_t c : text) {
        if (c == u'\\' || c == u'$' || c == u'}')
            ergebnis += u'\\';
        ergebnis += c;
    }
    return ergebnis;
}

// Which kind of place -----------------------------------------------------------------------------

Vervollstaendigung::Vervollstaendigung(const Sicht& sicht, const CancellationToken& abbruch)
    : sicht_(sicht), kontext_(sicht.Kontext), kompilation_(sicht.Analyse->Kompilation()), abbruch_(abbruch),
      haupt_(Symbole::Praefix(kontext_, MarkupNamensraum)), x_(Symbole::Praefix(kontext_, XNamensraum)),
      sammler_(Ab(kontext_.Anfang)) {}

// The object lives just for this call. Places of another kind than the four below get an empty
// list.
Lsp::CompletionList Vervollstaendigung::Liste(const Sicht& sicht, const CancellationToken& abbruch) {
    Vervollstaendigung v(sicht, abbruch);
    switch (sicht.Kontext.Art) {
    case KontextArt::Starttag:
        // Elemente goes through FuerTypen, which dereferences the compilation.
        if (v.kompilation_)
            v.Elemente();
        break;
    case KontextArt::Endtag:
        v.Endtag();
        break;
    case KontextArt::Attributstelle:
        v.Attribute();
        break;
    case KontextArt::Attributwert:
        v.Werte();
        break;
    default:
        break;
    }
    return std::move(v.sammler_).Liste();
}

void Vervollstaendigung::Endtag() {
    const Tag* eltern = kontext_.Eltern();
    if (!eltern)
        return;
    // If a ">" already follows the cursor, it isn't inserted again: "</Gr" becomes "</Grid>", and
    // with ">" behind the cursor only the name is filled in.
    const std::u16string_view rest = std::u16string_view(sicht_.Analyse->Stand->Text).substr(sicht_.Offset);
    sammler_.Neu(std::u16string(eltern->Name), VorschlagKlasse, {},
                 Sammler::Maskiere(eltern->Name) + (rest.starts_with(u'>') ? u"" : u">"));
}

// Elements ----------------------------------------------------------------------------------------

template <typename F>
void Vervollstaendigung::FuerTypen(F nimm) const {
    // One URI can stand for several namespaces, and a namespace can be reached by several
    // prefixes. The same type may therefore arrive more than once, each time with another prefix.
    for (const auto& [praefix, uri] : kontext_.Namensraeume())
        for (const std::u16string_view namensraum : Symbole::Namensraeume(uri)) {
            const auto typen = Symbole::Typen(*kompilation_, namensraum);
            for (const INamedTypeSymbol& typ : *typen) {
                // Checked for each type, since a namespace can hold very many and a cancelled
                // request shouldn't run through them.
                abbruch_.Pruefe();
                nimm(typ, praefix);
            }
        }
}

// Fills the collector it is given, not necessarily sammler_. No order is passed, so the rank set
// in that collector applies.
void Vervollstaendigung::Typen(Sammler& sammler,
                               const std::function<bool(const INamedTypeSymbol&)>& passt) const {
    FuerTypen([&](const INamedTypeSymbol& typ, std::u16string_view praefix) {
        if (passt(typ))
            sammler.Neu(Symbole::Mit(praefix, typ.Name()), VorschlagKlasse, typ.ToDisplayString());
    });
}

// Rank 1 holds what fits best here, roots or property elements, and rank 2 the rest. The roots
// have to come before FuerTypen: a type with the same label would otherwise take their place with
// rank 2.
void Vervollstaendigung::Elemente() {
    const Tag* eltern = kontext_.Eltern();
    if (!eltern && haupt_)
        for (const std::u16string_view wurzel : {u"Window", u"UserControl", u"ResourceDictionary"})
            sammler_.Neu(Symbole::Mit(*haupt_, wurzel), VorschlagKlasse, u"LARIX", {},
                         std::u16string(u"1").append(wurzel));
    // A parent with a dot in its name is itself a property element and has no properties to offer.
    // Collections stay in, unlike in Eigenschaftsnamen, because child elements can fill them. The
    // label repeats the parent's name as written, but the order goes by the property alone:
    // "Grid.Margin" sorts as "1Margin".
    if (eltern && eltern->Name.find(u'.') == std::u16string_view::npos && sicht_.Element)
        for (const LxEigenschaft& p : Symbole::Eigenschaften(sicht_.Element->Typ))
            if (!p.NurLesbar)
                sammler_.Neu((std::u16string(eltern->Name) + u'.').append(p.Name), VorschlagEigenschaft,
                             p.Typ.ToDisplayString(), {}, std::u16string(u"1").append(p.Name));
    if (eltern && haupt_)
        for (const std::u16string_view wort : BesondereElemente)
            sammler_.Neu(Symbole::Mit(*haupt_, wort), VorschlagKlasse, u"LARIX", {},
                         std::u16string(u"2").append(wort));
    FuerTypen([&](const INamedTypeSymbol& typ, std::u16string_view praefix) {
        if (!Symbole::Erzeugbar(typ))
            return;
        const std::u16string label = Symbole::Mit(praefix, typ.Name());
        sammler_.Neu(label, VorschlagKlasse, typ.ToDisplayString(), {}, u"2" + label);
    });
}

// Attributes ----------------------------------------------------------------------------------------

INamedTypeSymbol Vervollstaendigung::Elementtyp() const {
    // The type found by the translator goes first. If there is none, or it isn't a named type, the
    // name of the tag is looked up. Without a compilation or a tag the result is empty, so callers
    // have to test it.
    if (sicht_.Element)
        if (const auto typ = sicht_.Element->Typ.As<INamedTypeSymbol>())
            return typ;
    return kompilation_ && kontext_.Tag ? Symbole::LoeseTyp(*kompilation_, kontext_, kontext_.Tag->Name)
                                        : INamedTypeSymbol();
}

/// An attribute that gets another name keeps its value.
void Vervollstaendigung::AttributNeu(const std::u16string& label, int32_t art, std::u16string detail,
                                     Text rang) {
    // With a value in place only the name is replaced. Otherwise "Width" becomes Width="$1"$0: the
    // cursor lands between the quotes, and the next tab stop is behind them.
    const bool hatWert = kontext_.Attribut && kontext_.Attribut->WertAnfang;
    sammler_.Neu(label, art, std::move(detail), Sammler::Maskiere(label) + (hatWert ? u"" : u"=\"$1\"$0"),
                 std::u16string(rang) + label);
}

void Vervollstaendigung::Attribute() {
    const char16_t davor = sicht_.Analyse->Stand->Text[kontext_.Anfang - 1];
    if (davor == u'"' || davor == u'\'')
        return; // a value has just ended: Enter shall begin a new line
    const Tag& tag = *kontext_.Tag;
    // A name already on the tag isn't offered again, except that of the attribute being edited,
    // which is told apart by where it begins.
    const auto frei = [&](Text name) {
        return std::ranges::none_of(tag.Attribute, [&](const TagAttribut& a) {
            return a.Name == name && !(kontext_.Attribut && a.NameAnfang == kontext_.Attribut->NameAnfang);
        });
    };
    const auto wort = [&](Text name, const char16_t* detail) {
        if (const std::u16string label = Symbole::Mit(*x_, name); frei(label))
            AttributNeu(label, VorschlagWort, detail, u"3");
    };
    // An attribute without a prefix is in no namespace in XML, so with an empty prefix these words
    // couldn't be written.
    if (x_ && !x_->empty()) {
        wort(u"Name", u"Name des Elements (Feld im Code-Behind)");
        wort(u"Key", u"Schlüssel einer Ressource");
        wort(u"DataType", u"Typ der Daten für Bindungen");
        // No element is open around the tag, so it is the root.
        if (kontext_.Offen.empty())
            wort(u"Class", u"Klasse im Code-Behind");
    }
    // For these elements the table replaces the properties of the type, even if all its names are
    // already used up.
    if (BesondereAttribute(frei))
        return;
    if (const INamedTypeSymbol typ = Elementtyp())
        Eigenschaftsnamen(typ, frei);
}

bool Vervollstaendigung::BesondereAttribute(const std::function<bool(Text)>& frei) {
    const Tag& tag = *kontext_.Tag;
    bool ist = false;
    for (const auto& [element, namen, um] : Eigenattribute) {
        // Both the local name and the spelling with the main prefix must match, so an element of
        // the same name from another namespace doesn't count. Um may be any open element, not just
        // the nearest. A ResourceDictionary outside of MergedDictionaries matches no row and gets
        // its ordinary properties.
        if (!haupt_ || element != tag.LokalerName() || Symbole::Mit(*haupt_, element) != tag.Name ||
            (!um.empty() && std::ranges::find(kontext_.Offen, um, &Tag::LokalerName) == kontext_.Offen.end()))
            continue;
        for (const std::u16string_view name : namen)
            if (!name.empty() && frei(name))
                AttributNeu(std::u16string(name), VorschlagEigenschaft, {}, u"1");
        ist = true;
    }
    return ist;
}

// Ranks: properties 1, events 2, the words of Attribute 3, attached properties 4. Collections and
// read-only properties are left out, as an attribute can't set them.
void Vervollstaendigung::Eigenschaftsnamen(const Typ& typ, const std::function<bool(Text)>& frei) {
    for (const LxEigenschaft& p : Symbole::Eigenschaften(typ))
        if (!p.Sammlung && !p.NurLesbar && frei(p.Name))
            AttributNeu(std::u16string(p.Name), VorschlagEigenschaft, p.Typ.ToDisplayString(), u"1");
    for (const CSharp::ISymbol& ereignis : Symbole::Ereignisse(typ))
        if (const std::u16string name(Symbole::Ereignisname(ereignis)); frei(name))
            AttributNeu(name, VorschlagEreignis, u"Ereignis", u"2");
    FuerAngehaengte(typ, [&](const LxAngehaengt& a, const std::u16string& label) {
        if (frei(label))
            AttributNeu(label, VorschlagEigenschaft, a.Typ.ToDisplayString(), u"4");
    });
}

void Vervollstaendigung::FuerAngehaengte(
    const Typ& typ, const std::function<void(const LxAngehaengt&, const std::u16string&)>& nimm) const {
    // Gathered first, so that the attached properties of all namespaces in scope come from one
    // lookup.
    std::vector<std::u16string_view> namensraeume;
    for (const auto& [praefix, uri] : kontext_.Namensraeume())
        for (const std::u16string_view namensraum : Symbole::Namensraeume(uri))
            namensraeume.push_back(namensraum);
    // An owner without a spelling in this scope is passed over, since its property couldn't be
    // written here.
    for (const LxAngehaengt& a : Symbole::Angehaengte(*kompilation_, namensraeume))
        if (Passt(typ, a.Element))
            if (const auto besitzer = Symbole::Schreibweise(kontext_, a.Besitzer))
                nimm(a, (*besitzer + u'.').append(a.Name));
}

} // namespace Tervan::UI::Larix::Sprachserver
