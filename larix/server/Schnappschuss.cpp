/*
 * Converts between offsets in the text and the two kinds of line places. Each kind has its own
 * table of line beginnings, made by Suche at first use: the protocol's lines end at CR, LF or
 * both, those of the markup reader also at three more characters. Protocol places count from 0,
 * markup places from 1.
 */
#include "larix/server/Schnappschuss.h"

#include "basis/text/Text.h"

namespace Tervan::UI::Larix::Sprachserver {

namespace {

constexpr std::u16string_view Umbrueche = u"\r\n", AlleUmbrueche = u"\r\n\u0085\u2028\u2029";

size_t ZeileVon(const std::vector<size_t>& anfaenge, size_t offset) {
    return static_cast<size_t>(std::upper_bound(anfaenge.begin(), anfaenge.end(), offset) -
                               anfaenge.begin()) -
           1;
}

} // namespace

Schnappschuss::Anfaenge Schnappschuss::Suche(bool mitTrennern) const {
    // Even an empty text has one line, so an empty table can mean "not yet made".
    Anfaenge anfaenge{0};
    for (size_t i = 0; i < Text.size(); i++) {
        const char16_t c = Text[i];
        // CR and LF together are one break: "a\r\nb" gives 0 and 3.
        if (c == u'\r' && i + 1 < Text.size() && Text[i + 1] == u'\n')
            i++;
        else if (c != u'\n' && c != u'\r' &&
                 !(mitTrennern && (c == u'\u0085' || c == u'\u2028' || c == u'\u2029')))
            continue;
        anfaenge.push_back(i + 1);
    }
    return anfaenge;
}

/// Where the line ends, before its break.
size_t Schnappschuss::Ende(const Anfaenge& anfaenge, size_t zeile, std::u16string_view umbrueche) const {
    if (zeile + 1 == anfaenge.size())
        return Text.size();
    size_t ende = anfaenge[zeile + 1];
    while (ende > anfaenge[zeile] && umbrueche.find(Text[ende - 1]) != umbrueche.npos)
        ende--;
    return ende;
}

Lsp::Position Schnappschuss::Position(size_t offset) const {
    offset = std::min(offset, Text.size());
    const size_t zeile = ZeileVon(Zeilen(), offset);
    return {static_cast<int32_t>(zeile), static_cast<int32_t>(offset - Zeilen()[zeile])};
}

size_t Schnappschuss::Offset(Lsp::Position position) const {
    if (position.Line < 0)
        return 0;
    const auto zeile = static_cast<size_t>(position.Line);
    if (zeile >= Zeilen().size())
        return Text.size();
    const size_t anfang = Zeilen()[zeile], laenge = Ende(Zeilen(), zeile, Umbrueche) - anfang;
    const size_t offset = anfang + std::min(static_cast<size_t>(std::max(position.Character, 0)), laenge);
    // An offset between the halves of a surrogate pair moves before the pair.
    return offset > anfang && IstImPaar(Text, offset) ? offset - 1 : offset;
}

size_t Schnappschuss::Offset(Larix::Ort ort) const {
    if (ort.Zeile < 1)
        return 0;
    const auto zeile = static_cast<size_t>(ort.Zeile) - 1;
    if (zeile >= OrtZeilen().size())
        return Text.size();
    // Column 5 of a line that begins at 10 gives 10 + 5 - 1 = 14, but no more than the line's end.
    return std::min(Ende(OrtZeilen(), zeile, AlleUmbrueche),
                    OrtZeilen()[zeile] + static_cast<size_t>(std::max(ort.Spalte, 1)) - 1);
}

Larix::Ort Schnappschuss::Ort(size_t offset) const {
    offset = std::min(offset, Text.size());
    const size_t zeile = ZeileVon(OrtZeilen(), offset);
    return {static_cast<int32_t>(zeile) + 1, static_cast<int32_t>(offset - OrtZeilen()[zeile]) + 1};
}

Lsp::Range Schnappschuss::Bereich(Larix::Ort ort, int32_t laenge) const {
    const size_t von = Offset(ort);
    return Bereich(von, von + static_cast<size_t>(std::max(laenge, 0)));
}

} // namespace Tervan::UI::Larix::Sprachserver
