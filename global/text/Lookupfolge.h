#pragma once

#include "global/fonts/LayoutTable.h"
#include "global/text/Glyphenpuffer.h"

#include <cstdint>
#include <span>
#include <vector>

namespace Tervan::Global::Fonts {
class Arbeitsvorrat;
}

namespace Tervan::Global::Text {

/// The lookups of some features in the order in which they run, and a quick answer to which of them
/// could begin at a glyph. Most text touches few of a font's lookups; the others cost nothing.
class Lookupfolge {
public:
    /// Which lookup types are understood, as bits, and the numbers that some kinds have in the table.
    struct Art {
        uint32_t Typen;
        int Ligatur, Kontext, Kette;
    };

    /// One lookup, and for which glyphs it is.
    struct Schritt {
        uint16_t Lookup = 0;
        uint16_t Regeln = 0;
        /// Features, as bits: it may begin at glyphs that have one of them.
        uint32_t Maske = Zeichenglyphe::FuerAlle;
    };
    /// How a step matches. Unless told otherwise it passes over joiners that it doesn't name.
    enum Regel : uint16_t { NurInSilbe = 1, MitJoiner = 2, MitNonJoiner = 4 };

    Lookupfolge() = default;
    Lookupfolge(std::span<const uint8_t> daten, const Fonts::LayoutTable& tabelle, Art art,
                std::span<const Schritt> schritte);

    /// The steps come in blocks of 64, so that a set of them is a number.
    size_t Bloecke() const { return bloecke_.size(); }
    const Fonts::LayoutTable::Lookup& Lookup(size_t block, int stelle) const {
        return *lookups_[64 * block + size_t(stelle)];
    }
    const Schritt& Regeln(size_t block, int stelle) const { return schritte_[64 * block + size_t(stelle)]; }
    /// The steps that have something to say about the glyph.
    uint64_t Erste(size_t block, uint16_t glyphe) const { return bloecke_[block].Erste[glyphe]; }
    /// The steps that can do so with this glyph behind it.
    uint64_t Zweite(size_t block, uint16_t glyphe) const {
        return bloecke_[block].Zweite[glyphe] | bloecke_[block].Immer;
    }
    /// Those that can do so with whatever or nothing behind it.
    uint64_t Immer(size_t block) const { return bloecke_[block].Immer; }
    /// Those that pass over marks, so that the glyph behind a mark counts.
    uint64_t UeberMarken(size_t block) const { return bloecke_[block].UeberMarken; }

private:
    /// A set of steps for each glyph; pages without any share one.
    class Masken {
    public:
        uint64_t operator[](uint16_t glyphe) const {
            return masken_[size_t{seiten_[glyphe / Seitenlaenge]} * Seitenlaenge + glyphe % Seitenlaenge];
        }
        /// True if that took another page.
        bool Setze(uint16_t glyphe, int stelle);
        static constexpr size_t Seitenlaenge = 64;

    private:
        std::vector<uint16_t> seiten_ = std::vector<uint16_t>(0x10000 / Seitenlaenge);
        std::vector<uint64_t> masken_ = std::vector<uint64_t>(Seitenlaenge);
    };
    struct Block {
        Masken Erste, Zweite;
        uint64_t Immer = 0, UeberMarken = 0;
    };
    class Leser;

    std::vector<const Fonts::LayoutTable::Lookup*> lookups_;
    std::vector<Schritt> schritte_;
    std::vector<Block> bloecke_;
};

} // namespace Tervan::Global::Text
