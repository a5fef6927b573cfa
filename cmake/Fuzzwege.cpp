#include <algorithm>
#include <cstdint>
#include <cstring>

// GCC calls a function at every branch, where libFuzzer wants counters. So these are counted here.

extern "C" void __sanitizer_cov_8bit_counters_init(uint8_t* anfang, uint8_t* ende);

namespace {

uint8_t zaehler[1 << 16];
[[maybe_unused]] const bool angemeldet =
    (__sanitizer_cov_8bit_counters_init(zaehler, zaehler + sizeof zaehler), true);

} // namespace

extern "C" void __sanitizer_cov_trace_pc() {
    const auto ort = reinterpret_cast<uintptr_t>(__builtin_return_address(0));
    zaehler[(ort ^ ort >> 16) & 0xFFFF]++;
}

// Comparisons of floats, which libFuzzer does not know.
extern "C" void __sanitizer_cov_trace_cmpf(float, float) {}
extern "C" void __sanitizer_cov_trace_cmpd(double, double) {}

extern "C" size_t LLVMFuzzerMutate(uint8_t* daten, size_t laenge, size_t hoechstens);

/// Now and then a piece is repeated: what costs more than it is long, and what is as deep, shows that way.
extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* daten, size_t laenge, size_t hoechstens, unsigned zufall) {
    constexpr size_t Selten = 16, LaengstesStueck = 32;
    if (laenge == 0 || zufall % Selten != 0)
        return LLVMFuzzerMutate(daten, laenge, hoechstens);
    zufall /= Selten;
    const size_t von = zufall % laenge;
    const size_t stueck = 1 + zufall / 7 % std::min(LaengstesStueck, laenge - von);
    const size_t mal = (hoechstens - laenge) / stueck;
    uint8_t* const rest = daten + von + stueck;
    std::memmove(rest + mal * stueck, rest, laenge - von - stueck);
    for (size_t i = 0; i < mal; i++)
        std::memcpy(rest + i * stueck, daten + von, stueck);
    return laenge + mal * stueck;
}
