/*
 * Turns the lookups of a font's `GPOS` table into offsets and advances of shaped glyphs. `Folge`
 * picks the lookups for some features, and `Apply` runs them over the text through `Platzierung`,
 * whose `Wende` handles one subtable at one glyph. Simple shifts are written to the glyphs at
 * once. Marks and joined letters are only noted in `Anhaenge`, with an offset relative to the
 * glyph they hang on, and `Schliesse` turns these into final offsets when all advances are
 * settled.
 */
#include "global/text/GposEngine.h"

#include "global/fonts/TrueTypeFont.h"
#include "global/text/Lookuplauf.h"

namespace Tervan::Global::Text {

using BigEndian::S16;
using BigEndian::U16;
using Fonts::CoverageIndex;
using Fonts::GlyphClass;

namespace {

enum Typ {
    Single = 1,
    Pair = 2,
    Cursive = 3,
    MarkToBase = 4,
    MarkToLigature = 5,
    MarkToMark = 6,
    Context = 7,
    Chaining = 8,
};
// In 0x1FE the bits 1 to 8 are set, the same numbers as in `Typ`.
constexpr Lookupfolge::Art Gpos{0x1FE, 0, Context, Chaining};

/// Damaged fonts add up to more than an int holds: what they get is nonsense anyway, but defined.
int Summe(int64_t a, int64_t b) { return static_cast<int>(a + b); }

/// Glyphs that hang on others. They move with them once all lookups have run.
class Anhaenge {
public:
    explicit Anhaenge(std::span<ShapedGlyph> glyphen) : glyphen_(glyphen) {}

    // The offset counts from the glyph at `auf` until `Schliesse` has run. A later lookup that
    // places the same mark replaces both holder and offset.
    void SetzeMarke(size_t ort, size_t auf, int x, int y) {
        Haenge(ort, auf, Marke);
        glyphen_[ort].XOffset = x;
        glyphen_[ort].YOffset = y;
    }
    /// Two letters of a flowing hand: `kind` gets its height from the other.
    void SetzeZug(size_t kind, size_t auf, int y) {
        // Must come before the new height is written: turning the row still reads the old
        // `YOffset` of `kind`.
        WendeZug(kind, auf);
        Haenge(kind, auf, Zug);
        glyphen_[kind].YOffset = y;
        // Two glyphs that hang on each other would have no fixed end, so the newer link wins.
        if (an_[auf].Art != Keine && an_[auf].Auf == kind)
            an_[auf].Art = Keine;
    }

    // Run this once, at the end, since it adds the holders' offsets onto those already there.
    // `Fertig` lets each glyph be moved only once and also ends the walk should the links form a
    // ring.
    void Schliesse(bool rechtsNachLinks) {
        std::vector<size_t> weg;
        for (size_t i = 0; i < an_.size(); i++) {
            // What others hang on finds its place first.
            for (size_t k = i; an_[k].Art != Keine && !an_[k].Fertig; k = an_[k].Auf) {
                an_[k].Fertig = true;
                weg.push_back(k);
            }
            // The last one collected is nearest to the fixed end, so working from the back gives
            // each glyph a holder that is already in place.
            for (; !weg.empty(); weg.pop_back())
                Folge(weg.back(), rechtsNachLinks);
        }
    }

private:
    // A `Marke` follows its holder in both directions, a `Zug` only in height, because `Ziehe` has
    // already settled its X in the advances.
    enum Art : uint8_t { Keine, Marke, Zug };
    struct Anhang {
        size_t Auf = 0;
        Anhaenge::Art Art = Keine;
        bool Fertig = false;
    };

    void Haenge(size_t ort, size_t auf, Art art) {
        if (an_.empty())
            an_.resize(glyphen_.size());
        an_[ort] = {auf, art};
    }
    /// The row that `kind` was the end of now hangs on it.
    void WendeZug(size_t kind, size_t neuerHalt) {
        std::vector<size_t> reihe{kind};
        while (!an_.empty() && an_[reihe.back()].Art == Zug) {
            an_[reihe.back()].Art = Keine;
            if (an_[reihe.back()].Auf == neuerHalt)
                break;
            reihe.push_back(an_[reihe.back()].Auf);
        }
        // Goes from the far end, because each step needs the neighbour's old offset before the
        // next step overwrites it. If A hangs on B by 40 and B on C by 10, then C comes to hang on
        // B by -10 and B on A by -40.
        for (size_t i = reihe.size(); i-- > 1;) {
            glyphen_[reihe[i]].YOffset = Summe(0, -int64_t{glyphen_[reihe[i - 1]].YOffset});
            Haenge(reihe[i], reihe[i - 1], Zug);
        }
    }
    void Folge(size_t ort, bool rechtsNachLinks) {
        auto& glyphe = glyphen_[ort];
        size_t auf = an_[ort].Auf;
        glyphe.YOffset = Summe(glyphe.YOffset, glyphen_[auf].YOffset);
        if (an_[ort].Art == Zug)
            return;
        // The pen has moved on between holder and mark, and that way is taken back here. Left to
        // right it is the advances from the holder up to before the mark; right to left, those
        // after the holder up to and including the mark. Both loops need the holder to stand
        // before the mark in the text.
        int64_t x = int64_t{glyphe.XOffset} + glyphen_[auf].XOffset;
        if (rechtsNachLinks)
            for (size_t i = auf + 1; i <= ort; i++)
                x += glyphen_[i].XAdvance;
        else
            for (size_t i = auf; i < ort; i++)
                x -= glyphen_[i].XAdvance;
        glyphe.XOffset = static_cast<int>(x);
    }

