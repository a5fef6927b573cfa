/*
 * Decodes the arithmetic-coded data of a JPEG scan into blocks of coefficients.
 * JpegArithmeticDecoder turns bytes into yes-or-no decisions, each steered by a bin that adapts to
 * the decisions made with it. JpegArithmeticScan asks for these decisions in a fixed order and
 * builds DC differences, zero runs and magnitudes from them. The bins belong to tables, so
 * components with the same table share what was learned. As everything carries over from block to
 * block, blocks must be decoded in coded order until Restart sets the state back.
 */
#include "ui/media/bilder/JpegArithmetic.h"

#include "basis/fehler/Ausnahme.h"

namespace Tervan::UI::Media {

namespace {

// A bin is one byte: the low seven bits choose a row of the table, the top bit is the decision now
// held more probable. The two Nach fields name the row that follows.
struct Zustand {
    uint16_t Qe; // estimate for the less probable decision
    uint8_t NachMps;
    uint8_t NachLps; // the top bit swaps the meaning of the decisions
};

// With `tausch` set, the top bit of NachLps is 1. A bin of 0 that meets the less probable decision
// in row 0 thus becomes 0x81: row 1, with 1 now the probable decision.
constexpr Zustand Zeile(uint16_t qe, uint8_t nachMps, uint8_t nachLps, int tausch) {
    return {qe, nachMps, static_cast<uint8_t>(nachLps | tausch << 7)};
}

// The last one never learns.
constexpr Zustand Zustaende[114] = {
    Zeile(0x5a1d, 1, 1, 1),     Zeile(0x2586, 2, 14, 0),    Zeile(0x1114, 3, 16, 0),
    Zeile(0x080b, 4, 18, 0),    Zeile(0x03d8, 5, 20, 0),    Zeile(0x01da, 6, 23, 0),
    Zeile(0x00e5, 7, 25, 0),    Zeile(0x006f, 8, 28, 0),    Zeile(0x0036, 9, 30, 0),
    Zeile(0x001a, 10, 33, 0),   Zeile(0x000d, 11, 35, 0),   Zeile(0x0006, 12, 9, 0),
    Zeile(0x0003, 13, 10, 0),   Zeile(0x0001, 13, 12, 0),   Zeile(0x5a7f, 15, 15, 1),
    Zeile(0x3f25, 16, 36, 0),   Zeile(0x2cf2, 17, 38, 0),   Zeile(0x207c, 18, 39, 0),
    Zeile(0x17b9, 19, 40, 0),   Zeile(0x1182, 20, 42, 0),   Zeile(0x0cef, 21, 43, 0),
    Zeile(0x09a1, 22, 45, 0),   Zeile(0x072f, 23, 46, 0),   Zeile(0x055c, 24, 48, 0),
    Zeile(0x0406, 25, 49, 0),   Zeile(0x0303, 26, 51, 0),   Zeile(0x0240, 27, 52, 0),
    Zeile(0x01b1, 28, 54, 0),   Zeile(0x0144, 29, 56, 0),   Zeile(0x00f5, 30, 57, 0),
    Zeile(0x00b7, 31, 59, 0),   Zeile(0x008a, 32, 60, 0),   Zeile(0x0068, 33, 62, 0),
    Zeile(0x004e, 34, 63, 0),   Zeile(0x003b, 35, 32, 0),   Zeile(0x002c, 9, 33, 0),
    Zeile(0x5ae1, 37, 37, 1),   Zeile(0x484c, 38, 64, 0),   Zeile(0x3a0d, 39, 65, 0),
    Zeile(0x2ef1, 40, 67, 0),   Zeile(0x261f, 41, 68, 0),   Zeile(0x1f33, 42, 69, 0),
    Zeile(0x19a8, 43, 70, 0),   Zeile(0x1518, 44, 72, 0),   Zeile(0x1177, 45, 73, 0),
    Zeile(0x0e74, 46, 74, 0),   Zeile(0x0bfb, 47, 75, 0),   Zeile(0x09f8, 48, 77, 0),
    Zeile(0x0861, 49, 78, 0),   Zeile(0x0706, 50, 79, 0),   Zeile(0x05cd, 51, 48, 0),
    Zeile(0x04de, 52, 50, 0),   Zeile(0x040f, 53, 50, 0),   Zeile(0x0363, 54, 51, 0),
    Zeile(0x02d4, 55, 52, 0),   Zeile(0x025c, 56, 53, 0),   Zeile(0x01f8, 57, 54, 0),
    Zeile(0x01a4, 58, 55, 0),   Zeile(0x0160, 59, 56, 0),   Zeile(0x0125, 60, 57, 0),
    Zeile(0x00f6, 61, 58, 0),   Zeile(0x00cb, 62, 59, 0),   Zeile(0x00ab, 63, 61, 0),
    Zeile(0x008f, 32, 61, 0),   Zeile(0x5b12, 65, 65, 1),   Zeile(0x4d04, 66, 80, 0),
    Zeile(0x412c, 67, 81, 0),   Zeile(0x37d8, 68, 82, 0),   Zeile(0x2fe8, 69, 83, 0),
    Zeile(0x293c, 70, 84, 0),   Zeile(0x2379, 71, 86, 0),   Zeile(0x1edf, 72, 87, 0),
    Zeile(0x1aa9, 73, 87, 0),   Zeile(0x174e, 74, 72, 0),   Zeile(0x1424, 75, 72, 0),
    Zeile(0x119c, 76, 74, 0),   Zeile(0x0f6b, 77, 74, 0),   Zeile(0x0d51, 78, 75, 0),
    Zeile(0x0bb6, 79, 77, 0),   Zeile(0x0a40, 48, 77, 0),   Zeile(0x5832, 81, 80, 1),
    Zeile(0x4d1c, 82, 88, 0),   Zeile(0x438e, 83, 89, 0),   Zeile(0x3bdd, 84, 90, 0),
    Zeile(0x34ee, 85, 91, 0),   Zeile(0x2eae, 86, 92, 0),   Zeile(0x299a, 87, 93, 0),
    Zeile(0x2516, 71, 86, 0),   Zeile(0x5570, 89, 88, 1),   Zeile(0x4ca9, 90, 95, 0),
    Zeile(0x44d9, 91, 96, 0),   Zeile(0x3e22, 92, 97, 0),   Zeile(0x3824, 93, 99, 0),
    Zeile(0x32b4, 94, 99, 0),   Zeile(0x2e17, 86, 93, 0),   Zeile(0x56a8, 96, 95, 1),
    Zeile(0x4f46, 97, 101, 0),  Zeile(0x47e5, 98, 102, 0),  Zeile(0x41cf, 99, 103, 0),
    Zeile(0x3c3d, 100, 104, 0), Zeile(0x375e, 93, 99, 0),   Zeile(0x5231, 102, 105, 0),
    Zeile(0x4c0f, 103, 106, 0), Zeile(0x4639, 104, 107, 0), Zeile(0x415e, 99, 103, 0),
    Zeile(0x5627, 106, 105, 1), Zeile(0x50e7, 107, 108, 0), Zeile(0x4b85, 103, 109, 0),
    Zeile(0x5597, 109, 110, 0), Zeile(0x504f, 107, 111, 0), Zeile(0x5a10, 111, 110, 1),
    Zeile(0x5522, 109, 112, 0), Zeile(0x59eb, 111, 112, 1), Zeile(0x5a1d, 113, 113, 0),
};

} // namespace

// Delivers the data without its stuffing: FF 00 stands for a byte FF, and surplus FFs before it
// are skipped. At a marker or the end of the data it returns zeros from then on, so decoding can
// run on past the last byte.
uint8_t JpegArithmeticDecoder::NextByte() {
    if (amMarker_ || daten_.empty()) {
        amMarker_ = true;
        return 0;
    }
    uint8_t byte = daten_[0];
    if (byte != 0xFF) {
        daten_ = daten_.subspan(1);
        return byte;
    }
    size_t folge = 1;
    while (folge < daten_.size() && daten_[folge] == 0xFF)
        folge++;
    if (folge < daten_.size() && daten_[folge] == 0) {
        daten_ = daten_.subspan(folge + 1);
        return 0xFF;
    }
    // Stays on the last FF, so that Restart can still see the marker.
    daten_ = daten_.subspan(folge - 1);
    amMarker_ = true;
    return 0;
}

// Splits the interval a_ into a lower part for the probable decision and an upper part of size Qe,
// and finds which one holds c_. From a_ = 0x10000 and a bin of 0, the lower part is 0xA5E3: the
// answer is 0 and the bin stays. The next split leaves 0x4BC6, less than Qe = 0x5A1D, so now the
// lower part means 1.
int JpegArithmeticDecoder::DecodeBit(JpegBin& bin) {
    while (a_ < 0x8000) {
        if (--ct_ < 0) {
            c_ = c_ << 8 | NextByte();
            ct_ += 8;
            // In steady running ct_ falls to -1 and returns to 7. It is still negative only if it
            // began below -8; on reaching 0 it sets a_ so that the shift below makes it 0x10000,
            // the whole interval.
            if (ct_ < 0 && ++ct_ == 0)
                a_ = 0x8000;
        }
        a_ <<= 1;
    }
    Zustand z = Zustaende[bin & 0x7F];
    int mps = bin >> 7;
    a_ -= z.Qe;
    uint32_t grenze = a_ << ct_;
    bool unten = c_ < grenze;
    // The interval is still large enough, so nothing is rescaled, and the bin learns only when
    // rescaling is due.
    if (unten && a_ >= 0x8000)
        return mps;
    // The smaller part of the interval always means the less probable decision.
    bool istMps = unten == (a_ >= z.Qe);
    if (!unten) {
        c_ -= grenze;
        a_ = z.Qe;
    }
    bin = istMps ? static_cast<JpegBin>(z.NachMps | mps << 7) : static_cast<JpegBin>(z.NachLps ^ mps << 7);
    return istMps ? mps : 1 - mps;
}

// Skips whatever is left before the next marker FF D0 to FF D7 and starts a fresh decoder right
// behind it.
void JpegArithmeticDecoder::Restart() {
    for (size_t i = 0; i + 1 < daten_.size(); i++)
        if (daten_[i] == 0xFF && (daten_[i + 1] & 0xF8) == 0xD0) {
            *this = JpegArithmeticDecoder(daten_.subspan(i + 2));
            return;
        }
    throw InvalidDataException(u"Arithmetischer JPEG-Scan: der erwartete Neustart-Marker fehlt.");
}

// `laenge` must not exceed the size of `daten`.
JpegArithmeticScan::JpegArithmeticScan(const JpegFrame& frame, const JpegScan& scan,
                                       const JpegTabellen& tabellen, std::span<const uint8_t> daten,
                                       size_t laenge)
    : scan_(scan), tabellen_(tabellen), progressiv_(frame.Progressive), decoder_(daten.first(laenge)) {
    if (daten.empty())
        throw InvalidDataException(u"Arithmetisch kodierte JPEG-Entropiedaten fehlen.");
}

// Ss separates DC scans (0) from AC scans, and Ah separates a first pass (0) from a refinement.
// With Al = 1 a DC value of 5 is stored as 10; a later pass with Al = 0 and a decision of 1 makes
// it 11.
void JpegArithmeticScan::DecodeBlock(JpegComponent& k, int16_t* block) {
    if (!progressiv_) {
        block[0] = DecodeDc(k);
        DecodeBand(k.Ta, block, 1, 63, 0);
    } else if (scan_.Ss > 0) {
        if (scan_.Ah > 0)
            DecodeBandRefine(k.Ta, block);
        else
            DecodeBand(k.Ta, block, scan_.Ss, scan_.Se, scan_.Al);
    } else if (scan_.Ah == 0) {
        block[0] = static_cast<int16_t>(DecodeDc(k) << scan_.Al);
    } else if (decoder_.DecodeFixed() == 1) {
        block[0] = static_cast<int16_t>(block[0] | 1 << scan_.Al);
    }
}

void JpegArithmeticScan::Restart() {
    decoder_.Restart();
    for (auto* k : scan_.Components) {
        // Sets back only what this scan uses. A DC refinement reads its bits without any bins and
        // so leaves everything alone.
        if (!progressiv_ || (scan_.Ss == 0 && scan_.Ah == 0)) {
            modelle_[k->Td].Dc.fill(0);
            k->Predictor = 0;
            k->DcContext = 0;
        }
        if (!progressiv_ || scan_.Ss > 0)
            modelle_[k->Ta].Ac.fill(0);
    }
}

int16_t JpegArithmeticScan::DecodeDc(JpegComponent& k) {
    // Added as unsigned numbers, so that extreme differences wrap around instead of overflowing.
    // The predictor itself stays unshifted; DecodeBlock applies Al to the result.
    k.Predictor +=
        static_cast<uint32_t>(DecodeDiff(modelle_[k.Td].Dc, tabellen_.Bedingungen[k.Td], k.DcContext));
    return static_cast<int16_t>(k.Predictor);
}

// Each context owns four bins: is there a difference, its sign, and one for each sign that asks
// whether it exceeds 1. `wert` is the magnitude less one, so 4 with a negative sign gives -5.
int JpegArithmeticScan::DecodeDiff(std::array<JpegBin, 64>& bins, JpegTabellen::Bedingung bedingung,
                                   int& kontext) {
    JpegBin* bin = &bins[kontext];
    if (decoder_.DecodeBit(bin[0]) == 0) {
        kontext = 0;
        return 0;
    }
    int vorzeichen = decoder_.DecodeBit(bin[1]);
    int wert = 0;
    if (decoder_.DecodeBit(bin[2 + vorzeichen]) == 1)
        wert = DecodeMagnitude(&bins[20], 1, u"Arithmetische DC-Betragskategorie ist zu gross.");
    // Sorts this difference as near zero, small or large to choose the next block's bins. With L =
    // 0 and U = 1, a difference of +1 gives context 4, and -5 has category 4 and gives 16.
    int kategorie = std::bit_floor(static_cast<uint32_t>(wert));
    kontext = kategorie < 1 << bedingung.L >> 1   ? 0
              : kategorie > 1 << bedingung.U >> 1 ? 12 + 4 * vorzeichen
                                                  : 4 + 4 * vorzeichen;
    return vorzeichen == 1 ? -wert - 1 : wert + 1;
}

/// The highest bit of a value, at least `bit`, then the lower ones.
int JpegArithmeticScan::DecodeMagnitude(JpegBin* bin, int bit, const char16_t* zuGross) {
    while (decoder_.DecodeBit(*bin) == 1) {
        bit *= 2;
        // The limit also keeps the bins apart: a walk that starts at 189 with bit 2 reaches 216 at
        // most, just below the second group at 217.
        if (bit == 0x8000)
            throw InvalidDataException(zuGross);
        bin++;
    }
    int wert = bit;
    while ((bit /= 2) > 0)
        if (decoder_.DecodeBit(bin[14]) == 1)
            wert += bit;
    return wert;
}

// Coefficient k has three bins from 3 * (k - 1): is the block finished, is k nonzero, is it
// larger. For k = 63 they end at 188, right before the magnitudes. Zeros are skipped without being
// written, so the block must arrive cleared.
void JpegArithmeticScan::DecodeBand(int tabelle, int16_t* block, int von, int bis, int al) {
    auto& bins = modelle_[tabelle].Ac;
    for (int k = von; k <= bis; k++) {
        JpegBin* bin = &bins[3 * (k - 1)];
        if (decoder_.DecodeBit(bin[0]) == 1)
            return;
        // After a zero the question for the end is not repeated, as a nonzero coefficient has to
        // follow. A run past `bis` therefore means damaged data.
        while (decoder_.DecodeBit(bin[1]) == 0) {
            bin += 3;
            if (++k > bis)
                throw InvalidDataException(u"Arithmetischer AC-Lauf laeuft ueber das Band hinaus.");
        }
        int vorzeichen = decoder_.DecodeFixed();
        int wert = 0;
        if (decoder_.DecodeBit(bin[2]) == 1) {
            // The same bin answers twice: larger than 1, then larger than 2. Only then does
            // DecodeMagnitude take over, with a bin group chosen by the position k.
            wert = 1;
            if (decoder_.DecodeBit(bin[2]) == 1)
                wert = DecodeMagnitude(&bins[k <= tabellen_.Bedingungen[tabelle].K ? 189 : 217], 2,
                                       u"Arithmetische AC-Betragskategorie ist zu gross.");
        }
        wert = vorzeichen == 1 ? -wert - 1 : wert + 1;
        block[Zickzack[k]] = static_cast<int16_t>(wert << al);
    }
}

void JpegArithmeticScan::DecodeBandRefine(int tabelle, int16_t* block) {
    auto& bins = modelle_[tabelle].Ac;
    const int bit = 1 << scan_.Al;
    int letzter = scan_.Se; // coefficient that earlier scans brought
    while (letzter > 0 && block[Zickzack[letzter]] == 0)
        letzter--;
    for (int k = scan_.Ss; k <= scan_.Se; k++) {
        JpegBin* bin = &bins[3 * (k - 1)];
        // Up to `letzter` the block cannot be finished, so no decision for the end is coded there
        // and asking for one would put the decoder out of step.
        if (k > letzter && decoder_.DecodeBit(bin[0]) == 1)
            return;
        for (;;) {
            int16_t& koeffizient = block[Zickzack[k]];
            if (koeffizient != 0) {
                // A correction moves the value away from zero: with bit 1, -4 becomes -5.
                if (decoder_.DecodeBit(bin[2]) == 1)
                    koeffizient = static_cast<int16_t>(koeffizient + (koeffizient > 0 ? bit : -bit));
                break;
            }
            // A coefficient that was zero so far can only become plus or minus `bit` in this pass.
            if (decoder_.DecodeBit(bin[1]) == 1) {
                koeffizient = static_cast<int16_t>(decoder_.DecodeFixed() == 1 ? -bit : bit);
                break;
            }
            bin += 3;
            if (++k > scan_.Se)
                throw InvalidDataException(
                    u"Arithmetischer AC-Verfeinerungslauf laeuft ueber das Band hinaus.");
        }
    }
}

} // namespace Tervan::UI::Media
