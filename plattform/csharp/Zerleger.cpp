/*
 * Splits C# source into tokens and finds the ends of texts and blocks, all as positions in one
 * shared string. Naechstes skips gaps, comments and directives, then lets the first character
 * choose how the end of the token is found. Textende and Lochende call each other for texts within
 * holes and pass the depth down; -1 travels back up when a hole is not closed. Blockende runs over
 * a body with the same helpers but makes no tokens. An unclosed hole that reaches the end sets
 * offenesLoch_, which stays set for later calls.
 */
#include "plattform/csharp/Zerleger.h"

#include "basis/text/Unicode.h"
#include "plattform/csharp/Aufwand.h"

#include <array>

namespace Tervan::CSharp {

namespace {

enum Merkmal : uint8_t { Anfang = 1, Ziffer = 2, Luecke = 4, Zeile = 8, Klammer = 16 };

constexpr auto Merkmale = [] {
    std::array<uint8_t, 128> m{};
    for (int c = 0; c < 128; c++) {
        if ((c | 0x20) >= 'a' && (c | 0x20) <= 'z')
            m[c] = Anfang;
        if (c >= '0' && c <= '9')
            m[c] = Ziffer;
    }
    m['_'] = Anfang;
    for (char c : {' ', '\t', '\f', '\v', '\0', '\x1A'})
        m[c] = Luecke;
    m['\n'] = m['\r'] = Zeile;
    for (char c : {'{', '}', '"', '\'', '/', '$', '@'}) // what a block has to look at
        m[c] = Klammer;
    return m;
}();

constexpr int MaxTiefe = 32; // of texts in the holes of texts
constexpr size_t JeWort = 8; // bytes of Aufwand

} // namespace

bool IstNamensanfang(char16_t c) {
    if (c < 0x80)
        return Merkmale[c] & Anfang;
    Kategorie k = KategorieVon(c);
    // Relies on the order of Kategorie: the letter categories must stand first, up to Lo.
    return k <= Kategorie::Lo || k == Kategorie::Nl;
}

bool IstNamensteil(char16_t c) {
    if (c < 0x80)
        return Merkmale[c] & (Anfang | Ziffer);
    switch (KategorieVon(c)) {
    case Kategorie::Nd:
    case Kategorie::Mn:
    case Kategorie::Mc:
    case Kategorie::Pc:
    case Kategorie::Cf:
        // U+FEFF is a format character too, but UeberspringeLuecken takes it as a gap, so it must
        // not continue a name.
        return c != 0xFEFF;
    default:
        return IstNamensanfang(c);
    }
}

int32_t Zerleger::Zeilenschluss(int32_t i) const {
    while (!IstEnde(i) && !IstZeilenende(text_[i]))
        i++;
    return i;
}

int32_t Zerleger::UeberspringeLuecken(int32_t i, bool& zeilenanfang) {
    for (; !IstEnde(i); i++) {
        char16_t c = text_[i];
        if (IstZeilenende(c)) {
            zeilenanfang = true;
        } else if (c == u'/' && (Bei(i + 1) == u'/' || Bei(i + 1) == u'*')) {
            // One less, because the loop steps on. A line comment ends before its line end, which
            // is then seen and sets zeilenanfang; a block comment over several lines leaves
            // zeilenanfang as it was.
            i = Kommentarende(i) - 1;
        } else if (c == u'#' && zeilenanfang) {
            i = (neue_ ? neue_->Lies(i) : direktiven_->Weiter(i)) - 1;
        } else if (c < 0x80 ? !(Merkmale[c] & Luecke) : c != 0xFEFF && KategorieVon(c) != Kategorie::Zs) {
            return i;
        }
    }
    return static_cast<int32_t>(text_.size());
}

int32_t Zerleger::Kommentarende(int32_t i) const {
    if (text_[i + 1] == u'/')
        return Zeilenschluss(i);
    size_t ende = text_.find(u"*/", i + 2);
    return static_cast<int32_t>(ende == text_.npos ? text_.size() : ende + 2);
}

Token Zerleger::Naechstes(int32_t ort) {
    Aufwand::Zaehle(JeWort);
    bool zeilenanfang = ort == 0 || IstZeilenende(text_[ort - 1]);
    int32_t i = UeberspringeLuecken(ort, zeilenanfang);
    Token t{.AmZeilenanfang = zeilenanfang, .Start = i, .End = i};
    if (IstEnde(i))
        return t;
    char16_t c = text_[i];
    if (IstNamensanfang(c) || c == u'\\' ||
        (c == u'@' && (IstNamensanfang(Bei(i + 1)) || Bei(i + 1) == u'\\'))) {
        // Starting one further steps over an "@" or the backslash of an escape. The "@" stays part
        // of the word that is looked up as a keyword.
        t.End = Namensende(i + 1);
        t.Wort = SyntaxFacts::GetKeywordKind(text_.substr(i, t.End - i));
        t.Art = t.Wort == Schluesselwort::None ? Tokenart::Name : Tokenart::Wort;
    } else if ((c >= u'0' && c <= u'9') || (c == u'.' && Bei(i + 1) >= u'0' && Bei(i + 1) <= u'9')) {
        t.End = Zahlenende(i);
        t.Art = Tokenart::Zahl;
    } else if (IstTextanfang(i)) {
        // Textende only ever sets this flag, so it is cleared for each token.
        offenerText_ = false;
        t.End = Textende(i, 0);
        t.Offen = offenerText_;
        t.Art = Tokenart::Text;
    } else if (int32_t ende = c == u'\'' ? Zeichenende(i) : 0) {
        t.End = ende;
        t.Art = Tokenart::Zeichen;
    } else {
        t.Art = Tokenart::Satz;
        // Just these two pairs are joined; ">=" or ">>" come as two tokens. A quote that begins no
        // character literal also lands here as a single sign, so reading always moves on.
        t.Satz = c == u'=' && Bei(i + 1) == u'>'   ? Token::Pfeil
                 : c == u':' && Bei(i + 1) == u':' ? Token::Doppelpunkte
                                                   : c;
        t.End = i + (t.Satz == c ? 1 : 2);
    }
    return t;
}

int32_t Zerleger::Namensende(int32_t i) const {
    for (;; i++) {
        char16_t c = Bei(i);
        // Steps over the backslash and the "u" or "U"; the hex digits behind them pass as ordinary
        // name characters.
        if (c == u'\\' && (Bei(i + 1) | 0x20) == u'u')
            i++;
        else if (!IstNamensteil(c))
            return i;
    }
}

int32_t Zerleger::Zahlenende(int32_t i) const {
    bool hex = Bei(i) == u'0' && (Bei(i + 1) | 0x20) == u'x';
    for (;; i++) {
        char16_t c = Bei(i);
        // A sign belongs to the number only behind an exponent: "1e+5" is one number, but "0x1E+5"
        // ends before the "+", since E is a digit there.
        if (!hex && (c | 0x20) == u'e' && (Bei(i + 1) == u'+' || Bei(i + 1) == u'-'))
            i++;
        else if (c == u'.' ? Bei(i + 1) < u'0' || Bei(i + 1) > u'9' : c >= 0x80 || !IstNamensteil(c))
            return i;
    }
}

// Texts ----------------------------------------------------------------------

bool Zerleger::IstTextanfang(int32_t i) const {
    // Bounds the look ahead; otherwise a long run of "$" without a quote would be scanned anew
    // from each of its signs.
    constexpr int32_t MaxVorsatz = 32;
    for (int32_t ende = i + MaxVorsatz; i < ende && (Bei(i) == u'$' || Bei(i) == u'@');)
        i++;
    return Bei(i) == u'"';
}

std::vector<TextSpan> Zerleger::Loecher(const Token& text) {
    std::vector<TextSpan> loecher;
    loecher_ = &loecher;
    Textende(text.Start, 0);
    loecher_ = nullptr;
    return loecher;
}

/// Behind the text that begins at `i` with its prefix. One with an open hole ends on its line; within the
/// hole of another one, it is -1 and that is open, too: to read on there would read all of it again, for each
/// text.
int32_t Zerleger::Textende(int32_t i, int tiefe) {
    Aufwand::Zaehle(JeWort);
    int32_t dollar = 0, beginn = i;
    bool woertlich = false;
    // Has no check for the end: callers must know that a quote follows the prefix.
    for (; text_[i] != u'"'; i++) {
        dollar += text_[i] == u'$';
        woertlich |= text_[i] == u'@';
    }
    if (!woertlich && Bei(i + 1) == u'"' && Bei(i + 2) == u'"')
        return Rohtextende(i, dollar, tiefe);
    for (i++; !IstEnde(i);) {
        char16_t c = text_[i];
        if (c == u'"') {
            if (!woertlich || Bei(i + 1) != u'"')
                return i + 1;
            i += 2;
        } else if (IstZeilenende(c) && (!woertlich || (tiefe > 0 && offenesLoch_))) {
            offenerText_ |= tiefe == 0;
            return i;
        } else if (c == u'\\' && !woertlich && !IstZeilenende(Bei(i + 1))) {
            // Skips the escaped sign, so \" does not end the text. A backslash before a line end
            // is not skipped, so that the line end is still seen.
            i += 2;
        } else if (c == u'{' && dollar && Bei(i + 1) != u'{') {
            i = Lochende(i + 1, tiefe);
            if (i < 0) {
                offenerText_ |= tiefe == 0;
                return tiefe == 0 ? Zeilenschluss(beginn) : -1;
            }
        } else {
            // "{{" in a text with holes is a plain brace, and both are passed at once.
            i += c == u'{' && dollar ? 2 : 1;
        }
    }
    return static_cast<int32_t>(text_.size());
}

/// Of a text between three quotes or more; its holes begin with as many braces as there are dollar signs.
int32_t Zerleger::Rohtextende(int32_t i, int32_t dollar, int tiefe) {
    auto zaehle = [&](char16_t c) {
        int32_t n = 0;
        for (; Bei(i) == c; i++)
            n++;
        return n;
    };
    int32_t striche = zaehle(u'"'), beginn = i;
    while (!IstEnde(i)) {
        if (IstZeilenende(text_[i]) && tiefe > 0 && offenesLoch_)
            return i;
        if (text_[i] == u'"') {
            // A shorter run of quotes is content, and zaehle has already moved past it.
            if (zaehle(u'"') >= striche)
                return i;
        } else if (text_[i] == u'{' && dollar) {
            if (zaehle(u'{') < dollar)
                continue;
            i = Lochende(i, tiefe);
            if (i < 0)
                return tiefe == 0 ? Zeilenschluss(beginn) : -1;
            // Lochende took the first "}", so up to dollar - 1 more belong to the hole. In
            // $$"""{{{x}}}""" three braces open, the hole is x, two close it and the third is
            // content.
            for (int32_t n = 1; n < dollar && Bei(i) == u'}'; n++)
                i++;
        } else {
            i++;
        }
    }
    return i;
}

/// Behind the "}" of a hole, or -1 when it is not closed.
int32_t Zerleger::Lochende(int32_t i, int tiefe) {
    // Limits the recursion through Textende.
    if (tiefe >= MaxTiefe)
        return -1;
    int32_t anfang = i;
    auto merke = [&] {
        // Holes of nested texts are part of the outer expression and are not noted.
        if (loecher_ && tiefe == 0)
            loecher_->push_back({anfang, i});
    };
    for (int klammern = 0, geschweifte = 0; !IstEnde(i);) {
        char16_t c = text_[i];
        if (c == u'}' && geschweifte-- == 0) {
            merke();
            return i + 1;
        }
        // A semicolon can stand only within braces, as in the body of a lambda; elsewhere it shows
        // that the "}" is missing.
        if ((c == u';' && geschweifte == 0) || (IstZeilenende(c) && offenesLoch_))
            return -1;
        if (c == u'"' || ((c == u'$' || c == u'@') && IstTextanfang(i))) {
            i = Textende(i, tiefe + 1);
            if (i < 0)
                return -1;
            continue;
        }
        if (c == u'/' && (Bei(i + 1) == u'/' || Bei(i + 1) == u'*')) {
            const int32_t ende = Kommentarende(i);
            // A block comment that crosses the line would carry the hole past the line it has to
            // end on.
            if (offenesLoch_ && Zeilenschluss(i) < ende)
                return -1;
            i = ende;
            continue;
        }
        if (int32_t ende = c == u'\'' ? Zeichenende(i) : 0) {
            i = ende;
            continue;
        }
        // A single colon outside brackets begins the format: {x:N2} notes just x. "::" is excluded
        // from both sides, and the colon of a conditional counts as code only within brackets.
        if (c == u':' && klammern == 0 && geschweifte == 0 && Bei(i + 1) != u':' && text_[i - 1] != u':') {
            merke();
            while (!IstEnde(i) && text_[i] != u'}' && text_[i] != u'"' && !IstZeilenende(text_[i]))
                i++; // a format may hold any signs
            return Bei(i) == u'}' ? i + 1 : -1;
        }
        geschweifte += c == u'{';
        klammern += c == u'(' || c == u'[';
        klammern -= c == u')' || c == u']';
        i++;
    }
    // Only a hole that ran to the end of the text gets here. Later ones stop at their line, so
    // that this long way is not repeated for each.
    offenesLoch_ = true;
    return -1;
}

/// Behind a character literal, or 0 when there is none.
int32_t Zerleger::Zeichenende(int32_t i) const {
    // The earliest place for the closing quote; behind a backslash one sign more is skipped, so
    // '\'' ends at its third quote.
    int32_t ende = i + (Bei(i + 1) == u'\\' ? 3 : 2);
    // The longest escape, \U with eight digits, has its closing quote at i + 11. Without a
    // backslash only i + 2 is tried, so 'ab' gives 0.
    for (int32_t grenze = i + 12; ende < grenze && !IstEnde(ende); ende++)
        if (text_[ende] == u'\'')
            return ende + 1;
        else if (IstZeilenende(text_[ende]) || Bei(i + 1) != u'\\')
            return 0;
    return 0;
}

// Blocks ----------------------------------------------------------------------

/// Words that no block can hold, at the beginning of a line.
bool Zerleger::BeginntErklaerung(int32_t i) const {
    char16_t c = text_[i];
    // Spares most lines the keyword lookup. A word added to the cases below needs its first letter
    // here.
    if (c != u'p' && c != u'i' && c != u'n')
        return false;
    switch (SyntaxFacts::GetKeywordKind(text_.substr(i, Namensende(i) - i))) {
    case Schluesselwort::Public:
    case Schluesselwort::Private:
    case Schluesselwort::Protected:
    case Schluesselwort::Internal:
    case Schluesselwort::Namespace:
        return true;
    default:
        return false;
    }
}

int32_t Zerleger::Blockende(int32_t i) {
    for (int tiefe = 0; !IstEnde(i);) {
        char16_t c = text_[i];
        if (IstZeilenende(c)) {
            bool zeilenanfang = true;
            // Takes the same way over gaps as Naechstes, so directives between the lines are
            // followed here as well.
            i = UeberspringeLuecken(i, zeilenanfang);
            if (!IstEnde(i) && zeilenanfang && BeginntErklaerung(i))
                return i;
            continue;
        }
        // The first test also keeps the index within the table of 128 entries.
        if (c >= 0x80 || !(Merkmale[c] & Klammer)) {
            i++;
            continue;
        }
        Aufwand::Zaehle(1);
        if (c == u'{') {
            tiefe++;
        } else if (c == u'}') {
            if (tiefe-- == 0)
                return i;
        } else if (c == u'/') {
            if (Bei(i + 1) == u'/' || Bei(i + 1) == u'*') {
                i = Kommentarende(i);
                continue;
            }
        } else if (c == u'\'') {
            if (int32_t ende = Zeichenende(i)) {
                i = ende;
                continue;
            }
        } else if (IstTextanfang(i)) {
            // Braces within texts must not change tiefe, so the whole literal is passed at once.
            i = Textende(i, 0);
            continue;
        }
        i++;
    }
    return static_cast<int32_t>(text_.size());
}

} // namespace Tervan::CSharp
