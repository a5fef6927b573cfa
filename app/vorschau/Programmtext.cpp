/*
 * Turns the C# text of a generated class into statement and expression trees. The constructor of
 * Programmtext runs a reader once over its text: it goes from token to token, picks up the
 * namespace, the class with its base and the body of InitializeComponent, and parses that body by
 * recursive descent. The current token, t_, is the state that the methods share; where a form
 * shows itself late, a method keeps that token and goes back to it. The nodes belong to the
 * Programmtext, and a form that isn't expected ends in a FormatException.
 */
#include "app/vorschau/Programmtext.h"

#include "basis/objekte/Kiste.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Zahl.h"
#include "plattform/csharp/Textwert.h"
#include "plattform/csharp/Zerleger.h"

namespace Tervan::UI::Designer {

using CSharp::Schluesselwort;
using CSharp::Token;
using CSharp::Tokenart;
using Form = Ausdruck::Form;

/// Reads the few forms that the translator writes.
class Programmleser {
public:
    explicit Programmleser(Programmtext& programm)
        : programm_(programm), direktiven_(programm.text_, {}), zerleger_(programm.text_, direktiven_) {
        Weiter();
    }

    void Lies() {
        std::u16string raum;
        while (t_.Art != Tokenart::Ende) {
            if (Nimm(Schluesselwort::Namespace)) {
                // The dot is put there for the class name: namespace A.B and class C give A.B.C.
                raum = Weg() + u'.';
            } else if (IstWort(u"partial") && programm_.Klassenname.empty()) {
                Weiter();
                Weiter(); // class
                programm_.Klassenname = raum.append(Name());
                Erwarte(u':');
                programm_.Basisklasse = Typ();
            } else if (IstWort(u"InitializeComponent")) {
                Weiter();
                Erwarte(u'(');
                Erwarte(u')');
                // A call such as "InitializeComponent();" has no block and is passed over. The
                // first block ends the reading, so nothing behind it is looked at.
                if (t_ == u'{')
                    return programm_.Aufbau = Block(), void();
            } else {
                Weiter();
            }
        }
    }

private:
    // Words -------------------------------------------------------------------------------------

    void Weiter() {
        // Keeps the end of the token being left; Objekt looks at the character before it to tell
        // an array from an object.
        ende_ = t_.End;
        t_ = zerleger_.Naechstes(t_.End);
    }
    // Tokens are found by position, so going back needs just the token. ende_ isn't set back and
    // may be relied on only right after a Weiter.
    void Zurueck(const Token& t) { t_ = t; }
    std::u16string_view Text() const {
        return std::u16string_view(programm_.text_).substr(t_.Start, t_.End - t_.Start);
    }
    bool IstWort(std::u16string_view wort) const { return t_.Art == Tokenart::Name && Text() == wort; }
    template <typename T>
    bool Nimm(T was) {
        if (!(t_ == was))
            return false;
        Weiter();
        return true;
    }
    /// Two signs that touch each other: "&&".
    bool NimmPaar(char16_t satz) {
        const Token erstes = t_;
        if (!Nimm(satz))
            return false;
        if (t_.Start == erstes.End && Nimm(satz))
            return true;
        // The single sign goes back for others to read: in "a = b", Gleich tries for == first, and
        // Eine still needs the =.
        Zurueck(erstes);
        return false;
    }
    template <typename T>
    void Erwarte(T was) {
        if (!Nimm(was))
            Wirf();
    }
    [[noreturn]] void Wirf() const {
        throw FormatException(u"Unerwartet im erzeugten Code: " + std::u16string(Text()));
    }
    std::u16string_view Name() {
        // Keywords pass as names too, which "this" and the double in "double.NaN" rely on.
        std::u16string_view name = Text();
        if (t_.Art != Tokenart::Name && t_.Art != Tokenart::Wort)
            Wirf();
        Weiter();
        if (name.starts_with(u'@'))
            name.remove_prefix(1);
        return name;
    }

    // Types -------------------------------------------------------------------------------------

