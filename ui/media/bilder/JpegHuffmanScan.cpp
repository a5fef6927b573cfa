/*
 * Turns the Huffman-coded bits of one scan into coefficients, for sequential and progressive
 * frames. DecodeBlock picks the path from the frame type and from Ss and Ah; the paths share one
 * bit reader, so blocks must come in stream order. DC values build on the component's Predictor,
 * while eobRun_ and a pending coefficient carry over from one AC block to the next, until Restart
 * clears them.
 */
#include "ui/media/bilder/JpegHuffmanScan.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"

namespace Tervan::UI::Media {

namespace {

/// Reads coefficients from `k` to `bis`. The answer is the run length of the symbol that ended the block
/// before, or 0.
inline int DecodeBand(JpegBitReader& aussen, const JpegHuffmanTable& tabelle, int16_t* block, int k, int bis,
                      int al, const char16_t* ueberlauf) {
    JpegBitReader leser = aussen;
    int ende = 0;
    while (k <= bis) {
        leser.Fuelle();
        auto e = tabelle.Schau(leser);
        if (e.Wert != 0 && e.Gesamt <= leser.Bereit()) {
            k += e.Zeichen >> 4;
            if (k > bis)
                throw InvalidDataException(ueberlauf);
            leser.Verbrauche(e.Gesamt);
            block[Zickzack[k++]] = static_cast<int16_t>(e.Wert << al);
            continue;
        }
        int zeichen = tabelle.Decode(leser);
        int lauf = zeichen >> 4, laenge = zeichen & 15;
        if (laenge == 0) {
            if (lauf < 15) {
                ende = lauf;
                break;
            }
            k += 16;
            continue;
        }
        k += lauf;
        if (k > bis)
            throw InvalidDataException(ueberlauf);
        // For the bits 010 Receive gives 2, which Extend turns into 2 - 8 + 1 = -5; with al = 1
        // the block gets -10.
        block[Zickzack[k++]] = static_cast<int16_t>(Extend(leser.Receive(laenge), laenge) << al);
    }
    aussen = leser;
    return ende;
}

/// One more bit for a coefficient that earlier scans brought.
inline void RefineExisting(JpegBitReader& leser, int16_t& koeffizient, int bit) {
    // The bit is read in any case, since the stream holds one even for a coefficient that has it
    // set already. The step leads away from zero: -4 with bit 2 becomes -6.
    if (leser.ReadBit() == 1 && (koeffizient & bit) == 0)
        koeffizient = static_cast<int16_t>(koeffizient + (koeffizient > 0 ? bit : -bit));
}

} // namespace

void JpegHuffmanScan::DecodeBlock(JpegComponent& k, int16_t* block) {
    if (!progressiv_)
        return DecodeBaselineBlock(k, block);
    if (scan_.Ss > 0)
        return scan_.Ah == 0 ? DecodeAcFirst(*tabellen_.Ac[k.Ta], block)
                             : DecodeAcRefine(*tabellen_.Ac[k.Ta], block);
    if (scan_.Ah == 0)
        block[0] = static_cast<int16_t>(DecodeDc(k) << scan_.Al);
    else if (leser_.ReadBit() == 1)
        block[0] = static_cast<int16_t>(block[0] | 1 << scan_.Al);
}

void JpegHuffmanScan::Restart() {
    leser_.ExpectRestartMarker();
    for (auto* k : scan_.Components)
        k->Predictor = 0;
    eobRun_ = 0;
    offen_ = false;
}

int32_t JpegHuffmanScan::DecodeDc(JpegComponent& k) {
    int laenge = tabellen_.Dc[k.Td]->Decode(leser_);
    if (laenge > 15)
        throw InvalidDataException(Verbinde(u"Ungueltige DC-Kategorie ", laenge, u"."));
    // Damaged data may count on for ever, so the sum must be free to wrap.
    k.Predictor += static_cast<uint32_t>(Extend(leser_.Receive(laenge), laenge));
    return static_cast<int32_t>(k.Predictor);
}

void JpegHuffmanScan::DecodeBaselineBlock(JpegComponent& k, int16_t* block) {
    block[0] = static_cast<int16_t>(DecodeDc(k));
    DecodeBand(leser_, *tabellen_.Ac[k.Ta], block, 1, 63, 0,
               u"AC-Koeffizient zeigt ueber das Blockende hinaus.");
}

void JpegHuffmanScan::DecodeAcFirst(const JpegHuffmanTable& tabelle, int16_t* block) {
    if (eobRun_ > 0) {
        eobRun_--;
        return;
    }
    int lauf = DecodeBand(leser_, tabelle, block, scan_.Ss, scan_.Se, scan_.Al,
                          u"AC-Koeffizient zeigt ueber den Spektralbereich hinaus.");
    // A run length of 2 followed by the bits 10 gives 3 + 2 = 5 further blocks; 0 reads no bits
    // and gives none.
    eobRun_ = (1 << lauf) - 1 + leser_.Receive(lauf);
}

void JpegHuffmanScan::DecodeAcRefine(const JpegHuffmanTable& tabelle, int16_t* block) {
    JpegBitReader leser = leser_;
    const int bit = 1 << scan_.Al;
    int k = scan_.Ss;
    if (eobRun_ > 0 && !offen_) {
        eobRun_--;
    } else {
        while (k <= scan_.Se) {
            if (!offen_) {
                int zeichen = tabelle.Decode(leser);
                int lauf = zeichen >> 4, laenge = zeichen & 15;
                if (laenge > 1)
                    throw InvalidDataException(
                        u"Bei der Verfeinerung darf ein neuer Koeffizient nur ein Bit gross sein.");
                if (laenge == 0 && lauf < 15) {
                    eobRun_ = (1 << lauf) - 1 + leser.Receive(lauf);
                    break;
                }
                // The sign stands in front of the correction bits that the walk below reads, so it
                // must be taken now.
                neu_ = laenge == 0 ? 0 : leser.ReadBit() == 1 ? bit : -bit;
                nullen_ = lauf;
                offen_ = true;
            }
            // Nonzero coefficients take a correction bit and do not count as zeros. With nullen_ =
            // 2 and 0, 5, 0, 0 ahead, the new value lands on the fourth. If the band ends first,
            // offen_ stays set and the next block resumes here without reading a symbol.
            for (; offen_ && k <= scan_.Se; k++) {
                int16_t& koeffizient = block[Zickzack[k]];
                if (koeffizient != 0) {
                    RefineExisting(leser, koeffizient, bit);
                } else if (nullen_-- == 0) {
                    koeffizient = static_cast<int16_t>(neu_);
                    offen_ = false;
                }
            }
        }
    }
    // After an end of band, or within a run of such blocks, the coefficients known so far still
    // get their bits.
    for (; k <= scan_.Se; k++)
        if (int16_t& koeffizient = block[Zickzack[k]]; koeffizient != 0)
            RefineExisting(leser, koeffizient, bit);
    leser_ = leser;
}

} // namespace Tervan::UI::Media
