#pragma once

#include "basis/fehler/Ausnahme.h"
#include "global/text/Glyphenklassen.h"
#include "global/text/Lookupfolge.h"

#include <array>
#include <bit>
#include <utility>

namespace Tervan::Global::Text {

/// Applies lookups to the glyphs of one text: what substitution and positioning do alike.
/// `Lauf` derives from it and knows the glyphs and the kinds of subtables:
///     size_t Anzahl() const;
///     uint16_t Glyphe(size_t ort) const;
///     const Zeichenglyphe& Stand(size_t ort) const;
///     int Wende(int typ, size_t unter, size_t ort);
///     static constexpr int Rueckwaerts;   // the type that runs from the end, 0 for none
///     static constexpr bool Platziert;
/// `Wende` applies a subtable at a glyph and returns how many glyphs are done with it, or `Nichts`.
///
/// All scratch state is here, so that fonts can be shared between threads.
template <typename Lauf>
class Lookuplauf {
public:
    static constexpr int Nichts = -1;

    Lookuplauf(std::span<const uint8_t> daten, const Fonts::LayoutTable& tabelle,
               const Glyphenklassen& klassen, size_t glyphen)
        : daten_(daten), klassen_(klassen), tabelle_(tabelle), vorrat_(SchritteJeGlyphe * (glyphen + 16)) {}

    void Laufe(const Lookupfolge& folge) {
        folge_ = &folge;
        for (block_ = 0; block_ < folge.Bloecke(); block_++) {
            offen_ = 0;
            for (size_t i = 0; i < Selbst().Anzahl(); i++)
                offen_ |= Moegliche(i);
            while (offen_ != 0) {
                int stelle = std::countr_zero(offen_);
                regeln_ = folge.Regeln(block_, stelle);
                WendeUeberall(folge.Lookup(block_, stelle), stelle);
                // Glyphs that have just come in may have woken earlier steps: those are over.
                offen_ &= ~uint64_t{1} << stelle;
            }
        }
    }

protected:
    /// Where the glyphs of a match stand: others may lie between them.
    struct Fund {
        std::array<uint32_t, 64> Stellen;
        size_t Anzahl = 0;
        size_t Ende() const { return Stellen[Anzahl - 1] + size_t{1}; }
    };

    /// Must be told where glyphs have come in or gone.
    void Melde(size_t ort, size_t neue) {
        // What stands before a mark may look across it.
        size_t ab = ort;
        while (ab > 0 && klassen_.IstMarke(Selbst().Glyphe(--ab)) && ab + 8 > ort) {
        }
        for (size_t i = ab; i < std::min(ort + neue, Selbst().Anzahl()); i++)
            offen_ |= Moegliche(i);
    }

    /// Whether the lookup at work doesn't see this glyph at all.
    bool Uebersieht(size_t ort) const { return klassen_.Uebergeht(flag_, markensatz_, Selbst().Glyphe(ort)); }

    /// The next glyph that a lookup with these flags sees, whatever it is; false at the end.
    bool Geh(size_t& ort, bool zurueck, uint16_t flag) {
        while (Schritt(ort, zurueck))
            if (!klassen_.Uebergeht(flag, markensatz_, Selbst().Glyphe(ort)) &&
                !IstVerzichtbar(Selbst().Stand(ort), false))
                return true;
        return false;
    }
    uint16_t Flag() const { return flag_; }

