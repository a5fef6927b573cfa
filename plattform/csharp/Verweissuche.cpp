#include "plattform/csharp/Quellgruppe.h"
#include "plattform/csharp/Syntaxleser.h"
#include "plattform/csharp/Umwandlung.h"

#include <algorithm>

/// What names mean in the code of members. Types of expressions are followed as far as declarations tell
/// them; nothing is inferred from overloads or lambdas.
namespace Tervan::CSharp {

namespace {

class Verweissuche : Syntaxleser {
public:
    Verweissuche(Quellgruppe& gruppe, const SyntaxTree& baum, std::u16string_view name)
        : Syntaxleser({baum.Datei().Text, baum.Datei().Direktiven}, eigene_, nullptr), gruppe_(gruppe),
          baum_(baum), name_(name) {}

    std::vector<Compilation::Verweis> Suche() {
        for (const Typerklaerung* typ : baum_.Datei().Typen) {
            if (!Enthaelt(typ->Ganz))
                continue;
            ort_ = {.Baum = &baum_, .Raum = typ->Raum, .In = gruppe_.TypVon(baum_, *typ)};
            lokale_.clear();
            for (const Typausdruck* basis : typ->Basen)
                Typnamen(basis);
            Attribute(typ->Attribute);
            Parameter(typ->Parameter);
            size_t davor = lokale_.size();
            for (const Gliederklaerung* g : typ->Glieder)
                if (!g->Innen && Enthaelt(g->Ganz)) {
                    Glied(*g);
                    lokale_.resize(davor);
                    ort_.Methodenparameter = {};
                }
        }
        auto stelle = [](const Compilation::Verweis& v) { return v.Span.Start; };
        std::ranges::stable_sort(gefunden_, {}, stelle);
        gefunden_.erase(std::unique(gefunden_.begin(), gefunden_.end(),
                                    [](const auto& a, const auto& b) { return a.Span == b.Span; }),
                        gefunden_.end());
        return std::move(gefunden_);
    }

private:
    struct Lokal {
        std::u16string_view Name;
        const CSharp::Typ* Typ; // none: not known
    };
    /// What has been read of an expression.
    struct Stand {
        const CSharp::Typ* Typ = nullptr;
        bool IstKlasse = false; // the type itself, not a value of it
        Raumpaar Raum;
        const CSharp::Typ* Ergebnis = nullptr; // of the method that has been named
    };

    bool Enthaelt(TextSpan ort) const {
        size_t wo = zerleger_.Text().find(name_, static_cast<size_t>(ort.Start));
        return wo < static_cast<size_t>(ort.End);
    }
    void Merke(const Token& t, const Daten* symbol, bool unklar = false) {
        if (Name(t) != name_)
            return;
        if (symbol && symbol->Art != SymbolKind::NamedType && symbol->Art != SymbolKind::TypeParameter)
            symbol = static_cast<const CSharp::Glied*>(symbol)->Ursprung;
        gefunden_.push_back({Ort(t), ISymbol(symbol), unklar && !symbol});
    }

    // Declarations --------------------------------------------------------------------

    void Typnamen(const Typausdruck* a) {
        if (!a)
            return;
        Typnamen(a->Links);
        for (const Typausdruck* argument : a->Argumente)
            Typnamen(argument);
        if (a->Art == Typausdruck::Form::Name && a->Name == name_)
            if (Token t = zerleger_.Naechstes(a->Ort); t.Art == Tokenart::Name)
                Merke(t, gruppe_.Deute(*a, ort_).Typ);
    }

    void Attribute(std::span<const Attributausdruck> attribute) {
        for (const Attributausdruck& a : attribute) {
            Typnamen(a.Typ);
            if (a.Argumente < 0)
                continue;
            Beginne(a.Argumente);
            do {
                Weiter();
                if (t_.Art == Tokenart::Name && IstZuweisung(Danach(t_))) { // belongs to the attribute
                    Weiter();
                    Weiter();
                }
                Argument();
            } while (t_ == u',');
        }
    }

    void Parameter(std::span<const Parametererklaerung> parameter) {
        for (const Parametererklaerung& p : parameter) {
            Typnamen(p.Typ);
            Attribute(p.Attribute);
            lokale_.push_back({p.Name, gruppe_.Binde(p.Typ, ort_)});
            if (p.Vorgabe >= 0) {
                Beginne(p.Vorgabe);
                Wert();
            }
        }
    }

