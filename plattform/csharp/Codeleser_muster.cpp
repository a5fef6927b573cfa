/*
 * Reads the arms and patterns of a C# switch expression and hands each pattern the type of the
 * value it tests. That type changes on the way down: a property pattern passes on the type of its
 * property, a type pattern puts its own in place, and null stands for unknown. Variables that a
 * pattern declares are pushed onto lokale_ and stay there until a caller cuts the list back.
 */
#include "plattform/csharp/Codeleser.h"

namespace Tervan::CSharp {

void Codeleser::Arme(const Typ* typ) {
    if (!(t_ == u'{'))
        return;
    do {
        Weiter();
        if (t_ == u'}')
            break;
        size_t davor = lokale_.size();
        Muster(typ);
        if (IstName(t_, u"when")) {
            Weiter();
            Wert();
        }
        if (Nimm(Token::Pfeil))
            Wert();
        // Variables of this pattern hold in its guard and value only; without the cut the next arm
        // would find them too.
        lokale_.resize(davor);
    } while (t_ == u',');
    if (!(t_ == u'}'))
        Ausdruck(u'}');
    Nimm(u'}');
}

void Codeleser::Muster(const Typ* typ) {
    if (tiefe_ >= MaxTiefe)
        return Ausdruck(u')', u';');
    tiefe_++;
    do {
        while (IstName(t_, u"not") || IstName(t_, u"and") || IstName(t_, u"or"))
            Weiter();
        // In "not null and > 5" the inner loop skips "not" and this reads "null"; the outer loop
        // then comes back for "and" and "> 5".
        EinMuster(typ);
    } while (IstName(t_, u"and") || IstName(t_, u"or"));
    tiefe_--;
}

void Codeleser::EinMuster(const Typ* typ) {
    if (t_ == u'<' || t_ == u'>' || t_ == u'=') { // "> 5"
        Weiter();
        Nimm(u'=');
        Einzelner();
        return;
    }
    if (t_.Art == Tokenart::Name || (t_.Art == Tokenart::Wort && IstTypwort(t_.Wort))) {
        Token anfang = t_;
        const Typausdruck* a = LiesTyp();
        const Typ* ziel = gruppe_.Binde(a, ort_);
        bool namenlos = IstName(anfang, u"var") && ziel->Form == TypeKind::Error;
        if (ziel->Form == TypeKind::Error && !namenlos) { // a constant
            // LiesTyp has already moved past the name, so the token is set back and the same text
            // is read again as a chain.
            t_ = anfang;
            Kette();
            return;
        }
        Typnamen(a);
        typ = namenlos ? typ : ziel;
    } else if (!(t_ == u'{') && !(t_ == u'(') && !(t_ == u'[')) {
        Einzelner();
        return;
    }
    if (t_ == u'(' || t_ == u'[') {
        char16_t zu = t_ == u'(' ? u')' : u']';
        do {
            Weiter();
            if (!(t_ == zu))
                Muster(nullptr);
        } while (t_ == u',');
        Nimm(zu);
    }
    if (t_ == u'{')
        Eigenschaftsmuster(typ);
    if (t_.Art == Tokenart::Name && !IstName(t_, u"and") && !IstName(t_, u"or") && !IstName(t_, u"when")) {
        lokale_.push_back({Name(t_), typ});
        Weiter();
    }
}

/// "{ Name: 1, Teil.Name: > 2 }"
void Codeleser::Eigenschaftsmuster(const Typ* typ) {
    do {
        Weiter();
        // Each path starts again at typ: for "Teil.Name: > 2" this becomes the type of Teil, then
        // that of Name. An unknown part leaves null for the rest.
        const Typ* in = typ;
        while (t_.Art == Tokenart::Name) {
            const Daten* d = in ? SucheGlied(in, Name(t_)) : nullptr;
            Merke(t_, d, true);
            in = d ? NachGlied(d).Typ : nullptr;
            Weiter();
            if (!Nimm(u'.'))
                break;
        }
        if (Nimm(u':'))
            Muster(in);
    } while (t_ == u',');
    if (!(t_ == u'}'))
        Ausdruck(u'}');
    Nimm(u'}');
}

} // namespace Tervan::CSharp
