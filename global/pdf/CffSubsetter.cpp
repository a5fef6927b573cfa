#include "global/pdf/CffSubsetter.h"

#include "basis/Ausnahme.h"
#include "global/fonts/CharstringInterpreter.h"
#include "global/fonts/SfntWriter.h"

#include <numeric>

namespace Tervan::Global::Pdf {

using BigEndian::U16;
using BigEndian::U8;
using Fonts::CffDict;
using Fonts::CffIndex;
using Fonts::CffIndexWriter;
using Fonts::SfntWriter;
using Fonts::TrueTypeFont;

namespace {

using Bereich = std::span<const uint8_t>;

// Reading -------------------------------------------------------------------------

/// The start of a `CFF ` table: a head and four lists, the font's names, its Top DICT, its texts and the
/// subroutines that all its glyphs may call.
struct Tabellenanfang {
    explicit Tabellenanfang(Bereich tabelle);

    Bereich Vorn; // up to the Top DICT
    CffDict TopDict;
    Bereich Hinten; // from the Top DICT on
    CffIndex Texte, Subrs;
};

Tabellenanfang::Tabellenanfang(Bereich tabelle) {
    if (tabelle.size() < 4)
        throw InvalidDataException(u"CFF: zu kurz.");
    size_t ort = tabelle[2];
    if (ort < 4 || ort > tabelle.size())
        throw InvalidDataException(u"CFF: ungueltige hdrSize.");
    CffIndex::Read(tabelle, ort); // names
    Vorn = tabelle.first(ort);
    auto topDicts = CffIndex::Read(tabelle, ort);
    if (topDicts.Count() != 1)
        throw InvalidDataException(u"CFF: Top DICT INDEX muss genau einen Font enthalten.");
    TopDict = CffDict::Parse(topDicts[0].value_or(Bereich()));
    size_t hinten = ort;
    Texte = CffIndex::Read(tabelle, ort);
    Subrs = CffIndex::Read(tabelle, ort);
    Hinten = tabelle.subspan(hinten, ort - hinten);
}

/// Which name or character id each glyph has.
struct Charset {
    std::vector<int> Ids;
    Bereich Bytes;
};

Charset ReadCharset(Bereich tabelle, size_t ort, int glyphen) {
    Charset charset{{0}, {}}; // the first glyph is not in the table
    charset.Ids.reserve(static_cast<size_t>(glyphen));
    size_t anfang = ort, anzahl = static_cast<size_t>(glyphen);
    int format = U8(tabelle, ort++);
    if (format > 2)
        throw InvalidDataException(u"CFF: unbekanntes Charset-Format.");
    while (charset.Ids.size() < anzahl) {
        int id = U16(tabelle, ort);
        ort += 2;
        int weitere = format == 0 ? 0 : format == 1 ? U8(tabelle, ort) : U16(tabelle, ort);
        ort += static_cast<size_t>(format); // that many bytes
        for (; weitere >= 0 && charset.Ids.size() < anzahl; weitere--)
            charset.Ids.push_back(id++);
    }
    charset.Bytes = tabelle.subspan(anfang, ort - anfang);
    return charset;
}

Bereich ReadFdSelect(Bereich tabelle, size_t ort, int glyphen) {
    if (ort >= tabelle.size())
        throw InvalidDataException(u"CFF: FDSelect-Offset ungueltig.");
    size_t rest = tabelle.size() - ort;
    if (tabelle[ort] == 0) {
        if (size_t laenge = 1 + static_cast<size_t>(glyphen); laenge <= rest)
            return tabelle.subspan(ort, laenge);
        throw InvalidDataException(u"CFF: FDSelect Format 0 abgeschnitten.");
    }
    if (tabelle[ort] != 3)
        throw InvalidDataException(u"CFF: unbekanntes FDSelect-Format.");
    if (rest < 3)
        throw InvalidDataException(u"CFF: FDSelect Format 3 abgeschnitten.");
    if (size_t laenge = 5 + 3 * size_t{U16(tabelle, ort + 1)}; laenge <= rest)
        return tabelle.subspan(ort, laenge);
    throw InvalidDataException(u"CFF: FDSelect Format 3 jenseits der Tabelle.");
}

// Writing -------------------------------------------------------------------------

/// New operands of an operator.
struct Ersatz {
    int Operator;
    std::vector<size_t> Werte;
};

/// The DICT with other operands for some of its operators. Its length does not depend on them.
std::vector<uint8_t> BuildDict(const CffDict& dict, const std::vector<Ersatz>& ersatz) {
    std::vector<uint8_t> bytes;
    for (auto& eintrag : dict.Entries()) {
        // An encoding of the font's own would lie somewhere else now. Documents choose glyphs by number.
        if (eintrag.Operator == CffDict::Encoding && !eintrag.Operands.empty() && eintrag.Operands[0] > 1)
            continue;
        auto neu = std::ranges::find(ersatz, eintrag.Operator, &Ersatz::Operator);
        if (neu == ersatz.end()) {
            bytes.insert(bytes.end(), eintrag.Bytes.begin(), eintrag.Bytes.end());
            continue;
        }
        for (size_t wert : neu->Werte) {
            bytes.push_back(29);
            BigEndian::Haenge<uint32_t>(bytes, static_cast<uint32_t>(wert));
        }
        if (eintrag.Operator >= 1200)
            bytes.push_back(12);
        bytes.push_back(static_cast<uint8_t>(eintrag.Operator % 1200));
    }
    return bytes;
}

/// Values that the glyphs of one Font DICT have in common, and the subroutines that only they may call.
struct Privates {
    std::vector<uint8_t> Dict;
    Bereich Subrs; // will stand right behind the DICT, wherever they stood
    CffIndex SubrIndex;