    void Glied(const Gliederklaerung& g) {
        if (ort_.In && !g.Typparameter.empty())
            for (const Daten* d : Welt::Glieder(*ort_.In))
                if (d->Art == SymbolKind::Method && static_cast<const CSharp::Glied*>(d)->Syntax == &g)
                    ort_.Methodenparameter = static_cast<const CSharp::Glied*>(d)->Typparameter;
        ende_ = g.Ganz.End;
        Attribute(g.Attribute);
        Typnamen(g.Typ);
        Typnamen(g.Schnittstelle);
        Parameter(g.Parameter);
        for (const Grenzerklaerung& grenze : g.Bedingungen)
            std::ranges::for_each(grenze.Typen, [&](const Typausdruck* t) { Typnamen(t); });
        if (g.Fest) { // "fixed int a[Anzahl]"
            Beginne(g.Bezeichner.End);
            Klammerliste(u']');
        }
        if (g.Rumpf >= 0) {
            Beginne(g.Rumpf);
            if (Nimm(u':'))
                Wert();
            if (Nimm(Token::Pfeil))
                Wert();
            else if (t_ == u'{' && g.Art != MemberDeclaration::Art::Method &&
                     (g.Get.Da || g.Set.Da || g.Art == MemberDeclaration::Art::Event))
                Zugriffe(g);
            else if (t_ == u'{')
                Anweisung();
        }
        if (g.Wert >= 0) {
            Beginne(g.Wert);
            if (t_ == u'{')
                Liste(nullptr);
            else
                Wert();
        }
    }

    /// "{ get { … } private set => … }"
    void Zugriffe(const Gliederklaerung& g) {
        Weiter();
        bool setzt = false;
        while (!IstEnde() && t_.Start < ende_ && !(t_ == u'}')) {
            size_t davor = lokale_.size();
            if (setzt)
                lokale_.push_back({u"value", gruppe_.Binde(g.Typ, ort_)});
            if (t_ == u'{') {
                Anweisung();
            } else if (Nimm(Token::Pfeil)) {
                Wert();
            } else {
                setzt = t_.Art == Tokenart::Name && !IstName(t_, u"get");
                Weiter();
            }
            lokale_.resize(davor);
        }
    }

    // Statements ----------------------------------------------------------------------------

    void Anweisung() {
        if (tiefe_ >= MaxTiefe)
            return Block();
        tiefe_++;
        while (t_ == Wort::Else || t_ == Wort::Do || t_ == Wort::Try || t_ == Wort::Finally ||
               t_ == Wort::Default || t_ == Wort::Unsafe || t_ == Wort::Return || t_ == Wort::Const ||
               t_ == Wort::Static) {
            Weiter();
            Nimm(u':');
        }
        size_t davor = lokale_.size();
        if (t_ == u'{') {
            Weiter();
            while (t_.Start < ende_ && !(t_ == u'}'))
                Anweisung();
            Nimm(u'}');
            lokale_.resize(davor);
        } else if (t_ == Wort::For || t_ == Wort::Foreach || t_ == Wort::While || t_ == Wort::Using ||
                   t_ == Wort::Catch || t_ == Wort::Fixed || t_ == Wort::Lock || t_ == Wort::Switch ||
                   t_ == Wort::If) {
            bool bleiben = t_ == Wort::If || (t_ == Wort::Using && !(Danach(t_) == u'('));
            Weiter();
            if (t_ == u'(')
                Klammerinhalt();
            if (!(t_ == u'}') && !IstEnde())
                Anweisung();
            if (!bleiben)
                lokale_.resize(davor);
        } else if (t_ == Wort::Case) {
            Weiter();
            Muster(nullptr);
            if (IstName(t_, u"when")) {
                Weiter();
                Wert();
            }
            Nimm(u':');
        } else {
            int32_t start = t_.Start;
            Wert();
            if (t_.Start == start || t_ == u';' || t_ == u',' || t_ == u':')
                Weiter();
        }
        tiefe_--;
    }

    /// "(…)" with declarations, conditions, or several expressions; the type of a single one.
    const Typ* Klammerinhalt() {
        const Typ* typ = nullptr;
        int teile = 0;
        do {
            Weiter();
            typ = Wert();
            teile++;
        } while (t_ == u',' || t_ == u';');
        Nimm(u')');
        return teile == 1 ? typ : nullptr;
    }

    // Expressions ----------------------------------------------------------------------------

