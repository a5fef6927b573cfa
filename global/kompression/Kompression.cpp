/*
 * Packs with zlib and unpacks with zlib or Brotli, from memory to memory. The two ways of
 * unpacking differ in who sets the size: Inflate fills a buffer of the caller's size, Decompress
 * grows a vector up to a limit. Bad data come back as an Ausgang, while lack of memory is thrown.
 */
#include "global/kompression/Kompression.h"

#include "basis/fehler/Ausnahme.h"

#include <brotli/decode.h>
#include <zlib.h>

#include <algorithm>
#include <memory>

namespace Tervan::Global::Kompression {

std::vector<uint8_t> Zlib::Deflate(std::span<const uint8_t> daten) {
    // The bound covers the worst case, so the space can't run out. compress then puts the real
    // length into the same variable, and the vector is cut to it.
    uLongf laenge = compressBound(daten.size());
    std::vector<uint8_t> gepackt(laenge);
    if (compress(gepackt.data(), &laenge, daten.data(), daten.size()) != Z_OK)
        throw OutOfMemoryException();
    gepackt.resize(laenge);
    return gepackt;
}

Ausgang Zlib::Inflate(std::span<const uint8_t> gepackt, std::span<uint8_t> ziel) {
    z_stream strom{};
    // zlib's field isn't const, but inflate only reads from it.
    strom.next_in = const_cast<Bytef*>(gepackt.data());
    strom.avail_in = static_cast<uInt>(gepackt.size());
    strom.next_out = ziel.data();
    strom.avail_out = static_cast<uInt>(ziel.size());
    if (inflateInit(&strom) != Z_OK)
        throw OutOfMemoryException();
    int ende = inflate(&strom, Z_FINISH);
    inflateEnd(&strom);
    // Asked before the result code, since stopping early is fine once the target is full: for the
    // first 10 of 100,000 bytes zlib reports no end of stream, yet that is Ganz.
    if (strom.avail_out == 0)
        return Ausgang::Ganz;
    if (ende == Z_MEM_ERROR)
        throw OutOfMemoryException();
    // With room left over, an end of stream means less data than wanted, and Z_BUF_ERROR means
    // that the input ran out.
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
        // Doubles from 64 KiB, but to one byte past the limit at most. That byte tells full from
        // too much: with a limit of 999, data of 1000 bytes fill it and give ZuGross.
        ziel.resize(std::min(std::max<size_t>(2 * bisher, 65536), hoechstens + 1));
        size_t frei = ziel.size() - bisher;
        // Computed anew each time, because resize may move the buffer. rest and quelle carry on
        // where the decoder stopped.
        uint8_t* stelle = ziel.data() + bisher;
        auto ergebnis = BrotliDecoderDecompressStream(strom.get(), &rest, &quelle, &frei, &stelle, nullptr);
        ziel.resize(ziel.size() - frei);
        // Comes before the result codes, as the decoder may report success with the extra byte in
        // use. It also keeps the loop going forward: whoever passes is at the limit or below, so
        // the next resize adds at least one byte.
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
