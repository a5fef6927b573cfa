#pragma once

#include "basis/speicher/Bytes.h"
#include "global/fonts/Tag.h"

#include <span>
#include <vector>

namespace Tervan::Global::Fonts {

/// Writes font files.
class SfntWriter {
public:
    struct Table {
        Fonts::Tag Tag;
        std::span<const uint8_t> Data;
    };

    static constexpr uint32_t TrueTypeVersion = 0x00010000;
    static constexpr uint32_t CffVersion = Tag("OTTO").Wert();

    /// A complete font file of these tables, sorted, with fresh checksums.
    static Bytes Write(uint32_t version, std::vector<Table> tabellen);

    /// Each table begins at a multiple of four.
    static constexpr size_t Aufgerundet(size_t laenge) { return (laenge + 3) & ~size_t{3}; }
};

} // namespace Tervan::Global::Fonts