    static bool IstBinaer(const Token& t) {
        constexpr std::u16string_view zeichen = u"+-*/%&|^<>=!?~";
        return t.Art == Tokenart::Satz && zeichen.find(t.Satz) != zeichen.npos;
    }
    bool IstZuweisung(const Token& t) {
        Token danach = Danach(t);
        return t == u'=' && !((danach == u'=' || danach == Token::Pfeil) && danach.Start == t.End);
    }

    /// One expression with all its operators. Answers its type when that is plain to see.
    const Typ* Wert() {
        if (tiefe_ >= MaxTiefe) {
            Ausdruck(u';', u',');
            return nullptr;
        }
        tiefe_++;
        const Typ* typ = Einzelner();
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
                while (IstBinaer(t_))
                    Weiter();
                const Typ* rechts = Einzelner();
                typ = !zuweisung ? nullptr : typ ? typ : rechts;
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

    const Typ* Einzelner() {
        if (tiefe_ >= MaxTiefe)
            return nullptr;
        tiefe_++;
        const Typ* typ = Grundwert();
        tiefe_--;
        return typ;
    }

    const Typ* Grundwert() {
        if (t_.Art == Tokenart::Text) {
            Token text = t_;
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
        if (const Typ* neu = nullptr; NeuesLokales(neu))
            return neu;
        return Kette();
    }

    const Typ* MitWort() {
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

    /// "(x)", "(T)x", "(a, b)" or "(a, b) => …"
    const Typ* Klammerwert() {
        Token auf = t_, zu = auf;
        constexpr int MaxToken = 200; // in the parameters of a lambda, or in a type
        for (int tiefe = 0, n = 0; n < MaxToken; n++, zu = Danach(zu)) {
            tiefe += (zu == u'(') - (zu == u')');
            if (tiefe == 0 || zu == u';' || zu == u'{' || zu.Art == Tokenart::Ende)
                break;
        }
        if (zu == u')' && Danach(zu) == Token::Pfeil) {
            size_t davor = lokale_.size();
            for (Weiter(); !(t_ == u')') && !IstEnde();) {
                Nimm(Wort::Ref) || Nimm(Wort::Out) || Nimm(Wort::In) || Nimm(Wort::Params);
                const Typ* typ = nullptr;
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
            Lambda(davor);
            return nullptr;
        }
        Token danach = zu == u')' ? Danach(zu) : zu;
        bool umwandlung = danach.Art == Tokenart::Name || danach.Art == Tokenart::Text ||
                          danach.Art == Tokenart::Zahl || danach.Art == Tokenart::Zeichen || danach == u'(' ||
                          danach == Wort::This || danach == Wort::New || danach == Wort::Base;
        if (umwandlung) {
            Weiter();
            const Typausdruck* ziel = LiesTyp();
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

    /// With the current token "=>".
    void Lambda(size_t davor) {
        Weiter();
        if (t_ == u'{')
            Anweisung();
        else
            Wert();
        lokale_.resize(davor);
    }

    /// "T x", "var x = …", "T F(…) { … }". Two names in a row are a declaration, but for some words.
    bool NeuesLokales(const Typ*& typ) {
        constexpr std::u16string_view vorworte[] = {
            u"await", u"select",    u"where",      u"orderby", u"group", u"by",  u"on", u"equals",
            u"yield", u"ascending", u"descending", u"async",   u"not",   u"and", u"or", u"when"};
        Token anfang = t_;
        if (t_.Art == Tokenart::Name && std::ranges::find(vorworte, Text(t_)) != std::end(vorworte) &&
            Danach(t_).Art != Tokenart::Satz && !gruppe_.SucheNamen(Text(t_), 0, ort_)) {
            bool wartet = IstName(t_, u"await");
            Weiter();
            typ = Einzelner();
            if (wartet && typ && typ->Argumente.size() == 1 && typ->Name.ends_with(u"Task"))
                typ = typ->Argumente[0];
            return true;
        }
        if (IstName(t_, u"var") && Danach(t_) == u'(') { // "var (a, b) = …"
            for (Weiter(); !(t_ == u')') && !IstEnde() && !(t_ == u';'); Weiter())
                if (t_.Art == Tokenart::Name)
                    lokale_.push_back({Name(t_), nullptr});
            Nimm(u')');
            return true;
        }
        const Typausdruck* a = LiesTyp();
        bool abfrage = IstName(anfang, u"into");
        if (t_.Art != Tokenart::Name || (!abfrage && !IstDeklarationsende(Danach(t_))) || !KannTypSein(*a)) {
            t_ = anfang;
            return false;
        }
        Typnamen(a);
        typ = gruppe_.Binde(a, ort_);
        if (typ->Form == TypeKind::Error)
            typ = nullptr; // "var", or "from" of a query
        std::u16string_view name = Name(t_);
        Weiter();
        lokale_.push_back({name, typ});
        if (t_ == u'(') { // a local function
            size_t davor = lokale_.size();
            Klammerinhalt();
            if (t_ == Token::Pfeil)
                Lambda(davor);
            else if (t_ == u'{')
                Anweisung();
            lokale_.resize(davor);
        } else if (t_ == u'=') {
            size_t stelle = lokale_.size() - 1;
            Weiter();
            const Typ* rechts = t_ == u'{' ? (Liste(nullptr), nullptr) : Wert();
            if (!typ)
                typ = lokale_[stelle].Typ = rechts;
        }
        return true;
    }

    bool IstDeklarationsende(const Token& t) {
        return IstZuweisung(t) || t == u';' || t == u',' || t == u')' || t == u'(' || t == Wort::In;
    }

    /// "a * b" and "a ?? b" look like declarations, too.
    bool KannTypSein(const Typausdruck& a) {
        if (a.Art != Typausdruck::Form::Zeiger && a.Art != Typausdruck::Form::Nullbar)
            return true;
        return a.Links->Art != Typausdruck::Form::Nullbar && KannTypSein(*a.Links) &&
               gruppe_.Binde(a.Links, ort_)->Form != TypeKind::Error;
    }

    // "a.b<C>(d)[e].f" -----------------------------------------------------------------------------

    const Typ* Kette() {
        Token t = t_;
        if (t.Art == Tokenart::Name && Danach(t) == Token::Pfeil) {
            size_t davor = lokale_.size();
            lokale_.push_back({Name(t), nullptr});
            Weiter();
            Lambda(davor);
            return nullptr;
        }
        Stand stand;
        if (t.Art == Tokenart::Wort) { // int.Parse
            stand = {.Typ = gruppe_.Binde(LiesTyp(), ort_), .IstKlasse = true};
            return Nach(stand);
        }
        std::u16string_view name = Name(t);
        if (name == u"global" && Danach(t) == Token::Doppelpunkte) {
            Weiter();
            Weiter();
            return Nach(Glied(t_, {.Raum = gruppe_.Welt().Wurzel()}));
        }
        auto lokal = std::ranges::find(lokale_.rbegin(), lokale_.rend(), name, &Lokal::Name);
        if (lokal != lokale_.rend()) {
            Merke(t, nullptr);
            Weiter();
            return Nach({.Typ = lokal->Typ});
        }
        for (const Typ* typ = ort_.In; typ; typ = typ->Aussen)
            if (const Daten* d = SucheGlied(typ, name)) {
                // A member may be called like its type; before a "." either may be meant.
                const Typ* gleichnamig =
                    Danach(t) == u'.' && Bindbar(t) ? gruppe_.SucheNamen(name, 0, ort_).Typ : nullptr;
                Merke(t, gleichnamig ? gleichnamig : d);
                Weiter();
                return Nach(gleichnamig ? Stand{.Typ = gleichnamig, .IstKlasse = true} : NachGlied(d));
            }
        for (const Typ* typ : gruppe_.StatischeTypen(ort_))
            if (const Daten* d = SucheGlied(typ, name)) {
                Merke(t, d);
                Weiter();
                return Nach(NachGlied(d));
            }
        Weiter();
        std::vector<const Typ*> argumente = Argumente();
        Bedeutung b = gruppe_.SucheNamen(name, argumente.size(), ort_);
        if (b.Typ && !argumente.empty())
            b.Typ = Welt::Wende(*b.Typ->Definition, b.Typ->Aussen, argumente);
        Merke(t, b.Typ);
        return Nach({.Typ = b.Typ, .IstKlasse = b.Typ != nullptr, .Raum = b.Raum});
    }

    /// "Farbe.Rot" where a property Farbe has the type Farbe: whether the type has what stands behind the
    /// ".".
    bool Bindbar(const Token& t) {
        const Typ* typ = gruppe_.SucheNamen(Name(t), 0, ort_).Typ;
        const Daten* d = typ ? SucheGlied(typ, Name(Danach(Danach(t)))) : nullptr;
        return d && (d->Statisch || d->Art == SymbolKind::NamedType);
    }

    std::vector<const Typ*> Argumente() {
        std::vector<const Typ*> argumente;
        if (t_ == u'<' && Typargumentende())
            for (const Typausdruck* a : Typargumente()) {
                Typnamen(a);
                argumente.push_back(a ? gruppe_.Binde(a, ort_) : gruppe_.Welt().Fehlend(u"?"));
            }
        return argumente;
    }

    const Daten* SucheGlied(const Typ* typ, std::u16string_view name) {
        auto in = [&](const Typ& t) -> const Daten* {
            for (const Daten* d : Welt::Glieder(t, name))
                if (t.Definition == ort_.In || IstZugreifbar(*d, ort_.In, &gruppe_))
                    return d;
            return nullptr;
        };
        for (const Typ* t = typ; t; t = Welt::Basis(*t))
            if (const Daten* d = in(*t))
                return d;
        if (typ && typ->Form == TypeKind::Interface)
            for (const Typ* s : Welt::AlleSchnittstellen(*typ))
                if (const Daten* d = in(*s))
                    return d;
        return nullptr;
    }

    Stand NachGlied(const Daten* d) {
        if (d->Art == SymbolKind::NamedType)
            return {.Typ = static_cast<const Typ*>(d), .IstKlasse = true};
        const auto& g = static_cast<const CSharp::Glied&>(*d);
        if (g.Art != SymbolKind::Method)
            return {.Typ = g.Typ};
        // Of several methods, only what all of them give is known.
        for (const Daten* andere : Welt::Glieder(*static_cast<const Typ*>(g.In), g.Name))
            if (andere->Art != SymbolKind::Method ||
                !Gleich(static_cast<const CSharp::Glied*>(andere)->Typ, g.Typ))
                return {};
        return {.Ergebnis = g.Typ};
    }

    /// What a name behind a "." means; `t` is the current token.
    Stand Glied(const Token& t, const Stand& von) {
        std::u16string_view name = t.Art == Tokenart::Name ? Name(t) : u"";
        if (von.Raum) {
            Weiter();
            std::vector<const Typ*> argumente = Argumente();
            const Typ* typ = gruppe_.Welt().Suche(von.Raum, name, argumente.size(), &gruppe_);
            if (typ && !argumente.empty())
                typ = Welt::Wende(*typ, nullptr, argumente);
            Merke(t, typ);
            return {.Typ = typ,
                    .IstKlasse = typ != nullptr,
                    .Raum = typ ? Raumpaar() : gruppe_.Welt().Kind(von.Raum, name)};
        }
        const Typ* in = von.Typ && von.Typ->Spezial == SpecialType::NullableT && !von.IstKlasse
                            ? von.Typ->Argumente[0]
                            : von.Typ;
        const Daten* d = in ? SucheGlied(in, name) : nullptr;
        if (!d && in) // behind "?." stands what Nullable<T> holds, else it is its own member
            d = SucheGlied(von.Typ, name);
        Merke(t, d, true);
        Weiter();
        Argumente();
        return d ? NachGlied(d) : Stand();
    }

    const Typ* Nach(Stand stand) {
        for (;;) {
            Token danach = Danach(t_);
            if (t_ == u'.' || (t_ == u'?' && danach == u'.')) {
                if (t_ == u'?')
                    Weiter();
                Weiter();
                stand = Glied(t_, stand);
            } else if (t_ == u'-' && danach == u'>' && danach.Start == t_.End) {
                Weiter();
                Weiter();
                stand =
                    Glied(t_, {.Typ = stand.Typ && stand.Typ->Form == TypeKind::Pointer ? stand.Typ->Element
                                                                                        : nullptr});
            } else if (t_ == u'(') {
                if (!stand.Ergebnis && stand.Typ && stand.Typ->Form == TypeKind::Delegate)
                    if (auto invoke = Welt::Glieder(*stand.Typ, u"Invoke"); !invoke.empty())
                        stand.Ergebnis = static_cast<const CSharp::Glied*>(invoke[0])->Typ;
                Klammerliste(u')');
                stand = {.Typ = stand.Ergebnis};
            } else if (t_ == u'[' || (t_ == u'?' && danach == u'[')) {
                if (t_ == u'?')
                    Weiter();
                Klammerliste(u']');
                stand = {.Typ = Elementtyp(stand.Typ)};
            } else if (t_ == u'!' && !(danach == u'=' && danach.Start == t_.End)) {
                Weiter();
            } else if ((t_ == u'+' || t_ == u'-') && danach == t_.Satz && danach.Start == t_.End) {
                Weiter();
                Weiter();
            } else {
                return stand.IstKlasse ? nullptr : stand.Typ;
            }
        }
    }

    /// Of an array, by its indexer, or what "foreach" gives.
    const Typ* Elementtyp(const Typ* typ) {
        if (!typ)
            return nullptr;
        if (typ->Form == TypeKind::Array)
            return typ->Element;
        if (const Daten* indexer = SucheGlied(typ, u"this[]"))
            return static_cast<const CSharp::Glied*>(indexer)->Typ;
        std::vector<const Typ*> alle = Welt::AlleSchnittstellen(*typ);
        alle.push_back(typ);
        for (const Typ* s : alle)
            if (s->Name == u"IEnumerable" && s->Argumente.size() == 1)
                return s->Argumente[0];
        return nullptr;
    }

    void Argument() {
        if (t_.Art == Tokenart::Name && Danach(t_) == u':') { // names a parameter
            Weiter();
            Weiter();
        }
        if (!(t_ == u')') && !(t_ == u']'))
            Wert();
    }

    void Klammerliste(char16_t zu) {
        int32_t start;
        do {
            start = t_.Start;
            Weiter();
            Argument();
        } while (t_ == u',' && t_.Start != start);
        if (!(t_ == zu) && !(t_ == u';') && !(t_ == u'}'))
            Ausdruck(zu);
        Nimm(zu);
    }

    const Typ* Neues() {
        if (t_ == u'{' || t_ == u'(' || t_ == u'[') { // without a name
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
            typ = Welt::Feld(*typ, 1);
        }
        if (t_ == u'{')
            Liste(typ);
        return Nach({.Typ = typ});
    }

    /// "{ Name = 1, Teil = { … }, [2] = 3, { 4, 5 } }"; the names belong to `typ`.
    void Liste(const Typ* typ, bool anonym = false) {
        tiefe_++;
        do {
            int32_t start = t_.Start;
            Weiter();
            if (t_ == u'}')
                break;
            if (tiefe_ >= MaxTiefe) {
                Ausdruck(u',', u'}');
                continue;
            }
            const Typ* teil = nullptr;
            if (t_.Art == Tokenart::Name && IstZuweisung(Danach(t_))) {
                const Daten* d = typ ? SucheGlied(typ, Name(t_)) : nullptr;
                Merke(t_, d, !anonym);
                teil = d ? NachGlied(d).Typ : nullptr;
                Weiter();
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

    // Patterns -----------------------------------------------------------------------------------

    void Arme(const Typ* typ) {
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
            lokale_.resize(davor);
        } while (t_ == u',');
        if (!(t_ == u'}'))
            Ausdruck(u'}');
        Nimm(u'}');
    }

    void Muster(const Typ* typ) {
        if (tiefe_ >= MaxTiefe)
            return Ausdruck(u')', u';');
        tiefe_++;
        do {
            while (IstName(t_, u"not") || IstName(t_, u"and") || IstName(t_, u"or"))
                Weiter();
            EinMuster(typ);
        } while (IstName(t_, u"and") || IstName(t_, u"or"));
        tiefe_--;
    }

    void EinMuster(const Typ* typ) {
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
        if (t_.Art == Tokenart::Name && !IstName(t_, u"and") && !IstName(t_, u"or") &&
            !IstName(t_, u"when")) {
            lokale_.push_back({Name(t_), typ});
            Weiter();
        }
    }

    /// "{ Name: 1, Teil.Name: > 2 }"
    void Eigenschaftsmuster(const Typ* typ) {
        do {
            Weiter();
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

    Vorrat eigene_;
    Quellgruppe& gruppe_;
    const SyntaxTree& baum_;
    std::u16string_view name_;
    Bindungsort ort_;
    std::vector<Lokal> lokale_;
    int32_t ende_ = 0; // of the member
    std::vector<Compilation::Verweis> gefunden_;
};

} // namespace

std::vector<Compilation::Verweis> Compilation::Verweise(const SyntaxTree& tree,
                                                        std::u16string_view name) const {
    if (name.empty() || tree.Text().find(name) == std::u16string::npos)
        return {};
    return Verweissuche(Quellgruppe::Von(*this), tree, name).Suche();
}

} // namespace Tervan::CSharp
