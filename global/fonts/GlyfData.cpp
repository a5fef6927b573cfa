/*
 * Reads and writes the outlines of TrueType glyphs. Locate finds the bytes of a glyph through the
 * position table, and IsComposite tells whether they belong to SimpleGlyph::Read or to
 * CompositeReader, which steps through the components one by one. Read measures all data before it
 * decodes coordinates through bare pointers. Write puts out a plain form without short or repeated
 * entries, and WriteLoca the matching kind of position table.
 */
#include "global/fonts/GlyfData.h"

#include "basis/speicher/Bytes.h"
#include "global/fonts/Festkomma.h"

#include <algorithm>

namespace Tervan::Global::Fonts {

using BigEndian::Haenge;
using BigEndian::Lade;

namespace {

// Flags of the points of a simple glyph.
constexpr uint8_t XKurz = 0x02;
constexpr uint8_t YKurz = 0x04;
// The next byte says how many further points have the same flags.
constexpr uint8_t Wiederholt = 0x08;
// Has two meanings: for a short coordinate it is the plus sign, otherwise it says that the
// coordinate stays the same and takes no bytes.
constexpr uint8_t XGleichOderPositiv = 0x10;
constexpr uint8_t YGleichOderPositiv = 0x20;

// Must agree with what LiesKoordinaten consumes, because Read tests the length with these sums
// alone.
constexpr size_t Koordinatenbytes(uint8_t flags, uint8_t kurz, uint8_t gleich) {
    return flags & kurz ? 1 : flags & gleich ? 0 : 2;
}

/// Each coordinate is the difference to the one before. The caller has tested the length.
/// Coordinates have 16 bits; in a damaged glyph they wrap.
template <int GlyfPoint::*Achse, uint8_t Kurz, uint8_t GleichOderPositiv>
const uint8_t* LiesKoordinaten(std::span<GlyfPoint> punkte, const uint8_t* stelle) {
    int wert = 0;
    for (auto& punkt : punkte) {
        if (punkt.Flags & Kurz) {
            wert += punkt.Flags & GleichOderPositiv ? *stelle : -*stelle;
            stelle++;
        } else if (!(punkt.Flags & GleichOderPositiv)) {
            wert += Lade<int16_t>(stelle);
            stelle += 2;
        }
        // The wrapped value is carried on, so 32767 + 1 continues from -32768 and the int cannot
        // overflow.
        punkt.*Achse = wert = static_cast<int16_t>(wert);
    }
    return stelle;
}

} // namespace

// Nothing for a bad number or damaged positions, but an empty span for a glyph without an outline,
// whose start and end are equal.
std::optional<std::span<const uint8_t>> GlyfTables::Locate(int glyphe) const {
    size_t breite = HasLongLoca ? 4 : 2;
    size_t ort = static_cast<size_t>(glyphe) * breite;
    // Both the entry of the glyph and the one behind it must be there, as the latter gives the
    // end.
    if (glyphe < 0 || glyphe >= GlyphCount || Glyf.empty() || ort + 2 * breite > Loca.size())
        return {};
    auto stelle = [&](size_t i) -> size_t {
        // The short form stores half the position: 50 stands for byte 100.
        return HasLongLoca ? Lade<uint32_t>(&Loca[i]) : 2 * size_t{Lade<uint16_t>(&Loca[i])};
    };
    size_t anfang = stelle(ort);
    size_t ende = stelle(ort + breite);
    if (ende < anfang || ende > Glyf.size())
        return {};
    return Glyf.subspan(anfang, ende - anfang);
}

// The short form halves the positions, so they must be even and at most 131070.
std::vector<uint8_t> WriteLoca(std::span<const size_t> orte, bool lang) {
    std::vector<uint8_t> loca;
    loca.reserve(orte.size() * (lang ? 4 : 2));
    for (size_t ort : orte) {
        if (lang)
            Haenge<uint32_t>(loca, static_cast<uint32_t>(ort));
        else
            Haenge<uint16_t>(loca, static_cast<uint16_t>(ort / 2));
    }
    return loca;
}

// Returns false for damaged data and may then leave the members half filled. The contour count is
// read unsigned, so composite glyphs have to be sorted out before.
bool SimpleGlyph::Read(std::span<const uint8_t> daten, size_t hoechstens) {
    // With less than 10 bytes nothing is loaded; the next test asks for 12 and fails, so an empty
    // glyph is refused too.
    size_t konturen = daten.size() < 10 ? 0 : Lade<uint16_t>(daten.data());
    size_t ort = 10 + 2 * konturen;
    if (ort + 2 > daten.size())
        return false;
    EndPoints.resize(konturen);
    for (size_t i = 0; i < konturen; i++)
        EndPoints[i] = Lade<uint16_t>(&daten[10 + 2 * i]);
    size_t laenge = Lade<uint16_t>(&daten[ort]);
    ort += 2;
    // The last end point gives the number of points: ends 3 and 7 mean 8 points. The limit is
    // tested before memory is taken for them.
    size_t anzahl = konturen == 0 ? 0 : size_t{EndPoints.back()} + 1;
    if (anzahl > hoechstens || laenge > daten.size() - ort)
        return false;
    // A view into `daten`, which must live as long as the instructions are used.
    Instructions = daten.subspan(ort, laenge);
    ort += laenge;

    Points.resize(anzahl);
    size_t bytes = 0;
    for (size_t i = 0; i < anzahl;) {
        if (ort == daten.size())
            return false;
        uint8_t flags = daten[ort++];
        size_t oft = 1;
        if (flags & Wiederholt) {
            if (ort == daten.size())
                return false;
            // A repeat that runs past the last point is cut to the points that are left.
            oft = std::min<size_t>(1 + daten[ort++], anzahl - i);
        }
        bytes += oft * (Koordinatenbytes(flags, XKurz, XGleichOderPositiv) +
                        Koordinatenbytes(flags, YKurz, YGleichOderPositiv));
        for (; oft > 0; oft--)
            Points[i++].Flags = flags;
    }
    // This one test covers all coordinate reads below. Bytes left over at the end are allowed.
    if (bytes > daten.size() - ort)
        return false;
    // All x stand before all y, so the end of the first run is the start of the second.
    const uint8_t* y = LiesKoordinaten<&GlyfPoint::X, XKurz, XGleichOderPositiv>(Points, daten.data() + ort);
    LiesKoordinaten<&GlyfPoint::Y, YKurz, YGleichOderPositiv>(Points, y);
    return true;
}

void SimpleGlyph::Write(std::vector<uint8_t>& ziel) const {
    // Without points these are end iterators, which must not be read; the box is then all zeros.
    auto [links, rechts] = std::ranges::minmax_element(Points, {}, &GlyfPoint::X);
    auto [unten, oben] = std::ranges::minmax_element(Points, {}, &GlyfPoint::Y);
    bool leer = Points.empty();
    for (int wert : {static_cast<int>(EndPoints.size()), leer ? 0 : links->X, leer ? 0 : unten->Y,
                     leer ? 0 : rechts->X, leer ? 0 : oben->Y})
        Haenge<int16_t>(ziel, static_cast<int16_t>(wert));
    for (uint16_t ende : EndPoints)
        Haenge<uint16_t>(ziel, ende);
    Haenge<uint16_t>(ziel, static_cast<uint16_t>(Instructions.size()));
    ziel.insert(ziel.end(), Instructions.begin(), Instructions.end());

    // Clearing the other bits declares every coordinate as a full difference of 2 bytes, which is
    // how the loop below writes them.
    for (auto& punkt : Points)
        ziel.push_back(punkt.Flags & (GlyfPoint::IsOnCurve | GlyfPoint::Overlaps));
    for (int GlyfPoint::*achse : {&GlyfPoint::X, &GlyfPoint::Y}) {
        int voriger = 0;
        for (auto& punkt : Points) {
            // A difference may wrap and still be read back: from -20000 to 20000 it is 40000,
            // stored as -25536, and Read wraps the sum to 20000 again.
            Haenge<int16_t>(ziel, static_cast<int16_t>(punkt.*achse - voriger));
            voriger = punkt.*achse;
        }
    }
}

bool IsComposite(std::span<const uint8_t> daten) {
    return daten.size() >= 10 && Lade<int16_t>(daten.data()) < 0;
}

// Moves to the next component; false at the end or where the data is cut off. The members change
// only once a whole record fits, so after a failure they still hold the component before.
bool CompositeReader::Next() {
    if (abgeschnitten_ || !(Flags & MoreComponents))
        return false;
    // Set ahead of the tests, so that each early return leaves it set and later calls stop at
    // once.
    abgeschnitten_ = true;
    if (ort_ + 4 > daten_.size())
        return false;
    uint16_t flags = Lade<uint16_t>(&daten_[ort_]);
    size_t argumente = ArgumentBytes(flags);
    size_t skalierung = ScaleBytes(flags);
    if (ort_ + 4 + argumente + skalierung > daten_.size())
        return false;
    abgeschnitten_ = false;

    const uint8_t* stelle = &daten_[ort_];
    Flags = flags;
    GlyphId = Lade<uint16_t>(stelle + 2);
    // Offsets are signed, while point numbers are not.
    bool vorzeichen = flags & ArgsAreXY;
    auto argument = [&](size_t i) -> int {
        if (flags & ArgsAreWords)
            return vorzeichen ? Lade<int16_t>(stelle + 4 + 2 * i) : Lade<uint16_t>(stelle + 4 + 2 * i);
        return vorzeichen ? Lade<int8_t>(stelle + 4 + i) : Lade<uint8_t>(stelle + 4 + i);
    };
    Arg1 = argument(0);
    Arg2 = argument(1);

    Scale = daten_.subspan(ort_ + 4 + argumente, skalierung);
    // The scale has 0, 2, 4 or 8 bytes: none means 1, one number serves both axes, and YY is
    // otherwise the last, at byte 2 or 6.
    XX = skalierung == 0 ? 1 : F2Dot14(Scale, 0);
    YY = skalierung <= 2 ? XX : F2Dot14(Scale, skalierung - 2);
    XY = skalierung == 8 ? F2Dot14(Scale, 2) : 0;
    YX = skalierung == 8 ? F2Dot14(Scale, 4) : 0;
    ort_ += 4 + argumente + skalierung;
    return true;
}

} // namespace Tervan::Global::Fonts
