/*
 * Colours YAML with each line read on its own: the incoming state is ignored and 0 is returned.
 * Zerlege takes the indentation and the dashes of lists, then a key with its colon, and hands what
 * is left to LiesWert piece by piece. The helpers in front just answer where something ends or
 * what a word is.
 */
#include "global/sprachen/YamlSprache.h"

#include "global/sprachen/Zeilenleser.h"

namespace Tervan::Global::Sprachen {
namespace {

// These spellings are suggested and match case exactly, whereas IstWahrheit, used for colouring,
// ignores case and knows "~" as well.
const Wortliste& Fest() {
    static const auto& liste = *new Wortliste{{u"true false null yes no on off", CodeArt::Schluesselwort}};
    return liste;
}

bool IstWahrheit(std::u16string_view wort) {
    static const auto& liste =
        *new Wortliste({{u"true false yes no on off null ~", CodeArt::Schluesselwort}}, GrossKlein::Egal);
    return liste.Enthaelt(wort);
}

bool IstZahl(std::u16string_view wort) {
    if (wort.starts_with(u'+') || wort.starts_with(u'-'))
        wort.remove_prefix(1);
    // Accepts "-1.5e+3": the sign is dropped, one point is allowed, and an e has to follow a digit
    // and may not come last. "1.2.3" fails at its second point, and a lone "." at the end for want
    // of a digit.
    bool ziffer = false, punkt = false;
    for (size_t i = 0; i < wort.size(); i++) {
        if (Ist(wort[i], Zeichen::Ziffer))
            ziffer = true;
        else if (wort[i] == u'.' && !punkt)
            punkt = true;
        else if ((wort[i] | 0x20) != u'e' || !ziffer || i + 1 == wort.size())
            return false;
        else if (wort[i + 1] == u'+' || wort[i + 1] == u'-')
            i++;
    }
    return ziffer;
}

/// Only a space or the line's end behind it makes a colon, a dash or a tilde a sign.
bool IstZeichen(std::u16string_view zeile, size_t ort) {
    return ort + 1 >= zeile.size() || zeile[ort + 1] == u' ';
}

/// Single quotes know no backslash.
size_t ZitatEnde(std::u16string_view zeile, size_t ab) {
    return zeile[ab] == u'"' ? Lexerhilfe::StringEnde(zeile, ab + 1, u'"').Ende
                             : Lexerhilfe::BisEnde(zeile, ab + 1, u"'").Ende;
}

/// The colon of a key that begins at `ab`, or npos.
size_t SchluesselEnde(std::u16string_view zeile, size_t ab) {
    // Colons inside a quoted key don't count; the one wanted stands right behind the closing
    // quote. Otherwise the first colon before a comment wins: "time: 10:30" gives 4, while "10:30"
    // alone has no key.
    if (ab < zeile.size() && (zeile[ab] == u'"' || zeile[ab] == u'\'')) {
        size_t ende = ZitatEnde(zeile, ab);
        return ende < zeile.size() && zeile[ende] == u':' && IstZeichen(zeile, ende) ? ende : zeile.npos;
    }
    for (size_t i = ab; i < zeile.size(); i++) {
        if (zeile[i] == u':' && IstZeichen(zeile, i))
            return i;
        if (zeile[i] == u'#' && (i == ab || zeile[i - 1] == u' '))
            return zeile.npos;
    }
    return zeile.npos;
}

/// Within brackets, their end ends a word, too.
void LiesWort(Zeilenleser& l, int tiefe) {
    auto zeile = l.Zeile();
    // Searching from the second character on gives every word at least one, so the loop in Zerlege
    // always moves forward. In "[1, 2]" the depth is 1, and "2" ends before the bracket.
    size_t ende = std::min(zeile.find_first_of(tiefe > 0 ? u" ,#]}" : u" ,#", l.Ort() + 1), zeile.size());
    auto wort = zeile.substr(l.Ort(), ende - l.Ort());
    if (IstZahl(wort))
        l.Nimm(CodeArt::Zahl, ende);
    else if (IstWahrheit(wort))
        l.Nimm(CodeArt::Schluesselwort, ende);
    else
        l.Lasse(wort.size());
}

void LiesWert(Zeilenleser& l, int& tiefe) {
    auto zeile = l.Zeile();
    size_t ort = l.Ort();
    char16_t c = l[0];
    if (c == u' ')
        l.Lasse();
    else if (c == u'#' && (ort == 0 || zeile[ort - 1] == u' '))
        l.NimmRest(CodeArt::Kommentar);
    else if (c == u'"' || c == u'\'')
        l.Nimm(CodeArt::Zeichenkette, ZitatEnde(zeile, ort));
    else if ((c == u'!' || c == u'&' || c == u'*') && ort + 1 < zeile.size() &&
             !Ist(l[1], Zeichen::Leerraum)) {
        while (ort < zeile.size() && !Ist(zeile[ort], Zeichen::Leerraum))
            ort++;
        l.Nimm(CodeArt::Variable, ort);
    } else if (std::u16string_view(u",>[]{|}").find(c) != zeile.npos) {
        // An opening bracket adds 1, a closing one takes 1 away, and the other signs add 0. A
        // surplus closing bracket makes the depth negative, which LiesWort treats like 0.
        tiefe += (c == u'[' || c == u'{') - (c == u']' || c == u'}');
        l.NimmZeichen(CodeArt::Operator);
    } else if (c == u'~' && IstZeichen(zeile, ort))
        l.NimmZeichen(CodeArt::Schluesselwort);
    else
        LiesWort(l, tiefe);
}

} // namespace

const Ref<YamlSprache>& YamlSprache::Gemeinsame() {
    static const auto& sprache = *new Ref(Neu<YamlSprache>());
    return sprache;
}

int32_t YamlSprache::Zerlege(std::u16string_view zeile, int32_t,
                             std::vector<CodeAbschnitt>& abschnitte) const {
    Zeilenleser l(zeile, abschnitte);
    auto leer = [&] {
        while (l[0] == u' ')
            l.Lasse();
    };
    // These marks count just when they fill the whole line.
    if (zeile == u"---" || zeile == u"...") {
        l.NimmRest(CodeArt::Operator);
        return 0;
    }
    leer();
    // Dashes are taken before the key is looked for, or they would get its colour. "- - a: 1" goes
    // round twice and then finds the key a.
    while (l[0] == u'-' && IstZeichen(zeile, l.Ort())) {
        l.NimmZeichen(CodeArt::Operator);
        leer();
    }
    size_t doppelpunkt = SchluesselEnde(zeile, l.Ort());
    if (doppelpunkt != zeile.npos) {
        l.Nimm(l[0] == u'"' || l[0] == u'\'' ? CodeArt::Zeichenkette : CodeArt::Typ, doppelpunkt);
        l.NimmZeichen(CodeArt::Operator);
    }
    int tiefe = 0; // of brackets on this line
    while (!l.AmEnde())
        LiesWert(l, tiefe);
    return 0;
}

void YamlSprache::Vorschlaege(std::u16string_view text, size_t ort, std::vector<CodeVorschlag>& ziel) const {
    Vorschlagshilfe::AusListe(Fest(), ziel);
    Vorschlagshilfe::Dokumentwoerter(
        text, ort, [](char16_t c) { return Ist(c, Zeichen::Wort | Zeichen::Strich); }, ziel, &Fest(), 3);
}

} // namespace Tervan::Global::Sprachen