    std::span<ShapedGlyph> glyphen_;
    /// Empty as long as nothing hangs on anything.
    std::vector<Anhang> an_;
};

class Platzierung : public Lookuplauf<Platzierung> {
public:
    static constexpr int Rueckwaerts = 0;
    static constexpr bool Platziert = true;

    Platzierung(std::span<const uint8_t> daten, const Fonts::LayoutTable& tabelle,
                const Glyphenklassen& klassen, std::span<ShapedGlyph> glyphen,
                std::span<const Zeichenglyphe> herkunft, bool rechtsNachLinks, Anhaenge& anhaenge)
        : Lookuplauf(daten, tabelle, klassen, glyphen.size()), glyphen_(glyphen), herkunft_(herkunft),
          rechtsNachLinks_(rechtsNachLinks), anhaenge_(anhaenge) {}

    size_t Anzahl() const { return glyphen_.size(); }
    uint16_t Glyphe(size_t ort) const { return static_cast<uint16_t>(glyphen_[ort].Glyph); }
    // Without `herkunft` every glyph counts as unchanged: its state, ligature and part are 0, so
    // `IstFolgeteil` says no and `StehenZusammen` yes.
    const Zeichenglyphe& Stand(size_t ort) const {
        static const Zeichenglyphe unbekannt;
        return herkunft_.empty() ? unbekannt : herkunft_[ort];
    }
    int Wende(int typ, size_t unter, size_t ort) {
        int format = U16(daten_, unter);
        // Format 3 has a count where the other formats keep the offset of their coverage, so it
        // must branch off before that is read.
        if (typ == Chaining && format == 3)
            return RegelNachDeckung<true>(unter, ort);
        if (typ == Context && format == 3)
            return RegelNachDeckung<false>(unter, ort);
        int index = CoverageIndex(daten_, unter + U16(daten_, unter + 2), Glyphe(ort));
        if (index < 0)
            return Nichts;
        switch (typ) {
        case Single:
            return Verschiebe(unter, format, ort, size_t(index)) ? 1 : Nichts;
        case Pair:
            return Paare(unter, format, ort, size_t(index));
        case Cursive:
            return format == 1 && Ziehe(unter, ort, size_t(index)) ? 1 : Nichts;
        case MarkToBase:
            return format == 1 && SetzeAufBasis(unter, ort, size_t(index)) ? 1 : Nichts;
        case MarkToLigature:
            return format == 1 && SetzeAufLigatur(unter, ort, size_t(index)) ? 1 : Nichts;
        case MarkToMark:
            return format == 1 && SetzeAufMarke(unter, ort, size_t(index)) ? 1 : Nichts;
        case Context:
            return RegelNachAnfang<false>(unter, format, ort, size_t(index));
        case Chaining:
            return RegelNachAnfang<true>(unter, format, ort, size_t(index));
        }
        return Nichts;
    }

private:
    enum : uint16_t { UeberMarken = 8, NurArtDerMarken = 0xFFF0 };
    struct Punkt {
        int X, Y;
    };

    // Values --------------------------------------------------------------------------------------

