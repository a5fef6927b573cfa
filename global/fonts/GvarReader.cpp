/*
 * Works out how far the points of a glyph move at fixed design coordinates, by adding up the
 * weighted deltas of its tuples. The constructor computes the weights of the shared tuples once.
 * For each glyph, ComputeDeltas walks two places side by side, the tuple headers and the packed
 * data behind them, and leaves out tuples of weight zero. If a tuple names only some points, the
 * others on their contours are interpolated before the weighted sum. The buffers are members and
 * are overwritten by the next call.
 */
#include "global/fonts/GvarReader.h"

#include "global/fonts/Festkomma.h"

#include <algorithm>

namespace Tervan::Global::Fonts {

using BigEndian::Lade;
using BigEndian::U16;
using BigEndian::U32;
using BigEndian::U8;

namespace {

// Flags of a tuple's index.
constexpr int EigenerGipfel = 0x8000;
constexpr int MitGrenzen = 0x4000;
constexpr int EigenePunkte = 0x2000;

/// What a point moves by that lies between two others whose deltas are known, on one axis.
class Zwischenwert {
public:
    // Takes the two neighbours in either order. With 10 at place 100 and 30 at place 200 the slope
    // is 0.2: place 150 gets 20, place 50 gets 10 and place 250 gets 30.
    Zwischenwert(int ort1, double delta1, int ort2, double delta2)
        : ort1_(ort1), ort2_(ort2), delta1_(delta1), delta2_(delta2) {
        if (ort1_ > ort2_) {
            std::swap(ort1_, ort2_);
            std::swap(delta1_, delta2_);
        }
        // Neighbours at the same place give no slope to divide by. They pass on their delta if
        // they agree, and otherwise 0.
        if (ort1_ == ort2_)
            delta1_ = delta2_ = delta1 == delta2 ? delta1 : 0;
        else
            steigung_ = (delta2_ - delta1_) / (ort2_ - ort1_);
    }
    double Bei(int ort) const {
        return ort <= ort1_ ? delta1_ : ort >= ort2_ ? delta2_ : delta1_ + steigung_ * (ort - ort1_);
    }

private:
    int ort1_, ort2_;
    double delta1_, delta2_;
    double steigung_ = 0;
};

/// Gives the untouched points of a contour what lies between their touched neighbours.
void InterpolateContour(std::span<const GlyfPoint> punkte, std::span<GvarReader::Delta> deltas,
                        std::span<const uint8_t> beruehrt) {
    size_t anzahl = punkte.size();
    size_t erster = static_cast<size_t>(std::find(beruehrt.begin(), beruehrt.end(), 1) - beruehrt.begin());
    if (erster == anzahl)
        return;
    // Once round the contour, from one touched point to the next.
    for (size_t von = erster, schritte = 0; schritte < anzahl;) {
        size_t bis = von;
        do {
            bis = bis + 1 == anzahl ? 0 : bis + 1;
            schritte++;
        } while (!beruehrt[bis]);
        size_t i = von + 1 == anzahl ? 0 : von + 1;
        if (i != bis) {
            Zwischenwert x(punkte[von].X, deltas[von].X, punkte[bis].X, deltas[bis].X);
            Zwischenwert y(punkte[von].Y, deltas[von].Y, punkte[bis].Y, deltas[bis].Y);
            for (; i != bis; i = i + 1 == anzahl ? 0 : i + 1)
                deltas[i] = {x.Bei(punkte[i].X), y.Bei(punkte[i].Y)};
        }
        von = bis;
    }
}

} // namespace

// Keeps views of the font and the coordinates, not copies; both must outlive the reader.
GvarReader::GvarReader(std::span<const uint8_t> daten, size_t ort, std::span<const double> koordinaten,
                       int glyphCount)
    : daten_(daten), koordinaten_(koordinaten), offsets_(ort + 20), langeOffsets_(U16(daten, ort + 14) & 1),
      glyphen_(std::min<size_t>(U16(daten, ort + 12), static_cast<size_t>(glyphCount))),
      deltas_(ort + U32(daten, ort + 16)), tupel_(ort + U32(daten, ort + 8)) {
    // The length of every tuple follows from the number of coordinates, so a different number of
    // axes would shift all later reads.
    if (U16(daten, ort + 4) != koordinaten.size())
        throw ArgumentOutOfRangeException(u"koordinaten");
    size_t anzahl = U16(daten, ort + 6);
    Ausschnitt(daten, tupel_, anzahl * Tupellaenge());
    for (size_t i = 0; i < anzahl; i++)
        gemeinsame_.push_back(Scalar(tupel_ + i * Tupellaenge(), 0));
}

std::span<const GvarReader::Delta> GvarReader::ComputeDeltas(int glyphe, std::span<const GlyfPoint> punkte,
                                                             std::span<const uint16_t> enden,
                                                             Arbeitsvorrat& vorrat) {
    summe_.assign(punkte.size(), {});
    size_t i = static_cast<size_t>(glyphe);
    if (i >= glyphen_)
        return summe_;
    // Short offsets are stored halved: 50 stands for byte 100. The end is the next glyph's offset,
    // and a glyph without data keeps the zero deltas set above.
    size_t anfang = langeOffsets_ ? U32(daten_, offsets_ + 4 * i) : 2 * size_t{U16(daten_, offsets_ + 2 * i)};
    size_t ende =
        langeOffsets_ ? U32(daten_, offsets_ + 4 * i + 4) : 2 * size_t{U16(daten_, offsets_ + 2 * i + 2)};
    if (anfang >= ende)
        return summe_;

    size_t kopf = deltas_ + anfang;
    size_t inhalt = kopf + U16(daten_, kopf + 2);
    int anzahl = U16(daten_, kopf);
    kopf += 4;
    gemeinsamePunkte_.clear();
    // Shared point numbers stand in front of the data of the first tuple, and reading them moves
    // `inhalt` there.
    if (anzahl & 0x8000)
        ReadPointNumbers(inhalt, gemeinsamePunkte_);
    vorrat.Nimm(gemeinsamePunkte_.size());
    for (anzahl &= 0x0FFF; anzahl > 0; anzahl--) {
        size_t laenge = U16(daten_, kopf);
        int index = U16(daten_, kopf + 2);
        kopf += 4;
        // Needed even for tuples that turn out not to count, because it moves `kopf` to the next
        // header.
        double faktor = LiesFaktor(index, kopf);
        size_t stelle = inhalt;
        // The next tuple is found by the stated length, not by how much of this one is read.
        inhalt += laenge;
        vorrat.Nimm(1 + koordinaten_.size());
        if (faktor == 0)
            continue;
        if (index & EigenePunkte)
            ReadPointNumbers(stelle, eigenePunkte_);
        auto& nummern = index & EigenePunkte ? eigenePunkte_ : gemeinsamePunkte_;
        vorrat.Nimm(punkte.size() + nummern.size());
        // Must have its final size before the deltas are read, since that size tells
        // ReadPackedDeltas when to stop. All X values come first, then all Y values.
        gelesene_.resize(nummern.empty() ? punkte.size() : nummern.size());
        ReadPackedDeltas<&Delta::X>(stelle);
        ReadPackedDeltas<&Delta::Y>(stelle);
        AccumulateTuple(punkte, enden, nummern, faktor);
    }
    return summe_;
}

// A header may be followed by a peak, then by the starts and the ends of the area. With two axes
// each takes 4 bytes, so a header with all three moves `kopf` by 12.
double GvarReader::LiesFaktor(int index, size_t& kopf) const {
    size_t nummer = static_cast<size_t>(index & 0x0FFF);
    size_t gipfel = tupel_ + nummer * Tupellaenge();
    if (index & EigenerGipfel) {
        gipfel = kopf;
        kopf += Tupellaenge();
    } else if (nummer >= gemeinsame_.size()) {
        WirfLesenJenseits();
    }
    if (index & MitGrenzen) {
        kopf += 2 * Tupellaenge();
        return Scalar(gipfel, kopf - 2 * Tupellaenge());
    }
    return index & EigenerGipfel ? Scalar(gipfel, 0) : gemeinsame_[nummer];
}

double GvarReader::Scalar(size_t gipfel, size_t grenzen) const {
    double faktor = 1;
    for (size_t i = 0; i < koordinaten_.size(); i++) {
        double spitze = F2Dot14(daten_, gipfel + 2 * i);
        double hier = koordinaten_[i];
        // An axis with peak 0 has no say, and at the peak itself the factor stays as it is.
        if (spitze == 0 || hier == spitze)
            continue;
        double anfang = grenzen ? F2Dot14(daten_, grenzen + 2 * i) : std::min(spitze, 0.0);
        double ende = grenzen ? F2Dot14(daten_, grenzen + Tupellaenge() + 2 * i) : std::max(spitze, 0.0);
        if (hier < anfang || hier > ende)
            return 0;
        // Rises from 0 at the start to 1 at the peak and falls to 0 at the end; the axes multiply.
        // From 0.25 over 0.5 to 1, the place 0.75 gives 0.25 / 0.5 = 0.5.
        double weg = hier < spitze ? hier - anfang : ende - hier;
        double ganz = hier < spitze ? spitze - anfang : ende - spitze;
        if (ganz != 0)
            faktor *= weg / ganz;
    }
    return faktor;
}

void GvarReader::ReadPointNumbers(size_t& ort, Punktnummern& nummern) const {
    nummern.clear();
    size_t anzahl = U8(daten_, ort++);
    // The high bit announces a second byte: 0x81 0x05 is 0x105, or 261 points.
    if (anzahl & 0x80)
        anzahl = (anzahl & 0x7F) << 8 | U8(daten_, ort++);
    // Numbers are stored as differences, and the sum runs on across runs. The bytes 3, 1, 4 give
    // the points 3, 4 and 8.
    uint32_t nummer = 0;
    while (nummern.size() < anzahl) {
        int lauf = U8(daten_, ort++);
        size_t breite = lauf & 0x80 ? 2 : 1;
        size_t laenge = std::min(size_t(lauf & 0x7F) + 1, anzahl - nummern.size());
        for (; laenge > 0; laenge--, ort += breite)
            nummern.push_back(nummer += breite == 2 ? U16(daten_, ort) : U8(daten_, ort));
    }
}

template <double GvarReader::Delta::*Achse>
void GvarReader::ReadPackedDeltas(size_t& ort) {
    for (size_t i = 0; i < gelesene_.size();) {
        // The low six bits hold the length less one, the upper two the width. 0x82 stands for
        // three zeros without further bytes, 0x41 for two 16-bit values.
        int lauf = U8(daten_, ort++);
        size_t ende = std::min(i + size_t(lauf & 0x3F) + 1, gelesene_.size());
        size_t breite = lauf & 0x80 ? 0 : lauf & 0x40 ? 2 : 1;
        // Lade gets a bare pointer, so the stretch is cut out as a whole before any value is
        // loaded.
        const uint8_t* stelle = Ausschnitt(daten_, ort, (ende - i) * breite).data();
        ort += (ende - i) * breite;
        for (; i < ende; i++, stelle += breite)
            gelesene_[i].*Achse = breite == 0   ? 0
                                  : breite == 2 ? Lade<int16_t>(stelle)
                                                : Lade<int8_t>(stelle);
    }
}

void GvarReader::AccumulateTuple(std::span<const GlyfPoint> punkte, std::span<const uint16_t> enden,
                                 const Punktnummern& nummern, double faktor) {
    auto addiere = [&](std::span<const Delta> deltas) {
        for (size_t i = 0; i < summe_.size(); i++) {
            summe_[i].X += faktor * deltas[i].X;
            summe_[i].Y += faktor * deltas[i].Y;
        }
    };
    // No numbers means that `gelesene_` already holds one delta for each point.
    if (nummern.empty())
        return addiere(gelesene_);

    verteilte_.assign(punkte.size(), {});
    beruehrt_.assign(punkte.size(), 0);
    for (size_t k = 0; k < nummern.size(); k++) {
        if (nummern[k] >= punkte.size())
            continue;
        // If a point is named twice, its last delta counts.
        verteilte_[nummern[k]] = gelesene_[k];
        beruehrt_[nummern[k]] = 1;
    }
    size_t anfang = 0;
    for (size_t letzter : enden) {
        if (letzter >= punkte.size())
            break;
        if (letzter >= anfang) {
            size_t laenge = letzter + 1 - anfang;
            // Works on this tuple's deltas alone and on the points as given, not as moved by
            // earlier tuples.
            InterpolateContour(punkte.subspan(anfang, laenge), std::span(verteilte_).subspan(anfang, laenge),
                               std::span(beruehrt_).subspan(anfang, laenge));
        }
        anfang = letzter + 1;
    }
    // Points behind the last contour went through no interpolation, so unless named they add 0.
    addiere(verteilte_);
}

} // namespace Tervan::Global::Fonts
