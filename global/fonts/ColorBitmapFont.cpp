/*
 * Finds the PNG picture of a glyph in a font. A search lists the strikes of a table, sorts them by
 * their distance from the wanted size and asks one after the other until a picture turns up.
 * `CBLC` with `CBDT` comes first, `sbix` only if that gave nothing. One Arbeitsvorrat is shared by
 * all strikes of both searches, so the work for a glyph stays bounded however the tables are
 * linked.
 */
#include "global/fonts/ColorBitmapFont.h"

#include "basis/fehler/Ausnahme.h"
#include "global/fonts/Arbeitsvorrat.h"
#include "global/fonts/TrueTypeFont.h"

#include <algorithm>
#include <cmath>

namespace Tervan::Global::Fonts {

using BigEndian::S16;
using BigEndian::S8;
using BigEndian::U16;
using BigEndian::U32;
using BigEndian::U8;

namespace {

/// For one glyph: sizes, index entries and references that may be looked at.
constexpr size_t HoechstensSchritte = 1'000'000;

/// All pictures for one text size; `Ort` counts from the start of its table.
struct Strike {
    size_t Ort;
    // May end in one half for `CBLC`, where it is the mean of two bytes.
    double Ppem;
};

/// In the order of the font. Ends where the table ends.
std::vector<Strike> CbdtStrikes(std::span<const uint8_t> cblc) {
    std::vector<Strike> strikes;
    size_t anzahl = U32(cblc, 4);
    // Records have 48 bytes. Sizes of 109 and 110 in the two directions count as 109.5.
    for (size_t ort = 8; anzahl > 0 && ort + 48 <= cblc.size(); anzahl--, ort += 48)
        strikes.push_back({ort, (cblc[ort + 44] + cblc[ort + 45]) * 0.5});
    return strikes;
}

std::vector<Strike> SbixStrikes(std::span<const uint8_t> sbix) {
    std::vector<Strike> strikes;
    size_t anzahl = U32(sbix, 4);
    // A strike whose header of 4 bytes does not fit into the table is left out; those behind it
    // are still read.
    for (size_t satz = 8; anzahl > 0 && satz + 4 <= sbix.size(); anzahl--, satz += 4)
        if (size_t ort = U32(sbix, satz); ort + 4 <= sbix.size())
            strikes.push_back({ort, static_cast<double>(U16(sbix, ort))});
    return strikes;
}

// `teil` must lie within the bytes of this font, since its place is found by subtracting pointers.
Bytes AlsBytes(const TrueTypeFont& font, std::span<const uint8_t> teil) {
    return font.Bytes().Teil(static_cast<size_t>(teil.data() - font.Bytes().data()), teil.size());
}

// CBLC and CBDT: an index, and the pictures ------------------------------------------

/// `masse` begins with height, width, both bearings and the advance; a length and the
/// picture itself are at the start of `daten`.
ColorBitmapGlyph CbdtBild(const TrueTypeFont& font, std::span<const uint8_t> masse,
                          std::span<const uint8_t> daten) {
    // The vertical bearing goes from the origin up to the top edge, so the height is taken off to
    // get the lower edge: a bearing of 101 and a height of 128 give -27.
    return {
        .Png = AlsBytes(font, Ausschnitt(daten, 4, U32(daten, 0))),
        .Width = U8(masse, 1),
        .Height = U8(masse, 0),
        .OffsetX = S8(masse, 2),
        .OffsetY = S8(masse, 3) - U8(masse, 0),
        .Advance = U8(masse, 4),
    };
}

/// The picture of the k-th glyph of the index subtable at `unter`.
std::optional<ColorBitmapGlyph> CbdtBild(const TrueTypeFont& font, size_t unter, size_t k) {
    auto cblc = font.Tabelle("CBLC");
    int indexFormat = U16(cblc, unter);
    // Both stay 0 for an index format not handled here, and the check for an empty range then
    // reports no picture.
    size_t anfang = 0, ende = 0;
    if (indexFormat == 1) {
        // Each entry is the start of one picture, and the next entry is its end. Two equal entries
        // mean that the glyph has no picture.
        anfang = U32(cblc, unter + 8 + 4 * k);
        ende = U32(cblc, unter + 12 + 4 * k);
    } else if (indexFormat == 2) { // all of one length
        // With a length of 100, the glyph with k = 3 has the bytes 300 to 399.
        anfang = U32(cblc, unter + 8) * k;
        ende = anfang + U32(cblc, unter + 8);
    } else if (indexFormat == 3) {
        anfang = U16(cblc, unter + 8 + 2 * k);
        ende = U16(cblc, unter + 10 + 2 * k);
    }
    if (anfang >= ende)
        return {};
    auto bild = Ausschnitt(font.Tabelle("CBDT"), U32(cblc, unter + 4) + anfang, ende - anfang);
    int bildFormat = U16(cblc, unter + 2);
    if (bildFormat == 17 || bildFormat == 18) {
        // The picture comes behind 5 or 8 bytes of metrics. CbdtBild needs only the first five,
        // which are laid out alike in both.
        size_t masse = bildFormat == 17 ? 5 : 8;
        return CbdtBild(font, bild, Ausschnitt(bild, masse, bild.size() - masse));
    }
    if (bildFormat != 19 || indexFormat != 2)
        return {};
    // Format 19 stores no metrics with the picture. They stand once for all glyphs in the index
    // subtable, behind its header of 8 bytes and the common length of 4.
    auto gemeinsam = CbdtBild(font, Ausschnitt(cblc, unter + 12, 8), bild);
    gemeinsam.Advance = 0;
    return gemeinsam;
}

std::optional<ColorBitmapGlyph> CbdtBild(const TrueTypeFont& font, const Strike& strike, int glyphe,
                                         Arbeitsvorrat& vorrat) {
    auto cblc = font.Tabelle("CBLC");
    // Glyphs outside the range of the strike are turned away before the list is searched and
    // without using up the Arbeitsvorrat.
    if (glyphe < U16(cblc, strike.Ort + 40) || glyphe > U16(cblc, strike.Ort + 42))
        return {};
    size_t liste = U32(cblc, strike.Ort);
    size_t anzahl = U32(cblc, strike.Ort + 8);
    for (size_t satz = liste; anzahl > 0 && satz + 8 <= cblc.size(); anzahl--, satz += 8) {
        vorrat.Nimm();
        int erste = U16(cblc, satz);
        // Counts from the start of the list, not from that of the table.
        size_t unter = liste + U32(cblc, satz + 4);
        // The first entry that covers the glyph decides, even if it has no picture for it. The
        // place in the subtable counts from the first glyph of the entry.
        if (glyphe >= erste && glyphe <= U16(cblc, satz + 2) && unter + 8 <= cblc.size())
            return CbdtBild(font, unter, static_cast<size_t>(glyphe - erste));
    }
    return {};
}

// sbix: a list of glyphs for each size -------------------------------------------------

std::optional<ColorBitmapGlyph> SbixBild(const TrueTypeFont& font, const Strike& strike, int glyphe,
                                         Arbeitsvorrat& vorrat) {
    constexpr uint8_t PngAnfang[] = {0x89, 'P', 'N', 'G', '\r', '\n', 0x1A, '\n'};
    auto sbix = font.Tabelle("sbix");
    // A glyph may refer to another one; no chain without a loop is longer than there are glyphs.
    for (int rest = font.GlyphCount(); rest > 0 && glyphe < font.GlyphCount(); rest--) {
        vorrat.Nimm();
        // Offsets of 4 bytes follow the 4 bytes of the strike header: glyph 10 has its start at 44
        // and its end at 48.
        size_t feld = strike.Ort + 4 + 4 * static_cast<size_t>(glyphe);
        size_t anfang = U32(sbix, feld);
        size_t ende = U32(sbix, feld + 4);
        // Two bearings and a tag take 8 bytes before the data; anything shorter is a glyph without
        // a picture.
        if (ende < anfang + 8)
            return {};
        auto satz = Ausschnitt(sbix, strike.Ort + anfang, ende - anfang);
        auto daten = satz.subspan(8);
        // The data is the number of another glyph in the same strike. The loop condition checks
        // that number before it is used.
        if (U32(satz, 4) == Tag("dupe").Wert() && daten.size() >= 2) {
            glyphe = U16(daten, 0);
            continue;
        }
        // 24 bytes reach just to the end of the height in the first chunk, so both sizes below can
        // be read. Pictures of other kinds keep the size 0 and are dropped.
        bool png = U32(satz, 4) == Tag("png ").Wert() && daten.size() >= 24 &&
                   std::ranges::equal(daten.first(8), PngAnfang) && U32(daten, 12) == Tag("IHDR").Wert();
        int32_t breite = png ? BigEndian::S32(daten, 16) : 0;
        int32_t hoehe = png ? BigEndian::S32(daten, 20) : 0;
        if (breite <= 0 || hoehe <= 0)
            return {};
        return ColorBitmapGlyph{.Png = AlsBytes(font, daten),
                                .Width = breite,
                                .Height = hoehe,
                                .OffsetX = S16(satz, 0),
                                .OffsetY = S16(satz, 2)};
    }
    return {};
}

/// Asks the strikes for the glyph, the one nearest to `ppem` first.
template <typename F>
std::optional<ColorBitmapGlyph> Suche(std::vector<Strike> strikes, double ppem, F&& lies) {
    // Stable, so that of two sizes equally far away the first in the font wins: for 30, that is
    // whichever of 20 and 40 comes first.
    std::ranges::stable_sort(strikes, {}, [&](auto& strike) { return std::abs(strike.Ppem - ppem); });
    std::optional<ColorBitmapGlyph> bild;
    for (auto& strike : strikes) {
        Sammler().Versuche([&] { bild = lies(strike); }); // where one size is damaged, the next may be sound
        if (bild) {
            // The readers leave this at 0, as only the strike knows the size.
            bild->Ppem = strike.Ppem;
            break;
        }
    }
    return bild;
}

} // namespace

bool ColorBitmapFont::HasCbdt(const TrueTypeFont& font) {
    return font.TryGetTable("CBLC") && font.TryGetTable("CBDT");
}

bool ColorBitmapFont::HasSbix(const TrueTypeFont& font) { return font.TryGetTable("sbix"); }

std::vector<int> ColorBitmapFont::StrikePpems(const TrueTypeFont& font) {
    std::vector<int> groessen;
    // One flag for every value of 16 bits, the largest size a strike of `sbix` can have.
    std::vector<bool> genannt(0x10000);
    Sammler().Versuche([&] {
        for (auto& strike :
             HasCbdt(font) ? CbdtStrikes(font.Tabelle("CBLC")) : SbixStrikes(font.Tabelle("sbix"))) {
            // Halves are cut off, so 109 and 109.5 are named once, as 109.
            int ppem = static_cast<int>(strike.Ppem);
            if (!genannt[static_cast<size_t>(ppem)])
                groessen.push_back(ppem);
            genannt[static_cast<size_t>(ppem)] = true;
        }
    });
    return groessen;
}

std::optional<ColorBitmapGlyph> ColorBitmapFont::TryGetGlyphBitmap(const TrueTypeFont& font, int glyphe,
                                                                   double ppem) {
    std::optional<ColorBitmapGlyph> bild;
    // The readers turn the glyph number into an unsigned offset, which a negative one would make
    // huge.
    if (glyphe < 0)
        return bild;
    Sammler().Versuche([&] {
        Arbeitsvorrat vorrat(HoechstensSchritte);
        if (HasCbdt(font))
            bild = Suche(CbdtStrikes(font.Tabelle("CBLC")), ppem,
                         [&](auto& strike) { return CbdtBild(font, strike, glyphe, vorrat); });
        // Also reached when the font has `CBDT` but no picture there for this glyph.
        if (!bild && HasSbix(font))
            bild = Suche(SbixStrikes(font.Tabelle("sbix")), ppem,
                         [&](auto& strike) { return SbixBild(font, strike, glyphe, vorrat); });
    });
    return bild;
}

} // namespace Tervan::Global::Fonts