    /// With `typargument`, the first type argument is put there; all are left out of the name.
    std::u16string Weg(std::u16string* typargument = nullptr) {
        std::u16string weg;
        if (IstWort(u"global")) {
            Weiter();
            Erwarte(Token::Doppelpunkte);
        }
        do {
            weg.append(weg.empty() ? u"" : u".").append(Name());
            Typargumente(typargument);
        } while (Nimm(u'.'));
        return weg;
    }
    void Typargumente(std::u16string* erstes) {
        if (!Nimm(u'<'))
            return;
        std::u16string typ = Typ();
        if (erstes)
            *erstes = std::move(typ);
        while (Nimm(u','))
            Typ();
        Erwarte(u'>');
    }
    std::u16string Typ() {
        std::u16string typ = Weg();
        // Both marks are dropped, so "A.B?[]" gives A.B. The brackets must be empty; a size in
        // them throws.
        while (Nimm(u'?') || (t_ == u'[' && (Weiter(), Erwarte(u']'), true))) {
        }
        return typ;
    }

    // Statements --------------------------------------------------------------------------------

    std::vector<Anweisung> Block() {
        std::vector<Anweisung> block;
        Erwarte(u'{');
        // At the end of the text Eine throws, so a missing brace can't keep this loop going.
        while (!Nimm(u'}'))
            block.push_back(Eine());
        return block;
    }

    Anweisung Eine() {
        Anweisung a{.Art = Anweisung::Form::Aufruf};
        if (Nimm(Schluesselwort::Return)) {
            a.Art = Anweisung::Form::Rueckgabe;
            a.Wert = Lesen();
        } else if (IstWort(u"var")) {
            Weiter();
            a.Art = Anweisung::Form::Variable;
            a.Name = Name();
            Erwarte(u'=');
            a.Wert = Lesen();
        } else {
            a.Wert = Lesen();
            const bool abonniert = Nimm(u'+');
            if (Nimm(u'=')) {
                a.Art = abonniert ? Anweisung::Form::Abonnement : Anweisung::Form::Zuweisung;
                // Lesen runs before the exchange, which then hands out the old Wert: what was
                // first read as a value becomes the target.
                a.Ziel = std::exchange(a.Wert, Lesen());
            }
        }
        Erwarte(u';');
        return a;
    }

    // Expressions -------------------------------------------------------------------------------

    Ausdruck& Neu(Form art, std::vector<const Ausdruck*> teile = {}) {
        // References and pointers to nodes are held while further nodes are added, as in Objekt,
        // so ausdruecke_ must be a container that doesn't move its elements when it grows.
        Ausdruck& a = programm_.ausdruecke_.emplace_back();
        a.Art = art;
        a.Teile = std::move(teile);
        return a;
    }
    const Ausdruck* Konstante(Ref<Objekt> wert) {
        Ausdruck& a = Neu(Form::Konstante);
        a.Wert = std::move(wert);
        return &a;
    }

    const Ausdruck* Lesen() {
        if (const Ausdruck* funktion = Funktion())
            return funktion;
        const Ausdruck* a = Oder();
        if (!Nimm(u'?'))
            return a;
        // Both branches go through Lesen, so choices nest to the right: in "a ? b : c ? d : e" the
        // second choice is the last part of the first.
        const Ausdruck* dann = Lesen();
        Erwarte(u':');
        return &Neu(Form::Wahl, {a, dann, Lesen()});
    }
    const Ausdruck* Oder() {
        const Ausdruck* a = Und();
        while (NimmPaar(u'|'))
            a = &Neu(Form::Oder, {a, Und()});
        return a;
    }
    const Ausdruck* Und() {
        const Ausdruck* a = Gleich();
        while (NimmPaar(u'&'))
            a = &Neu(Form::Und, {a, Gleich()});
        return a;
    }
    const Ausdruck* Gleich() {
        const Ausdruck* a = Vorzeichen();
        // Members of an enumeration: the names are enough.
        while (t_ == u'|' && !IstDoppelt()) {
            Weiter();
            a = &Neu(Form::Reihe, {a, Vorzeichen()});
        }
        return NimmPaar(u'=') ? &Neu(Form::Gleich, {a, Vorzeichen()}) : a;
    }
    // Looks ahead without moving. Otherwise the first sign of "a || b" would be taken for joined
    // enumeration members, and the second would throw.
    bool IstDoppelt() { return zerleger_.Naechstes(t_.End) == t_.Satz; }

