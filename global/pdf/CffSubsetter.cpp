/*
 * Cuts the `CFF ` table of a font down to the glyphs that a PDF document uses, and reads which
 * character ids a font's glyphs have. Zuschnitt first takes the old table apart; then each glyph
 * that stays goes through Ausschreiber, which resolves its subroutine calls, and Baue joins the
 * parts and computes their new offsets. Subset keeps the glyph numbers, while CutCidKeyed numbers
 * the glyphs anew. Many parts are views into the old table, so the font's data must outlive the
 * work. Broken data ends in an InvalidDataException, which the two TryRead methods turn into no
 * value.
 */
#include "global/pdf/CffSubsetter.h"

#include "basis/fehler/Ausnahme.h"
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
    // The same list as Texte, but as raw bytes, which Baue copies unchanged so that the text
    // numbers in the DICTs stay valid.
    Bereich Textbytes;
    CffIndex Texte, Subrs;
};

// Each Read moves ort on to the list that follows, so the reads have to keep the order of the
// table.
Tabellenanfang::Tabellenanfang(Bereich tabelle) {
    if (tabelle.size() < 4)
        throw InvalidDataException(u"CFF: zu kurz.");
    // The third byte holds the length of the head, which may be more than the four bytes known
    // here; the names start behind it.
    size_t ort = tabelle[2];
    if (ort < 4 || ort > tabelle.size())
        throw InvalidDataException(u"CFF: ungueltige hdrSize.");
    CffIndex::Read(tabelle, ort); // names
    Vorn = tabelle.first(ort);
    auto topDicts = CffIndex::Read(tabelle, ort);
    if (topDicts.Count() != 1)
        throw InvalidDataException(u"CFF: Top DICT INDEX muss genau einen Font enthalten.");
    TopDict = CffDict::Parse(topDicts[0].value_or(Bereich()));
    // Kept because Read moves ort; the two together bound the raw bytes of the list.
    size_t texte = ort;
    Texte = CffIndex::Read(tabelle, ort);
    Textbytes = tabelle.subspan(texte, ort - texte);
    Subrs = CffIndex::Read(tabelle, ort);
}

/// Which name or character id each glyph has.
struct Charset {
    // The place in the list is the glyph's number.
    std::vector<int> Ids;
    Bereich Bytes;
};

// Format 0 lists one id for each glyph, formats 1 and 2 list runs: a first id and how many follow
// it. With five glyphs in format 1, a run of 10 with 3 more gives the Ids 0, 10, 11, 12, 13. Bytes
// covers the format byte and just the runs that were needed.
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
        // The second condition cuts off a run that claims more glyphs than the font has.
        for (; weitere >= 0 && charset.Ids.size() < anzahl; weitere--)
            charset.Ids.push_back(id++);
    }
    charset.Bytes = tabelle.subspan(anfang, ort - anfang);
    return charset;
}

// Gives the raw bytes of the list that assigns each glyph its Font DICT. Only the format and the
// length are checked here; the numbers are checked in Ausgeschrieben, when a glyph is looked up.
Bereich ReadFdSelect(Bereich tabelle, size_t ort, int glyphen) {
    if (ort >= tabelle.size())
        throw InvalidDataException(u"CFF: FDSelect-Offset ungueltig.");
    size_t rest = tabelle.size() - ort;
    if (tabelle[ort] == 0) {
        // One byte for the format and one for each glyph.
        if (size_t laenge = 1 + static_cast<size_t>(glyphen); laenge <= rest)
            return tabelle.subspan(ort, laenge);
        throw InvalidDataException(u"CFF: FDSelect Format 0 abgeschnitten.");
    }
    if (tabelle[ort] != 3)
        throw InvalidDataException(u"CFF: unbekanntes FDSelect-Format.");
    // The count of ranges lies in the second and third byte, so these have to exist before it is
    // read.
    if (rest < 3)
        throw InvalidDataException(u"CFF: FDSelect Format 3 abgeschnitten.");
    // Format and count take three bytes, each range three and the closing glyph number two: two
    // ranges make 5 + 3 * 2 = 11.
    if (size_t laenge = 5 + 3 * size_t{U16(tabelle, ort + 1)}; laenge <= rest)
        return tabelle.subspan(ort, laenge);
    throw InvalidDataException(u"CFF: FDSelect Format 3 jenseits der Tabelle.");
}

