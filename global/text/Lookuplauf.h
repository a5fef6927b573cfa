#pragma once

#include "basis/Ausnahme.h"
#include "global/text/Lookupfolge.h"

#include <bit>
#include <utility>

namespace Tervan::Global::Text {

/// Applies lookups to the glyphs of one text: what substitution and positioning do alike.
/// `Lauf` derives from it and knows the glyphs and the kinds of subtables:
///     size_t Anzahl() const;
///     uint16_t Glyphe(size_t ort) const;
///     int Wende(int typ, size_t unter, size_t ort);
/// The last applies a subtable at a glyph and returns how many glyphs are done with it, or `Nichts`.
///
/// All scratch state is here, so that fonts can be shared between threads.
template <typename Lauf>
class Lookuplauf {
public:
    static constexpr int Nichts = -1;

    Lookuplauf(std::span<const uint8_t> daten, const Fonts::LayoutTable& tabelle, size_t glyphen)
        : daten_(daten), tabelle_(tabelle), vorrat_(0x100000 + 1024 * glyphen) {}

    void Laufe(const Lookupfolge& folge) {
        folge_ = &folge;
        for (block_ = 0; block_ < folge.Bloecke(); block_++) {
            offen_ = 0;
            for (size_t i = 0; i < Selbst().Anzahl(); i++)
                offen_ |= Moegliche(i);
            while (offen_ != 0) {
                int stelle = std::countr_zero(offen_);
                WendeUeberall(folge.Lookup(block_, stelle), stelle);
                // Glyphs that have just come in may have woken earlier steps: those are over.
                offen_ &= ~uint64_t{1} << stelle;
            }
        }
    }

protected:
    /// Must be told where glyphs have come in or gone.
    void Melde(size_t ort, size_t neue) {
        for (size_t i = ort > 0 ? ort - 1 : 0; i < std::min(ort + neue, Selbst().Anzahl()); i++)
            offen_ |= Moegliche(i);
    }

    /// A rule of a context at `regel`: the glyphs from here on that it asks for and, with `Kette`, those
    /// before and behind. `ab` is the first glyph that the rule names itself: 0 for this one.
    /// `passt(teil, glyphe, wert)` compares a glyph with what the rule says, where `teil` is 0 before,
    /// 1 here and 2 behind.
    template <bool Kette, typename F>
    int Regel(size_t regel, size_t ort, size_t ab, F&& passt) {
        size_t anzahl = Selbst().Anzahl();
        size_t davor = Kette ? Zahl(regel) : 0;
        if (davor > ort || !Passen(0, davor, 0, ort, regel, passt))
            return Nichts;
        size_t hier = Zahl(regel);
        size_t saetze = Kette ? 0 : Zahl(regel);
        if (hier == 0 || ort + hier > anzahl || !Passen(1, hier, ab, ort, regel, passt))
            return Nichts;
        size_t danach = Kette ? Zahl(regel) : 0;
        if (ort + hier + danach > anzahl || !Passen(2, danach, 0, ort + hier, regel, passt))
            return Nichts;
        if (Kette)
            saetze = Zahl(regel);
        Verschachtele(Ausschnitt(daten_, regel, 4 * saetze), ort);
        // What the rule took in may have grown or shrunk meanwhile.
        return std::max(0, static_cast<int>(hier + Selbst().Anzahl() - anzahl));
    }
    /// A context that names its glyphs by coverage tables.
    template <bool Kette>
    int RegelNachDeckung(size_t unter, size_t ort) {
        return Regel<Kette>(unter + 2, ort, 0, [&](int, uint16_t glyphe, uint16_t deckung) {
            return Fonts::CoverageIndex(daten_, unter + deckung, glyphe) >= 0;
        });
    }

    /// Counts work; false when there has been too much of it. Subtables may overlap and name each
    /// other, so a small font could ask for any amount.
    bool Nimm(size_t schritte) {
        vorrat_ -= std::min(vorrat_, schritte);
        return vorrat_ > 0;
    }

    const std::span<const uint8_t> daten_;

private:
    static constexpr int HoechsteTiefe = 16;
    /// Exceptions are slow: a font that raises so many is not worth more of them.
    static constexpr size_t KostenEinesFehlers = 1000;

    Lauf& Selbst() { return static_cast<Lauf&>(*this); }

    /// The number at `stelle`, which moves on.
    size_t Zahl(size_t& stelle) const { return BigEndian::U16(daten_, std::exchange(stelle, stelle + 2)); }

    /// Whether the glyphs from `ort` on, or for part 0 those before it, are what the rule says at `regel`.
    template <typename F>
    bool Passen(int teil, size_t anzahl, size_t ab, size_t ort, size_t& regel, F&& passt) {
        if (!Nimm(1 + anzahl))
            return false;
        for (size_t i = ab; i < anzahl; i++) {
            size_t stelle = teil == 0 ? ort - 1 - i : ort + i;
            if (!passt(teil, Selbst().Glyphe(stelle), static_cast<uint16_t>(Zahl(regel))))
                return false;
        }
        return true;
    }

    /// The steps of the block that could begin at a glyph with the one behind it.
    uint64_t Moegliche(size_t ort) {
        uint64_t schritte = folge_->Erste(block_, Selbst().Glyphe(ort));
        if (schritte == 0)
            return 0;
        return schritte & (ort + 1 < Selbst().Anzahl() ? folge_->Zweite(block_, Selbst().Glyphe(ort + 1))
                                                       : folge_->Immer(block_));
    }

    void WendeUeberall(const Fonts::LayoutTable::Lookup& lookup, int stelle) {
        size_t besuche = 4 * Selbst().Anzahl() + 16;
        for (size_t ort = 0; ort < Selbst().Anzahl() && besuche > 0; besuche--) {
            int fertig = Nichts;
            if (Moegliche(ort) >> stelle & 1)
                fertig = Versuche(lookup, ort);
            ort += fertig == Nichts ? 1 : static_cast<size_t>(fertig);
        }
    }

    /// The first subtable that applies wins; a damaged one does not.
    int Versuche(const Fonts::LayoutTable::Lookup& lookup, size_t ort) {
        for (size_t unter : lookup.SubOffsets) {
            if (!Nimm(1))
                return Nichts;
            try {
                if (int fertig = Selbst().Wende(lookup.Type, unter, ort); fertig != Nichts)
                    return fertig;
            } catch (const ArgumentOutOfRangeException&) {
                Nimm(KostenEinesFehlers);
            }
        }
        return Nichts;
    }

    /// Runs the lookups that a rule names for some of its glyphs.
    void Verschachtele(std::span<const uint8_t> saetze, size_t ort) {
        using BigEndian::U16;
        if (tiefe_ == HoechsteTiefe)
            return;
        tiefe_++;
        for (size_t satz = 0; satz < saetze.size(); satz += 4) {
            size_t ziel = ort + U16(saetze, satz);
            size_t lookup = U16(saetze, satz + 2);
            if (ziel < Selbst().Anzahl() && lookup < tabelle_.Lookups().size())
                Versuche(tabelle_.Lookups()[lookup], ziel);
        }
        tiefe_--;
    }

    const Fonts::LayoutTable& tabelle_;
    const Lookupfolge* folge_ = nullptr;
    size_t block_ = 0;
    uint64_t offen_ = 0;
    size_t vorrat_;
    int tiefe_ = 0;
};

} // namespace Tervan::Global::Text