    const Ausdruck* Vorzeichen() {
        if (Nimm(u'!'))
            return &Neu(Form::Nicht, {Vorzeichen()});
        // The sign goes into the literal, so the smallest int64_t, -9223372036854775808, still
        // fits; without it the number would be too large by one and end up as a double.
        if (Nimm(u'-'))
            return Zahl(true);
        if (UeberspringeUmwandlung())
            return Vorzeichen();
        return Anhaenge(Grundform());
    }

    /// "(byte)5": values find their types by themselves.
    bool UeberspringeUmwandlung() {
        const Token anfang = t_;
        if (!Nimm(u'('))
            return false;
        if (t_.Art == Tokenart::Wort || IstWort(u"global")) {
            try {
                Typ();
                // A cast needs a value behind it, as in "(byte)5" or "(byte)-5". In
                // "(double.NaN);" the sign after the bracket is neither - nor (, so all is read
                // again as an expression in brackets.
                if (Nimm(u')') && (t_.Art != Tokenart::Satz || t_ == u'-' || t_ == u'('))
                    return true;
            } catch (const FormatException&) {
                // It was an expression in brackets.
            }
        }
        Zurueck(anfang);
        return false;
    }

    const Ausdruck* Zahl(bool minus) {
        std::u16string text(Text());
        Weiter();
        std::erase(text, u'_');
        // Hex comes first, since its digits d, e and f would count as marks of a fraction below:
        // 0xFF is 255.
        if (text.starts_with(u"0x") || text.starts_with(u"0X"))
            return Konstante(Verpacke(int64_t(std::stoull(NachUtf8(text), nullptr, 16))));
        // Must be settled before the suffix is cut: 10d is a double only by its d, while 10L stays
        // whole. A whole number beyond int64_t becomes a double as well.
        const bool gebrochen = text.find_first_of(u".eEfFdDmM") != text.npos;
        while (!text.empty() && !(text.back() >= u'0' && text.back() <= u'9'))
            text.pop_back();
        if (minus)
            text.insert(0, 1, u'-');
        if (auto ganze = gebrochen ? std::nullopt : LiesGanzzahl<int64_t>(text))
            return Konstante(Verpacke(*ganze));
        return Konstante(Verpacke(LiesZahl<double>(text, Kultur::Invariant()).value_or(0)));
    }

    const Ausdruck* Grundform() {
        switch (t_.Art) {
        case Tokenart::Zahl:
            return Zahl(false);
        case Tokenart::Zeichen: {
            const char16_t zeichen = CSharp::Zeichenwert(Text());
            Weiter();
            return Konstante(Verpacke(zeichen));
        }
        case Tokenart::Text: {
            auto text = CSharp::Textwert(Text());
            Weiter();
            return Konstante(Verpacke(text.value_or(u"")));
        }
        case Tokenart::Wort:
            return Wort();
        case Tokenart::Satz:
            if (Nimm(u'(')) {
                const Ausdruck* a = Lesen();
                Erwarte(u')');
                return a;
            }
            if (t_ == u'{')
                return Reihe();
            Wirf();
        case Tokenart::Name:
            // A name behind "global::" takes all its dots into one Weg, a member at the end
            // included. A plain name stops at the first dot, and Anhaenge builds a Glied for each
            // further part.
            return IstWort(u"global") ? Pfad() : Variable();
        default:
            Wirf();
        }
    }

    const Ausdruck* Variable() {
        Ausdruck& a = Neu(Form::Name);
        a.Name = Name();
        return &a;
    }
    const Ausdruck* Pfad() {
        Ausdruck& a = Neu(Form::Weg);
        a.Weg = Weg(&a.Typargument);
        return &a;
    }

    const Ausdruck* Wort() {
        if (Nimm(Schluesselwort::True))
            return Konstante(Verpacke(true));
        if (Nimm(Schluesselwort::False))
            return Konstante(Verpacke(false));
        if (Nimm(Schluesselwort::Null) || Nimm(Schluesselwort::Default))
            return Konstante(nullptr);
        if (t_ == Schluesselwort::This)
            return Variable();
        if (Nimm(Schluesselwort::Typeof)) {
            Ausdruck& a = Neu(Form::Typ);
            Erwarte(u'(');
            a.Weg = Typ();
            Erwarte(u')');
            return &a;
        }
        return Nimm(Schluesselwort::New) ? Objekt() : Pfad(); // double.NaN
    }

