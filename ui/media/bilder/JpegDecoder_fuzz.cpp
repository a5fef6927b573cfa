/*
 * Feeds arbitrary bytes through ParseFrame and ToImage and accepts only the two exceptions caught
 * here; any other one reaches the fuzzer.
 */
#include "basis/fehler/Ausnahme.h"
#include "ui/media/bilder/JpegDecoder.h"

using namespace Tervan;

/// Large pictures only cost time.
static bool IstGross(const uint8_t* daten, size_t laenge) {
    for (size_t i = 0; i + 9 < laenge; i++) {
        // Offsets 5 and 7 hold the high bytes of height and width; above 1 means at least 512.
        bool frame = daten[i] == 0xFF && daten[i + 1] >= 0xC0 && daten[i + 1] <= 0xCA && daten[i + 1] != 0xC4;
        if (frame && (daten[i + 5] > 1 || daten[i + 7] > 1))
            return true;
    }
    return false;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* daten, size_t laenge) {
    // Returning -1 keeps the input out of the corpus.
    if (IstGross(daten, laenge))
        return -1;
    try {
        UI::Media::JpegDecoder::ParseFrame({daten, laenge}).ToImage();
    } catch (const InvalidDataException&) {
    } catch (const NotSupportedException&) {
    }
    return 0;
}