    size_t Size() const { return Dict.size() + Subrs.size(); }
};

Privates ReadPrivate(Bereich tabelle, const CffDict& dict, const char16_t* fehlt) {
    auto [laenge, ort] = dict.Two(CffDict::Private).value_or(std::pair(-1, -1));
    if (laenge < 0 || ort < 0)
        throw InvalidDataException(fehlt);
    if (size_t(ort) + size_t(laenge) > tabelle.size())
        throw InvalidDataException(u"CFF: Private DICT jenseits der Tabelle.");
    Privates teil;
    auto werte = CffDict::Parse(tabelle.subspan(size_t(ort), size_t(laenge)));
    if (auto subrs = werte.Single(CffDict::Subrs)) {
        size_t anfang = size_t(ort) + size_t(*subrs), ende = anfang;
        teil.SubrIndex = CffIndex::Read(tabelle, ende);
        teil.Subrs = tabelle.subspan(anfang, ende - anfang);
    }
    size_t neueLaenge = BuildDict(werte, {{CffDict::Subrs, {0}}}).size();
    teil.Dict = BuildDict(werte, {{CffDict::Subrs, {neueLaenge}}});
    return teil;
}

std::vector<uint8_t> EncodeIndex(const std::vector<std::vector<uint8_t>>& eintraege) {
    CffIndexWriter index;
    for (auto& eintrag : eintraege)
        index.Add(eintrag);
    std::vector<uint8_t> bytes;
    index.Write(bytes);
    return bytes;
}

// Cutting ---------------------------------------------------------------------------

class Zuschnitt {
public:
    Zuschnitt(Bereich tabelle, int glyphen) : tabelle_(tabelle), glyphen_(glyphen), anfang_(tabelle) {
        if (anfang_.TopDict.Has(CffDict::Ros))
            LiesNachZeichen();
        else
            LiesNachNamen();
    }

    /// The table with these glyphs and the first one.
    std::vector<uint8_t> Behalte(std::span<const int> glyphen) const;

private:
    /// Where the parts lie in the new table.
    struct Lage {
        size_t Charset = 0, FdSelect = 0, CharStrings = 0;
        size_t Danach = 0; // the Font DICTs, or the Private DICT of a font that has none
    };

