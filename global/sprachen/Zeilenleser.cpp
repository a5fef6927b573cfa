/*
 * Finds where the parts of one line end. The helpers take a start index and give back the index
 * behind what they found, without touching any state; only the reader's own method moves its
 * position and appends a section. The character sets for everything outside the ASCII table are
 * worked out here as well.
 */
#include "global/sprachen/Zeilenleser.h"

#include "basis/text/Unicode.h"

namespace Tervan::Global::Sprachen {

// Reached from Ist for characters from 128 on. Digits of other scripts count as Ziffer but not as
// Hexziffer.
uint16_t Zeichentafel::Andere(char16_t c) {
    if (IstBuchstabe(c))
        return Zeichen::Buchstabe;
    if (IstZiffer(c))
        return Zeichen::Ziffer;
    return IstWhiteSpace(c) ? Zeichen::Leerraum : 0;
}

// Lexerhilfe ----------------------------------------------------------------

Reichweite Lexerhilfe::BisEnde(std::u16string_view zeile, size_t ab, std::u16string_view schluss,
                               GrossKlein schreibung) {
    size_t ort =
        schreibung == GrossKlein::Zaehlt ? zeile.find(schluss, ab) : Finde(zeile, schluss, schreibung, ab);
    if (ort == zeile.npos)
        return {zeile.size(), false};
    return {ort + schluss.size(), true};
}

// `ab` has to lie behind the opening mark, or that mark is taken for the closing one.
Reichweite Lexerhilfe::StringEnde(std::u16string_view zeile, size_t ab, char16_t zeichen) {
    for (; ab < zeile.size(); ab++) {
        if (zeile[ab] == zeichen)
            return {ab + 1, true};
        // Together with the loop's own step this passes the backslash and the character behind it.
        // A backslash at the very end carries `ab` beyond the line, which is why the size is
        // returned below and not `ab`.
        if (zeile[ab] == u'\\')
            ab++;
    }
    return {zeile.size(), false};
}

bool Lexerhilfe::EndetMitFlucht(std::u16string_view zeile, size_t ab, char16_t flucht) {
    size_t anfang = zeile.size();
    while (anfang > ab && zeile[anfang - 1] == flucht)
        anfang--;
    // Backslashes pair up from the left: of three the last is left over, of two none is.
    return (zeile.size() - anfang) % 2 == 1;
}

size_t Lexerhilfe::Zahl(std::u16string_view zeile, size_t ab, std::u16string_view endungen) {
    auto hier = [&](size_t ort) { return ort < zeile.size() ? zeile[ort] : u'\0'; };
    constexpr int stellen = Zeichen::Ziffer | Zeichen::Unterstrich;
    if (hier(ab) == u'0' && hier(ab + 1) != 0 &&
        std::u16string_view(u"xXbBoO").find(hier(ab + 1)) != zeile.npos) {
        // All three prefixes take hex digits, so 0b12F is one number.
        ab = Laufende(zeile, ab + 2, Zeichen::Hexziffer | Zeichen::Unterstrich);
    } else {
        ab = Laufende(zeile, ab, stellen);
        // The dot belongs to the number only with a digit behind it; in `1..5` the number ends
        // after the 1.
        if (hier(ab) == u'.' && Ist(hier(ab + 1), Zeichen::Ziffer))
            ab = Laufende(zeile, ab + 1, stellen);
        char16_t danach = hier(ab + 1);
        if ((hier(ab) | 0x20) == u'e' && (danach == u'+' || danach == u'-' || Ist(danach, Zeichen::Ziffer)))
            ab = Laufende(zeile, ab + 2, Zeichen::Ziffer);
    }
    while (ab < zeile.size() && endungen.find(zeile[ab]) != endungen.npos)
        ab++;
    return ab;
}

// Zeilenleser ---------------------------------------------------------------

void Zeilenleser::NimmRechenzeichen(bool jeder) {
    // The first character is taken unseen, so the reader must not be at the end and must already
    // stand on a sign.
    size_t ende = ort_ + 1;
    for (; ende < zeile_.size() && Ist(zeile_[ende], Zeichen::Rechenzeichen); ende++) {
        char16_t danach = ende + 1 < zeile_.size() ? zeile_[ende + 1] : u'\0';
        if (zeile_[ende] == u'/' && (jeder || danach == u'/' || danach == u'*'))
            break;
    }
    Nimm(CodeArt::Operator, ende);
}

} // namespace Tervan::Global::Sprachen
