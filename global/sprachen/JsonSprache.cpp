/*
 * Splits JSON into coloured sections line by line and suggests words for it. A block comment is
 * the only thing that can stay open at a line's end, and Zerlege() finishes it before Lies() takes
 * the rest piece by piece. The short list of fixed words serves both the colours and the
 * suggestions.
 */
#include "global/sprachen/JsonSprache.h"

#include "global/sprachen/Zeilenleser.h"

namespace Tervan::Global::Sprachen {
namespace {

enum Offen { Nichts, Kommentar };

const Wortliste& Fest() {
    static const auto& liste = *new Wortliste{{u"true false null", CodeArt::Schluesselwort}};
    return liste;
}

// Finds the end of a number: sign, digits, fraction, exponent. For "-12.5e+3" the end moves from 3
// behind the digits to 5 behind the fraction and 8 behind the exponent.
size_t Zahl(std::u16string_view zeile, size_t ab) {
    // Answers 0 behind the line's end, so that no test below reads too far.
    auto hier = [&] { return ab < zeile.size() ? zeile[ab] : u'\0'; };
    ab = Laufende(zeile, ab + (hier() == u'-'), Zeichen::Ziffer);
    if (hier() == u'.')
        ab = Laufende(zeile, ab + 1, Zeichen::Ziffer);
    // Setting this bit makes "E" an "e".
    if ((hier() | 0x20) == u'e') {
        ab++;
        ab = Laufende(zeile, ab + (hier() == u'+' || hier() == u'-'), Zeichen::Ziffer);
    }
    return ab;
}

/// Takes what stands here; answers what it leaves open at the line's end.
int32_t Lies(Zeilenleser& l) {
    char16_t c = l[0];
    if (c == u'"') {
        size_t ende = Lexerhilfe::StringEnde(l.Zeile(), l.Ort() + 1, c).Ende;
        // A string before a colon is a key and gets the colour of a type. Only this line is looked
        // at, so a colon on the next one doesn't count.
        l.Nimm(Lexerhilfe::Folgt(l.Zeile(), ende, u':') ? CodeArt::Typ : CodeArt::Zeichenkette, ende);
    } else if (Ist(c, Zeichen::Ziffer) || (c == u'-' && Ist(l[1], Zeichen::Ziffer))) {
        l.Nimm(CodeArt::Zahl, Zahl(l.Zeile(), l.Ort()));
    } else if (Ist(c, Zeichen::Buchstabe)) {
        // The whole run of letters is compared, so "nullable" isn't taken for "null".
        size_t ende = Laufende(l.Zeile(), l.Ort(), Zeichen::Buchstabe);
        bool fest = Fest().Enthaelt(l.Zeile().substr(l.Ort(), ende - l.Ort()));
        l.Nimm(fest ? CodeArt::Schluesselwort : CodeArt::Bezeichner, ende);
    } else if (l.Steht(u"//")) {
        l.NimmRest(CodeArt::Kommentar);
    } else if (l.Steht(u"/*")) {
        return l.Nimm(CodeArt::Kommentar, Lexerhilfe::BisEnde(l.Zeile(), l.Ort() + 2, u"*/")) ? Nichts
                                                                                              : Kommentar;
    } else {
        l.NimmZeichen(CodeArt::Operator);
    }
    return Nichts;
}

} // namespace

const Ref<JsonSprache>& JsonSprache::Gemeinsame() {
    static const auto& sprache = *new Ref(Neu<JsonSprache>());
    return sprache;
}

int32_t JsonSprache::Zerlege(std::u16string_view zeile, int32_t zustand,
                             std::vector<CodeAbschnitt>& abschnitte) const {
    Zeilenleser l(zeile, abschnitte);
    if (zustand == Kommentar && !l.Nimm(CodeArt::Kommentar, Lexerhilfe::BisEnde(zeile, 0, u"*/")))
        return zustand;
    int32_t offen = Nichts;
    while (l.Weiter())
        offen = Lies(l);
    return offen;
}

void JsonSprache::Vorschlaege(std::u16string_view text, size_t ort, std::vector<CodeVorschlag>& ziel) const {
    Vorschlagshilfe::AusListe(Fest(), ziel);
    Vorschlagshilfe::Dokumentwoerter(
        text, ort, [](char16_t c) { return Ist(c, Zeichen::Wort); }, ziel, &Fest(), 3);
}

} // namespace Tervan::Global::Sprachen
