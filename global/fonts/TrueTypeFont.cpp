/*
 * Opens a font and answers questions about it from its bytes. Parsing unpacks web fonts first,
 * then builds the sorted table directory, and only then reads header values, because these find
 * their tables through that directory. Afterwards the font is const: metrics come from a view of
 * the bytes made while opening, names are decoded anew at each call, and character map and kerning
 * are derived objects that the font hands out.
 */
#include "global/fonts/TrueTypeFont.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/text/Text.h"
#include "basis/zahlen/Arithmetik.h"
#include "global/fonts/CffOutlines.h"
#include "global/fonts/GlyfOutlines.h"
#include "global/fonts/GlyphKerning.h"
#include "global/fonts/WoffFont.h"

#include <algorithm>

namespace Tervan::Global::Fonts {

using BigEndian::S16;
using BigEndian::U16;
using BigEndian::U32;

namespace {

// Worse than the ranks 0 to 5 of the known platforms. ReadNameRecord also starts with it as its
// best rank, so a record from another platform can't win.
constexpr int KeinName = 1000;
// Compared with the sum of the stored lengths, in bytes, over one call of ReadNameRecord.
constexpr size_t HoechstensNamenszeichen = 1'000'000;

/// Windows before Unicode before Macintosh, English first on each.
int Namensrang(uint16_t plattform, uint16_t sprache) {
    switch (plattform) {
    case 3:
        return sprache == 0x409 ? 0 : 1;
    case 0:
        return 2;
    case 1:
        return sprache == 0 ? 4 : 5;
    }
    return KeinName;
}

// A single byte becomes the code unit of the same value, 0xE9 for example U+00E9. Otherwise bytes
// are read in pairs, and an odd last byte is dropped.
std::u16string Namenstext(std::span<const uint8_t> bytes, bool einByte) {
    std::u16string text;
    if (einByte)
        text.assign(bytes.begin(), bytes.end());
    else
        for (size_t i = 0; i + 1 < bytes.size(); i += 2)
            text += U16(bytes, i);
    // Some files fill their names up with NULs.
    std::u16string_view rest = Trimme(text);
    // When nothing but NULs is left, the search finds no start; min() turns that into the length,
    // where substr still works and gives an empty text.
    size_t anfang = std::min(rest.find_first_not_of(u'\0'), rest.size());
    return std::u16string(rest.substr(anfang, rest.find_last_not_of(u'\0') + 1 - anfang));
}

} // namespace

std::shared_ptr<const TrueTypeFont> TrueTypeFont::Parse(Tervan::Bytes daten, size_t verzeichnis) {
    if (WoffFont::IsWoff(daten))
        daten = WoffFont::Unpack(daten);
    else if (Woff2Font::IsWoff2(daten))
        daten = Woff2Font::Unpack(daten);
    // The constructor is private, which rules out make_shared.
    std::shared_ptr<TrueTypeFont> font(new TrueTypeFont(std::move(daten)));
    font->LiesVerzeichnis(verzeichnis);
    // The directory may name offsets beyond the file, which shows only when a value is read there.
    // The error is translated so that callers see damaged data, not a bad argument.
    try {
        font->LiesKopfwerte();
        Cmap::Pruefe(font->bytes_, font->TableOffset("cmap"));
    } catch (const ArgumentOutOfRangeException&) {
        throw InvalidDataException(u"sfnt: Lesezugriff jenseits der Datei.");
    }
    return font;
}

// Opening -------------------------------------------------------------------------

void TrueTypeFont::LiesVerzeichnis(size_t ort) {
    std::span<const uint8_t> daten = bytes_;
    // The first test must come first: the subtraction is unsigned and would wrap if `ort` lay
    // behind the end.
    if (ort > daten.size() || daten.size() - ort < 12)
        throw InvalidDataException(u"Zu kurz fuer eine sfnt-Datei.");
    size_t anzahl = U16(daten, ort + 4);
    // An entry beyond the end is reported after the faults of those before it.
    size_t lesbar = std::min(anzahl, (daten.size() - ort - 12) / 16);
    tables_.reserve(lesbar);
    for (size_t i = 0; i < lesbar; i++) {
        auto satz = daten.subspan(ort + 12 + 16 * i).first<16>();
        // Bytes 4 to 7 of the entry, its checksum, are passed over.
        TableEntry eintrag{Tag::AusBytes(satz.first<4>()), U32(satz, 8), U32(satz, 12)};
        // Refuses values from 2^31 up. Offset and length may still point past the end of the file,
        // so the accessors test them against its size.
        if (static_cast<int32_t>(eintrag.Offset) < 0 || static_cast<int32_t>(eintrag.Length) < 0)
            throw InvalidDataException(u"Tabelle '" + eintrag.Tag.Text() +
                                       u"' hat einen ungueltigen Offset/Laenge.");
        tables_.push_back(eintrag);
    }
    if (lesbar < anzahl)
        throw InvalidDataException(u"Tabellenverzeichnis abgeschnitten.");

    // Well-made files are sorted. Of two entries with the same tag the later one counts.
    auto nichtVor = [](auto& a, auto& b) { return a.Tag >= b.Tag; };
    // No neighbour that is equal or smaller means strictly ascending tags: nothing to sort and no
    // duplicates.
    if (std::adjacent_find(tables_.begin(), tables_.end(), nichtVor) == tables_.end())
        return;
    // Turning the list round puts the later of two equal tags first. The stable sort keeps it
    // there, and unique() keeps the first of each run: `hhea` A, `hhea` B becomes B, A and then B.
    std::reverse(tables_.begin(), tables_.end());
    std::stable_sort(tables_.begin(), tables_.end(), [](auto& a, auto& b) { return a.Tag < b.Tag; });
    auto doppelte =
        std::unique(tables_.begin(), tables_.end(), [](auto& a, auto& b) { return a.Tag == b.Tag; });
    tables_.erase(doppelte, tables_.end());
}

// The three lookups come before any reading, so a missing table is reported before a truncated
// one, and `head` before the others.
void TrueTypeFont::LiesKopfwerte() {
    size_t head = Pflichttabelle("head");
    size_t hhea = Pflichttabelle("hhea");
    size_t maxp = Pflichttabelle("maxp");
    unitsPerEm_ = U16(bytes_, head + 18);
    xMin_ = S16(bytes_, head + 36);
    yMin_ = S16(bytes_, head + 38);
    xMax_ = S16(bytes_, head + 40);
    yMax_ = S16(bytes_, head + 42);
    indexToLocFormat_ = S16(bytes_, head + 50);
    ascender_ = S16(bytes_, hhea + 4);
    descender_ = S16(bytes_, hhea + 6);
    numberOfHMetrics_ = U16(bytes_, hhea + 34);
    glyphCount_ = U16(bytes_, maxp + 4);
    hmtx_ = AbTabelle("hmtx");
    // Needs the format and the glyph count read above. Missing tables give empty spans here, so a
    // font without `glyf` still opens.
    glyphs_ = {AbTabelle("glyf"), AbTabelle("loca"), indexToLocFormat_ != 0, glyphCount_};
    // MeasureText divides by this value.
    if (unitsPerEm_ == 0)
        throw InvalidDataException(u"sfnt: unitsPerEm ist 0.");
}

size_t TrueTypeFont::Pflichttabelle(Tag tag) const {
    if (auto* tabelle = TryGetTable(tag))
        return tabelle->Offset;
    throw InvalidDataException(u"Pflichttabelle '" + tag.Text() + u"' fehlt.");
}

// Tables ----------------------------------------------------------------------------

const TableEntry* TrueTypeFont::TryGetTable(Tag tag) const {
    auto stelle =
        std::lower_bound(tables_.begin(), tables_.end(), tag,
                         [](const TableEntry& eintrag, Tag gesucht) { return eintrag.Tag < gesucht; });
    // lower_bound yields the first tag that is not smaller, hence the test for equality. It relies
    // on the order that LiesVerzeichnis made.
    return stelle != tables_.end() && stelle->Tag == tag ? &*stelle : nullptr;
}

size_t TrueTypeFont::TableOffset(Tag tag) const {
    auto* tabelle = TryGetTable(tag);
    return tabelle ? tabelle->Offset : 0;
}

// Ignores the table's stated length and runs to the end of the file; Tabelle, in contrast, insists
// that the whole table fits.
std::span<const uint8_t> TrueTypeFont::AbTabelle(Tag tag) const {
    auto* tabelle = TryGetTable(tag);
    return tabelle && tabelle->Offset < bytes_.size() ? std::span(bytes_).subspan(tabelle->Offset)
                                                      : std::span<const uint8_t>();
}

std::span<const uint8_t> TrueTypeFont::Tabelle(Tag tag) const {
    auto* tabelle = TryGetTable(tag);
    if (!tabelle || size_t{tabelle->Offset} + tabelle->Length > bytes_.size())
        return {};
    return {bytes_.data() + tabelle->Offset, tabelle->Length};
}

// Characters and advances --------------------------------------------------------------

std::vector<int> TrueTypeFont::GlyphIdsForText(std::u16string_view text) const {
    auto& cmap = Cmap();
    std::vector<int> glyphen;
    glyphen.reserve(text.size());
    // The loop header moves nothing, as both branches advance `i`. A letter followed by a
    // surrogate pair, three units, gives two glyphs.
    for (size_t i = 0; i < text.size();)
        glyphen.push_back(cmap[IstImPaar(text, i + 1) ? NimmSkalar(text, i) : char32_t{text[i++]}]);
    return glyphen;
}

int TrueTypeFont::AdvanceWidth(int glyphe) const {
    if (glyphe < 0 || glyphe >= glyphCount_ || numberOfHMetrics_ == 0)
        return 0;
    // A long metric has 4 bytes, advance first. Glyphs behind the last one share its advance: with
    // two metrics, glyph 3 reads at 4, like glyph 1.
    size_t ort = 4 * size_t(std::min(glyphe, numberOfHMetrics_ - 1));
    return ort + 2 <= hmtx_.size() ? U16(hmtx_, ort) : 0;
}

int TrueTypeFont::LeftSideBearing(int glyphe) const {
    if (glyphe < 0 || glyphe >= glyphCount_)
        return 0;
    // Behind the long metrics stand bearings of 2 bytes each. With two metrics, glyph 3 reads at 2
    // * 2 + 2 * 3 = 10, that is 8 for the metrics and 2 for glyph 2.
    size_t ort = glyphe < numberOfHMetrics_ ? 4 * size_t(glyphe) + 2
                                            : 2 * size_t(numberOfHMetrics_) + 2 * size_t(glyphe);
    auto* hmtx = TryGetTable("hmtx");
    // `hmtx_` runs on to the end of the file, so the table's length must limit it too, or a
    // bearing could come out of the next table.
    return hmtx && ort + 2 <= std::min<size_t>(hmtx->Length, hmtx_.size()) ? S16(hmtx_, ort) : 0;
}

double TrueTypeFont::MeasureText(std::u16string_view text, double size) const {
    auto& kerning = Abgeleitet<GlyphKerning>();
    int64_t summe = 0;
    int vorige = -1;
    for (int glyphe : GlyphIdsForText(text)) {
        summe += AdvanceWidth(glyphe) + (vorige < 0 ? 0 : kerning.Between(vorige, glyphe));
        vorige = glyphe;
    }
    // The sum stays in whole font units until here. 1500 units at 1000 per em and size 12 give 18.
    return static_cast<double>(summe) / unitsPerEm_ * size;
}

// Names -----------------------------------------------------------------------------------

std::optional<std::u16string> TrueTypeFont::FamilyName() const {
    // A blank typographic name counts as none, since ReadNameRecord skips empty texts, and the
    // plain name is used.
    auto name = ReadNameRecord(16);
    return name ? name : ReadNameRecord(1);
}

std::optional<std::u16string> TrueTypeFont::SubfamilyName() const {
    auto name = ReadNameRecord(17);
    return name ? name : ReadNameRecord(2);
}

std::optional<std::u16string> TrueTypeFont::ReadNameRecord(int nameId) const {
    size_t name = TableOffset("name");
    if (name == 0 || name + 6 > bytes_.size())
        return {};
    size_t texte = name + U16(bytes_, name + 4);
    std::optional<std::u16string> bester;
    int besterRang = KeinName;
    size_t anzahl = U16(bytes_, name + 2);
    size_t zeichen = 0; // looked at so far: a hostile font can have thousands of long blank names
    // Ends at the stated count or at the end of the file, so a cut-off table still yields the
    // names before the cut.
    for (size_t satz = name + 6; anzahl > 0 && satz + 12 <= bytes_.size(); anzahl--, satz += 12) {
        uint16_t plattform = U16(bytes_, satz);
        int rang = Namensrang(plattform, U16(bytes_, satz + 4));
        size_t laenge = U16(bytes_, satz + 8);
        size_t ort = texte + U16(bytes_, satz + 10);
        // Of equal ranks the earlier record stays. The range test must precede the subspan below.
        if (U16(bytes_, satz + 6) != nameId || rang >= besterRang || ort + laenge > bytes_.size())
            continue;
        // Blank names count as well: of those with 65535 bytes each, the sixteenth ends the
        // search. What was found before is still returned.
        if ((zeichen += laenge) > HoechstensNamenszeichen)
            break;
        auto text = Namenstext(std::span(bytes_).subspan(ort, laenge), plattform == 1);
        // The rank stays as it was, so a worse-ranked record with real text can still be chosen.
        if (text.empty())
            continue;
        bester = std::move(text);
        besterRang = rang;
    }
    return bester;
}

// Glyph data ----------------------------------------------------------------------------------

bool TrueTypeFont::IsCidKeyedCff() const {
    // Opens the outlines anew at each call. An error of this system while doing so means no.
    try {
        return CffOutlines(Tabelle("CFF ")).IsCidKeyed();
    } catch (const Ausnahme&) {
        return false;
    }
}

std::vector<GlyphComponent> TrueTypeFont::CompositeParts(int glyphe) const {
    std::vector<GlyphComponent> teile;
    try {
        for (auto& teil : GlyfOutlines(glyphs_).ResolveComposite(glyphe)) {
            if (teile.size() == 64)
                break;
            // The order matters: XX, XY, YX and YY go to ScaleX, Scale01, Scale10 and ScaleY.
            teile.push_back({teil.GlyphId, GanzInt(RundeWeg(teil.Dx)), GanzInt(RundeWeg(teil.Dy)), teil.XX,
                             teil.XY, teil.YX, teil.YY});
        }
    } catch (const InvalidDataException&) {
        // More work than any sound glyph asks for: such a glyph has no parts.
    }
    return teile;
}

std::vector<int> TrueTypeFont::CompositeComponents(int glyphe) const {
    // A glyph used twice appears twice; the limit of 64 parts holds here too.
    std::vector<int> glyphen;
    for (auto& teil : CompositeParts(glyphe))
        glyphen.push_back(teil.GlyphId);
    return glyphen;
}

} // namespace Tervan::Global::Fonts
