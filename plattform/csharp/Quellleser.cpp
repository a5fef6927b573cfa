#include "plattform/csharp/Quelldatei.h"

#include "plattform/csharp/Syntaxleser.h"

#include "basis/text/Text.h"

#include <algorithm>

namespace Tervan::CSharp {

namespace {

using Wort = Schluesselwort;
using Gliedart = MemberDeclaration::Art;

uint32_t AlsModifikator(Wort wort) {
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

/// Reads declarations and goes over everything else. Whatever is missing, it goes on with the next thing that
/// it knows.
class Quellleser : Syntaxleser {
public:
    Quellleser(Quelldatei& datei, const ParseOptions& optionen)
        : Syntaxleser({datei.Text, datei.Direktiven}, datei.Speicher, &datei.Fehler), d_(datei),
          records_(optionen.LanguageVersion >= 90) {
        Beginne(0);
    }

    void Datei() {
        auto* raum = speicher_.Neu<Namensraumerklaerung>();
        raum->Ganz = {0, static_cast<int32_t>(d_.Text.size())};
        d_.Raeume.push_back(raum);
        Rauminhalt(*raum, false);
        d_.Attribute = speicher_.Kopie(attribute_);
    }

private:
    /// What is no declaration: a statement of the main program, or something half written.
    void Unbekanntes() {
        Melde(u"CS1519", u"Hier steht keine Deklaration.");
        int32_t start = t_.Start;
        Ausdruck(u';');
        if (!Nimm(u';') && t_.Start == start && !IstEnde())
            Weiter();
    }

    // Parts of declarations -----------------------------------------------------------

    /// All that stand here, one behind the other.
    std::span<const Attributausdruck> Attribute() {
        std::vector<Attributausdruck> attribute;
        while (t_ == u'[') {
            std::u16string_view ziel;
            Weiter();
            if (Danach(t_) == u':') {
                ziel = Text(t_);
                Weiter();
                Weiter();
            }
            while (!(t_ == u']') && !IstEnde() && !IstErklaerungsanfang()) {
                int32_t start = t_.Start;
                Attributausdruck a{.Typ = LiesTyp(), .Ziel = ziel};
                if (t_ == u'(') {
                    a.Argumente = t_.Start;
                    Klammer();
                }
                attribute.push_back(a);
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

    uint32_t Modifikatoren() {
        uint32_t alle = 0;
        for (;; Weiter()) {
            if (t_.Art == Tokenart::Wort) {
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
            bool nameDanach = danach.Art == Tokenart::Name && !IstGliedende(Danach(danach));
            if (!wortDanach && !nameDanach && !(danach == u'(' && wort != u"partial" && IstTupelVor(danach)))
                return alle;
            alle |= wort == u"partial" ? ModPartial : wort == u"file" ? ModFile : ModSonst;
        }
    }

    /// What follows the name of a member: so the word before that name was its type.
    static bool IstGliedende(const Token& t) {
        return t == u'(' || t == u';' || t == u'=' || t == u'{' || t == u',' || t == Token::Pfeil ||
               t == u')';
    }

    /// "async (int, int) M()", not "async (x)".
    bool IstTupelVor(Token t) {
        for (int tiefe = 0; t.Art != Tokenart::Ende; t = Danach(t)) {
            tiefe += t == u'(';
            if (t == u')' && --tiefe == 0)
                return Danach(t).Art == Tokenart::Name;
            if (t == u';' || t == u'{')
                return false;
        }
        return false;
    }

    std::span<const Typparametererklaerung> Typparameter() {
        std::vector<Typparametererklaerung> alle;
        if (!(t_ == u'<'))
            return {};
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

    std::span<const Grenzerklaerung> Grenzen() {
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

    void Grenze(Grenzerklaerung& g, std::vector<const Typausdruck*>& typen) {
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

    std::span<const Parametererklaerung> Parameter(char16_t zu) {
        std::vector<Parametererklaerung> alle;
        Weiter();
        while (!(t_ == zu) && !IstEnde() && !IstErklaerungsanfang()) {
            int32_t start = t_.Start;
            Parametererklaerung p = EinParameter();
            if (p.Typ->Art != Typausdruck::Form::Fehler)
                alle.push_back(p);
            if (t_.Start == start || (!(t_ == u',') && !(t_ == zu)))
                Ausdruck(zu, u',');
            if (!Nimm(u','))
                break;
        }
        Erwarte(zu, u"CS1026");
        return speicher_.Kopie(alle);
    }

    Parametererklaerung EinParameter() {
        Parametererklaerung p{.Attribute = Attribute()};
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

    // Namespaces ------------------------------------------------------------------------

    void Rauminhalt(Namensraumerklaerung& raum, bool inKlammern) {
        std::vector<Usingerklaerung> usings;
        std::vector<const Typerklaerung*> typen;
        while (!IstEnde() && !(inKlammern && t_ == u'}')) {
            if (t_ == Wort::Using || (IstName(t_, u"global") && Danach(t_) == Wort::Using)) {
                Using(usings);
            } else if (t_ == Wort::Extern && IstName(Danach(t_), u"alias")) {
                Ausdruck(u';');
                Nimm(u';');
            } else if (t_ == Wort::Namespace) {
                Namensraum(raum);
            } else if (t_ == u'[' && IstDateiattribut()) {
                auto neue = Attribute();
                attribute_.insert(attribute_.end(), neue.begin(), neue.end());
            } else if (t_ == u'}' || t_ == u';') {
                if (t_ == u'}')
                    Melde(u"CS1022", u"Hier schliesst eine Klammer zu viel.");
                Weiter();
            } else {
                Typ(raum, typen);
            }
        }
        raum.Usings = speicher_.Kopie(usings);
        raum.Typen = speicher_.Kopie(typen);
    }

    bool IstDateiattribut() {
        Token ziel = Danach(t_);
        return (IstName(ziel, u"assembly") || IstName(ziel, u"module")) && Danach(ziel) == u':';
    }

    void Using(std::vector<Usingerklaerung>& usings) {
        Usingerklaerung u;
        u.Global = t_.Art == Tokenart::Name;
        if (u.Global)
            Weiter();
        Weiter();
        u.Statisch = Nimm(Wort::Static);
        Nimm(Wort::Unsafe);
        if (t_.Art == Tokenart::Name && Danach(t_) == u'=') {
            u.Alias = Name(t_);
            Weiter();
            Weiter();
        }
        u.Ziel = LiesTyp();
        if ((t_ == u';' || t_.AmZeilenanfang) && u.Ziel->Art != Typausdruck::Form::Fehler)
            usings.push_back(u);
        else
            Ausdruck(u';'); // "using var x = …" of a main program, or not written yet
        Erwarte(u';', u"CS1002");
    }

    void Namensraum(const Namensraumerklaerung& aussen) {
        auto* raum = speicher_.Neu<Namensraumerklaerung>();
        d_.Raeume.push_back(raum);
        raum->Aussen = &aussen;
        int32_t start = t_.Start;
        Weiter();
        std::u16string name(aussen.Voll);
        while (t_.Art == Tokenart::Name) {
            if (!name.empty())
                name += u'.';
            name += Name(t_);
            Weiter();
            if (!Nimm(u'.'))
                break;
        }
        raum->Voll = speicher_.Text(name);
        if (Nimm(u';') || tiefe_ >= MaxTiefe) { // for the rest of the file
            Rauminhalt(*raum, false);
        } else {
            tiefe_++;
            Erwarte(u'{', u"CS1514");
            Rauminhalt(*raum, true);
            Erwarte(u'}', u"CS1513");
            tiefe_--;
        }
        raum->Ganz = {start, letztesEnde_};
    }

    void Typ(const Namensraumerklaerung& raum, std::vector<const Typerklaerung*>& typen) {
        int32_t start = t_.Start;
        auto attribute = Attribute();
        uint32_t modifikatoren = Modifikatoren();
        if (IstTyperklaerung(t_))
            typen.push_back(Typerklaerungen(start, attribute, modifikatoren, &raum, nullptr));
        else if (!IstEnde())
            Unbekanntes();
    }

    // Types ---------------------------------------------------------------------------------

    bool IstTyperklaerung(const Token& t) {
        if (t == Wort::Class || t == Wort::Struct || t == Wort::Interface || t == Wort::Enum)
            return true;
        if (t == Wort::Delegate)
            return !(Danach(t) == u'*');
        if (!records_ || !IstName(t, u"record"))
            return false;
        Token danach = Danach(t);
        return danach == Wort::Class || danach == Wort::Struct || danach.Art == Tokenart::Name;
    }

    const Typerklaerung* Typerklaerungen(int32_t start, std::span<const Attributausdruck> attribute,
                                         uint32_t modifikatoren, const Namensraumerklaerung* raum,
                                         const Typerklaerung* aussen) {
        auto* typ = speicher_.Neu<Typerklaerung>();
        typ->Attribute = attribute;
        typ->Modifikatoren = modifikatoren;
        typ->Raum = raum;
        typ->Aussen = aussen;
        typ->Art = Typart(*typ);
        if (typ->Art == TypeKind::Delegate)
            typ->Rueckgabe = LiesTyp();
        typ->Bezeichner = {letztesEnde_, letztesEnde_};
        if (t_.Art == Tokenart::Name) {
            typ->Name = Name(t_);
            typ->Bezeichner = Ort(t_);
            Weiter();
        } else {
            Melde(u"CS1001", u"Bezeichner erwartet.");
        }
        d_.Typen.push_back(typ);
        typ->Typparameter = Typparameter();
        if (t_ == u'(') {
            typ->Parameter = Parameter(u')');
            typ->MitParametern = true;
        }
        if (t_ == u':')
            typ->Basen = Basen();
        typ->Bedingungen = Grenzen();
        if (t_ == u'{' && typ->Art != TypeKind::Delegate)
            Rumpf(*typ);
        if (!Nimm(u';') && typ->Auf < 0)
            Melde(u"CS1514", typ->Art == TypeKind::Delegate ? u"; erwartet." : u"{ erwartet.");
        typ->Ganz = {start, letztesEnde_};
        return typ;
    }

    TypeKind Typart(Typerklaerung& typ) {
        if (t_.Art == Tokenart::Name) {
            typ.Record = true;
            Weiter();
            if (Nimm(Wort::Struct))
                return TypeKind::Struct;
            Nimm(Wort::Class);
            return TypeKind::Class;
        }
        Wort wort = t_.Wort;
        Weiter();
        switch (wort) {
        case Wort::Struct:
            return TypeKind::Struct;
        case Wort::Interface:
            return TypeKind::Interface;
        case Wort::Enum:
            return TypeKind::Enum;
        case Wort::Delegate:
            return TypeKind::Delegate;
        default:
            return TypeKind::Class;
        }
    }

    std::span<const Typausdruck* const> Basen() {
        std::vector<const Typausdruck*> basen;
        do {
            Weiter();
            const Typausdruck* basis = LiesTyp();
            if (basis->Art != Typausdruck::Form::Fehler)
                basen.push_back(basis);
            if (t_ == u'(') // what the base's constructor gets
                Klammer();
        } while (t_ == u',');
        return speicher_.Kopie(basen);
    }

    void Rumpf(Typerklaerung& typ) {
        typ.Auf = t_.Start;
        Weiter();
        std::vector<const Gliederklaerung*> glieder;
        if (tiefe_ >= MaxTiefe) {
            t_ = zerleger_.Naechstes(zerleger_.Blockende(typ.Auf + 1));
        } else {
            tiefe_++;
            while (!IstEnde() && !(t_ == u'}') && !(t_ == Wort::Namespace)) {
                if (Nimm(u';'))
                    continue;
                int32_t start = t_.Start;
                if (typ.Art == TypeKind::Enum)
                    Wert(glieder);
                else
                    Glied(typ, glieder);
                if (t_.Start == start && !IstEnde())
                    Unbekanntes();
            }
            tiefe_--;
        }
        if (t_ == u'}')
            typ.Zu = t_.Start;
        Erwarte(u'}', u"CS1513");
        typ.Glieder = speicher_.Kopie(glieder);
    }

    // Members --------------------------------------------------------------------------------

    void Wert(std::vector<const Gliederklaerung*>& glieder) {
        int32_t start = t_.Start;
        auto attribute = Attribute();
        if (t_.Art != Tokenart::Name)
            return Ausdruck(u','), static_cast<void>(Nimm(u','));
        Gliederklaerung* g = Neu(Gliedart::EnumMember, attribute, 0, glieder);
        NimmName(*g);
        if (t_ == u'=')
            Anfangswert(*g, u',');
        g->Ganz = {start, letztesEnde_};
        if (!Nimm(u',') && !(t_ == u'}') && t_.Art != Tokenart::Name)
            Ausdruck(u',');
    }

    Gliederklaerung* Neu(Gliedart art, std::span<const Attributausdruck> attribute, uint32_t modifikatoren,
                         std::vector<const Gliederklaerung*>& glieder) {
        auto* g = speicher_.Neu<Gliederklaerung>(Gliederklaerung{.Art = art});
        g->Bezeichner = {t_.Start, t_.Start}; // until a name follows
        g->Attribute = attribute;
        g->Modifikatoren = modifikatoren;
        glieder.push_back(g);
        return g;
    }

    void NimmName(Gliederklaerung& g) {
        g.Name = Name(t_);
        g.Bezeichner = Ort(t_);
        Weiter();
    }

    void Anfangswert(Gliederklaerung& g, char16_t oder = 0) {
        Weiter();
        g.Wert = t_.Start;
        Ausdruck(u';', oder);
    }

    void Glied(const Typerklaerung& typ, std::vector<const Gliederklaerung*>& glieder) {
        int32_t start = t_.Start;
        auto attribute = Attribute();
        uint32_t m = Modifikatoren();
        size_t bisher = glieder.size();
        if (IstTyperklaerung(t_)) {
            Gliederklaerung* g = Neu(Gliedart::Type, attribute, m, glieder);
            g->Innen = Typerklaerungen(start, attribute, m, typ.Raum, &typ);
            g->Name = g->Innen->Name;
            g->Bezeichner = g->Innen->Bezeichner;
        } else if (t_ == u'~') {
            Gliederklaerung* g = Neu(Gliedart::Finalizer, attribute, m, glieder);
            Weiter();
            if (t_.Art == Tokenart::Name)
                NimmName(*g);
            if (t_ == u'(')
                Klammer();
            Methodenrumpf(*g);
        } else if (t_ == Wort::Event) {
            Ereignis(attribute, m, glieder);
        } else if (t_ == Wort::Implicit || t_ == Wort::Explicit) {
            Umwandlung(attribute, m, glieder);
        } else if (t_.Art == Tokenart::Name && Danach(t_) == u'(' && Name(t_) == typ.Name) {
            Gliederklaerung* g = Neu(Gliedart::Constructor, attribute, m, glieder);
            NimmName(*g);
            g->Parameter = Parameter(u')');
            int32_t rumpf = t_.Start;
            if (Nimm(u':')) {
                Weiter();
                if (t_ == u'(')
                    Klammer();
            }
            Methodenrumpf(*g);
            g->Rumpf = rumpf;
        } else {
            const Typausdruck* art = LiesTyp();
            if (art->Art != Typausdruck::Form::Fehler)
                MitTyp(art, attribute, m, glieder);
        }
        for (size_t i = bisher; i < glieder.size(); i++)
            const_cast<Gliederklaerung*>(glieder[i])->Ganz = {start, letztesEnde_};
    }

    void Umwandlung(std::span<const Attributausdruck> attribute, uint32_t m,
                    std::vector<const Gliederklaerung*>& glieder) {
        Gliederklaerung* g = Neu(Gliedart::Operator, attribute, m, glieder);
        g->Umwandlung = true;
        g->Name = Text(t_);
        Weiter();
        if (!(t_ == Wort::Operator))
            Schnittstelle(*g);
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
    void Schnittstelle(Gliederklaerung& g) {
        if (t_.Art == Tokenart::Name)
            g.Schnittstelle = Namenskette();
        Nimm(u'.');
    }

    void Ereignis(std::span<const Attributausdruck> attribute, uint32_t m,
                  std::vector<const Gliederklaerung*>& glieder) {
        Weiter();
        const Typausdruck* typ = LiesTyp();
        for (;;) {
            if (t_.Art != Tokenart::Name)
                return Melde(u"CS1001", u"Bezeichner erwartet.");
            Gliederklaerung* g = Neu(Gliedart::Event, attribute, m, glieder);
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
    void Gliedname(Gliederklaerung& g) {
        Token danach = Danach(t_);
        if (!(danach == u'.') && !(danach == u'<') && !(danach == Token::Doppelpunkte))
            return NimmName(g);
        const auto* kette = Namenskette();
        if (t_ == u'.') { // I<int>.this[…]
            g.Schnittstelle = kette;
            Weiter();
            return;
        }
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

    Token ArgumentendeAb(Token t) {
        for (int tiefe = 0; t.Art != Tokenart::Ende && !(t == u';') && !(t == u'{'); t = Danach(t)) {
            tiefe += t == u'<';
            if (t == u'>' && --tiefe == 0)
                break;
        }
        return t;
    }

    void MitTyp(const Typausdruck* typ, std::span<const Attributausdruck> attribute, uint32_t m,
                std::vector<const Gliederklaerung*>& glieder) {
        if (t_ == Wort::Operator || (t_.Art == Tokenart::Name && IstOperatorMitSchnittstelle()))
            return Operator(typ, attribute, m, glieder);
        if (t_.Art != Tokenart::Name && !(t_ == Wort::This))
            return Melde(u"CS1001", u"Bezeichner erwartet.");
        Gliederklaerung* g = Neu(Gliedart::Field, attribute, m, glieder);
        g->Typ = typ;
        if (!(t_ == Wort::This))
            Gliedname(*g);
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
            Felder(g, typ, attribute, m, glieder);
        }
    }

    bool IstOperatorMitSchnittstelle() { // static A I<A>.operator +(…)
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

    void Operator(const Typausdruck* typ, std::span<const Attributausdruck> attribute, uint32_t m,
                  std::vector<const Gliederklaerung*>& glieder) {
        Gliederklaerung* g = Neu(Gliedart::Operator, attribute, m, glieder);
        g->Typ = typ;
        if (!(t_ == Wort::Operator))
            Schnittstelle(*g);
        Weiter();
        std::u16string name = Nimm(Wort::Checked) ? u"checked " : u"";
        g->Bezeichner = {letztesEnde_, letztesEnde_};
        while (!(t_ == u'(') && !IstEnde() && !(t_ == u';') && !(t_ == u'{')) {
            name += Text(t_);
            g->Bezeichner = {g->Bezeichner.Length() ? g->Bezeichner.Start : t_.Start, t_.End};
            Weiter();
        }
        g->Name = speicher_.Text(name);
        if (t_ == u'(')
            g->Parameter = Parameter(u')');
        Methodenrumpf(*g);
    }

    void Felder(Gliederklaerung* g, const Typausdruck* typ, std::span<const Attributausdruck> attribute,
                uint32_t m, std::vector<const Gliederklaerung*>& glieder) {
        for (;;) {
            if (t_ == u'[') { // fixed byte puffer[8]
                g->Fest = true;
                Klammer();
            }
            if (t_ == u'=')
                Anfangswert(*g, u',');
            if (!Nimm(u',') || t_.Art != Tokenart::Name)
                break;
            g = Neu(Gliedart::Field, attribute, m, glieder);
            g->Typ = typ;
            NimmName(*g);
        }
        Erwarte(u';', u"CS1002");
    }

    /// "{ … }", "=> …;" or ";"
    void Methodenrumpf(Gliederklaerung& g) {
        g.MitRumpf = t_ == u'{' || t_ == Token::Pfeil;
        g.Rumpf = t_.Start;
        if (t_ == u'{')
            return Block();
        if (t_ == Token::Pfeil)
            Ausdruck(u';');
        Erwarte(u';', u"CS1002");
    }

    void Eigenschaftsrumpf(Gliederklaerung& g) {
        if (t_ == u'{') {
            Zugriffe(g);
            if (t_ == u'=') {
                Anfangswert(g);
                Erwarte(u';', u"CS1002");
            }
            return;
        }
        g.Get.Da = true;
        Methodenrumpf(g);
    }

    void Zugriffe(Gliederklaerung& g) {
        g.Rumpf = t_.Start;
        Weiter();
        while (!IstEnde() && !(t_ == u'}') && !(IstErklaerungsanfang() && !IstZugriff())) {
            Attribute();
            uint32_t m = Modifikatoren();
            std::u16string_view name = t_.Art == Tokenart::Name ? Text(t_) : u"";
            if (name == u"get")
                g.Get = {.Da = true, .Modifikatoren = m};
            else if (name == u"set" || name == u"init")
                g.Set = {.Da = true, .Init = name == u"init", .Modifikatoren = m};
            else if (name != u"add" && name != u"remove") {
                int32_t start = t_.Start;
                Unbekanntes();
                if (t_.Start == start)
                    break;
                continue;
            }
            Weiter();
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
    bool IstZugriff() {
        Token t = t_;
        while (t.Art == Tokenart::Wort && AlsModifikator(t.Wort))
            t = Danach(t);
        if (!IstName(t, u"get") && !IstName(t, u"set") && !IstName(t, u"init"))
            return false;
        Token danach = Danach(t);
        return danach == u';' || danach == u'{' || danach == Token::Pfeil;
    }

    Quelldatei& d_;
    bool records_;
    std::vector<Attributausdruck> attribute_;
};

} // namespace

Quelldatei::Quelldatei(std::u16string_view text, const ParseOptions& optionen)
    : Text(text), Speicher(std::max<size_t>(text.size() / 4, 256)), Direktiven(text, optionen) {
    Quellleser(*this, optionen).Datei();
    Direktiven.SchliesseAb();
}

const std::vector<int32_t>& Quelldatei::Zeilen() const {
    std::call_once(gezaehlt_, [this] {
        zeilen_.push_back(0);
        for (size_t i = 0; i < Text.size(); i++)
            if (IstZeilenende(Text[i]) && !(Text[i] == u'\r' && i + 1 < Text.size() && Text[i + 1] == u'\n'))
                zeilen_.push_back(static_cast<int32_t>(i + 1));
    });
    return zeilen_;
}

} // namespace Tervan::CSharp
