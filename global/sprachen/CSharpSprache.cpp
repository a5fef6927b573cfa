/*
 * Splits C# source into coloured sections, one line at a time, and suggests words while typing.
 * Zerlege gets the state that the line before left behind, lets Schliesst finish an open comment
 * or string, and then has Lies take one piece after another. What it returns is the state for the
 * next line, so lines must be read in order. Colouring and suggestions share one list of fixed
 * words.
 */
#include "global/sprachen/CSharpSprache.h"

#include "global/sprachen/Namensworte.h"
#include "global/sprachen/Zeilenleser.h"

namespace Tervan::Global::Sprachen {
namespace {

// These fit into the low byte of the state. Nichts is 0, so a text starts with state 0.
enum Offen { Nichts, Kommentar, Woertlich, Roh };

// Each part but the last ends in a space; without it, the words on both sides of the break would
// run together, such as "do" and "else".
constexpr std::u16string_view Schluesselwoerter =
    u"abstract as async await base break case catch checked class const continue default delegate do "
    u"else enum event explicit extern false finally fixed for foreach goto if implicit in init "
    u"interface internal is lock namespace new null operator out override params private protected "
    u"public readonly record ref required return sealed sizeof stackalloc static struct switch this "
    u"throw true try typeof unchecked unsafe using virtual volatile while yield when nameof where "
    u"global partial get set value add remove and or not with scoped file";
constexpr std::u16string_view Typen =
    u"bool byte char decimal double dynamic float int long nint nuint object sbyte short string uint "
    u"ulong ushort var void";

const Wortliste& Fest() {
    // Built at first use and not destroyed, so references to it stay valid until the program ends.
    static const auto& liste =
        *new Wortliste{{Schluesselwoerter, CodeArt::Schluesselwort}, {Typen, CodeArt::Typ}};
    return liste;
}

/// To the first quote that isn't doubled.
Reichweite WoertlichEnde(std::u16string_view zeile, size_t ab) {
    for (; ab < zeile.size(); ab++) {
        if (zeile[ab] != u'"')
            continue;
        if (ab + 1 == zeile.size() || zeile[ab + 1] != u'"')
            return {ab + 1, true};
        // Steps over the second quote of a pair. In a""b" the pair at 1 and 2 is content, and the
        // quote at 4 closes, so the end is 5.
        ab++;
    }
    return {zeile.size(), false};
}

size_t Anfuehrungen(std::u16string_view zeile, size_t ab) {
    return std::min(zeile.find_first_not_of(u'"', ab), zeile.size()) - ab;
}

/// To behind the first run of at least `anzahl` quotes.
Reichweite RohEnde(std::u16string_view zeile, size_t ab, size_t anzahl) {
    // A shorter run is content, a longer one is taken whole. With three quotes wanted, a""b"""
    // passes over the two at 1 and ends at 7.
    while ((ab = zeile.find(u'"', ab)) != zeile.npos) {
        size_t lauf = Anfuehrungen(zeile, ab);
        ab += lauf;
        if (lauf >= anzahl)
            return {ab, true};
    }
    return {zeile.size(), false};
}

size_t Zahl(std::u16string_view zeile, size_t ab) {
    auto hier = [&](size_t ort) { return ort < zeile.size() ? zeile[ort] : u'\0'; };
    constexpr int stellen = Zeichen::Ziffer | Zeichen::Unterstrich;
    // Setting this bit turns X and B into small letters, so 0X and 0B count as well.
    char16_t art = hier(ab + 1) | 0x20;
    if (hier(ab) == u'0' && (art == u'x' || art == u'b')) {
        ab = Laufende(zeile, ab + 2, Zeichen::Hexziffer | Zeichen::Unterstrich);
    } else {
        ab = Laufende(zeile, ab, stellen);
        // The point only belongs to the number if a digit follows. In 1.ToString() or 1..5 the
        // number ends after the 1.
        if (hier(ab) == u'.' && Ist(hier(ab + 1), Zeichen::Ziffer))
            ab = Laufende(zeile, ab + 1, stellen);
        if ((hier(ab) | 0x20) == u'e') {
            ab++;
            ab = Laufende(zeile, hier(ab) == u'+' || hier(ab) == u'-' ? ab + 1 : ab, Zeichen::Ziffer);
        }
    }
    return std::min(zeile.find_first_not_of(u"uUlLfFdDmM", ab), zeile.size());
}

/// How many characters open a string here that doubles its quotes: @" $@" @$".
size_t WoertlichAnfang(const Zeilenleser& l) {
    if (l.Steht(u"@\""))
        return 2;
    return l.Steht(u"$@\"") || l.Steht(u"@$\"") ? 3 : 0;
}

/// Takes what begins with a quote, @ or $; answers what it leaves open.
int32_t LiesZeichenkette(Zeilenleser& l) {
    size_t dollar = 0;
    while (l[dollar] == u'$')
        dollar++;
    size_t anfang = l.Ort() + dollar;
    // This has to come before the plain string, which would see an empty string in the first two
    // quotes and a new one in the third.
    if (l[dollar] == u'"' && l[dollar + 1] == u'"' && l[dollar + 2] == u'"') {
        size_t anzahl = Anfuehrungen(l.Zeile(), anfang);
        if (l.Nimm(CodeArt::Zeichenkette, RohEnde(l.Zeile(), anfang + anzahl, anzahl)))
            return Nichts;
        // Three quotes give 3 << 8 | 3, which is 771. The limit keeps the shifted count within 32
        // bits; Schliesst gets it back with >> 8.
        return static_cast<int32_t>(std::min<size_t>(anzahl, 65'535)) << 8 | Roh;
    }
    if (size_t zeichen = WoertlichAnfang(l))
        return l.Nimm(CodeArt::Zeichenkette, WoertlichEnde(l.Zeile(), l.Ort() + zeichen)) ? Nichts
                                                                                          : Woertlich;
    // A plain string never reaches into the next line, even if its closing quote is missing.
    if (dollar <= 1 && l[dollar] == u'"')
        l.Nimm(CodeArt::Zeichenkette, Lexerhilfe::StringEnde(l.Zeile(), anfang + 1, u'"'));
    else
        l.Lasse(std::max<size_t>(dollar, 2) - 1); // the last "$" may belong to what follows
    return Nichts;
}

/// Takes what stands here; answers what it leaves open at the line's end.
int32_t Lies(Zeilenleser& l) {
    char16_t c = l[0];
    if (Ist(c, Zeichen::Buchstabe | Zeichen::Unterstrich))
        l.NimmWort(Fest(), Zeichen::Wort);
    else if (c == u'"' || c == u'@' || c == u'$')
        return LiesZeichenkette(l);
    else if (l.Steht(u"//") || (c == u'#' && IstLeer(l.Zeile().substr(0, l.Ort()))))
        l.NimmRest(c == u'#' ? CodeArt::Schluesselwort : CodeArt::Kommentar);
    else if (l.Steht(u"/*"))
        return l.Nimm(CodeArt::Kommentar, Lexerhilfe::BisEnde(l.Zeile(), l.Ort() + 2, u"*/")) ? Nichts
                                                                                              : Kommentar;
    else if (c == u'\'')
        l.Nimm(CodeArt::Zeichenkette, Lexerhilfe::StringEnde(l.Zeile(), l.Ort() + 1, c));
    else if (Ist(c, Zeichen::Ziffer) || (c == u'.' && Ist(l[1], Zeichen::Ziffer)))
        l.Nimm(CodeArt::Zahl, Zahl(l.Zeile(), l.Ort()));
    else if (Ist(c, Zeichen::Rechenzeichen))
        l.NimmRechenzeichen(false);
    else
        l.Lasse();
    return Nichts;
}

// True when nothing is open any more, and the rest of the line can be read as code. From state
// 771, the low byte 3 means a raw string, and 771 >> 8 gives the three quotes that close it.
bool Schliesst(Zeilenleser& l, int32_t zustand) {
    switch (zustand & 0xFF) {
    case Kommentar:
        return l.Nimm(CodeArt::Kommentar, Lexerhilfe::BisEnde(l.Zeile(), 0, u"*/"));
    case Woertlich:
        return l.Nimm(CodeArt::Zeichenkette, WoertlichEnde(l.Zeile(), 0));
    case Roh:
        return l.Nimm(CodeArt::Zeichenkette, RohEnde(l.Zeile(), 0, static_cast<size_t>(zustand >> 8)));
    default:
        return true;
    }
}

} // namespace

const Ref<CSharpSprache>& CSharpSprache::Gemeinsame() {
    static const auto& sprache = *new Ref(Neu<CSharpSprache>());
    return sprache;
}

int32_t CSharpSprache::Zerlege(std::u16string_view zeile, int32_t zustand,
                               std::vector<CodeAbschnitt>& abschnitte) const {
    Zeilenleser l(zeile, abschnitte);
    // The whole line lies inside the comment or string, so the state goes on unchanged, with its
    // number of quotes.
    if (!Schliesst(l, zustand))
        return zustand;
    int32_t offen = Nichts;
    // Only the last answer counts, because a piece that stays open reaches to the end of the line
    // and nothing comes after it.
    while (l.Weiter())
        offen = Lies(l);
    return offen;
}

const Namensworte& CSharpSprache::Namen() const {
    static const auto& worte = *new Namensworte{
        {u"# define"}, {u"class", u"struct", u"interface", u"enum", u"record", u"namespace", u"# region"}};
    return worte;
}

void CSharpSprache::Vorschlaege(std::u16string_view text, size_t ort,
                                std::vector<CodeVorschlag>& ziel) const {
    // The fixed words are sorted once and copied on each call, behind what the target already
    // holds.
    static const auto& feste = *new auto(Vorschlagshilfe::Sortiert(Fest()));
    ziel.insert(ziel.end(), feste.begin(), feste.end());
    Vorschlagshilfe::Dokumentwoerter(
        text, ort, [](char16_t c) { return Ist(c, Zeichen::Wort); }, ziel, &Fest(), 3);
}

} // namespace Tervan::Global::Sprachen
