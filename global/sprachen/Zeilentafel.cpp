/*
 * Keeps the offsets at which lines start in one ascending table and answers questions about lines
 * by binary search in it. A full scan fills the table; after that, each change scans just its own
 * window again, swaps the starts in it and shifts those behind. The text isn't stored, so whoever
 * passes one to a query must pass the text that the table last followed. The free functions at the
 * end work without the table: they convert between characters and screen columns and count line
 * breaks.
 */
#include "global/sprachen/Zeilentafel.h"

#include <algorithm>

namespace Tervan::Global::Sprachen {
namespace {

/// Calls for each line break in text[ab, bis), with the index of its character. The pair CR LF counts where
/// its LF stands.
template <typename F>
void FuerJedenUmbruch(std::u16string_view text, size_t ab, size_t bis, F&& rufe) {
    constexpr size_t block = 32; // characters that the processor compares at once
    while (ab < bis) {
        const size_t ende = std::min(ab + block, bis);
        char16_t moeglich = ende - ab < block; // as wide as a character, or they aren't compared at once
        if (!moeglich)
            for (size_t i = 0; i < block; i++)
                moeglich |= text[ab + i] <= u'\r';
        // A block without any character up to CR is skipped whole. The look behind a CR may go
        // past `bis`, so a CR that is the last one scanned still isn't counted when an LF follows
        // it.
        for (; moeglich && ab < ende; ab++)
            if (text[ab] <= u'\r' &&
                (text[ab] == u'\n' || (text[ab] == u'\r' && !text.substr(ab + 1).starts_with(u'\n'))))
                rufe(ab);
        ab = ende;
    }
}

/// Appends the line starts behind the breaks in text[ab, bis), which begins at an offset.
void SucheAnfaenge(std::u16string_view text, int32_t beginn, size_t ab, size_t bis,
                   std::vector<int32_t>& ziel) {
    FuerJedenUmbruch(text, ab, bis,
                     [&](size_t ort) { ziel.push_back(beginn + static_cast<int32_t>(ort + 1)); });
}

} // namespace

void Zeilentafel::Baue(std::u16string_view text) {
    anfaenge_.assign(1, 0);
    SucheAnfaenge(text, 0, 0, text.size(), anfaenge_);
}

CodeAenderung Zeilentafel::Aendere(std::u16string_view text, int32_t von, int32_t altLaenge,
                                   int32_t neuLaenge, int32_t beginn) {
    // Both are read before the table changes; the line delta at the end needs the old count.
    int32_t erste = ZeileVon(von), vorher = Zeilenzahl();
    // One character early: the change can join a CR in front of it with an LF, or part the two.
    int32_t ab = std::max(von - 1, 0);
    neue_.clear();
    SucheAnfaenge(text, beginn, static_cast<size_t>(ab - beginn),
                  static_cast<size_t>(von + neuLaenge - beginn), neue_);
    // The starts in (ab, von + altLaenge] belong to breaks in the old window, just as the new ones
    // belong to the new window. With "a\rb" and an LF inserted at 2, the table {0, 2} loses the 2
    // and gets 3, as CR LF is now one break.
    size_t anfang = HinterOrt(ab), ende = HinterOrt(von + altLaenge);

    // What both have in common is overwritten in place, and only the difference is inserted or
    // erased. Either way `hier` ends on the first start behind the change, from where everything
    // moves by the difference in length.
    size_t gleiche = std::min(neue_.size(), ende - anfang);
    auto hier = std::copy_n(neue_.begin(), gleiche, anfaenge_.begin() + anfang);
    if (neue_.size() > gleiche)
        hier = anfaenge_.insert(hier, neue_.begin() + gleiche, neue_.end()) + (neue_.size() - gleiche);
    else
        hier = anfaenge_.erase(hier, anfaenge_.begin() + ende);
    if (int32_t versatz = neuLaenge - altLaenge)
        for (; hier != anfaenge_.end(); ++hier)
            *hier += versatz;
    return {von, altLaenge, neuLaenge, erste, Zeilenzahl() - vorher};
}

int32_t Zeilentafel::Anfang(int32_t zeile) const {
    return anfaenge_[static_cast<size_t>(std::clamp(zeile, 0, Zeilenzahl() - 1))];
}

int32_t Zeilentafel::ZeileVon(int32_t ort) const {
    return static_cast<int32_t>(HinterOrt(std::max(ort, 0))) - 1;
}

// `ort` must not lie before the start of line `ab`. The steps double until they pass `ort`, so the
// cost depends on the distance and not on the size of the table: for a line five further on, it
// looks 1, 3 and 7 lines ahead and then searches from 3 up to 7.
int32_t Zeilentafel::ZeileVon(int32_t ort, int32_t ab) const {
    auto von = anfaenge_.begin() + ab;
    ptrdiff_t weite = 1;
    for (; weite < anfaenge_.end() - von && von[weite] <= ort; weite *= 2)
        von += weite;
    const auto bis = von + std::min(weite, anfaenge_.end() - von);
    return static_cast<int32_t>(std::upper_bound(von, bis, ort) - anfaenge_.begin()) - 1;
}

std::u16string_view Zeilentafel::Zeile(std::u16string_view text, int32_t zeile) const {
    zeile = std::clamp(zeile, 0, Zeilenzahl() - 1);
    auto anfang = static_cast<size_t>(Anfang(zeile));
    if (zeile + 1 == Zeilenzahl())
        return text.substr(anfang);
    // Up to the next start, so the break is still in it and there is at least one character to cut
    // off.
    text = text.substr(anfang, static_cast<size_t>(Anfang(zeile + 1)) - anfang);
    text.remove_suffix(text.ends_with(u"\r\n") ? 2 : 1);
    return text;
}

Textstelle Zeilentafel::Position(std::u16string_view text, int32_t ort) const {
    ort = std::clamp(ort, 0, static_cast<int32_t>(text.size()));
    int32_t zeile = ZeileVon(ort), laenge = static_cast<int32_t>(Zeile(text, zeile).size());
    // Between CR and LF the offset is beyond the visible line: in "ab\r\n" offset 3 gives column
    // 2.
    return {zeile, std::min(ort - Anfang(zeile), laenge)};
}

int32_t Zeilentafel::Index(std::u16string_view text, Textstelle stelle) const {
    // A negative line, on the other hand, counts as the first, since Zeile and Anfang both clamp
    // it.
    if (stelle.Zeile >= Zeilenzahl())
        return static_cast<int32_t>(text.size());
    int32_t laenge = static_cast<int32_t>(Zeile(text, stelle.Zeile).size());
    return Anfang(stelle.Zeile) + std::clamp(stelle.Spalte, 0, laenge);
}

size_t Zeilentafel::HinterOrt(int32_t ort) const {
    // The number of starts at or before `ort`, which is also the index of the first one behind it.
    return static_cast<size_t>(std::ranges::upper_bound(anfaenge_, ort) - anfaenge_.begin());
}

// Columns and breaks --------------------------------------------------------

namespace {

int32_t Hinter(char16_t zeichen, int32_t sicht, int32_t tabweite) {
    // A tab moves by at least one column: with a width of 4 it leads from 5 to 8 and from 8 to 12.
    return zeichen == u'\t' ? (sicht / tabweite + 1) * tabweite : sicht + 1;
}

} // namespace

int32_t SichtSpalte(std::u16string_view zeile, int32_t spalte, int32_t tabweite) {
    int32_t sicht = 0;
    // A column behind the end counts as the end. The width is raised to at least 1 because Hinter
    // divides by it.
    for (char16_t c : zeile.substr(0, static_cast<size_t>(std::max(spalte, 0))))
        sicht = Hinter(c, sicht, std::max(tabweite, 1));
    return sicht;
}

int32_t ZeichenBeiSichtSpalte(std::u16string_view zeile, int32_t sichtSpalte, int32_t tabweite) {
    int32_t sicht = 0, ort = 0;
    for (char16_t c : zeile) {
        int32_t danach = Hinter(c, sicht, std::max(tabweite, 1));
        // From the middle on, the right edge wins: with a leading tab of width 4, column 1 gives
        // character 0 and column 2 gives character 1. A negative column gives 0, one behind the
        // line its length.
        if (sichtSpalte < danach)
            return 2 * int64_t{sichtSpalte - sicht} >= danach - sicht ? ort + 1 : ort;
        sicht = danach;
        ort++;
    }
    return ort;
}

std::u16string_view HaeufigstesZeilenende(std::u16string_view text) {
    size_t lf = 0, paare = 0, cr = 0;
    FuerJedenUmbruch(text, 0, text.size(), [&](size_t ort) {
        // A pair is reported at its LF, so an LF with a CR in front is a pair, and a reported CR
        // stands alone.
        ++(text[ort] == u'\r' ? cr : ort > 0 && text[ort - 1] == u'\r' ? paare : lf);
    });
    if (paare > 0 && paare >= lf && paare >= cr)
        return u"\r\n";
    return cr > lf ? u"\r" : u"\n";
}

} // namespace Tervan::Global::Sprachen
