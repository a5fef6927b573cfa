// Writes whatever it is given to a terminal, whose size changes meanwhile.

#include "global/terminal/Emulator.h"

using namespace Tervan::Global::Terminal;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* daten, size_t laenge) {
    std::string_view rest(reinterpret_cast<const char*>(daten), laenge);
    Emulator emulator(20, 6, 10);
    while (!rest.empty()) {
        size_t stueck = std::min<size_t>(rest.size(), 40);
        emulator.Schreibe(rest.substr(0, stueck));
        emulator.SetzeGroesse(uint8_t(rest[0]) % 40, uint8_t(rest[stueck - 1]) % 12);
        rest.remove_prefix(stueck);
    }
    return 0;
}