    /// Adds a value record: X and Y placement and X advance, each if its bit is set.
    void Verschiebe(unsigned felder, size_t satz, size_t ort) {
        // Only the three lowest fields are used. They stand first and without gaps: with `felder`
        // 5, X placement is at 0 and the advance at 2.
        auto werte = Ausschnitt(daten_, satz, 2 * size_t(std::popcount(felder & 7)));
        auto& glyphe = glyphen_[ort];
        int* const ziele[] = {&glyphe.XOffset, &glyphe.YOffset, &glyphe.XAdvance};
        size_t stelle = 0;
        for (unsigned feld = 0; feld < 3; feld++)
            if (felder >> feld & 1) {
                *ziele[feld] = Summe(*ziele[feld], S16(werte, stelle));
                stelle += 2;
            }
    }
    // Counts all bits, also those that `Verschiebe` ignores, or the records behind would be read
    // from the wrong place. `felder` 0x44 makes 4 bytes, of which 2 are used.
    static size_t Laenge(unsigned felder) { return 2 * size_t(std::popcount(felder)); }

    bool Verschiebe(size_t unter, int format, size_t ort, size_t index) {
        unsigned felder = U16(daten_, unter + 4);
        if (format < 1 || format > 2 || (format == 2 && index >= U16(daten_, unter + 6)))
            return false;
        Verschiebe(felder, format == 1 ? unter + 6 : unter + 8 + Laenge(felder) * index, ort);
        return true;
    }

    int Paare(size_t unter, int format, size_t ort, size_t index) {
        size_t zweite = ort;
        if (format < 1 || format > 2 || !Geh(zweite, false, Flag()))
            return Nichts;
        unsigned felder = U16(daten_, unter + 4), felderZweite = U16(daten_, unter + 6);
        size_t satz =
            format == 1
                ? PaarNachGlyphe(unter, index, Glyphe(zweite), Laenge(felder) + Laenge(felderZweite))
                : PaarNachKlasse(unter, Glyphe(ort), Glyphe(zweite), Laenge(felder) + Laenge(felderZweite));
        if (satz == 0)
            return Nichts;
        Verschiebe(felder, satz, ort);
        Verschiebe(felderZweite, satz + Laenge(felder), zweite);
        // Without values of its own, the second glyph may still be the first of the next pair. For
        // glyphs 4 and 5 this gives 1, and 2 if the second has values; glyphs passed over in
        // between are counted too.
        return static_cast<int>(zweite - ort + (felderZweite != 0));
    }
    /// Where the values of a pair stand; 0 if the font has none.
    size_t PaarNachGlyphe(size_t unter, size_t index, uint16_t zweite, size_t laenge) {
        if (index >= U16(daten_, unter + 8))
            return 0;
        size_t menge = unter + U16(daten_, unter + 10 + 2 * index);
        size_t unten = 0;
        // Halving the range relies on the records being sorted by their second glyph.
        for (size_t oben = U16(daten_, menge); unten < oben;) {
            size_t mitte = (unten + oben) / 2, satz = menge + 2 + mitte * (2 + laenge);
            if (U16(daten_, satz) == zweite)
                return satz + 2;
            if (U16(daten_, satz) < zweite)
                unten = mitte + 1;
            else
                oben = mitte;
        }
        return 0;
    }
    size_t PaarNachKlasse(size_t unter, uint16_t erste, uint16_t zweite, size_t laenge) const {
        size_t a = size_t(GlyphClass(daten_, unter + U16(daten_, unter + 8), erste));
        size_t b = size_t(GlyphClass(daten_, unter + U16(daten_, unter + 10), zweite));
        size_t klassen = U16(daten_, unter + 14);
        // A grid with a row for each first class and a column for each second one. With 3 columns
        // and records of 4 bytes, classes 2 and 1 lead to record 7, at `unter + 44`.
        return a < U16(daten_, unter + 12) && b < klassen ? unter + 16 + (a * klassen + b) * laenge : 0;
    }

