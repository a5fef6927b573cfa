/*
 * Answers questions about text that is already set: where carets stand, what a point hits, what a
 * selection covers, and what to draw. Lines are found by index or by height, and each character's
 * edges count from the start of its line, so a line can be moved by changing its X alone.
 * Realigning therefore copies the content and leaves the old layout as it was. Most lookups need
 * at least one line, even for empty text.
 */
#include "ui/media/schrift/TextLayout.h"

#include "basis/text/Text.h"
#include "ui/media/schrift/Schrift.h"

namespace Tervan::UI::Media {

// Positions ---------------------------------------------------------------------------

int TextLayout::GraphemAnfang(int index) const {
    // The bounds are checked before the access, so an index at the end or outside the text comes
    // back unchanged. With "e" at 1 and two marks behind it, 3 becomes 1.
    while (index > 0 && index < Laenge() && !inhalt_.Zeichen[size_t(index)].GraphemAnfang)
        index--;
    return index;
}

int TextLayout::ZeileVon(int index) const {
    auto danach = std::upper_bound(inhalt_.Zeilen.begin(), inhalt_.Zeilen.end(), index,
                                   [](int ort, const TextZeile& zeile) { return ort < zeile.Start; });
    return std::max(static_cast<int>(danach - inhalt_.Zeilen.begin()) - 1, 0);
}

double TextLayout::CaretX(const TextZeile& zeile, int index) const {
    if (zeile.Laenge == 0)
        return zeile.X;
    // In front of a character is its right edge if it runs from right to left. Only the end of the
    // line has no character of its own and uses the far edge of the last one.
    if (index < zeile.Start + zeile.Laenge)
        return zeile.X + inhalt_.Zeichen[size_t(index)].Vorn();
    return zeile.X + inhalt_.Zeichen[size_t(index) - 1].Hinten();
}

Rect TextLayout::Caret(int index) const {
    index = GraphemAnfang(std::clamp(index, 0, Laenge()));
    const TextZeile& zeile = inhalt_.Zeilen[size_t(ZeileVon(index))];
    return {CaretX(zeile, index), zeile.Oberkante, 0, zeile.Hoehe};
}

/// What follows a wrapped line belongs to the next one.
int TextLayout::LetzterCaret(const TextZeile& zeile) const {
    int ende = zeile.Start + zeile.Laenge;
    // Compares addresses, so the line must be the one in inhalt_, not a copy. A wrapped "aaa "
    // from 0 gives 3, since 4 is already the next line's start; "bbb\n" from 4 gives 7, in front
    // of its break.
    bool umgebrochen = zeile.Umbruch == 0 && &zeile != &inhalt_.Zeilen.back();
    return umgebrochen ? GraphemAnfang(ende - 1) : ende - zeile.Umbruch;
}

/// The first or the last one for what lies above or below the text.
const TextZeile& TextLayout::ZeileAuf(double y) const {
    y = std::isnan(y) ? 0 : y;
    // The search leaves out the last line, so whatever it returns can be dereferenced, and a point
    // below the text gets that last line.
    return *std::find_if(inhalt_.Zeilen.begin(), inhalt_.Zeilen.end() - 1,
                         [y](const TextZeile& z) { return z.Oberkante + z.Hoehe > y; });
}

int TextLayout::IndexBei(Point ort) const {
    constexpr double weit = 1e12;
    // An infinite X would be infinitely far from every caret, no distance would be less than the
    // first, and the start of the line would win even for a point at the far right.
    double x = std::isnan(ort.X) ? 0 : std::clamp(ort.X, -weit, weit);
    const TextZeile& zeile = ZeileAuf(ort.Y);

    int bester = zeile.Start;
    double abstand = std::numeric_limits<double>::infinity();
    // Looks at every caret, because in text of mixed direction their places don't rise with the
    // index. Of several at the same distance the first in the text wins.
    for (int i = zeile.Start, letzter = LetzterCaret(zeile); i <= letzter; i++) {
        if (i < Laenge() && !inhalt_.Zeichen[size_t(i)].GraphemAnfang)
            continue;
        if (double d = std::abs(CaretX(zeile, i) - x); d < abstand) {
            abstand = d;
            bester = i;
        }
    }
    return bester;
}

int TextLayout::ZeichenBei(Point ort) const {
    const TextZeile& zeile = ZeileAuf(ort.Y);
    const double x = ort.X - zeile.X;
    // The right edge is excluded, so a point on the border of two characters hits just one.
    // Comparisons with NaN fail, which leaves it to IndexBei.
    for (int i = zeile.Start; i < zeile.Start + zeile.Laenge; i++)
        if (const Zeichenlage& lage = inhalt_.Zeichen[size_t(i)]; lage.Links <= x && x < lage.Rechts)
            return GraphemAnfang(i);
    return IndexBei(ort);
}

void TextLayout::Auswahl(int von, int bis, std::vector<Rect>& ziel) const {
    constexpr double unsichtbar = 1e-6;
    for (int* ende : {&von, &bis}) {
        *ende = std::clamp(*ende, 0, Laenge());
        *ende -= IstImPaar(inhalt_.Text, size_t(*ende));
    }
    if (von > bis)
        std::swap(von, bis);
    for (size_t z = size_t(ZeileVon(von)); z < inhalt_.Zeilen.size() && inhalt_.Zeilen[z].Start < bis; z++) {
        const TextZeile& zeile = inhalt_.Zeilen[z];
        // Rectangles from earlier lines, or that the caller had in the list before, are not merged
        // with.
        size_t erstes = ziel.size();
        for (int i = std::max(von, zeile.Start); i < std::min(bis, zeile.Start + zeile.Laenge); i++) {
            const Zeichenlage& lage = inhalt_.Zeichen[size_t(i)];
            // Written as a negation so that NaN is skipped too, not only characters without width.
            if (!(lage.Rechts - lage.Links >= unsichtbar))
                continue;
            double links = zeile.X + lage.Links, rechts = zeile.X + lage.Rechts;
            // Grows the last rectangle on either side: 0 to 10 and 10 to 20 become 0 to 20, and
            // from right to left 30 to 40 and 20 to 30 become 20 to 40. A gap, as between
            // directions, starts a new one.
            if (ziel.size() > erstes && links <= ziel.back().Right() + unsichtbar &&
                rechts >= ziel.back().X - unsichtbar) {
                links = std::min(links, ziel.back().X);
                rechts = std::max(rechts, ziel.back().Right());
                ziel.pop_back();
            }
            ziel.push_back({links, zeile.Oberkante, rechts - links, zeile.Hoehe});
        }
    }
}

// Alignment -----------------------------------------------------------------------------

double TextZeile::AnteilLinks(TextAusrichtung ausrichtung) const {
    switch (ausrichtung) {
    case TextAusrichtung::Links:
        return 0;
    case TextAusrichtung::Mitte:
        return 0.5;
    case TextAusrichtung::Rechts:
        return 1;
    case TextAusrichtung::Ende:
        return RechtsNachLinks ? 0 : 1;
    // Blocksatz is treated like Anfang: stretching has been done when the line was set, and the
    // rest stays at the start.
    default:
        return RechtsNachLinks ? 1 : 0;
    }
}

// A line of 20 centred in 100 gets X = 40. One of 120 has -20 to spare and is put at its start: X
// = 0 from left to right, X = -20 from right to left, where its right end stays at 100. If no line
// would move, the layout itself is returned. Justified lines keep their width.
Ref<TextLayout> TextLayout::Ausgerichtet(double breite, TextAusrichtung ausrichtung) {
    auto x = [&](const TextZeile& zeile) {
        const double frei = breite - zeile.Breite;
        return frei * zeile.AnteilLinks(frei < 0 ? TextAusrichtung::Anfang : ausrichtung);
    };
    auto steht = [&](const TextZeile& zeile) { return zeile.X == x(zeile); };
    if (std::all_of(inhalt_.Zeilen.begin(), inhalt_.Zeilen.end(), steht))
        return this;
    // The copied runs may bring along what was drawn last. That does no harm, as AlsGlyphRun
    // compares the place before using it.
    Inhalt neu = inhalt_;
    for (TextZeile& zeile : neu.Zeilen)
        zeile.X = x(zeile);
    return Neu<TextLayout>(std::move(neu));
}

// Drawing -------------------------------------------------------------------------------

Ref<GlyphRun> TextLayout::AlsGlyphRun(const GlyphenLauf& lauf, Point ursprung) const {
    // Remembers one place only, so drawing in two places by turns makes a new object each time.
    // The run must belong to this layout, since its numbers point into inhalt_.
    if (!lauf.Gezeichnet || lauf.Gezeichnet->Origin() != ursprung)
        lauf.Gezeichnet = Neu<GlyphRun>(
            lauf.Schrift, lauf.Groesse, ursprung,
            std::span(inhalt_.Glyphen).subspan(lauf.ErsteGlyphe, lauf.Glyphen),
            std::span(inhalt_.Positionen).subspan(lauf.ErsteGlyphe, lauf.Glyphen),
            Wortlaut{inhalt_.Text.substr(size_t(lauf.Start), size_t(lauf.Laenge)), lauf.RechtsNachLinks});
    return lauf.Gezeichnet;
}

} // namespace Tervan::UI::Media
