/*
 * Evaluates constant expressions straight from the source text, without building a tree for them.
 * Wert handles "?:" and calls Binaer for the operators by precedence, which calls Unaer for the
 * operands; brackets, lists and array elements lead back to Wert. An empty result means "not
 * constant" and passes up through the operators, while a Festwert without a type stands for null.
 * Names are looked up through gruppe_ as seen from ort_, and rechnung_ does the arithmetic. All
 * methods advance the same token t_ and share tiefe_, which limits the recursion.
 */
#include "plattform/csharp/Rechner.h"

#include "plattform/csharp/Textwert.h"

#include <algorithm>

namespace Tervan::CSharp {

// gruppe and ort are kept as references and must outlive this object.
Rechner::Rechner(Quellgruppe& gruppe, const Bindungsort& ort, int32_t ab)
    : Syntaxleser({ort.Baum->Datei().Text, ort.Baum->Datei().Direktiven}, gruppe.Welt().Speicher(), nullptr),
      gruppe_(gruppe), ort_(ort), rechnung_(gruppe.Welt()) {
    Beginne(ab);
}

Rechner::Ergebnis Rechner::Wert() {
    if (++tiefe_ > MaxTiefe) {
        tiefe_--;
        return {};
    }
    Ergebnis wert = Binaer(1);
    if (Nimm(u'?')) {
        // Both branches are read, because the tokens have to be consumed, but only the chosen one
        // counts: "true ? 1 : F()" is 1 although F() is not constant.
        Ergebnis ja = Wert();
        Nimm(u':');
        Ergebnis nein = Wert();
        const bool* wahr = wert ? std::get_if<bool>(&wert->Wert) : nullptr;
        wert = wahr ? (*wahr ? ja : nein) : std::nullopt;
    }
    tiefe_--;
    return wert;
}

Rechner::Zeichen Rechner::Operator() const {
    // The first match wins, so longer operators must stand before their own beginnings: ">>>"
    // before ">>" before ">". A higher number binds tighter.
    constexpr Zeichen alle[] = {{u">>>", 8}, {u"<<", 8}, {u">>", 8}, {u"<=", 7}, {u">=", 7},
                                {u"==", 6},  {u"!=", 6}, {u"&&", 2}, {u"||", 1}, {u"<", 7},
                                {u">", 7},   {u"&", 5},  {u"^", 4},  {u"|", 3},  {u"+", 9},
                                {u"-", 9},   {u"*", 10}, {u"/", 10}, {u"%", 10}};
    if (t_.Art != Tokenart::Satz || t_ == Token::Pfeil)
        return {};
    // A token holds only one character of punctuation, so longer operators are recognized in the
    // text itself.
    std::u16string_view text = zerleger_.Text().substr(t_.Start, 3);
    auto z = std::ranges::find_if(alle, [&](const Zeichen& o) { return text.starts_with(o.Text); });
    return z == std::end(alle) ? Zeichen() : *z;
}

// Reads operators that bind at least as tightly as vorrang. The right side asks for one level
// more, which groups equal operators to the left: in "10 - 4 - 3" the inner call stops after 4,
// giving 6 and then 3. In "2 + 3 * 4" it takes "3 * 4" first.
Rechner::Ergebnis Rechner::Binaer(int vorrang) {
    Ergebnis links = Unaer();
    for (;;) {
        Zeichen z = Operator();
        if (z.Vorrang < vorrang || !z.Vorrang)
            return links;
        // Restarts behind the whole operator, which may span several tokens.
        Beginne(t_.Start + static_cast<int32_t>(z.Text.size()));
        const Ergebnis rechts = Binaer(z.Vorrang + 1);
        // There is no short circuit: both sides must be constant, even for "&&" and "||".
        links = links && rechts ? rechnung_.Rechne(z.Text, *links, *rechts) : std::nullopt;
    }
}

Rechner::Ergebnis Rechner::Unaer() {
    // At the depth limit a sign or "(" goes to Grundausdruck, which returns nothing for it and so
    // ends the recursion.
    if (tiefe_ >= MaxTiefe || t_.Art != Tokenart::Satz)
        return Grundausdruck();
    if (t_ == u'(')
        return Klammerausdruck();
    char16_t z = t_.Satz;
    if (z != u'-' && z != u'+' && z != u'!' && z != u'~')
        return Grundausdruck();
    Weiter();
    tiefe_++;
    Ergebnis wert = Unaer();
    tiefe_--;
    if (!wert)
        return {};
    return rechnung_.Rechne(z, *wert);
}

/// "(T)wert" or "(wert)"
Rechner::Ergebnis Rechner::Klammerausdruck() {
    Token anfang = t_;
    Weiter();
    if (t_.Art == Tokenart::Name || (t_.Art == Tokenart::Wort && IstTypwort(t_.Wort))) {
        const Typausdruck* typ = LiesTyp();
        if (Nimm(u')')) {
            // Anything but a plain name can only be a type, so "(int)-1" is a cast. After a name,
            // the next token decides: "(A)x" is a cast, but "(A)-1" is a subtraction, so "-" is
            // not in the list.
            bool sicher = typ->Art != Typausdruck::Form::Name;
            if (sicher || t_.Art == Tokenart::Name || t_.Art == Tokenart::Zahl || t_.Art == Tokenart::Text ||
                t_.Art == Tokenart::Zeichen || t_ == u'(' || t_ == u'~' || t_ == u'!' ||
                (t_.Art == Tokenart::Wort && !(t_ == Wort::Is) && !(t_ == Wort::As))) {
                tiefe_++;
                Ergebnis wert = Unaer();
                tiefe_--;
                return wert ? Ergebnis(WandleWert(*wert, *gruppe_.Binde(typ, ort_))) : wert;
            }
        }
        // It was no cast: go back to the "(" and read the same tokens as a value.
        t_ = anfang;
        Weiter();
    }
    Ergebnis wert = Wert();
    // Skips what could not be evaluated, so that the caller continues behind the bracket.
    if (!(t_ == u')'))
        Ausdruck(u')');
    Nimm(u')');
    return wert;
}

const Typ* Rechner::Typangabe() {
    Nimm(u'(');
    const Typ* typ = gruppe_.Binde(LiesTyp(), ort_);
    Nimm(u')');
    return typ;
}

Rechner::Ergebnis Rechner::Grundausdruck() {
    Token t = t_;
    if (t.Art == Tokenart::Name)
        return IstName(t, u"nameof") && Danach(t) == u'(' ? Nameof() : Name();
    if (t == u'[') {
        Weiter();
        return Festwert{nullptr, Liste(u']')};
    }
    // Left unconsumed, since it may be the "," or bracket that the caller is waiting for.
    if (t.Art == Tokenart::Satz || t.Art == Tokenart::Ende)
        return {};
    if (t.Art == Tokenart::Wort && IstTypwort(t.Wort))
        return Name();
    Weiter();
    switch (t.Art) {
    case Tokenart::Zahl:
        return rechnung_.Zahl(Text(t));
    case Tokenart::Zeichen:
        return rechnung_.Neuer(SpecialType::Char, Zeichenwert(Text(t)));
    case Tokenart::Text:
        if (auto text = Textwert(Text(t)))
            return rechnung_.Neuer(SpecialType::String, std::move(*text));
        return {};
    default:
        break;
    }
    switch (t.Wort) {
    case Wort::True:
    case Wort::False:
        return rechnung_.Neuer(SpecialType::Boolean, t == Wort::True);
    case Wort::Null:
        // Null is a constant, unlike the empty result: a value that has no type.
        return Festwert{};
    case Wort::Default:
        return t_ == u'(' ? WandleWert({}, *Typangabe()) : Festwert{};
    case Wort::Checked:
    case Wort::Unchecked:
        return Klammerausdruck();
    case Wort::Typeof: {
        const Typ* typ = Typangabe();
        const Typ* art = gruppe_.Welt().SucheMetaname(u"System.Type");
        return Festwert{art ? art : gruppe_.Welt().Fehlend(u"Type"), typ};
    }
    case Wort::Sizeof: {
        // Indexed by the number of the type, so the order must stay. A zero entry or an index past
        // the end means that the size is not constant.
        constexpr int groessen[] = {0, 0, 0, 1, 2, 1, 1, 2, 2, 4, 4, 8, 8, 16, 4, 8};
        auto typ = static_cast<size_t>(Zahlentyp(Typangabe()));
        return typ < std::size(groessen) && groessen[typ]
                   ? Ergebnis(rechnung_.Neuer(SpecialType::Int32, int64_t(groessen[typ])))
                   : std::nullopt;
    }
    case Wort::New:
        return Neues();
    default:
        return {};
    }
}

/// Only arrays can be constant: "new[] {…}", "new T[] {…}", "new T[0]".
Rechner::Ergebnis Rechner::Neues() {
    const Typ* typ = nullptr;
    if (t_ == u'[') {
        Feldrang();
    } else {
        typ = gruppe_.Binde(LiesTyp(), ort_);
        if (t_ == u'[') {
            Klammer();
            typ = Welt::Feld(*typ, 1);
        }
    }
    if (typ && typ->Form != TypeKind::Array)
        return {};
    // Starts with an empty list, so std::get below also holds when no "{" follows.
    Festwert feld{typ, std::vector<Festwert>()};
    if (Nimm(u'{'))
        feld.Wert = Liste(u'}');
    // With a known type each element is converted to the element type. For "new[]" the type comes
    // from the first element; if that has none, like null, the array stays without one.
    if (auto& teile = std::get<std::vector<Festwert>>(feld.Wert); typ)
        for (Festwert& teil : teile)
            teil = WandleWert(std::move(teil), *typ->Element);
    else if (!teile.empty() && teile[0].Typ)
        feld.Typ = Welt::Feld(*teile[0].Typ, 1);
    return feld;
}

// Expects the opening bracket to be consumed already and takes the closing one itself. Elements
// that are not constant become empty values, so the others keep their positions: "{1, F(), 3}"
// gives three. A trailing comma adds none.
std::vector<Festwert> Rechner::Liste(char16_t ende) {
    std::vector<Festwert> werte;
    while (!(t_ == ende) && !IstEnde()) {
        werte.push_back(Wert().value_or(Festwert{}));
        if (!(t_ == u',') && !(t_ == ende))
            Ausdruck(u',', ende);
        if (!Nimm(u','))
            break;
    }
    Nimm(ende);
    return werte;
}

// Names --------------------------------------------------------------------------------

Rechner::Ergebnis Rechner::Nameof() {
    Weiter();
    std::u16string_view name;
    int spitze = 0;
    // The first step skips the "(". The last name outside angle brackets wins: "A.B<C>.D" gives D,
    // and "List<int>" gives List. The ";" stops the loop when the ")" is missing.
    for (Weiter(); !IstEnde() && !(t_ == u')') && !(t_ == u';'); Weiter()) {
        spitze += (t_ == u'<') - (t_ == u'>');
        if (t_.Art == Tokenart::Name && spitze == 0)
            name = Klarname(Text(t_), speicher_);
    }
    Nimm(u')');
    return rechnung_.Neuer(SpecialType::String, std::u16string(name));
}

Rechner::Ergebnis Rechner::Konstante(const Typ* typ, std::u16string_view name) {
    // Searches the type and then its bases. Art has to be checked before the cast to Glied. The
    // value is worked out by the group the type belongs to, which need not be gruppe_.
    for (; typ; typ = Welt::Basis(*typ))
        for (const Daten* d : Welt::Glieder(*typ, name))
            if (d->Art == SymbolKind::Field && static_cast<const Glied*>(d)->Konstant)
                return const_cast<Baugruppe*>(typ->Gruppe)->Wert(*static_cast<const Glied*>(d)->Ursprung);
    return {};
}

/// "Name", "A.B<C>.Name", "int.MaxValue"
Rechner::Ergebnis Rechner::Name() {
    // Each part links to the one on its left, and links stays one part behind name. For
    // "A.B<C>.Name" it ends as the type A.B<C>, in which the constant "Name" is then looked up.
    const Typausdruck* links = nullptr;
    std::u16string_view name;
    for (;;) {
        Typausdruck* teil =
            NeuerTyp(t_.Art == Tokenart::Wort ? Typausdruck::Form::Wort : Typausdruck::Form::Name);
        teil->Wort = t_.Wort;
        teil->Links = links;
        teil->Name = name = Klarname(Text(t_), speicher_);
        Weiter();
        teil->Alias = t_ == Token::Doppelpunkte;
        // "<" may also be a comparison; only a matching end makes it type arguments.
        if (t_ == u'<' && Typargumentende())
            Typargumente(*teil);
        if (!(t_ == u'.') && !teil->Alias)
            break;
        Weiter();
        if (t_.Art != Tokenart::Name)
            return {};
        links = teil;
    }
    // A call is not constant.
    if (t_ == u'(')
        return {};
    if (links)
        return Konstante(gruppe_.Deute(*links, ort_).Typ, name);
    // A simple name is looked up from the innermost type outwards, and only then in the types of
    // "using static".
    for (const Typ* typ = ort_.In; typ; typ = typ->Aussen)
        if (Ergebnis wert = Konstante(typ, name))
            return wert;
    for (const Typ* typ : gruppe_.StatischeTypen(ort_))
        if (Ergebnis wert = Konstante(typ, name))
            return wert;
    return {};
}

std::vector<Attributargument> Rechner::Argumente() {
    std::vector<Attributargument> alle;
    Weiter();
    while (!(t_ == u')') && !IstEnde()) {
        Attributargument a;
        Token danach = Danach(t_);
        // "X: 1" and "X = 1" name an argument. "X == 1" is a comparison: its second "=" begins
        // exactly where the first one ends.
        if (t_.Art == Tokenart::Name &&
            (danach == u':' ||
             (danach == u'=' && !(Danach(danach) == u'=' && Danach(danach).Start == danach.End)))) {
            a.Name = Klarname(Text(t_), speicher_);
            a.Zuweisung = danach == u'=';
            Weiter();
            Weiter();
        }
        // An argument that is not constant is kept with an empty value, so that the number and
        // order of arguments still match the source.
        a.Wert = Wert();
        alle.push_back(std::move(a));
        if (!(t_ == u',') && !(t_ == u')'))
            Ausdruck(u',', u')');
        if (!Nimm(u','))
            break;
    }
    return alle;
}

} // namespace Tervan::CSharp
