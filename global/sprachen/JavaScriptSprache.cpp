#include "global/sprachen/JavaScriptSprache.h"

#include "global/sprachen/Namensworte.h"
#include "global/sprachen/Zeilenleser.h"

namespace Tervan::Global::Sprachen {
namespace {

enum Offen { Nichts, Kommentar, Vorlage, Einschub };
constexpr int32_t Doppelt = 8, Einfach = 16; // a string goes on, in plain code or within an expression

constexpr std::u16string_view Schluesselwoerter =
    u"break case catch class const continue debugger default delete do else export extends finally for "
    u"function if import in instanceof new return super switch this throw try typeof var void while with "
    u"yield let static async await of get set null undefined true false from";

/// Words that no value ends with: a slash behind them begins a regular expression.
bool IstVorWert(std::u16string_view wort) {
    static const auto& liste =
        *new Wortliste{{u"return typeof case do else in of new delete void throw yield await instanceof",
                        CodeArt::Schluesselwort}};
    return liste.Enthaelt(wort);
}

class Lauf {
public:
    Lauf(const Wortliste& woerter, std::u16string_view zeile, std::vector<CodeAbschnitt>& abschnitte)
        : woerter_(woerter), l_(zeile, abschnitte), suchvorrat_(8 * zeile.size() + 10'000) {}

    int32_t Zerlege(int32_t zustand);

private:
    int32_t Zustand() const { return einschub_ ? aussen_ << 24 | tiefe_ << 8 | Einschub : Nichts; }
    int32_t Lies();
    int32_t LiesVorlage();
    int32_t LiesBacktick();
    int32_t LiesKommentar();
    int32_t LiesKette(size_t ab, char16_t schluss);
    void LiesWort();
    bool LiesAusdruck();
    bool LiesKlammer();
    void Nimm(CodeArt art, size_t ende) {
        l_.Nimm(art, ende);
        wertKommt_ = false;
    }

    const Wortliste& woerter_;
    Zeilenleser l_;
    bool einschub_ = false; // in an expression within a template literal
    int32_t tiefe_ = 0;
    int32_t aussen_ = 0; // the depths of the expressions around this literal, two bits each behind a first 1
    bool wertKommt_ = true; // a slash begins a regular expression here
    size_t suchvorrat_;     // characters still to be looked at for ends that are not there
};

int32_t Lauf::Zerlege(int32_t zustand) {
    const int32_t offen = zustand & 3;
    aussen_ = zustand >> 24;
    if (offen == Einschub) {
        einschub_ = true;
        tiefe_ = zustand >> 8 & 0xFFFF;
    }
    if (offen == Kommentar && !l_.Nimm(CodeArt::Kommentar, Lexerhilfe::BisEnde(l_.Zeile(), 0, u"*/")))
        return Kommentar;
    if (offen == Vorlage)
        if (int32_t rest = LiesVorlage())
            return rest;
    if (zustand & (Doppelt | Einfach))
        if (int32_t rest = LiesKette(0, zustand & Doppelt ? u'"' : u'\''))
            return rest;
    if (l_.Ort() == 0 && zustand == Nichts && l_.Steht(u"#!"))
        l_.NimmRest(CodeArt::Kommentar);
    while (l_.Weiter())
        if (int32_t rest = Lies())
            return rest;
    return Zustand();
}

/// Takes what stands here; answers what it leaves open where that ends the line.
int32_t Lauf::Lies() {
    char16_t c = l_[0];
    if (Ist(c, Zeichen::Buchstabe | Zeichen::Unterstrich | Zeichen::Dollar | Zeichen::Raute))
        LiesWort();
    else if (c == u'/' && (l_[1] == u'/' || l_[1] == u'*'))
        return LiesKommentar();
    else if (c == u'`')
        return LiesBacktick();
    else if (einschub_ && c == u'}' && tiefe_ == 0) {
        l_.NimmZeichen(CodeArt::Operator);
        return LiesVorlage();
    } else if (c == u'"' || c == u'\'')
        return LiesKette(l_.Ort() + 1, c);
    else if (c == u'@' && Ist(l_[1], Zeichen::Buchstabe | Zeichen::Unterstrich | Zeichen::Dollar))
        Nimm(CodeArt::Typ,
             Laufende(l_.Zeile(), l_.Ort() + 1, Zeichen::Wort | Zeichen::Dollar | Zeichen::Punkt));
    else if (Ist(c, Zeichen::Ziffer) || (c == u'.' && Ist(l_[1], Zeichen::Ziffer)))
        Nimm(CodeArt::Zahl, Lexerhilfe::Zahl(l_.Zeile(), l_.Ort(), u"n"));
    else if (!LiesAusdruck() && !LiesKlammer()) {
        l_.NimmRechenzeichen(true);
        wertKommt_ = true;
    }
    return Nichts;
}

void Lauf::LiesWort() {
    size_t anfang = l_.Ort();
    CodeArt art = l_.NimmWort(woerter_, Zeichen::Wort | Zeichen::Dollar);
    wertKommt_ = art == CodeArt::Schluesselwort && IstVorWert(l_.Zeile().substr(anfang, l_.Ort() - anfang));
}

/// A backslash at the end of the line lets a string go on in the next one.
int32_t Lauf::LiesKette(size_t ab, char16_t schluss) {
    const auto ende = Lexerhilfe::StringEnde(l_.Zeile(), ab, schluss);
    Nimm(CodeArt::Zeichenkette, ende.Ende);
    const bool weiter = !ende.Zu && Lexerhilfe::EndetMitFlucht(l_.Zeile(), ab);
    return weiter ? Zustand() | (schluss == u'"' ? Doppelt : Einfach) : Nichts;
}

/// Comments change nothing for a slash behind them.
int32_t Lauf::LiesKommentar() {
    if (l_[1] == u'/')
        l_.NimmRest(CodeArt::Kommentar);
    else if (!l_.Nimm(CodeArt::Kommentar, Lexerhilfe::BisEnde(l_.Zeile(), l_.Ort() + 2, u"*/")))
        return einschub_ ? Zustand() : Kommentar;
    return Nichts;
}

/// Web components have literals in literals. Beyond the fourth one, they are taken as a whole.
int32_t Lauf::LiesBacktick() {
    constexpr int32_t voll = 1 << 6;
    if (einschub_) {
        const size_t anfang = l_.Ort();
        const auto [ende, zu] = Lexerhilfe::StringEnde(l_.Zeile(), anfang + 1, u'`');
        const bool einfach =
            zu && l_.Zeile().substr(anfang, ende - anfang).find(u"${") == std::u16string_view::npos;
        if (einfach || aussen_ >= voll) {
            Nimm(CodeArt::Zeichenkette, ende);
            return Nichts;
        }
        einschub_ = false;
        aussen_ = std::max(aussen_, 1) << 2 | std::min(tiefe_, 3);
    }
    l_.NimmZeichen(CodeArt::Zeichenkette);
    return LiesVorlage();
}

/// Takes the text of a template literal up to its end, the next expression or the line's end.
int32_t Lauf::LiesVorlage() {
    auto zeile = l_.Zeile();
    tiefe_ = 0;
    for (size_t ort = l_.Ort(); ort < zeile.size(); ort++) {
        if (zeile[ort] == u'`') {
            einschub_ = aussen_ > 0; // in the expression around
            tiefe_ = aussen_ & 3;
            aussen_ = aussen_ >> 2 > 1 ? aussen_ >> 2 : 0;
            Nimm(CodeArt::Zeichenkette, ort + 1);
            return Nichts;
        }
        if (zeile.substr(ort, 2) == u"${") {
            l_.Nimm(CodeArt::Zeichenkette, ort);
            l_.Nimm(CodeArt::Operator, ort + 2);
            einschub_ = wertKommt_ = true;
            return Nichts;
        }
        if (zeile[ort] == u'\\')
            ort++;
    }
    l_.NimmRest(CodeArt::Zeichenkette);
    return aussen_ << 24 | Vorlage;
}

/// A regular expression, where one can begin and ends on this line.
bool Lauf::LiesAusdruck() {
    auto zeile = l_.Zeile();
    if (l_[0] != u'/' || !wertKommt_ || suchvorrat_ == 0)
        return false;
    bool klasse = false;
    size_t ort = l_.Ort() + 1;
    for (; ort < zeile.size() && (klasse || zeile[ort] != u'/'); ort++) {
        if (zeile[ort] == u'\\')
            ort++;
        else if (zeile[ort] == u'[' || zeile[ort] == u']')
            klasse = zeile[ort] == u'[';
    }
    if (ort >= zeile.size()) {
        suchvorrat_ -= std::min(suchvorrat_, zeile.size() - l_.Ort());
        return false;
    }
    do
        ort++;
    while (ort < zeile.size() && zeile[ort] < 128 && Ist(zeile[ort], Zeichen::Buchstabe));
    Nimm(CodeArt::Zeichenkette, ort);
    return true;
}

/// Brackets and what else is no operator get no section.
bool Lauf::LiesKlammer() {
    char16_t c = l_[0];
    if (Ist(c, Zeichen::Rechenzeichen))
        return false;
    if (einschub_ && c == u'{')
        tiefe_ = std::min(tiefe_ + 1, 65'535);
    else if (einschub_ && c == u'}')
        tiefe_--;
    wertKommt_ = c != u')' && c != u']';
    l_.Lasse();
    return true;
}

} // namespace

const Ref<JavaScriptSprache>& JavaScriptSprache::JavaScript() {
    static const auto& sprache =
        *new Ref(Neu<JavaScriptSprache>(Wortliste{{Schluesselwoerter, CodeArt::Schluesselwort}}));
    return sprache;
}

const Ref<JavaScriptSprache>& JavaScriptSprache::TypeScript() {
    static const auto& sprache = *new Ref(Neu<JavaScriptSprache>(Wortliste{
        {Schluesselwoerter, CodeArt::Schluesselwort},
        {u"interface type enum implements declare readonly abstract as satisfies keyof infer namespace "
         u"module private protected public is asserts unique override accessor",
         CodeArt::Schluesselwort},
        {u"number string boolean any unknown never object symbol bigint", CodeArt::Typ},
    }));
    return sprache;
}

const Namensworte& JavaScriptSprache::Namen() const {
    static const auto& worte = *new Namensworte{{},
                                                {u"class", u"function", u"let", u"var", u"const", u"* as",
                                                 u"interface", u"type", u"enum", u"namespace"}};
    return worte;
}

int32_t JavaScriptSprache::Zerlege(std::u16string_view zeile, int32_t zustand,
                                   std::vector<CodeAbschnitt>& abschnitte) const {
    return Lauf(woerter_, zeile, abschnitte).Zerlege(zustand);
}

} // namespace Tervan::Global::Sprachen
