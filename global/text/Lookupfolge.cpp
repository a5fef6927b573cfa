/*
 * Builds the index that tells a run which lookups are worth trying at a glyph, judged by that
 * glyph and the one behind it. The constructor packs the usable steps into blocks of 64 and has a
 * Leser enter the glyphs of their subtables as bits. The answer may be too generous but not too
 * strict: a needless bit costs one failed attempt, while a missing one would silently drop a
 * substitution.
 */
#include "global/text/Lookupfolge.h"

#include "basis/fehler/Ausnahme.h"
#include "global/fonts/Arbeitsvorrat.h"

namespace Tervan::Global::Text {

using BigEndian::U16;

/// Finds out at which glyphs the subtables of one step can begin.
class Lookupfolge::Leser {
public:
    Leser(std::span<const uint8_t> daten, Art art) : daten_(daten), art_(art) {}

    void Lies(Block& block, int stelle, int typ, size_t unter) {
        vorrat_.Nimm();
        // Only format 3 contexts lack a common coverage table at this place; all other subtables
        // can share the path below.
        bool nachDeckung = (typ == art_.Kontext || typ == art_.Kette) && U16(daten_, unter) == 3;
        if (nachDeckung)
            return LiesKontext(block, stelle, typ == art_.Kette, unter);
        size_t deckung = unter + U16(daten_, unter + 2);
        FuerAbgedeckte(deckung, [&](uint16_t glyphe, int) { Setze(block.Erste, glyphe, stelle); });
        // For ligatures the second glyphs are known, for the rest any may follow. First and second
        // glyphs are kept apart: with ligatures 1+2 and 3+4 the pair 1, 4 passes as well and fails
        // only when tried.
        if (typ == art_.Ligatur)
            FuerAbgedeckte(deckung, [&](uint16_t, int index) { LiesLigaturen(block, stelle, unter, index); });
        else
            block.Immer |= uint64_t{1} << stelle;
    }

private:
    /// Glyphs that the subtables may name together, each time they name them. A page of memory counts
    /// as many, so that a small file cannot take a lot of it.
    static constexpr size_t HoechstensGenannte = 2'000'000;

    // The constructor uses one Leser for all steps, so they share this allowance, and a new page
    // costs 64 of it.
    void Setze(Masken& masken, uint16_t glyphe, int stelle) {
        if (masken.Setze(glyphe, stelle))
            vorrat_.Nimm(Masken::Seitenlaenge);
    }

    template <typename F>
    void FuerAbgedeckte(size_t deckung, F&& was) {
        Fonts::FuerAbgedeckte(daten_, deckung, [&](int glyphe, int index) {
            vorrat_.Nimm();
            was(static_cast<uint16_t>(glyphe), index);
        });
    }

    /// A context that names its glyphs by coverage tables.
    void LiesKontext(Block& block, int stelle, bool istKette, size_t unter) {
        // A chain has the glyphs before it in front: with one of them, the count is at `unter +
        // 6`. In a plain context the number of nested lookups stands between the count and the
        // coverages, hence 4 instead of 2.
        size_t hier = istKette ? unter + 4 + 2 * size_t{U16(daten_, unter + 2)} : unter + 2;
        size_t anzahl = U16(daten_, hier);
        size_t deckungen = hier + (istKette ? 2 : 4);
        // Finde rejects an empty match, so such a context can never apply and needs no bit.
        if (anzahl == 0)
            return;
        FuerAbgedeckte(unter + U16(daten_, deckungen),
                       [&](uint16_t glyphe, int) { Setze(block.Erste, glyphe, stelle); });
        // The second glyph is of the context itself or stands behind it.
        size_t zweite = 0;
        if (anzahl > 1)
            zweite = deckungen + 2;
        else if (istKette && U16(daten_, deckungen + 2) > 0)
            zweite = deckungen + 4;
        if (zweite == 0)
            block.Immer |= uint64_t{1} << stelle;
        else
            FuerAbgedeckte(unter + U16(daten_, zweite),
                           [&](uint16_t glyphe, int) { Setze(block.Zweite, glyphe, stelle); });
    }

    void LiesLigaturen(Block& block, int stelle, size_t unter, int index) {
        if (index >= U16(daten_, unter + 4))
            return;
        size_t menge = unter + U16(daten_, unter + 6 + 2 * size_t(index));
        size_t anzahl = U16(daten_, menge);
        vorrat_.Nimm(anzahl);
        for (size_t i = 0; i < anzahl; i++) {
            size_t ligatur = menge + U16(daten_, menge + 2 + 2 * i);
            // A ligature with one component depends on no second glyph, so its step must be tried
            // whatever follows.
            if (U16(daten_, ligatur + 2) > 1)
                Setze(block.Zweite, U16(daten_, ligatur + 4), stelle);
            else
                block.Immer |= uint64_t{1} << stelle;
        }
    }

    std::span<const uint8_t> daten_;
    Art art_;
    Fonts::Arbeitsvorrat vorrat_{HoechstensGenannte};
};

Lookupfolge::Lookupfolge(std::span<const uint8_t> daten, const Fonts::LayoutTable& tabelle, Art art,
                         std::span<const Schritt> schritte) {
    Leser leser(daten, art);
    enum Flag { Buchstaben = 2, Ligaturen = 4, Marken = 0xFF18 };
    for (auto& schritt : schritte) {
        if (schritt.Lookup >= tabelle.Lookups().size())
            continue;
        auto& lookup = tabelle.Lookups()[schritt.Lookup];
        // The first test must stay in front, since shifting a 32-bit number by 32 or more is
        // undefined.
        if (lookup.Type > 31 || !(art.Typen >> lookup.Type & 1))
            continue;
        // Taken from the steps kept so far, not from those given, so that `64 * block + stelle`
        // finds them again. Both lists must therefore grow together.
        int stelle = static_cast<int>(lookups_.size() % 64);
        if (stelle == 0)
            bloecke_.emplace_back();
        lookups_.push_back(&lookup);
        schritte_.push_back(schritt);
        if (lookup.Flag & Marken)
            bloecke_.back().UeberMarken |= uint64_t{1} << stelle;
        // If letters or ligatures are passed over, the next glyph may not be the one that counts,
        // so it cannot rule the step out.
        if (lookup.Flag & (Buchstaben | Ligaturen))
            bloecke_.back().Immer |= uint64_t{1} << stelle;
        // What a damaged subtable says of second glyphs is not known: it has to be tried.
        for (size_t unter : lookup.SubOffsets)
            if (!Sammler().Versuche([&] { leser.Lies(bloecke_.back(), stelle, lookup.Type, unter); }))
                bloecke_.back().Immer |= uint64_t{1} << stelle;
    }
}

bool Lookupfolge::Masken::Setze(uint16_t glyphe, int stelle) {
    auto& seite = seiten_[glyphe / Seitenlaenge];
    // Page 0 is the empty one that all unused entries share, so it must never be written. The
    // first entry for glyph 130 takes page 1 for the glyphs 128 to 191 and sets a bit in word 64 +
    // 2 = 66.
    bool neu = seite == 0;
    if (neu) {
        seite = static_cast<uint16_t>(masken_.size() / Seitenlaenge);
        masken_.resize(masken_.size() + Seitenlaenge);
    }
    masken_[size_t{seite} * Seitenlaenge + glyphe % Seitenlaenge] |= uint64_t{1} << stelle;
    return neu;
}

} // namespace Tervan::Global::Text
