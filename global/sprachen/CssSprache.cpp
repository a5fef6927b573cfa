/*
 * Colours CSS line by line and suggests properties, values, at-rules and pseudo-classes. A Lauf
 * reads one line; all it knows of the lines before comes in as a number with the brace depth and
 * an open comment or string, and goes out the same way for the next line. So lines must be read in
 * order, each with the state the last one returned. Completion doesn't use that state: it searches
 * the text backwards from the cursor to tell whether a selector, a property or a value is being
 * typed, and then draws on the word tables.
 */
#include "global/sprachen/CssSprache.h"

#include "global/sprachen/Zeilenleser.h"

namespace Tervan::Global::Sprachen {
namespace {

// The dash belongs to the word, so that "font-size" is one.
constexpr int Wortzeichen = Zeichen::Wort | Zeichen::Strich;
// Single bits in the low byte of the state; the brace depth stands above them.
constexpr int32_t Kommentar = 1, Doppelt = 2, Einfach = 4; // is open at the line's end

// Lives for one line only. Each Lies method takes at least the part it has recognised, and offen_
// tells whether a comment or string goes on behind the line.
class Lauf {
public:
    Lauf(std::u16string_view zeile, std::vector<CodeAbschnitt>& abschnitte) : l_(zeile, abschnitte) {}

    int32_t Zerlege(int32_t zustand) {
        // Depth 2 within a comment is 2 * 256 + 1 = 513. A state of 0 means no braces and nothing
        // open, as at the start of a text.
        tiefe_ = zustand >> 8;
        // What was open must be finished first, from column 0. If it closes in this line, the loop
        // goes on with the rest; if not, offen_ keeps the loop from starting.
        if (zustand & Kommentar)
            LiesKommentar(0);
        else if (zustand & (Doppelt | Einfach))
            LiesKette(0, zustand & Doppelt ? u'"' : u'\'');
        while (!offen_ && l_.Weiter())
            Lies();
        return tiefe_ << 8 | offen_;
    }

private:
    void Lies();
    void LiesKommentar(size_t ab) {
        offen_ = l_.Nimm(CodeArt::Kommentar, Lexerhilfe::BisEnde(l_.Zeile(), ab, u"*/")) ? 0 : Kommentar;
    }
    void LiesKette(size_t ab, char16_t schluss);
    bool InSelektor();
    void LiesWort();
    void LiesRaute();
    void LiesSonstiges();
    size_t Wortende(size_t ab) const { return Laufende(l_.Zeile(), ab, Wortzeichen); }