    /// Joins a letter to the one before it: where that one ends, this one begins.
    bool Ziehe(size_t unter, size_t ort, size_t index) {
        size_t vorige = ort;
        // Each letter has two offsets, where it is entered and where it is left; 0 means that it
        // doesn't join on that side.
        size_t beginn = index < U16(daten_, unter + 4) ? U16(daten_, unter + 6 + 4 * index) : 0;
        if (beginn == 0 || !Geh(vorige, true, Flag()))
            return false;
        int andere = CoverageIndex(daten_, unter + U16(daten_, unter + 2), Glyphe(vorige));
        size_t ende =
            andere >= 0 && andere < U16(daten_, unter + 4) ? U16(daten_, unter + 8 + 4 * size_t(andere)) : 0;
        if (ende == 0)
            return false;
        auto von = Anker(unter + ende), nach = Anker(unter + beginn);
        auto &a = glyphen_[vorige], &b = glyphen_[ort];
        // Right to left, the earlier letter is cut off at its exit and the later one ends at its
        // entry. With an exit at 30, an advance of 600 becomes 570 and the offset -30.
        if (rechtsNachLinks_) {
            int weg = Summe(von.X, a.XOffset);
            a.XAdvance = Summe(a.XAdvance, -int64_t{weg});
            a.XOffset = Summe(a.XOffset, -int64_t{weg});
            b.XAdvance = Summe(nach.X, b.XOffset);
        } else {
            // Left to right, the earlier letter ends at its exit and the later one loses what lies
            // before its entry. With an entry at 20, an advance of 600 becomes 580 and the offset
            // -20.
            int weg = Summe(nach.X, b.XOffset);
            a.XAdvance = Summe(von.X, a.XOffset);
            b.XAdvance = Summe(b.XAdvance, -int64_t{weg});
            b.XOffset = Summe(b.XOffset, -int64_t{weg});
        }
        constexpr uint16_t letzterStehtFest = 1;
        // The lookup's flag, not the direction of the text, says which letter keeps its height.
        // With exit at 100 and entry at 20, the later one hangs 80 above the earlier, or the
        // earlier 80 below the later.
        if (Flag() & letzterStehtFest)
            anhaenge_.SetzeZug(vorige, ort, nach.Y - von.Y);
        else
            anhaenge_.SetzeZug(ort, vorige, von.Y - nach.Y);
        return true;
    }

    // Marks ---------------------------------------------------------------------------------------

    bool SetzeAufBasis(size_t unter, size_t ort, size_t marke) {
        size_t basis = ort;
        // Searches with its own flag instead of the lookup's, so that other marks on the same
        // letter don't stand in the way. If the letter found isn't covered, no other is tried.
        do
            if (!Geh(basis, true, UeberMarken))
                return false;
        while (IstFolgeteil(basis));
        int index = CoverageIndex(daten_, unter + U16(daten_, unter + 4), Glyphe(basis));
        return index >= 0 && Setze(unter, ort, marke, unter + U16(daten_, unter + 10), size_t(index), basis);
    }
    /// Of a letter that has become several glyphs the first carries the marks.
    bool IstFolgeteil(size_t ort) const {
        auto& stand = Stand(ort);
        // Of parts 0, 1 and 2 the search goes back from 2 to 0. A mark between them ends it, and
        // the part after that mark carries its own.
        if (ort == 0 || !stand.Ist(Zeichenglyphe::Vervielfacht) || stand.Teil == 0 || stand.Ligatur != 0)
            return false;
        auto& vorige = Stand(ort - 1);
        return !klassen_.IstMarke(Glyphe(ort - 1)) && vorige.Ist(Zeichenglyphe::Vervielfacht) &&
               vorige.Ligatur == 0 && vorige.Teil + 1 == stand.Teil;
    }

    bool SetzeAufLigatur(size_t unter, size_t ort, size_t marke) {
        size_t ligatur = ort;
        if (!Geh(ligatur, true, UeberMarken))
            return false;
        int index = CoverageIndex(daten_, unter + U16(daten_, unter + 4), Glyphe(ligatur));
        size_t alle = unter + U16(daten_, unter + 10);
        if (index < 0 || index >= U16(daten_, alle))
            return false;
        size_t anker = alle + U16(daten_, alle + 2 + 2 * size_t(index));
        size_t teile = U16(daten_, anker);
        if (teile == 0)
            return false;
        auto &stand = Stand(ort), &basis = Stand(ligatur);
        // A mark that belongs to this very ligature goes on its part, any other on the last. Of 3
        // parts, `Teil` 2 gives row 1, an unrelated mark row 2.
        size_t teil = stand.Ligatur != 0 && stand.Ligatur == basis.Ligatur && stand.Teil > 0
                          ? std::min<size_t>(stand.Teil, teile)
                          : teile;
        return Setze(unter, ort, marke, anker, teil - 1, ligatur);
    }

    bool SetzeAufMarke(size_t unter, size_t ort, size_t marke) {
        size_t untere = ort;
        // The bits for letters, ligatures and all marks are dropped, so that a letter in between
        // stops the search instead of being passed over. Mark sets and kinds still count.
        if (!Geh(untere, true, Flag() & NurArtDerMarken) || !klassen_.IstMarke(Glyphe(untere)) ||
            !StehenZusammen(Stand(ort), Stand(untere)))
            return false;
        int index = CoverageIndex(daten_, unter + U16(daten_, unter + 4), Glyphe(untere));
        return index >= 0 && Setze(unter, ort, marke, unter + U16(daten_, unter + 10), size_t(index), untere);
    }
    static bool StehenZusammen(const Zeichenglyphe& a, const Zeichenglyphe& b) {
        auto teil = [](auto& marke) { return marke.Ist(Zeichenglyphe::IstLigatur) ? 0 : marke.Teil; };
        // Marks on the same ligature must sit on the same part. With different numbers they fit
        // only if one of them is itself a ligature, which shows as part 0.
        if (a.Ligatur == b.Ligatur)
            return a.Ligatur == 0 || teil(a) == teil(b);
        return (a.Ligatur != 0 && teil(a) == 0) || (b.Ligatur != 0 && teil(b) == 0);
    }

