#include "plattform/csharp/Syntaxleser.h"

#include "basis/text/Text.h"

namespace Tervan::CSharp {

using Wort = Schluesselwort;

bool IstTypwort(Wort wort) {
    switch (wort) {
    case Wort::Bool:
    case Wort::Byte:
    case Wort::Char:
    case Wort::Decimal:
    case Wort::Double:
    case Wort::Float:
    case Wort::Int:
    case Wort::Long:
    case Wort::Object:
    case Wort::Sbyte:
    case Wort::Short:
    case Wort::String:
    case Wort::Uint:
    case Wort::Ulong:
    case Wort::Ushort:
    case Wort::Void:
        return true;
    default:
        return false;
    }
}

/// Without "@", and with what \u stands for.
std::u16string_view Klarname(std::u16string_view text, Vorrat& speicher) {
    if (text.starts_with(u'@'))
        text.remove_prefix(1);
    if (text.find(u'\\') == text.npos)
        return text;
    std::u16string klar;
    for (size_t i = 0; i < text.size();) {
        if (text[i] != u'\\' || i + 1 >= text.size()) {
            klar += text[i++];
            continue;
        }
        size_t stellen = text[i + 1] == u'U' ? 8 : 4;
        char32_t c = 0;
        for (char16_t z : text.substr(i + 2, stellen))
            c = c * 16 + (z <= u'9' ? z - u'0' : ((z | 0x20) - u'a' + 10) & 15);
        HaengeSkalarAn(klar, c);
        i += 2 + stellen;
    }
    return speicher.Text(klar);
}

// Tokens ----------------------------------------------------------------
void Syntaxleser::Weiter() {
    letztesEnde_ = t_.End;
    t_ = zerleger_.Naechstes(t_.End);
}

bool Syntaxleser::Nimm(char16_t satz) {
    if (!(t_ == satz))
        return false;
    Weiter();
    return true;
}

bool Syntaxleser::Nimm(Wort wort) {
    if (!(t_ == wort))
        return false;
    Weiter();
    return true;
}

bool Syntaxleser::IstName(const Token& t, std::u16string_view name) const {
    return t.Art == Tokenart::Name && Text(t) == name;
}

void Syntaxleser::Erwarte(char16_t satz, const char16_t* id) {
    if (!Nimm(satz))
        Melde(id, std::u16string(1, satz) + u" erwartet.");
}

void Syntaxleser::Melde(const char16_t* id, std::u16string text) {
    if (!meldungen_ || meldungen_->size() >= 100 ||
        (!meldungen_->empty() && meldungen_->back().Ort.Start >= letztesEnde_))
        return;
    meldungen_->push_back({{letztesEnde_, letztesEnde_}, id, std::move(text)});
}

// Types as they are named -------------------------------------------------------
const Typausdruck* Syntaxleser::LiesTyp() {
    if (tiefe_ >= MaxTiefe)
        return &fehler_;
    tiefe_++;
    const Typausdruck* typ = Anhaenge(Grundtyp());
    tiefe_--;
    return typ;
}

Typausdruck* Syntaxleser::NeuerTyp(Typausdruck::Form art) {
    auto* typ = speicher_.Neu<Typausdruck>();
    typ->Art = art;
    typ->Ort = t_.Start;
    return typ;
}

const Typausdruck* Syntaxleser::Grundtyp() {
    if (t_ == Wort::Ref) {
        Typausdruck* typ = NeuerTyp(Typausdruck::Form::Verweis);
        Weiter();
        Nimm(Wort::Readonly);
        typ->Links = LiesTyp();
        return typ;
    }
    if (t_.Art == Tokenart::Wort && IstTypwort(t_.Wort)) {
        Typausdruck* typ = NeuerTyp(Typausdruck::Form::Wort);
        typ->Wort = t_.Wort;
        Weiter();
        return typ;
    }
    if (t_ == u'(')
        return Tupel();
    if (t_ == Wort::Delegate) {
        Funktionszeiger();
        return &fehler_;
    }
    if (t_.Art != Tokenart::Name)
        return &fehler_;
    return Namenskette();
}

const Typausdruck* Syntaxleser::Tupel() {
    Typausdruck* typ = NeuerTyp(Typausdruck::Form::Tupel);
    std::vector<const Typausdruck*> teile;
    do {
        Weiter();
        teile.push_back(LiesTyp());
        if (t_.Art == Tokenart::Name)
            Weiter();
    } while (t_ == u',');
    Erwarte(u')', u"CS1026");
    typ->Argumente = speicher_.Kopie(teile);
    return typ;
}

void Syntaxleser::Funktionszeiger() {
    Weiter();
    Nimm(u'*');
    if (t_.Art == Tokenart::Name)
        Weiter();
    if (t_ == u'[')
        Klammer();
    if (Typausdruck typ; t_ == u'<')
        Typargumente(typ);
}

const Typausdruck* Syntaxleser::Namenskette() {
    constexpr int MaxTeile = 500;
    Typausdruck* typ = nullptr;
    for (int teile = 1;; teile++) {
        Typausdruck* teil = NeuerTyp(Typausdruck::Form::Name);
        teil->Links = typ;
        typ = teil;
        if (t_.Art != Tokenart::Name)
            return typ; // "A." is still being written
        typ->Name = Name(t_);
        Weiter();
        if (t_ == Token::Doppelpunkte && !typ->Links) {
            typ->Alias = true;
            Weiter();
            continue;
        }
        if (t_ == u'<' && !Typargumente(*typ))
            return typ;
        if (!(t_ == u'.') || Danach(t_) == Wort::This || teile == MaxTeile)
            return typ;
        Weiter();
    }
}

bool Syntaxleser::Typargumente(Typausdruck& typ) {
    std::vector<const Typausdruck*> argumente;
    do {
        Weiter();
        if (t_ == u'[') // where parameters are declared, they may have attributes
            Klammer();
        argumente.push_back(t_ == u',' || t_ == u'>' ? nullptr : LiesTyp());
    } while (t_ == u',');
    typ.Argumente = speicher_.Kopie(argumente);
    const bool geschlossen = t_ == u'>';
    Erwarte(u'>', u"CS1003");
    return geschlossen;
}

const Typausdruck* Syntaxleser::Anhaenge(const Typausdruck* typ) {
    for (int n = 0; n < MaxTiefe; n++) {
        if (t_ == u'?' || t_ == u'*') {
            Typausdruck* neu = NeuerTyp(t_ == u'?' ? Typausdruck::Form::Nullbar : Typausdruck::Form::Zeiger);
            neu->Links = typ;
            typ = neu;
            Weiter();
            continue;
        }
        std::vector<uint8_t> raenge;
        while (t_ == u'[' && raenge.size() < MaxTiefe)
            if (int rang = Feldrang())
                raenge.push_back(static_cast<uint8_t>(rang));
            else
                break;
        if (raenge.empty())
            return typ;
        // int[][,] is an array whose elements are int[,].
        for (auto rang = raenge.rbegin(); rang != raenge.rend(); ++rang) {
            Typausdruck* neu = NeuerTyp(Typausdruck::Form::Feld);
            neu->Links = typ;
            neu->Rang = *rang;
            typ = neu;
        }
    }
    return typ;
}

int Syntaxleser::Feldrang() {
    Token t = Danach(t_);
    int rang = 1;
    for (; t == u',' && rang < 32; t = Danach(t))
        rang++;
    if (!(t == u']'))
        return 0;
    t_ = t;
    Weiter();
    return rang;
}

bool Syntaxleser::IstErklaerungsanfang() const {
    return t_.AmZeilenanfang && (t_ == Wort::Public || t_ == Wort::Private || t_ == Wort::Protected ||
                                 t_ == Wort::Internal || t_ == Wort::Namespace);
}

// What is gone over ---------------------------------------------------------
void Syntaxleser::Block() {
    int32_t ende = zerleger_.Blockende(t_.End);
    t_ = zerleger_.Naechstes(ende);
    letztesEnde_ = ende;
    if (t_.Start != ende || !Nimm(u'}'))
        Melde(u"CS1513", u"} erwartet.");
}

void Syntaxleser::Klammer() {
    char16_t auf = t_.Satz, zu = auf == u'(' ? u')' : u']';
    Weiter();
    Ausdruck(zu);
    Erwarte(zu, u"CS1026");
}

void Syntaxleser::Ausdruck(char16_t ende, char16_t oder) {
    std::vector<char16_t> offen;
    for (; !IstEnde() && !IstErklaerungsanfang(); Weiter()) {
        if (t_.Offen) // its line has swallowed what would end the expression
            return Weiter();
        if (t_.Art != Tokenart::Satz)
            continue;
        if (offen.empty() && (t_ == ende || (oder && t_ == oder)))
            return;
        switch (t_.Satz) {
        case u'(':
            offen.push_back(u')');
            break;
        case u'[':
            offen.push_back(u']');
            break;
        case u'{': {
            int32_t blockende = zerleger_.Blockende(t_.End);
            t_ = {.Art = Tokenart::Satz, .Satz = u'}', .Start = blockende, .End = blockende};
            if (static_cast<size_t>(blockende) < zerleger_.Text().size() &&
                zerleger_.Text()[blockende] == u'}')
                t_.End++;
            break;
        }
        case u')':
        case u']':
            if (offen.empty())
                return;
            offen.pop_back();
            break;
        case u'}':
        case u';':
            return;
        case u'<':
            if (auto schluss = offen.empty() ? Typargumentende() : std::nullopt)
                t_ = *schluss;
            break;
        }
    }
}

std::optional<Token> Syntaxleser::Winkelende(Token t) {
    constexpr std::u16string_view innen = u"<>.,?[]*()\u2237";
    if (t.Start < keineArgumente_)
        return {};
    for (int tiefe = 0;; t = Danach(t)) {
        tiefe += t == u'<';
        if (t == u'>' && --tiefe == 0)
            return t;
        const bool imTyp = t.Art == Tokenart::Name || (t.Art == Tokenart::Wort && IstTypwort(t.Wort)) ||
                           (t.Art == Tokenart::Satz && innen.find(t.Satz) != innen.npos);
        if (!imTyp || tiefe > MaxTiefe) {
            keineArgumente_ = t.Start;
            return {};
        }
    }
}

std::optional<Token> Syntaxleser::Typargumentende() {
    constexpr std::u16string_view danach = u"()]}:;,.?=!|^&[{>";
    const auto ende = Winkelende(t_);
    if (!ende)
        return {};
    const Token folgt = Danach(*ende);
    const bool passt = folgt.Art == Tokenart::Ende ||
                       (folgt.Art == Tokenart::Satz && danach.find(folgt.Satz) != danach.npos);
    return passt ? ende : std::nullopt;
}

} // namespace Tervan::CSharp