    /// Looks for glyphs in front of or behind `ort` that match one after the other: `passt(i, glyph)`.
    template <typename F>
    bool Suche(size_t& ort, size_t anzahl, bool zurueck, bool kontext, F&& passt) {
        for (size_t i = 0; i < anzahl; i++)
            for (bool gefunden = false; !gefunden;) {
                if (!Schritt(ort, zurueck))
                    return false;
                if (Uebersieht(ort))
                    continue;
                auto& stand = Selbst().Stand(ort);
                gefunden = (kontext || (stand.Maske & regeln_.Maske) != 0) &&
                           (silbe_ == 0 || stand.Silbe == silbe_) && passt(i, Selbst().Glyphe(ort));
                if (!gefunden && !IstVerzichtbar(stand, kontext))
                    return false;
            }
        return true;
    }
    /// The same for the glyphs that a rule is about: the first stands at `ort`.
    template <typename F>
    bool Finde(size_t ort, size_t anzahl, Fund& fund, F&& passt) {
        if (anzahl == 0 || anzahl > fund.Stellen.size())
            return false;
        fund.Stellen[0] = static_cast<uint32_t>(ort);
        fund.Anzahl = anzahl;
        for (size_t i = 1; i < anzahl; i++) {
            if (!Suche(ort, 1, false, false, [&](size_t, uint16_t glyphe) { return passt(i, glyphe); }))
                return false;
            fund.Stellen[i] = static_cast<uint32_t>(ort);
        }
        return true;
    }

    /// A rule of a context at `regel`: the glyphs from here on that it asks for and, with `Kette`, those
    /// before and behind. `ab` is the first glyph that the rule names itself: 0 for this one.
    /// `passt(teil, glyphe, wert)` compares a glyph with what the rule says, where `teil` is 0 before,
    /// 1 here and 2 behind.
    template <bool Kette, typename F>
    int Regel(size_t regel, size_t ort, size_t ab, F&& passt) {
        size_t davor = Kette ? Zahl(regel) : 0, davorWerte = regel;
        regel += 2 * davor;
        size_t hier = Zahl(regel);
        size_t saetze = Kette ? 0 : Zahl(regel);
        size_t hierWerte = regel;
        if (hier < ab || !Nimm(1 + hier + davor))
            return Nichts;
        regel += 2 * (hier - ab);
        Fund fund;
        auto wert = [&](size_t werte, size_t i) { return BigEndian::U16(daten_, werte + 2 * i); };
        if ((ab == 0 && !passt(1, Selbst().Glyphe(ort), wert(hierWerte, 0))) ||
            !Finde(ort, hier, fund,
                   [&](size_t i, uint16_t glyphe) { return passt(1, glyphe, wert(hierWerte, i - ab)); }))
            return Nichts;
        if (Kette) {
            size_t danach = Zahl(regel), danachWerte = regel;
            regel += 2 * danach;
            saetze = Zahl(regel);
            size_t vorn = ort, hinten = fund.Ende() - 1;
            if (!Nimm(1 + danach) ||
                !Suche(vorn, davor, true, true,
                       [&](size_t i, uint16_t glyphe) { return passt(0, glyphe, wert(davorWerte, i)); }) ||
                !Suche(hinten, danach, false, true,
                       [&](size_t i, uint16_t glyphe) { return passt(2, glyphe, wert(danachWerte, i)); }))
                return Nichts;
        }
        size_t anzahl = Selbst().Anzahl(), ende = fund.Ende();
        Verschachtele(Ausschnitt(daten_, regel, 4 * saetze), fund);
        // What the rule took in may have grown or shrunk meanwhile.
        return std::max(0, static_cast<int>(ende - ort + Selbst().Anzahl() - anzahl));
    }
    /// A context that names its glyphs by coverage tables.
    template <bool Kette>
    int RegelNachDeckung(size_t unter, size_t ort) {
        return Regel<Kette>(unter + 2, ort, 0, [&](int, uint16_t glyphe, uint16_t deckung) {
            return Fonts::CoverageIndex(daten_, unter + deckung, glyphe) >= 0;
        });
    }
    /// Contexts that keep their rules by the first glyph or by its class.
    template <bool Kette>
    int RegelNachAnfang(size_t unter, int format, size_t ort, size_t index) {
        using BigEndian::U16;
        if (format == 1)
            return Regeln<Kette>(unter, 4, index, ort,
                                 [](int, uint16_t glyphe, uint16_t verlangt) { return glyphe == verlangt; });
        if (format != 2)
            return Nichts;
        // Classes before, here and behind; a plain context has those in the middle only.
        size_t klassen[3] = {};
        for (size_t teil = 0; teil < 3; teil++)
            klassen[teil] = unter + U16(daten_, unter + 4 + (Kette ? 2 * teil : 0));
        size_t klasse = size_t(Fonts::GlyphClass(daten_, klassen[1], Selbst().Glyphe(ort)));
        return Regeln<Kette>(unter, Kette ? 10 : 6, klasse, ort,
                             [&](int teil, uint16_t glyphe, uint16_t verlangt) {
                                 return Fonts::GlyphClass(daten_, klassen[teil], glyphe) == verlangt;
                             });
    }