    void LiesNachNamen();
    void LiesNachZeichen();
    void LiesCharStrings(int ort);
    void Pruefe(int glyphe, Fonts::Arbeitsvorrat& vorrat) const;
    std::vector<uint8_t> BuildCharStrings(std::span<const int> glyphen) const;
    std::vector<uint8_t> BuildTopDict(const Lage& lage) const;
    std::vector<uint8_t> BuildFontDicts(size_t ort) const;

    Bereich tabelle_;
    int glyphen_;
    Tabellenanfang anfang_;
    CffIndex charStrings_;
    Bereich charset_, fdSelect_;
    std::vector<CffDict> fontDicts_; // of a font whose glyphs have character ids
    std::vector<Privates> privates_; // one for each of them, else one
};

void Zuschnitt::LiesNachNamen() {
    auto charStrings = anfang_.TopDict.Single(CffDict::CharStrings);
    if (!charStrings)
        throw InvalidDataException(u"CFF: Top DICT ohne CharStrings-Operator.");
    privates_.push_back(
        ReadPrivate(tabelle_, anfang_.TopDict, u"CFF: Top DICT ohne gueltigen Private-Operator."));
    LiesCharStrings(*charStrings);
    if (int ort = anfang_.TopDict.Single(CffDict::Charset).value_or(0); ort > 2)
        charset_ = ReadCharset(tabelle_, static_cast<size_t>(ort), glyphen_).Bytes;
}

void Zuschnitt::LiesNachZeichen() {
    int charset = anfang_.TopDict.Single(CffDict::Charset).value_or(0);
    int charStrings = anfang_.TopDict.Single(CffDict::CharStrings).value_or(-1);
    int fdArray = anfang_.TopDict.Single(CffDict::FDArray).value_or(-1);
    int fdSelect = anfang_.TopDict.Single(CffDict::FDSelect).value_or(-1);
    if (charset < 3 || charStrings < 0 || fdArray < 0 || fdSelect < 0)
        throw InvalidDataException(u"CFF: CID-keyed ohne Charset/FDArray/FDSelect.");
    LiesCharStrings(charStrings);
    charset_ = ReadCharset(tabelle_, static_cast<size_t>(charset), glyphen_).Bytes;
    fdSelect_ = ReadFdSelect(tabelle_, static_cast<size_t>(fdSelect), glyphen_);

    size_t ort = static_cast<size_t>(fdArray);
    auto dicts = CffIndex::Read(tabelle_, ort);
    if (dicts.Count() == 0)
        throw InvalidDataException(u"CFF: leeres FDArray.");
    if (dicts.Count() > 256) // their numbers have one byte
        throw InvalidDataException(u"CFF: ungueltige Zahl von Font-DICTs.");
    size_t laenge = 0;
    for (size_t i = 0; i < dicts.Count(); i++) {
        fontDicts_.push_back(CffDict::Parse(dicts[i].value_or(Bereich())));
        privates_.push_back(
            ReadPrivate(tabelle_, fontDicts_.back(), u"CFF: Font-DICT ohne gueltigen Private-Operator."));
        // In a hostile font, many may share the same long stretch.
        if ((laenge += privates_.back().Size()) > tabelle_.size())
            throw InvalidDataException(u"CFF: Font-DICTs sind zu lang.");
    }
}

void Zuschnitt::LiesCharStrings(int anfang) {
    size_t ort = static_cast<size_t>(anfang);
    charStrings_ = CffIndex::Read(tabelle_, ort);
    if (charStrings_.Count() != static_cast<size_t>(glyphen_))
        throw InvalidDataException(u"CFF: CharStrings-Anzahl weicht von maxp ab.");
}

/// A glyph may consist of two others, which it names in a way that nobody could follow here.
void Zuschnitt::Pruefe(int glyphe, Fonts::Arbeitsvorrat& vorrat) const {
    struct {
        void MoveTo(double, double) {}
        void LineTo(double, double) {}
        void CubicTo(double, double, double, double, double, double) {}
    } nirgends;
    constexpr int hoechsteTiefe = 60;
    size_t fontDict = Fonts::FdSelect(fdSelect_, 0)[glyphe];
    if (fontDict >= privates_.size())
        throw InvalidDataException(u"CFF: FDSelect verweist auf eine unbekannte FD.");
    Fonts::CharstringInterpreter lauf(nirgends, {privates_[fontDict].SubrIndex, anfang_.Subrs, hoechsteTiefe},
                                      vorrat);
    auto charstring = charStrings_[static_cast<size_t>(glyphe)];
    if (!charstring)
        throw InvalidDataException(u"CFF: Charstring jenseits der Tabelle.");
    lauf.Run(*charstring);
    if (lauf.IsAccented())
        throw InvalidDataException(u"CFF: seac-Glyphe — Ganzdatei-Fallback.");
}

/// All glyphs, but those that are not kept draw nothing.
std::vector<uint8_t> Zuschnitt::BuildCharStrings(std::span<const int> glyphen) const {
    std::vector<bool> behalten(charStrings_.Count() + 1);
    behalten[0] = true;
    for (int glyphe : glyphen)
        if (glyphe >= 0 && glyphe < glyphen_)
            behalten[size_t(glyphe)] = true;

    constexpr std::array<uint8_t, 1> leer = {14}; // endchar
    // Sound fonts take a few steps for each of their bytes.
    Fonts::Arbeitsvorrat vorrat(1'000'000 + 16 * tabelle_.size());
    CffIndexWriter index;
    for (int glyphe = 0; glyphe < glyphen_; glyphe++) {
        if (!behalten[size_t(glyphe)]) {
            index.Add(leer);
            continue;
        }
        Pruefe(glyphe, vorrat);
        index.Add(*charStrings_[size_t(glyphe)]);
    }
    std::vector<uint8_t> bytes;
    index.Write(bytes);
    return bytes;
}

std::vector<uint8_t> Zuschnitt::BuildTopDict(const Lage& lage) const {
    std::vector<Ersatz> ersatz = {{CffDict::CharStrings, {lage.CharStrings}},
                                  {CffDict::FDSelect, {lage.FdSelect}},
                                  {CffDict::FDArray, {lage.Danach}},
                                  {CffDict::Private, {privates_[0].Dict.size(), lage.Danach}}};
    if (!charset_.empty()) // else it is one that the format defines
        ersatz.push_back({CffDict::Charset, {lage.Charset}});
    return EncodeIndex({BuildDict(anfang_.TopDict, ersatz)});
}

std::vector<uint8_t> Zuschnitt::BuildFontDicts(size_t ort) const {
    std::vector<std::vector<uint8_t>> dicts;
    for (size_t i = 0; i < fontDicts_.size(); i++) {
        auto& teil = privates_[i];
        dicts.push_back(BuildDict(fontDicts_[i], {{CffDict::Private, {teil.Dict.size(), ort}}}));
        ort += teil.Size();
    }
    return EncodeIndex(dicts);
}

std::vector<uint8_t> Zuschnitt::Behalte(std::span<const int> glyphen) const {
    auto charStrings = BuildCharStrings(glyphen);
    // The lengths of the DICTs do not depend on the offsets in them.
    Lage lage;
    lage.Charset = anfang_.Vorn.size() + BuildTopDict({}).size() + anfang_.Hinten.size();
    lage.FdSelect = lage.Charset + charset_.size();
    lage.CharStrings = lage.FdSelect + fdSelect_.size();
    lage.Danach = lage.CharStrings + charStrings.size();
    auto topDict = BuildTopDict(lage);
    std::vector<uint8_t> fontDicts;
    if (!fontDicts_.empty())
        fontDicts = BuildFontDicts(lage.Danach + BuildFontDicts(0).size());

    std::vector<uint8_t> neu;
    auto fuege = [&](Bereich teil) { neu.insert(neu.end(), teil.begin(), teil.end()); };
    for (Bereich teil : {anfang_.Vorn, Bereich(topDict), anfang_.Hinten, charset_, fdSelect_,
                         Bereich(charStrings), Bereich(fontDicts)})
        fuege(teil);
    for (auto& teil : privates_) {
        fuege(teil.Dict);
        fuege(teil.Subrs);
    }
    return neu;
}

/// Those that readers of PDF files do not look at.
constexpr Fonts::Tag Weggelassene[] = {"GPOS", "GSUB", "GDEF", "BASE", "JSTF", "kern"};

template <typename F>
auto OhneFehler(F&& lies) -> decltype(lies()) {
    try {
        return lies();
    } catch (const InvalidDataException&) {
    } catch (const ArgumentException&) {
    }
    return {};
}

} // namespace

Bytes CffSubsetter::Subset(const TrueTypeFont& font, std::span<const int> usedGlyphIds) {
    auto tabelle = font.Tabelle("CFF ");
    if (tabelle.empty())
        throw InvalidDataException(u"CFF: Tabelle fehlt oder ist ungueltig platziert.");
    auto cff = Zuschnitt(tabelle, font.GlyphCount()).Behalte(usedGlyphIds);
    std::vector<SfntWriter::Table> tabellen = {{"CFF ", cff}};
    for (auto& eintrag : font.Tables()) {
        auto daten = font.Tabelle(eintrag.Tag);
        if (eintrag.Tag != Fonts::Tag("CFF ") && daten.size() == eintrag.Length &&
            !std::ranges::count(Weggelassene, eintrag.Tag))
            tabellen.push_back({eintrag.Tag, daten});
    }
    return SfntWriter::Write(SfntWriter::CffVersion, std::move(tabellen));
}

std::optional<std::vector<int>> CffSubsetter::TryReadGidToCid(const TrueTypeFont& font) {
    return OhneFehler([&]() -> std::optional<std::vector<int>> {
        auto tabelle = font.Tabelle("CFF ");
        Tabellenanfang anfang(tabelle);
        int charset = anfang.TopDict.Single(CffDict::Charset).value_or(0);
        if (!anfang.TopDict.Has(CffDict::Ros) || font.GlyphCount() == 0 || charset < 0 || charset == 1 ||
            charset == 2)
            return {};
        if (charset > 0)
            return ReadCharset(tabelle, static_cast<size_t>(charset), font.GlyphCount()).Ids;
        std::vector<int> gleiche(static_cast<size_t>(font.GlyphCount()));
        std::iota(gleiche.begin(), gleiche.end(), 0);
        return gleiche;
    });
}

std::optional<CffSubsetter::CidSystemInfo> CffSubsetter::TryReadCidSystemInfo(const TrueTypeFont& font) {
    return OhneFehler([&]() -> std::optional<CidSystemInfo> {
        Tabellenanfang anfang(font.Tabelle("CFF "));
        auto ros = std::ranges::find(anfang.TopDict.Entries(), int{CffDict::Ros}, &CffDict::Entry::Operator);
        if (ros == anfang.TopDict.Entries().end() || ros->Operands.size() < 3)
            return {};
        // The format defines the first texts; of those, none names character ids.
        auto text = [&](double nummer) {
            constexpr int ersterEigener = 391;
            int i = GanzInt(nummer) - ersterEigener;
            auto bytes = i >= 0 ? anfang.Texte[static_cast<size_t>(i)] : std::nullopt;
            if (!bytes)
                throw InvalidDataException();
            std::string ascii(bytes->begin(), bytes->end());
            std::ranges::replace_if(
                ascii, [](char c) { return static_cast<uint8_t>(c) > 127; }, '?');
            return ascii;
        };
        return CidSystemInfo{text(ros->Operands[0]), text(ros->Operands[1]), GanzInt(ros->Operands[2])};
    });
}

} // namespace Tervan::Global::Pdf