// Writing -------------------------------------------------------------------------

/// New operands of an operator.
struct Ersatz {
    // An operator of two bytes, 12 and x, is held as 1200 + x.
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
        if (eintrag.Operator == CffDict::Subrs)
            continue; // nobody calls them any more
        // Replacements apply only to operators that the DICT already has; one for an absent
        // operator has no effect. BuildTopDict relies on this.
        auto neu = std::ranges::find(ersatz, eintrag.Operator, &Ersatz::Operator);
        if (neu == ersatz.end()) {
            bytes.insert(bytes.end(), eintrag.Bytes.begin(), eintrag.Bytes.end());
            continue;
        }
        // The byte 29 announces a 32-bit integer, so each operand takes five bytes whatever its
        // value. A shorter form for small numbers would let the length vary with the offsets, and
        // Baue could not measure a DICT before it knows them.
        for (size_t wert : neu->Werte) {
            bytes.push_back(29);
            BigEndian::Haenge<uint32_t>(bytes, static_cast<uint32_t>(wert));
        }
        // 1236 is written as 12 and 36, while an operator below 1200 is a single byte.
        if (eintrag.Operator >= 1200)
            bytes.push_back(12);
        bytes.push_back(static_cast<uint8_t>(eintrag.Operator % 1200));
    }
    return bytes;
}

/// Values that the glyphs of one Font DICT have in common, and the subroutines that only they may call.
struct Privates {
    std::vector<uint8_t> Dict;
    CffIndex Subrs;
};

