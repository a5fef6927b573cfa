/*
 * Takes apart the pieces that declarations share: attributes, modifiers, type parameters, their
 * constraints and parameter lists. The methods work on one current token, t_: each starts there,
 * moves on with Weiter or Nimm and leaves t_ at the first token it did not take, so they must be
 * called in the order of the source. Where a word can be a modifier or a name, they look ahead
 * with Danach, which leaves t_ alone. Lists are gathered in local vectors and copied into
 * speicher_, so the returned spans do not point at locals. Attribute arguments and default values
 * are kept only as start positions.
 */
#include "plattform/csharp/Erklaerungsleser.h"

namespace Tervan::CSharp {

// Unsafe, volatile and fixed share ModSonst, so the flags cannot tell them apart. Callers also use
// the result as a yes or no, so each flag must be nonzero.
uint32_t Erklaerungsleser::AlsModifikator(Wort wort) {
    switch (wort) {
    case Wort::Public:
        return ModPublic;
    case Wort::Private:
        return ModPrivate;
    case Wort::Protected:
        return ModProtected;
    case Wort::Internal:
        return ModInternal;
    case Wort::Static:
        return ModStatic;
    case Wort::Abstract:
        return ModAbstract;
    case Wort::Sealed:
        return ModSealed;
    case Wort::Virtual:
        return ModVirtual;
    case Wort::Override:
        return ModOverride;
    case Wort::Readonly:
        return ModReadonly;
    case Wort::Const:
        return ModConst;
    case Wort::Extern:
        return ModExtern;
    case Wort::New:
        return ModNew;
    case Wort::Unsafe:
    case Wort::Volatile:
    case Wort::Fixed:
        return ModSonst;
    default:
        return 0;
    }
}

// Skips to the next semicolon as if an expression stood here. If that moves nothing, one token is
// dropped so that a calling loop gets on; at the end even that is left out, so callers need their
// own check there.
void Erklaerungsleser::Unbekanntes() {
    Melde(u"CS1519", u"Hier steht keine Deklaration.");
    int32_t start = t_.Start;
    Ausdruck(u';');
    if (!Nimm(u';') && t_.Start == start && !IstEnde())
        Weiter();
}

std::span<const Attributausdruck> Erklaerungsleser::Attribute() {
    std::vector<Attributausdruck> attribute;
    while (t_ == u'[') {
        std::u16string_view ziel;
        Weiter();
        // A word before a colon is the target, as in "[return: A, B]", and it holds for both A and
        // B.
        if (Danach(t_) == u':') {
            ziel = Text(t_);
            Weiter();
            Weiter();
        }
        // A declaration that begins here ends the list too, so a forgotten "]" does not swallow
        // what follows.
        while (!(t_ == u']') && !IstEnde() && !IstErklaerungsanfang()) {
            int32_t start = t_.Start;
            Attributausdruck a{.Typ = LiesTyp(), .Ziel = ziel};
            if (t_ == u'(') {
                a.Argumente = t_.Start;
                Klammer();
            }
            attribute.push_back(a);
            // A missing comma is tolerated as long as something was read; without progress the
            // loop would never end.
            if (!Nimm(u',') && t_.Start == start)
                break;
        }
        if (!Nimm(u']')) {
            Melde(u"CS1003", u"] erwartet.");
            break;
        }
    }
    return speicher_.Kopie(attribute);
}

uint32_t Erklaerungsleser::Modifikatoren() {
    uint32_t alle = 0;
    for (;; Weiter()) {
        if (t_.Art == Tokenart::Wort) {
            // "ref" is a modifier only before a type declaration, as in "ref struct S". In "ref
            // int M()" it belongs to the return type and stays for LiesTyp.
            if (uint32_t m = AlsModifikator(t_.Wort))
                alle |= m;
            else if (t_ == Wort::Ref && IstTyperklaerung(Danach(t_)))
                alle |= ModRef;
            else
                return alle;
            continue;
        }
        if (t_.Art != Tokenart::Name)
            return alle;
        std::u16string_view wort = Text(t_);
        if (wort != u"partial" && wort != u"async" && wort != u"required" && wort != u"file" &&
            wort != u"scoped")
            return alle;
        // They are names, too. As a modifier, something stands behind them that a type or member begins
        // with.
        Token danach = Danach(t_);
        bool wortDanach =
            danach.Art == Tokenart::Wort &&
            (AlsModifikator(danach.Wort) || IstTypwort(danach.Wort) || IstTyperklaerung(danach) ||
             danach == Wort::Event || danach == Wort::Ref || danach == Wort::Delegate);
        // In "async Task M()" the token after Task is M, so async is a modifier. In "partial M()"
        // a "(" follows M, so partial is the return type.
        bool nameDanach = danach.Art == Tokenart::Name && !IstGliedende(Danach(danach));
        if (!wortDanach && !nameDanach && !(danach == u'(' && wort != u"partial" && IstTupelVor(danach)))
            return alle;
        alle |= wort == u"partial" ? ModPartial : wort == u"file" ? ModFile : ModSonst;
    }
}

/// What follows the name of a member: so the word before that name was its type.
bool Erklaerungsleser::IstGliedende(const Token& t) {
    return t == u'(' || t == u';' || t == u'=' || t == u'{' || t == u',' || t == Token::Pfeil || t == u')';
}

/// "async (int, int) M()", not "async (x)".
bool Erklaerungsleser::IstTupelVor(Token t) {
    // A tuple not closed within 200 tokens counts as none, which bounds the look ahead.
    constexpr int MaxWorte = 200;
    for (int tiefe = 0, worte = 0; t.Art != Tokenart::Ende && worte < MaxWorte; t = Danach(t), worte++) {
        tiefe += t == u'(';
        if (t == u')' && --tiefe == 0)
            return Danach(t).Art == Tokenart::Name;
        if (t == u';' || t == u'{')
            return false;
    }
    return false;
}

// "delegate*" begins a function pointer type, not a declaration. "record" is a plain name below
// language version 9, and later too unless class, struct or a name follows it.
bool Erklaerungsleser::IstTyperklaerung(const Token& t) {
    if (t == Wort::Class || t == Wort::Struct || t == Wort::Interface || t == Wort::Enum)
        return true;
    if (t == Wort::Delegate)
        return !(Danach(t) == u'*');
    if (!records_ || !IstName(t, u"record"))
        return false;
    Token danach = Danach(t);
    return danach == Wort::Class || danach == Wort::Struct || danach.Art == Tokenart::Name;
}

std::span<const Typparametererklaerung> Erklaerungsleser::Typparameter() {
    std::vector<Typparametererklaerung> alle;
    if (!(t_ == u'<'))
        return {};
    // The first Weiter steps over "<", the later ones over a comma. Attributes come before "in" or
    // "out", so they are read first.
    do {
        Weiter();
        Typparametererklaerung p{.Attribute = Attribute()};
        if (Nimm(Wort::In))
            p.Richtung = Typparametererklaerung::Varianz::In;
        else if (Nimm(Wort::Out))
            p.Richtung = Typparametererklaerung::Varianz::Out;
        if (t_.Art != Tokenart::Name)
            break;
        p.Name = Name(t_);
        p.Ort = Ort(t_);
        alle.push_back(p);
        Weiter();
    } while (t_ == u',');
    Erwarte(u'>', u"CS1003");
    return speicher_.Kopie(alle);
}

std::span<const Grenzerklaerung> Erklaerungsleser::Grenzen() {
    std::vector<Grenzerklaerung> alle;
    while (IstName(t_, u"where")) {
        Weiter();
        Grenzerklaerung g;
        if (t_.Art == Tokenart::Name) {
            g.Name = Name(t_);
            Weiter();
        }
        std::vector<const Typausdruck*> typen;
        if (t_ == u':')
            do {
                Weiter();
                Grenze(g, typen);
            } while (t_ == u',');
        g.Typen = speicher_.Kopie(typen);
        alle.push_back(g);
    }
    return speicher_.Kopie(alle);
}

// Reads one constraint: keywords become flags in g, types go into the list. "unmanaged" counts as
// a value type like "struct", unless a dot shows that it begins a qualified type name. "notnull"
// and "default" are passed over without a trace.
void Erklaerungsleser::Grenze(Grenzerklaerung& g, std::vector<const Typausdruck*>& typen) {
    if (Nimm(Wort::Class)) {
        g.Klasse = true;
        Nimm(u'?');
    } else if (Nimm(Wort::Struct) || (IstName(t_, u"unmanaged") && !(Danach(t_) == u'.'))) {
        g.Wert = true;
        if (IstName(t_, u"unmanaged"))
            Weiter();
    } else if (t_ == Wort::New) {
        g.Konstruktor = true;
        Weiter();
        if (t_ == u'(')
            Klammer();
    } else if (IstName(t_, u"notnull") || t_ == Wort::Default) {
        Weiter();
    } else {
        typen.push_back(LiesTyp());
    }
}

// Expects t_ on the opening bracket and steps over it unchecked; zu is ")" for methods and "]" for
// indexers.
std::span<const Parametererklaerung> Erklaerungsleser::Parameter(char16_t zu) {
    std::vector<Parametererklaerung> alle;
    Weiter();
    while (!(t_ == zu) && !IstEnde() && !IstErklaerungsanfang()) {
        int32_t start = t_.Start;
        Parametererklaerung p = EinParameter();
        if (p.Typ->Art != Typausdruck::Form::Fehler)
            alle.push_back(p);
        // Skips the rest of a broken parameter up to the next comma or the closing bracket, so the
        // ones after it are still read.
        if (t_.Start == start || (!(t_ == u',') && !(t_ == zu)))
            Ausdruck(zu, u',');
        if (!Nimm(u','))
            break;
    }
    Erwarte(zu, u"CS1026");
    return speicher_.Kopie(alle);
}

Parametererklaerung Erklaerungsleser::EinParameter() {
    Parametererklaerung p{.Attribute = Attribute()};
    // The modifiers may come in any order, except that "readonly" counts only after "ref"; the
    // pair is stored as RefKind::In, just like "in".
    for (;; Weiter())
        if (t_ == Wort::Ref)
            p.Art = RefKind::Ref;
        else if (t_ == Wort::Out)
            p.Art = RefKind::Out;
        else if (t_ == Wort::In)
            p.Art = RefKind::In;
        else if (t_ == Wort::Readonly && p.Art == RefKind::Ref)
            p.Art = RefKind::In;
        else if (t_ == Wort::Params)
            p.Params = true;
        else if (t_ == Wort::This)
            p.This = true;
        else if (!IstName(t_, u"scoped") || Danach(t_).Art == Tokenart::Satz)
            break;
    p.Typ = LiesTyp();
    if (t_.Art == Tokenart::Name) {
        p.Name = Name(t_);
        p.Ort = Ort(t_);
        Weiter();
    }
    if (t_ == u'=') {
        Weiter();
        p.Vorgabe = t_.Start;
        Ausdruck(u',', u')');
    }
    return p;
}

} // namespace Tervan::CSharp
