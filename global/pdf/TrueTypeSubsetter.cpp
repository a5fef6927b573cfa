/*
 * Builds a smaller font file from the glyphs a document uses. ComputeClosure adds what composite
 * glyphs are made of; Rebuild numbers the result from 0, writes outlines, widths and character map
 * anew, and copies other tables with their counts adjusted. CffSubsetter cuts the outlines of
 * fonts with a CFF table. SubsetWithMap falls back to the whole font when cutting fails, whereas
 * SubsetCidKeyed lets the error through to its caller. The glyph map that comes back leads from
 * old numbers to new ones.
 */
#include "global/pdf/TrueTypeSubsetter.h"

#include "basis/fehler/Ausnahme.h"
#include "global/fonts/SfntWriter.h"
#include "global/pdf/CffSubsetter.h"

namespace Tervan::Global::Pdf {

using BigEndian::Haenge;
using BigEndian::Speichere;
using Fonts::CompositeReader;
using Fonts::SfntWriter;
using Fonts::TrueTypeFont;

namespace {

/// What speaks of glyphs by their old numbers, and what no reader of PDF files looks at.
constexpr Fonts::Tag Weggelassene[] = {"GPOS", "GSUB", "GDEF", "BASE", "JSTF",
                                       "kern", "hdmx", "LTSH", "vmtx", "vhea"};

struct Zeichenglyphe {
    char32_t Zeichen;
    int Glyphe;
};

// Glyphs --------------------------------------------------------------------------

/// Lets the components of the composite glyph at the start of `glyphe` point to their new numbers.
void RewriteCompositeComponents(std::span<uint8_t> glyphe, const GlyphMap& neue) {
    constexpr int hoechstens = 64;
    CompositeReader teil(glyphe);
    // Where the next part begins. Next moves Ende past the part it reads, so satz is updated after
    // the body and inside it still points at the part just read. The flags take 2 bytes there, and
    // the glyph number follows.
    size_t satz = teil.Ende();
    for (int anzahl = 0; teil.Next(); satz = teil.Ende()) {
        if (++anzahl > hoechstens)
            throw InvalidDataException(u"Die Glyphe hat zu viele Teile.");
        if (auto neu = neue.Find(teil.GlyphId))
            Speichere<uint16_t>(&glyphe[satz + 2], static_cast<uint16_t>(*neu));
    }
    if (teil.IsCutOff())
        throw InvalidDataException(u"Die Glyphe endet in einem ihrer Teile.");
}

struct Glyphentabellen {
    std::vector<uint8_t> Glyf, Loca, Hmtx;
};

Glyphentabellen BuildGlyphs(const TrueTypeFont& font, std::span<const int> glyphen, const GlyphMap& neue) {
    Glyphentabellen tabellen;
    auto& glyf = tabellen.Glyf;
    std::vector<size_t> orte;
    for (int glyphe : glyphen) {
        size_t ort = glyf.size();
        // An empty glyph adds nothing to glyf, so it shares its offset with the one after it,
        // which is how loca tells that it is empty.
        orte.push_back(ort);
        if (auto daten = font.TryGlyphLocation(glyphe); daten && !daten->empty()) {
            glyf.insert(glyf.end(), daten->begin(), daten->end());
            if (Fonts::IsComposite(*daten))
                RewriteCompositeComponents(std::span(glyf).subspan(ort), neue);
            // Rounds an odd length up, 13 to 14, so each glyph starts at an even offset.
            glyf.resize(glyf.size() + glyf.size() % 2);
        }
        // Each glyph gets its own width, even where the old table let the last ones share one.
        // Adjust relies on this when it sets the count in hhea to that of the glyphs.
        Haenge<uint16_t>(tabellen.Hmtx, static_cast<uint16_t>(font.AdvanceWidth(glyphe)));
        Haenge<int16_t>(tabellen.Hmtx, static_cast<int16_t>(font.LeftSideBearing(glyphe)));
    }
    orte.push_back(glyf.size());
    tabellen.Loca = Fonts::WriteLoca(orte, true);
    return tabellen;
}

// Characters ------------------------------------------------------------------------

/// One segment for each character, and the one that ends the table. The length of the table has 16 bits;
/// characters beyond stand in the other subtable alone.
std::vector<uint8_t> BuildFormat4(std::span<const Zeichenglyphe> zeichen) {
    // With the closing segment that makes 8189 segments and 16 + 8 * 8189 = 65528 bytes. One more
    // would need 65536, which 16 bits cannot hold.
    constexpr size_t hoechstens = 8188;
    // The format wants its segments in ascending order and nothing here sorts them, so zeichen has
    // to arrive sorted.
    zeichen = zeichen.first(std::min(zeichen.size(), hoechstens));
    // The power of two serves the binary search of readers. Five characters make 6 segments, so
    // potenz is 4 and the fields are 12, 8, 2 and 4.
    size_t segmente = zeichen.size() + 1, potenz = std::bit_floor(segmente);
    std::vector<uint8_t> tabelle;
    auto haenge = [&](size_t wert) { Haenge<uint16_t>(tabelle, static_cast<uint16_t>(wert)); };
    auto ecken = [&] {
        for (auto& z : zeichen)
            haenge(z.Zeichen);
        haenge(0xFFFF);
    };
    for (size_t wert : {size_t{4}, 16 + 8 * segmente, size_t{0}, 2 * segmente, 2 * potenz,
                        size_t(std::countr_zero(potenz)), 2 * (segmente - potenz)})
        haenge(wert);
    ecken(); // where the segments end
    haenge(0);
    ecken(); // where they begin
    // The difference modulo 65536, which a reader adds to the character. For "A", 65, and glyph 3
    // it is 65474, and 65 + 65474 wraps around to 3.
    for (auto& z : zeichen)
        haenge(static_cast<size_t>(z.Glyphe) - z.Zeichen);
    // Takes the closing 0xFFFF to glyph 0 in the same way.
    haenge(1);
    // Adds a zero for each segment, which tells readers to use the differences alone.
    tabelle.resize(16 + 8 * segmente);
    return tabelle;
}

std::vector<uint8_t> BuildFormat12(std::span<const Zeichenglyphe> zeichen) {
    std::vector<uint8_t> tabelle;
    // The format stands in the upper 16 bits, and the lower ones are reserved and zero.
    Haenge<uint32_t>(tabelle, 12 << 16);
    for (size_t wert : {16 + 12 * zeichen.size(), size_t{0}, zeichen.size()})
        Haenge<uint32_t>(tabelle, static_cast<uint32_t>(wert));
    for (auto& z : zeichen)
        for (uint32_t wert : {uint32_t{z.Zeichen}, uint32_t{z.Zeichen}, static_cast<uint32_t>(z.Glyphe)})
            Haenge<uint32_t>(tabelle, wert);
    return tabelle;
}

std::vector<uint8_t> BuildCmapTable(std::span<const Zeichenglyphe> zeichen) {
    std::vector<Zeichenglyphe> kurze;
    std::ranges::copy_if(zeichen, std::back_inserter(kurze), [](auto& z) {
        return z.Zeichen < 0xD800 || (z.Zeichen > 0xDFFF && z.Zeichen <= 0xFFFF);
    });
    auto format4 = BuildFormat4(kurze);
    auto format12 = BuildFormat12(zeichen);
    std::vector<uint8_t> tabelle;
    for (uint16_t wert : {0, 2})
        Haenge<uint16_t>(tabelle, wert);
    // The subtables follow 4 bytes of header and two records of 8 bytes, so the first begins at
    // 20.
    for (auto [kodierung, ort] : {std::pair<uint16_t, size_t>(1, 20), {10, 20 + format4.size()}}) {
        Haenge<uint16_t>(tabelle, 3);
        Haenge<uint16_t>(tabelle, kodierung);
        Haenge<uint32_t>(tabelle, static_cast<uint32_t>(ort));
    }
    tabelle.insert(tabelle.end(), format4.begin(), format4.end());
    tabelle.insert(tabelle.end(), format12.begin(), format12.end());
    return tabelle;
}

std::vector<uint8_t> BuildCmap(const TrueTypeFont& font, const GlyphMap& neue) {
    std::vector<Zeichenglyphe> zeichen;
    font.Cmap().FuerAlle([&](char32_t c, int glyphe) {
        // Drops characters whose glyph was not kept along with those that led to glyph 0 before,
        // since a character missing from the table ends there anyway.
        if (int neu = neue.Find(glyphe).value_or(0); neu != 0)
            zeichen.push_back({c, neu});
    });
    return BuildCmapTable(zeichen);
}

// Other tables ------------------------------------------------------------------------

/// Lets a table that tells of the whole font tell of one with so many glyphs.
void Adjust(Fonts::Tag tag, std::vector<uint8_t>& tabelle, size_t glyphen) {
    auto anzahl = static_cast<uint16_t>(glyphen);
    if (tag == Fonts::Tag("head") && tabelle.size() >= 52)
        Speichere<uint16_t>(&tabelle[50], 1); // long offsets in `loca`
    if (tag == Fonts::Tag("maxp") && tabelle.size() >= 6)
        Speichere<uint16_t>(&tabelle[4], anzahl);
    if (tag == Fonts::Tag("hhea") && tabelle.size() >= 36)
        Speichere<uint16_t>(&tabelle[34], anzahl);
    if (tag == Fonts::Tag("post") && tabelle.size() >= 32) {
        Speichere<uint32_t>(tabelle.data(), 0x00030000); // the version without names of glyphs
        tabelle.resize(32);
    }
}

} // namespace

// The font ------------------------------------------------------------------------------

GlyphMap GlyphMap::Identity(int glyphCount) {
    GlyphMap gleiche(glyphCount);
    for (int i = 0; i < glyphCount; i++)
        gleiche.Set(i, i);
    return gleiche;
}

std::vector<int> TrueTypeSubsetter::ComputeClosure(const TrueTypeFont& font,
                                                   std::span<const int> usedGlyphIds) {
    std::vector<bool> dabei(static_cast<size_t>(font.GlyphCount()));
    std::vector<int> offene;
    auto nimm = [&](int glyphe) {
        if (glyphe < 0 || glyphe >= font.GlyphCount() || dabei[size_t(glyphe)])
            return;
        // Marked before it is queued, so a glyph is looked at once even if composites share it or
        // refer to each other in a circle.
        dabei[size_t(glyphe)] = true;
        offene.push_back(glyphe);
    };
    // Glyph 0 stands for missing characters and has to come first, as CutCidKeyed demands.
    nimm(0);
    std::ranges::for_each(usedGlyphIds, nimm);
    while (!offene.empty()) {
        auto daten = font.TryGlyphLocation(offene.back());
        offene.pop_back();
        if (!daten || !Fonts::IsComposite(*daten))
            continue;
        for (CompositeReader teil(*daten); teil.Next();)
            nimm(teil.GlyphId);
    }
    // Collected in ascending order, which leaves glyph 0 in front. If glyph 5 is made of 2 and 9,
    // asking for 5 gives 0, 2, 5 and 9, which Rebuild numbers 0 to 3.
    std::vector<int> glyphen;
    for (int i = 0; i < font.GlyphCount(); i++)
        if (dabei[size_t(i)])
            glyphen.push_back(i);
    return glyphen;
}

Bytes TrueTypeSubsetter::WholeFont(const TrueTypeFont& font) {
    // A PDF file takes one font, not a collection, so the tables of this face are gathered from a
    // collection into a file of their own.
    if (font.Bytes().size() < 4 || BigEndian::U32(font.Bytes(), 0) != Fonts::Tag("ttcf").Wert())
        return font.Bytes();
    std::vector<SfntWriter::Table> tabellen;
    for (auto& eintrag : font.Tables())
        tabellen.push_back({eintrag.Tag, font.Tabelle(eintrag.Tag)});
    return SfntWriter::Write(font.HasCffOutlines() ? SfntWriter::CffVersion : SfntWriter::TrueTypeVersion,
                             std::move(tabellen));
}

TrueTypeSubsetter::Subset TrueTypeSubsetter::Rebuild(const TrueTypeFont& font,
                                                     std::span<const int> usedGlyphIds) {
    auto glyphen = ComputeClosure(font, usedGlyphIds);
    GlyphMap neue(font.GlyphCount());
    for (size_t i = 0; i < glyphen.size(); i++)
        neue.Set(glyphen[i], static_cast<int>(i));
    bool cff = font.HasCffOutlines();
    auto [glyf, loca, hmtx] = BuildGlyphs(font, glyphen, neue);
    auto cmap = BuildCmap(font, neue);

    std::vector<SfntWriter::Table> tabellen = {{"cmap", cmap}, {"hmtx", hmtx}};
    // The outlines built above are not needed here, so glyf takes the CFF bytes and owns them
    // until Write is done.
    if (cff)
        tabellen.push_back({"CFF ", glyf = CffSubsetter::CutCidKeyed(font, glyphen)});
    else
        tabellen.insert(tabellen.end(), {{"glyf", glyf}, {"loca", loca}});
    std::vector<std::vector<uint8_t>> kopien;
    kopien.reserve(font.Tables().size()); // the list of tables points into them
    for (auto& eintrag : font.Tables()) {
        auto daten = font.Tabelle(eintrag.Tag);
        bool neu = std::ranges::find(tabellen, eintrag.Tag, &SfntWriter::Table::Tag) != tabellen.end();
        // Passes over tables built anew, those whose data falls short of their stated length, and
        // those on the list above.
        if (neu || daten.size() != eintrag.Length || std::ranges::count(Weggelassene, eintrag.Tag))
            continue;
        Adjust(eintrag.Tag, kopien.emplace_back(daten.begin(), daten.end()), glyphen.size());
        tabellen.push_back({eintrag.Tag, kopien.back()});
    }
    return {
        SfntWriter::Write(cff ? SfntWriter::CffVersion : SfntWriter::TrueTypeVersion, std::move(tabellen)),
        std::move(neue)};
}

TrueTypeSubsetter::Subset TrueTypeSubsetter::SubsetCidKeyed(const TrueTypeFont& font,
                                                            std::span<const int> usedGlyphIds) {
    return Rebuild(font, usedGlyphIds);
}

TrueTypeSubsetter::Subset TrueTypeSubsetter::SubsetWithMap(const TrueTypeFont& font,
                                                           std::span<const int> usedGlyphIds) {
    auto identity = [&] {
        // Holds the used glyphs and their parts alone, so others are not found even when the whole
        // font is returned.
        GlyphMap gleiche(font.GlyphCount());
        for (int glyphe : ComputeClosure(font, usedGlyphIds))
            gleiche.Set(glyphe, glyphe);
        return gleiche;
    };
    try {
        // Unused glyphs become empty but keep their numbers, so each kept glyph maps to itself.
        if (font.HasCffOutlines())
            return {CffSubsetter::Subset(font, usedGlyphIds), identity()};
        // A font without both tables has no outlines to cut here and goes out whole.
        if (font.TryGetTable("glyf") && font.TryGetTable("loca"))
            return Rebuild(font, usedGlyphIds);
    } catch (const std::exception&) {
        // Whatever is wrong with it, somebody wants to read the text.
    }
    return {WholeFont(font), identity()};
}

} // namespace Tervan::Global::Pdf
