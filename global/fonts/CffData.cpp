#include "global/fonts/CffData.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/speicher/Bytes.h"
#include "basis/zahlen/Arithmetik.h"

#include <charconv>
#include <string>

namespace Tervan::Global::Fonts {

using BigEndian::Lade;

constexpr const char16_t* Jenseits = u"CFF: Zugriff jenseits der Tabelle.";
constexpr const char16_t* UngueltigesByte = u"CFF: ungueltiges DICT-Byte.";

// INDEX ------------------------------------------------------------------------

CffIndex::CffIndex(std::span<const uint8_t> tabelle, size_t ort, size_t anzahl, int offSize)
    : offsets_(tabelle.data() + ort), daten_(tabelle.subspan(ort + (anzahl + 1) * size_t(offSize) - 1)),
      anzahl_(anzahl), offSize_(offSize) {}

CffIndex CffIndex::Read(std::span<const uint8_t> tabelle, size_t& ort) {
    if (ort > tabelle.size() || tabelle.size() - ort < 2)
        throw InvalidDataException(Jenseits);
    size_t anzahl = Lade<uint16_t>(&tabelle[ort]);
    if (anzahl == 0) {
        ort += 2;
        return {};
    }
    if (tabelle.size() - ort < 3)
        throw InvalidDataException(Jenseits);
    int offSize = tabelle[ort + 2];
    if (offSize < 1 || offSize > 4)
        throw InvalidDataException(u"CFF: ungueltige offSize.");
    if (tabelle.size() - ort < 3 + (anzahl + 1) * size_t(offSize))
        throw InvalidDataException(Jenseits);
    CffIndex index(tabelle, ort + 3, anzahl, offSize);
    size_t laenge = index.Offset(anzahl);
    if (laenge > index.daten_.size())
        throw InvalidDataException(u"CFF: INDEX-Eintrag jenseits der Tabelle.");
    ort = tabelle.size() - index.daten_.size() + laenge;
    return index;
}

void CffIndexWriter::Write(std::vector<uint8_t>& ziel) const {
    BigEndian::Haenge<uint16_t>(ziel, static_cast<uint16_t>(Ends.size()));
    if (Ends.empty())
        return;
    size_t groesster = Data.size() + 1;
    int breite = groesster <= 0xFF ? 1 : groesster <= 0xFFFF ? 2 : groesster <= 0xFFFFFF ? 3 : 4;
    auto offset = [&](size_t wert) {
        for (int i = breite - 1; i >= 0; i--)
            ziel.push_back(static_cast<uint8_t>(wert >> 8 * i));
    };
    ziel.push_back(static_cast<uint8_t>(breite));
    offset(1);
    for (size_t ende : Ends)
        offset(ende + 1);
    ziel.insert(ziel.end(), Data.begin(), Data.end());
}

// Choice of the Font DICT ---------------------------------------------------------

size_t FdSelect::operator[](int glyphe) const {
    if (!IsKnown())
        return 0;
    if (daten_[0] == 0)
        return size_t(glyphe) + 1 < daten_.size() ? daten_[size_t(glyphe) + 1] : 0;
    // Ranges of a first glyph and a Font DICT, ascending.
    size_t unten = 0;
    size_t oben =
        daten_.size() < 3 ? 0 : std::min<size_t>(Lade<uint16_t>(&daten_[1]), (daten_.size() - 3) / 3);
    while (unten < oben) {
        size_t mitte = (unten + oben) / 2;
        if (Lade<uint16_t>(&daten_[3 + 3 * mitte]) <= glyphe)
            unten = mitte + 1;
        else
            oben = mitte;
    }
    return unten == 0 ? 0 : daten_[2 + 3 * unten];
}

// DICT -------------------------------------------------------------------------

/// A number in decimal digits of four bits each; moves `ort` behind it. A number
/// without end, or one that makes no sense, is 0.
static double LiesReal(std::span<const uint8_t> daten, size_t& ort) {
    static constexpr const char* Zeichen[] = {"0", "1", "2", "3", "4",  "5", "6", "7",
                                              "8", "9", ".", "E", "E-", "",  "-"};
    std::string text;
    while (ort < daten.size()) {
        uint8_t byte = daten[ort++];
        for (int halb : {byte >> 4, byte & 15}) {
            if (halb == 15) {
                double wert = 0;
                auto [ende, fehler] = std::from_chars(text.data(), text.data() + text.size(), wert);
                return ende == text.data() + text.size() && fehler == std::errc() ? wert : 0;
            }
            text += Zeichen[halb];
        }
    }
    return 0;
}

const char16_t* CffDict::Lies(std::span<const uint8_t> daten, bool tolerant) {
    // Hundreds of hostile DICTs could each claim the whole table; sound ones are far shorter than this.
    daten = daten.first(std::min<size_t>(daten.size(), 0xFFFF));
    std::vector<double> operanden;
    size_t anfang = 0; // of the present entry
    for (size_t ort = 0; ort < daten.size();) {
        int b = daten[ort++];
        if (b <= 27) {
            if (b == 12) {
                if (ort == daten.size())
                    return u"CFF: abgeschnittener Escape-Operator im DICT.";
                b = 1200 + daten[ort++];
            }
            eintraege_.push_back({b, std::exchange(operanden, {}), daten.subspan(anfang, ort - anfang)});
            anfang = ort;
            continue;
        }
        if (b == 30) {
            operanden.push_back(LiesReal(daten, ort));
            continue;
        }
        if (b == 31 || b == 255) {
            if (tolerant)
                continue;
            return UngueltigesByte;
        }
        size_t weitere = b == 28 ? 2 : b == 29 ? 4 : b >= 247 ? 1 : 0;
        if (weitere > daten.size() - ort)
            return Jenseits;
        const uint8_t* folge = daten.data() + ort;
        operanden.push_back(b == 28    ? Lade<int16_t>(folge)
                            : b == 29  ? Lade<int32_t>(folge)
                            : b <= 246 ? b - 139
                            : b <= 250 ? (b - 247) * 256 + *folge + 108
                                       : -(b - 251) * 256 - *folge - 108);
        ort += weitere;
    }
    return nullptr;
}

CffDict CffDict::Parse(std::span<const uint8_t> daten) {
    CffDict dict;
    if (auto* fehler = dict.Lies(daten, false))
        throw InvalidDataException(fehler);
    // Operators that only CFF2 has.
    for (auto& eintrag : dict.eintraege_)
        if (eintrag.Operator >= 22 && eintrag.Operator <= 27)
            throw InvalidDataException(UngueltigesByte);
    return dict;
}

CffDict CffDict::ParseTolerant(std::span<const uint8_t> daten) {
    CffDict dict;
    dict.Lies(daten, true);
    return dict;
}

const CffDict::Entry* CffDict::Finde(int op, size_t operanden) const {
    for (auto& eintrag : eintraege_)
        if (eintrag.Operator == op && eintrag.Operands.size() >= operanden)
            return &eintrag;
    return nullptr;
}

std::optional<int> CffDict::Single(int op) const {
    auto* eintrag = Finde(op, 1);
    return eintrag ? std::optional(GanzInt(eintrag->Operands.back())) : std::nullopt;
}

std::optional<std::pair<int, int>> CffDict::Two(int op) const {
    auto* eintrag = Finde(op, 2);
    if (!eintrag)
        return {};
    return std::pair(GanzInt(eintrag->Operands[0]), GanzInt(eintrag->Operands[1]));
}

} // namespace Tervan::Global::Fonts
