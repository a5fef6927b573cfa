/*
 * Gathers a font's kerning once, in the constructor, and then answers for one pair of glyphs at a
 * time. Single pairs from GPOS and kern go into a hash map, whereas class tables are only noted by
 * their places and read in the font's bytes when Between needs them. GPOS has to be read before
 * kern, because kern only fills in pairs that the map lacks. Between asks the map first, then the
 * class tables in the order they were found. All reading in the constructor draws on one shared
 * budget.
 */
#include "global/fonts/GlyphKerning.h"

#include "basis/fehler/Ausnahme.h"
#include "global/fonts/Arbeitsvorrat.h"
#include "global/fonts/LayoutTable.h"
#include "global/fonts/TrueTypeFont.h"

#include <bit>

namespace Tervan::Global::Fonts {

using BigEndian::S16;
using BigEndian::U16;

namespace {

constexpr size_t HoechstensPaare = 1'000'000;
/// Each of them is asked for each pair of letters, so there may be no more than a thousand.
constexpr size_t SchritteJeKlassentabelle = 1000;
constexpr int XAdvance = 4;

/// Bytes of a value record.
size_t Satzlaenge(int format) { return 2 * size_t(std::popcount(static_cast<unsigned>(format))); }
/// Where the X advance lies in a value record that has one: behind the two placements.
size_t OrtXAdvance(int format) { return Satzlaenge(format & (XAdvance - 1)); }

// Both glyph numbers must fit in 16 bits, or the right one would run into the half of the left
// one. The pair (3, 4) gives 0x30004.
uint32_t Schluessel(int links, int rechts) { return uint32_t(links) << 16 | uint32_t(rechts); }

} // namespace

GlyphKerning::GlyphKerning(const TrueTypeFont& font) : daten_(font.Bytes()) {
    // Whatever was read before a fault stays.
    Arbeitsvorrat paare(HoechstensPaare);
    Sammler fehler;
    // Two separate attempts, so that damage in GPOS does not keep kern from being read.
    fehler.Versuche([&] { LiesGpos(font, paare); });
    fehler.Versuche([&] { LiesKern(font.TableOffset("kern"), paare); });
}

void GlyphKerning::LiesGpos(const TrueTypeFont& font, Arbeitsvorrat& vorrat) {
    auto tabelle = LayoutTable::Parse(font, "GPOS");
    if (!tabelle)
        return;
    for (size_t index : tabelle->LookupsOf("kern")) {
        auto& lookup = tabelle->Lookups()[index];
        if (lookup.Type != 2 || lookup.IsExtension)
            continue;
        for (size_t ort : lookup.SubOffsets) {
            int format = U16(daten_, ort);
            if (format == 1)
                LiesPaare(ort, vorrat);
            else if (format == 2)
                LiesKlassen(ort, vorrat);
        }
    }
}

void GlyphKerning::LiesPaare(size_t ort, Arbeitsvorrat& vorrat) {
    int format = U16(daten_, ort + 4);
    if (!(format & XAdvance))
        return;
    // A glyph number and two value records; the second record counts only for its size. With
    // formats 5 and 0 the step is 2 + 4 + 0 = 6 bytes, and the advance lies 2 bytes into the first
    // record.
    size_t schritt = 2 + Satzlaenge(format) + Satzlaenge(U16(daten_, ort + 6));
    int mengen = U16(daten_, ort + 8);
    FuerAbgedeckte(daten_, ort + U16(daten_, ort + 2), [&](int links, int index) {
        vorrat.Nimm();
        if (index >= mengen)
            return;
        size_t menge = ort + U16(daten_, ort + 10 + 2 * size_t(index));
        size_t satz = menge + 2;
        for (int anzahl = U16(daten_, menge); anzahl > 0; anzahl--, satz += schritt) {
            vorrat.Nimm();
            if (int16_t wert = S16(daten_, satz + 2 + OrtXAdvance(format)))
                paare_[Schluessel(links, U16(daten_, satz))] = wert;
        }
    });
}

void GlyphKerning::LiesKlassen(size_t ort, Arbeitsvorrat& vorrat) {
    int format = U16(daten_, ort + 4);
    if (!(format & XAdvance))
        return;
    vorrat.Nimm(SchritteJeKlassentabelle);
    klassenpaare_.push_back({
        .Coverage = ort + U16(daten_, ort + 2),
        .Class1 = ort + U16(daten_, ort + 8),
        .Class2 = ort + U16(daten_, ort + 10),
        .Class1Count = U16(daten_, ort + 12),
        .Class2Count = U16(daten_, ort + 14),
        .Values = ort + 16 + OrtXAdvance(format),
        .ValueStep = Satzlaenge(format) + Satzlaenge(U16(daten_, ort + 6)),
    });
}

void GlyphKerning::LiesKern(size_t ort, Arbeitsvorrat& vorrat) {
    if (ort == 0)
        return;
    int tabellen = U16(daten_, ort + 2);
    for (size_t tabelle = ort + 4; tabellen > 0; tabellen--) {
        size_t laenge = U16(daten_, tabelle + 2);
        // Format 0, horizontal, neither minimum values nor across the line.
        bool lesbar = (U16(daten_, tabelle + 4) & 0xFF07) == 1;
        // Six bytes of subtable header and eight of pair count and search fields lie in front of
        // the first pair.
        size_t paar = tabelle + 14;
        for (int anzahl = lesbar ? U16(daten_, tabelle + 6) : 0; anzahl > 0; anzahl--, paar += 6) {
            vorrat.Nimm();
            // What GPOS has put into the map stays, and of several entries for one pair in kern
            // the first one counts.
            if (int16_t wert = S16(daten_, paar + 4))
                paare_.try_emplace(Schluessel(U16(daten_, paar), U16(daten_, paar + 2)), wert);
        }
        tabelle += laenge == 0 ? 6 : laenge;
    }
}

int GlyphKerning::Between(int links, int rechts) const {
    if (auto paar = paare_.find(Schluessel(links, rechts)); paar != paare_.end())
        return paar->second;
    for (auto& paare : klassenpaare_)
        if (int wert = Wert(paare, links, rechts))
            return wert;
    return 0;
}

int GlyphKerning::Wert(const ClassPairs& paare, int links, int rechts) const {
    try {
        // Class 0 also takes in the glyphs that no class names, so only the coverage tells whether
        // the left glyph is meant.
        if (CoverageIndex(daten_, paare.Coverage, links) < 0)
            return 0;
        int klasse1 = GlyphClass(daten_, paare.Class1, links);
        int klasse2 = GlyphClass(daten_, paare.Class2, rechts);
        if (klasse1 >= paare.Class1Count || klasse2 >= paare.Class2Count)
            return 0;
        // The values form one row for each left class. For classes 1 and 1 with two right classes
        // the place is 1 * 2 + 1 = 3, which at a step of 2 bytes lies 6 bytes behind Values.
        size_t stelle = size_t(klasse1) * size_t(paare.Class2Count) + size_t(klasse2);
        return S16(daten_, paare.Values + stelle * paare.ValueStep);
    } catch (const ArgumentOutOfRangeException&) {
        return 0; // a damaged subtable kerns nothing
    }
}

} // namespace Tervan::Global::Fonts
