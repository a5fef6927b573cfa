#include "global/kompression/Kompression.h"

#include "basis/Ausnahme.h"
#include "basis/Bytes.h"
#include "basis/Hintergrund.h"

#include <brotli/decode.h>
#include <zlib.h>

#include <algorithm>
#include <future>
#include <memory>

namespace Tervan::Global::Kompression {

namespace {

/// Packs one stretch of the data. It may refer to what stands in front of it: readers know that by then.
std::vector<uint8_t> PackeTeil(std::span<const uint8_t> daten, size_t anfang, size_t laenge) {
    constexpr int fensterbits = 15;
    constexpr size_t trenner = 16; // more than the mark at the end of all stretches but the last
    std::vector<uint8_t> gepackt(compressBound(laenge) + trenner);
    z_stream strom{};
    // A negative window is one without header and checksum.
    if (deflateInit2(&strom, Z_DEFAULT_COMPRESSION, Z_DEFLATED, -fensterbits, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw OutOfMemoryException();
    const size_t davor = std::min(anfang, size_t{1} << fensterbits);
    deflateSetDictionary(&strom, daten.data() + anfang - davor, static_cast<uInt>(davor));
    strom.next_in = const_cast<Bytef*>(daten.data() + anfang);
    strom.avail_in = static_cast<uInt>(laenge);
    strom.next_out = gepackt.data();
    strom.avail_out = static_cast<uInt>(gepackt.size());
    deflate(&strom, anfang + laenge == daten.size() ? Z_FINISH : Z_SYNC_FLUSH);
    deflateEnd(&strom);
    gepackt.resize(gepackt.size() - strom.avail_out);
    return gepackt;
}

/// Long data are packed by several threads at once. The number of parts does not depend on the machine, so
/// neither does the result.
std::vector<std::future<std::vector<uint8_t>>> PackeTeile(std::span<const uint8_t> daten) {
    constexpr size_t kuerzester = 64 * 1024, meiste = 8;
    const size_t anzahl = std::clamp<size_t>(daten.size() / kuerzester, 1, meiste);
    std::vector<std::future<std::vector<uint8_t>>> teile;
    auto packe = [&] {
        for (size_t i = 0, anfang = 0; i < anzahl; i++) {
            const size_t laenge = (daten.size() - anfang) / (anzahl - i);
            std::packaged_task<std::vector<uint8_t>()> arbeit(
                [=] { return PackeTeil(daten, anfang, laenge); });
            teile.push_back(arbeit.get_future());
            if (i + 1 < anzahl)
                ImHintergrund(std::move(arbeit));
            else
                arbeit();
            anfang += laenge;
        }
    };
    // Also after a failure, nobody may read the data any more.
    Endlich(packe, [&] {
        for (auto& teil : teile)
            teil.wait();
    });
    return teile;
}

} // namespace

std::vector<uint8_t> Zlib::Deflate(std::span<const uint8_t> daten) {
    std::vector<uint8_t> gepackt = {0x78, 0x9C}; // a window of 32 KB, the default level
    for (auto& teil : PackeTeile(daten)) {
        const auto bytes = teil.get();
        gepackt.insert(gepackt.end(), bytes.begin(), bytes.end());
    }
    BigEndian::Haenge<uint32_t>(gepackt, static_cast<uint32_t>(adler32_z(1, daten.data(), daten.size())));
    return gepackt;
}

Ausgang Zlib::Inflate(std::span<const uint8_t> gepackt, std::span<uint8_t> ziel) {
    z_stream strom{};
    strom.next_in = const_cast<Bytef*>(gepackt.data());
    strom.avail_in = static_cast<uInt>(gepackt.size());
    strom.next_out = ziel.data();
    strom.avail_out = static_cast<uInt>(ziel.size());
    if (inflateInit(&strom) != Z_OK)
        throw OutOfMemoryException();
    int ende = inflate(&strom, Z_FINISH);
    inflateEnd(&strom);
    if (strom.avail_out == 0)
        return Ausgang::Ganz;
    if (ende == Z_MEM_ERROR)
        throw OutOfMemoryException();
    return ende == Z_STREAM_END || ende == Z_BUF_ERROR ? Ausgang::ZuKurz : Ausgang::Beschaedigt;
}

Ausgang Brotli::Decompress(std::span<const uint8_t> gepackt, size_t hoechstens, std::vector<uint8_t>& ziel) {
    std::unique_ptr<BrotliDecoderState, decltype(&BrotliDecoderDestroyInstance)> strom(
        BrotliDecoderCreateInstance(nullptr, nullptr, nullptr), &BrotliDecoderDestroyInstance);
    if (!strom)
        throw OutOfMemoryException();
    size_t rest = gepackt.size();
    const uint8_t* quelle = gepackt.data();
    ziel.clear();
    for (;;) {
        size_t bisher = ziel.size();
        ziel.resize(std::min(std::max<size_t>(2 * bisher, 65536), hoechstens + 1));
        size_t frei = ziel.size() - bisher;
        uint8_t* stelle = ziel.data() + bisher;
        auto ergebnis = BrotliDecoderDecompressStream(strom.get(), &rest, &quelle, &frei, &stelle, nullptr);
        ziel.resize(ziel.size() - frei);
        if (ziel.size() > hoechstens)
            return Ausgang::ZuGross;
        if (ergebnis == BROTLI_DECODER_RESULT_SUCCESS)
            return Ausgang::Ganz;
        if (ergebnis == BROTLI_DECODER_RESULT_NEEDS_MORE_INPUT)
            return Ausgang::ZuKurz;
        if (ergebnis == BROTLI_DECODER_RESULT_ERROR)
            return Ausgang::Beschaedigt;
    }
}

} // namespace Tervan::Global::Kompression