// The operator holds a length and an offset. Where it is missing, both become -1 and the caller's
// message is thrown. The subroutines are read for Ausschreiber, but the new DICT no longer refers
// to them.
Privates ReadPrivate(Bereich tabelle, const CffDict& dict, const char16_t* fehlt) {
    auto [laenge, ort] = dict.Two(CffDict::Private).value_or(std::pair(-1, -1));
    if (laenge < 0 || ort < 0)
        throw InvalidDataException(fehlt);
    if (size_t(ort) + size_t(laenge) > tabelle.size())
        throw InvalidDataException(u"CFF: Private DICT jenseits der Tabelle.");
    Privates teil;
    auto werte = CffDict::Parse(tabelle.subspan(size_t(ort), size_t(laenge)));
    if (auto subrs = werte.Single(CffDict::Subrs)) {
        // This offset counts from the start of the Private DICT, not of the table: a DICT at 1000
        // with Subrs 40 has its list at 1040.
        size_t anfang = size_t(ort) + size_t(*subrs);
        teil.Subrs = CffIndex::Read(tabelle, anfang);
    }
    teil.Dict = BuildDict(werte, {});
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

// Glyphs ----------------------------------------------------------------------------

/// Writes a charstring out in full: what stands in subroutines takes the place of their calls. The few glyphs
/// of a document are shorter so than a font's tens of thousands of subroutines.
class Ausschreiber {
public:
    Ausschreiber(const CffIndex& lokale, const CffIndex& globale, Fonts::Arbeitsvorrat& vorrat)
        : lokale_(lokale), globale_(globale), vorrat_(vorrat) {}

    // One object serves for one charstring: the result is moved out, and the hint count and the
    // end flag are not reset.
    std::vector<uint8_t> Schreibe(Bereich charstring) {
        Lauf(charstring, 0);
        return std::move(neu_);
    }

private:
    // Runs through a charstring or a subroutine and appends to neu_. All depths share the pending
    // numbers, the hint count and the end flag, since a subroutine may take numbers from its
    // caller or leave some behind.
    void Lauf(Bereich charstring, int tiefe) {
        for (size_t ort = 0; ort < charstring.size() && !beendet_;) {
            // One step for each number or operator, as calls within calls can multiply the work
            // far beyond the size of the font.
            vorrat_.Nimm();
            size_t anfang = ort;
            int b = charstring[ort++];
            if (b >= 32 || b == 28) {
                double wert = Fonts::CharstringZahl(b, charstring, ort);
                // Numbers are copied at once, before it is known whether they belong to a drawing
                // operator or a call. Their place is noted first, so that Rufe can cut the number
                // of a subroutine out again.
                zahlen_.push_back({neu_.size(), wert});
                Kopiere(charstring, anfang, ort);
                continue;
            }
            switch (b) {
            case 10: // callsubr
                // Neither the call nor a return is copied, and the other pending numbers stay for
                // the operator that comes next.
                Rufe(lokale_, tiefe);
                continue;
            case 29: // callgsubr
                Rufe(globale_, tiefe);
                continue;
            case 11: // return
                return;
            case 14: // endchar
                // Ends the loops of the callers as well, because endchar may stand inside a
                // subroutine.
                beendet_ = true;
                // The glyph names two others, in a way that nobody could follow here.
                if (zahlen_.size() > 3)
                    throw InvalidDataException(u"CFF: seac-Glyphe — Ganzdatei-Fallback.");
                break;
            case 1:  // hstem
            case 3:  // vstem
            case 18: // hstemhm
            case 23: // vstemhm
                // Each hint takes two numbers. An odd one is the glyph's width, which the division
                // drops: five numbers make two hints.
                hilfslinien_ += zahlen_.size() / 2;
                break;
            case 19: // hintmask
            case 20: // cntrmask
                // Numbers that are still pending before a mask are vertical hints whose operator
                // was left out, so they count too.
                hilfslinien_ += zahlen_.size() / 2;
                // The mask has one bit for each hint, in whole bytes: nine hints take (9 + 7) / 8
                // = 2. A wrong count would make mask bytes pass for operators, or the reverse.
                ort += (hilfslinien_ + 7) / 8;
                break;
            case 12:
                ort++;
                // Beyond the curves of flex there are sums and conditions, which no font uses.
                if (int zweites = BigEndian::U8(charstring, ort - 1); zweites < 34 || zweites > 37)
                    throw InvalidDataException(u"CFF: Rechenbefehl im Charstring.");
                break;
            }
            // Takes the operator with its second byte or its mask; its numbers are already in
            // neu_.
            Kopiere(charstring, anfang, ort);
            zahlen_.clear();
        }
    }
    void Kopiere(Bereich charstring, size_t ab, size_t bis) {
        // A mask or a second byte may have moved the position past the end, which shows up here.
        if (bis > charstring.size())
            throw InvalidDataException(u"CFF: Charstring abgeschnitten.");
        neu_.insert(neu_.end(), charstring.begin() + ptrdiff_t(ab), charstring.begin() + ptrdiff_t(bis));
    }
    // Takes the last pending number as the subroutine's number and runs that subroutine in place
    // of the call.
    void Rufe(const CffIndex& subrs, int tiefe) {
        constexpr int hoechsteTiefe = 60;
        // The limit on the depth also stops subroutines that call themselves.
        if (zahlen_.empty() || tiefe == hoechsteTiefe)
            throw InvalidDataException(u"CFF: Aufruf ohne Nummer oder zu tief.");
        auto [ort, wert] = zahlen_.back();
        zahlen_.pop_back();
        // neu_ ends with the pending numbers, as an operator clears the list; cutting it back to
        // ort therefore removes just this number.
        neu_.resize(ort);
        // Numbers in the charstring are shifted by a bias that depends on the list: with a bias of
        // 107, -100 calls subroutine 7.
        int64_t nummer = GanzInt(wert) + int64_t{subrs.Bias()};
        auto subr = nummer >= 0 ? subrs[static_cast<size_t>(nummer)] : std::nullopt;
        if (!subr)
            throw InvalidDataException(u"CFF: Subroutinen-Index ausserhalb.");
        Lauf(*subr, tiefe + 1);
    }

    struct Zahl {
        size_t Ort; // in the new charstring
        double Wert;
    };
    // Only references, so the lists and the store must outlive the object.
    const CffIndex &lokale_, &globale_;
    Fonts::Arbeitsvorrat& vorrat_;
    std::vector<uint8_t> neu_;
    std::vector<Zahl> zahlen_; // since the last operator
    // Counted over the whole glyph, across subroutines, because the length of each mask depends on
    // all hints before it.
    size_t hilfslinien_ = 0;
    bool beendet_ = false;
};

// Cutting ---------------------------------------------------------------------------

class Zuschnitt {
public:
    // The operator Ros marks a font whose glyphs have character ids. Its glyphs are spread over
    // Font DICTs, while a font with names has one Private DICT for all of them.
    Zuschnitt(Bereich tabelle, int glyphen) : tabelle_(tabelle), glyphen_(glyphen), anfang_(tabelle) {
        if (anfang_.TopDict.Has(CffDict::Ros))
            LiesNachZeichen();
        else
            LiesNachNamen();
    }

    /// The table with these glyphs and the first one; the others are empty.
    std::vector<uint8_t> Behalte(std::span<const int> glyphen) const;
    /// The table of a font with character ids with these glyphs alone, the first one among them.
    std::vector<uint8_t> Nur(std::span<const int> glyphen);

private:
    /// Where the parts lie in the new table.
    struct Lage {
        size_t Charset = 0, FdSelect = 0, CharStrings = 0;
        size_t Danach = 0; // the Font DICTs, or the Private DICT of a font that has none
    };

    void LiesNachNamen();
    void LiesNachZeichen();
    void LiesCharStrings(int ort);
    std::vector<uint8_t> Ausgeschrieben(int glyphe, Fonts::Arbeitsvorrat& vorrat) const;
    std::vector<uint8_t> Baue(const CffIndexWriter& glyphen) const;
    std::vector<uint8_t> BuildTopDict(const Lage& lage) const;
    std::vector<uint8_t> BuildFontDicts(size_t ort) const;
    /// Sound fonts take a few steps for each of their bytes.
    Fonts::Arbeitsvorrat Vorrat() const { return Fonts::Arbeitsvorrat(1'000'000 + 16 * tabelle_.size()); }

    Bereich tabelle_;
    int glyphen_;
    Tabellenanfang anfang_;
    CffIndex charStrings_;
    // Filled only for a font with character ids, by glyph number.
    std::vector<int> ids_; // of the glyphs
    // Views into the old table, or after Nur into the two vectors below; empty if the font has no
    // such list of its own.
    Bereich charset_, fdSelect_;
    std::vector<uint8_t> neueCharset_, neueFdSelect_;
    std::vector<CffDict> fontDicts_; // of a font whose glyphs have character ids
    std::vector<Privates> privates_; // one for each of them, else one
};

// A font with names has its Private DICT directly in the Top DICT, so privates_ gets a single
// entry and fontDicts_ stays empty.
void Zuschnitt::LiesNachNamen() {
    auto charStrings = anfang_.TopDict.Single(CffDict::CharStrings);
    if (!charStrings)
        throw InvalidDataException(u"CFF: Top DICT ohne CharStrings-Operator.");
    privates_.push_back(
        ReadPrivate(tabelle_, anfang_.TopDict, u"CFF: Top DICT ohne gueltigen Private-Operator."));
    LiesCharStrings(*charStrings);
    // Values from 0 to 2 are not offsets but charsets that the format defines. Then charset_ stays
    // empty, and BuildTopDict leaves the operator as it was.
    if (int ort = anfang_.TopDict.Single(CffDict::Charset).value_or(0); ort > 2)
        charset_ = ReadCharset(tabelle_, static_cast<size_t>(ort), glyphen_).Bytes;
}

void Zuschnitt::LiesNachZeichen() {
    int charset = anfang_.TopDict.Single(CffDict::Charset).value_or(0);
    int charStrings = anfang_.TopDict.Single(CffDict::CharStrings).value_or(-1);
    int fdArray = anfang_.TopDict.Single(CffDict::FDArray).value_or(-1);
    int fdSelect = anfang_.TopDict.Single(CffDict::FDSelect).value_or(-1);
    // The charsets 0 to 2 that the format defines list names, not character ids, so they are
    // refused here.
    if (charset < 3 || charStrings < 0 || fdArray < 0 || fdSelect < 0)
        throw InvalidDataException(u"CFF: CID-keyed ohne Charset/FDArray/FDSelect.");
    // Comes before the charset and FDSelect are read, as it checks glyphen_ against the table and
    // both of them rely on that count.
    LiesCharStrings(charStrings);
    auto ids = ReadCharset(tabelle_, static_cast<size_t>(charset), glyphen_);
    charset_ = ids.Bytes;
    ids_ = std::move(ids.Ids);
    fdSelect_ = ReadFdSelect(tabelle_, static_cast<size_t>(fdSelect), glyphen_);

    size_t ort = static_cast<size_t>(fdArray);
    auto dicts = CffIndex::Read(tabelle_, ort);
    if (dicts.Count() == 0)
        throw InvalidDataException(u"CFF: leeres FDArray.");
    if (dicts.Count() > 256) // their numbers have one byte
        throw InvalidDataException(u"CFF: ungueltige Zahl von Font-DICTs.");
    // Baue writes a Private DICT out for each Font DICT, so bytes shared in the old table would be
    // repeated in the new one.
    size_t laenge = 0;
    for (size_t i = 0; i < dicts.Count(); i++) {
        fontDicts_.push_back(CffDict::Parse(dicts[i].value_or(Bereich())));
        privates_.push_back(
            ReadPrivate(tabelle_, fontDicts_.back(), u"CFF: Font-DICT ohne gueltigen Private-Operator."));
        // In a hostile font, many may share the same long stretch.
        if ((laenge += privates_.back().Dict.size()) > tabelle_.size())
            throw InvalidDataException(u"CFF: Font-DICTs sind zu lang.");
    }
}

// Glyph numbers are used as places in this list, in the charset and in FDSelect, so its count has
// to agree with glyphen_.
void Zuschnitt::LiesCharStrings(int anfang) {
    size_t ort = static_cast<size_t>(anfang);
    charStrings_ = CffIndex::Read(tabelle_, ort);
    if (charStrings_.Count() != static_cast<size_t>(glyphen_))
        throw InvalidDataException(u"CFF: CharStrings-Anzahl weicht von maxp ab.");
}

std::vector<uint8_t> Zuschnitt::Ausgeschrieben(int glyphe, Fonts::Arbeitsvorrat& vorrat) const {
    // For a font with names privates_ has one entry, so any number but 0 is refused below.
    size_t fontDict = Fonts::FdSelect(fdSelect_, 0)[glyphe];
    if (fontDict >= privates_.size())
        throw InvalidDataException(u"CFF: FDSelect verweist auf eine unbekannte FD.");
    auto charstring = charStrings_[static_cast<size_t>(glyphe)];
    if (!charstring)
        throw InvalidDataException(u"CFF: Charstring jenseits der Tabelle.");
    return Ausschreiber(privates_[fontDict].Subrs, anfang_.Subrs, vorrat).Schreibe(*charstring);
}

// The glyph numbers stay the same, because each glyph left out still gets an entry of one byte. If
// 3 is wanted from a font of five glyphs, 0 and 3 are written and 1, 2 and 4 are empty.
std::vector<uint8_t> Zuschnitt::Behalte(std::span<const int> glyphen) const {
    // One more than needed, so that the entry for glyph 0 exists even in a font without glyphs.
    std::vector<bool> behalten(charStrings_.Count() + 1);
    behalten[0] = true;
    // Numbers outside the font are passed over without an error.
    for (int glyphe : glyphen)
        if (glyphe >= 0 && glyphe < glyphen_)
            behalten[size_t(glyphe)] = true;
    constexpr std::array<uint8_t, 1> leer = {14}; // endchar
    // One store for all glyphs together, which bounds the work for the whole table rather than for
    // each glyph.
    auto vorrat = Vorrat();
    CffIndexWriter index;
    for (int glyphe = 0; glyphe < glyphen_; glyphe++)
        if (behalten[size_t(glyphe)])
            index.Add(Ausgeschrieben(glyphe, vorrat));
        else
            index.Add(leer);
    return Baue(index);
}

// A glyph's new number is its place in the list: {0, 7, 9} become 0, 1, 2 with the ids of 0, 7 and
// 9. Glyph 0 must come first, since the charset has no entry for it and the ids would shift
// otherwise. The numbers must lie within the font. It replaces the views of the old lists, so it
// can run once for each object.
std::vector<uint8_t> Zuschnitt::Nur(std::span<const int> glyphen) {
    auto vorrat = Vorrat();
    CffIndexWriter index;
    // Both lists use format 0, one entry for each glyph. They are members because charset_ and
    // fdSelect_ point into them while Baue runs.
    neueCharset_ = neueFdSelect_ = {0}; // the formats
    for (int glyphe : glyphen) {
        index.Add(Ausgeschrieben(glyphe, vorrat));
        if (glyphe != 0)
            BigEndian::Haenge<uint16_t>(neueCharset_, static_cast<uint16_t>(ids_[size_t(glyphe)]));
        // One byte is enough, as LiesNachZeichen allows at most 256 Font DICTs.
        neueFdSelect_.push_back(static_cast<uint8_t>(Fonts::FdSelect(fdSelect_, 0)[glyphe]));
    }
    charset_ = neueCharset_;
    fdSelect_ = neueFdSelect_;
    return Baue(index);
}

std::vector<uint8_t> Zuschnitt::BuildTopDict(const Lage& lage) const {
    // Covers both sorts of font: BuildDict ignores the operators that this Top DICT lacks. Danach
    // stands twice because the same place holds the Font DICTs in one sort and the Private DICT in
    // the other.
    std::vector<Ersatz> ersatz = {{CffDict::CharStrings, {lage.CharStrings}},
                                  {CffDict::FDSelect, {lage.FdSelect}},
                                  {CffDict::FDArray, {lage.Danach}},
                                  {CffDict::Private, {privates_[0].Dict.size(), lage.Danach}}};
    if (!charset_.empty()) // else it is one that the format defines
        ersatz.push_back({CffDict::Charset, {lage.Charset}});
    return EncodeIndex({BuildDict(anfang_.TopDict, ersatz)});
}

// ort is where the first Private DICT will lie; the others follow without gaps. With ort 5000 and
// lengths of 40 and 30 they start at 5000 and 5040. Baue has to append them in this order.
std::vector<uint8_t> Zuschnitt::BuildFontDicts(size_t ort) const {
    std::vector<std::vector<uint8_t>> dicts;
    for (size_t i = 0; i < fontDicts_.size(); i++) {
        auto& teil = privates_[i];
        dicts.push_back(BuildDict(fontDicts_[i], {{CffDict::Private, {teil.Dict.size(), ort}}}));
        ort += teil.Dict.size();
    }
    return EncodeIndex(dicts);
}

// Works in two passes: the DICTs are first built with offsets of 0 just to measure them, then
// again with the real ones.
std::vector<uint8_t> Zuschnitt::Baue(const CffIndexWriter& glyphen) const {
    std::vector<uint8_t> charStrings;
    glyphen.Write(charStrings);
    // An INDEX with a count of 0. The format wants the list of global subroutines at this place
    // even if it is empty.
    constexpr std::array<uint8_t, 2> keineSubrs = {};
    // The lengths of the DICTs do not depend on the offsets in them.
    Lage lage;
    // With 20 bytes in front, a Top DICT of 60 and 100 bytes of texts, the charset starts at 20 +
    // 60 + 100 + 2 = 182.
    lage.Charset =
        anfang_.Vorn.size() + BuildTopDict({}).size() + anfang_.Textbytes.size() + keineSubrs.size();
    lage.FdSelect = lage.Charset + charset_.size();
    lage.CharStrings = lage.FdSelect + fdSelect_.size();
    lage.Danach = lage.CharStrings + charStrings.size();
    auto topDict = BuildTopDict(lage);
    std::vector<uint8_t> fontDicts;
    // The Private DICTs lie behind the Font DICTs, whose own length is therefore measured first
    // and added.
    if (!fontDicts_.empty())
        fontDicts = BuildFontDicts(lage.Danach + BuildFontDicts(0).size());

    std::vector<uint8_t> neu;
    auto fuege = [&](Bereich teil) { neu.insert(neu.end(), teil.begin(), teil.end()); };
    // This order must match the sums above, or the offsets in the DICTs point to the wrong parts.
    for (Bereich teil : {anfang_.Vorn, Bereich(topDict), anfang_.Textbytes, Bereich(keineSubrs), charset_,
                         fdSelect_, Bereich(charStrings), Bereich(fontDicts)})
        fuege(teil);
    for (auto& teil : privates_)
        fuege(teil.Dict);
    return neu;
}

/// Those that readers of PDF files do not look at.
constexpr Fonts::Tag Weggelassene[] = {"GPOS", "GSUB", "GDEF", "BASE", "JSTF", "kern"};

// Calls lies and gives an empty result if the data or an argument was bad. Other exceptions pass
// through.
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

// Gives a whole font file with the shortened table and those other tables that a PDF reader needs,
// so glyph numbers in them still fit.
Bytes CffSubsetter::Subset(const TrueTypeFont& font, std::span<const int> usedGlyphIds) {
    auto tabelle = font.Tabelle("CFF ");
    if (tabelle.empty())
        throw InvalidDataException(u"CFF: Tabelle fehlt oder ist ungueltig platziert.");
    auto cff = Zuschnitt(tabelle, font.GlyphCount()).Behalte(usedGlyphIds);
    std::vector<SfntWriter::Table> tabellen = {{"CFF ", cff}};
    for (auto& eintrag : font.Tables()) {
        auto daten = font.Tabelle(eintrag.Tag);
        // The old `CFF ` table is left out, as its successor is already in the list, and so is a
        // table whose bytes do not match the length in its entry.
        if (eintrag.Tag != Fonts::Tag("CFF ") && daten.size() == eintrag.Length &&
            !std::ranges::count(Weggelassene, eintrag.Tag))
            tabellen.push_back({eintrag.Tag, daten});
    }
    return SfntWriter::Write(SfntWriter::CffVersion, std::move(tabellen));
}

// Gives the bare table without a font file around it. The font must have character ids, because
// Nur looks them up for each glyph but the first.
std::vector<uint8_t> CffSubsetter::CutCidKeyed(const TrueTypeFont& font, std::span<const int> glyphs) {
    return Zuschnitt(font.Tabelle("CFF "), font.GlyphCount()).Nur(glyphs);
}

// The result lists the character id of each glyph by its number; a font with names, without glyphs
// or with a charset of 1 or 2 gives no value.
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
        // Without a charset of its own, the font's glyph numbers serve as the character ids.
        std::vector<int> gleiche(static_cast<size_t>(font.GlyphCount()));
        std::iota(gleiche.begin(), gleiche.end(), 0);
        return gleiche;
    });
}