    /// Counts work; false when there has been too much of it. Subtables may overlap and name each
    /// other, so a small font could ask for any amount.
    bool Nimm(size_t schritte) {
        vorrat_ -= std::min(vorrat_, schritte);
        return vorrat_ > 0;
    }

    const std::span<const uint8_t> daten_;
    const Glyphenklassen& klassen_;

private:
    static constexpr int HoechsteTiefe = 16;
    /// The most laborious fonts of Tibetan and Urdu need a quarter of it.
    static constexpr size_t SchritteJeGlyphe = 4096;
    /// Exceptions are slow: a font that raises so many is not worth more of them.
    static constexpr size_t KostenEinesFehlers = 1000;

    Lauf& Selbst() { return static_cast<Lauf&>(*this); }
    const Lauf& Selbst() const { return static_cast<const Lauf&>(*this); }

    /// The number at `stelle`, which moves on.
    size_t Zahl(size_t& stelle) const { return BigEndian::U16(daten_, std::exchange(stelle, stelle + 2)); }

    bool Schritt(size_t& ort, bool zurueck) {
        if (!Nimm(1) || (zurueck ? ort == 0 : ort + 1 >= Selbst().Anzahl()))
            return false;
        ort += zurueck ? size_t(-1) : 1;
        return true;
    }
    /// Joiners and the like are passed over where nothing asks for them.
    bool IstVerzichtbar(const Zeichenglyphe& stand, bool kontext) const {
        if (!stand.Ist(Zeichenglyphe::Verzichtbar))
            return false;
        if (stand.Ist(Zeichenglyphe::NonJoiner))
            return Lauf::Platziert || (kontext && !(regeln_.Regeln & Lookupfolge::MitNonJoiner));
        return !stand.Ist(Zeichenglyphe::Joiner) || kontext || !(regeln_.Regeln & Lookupfolge::MitJoiner);
    }

    /// Tries the rules of one set in the list at `unter + liste`.
    template <bool Kette, typename F>
    int Regeln(size_t unter, size_t liste, size_t satz, size_t ort, F&& passt) {
        using BigEndian::U16;
        size_t menge = satz < U16(daten_, unter + liste) ? U16(daten_, unter + liste + 2 + 2 * satz) : 0;
        if (menge == 0)
            return Nichts;
        menge += unter;
        auto regeln = Ausschnitt(daten_, menge + 2, 2 * size_t{U16(daten_, menge)});
        for (size_t i = 0; i < regeln.size(); i += 2)
            if (int fertig = Regel<Kette>(menge + U16(regeln, i), ort, 1, passt); fertig != Nichts)
                return fertig;
        return Nichts;
    }

    /// The steps of the block that could begin at a glyph with the one behind it.
    uint64_t Moegliche(size_t ort) {
        uint64_t schritte = folge_->Erste(block_, Selbst().Glyphe(ort));
        if (schritte == 0)
            return 0;
        if (ort + 1 == Selbst().Anzahl())
            return schritte & folge_->Immer(block_);
        if (Selbst().Stand(ort + 1).Ist(Zeichenglyphe::Verzichtbar))
            return schritte;
        uint16_t zweite = Selbst().Glyphe(ort + 1);
        uint64_t moegliche = folge_->Zweite(block_, zweite);
        if (uint64_t ueber = folge_->UeberMarken(block_) & schritte; ueber != 0 && klassen_.IstMarke(zweite))
            moegliche |= ueber;
        return schritte & moegliche;
    }

