#pragma once

#include "basis/objekte/Wert.h"

#include <map>

namespace Tervan::UI::Layout {

/// Finds places for blocks of cells in a table, line by line. A line is a row of
/// the table or a column, whichever the table has a fixed length of.
///
/// What is taken is kept as bands of lines that are taken alike, so the size of a
/// block does not matter.
class Tabellenplaetze {
public:
    /// With a number of lines, blocks that begin behind the last one have no place.
    Tabellenplaetze(int64_t linienlaenge, std::optional<int64_t> linien)
        : laenge_(linienlaenge), linien_(linien) {}

    struct Stelle {
        int64_t Entlang, Linie;
    };
    struct Block {
        int32_t Entlang, Linie; // where it wants to stand; -1 for anywhere
        int32_t Laenge, Breite;
        TERVAN_VERBUND(Block, Entlang, Linie, Laenge, Breite)
    };

    /// Without asking whether there is something else.
    void Belege(Stelle stelle, const Block& block);
    /// Takes the first free place behind that of the last block that was free to stand anywhere. A wish that
    /// cannot be met, or not any more, is dropped.
    std::optional<Stelle> Platziere(const Block& block);

private:
    struct Strecke {
        int64_t Anfang, Ende;
    };
    using Strecken = std::vector<Strecke>; // in order, none touches another
    using Baender = std::map<int64_t, Strecken>;

    std::optional<int64_t> Suche(Block block);
    int64_t FreiAb(Stelle stelle, const Block& block) const;
    Baender::iterator TeileBand(int64_t linie);
    static void Vereinige(Strecken& strecken, Strecke neue);

    int64_t laenge_;
    std::optional<int64_t> linien_;
    Baender baender_{{0, {}}};
    int64_t naechste_ = 0; // cells are counted along the lines
    /// Where the search for such a block ended. What was taken stays taken, so the next one goes on there.
    std::unordered_map<Block, int64_t, WertHash> gesucht_;
};

} // namespace Tervan::UI::Layout
