#pragma once

#include "basis/speicher/Bytes.h"

#include <vector>

namespace Tervan::Global::Fonts {

class Arbeitsvorrat;

/// Says by how much a number of a variable font changes in which region of the design
/// space. Normalised axis coordinates reach from -1 to 1. Entries are read when they are
/// asked for; a read beyond the data is a range error.
class ItemVariationStore {
public:
    static constexpr uint32_t NoVariation = 0xFFFFFFFF;

    /// The store begins at `ort`, the map from variation indices to its rows at `karte`; 0 when
    /// there is none. A format other than 1 raises an InvalidDataException that begins with `meldung`.
    ItemVariationStore(std::span<const uint8_t> daten, size_t ort, size_t karte,
                       const char16_t* meldung = u"ItemVariationStore: unbekanntes Format ");

    /// The change of one number, not rounded.
    double Delta(uint32_t index, std::span<const double> koordinaten, Arbeitsvorrat& vorrat) const;

    /// How strongly each region of a list counts; none for a list that does not exist.
    std::vector<double> Scalars(size_t liste, std::span<const double> koordinaten,
                                Arbeitsvorrat& vorrat) const;

private:
    double SupportScalar(size_t region, std::span<const double> koordinaten) const;
    size_t DatenOrt(size_t liste) const { return ort_ + BigEndian::U32(daten_, ort_ + 8 + 4 * liste); }

    std::span<const uint8_t> daten_;
    size_t ort_;
    size_t karte_;
    size_t dataCount_;
    size_t regionen_;
    size_t axisCount_;
    size_t regionCount_;
};

} // namespace Tervan::Global::Fonts