    void WendeUeberall(const Fonts::LayoutTable::Lookup& lookup, int stelle) {
        bool rueckwaerts = Lauf::Rueckwaerts != 0 && lookup.Type == Lauf::Rueckwaerts;
        size_t besuche = 4 * Selbst().Anzahl() + 16;
        if (rueckwaerts) {
            for (size_t ort = Selbst().Anzahl(); ort-- > 0;)
                Beginne(lookup, stelle, ort);
            return;
        }
        for (size_t ort = 0; ort < Selbst().Anzahl() && besuche > 0; besuche--) {
            int fertig = Beginne(lookup, stelle, ort);
            ort += fertig == Nichts ? 1 : static_cast<size_t>(fertig);
        }
    }
    int Beginne(const Fonts::LayoutTable::Lookup& lookup, int stelle, size_t ort) {
        if (!(Moegliche(ort) >> stelle & 1) || !(Selbst().Stand(ort).Maske & regeln_.Maske))
            return Nichts;
        silbe_ = regeln_.Regeln & Lookupfolge::NurInSilbe ? Selbst().Stand(ort).Silbe : 0;
        return Versuche(lookup, ort, false);
    }

    /// The first subtable that applies wins; a damaged one does not. A lookup that a rule names
    /// begins where the rule says.
    int Versuche(const Fonts::LayoutTable::Lookup& lookup, size_t ort, bool genannt) {
        flag_ = lookup.Flag;
        markensatz_ = lookup.MarkFilteringSet;
        if (!genannt && Uebersieht(ort))
            return Nichts;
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
    void Verschachtele(std::span<const uint8_t> saetze, Fund& fund) {
        using BigEndian::U16;
        if (tiefe_ == HoechsteTiefe)
            return;
        tiefe_++;
        auto flag = flag_, markensatz = markensatz_;
        for (size_t satz = 0; satz < saetze.size(); satz += 4) {
            size_t wo = U16(saetze, satz);
            size_t lookup = U16(saetze, satz + 2);
            if (wo >= fund.Anzahl || lookup >= tabelle_.Lookups().size() ||
                fund.Stellen[wo] >= Selbst().Anzahl())
                continue;
            size_t vorher = Selbst().Anzahl();
            Versuche(tabelle_.Lookups()[lookup], fund.Stellen[wo], true);
            if (vorher != Selbst().Anzahl())
                Verschiebe(fund, wo, static_cast<int>(Selbst().Anzahl()) - static_cast<int>(vorher));
        }
        flag_ = flag;
        markensatz_ = markensatz;
        tiefe_--;
    }
    /// Glyphs have come in or gone behind one of the match.
    static void Verschiebe(Fund& fund, size_t wo, int um) {
        size_t danach = wo + 1;
        if (um < 0)
            danach = std::min(fund.Anzahl, danach + static_cast<size_t>(-um));
        size_t neue = um > 0 ? std::min(static_cast<size_t>(um), fund.Stellen.size() - fund.Anzahl) : 0;
        auto alte = fund.Stellen;
        for (size_t i = 0; i < neue; i++)
            fund.Stellen[wo + 1 + i] = static_cast<uint32_t>(alte[wo] + 1 + i);
        size_t ziel = wo + 1 + neue;
        for (size_t i = danach; i < fund.Anzahl && ziel < fund.Stellen.size(); i++)
            fund.Stellen[ziel++] = static_cast<uint32_t>(std::max(0, static_cast<int>(alte[i]) + um));
        fund.Anzahl = ziel;
    }

    const Fonts::LayoutTable& tabelle_;
    const Lookupfolge* folge_ = nullptr;
    size_t block_ = 0;
    uint64_t offen_ = 0;
    size_t vorrat_;
    int tiefe_ = 0;
    // The lookup at work.
    Lookupfolge::Schritt regeln_;
    uint16_t flag_ = 0, markensatz_ = 0;
    uint8_t silbe_ = 0;
};

} // namespace Tervan::Global::Text
