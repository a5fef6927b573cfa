/*
 * Walks through statements token by token, without building a tree of them, and notes the places
 * where the sought name stands. Anweisung reads one statement, calls itself for nested ones and
 * hands expressions to Wert; NeuesLokales recognizes declarations. They share the current token,
 * the finds and the list of locals. A scope remembers the length of that list when it opens and
 * cuts back to it when it closes, so the order of reading and cutting matters.
 */
#include "plattform/csharp/Codeleser.h"

namespace Tervan::CSharp {

// The positions are ascending because the constructor searches forward, so the first one at or
// behind the start decides. The end is exclusive.
bool Codeleser::Enthaelt(TextSpan ort) const {
    const auto erste = std::ranges::lower_bound(stellen_, ort.Start);
    return erste != stellen_.end() && *erste < ort.End;
}

void Codeleser::Merke(const Token& t, const Daten* symbol, bool unklar) {
    if (Name(t) != name_)
        return;
    // Members are reduced to their Ursprung. Types and type parameters are no Glied, so the cast
    // must not reach them.
    if (symbol && symbol->Art != SymbolKind::NamedType && symbol->Art != SymbolKind::TypeParameter)
        symbol = static_cast<const CSharp::Glied*>(symbol)->Ursprung;
    // Remembers an index, not a pointer, because gefunden_ may move as it grows.
    if (!unklar && symbol)
        alleinstehende_.push_back(gefunden_.size());
    // A find counts as unclear only if there is no symbol; with one, `unklar` merely keeps it from
    // being checked for hiding.
    gefunden_.push_back({Ort(t), ISymbol(symbol), unklar && !symbol});
    MerkeVerdeckte(gefunden_.size() - 1, 0);
}

/// A local hides members in its whole block, also in front of its declaration.
void Codeleser::MerkeVerdeckte(size_t abFund, size_t abLokal) {
    // Serves two moments: a new find is held against the locals known so far, and at the end of a
    // block its finds are held against the locals declared in it.
    const auto anfang = lokale_.begin() + static_cast<std::ptrdiff_t>(abLokal);
    if (anderer_.empty() ||
        std::none_of(anfang, lokale_.end(), [&](const Lokal& l) { return l.Name == anderer_; }))
        return;
    // The indexes ascend, so going backwards can stop at the first find from before the block.
    for (size_t i = alleinstehende_.size(); i-- > 0 && alleinstehende_[i] >= abFund;)
        gefunden_[alleinstehende_[i]].Verdeckt = true;
}

void Codeleser::Typnamen(const Typausdruck* a) {
    if (!a)
        return;
    Typnamen(a->Links);
    for (const Typausdruck* argument : a->Argumente)
        Typnamen(argument);
    if (a->Art == Typausdruck::Form::Name && a->Name == name_)
        if (Token t = zerleger_.Naechstes(a->Ort); t.Art == Tokenart::Name)
            Merke(t, gruppe_.Deute(*a, ort_).Typ);
}

// Statements ----------------------------------------------------------------------------------

void Codeleser::Anweisung() {
    if (tiefe_ >= MaxTiefe)
        return Block();
    tiefe_++;
    // Words that merely stand in front are skipped, so "else return x;" goes on with x. The colon
    // belongs to "default:".
    while (t_ == Wort::Else || t_ == Wort::Do || t_ == Wort::Try || t_ == Wort::Finally ||
           t_ == Wort::Default || t_ == Wort::Unsafe || t_ == Wort::Return || t_ == Wort::Const ||
           t_ == Wort::Static) {
        Weiter();
        Nimm(u':');
    }
    size_t davor = lokale_.size();
    if (t_ == u'{') {
        const size_t funde = gefunden_.size();
        Weiter();
        while (t_.Start < ende_ && !(t_ == u'}'))
            Anweisung();
        Nimm(u'}');
        // Must come before the cut, which removes the very locals it looks at.
        MerkeVerdeckte(funde, davor);
        lokale_.resize(davor);
    } else if (t_ == Wort::For || t_ == Wort::Foreach || t_ == Wort::While || t_ == Wort::Using ||
               t_ == Wort::Catch || t_ == Wort::Fixed || t_ == Wort::Lock || t_ == Wort::Switch ||
               t_ == Wort::If) {
        // Locals from the condition of an "if", as in "if (!(o is T t)) return;", and from "using
        // var x = …;" live on until the enclosing block ends. The other forms drop theirs.
        bool bleiben = t_ == Wort::If || (t_ == Wort::Using && !(Danach(t_) == u'('));
        Weiter();
        if (t_ == u'(')
            Klammerinhalt();
        if (IstName(t_, u"when")) { // of a "catch"
            Weiter();
            Wert();
        }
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
        // If Wert took nothing, one token is skipped so that the loop of a block always gets on.
        // After a comma, the rest of "int a = 1, b = 2" is read as a statement of its own.
        if (t_.Start == start || t_ == u';' || t_ == u',' || t_ == u':')
            Weiter();
    }
    tiefe_--;
}

/// "(…)" with declarations, conditions, or several expressions; the type of a single one.
const Typ* Codeleser::Klammerinhalt() {
    const Typ* typ = nullptr;
    int teile = 0;
    do {
        Weiter();
        Argumentname();
        typ = Wert();
        teile++;
    } while (t_ == u',' || t_ == u';');
    Nimm(u')');
    // Several parts are a tuple or a header such as that of "for", which have no single type.
    return teile == 1 ? typ : nullptr;
}

/// With the current token "=>".
void Codeleser::Lambda(size_t davor) {
    Weiter();
    if (t_ == u'{')
        Anweisung();
    else
        Wert();
    // `davor` was taken before the parameters were added, so they go together with the locals of
    // the body.
    lokale_.resize(davor);
}

/// "await x", "select x": names that no declaration begins with, unless something is called so.
bool Codeleser::IstVorwort() {
    constexpr std::u16string_view worte[] = {
        u"await", u"select",    u"where",      u"orderby", u"group", u"by",  u"on", u"equals",
        u"yield", u"ascending", u"descending", u"async",   u"not",   u"and", u"or", u"when"};
    return t_.Art == Tokenart::Name && std::ranges::find(worte, Text(t_)) != std::end(worte) &&
           Danach(t_).Art != Tokenart::Satz && !gruppe_.SucheNamen(Text(t_), 0, ort_);
}

const Typ* Codeleser::NachVorwort() {
    const bool wartet = IstName(t_, u"await");
    Weiter();
    const Typ* typ = Einzelner();
    // Awaiting a Task<T> or ValueTask<T> gives T; a task without an argument keeps its own type.
    return wartet && typ && typ->Argumente.size() == 1 && typ->Name.ends_with(u"Task") ? typ->Argumente[0]
                                                                                       : typ;
}

/// "T x", "var x = …", "T F(…) { … }". Two names in a row are a declaration.
bool Codeleser::NeuesLokales(const Typ*& typ) {
    if (IstName(t_, u"var") && Danach(t_) == u'(') { // "var (a, b) = …"
        for (Weiter(); !(t_ == u')') && !IstEnde() && !(t_ == u';'); Weiter())
            if (t_.Art == Tokenart::Name)
                lokale_.push_back({Name(t_), nullptr});
        Nimm(u')');
        return true;
    }
    const Token anfang = t_, danach = Danach(t_);
    // A "<" that nothing closes is a comparison, as in "a < b".
    if (danach == u'<' && !Winkelende(danach))
        return false;
    const Typausdruck* a = LiesTyp();
    const auto winkel = Danach(t_) == u'<' ? Winkelende(Danach(t_)) : std::nullopt;
    const Token ende = Danach(winkel.value_or(t_)); // "T F<T>(…)" is a local function
    bool abfrage = IstName(anfang, u"into");
    // Reading the type was only an attempt, so the token is set back and nothing has been noted
    // yet. "into g" needs no particular token behind it.
    if (t_.Art != Tokenart::Name || (!abfrage && !IstDeklarationsende(ende)) || !KannTypSein(*a)) {
        t_ = anfang;
        return false;
    }
    Typnamen(a);
    typ = gruppe_.Binde(a, ort_);
    if (typ->Form == TypeKind::Error)
        typ = nullptr; // "var", or "from" of a query
    // Entered before the right side or body is read, so that a local function can call itself. Its
    // parameters come after `davor` and are cut off, its name is not.
    lokale_.push_back({Name(t_), typ});
    t_ = ende;
    if (t_ == u'(') { // a local function
        size_t davor = lokale_.size();
        Klammerinhalt();
        while (winkel && !IstEnde() && !(t_ == u'{') && !(t_ == Token::Pfeil) && !(t_ == u';'))
            Weiter(); // "where T : …"
        if (t_ == Token::Pfeil)
            Lambda(davor);
        else if (t_ == u'{')
            Anweisung();
        lokale_.resize(davor);
    } else if (t_ == u'=') {
        // An index again, as reading the right side may add locals and move the list.
        size_t stelle = lokale_.size() - 1;
        Weiter();
        const Typ* rechts = t_ == u'{' ? (Liste(nullptr), nullptr) : Wert();
        if (!typ)
            typ = lokale_[stelle].Typ = rechts;
    }
    return true;
}

bool Codeleser::IstDeklarationsende(const Token& t) {
    return IstZuweisung(t) || t == u';' || t == u',' || t == u')' || t == u'(' || t == Wort::In;
}

/// "a * b" and "a ?? b" look like declarations, too.
bool Codeleser::KannTypSein(const Typausdruck& a) {
    if (a.Art != Typausdruck::Form::Zeiger && a.Art != Typausdruck::Form::Nullbar)
        return true;
    return a.Links->Art != Typausdruck::Form::Nullbar && KannTypSein(*a.Links) &&
           gruppe_.Binde(a.Links, ort_)->Form != TypeKind::Error;
}

} // namespace Tervan::CSharp
