/*
 * Reads one member of a type and appends it to the list in Anfang. Glied picks finalizers, events,
 * conversions and constructors by their first tokens; everything else begins with a type and goes
 * to MitTyp, which learns only after the name whether it is a field, method, property or indexer.
 * Its callers hand over attributes and modifiers already read, while Wert, which reads one enum
 * value, fetches its own attributes. Bodies and initial values are stepped over and kept only as
 * start positions. Neu puts a member into the list before the rest of it is read, so half-written
 * ones stay there with what was found.
 */
#include "plattform/csharp/Gliedleser.h"

namespace Tervan::CSharp {

void Gliedleser::Wert(Liste& glieder) {
    int32_t start = t_.Start;
    const Anfang anfang{Attribute(), 0, glieder};
    if (t_.Art != Tokenart::Name) {
        Ausdruck(u',');
        Nimm(u',');
        return;
    }
    Gliederklaerung* g = Neu(Gliedart::EnumMember, anfang);
    NimmName(*g);
    if (t_ == u'=')
        Anfangswert(*g, u',');
    g->Ganz = {start, letztesEnde_};
    // When a name follows directly, only the comma was forgotten, and the name is left for the
    // next call. Anything else is skipped up to a comma.
    if (!Nimm(u',') && !(t_ == u'}') && t_.Art != Tokenart::Name)
        Ausdruck(u',');
}

Gliederklaerung* Gliedleser::Neu(Gliedart art, const Anfang& anfang) {
    auto* g = speicher_.Neu<Gliederklaerung>(Gliederklaerung{.Art = art});
    g->Bezeichner = {t_.Start, t_.Start}; // until a name follows
    g->Attribute = anfang.Attribute;
    g->Modifikatoren = anfang.Modifikatoren;
    anfang.Glieder.push_back(g);
    return g;
}

void Gliedleser::NimmName(Gliederklaerung& g) {
    g.Name = Name(t_);
    g.Bezeichner = Ort(t_);
    Weiter();
}

// Expects t_ on "=" and steps over it, so g.Wert is the start of the expression itself.
void Gliedleser::Anfangswert(Gliederklaerung& g, char16_t oder) {
    Weiter();
    g.Wert = t_.Start;
    Ausdruck(u';', oder);
}

void Gliedleser::Glied(std::u16string_view typname, const Anfang& anfang) {
    if (t_ == u'~')
        return Finalisierer(anfang);
    if (t_ == Wort::Event)
        return Ereignis(anfang);
    if (t_ == Wort::Implicit || t_ == Wort::Explicit)
        return Umwandlung(anfang);
    // A constructor has no return type: it is known by a "(" right behind a name that equals that
    // of the enclosing type. Any other name here is read as a type.
    if (t_.Art == Tokenart::Name && Danach(t_) == u'(' && Name(t_) == typname)
        return Konstruktor(anfang);
    const Typausdruck* typ = LiesTyp();
    // Without a readable type no member is added.
    if (typ->Art != Typausdruck::Form::Fehler)
        MitTyp(typ, anfang);
}

void Gliedleser::Finalisierer(const Anfang& anfang) {
    Gliederklaerung* g = Neu(Gliedart::Finalizer, anfang);
    Weiter();
    if (t_.Art == Tokenart::Name)
        NimmName(*g);
    if (t_ == u'(')
        Klammer();
    Methodenrumpf(*g);
}

void Gliedleser::Konstruktor(const Anfang& anfang) {
    Gliederklaerung* g = Neu(Gliedart::Constructor, anfang);
    NimmName(*g);
    g->Parameter = Parameter(u')');
    // The body of a constructor begins at the colon, so that ": base(x)" belongs to it.
    // Methodenrumpf sets Rumpf to the place behind that, so the earlier start must be put back
    // after the call.
    int32_t rumpf = t_.Start;
    if (Nimm(u':')) {
        Weiter();
        if (t_ == u'(')
            Klammer();
    }
    Methodenrumpf(*g);
    g->Rumpf = rumpf;
}

void Gliedleser::Umwandlung(const Anfang& anfang) {
    Gliederklaerung* g = Neu(Gliedart::Operator, anfang);
    g->Umwandlung = true;
    g->Name = Text(t_);
    Weiter();
    if (!(t_ == Wort::Operator))
        Schnittstelle(*g);
    // A conversion has no name in the source, so its identifier is the word "operator". The type
    // it converts to stands behind that word.
    if (t_ == Wort::Operator) {
        g->Bezeichner = Ort(t_);
        Weiter();
    }
    if (IstName(t_, u"checked") || t_ == Wort::Checked) {
        g->Name = u"checked explicit";
        Weiter();
    }
    g->Typ = LiesTyp();
    if (t_ == u'(')
        g->Parameter = Parameter(u')');
    Methodenrumpf(*g);
}

/// "I<int>." before a name
void Gliedleser::Schnittstelle(Gliederklaerung& g) {
    if (t_.Art == Tokenart::Name)
        g.Schnittstelle = Namenskette();
    Nimm(u'.');
}

void Gliedleser::Ereignis(const Anfang& anfang) {
    Weiter();
    const Typausdruck* typ = LiesTyp();
    // "event E A, B;" makes two members that share one type, attributes and modifiers. An event
    // with accessors in braces stands alone and takes no semicolon.
    for (;;) {
        if (t_.Art != Tokenart::Name)
            return Melde(u"CS1001", u"Bezeichner erwartet.");
        Gliederklaerung* g = Neu(Gliedart::Event, anfang);
        g->Typ = typ;
        Gliedname(*g);
        if (t_ == u'{') {
            Zugriffe(*g);
            return;
        }
        g->Feldartig = true;
        if (t_ == u'=')
            Anfangswert(*g, u',');
        if (!Nimm(u','))
            break;
    }
    Erwarte(u';', u"CS1002");
}

/// The name of a member, with the interface in front of it. What is read as one chain of names is parted
/// here.
void Gliedleser::Gliedname(Gliederklaerung& g) {
    Token danach = Danach(t_);
    if (!(danach == u'.') && !(danach == u'<') && !(danach == Token::Doppelpunkte))
        return NimmName(g);
    const auto* kette = Namenskette();
    // The whole chain is the interface here. The name stays empty, and t_ is left on "this" for
    // MitTyp to go on with.
    if (t_ == u'.') { // I<int>.this[…]
        g.Schnittstelle = kette;
        Weiter();
        return;
    }
    // In "I<int>.M<T>" the part before the last link, I<int>, is the interface and M the name. T
    // was read as a type argument, so it is turned back into a type parameter below.
    g.Schnittstelle = kette->Links;
    g.Name = kette->Name;
    g.Bezeichner =
        kette->Name.empty() ? TextSpan{letztesEnde_, letztesEnde_} : Ort(zerleger_.Naechstes(kette->Ort));
    std::vector<Typparametererklaerung> parameter;
    for (const Typausdruck* p : kette->Argumente)
        if (p && p->Art == Typausdruck::Form::Name)
            parameter.push_back(
                {.Name = p->Name, .Ort = {p->Ort, p->Ort + static_cast<int32_t>(p->Name.size())}});
    g.Typparameter = speicher_.Kopie(parameter);
}

// Gives back the ">" that closes the first "<", not the token behind it. When none does, it stops
// at a semicolon, an opening brace or the end.
Token Gliedleser::ArgumentendeAb(Token t) {
    for (int tiefe = 0; t.Art != Tokenart::Ende && !(t == u';') && !(t == u'{'); t = Danach(t)) {
        tiefe += t == u'<';
        if (t == u'>' && --tiefe == 0)
            break;
    }
    return t;
}

void Gliedleser::MitTyp(const Typausdruck* typ, const Anfang& anfang) {
    if (t_ == Wort::Operator || (t_.Art == Tokenart::Name && IstOperatorMitSchnittstelle()))
        return Operator(typ, anfang);
    if (t_.Art != Tokenart::Name && !(t_ == Wort::This))
        return Melde(u"CS1001", u"Bezeichner erwartet.");
    // Begins as a field, since the kind shows only behind the name; the branches below change Art.
    Gliederklaerung* g = Neu(Gliedart::Field, anfang);
    g->Typ = typ;
    if (!(t_ == Wort::This))
        Gliedname(*g);
    // Asked again after Gliedname, because "I<int>.this" leaves t_ on "this" only then.
    if (t_ == Wort::This) {
        g->Art = Gliedart::Indexer;
        NimmName(*g);
        if (t_ == u'[')
            g->Parameter = Parameter(u']');
        Eigenschaftsrumpf(*g);
    } else if (t_ == u'(') {
        g->Art = Gliedart::Method;
        g->Parameter = Parameter(u')');
        g->Bedingungen = Grenzen();
        Methodenrumpf(*g);
    } else if (t_ == u'{' || t_ == Token::Pfeil) {
        g->Art = Gliedart::Property;
        Eigenschaftsrumpf(*g);
    } else {
        Felder(g, anfang);
    }
}

/// "static A I<A>.operator +(…)"
bool Gliedleser::IstOperatorMitSchnittstelle() {
    // Works on a copy, so t_ stays put if no operator is found. It walks over names, type
    // arguments and dots: "I<A>.operator" gives true, "M(" false at the first missing dot.
    Token t = t_;
    while (t.Art == Tokenart::Name) {
        t = Danach(t);
        if (t == u'<')
            t = Danach(ArgumentendeAb(t));
        if (!(t == u'.'))
            return false;
        t = Danach(t);
    }
    return t == Wort::Operator;
}

void Gliedleser::Operator(const Typausdruck* typ, const Anfang& anfang) {
    Gliederklaerung* g = Neu(Gliedart::Operator, anfang);
    g->Typ = typ;
    if (!(t_ == Wort::Operator))
        Schnittstelle(*g);
    Weiter();
    std::u16string name = Nimm(Wort::Checked) ? u"checked " : u"";
    // An empty place behind "operator" or "checked", for the case that no symbol follows.
    g->Bezeichner = {letztesEnde_, letztesEnde_};
    while (!(t_ == u'(') && !IstEnde() && !(t_ == u';') && !(t_ == u'{')) {
        // The symbol may consist of several tokens. Their texts are joined into the name, and the
        // identifier reaches from the first to the last.
        name += Text(t_);
        g->Bezeichner = {g->Bezeichner.Length() ? g->Bezeichner.Start : t_.Start, t_.End};
        Weiter();
    }
    g->Name = speicher_.Text(name);
    if (t_ == u'(')
        g->Parameter = Parameter(u')');
    Methodenrumpf(*g);
}

// MitTyp has already made the first field. Each further name gets its own entry with the same
// type, so "int a = 1, b;" makes two.
void Gliedleser::Felder(Gliederklaerung* g, const Anfang& anfang) {
    const Typausdruck* typ = g->Typ;
    for (;;) {
        if (t_ == u'[') { // fixed byte puffer[8]
            g->Fest = true;
            Klammer();
        }
        if (t_ == u'=')
            Anfangswert(*g, u',');
        if (!Nimm(u',') || t_.Art != Tokenart::Name)
            break;
        g = Neu(Gliedart::Field, anfang);
        g->Typ = typ;
        NimmName(*g);
    }
    Erwarte(u';', u"CS1002");
}

/// "{ … }", "=> …;" or ";"
void Gliedleser::Methodenrumpf(Gliederklaerung& g) {
    // A lone semicolon means no body, as for abstract methods; Rumpf is then the place of that
    // semicolon.
    g.MitRumpf = t_ == u'{' || t_ == Token::Pfeil;
    g.Rumpf = t_.Start;
    if (t_ == u'{')
        return Block();
    if (t_ == Token::Pfeil)
        Ausdruck(u';');
    Erwarte(u';', u"CS1002");
}

void Gliedleser::Eigenschaftsrumpf(Gliederklaerung& g) {
    if (t_ == u'{') {
        Zugriffe(g);
        // A semicolon is expected only after an initial value, as in "{ get; } = 5;".
        if (t_ == u'=') {
            Anfangswert(g);
            Erwarte(u';', u"CS1002");
        }
        return;
    }
    // "=> x;" is a getter without the word "get", so it is entered here.
    g.Get.Da = true;
    Methodenrumpf(g);
}

void Gliedleser::Zugriffe(Gliederklaerung& g) {
    g.Rumpf = t_.Start;
    Weiter();
    // "private set" begins like a declaration, so such a beginning ends the loop only if
    // IstZugriff says that it is no accessor.
    while (!IstEnde() && !(t_ == u'}') && !(IstErklaerungsanfang() && !IstZugriff())) {
        Attribute();
        uint32_t m = Modifikatoren();
        std::u16string_view name = t_.Art == Tokenart::Name ? Text(t_) : u"";
        if (name == u"get")
            g.Get = {.Da = true, .Modifikatoren = m};
        else if (name == u"set" || name == u"init")
            g.Set = {.Da = true, .Init = name == u"init", .Modifikatoren = m};
        else if (name != u"add" && name != u"remove") {
            // Skips what is no accessor. Where even Unbekanntes finds nothing to skip, the loop
            // must stop or it would run forever.
            int32_t start = t_.Start;
            Unbekanntes();
            if (t_.Start == start)
                break;
            continue;
        }
        Weiter();
        // One accessor with a body is enough; "{ get; set; }" leaves the flag unset. For "add" and
        // "remove" this is all that is recorded.
        g.MitRumpf |= t_ == u'{' || t_ == Token::Pfeil;
        if (t_ == u'{')
            Block();
        else if (t_ == Token::Pfeil)
            Ausdruck(u';');
        Nimm(u';');
    }
    Erwarte(u'}', u"CS1513");
}

/// "private set", not "private int x"
bool Gliedleser::IstZugriff() {
    Token t = t_;
    while (t.Art == Tokenart::Wort && AlsModifikator(t.Wort))
        t = Danach(t);
    if (!IstName(t, u"get") && !IstName(t, u"set") && !IstName(t, u"init"))
        return false;
    // A field whose type is called "get", as in "get x;", is no accessor: a name follows there.
    Token danach = Danach(t);
    return danach == u';' || danach == u'{' || danach == Token::Pfeil;
}

} // namespace Tervan::CSharp
