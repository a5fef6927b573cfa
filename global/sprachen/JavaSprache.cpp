/*
 * Splits Java source into coloured sections, one line at a time. A line first finishes the comment
 * or text block that the state says is open, and then Lies() takes one piece after another until
 * nothing is left. What the last piece leaves open becomes the state for the next line, so lines
 * have to be read in order.
 */
#include "global/sprachen/JavaSprache.h"

#include "global/sprachen/Namensworte.h"
#include "global/sprachen/Zeilenleser.h"

namespace Tervan::Global::Sprachen {
namespace {

// These values are the state that callers hand from line to line.
enum Offen { Nichts, Kommentar, Textblock };

const Wortliste& Fest() {
    static const auto& liste = *new Wortliste{
        {u"abstract assert break case catch class const continue default do else enum extends final "
         u"finally for goto if implements import instanceof interface native new package private "
         u"protected public return static strictfp super switch synchronized this throw throws "
         u"transient try volatile while var record sealed permits yield true false null",
         CodeArt::Schluesselwort},
        {u"boolean byte char short int long float double void", CodeArt::Typ},
    };
    return liste;
}

// Finds the three quotes that close a text block, from `ab` on. In a\"""b""" the backslash takes
// the first quote with it, the two behind it are too few, and the end is 9.
Reichweite TextblockEnde(std::u16string_view zeile, size_t ab) {
    for (; ab < zeile.size(); ab++) {
        if (zeile.substr(ab).starts_with(u"\"\"\""))
            return {ab + 3, true};
        // At the line's end this steps past the size, which the loop's condition allows for.
        if (zeile[ab] == u'\\')
            ab++;
    }
    return {zeile.size(), false};
}

/// Takes what stands here; answers what it leaves open at the line's end.
int32_t Lies(Zeilenleser& l) {
    // The order of the tests matters: comments come before operators, since both can begin with a
    // slash, and three quotes before a single one. A plain string without its end leaves nothing
    // open, so the next line begins as code.
    char16_t c = l[0];
    if (Ist(c, Zeichen::Buchstabe | Zeichen::Unterstrich | Zeichen::Dollar))
        l.NimmWort(Fest(), Zeichen::Wort | Zeichen::Dollar);
    else if (l.Steht(u"//"))
        l.NimmRest(CodeArt::Kommentar);
    else if (l.Steht(u"/*"))
        return l.Nimm(CodeArt::Kommentar, Lexerhilfe::BisEnde(l.Zeile(), l.Ort() + 2, u"*/")) ? Nichts
                                                                                              : Kommentar;
    else if (l.Steht(u"\"\"\""))
        return l.Nimm(CodeArt::Zeichenkette, TextblockEnde(l.Zeile(), l.Ort() + 3)) ? Nichts : Textblock;
    else if (c == u'"' || c == u'\'')
        l.Nimm(CodeArt::Zeichenkette, Lexerhilfe::StringEnde(l.Zeile(), l.Ort() + 1, c));
    else if (c == u'@' && Ist(l[1], Zeichen::Buchstabe | Zeichen::Unterstrich))
        l.Nimm(CodeArt::Typ, Laufende(l.Zeile(), l.Ort() + 1, Zeichen::Wort | Zeichen::Punkt));
    else if (Ist(c, Zeichen::Ziffer) || (c == u'.' && Ist(l[1], Zeichen::Ziffer)))
        l.Nimm(CodeArt::Zahl, Lexerhilfe::Zahl(l.Zeile(), l.Ort(), u"lLfFdD"));
    else if (Ist(c, Zeichen::Rechenzeichen))
        l.NimmRechenzeichen(true);
    else
        l.Lasse();
    return Nichts;
}

} // namespace

const Ref<JavaSprache>& JavaSprache::Gemeinsame() {
    static const auto& sprache = *new Ref(Neu<JavaSprache>());
    return sprache;
}

const Namensworte& JavaSprache::Namen() const {
    static const auto& worte = *new Namensworte{{}, {u"class", u"interface", u"enum", u"record", u"package"}};
    return worte;
}

int32_t JavaSprache::Zerlege(std::u16string_view zeile, int32_t zustand,
                             std::vector<CodeAbschnitt>& abschnitte) const {
    Zeilenleser l(zeile, abschnitte);
    if (zustand == Kommentar && !l.Nimm(CodeArt::Kommentar, Lexerhilfe::BisEnde(zeile, 0, u"*/")))
        return zustand;
    if (zustand == Textblock && !l.Nimm(CodeArt::Zeichenkette, TextblockEnde(zeile, 0)))
        return zustand;
    // Overwriting is enough: a piece that stays open reaches the line's end, so it is the last
    // one.
    int32_t offen = Nichts;
    while (l.Weiter())
        offen = Lies(l);
    return offen;
}

} // namespace Tervan::Global::Sprachen
