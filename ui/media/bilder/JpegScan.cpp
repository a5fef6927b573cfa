/*
 * Reads one scan of a JPEG frame: checks its header, charges the work to a budget and lets a
 * Huffman or arithmetic decoder fill the blocks. DecodeScan keeps a fixed order because the steps
 * build on each other: the header sets the table numbers in the components, BeginneScan counts the
 * scan, and Blockziel uses that count to choose between storing coefficients and making samples at
 * once. JedeEinheit then walks the blocks in stream order and places the restarts.
 */
#include "ui/media/bilder/JpegScan.h"

#include "basis/fehler/Ausnahme.h"
#include "basis/fehler/Meldung.h"
#include "ui/media/bilder/JpegArithmetic.h"
#include "ui/media/bilder/JpegHuffmanScan.h"
#include "ui/media/bilder/JpegIdct.h"

namespace Tervan::UI::Media {

namespace {

JpegScan ReadScanHeader(JpegFrame& frame, std::span<const uint8_t> payload, const JpegTabellen& tabellen) {
    if (payload.empty())
        throw InvalidDataException(u"SOS-Segment ist zu kurz.");
    size_t anzahl = payload[0];
    // One byte for the count, two for each component and three for the spectrum make 2 * anzahl +
    // 4; the reads below rely on it.
    if (anzahl == 0 || anzahl > frame.Components.size() || payload.size() < 2 * anzahl + 4)
        throw InvalidDataException(u"SOS-Segment nennt eine ungueltige Komponentenzahl.");
    auto spektrum = payload.subspan(1 + 2 * anzahl, 3);
    JpegScan scan{.Ss = spektrum[0], .Se = spektrum[1], .Ah = spektrum[2] >> 4, .Al = spektrum[2] & 15};
    if (scan.Ss > scan.Se || scan.Se > 63 || scan.Ah > 13 || scan.Al > 13)
        throw InvalidDataException(Verbinde(u"SOS nennt einen ungueltigen Spektralbereich (", scan.Ss, u"..",
                                            scan.Se, u", Ah ", scan.Ah, u", Al ", scan.Al, u")."));
    for (size_t i = 0; i < anzahl; i++) {
        int id = payload[1 + 2 * i], tabelle = payload[2 + 2 * i];
        auto k = std::find_if(frame.Components.begin(), frame.Components.end(),
                              [&](const JpegComponent& k) { return k.Id == id; });
        if (k == frame.Components.end())
            throw InvalidDataException(Verbinde(u"SOS nennt die unbekannte Komponente ", id, u"."));
        int td = tabelle >> 4, ta = tabelle & 15;
        if (td > 3 || ta > 3)
            throw InvalidDataException(u"SOS nennt einen ungueltigen Huffman-Tabellenindex.");
        // Blocks of a sequential frame use both tables, whatever range the scan names.
        bool brauchtDc = scan.Ss == 0 || !frame.Progressive, brauchtAc = scan.Se > 0 || !frame.Progressive;
        // JpegHuffmanScan dereferences these optionals without asking, so a missing table has to
        // be refused here.
        if (!frame.Arithmetic && ((brauchtDc && !tabellen.Dc[td]) || (brauchtAc && !tabellen.Ac[ta])))
            throw InvalidDataException(
                Verbinde(u"Die vom Scan verlangte Huffman-Tabelle fehlt (DC ", td, u", AC ", ta, u")."));
        k->Td = td;
        k->Ta = ta;
        scan.Components.push_back(&*k);
    }
    // JpegHuffmanScan keeps one end-of-band run for the whole scan, not one for each component.
    if (scan.Ss > 0 && anzahl > 1)
        throw InvalidDataException(u"Ein Scan ueber die Wechselanteile darf nur eine Komponente nennen.");
    return scan;
}

void BeginneScan(const JpegFrame& frame, const JpegScan& scan, JpegBudget& budget) {
    // With Ss = 1 and Se = 5 a block of a progressive frame costs 5; DC scans and sequential ones
    // are charged the full 64.
    int aufwand = frame.Progressive && scan.Ss > 0 ? scan.Se - scan.Ss + 1 : 64;
    for (auto* k : scan.Components) {
        k->Predictor = 0;
        k->DcContext = 0;
        k->ScanCount++;
        budget.Verbrauche(aufwand * int64_t{k->Spalten} * k->Zeilen);
    }
}

/// Where the blocks of a component go: into the store of coefficients or straight into samples.
class Blockziel {
public:
    Blockziel(const JpegFrame& frame, JpegComponent& k, const JpegTabellen& tabellen, bool letzter) : k_(k) {
        auto& tabelle = tabellen.Quantisierungen[k_.Tq];
        // Samples can be made at once if no scan came before and none will follow. BeginneScan has
        // already counted this one, hence the 1. Otherwise the store is zeroed when first needed
        // and then kept, as later scans add to it.
        if (letzter && tabelle && !frame.Progressive && k_.ScanCount == 1) {
            idct_.emplace(*tabelle, frame.Precision);
            k_.Samples = Feld<uint8_t>(k_.Umfang());
        } else if (k_.Koeffizienten.empty()) {
            k_.Koeffizienten = Feld<int16_t>::Nullen(k_.Umfang());
        }
    }

