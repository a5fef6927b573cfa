/*
 * Describes a font by five linked PDF objects, so that a document can show text in it with
 * two-byte codes. The base font name and the optional list of CIDs are read from the font first
 * and handed to the helpers, so that widths, system info, font program and ToUnicode map agree on
 * what a code means. Without such a list, a code is the glyph's number. The objects refer to each
 * other by number before they exist, which fixes their order.
 */
#include "global/pdf/Type0FontBuilder.h"

#include "basis/text/Text.h"
#include "basis/zahlen/Arithmetik.h"
#include "global/pdf/CffSubsetter.h"
#include "global/pdf/PdfObjectWriter.h"

namespace Tervan::Global::Pdf {

using Fonts::TrueTypeFont;

namespace {

using Cids = std::optional<std::vector<int>>;

PdfDictionary SystemInfo(const TrueTypeFont& font, const Cids& cids) {
    CffSubsetter::CidSystemInfo info{"Adobe", "Identity", 0};
    if (cids)
        info = CffSubsetter::TryReadCidSystemInfo(font).value_or(info);
    return {{"Registry", PdfString{info.Registry}},
            {"Ordering", PdfString{info.Ordering}},
            {"Supplement", PdfInteger{info.Supplement}}};
}

/// Font units as thousandths of an em.
class Massstab {
public:
    // With 2048 units per em the factor is 0.48828125, so a width of 1024 becomes 500.
    explicit Massstab(const TrueTypeFont& font) : skala_(1000.0 / font.UnitsPerEm()) {}
    PdfInteger operator()(int wert) const { return {GanzInt(RundeGerade(wert * skala_))}; }

private:
    double skala_;
};

// Fills the W array in one of two forms. Glyph numbers have no gaps, so the start code 0 and one
// list of all widths will do. CIDs may jump, so each glyph gets a pair of its own: CID 57 with
// width 500 gives 57 [500]. The list must have an entry for each glyph of the font.
PdfArray Widths(const TrueTypeFont& font, const Cids& cids) {
    Massstab skaliert(font);
    PdfArray breiten;
    if (!cids) {
        PdfArray alle;
        for (int glyphe = 0; glyphe < font.GlyphCount(); glyphe++)
            alle.Items.emplace_back(skaliert(font.AdvanceWidth(glyphe)));
        breiten.Items.emplace_back(PdfInteger{0});
        breiten.Items.emplace_back(std::move(alle));
        return breiten;
    }
    for (int glyphe = 0; glyphe < font.GlyphCount(); glyphe++) {
        breiten.Items.emplace_back(PdfInteger{(*cids)[size_t(glyphe)]});
        breiten.Items.emplace_back(PdfArray{{skaliert(font.AdvanceWidth(glyphe))}});
    }
    return breiten;
}

PdfStream Stream(PdfDictionary verzeichnis, Bytes daten, bool compress) {
    if (compress)
        return FlateEncoder::CompressStream(std::move(verzeichnis), std::move(daten));
    return {std::move(verzeichnis), std::move(daten)};
}

// A font with CIDs is embedded as its bare CFF table, other fonts as the whole file. What differs
// between those is the entry that tells readers which kind of outlines to expect.
PdfStream FontProgram(const TrueTypeFont& font, const Cids& cids, bool compress) {
    auto cff = font.Tabelle("CFF ");
    if (cids && !cff.empty())
        return Stream({{"Subtype", PdfName("CIDFontType0C")}},
                      font.Bytes().Teil(font.TableOffset("CFF "), cff.size()), compress);
    if (font.HasCffOutlines())
        return Stream({{"Subtype", PdfName("OpenType")}}, font.Bytes(), compress);
    // Length1 is the size before compression, so it comes from the font's bytes and not from the
    // finished stream.
    return Stream({{"Length1", PdfInteger{static_cast<int64_t>(font.Bytes().size())}}}, font.Bytes(),
                  compress);
}

// The last key has to suit the stream that FontProgram makes: FontFile3 for CFF outlines,
// FontFile2 for TrueType outlines. The cap height takes over the ascender.
PdfDictionary FontDescriptor(const TrueTypeFont& font, const std::string& name, PdfReference programm) {
    Massstab skaliert(font);
    return {{"Type", PdfName("FontDescriptor")},
            {"FontName", PdfName(name)},
            {"Flags", PdfInteger{32}},
            {"FontBBox", PdfArray{{skaliert(font.XMin()), skaliert(font.YMin()), skaliert(font.XMax()),
                                   skaliert(font.YMax())}}},
            {"ItalicAngle", PdfInteger{0}},
            {"Ascent", skaliert(font.Ascender())},
            {"Descent", skaliert(font.Descender())},
            {"CapHeight", skaliert(font.Ascender())},
            {"StemV", PdfInteger{80}},
            {font.HasCffOutlines() ? "FontFile3" : "FontFile2", programm}};
}

PdfDictionary CidFont(const TrueTypeFont& font, const std::string& name, const Cids& cids,
                      PdfReference beschreibung) {
    bool cff = font.HasCffOutlines();
    PdfDictionary schrift{
        {"Type", PdfName("Font")},        {"Subtype", PdfName(cff ? "CIDFontType0" : "CIDFontType2")},
        {"BaseFont", PdfName(name)},      {"CIDSystemInfo", SystemInfo(font, cids)},
        {"FontDescriptor", beschreibung}, {"DW", Massstab(font)(font.AdvanceWidth(0))}};
    // W lists each glyph, so DW, the width of glyph 0, only counts for codes that belong to no
    // glyph.
    schrift["W"] = Widths(font, cids);
    if (!cff)
        schrift["CIDToGIDMap"] = PdfName("Identity");
    return schrift;
}

/// Six letters that hang on every byte of the font.
std::string SubsetTag(const TrueTypeFont& font) {
    uint64_t hash = 0xCBF2'9CE4'8422'2325; // FNV-1a
    for (uint8_t b : font.Bytes())
        hash = (hash ^ b) * 0x100'0000'01B3;
    std::string tag;
    // These are digits of base 26, the lowest first: a hash of 27 would give BBAAAA. Equal bytes
    // give equal tags.
    for (int i = 0; i < 6; i++, hash /= 26)
        tag += static_cast<char>('A' + hash % 26);
    return tag;
}

// Larger than any Unicode character, so the first character found for a code takes its place.
constexpr char32_t KeinZeichen = std::numeric_limits<char32_t>::max();

/// Of several characters that share a glyph, the smallest is what a text most likely means; but nobody writes
/// or looks for words in the radicals of East Asian characters.
constexpr char32_t Rang(char32_t zeichen) {
    // U+2F00 is smaller than U+4E00 but ranks behind it, so a glyph with both stands for U+4E00. A
    // radical still ranks before KeinZeichen and is kept where it is alone.
    return zeichen >= 0x2E80 && zeichen <= 0x2FDF ? KeinZeichen - 1 : zeichen;
}

/// What each code stands for.
std::map<uint16_t, std::u16string> TexteVon(const TrueTypeFont& font, const Cids& cids,
                                            const GlyphTexts& texts) {
    auto codeVon = [&](int glyphe) {
        bool mitCid = cids && glyphe >= 0 && size_t(glyphe) < cids->size();
        return static_cast<uint16_t>(mitCid ? (*cids)[size_t(glyphe)] : glyphe);
    };
    // The given texts go in first and try_emplace below leaves them alone, so a ligature keeps its
    // text even if the font maps a character to it.
    std::map<uint16_t, std::u16string> texte;
    for (auto& [glyphe, text] : texts)
        texte[codeVon(glyphe)] = text;

    // One place for each 16-bit code, so whatever codeVon returns is a valid index.
    std::vector<char32_t> zeichen(0x10000, KeinZeichen);
    font.Cmap().FuerAlle([&](char32_t c, int glyphe) {
        char32_t& bestes = zeichen[codeVon(glyphe)];
        if (Rang(c) < Rang(bestes))
            bestes = c;
    });
    for (size_t code = 0; code < zeichen.size(); code++)
        if (zeichen[code] != KeinZeichen)
            if (auto [eintrag, neu] = texte.try_emplace(static_cast<uint16_t>(code)); neu)
                HaengeSkalarAn(eintrag->second, zeichen[code]);
    return texte;
}

} // namespace

// Keeps printable ASCII without spaces and PDF delimiters, so "Noto Sans" becomes "NotoSans". If
// the font has no name or nothing of it is left, a fixed name without a tag is used.
std::string Type0FontBuilder::ComposeBaseFont(const TrueTypeFont& font) {
    std::string name;
    for (char16_t c : font.ReadNameRecord(6).value_or(u""))
        if (c >= 33 && c <= 126 && std::u16string_view(u"()<>[]{}/%#").find(c) == std::u16string_view::npos)
            name += static_cast<char>(c);
    return name.empty() ? "TervanTTF" : SubsetTag(font) + "+" + name;
}

std::string Type0FontBuilder::BuildToUnicode(const TrueTypeFont& font, const Cids& cids,
                                             const GlyphTexts& texts) {
    auto texte = TexteVon(font, cids, texts);
    std::string cmap = "/CIDInit /ProcSet findresource begin\n12 dict begin\nbegincmap\n"
                       "/CIDSystemInfo << /Registry (Adobe) /Ordering (UCS) /Supplement 0 >> def\n"
                       "/CMapName /Adobe-Identity-UCS def\n/CMapType 2 def\n"
                       "1 begincodespacerange\n<0000> <FFFF>\nendcodespacerange\n";
    cmap += std::to_string(texte.size()) + " beginbfchar\n";
    for (auto& [code, text] : texte) {
        cmap += '<';
        HaengeHexAn(cmap, code);
        cmap += "> <";
        for (char16_t einheit : text)
            HaengeHexAn(cmap, einheit);
        cmap += ">\n";
    }
    return cmap + "endbfchar\nendcmap\nCMapName currentdict /CMap defineresource pop\nend\nend\n";
}

std::vector<Type0FontBuilder::NumberedObject> Type0FontBuilder::Build(const TrueTypeFont& font,
                                                                      int firstObjectNumber, bool compress,
                                                                      const GlyphTexts& texts) {
    std::string name = ComposeBaseFont(font);
    auto cids = CffSubsetter::TryReadGidToCid(font);
    // Counted from the Type0 font at 0, the CID font is 1, the descriptor 2, the font program 3
    // and the ToUnicode map 4. With 10 as the first number, that makes objects 10 to 14.
    auto verweis = [&](int i) { return PdfReference{{firstObjectNumber + i, 0}}; };
    std::string cmap = BuildToUnicode(font, cids, texts);
    auto toUnicode = Stream({}, Bytes({cmap.begin(), cmap.end()}), compress);
    PdfDictionary type0{{"Type", PdfName("Font")},
                        {"Subtype", PdfName("Type0")},
                        {"BaseFont", PdfName(name)},
                        {"Encoding", PdfName("Identity-H")},
                        {"DescendantFonts", PdfArray{{verweis(1)}}},
                        {"ToUnicode", verweis(4)}};

    std::vector<NumberedObject> objekte;
    // The number comes from how many objects are there already, so the calls below must keep the
    // order that the references assume.
    auto fuege = [&](PdfObject objekt) {
        objekte.push_back({verweis(static_cast<int>(objekte.size())).Id, std::move(objekt)});
    };
    fuege(std::move(type0));
    fuege(CidFont(font, name, cids, verweis(2)));
    fuege(FontDescriptor(font, name, verweis(3)));
    fuege(FontProgram(font, cids, compress));
    fuege(std::move(toUnicode));
    return objekte;
}

} // namespace Tervan::Global::Pdf
