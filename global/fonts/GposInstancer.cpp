/*
 * Makes a copy of the GPOS table in which variable anchors have their final coordinates for one
 * place in the design space. The layout is parsed from the font, while anchors are read and
 * changed in the copy; the shifts come from the variation store in GDEF. Each lookup subtable
 * leads to rows of anchor offsets, and each anchor is moved once and then marked as fixed. Without
 * a GPOS layout or a variation store the copy goes back unchanged.
 */
#include "global/fonts/GposInstancer.h"

#include "basis/zahlen/Arithmetik.h"
#include "global/fonts/Arbeitsvorrat.h"
#include "global/fonts/ItemVariationStore.h"
#include "global/fonts/LayoutTable.h"
#include "global/fonts/TrueTypeFont.h"

namespace Tervan::Global::Fonts {

using BigEndian::S16;
using BigEndian::Speichere;
using BigEndian::U16;
using BigEndian::U32;

namespace {

/// Moves the anchors in a copy of the table. Places count from the start of the table.
class Ankerlauf {
public:
    Ankerlauf(const TrueTypeFont& font, std::span<const double> koordinaten, std::vector<uint8_t>& tabelle)
        : tabelle_(tabelle), koordinaten_(koordinaten),
          speicher_(font.Bytes(), font.TableOffset("GDEF") + U32(font.Bytes(), font.TableOffset("GDEF") + 14),
                    0) {}

    void Bewege(int typ, size_t unter) {
        enum { Cursive = 3, MarkToBase, MarkToLigature, MarkToMark };
        // Each record holds an entry and an exit anchor, hence two offsets for every glyph.
        if (typ == Cursive)
            return Reihe(unter, unter + 6, 2 * size_t{U16(tabelle_, unter + 4)}, 2);
        if (typ < MarkToBase || typ > MarkToMark)
            return;
        const size_t klassen = U16(tabelle_, unter + 6);
        const size_t marken = unter + U16(tabelle_, unter + 8), halter = unter + U16(tabelle_, unter + 10);
        // A mark record is a class followed by an anchor offset. The row therefore starts 4 bytes
        // in, behind the count and the first class, and steps by 4.
        Reihe(marken, marken + 4, U16(tabelle_, marken), 4);
        const size_t anzahl = U16(tabelle_, halter);
        if (typ != MarkToLigature)
            return Reihe(halter, halter + 2, anzahl * klassen, 2);
        // Ligatures have one more level: each has its own table with a row of anchors for every
        // component, and offsets count from that table.
        for (size_t i = 0; i < anzahl; i++) {
            const size_t teile = halter + U16(tabelle_, halter + 2 + 2 * i);
            Reihe(teile, teile + 2, U16(tabelle_, teile) * klassen, 2);
        }
    }

private:
    /// Anchors whose offsets from `basis` stand from `ort` on, `schritt` bytes apart.
    void Reihe(size_t basis, size_t ort, size_t anzahl, size_t schritt) {
        // The number may be a product of two 16-bit counts from the font, so the whole row is
        // charged before the loop starts. An offset of 0 means that there is no anchor.
        vorrat_.Nimm(anzahl);
        for (; anzahl > 0; anzahl--, ort += schritt)
            if (const size_t anker = U16(tabelle_, ort))
                Anker(basis + anker);
    }

    void Anker(size_t ort) {
        constexpr int Fest = 1, Beweglich = 3;
        if (U16(tabelle_, ort) != Beweglich)
            return;
        for (size_t achse : {0, 1})
            if (const size_t geraet = U16(tabelle_, ort + 6 + 2 * achse)) {
                constexpr int Variation = 0x8000;
                // The same offset may lead to a device table for single pixel sizes. Only this
                // mark says that the first four bytes are an index into the variation store.
                if (U16(tabelle_, ort + geraet + 4) != Variation)
                    continue;
                const double weg = speicher_.Delta(U32(tabelle_, ort + geraet), koordinaten_, vorrat_);
                const size_t stelle = ort + 2 + 2 * achse;
                Speichere<int16_t>(&tabelle_[stelle],
                                   static_cast<int16_t>(GanzInt(RundeAuf(S16(tabelle_, stelle) + weg))));
            }
        // Has to come after both axes. An anchor reached a second time is then no longer of the
        // movable format, so its shift is not added twice.
        Speichere<uint16_t>(&tabelle_[ort], Fest); // several may share it
    }

    std::vector<uint8_t>& tabelle_;
    std::span<const double> koordinaten_;
    ItemVariationStore speicher_;
    Arbeitsvorrat vorrat_{10'000'000};
};

bool HatVariationen(const TrueTypeFont& font) {
    const auto gdef = font.Tabelle("GDEF");
    constexpr uint32_t Version = 0x10003;
    // The offset of the store occupies bytes 14 to 17 and exists only from version 1.3 on, so size
    // and version are asked before it is read.
    return gdef.size() >= 18 && U32(gdef, 0) >= Version && U32(gdef, 14) != 0;
}

} // namespace

std::vector<uint8_t> GposInstancer::Instantiate(const TrueTypeFont& font,
                                                std::span<const double> koordinaten) {
    const auto alte = font.Tabelle("GPOS");
    std::vector<uint8_t> neue(alte.begin(), alte.end());
    const auto aufbau = LayoutTable::Parse(font, "GPOS");
    if (!aufbau || !HatVariationen(font))
        return neue;
    // Those in front of a damage have moved.
    Sammler().Versuche([&] {
        // Built inside the attempt, because its constructor already reads from GDEF.
        Ankerlauf lauf(font, koordinaten, neue);
        // Subtable places count from the start of the font, but the copy begins with the table, so
        // the table's offset is taken off.
        for (const auto& lookup : aufbau->Lookups())
            for (const uint32_t unter : lookup.SubOffsets)
                lauf.Bewege(lookup.Type, unter - font.TableOffset("GPOS"));
    });
    return neue;
}

} // namespace Tervan::Global::Fonts
