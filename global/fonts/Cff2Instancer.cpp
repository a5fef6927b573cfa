/*
 * Makes a static font from a variable one with a `CFF2` table, at given coordinates in its design
 * space. Instantiate reads the table into a Cff2Instanz and then runs the charstring of each glyph
 * in order, with the outlines going to a Cff2StaticFontBuilder that finally builds the file. The
 * instance is also the Blender that the interpreter asks for the factors of the current variation
 * data. One budget of steps is shared by all glyphs, so the whole conversion is bounded.
 */
#include "global/fonts/Cff2Instancer.h"

#include "basis/fehler/Ausnahme.h"
#include "global/fonts/Cff2StaticFontBuilder.h"
#include "global/fonts/CharstringInterpreter.h"
#include "global/fonts/ItemVariationStore.h"
#include "global/fonts/TrueTypeFont.h"

namespace Tervan::Global::Fonts {

using BigEndian::U16;
using BigEndian::U32;

namespace {

constexpr int HoechsteTiefe = 64;

/// An INDEX with a count of 32 bits.
CffIndex ReadIndex32(std::span<const uint8_t> tabelle, size_t ort) {
    if (ort + 4 > tabelle.size())
        throw InvalidDataException(u"CFF2: INDEX-Header jenseits der Tabelle.");
    size_t anzahl = U32(tabelle, ort);
    // An empty INDEX consists of its count alone, so this has to come before the offset size is
    // read.
    if (anzahl == 0)
        return {};
    if (ort + 4 == tabelle.size())
        throw InvalidDataException(u"CFF2: INDEX ohne offSize.");
    int offSize = tabelle[ort + 4];
    if (offSize < 1 || offSize > 4)
        throw InvalidDataException(u"CFF2: ungueltige offSize.");
    // There is one offset more than there are objects: 3 objects with 2-byte offsets need 8 bytes
    // from ort + 5. Where the objects themselves lie is checked when they are fetched.
    if (ort + 5 + (anzahl + 1) * size_t(offSize) > tabelle.size())
        throw InvalidDataException(u"CFF2: INDEX-Offsets abgeschnitten.");
    return CffIndex(tabelle, ort + 5, anzahl, offSize);
}

// Turns an object that the index cannot deliver into an error, so callers get a usable span or an
// exception.
std::span<const uint8_t> Objekt(const CffIndex& index, size_t i) {
    if (auto objekt = index[i])
        return *objekt;
    throw InvalidDataException(u"CFF2: INDEX-Objekt jenseits der Tabelle.");
}

/// A `CFF2` table at one place in the design space.
class Cff2Instanz final : public Blender {
public:
    // Table and coordinates are kept as views and must outlive the instance. The budget grows with
    // the table: 10,000 bytes allow 1,000,000 + 2,560,000 = 3,560,000 steps.
    Cff2Instanz(std::span<const uint8_t> tabelle, std::span<const double> koordinaten)
        : tabelle_(tabelle), koordinaten_(koordinaten), vorrat_(1'000'000 + 256 * tabelle.size()) {
        // Five bytes are needed at least, because the header size is at 2 and the length of the
        // Top DICT at 3 and 4.
        if (tabelle.size() <= 4 || tabelle[0] != 2)
            throw InvalidDataException(u"CFF2: kein Header (major != 2).");
        size_t ort = tabelle[2];
        size_t laenge = U16(tabelle, 3);
        if (ort + laenge > tabelle.size())
            throw InvalidDataException(u"CFF2: Top DICT jenseits der Tabelle.");
        auto topDict = CffDict::ParseTolerant(tabelle.subspan(ort, laenge));
        auto charStrings = topDict.Single(CffDict::CharStrings);
        auto fdArray = topDict.Single(CffDict::FDArray);
        if (!charStrings || !fdArray)
            throw InvalidDataException(u"CFF2: CharStrings/FDArray fehlt.");
        // The global subroutines have no offset of their own; they follow directly behind the Top
        // DICT.
        globaleSubrs_ = ReadIndex32(tabelle, ort + laenge);
        charStrings_ = ReadIndex32(tabelle, size_t(*charStrings));
        if (auto speicher = topDict.Single(CffDict::VariationStore)) // behind a length of 16 bits
            speicher_.emplace(tabelle, size_t(*speicher) + 2, 0,
                              u"CFF2: unbekanntes ItemVariationStore-Format ");
        auto fontDicts = ReadIndex32(tabelle, size_t(*fdArray));
        // More of them could not be chosen.
        for (size_t i = 0; i < std::min<size_t>(fontDicts.Count(), 256); i++)
            LiesFontDict(CffDict::ParseTolerant(Objekt(fontDicts, i)));
        if (auto fdSelect = topDict.Single(CffDict::FDSelect))
            fdSelect_ = FdSelect(tabelle, size_t(*fdSelect));
    }