    void Decode(JpegBlockDecoder& decoder, int32_t spalte, int32_t zeile) {
        // Groups of blocks reach beyond the edge of the picture.
        bool sichtbar = spalte < k_.Spalten && zeile < k_.Zeilen;
        if (sichtbar && !idct_)
            return decoder.DecodeBlock(k_, &k_.Koeffizienten[k_.Ort(spalte, zeile)]);
        // A block beyond the edge is decoded too, since its bits lie in the stream and its DC
        // value moves the predictor. Decoders skip over zeros without writing them, so the buffer
        // has to start cleared.
        alignas(16) int16_t block[64] = {};
        decoder.DecodeBlock(k_, block);
        if (sichtbar)
            idct_->Transform(block, &k_.Samples[k_.Ort(spalte, zeile)]);
    }

    const JpegComponent& Component() const { return k_; }

private:
    JpegComponent& k_;
    std::optional<JpegIdct> idct_;
};

/// Calls `einheit` for each column of each row, with restarts in between.
template <typename F>
void JedeEinheit(int32_t spalten, int32_t zeilen, JpegBlockDecoder& decoder, int intervall, F einheit) {
    int seitRestart = 0;
    for (int32_t zeile = 0; zeile < zeilen; zeile++)
        for (int32_t spalte = 0; spalte < spalten; spalte++) {
            // Asking before a unit, not after it, expects no marker at the end of the scan: 8
            // units at an interval of 4 bring one restart.
            if (intervall > 0 && seitRestart == intervall) {
                decoder.Restart();
                seitRestart = 0;
            }
            einheit(spalte, zeile);
            seitRestart++;
        }
}

} // namespace

/// Every coefficient has at most 14 bits, and each is sent once, DC and AC in separate scans. The largest
/// frame counts; storing the coefficients of another one is work, too.
void JpegBudget::Beginne(const JpegFrame& frame) {
    constexpr int64_t jeKoeffizient = 2 * 14;
    int64_t umfang = 0;
    for (auto& k : frame.Components)
        umfang += static_cast<int64_t>(k.Umfang());
    // A frame of 6400 coefficients allows 28 * 6400 = 179200. The limit never shrinks, and it is
    // raised before a further frame pays for its own size.
    erlaubt_ = std::max(erlaubt_, jeKoeffizient * umfang);
    if (verbraucht_ > 0)
        Verbrauche(umfang);
}

void JpegBudget::Verbrauche(int64_t koeffizienten) {
    verbraucht_ += koeffizienten;
    if (verbraucht_ > erlaubt_)
        throw InvalidDataException(u"JPEG mit zu vielen Scans.");
}

void DecodeScan(JpegFrame& frame, std::span<const uint8_t> payload, std::span<const uint8_t> daten,
                size_t laenge, const JpegTabellen& tabellen, bool letzter, JpegBudget& budget) {
    JpegScan scan = ReadScanHeader(frame, payload, tabellen);
    BeginneScan(frame, scan, budget);

    std::unique_ptr<JpegBlockDecoder> decoder;
    if (frame.Arithmetic)
        decoder = std::make_unique<JpegArithmeticScan>(frame, scan, tabellen, daten, laenge);
    else
        decoder = std::make_unique<JpegHuffmanScan>(frame, scan, tabellen, daten);

    std::vector<Blockziel> ziele;
    for (auto* k : scan.Components)
        ziele.emplace_back(frame, *k, tabellen, letzter);

    // A scan of one component is not interleaved: its units are single blocks and end at the
    // component's own edge.
    if (ziele.size() == 1) {
        auto& k = ziele[0].Component();
        JedeEinheit(k.Spalten, k.Zeilen, *decoder, tabellen.RestartInterval,
                    [&](int32_t spalte, int32_t zeile) { ziele[0].Decode(*decoder, spalte, zeile); });
        return;
    }
    // Rounds up to whole units: 17 pixels at a factor of 2 make (17 + 15) / 16 = 2, thus four
    // block columns for H = 2, where three would cover the picture.
    auto mcus = [](int32_t laenge, int faktor) { return (laenge + 8 * faktor - 1) / (8 * faktor); };
    JedeEinheit(mcus(frame.Width, frame.Hmax), mcus(frame.Height, frame.Vmax), *decoder,
                tabellen.RestartInterval, [&](int32_t spalte, int32_t zeile) {
                    for (auto& ziel : ziele) {
                        int h = ziel.Component().H, v = ziel.Component().V;
                        for (int j = 0; j < v; j++)
                            for (int i = 0; i < h; i++)
                                ziel.Decode(*decoder, spalte * h + i, zeile * v + j);
                    }
                });
}

} // namespace Tervan::UI::Media
