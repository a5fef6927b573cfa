#include "basis/fehler/Ausnahme.h"
#include "ui/media/bilder/PngDecoder.h"

using namespace Tervan;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* daten, size_t laenge) {
    // Width and height have two bytes to spare: large pictures only cost time.
    if (laenge > 24 && (daten[16] | daten[17] | daten[20] | daten[21]) != 0)
        return -1;
    try {
        UI::Media::PngDecoder::Decode({daten, laenge});
    } catch (const InvalidDataException&) {
    } catch (const NotSupportedException&) {
    }
    return 0;
}
