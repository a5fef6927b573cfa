#pragma once

#include "basis/Bytes.h"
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

    /// The twelve bytes in front of the table directory.
    static void WriteHeader(std::span<uint8_t> ziel, uint32_t version, size_t tabellen);
    /// Sum of the data as 32-bit numbers, the last one filled up with zeros.
    static uint32_t Checksum(std::span<const uint8_t> daten);
    /// Each table begins at a multiple of four.
    static constexpr size_t Aufgerundet(size_t laenge) { return (laenge + 3) & ~size_t{3}; }
};

} // namespace Tervan::Global::Fonts
