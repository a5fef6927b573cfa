/*
 * Walks once through the tokens of a C# file and records its namespaces, usings, types and
 * members, while statements and expressions are only skipped. Control runs from the root namespace
 * through Rauminhalt into Namensraum, which recurses, or into Typ and LiesTyperklaerung, whose
 * Rumpf leads back to LiesTyperklaerung for nested types. The methods share the current token t_:
 * each expects it on the first token of its construct and moves it on. Nodes are allocated in
 * speicher_, and lists grow in local vectors before they are copied there. tiefe_ counts open
 * namespaces and types against MaxTiefe.
 */
#include "plattform/csharp/Quellleser.h"

#include <algorithm>

namespace Tervan::CSharp {

void Quellleser::Datei() {
    // The root has no Aussen and is the first entry of Raeume. Typ relies on both to tell whether
    // statements may still come.
    auto* raum = speicher_.Neu<Namensraumerklaerung>();
    raum->Ganz = {0, static_cast<int32_t>(d_.Text.size())};
    d_.Raeume.push_back(raum);
    Rauminhalt(*raum, false);
    // attribute_ fills up while the contents are read, nested namespaces included, so it can be
    // copied only now.
    d_.Attribute = speicher_.Kopie(attribute_);
}

void Quellleser::Rauminhalt(Namensraumerklaerung& raum, bool inKlammern) {
    std::vector<Usingerklaerung> usings;
    std::vector<const Typerklaerung*> typen;
    // A "}" ends the contents only if this namespace was opened by a brace. Otherwise it is
    // surplus: it is reported below and skipped, and reading goes on to the end of the file.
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

// Only looks ahead and leaves t_ on the "[". "[assembly: X]" belongs to the file, while "[X] class
// C" must stay unread so that Typ can give the attribute to its type.
bool Quellleser::IstDateiattribut() {
    Token ziel = Danach(t_);
    return (IstName(ziel, u"assembly") || IstName(ziel, u"module")) && Danach(ziel) == u':';
}

void Quellleser::Using(std::vector<Usingerklaerung>& usings) {
    Usingerklaerung u;
    // "using" is a keyword, so a name at this point can only be "global".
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
    // A directive whose ";" is missing still counts if the next token starts a new line; the
    // missing ";" is reported below. In "using var x = …" the type read is "var" and x follows on
    // the same line, so nothing is recorded.
    if ((t_ == u';' || t_.AmZeilenanfang) && u.Ziel->Art != Typausdruck::Form::Fehler)
        usings.push_back(u);
    else
        Ausdruck(u';'); // "using var x = …" of a main program, or not written yet
    Erwarte(u';', u"CS1002");
}

void Quellleser::Namensraum(const Namensraumerklaerung& aussen) {
    auto* raum = speicher_.Neu<Namensraumerklaerung>();
    // Entered before its contents are read. Outer namespaces thus precede inner ones, and from
    // here on Typ takes no more statements.
    d_.Raeume.push_back(raum);
    raum->Aussen = &aussen;
    int32_t start = t_.Start;
    Weiter();
    constexpr size_t MaxName = 1023; // longer ones can't be compiled; those inside repeat them
    std::u16string name(aussen.Voll);
    while (t_.Art == Tokenart::Name) {
        // The strict comparison leaves room for the dot: 1000 characters and a part of 22 make
        // 1022, with the dot 1023. A part that does not fit is left out of the name, but its
        // tokens are still consumed.
        if (const auto teil = Name(t_); name.size() + teil.size() < MaxName)
            (name += name.empty() ? u"" : u".") += teil;
        Weiter();
        if (!Nimm(u'.'))
            break;
    }
    // A namespace that added nothing to the name shares the outer text instead of storing it
    // again.
    raum->Voll = name == aussen.Voll ? aussen.Voll : speicher_.Text(name);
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

// Attributes and modifiers come first, because only the token behind them shows what is declared.
// Statements are accepted only in the root, and only until the first namespace or type has been
// recorded.
void Quellleser::Typ(const Namensraumerklaerung& raum, std::vector<const Typerklaerung*>& typen) {
    int32_t start = t_.Start;
    auto attribute = Attribute();
    uint32_t modifikatoren = Modifikatoren();
    if (IstTyperklaerung(t_))
        typen.push_back(LiesTyperklaerung(start, attribute, modifikatoren, &raum, nullptr));
    else if (!raum.Aussen && d_.Raeume.size() == 1 && d_.Typen.empty())
        Anweisung();
    else if (!IstEnde())
        Unbekanntes();
}

// Skips one statement without recording anything. Headers are consumed in a row until a body or a
// plain statement is left: "if (a) foreach (var x in y) { }" passes both headers and then the
// block. An "else" after that block is taken by the next call.
void Quellleser::Anweisung() {
    constexpr Wort mitTeilen[] = {Wort::If,    Wort::Else,    Wort::For,     Wort::Foreach,
                                  Wort::While, Wort::Do,      Wort::Switch,  Wort::Try,
                                  Wort::Catch, Wort::Finally, Wort::Using,   Wort::Lock,
                                  Wort::Fixed, Wort::Unsafe,  Wort::Checked, Wort::Unchecked};
    if (IstName(t_, u"await") && (Danach(t_) == Wort::Foreach || Danach(t_) == Wort::Using))
        Weiter();
    while ((t_.Art == Tokenart::Wort && std::ranges::find(mitTeilen, t_.Wort) != std::end(mitTeilen)) ||
           IstName(t_, u"when")) {
        Weiter();
        if (t_ == u'(') {
            do { // "for" has three parts
                Weiter();
                Ausdruck(u')');
            } while (t_ == u';');
            Erwarte(u')', u"CS1026");
        }
    }
    // Continues at the "(" of the parameters. Behind parameters and constraints there is either a
    // block or "=> …;", and the code below handles both like any other statement.
    if (const std::optional<Token> parameter = LokaleFunktion()) {
        t_ = *parameter;
        Klammer();
        Grenzen();
    }
    if (t_ == u'{')
        return Block();
    const int32_t start = t_.Start;
    Ausdruck(u';');
    // Nothing was consumed, so Rauminhalt would meet the same token again.
    if (t_.Start == start && !(t_ == u';') && !IstEnde())
        return Unbekanntes();
    Erwarte(u';', u"CS1002");
}

/// The "(" of "T F(…)" and "T F<T>(…)". Other statements have no name behind what may be a type.
std::optional<Token> Quellleser::LokaleFunktion() {
    constexpr std::u16string_view imTyp = u".<>,[]?*\u2237";
    constexpr int MaxWorte = 200; // of a type; else each statement would read all that follow
    Token t = t_;
    int worte = 0;
    // Stops on the matching ")", which the loop below accepts as the end of a type. In "(int a,
    // int b) F()" the name F follows directly.
    if (t == u'(') // a tuple, or only a bracket
        for (int tiefe = 0; t.Art != Tokenart::Ende && worte < MaxWorte; t = Danach(t), worte++) {
            tiefe += t == u'(';
            if (t == u')' && --tiefe == 0)
                break;
        }
    // nachTyp tells whether the previous token can end a type; a name after such a token is the
    // function's. In "List<int> F<T>(T x)" the ">" sets it, F is the name, and the "(" behind
    // "<T>" is returned. In "F(x);" no type precedes F, and the "(" ends the search.
    for (bool nachTyp = false; worte < MaxWorte; t = Danach(t), worte++) {
        if (nachTyp && t.Art == Tokenart::Name) {
            Token danach = Danach(t);
            if (danach == u'<')
                if (const auto ende = Winkelende(danach))
                    danach = Danach(*ende);
            if (danach == u'(')
                return danach;
        }
        // "await" is lexed as a name. Without the exception, "await F()" would look like a
        // function F that returns "await".
        nachTyp = t == u'>' || t == u']' || t == u'?' || t == u'*' || t == u')' ||
                  (t.Art == Tokenart::Name && !IstName(t, u"await")) ||
                  (t.Art == Tokenart::Wort && IstTypwort(t.Wort));
        if (!nachTyp && !(t.Art == Tokenart::Satz && imTyp.find(t.Satz) != imTyp.npos))
            return {};
    }
    return {};
}

const Typerklaerung* Quellleser::LiesTyperklaerung(int32_t start, std::span<const Attributausdruck> attribute,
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
    // Without a name the location is an empty range behind the last token read.
    typ->Bezeichner = {letztesEnde_, letztesEnde_};
    if (t_.Art == Tokenart::Name) {
        typ->Name = Name(t_);
        typ->Bezeichner = Ort(t_);
        Weiter();
    } else {
        Melde(u"CS1001", u"Bezeichner erwartet.");
    }
    // Comes before the body is read, so an outer type precedes its nested types in the list.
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
    // Behind a body the ";" is optional, otherwise it is required. Rumpf sets Auf, so a value
    // below zero means that no body was read.
    if (!Nimm(u';') && typ->Auf < 0)
        Melde(u"CS1514", typ->Art == TypeKind::Delegate ? u"; erwartet." : u"{ erwartet.");
    typ->Ganz = {start, letztesEnde_};
    return typ;
}

TypeKind Quellleser::Typart(Typerklaerung& typ) {
    // The other kinds begin with keywords; a name here is "record", alone or followed by "struct"
    // or "class".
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

std::span<const Typausdruck* const> Quellleser::Basen() {
    std::vector<const Typausdruck*> basen;
    do {
        // Skips the ":" in the first round and the "," in later ones.
        Weiter();
        const Typausdruck* basis = LiesTyp();
        if (basis->Art != Typausdruck::Form::Fehler)
            basen.push_back(basis);
        if (t_ == u'(') // what the base's constructor gets
            Klammer();
    } while (t_ == u',');
    return speicher_.Kopie(basen);
}

void Quellleser::TypOderGlied(const Typerklaerung& in, Liste& glieder) {
    const int32_t start = t_.Start;
    const size_t bisher = glieder.size();
    // Braces guarantee evaluation from left to right, so the attributes are read before the
    // modifiers. Parentheses would leave that order open.
    const Anfang anfang{Attribute(), Modifikatoren(), glieder};
    if (IstTyperklaerung(t_)) {
        Gliederklaerung* g = Neu(Gliedart::Type, anfang);
        g->Innen = LiesTyperklaerung(start, anfang.Attribute, anfang.Modifikatoren, in.Raum, &in);
        g->Name = g->Innen->Name;
        g->Bezeichner = g->Innen->Bezeichner;
    } else {
        Glied(in.Name, anfang);
    }
    // However many members this declaration added, all get the same range, attributes and
    // modifiers included.
    for (size_t i = bisher; i < glieder.size(); i++)
        glieder[i]->Ganz = {start, letztesEnde_};
}

void Quellleser::Rumpf(Typerklaerung& typ) {
    typ.Auf = t_.Start;
    Weiter();
    Liste glieder;
    // Too deep to recurse further: the body is passed over as a whole and the type keeps no
    // members.
    if (tiefe_ >= MaxTiefe) {
        t_ = zerleger_.Naechstes(zerleger_.Blockende(typ.Auf + 1));
    } else {
        tiefe_++;
        // A namespace cannot stand inside a type, so a "}" must be missing. Stopping here keeps
        // the rest of the file from being read as members.
        while (!IstEnde() && !(t_ == u'}') && !(t_ == Wort::Namespace)) {
            if (Nimm(u';'))
                continue;
            int32_t start = t_.Start;
            if (typ.Art == TypeKind::Enum)
                Wert(glieder);
            else
                TypOderGlied(typ, glieder);
            if (t_.Start == start && !IstEnde())
                Unbekanntes();
        }
        tiefe_--;
    }
    // Zu is set only for a brace that is really there, and before Erwarte moves past it.
    if (t_ == u'}')
        typ.Zu = t_.Start;
    Erwarte(u'}', u"CS1513");
    typ.Glieder = speicher_.Kopie(glieder);
}

} // namespace Tervan::CSharp
