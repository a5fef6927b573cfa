#pragma once

#include "global/fonts/Tag.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <utility>
#include <vector>

namespace Tervan::Global::Text {

/// Which lookups the features of a `GSUB` or `GPOS` table name. Those of all scripts count, but not
/// what a font has for certain languages only: the text doesn't tell its language, and Hindi must
/// not come out in the letter forms of Marathi.
class Featureliste {
public:
    Featureliste() = default;
    /// `tabelle` is where the table begins in the font's bytes.
    Featureliste(std::span<const uint8_t> daten, size_t tabelle);
    /// Only what the font has for the first of these scripts that it knows. When it knows none, all count.
    Featureliste(std::span<const uint8_t> daten, size_t tabelle, std::span<const Fonts::Tag> schriften);

    /// The one of the scripts that was found.
    Fonts::Tag Schrift() const { return schrift_; }
    /// The lookups of these features, each once, in the font's order.
    std::vector<uint16_t> LookupsOf(std::span<const Fonts::Tag> features) const;

private:
    bool LiesSchrift(std::span<const uint8_t> daten, size_t tabelle, Fonts::Tag schrift);

    std::vector<std::pair<Fonts::Tag, uint16_t>> lookups_;
    Fonts::Tag schrift_;
};

} // namespace Tervan::Global::Text