    const Ausdruck* Objekt() {
        Ausdruck& a = Neu(Form::Neu);
        if (t_ == u'(') { // "new(…)"
            Argumente(a);
            return &a;
        }
        const bool reihe = t_ == u'[';
        a.Weg = reihe ? (Weiter(), Erwarte(u']'), u"") : Typ();
        // Typ has swallowed the brackets, so the last character read decides: "new A[] { x }" is a
        // row, "new A { B = x }" an object. The row doesn't keep the element type.
        if (reihe || (t_ == u'{' && programm_.text_[ende_ - 1] == u']'))
            return Reihe();
        if (t_ == u'(')
            Argumente(a);
        if (Nimm(u'{')) {
            while (!Nimm(u'}')) {
                const std::u16string_view name = Name();
                Erwarte(u'=');
                a.Gesetzt.emplace_back(name, Lesen());
                Nimm(u',');
            }
        }
        return &a;
    }
    const Ausdruck* Reihe() {
        Ausdruck& a = Neu(Form::Reihe);
        Erwarte(u'{');
        while (!Nimm(u'}')) {
            a.Teile.push_back(Lesen());
            Nimm(u',');
        }
        return &a;
    }
    void Argumente(Ausdruck& a) {
        Erwarte(u'(');
        while (!Nimm(u')')) {
            a.Teile.push_back(Lesen());
            Nimm(u',');
        }
    }

    const Ausdruck* Anhaenge(const Ausdruck* a) {
        while (true)
            if (Nimm(u'.')) {
                Ausdruck& glied = Neu(Form::Glied, {a});
                glied.Name = Name();
                Typargumente(&glied.Typargument);
                a = &glied;
            } else if (t_ == u'(') {
                // The first part is what gets called, and Argumente appends the rest: "a.B(c)" has
                // the Glied and then c in Teile.
                Ausdruck& aufruf = Neu(Form::Aufruf, {a});
                Argumente(aufruf);
                a = &aufruf;
            } else if (t_ == u'!' && zerleger_.Naechstes(t_.End).Art == Tokenart::Satz) {
                Weiter(); // "null!"
            } else {
                return a;
            }
    }

    /// Null, and nothing is read, if there is none.
    const Ausdruck* Funktion() {
        const Token anfang = t_;
        std::vector<std::u16string_view> parameter;
        if (t_.Art == Tokenart::Name) {
            parameter.push_back(Name());
        } else if (Nimm(u'(')) {
            while (t_.Art == Tokenart::Name) {
                parameter.push_back(Name());
                if (!Nimm(u','))
                    break;
            }
            if (!Nimm(u')'))
                return Zurueck(anfang), nullptr;
        }
        // An equal start means that neither a name nor a bracket was there. No node is made before
        // the arrow is found, so a failed try leaves nothing behind.
        if (anfang.Start == t_.Start || !Nimm(Token::Pfeil))
            return Zurueck(anfang), nullptr;
        Ausdruck& a = Neu(Form::Funktion);
        a.Parameter = std::move(parameter);
        if (t_ == u'{') {
            a.Rumpf = Block();
        } else {
            const Ausdruck* wert = Lesen();
            // The right side is read and dropped; the function is kept as one that returns its
            // left side, here q.Name.
            const bool zuweisung = Nimm(u'='); // "(q, w) => q.Name = w": only data has such
            if (zuweisung)
                Lesen();
            a.Rumpf = {{.Art = Anweisung::Form::Rueckgabe, .Wert = wert}};
        }
        return &a;
    }

    Programmtext& programm_;
    // The lexer is built from this, so it must stay declared before zerleger_.
    CSharp::Direktiven direktiven_;
    CSharp::Zerleger zerleger_;
    Token t_;
    int32_t ende_ = 0;
};

// The text is in place before the reader starts. Parameter names of functions are views into it,
// so it must stay unchanged for as long as the trees are used.
Programmtext::Programmtext(std::u16string text) : text_(std::move(text)) { Programmleser(*this).Lies(); }

} // namespace Tervan::UI::Designer
