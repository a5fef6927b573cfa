#pragma once

#include "global/fonts/Arbeitsvorrat.h"
#include "global/fonts/GlyfData.h"

namespace Tervan::Global::Fonts {

/// Says by how much the points of each glyph move at one place in the design space.
class GvarReader {
public:
    /// `daten` is the whole font, `ort` where its `gvar` table begins.
    GvarReader(std::span<const uint8_t> daten, size_t ort, std::span<const double> koordinaten,
               int glyphCount);

    struct Delta {
        double X = 0, Y = 0;
    };
    /// One delta for each point, valid until the next call. `enden` are the last points of
    /// the contours; points beyond them move only if the font names them.
    std::span<const Delta> ComputeDeltas(int glyphe, std::span<const GlyfPoint> punkte,
                                         std::span<const uint16_t> enden, Arbeitsvorrat& vorrat);

private:
    /// The points that a tuple names; none stand for all points.
    using Punktnummern = std::vector<uint32_t>;

    size_t Tupellaenge() const { return 2 * koordinaten_.size(); }
    /// How much a tuple counts here. It has its peak at `gipfel`, and an area of its own
    /// at `grenzen` unless that is 0.
    double Scalar(size_t gipfel, size_t grenzen) const;
    /// The same for a tuple header; moves `kopf` behind what belongs to it.
    double LiesFaktor(int index, size_t& kopf) const;
    void ReadPointNumbers(size_t& ort, Punktnummern& nummern) const;
    template <double Delta::*Achse>
    void ReadPackedDeltas(size_t& ort);
    void AccumulateTuple(std::span<const GlyfPoint> punkte, std::span<const uint16_t> enden,
                         const Punktnummern& nummern, double faktor);

    std::span<const uint8_t> daten_;
    std::span<const double> koordinaten_;
    size_t offsets_;
    bool langeOffsets_;
    size_t glyphen_;
    size_t deltas_;
    size_t tupel_;
    /// How much each of the tuples counts that many glyphs refer to.
    std::vector<double> gemeinsame_;

    // Memory that is used again for every glyph.
    std::vector<Delta> summe_, gelesene_, verteilte_;
    std::vector<uint8_t> beruehrt_;
    Punktnummern gemeinsamePunkte_, eigenePunkte_;
};

} // namespace Tervan::Global::Fonts
