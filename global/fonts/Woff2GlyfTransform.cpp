/*
 * Turns the `glyf` table from the transformed form of WOFF2 back into plain `glyf` and `loca`. The
 * constructor cuts the input into seven streams and the bitmaps; Rebuild then walks the glyphs
 * once, and each takes its share from the streams. The streams carry no index, so reads must come
 * in exactly the stored order: one too many or too few shifts everything after it. All output
 * grows in one buffer, whose size before each glyph becomes that glyph's `loca` entry.
 */
#include "global/fonts/Woff2GlyfTransform.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/speicher/Bytes.h"
#include "global/fonts/GlyfData.h"

#include <algorithm>

namespace Tervan::Global::Fonts {

using BigEndian::Haenge;
using BigEndian::Lade;
using BigEndian::U16;
using BigEndian::U32;

namespace {

// Counts from the highest bit of each byte: i = 9 tests 0x40 in byte 1. Past the end of the map
// the answer is false, so an empty overlap bitmap marks no glyph.
bool Bit(std::span<const uint8_t> karte, size_t i) {
    return i / 8 < karte.size() && karte[i / 8] & (0x80 >> i % 8);
}

struct Schritt {
    int Dx, Dy;
};

/// How many bytes follow a point's flags; their lowest seven bits tell.
constexpr size_t Punktbytes(int flags) { return flags < 84 ? 1 : flags < 120 ? 2 : flags < 124 ? 3 : 4; }

/// The way from the point before. The flags give the signs and the size of both numbers.
Schritt DecodeTriplet(int flags, const uint8_t* b) {
    // Odd means plus, even means minus. Bit 0 of the flags signs a lone step or Dx, bit 1 signs Dy
    // where both are given.
    auto mit = [](int vorzeichen, int wert) { return vorzeichen & 1 ? wert : -wert; };
    if (flags < 10)
        return {0, mit(flags, ((flags & 14) << 7) + b[0])};
    if (flags < 20)
        return {mit(flags, (((flags - 10) & 14) << 7) + b[0]), 0};
    if (flags < 84) {
        // Flags 47 with byte 0x25: art is 27, so Dx = 1 + 16 + 2 = 19 and Dy = 1 + 32 + 5 = 38,
        // both positive.
        int art = flags - 20;
        return {mit(flags, 1 + (art & 0x30) + (b[0] >> 4)),
                mit(flags >> 1, 1 + ((art & 0x0C) << 2) + (b[0] & 15))};
    }
    if (flags < 120) {
        // Flags 101: art is 17, so both high parts are 256, giving Dx = 257 + b[0] and Dy = -(257
        // + b[1]).
        int art = flags - 84;
        return {mit(flags, 1 + (art / 12 << 8) + b[0]), mit(flags >> 1, 1 + (art % 12 >> 2 << 8) + b[1])};
    }
    if (flags < 124)
        return {mit(flags, (b[0] << 4) + (b[1] >> 4)), mit(flags >> 1, ((b[1] & 15) << 8) + b[2])};
    return {mit(flags, Lade<uint16_t>(b)), mit(flags >> 1, Lade<uint16_t>(b + 2))};
}

} // namespace

// Streams ---------------------------------------------------------------------------

std::span<const uint8_t> Woff2GlyfTransform::Reader::Bytes(size_t anzahl) {
    // Compares by subtraction, since ort_ + anzahl could wrap for a huge count.
    if (ende_ - ort_ < anzahl)
        throw InvalidDataException(u"WOFF2: Teilstrom zu kurz.");
    ort_ += anzahl;
    return Ausschnitt(tabelle_, ort_ - anzahl, anzahl);
}

int16_t Woff2GlyfTransform::Reader::S16() { return Lade<int16_t>(Bytes(2).data()); }

size_t Woff2GlyfTransform::Reader::Read255() {
    uint8_t erstes = Byte();
    // 0 to 252 stand for themselves. 255 followed by 10 gives 263, 254 followed by 10 gives 516,
    // and 253 announces a plain 16-bit number.
    if (erstes == 253)
        return Lade<uint16_t>(Bytes(2).data());
    return erstes == 254 ? Byte() + 506 : erstes == 255 ? Byte() + 253 : erstes;
}

Woff2GlyfTransform::Woff2GlyfTransform(std::span<const uint8_t> umgeformt) {
    bool mitUeberlappung = U16(umgeformt, 2) & 1;
    glyphCount_ = U16(umgeformt, 4);
    indexFormat_ = U16(umgeformt, 6);
    size_t ort = 36;
    size_t feld = 8;
    // The list has the order in which the streams lie in the file; their lengths fill bytes 8 to
    // 35 of the header.
    for (Reader* strom : {&nContour_, &nPoints_, &flag_, &glyph_, &composite_, &bbox_, &instruction_}) {
        size_t laenge = U32(umgeformt, feld);
        *strom = Reader(umgeformt, ort, laenge);
        ort += laenge;
        feld += 4;
    }
    size_t glyphen = static_cast<size_t>(glyphCount_);
    // The bitmap heads the bounding box stream and must be taken before any box. It is padded to
    // four bytes: 33 glyphs take 8, while the overlap bitmap below takes 5.
    bboxBitmap_ = bbox_.Bytes((glyphen + 31) / 32 * 4);
    if (mitUeberlappung)
        overlapBitmap_ = Ausschnitt(umgeformt, ort, (glyphen + 7) / 8);
}

// Glyphs ------------------------------------------------------------------------------

Woff2GlyfTransform::Tables Woff2GlyfTransform::Rebuild(std::span<const uint8_t> umgeformt,
                                                       size_t hoechstens) {
    Woff2GlyfTransform strom(umgeformt);
    std::vector<size_t> orte;
    for (size_t i = 0; i < static_cast<size_t>(strom.glyphCount_); i++) {
        orte.push_back(strom.aus_.size());
        int konturen = strom.nContour_.S16();
        if (konturen > 0)
            strom.EmitSimpleGlyph(static_cast<size_t>(konturen), Bit(strom.bboxBitmap_, i),
                                  Bit(strom.overlapBitmap_, i));
        else if (konturen < 0)
            strom.EmitCompositeGlyph();
        // Short `loca` entries hold half the offset, so each glyph must start at an even one. A
        // glyph without contours adds nothing and shares its offset with the next.
        strom.aus_.resize((strom.aus_.size() + 1) & ~size_t{1});
        if (strom.aus_.size() > hoechstens)
            throw InvalidDataException(u"WOFF2: entpackte sfnt-Datei zu gross.");
    }
    orte.push_back(strom.aus_.size());

    // Half of 0x20000 no longer fits 16 bits, so the long format takes over. Callers must go by
    // the returned IndexFormat.
    Tables tabellen{.IndexFormat =
                        strom.indexFormat_ == 0 && orte.back() >= 0x20000 ? 1 : strom.indexFormat_};
    tabellen.Loca = WriteLoca(orte, tabellen.IndexFormat != 0);
    tabellen.Glyf = std::move(strom.aus_);
    return tabellen;
}

void Woff2GlyfTransform::EmitSimpleGlyph(size_t konturen, bool mitRahmen, bool ueberlappt) {
    SimpleGlyph glyphe;
    size_t anzahl = 0;
    // Counts of 4 and 3 points give the end points 3 and 6.
    for (size_t i = 0; i < konturen; i++)
        glyphe.EndPoints.push_back(static_cast<uint16_t>((anzahl += nPoints_.Read255()) - 1));

    // Grows point by point: the counts are only what the file claims.
    int16_t x = 0, y = 0;
    for (size_t i = 0; i < anzahl; i++) {
        int flags = flag_.Byte();
        auto schritt = DecodeTriplet(flags & 0x7F, glyph_.Bytes(Punktbytes(flags & 0x7F)).data());
        x = static_cast<int16_t>(x + schritt.Dx);
        y = static_cast<int16_t>(y + schritt.Dy);
        uint8_t aufKurve = flags & 0x80 ? 0 : GlyfPoint::IsOnCurve;
        uint8_t ueberlappung = ueberlappt && i == 0 ? GlyfPoint::Overlaps : 0;
        glyphe.Points.push_back({x, y, static_cast<uint8_t>(aufKurve | ueberlappung)});
    }
    // The length follows the glyph's last point in the same stream, so this has to wait for the
    // loop.
    glyphe.Instructions = instruction_.Bytes(glyph_.Read255());

    size_t anfang = aus_.size();
    glyphe.Write(aus_);
    // The stored box overwrites the one at offset 2, behind the 16-bit contour count.
    if (mitRahmen)
        std::ranges::copy(bbox_.Bytes(8), aus_.begin() + static_cast<ptrdiff_t>(anfang) + 2);
}

void Woff2GlyfTransform::EmitCompositeGlyph() {
    Haenge<int16_t>(aus_, -1);
    Kopiere(bbox_.Bytes(8));
    bool mitAnweisungen = false;
    // Starts with the flag set, so that at least one component is read.
    for (int flags = CompositeReader::MoreComponents; flags & CompositeReader::MoreComponents;) {
        auto kopf = composite_.Bytes(4);
        flags = Lade<uint16_t>(kopf.data());
        mitAnweisungen |= (flags & CompositeReader::HasInstructions) != 0;
        Kopiere(kopf);
        Kopiere(composite_.Bytes(CompositeReader::ArgumentBytes(flags) + CompositeReader::ScaleBytes(flags)));
    }
    if (!mitAnweisungen)
        return;
    // Only present if some component asked for instructions; reading it regardless would upset the
    // glyphs that follow.
    size_t laenge = glyph_.Read255();
    Haenge<uint16_t>(aus_, static_cast<uint16_t>(laenge));
    Kopiere(instruction_.Bytes(laenge));
}

void Woff2GlyfTransform::Kopiere(std::span<const uint8_t> bytes) {
    aus_.insert(aus_.end(), bytes.begin(), bytes.end());
}

} // namespace Tervan::Global::Fonts
