/*
 * Reads expressions straight from the tokens, noting finds and locals on the way and following
 * types where declarations tell them. Wert loops over operators and fetches operands through
 * Einzelner, while Grundwert chooses the form by the first token. Precedence plays no part, since
 * only names and plain types matter; a null type means "not known", not failure. Depth is counted
 * in tiefe_, and loops watch whether the token has moved, so deeply nested or unfinished code
 * still comes to an end.
 */
#include "plattform/csharp/Codeleser.h"

namespace Tervan::CSharp {

static bool IstBinaer(const Token& t) {
    constexpr std::u16string_view zeichen = u"+-*/%&|^<>=!?~";
    return t.Art == Tokenart::Satz && zeichen.find(t.Satz) != zeichen.npos;
}

bool Codeleser::IstZuweisung(const Token& t) {
    Token danach = Danach(t);
    // "==" arrives as two signs, so the second one has to touch the first to make it a comparison;
    // "a = b" has none there.
    return t == u'=' && !((danach == u'=' || danach == Token::Pfeil) && danach.Start == t.End);
}

const Typ* Codeleser::Wert() {
    if (tiefe_ >= MaxTiefe) {
        Ausdruck(u';', u',');
        return nullptr;
    }
    tiefe_++;
    const Typ* typ = Einzelner();
    // A round that does not move the token ends the loop.
    for (int32_t vorige = -1; t_.Start != vorige;) {
        vorige = t_.Start;
        if (t_ == Wort::Is) {
            Weiter();
            Muster(typ);
            typ = gruppe_.Welt().Spezial(SpecialType::Boolean);
        } else if (t_ == Wort::As) {
            Weiter();
            const Typausdruck* ziel = LiesTyp();
            Typnamen(ziel);
            typ = gruppe_.Binde(ziel, ort_);
        } else if (t_ == Wort::In) { // foreach
            Weiter();
            // In "foreach (var x in xs)" x was entered last and without a type, so it gets that of
            // the elements. A declared type stays.
            const Typ* element = Elementtyp(Wert());
            if (!lokale_.empty() && !lokale_.back().Typ)
                lokale_.back().Typ = element;
        } else if (t_ == Wort::Switch) {
            Weiter();
            Arme(typ);
            typ = nullptr;
        } else if (IstName(t_, u"with") && Danach(t_) == u'{') {
            Weiter();
            Liste(typ);
        } else if (IstBinaer(t_)) {
            bool zuweisung = IstZuweisung(t_) || (t_ == u'?' && Danach(t_) == u'?');
            // Takes the signs of the operator and any prefix signs behind it: in "a == -b" it
            // passes "=", "=" and "-".
            while (IstBinaer(t_))
                Weiter();
            const Typ* rechts = Einzelner();
            typ = !zuweisung ? nullptr : typ ? typ : rechts;
            // In "a ? b + c : d" the first round takes "?" and b, the next "+" and c, then skips
            // the colon and goes on to d.
            if (t_ == u':' && !zuweisung)
                Weiter(); // of "a ? b : c", and what follows is one more operand
            else
                continue;
            Einzelner();
        } else if (t_.Art == Tokenart::Name || t_.Art == Tokenart::Zahl || t_.Art == Tokenart::Text) {
            Einzelner(); // the next part of a query, or something unfinished
            typ = nullptr;
        } else {
            break;
        }
    }
    tiefe_--;
    return typ;
}

const Typ* Codeleser::Einzelner() {
    if (tiefe_ >= MaxTiefe)
        return nullptr;
    // Counted here as well, because prefix signs lead from Grundwert back to Einzelner without
    // passing Wert.
    tiefe_++;
    const Typ* typ = Grundwert();
    tiefe_--;
    return typ;
}

const Typ* Codeleser::Grundwert() {
    if (t_.Art == Tokenart::Text) {
        Token text = t_;
        // The holes of an interpolated string are read by moving the reader into them, but only
        // those that contain the name. Afterwards the string token has to be restored, or reading
        // would go on inside it.
        for (TextSpan loch : zerleger_.Loecher(text)) {
            Beginne(loch.Start);
            if (Enthaelt(loch))
                Wert();
        }
        t_ = text;
        Weiter();
        return Nach({.Typ = gruppe_.Welt().Spezial(SpecialType::String)});
    }
    if (t_.Art == Tokenart::Zahl || t_.Art == Tokenart::Zeichen) {
        Weiter();
        return Nach({});
    }
    if (t_ == u'(')
        return Klammerwert();
    if (t_ == u'[') {
        Klammerliste(u']');
        return Nach({});
    }
    if (t_ == u'-' || t_ == u'+' || t_ == u'!' || t_ == u'~' || t_ == u'&' || t_ == u'*' || t_ == u'^' ||
        t_ == u'.') {
        Weiter();
        return Einzelner();
    }
    if (t_.Art == Tokenart::Satz || IstEnde())
        return nullptr;
    if (t_.Art == Tokenart::Wort && !IstTypwort(t_.Wort))
        return MitWort();
    // Must be asked before NeuesLokales, to which "await x" would look like a declaration of x
    // with type await.
    if (IstVorwort())
        return NachVorwort();
    if (const Typ* neu = nullptr; NeuesLokales(neu))
        return neu;
    return Kette();
}

const Typ* Codeleser::MitWort() {
    Token wort = t_;
    Weiter();
    switch (wort.Wort) {
    case Wort::This:
        return Nach({.Typ = ort_.In});
    case Wort::Base:
        return Nach({.Typ = ort_.In ? Welt::Basis(*ort_.In) : nullptr});
    case Wort::New:
        return Neues();
    case Wort::Typeof:
    case Wort::Sizeof:
    case Wort::Default:
        // "default" without a bracket ends here with no type.
        if (!Nimm(u'('))
            return nullptr;
        Typnamen(LiesTyp());
        Nimm(u')');
        return Nach({});
    case Wort::Delegate: {
        size_t davor = lokale_.size();
        if (t_ == u'(')
            Klammerinhalt();
        if (t_ == u'{')
            Anweisung();
        lokale_.resize(davor);
        return nullptr;
    }
    case Wort::True:
    case Wort::False:
    case Wort::Null:
        return Nach({});
    default: // "out", "ref", "throw", "checked" … stand before an expression
        return t_ == u'{' || t_ == u';' ? nullptr : Einzelner();
    }
}

/// The bracket that closes the one at `t`, or where it gets clear that none of a type or of a lambda's
/// parameters does.
Token Codeleser::Klammerzu(Token t) {
    // The limit keeps looking ahead cheap, since nested brackets are searched again at every
    // level.
    constexpr int MaxToken = 200;
    for (int tiefe = 0, n = 0; n < MaxToken; n++, t = Danach(t)) {
        tiefe += (t == u'(') - (t == u')');
        if (tiefe == 0 || t == u';' || t == u'{' || t.Art == Tokenart::Ende)
            break;
    }
    return t;
}

/// "(x)", "(T)x", "(a, b)" or "(a, b) => …"
const Typ* Codeleser::Klammerwert() {
    const Token auf = t_, zu = Klammerzu(auf), danach = zu == u')' ? Danach(zu) : zu;
    if (zu == u')' && danach == Token::Pfeil) {
        const size_t davor = lokale_.size();
        Lambdaparameter();
        Lambda(davor);
        return nullptr;
    }
    // Only a token that begins an operand makes a cast likely. A sign does not: "(a) - b" is read
    // as a subtraction.
    const bool umwandlung = danach.Art == Tokenart::Name || danach.Art == Tokenart::Text ||
                            danach.Art == Tokenart::Zahl || danach.Art == Tokenart::Zeichen ||
                            danach == u'(' || danach == Wort::This || danach == Wort::New ||
                            danach == Wort::Base;
    if (umwandlung) {
        Weiter();
        const Typausdruck* ziel = LiesTyp();
        // The type has to reach exactly to the closing bracket and bind to something. Names are
        // noted only after that, because on failure the bracket is read again from its start and
        // would be noted twice.
        if (t_ == u')' && t_.Start == zu.Start) {
            if (const Typ* typ = gruppe_.Binde(ziel, ort_); typ->Form != TypeKind::Error) {
                Typnamen(ziel);
                Weiter();
                Einzelner();
                return typ;
            }
        }
        t_ = auf;
    }
    return Nach({.Typ = Klammerinhalt()});
}

/// "(int a, b)"
void Codeleser::Lambdaparameter() {
    for (Weiter(); !(t_ == u')') && !IstEnde();) {
        Nimm(Wort::Ref) || Nimm(Wort::Out) || Nimm(Wort::In) || Nimm(Wort::Params);
        const Typ* typ = nullptr;
        // A parameter directly followed by a comma or the closing bracket has no type of its own,
        // as in "(a, b)".
        if (!(Danach(t_) == u',') && !(Danach(t_) == u')')) {
            const Typausdruck* a = LiesTyp();
            Typnamen(a);
            typ = gruppe_.Binde(a, ort_);
        }
        lokale_.push_back({t_.Art == Tokenart::Name ? Name(t_) : u"", typ});
        Weiter();
        if (!Nimm(u','))
            break;
    }
    Nimm(u')');
}

const Typ* Codeleser::Neues() {
    if (t_ == u'{' || t_ == u'(' || t_ == u'[') { // without a name
        // "new { A = 1 }" declares its names instead of referring to members, which Liste has to
        // know.
        bool ohneTyp = t_ == u'{';
        if (!ohneTyp)
            Klammerliste(t_ == u'(' ? u')' : u']');
        if (t_ == u'{')
            Liste(nullptr, ohneTyp);
        return Nach({});
    }
    const Typausdruck* a = LiesTyp();
    Typnamen(a);
    const Typ* typ = gruppe_.Binde(a, ort_);
    if (t_ == u'(')
        Klammerliste(u')');
    while (t_ == u'[') {
        Klammerliste(u']');
        // Each bracket makes one more array around the type: "new T[3]" is an array of T.
        typ = Welt::Feld(*typ, 1);
    }
    if (t_ == u'{')
        Liste(typ);
    return Nach({.Typ = typ});
}

void Codeleser::Liste(const Typ* typ, bool anonym) {
    tiefe_++;
    do {
        int32_t start = t_.Start;
        Weiter();
        // Ends an empty list and one with a trailing comma.
        if (t_ == u'}')
            break;
        if (tiefe_ >= MaxTiefe) {
            Ausdruck(u',', u'}');
            continue;
        }
        const Typ* teil = nullptr;
        if (t_.Art == Tokenart::Name && IstZuweisung(Danach(t_))) {
            const Daten* d = typ ? SucheGlied(typ, Name(t_)) : nullptr;
            // Without a known type the name may or may not be the member sought, so it is noted as
            // unclear; in an anonymous type it is certain not to be.
            Merke(t_, d, !anonym);
            teil = d ? NachGlied(d).Typ : nullptr;
            Weiter();
            // Only "[2] = 3" of an indexer is meant; in an array a bracket begins an ordinary
            // value.
            Weiter();
        } else if (t_ == u'[' && typ && typ->Form != TypeKind::Array) {
            Klammerliste(u']');
            Nimm(u'=');
        }
        if (t_ == u'{')
            Liste(teil);
        else
            Wert();
        if (t_.Start == start)
            break;
    } while (t_ == u',');
    if (!(t_ == u'}'))
        Ausdruck(u'}');
    Nimm(u'}');
    tiefe_--;
}

void Codeleser::Klammerliste(char16_t zu) {
    int32_t start;
    do {
        start = t_.Start;
        Weiter();
        Argument();
    } while (t_ == u',' && t_.Start != start);
    // Skips to the closing bracket, except at ";" or "}", so that an unfinished list does not
    // swallow the statements behind it.
    if (!(t_ == zu) && !(t_ == u';') && !(t_ == u'}'))
        Ausdruck(zu);
    Nimm(zu);
}

/// "name:" in front of an argument, or of a part of a tuple.
void Codeleser::Argumentname() {
    // The label names a parameter or tuple part, so it is passed over and never noted as a find.
    if (t_.Art == Tokenart::Name && Danach(t_) == u':') {
        Weiter();
        Weiter();
    }
}

void Codeleser::Argument() {
    Argumentname();
    // With "F()" there is nothing to read.
    if (!(t_ == u')') && !(t_ == u']'))
        Wert();
}

} // namespace Tervan::CSharp