// Ros has three operands: the numbers of two texts, then a plain number, which is passed on as it
// is.
std::optional<CffSubsetter::CidSystemInfo> CffSubsetter::TryReadCidSystemInfo(const TrueTypeFont& font) {
    return OhneFehler([&]() -> std::optional<CidSystemInfo> {
        Tabellenanfang anfang(font.Tabelle("CFF "));
        auto ros = std::ranges::find(anfang.TopDict.Entries(), int{CffDict::Ros}, &CffDict::Entry::Operator);
        if (ros == anfang.TopDict.Entries().end() || ros->Operands.size() < 3)
            return {};
        // The format defines the first texts; of those, none names character ids.
        auto text = [&](double nummer) {
            constexpr int ersterEigener = 391;
            // Numbers up to 390 belong to the format and the font's own texts follow: 391 is
            // Texte[0] and 392 is Texte[1].
            int i = GanzInt(nummer) - ersterEigener;
            auto bytes = i >= 0 ? anfang.Texte[static_cast<size_t>(i)] : std::nullopt;
            // OhneFehler catches this, so one unknown text leaves the caller with no value at all.
            if (!bytes)
                throw InvalidDataException();
            std::string ascii(bytes->begin(), bytes->end());
            // Keeps the result within ASCII whatever bytes the font holds.
            std::ranges::replace_if(
                ascii, [](char c) { return static_cast<uint8_t>(c) > 127; }, '?');
            return ascii;
        };
        return CidSystemInfo{text(ros->Operands[0]), text(ros->Operands[1]), GanzInt(ros->Operands[2])};
    });
}

} // namespace Tervan::Global::Pdf