    Zeilenleser l_;
    int32_t tiefe_ = 0, offen_ = 0;
    // Where the next brace or semicolon stands, kept so that InSelektor need not search the line
    // again for each word.
    size_t naechste_ = 0; // brace or semicolon
};

// Gives the end of a number with its unit: 4 for "12px", 3 for "50%". Reading past the end of the
// line yields a zero character, which matches nothing here.
size_t Zahl(std::u16string_view zeile, size_t ab) {
    auto hier = [&](size_t ort) { return ort < zeile.size() ? zeile[ort] : u'\0'; };
    ab = Laufende(zeile, hier(ab) == u'-' ? ab + 1 : ab, Zeichen::Ziffer | Zeichen::Punkt);
    char16_t danach = hier(ab + 1);
    // An "e" is an exponent only with a sign or digit behind it. So "1e3" is read to its end as a
    // number, while in "1em" the "e" begins the unit.
    if ((hier(ab) | 0x20) == u'e' && (danach == u'+' || danach == u'-' || Ist(danach, Zeichen::Ziffer)))
        ab = Laufende(zeile, ab + 2, Zeichen::Ziffer);
    return hier(ab) == u'%' ? ab + 1 : Laufende(zeile, ab, Zeichen::Buchstabe | Zeichen::Unterstrich);
}

void Lauf::Lies() {
    // The order of the tests counts. Numbers come before words, because digits and the dash are
    // word characters, too: "-5px" is a number, "-webkit-box" a word. Comments and strings come
    // first of all, so braces within them never change the depth.
    char16_t c = l_[0], n = l_[1];
    if (l_.Steht(u"/*"))
        LiesKommentar(l_.Ort() + 2);
    else if (c == u'"' || c == u'\'')
        LiesKette(l_.Ort() + 1, c);
    else if (Ist(c, Zeichen::Ziffer) || (c == u'-' && (n == u'.' || Ist(n, Zeichen::Ziffer))))
        l_.Nimm(CodeArt::Zahl, Zahl(l_.Zeile(), l_.Ort()));
    else if (Ist(c, Wortzeichen))
        LiesWort();
    else if (c == u'#' && Ist(n, Wortzeichen))
        LiesRaute();
    else if (c == u'@' && Ist(n, Wortzeichen))
        l_.Nimm(CodeArt::Schluesselwort, Wortende(l_.Ort() + 1));
    else if (c == u'.' && Ist(n, Wortzeichen))
        l_.Nimm(CodeArt::Bezeichner, Wortende(l_.Ort() + 1));
    else
        LiesSonstiges();
}

/// A backslash at the end of the line lets it go on in the next one.
void Lauf::LiesKette(size_t ab, char16_t schluss) {
    const bool zu = l_.Nimm(CodeArt::Zeichenkette, Lexerhilfe::StringEnde(l_.Zeile(), ab, schluss));
    // Without a backslash an unclosed string ends with its line, so a forgotten quote doesn't
    // colour all that follows.
    const bool weiter = !zu && Lexerhilfe::EndetMitFlucht(l_.Zeile(), ab);
    offen_ = !weiter ? 0 : schluss == u'"' ? Doppelt : Einfach;
}

/// Outside of braces, and in front of one: "a:hover {" within "@media".
bool Lauf::InSelektor() {
    if (tiefe_ == 0)
        return true;
    // Searched anew only once the line has been read up to the last find. Without a brace or
    // semicolon it is the line's length, and the answer is no.
    if (naechste_ <= l_.Ort())
        naechste_ = std::min(l_.Zeile().find_first_of(u"{;}", l_.Ort()), l_.Zeile().size());
    return naechste_ < l_.Zeile().size() && l_.Zeile()[naechste_] == u'{';
}

/// Elsewhere a word in front of a colon is a property.
void Lauf::LiesWort() {
    size_t ende = Wortende(l_.Ort());
    // In "a:hover { color: red }" within "@media", the next mark after "a" is the opening brace,
    // so it is a selector. After "color" it is the closing one, and a colon follows: a property.
    bool eigenschaft = !InSelektor() && Lexerhilfe::Folgt(l_.Zeile(), ende, u':');
    l_.Nimm(eigenschaft ? CodeArt::Typ : CodeArt::Bezeichner, ende);
}

/// A colour, or the selector of an id.
void Lauf::LiesRaute() {
    size_t anfang = l_.Ort() + 1, ende = Wortende(anfang), laenge = ende - anfang;
    // Goes by length and digits alone: "#fff" is a colour, while "#nav" has the right length but
    // no hex digits throughout.
    bool farbe = (laenge == 3 || laenge == 4 || laenge == 6 || laenge == 8) &&
                 Laufende(l_.Zeile(), anfang, Zeichen::Hexziffer) >= ende;
    l_.Nimm(farbe ? CodeArt::Zahl : CodeArt::Bezeichner, ende);
}

void Lauf::LiesSonstiges() {
    char16_t c = l_[0];
    constexpr std::u16string_view wichtig = u"!important";
    if (c == u'!' && Beginnt(l_.Zeile().substr(l_.Ort()), wichtig, GrossKlein::EgalAscii))
        return l_.Nimm(CodeArt::Schluesselwort, l_.Ort() + wichtig.size());
    // Takes the colons and the name as one piece, ":hover" or "::before". Within a declaration the
    // colon is a mere operator.
    if (c == u':' && InSelektor())
        return l_.Nimm(CodeArt::Funktion, Wortende(l_.Ort() + (l_[1] == u':' ? 2 : 1)));
    // The upper limit keeps the shifted depth within the 32 bits of the state, and the lower one
    // lets a surplus closing brace pass without a negative depth.
    if (c == u'{')
        tiefe_ = std::min(tiefe_ + 1, 65'535);
    else if (c == u'}')
        tiefe_ = std::max(tiefe_ - 1, 0);
    l_.NimmZeichen(CodeArt::Operator);
}

// Completion ----------------------------------------------------------------

constexpr std::u16string_view Eigenschaften =
    u"align-content align-items align-self animation background background-color background-image "
    u"background-position background-repeat background-size border border-bottom border-color "
    u"border-left border-radius border-right border-style border-top border-width bottom box-shadow "
    u"box-sizing clear color columns content cursor direction display filter flex flex-basis "
    u"flex-direction flex-grow flex-shrink flex-wrap float font font-family font-size font-style "
    u"font-weight gap grid grid-area grid-column grid-gap grid-row grid-template grid-template-columns "
    u"grid-template-rows height justify-content justify-items left letter-spacing line-height "
    u"list-style margin margin-bottom margin-left margin-right margin-top max-height max-width "
    u"min-height min-width object-fit opacity order outline overflow overflow-x overflow-y padding "
    u"padding-bottom padding-left padding-right padding-top place-items pointer-events position right "
    u"text-align text-decoration text-overflow text-shadow text-transform top transform transition "
    u"transition-duration user-select vertical-align visibility white-space width word-break word-wrap "
    u"z-index";
// Teile splits these tables at blanks, so every piece of a literal but the last must end with one,
// or two names would run together.
constexpr std::u16string_view Regeln =
    u"@media @import @font-face @keyframes @supports @charset @namespace @page @container @layer";
constexpr std::u16string_view Pseudo =
    u":hover :focus :active :visited :first-child :last-child :nth-child :not :checked :disabled :root "
    u":before :after ::before ::after ::placeholder ::selection ::first-line ::first-letter";
// Offered after the values of any property, whether it has a row in Werte or not.
constexpr std::u16string_view Allgemein = u"auto none inherit initial unset";
constexpr std::u16string_view Farben =
    u"currentColor transparent black white red green blue yellow orange purple gray grey silver maroon "
    u"navy teal aqua lime fuchsia olive";

// Several properties can share a row, with their names separated by blanks. WerteVon takes the
// first row that names the property, so a second one for the same name would have no effect.
constexpr struct {
    std::u16string_view Eigenschaften, Werte;
} Werte[] = {
    {u"display",
     u"none block inline inline-block flex inline-flex grid inline-grid flow-root contents table"},
    {u"position", u"static relative absolute fixed sticky"},
    {u"color background-color border-color outline-color", Farben},
    {u"text-align", u"left right center justify start end"},
    {u"vertical-align", u"baseline top middle bottom sub super text-top text-bottom"},
    {u"font-weight", u"normal bold bolder lighter 100 200 300 400 500 600 700 800 900"},
    {u"font-style", u"normal italic oblique"},
    {u"text-transform", u"none uppercase lowercase capitalize"},
    {u"text-decoration", u"none underline overline line-through"},
    {u"cursor", u"auto default pointer text move not-allowed grab grabbing wait help crosshair progress"},
    {u"overflow overflow-x overflow-y", u"visible hidden scroll auto clip"},
    {u"white-space", u"normal nowrap pre pre-wrap pre-line break-spaces"},
    {u"flex-direction", u"row row-reverse column column-reverse"},
    {u"flex-wrap", u"nowrap wrap wrap-reverse"},
    {u"justify-content", u"flex-start flex-end center space-between space-around space-evenly stretch"},
    {u"align-items", u"flex-start flex-end center stretch baseline"},
    {u"align-content", u"flex-start flex-end center space-between space-around stretch"},
    {u"align-self", u"auto flex-start flex-end center stretch baseline"},
    {u"border-style", u"none solid dashed dotted double groove ridge inset outset"},
    {u"visibility", u"visible hidden collapse"},
    {u"box-sizing", u"content-box border-box"},
    {u"float", u"left right none"},
    {u"clear", u"none left right both"},
    {u"object-fit", u"fill contain cover none scale-down"},
    {u"pointer-events", u"auto none"},
    {u"user-select", u"auto none text all"},
    {u"background-repeat", u"repeat repeat-x repeat-y no-repeat space round"},
    {u"list-style", u"none disc circle square decimal lower-alpha upper-alpha"},
};

// What Dokumentwoerter is to leave out, so that a "color" in the text isn't offered a second time
// beside the fixed one. The colour given here doesn't matter, as only Enthaelt is asked. Built on
// the first call and never destroyed.
const Wortliste& FesteNamen() {
    static const auto& liste = *new Wortliste(
        [] {
            std::vector<Wortliste::Eintrag> alle;
            auto nimm = [&](std::u16string_view woerter) {
                for (auto wort : Teile(woerter, u' '))
                    alle.push_back({wort, CodeArt::Typ});
            };
            for (auto woerter : {Eigenschaften, Regeln, Pseudo, Allgemein, Farben})
                nimm(woerter);
            for (auto& zeile : Werte)
                nimm(zeile.Werte);
            return alle;
        }(),
        GrossKlein::Zaehlt);
    return liste;
}

/// Whether the text ends within braces that hold rules, not properties: those of "@media".
bool InRegeln(std::u16string_view text) {
    // Counts closing braces on the way back, so that finished blocks are stepped over. In "@media
    // print { a { color: red }" the inner pair cancels out, and the brace behind "@media print" is
    // the one that encloses the end.
    int tiefe = 0;
    for (size_t ort = text.size(); ort-- > 0;) {
        if (text[ort] == u'}')
            tiefe++;
        else if (text[ort] == u'{' && tiefe-- == 0) {
            // The head of the block begins behind the last mark before it. When there is none,
            // npos + 1 wraps to 0, the start of the text.
            const size_t davor = text.substr(0, ort).find_last_of(u";{}") + 1;
            const auto kopf = Trimme(text.substr(davor, ort - davor));
            // "@font-face" and "@page" hold properties themselves, so they don't count as rules.
            return kopf.starts_with(u'@') && !kopf.starts_with(u"@font-face") && !kopf.starts_with(u"@page");
        }
    }
    // With no open brace the end lies at the top level, where rules stand.
    return true;
}

/// The property whose value is being typed at `ort`.
std::optional<std::u16string_view> WertKontext(std::u16string_view text, size_t ort) {
    text = text.substr(0, ort);
    // Where rules stand, a colon belongs to a selector such as "a:hover", not to a property.
    if (InRegeln(text))
        return {};
    // Leaves out the word being typed, then looks for the nearest mark. In "a { color: re" that is
    // the colon, which gives "color"; in "a { color: red; ba" it is the semicolon, so a new
    // property begins.
    size_t trenner = text.substr(0, Laufanfang(text, text.size(), Wortzeichen)).find_last_of(u":;{}");
    if (trenner == text.npos || text[trenner] != u':')
        return {};
    size_t ende = text.substr(0, trenner).find_last_not_of(u" \t") + 1;
    size_t anfang = Laufanfang(text, ende, Wortzeichen);
    return text.substr(anfang, ende - anfang);
}

// Empty for a property without a row, such as "margin"; names must match exactly, upper and lower
// case included.
std::u16string_view WerteVon(std::u16string_view eigenschaft) {
    for (auto& zeile : Werte)
        for (auto name : Teile(zeile.Eigenschaften, u' '))
            if (name == eigenschaft)
                return zeile.Werte;
    return {};
}

} // namespace

// One instance for all, made on the first call and never destroyed, so the reference holds until
// the program ends.
const Ref<CssSprache>& CssSprache::Gemeinsame() {
    static const auto& sprache = *new Ref(Neu<CssSprache>());
    return sprache;
}

int32_t CssSprache::Zerlege(std::u16string_view zeile, int32_t zustand,
                            std::vector<CodeAbschnitt>& abschnitte) const {
    // A new Lauf for each line: the object itself keeps nothing between calls, and the caller has
    // to hand the result on as the next line's state.
    return Lauf(zeile, abschnitte).Zerlege(zustand);
}

bool CssSprache::IstWortzeichen(char16_t zeichen) const {
    // With "@" so that "@media" is one word. Vorschlaege gives Dokumentwoerter the same rule, and
    // the two have to stay alike.
    return Ist(zeichen, Wortzeichen) || zeichen == u'@';
}

void CssSprache::Vorschlaege(std::u16string_view text, size_t ort, std::vector<CodeVorschlag>& ziel) const {
    // Sorted once and copied into the answer on each call that needs it.
    static const auto& feste = *new auto(Vorschlagshilfe::Sortiert({
        {Eigenschaften, CodeArt::Typ},
        {Regeln, CodeArt::Schluesselwort},
        {Pseudo, CodeArt::Funktion},
    }));
    const size_t wort = Laufanfang(text, std::min(ort, text.size()), Wortzeichen);
    // Has to be asked before the colon below: in "a { color:re" a colon stands right in front of
    // the word, too, and pseudo-classes would be offered instead of colours.
    if (auto eigenschaft = WertKontext(text, ort))
        Vorschlagshilfe::AusListe(
            {{WerteVon(*eigenschaft), CodeArt::Konstante}, {Allgemein, CodeArt::Konstante}}, ziel);
    else if (wort > 0 && text[wort - 1] == u':')
        Vorschlagshilfe::AusListe({{Pseudo, CodeArt::Funktion}}, ziel);
    else
        ziel.insert(ziel.end(), feste.begin(), feste.end());
    // Words of the text are added in all three cases, from three characters on. The rule is a
    // lambda without captures because a plain function pointer is wanted, which the virtual
    // IstWortzeichen can't be.
    Vorschlagshilfe::Dokumentwoerter(
        text, ort, [](char16_t c) { return Ist(c, Wortzeichen) || c == u'@'; }, ziel, &FesteNamen(), 3);
}

} // namespace Tervan::Global::Sprachen