    size_t GlyphCount() const { return charStrings_.Count(); }

    void Run(size_t glyphe, Cff2StaticFontBuilder& ziel) {
        static const FontDict keines;
        size_t nummer = fdSelect_[static_cast<int>(glyphe)];
        // A number beyond the list gets an empty dictionary, without local subroutines and with
        // variation index 0. It is static so that the reference stays valid.
        auto& fontDict = nummer < fontDicts_.size() ? fontDicts_[nummer] : keines;
        // Set anew for each glyph, because the charstring before may have switched to other
        // variation data.
        Select(fontDict.VsIndex);
        CharstringInterpreter(ziel, {fontDict.Subrs, globaleSubrs_, HoechsteTiefe}, vorrat_, this)
            .Run(Objekt(charStrings_, glyphe));
        ziel.EndGlyph();
    }

    // The span points into a list that Select refills, so it must not be kept across a change of
    // the index.
    std::span<const double> Scalars() const override { return faktoren_; }
    void Select(int vsindex) override {
        // Glyphs mostly share an index; staying with it saves computing the factors and spending
        // steps on them.
        if (vsindex == vsindex_)
            return;
        vsindex_ = vsindex;
        faktoren_.clear();
        // Without a variation store, or with a negative index, the list stays empty.
        if (speicher_ && vsindex >= 0)
            faktoren_ = speicher_->Scalars(static_cast<size_t>(vsindex), koordinaten_, vorrat_);
    }

private:
    struct FontDict {
        CffIndex Subrs;
        int VsIndex = 0;
    };

    void LiesFontDict(const CffDict& dict) {
        FontDict neu;
        // Private holds its length first, then its offset. If it is missing, the length of 0 leads
        // to an empty entry, which is still appended so that later entries keep the numbers
        // FDSelect uses.
        auto [laenge, ort] = dict.Two(CffDict::Private).value_or(std::pair(0, 0));
        if (laenge > 0) {
            auto privat = CffDict::ParseTolerant(Ausschnitt(tabelle_, size_t(ort), size_t(laenge)));
            // This offset counts from the start of the Private DICT, not of the table: with
            // Private at 500 and an offset of 40 the INDEX is at 540.
            if (auto subrs = privat.Single(CffDict::Subrs))
                neu.Subrs = ReadIndex32(tabelle_, size_t(ort) + size_t(*subrs));
            neu.VsIndex = privat.Single(CffDict::VsIndex).value_or(0);
        }
        fontDicts_.push_back(neu);
    }

    std::span<const uint8_t> tabelle_;
    std::span<const double> koordinaten_;
    Arbeitsvorrat vorrat_;
    CffIndex charStrings_;
    CffIndex globaleSubrs_;
    std::vector<FontDict> fontDicts_;
    FdSelect fdSelect_;
    std::optional<ItemVariationStore> speicher_;
    // Differs from the default index 0, so the first Select really computes the factors.
    int vsindex_ = -1;
    std::vector<double> faktoren_;
};

} // namespace

Bytes Cff2Instancer::Instantiate(const TrueTypeFont& font, std::span<const double> koordinaten) {
    auto tabelle = font.Tabelle("CFF2");
    // Empty also when the font lists the table but its data lies outside the file; the second
    // lookup picks the fitting message.
    if (tabelle.empty())
        throw InvalidDataException(font.TryGetTable("CFF2") ? u"CFF2-Tabelle jenseits der Datei."
                                                            : u"Keine CFF2-Tabelle.");
    Cff2Instanz instanz(tabelle, koordinaten);
    // The INDEX can count with 32 bits, but a font numbers its glyphs with 16: 65,535 pass, 65,536
    // are refused.
    if (instanz.GlyphCount() > 0xFFFF)
        throw InvalidDataException(u"CFF2: zu viele Glyphen.");
    Cff2StaticFontBuilder ziel(font, koordinaten);
    // The builder is not told the glyph's number, so the order of these runs decides which glyph
    // is which.
    for (size_t glyphe = 0; glyphe < instanz.GlyphCount(); glyphe++)
        instanz.Run(glyphe, ziel);
    return ziel.Build();
}

} // namespace Tervan::Global::Fonts