    /// Puts a mark's anchor on the one that its class has in row `reihe` of the table `basen`.
    bool Setze(size_t unter, size_t ort, size_t marke, size_t basen, size_t reihe, size_t auf) {
        size_t klassen = U16(daten_, unter + 6), marken = unter + U16(daten_, unter + 8);
        if (marke >= U16(daten_, marken) || reihe >= U16(daten_, basen))
            return false;
        size_t satz = marken + 2 + 4 * marke;
        size_t klasse = U16(daten_, satz), markenanker = U16(daten_, satz + 2);
        // A class beyond the columns would read an anchor from the next row.
        if (klasse >= klassen)
            return false;
        size_t basisanker = U16(daten_, basen + 2 + 2 * (reihe * klassen + klasse));
        if (markenanker == 0 || basisanker == 0)
            return false;
        auto a = Anker(basen + basisanker), b = Anker(marken + markenanker);
        // Anchors at (300, 700) on the letter and (50, 500) on the mark give an offset of (250,
        // 200).
        anhaenge_.SetzeMarke(ort, auf, a.X - b.X, a.Y - b.Y);
        return true;
    }
    Punkt Anker(size_t ort) const { return {S16(daten_, ort + 2), S16(daten_, ort + 4)}; }

    std::span<ShapedGlyph> glyphen_;
    std::span<const Zeichenglyphe> herkunft_;
    bool rechtsNachLinks_;
    Anhaenge& anhaenge_;
};

} // namespace

// Holds only views into the font's bytes and a reference to its glyph classes, so the font must
// outlive it.
GposEngine::GposEngine(const Fonts::TrueTypeFont& font)
    : daten_(font.Bytes()), ort_(font.TableOffset("GPOS")), tabelle_(Fonts::LayoutTable::Parse(font, "GPOS")),
      klassen_(font.Abgeleitet<Glyphenklassen>()) {
    if (tabelle_)
        features_ = Featureliste(daten_, ort_);
}

Lookupfolge GposEngine::Folge(std::span<const Fonts::Tag> features) const {
    return Folge(features_, features);
}

// Reads the script lists anew on each call, unlike the overload above, which uses the list from
// the constructor.
Lookupfolge GposEngine::Folge(std::span<const Fonts::Tag> features,
                              std::span<const Fonts::Tag> schriften) const {
    return tabelle_ ? Folge(Featureliste(daten_, ort_, schriften), features) : Lookupfolge();
}

Lookupfolge GposEngine::Folge(const Featureliste& liste, std::span<const Fonts::Tag> features) const {
    if (!tabelle_)
        return {};
    std::vector<Lookupfolge::Schritt> schritte;
    for (uint16_t lookup : liste.LookupsOf(features))
        schritte.push_back({lookup});
    return Lookupfolge(daten_, *tabelle_, Gpos, schritte);
}

// The order matters: `Schliesse` adds up advances, so marks and invisible glyphs must have lost
// their width before it. `herkunft`, if not empty, must match `glyphen` place by place.
void GposEngine::Apply(std::span<ShapedGlyph> glyphen, bool rechtsNachLinks, const Lookupfolge& folge,
                       std::span<const Zeichenglyphe> herkunft, Markenbreite markenbreite) const {
    auto schmaelere = [&](Markenbreite wann) {
        if (markenbreite != wann)
            return;
        for (auto& glyphe : glyphen)
            if (klassen_.IstMarke(static_cast<uint16_t>(glyphe.Glyph)))
                glyphe.XAdvance = 0;
    };
    Anhaenge anhaenge(glyphen);
    schmaelere(Markenbreite::Vorher);
    if (folge.Bloecke() > 0)
        Platzierung(daten_, *tabelle_, klassen_, glyphen, herkunft, rechtsNachLinks, anhaenge).Laufe(folge);
    schmaelere(Markenbreite::Nachher);
    for (size_t i = 0; i < herkunft.size(); i++)
        if (herkunft[i].Ist(Zeichenglyphe::Unsichtbar))
            glyphen[i].XAdvance = glyphen[i].XOffset = glyphen[i].YOffset = 0;
    anhaenge.Schliesse(rechtsNachLinks);
}

} // namespace Tervan::Global::Text
